import type { AuthoredCell, AuthoredCellRecord } from '../campaign/campaign-data-types';
import type { BlockType } from '../game/board/types';
import { blockIdToIndex } from './block-table';

/** The details of an authored cell; a bare id or type has none. */
export type AuthoredCellDetails = Partial<AuthoredCellRecord>;

export const authoredCellDetails = (value: unknown): AuthoredCellDetails | null =>
  typeof value === 'object' && value !== null ? (value as AuthoredCellDetails) : null;

export const campaignCellType = (value: AuthoredCell | null | undefined): BlockType =>
  blockIdToIndex(authoredCellDetails(value)?.type ?? value);

/** The object that the designer hid inside; levels have named it in three ways. */
export const authoredHiddenReward = (details: AuthoredCellDetails): string | number | null =>
  details.hiddenReward ?? details.hiddenRewardType ?? details.reward ?? null;

export const authoredMysteryTarget = (details: AuthoredCellDetails): string | number | null =>
  details.mysteryTarget ?? details.mysteryTargetType ?? null;
