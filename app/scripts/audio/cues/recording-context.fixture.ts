/** A context for tests that writes down what cues build. Its clock stands until a test moves it. */

export interface ParamDouble {
  value: number;
  /** Everything scheduled, as `set 420 @0`. */
  path: string[];
}

export interface NodeDouble {
  kind: string;
  /** Wave or filter type. */
  type: string;
  frequency: ParamDouble;
  gain: ParamDouble;
  /**
   * Stays null until `start` runs, which is how `started()` tells playing sources from gains,
   * filters and the bus.
   */
  startedAt: number | null;
  stopsAt: number | null;
  connected: boolean;
  onended: (() => void) | null;
}

export interface AudioContextDouble {
  context: AudioContext;
  bus: GainNode;
  nodes: NodeDouble[];
  /** Sources that were started, in order. */
  started(): NodeDouble[];
  /**
   * Live: the context's getters read it on each access, so a test that sets `now` or `state`
   * changes what the next cue sees.
   */
  clock: { now: number; state: AudioContextState };
}

/**
 * Five decimals hide floating-point noise, so 0.1 + 0.2 is written down as 0.3.
 */
const round = (value: number) => Number(value.toFixed(5));

function createParam(): ParamDouble & Record<string, unknown> {
  const path: string[] = [];
  // Makes one scheduler per ramp word; all of them append to the same `path`, which thus keeps the
  // order of the calls.
  const schedule = (word: string) => (value: number, at: number) => {
    // The platform's AudioParam refuses such numbers with a TypeError too. The cue player swallows
    // it, so a test notices a layer that never started, not an exception.
    if (!Number.isFinite(value) || !Number.isFinite(at)) throw new TypeError('Not a finite number');
    path.push(`${word} ${round(value)} @${round(at)}`);
  };
  return {
    value: 0,
    path,
    setValueAtTime: schedule('set'),
    linearRampToValueAtTime: schedule('lin'),
    exponentialRampToValueAtTime: schedule('exp'),
    cancelScheduledValues: (at: number) => path.push(`cancel @${round(at)}`),
  };
}

export function createAudioContextDouble(): AudioContextDouble {
  const clock: AudioContextDouble['clock'] = { now: 0, state: 'running' };
  const nodes: NodeDouble[] = [];

  // Each node carries all the params whatever its kind, so a test can read any of them without
  // checking first.
  function createNode(kind: string) {
    const node = {
      kind,
      type: '',
      frequency: createParam(),
      detune: createParam(),
      gain: createParam(),
      Q: createParam(),
      pan: createParam(),
      startedAt: null as number | null,
      stopsAt: null as number | null,
      connected: false,
      onended: null,
      // Handing back the target lets chains such as `source.connect(gain).connect(bus)` work.
      connect(next: unknown) {
        node.connected = true;
        return next;
      },
      disconnect() {
        node.connected = false;
      },
      // `playRecording` starts its source without a time, which means now.
      start(at = clock.now) {
        node.startedAt = round(at);
      },
      stop(at: number) {
        node.stopsAt = round(at);
      },
    };
    nodes.push(node);
    return node;
  }

  const context = {
    get currentTime() {
      return clock.now;
    },
    get state() {
      return clock.state;
    },
    sampleRate: 8000,
    createOscillator: () => createNode('oscillator'),
    createBufferSource: () => createNode('buffer'),
    createGain: () => createNode('gain'),
    createBiquadFilter: () => createNode('filter'),
    createStereoPanner: () => createNode('panner'),
    createBuffer: (_channels: number, length: number) => {
      const samples = new Float32Array(length);
      return { getChannelData: () => samples };
    },
    decodeAudioData: async () => ({}),
  };

  return {
    context: context as unknown as AudioContext,
    bus: createNode('bus') as unknown as GainNode,
    nodes,
    // Filters on every call, in the order of creation; nodes started since the last call are
    // included.
    started: () => nodes.filter((node) => node.startedAt !== null),
    clock,
  };
}
