/*
 * Applies healing and damage to the player's life in a deathmatch, and makes the match faster and
 * harder as time passes. Life and elapsed time belong to the run state; this code acts on the
 * changes it reports by redrawing the bar, showing a notice or ending the game. The frame update
 * first times the low-health beat and then asks for a new stage, which sets piece types, fall
 * speed and music together.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { pointsText } from '../effects/points-text';
import type { ActiveLevelConfig } from '../launch/types';
import type { DeathmatchProgressionConfiguration } from '../piece/spawn/spawn-mode-rules';
import type { DeathmatchRunState, HealthChange } from './deathmatch-run-state';
import { isCriticalHealth } from './deathmatch-tuning';

export interface DeathmatchCombatDeps {
  state: DeathmatchRunState;
  isActive(): boolean;
  /**
   * A pause freezes the beat and the progression where they are. A game that isn't running resets
   * the beat instead.
   */
  isPaused(): boolean;
  isRunning(): boolean;
  maxHealth(): number;
  /** Draws the life bar anew. */
  refreshMission(): void;
  showNotice: GamePorts['showFloatingText'];
  translate(key: string): string;
  locale(): string;
  playerName(id: string): string;
  gameOver(cause: 'deathmatch', label: string): void;
  progressionForElapsed(seconds: number): DeathmatchProgressionConfiguration;
  activeLevelConfig(): ActiveLevelConfig;
  setDropMs(fallMs: number): void;
  /** 0 to 1. */
  setMusicIntensity(intensity: number): void;
  playLowHealthPulse(): void;
  refreshNext(): void;
  minFallCellsPerSecond: number;
  maxFallCellsPerSecond: number;
}

/** What happens to the player's life in a deathmatch, and how the match grows harder. */
export interface DeathmatchCombat {
  /** By a share of the whole life, or completely. */
  heal(percent?: number, full?: boolean): HealthChange | false;
  /** Ends the game when it takes the last of the life. */
  damage(points: number, attackerId?: string): HealthChange | false;
  flailDamage(percent: number, attackerId?: string): HealthChange | false;
  /** Milliseconds per cell; the scale is linear in cells per second. */
  speedPercentToFallMs(percent: number): number;
  /** For every frame that isn't paused, in any mode. */
  updateSpeed(delta: number): void;
}

const FLAIL_PERCENTS: ReadonlySet<number> = new Set([10, 25, 50, 75]);
const PULSE_SECONDS = 3.2;
/** The first beat comes a second after the life has become critical. */
const FIRST_PULSE_HEAD_START = 2.2;

export function createDeathmatchCombatController(deps: DeathmatchCombatDeps): DeathmatchCombat {
  const { state, translate } = deps;
  let isPulsing = false;
  let pulseSeconds = 0;

  function showLife(key: string, kind: string, amount: number, attribution = ''): void {
    // The amount goes in through a function because `replace` would read a `$` in a plain
    // replacement text as a pattern.
    const text = translate(key).replace('{points}', () => pointsText(amount, deps.locale()));
    deps.showNotice(text, 0, 2.2, kind, 80, 1200, attribution ? { attribution } : null);
  }

  function damage(points: number, attackerId = ''): HealthChange | false {
    const hit = deps.isActive() && state.damage(points);
    if (!hit) return false;
    deps.refreshMission();
    showLife('deathmatch.damage', 'item', hit.amount, attackerId && deps.playerName(attackerId));
    // The bar and the notice come before the end, so the last hit is still shown with its
    // attacker.
    if (hit.health === 0) deps.gameOver('deathmatch', translate('gameover.reason.deathmatch'));
    return hit;
  }

  function speedPercentToFallMs(percent: number): number {
    // Anything that isn't a number counts as 0, and the rest is held between 0 and 100.
    const share = Math.min(100, Math.max(0, Number(percent) || 0)) / 100;
    // The scale starts at 0, not at the minimum, so low shares all end at the minimum. With limits
    // of 1 and 10, 50 % gives 5 cells per second, or 200 ms, while 5 % gives 0.5, is raised to 1
    // and takes 1000 ms.
    const cellsPerSecond = Math.max(deps.minFallCellsPerSecond, deps.maxFallCellsPerSecond * share);
    return Math.round(1000 / cellsPerSecond);
  }

  function updatePulse(delta: number): void {
    if (!deps.isRunning() || !isCriticalHealth(state.health, deps.maxHealth())) {
      // Once the life has recovered, the next critical moment starts afresh with its short wait of
      // 3.2 - 2.2 = 1 second.
      isPulsing = false;
      return;
    }
    if (!isPulsing) {
      isPulsing = true;
      pulseSeconds = FIRST_PULSE_HEAD_START;
    }
    pulseSeconds += delta;
    if (pulseSeconds < PULSE_SECONDS) return;
    // The remainder keeps the rhythm: a frame that ends at 3.3 leaves 0.1, so the next beat is due
    // after 3.1 seconds. A very long frame still gives a single beat.
    pulseSeconds %= PULSE_SECONDS;
    deps.playLowHealthPulse();
  }

  function applyProgression(progression: DeathmatchProgressionConfiguration): void {
    const { maxTypes, allowedSpecials, specialSpawnPercents, speedPercent } = progression;
    // The running level's own configuration is changed in place, so whoever holds that object sees
    // the new limits.
    Object.assign(deps.activeLevelConfig(), { maxTypes, allowedSpecials, specialSpawnPercents });
    deps.setDropMs(speedPercentToFallMs(speedPercent));
    deps.setMusicIntensity(speedPercent / 100);
    // Comes last because the new limits must be in place when the next piece is refreshed.
    deps.refreshNext();
  }

  return {
    heal(percent = 0, full = false) {
      // Without an active match or a change in life there is neither a redraw nor a notice.
      const healed = deps.isActive() && state.heal(deps.maxHealth(), percent, full);
      if (!healed) return false;
      deps.refreshMission();
      showLife('deathmatch.heal', 'success', healed.amount);
      return healed;
    },
    damage,
    flailDamage(percent, attackerId = '') {
      // Fractions are cut off before the check: 25.9 passes as 25, while 30 is refused.
      const share = Math.floor(Number(percent));
      if (!FLAIL_PERCENTS.has(share)) return false;
      // Life may be above the usual maximum, and then the share is taken of the larger value.
      // Rounding up makes 25 % of 90 cost 23. The hit goes through `damage`, which also checks for
      // an active match and ends the game at 0.
      const whole = Math.max(state.health, deps.maxHealth());
      return damage(Math.ceil((whole * share) / 100), attackerId);
    },
    speedPercentToFallMs,
    updateSpeed(delta) {
      if (!deps.isActive()) {
        isPulsing = false;
        return;
      }
      if (deps.isPaused()) return;
      updatePulse(delta);
      // Time moves on in the run state with every unpaused frame, but the level is touched only
      // when a progression comes back.
      const progression = state.advance(delta, deps.progressionForElapsed);
      if (progression) applyProgression(progression);
    },
  };
}
