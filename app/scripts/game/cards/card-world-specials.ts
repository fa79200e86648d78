import type {
  AuthoredBoard,
  AuthoredCell,
  CampaignData,
  LevelEntry,
} from '../../campaign/campaign-data-types';
import type { CampaignLevelInfo } from '../../campaign/level-resolver';
import { campaignCellType } from '../../rules/authored-cell';
import {
  BLOCK_DEFS,
  blockIndexToId,
  isFixedEditorBlockType,
  isRandomEditorBlockType,
} from '../../rules/block-table';
import { isRecord } from '../../rules/is-record';
import type { FallbackLevelConfig } from '../../rules/worlds/level-configs';
import type { BlockType, Grid } from '../board/types';

export interface CardWorldSpecialPorts {
  /** What a random placeholder may turn into. */
  randomTypePool(type: BlockType): readonly BlockType[];
  levelsPerWorld: number;
  levelConfigs: readonly Pick<FallbackLevelConfig, 'world' | 'globalLevel'>[];
  /** The level as it is played: in co-op, its variant for two. */
  campaignLevelVariant(level: LevelEntry): LevelEntry;
}

/** Where a special is looked for. */
export interface WorldSpecialContext {
  grid: Grid;
  rows: number;
  cols: number;
  /** The level open in the editor, or null. */
  readEditorCells(): AuthoredBoard | null | undefined;
  readActiveWorldData(): CampaignData | null | undefined;
  readActiveWorldInfo(): Pick<CampaignLevelInfo, 'wi' | 'world'> | null | undefined;
  worldNum: number | string;
}

export interface CardWorldSpecialResolver {
  /** Whether the special can turn up in this game. */
  hasSpecial(special: string, context: WorldSpecialContext): boolean;
  /** Whether an authored cell is the special, or may become it. */
  cellCanResolveTo(cell: AuthoredCell | null | undefined, special: string): boolean;
}

const FIRST_SKULL_LEVEL = 3;

/** What a campaign level lets fall when it doesn't say. */
const isAllowedByDefault = (special: string, globalLevel: number): boolean =>
  special === 'bomb' || (special === 'skull' && globalLevel >= FIRST_SKULL_LEVEL);

/** Whether such a block or obstacle lies on the board, or within its first rows and columns. */
export function boardHasSpecial(grid: Grid, special: string, rows = grid.length, cols?: number): boolean {
  for (const row of grid.slice(0, rows)) {
    for (const cell of row.slice(0, cols)) {
      if (!cell) continue;
      if (cell.kind === special) return true;
      if (cell.type !== undefined && blockIndexToId(cell.type) === special) return true;
    }
  }
  return false;
}

export function createCardWorldSpecialResolver(ports: CardWorldSpecialPorts): CardWorldSpecialResolver {
  function cellCanResolveTo(cell: AuthoredCell | null | undefined, special: string): boolean {
    const type = campaignCellType(cell);
    if (isRandomEditorBlockType(type)) {
      return ports.randomTypePool(type).some((candidate) => blockIndexToId(candidate) === special);
    }
    if (isFixedEditorBlockType(type)) return blockIndexToId(type) === special;
    const block = BLOCK_DEFS[type];
    return (block?.hazard || block?.special) === special;
  }

  const boardCanHold = (cells: AuthoredBoard | null | undefined, special: string): boolean =>
    isRecord(cells) && Object.values(cells).some((cell) => cellCanResolveTo(cell, special));

  function levelEnables({ allowedSpecials }: LevelEntry, special: string, globalLevel: number): boolean {
    if (allowedSpecials && Object.hasOwn(allowedSpecials, special)) return allowedSpecials[special] === true;
    return isAllowedByDefault(special, globalLevel);
  }

  /** Undefined when no world with levels is played. */
  function worldHolds(context: WorldSpecialContext, special: string): boolean | undefined {
    const data = context.readActiveWorldData();
    const info = Array.isArray(data?.worlds) ? context.readActiveWorldInfo() : null;
    const levels = info?.world?.levels;
    if (!data || !info || !Array.isArray(levels) || levels.length === 0) return undefined;

    const levelsBefore = data.worlds
      .slice(0, info.wi)
      .reduce((sum, world) => sum + (world?.levels?.length ?? ports.levelsPerWorld), 0);
    const worldId = info.world.id ?? info.world.worldId;
    return levels.some((stored, index) => {
      const level = ports.campaignLevelVariant(stored) ?? {};
      if (levelEnables(level, special, levelsBefore + index + 1)) return true;
      if (worldId === undefined || level.id === undefined) return false;
      const cells = isRecord(level.cells) ? level.cells : data.cells?.[`${worldId}:${level.id}`];
      return boardCanHold(cells, special);
    });
  }

  return Object.freeze({
    cellCanResolveTo,
    hasSpecial(special: string, context: WorldSpecialContext) {
      if (boardHasSpecial(context.grid, special, context.rows, context.cols)) return true;
      // Before a playtest starts the board is empty, but the edited level already has its cells.
      if (boardCanHold(context.readEditorCells(), special)) return true;
      return (
        worldHolds(context, special) ??
        ports.levelConfigs.some(
          ({ world, globalLevel }) => world === context.worldNum && isAllowedByDefault(special, globalLevel),
        )
      );
    },
  });
}
