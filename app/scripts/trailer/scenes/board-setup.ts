/*
 * Stages the live board for the trailer's scenes. One stage board is made from the deps, and the
 * returned methods pass it to the layouts in the showcases module, which change the grid and
 * answer with the piece to play, or null. Priming is a separate pass over the grid that sets the
 * counters of gears, statues and lava to just before they act. It looks at the block above each of
 * them, so it has to run after the layouts.
 */
import type { CampaignData, WorldEntry } from '../../campaign/campaign-data-types';
import type { BlackHoleField } from '../../game/blocks/black-hole/field';
import { typeOfCell } from '../../game/board/cell-type';
import type { BoardCell } from '../../game/board/types';
import { STEAMPUNK_GEAR_TURNS } from '../../rules/block-catalog';
import {
  BOMB_TYPE,
  blockIdToIndex,
  CURSED_STATUE_BLOCK_TYPE,
  isStandardType,
  LAVA_BLOCK_TYPE,
  SKULL_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
} from '../../rules/block-table';
import { preferredLevelOffset, SCENE } from './scene-table';
import {
  feedBlackHoles,
  type GearShowcase,
  layGear,
  layIceRunway,
  layLinkOfFour,
  layMidgame,
  loadCrate,
  loadLava,
  loadStatues,
  type Opening,
} from './showcases';
import { createStageBoard, type StageBoardDeps } from './stage-board';

const CURSE_LEAD_MS = 1000;

export interface TrailerBoardSetupDeps extends StageBoardDeps {
  getActiveWorldData(): Pick<CampaignData, 'cells'> | null | undefined;
  blackHoleField: Pick<BlackHoleField, 'syncCores' | 'states'>;
  isStandardBlockCell(cell: BoardCell): boolean;
  updateGearIndicators(): void;
  cursedStatueCanWake(row: number, col: number): boolean;
  cursedStatueCurseIntervalMs(): number;
  cursedStatueRefreshTexture(cell: BoardCell): void;
  lavaHeatEligibleCell(cell: BoardCell): boolean;
  lavaHeatBurnThreshold(cell: BoardCell): number;
  lavaHeatStepForCell(cell: BoardCell): number;
  setLavaHeatVisual(cell: BoardCell, heat: number): void;
}

/** Stages the live board. What can't be laid on a level answers null. */
export interface TrailerBoardSetup {
  preferredLevelOffset(world: WorldEntry, sceneIndex: number): number;
  /** Brings every gear, statue and lava to the moment before it acts. */
  primeSceneMechanics(): void;
  prepareMidgameBoard(sceneIndex?: number): void;
  /** Only ice and crate need a certain piece. */
  prepareMechanicBoard(sceneIndex: number): Opening | null;
  preparePerfectJackpotBoard(): Opening | null;
  prepareUpgradeShowcaseBoard(): Opening | null;
  prepareVersusShowcaseBoard(): Opening | null;
  prepareGearShowcaseBoard(): GearShowcase | null;
}

export function createTrailerBoardSetup(deps: TrailerBoardSetupDeps): TrailerBoardSetup {
  const board = createStageBoard(deps);

  // Gears and lava are primed only with a suitable block directly above them, a statue only when
  // its own rule lets it wake. Other cells stay as they are.
  function prime(cell: BoardCell, row: number, col: number): void {
    const type = typeOfCell(cell);
    const load = board.at(row - 1, col);
    if (type === STEAMPUNK_GEAR_BLOCK_TYPE && load && deps.isStandardBlockCell(load)) {
      // One turn short of the full count, so the next turn completes it.
      cell._gearTurnCount = STEAMPUNK_GEAR_TURNS - 1;
      // Ties the count to this very block's object; a block laid here later would have another
      // one.
      cell._gearLoadedObj = load.obj;
    } else if (type === CURSED_STATUE_BLOCK_TYPE && deps.cursedStatueCanWake(row, col)) {
      cell._curseActive = true;
      // With an interval of 30000 ms the statue starts at 29000, one second before its curse is
      // due.
      cell._curseElapsedMs = deps.cursedStatueCurseIntervalMs() - CURSE_LEAD_MS;
      deps.cursedStatueRefreshTexture(cell);
    } else if (type === LAVA_BLOCK_TYPE && load && deps.lavaHeatEligibleCell(load)) {
      // The heat belongs to the block above, not to the lava. A threshold of 30 and a step of 5
      // give 25, so one more step burns it; a step larger than the threshold gives 0.
      const heat = Math.max(0, deps.lavaHeatBurnThreshold(load) - deps.lavaHeatStepForCell(load));
      load._lavaHeat = heat;
      load._lavaHeatVisual = heat;
      deps.setLavaHeatVisual(load, heat);
    }
  }

  return {
    // The world data is read at each call, so a change of the active world is seen. Without any,
    // the scene's own level is taken.
    preferredLevelOffset: (world, sceneIndex) =>
      preferredLevelOffset(world, sceneIndex, deps.getActiveWorldData()?.cells),
    primeSceneMechanics() {
      for (const [row, line] of deps.getGrid().entries()) {
        for (const [col, cell] of line.entries()) if (cell) prime(cell, row, col);
      }
      deps.updateGearIndicators();
    },
    prepareMidgameBoard: (sceneIndex = 0) => layMidgame(board, sceneIndex),
    prepareMechanicBoard(sceneIndex) {
      // Ice and crate return at once with their piece. The next three only change the board, and
      // scenes with a method of their own, such as gear, fall through to null untouched.
      if (sceneIndex === SCENE.ice) return layIceRunway(board);
      if (sceneIndex === SCENE.crate) return loadCrate(board);
      if (sceneIndex === SCENE.lava) loadLava(board);
      if (sceneIndex === SCENE.statue) loadStatues(board);
      if (sceneIndex === SCENE.blackHole) feedBlackHoles(board, deps.blackHoleField);
      return null;
    },
    preparePerfectJackpotBoard() {
      // The block table decides whether this id is a standard block; if it isn't, nothing is laid.
      const diamond = blockIdToIndex('diamond');
      return isStandardType(diamond) ? layLinkOfFour(board, diamond) : null;
    },
    prepareUpgradeShowcaseBoard: () => layLinkOfFour(board, SKULL_TYPE),
    prepareVersusShowcaseBoard: () => layLinkOfFour(board, BOMB_TYPE),
    prepareGearShowcaseBoard: () => layGear(board),
  };
}
