/*
 * Stands in for the browser's audio context and records what the code under test asks of it. One
 * closure holds the state and the clock, and a change of state updates both before it tells the
 * listeners. Nodes do nothing but accept connections. Gains and oscillators are also kept in
 * lists, in the order they were made, where a test can read their parameters and their start and
 * stop times.
 */
import { vi } from 'vitest';

export interface FakeOscillator {
  frequency: FakeParam;
  startedAt: number;
  stoppedAt: number;
  /**
   * Nothing here calls it, not even `stop`; a test that needs the end of a tone has to call it.
   */
  onended: (() => void) | null;
}

/** A parameter that keeps what was last asked of it, and doesn't move by itself. */
export interface FakeParam {
  value: number;
  /** The latest request, such as `target 0.5`. */
  request: string;
}

export interface FakeAudioContext {
  state: AudioContextState;
  readonly currentTime: number;
  oscillators: FakeOscillator[];
  gains: { gain: FakeParam }[];
}

/**
 * An audio context without sound, for tests with fake timers: its clock follows theirs while it runs, and its
 * state changes a moment after it was asked to.
 */
export function createFakeAudioContext(
  startTimeout: (run: () => void, ms: number) => unknown,
): AudioContext & FakeAudioContext {
  let state: AudioContextState = 'running';
  // Seconds of running time up to the last change of state; the stretch since then is added by
  // `currentTime`.
  let elapsed = 0;
  let runningSince = Date.now();
  const listeners: (() => void)[] = [];
  const oscillators: FakeOscillator[] = [];
  const gains: { gain: FakeParam }[] = [];
  // After 2 seconds of running and a suspension the clock stays at 2, however long that lasts; one
  // second after the resumption it reads 3.
  const currentTime = () => elapsed + (state === 'running' ? (Date.now() - runningSince) / 1000 : 0);

  function change(next: AudioContextState): Promise<void> {
    return new Promise((done) => {
      startTimeout(() => {
        // A request for the state that already holds tells no listener, but its promise still
        // resolves.
        if (state !== next) {
          // The clock must be read before `runningSince` and `state` change, because it is
          // computed from both.
          elapsed = currentTime();
          runningSince = Date.now();
          state = next;
          for (const listener of listeners) listener();
        }
        done();
      }, 5);
    });
  }

  // Only `setValueAtTime` moves `value`, and it does so at once, whatever time it was given. After
  // setting 0.2 and ramping to 1, `value` is still 0.2 and `request` is `ramp 1`.
  function param(): FakeParam & Record<string, unknown> {
    const made = {
      value: 1,
      request: '',
      cancelScheduledValues: () => {},
      setValueAtTime(value: number) {
        made.value = value;
        made.request = `set ${value}`;
      },
      linearRampToValueAtTime(value: number) {
        made.request = `ramp ${value}`;
      },
      exponentialRampToValueAtTime(value: number) {
        made.request = `ramp ${value}`;
      },
      setTargetAtTime(value: number) {
        made.request = `target ${value}`;
      },
    };
    return made;
  }

  const node = <T extends object>(extra: T) => ({
    // Returns the target as the real one does, so chained calls of `connect` work.
    connect: <N>(to: N) => to,
    disconnect: () => {},
    ...extra,
  });

  return {
    // A getter, because a plain property would keep the `running` of the moment when the object
    // was made.
    get state() {
      return state;
    },
    get currentTime() {
      return currentTime();
    },
    sampleRate: 100,
    destination: node({}),
    oscillators,
    gains,
    // The type is ignored: whatever is registered here is called on a change of state.
    addEventListener: (_type: string, listener: () => void) => listeners.push(listener),
    suspend: vi.fn(() => change('suspended')),
    resume: vi.fn(() => change('running')),
    close: vi.fn(() => change('closed')),
    createGain() {
      const gain = node({ gain: param() });
      gains.push(gain);
      return gain;
    },
    createAnalyser: () => node({}),
    createWaveShaper: () => node({}),
    createConvolver: () => node({}),
    createBiquadFilter: () => node({ frequency: param(), Q: param() }),
    createDynamicsCompressor: () =>
      node({ threshold: param(), knee: param(), ratio: param(), attack: param(), release: param() }),
    // Each call of `getChannelData` gives a new array of zeros, so samples written to one can't be
    // read back through another.
    createBuffer: (_channels: number, length: number) => ({ getChannelData: () => new Float32Array(length) }),
    createOscillator() {
      const oscillator = node({
        frequency: param(),
        detune: param(),
        onended: null as (() => void) | null,
        startedAt: Number.NaN,
        stoppedAt: Number.NaN,
        start(when: number) {
          oscillator.startedAt = when;
        },
        stop(when: number) {
          oscillator.stoppedAt = when;
        },
      });
      oscillators.push(oscillator);
      return oscillator;
    },
  } as unknown as AudioContext & FakeAudioContext;
}
