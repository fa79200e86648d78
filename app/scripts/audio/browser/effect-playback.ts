/*
 * Plays one effect and works out when it is over by counting what is still busy. playEffect builds
 * the sounds, hangs an analyser on the effects bus and wraps the context's source makers before
 * the entry is played, because sources made earlier would go uncounted. The shared count, busy,
 * rises with each followed source and with a promised result, and falls through release. At zero a
 * short timer runs, and onEnd follows if nothing has begun meanwhile.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { AudioEntry } from './audio-catalogue';
import { createEffectSounds, type EffectSoundsDeps } from './effect-sounds';
import { FFT_SIZE, type Playback, type PlaybackEvents } from './playback';

export type EffectPlaybackDeps = EffectSoundsDeps &
  Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'performance'>;

/** An effect is over once nothing has sounded for this long. */
const SILENCE_MS = 120;

const SOURCES = ['createOscillator', 'createBufferSource', 'createConstantSource'] as const;

/** Tells of every source that is started on the context, and of its end. */
function followSources(context: AudioContext, onStart: () => void, onEnd: () => void): void {
  for (const name of SOURCES) {
    // The original is bound because the native method needs the context as its this; the wrapper
    // then shadows it on this one context.
    const create = context[name].bind(context) as () => AudioScheduledSourceNode;
    const createFollowed = (): AudioScheduledSourceNode => {
      const source = create();
      const start = source.start.bind(source);
      source.start = (...when) => {
        start(...when);
        onStart();
        source.addEventListener('ended', onEnd, { once: true });
      };
      return source;
    };
    Object.assign(context, { [name]: createFollowed });
  }
}

/** Lets the spectrum see the bus without adding a sound. */
function createBusAnalyser(context: AudioContext, bus: GainNode): AnalyserNode {
  const analyser = context.createAnalyser();
  const silence = context.createGain();
  analyser.fftSize = FFT_SIZE;
  silence.gain.value = 0;
  bus.connect(analyser).connect(silence).connect(context.destination);
  return analyser;
}

/** Plays an effect away from the game's own sound, which may stand still. */
export function playEffect(
  entry: AudioEntry,
  volume: number,
  deps: EffectPlaybackDeps,
  events: PlaybackEvents,
): Playback {
  const sounds = createEffectSounds(deps, volume);
  const startedAt = deps.performance.now();
  let analyser: AnalyserNode | null = null;
  let endTimer: TimerHandle | null = null;
  let isStopped = false;
  /** The call itself, what it has promised, and every source that sounds. */
  let busy = 1;

  function release(): void {
    busy -= 1;
    deps.cancelTimeout(endTimer);
    // A source started during the wait raises busy without cancelling the timer, so the callback
    // checks the count again.
    if (busy === 0 && !isStopped)
      endTimer = deps.startTimeout(() => busy === 0 && events.onEnd(), SILENCE_MS);
  }

  function stop(): void {
    // Set before the sounds are let go, so that ends arriving later arm no timer and report
    // nothing.
    isStopped = true;
    deps.cancelTimeout(endTimer);
    sounds.release();
  }

  // A failed cue is reported as a problem, yet still gives back its count, so the end comes as
  // usual.
  async function awaitCue(result: PromiseLike<unknown>): Promise<void> {
    busy += 1;
    try {
      await result;
    } catch (error) {
      if (!isStopped) events.onProblem(error);
    }
    release();
  }

  function start(): void {
    const context = sounds.runtime.getAudioCtx();
    const bus = sounds.runtime.appAudio.effectsGain();
    if (!context || !bus) throw new Error('No audio context');
    analyser = createBusAnalyser(context, bus);
    followSources(
      context,
      () => {
        busy += 1;
      },
      release,
    );
    sounds.runtime.appAudio.resume();
    const result = sounds.play(entry) as Partial<PromiseLike<unknown>> | null | undefined;
    if (typeof result?.then === 'function') void awaitCue(result as PromiseLike<unknown>);
    // Gives back the initial 1. With two sources busy goes 1, 3, 2 here, then 0 when both have
    // ended; with none it reaches 0 at once and the end comes after 120 ms.
    release();
  }

  try {
    start();
  } catch (error) {
    stop();
    throw error;
  }

  return {
    analyser: () => analyser,
    position: () => (deps.performance.now() - startedAt) / 1000,
    duration: () => null,
    setVolume: (value) => sounds.runtime.appAudio.setEffectsVolume(value),
    stop,
  };
}
