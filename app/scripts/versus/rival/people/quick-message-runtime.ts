/*
 * Joins the wheel input, the message bubbles and the display names into one runtime, and feeds
 * them from the state of a live run. The outer factory turns `liveState()` into the small getters
 * that the inner one asks for, and the inner one builds the parts around a shared bubble queue.
 * Control also runs the other way: when the wheel closes, the input calls `resumeDirection`, which
 * starts the piece moving again.
 */
import type { MoveDirection } from '../../../game/piece/types';
import type { QuickDirection, QuickMessage } from '../../../rules/versus/quick-messages';
import type { Challenge } from '../../../rules/wire/challenge';
import { extendPorts } from '../../../runtime/extend-ports';
import { createOpponentAvatarBubbleQueue, type OpponentAvatarBubbleQueue } from './bubble-queue';
import { createVersusParticipantDisplayName } from './participant-name';
import {
  createVersusQuickMessageBubbles,
  type VersusQuickMessageBubbles,
  type VersusQuickMessageBubblesDeps,
} from './quick-bubbles';
import {
  createVersusQuickMessageInput,
  type VersusQuickMessageInput,
  type VersusQuickMessageInputDeps,
} from './quick-input';

export interface VersusQuickMessageRuntime {
  /** The attack notices wait in it too. */
  bubbleQueue: OpponentAvatarBubbleQueue;
  input: VersusQuickMessageInput;
  bubbles: VersusQuickMessageBubbles;
  playerDisplayName(playerId: string): string;
  /** Closes the wheel without sending, and takes the bubbles down. */
  clear(): void;
}

export interface VersusQuickMessageRuntimeDomainDeps
  extends VersusQuickMessageInputDeps,
    Pick<VersusQuickMessageBubblesDeps, 'startTimeout' | 'cancelTimeout' | 'isCoop' | 'openPartnerPlace'> {
  getChallenge(): Challenge | null | undefined;
}

export function createVersusQuickMessageRuntimeDomain(
  deps: VersusQuickMessageRuntimeDomainDeps,
): VersusQuickMessageRuntime {
  const bubbleQueue = createOpponentAvatarBubbleQueue();
  const input = createVersusQuickMessageInput(deps);
  // The bubbles get the same queue that is returned below, so whatever else is put in it takes its
  // turn with them. The challenge id is read through a function, since the challenge can change
  // after this runtime is made.
  const bubbles = createVersusQuickMessageBubbles(
    extendPorts(deps, { bubbleQueue, getChallengeId: () => deps.getChallenge()?.id }),
  );
  return {
    bubbleQueue,
    input,
    bubbles,
    playerDisplayName: createVersusParticipantDisplayName(() => deps.getChallenge()),
    clear() {
      input.close();
      bubbles.clear();
    },
  };
}

/**
 * A snapshot asked for anew at each use; nothing here keeps one between calls.
 */
export interface QuickMessageLiveState {
  mode: { versus: boolean; coop: boolean; running: boolean; paused: boolean; demo: boolean };
  language: string;
  userId: string | null | undefined;
  challenge: Challenge | null | undefined;
  /** The lobby's, while there is one. */
  messages: readonly QuickMessage[] | null | undefined;
  /**
   * Must hand out the object that the game itself reads, since `resumeDirection` writes `downHeld`
   * into it.
   */
  heldInput(): { downHeld: boolean };
}

/**
 * The ports that the outer factory derives itself. They are taken out of what its caller has to
 * supply, so a port added here must also be added to the `extendPorts` call below.
 */
type FromLiveState =
  | 'isCoop'
  | 'getLang'
  | 'getSelfId'
  | 'getChallenge'
  | 'getMessages'
  | 'isInMatch'
  | 'isRunning'
  | 'isPaused'
  | 'isDemo'
  | 'resumeDirection';

export interface VersusQuickMessageRuntimeDeps
  extends Omit<VersusQuickMessageRuntimeDomainDeps, FromLiveState> {
  liveState(): QuickMessageLiveState;
  /** The stored ones. */
  readMessages(): readonly QuickMessage[];
  /** Turned round while the controls are reversed. */
  horizontalDirection(direction: -1 | 1): MoveDirection;
  setPortalSlideDirection(direction: MoveDirection): void;
  startHeldMove(direction: MoveDirection): void;
  startFastDrop(): void;
}

/** The quick messages of a live run. */
export function createVersusQuickMessageRuntime(
  deps: VersusQuickMessageRuntimeDeps,
): VersusQuickMessageRuntime {
  function isInMatch(): boolean {
    const { versus, coop } = deps.liveState().mode;
    return versus || coop;
  }

  function resumeDirection(direction: QuickDirection): void {
    const live = deps.liveState();
    // The run may have been paused or ended while the wheel was open, and then a held arrow must
    // not move anything.
    if (!live.mode.running || live.mode.paused || !isInMatch()) return;
    // The down arrow was pressed for the wheel, so the held flag is set here along with the start
    // of the drop. Up falls through both branches and resumes nothing.
    if (direction === 'down') {
      live.heldInput().downHeld = true;
      deps.startFastDrop();
    } else if (direction !== 'up') {
      // Left becomes -1 and right 1 before a possible reversal; the slide and the held move then
      // get the same side.
      const side = deps.horizontalDirection(direction === 'left' ? -1 : 1);
      deps.setPortalSlideDirection(side);
      deps.startHeldMove(side);
    }
  }

  return createVersusQuickMessageRuntimeDomain(
    extendPorts(deps, {
      getLang: () => deps.liveState().language,
      getSelfId: () => deps.liveState().userId,
      getChallenge: () => deps.liveState().challenge,
      // Only null or undefined leads to the stored messages; an empty list from the lobby is used
      // as it is.
      getMessages: () => deps.liveState().messages ?? deps.readMessages(),
      isInMatch,
      isCoop: () => deps.liveState().mode.coop,
      isRunning: () => deps.liveState().mode.running,
      isPaused: () => deps.liveState().mode.paused,
      isDemo: () => deps.liveState().mode.demo,
      resumeDirection,
    }),
  );
}
