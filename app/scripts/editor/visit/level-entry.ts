import type { OpenLevelScreen } from './screen-controller';

export interface EditorLevelEntryPorts {
  /** Both complete with false when that visit can't go on. */
  ensureTutorial(visit: number): Promise<boolean>;
  ensureControllers(visit: number): Promise<boolean>;
  activateTutorial(): void;
  openScreen: OpenLevelScreen;
  /** The worlds screen keeps the style sheets while it lives. */
  hasWorldsLifecycle(): boolean;
  releaseStyles(): void;
  closeScreen(): void;
}

/** Numbers the visits of the level screen, and opens it once a visit has all that it needs. */
export interface EditorLevelEntrySession {
  /** Completes with true when the world is shown. */
  open: OpenLevelScreen;
  /** Without asking about unsaved changes. */
  close(): void;
  /** An open that is still loading its modules shows nothing. */
  invalidate(): void;
  currentGeneration(): number;
  isCurrent(visit: number): boolean;
}

export function createEditorLevelEntrySession(ports: EditorLevelEntryPorts): EditorLevelEntrySession {
  let generation = 0;
  let latestOpen = 0;
  const isCurrent = (visit: number): boolean => visit === generation;

  return Object.freeze<EditorLevelEntrySession>({
    async open(worldId, userId, campaignWorldNum = null, options = {}) {
      const visit = ++generation;
      latestOpen = visit;
      const tutorial = ports.ensureTutorial(visit);
      // Its failure counts only for a visit that comes to wait for it.
      tutorial.catch(() => {});

      if (!(await ports.ensureControllers(visit)) || !isCurrent(visit)) return false;
      if (!(await tutorial) || !isCurrent(visit)) return false;
      ports.activateTutorial();

      const opened = await ports.openScreen(worldId, userId, campaignWorldNum, options);
      if (!opened && visit === latestOpen && !ports.hasWorldsLifecycle()) ports.releaseStyles();
      return opened;
    },
    close: () => ports.closeScreen(),
    invalidate() {
      generation += 1;
    },
    currentGeneration: () => generation,
    isCurrent,
  });
}
