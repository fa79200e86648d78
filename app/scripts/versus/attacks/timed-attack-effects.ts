import type { TimedAttackKind, VersusAttackRuntimeState } from './attack-state';

export interface TimedAttackEffectsDeps {
  state: Pick<VersusAttackRuntimeState, 'applyTimed'>;
  /** Whether the run knows such attacks. */
  isActive(): boolean;
  fallBonus: number;
  timeBonus: number;
  resetHorizontalInput(): void;
  botActive(): boolean;
  /** The bot has to think again about its piece. */
  invalidateBotPiece(): void;
  refreshNextDisplay(): void;
  playFallSpeed(): void;
  playReverse(): void;
  playTimeSpeed(): void;
  playHideNext(): void;
  /** Shows the text of a translation key. */
  showStatus(key: string): void;
}

type TimedAttack = (levelGeneration: number, durationSeconds?: number) => boolean;

/** Attacks that last: each answers whether it took effect, and is heard and read when it does. */
export interface TimedAttackEffects {
  fallSpeed: TimedAttack;
  reverse: TimedAttack;
  timeSpeed: TimedAttack;
  hideNext: TimedAttack;
}

const DEFAULT_SECONDS = 30;

export function createVersusTimedAttackEffects(deps: TimedAttackEffectsDeps): Readonly<TimedAttackEffects> {
  const { state, fallBonus, timeBonus } = deps;

  const timed =
    (kind: TimedAttackKind, statusKey: string, show: () => void): TimedAttack =>
    (levelGeneration, durationSeconds = DEFAULT_SECONDS) => {
      const options = { active: deps.isActive(), fallBonus, timeBonus };
      if (!state.applyTimed(kind, levelGeneration, durationSeconds, options)) return false;
      show();
      deps.showStatus(statusKey);
      return true;
    };

  return Object.freeze({
    fallSpeed: timed('fall_speed', 'versus.fallSpeedHit', deps.playFallSpeed),
    reverse: timed('reverse', 'versus.reverseHit', () => {
      // A key held across the swap must not keep the piece moving.
      deps.resetHorizontalInput();
      deps.playReverse();
    }),
    timeSpeed: timed('time_speed', 'versus.timeSpeedHit', deps.playTimeSpeed),
    hideNext: timed('hide_next', 'versus.hideNextHit', () => {
      if (deps.botActive()) deps.invalidateBotPiece();
      deps.refreshNextDisplay();
      deps.playHideNext();
    }),
  });
}
