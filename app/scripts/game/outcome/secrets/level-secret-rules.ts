import {
  BLOCK_DEFS,
  blockIdToIndex,
  isFixedEditorBlockType,
  isHourglassType,
  isRandomEditorBlockType,
  SECRET_GOGGLES_TYPE,
} from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { BlockType, Grid, LevelSecretState } from '../../board/types';
import type { ActiveLevelConfig, LevelSecret } from '../../launch/types';
import { isUnlimitedTimeMs } from '../../launch/unlimited-time';

/** A pattern lies where a player can build: the rows above are for what falls. */
const PATTERN_ROWS = 12;

export interface LevelSecretRulesDeps {
  /** Whether a block of this type may be part of a pattern. */
  editorIsSecretPatternType(type: BlockType): boolean;
  /** The type of an authored cell: a block id, a type, or a record. */
  editorCellType(value: unknown): BlockType;
  activeLevelConfig(): Pick<ActiveLevelConfig, 'secret' | 'timeMs'>;
  levelSecretState(): LevelSecretState;
  /** A demo, a trailer or a recording: nobody plays. */
  isShowcase(): boolean;
  grid(): Grid;
  secretGogglesAvailable(): boolean;
  clearSecretGogglesPreview(): void;
  playSecretFoundSound(): void;
  showSecretFoundNotice(): void;
}

export interface LevelSecretRules {
  /** Null for a secret with any fault in it: half a pattern could never be told from a whole one. */
  normalize(secret: unknown, cols: number): LevelSecret | null;
  /** True once in a level: when the board shows the pattern for the first time. */
  checkPattern(): boolean;
}

const isKeyed = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const PATTERN_KEY = /^(\d+),(\d+)$/;
const COLUMN_KEY = /^\d+$/;

export function createLevelSecretRules(deps: LevelSecretRulesDeps): LevelSecretRules {
  function readPattern(authored: Record<string, unknown>, cols: number): LevelSecret['pattern'] | null {
    const pattern: LevelSecret['pattern'] = [];
    for (const [key, value] of Object.entries(authored)) {
      const place = PATTERN_KEY.exec(key);
      const row = Number(place?.[1]);
      const col = Number(place?.[2]);
      const type = blockIdToIndex(value);
      const isOnBoard = row >= BOARD_ROWS - PATTERN_ROWS && row < BOARD_ROWS && col < cols;
      if (!isOnBoard || !deps.editorIsSecretPatternType(type)) return null;
      pattern.push({ row, col, type });
    }
    return pattern;
  }

  function readRewards(authored: Record<string, unknown>, cols: number): LevelSecret['rewards'] | null {
    const rewards: LevelSecret['rewards'] = [];
    for (const [key, value] of Object.entries(authored)) {
      const col = Number(key);
      const type = deps.editorCellType(value);
      const isKnown =
        BLOCK_DEFS[type] !== undefined || isFixedEditorBlockType(type) || isRandomEditorBlockType(type);
      if (!COLUMN_KEY.test(key) || col >= cols || !isKnown) return null;
      rewards.push({ col, type, value });
    }
    return rewards;
  }

  return {
    normalize(secret, cols) {
      if (!isKeyed(secret) || !isKeyed(secret.pattern) || !isKeyed(secret.rewards)) return null;
      const pattern = readPattern(secret.pattern, cols);
      const rewards = readRewards(secret.rewards, cols);
      return pattern?.length && rewards?.length ? { pattern, rewards } : null;
    },
    checkPattern() {
      const { secret, timeMs } = deps.activeLevelConfig();
      const state = deps.levelSecretState();
      if (!secret || state.unlocked || deps.isShowcase()) return false;
      const grid = deps.grid();
      // However the blocks are turned.
      if (!secret.pattern.every(({ row, col, type }) => grid[row]?.[col]?.type === type)) return false;

      state.unlocked = true;
      state.pendingRewards = secret.rewards
        .filter(({ type }) => type !== SECRET_GOGGLES_TYPE || deps.secretGogglesAvailable())
        .filter(({ type }) => !isHourglassType(type) || !isUnlimitedTimeMs(timeMs))
        .map((reward) => ({ ...reward }));
      deps.clearSecretGogglesPreview();
      deps.playSecretFoundSound();
      deps.showSecretFoundNotice();
      return true;
    },
  };
}
