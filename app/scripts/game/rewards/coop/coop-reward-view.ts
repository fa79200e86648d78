/*
 * Shows shared card choices and jackpots on this player's screen and applies what either player
 * does in them. A choice is requested from the shared dialogs, opened here, started, fed with
 * actions and finished; the request's continuation then settles the owner's side. Card actions
 * wait in a list while a reroll moves the cards, and jackpot stops are retried until this screen
 * has reached their round. The experience state and the set of failed choices link these steps.
 */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { OfferedCard } from '../../cards/types';
import { recordField } from '../../coop/wire/packets';
import { ensureCataclysmShieldOffer } from '../card-choice/card-offer-shield';
import { readJackpotStop, readSharedJackpot } from '../jackpot/shared-jackpot';
import { fromCoopHand, readCoopCardsAction, readCoopRerolls, toCoopHand } from './coop-reward-hand';
import type {
  CoopCardsPayload,
  CoopRewardView,
  CoopRewardViewDeps,
  SharedDialogEntry,
} from './coop-reward-types';

/** How often an action looks whether this screen has caught up with the partner's. */
const CATCH_UP_MS = 40;

export function createCoopRewardView(deps: CoopRewardViewDeps): CoopRewardView {
  const { document, modal, xpState: state, flowSession: flow, jackpotState, failedCards } = deps;
  /** This player's choice is with the shared dialogs; until then it is only about to be revealed. */
  let isRequested = false;
  /** What the players have done while the cards were moving, in its order. */
  const waiting: (() => void)[] = [];
  let catchUpTimer: TimerHandle | null = null;

  // Compared by id, so a late action is dropped once another dialog has taken the place of its
  // own.
  const isActive = (entry: SharedDialogEntry): boolean => modal.active?.id === entry.id;

  function clearDialogFlags(): void {
    state.dialogOpen = false;
    state.dialogClosing = false;
    state.cardSelected = false;
  }

  function finishRequest(id: string, isDeferredChoice: boolean): void {
    isRequested = false;
    state.rewardQueued = false;
    // Puts back the value noted at the request, since the flag may have changed while the dialogs
    // were shared.
    state.dialogUsesDeferredChoice = isDeferredChoice;
    // `delete` is true only if the id was in the set, so this tests for a failed choice and
    // forgets it in one step.
    if (!failedCards.delete(id)) {
      deps.finishDialogAndContinue();
      return;
    }
    clearDialogFlags();
    const { returnPayment } = state;
    // Emptied before the call, so the same payment can't be returned twice.
    state.returnPayment = null;
    returnPayment?.();
    deps.drainXPQueue();
  }

  function requestCards(roll?: OfferedCard[] | null): boolean {
    // A choice of this player's that is already open counts as success, and no second one is
    // requested.
    if (modal.active?.type === 'cards' && modal.active.owner === deps.playerIndex()) return true;
    const hand = ensureCataclysmShieldOffer(roll ?? deps.rollXPCards(), {
      board: deps.board(),
      definitions: deps.cardDefs(),
    });
    const deferred = state.dialogUsesDeferredChoice;
    // For level 4 and player 0 the id starts with `cards:4:0:`. The random part keeps choices of
    // the same level apart, and `finishRequest` looks for this id among the failed choices.
    const id = `cards:${deps.level()}:${deps.playerIndex()}:${deps.randomId()}`;
    const payload: CoopCardsPayload = { roll: toCoopHand(hand), rerolls: deps.activeRerollCount(), deferred };
    // Both flags are set before the request, so that anything it triggers at once already sees
    // them. A refusal takes them back.
    state.rewardQueued = true;
    isRequested = true;
    if (modal.request('cards', payload, () => finishRequest(id, deferred), id)) return true;
    state.rewardQueued = false;
    isRequested = false;
    return false;
  }

  /** The partner's choice comes first. This player's own stays owed. */
  function putOwnRevealOff(): void {
    // A choice already handed to the shared dialogs is left alone; only a reveal still waiting for
    // its timer is turned into a deferred one.
    if (!state.rewardQueued || isRequested) return;
    flow.cancel(state.rewardTimer);
    state.rewardTimer = null;
    state.rewardQueued = false;
    state.rewardDeferred = true;
  }

  function openCards({ payload }: SharedDialogEntry, spectator: boolean): Promise<void> {
    const { roll, rerolls } = recordField(payload);
    putOwnRevealOff();
    deps.closeSideMenu();
    // Actions left from an earlier choice must not reach this one.
    waiting.length = 0;
    return new Promise((ready) => {
      const isOpen = deps.open(fromCoopHand(roll, deps.cardDefs()), {
        spectator,
        rerolls: readCoopRerolls(rerolls),
        pointers: [1, 1],
        onReady: ready,
      });
      // If the dialog didn't open, nobody would call `onReady`, so the promise is settled by hand
      // after the recovery.
      if (isOpen) return;
      recoverCards();
      ready();
    });
  }

  function openJackpot({ id, payload }: SharedDialogEntry, spectator: boolean): Promise<void> {
    deps.setRunning(false);
    deps.resetGameplayInput();
    const jackpot = readSharedJackpot(payload, {
      blockDefs: deps.blockDefs,
      isKnownCard: (cardId) => deps.cardDefs().some((card) => card.id === cardId),
    });
    return new Promise((ready) => {
      if (!jackpot) {
        // Nothing to play here, and the partner must not wait for it.
        ready();
        modal.complete();
        return;
      }
      // The sequence has to be in place before the round is prepared, and it carries the `onReady`
      // that settles this promise. A player without a stored context for this jackpot starts from
      // a new cascade state with a gain of 0.
      jackpotState.sequence = {
        ...jackpot,
        cascadeState: deps.jackpotContexts.get(id)?.cascade ?? deps.newCascadeState(0),
        continuation: () => void modal.complete(),
        trailerAutoPerfect: false,
        rewardNotices: [],
        shared: true,
        spectator,
        roundIndex: 0,
        onReady: ready,
      };
      deps.prepareJackpotRound();
    });
  }

  function recoverCards(): void {
    const entry = modal.active;
    if (entry?.type !== 'cards') return;
    // Only the owner notes the failure, because only the owner's request can offer the choice
    // again. A spectator just ends their side.
    if (entry.owner === deps.playerIndex()) failedCards.add(entry.id);
    deps.resetDialogDom();
    deps.releaseDialogView(document);
    modal.complete();
  }

  /** Does what waits, up to the next thing that makes the cards move. */
  function catchUp(): void {
    // The order is kept. With a focus, a reroll and a selection waiting, the first two run, and
    // the selection stays in the list for as long as `rerollAnimating` is set.
    while (waiting.length > 0 && !state.rerollAnimating) waiting.shift()!();
    // The old timer goes first, so that at most one is pending however often actions arrive.
    flow.cancel(catchUpTimer);
    catchUpTimer = waiting.length > 0 ? flow.schedule(catchUp, CATCH_UP_MS) : null;
  }

  function applyCardsAction(
    entry: SharedDialogEntry,
    sent: unknown,
    sender: number,
    suggestion: boolean,
  ): void {
    const action = readCoopCardsAction(sent);
    // A reroll replaces the hand, so it is not accepted as a mere suggestion.
    if (!action || (action.op === 'reroll' && suggestion)) return;
    // The entry is checked when its turn comes, not when it is queued, since the dialog may have
    // ended in between.
    waiting.push(() => {
      if (!isActive(entry)) return;
      if (action.op !== 'reroll') deps.applyShared(action, sender, suggestion);
      else
        void deps.reroll(fromCoopHand(action.roll, deps.cardDefs())).then(() => deps.resetSharedPointers());
    });
    catchUp();
  }

  function applyJackpotStop(entry: SharedDialogEntry, sent: unknown): void {
    const stop = readJackpotStop(sent);
    const { queue } = recordField(entry.payload);
    // A round beyond the queue would never be reached, and the retry below would go on for as long
    // as the dialog is active. With a queue of three, a stop for round 4 is dropped.
    if (!stop || !Array.isArray(queue) || stop.round > queue.length) return;
    const apply = (): void => {
      if (!isActive(entry)) return;
      // No round yet, or an earlier one, means that this screen is still behind. A stop for round
      // 2 waits while round 1 is shown.
      const isBehind = !jackpotState.round || jackpotState.round.sharedRound < stop.round;
      if (isBehind) deps.startTimeout(apply, CATCH_UP_MS);
      else deps.applyRemoteJackpotStop(stop);
    };
    apply();
  }

  return {
    requestCards,
    open: (entry, spectator) =>
      entry.type === 'cards' ? openCards(entry, spectator) : openJackpot(entry, spectator),
    start(entry) {
      if (entry.type === 'cards') {
        // Without its chooser, the partner would look at the cards for ever.
        if (failedCards.has(entry.id)) modal.action({ op: 'skip' });
        else deps.resetSharedPointers();
        return;
      }
      const { round, sequence } = jackpotState;
      // The flag on the sequence records the start even if no round is ready yet; a round already
      // waiting for it is set in motion now.
      if (sequence) sequence.coopStarted = true;
      if (round?.pendingCoopStart) deps.activateJackpotMotion(round);
    },
    action(entry, action, sender, suggestion = false) {
      // A player's own stop is not applied a second time here, and jackpots take no suggestions.
      if (entry.type === 'cards') applyCardsAction(entry, action, sender, suggestion);
      else if (!suggestion && sender !== deps.playerIndex()) applyJackpotStop(entry, action);
    },
    pointers(...indexes) {
      if (modal.active?.type === 'cards') deps.renderPointers(modal.active.owner, indexes);
    },
    finish(entry, spectator) {
      if (entry.type !== 'cards') return;
      deps.releaseShared();
      // Only the spectator is cleaned up here; the owner goes on through `finishRequest`.
      if (!spectator) return;
      clearDialogFlags();
      deps.releaseDialogView(document);
    },
    recoverCards,
    resume() {
      deps.flushDeferredXPReward();
      deps.drainXPQueue();
      if (!deps.isModalBlocked()) deps.resumeGameplayIfNotPaused();
    },
    reset() {
      deps.jackpotContexts.clear();
      failedCards.clear();
      // A catch-up timer that still fires finds the list empty and sets no new one.
      waiting.length = 0;
      isRequested = false;
      deps.releaseShared();
    },
  };
}
