/*
 * Turns points won on the board into score: doubles them by the cards held, stores the new total,
 * then refreshes the displays and checks achievements. Score and game mode live behind the deps
 * and are read afresh on each call. The total is stored before any display is refreshed, so
 * whatever runs afterwards can already read it. A treasure chest takes its own path: its points
 * are not doubled and travel to the display as a flight.
 */
import type { ScenePoint } from '../types';

export interface ScoreAccountingDeps {
  score(): number;
  setScore(value: number): void;
  /** Most score-doubling cards that count. */
  scoreStackLimit: number;
  scoreX2Count(): number;
  isDemoMode(): boolean;
  isPracticeMode(): boolean;
  isDeathmatchMode(): boolean;
  updateUI(options: { preserveScore: boolean }): void;
  updateRankDisplay(): void;
  /** Shows the points whose flights have landed already. */
  flushScoreArrivalPoints(): void;
  triggerScoreCounter(): void;
  steamAchievement(id: string): void;
  sendDeathmatchDamage(points: number): void;
  playBonusTick(): void;
  treasureChestCenter(): ScenePoint;
  showScoreGain(points: number, x: number, y: number, color: string, onArrive: () => void): void;
  revealScoreAtFlightArrival(points: number): void;
}

export interface ScoreGainOptions {
  /** The points arrive with flights: the score display waits for them. */
  deferDisplay?: boolean;
  ignoreMultiplier?: boolean;
}

export interface ScoreAccounting {
  /** The points after the score-doubling cards. */
  gainAmount(gained: number): number;
  /** Returns what was added. */
  applyGain(gained: number, options?: ScoreGainOptions): number;
  applyTreasureChestScore(points?: number): void;
}

const SCORE_ACHIEVEMENTS = [
  [100000, 'SCORE_100K'],
  [500000, 'SCORE_500K'],
  [1000000, 'SCORE_1M'],
] as const;

const CHEST_FLIGHT_COLOR = '#FFD166';

export function createScoreAccounting(deps: ScoreAccountingDeps): ScoreAccounting {
  function gainAmount(gained: number): number {
    // A count that is no number, or a negative one, becomes 0 and leaves the gain undoubled. With
    // three cards, a limit of 2 and 30 points the result is 30 * 2 ** 2 = 120.
    const stacks = Math.min(deps.scoreStackLimit, Math.max(0, Number(deps.scoreX2Count()) || 0));
    return Math.round(gained * 2 ** stacks);
  }

  /** The score text stays: its counter or the flights bring it up to date. */
  function refreshDisplays(): void {
    deps.updateUI({ preserveScore: true });
    deps.updateRankDisplay();
  }

  function awardAchievements(previous: number, total: number): void {
    if (deps.isDemoMode() || deps.isPracticeMode()) return;
    for (const [threshold, id] of SCORE_ACHIEVEMENTS) {
      // Tests the crossing, not the level, so a total already past a threshold earns nothing
      // again. One gain can cross two: going from 90000 to 510000 awards the first and the second.
      if (previous < threshold && total >= threshold) deps.steamAchievement(id);
    }
  }

  return {
    gainAmount,
    applyGain(gained, { deferDisplay = false, ignoreMultiplier = false } = {}) {
      const applied = ignoreMultiplier ? Math.round(gained) : gainAmount(gained);
      // Must be read before setScore, or no threshold would ever look crossed.
      const previous = deps.score();
      const total = previous + applied;
      deps.setScore(total);
      refreshDisplays();
      if (deferDisplay) deps.flushScoreArrivalPoints();
      else deps.triggerScoreCounter();
      awardAchievements(previous, total);
      return applied;
    },
    applyTreasureChestScore(points = 2500) {
      // The default replaces undefined alone. NaN, a negative amount or 0.4 ends as 0 and returns
      // before any sound or flight.
      const amount = Math.max(0, Math.round(Number(points) || 0));
      if (amount === 0) return;
      deps.setScore(deps.score() + amount);
      if (deps.isDeathmatchMode()) deps.sendDeathmatchDamage(amount);
      refreshDisplays();
      try {
        deps.playBonusTick();
      } catch {
        // A silent chest still pays.
      }
      const { x, y } = deps.treasureChestCenter();
      deps.showScoreGain(amount, x, y, CHEST_FLIGHT_COLOR, () => deps.revealScoreAtFlightArrival(amount));
      deps.flushScoreArrivalPoints();
    },
  };
}
