import type { RandomSource } from '../../rules/seeded-random';
import { type SurvivalHazardDef, survivalHazardChancePercent } from './survival-hazard-table';

export interface UnlockedSurvivalHazard extends SurvivalHazardDef {
  /** The chance of this very hazard per turn. */
  chancePercent: number;
}

export interface SurvivalHazardSnapshot {
  pendingId: string;
  warningTurns: number;
  recoveryTurns: number;
}

export interface SurvivalHazardDeps {
  hazardDefs: readonly SurvivalHazardDef[];
  getLevel(): number;
  /** A survival run is being played. */
  isActive(): boolean;
  /** Whether nothing else moves the board. */
  canStartBoardHazard(): boolean;
  canShrinkBoard(): boolean;
  /** Spends a Magic Mirror; false when the player holds none. */
  consumeMirror(): boolean;
  announce(cardId: string): void;
  playMirrorSound(): void;
  showMirrorReflection(): void;
  /** Lets the hazard strike. True when it holds the next piece back. */
  dispatch(cardId: string): boolean;
  /** Always, when left out. */
  canUseHazard?(cardId: string): boolean;
  chancePercent?(level: number): number;
}

/** The hazards of a survival run: one at a time, each announced, and a breather after it. */
export interface SurvivalHazardSession {
  unlocked(level?: number): UnlockedSurvivalHazard[];
  /** For every piece that lands: chooses the hazard that comes, or false. */
  roll(random?: RandomSource): string | false;
  /** At the end of a turn. True when the next piece has to wait. */
  apply(): boolean;
  reset(): void;
  snapshot(): SurvivalHazardSnapshot;
  restore(saved: Partial<SurvivalHazardSnapshot> | null | undefined): void;
}

/** These rebuild the board, and wait until it lies still. */
const BOARD_HAZARDS: ReadonlySet<string> = new Set([
  'vs_wallup',
  'vs_shrinkzone',
  'vs_mess',
  'vs_piece_rain',
  'vs_board_flip',
]);
const MAX_WARNING_TURNS = 1;
const RECOVERY_TURNS = 5;

const clampWhole = (value: unknown, max: number): number =>
  Math.min(max, Math.max(0, Math.floor(Number(value)) || 0));

const sumOfChances = (hazards: readonly UnlockedSurvivalHazard[]): number =>
  hazards.reduce((sum, { chancePercent }) => sum + chancePercent, 0);

export function createSurvivalHazardSession(deps: SurvivalHazardDeps): SurvivalHazardSession {
  const { hazardDefs, chancePercent = survivalHazardChancePercent } = deps;
  let pendingId = '';
  let warningTurns = 0;
  let recoveryTurns = 0;

  const defOf = (cardId: string) => hazardDefs.find((def) => def.cardId === cardId);
  const totalPercent = (level: number): number => Math.min(100, Math.max(0, chancePercent(level)));
  const isUsable = (cardId: string): boolean =>
    (deps.canUseHazard?.(cardId) ?? true) && (cardId !== 'vs_shrinkzone' || deps.canShrinkBoard());

  function unlocked(level = deps.getLevel()): UnlockedSurvivalHazard[] {
    const reached = Math.max(1, Math.floor(level));
    const open = hazardDefs.filter(({ unlockLevel }) => unlockLevel <= reached);
    const weights = open.map(({ weight }) => Math.max(0, weight));
    const totalWeight = weights.reduce((sum, weight) => sum + weight, 0);
    const total = totalPercent(reached);
    return open.map((def, index) => ({
      ...def,
      chancePercent: totalWeight > 0 ? (weights[index]! * total) / totalWeight : 0,
    }));
  }

  function choose(random: RandomSource): SurvivalHazardDef | undefined {
    const available = unlocked().filter(({ cardId }) => isUsable(cardId));
    const total = totalPercent(deps.getLevel());
    const availableTotal = sumOfChances(available);
    if (availableTotal <= 0) return undefined;
    let value = Math.min(0.999999999, Math.max(0, random())) * 100;
    if (value >= total) return undefined;
    // What can't strike now leaves its share to the others.
    if (availableTotal < total) value *= availableTotal / total;
    for (const hazard of available) {
      if (value < hazard.chancePercent) return hazard;
      value -= hazard.chancePercent;
    }
    // Only rounding leads here.
    return available.at(-1);
  }

  return {
    unlocked,
    roll(random = Math.random) {
      if (!deps.isActive() || pendingId) return false;
      if (recoveryTurns > 0) {
        recoveryTurns -= 1;
        return false;
      }
      const hazard = choose(random);
      if (!hazard) return false;
      pendingId = hazard.cardId;
      warningTurns = clampWhole(hazard.warningTurns, MAX_WARNING_TURNS);
      if (warningTurns > 0) deps.announce(pendingId);
      return pendingId;
    },
    apply() {
      if (!pendingId || !deps.isActive()) return false;
      if (warningTurns > 0) {
        warningTurns -= 1;
        return false;
      }
      if (BOARD_HAZARDS.has(pendingId) && !deps.canStartBoardHazard()) return true;
      const cardId = pendingId;
      pendingId = '';
      if (!isUsable(cardId)) return false;
      recoveryTurns = Math.max(RECOVERY_TURNS, defOf(cardId)?.recoveryTurns ?? 0);
      const reflected = deps.consumeMirror();
      deps.announce(cardId);
      if (!reflected) return deps.dispatch(cardId);
      deps.playMirrorSound();
      deps.showMirrorReflection();
      return false;
    },
    reset() {
      pendingId = '';
      warningTurns = 0;
      recoveryTurns = 0;
    },
    snapshot: () => ({ pendingId, warningTurns, recoveryTurns }),
    restore(saved) {
      const known = defOf(String(saved?.pendingId ?? ''));
      pendingId = known?.cardId ?? '';
      warningTurns = known ? clampWhole(saved?.warningTurns, MAX_WARNING_TURNS) : 0;
      recoveryTurns = clampWhole(saved?.recoveryTurns, RECOVERY_TURNS);
    },
  };
}
