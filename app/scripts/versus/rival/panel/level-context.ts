import type { CampaignWorldSpan } from '../../../campaign/campaign-progress';
import type { CampaignLevelInfo } from '../../../campaign/level-resolver';
import { MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../../rules/board-tuning';
import { clamp } from '../../../rules/numbers';
import { type BoardSample, type BoardStreamState, META } from '../../stream/board-frame';
import { isFiniteNumber, isSafeInteger } from '../../stream/wire-values';

type JourneySpan = Pick<CampaignWorldSpan, 'world' | 'start'>;

/** Where a rival plays in a campaign race: it may be another level, or world, than the player's. */
export interface OpponentLevelContext {
  cardId: string;
  /** Counted over all worlds. */
  level: number;
  /** The width that the layout keeps for the board, also while walls narrow it. */
  slotCols: number;
  world: CampaignLevelInfo['world'] | NonNullable<JourneySpan['world']>;
  /** 0 for no limit, null when nothing says. */
  timeMs: number | null;
}

export interface OpponentLocation {
  world: number | string;
  /** Within the world, from 1. */
  level: number;
}

/** Three sources on a global level, the best first. */
export interface LevelLookups {
  levelInfo(level: number): Pick<CampaignLevelInfo, 'world' | 'worldNum' | 'li' | 'levelData'> | null;
  worldForLevel(level: number): JourneySpan | null | undefined;
  baseConfig(level: number): (OpponentLocation & { boardCols?: number; timeMs?: number | null }) | null;
}

export interface OpponentLevelRequest extends LevelLookups {
  sample: BoardSample | null;
  cardId: string | undefined;
}

function levelOf(state: BoardStreamState | null | undefined): number | null {
  const level = state?.meta[META.level];
  return isSafeInteger(level) && level >= 1 ? level : null;
}

export function resolveOpponentLevelContext(request: OpponentLevelRequest): OpponentLevelContext | null {
  const level = levelOf(request.sample?.current);
  const liveCols = request.sample?.current.meta[META.cols];
  if (!level || !isSafeInteger(liveCols)) return null;
  const info = request.levelInfo(level);
  const world = info?.world ?? request.worldForLevel(level)?.world;
  if (!world) return null;

  const data = info?.levelData;
  const config = request.baseConfig(level);
  const configuredCols = Number(data?.cols) || config?.boardCols || liveCols;
  const timeMs = data?.timeUnlimited === true ? 0 : (data?.timeMs ?? config?.timeMs);
  return {
    cardId: request.cardId ?? '',
    level,
    slotCols: clamp(Math.max(liveCols, Math.floor(configuredCols)), MIN_BOARD_COLS, MAX_BOARD_COLS),
    world,
    timeMs: isFiniteNumber(timeMs) ? timeMs : null,
  };
}

/** The world and the level that the stats panel names. */
export function opponentLocation(
  state: BoardStreamState | null | undefined,
  lookups: LevelLookups,
): OpponentLocation | null {
  const level = levelOf(state);
  if (!level) return null;
  const info = lookups.levelInfo(level);
  if (info) return { world: info.worldNum, level: info.li + 1 };
  const route = lookups.worldForLevel(level);
  if (route?.world) return { world: route.world.id, level: level - route.start + 1 };
  const config = lookups.baseConfig(level);
  return config && { world: config.world, level: config.level };
}
