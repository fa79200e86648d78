import type { Grid } from '../board/types';

/** The hazards of a survival run that strike the player's own board. */
export interface SurvivalEffects {
  /** Whether the hazard of that card may strike now. */
  canUse(cardId: string): boolean;
  /** Rains a few blocks; false when no column is safe. */
  pieceRain(): boolean;
  fallSpeed(): void;
  reverse(): void;
  flipBoard(): unknown;
  hallucinations(): unknown;
  /** Takes a quarter of the player's experience and answers how much that was. */
  stealXP(): number;
}

export interface SurvivalEffectsDeps {
  grid(): Grid;
  attackState: {
    readonly fallSpeedAttackBonus: number;
    readonly reverseControlsActive: boolean;
    applySurvivalTimed(kind: 'fall_speed' | 'reverse', seconds: number, amount?: number): void;
  };
  hallucinations: { readonly active: boolean; start(seconds: number): unknown };
  pieceRain: {
    readonly pending: number;
    readonly falling: number;
    start(options: { count: number }): boolean;
  };
  xpState: { value: number; readonly rewardQueued: boolean; readonly dialogOpen: boolean };
  boardFlipActive(): boolean;
  requestBoardFlip(options: { queue: boolean }): unknown;
  resetHorizontalControlInput(): void;
  updateXPUI(): void;
  playFallSpeedSound(): void;
  playReverseSound(): void;
}

/** These change how the piece obeys or looks; two at once would be a death nobody could read. */
const TIMED_EFFECTS = new Set(['vs_fallspeed', 'vs_reverse', 'vs_hallucinations', 'vs_board_flip']);
const MIN_FREE_CELLS_FOR_RAIN = 12;
const FREE_CELLS_PER_RAIN_BLOCK = 25;

export function createSurvivalEffects(deps: SurvivalEffectsDeps): SurvivalEffects {
  function freeCells() {
    let free = 0;
    for (const row of deps.grid()) for (const cell of row) if (!cell) free += 1;
    return free;
  }

  return {
    canUse(cardId) {
      if (TIMED_EFFECTS.has(cardId)) {
        return (
          deps.attackState.fallSpeedAttackBonus === 0 &&
          !deps.attackState.reverseControlsActive &&
          !deps.hallucinations.active &&
          !deps.boardFlipActive()
        );
      }
      if (cardId === 'vs_steal_xp')
        return deps.xpState.value > 0 && !deps.xpState.rewardQueued && !deps.xpState.dialogOpen;
      if (cardId === 'vs_piece_rain') {
        return (
          deps.pieceRain.pending === 0 &&
          deps.pieceRain.falling === 0 &&
          freeCells() >= MIN_FREE_CELLS_FOR_RAIN
        );
      }
      return true;
    },
    pieceRain() {
      const count = Math.max(2, Math.min(4, Math.floor(freeCells() / FREE_CELLS_PER_RAIN_BLOCK)));
      return deps.pieceRain.start({ count });
    },
    fallSpeed() {
      deps.attackState.applySurvivalTimed('fall_speed', 8, 0.15);
      deps.playFallSpeedSound();
    },
    reverse() {
      deps.attackState.applySurvivalTimed('reverse', 6);
      deps.resetHorizontalControlInput();
      deps.playReverseSound();
    },
    flipBoard: () => deps.requestBoardFlip({ queue: true }),
    hallucinations: () => deps.hallucinations.start(8),
    stealXP() {
      const amount = Math.ceil(Math.max(0, deps.xpState.value) * 0.25);
      deps.xpState.value = Math.max(0, deps.xpState.value - amount);
      deps.updateXPUI();
      return amount;
    },
  };
}
