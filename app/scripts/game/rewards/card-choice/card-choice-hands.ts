/*
 * Links the reward ports to the code that draws, rewords and rerolls a hand of cards. A hand goes
 * through renderCards, which stores it in cardState.pendingCardRoll and then draws it, so that
 * rewording and rerolling read the same hand back. The focus index and the phase flags come from
 * the shared _xpState. Calls to the dialog are deferred, because it does not exist yet when this
 * factory runs.
 */
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { toCoopHand } from '../coop/coop-reward-hand';
import type { RewardPorts } from '../reward-ports';
import { renderExperienceCards, rewordExperienceCards } from './card-choice-hand-view';
import type { CardChoiceDialog } from './card-choice-types';
import { ensureCataclysmShieldOffer } from './card-offer-shield';
import { createExperienceRerollController } from './card-reroll';

const PICTURES_AT_A_TIME = 6;

/** The dialog is built after the hands that it shows. */
const DIALOG_CALLS = [
  'actionButtons',
  'moveActionFocus',
  'select',
  'setActionFocus',
  'setActionsDisabled',
  'setKeyboardIndex',
] as const satisfies readonly (keyof CardChoiceDialog)[];

/** The hands of a choice: how they come onto the table, and how another one is dealt. */
export function createCardChoiceHands(api: RewardPorts) {
  const { document, _xpState: xpState, _cardState: cardState } = api;
  const dialog = createDeferredDomainCalls(() => api._experienceDialogController, DIALOG_CALLS);

  // An empty place in the hand adds nothing, and a card without an asset still adds its frame,
  // since filter(Boolean) drops empty paths.
  const cardAssets: RewardPorts['_experienceCardAssets'] = (cards) =>
    cards.flatMap((card) => (card ? [card.asset ?? '', api._cardFrameAsset(card)].filter(Boolean) : []));
  const warmCardAssets: RewardPorts['_warmExperienceCardAssets'] = (cards) =>
    api._preloadDecodedAssets(cardAssets(cards), { concurrency: PICTURES_AT_A_TIME });

  const renderCards: RewardPorts['_renderExperienceCards'] = (offered) => {
    // What both players see must stay as it was sent.
    const hand = api._coopModal.active
      ? offered
      : ensureCataclysmShieldOffer(offered, { board: api._gameBoard, definitions: api.CARD_DEFS });
    // The hand is stored after the shield check, not as it was offered. Slot numbers, the info
    // text and a later reword must refer to the cards that are drawn.
    cardState.pendingCardRoll = hand;
    renderExperienceCards(document, hand, {
      cardMarkup: (card) => api._cardInnerMarkup(card),
      onSelect: dialog.select,
      onHover: (card) => api._updateExperienceInfo(card),
      // Read when the pointer leaves a card, not when the hand is drawn, so the info returns to
      // the card that has the focus by then.
      selectedIndex: () => xpState.kbIdx,
    });
  };

  function reword(): void {
    // While cards are dealt, the next hand may be known before it lies on the table.
    if (!xpState.dialogOpen || xpState.dialogClosing || xpState.rerollAnimating) return;
    const hand = cardState.pendingCardRoll;
    rewordExperienceCards(document, hand, (card) => api._cardInnerMarkup(card));
    // An index without a card yields undefined, which empties the info texts.
    api._updateExperienceInfo(hand[xpState.kbIdx]);
    api._experienceDialogController.reword();
  }

  // The deferred dialog calls are spread in here. Most other ports are wrapped in functions and
  // looked up at each call, but _xpFlowSession is read right now and has to exist before the hands
  // are created.
  const reroll = createExperienceRerollController({
    ...dialog,
    document,
    matchMedia: (query) => api.window.matchMedia(query),
    xpState,
    flowSession: api._xpFlowSession,
    setAdminForcedLegendaryCardId(id) {
      xpState.forcedLegendaryCardId = id;
    },
    playRerollSound: (direction) => api.playXPRerollCardsSound(direction),
    playOpenSound: () => api.playXPOpenSound(),
    setCardRoll(hand) {
      cardState.pendingCardRoll = hand;
    },
    cardRoll: () => cardState.pendingCardRoll,
    rollSynchronizedOffer: (source, options) => api._rollSynchronizedCardOffer(source, options),
    warmCardAssets,
    renderCards,
    reportRerollError: (message, error) => console.error(message, error),
    isRealAdminUser: () => api._isRealAdminUser(),
    isAdminModeActive: () => api._isAdminModeActive(),
    legendaryCollectibleDefs: () => api._legendaryCollectibleDefs(),
    ownsProfileCard: (id) => api._ownsProfileCard(id),
    choiceCount: () => api._experienceChoiceCount(),
    rollXPCards: () => api._rollXPCards(),
    cardDefs: () => api.CARD_DEFS,
  });

  /** Both players see the new hand, whoever deals it. */
  function rerollShared(): boolean {
    const canReroll =
      api._coopModal.isOwner &&
      !xpState.rerollAnimating &&
      !xpState.dialogClosing &&
      xpState.rerollsRemaining > 0;
    // The hand is rolled only after the checks have passed, so a refused press draws no cards.
    // Nothing is rendered or counted down here: the new hand leaves as an action.
    return canReroll && api._coopModal.action({ op: 'reroll', roll: toCoopHand(api._rollXPCards()) });
  }

  return {
    _cardReroll: reroll,
    _experienceCardAssets: cardAssets,
    _warmExperienceCardAssets: warmCardAssets,
    _renderExperienceCards: renderCards,
    _rewordExperienceCards: reword,
    // The mode is looked up at each press, so one port serves solo and co-op games.
    _rerollExperienceCards: () => (api._runMode.coop ? rerollShared() : reroll.reroll()),
    _adminRerollLegendaryExperienceCards: reroll.forceLegendaryForAdmin,
    _takeForcedLegendaryOffer: reroll.takeForcedLegendaryOffer,
    _rerollExperienceCardsInstantForAdmin: reroll.rerollInstantForAdmin,
    _selectXPCard: dialog.select,
    _experienceActionButtons: dialog.actionButtons,
    _setExperienceActionFocus: dialog.setActionFocus,
    _setExperienceKbIdx: dialog.setKeyboardIndex,
    _moveExperienceActionFocus: dialog.moveActionFocus,
  } satisfies Partial<RewardPorts>;
}
