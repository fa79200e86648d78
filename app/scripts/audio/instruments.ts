/** Plays one note: frequency in Hz, start in context seconds, length in seconds, loudness below 1. */
export type Voice = (frequency: number, start: number, length: number, velocity: number) => void;

/**
 * A caller gives all times as absolute context seconds. The drum and the metal take no length
 * because, like the struck instruments, they ring for a fixed time.
 */
export interface Instruments {
  piano: Voice;
  glock: Voice;
  marimba: Voice;
  celesta: Voice;
  kalimba: Voice;
  pad: Voice;
  bass: Voice;
  flute: Voice;
  bell: Voice;
  infernoHorn: Voice;
  arenaDrum(start: number, velocity: number): void;
  arenaMetal(frequency: number, start: number, velocity: number): void;
}

/** What the instruments ask of the engine whose graph they play on. */
export interface InstrumentStage {
  /** Whether a note that starts then is to be played at all. */
  shouldScheduleNote(when: number): boolean;
  makeOscillator(): OscillatorNode;
  makeGain(): GainNode;
  makeFilter(): BiquadFilterNode;
  master(): AudioNode;
  /** Sends a part of the voice into the reverb. */
  sendWet(voice: AudioNode, amount: number): void;
}

/**
 * What a partial leaves out is filled in by sound: weight 1, no detune, a sine.
 */
interface Partial {
  /** A multiple of the note's frequency. */
  ratio: number;
  /**
   * Relative to the voice's envelope and not normalised. The four partials of the glockenspiel add
   * up to 1.6, so at full velocity they can together reach 0.19 * 1.6 = 0.304. Adding a partial
   * makes the instrument louder.
   */
  weight?: number;
  detune?: number;
  type?: OscillatorType;
}

/** An instrument that is struck and rings out by itself, however long the note is written. */
interface Struck {
  /**
   * The peak of the envelope at a velocity of 1.
   */
  level: number;
  attack: number;
  /**
   * Seconds after the start. It lies later than the attack in each table here, so the peak is
   * reached and held for a moment before it falls.
   */
  decayFrom: number;
  /**
   * A time constant, not a duration: after each such span about 37% of the level is left.
   */
  decay: number;
  /**
   * Seconds from the start until the oscillators stop. It has to span many decays, since strike
   * does not hush the voice. The tables here leave at least six, after which under 0.3% of the
   * peak remains.
   */
  ring: number;
  wet: number;
  partials: readonly Partial[];
}

const GLOCK: Struck = {
  level: 0.19,
  attack: 0.005,
  decayFrom: 0.01,
  decay: 0.28,
  ring: 3,
  wet: 0.36,
  partials: [
    { ratio: 1 },
    { ratio: 2.756, weight: 0.4 },
    { ratio: 5.404, weight: 0.14 },
    { ratio: 8.93, weight: 0.06 },
  ],
};

const MARIMBA: Struck = {
  level: 0.29,
  attack: 0.007,
  decayFrom: 0.013,
  decay: 0.105,
  ring: 1.5,
  wet: 0.13,
  partials: [{ ratio: 1 }, { ratio: 4, weight: 0.32 }, { ratio: 10, weight: 0.07 }],
};

const CELESTA: Struck = {
  level: 0.16,
  attack: 0.003,
  decayFrom: 0.01,
  decay: 0.44,
  ring: 3.4,
  wet: 0.48,
  partials: [
    { ratio: 1 },
    { ratio: 2, weight: 0.5 },
    { ratio: 3, weight: 0.17 },
    { ratio: 4.2, weight: 0.08 },
  ],
};

const KALIMBA: Struck = {
  level: 0.21,
  attack: 0.002,
  decayFrom: 0.006,
  decay: 0.5,
  ring: 3.2,
  wet: 0.4,
  partials: [{ ratio: 1 }, { ratio: 5.18, weight: 0.15 }, { ratio: 2, weight: 0.19, detune: 1.3 }],
};

const BELL: Struck = {
  level: 0.14,
  attack: 0.004,
  decayFrom: 0.02,
  decay: 0.57,
  ring: 4.5,
  wet: 0.5,
  partials: [
    { ratio: 1 },
    { ratio: 2.756, weight: 0.56 },
    { ratio: 5.404, weight: 0.2 },
    { ratio: 7.18, weight: 0.09 },
  ],
};

const PIANO_PARTIALS: readonly Partial[] = [
  { ratio: 1, type: 'triangle' },
  { ratio: 2, weight: 0.27, detune: 2.8, type: 'triangle' },
  { ratio: 3, weight: 0.1, detune: -1.6, type: 'triangle' },
  { ratio: 4, weight: 0.05, detune: 5.5, type: 'triangle' },
];

/**
 * A sine at the pitch with four sawtooths spread 5 and 12 cents to either side. They drift in and
 * out of phase, which gives the pad its width; at 440 Hz, 5 cents is about 1.3 Hz. All five have
 * full weight, hence the low peak in pad.
 */
const PAD_PARTIALS: readonly Partial[] = [
  { ratio: 1 },
  ...[5, -5, 12, -12].map((detune): Partial => ({ ratio: 1, detune, type: 'sawtooth' })),
];

const BASS_PARTIALS: readonly Partial[] = [
  { ratio: 1, type: 'triangle' },
  { ratio: 2, weight: 0.27 },
];

const HORN_PARTIALS: readonly Partial[] = [
  { ratio: 1, weight: 0.55, type: 'sawtooth' },
  { ratio: 1, weight: 0.75, type: 'triangle' },
  { ratio: 0.5, weight: 0.28 },
];

/**
 * The ratios are not whole numbers, so the partials do not blend into a single clear pitch and the
 * sound stays metallic.
 */
const METAL_PARTIALS: readonly Partial[] = [
  { ratio: 1 },
  { ratio: 1.47, weight: 0.55 },
  { ratio: 2.31, weight: 0.27 },
  { ratio: 3.83, weight: 0.12 },
];

/** Hushes what still rings when a note's sources stop; cut off, it would end with a click. */
function hushBefore(stop: number, voice: GainNode): void {
  // The new target takes over from the release that is still running. In 0.04 s it passes five
  // time constants, which leaves under 1% of the level when the sources stop. It has to come after
  // the caller's release begins.
  voice.gain.setTargetAtTime(0, stop - 0.04, 0.008);
}

/** The twelve synthesized voices of the music. */
export function createInstruments(stage: InstrumentStage): Instruments {
  /** The note's own gain, silent at first; its envelope is drawn by the caller. */
  function makeVoice(start: number, wet: number): GainNode {
    const voice = stage.makeGain();
    // Anchors the caller's first ramp. A linear ramp runs from the event before it, so without
    // this one the attack would have no fixed start at zero.
    voice.gain.setValueAtTime(0, start);
    voice.connect(stage.master());
    // Taken behind the voice's gain, so the reverb follows the envelope of the note.
    stage.sendWet(voice, wet);
    return voice;
  }

  function sound(
    into: AudioNode,
    frequency: number,
    start: number,
    stop: number,
    { ratio, weight = 1, detune = 0, type = 'sine' }: Partial,
  ): OscillatorNode {
    const oscillator = stage.makeOscillator();
    oscillator.type = type;
    // Set as an event at the start and not as a plain value, so that arenaDrum can ramp the pitch
    // on from here.
    oscillator.frequency.setValueAtTime(frequency * ratio, start);
    oscillator.detune.value = detune;
    // Full weight needs no gain node of its own, which spares one node for many of the
    // oscillators.
    if (weight === 1) {
      oscillator.connect(into);
    } else {
      const share = stage.makeGain();
      share.gain.value = weight;
      oscillator.connect(share);
      share.connect(into);
    }
    oscillator.start(start);
    oscillator.stop(stop);
    // Handed back for callers that go on to move the pitch, as flute and arenaDrum do.
    return oscillator;
  }

  function makeLowpass(into: AudioNode, frequency: number, resonance: number): BiquadFilterNode {
    const filter = stage.makeFilter();
    filter.type = 'lowpass';
    filter.frequency.value = frequency;
    filter.Q.value = resonance;
    filter.connect(into);
    return filter;
  }

  // Takes a peak already scaled by velocity and returns the voice, so that marimba can add its
  // click to the same envelope.
  function strike(instrument: Struck, frequency: number, start: number, peak: number): GainNode {
    const voice = makeVoice(start, instrument.wet);
    voice.gain.linearRampToValueAtTime(peak, start + instrument.attack);
    voice.gain.setTargetAtTime(0, start + instrument.decayFrom, instrument.decay);
    for (const partial of instrument.partials) {
      sound(voice, frequency, start, start + instrument.ring, partial);
    }
    return voice;
  }

  const struck =
    (instrument: Struck): Voice =>
    (frequency, start, _length, velocity) => {
      // The question comes before any node is made, here and in the voices below, so a note that
      // is turned down costs nothing.
      if (stage.shouldScheduleNote(start)) strike(instrument, frequency, start, velocity * instrument.level);
    };

  return {
    glock: struck(GLOCK),
    celesta: struck(CELESTA),
    kalimba: struck(KALIMBA),
    bell: struck(BELL),

    marimba(frequency, start, _length, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const peak = velocity * MARIMBA.level;
      const voice = strike(MARIMBA, frequency, start, peak);
      // The mallet's click.
      const click = stage.makeGain();
      // The click passes through the voice, whose gain carries the peak as well, so its loudness
      // goes with the square of the velocity. Half the velocity leaves a quarter of the click, and
      // soft notes sound rounder.
      click.gain.setValueAtTime(0.26 * peak, start);
      click.gain.exponentialRampToValueAtTime(0.0001, start + 0.026);
      click.connect(voice);
      sound(click, frequency, start, start + 0.04, { ratio: 3.1, type: 'sawtooth' });
    },

    piano(frequency, start, length, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const peak = velocity * 0.26;
      const stop = start + length + 1.4;
      const voice = makeVoice(start, 0.18);
      voice.gain.linearRampToValueAtTime(peak, start + 0.005);
      // Three stages: a 5 ms strike, a sink towards 46% while the key is held, and a release from
      // the end of the length. A target curve starts from whatever level it finds, so a short note
      // is released without a jump.
      voice.gain.setTargetAtTime(0.46 * peak, start + 0.005, 0.18);
      voice.gain.setTargetAtTime(0, start + length, 0.55);
      // The release has only about 2.5 time constants until then, so some 8% of its level is still
      // sounding.
      hushBefore(stop, voice);
      for (const partial of PIANO_PARTIALS) sound(voice, frequency, start, stop, partial);
    },

    pad(frequency, start, length, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const peak = velocity * 0.074;
      const voice = makeVoice(start, 0.55);
      voice.gain.linearRampToValueAtTime(peak, start + 0.52);
      // Holds the peak until the length is over. Without this event the fade would start at the
      // end of the swell and run through the whole note. A length of 2 swells until 0.52, holds
      // until 2 and is silent at 3. The swell needs a length of at least 0.52 to finish first.
      voice.gain.setValueAtTime(peak, start + length);
      voice.gain.linearRampToValueAtTime(0, start + length + 1);
      const filter = makeLowpass(voice, 1550, 0.65);
      for (const partial of PAD_PARTIALS) sound(filter, frequency, start, start + length + 1.1, partial);
    },

    bass(frequency, start, length, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const peak = velocity * 0.33;
      const stop = start + length + 0.25;
      // No reverb, which keeps the low end from blurring.
      const voice = makeVoice(start, 0);
      voice.gain.linearRampToValueAtTime(peak, start + 0.013);
      voice.gain.setTargetAtTime(0.64 * peak, start + 0.013, 0.07);
      // Released at 82% of the length, so that notes written back to back stay apart.
      voice.gain.setTargetAtTime(0, start + 0.82 * length, 0.11);
      hushBefore(stop, voice);
      for (const partial of BASS_PARTIALS) sound(voice, frequency, start, stop, partial);
    },

    flute(frequency, start, length, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const peak = velocity * 0.14;
      const stop = start + length + 0.3;
      const voice = makeVoice(start, 0.26);
      voice.gain.linearRampToValueAtTime(peak, start + 0.07);
      voice.gain.setValueAtTime(peak, start + length);
      voice.gain.linearRampToValueAtTime(0, start + length + 0.2);
      const breath = sound(voice, frequency, start, stop, { ratio: 1 });
      const vibrato = stage.makeGain();
      // The depth is 0.3% of the pitch, about 5 cents at any height: 440 Hz sways by 1.32 Hz
      // either way.
      vibrato.gain.value = 0.003 * frequency;
      // A signal connected to a parameter is added to its value, so the 5.1 Hz oscillator below is
      // never heard itself; it only moves the pitch.
      vibrato.connect(breath.frequency);
      sound(vibrato, 5.1, start, stop, { ratio: 1 });
    },

    infernoHorn(frequency, start, length, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const stop = start + length + 0.8;
      const voice = makeVoice(start, 0.4);
      voice.gain.linearRampToValueAtTime(0.11 * velocity, start + 0.12);
      voice.gain.setTargetAtTime(0.085 * velocity, start + 0.12, 0.2);
      voice.gain.setTargetAtTime(0, start + length, 0.24);
      // All three partials pass the filter before the envelope, which takes the edge off the
      // sawtooth.
      const filter = makeLowpass(voice, 760, 0.8);
      hushBefore(stop, voice);
      for (const partial of HORN_PARTIALS) sound(filter, frequency, start, stop, partial);
    },

    arenaDrum(start, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const voice = makeVoice(start, 0.08);
      voice.gain.linearRampToValueAtTime(velocity * 0.24, start + 0.006);
      // An exponential ramp cannot reach zero, so it ends at 0.0001, and the body stops 40 ms
      // later, when that is inaudible.
      voice.gain.exponentialRampToValueAtTime(0.0001, start + 0.34);
      const body = sound(voice, 104, start, start + 0.38, { ratio: 1 });
      // The fall from 104 to 48 Hz, more than an octave in 0.22 s, is what makes the tone a thump.
      body.frequency.exponentialRampToValueAtTime(48, start + 0.22);
      sound(voice, 62, start, start + 0.28, { ratio: 1, weight: 0.42, type: 'triangle' });
    },

    arenaMetal(frequency, start, velocity) {
      if (!stage.shouldScheduleNote(start)) return;
      const voice = makeVoice(start, 0.25);
      voice.gain.linearRampToValueAtTime(velocity * 0.075, start + 0.003);
      voice.gain.exponentialRampToValueAtTime(0.0001, start + 0.62);
      for (const partial of METAL_PARTIALS) sound(voice, frequency, start, start + 0.72, partial);
    },
  };
}
