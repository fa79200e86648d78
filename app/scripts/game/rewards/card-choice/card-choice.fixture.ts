/*
 * Sets up a working choice of cards for tests: the real dialog, reroll controller and view,
 * surrounded by ports with fixed answers. The rewards bench supplies the state, the flow session
 * and the card state, and the dialog and the reroll share them. The parts call each other through
 * functions, because each is built before the next one exists. Tests open a hand, let the fake
 * clock run and then read the faces, the focus, the applied cards or the log.
 */
import { vi } from 'vitest';
import type { OfferedCard } from '../../cards/types';
import { createStagePage } from '../../stage/stage-page.fixture';
import { createRewardsBench } from '../experience/experience-rewards.fixture';
import { createExperienceDialogController } from './card-choice-dialog';
import {
  renderExperienceCards,
  renderExperienceRerollButton,
  setExperienceActionFocus,
} from './card-choice-hand-view';
import type { CardChoiceDialogDeps } from './card-choice-types';
import {
  mountExperienceDialogView,
  releaseExperienceDialogView,
  resetExperienceDialogView,
} from './card-choice-view';
import { createExperienceRerollController } from './card-reroll';

/**
 * The id is also the label and the description, so a test can name a card by one word.
 */
export const cardsOf = (...ids: string[]): OfferedCard[] => ids.map((id) => ({ id, label: id, desc: id }));

/** The choice of cards, with its rewards around it, on a page without layout and animations. Needs fake timers. */
export function createChoiceBench(overrides: Partial<CardChoiceDialogDeps> = {}) {
  const { document, find } = createStagePage();
  const rewards = createRewardsBench({
    // dialog and reroll are declared further down. These functions may be called only after the
    // bench is complete, as an earlier call would hit a constant without a value.
    showDialog: (hand) => dialog.open(hand),
    resetView: () => resetExperienceDialogView(document),
    releaseView: () => releaseExperienceDialogView(document),
    releaseReroll: () => reroll.release(),
  });
  const { state, flow, cardState, runMode, log } = rewards;
  const newHands = [cardsOf('new 1', 'new 2', 'new 3')];
  const applied: string[] = [];

  const renderCards = (hand: OfferedCard[]) => {
    // Stored before drawing, as in the game, so that card(index) and the slots agree. The shield
    // check is left out here.
    cardState.pendingCardRoll = hand;
    renderExperienceCards(document, hand, {
      // The face holds just the id, which is what faces() and focused() read back.
      cardMarkup: ({ id }) => `<b>${id}</b>`,
      onSelect: (index, card) => dialog.select(index, card),
      onHover() {},
      selectedIndex: () => state.kbIdx,
    });
  };
  const nothing = () => {};
  const dialog = createExperienceDialogController({
    document,
    mountView: mountExperienceDialogView,
    applyI18n: nothing,
    resetDialogDom: rewards.lifecycle.resetDialogDom,
    flowSession: flow,
    state,
    cardState,
    setRunning(running) {
      runMode.running = running;
    },
    resetGameplayInput: nothing,
    clearAdminForcedLegendaryCard: nothing,
    clearAdminForcedLegendaryCardUnlessSelected: nothing,
    // One reroll unless a test overrides it, so a second one in the same choice is refused.
    activeRerollCount: () => 1,
    renderActionFocus: setExperienceActionFocus,
    renderRerollButton: renderExperienceRerollButton,
    rerollLabel: () => 'Reroll',
    updateInfo: nothing,
    rollCards: () => cardsOf('own 1', 'own 2', 'own 3'),
    renderCards,
    playOpenSound: nothing,
    playSelectSound: nothing,
    captureSelectedCollectible: () => true,
    applyCard({ id }) {
      // Records the order in which cards take effect. An empty list proves that nothing was given.
      applied.push(id);
      return true;
    },
    // Claims that the card was on the table, so the dialog goes on although nothing moves.
    animateChoice: () => true,
    recoverRewardFlow: rewards.lifecycle.recover,
    finishDialogAndContinue: rewards.lifecycle.finishDialogAndContinue,
    sharedAction: vi.fn(),
    sharedComplete: vi.fn(),
    sharedRecover: vi.fn(),
    sharedPointers: vi.fn(),
    selectCard: (index, card) => dialog.select(index, card),
    closeDialog: () => dialog.close(),
    rerollCards: () => reroll.reroll(),
    startVersusSkipCountdown: nothing,
    cancelVersusSkipCountdown: nothing,
    pendingLevelAdvance: () => null,
    levelCompletePendingCascade: () => false,
    resumeGameplayIfNotPaused: () => log.push('play'),
    trailerCaptureMode: () => false,
    trailerUpgradeShowcaseArmed: () => false,
    clearTrailerUpgradeShowcaseArmed: nothing,
    trailerSceneTimeout: nothing,
    ...overrides,
  });
  // Built after the dialog, whose methods are copied in by the spread.
  const reroll = createExperienceRerollController({
    ...dialog,
    document,
    matchMedia: () => ({ matches: false }),
    xpState: state,
    flowSession: flow,
    setAdminForcedLegendaryCardId(id) {
      state.forcedLegendaryCardId = id;
    },
    playRerollSound: nothing,
    playOpenSound: nothing,
    setCardRoll(hand) {
      cardState.pendingCardRoll = hand;
    },
    cardRoll: () => cardState.pendingCardRoll,
    // The first hand is not used up, so each call returns the same one. The array is handed out
    // with the bench, and a test can put another hand in it.
    rollSynchronizedOffer: () => newHands[0]!,
    warmCardAssets: () => Promise.resolve(),
    renderCards,
    reportRerollError: nothing,
    isRealAdminUser: () => true,
    isAdminModeActive: () => true,
    legendaryCollectibleDefs: () =>
      cardsOf('owned', 'missing').map((card) => ({ ...card, collectible: true })),
    // Of the two creatures above only 'missing' is not owned, which leaves it as the one that an
    // administrator can be dealt.
    ownsProfileCard: (id) => id === 'owned',
    choiceCount: () => 3,
    // The roll holds 'a' twice. With 'missing' forced into the middle, the hand is expected to be
    // a, missing, b, without the duplicate.
    rollXPCards: () => cardsOf('a', 'b', 'a'),
    cardDefs: () => cardsOf('a', 'b', 'c'),
  });

  return {
    ...rewards,
    dialog,
    reroll,
    applied,
    newHands,
    find,
    /** Opens the choice and lets the cards land. */
    async open(...hand: Parameters<typeof dialog.open>) {
      dialog.open(...hand);
      // After 620 ms the cards have landed and can be chosen.
      await rewards.wait(620);
    },
    // Hidden slots are left out, since a hand of three leaves the fourth slot in the page.
    faces: () =>
      [...document.querySelectorAll<HTMLElement>('.xp-card')]
        .filter((slot) => !slot.hidden)
        .map((slot) => slot.textContent),
    // Reads a card or a button alike, and gives null when nothing is marked.
    focused: () => document.querySelector('.kb-selected')?.textContent ?? null,
    card: (index: number) => cardState.pendingCardRoll[index],
  };
}
