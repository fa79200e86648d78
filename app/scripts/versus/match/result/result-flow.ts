import type { AchievementId } from '../../../achievements/achievement-ids';
import type { ProfileState } from '../../../auth/profile-state';
import type { Challenge, ChallengeContent, ChallengeGameMode } from '../../../rules/wire/challenge';
import { isFiniteNumber } from '../../stream/wire-values';
import type { MatchStopOptions } from '../session/match-exit';
import { isCoopMatch, isWinner, ratingEntry } from '../session/match-reading';

const RATING_ACHIEVEMENTS: readonly (readonly [elo: number, id: AchievementId])[] = [
  [500, 'VERSUS_ELO_500'],
  [1000, 'VERSUS_ELO_1000'],
  [2000, 'VERSUS_ELO_2000'],
  [3000, 'VERSUS_ELO_3000'],
];

export interface MatchResultFlowDeps {
  closeBotTransport(): unknown;
  clearConnectionLossTimer(): unknown;
  activeChallenge(): { id?: string } | null | undefined;
  stopMatchRuntime(options: MatchStopOptions): unknown;
  /** The shared game was lost, and its own end leads on from there. */
  isCoopLost(): boolean;
  leaveCoopMatch(): unknown;
  clearActiveChallenge(): unknown;
  showStartScreen(): unknown;
  openLobby(mode: ChallengeGameMode, content: ChallengeContent | null): unknown;
  emitFinished(challenge: Challenge): unknown;
  ownPlayerId(): string | undefined;
  profileState(): ProfileState | null | undefined;
  saveProfileState(state: ProfileState): unknown;
  updateSettingsPanel(): unknown;
  playVictory(): unknown;
  /** True when a solo game that waited for this match comes back. */
  restoreInterruptedGame(challenge: Challenge | null): boolean;
  steamAchievement(id: AchievementId): unknown;
}

export interface MatchResultFlow {
  /** Applies the server's result, of this match or of an earlier one. */
  result(challenge: Challenge): void;
  /** Takes the player back to the solo game, the room or the menu. */
  exit(challenge: Challenge | null): void;
  /** Every way out of a match ends here: in the solo game that waits for it, or else where `goOn` leads. */
  leave(challenge: Challenge | null, goOn: () => void): void;
}

export function createMatchResultFlow(deps: MatchResultFlowDeps): MatchResultFlow {
  function applyRating(challenge: Challenge): void {
    const entry = ratingEntry(challenge.match?.result, deps.ownPlayerId());
    const elo = entry?.eloAfter;
    const eloUpdatedAt = entry?.eloUpdatedAt || 0;
    const state = deps.profileState();
    if (!isFiniteNumber(elo) || eloUpdatedAt < (state?.profile?.eloUpdatedAt || 0)) return;
    deps.saveProfileState({ ...state, profile: { ...state?.profile, elo, eloUpdatedAt } });
    deps.updateSettingsPanel();
    for (const [threshold, id] of RATING_ACHIEVEMENTS) if (elo >= threshold) deps.steamAchievement(id);
  }

  function leave(challenge: Challenge | null, goOn: () => void): void {
    deps.closeBotTransport();
    deps.clearConnectionLossTimer();
    deps.clearActiveChallenge();
    if (!deps.restoreInterruptedGame(challenge)) goOn();
  }

  /** The partner has gone. */
  function endCoop(challenge: Challenge): void {
    deps.leaveCoopMatch();
    leave(challenge, () => {
      deps.showStartScreen();
      deps.openLobby('coop', challenge.content);
    });
  }

  return {
    result(challenge) {
      const isLost = isCoopMatch(challenge) && deps.isCoopLost();
      const current = deps.activeChallenge()?.id === challenge.id && !isLost;
      if (current) {
        deps.closeBotTransport();
        deps.clearConnectionLossTimer();
        deps.stopMatchRuntime({ preserveQuickMessages: true });
      }
      if (isCoopMatch(challenge)) {
        if (current) endCoop(challenge);
      } else {
        applyRating(challenge);
        if (current && isWinner(challenge.match?.result, deps.ownPlayerId())) deps.playVictory();
      }
      deps.emitFinished(challenge);
    },
    exit(challenge) {
      const active = deps.activeChallenge();
      if (active && active.id !== challenge?.id) return;
      leave(challenge, () => {
        deps.showStartScreen();
        if (challenge && challenge.host.id === deps.ownPlayerId()) {
          deps.openLobby(challenge.gameMode, challenge.content);
        }
      });
    },
    leave,
  };
}
