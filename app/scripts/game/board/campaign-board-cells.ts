/*
 * Turns authored level cells into live board cells. Placement starts in
 * `placeCampaignInitialCell`, which sends fixed obstacles one way and blocks another; both build a
 * scene object, stand it at its slot and write the finished cell into the shared grid. Random
 * placeholders are a separate step: `resolveRandomInitialCell` returns a concrete type and places
 * nothing. It reads the neighbours already in the grid, so the result can depend on which cells
 * were placed before it. Gravity is settled by `resolveInitialBlockGravity`, which needs the
 * filled grid.
 */
import {
  type AuthoredCellDetails,
  authoredCellDetails,
  authoredHiddenReward,
  authoredMysteryTarget,
} from '../../rules/authored-cell';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  BOARD_FLIP_TYPE,
  blockIdToIndex,
  ICE_TYPE,
  isBrickBlockType,
  isFixedEditorBlockType,
  MISTERY_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  RANDOM_STANDARD_BLOCK_TYPE,
  SECRET_GOGGLES_TYPE,
} from '../../rules/block-table';
import { normalizeBrickColor, resolveBrickColor } from '../../rules/brick-colors';
import { resolveAuthoredLevelGravity } from './gravity/gravity';
import type { RandomEditorItemType } from './random-editor-item';
import type { BlockType, BoardCell, Grid, SceneObject, ScenePoint } from './types';

/** What a cell maker reads of an authored cell; only `gravity` and `brickColor` stay on the cell. */
export interface HiddenRewardExtras {
  /** A present key is final, even when it is empty. */
  hiddenReward?: string | number | null;
  suppressAutomaticHiddenReward?: boolean;
}

export interface CampaignBlockExtras extends HiddenRewardExtras {
  boardFlipIntervalMs?: unknown;
  mysteryTarget?: string | number | null;
  structuralObstacle?: boolean;
}

export interface TypeDrawOptions {
  excludeTypes: ReadonlySet<BlockType> | readonly BlockType[];
  random(): number;
}

export interface CampaignBoardCellsDeps {
  rows: number;
  columns(): number;
  grid(): Grid;
  createBlockGroup(type: BlockType): SceneObject;
  createFixedObstacleGroup(type: BlockType, options: { brickColor?: string }): SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(object: SceneObject): void;
  addToScene(object: SceneObject): void;
  mysteryCellData(
    type: BlockType,
    obj: SceneObject,
    extra: { gravity: boolean; mysteryTarget?: string | number | null },
  ): BoardCell;
  createFixedObstacleCell(
    type: BlockType,
    obj: SceneObject,
    extras: HiddenRewardExtras & { gravity: boolean; brickColor?: string },
  ): BoardCell;
  isHiddenRewardContainerCell(cell: BoardCell): boolean;
  applyHiddenRewardToBlockCell(cell: BoardCell, extras: HiddenRewardExtras): unknown;
  /** Ignores every type but those that a level holds once. */
  reserveUniqueHiddenRewardType(type: BlockType): void;
  uniqueHiddenRewards: ReadonlySet<BlockType>;
  secretGogglesAvailable(): boolean;
  /** The valid countdown of a board flip clock, or null. */
  boardFlipInterval(value: unknown): number | null;
  chooseBoardFlipInterval(random: () => number): number;
  setBoardFlipInterval(object: SceneObject, intervalMs: number): void;
  applyGravity(): unknown;
  /** The same numbers for every player of a synchronized match. */
  gameplayRandomForEvent(domain: string, index: number): () => number;
  randomConfiguredStandardType(options: TypeDrawOptions): BlockType;
  randomEditorItemType: RandomEditorItemType;
  /** The types that a placeholder may become. */
  editorRandomTypePool(placeholderType: BlockType): readonly BlockType[];
  /** Leaves the board flip clock out while one is in play. */
  randomTypeFromPool(pool: readonly BlockType[], options: TypeDrawOptions): BlockType;
  /** Types that a designer may not put beside their like. */
  editorBlocksMustNotTouch(type: BlockType): boolean;
}

export interface CampaignBoardCells {
  /** False only for secret goggles that the level cannot offer. */
  placeCampaignInitialCell(row: number, col: number, type: BlockType, cellValue?: unknown): boolean;
  /** Places a block or an anvil, no fixed obstacle. */
  addCampaignBlock(
    row: number,
    col: number,
    type: BlockType,
    gravity?: boolean,
    extras?: CampaignBlockExtras,
  ): void;
  resolveRandomInitialCell(placeholderType: BlockType, row: number, col: number): BlockType;
  /** Decides which authored cells hang, and lets items without support drop. */
  resolveInitialBlockGravity(): void;
}

/**
 * Row and column offsets of the slots above, below, left and right. Diagonal slots do not count as
 * neighbours.
 */
const NEIGHBOURS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

export function createCampaignBoardCells(deps: CampaignBoardCellsDeps): CampaignBoardCells {
  function stand(object: SceneObject, row: number, col: number): void {
    const { x, y, z = 0 } = deps.cellPos(row, col);
    object.position.set(x, y, z);
    deps.applyPosTilt(object);
    deps.addToScene(object);
  }

  // The authored mark goes on here, so blocks and fixed obstacles both carry it. A row that the
  // grid does not have is skipped.
  function setCell(row: number, col: number, cell: BoardCell): void {
    cell._authoredLevelCell = true;
    const slots = deps.grid()[row];
    if (slots) slots[col] = cell;
  }

  const holdsBoardFlip = (): boolean =>
    deps.grid().some((slots) => slots.some((cell) => cell?.type === BOARD_FLIP_TYPE));

  // A valid authored interval wins. Otherwise one is drawn from an event numbered by the slot:
  // with 8 columns, row 2 and column 3 give index 19. The draw therefore does not depend on how
  // many clocks or cells came before.
  function startClock(object: SceneObject, row: number, col: number, authored: unknown): void {
    const interval =
      deps.boardFlipInterval(authored) ??
      deps.chooseBoardFlipInterval(
        deps.gameplayRandomForEvent('board-flip-initial', row * deps.columns() + col),
      );
    deps.setBoardFlipInterval(object, interval);
  }

  // Mystery cells and anvils return early, so the structural mark reaches plain blocks alone. An
  // anvil starts with strength 1.
  function blockCell(
    type: BlockType,
    obj: SceneObject,
    gravity: boolean,
    extras: CampaignBlockExtras,
  ): BoardCell {
    if (type === MISTERY_TYPE) {
      return deps.mysteryCellData(type, obj, { gravity, mysteryTarget: extras.mysteryTarget });
    }
    if (type === ANVIL_TYPE) return { type, kind: 'anvil', obj, gravity, anvilStrength: 1 };
    const cell: BoardCell = { type, kind: 'block', obj, gravity };
    if (extras.structuralObstacle) cell._editorStructuralObstacle = true;
    return cell;
  }

  function addCampaignBlock(
    row: number,
    col: number,
    requestedType: BlockType,
    gravity = true,
    extras: CampaignBlockExtras = {},
  ): void {
    // This check and the two after it return before a scene object exists, so a refused block
    // leaves nothing behind in the scene.
    if (row < 0 || row >= deps.rows || col < 0 || col >= deps.columns()) return;
    // The first cell in a slot stays; a later block for the same slot is dropped without notice.
    if (deps.grid()[row]?.[col]) return;
    if (requestedType === BOARD_FLIP_TYPE && holdsBoardFlip()) return;
    // Brings any number into the range of the block table: 2.9 becomes 2, -4 and NaN become 0, and
    // a number past the end becomes the last index.
    const type = Math.min(BLOCK_DEFS.length - 1, Math.max(0, Math.trunc(requestedType) || 0));

    const obj = deps.createBlockGroup(type);
    if (type === BOARD_FLIP_TYPE) startClock(obj, row, col, extras.boardFlipIntervalMs);
    stand(obj, row, col);
    const cell = blockCell(type, obj, gravity, extras);
    setCell(row, col, cell);

    // The block's own type and its mystery target are reserved before its hidden reward is handled
    // below, so both already count as taken by then.
    deps.reserveUniqueHiddenRewardType(type);
    if (cell.mysteryTargetType !== undefined) deps.reserveUniqueHiddenRewardType(cell.mysteryTargetType);
    if (deps.isHiddenRewardContainerCell(cell)) {
      const { hiddenReward, suppressAutomaticHiddenReward } = extras;
      // The presence of the key matters, not just its value. An absent key leaves the reward open,
      // while a present one is final even when it holds null, so the key is copied only if the
      // extras have it.
      const named = 'hiddenReward' in extras ? { hiddenReward } : {};
      deps.applyHiddenRewardToBlockCell(cell, { ...named, suppressAutomaticHiddenReward });
    }
  }

  // Unlike `addCampaignBlock`, this writes the slot without looking at it first, so row and column
  // must name a free slot on the board.
  function placeFixedObstacle(
    row: number,
    col: number,
    type: BlockType,
    details: AuthoredCellDetails | null,
    reward: HiddenRewardExtras,
  ): void {
    // Only bricks get a colour. The fallback draw is named after row and column, so a brick
    // without an authored colour gets the same one for every player, whatever the order of
    // placement.
    const brickColor = isBrickBlockType(type)
      ? resolveBrickColor(details?.brickColor, () =>
          deps.gameplayRandomForEvent(`initial-brick-color:${row}:${col}`, 0)(),
        )
      : undefined;
    const obj = deps.createFixedObstacleGroup(type, { brickColor });
    stand(obj, row, col);
    // Gravity needs an authored value of exactly true. The default brick colour, which is what
    // `normalizeBrickColor` gives for undefined, is left off the cell, although the scene object
    // was built with it.
    const cell = deps.createFixedObstacleCell(type, obj, {
      gravity: details?.gravity === true,
      ...reward,
      ...(brickColor && brickColor !== normalizeBrickColor(undefined) ? { brickColor } : {}),
    });
    if (cell.kind === 'black_hole') {
      // The size is a whole number of at least 1: 2.7 becomes 2, -3 becomes 1, and a missing or
      // unreadable value becomes 1 as well.
      cell._blackHoleInitialSize = Math.max(1, Math.trunc(Number(details?.blackHoleSize)) || 1);
    }
    setCell(row, col, cell);
  }

  /** The authored reward and mystery target, without goggles that this level cannot offer. */
  function offeredObjects(details: AuthoredCellDetails | null) {
    const withheld = (id: string | number | null): boolean =>
      id !== null && blockIdToIndex(id) === SECRET_GOGGLES_TYPE && !deps.secretGogglesAvailable();
    const hidden = details && authoredHiddenReward(details);
    const target = details && authoredMysteryTarget(details);
    // Withheld goggles turn into an explicitly empty reward with the automatic one suppressed, so
    // that no other reward takes their place.
    const reward: HiddenRewardExtras = withheld(hidden)
      ? { hiddenReward: null, suppressAutomaticHiddenReward: true }
      : { hiddenReward: hidden, suppressAutomaticHiddenReward: false };
    return { reward, mysteryTarget: withheld(target) ? null : target };
  }

  return {
    addCampaignBlock,
    placeCampaignInitialCell(row, col, type, cellValue) {
      // Refused before anything is created or reserved. A result of true means that the type was
      // accepted; `addCampaignBlock` may still leave an occupied slot as it was.
      if (type === SECRET_GOGGLES_TYPE && !deps.secretGogglesAvailable()) return false;
      const details = authoredCellDetails(cellValue);
      const { reward, mysteryTarget } = offeredObjects(details);
      if (isFixedEditorBlockType(type)) {
        placeFixedObstacle(row, col, type, details, reward);
        return true;
      }
      const structuralObstacle = type === ICE_TYPE;
      // Ice is the one block that can take its gravity from the author here. Other blocks start
      // without gravity, whatever the cell says, until `resolveInitialBlockGravity` looks at the
      // whole board.
      const gravity = structuralObstacle && details?.gravity === true;
      // Without details the extras carry no `hiddenReward` key at all, which leaves the reward
      // open instead of naming an empty one.
      const extras = details
        ? { ...reward, boardFlipIntervalMs: details.boardFlipIntervalMs, mysteryTarget, structuralObstacle }
        : { structuralObstacle };
      addCampaignBlock(row, col, type, gravity, extras);
      return true;
    },
    resolveRandomInitialCell(placeholderType, row, col) {
      const grid = deps.grid();
      const neighbourTypes = new Set<BlockType>();
      for (const [r, c] of NEIGHBOURS) {
        // Slots beyond the edges read as undefined and exclude nothing.
        const type = grid[row + r]?.[col + c]?.type;
        if (type !== undefined) neighbourTypes.add(type);
      }
      // The event name holds the placeholder and the slot, so each random cell draws from its own
      // stream, and an added or removed cell elsewhere does not shift its numbers.
      const random = deps.gameplayRandomForEvent(`initial-cell:${placeholderType}:${row}:${col}`, 0);
      // A standard block avoids every neighbouring type: beside types 1 and 4 it becomes neither.
      if (placeholderType === RANDOM_STANDARD_BLOCK_TYPE) {
        return deps.randomConfiguredStandardType({ excludeTypes: neighbourTypes, random });
      }
      // An item ignores its neighbours and avoids the rewards that the level holds once and has
      // already given out.
      if (placeholderType === RANDOM_ITEM_BLOCK_TYPE) {
        return deps.randomEditorItemType({ excludeTypes: deps.uniqueHiddenRewards, random });
      }
      // Other placeholders avoid a neighbour's type only if that type must not stand beside its
      // like, so harmless repeats remain possible.
      const excludeTypes = [...neighbourTypes].filter((type) => deps.editorBlocksMustNotTouch(type));
      return deps.randomTypeFromPool(deps.editorRandomTypePool(placeholderType), { excludeTypes, random });
    },
    // Must run after the initial cells are placed, since support is judged on the whole grid.
    // Gravity is applied only when an item was found hanging; otherwise the board stays as
    // authored.
    resolveInitialBlockGravity() {
      const itemHangs = resolveAuthoredLevelGravity({
        grid: deps.grid(),
        rows: deps.rows,
        cols: deps.columns(),
      });
      if (itemHangs) deps.applyGravity();
    },
  };
}
