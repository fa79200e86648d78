/*
 * Answers the questions about secrets with null or false and shows neither preview nor clue, while
 * the contact test for falling rewards is the real one from the board code. Normalizing a secret
 * gives null whatever is passed in.
 */
import { sweptContact } from '../../game/board/falling-reward-contact';
import type { SecretRewardComposition } from '../../game/outcome/secret-reward-types';

/**
 * Snapshot and detach both return this very object, so callers must leave it unchanged; the view's
 * own two fields are a copy.
 */
const NOTHING_SHOWN = { gogglesPreview: null, clueFlash: null };

/** Stands in for level secrets until they are built: no level has one, and no link earns a falling reward. */
export const createSecretRewardComposition = (_: object): SecretRewardComposition => ({
  _secretRevealView: {
    ...NOTHING_SHOWN,
    snapshot: () => NOTHING_SHOWN,
    detach: () => NOTHING_SHOWN,
    restore() {},
    persistentSnapshot: () => ({ goggles: null, clue: null }),
    restorePersistent() {},
    clueTexture: null,
    forgetTexture() {},
  },
  _normalizeLevelSecret: () => null,
  _checkLevelSecretPattern: () => false,
  _revealLevelSecretClues: () => false,
  _updateSecretClueFlash() {},
  _clearSecretClueFlash() {},
  _useSecretGoggles: () => false,
  _updateSecretGogglesPreview() {},
  _clearSecretGogglesPreview() {},
  _queueDeathmatchTripleReward: () => null,
  _releasePendingSecretRewards: () => false,
  _releasePendingDeathmatchTripleRewards: () => false,
  _secretRewardsNeedResolution: () => false,
  _collectFallingSecretReward: () => false,
  _secretRewardSweptContact: sweptContact,
});
