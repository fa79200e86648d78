/** "A friend is online": the offer to invite them, which goes by itself unless the player turns to it. */
import { isBotId } from '../../../rules/versus/versus-bots';
import type { ChallengeGameMode } from '../../../rules/wire/challenge';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { ChallengeContext } from '../challenge-state';
import type { OnlineFriend, VersusChallenges } from '../challenge-types';
import type { NoticeFocus } from './notice-focus';

/**
 * Counts the time in which the card is visible and not under the pointer, not the time since the
 * friend came online.
 */
export const ONLINE_FRIEND_DISPLAY_MS = 10_000;
/**
 * Used for a friend without a rating; a rating of 0 is kept.
 */
const DEFAULT_ELO = 300;

export interface FriendOffer {
  readonly friend: OnlineFriend;
  step: 'prompt' | 'mode';
  /** The mode in which the lobby is being opened. */
  preparing: ChallengeGameMode | null;
  /**
   * Brought up to date when the timer pauses. While it runs, its deadline is what counts.
   */
  remainingMs: number;
  touched: boolean;
}

export interface FriendPromptPorts {
  focus: NoticeFocus;
  /** The friend is what the notice shows. */
  shown(): boolean;
  hovered(): boolean;
  render(): void;
}

export interface FriendPrompt {
  held(): Readonly<FriendOffer> | null;
  offer: VersusChallenges['friendOnline'];
  invite(): void;
  chooseMode(mode: ChallengeGameMode): Promise<void>;
  back(): void;
  dismiss(): void;
  /** From now on it stays until the player decides. */
  touch(): void;
  /** Lets the time to its dismissal run or stand, as things are now. */
  syncTimer(): void;
  reset(): void;
}

/**
 * A missing canInvite is taken as permission; an explicit false refuses. A friend who is playing
 * can still be invited unless the policy is 'idle', and a status other than these two refuses.
 */
function canBeInvited({ friendship, status, canInvite, invitationPolicy }: OnlineFriend): boolean {
  if (friendship !== 'accepted' || canInvite === false || invitationPolicy === 'never') return false;
  return status === 'available' || (status === 'playing' && invitationPolicy !== 'idle');
}

export function createFriendPrompt(
  context: ChallengeContext,
  { focus, shown, hovered, render }: FriendPromptPorts,
): FriendPrompt {
  const { bridge } = context;
  const { environment } = bridge;
  let offer: FriendOffer | null = null;
  // Null whenever no timeout is running, which is how syncTimer knows whether to start one.
  let timer: { handle: TimerHandle; deadline: number } | null = null;

  function pause(): void {
    if (!timer) return;
    // Saves the rest for the next start: started at 5000 with 10000 left, the deadline is 15000,
    // and a pause at 9000 leaves 6000.
    if (offer) offer.remainingMs = Math.max(0, timer.deadline - environment.performance.now());
    environment.cancelTimeout(timer.handle);
    timer = null;
  }

  function reset(): void {
    // Comes first, or the timeout of this offer would go on and dismiss the one that follows.
    pause();
    offer = null;
  }

  // Serves both the button and the timeout, so an offer that runs out ends exactly like one that
  // is closed.
  function dismiss(): void {
    reset();
    focus.giveUp(true);
    render();
  }

  function syncTimer(): void {
    if (!offer || offer.touched || hovered() || environment.document.hidden || !shown()) {
      pause();
      return;
    }
    // Called on every render, so a running timer must be left alone; starting anew each time would
    // keep pushing the dismissal back.
    timer ??= {
      handle: environment.startTimeout(dismiss, offer.remainingMs),
      deadline: environment.performance.now() + offer.remainingMs,
    };
  }

  // Does nothing while a lobby is being opened. The preferred button is named before render, so
  // that the draw can already select it.
  function showStep(step: FriendOffer['step']): void {
    if (!offer || offer.preparing) return;
    offer.step = step;
    focus.prefer(step === 'mode' ? 'invite-online-versus' : 'invite-online');
    render();
    // A choice that ends the game must not be made by its keys.
    if (step === 'mode') focus.take();
  }

  return {
    reset,
    dismiss,
    syncTimer,
    held: () => offer,
    back: () => showStep('prompt'),
    offer(player) {
      // False means that the offer wasn't taken up. That goes for bots, the player's own id,
      // friends who can't be invited, and times when the player is in a match or hosts a
      // challenge.
      if (!player || typeof player.id !== 'string' || player.bot || isBotId(player.id)) return false;
      if (player.id === bridge.user()?.sub || !canBeInvited(player)) return false;
      if (bridge.inMatch() || context.hosted()) return false;
      reset();
      // The friend cards show whatever error the account holds, so an old one would appear on the
      // new card.
      context.account().error = '';
      const friend = {
        ...player,
        name: player.name || 'Player',
        avatar: player.avatar || '',
        elo: player.elo ?? DEFAULT_ELO,
      };
      offer = {
        friend,
        step: 'prompt',
        preparing: null,
        remainingMs: ONLINE_FRIEND_DISPLAY_MS,
        touched: false,
      };
      // A room that is on screen keeps its own selection.
      if (!focus.held()) focus.prefer('invite-online');
      render();
      return true;
    },
    invite() {
      if (!offer) return;
      // The answer has three meanings: truthy closes the offer, false leaves the card as it is,
      // and anything else leads to the choice of mode.
      const added = bridge.inviteToOpenLobby(offer.friend);
      if (added) dismiss();
      else if (added !== false) showStep('mode');
    },
    async chooseMode(mode) {
      const chosen = offer;
      if (!chosen || chosen.preparing || context.busy() || context.hosted()) return;
      chosen.preparing = mode;
      focus.prefer(`invite-online-${mode}`);
      try {
        bridge.selectMode(mode);
        render();
        // Another friend may have come online during the wait. The comparison keeps that newer
        // offer from being wiped by the success of the old one.
        if ((await bridge.prepareFriendLobby(chosen.friend, mode)) && offer === chosen) reset();
      } finally {
        // Runs after a failure too, since showStep, the choice of mode and the buttons are all
        // blocked while this is set.
        chosen.preparing = null;
        render();
      }
    },
    touch() {
      // Set before syncTimer, which then pauses the timer for good: nothing sets touched back for
      // this offer.
      if (offer && shown()) offer.touched = true;
      syncTimer();
    },
  };
}
