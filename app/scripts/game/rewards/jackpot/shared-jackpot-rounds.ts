import type { CascadeState } from '../../board/types';
import {
  JACKPOT_REEL_COUNT,
  type JackpotOutcome,
  type JackpotResult,
  type JackpotRound,
  type JackpotSequence,
  type JackpotStopAction,
} from './jackpot-types';

/** What the screen of someone who watches falls back to when the owner's outcome is unreadable. */
const UNKNOWN_OUTCOME: JackpotOutcome = { tier: 'special', holdMs: 1050 };

export interface SharedJackpotRoundsPorts {
  isCoopMode(): boolean;
  /** The shared dialog of a co-op game. */
  dialog(): { started: boolean; isOwner: boolean; action(action: JackpotStopAction): unknown };
  round(): JackpotRound | null;
  sequence(): JackpotSequence | null;
  stopNextReel(forcedKey?: string | null, allowWithoutInput?: boolean): boolean;
  resolveOutcome(round: JackpotRound, heldLinkScore: number): JackpotOutcome;
  showResult(result: JackpotResult): void;
  addCascadeWaveScore(cascade: CascadeState, points: number): void;
}

/** The jackpot as two players see it: one plays and is paid, the other watches. Alone, nothing changes. */
export interface SharedJackpotRounds {
  /** Refuses while the shared dialog isn't this player's to act in. */
  stopNextReel(forcedKey?: string | null, allowWithoutInput?: boolean): boolean;
  waitForStart(): boolean;
  /** Sends a stop of this player to the other one; the last takes the outcome along. */
  relayStop(round: JackpotRound, reelIndex: number): void;
  setResult(result: JackpotResult): void;
  resolveOutcome(round: JackpotRound, heldLinkScore: number): JackpotOutcome;
  addHeldScore(cascade: CascadeState, points: number): void;
}

export function createSharedJackpotRounds(ports: SharedJackpotRoundsPorts): SharedJackpotRounds {
  /** Prizes and penalties happen now, and what the machine says about them waits for the reels. */
  function decideOutcome(round: JackpotRound): void {
    round.preparingOutcome = true;
    const outcome = ports.resolveOutcome(round, round.heldLinkScore);
    round.preparingOutcome = false;
    round.coopOutcome = { ...outcome, result: round.coopResult };
  }

  return {
    stopNextReel(forcedKey, allowWithoutInput) {
      if (ports.isCoopMode()) {
        const dialog = ports.dialog();
        if (!dialog.isOwner || !dialog.started) return false;
      }
      return ports.stopNextReel(forcedKey, allowWithoutInput);
    },
    waitForStart() {
      const sequence = ports.sequence();
      if (!sequence?.shared || sequence.coopStarted) return false;
      const { onReady } = sequence;
      sequence.onReady = null;
      onReady?.();
      return true;
    },
    relayStop(round, index) {
      if (!ports.sequence()?.shared || round.spectator) return;
      if (index === JACKPOT_REEL_COUNT - 1) decideOutcome(round);
      const { stopFrom, stopTo } = round.reels[index];
      ports.dialog().action({
        op: 'stop',
        round: round.sharedRound,
        index,
        phase: stopFrom,
        stopAt: stopTo,
        key: round.stoppedSymbols[index].key,
        ...(round.coopOutcome ? { outcome: round.coopOutcome } : {}),
      });
    },
    setResult(result) {
      const round = ports.round();
      if (round?.preparingOutcome) round.coopResult = result;
      else ports.showResult(result);
    },
    resolveOutcome(round, heldLinkScore) {
      const { coopOutcome } = round;
      if (coopOutcome?.result) ports.showResult(coopOutcome.result);
      if (coopOutcome) return coopOutcome;
      return round.spectator ? UNKNOWN_OUTCOME : ports.resolveOutcome(round, heldLinkScore);
    },
    addHeldScore(cascade, points) {
      if (!ports.sequence()?.spectator) ports.addCascadeWaveScore(cascade, points);
    },
  };
}
