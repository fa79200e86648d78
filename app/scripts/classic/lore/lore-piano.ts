/*
 * Builds a small synthesizer from Web Audio nodes. A note becomes three oscillators, each with an
 * envelope of its own, which meet in one lowpass filter; from there the sound reaches the master
 * gain both directly and by way of an echo. Oscillators are kept in `sounding` from the moment
 * they are scheduled, so that release can stop those that haven't ended before it takes the shared
 * nodes apart.
 */
import { BEAT, type LoreNote } from './lore-score';

/** Of the fundamental and the two overtones above it. */
const PARTIAL_LEVELS = [1, 0.18, 0.045];
const ATTACK_SECONDS = 0.018;
const TAIL_SECONDS = 0.03;
/**
 * An exponential ramp can't end at 0, so the envelope stops just above it.
 */
const SILENCE = 0.0001;

/** A soft piano in a room with an echo. */
export interface LorePiano {
  /** Begins at 0. */
  readonly volume: AudioParam;
  /** `barTime` is on the context's clock. */
  play(note: LoreNote, barTime: number): void;
  release(): void;
}

export function createLorePiano(context: AudioContext): LorePiano {
  function gainOf(value: number): GainNode {
    const node = context.createGain();
    node.gain.value = value;
    return node;
  }

  const filter = context.createBiquadFilter();
  filter.type = 'lowpass';
  filter.frequency.value = 2800;
  const echo = context.createDelay(1);
  echo.delayTime.value = 0.34;
  const feedback = gainOf(0.18);
  const wet = gainOf(0.2);
  const master = gainOf(0);
  filter.connect(master).connect(context.destination);
  filter.connect(echo).connect(wet).connect(master);
  // Each repeat comes 0.34 seconds after the last at 0.18 of its level, so the echo dies away.
  echo.connect(feedback).connect(echo);

  const sounding = new Map<OscillatorNode, GainNode>();

  function forget(partial: OscillatorNode): void {
    partial.disconnect();
    sounding.get(partial)?.disconnect();
    sounding.delete(partial);
  }

  return {
    volume: master.gain,
    play({ pitch, start, length, velocity }, barTime) {
      const begin = barTime + start * BEAT;
      const end = begin + length * BEAT;
      for (const [index, level] of PARTIAL_LEVELS.entries()) {
        const partial = context.createOscillator();
        const envelope = context.createGain();
        // Pitch 69 gives 440 Hz and pitch 57, an octave lower, gives 220; the index then doubles
        // and triples that for the overtones.
        partial.frequency.value = 440 * 2 ** ((pitch - 69) / 12) * (index + 1);
        envelope.gain.setValueAtTime(0, begin);
        envelope.gain.linearRampToValueAtTime(velocity * level, begin + ATTACK_SECONDS);
        envelope.gain.exponentialRampToValueAtTime(SILENCE, end);
        partial.connect(envelope).connect(filter);
        partial.onended = () => forget(partial);
        sounding.set(partial, envelope);
        partial.start(begin);
        partial.stop(end + TAIL_SECONDS);
      }
    },
    release() {
      master.gain.cancelScheduledValues(context.currentTime);
      master.gain.setValueAtTime(0, context.currentTime);
      // A Map can lose the current entry while its keys are walked, and the remaining ones are
      // still visited.
      for (const partial of sounding.keys()) {
        partial.stop();
        forget(partial);
      }
      for (const node of [filter, echo, feedback, wet, master]) node.disconnect();
    },
  };
}
