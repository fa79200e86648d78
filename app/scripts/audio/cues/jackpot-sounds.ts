import type { CueAudioPorts } from '../audio-context';
import { createCuePlayer, createNoiseBuffer, exp, keepOnce, lin, noise, set } from './synth';

/** The running sound of one reel. */
export interface JackpotReelLoop {
  ctx: AudioContext;
  noise: AudioBufferSourceNode;
  motor: OscillatorNode;
  gain: GainNode;
  stopped: boolean;
}

/** One position for each reel; null for a reel that was not started. */
export type JackpotReelLoops = (JackpotReelLoop | null)[];

/** The sounds of a jackpot round, all but its outcome. */
export interface JackpotSounds {
  playIntro(): void;
  /** Ends the loops of the last round and starts one for each reel that spins. */
  startReels(reels?: readonly { spinning: boolean }[] | null): void;
  stopReel(index: number, immediate?: boolean): void;
  /** The stop of a reel itself, heard over its fading loop. */
  playReelStop(index: number): void;
  stopAllReels(immediate?: boolean): void;
  /** A segment of the reel timer is spent. */
  playTimerSegmentSpent(): void;
  /** The live list of this round's loops. */
  snapshotReels(): JackpotReelLoops;
  /** Hands the loops over as they are, to be given back by `restoreReels`. */
  detachReels(): JackpotReelLoops;
  restoreReels(entries: JackpotReelLoops | null | undefined): void;
}

const REEL_COUNT = 3;

/** A hard click every 420 samples over a quiet hiss. */
const REEL_NOISE_PERIOD = 420;
const REEL_NOISE_CLICK = 46;

function createReelNoiseBuffer(context: AudioContext): AudioBuffer {
  let i = 0;
  return createNoiseBuffer(
    context,
    noise(0.11, (_p, x) => {
      const level = i % REEL_NOISE_PERIOD < REEL_NOISE_CLICK ? 1 : 0.18;
      i += 1;
      return x * level;
    }),
  );
}

export function createJackpotSounds(ports: CueAudioPorts): JackpotSounds {
  const play = createCuePlayer(ports);
  let reels: JackpotReelLoops = [];

  function createReelLoop(index: number, ctx: AudioContext, bus: GainNode): JackpotReelLoop {
    const source = ctx.createBufferSource();
    const filter = ctx.createBiquadFilter();
    const motor = ctx.createOscillator();
    const gain = ctx.createGain();
    source.buffer = createReelNoiseBuffer(ctx);
    source.loop = true;
    filter.type = 'bandpass';
    filter.frequency.value = 500 + 105 * index;
    filter.Q.value = 0.82;
    motor.type = 'triangle';
    motor.frequency.value = 72 + 8 * index;
    gain.gain.value = 0.05;

    source.connect(filter).connect(gain);
    motor.connect(gain);
    if (typeof ctx.createStereoPanner === 'function') {
      const panner = ctx.createStereoPanner();
      panner.pan.value = (index - 1) * 0.34;
      gain.connect(panner).connect(bus);
    } else {
      gain.connect(bus);
    }
    source.start();
    motor.start();
    return { ctx, noise: source, motor, gain, stopped: false };
  }

  function stopReel(index: number, immediate = false): void {
    const reel = reels[index];
    if (!reel || reel.stopped) return;
    reel.stopped = true;
    try {
      const now = reel.ctx.currentTime;
      const { gain } = reel.gain;
      const level = Math.max(0.001, gain.value);
      gain.cancelScheduledValues(now);
      gain.setValueAtTime(level, now);
      gain.exponentialRampToValueAtTime(0.001, now + (immediate ? 0.01 : 0.11));
      reel.noise.stop(now + 0.14);
      reel.motor.stop(now + 0.14);
    } catch {
      // Its context may be closed already, and its sound with it.
    }
  }

  function stopAllReels(immediate = false): void {
    for (let index = 0; index < reels.length; index += 1) stopReel(index, immediate);
    reels = [];
  }

  return {
    playIntro: () =>
      play(({ layer, stage }) => {
        [1046.5, 1318.5, 1568].forEach((f, k) => {
          const at = 0.105 * k;
          const into = stage({ at, gain: [set(0.001, 0), lin(0.19, 0.012), exp(0.001, 0.38)] });
          layer({ at, source: 'sine', pitch: f, stop: 0.4, into });
          layer({ at, source: 'triangle', pitch: f * 2.01, stop: 0.32, into });
        });
      }),

    startReels(records) {
      stopAllReels(true);
      play(({ context, bus }) => {
        try {
          for (let index = 0; index < REEL_COUNT; index += 1) {
            const idle = records?.[index] && !records[index].spinning;
            reels.push(idle ? null : createReelLoop(index, context, bus));
          }
        } catch {
          // No loop may go on without an owner.
          stopAllReels(true);
        }
      });
    },

    stopReel,

    playReelStop: (index) =>
      play(({ layer }) => {
        layer({
          source: 'triangle',
          pitch: [set(300 + 70 * index, 0), exp(120, 0.13)],
          gain: [set(0.16, 0), exp(0.001, 0.18)],
          stop: 0.2,
        });
      }),

    stopAllReels,

    playTimerSegmentSpent: keepOnce(play, ({ layer }) => {
      [520, 390].forEach((f, k) => {
        layer({
          at: 0.055 * k,
          source: 'sine',
          pitch: [set(f, 0), exp(f * 0.88, 0.075)],
          gain: [set(0.001, 0), exp(k === 0 ? 0.03 : 0.022, 0.008), exp(0.001, 0.11)],
          stop: 0.12,
        });
      });
    }),

    snapshotReels: () => reels,

    detachReels() {
      const detached = reels;
      reels = [];
      return detached;
    },

    restoreReels(entries) {
      stopAllReels(true);
      reels = Array.isArray(entries) ? entries : [];
    },
  };
}
