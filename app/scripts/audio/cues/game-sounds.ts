/*
 * Merges six groups of sound cues into one flat object, so that a caller passes one set of
 * dependencies and gets one record back.
 */
import { createGameplayCueSounds, type GameplayCueSounds } from './gameplay-cue-sounds';
import { createInfernoVoiceSounds, type InfernoVoiceSounds } from './inferno-voice-sounds';
import { createInterfaceChimes, type InterfaceChimes } from './interface-chimes';
import type { RecordingsDeps } from './recordings';
import { createScoreSounds, type ScoreSounds, type ScoreSoundsDeps } from './score-sounds';
import { createSpecialBlockSounds, type SpecialBlockSounds } from './special-block-sounds';
import { createVersusSounds, type VersusSounds, type VersusSoundsDeps } from './versus-sounds';

/**
 * The same object goes to each factory below, so it has to meet all their needs at once.
 */
export interface GameSoundsDeps extends VersusSoundsDeps, ScoreSoundsDeps, RecordingsDeps {}

/** Most of the game's cues in one flat record. */
export interface GameSounds
  extends GameplayCueSounds,
    VersusSounds,
    InterfaceChimes,
    ScoreSounds,
    SpecialBlockSounds,
    InfernoVoiceSounds {}

export function createGameSounds(deps: GameSoundsDeps): GameSounds {
  // Methods are copied out of their own objects, and a name used by two groups would go to the
  // later spread.
  return {
    ...createGameplayCueSounds(deps),
    ...createVersusSounds(deps),
    ...createInterfaceChimes(deps),
    ...createSpecialBlockSounds(deps),
    ...createScoreSounds(deps),
    ...createInfernoVoiceSounds(deps),
  };
}
