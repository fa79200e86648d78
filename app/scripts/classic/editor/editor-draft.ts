/** The campaign that is being edited, and its history. No page in here. */
import {
  type ClassicBoard,
  type ClassicCampaign,
  type ClassicLevel,
  classicCampaignSignature,
  cloneClassicLevels,
} from '../../rules/classic/campaign-file';
import {
  CLASSIC_COLUMNS,
  CLASSIC_MAX_LEVELS,
  CLASSIC_ROWS,
  TILE_EMPTY,
} from '../../rules/classic/dos-formats';

/**
 * Each entry is the whole campaign as JSON, so this bounds how much memory the history takes.
 */
const UNDO_LIMIT = 50;
/**
 * addLevel lays these over a copy of the selected level, so a parameter not named here is
 * inherited from that level.
 */
const NEW_LEVEL = { timer: 65, target: 10, spawnColumn: 0 };

/** It outlasts the overlay. World and level count from 0. */
export interface EditorSelection {
  world: number;
  level: number;
  tile: number;
}

/** What was last loaded or published. */
export interface Baseline {
  campaign: ClassicCampaign;
  signature: string;
  revision: number | null;
}

/**
 * The draft changes this object in place, so whoever passed it in sees the edits and the history
 * too.
 */
export interface DraftState {
  campaign: ClassicCampaign;
  baseline: Baseline;
  /**
   * Snapshots as JSON, newest last.
   */
  undo: string[];
  redo: string[];
}

export type LevelParameter = Exclude<keyof ClassicLevel, 'boards'>;

export interface EditorDraft {
  readonly state: DraftState;
  readonly selection: EditorSelection;
  /** Of the selected world. */
  levels(): ClassicLevel[];
  level(): ClassicLevel;
  differsFromBaseline(): boolean;
  /** All that is edited until the function that it gives is called makes one undo step. */
  beginStep(): () => void;
  /** Makes one undo step of the edits below, which make none by themselves. */
  change(edit: () => void): void;
  paint(cell: number, tile: number): void;
  setParameter(name: LevelParameter, value: number): void;
  addLevel(): void;
  moveLevel(by: 1 | -1): void;
  removeLevel(): void;
  clearBoard(): void;
  restoreWorld(source: ClassicCampaign): void;
  replaceCampaign(campaign: ClassicCampaign): void;
  undo(): void;
  redo(): void;
  /** Back to the baseline, for good. */
  discard(): void;
}

/**
 * The clone keeps later edits of the campaign out of the baseline.
 */
export const baselineOf = (campaign: ClassicCampaign, revision: number | null): Baseline => ({
  campaign: cloneClassicLevels(campaign),
  signature: classicCampaignSignature(campaign),
  revision,
});

/**
 * Each row is built separately; one shared row would make a painted cell appear in every row.
 */
const emptyBoard = (): ClassicBoard =>
  Array.from({ length: CLASSIC_ROWS }, () => new Array<number>(CLASSIC_COLUMNS).fill(TILE_EMPTY));

export function createEditorDraft(state: DraftState, selection: EditorSelection): EditorDraft {
  const levels = () => state.campaign.worlds[selection.world].levels;
  const level = () => levels()[selection.level];
  // The selected tile is left out, so undo returns to the edited level but keeps the tool in hand.
  const snapshot = () =>
    JSON.stringify({ campaign: state.campaign, world: selection.world, level: selection.level });

  // World goes first, because levels() reads it. With 5 levels, a selected level of 7 becomes 4.
  function clampSelection(): void {
    selection.world = Math.min(selection.world, state.campaign.worlds.length - 1);
    selection.level = Math.min(selection.level, levels().length - 1);
  }

  // Comparing whole snapshots means an edit that changes nothing adds no step and keeps the redo
  // list. Any real change empties redo, since its entries no longer follow from the present state.
  function beginStep(): () => void {
    const before = snapshot();
    return () => {
      if (snapshot() === before) return;
      state.undo = [...state.undo, before].slice(-UNDO_LIMIT);
      state.redo = [];
    };
  }

  // Moves one entry between the stacks. The present state is pushed before it is replaced, or the
  // way back would be lost; an empty stack changes nothing.
  function travel(from: string[], to: string[]): void {
    const entry = from.pop();
    if (!entry) return;
    to.push(snapshot());
    const { campaign, ...place } = JSON.parse(entry);
    state.campaign = campaign;
    Object.assign(selection, place);
  }

  // The selection may come from an earlier overlay and point past the end of this campaign.
  clampSelection();
  return {
    state,
    selection,
    levels,
    level,
    beginStep,
    differsFromBaseline: () => classicCampaignSignature(state.campaign) !== state.baseline.signature,
    change(edit) {
      const endStep = beginStep();
      edit();
      endStep();
    },
    // Cells count row by row from 0: with 8 columns, cell 19 would be row 2, column 3. Every board
    // of the level gets the same tile.
    paint(cell, tile) {
      for (const board of level().boards)
        board[Math.floor(cell / CLASSIC_COLUMNS)][cell % CLASSIC_COLUMNS] = tile;
    },
    setParameter(name, value) {
      level()[name] = value;
    },
    // The new level goes to the end, wherever the selection was, and is selected: push returns the
    // new length, so one less is its index.
    addLevel() {
      if (levels().length >= CLASSIC_MAX_LEVELS) return;
      selection.level = levels().push({ ...level(), ...NEW_LEVEL, boards: [emptyBoard(), emptyBoard()] }) - 1;
    },
    // A missing neighbour at either end stops the move. The selection travels with the level.
    moveLevel(by) {
      if (!levels()[selection.level + by]) return;
      const [moved] = levels().splice(selection.level, 1);
      selection.level += by;
      levels().splice(selection.level, 0, moved);
    },
    // A world keeps at least one level. Removing the last of 5 selects index 3; removing an
    // earlier one selects its successor.
    removeLevel() {
      if (levels().length > 1) levels().splice(selection.level, 1);
      clampSelection();
    },
    clearBoard() {
      level().boards = [emptyBoard(), emptyBoard()];
    },
    restoreWorld(source) {
      state.campaign.worlds[selection.world] = cloneClassicLevels(source).worlds[selection.world];
      selection.level = 0;
    },
    // The object is taken over without cloning, so later edits write into it.
    replaceCampaign(campaign) {
      state.campaign = campaign;
      Object.assign(selection, { world: 0, level: 0 });
    },
    undo: () => travel(state.undo, state.redo),
    redo: () => travel(state.redo, state.undo),
    // The baseline is cloned again so that it survives the next edits and can be discarded to more
    // than once.
    discard() {
      Object.assign(state, { campaign: cloneClassicLevels(state.baseline.campaign), undo: [], redo: [] });
      clampSelection();
    },
  };
}
