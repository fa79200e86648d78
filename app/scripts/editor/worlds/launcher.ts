import type { EditorStylesSession } from '../panel/styles-session';
import type { persistEditorWorldEdit } from '../persistence/world-edit';
import type { generateBiomeSvg } from '../world-dialog/choices/biome-svg';
import type { EditorWorldsControllerSession } from './controller-session';
import type { WorldsOpenOptions } from './lifecycle';
import type { WorldScreenModules } from './modules';
import { elementHas } from './screen-marks';

type LateModules = Pick<WorldScreenModules, 'biomeSvgModule' | 'worldEditModule'>;

export interface WorldsScreenLauncherDeps<Modules extends LateModules> {
  document: Document;
  styles: Pick<EditorStylesSession, 'mount' | 'release'>;
  visit: Pick<
    EditorWorldsControllerSession,
    'lifecycle' | 'releaseWithoutLifecycle' | 'releaseGamepadModal' | 'clear'
  >;
  loadModules(): Promise<Modules>;
  /** Makes the controllers of the visit. */
  mountVisit(modules: Modules): void;
  /** Ends what the visit kept outside its holder. */
  releaseVisitSessions(): void;
  cancelCommunityOpen(): void;
  cancelReturnFrame(): void;
  closeTermsDialog(): void;
}

/** Loads the worlds screen when it is asked for, and leaves nothing of it behind. */
export interface WorldsScreenLauncher {
  /** Completes once the screen is open or has been refused; rejects when it can't be loaded. */
  open(campaignMode?: boolean, options?: WorldsOpenOptions): Promise<void>;
  /** False when there was no screen to close, or when it is busy. */
  close(): boolean;
  /** A pending open shows nothing, and leaves nothing behind. A screen that stands stays. */
  invalidate(): void;
  /** Only during a visit. */
  persistEdit: typeof persistEditorWorldEdit;
  generateBiomeSvg(...seed: Parameters<typeof generateBiomeSvg>): string | undefined;
  readonly generation: number;
  readonly hasBiomeSvg: boolean;
  readonly hasWorldEdit: boolean;
}

export function createWorldsScreenLauncher<Modules extends LateModules>(
  deps: WorldsScreenLauncherDeps<Modules>,
): WorldsScreenLauncher {
  const { document, styles, visit } = deps;
  let generation = 0;
  let modules: LateModules | null = null;
  let isOpening = false;

  /** The terms dialog belongs to the generation that asked for it, and outlives that visit. */
  function close({ forTerms = false, silent = false } = {}): boolean {
    if (!forTerms) deps.closeTermsDialog();
    const { lifecycle } = visit;
    if (!lifecycle) visit.releaseWithoutLifecycle();
    else if (!lifecycle.close({ silent })) return false;

    if (!forTerms) generation += 1;
    isOpening = false;
    visit.releaseGamepadModal();
    visit.clear();
    styles.release();
    modules = null;
    deps.releaseVisitSessions();
    return Boolean(lifecycle);
  }

  const isShown = () => elementHas(document, 'start-screen', 'editor-open');

  return {
    async open(campaignMode = false, options = {}) {
      deps.cancelCommunityOpen();
      deps.cancelReturnFrame();
      const startedIn = ++generation;
      isOpening = true;
      try {
        const [styled, loaded] = await Promise.all([styles.mount(), deps.loadModules()]);
        if (!styled || startedIn !== generation) return;
        modules = loaded;
        deps.mountVisit(loaded);
        const stoppedAt = await visit.lifecycle?.open(campaignMode, options);
        if (startedIn === generation && !isShown()) close({ forTerms: stoppedAt === 'terms' });
      } catch (error) {
        if (startedIn !== generation) return;
        close();
        throw error;
      } finally {
        if (startedIn === generation) isOpening = false;
      }
    },

    close: () => close(),

    invalidate() {
      generation += 1;
      if (isOpening && !isShown()) close({ silent: true });
      isOpening = false;
    },

    async persistEdit(request) {
      if (!modules) throw new Error('The worlds screen is not open');
      return modules.worldEditModule.persistEditorWorldEdit(request);
    },
    generateBiomeSvg: (...seed) => modules?.biomeSvgModule.generateBiomeSvg(...seed),

    get generation() {
      return generation;
    },
    get hasBiomeSvg() {
      return modules !== null;
    },
    get hasWorldEdit() {
      return modules !== null;
    },
  };
}
