/*
 * Makes a player forfeit whose connection stays down while a living human opponent waits. Reports
 * of the connection start or cancel a single timer, and when it runs out the situation is judged
 * afresh before the forfeit. The guard doesn't poll: it acts on handleConnectionState, sync and
 * its own timer.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { MatchChallenge } from '../level-advance-types';
import { isAlive, isLivingHuman } from './match-players';

export const VERSUS_CONNECTION_LOSS_GRACE_MS = 7000;

export interface VersusConnectionGuardDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  graceMs: number;
  activeChallenge(): MatchChallenge | null | undefined;
  ownPlayerId(): string | undefined;
  /** A versus match or a co-op game. */
  isVersusMode(): boolean;
  isConnected(): boolean;
  eliminateForfeit(): unknown;
}

/** Nobody is kept waiting for a player whose socket stays down: after a grace period that player forfeits. */
export interface VersusConnectionGuard {
  /** The grace period runs. */
  readonly pending: boolean;
  clear(): void;
  hasLiveHumanOpponent(challenge?: MatchChallenge | null): boolean;
  handleConnectionState(connected: boolean): void;
  /** Looks at the socket and the match again. */
  sync(): void;
}

export function createVersusConnectionGuard(deps: VersusConnectionGuardDeps): VersusConnectionGuard {
  // Remembers the challenge along with the timer, so an outage in one match can't count against
  // the next.
  let grace: { timer: TimerHandle; challengeId: string | undefined } | null = null;

  function clear(): void {
    if (grace) deps.cancelTimeout(grace.timer);
    grace = null;
  }

  // The default stands in for undefined only; an explicit null means no players and gives false,
  // as does an unknown own id.
  function hasLiveHumanOpponent(challenge = deps.activeChallenge()): boolean {
    const ownId = deps.ownPlayerId();
    const players = challenge?.match?.players ?? [];
    return Boolean(ownId) && players.some((player) => player.id !== ownId && isLivingHuman(player));
  }

  const isAtStake = (challenge: MatchChallenge | null | undefined): challenge is MatchChallenge =>
    deps.isVersusMode() &&
    challenge?.state === 'started' &&
    isAlive(challenge, deps.ownPlayerId()) &&
    hasLiveHumanOpponent(challenge);

  // Seven seconds may have changed everything, so the stake, the challenge and the socket are all
  // checked again.
  function endGrace(challengeId: string | undefined): void {
    grace = null;
    const challenge = deps.activeChallenge();
    if (isAtStake(challenge) && challenge.id === challengeId && !deps.isConnected()) deps.eliminateForfeit();
  }

  function handleConnectionState(connected: boolean): void {
    const challenge = deps.activeChallenge();
    if (connected || !isAtStake(challenge)) {
      clear();
    } else if (!grace || grace.challengeId !== challenge.id) {
      // Reached only without a running period or with one of another challenge; repeated reports
      // for the same one leave its timer alone.
      clear();
      const challengeId = challenge.id;
      grace = { challengeId, timer: deps.startTimeout(() => endGrace(challengeId), deps.graceMs) };
    }
  }

  return {
    get pending() {
      return grace !== null;
    },
    clear,
    hasLiveHumanOpponent,
    handleConnectionState,
    sync: () => handleConnectionState(deps.isConnected()),
  };
}
