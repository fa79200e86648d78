/*
 * Builds the view of match effects and the view of floating notices on one shared projection from
 * world points to the stage, and returns their operations under the names the game's ports use.
 * Both views get the same timers, stage lookup and cell positions. Layout and clearing go over
 * both views together, while legendary finds, treasures and jackpot rewards are handed on to other
 * ports.
 */
import { createFloatingNoticeView } from '../../../game/effects/floating-notice-view';
import { createMatchEffectsView } from '../../../game/effects/match-effects-view';
import { createStageProjection } from '../../../game/render/stage-projection';
import { BLOCK_DEFS } from '../../../rules/block-table';
import type { MatchEffectsPorts, StageNotices } from './match-effects-types';

export function createStageNotices(api: MatchEffectsPorts): StageNotices {
  const { document, startTimeout, cancelTimeout, cellPos, rectToBodyRect } = api;
  // Read at each use, because the lifecycle creates and releases the stage; a stage taken once
  // here could go stale.
  const getStage = () => api._gameplayViewLifecycle.stage;

  const { pointFromWorld: stagePointFromWorld } = createStageProjection({
    document,
    stage: getStage,
    camera: () => api._gameplayCamera.camera,
    rectToBodyRect,
  });
  const effects = createMatchEffectsView({
    document,
    startTimeout,
    cancelTimeout,
    getStage,
    cellPos,
    stagePointFromWorld,
    now: () => api.performance.now(),
  });
  const notices = createFloatingNoticeView({
    document,
    startTimeout,
    cancelTimeout,
    getStage,
    cellPos,
    stagePointFromWorld,
    rectToBodyRect,
    playPickupSound: () => api.playPotionEarnedSound(),
    onLayout: layoutAll,
    blockDefs: BLOCK_DEFS,
    translate: api.t,
    locale: api.localeForLang,
    assetUrl: api.activeBlockAssetUrl,
  });

  // As a function declaration this is hoisted, so the notices view above can already take it as
  // onLayout. It reads effects and notices when it runs, so it must not be called before both are
  // built.
  function layoutAll(): void {
    api._versusAttackPresentationView.layoutNotices();
    effects.layout();
    notices.layout();
  }

  return {
    stagePointFromWorld,
    _bombBlastFxActive: effects.bombs,
    _showBombTripleFx: effects.showBomb,
    _showSecretMatchTrace: effects.showSecret,

    // The details are spread last and win over the arguments: a lifetimeMs of 500 in them replaces
    // the default 1200. Null details add nothing.
    showFloatingText(text, x, y, kind = 'link', delayMs = 0, lifetimeMs = 1200, details = null) {
      const notice = { text, x, y, kind, lifetimeMs, ...details };
      notices.enqueue(notice, { delayMs, priority: details?.priority });
    },
    _floatingTextQueue: notices.queue,
    _drainFloatingTextQueue: notices.drain,
    _layoutFloatingTextEntry: notices.layoutEntry,
    _layoutFloatingTexts: layoutAll,
    _clearFloatingTexts() {
      // The dropped notices are kept, because each still has to be finished as cancelled once the
      // bombs, the secrets and the potion card feedback are gone.
      const dropped = notices.clear();
      effects.clearBombs();
      effects.clearSecrets();
      api._clearAutoPotionCardConsumeFeedback();
      // Last: their owners may show something new.
      for (const notice of dropped) notices.finish(notice, { cancelled: true });
    },

    _showSecretMatchNotice: notices.showSecretMatch,
    _showSecretFoundNotice: () => api._legendaryNotices.secretFound(),
    _showItemPickup: (item, source, options) =>
      notices.showItemPickup(api._inventoryItemMeta(item), source, options),
    _showTreasurePickup: (type, source = null) => api._treasureRewards.showTreasurePickup(type, source),
    _queueJackpotRewardNotice: (kind, value) => api._jackpotRoundController.queueRewardNotice(kind, value),
    _flushJackpotRewardNotices: (kept = []) => api._treasureRewards.flushJackpotRewardNotices(kept),
  };
}
