import type { DeathmatchProgressionConfiguration } from '../piece/spawn/spawn-mode-rules';
import { DEATHMATCH_PROGRESSION_INTERVAL_SECONDS } from './deathmatch-tuning';

export interface HealthChange {
  amount: number;
  /** What the player has now. */
  health: number;
}

/** The life and the time of a player in a deathmatch. */
export interface DeathmatchRunState {
  readonly health: number;
  /** Without pauses. */
  readonly elapsedSeconds: number;
  reset(maxHealth: number): void;
  release(): void;
  /** False for the dead, the unhurt, and when nothing would be healed. */
  heal(maxHealth: number, percent?: number, full?: boolean): HealthChange | false;
  damage(points: number): HealthChange | false;
  /** Lets time pass. Answers the new rules when a step of the progression is reached. */
  advance(
    delta: number,
    progressionForElapsed: (elapsedSeconds: number) => DeathmatchProgressionConfiguration,
  ): DeathmatchProgressionConfiguration | null;
}

export function createDeathmatchRunState(): DeathmatchRunState {
  let health = 0;
  let elapsedSeconds = 0;
  let step = 0;

  function reset(maxHealth: number): void {
    health = Math.max(0, Math.floor(Number(maxHealth)) || 0);
    elapsedSeconds = 0;
    step = 0;
  }

  return {
    get health() {
      return health;
    },
    get elapsedSeconds() {
      return elapsedSeconds;
    },
    reset,
    release: () => reset(0),
    heal(maxHealth, percent = 0, full = false) {
      const missing = maxHealth - health;
      if (health <= 0 || !(missing > 0)) return false;
      const share = Math.max(0, Number(percent) || 0);
      const amount = full ? missing : Math.min(missing, Math.ceil((maxHealth * share) / 100));
      if (amount <= 0) return false;
      health += amount;
      return { amount, health };
    },
    damage(points) {
      const requested = Math.floor(Number(points));
      if (!Number.isSafeInteger(requested) || requested < 1 || health <= 0) return false;
      const amount = Math.min(health, requested);
      health -= amount;
      return { amount, health };
    },
    advance(delta, progressionForElapsed) {
      elapsedSeconds += Math.max(0, delta);
      // The rules are only worked out when a minute is full, not in every frame.
      if (Math.floor(elapsedSeconds / DEATHMATCH_PROGRESSION_INTERVAL_SECONDS) <= step) return null;
      const progression = progressionForElapsed(elapsedSeconds);
      step = progression.completedMinutes;
      return progression;
    },
  };
}
