/*
 * Turns the editor's state, actions and platform functions into the dependency object that the
 * JSON import lifecycle runs on, together with a factory for the parser's own dependencies. State
 * is reached through closures, so a call sees the world, mode and session of that moment, not
 * those at creation. The lifecycle gets the parser as a loader and fetches it only when it calls
 * that loader.
 */
import { isLevelScreenShown } from '../../runtime/start-screen';
import type { EditorDocumentSession } from '../document/session';
import type { EditorId, EditorLevelSelection } from '../document/types';
import type { EditorJsonImportLifecycleDeps } from './lifecycle';
import type { EditorPackageParserDeps } from './parser';

/**
 * Comes to 2,097,152 bytes. The limit is only passed on here, as `maxBytes`.
 */
export const EDITOR_JSON_IMPORT_MAX_BYTES = 2 * 1024 * 1024;

type Lifecycle = EditorJsonImportLifecycleDeps;

export interface EditorJsonImportInputs {
  document: Document;
  platform: Pick<Lifecycle, 'AbortSource' | 'requestFrame' | 'cancelFrame'>;
  /** Read at each use. */
  state: {
    readonly mode: { readonly campaign: boolean };
    readonly editorDocument: Pick<EditorDocumentSession, 'currentWorld' | 'currentWorldId' | 'cells'>;
    readonly navigation: { currentLevel: EditorLevelSelection | null };
    readonly sessionGeneration: { sequence(): number };
  };
  actions: Pick<
    Lifecycle,
    | 'localizedContentText'
    | 'translate'
    | 'markDirty'
    | 'renderLevels'
    | 'worldName'
    | 'language'
    | 'applyAccent'
    | 'applyBiome'
    | 'openFile'
    | 'isBackActionKey'
  > & {
    isAdminModeActive(): boolean;
    isReadOnly(): boolean;
    selectLevel(worldId: EditorId | null, levelId: EditorId): unknown;
    roundSpecialSpawnPercent(value: number): number;
  };
}

export function createEditorJsonImportRuntimePorts({
  document,
  platform,
  state,
  actions,
}: EditorJsonImportInputs) {
  // A function, not a captured value, so that a world switched after creation is still found.
  const currentWorld = () => state.editorDocument.currentWorld;

  const parserDependencies = (): EditorPackageParserDeps => ({
    getCampaignMode: () => state.mode.campaign,
    roundSpecialSpawnPercent: (value) => actions.roundSpecialSpawnPercent(value),
  });

  const lifecycle: Lifecycle = {
    document,
    AbortSource: platform.AbortSource,
    requestFrame: (callback) => platform.requestFrame(callback),
    cancelFrame: (handle) => platform.cancelFrame(handle),
    maxBytes: EDITOR_JSON_IMPORT_MAX_BYTES,
    // The parser's types are imported above as types only and vanish at build time, so this call
    // is what loads the module from here.
    loadParserModule: () => import('./parser'),
    parserDependencies,

    sessionSequence: () => state.sessionGeneration.sequence(),
    editorIsMounted: () => document.getElementById('editor-screen') !== null,
    editorIsOpen: () => isLevelScreenShown(document),
    // All three must hold at the moment of asking: admin mode, an editor that may write, and a
    // current world to import into.
    canImport: () => actions.isAdminModeActive() && !actions.isReadOnly() && Boolean(currentWorld()),
    currentWorld,
    setCells(cells) {
      state.editorDocument.cells = cells;
    },
    clearSelectedLevel() {
      state.navigation.currentLevel = null;
    },
    // The lifecycle knows only the level id; the world id is added at call time and may be null.
    selectLevel: (levelId) => actions.selectLevel(state.editorDocument.currentWorldId, levelId),

    localizedContentText: (value) => actions.localizedContentText(value),
    translate: (key) => actions.translate(key),
    markDirty: () => actions.markDirty(),
    renderLevels: () => actions.renderLevels(),
    worldName: (world) => actions.worldName(world),
    language: () => actions.language(),
    applyAccent: () => actions.applyAccent(),
    applyBiome: () => actions.applyBiome(),
    openFile: (...request) => actions.openFile(...request),
    isBackActionKey: (event) => actions.isBackActionKey(event),
  };

  return { parserDependencies, lifecycle };
}
