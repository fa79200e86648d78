/*
 * Builds the dialog for choosing a card out of the reward ports and publishes the ways to open,
 * close and describe it. A full bar and the upgrade item both go through the same show function,
 * which asks the co-op view for cards in a co-op game and opens the dialog directly otherwise. The
 * dialog reports back through callbacks that play sounds, apply the card and continue the game.
 * The ports of the hands must already be on the api, because several are read while the dialog is
 * being built.
 */
import { findCard } from '../../cards/card-catalog';
import type { RewardPorts } from '../reward-ports';
import { animateExperienceChoice } from './card-choice-animation';
import { createExperienceDialogController } from './card-choice-dialog';
import {
  renderExperienceInfo,
  renderExperienceRerollButton,
  setExperienceActionFocus,
} from './card-choice-hand-view';
import type { CardChoiceDialog } from './card-choice-types';
import { mountExperienceDialogView } from './card-choice-view';
import { isScreenTaken } from './screen-taken';
import { createUpgradeCardItemUse } from './upgrade-card-item-use';

/** What the trailer chooses from. */
const SHOWCASE_HAND = ['oracle_peek_5', 'centinel_3', 'bull_3'];

function createDialog(api: RewardPorts): CardChoiceDialog {
  const { document, _xpState: xpState, _runMode: runMode } = api;
  // Asked anew at each roll, since the armed flag is cleared while the dialog object lives on.
  const isShowcase = () => api._trailerCapture.active && runMode.trailerUpgradeShowcaseArmed;
  const forgetForcedCard = (): void => {
    xpState.forcedLegendaryCardId = '';
  };
  // Ports wrapped in a function are looked up at each call. Those passed bare, such as _applyCard
  // or _renderExperienceCards, are taken once here, so replacing them on the api later has no
  // effect on this dialog.
  return createExperienceDialogController({
    document,
    mountView: mountExperienceDialogView,
    applyI18n: () => api.applyI18n(),
    resetDialogDom: api._resetXPDialogDom,
    flowSession: api._xpFlowSession,
    state: xpState,
    cardState: api._cardState,
    setRunning: (running) => void api._playGate.setRunning(running),
    resetGameplayInput: () => api._resetGameplayInputState({ syncGamepadButtons: true }),
    clearAdminForcedLegendaryCard: forgetForcedCard,
    clearAdminForcedLegendaryCardUnlessSelected(card) {
      // The forced id survives only when the card taken is a collectible with that very id. Taking
      // an ordinary card, or another creature, forgets it.
      if (!card.collectible || card.id !== xpState.forcedLegendaryCardId) forgetForcedCard();
    },
    activeRerollCount: api._activeRerollCount,
    renderActionFocus: setExperienceActionFocus,
    renderRerollButton: renderExperienceRerollButton,
    rerollLabel: () => api.t('xp.reroll'),
    updateInfo: (card) => api._updateExperienceInfo(card),
    // An id that the catalog does not know is left out by the empty array, so the hand gets
    // shorter instead of holding a gap.
    rollCards: () =>
      isShowcase() ? SHOWCASE_HAND.flatMap((id) => findCard(api.CARD_DEFS, id) ?? []) : api._rollXPCards(),
    renderCards: api._renderExperienceCards,
    playOpenSound: () => api.playXPOpenSound(),
    playSelectSound: () => api.playXPSelectSound(),
    captureSelectedCollectible: api._captureSelectedCollectibleNow,
    applyCard: api._applyCard,
    animateChoice: (index) =>
      animateExperienceChoice(index, {
        document,
        rectToBodyRect: (rect) => api.rectToBodyRect(rect),
        computedStyle: (element) => api.computedStyle(element),
        // The matrix class comes from the window of the api, not from a global, so it belongs to
        // the same page as the elements that are measured.
        readMatrix: (transform) => new api.window.DOMMatrixReadOnly(transform),
        screenHeight: api.GAME_H,
      }),
    recoverRewardFlow: api._recoverXPRewardFlow,
    finishDialogAndContinue: api._finishXPDialogAndContinue,
    sharedAction: (action, options) => api._coopModal.action(action, options),
    sharedComplete: () => api._coopModal.complete(),
    sharedRecover: () => api._coopRewardView.recoverCards(),
    sharedPointers: (...indexes) => api._coopRewardView.pointers(...indexes),
    selectCard: api._selectXPCard,
    closeDialog: () => api._closeExperienceDialog(),
    rerollCards: api._rerollExperienceCards,
    startVersusSkipCountdown: api._startVersusXPSkipCountdown,
    cancelVersusSkipCountdown: api._cancelVersusXPSkipCountdown,
    pendingLevelAdvance: () => api._levelCompletionState.pendingAdvance,
    levelCompletePendingCascade: () => api._levelCompletionState.pendingCascade,
    resumeGameplayIfNotPaused: () => api.resumeGameplayIfNotPaused(),
    trailerCaptureMode: () => api._trailerCapture.active,
    trailerUpgradeShowcaseArmed: () => runMode.trailerUpgradeShowcaseArmed,
    clearTrailerUpgradeShowcaseArmed() {
      runMode.trailerUpgradeShowcaseArmed = false;
    },
    trailerSceneTimeout: (callback, delayMs) => api._trailerSceneTimeout(callback, delayMs),
  });
}

/** The choice of a card: its dialog, and the two things that open it, a full bar and an item. */
export function createCardChoiceRuntime(api: RewardPorts) {
  const { document, _xpState: xpState } = api;
  const dialog = createDialog(api);
  // Both branches answer whether the choice came about, and the item below relies on that answer.
  const show: RewardPorts['_showXPDialog'] = (preparedRoll) =>
    api._runMode.coop ? api._coopRewardView.requestCards(preparedRoll) : dialog.open(preparedRoll);

  return {
    _experienceDialogController: dialog,
    _showXPDialog: show,
    _closeExperienceDialog: dialog.close,
    // The text ports are read inside the function, at each update. Without a card the info is
    // emptied.
    _updateExperienceInfo: (card) =>
      renderExperienceInfo(document, card, {
        durationLabel: api._xpDurationLabel,
        cardText: api._cardText,
        descriptionText: api._cardDescriptionText,
        descriptionMarkup: api._cardDescriptionMarkup,
      }),
    _useUpgradeCardItem: createUpgradeCardItemUse({
      runMode: api._runMode,
      xpState,
      // The item has to wait both while play is held and while something else has taken the
      // screen.
      isPlayHeld: () => api._playGate.isHeld() || isScreenTaken(api),
      potionState: api._potionLevelCompletion,
      inventoryExchangeActive: () => Boolean(api._versusInventoryExchangeSession.state()),
      attackState: api._versusAttackState,
      hasPendingBoardResolution: () => api._hasPendingBoardResolution(),
      boardGravitySettledReady: () => api.boardGravitySettledReady(),
      rollOffer: (source) => api._rollSynchronizedCardOffer(source),
      warmAssets: api._warmExperienceCardAssets,
      showDialog(cards) {
        // The way to give the item back is in place before the dialog opens, so it is there from
        // the first moment of the choice.
        xpState.returnPayment = () => void api._awardUpgradeCard({ silent: true });
        const isOpen = show([...cards]);
        // If no dialog came, the callback is dropped. Left behind, it could still award an upgrade
        // card for a choice that never began.
        if (!isOpen) xpState.returnPayment = null;
        return isOpen;
      },
    }),
  } satisfies Partial<RewardPorts>;
}
