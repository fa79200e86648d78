import type { FallingRewardReleaseSession } from '../../board/contacts/falling-reward-release';
import type { BlockType } from '../../board/types';
import type { LevelSecret } from '../../launch/types';
import type { SecretRevealView } from './reveal-view';

export type { SecretRevealView };

/** The hidden pattern of a level, and the rewards that fall for it or for a large link. */
export interface SecretRewardComposition {
  _secretRevealView: SecretRevealView;
  /** Null for a secret with any fault in it. */
  _normalizeLevelSecret(secret: unknown, cols: number): LevelSecret | null;
  /** True once in a level: when the board shows the pattern for the first time. */
  _checkLevelSecretPattern(): boolean;
  _revealLevelSecretClues(): boolean;
  _updateSecretClueFlash(now: number): void;
  _clearSecretClueFlash(): void;
  /** False when the goggles have nothing to show: they aren't used up then. */
  _useSecretGoggles(): boolean;
  _updateSecretGogglesPreview(now: number): void;
  _clearSecretGogglesPreview(): void;
  /** Answers the type that a link has earned, or null. */
  _queueDeathmatchTripleReward(blockType: BlockType, linkSize: number): BlockType | null;
  _releasePendingSecretRewards: FallingRewardReleaseSession['releaseSecretRewards'];
  _releasePendingDeathmatchTripleRewards: FallingRewardReleaseSession['releaseDeathmatchTripleRewards'];
  _secretRewardsNeedResolution: FallingRewardReleaseSession['needsResolution'];
  _collectFallingSecretReward: FallingRewardReleaseSession['collectFallingReward'];
  _secretRewardSweptContact: FallingRewardReleaseSession['sweptContact'];
}
