/*
 * Builds the keyboard controller and the portraits so that both switch rivals through the same
 * `activate`. The controller redraws the portraits through `render`, and the portraits call back
 * into the controller, so one of the two links has to be late: `render` is a closure that finds
 * `avatars` when it is called. Nothing may therefore render before this function has created the
 * portraits.
 */
import type { Challenge } from '../../../rules/wire/challenge';
import { extendPorts } from '../../../runtime/extend-ports';
import {
  createVersusOpponentInputController,
  type VersusOpponentInputController,
  type VersusOpponentInputDeps,
} from './input-controller';

/** What the navigation asks of the rivals' portraits. */
export interface OpponentPortraits {
  render(challenge: Challenge | null | undefined): void;
  syncPlacementBadges(challenge: Challenge | null | undefined): void;
  release(): void;
}

export interface VersusOpponentNavigationDeps
  extends Pick<
    VersusOpponentInputDeps,
    'pulse' | 'isVersus' | 'isRunning' | 'isPaused' | 'consumeKey' | 'markKeyboard'
  > {
  getChallenge: VersusOpponentInputDeps['challenge'];
  getLocalUserId: VersusOpponentInputDeps['selfId'];
  getSelectedOpponentId: VersusOpponentInputDeps['selected'];
  watchOpponent: VersusOpponentInputDeps['watch'];
  isInvasionOutbound(): boolean;
  playAdvanceSound(): void;
  /** Builds the portraits, whose buttons then switch as the keys do. */
  createAvatarsView(switchOpponent: (direction: number) => boolean): OpponentPortraits;
}

/** The portraits and the keys, as a pair that chooses the same rival. */
export interface VersusOpponentNavigationRuntime {
  avatars: OpponentPortraits;
  input: VersusOpponentInputController;
  render: OpponentPortraits['render'];
  /** For the match as it stands now. */
  syncPlacementBadges(): void;
  release(): void;
}

export function createVersusOpponentNavigationRuntime(
  deps: VersusOpponentNavigationDeps,
): VersusOpponentNavigationRuntime {
  const render: OpponentPortraits['render'] = (challenge) => avatars.render(challenge);
  const input = createVersusOpponentInputController(
    extendPorts(deps, {
      // These ports rename the caller's functions to the names that the controller expects, and
      // look each one up on `deps` when called.
      invasionLocked: () => deps.isInvasionOutbound(),
      challenge: () => deps.getChallenge(),
      selfId: () => deps.getLocalUserId(),
      selected: () => deps.getSelectedOpponentId(),
      watch: (id: string) => deps.watchOpponent(id),
      playSound: () => deps.playAdvanceSound(),
      renderAvatars: render,
    }),
  );
  // Must follow the controller, whose `activate` is read here at once. It is passed on as a bare
  // function, so it can't rely on `this`.
  const avatars = deps.createAvatarsView(input.activate);

  return {
    avatars,
    input,
    render,
    // Fetches the challenge at each call, where `render` draws the one it is given.
    syncPlacementBadges: () => avatars.syncPlacementBadges(deps.getChallenge()),
    release: () => avatars.release(),
  };
}
