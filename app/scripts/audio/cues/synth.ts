import type { CueAudioPorts } from '../audio-context';

/**
 * What every sound cue is made of. A cue is a few layers: a source, filters and an envelope, told in seconds
 * from the moment the cue begins.
 */

type PointKind = 'set' | 'lin' | 'exp';

export interface Point {
  kind: PointKind;
  value: number;
  at: number;
}

/** Takes the value at once. */
export const set = (value: number, at: number): Point => ({ kind: 'set', value, at });
/** Ramps linearly from the previous point. */
export const lin = (value: number, at: number): Point => ({ kind: 'lin', value, at });
/** Ramps exponentially from the previous point; neither end may be 0. */
export const exp = (value: number, at: number): Point => ({ kind: 'exp', value, at });

/** A constant, or points in the order of their times. */
export type Path = number | readonly Point[];

/** A buffer of shaped noise, filled anew at every play. */
export interface Noise {
  seconds: number;
  /** The sample at position p (0 to 1), from a fresh random x in [-1, 1). */
  shape: (p: number, x: number) => number;
  round: (samples: number) => number;
}

export const noise = (seconds: number, shape: Noise['shape'], round: Noise['round'] = Math.floor): Noise => ({
  seconds,
  shape,
  round,
});

export const plainNoise: Noise['shape'] = (_p, x) => x;
export const fadingNoise: Noise['shape'] = (p, x) => x * (1 - p);
export const swellingNoise: Noise['shape'] = (p, x) => x * Math.sin(Math.PI * p);

/** A one-pole smoother: the higher `keep`, the duller the noise that passes it. */
export function createSmoother(keep: number): (x: number) => number {
  let y = 0;
  return (x) => {
    y = keep * y + (1 - keep) * x;
    return y;
  };
}

/** Sparse loud grains over a quiet bed, the stuff of crackling and splintering. */
export function crackle(chance: number, loud: number, quiet: number): number {
  const level = Math.random() > 1 - chance ? loud : quiet;
  return (Math.random() * 2 - 1) * level;
}

export interface Filter {
  type: BiquadFilterType;
  frequency: Path;
  q: number;
  /** Lift of a shelf in dB. */
  lift?: number;
}

export const lowPass = (frequency: Path, q = 1): Filter => ({ type: 'lowpass', frequency, q });
export const highPass = (frequency: Path, q = 1): Filter => ({ type: 'highpass', frequency, q });
export const bandPass = (frequency: Path, q = 1): Filter => ({ type: 'bandpass', frequency, q });
export const highShelf = (frequency: Path, lift: number): Filter => ({
  type: 'highshelf',
  frequency,
  q: 1,
  lift,
});

/** A stretch of the signal path: filters, then a gain, then a panner, each only where it is given. */
export interface Stage {
  /** Moves every time of the stage, in seconds from the cue's beginning. */
  at?: number;
  filters?: readonly Filter[];
  gain?: Path;
  /** From -1 (left) to 1 (right); left out where the platform has no panner. */
  pan?: Path;
  /** Where the signal goes on to; the effects bus unless told. */
  into?: AudioNode;
}

export interface Layer extends Stage {
  source: OscillatorType | Noise;
  /** Hz, for oscillators; 440 until the path's first point. */
  pitch?: Path;
  /** Cents. */
  detune?: number;
  start?: number;
  stop: number;
}

/** One play of a cue, under construction. */
export interface Cue {
  context: AudioContext;
  bus: GainNode;
  /** The audio-clock time at which the cue begins. */
  now: number;
  /** Adds one source with a path of its own. */
  layer(layer: Layer): void;
  /** Builds a path that several layers share and gives its input. */
  stage(stage: Stage): AudioNode;
}

/** Plays one cue; `delay` puts its beginning that many seconds ahead. It never throws. */
export type PlayCue = (compose: (cue: Cue) => void, delay?: number) => void;

function follow(param: AudioParam, path: Path, zero: number): void {
  if (typeof path === 'number') {
    param.value = path;
    return;
  }
  for (const { kind, value, at } of path) {
    if (kind === 'set') param.setValueAtTime(value, zero + at);
    else if (kind === 'lin') param.linearRampToValueAtTime(value, zero + at);
    else param.exponentialRampToValueAtTime(value, zero + at);
  }
}

export function createNoiseBuffer(context: AudioContext, { seconds, shape, round }: Noise): AudioBuffer {
  const length = round(context.sampleRate * seconds);
  const buffer = context.createBuffer(1, length, context.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let i = 0; i < length; i += 1) samples[i] = shape(i / length, Math.random() * 2 - 1);
  return buffer;
}

function createCue(context: AudioContext, bus: GainNode, now: number): Cue {
  const createStageNodes = ({ at = 0, filters = [], gain, pan }: Stage): AudioNode[] => {
    const zero = now + at;
    const nodes: AudioNode[] = filters.map(({ type, frequency, q, lift }) => {
      const filter = context.createBiquadFilter();
      filter.type = type;
      filter.Q.value = q;
      if (lift !== undefined) filter.gain.value = lift;
      follow(filter.frequency, frequency, zero);
      return filter;
    });
    if (gain !== undefined) {
      const gainNode = context.createGain();
      follow(gainNode.gain, gain, zero);
      nodes.push(gainNode);
    }
    if (pan !== undefined && typeof context.createStereoPanner === 'function') {
      const panner = context.createStereoPanner();
      follow(panner.pan, pan, zero);
      nodes.push(panner);
    }
    return nodes;
  };

  const connect = (nodes: readonly AudioNode[], end: AudioNode): AudioNode => {
    nodes.forEach((node, i) => {
      node.connect(nodes[i + 1] ?? end);
    });
    return nodes[0] ?? end;
  };

  const createSource = ({ source, pitch, detune = 0, at = 0 }: Layer): AudioScheduledSourceNode => {
    if (typeof source !== 'string') {
      const player = context.createBufferSource();
      player.buffer = createNoiseBuffer(context, source);
      return player;
    }
    const oscillator = context.createOscillator();
    oscillator.type = source;
    oscillator.detune.value = detune;
    if (pitch !== undefined) follow(oscillator.frequency, pitch, now + at);
    return oscillator;
  };

  return {
    context,
    bus,
    now,
    stage: (stage) => connect(createStageNodes(stage), stage.into ?? bus),
    layer: (layer) => {
      const { at = 0, start = 0, stop, into = bus } = layer;
      const source = createSource(layer);
      const nodes = [source, ...createStageNodes(layer)];
      connect(nodes, into);
      source.onended = () => {
        for (const node of nodes) node.disconnect();
      };
      source.start(now + at + start);
      source.stop(now + at + stop);
    },
  };
}

export function createCuePlayer({ openAudioContext, getFxGain }: CueAudioPorts): PlayCue {
  return (compose, delay = 0) => {
    try {
      const context = openAudioContext();
      const bus = getFxGain();
      if (context && bus) compose(createCue(context, bus, context.currentTime + delay));
    } catch {
      // A game goes on without its sound.
    }
  };
}

/**
 * For cues that may be asked for again while the game is paused. The audio clock then stands still, and what is
 * asked for meanwhile sounds when the game goes on: all of it together, so each cue is kept only once.
 */
export function keepOnce<Details extends unknown[]>(
  play: PlayCue,
  compose: (cue: Cue, ...details: Details) => void,
  delay?: number,
): (...details: Details) => void {
  let keptAt: number | null = null;
  return (...details) =>
    play((cue) => {
      if (cue.context.state !== 'running' && cue.now === keptAt) return;
      keptAt = cue.now;
      compose(cue, ...details);
    }, delay);
}

export const clamp = (value: number, low: number, high: number): number =>
  Math.max(low, Math.min(high, value));

/** A fraction from 0 to 1; what is no number counts as 0. */
export const fraction = (value: number): number => clamp(Number(value) || 0, 0, 1);
