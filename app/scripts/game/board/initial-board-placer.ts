/*
 * Chooses and places the starting cells of a level. Deathmatch places none, a level without an
 * authored entry gets seeded bricks, and any other level gets its layout, in which random
 * placeholders are resolved after the fixed entries. Each route first prepares the unique hidden
 * rewards. Cells go straight into the grid that the deps return, so a slot filled earlier is left
 * alone by whatever comes later.
 */
import type { AuthoredBoard, AuthoredCell, CampaignData } from '../../campaign/campaign-data-types';
import { campaignCellType } from '../../rules/authored-cell';
import { isRandomEditorBlockType } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { RandomSource } from '../../rules/seeded-random';
import type { BlockType, BoardCell, Grid, GridPosition, SceneObject, ScenePoint } from './types';

export interface InitialBoardPlacerDeps {
  isDeathmatchMode(): boolean;
  activeLevelConfig(): { globalLevel: number; level: number };
  /** Where the layout of an authored level is kept, null for a level that nobody has authored. */
  campaignLevelKey(
    globalLevel: number,
  ): { worldId?: number | string; levelId?: number | string; cells?: AuthoredBoard } | null;
  activeWorldData(): Pick<CampaignData, 'cells'> | null | undefined;
  /** Clears the level's reservations and reserves what the layout holds. */
  prepareUniqueHiddenRewardsForLevel(layout?: AuthoredBoard): void;
  cols(): number;
  grid(): Grid;
  placeCampaignInitialCell(row: number, col: number, type: BlockType, cellValue?: unknown): boolean;
  resolveRandomInitialCell(placeholderType: BlockType, row: number, col: number): BlockType;
  editorIsStructuralObstacleType(type: BlockType): boolean;
  isRuntimeStructuralObstacleCell(cell: BoardCell | null | undefined): boolean;
  seededRandom(seed: number): RandomSource;
  createFixedBrickGroup(): SceneObject;
  createBrickCell(
    obj: SceneObject,
    resistance: number,
    extras: Pick<BoardCell, 'fixed' | '_authoredLevelCell'>,
  ): BoardCell;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(object: SceneObject): void;
  addToScene(object: SceneObject): void;
}

export interface InitialBoardPlacer {
  /** Fills the fresh grid with the starting cells of the active level. */
  place(): void;
}

const isMap = (value: unknown): value is AuthoredBoard =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const FIRST_BRICK_ROW = 6;
const LAST_BRICK_ROW = BOARD_ROWS - 4;

export function createInitialBoardPlacer(deps: InitialBoardPlacerDeps): InitialBoardPlacer {
  // A key that does not match gives NaN for both numbers, and NaN fails the comparisons, so
  // malformed keys return null just like `14,0` on a board of 14 rows.
  function positionOf(key: string): GridPosition | null {
    const [, row, col] = key.match(/^(\d+),(\d+)$/) ?? [];
    const position = { row: Number(row), col: Number(col) };
    return position.row < BOARD_ROWS && position.col < deps.cols() ? position : null;
  }

  const isTaken = ({ row, col }: GridPosition): boolean => Boolean(deps.grid()[row]?.[col]);

  /** Placeholders come last, from the bottom up, so that each sees what it will stand on. */
  function placeLayout(layout: AuthoredBoard): void {
    const placeholders: (GridPosition & { type: BlockType })[] = [];
    for (const [key, value] of Object.entries(layout)) {
      const position = positionOf(key);
      if (!position || isTaken(position)) continue;
      const type = campaignCellType(value as AuthoredCell);
      if (isRandomEditorBlockType(type)) placeholders.push({ ...position, type });
      else deps.placeCampaignInitialCell(position.row, position.col, type, value);
    }
    placeholders.sort((a, b) => b.row - a.row);
    for (const placeholder of placeholders) {
      // Waiting placeholders do not occupy the grid, so keys such as `3,4` and `03,4` can both be
      // waiting for one slot; the first one placed keeps it.
      if (isTaken(placeholder)) continue;
      const { row, col } = placeholder;
      const type = deps.resolveRandomInitialCell(placeholder.type, row, col);
      // An obstacle resting on another obstacle gets gravity and falls with it; on the bottom row
      // there is no slot below, so nothing is stacked.
      const stacked =
        deps.editorIsStructuralObstacleType(type) &&
        deps.isRuntimeStructuralObstacleCell(deps.grid()[row + 1]?.[col]);
      deps.placeCampaignInitialCell(row, col, type, stacked ? { gravity: true } : null);
    }
  }

  function tryBrick(row: number, col: number): boolean {
    const cols = deps.cols();
    const slots = deps.grid()[row];
    if (!slots || row < FIRST_BRICK_ROW || row > LAST_BRICK_ROW || col < 0 || col >= cols) return false;
    // Leaves gaps in each row: with 8 columns a row that has 5 fixed cells takes no more. Narrow
    // boards may still hold one.
    if (slots[col] || slots.filter((cell) => cell?.fixed).length >= Math.max(1, cols - 3)) return false;
    const object = deps.createFixedBrickGroup();
    const { x, y, z = 0 } = deps.cellPos(row, col);
    object.position.set(x, y, z);
    deps.applyPosTilt(object);
    deps.addToScene(object);
    slots[col] = deps.createBrickCell(object, 2, { fixed: true, _authoredLevelCell: true });
    return true;
  }

  /** The same bricks on every play of a level at one board width. */
  function placeProceduralBricks(): void {
    const { globalLevel, level } = deps.activeLevelConfig();
    const cols = deps.cols();
    // Global level 24 with level 8 gives 2 + 3 + 2 = 7 bricks; 8 is the limit.
    const count = Math.min(8, 2 + Math.floor(globalLevel / 8) + Math.floor(level / 3));
    if (!(count > 0)) return;
    const random = deps.seededRandom(9109 + globalLevel * 137 + cols * 17);
    let placed = 0;
    // Refused slots use up attempts too, so a crowded board ends the loop with fewer bricks: 2
    // bricks get at most 56 tries.
    for (let attempt = 0; attempt < count * 28 && placed < count; attempt++) {
      const row = FIRST_BRICK_ROW + Math.floor(random() * (BOARD_ROWS - 10));
      const col = Math.floor(random() * cols);
      if (tryBrick(row, col)) placed++;
    }
    if (level < 5) return;
    // Level 5 gives row 8, and from level 6 on the result stays at row 9 on a board of 14 rows.
    const row = Math.min(BOARD_ROWS - 5, FIRST_BRICK_ROW + Math.floor(level / 2));
    const center = Math.floor(cols / 2);
    tryBrick(row, center - 1);
    tryBrick(row, center + 1);
  }

  return {
    place() {
      if (deps.isDeathmatchMode()) {
        deps.prepareUniqueHiddenRewardsForLevel();
        return;
      }
      const entry = deps.campaignLevelKey(deps.activeLevelConfig().globalLevel);
      if (!entry) {
        deps.prepareUniqueHiddenRewardsForLevel();
        placeProceduralBricks();
        return;
      }
      const shared = deps.activeWorldData()?.cells?.[`${entry.worldId}:${entry.levelId}`];
      // The level's own cells win over the shared ones, even when empty. With neither, the board
      // starts empty rather than with procedural bricks.
      const layout = [entry.cells, shared].find(isMap) ?? {};
      // Before placing, since the preparation clears reservations and would drop those made for
      // placed cells.
      deps.prepareUniqueHiddenRewardsForLevel(layout);
      placeLayout(layout);
    },
  };
}
