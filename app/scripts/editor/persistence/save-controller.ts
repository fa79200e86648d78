import { EDITOR_MAX_WORLD_LEVELS, EDITOR_MIN_WORLD_LEVELS } from '../document/limits';
import { _editorCloneJson, sameEditorDesign } from '../document/records';
import { prepareEditorTextSave } from '../document/text-edits';
import type { EditorCells, EditorDesign, EditorId, EditorWorld } from '../document/types';
import { _editorMergeSaveResult } from './save-merge';
import {
  isGone,
  isRefusal,
  refusalTextKey,
  storeWorldContent,
  type WorldContentPorts,
  worldUrl,
} from './world-requests';

export interface EditorSaveState {
  /** Also true for a preview. */
  readOnly: boolean;
  inFlight: boolean;
  dirty: boolean;
  worldId: EditorId | null;
  levelCount: number;
  language: string;
  /** An administrator is editing somebody else's published world. */
  adminModeration: boolean;
}

export interface EditorSavePorts extends WorldContentPorts {
  apiUrl: string;
  translate(key: string): string;
  alertUser(message: string): void;
  reportError(message: string, error: unknown): void;
  getState(): EditorSaveState;
  /** Brings the live design into its saved form; false when it has shown issues that forbid saving. */
  prepare(): boolean;
  captureSnapshot(options?: { flushPanel?: boolean }): EditorDesign;
  pendingLevelIds(): string[];
  begin(levelIds: string[]): void;
  commit(world: EditorWorld | null, savedWorld: EditorWorld, savedCells: EditorCells): void;
  /** The service may have stored the save all the same. */
  doubtBaseline(): void;
  repaint(): void;
  finish(saved: boolean): void;
}

export interface EditorSaveController {
  /** True when the world is saved or had nothing to save. Changes made meanwhile leave it dirty. */
  save(): Promise<boolean>;
}

function levelCountProblem(count: number): string | null {
  if (count < EDITOR_MIN_WORLD_LEVELS) return 'editor.minWorldLevels';
  return count > EDITOR_MAX_WORLD_LEVELS ? 'editor.maxWorldLevels' : null;
}

export function createEditorSaveController(ports: EditorSavePorts): EditorSaveController {
  /** Answers the world as the service now has it; null when it stays as it was saved elsewhere. */
  async function send(url: string, source: EditorWorld, cells: EditorCells, state: EditorSaveState) {
    const { world, textEdits } = prepareEditorTextSave(source);
    const answer = await storeWorldContent(ports, url, {
      name: world.name,
      description: world.description,
      accent: world.accent,
      musicTheme: world.musicTheme,
      assetPack: world.assetPack || undefined,
      levels: world.levels,
      textEdits,
      cells,
      language: state.language,
      adminModeration: state.adminModeration,
      contentRevision: world.contentRevision,
    });
    return answer && { ...world, ...answer.world, cells: _editorCloneJson(cells) };
  }

  function adopt(sent: EditorDesign, savedWorld: EditorWorld): void {
    const live = ports.captureSnapshot({ flushPanel: true });
    ports.commit(_editorMergeSaveResult(sent.world, live.world, savedWorld), savedWorld, sent.cells);
    if (sameEditorDesign(live, sent)) ports.repaint();
  }

  /** The editor may have been closed by force meanwhile, and hold another world by now. */
  const isOpen = ({ worldId }: EditorSaveState) => ports.getState().worldId === worldId;

  async function store(state: EditorSaveState, hasWaited: boolean): Promise<boolean> {
    // The save before may have been one of the world's settings.
    if (hasWaited && (!isOpen(state) || !ports.prepare())) return false;
    const sent = ports.captureSnapshot();
    if (!sent.world || !state.worldId) return false;
    const savedWorld = await send(worldUrl(ports.apiUrl, state.worldId), sent.world, sent.cells, state);
    if (savedWorld && isOpen(state)) adopt(sent, savedWorld);
    return savedWorld !== null;
  }

  async function save(): Promise<boolean> {
    const state = ports.getState();
    if (state.readOnly || state.inFlight) return false;
    if (!state.dirty) return true;
    if (!state.worldId) return false;
    const problem = levelCountProblem(state.levelCount);
    if (problem) ports.alertUser(ports.translate(problem));
    if (problem || !ports.prepare()) return false;

    let saved = false;
    ports.begin(ports.pendingLevelIds());
    try {
      saved = await ports.saves.contentInTurn(state.worldId, (hasWaited) => store(state, hasWaited));
    } catch (error) {
      if (isOpen(state) && !isRefusal(error)) ports.doubtBaseline();
      ports.reportError('Editor save failed', error);
      // Whoever has deleted the world meanwhile misses nothing.
      if (isOpen(state) || !isGone(error))
        ports.alertUser(ports.translate(refusalTextKey(error, 'editor.saveFailed')));
    } finally {
      ports.finish(saved);
    }
    return saved;
  }

  return { save };
}
