import type { BlockType, GameBoard, SceneObject } from '../../board/types';
import type { ActiveCard } from '../../cards/types';
import type { RunStateOwners } from '../run-state-owners';
import { createSoloSaveCells, type SoloSaveCellDeps } from './cells';
import { cloneSoloData } from './data';
import type { RunFieldCheckpoint } from './interrupted-game-fields';
import type { SavedAuxiliaryState } from './runtime';
import type {
  PlainRecord,
  SavedBoardEffects,
  SavedParasite,
  SavedRunState,
  SoloMode,
  SoloSave,
} from './types';

/** The live records, read anew for each capture and each restore. */
export interface SoloRunRecords
  extends Pick<
    RunStateOwners,
    'cards' | 'xp' | 'resonance' | 'ranking' | 'survivalProgress' | 'survivalHazards' | 'bombDrought'
  > {
  board: GameBoard;
  cols: number;
  /** Rewards that the level hides only once, and has hidden. */
  hiddenRewards: Set<BlockType>;
  attacks: { hideNextActive: boolean; hideNextTurnsRemaining: number };
}

export interface SoloCheckpointPorts extends SoloSaveCellDeps {
  read(): SoloRunRecords;
  fields: RunFieldCheckpoint;
  /** The world in which the run can be launched again. */
  worldRef(mode: SoloMode): unknown;
  captureParasites(): SavedParasite[];
  captureBoardEffects(): SavedBoardEffects;
  captureRuntime(): SavedAuxiliaryState;

  prepareRestore(): void;
  clearCurrent(): void;
  resetGrid(): void;
  setCols(cols: number): void;
  /** Gives bombs and skulls the look that the cards ask for. */
  restoreCardTextures(): void;
  createGhost(type: BlockType, details: { brickColor?: string }): SceneObject;
  restoreBoardEffects(saved: SavedBoardEffects | undefined): void;
  restoreParasites(saved: readonly SavedParasite[] | undefined): void;
  restoreRuntime(saved: SavedAuxiliaryState | undefined): void;
  finishRestore(): void;
}

export interface SoloGameCheckpoint {
  /** Reads the running game out. The board has to rest. */
  capture(mode: SoloMode): SoloSave;
  /** Puts a saved game onto a freshly launched one of the same mode and level. */
  restore(save: SoloSave): void;
}

export function createSoloGameCheckpoint(ports: SoloCheckpointPorts): Readonly<SoloGameCheckpoint> {
  const cells = createSoloSaveCells(ports);

  function captureState(records: SoloRunRecords): SavedRunState {
    const { cards, xp, resonance, ranking, attacks } = records;
    return cloneSoloData({
      ...ports.fields.capture(),
      ...cards.snapshot(),
      ...xp.snapshot(),
      ...resonance.snapshot(),
      highscoreRunDurationSeconds: ranking.elapsedSeconds,
      survivalProgress: records.survivalProgress.snapshot(),
      survivalHazards: records.survivalHazards.snapshot(),
      bombDroughtCount: records.bombDrought.count,
      hiddenRewards: [...records.hiddenRewards],
      hideNextActive: attacks.hideNextActive,
      hideNextTurnsRemaining: attacks.hideNextTurnsRemaining,
      parasites: ports.captureParasites(),
      boardEffects: ports.captureBoardEffects(),
      runtime: ports.captureRuntime(),
    }) as SavedRunState;
  }

  /** Survival counts a card's life in levels. */
  function dropCardClocks(cards: readonly ActiveCard[]): void {
    for (const card of cards as (ActiveCard & { turnsUntilLevelEffect?: number })[]) {
      delete card.secondsRemaining;
      delete card.turnsUntilLevelEffect;
    }
  }

  function restoreState({ mode, state }: SoloSave): void {
    const records = ports.read();
    // A field that an older save lacks keeps its value; a run of unknown honesty doesn't enter the rankings.
    const adminUsedForRun = state.adminUsedForRun !== false;
    ports.fields.restore({ ...ports.fields.capture(), ...state, adminUsedForRun });
    records.cards.restore(state);
    if (mode === 'survival') dropCardClocks(records.cards.activeCards);
    records.xp.restore(state);
    records.resonance.restore(state);
    ports.restoreCardTextures();
    records.ranking.restore(state.highscoreRunDurationSeconds ?? 0);
    records.survivalProgress.restore(state.survivalProgress);
    records.survivalHazards.restore(state.survivalHazards);
    records.bombDrought.restore(state.bombDroughtCount);
    records.hiddenRewards.clear();
    for (const type of state.hiddenRewards ?? []) records.hiddenRewards.add(type);
    records.attacks.hideNextActive = Boolean(state.hideNextActive);
    records.attacks.hideNextTurnsRemaining = state.hideNextTurnsRemaining || 0;
  }

  /** Slot by slot: a cell's look may depend on what already stands. */
  function restoreGrid(board: GameBoard, saved: SoloSave['board']['grid']): void {
    board.grid = saved.map((row) => row.map(() => null));
    saved.forEach((cellsOfRow, row) => {
      cellsOfRow.forEach((cell, col) => {
        if (cell) board.grid[row][col] = cells.rebuildCell(cell, row, col);
      });
    });
  }

  function restorePiece(board: GameBoard, saved: SoloSave['board']['current']): void {
    const { row, col, vy, brickColor } = saved.data;
    board.current = cells.rebuildPiece(saved, row, col, vy);
    const ghost = ports.createGhost(saved.type, { brickColor: brickColor as string | undefined });
    ghost.visible = false;
    ports.addToScene(ghost);
    board.ghostObj = ghost;
  }

  return Object.freeze<SoloGameCheckpoint>({
    capture(mode) {
      const records = ports.read();
      const { board, cols } = records;
      if (!board.current) throw new Error('A game without a falling piece has no checkpoint');
      // First: it may still take cells off the board that belong to no black hole.
      const state = captureState(records);
      return {
        version: 1,
        mode,
        savedAt: Date.now(),
        worldRef: cloneSoloData(ports.worldRef(mode)) as PlainRecord,
        board: {
          cols,
          grid: board.grid.map((row) => row.map((cell) => cell && cells.capture(cell))),
          current: cells.capture(board.current) as SoloSave['board']['current'],
        },
        state,
      };
    },

    restore(save) {
      const { cols, grid, current } = save.board;
      ports.prepareRestore();
      ports.clearCurrent();
      ports.resetGrid();
      ports.setCols(cols);
      restoreState(save);
      const { board } = ports.read();
      restoreGrid(board, grid);
      ports.restoreBoardEffects(save.state.boardEffects);
      restorePiece(board, current);
      ports.restoreParasites(save.state.parasites);
      ports.restoreRuntime(save.state.runtime);
      ports.finishRestore();
    },
  });
}
