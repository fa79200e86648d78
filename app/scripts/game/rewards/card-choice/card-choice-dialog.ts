/*
 * Runs the dialog in which a reward card is picked, from dealing the hand to handing play back.
 * Opening locks the buttons until the entrance has settled; a choice or a skip then marks the
 * dialog as closing, fades it out and continues the game. Delayed steps check that their dialog is
 * still the open one before they touch anything. In a shared choice, local input is sent out
 * instead of being carried out, and it takes effect through applyShared, which runs the same
 * functions with isApplying set.
 */
import { isBoardCard } from '../../cards/card-families';
import type { CardDefinition } from '../../cards/types';
import type {
  CardChoiceAction,
  CardChoiceDialog,
  CardChoiceDialogDeps,
  ChoiceFocus,
  SharedCardChoice,
} from './card-choice-types';

/**
 * The least time before the entrance animations are looked at; whatever still runs then is waited
 * for.
 */
const ENTRANCE_MS = 620;
/** Animations that a page in the background holds up must not keep the player locked out. */
const ENTRANCE_LIMIT_MS = 2000;
const CHOICE_MS = 780;
const RESUME_MS = 500;
/**
 * Each endMs lies just past its transition, so the view is reset only once it is invisible.
 */
const FADES = { choice: { seconds: 0.45, endMs: 460 }, skip: { seconds: 0.35, endMs: 360 } } as const;

/**
 * The slot counts from zero and is lowered to the last card of a smaller hand.
 */
const SHOWCASE = { speed: 1.5, slot: 2, chooseMs: 3760, retryMs: 100 } as const;

/**
 * Goes round at both ends: with 3 cards, -1 gives 2 and 3 gives 0. With none it gives 0, which
 * avoids a remainder by zero.
 */
const wrap = (index: number, count: number): number =>
  count > 0 ? ((Math.trunc(index) % count) + count) % count : 0;

/** Animations that come to an end by themselves. */
const finiteAnimations = (root: HTMLElement): Animation[] =>
  (root.getAnimations?.({ subtree: true }) ?? []).filter((animation) =>
    Number.isFinite(animation.effect?.getComputedTiming().endTime),
  );

export function createExperienceDialogController(deps: CardChoiceDialogDeps): CardChoiceDialog {
  const { document, state, cardState, flowSession: flow } = deps;
  // Null while one player chooses alone; set by open and dropped by releaseShared.
  let shared: SharedCardChoice | null = null;
  /** What is done now comes from the shared channel and must not go out again. */
  let isApplying = false;

  const findRoot = (): HTMLElement | null => document.getElementById('xp-modal');
  const handSize = (): number => cardState.pendingCardRoll.length;
  const isSpectator = (): boolean => Boolean(shared?.spectator);
  const isSent = (): boolean => shared !== null && !isApplying;
  const drawPointers = (): void => {
    if (shared) deps.sharedPointers(...shared.pointers);
  };

  /** Answers, later on, whether the dialog of now is still the one that is open. */
  function follow(): () => boolean {
    // Both values are kept from the moment of the call, so call this before waiting, not after.
    const { dialogCycle } = state;
    const { generation } = flow;
    return () => state.dialogOpen && state.dialogCycle === dialogCycle && flow.generation === generation;
  }

  function focusAction(action: ChoiceFocus): void {
    state.actionFocus = action;
    deps.renderActionFocus(document, action, state.kbIdx);
  }

  // The count is the smaller of drawn slots and cards in hand. Moving to a card takes the focus
  // off the buttons.
  function focusCard(index: number): void {
    const slots = findRoot()?.querySelectorAll('.xp-card').length ?? 0;
    const count = Math.min(slots, handSize() || slots);
    state.kbIdx = wrap(index, count);
    focusAction('');
    deps.updateInfo(count > 0 ? cardState.pendingCardRoll[state.kbIdx] : null);
  }

  function updateRerollButton(): void {
    const available = Math.max(0, Math.trunc(state.rerollsRemaining));
    const isDisabled = state.rerollAnimating || isSpectator();
    const isHidden = deps.renderRerollButton(document, available, isDisabled, deps.rerollLabel());
    // A hidden button can't keep the focus, so it passes to skip.
    if (isHidden && state.actionFocus === 'xp-reroll') focusAction('xp-skip');
  }

  // rerollAnimating doubles as the lock on the whole dialog: select and close refuse while it is
  // set, so no card can be taken during the entrance either. Whoever watches keeps a disabled skip
  // button even after unlocking.
  function setActionsDisabled(disabled: boolean): void {
    const skip = findRoot()?.querySelector<HTMLButtonElement>('.xp-skip');
    if (skip) skip.disabled = disabled || isSpectator();
    state.rerollAnimating = disabled;
    updateRerollButton();
  }

  // The watching player may point too, but only as a suggestion; the focus on buttons isn't his to
  // move.
  function setKeyboardIndex(index: number): void {
    if (isSent()) deps.sharedAction({ op: 'focus', index }, { suggestion: isSpectator() });
    else focusCard(index);
  }

  function setActionFocus(action: ChoiceFocus = ''): void {
    if (!isSent()) focusAction(action);
    else if (!isSpectator()) deps.sharedAction({ op: 'focusAction', action });
  }

  const actionButtons = (): HTMLButtonElement[] =>
    [...(findRoot()?.querySelectorAll<HTMLButtonElement>('.xp-actions button') ?? [])].filter(
      (button) => !button.hidden && !button.disabled,
    );

  function resetSharedPointers(index = 1): void {
    if (!shared) return;
    focusCard(index);
    shared.pointers = [state.kbIdx, state.kbIdx];
    drawPointers();
  }

  /** The cards lie on the table: the player may choose. */
  function beginChoice(): void {
    setActionsDisabled(false);
    if (!shared) {
      focusCard(1);
      return;
    }
    // Starts on the second card, or on the first if the hand has only one.
    resetSharedPointers(Math.max(0, Math.min(1, handSize() - 1)));
    shared.onReady();
  }

  function awaitEntrance(root: HTMLElement): void {
    const isCurrent = follow();
    flow.schedule(async () => {
      // allSettled, because the promise of a cancelled animation rejects and that must not stop
      // the choice from beginning.
      const settled = () => Promise.allSettled(finiteAnimations(root).map(({ finished }) => finished));
      await flow.waitForAssets(settled, ENTRANCE_LIMIT_MS);
      if (isCurrent() && !state.dialogClosing) beginChoice();
    }, ENTRANCE_MS);
  }

  /** The trailer chooses by itself. */
  function playShowcase(root: HTMLElement): void {
    const { dialogCycle } = state;
    for (const animation of finiteAnimations(root)) animation.updatePlaybackRate(SHOWCASE.speed);
    // Until the entrance is over the dialog is locked, so this asks again every 100 ms instead of
    // losing the choice.
    const choose = (): void => {
      if (state.dialogCycle !== dialogCycle || !state.dialogOpen || state.dialogClosing) return;
      if (state.rerollAnimating) {
        deps.trailerSceneTimeout(choose, SHOWCASE.retryMs);
        return;
      }
      deps.clearTrailerUpgradeShowcaseArmed();
      const index = Math.min(SHOWCASE.slot, handSize() - 1);
      setKeyboardIndex(index);
      select(index, cardState.pendingCardRoll[index]);
    };
    deps.trailerSceneTimeout(choose, SHOWCASE.chooseMs);
  }

  // A shared choice only reports that it is complete; the ways of continuing below are for a
  // player alone.
  function finish(): void {
    if (shared) {
      deps.sharedComplete();
      return;
    }
    if (deps.finishDialogAndContinue()) return;
    // A level that is over waits for its banner, not for the player.
    if (deps.pendingLevelAdvance() && !deps.levelCompletePendingCascade()) return;
    flow.scheduleBeforePlay(() => deps.resumeGameplayIfNotPaused(), RESUME_MS);
  }

  function fadeOut({ seconds, endMs }: (typeof FADES)[keyof typeof FADES]): void {
    const root = findRoot();
    if (root) {
      root.style.transition = `opacity ${seconds}s ease-out`;
      root.style.opacity = '0';
    }
    // Should a new dialog open during the fade, this timer must not clear its view. Callers set
    // dialogClosing beforehand, which keeps input out meanwhile.
    const isCurrent = follow();
    flow.schedule(() => {
      if (!isCurrent()) return;
      deps.resetDialogDom();
      finish();
    }, endMs);
  }

  const recover = (): void => (shared ? deps.sharedRecover() : deps.recoverRewardFlow());

  /** Failing comes to the same as being refused. */
  async function attempt(take: () => boolean | Promise<boolean>, failure: string, card: CardDefinition) {
    try {
      // Awaited inside the try so that a rejected promise is caught as well. Only an explicit
      // false counts as a refusal.
      return (await take()) !== false;
    } catch (error) {
      console.error(failure, card.id, error);
      return false;
    }
  }

  const capture = (card: CardDefinition): Promise<boolean> =>
    attempt(() => deps.captureSelectedCollectible(card), 'Legendary collectible persistence failed', card);

  const apply = (card: CardDefinition): Promise<boolean> =>
    attempt(() => deps.applyCard(card), 'Upgrade card application failed', card);

  function select(index: number, card: CardDefinition | null | undefined): void {
    if (!card || state.cardSelected || state.dialogClosing || state.rerollAnimating || !state.dialogOpen)
      return;
    // In a shared choice the state stays untouched here; it changes when the action is applied.
    if (isSent()) {
      if (!isSpectator()) deps.sharedAction({ op: 'select', index });
      return;
    }
    deps.cancelVersusSkipCountdown();
    deps.clearAdminForcedLegendaryCardUnlessSelected(card);
    // Set before anything that waits, so a second click finds the dialog closing and does nothing.
    state.cardSelected = true;
    state.dialogClosing = true;
    const isCurrent = follow();
    // Read once now, because releaseShared may drop the shared choice before the delayed step
    // runs.
    const isWatched = isSpectator();
    // A creature is the player's from this moment, whatever becomes of the page.
    const captured = card.collectible && !isWatched ? capture(card) : null;
    deps.playSelectSound();
    if (!deps.animateChoice(index)) {
      recover();
      return;
    }
    flow.schedule(async () => {
      if (!isCurrent()) return;
      // Both play on one board: lava that burns late for one of them would still burn in time for the other.
      if (isWatched && isBoardCard(card)) await apply(card);
      // Watching counts as taken, so a failed application doesn't send the watching player into
      // recovery. For the chooser, a collectible waits for the capture begun above and other cards
      // are applied only now, after the flight.
      const isTaken = isWatched || (await (captured ?? apply(card)));
      // Checked a second time because applying may take long enough for the dialog to change.
      if (!isCurrent()) return;
      if (isTaken) {
        fadeOut(FADES.choice);
        return;
      }
      console.error('Legendary collectible could not be persisted', card.id);
      recover();
    }, CHOICE_MS);
  }

  // Skipping leaves cardSelected false and otherwise closes like a choice, with the shorter fade.
  function close(): void {
    const root = findRoot();
    if (!root?.classList.contains('active')) return;
    if (!state.dialogOpen || state.dialogClosing || state.rerollAnimating) return;
    if (isSent()) {
      if (!isSpectator()) deps.sharedAction({ op: 'skip' });
      return;
    }
    deps.cancelVersusSkipCountdown();
    deps.clearAdminForcedLegendaryCard();
    state.dialogClosing = true;
    for (const slot of root.querySelectorAll('.xp-card')) slot.classList.remove('kb-selected');
    fadeOut(FADES.skip);
  }

  /** The partner sees the chooser's card marked and goes on pointing from his own. */
  function applyFocus(choice: SharedCardChoice, index: number, sender: number): void {
    // focusCard overwrites kbIdx, so a watching player gets his own back. If he points at 0 and
    // the chooser moves to 2, the mark and the text go to 2 and his next step still starts from 0.
    const ownIndex = state.kbIdx;
    focusCard(index);
    choice.pointers[sender] = state.kbIdx;
    if (choice.spectator) state.kbIdx = ownIndex;
    drawPointers();
  }

  function applyAction(choice: SharedCardChoice, action: CardChoiceAction, sender: number): void {
    switch (action.op) {
      case 'focus':
        applyFocus(choice, action.index, sender);
        break;
      case 'focusAction':
        focusAction(action.action);
        break;
      case 'select':
        // An index outside the hand finds no card, and select ignores that.
        select(Math.trunc(action.index), cardState.pendingCardRoll[Math.trunc(action.index)]);
        break;
      case 'skip':
        close();
    }
  }

  return Object.freeze<CardChoiceDialog>({
    open(preparedRoll = null, sharedOptions = null) {
      shared = sharedOptions;
      const root = deps.mountView(document);
      if (!root) return false;
      deps.applyI18n();
      deps.resetDialogDom();
      flow.release();

      // Makes the delayed steps of an earlier dialog fail their check.
      state.dialogCycle++;
      deps.setRunning(false);
      deps.resetGameplayInput();
      state.dialogOpen = true;
      state.dialogClosing = false;
      state.cardSelected = false;
      deps.clearAdminForcedLegendaryCard();
      state.rerollsRemaining = shared ? shared.rerolls : deps.activeRerollCount();
      state.actionFocus = '';

      const isShowcase = deps.trailerCaptureMode() && deps.trailerUpgradeShowcaseArmed();
      // A prepared hand is copied, so the caller's array isn't shared with the pending roll. The
      // showcase and an empty hand get a fresh roll.
      const hand = !isShowcase && preparedRoll?.length ? [...preparedRoll] : deps.rollCards();
      cardState.pendingCardRoll = hand;
      deps.renderCards(hand);
      // Stays locked until beginChoice.
      setActionsDisabled(true);

      // A dialog that has just been closed comes in anew.
      void root.offsetWidth;
      root.classList.add('active');
      // They need room of their own: the cards would jump if they came later.
      drawPointers();
      deps.playOpenSound();
      const skip = root.querySelector<HTMLButtonElement>('.xp-skip');
      const reroll = root.querySelector<HTMLButtonElement>('.xp-reroll');
      if (skip) skip.onclick = () => deps.closeDialog();
      if (reroll) reroll.onclick = () => void deps.rerollCards();
      awaitEntrance(root);
      if (isShowcase) playShowcase(root);
      deps.startVersusSkipCountdown(state.dialogCycle);
      return true;
    },
    close,
    select,
    setKeyboardIndex,
    setActionFocus,
    moveActionFocus(direction) {
      // The focus on a button is the chooser's; whoever watches goes on pointing at the cards.
      if (isSpectator()) {
        // May send -1 or one past the end; the index is wrapped where the suggestion is applied.
        setKeyboardIndex(state.kbIdx + direction);
        return;
      }
      const names = actionButtons().map(
        (button): ChoiceFocus => (button.classList.contains('xp-reroll') ? 'xp-reroll' : 'xp-skip'),
      );
      if (names.length === 0) return;
      // With no button focused the count starts from the first, so a step forward among two
      // buttons lands on the second.
      const at = Math.max(0, names.indexOf(state.actionFocus));
      setActionFocus(names[wrap(at + direction, names.length)]);
    },
    actionButtons,
    reword() {
      updateRerollButton();
      drawPointers();
    },
    setActionsDisabled,
    applyShared(action, sender, suggestion = false) {
      if (!shared || !action || !state.dialogOpen || state.dialogClosing) return;
      // A suggestion only moves a pointer. On the watching side kbIdx follows it, so the next step
      // continues from there; the chooser's own focus stays where it is.
      if (suggestion) {
        if (action.op !== 'focus' || handSize() === 0) return;
        const index = wrap(action.index, handSize());
        shared.pointers[sender] = index;
        if (shared.spectator) state.kbIdx = index;
        drawPointers();
        return;
      }
      // Held only while the action runs. If it stayed set after an error, later local input would
      // be carried out here and no longer sent.
      isApplying = true;
      try {
        applyAction(shared, action, sender);
      } finally {
        isApplying = false;
      }
    },
    releaseShared() {
      shared = null;
    },
    resetSharedPointers,
  });
}
