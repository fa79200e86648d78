const BPM = 88;
export const BASE_BEAT = 60 / BPM;
export const BEATS_PER_BAR = 4;

const HURRY_SCALE = 1.52;

export interface TempoState {
  hurryActive: boolean;
  overtimeActive: boolean;
  /** How hot a deathmatch runs, 0 to 1. */
  adaptiveIntensity: number;
}

export function clampTempoScale(scale: number): number {
  return Math.min(1.6, Math.max(0.6, Number(scale) || 1));
}

export function deathmatchTempoScale(adaptiveIntensity: number): number {
  return 1 + 0.18 * adaptiveIntensity;
}

/** How many times faster than written a track runs just now. */
export function tempoScaleForState(track: string | null, state: TempoState): number {
  if (track === 'ending') return 1;
  if (state.hurryActive || state.overtimeActive) return HURRY_SCALE;
  return track === 'deathmatch' ? deathmatchTempoScale(state.adaptiveIntensity) : 1;
}

export function sameTempo(a: number, b: number): boolean {
  return Math.abs(a - b) < 0.001;
}
