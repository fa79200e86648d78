/** Evens out sound that comes in chunks, on the emulator's clock, for an output with a clock of its own. */
export interface SampleQueue {
  /** The rate of the samples that follow. What waits is dropped. */
  init(sourceRate: number): void;
  push(samples: Float32Array): void;
  /** Fills the block; with silence where there is nothing to play. */
  play(output: Float32Array): void;
}

/** A power of two. */
const CAPACITY = 1 << 16;
const LEAD_SECONDS = 0.06;
/** More than this is heard as lag, and is skipped. */
const MOST_SECONDS = 0.25;
/** How much faster or slower it plays to keep its lead: too little to hear. */
const MOST_DRIFT = 0.005;

export function createSampleQueue(outputRate: number): SampleQueue {
  const ring = new Float32Array(CAPACITY);
  let rate = outputRate;
  let written = 0;
  let position = 0;
  let isPlaying = false;

  return {
    init(sourceRate) {
      rate = sourceRate;
      position = written;
      isPlaying = false;
    },
    push(samples) {
      for (const sample of samples) ring[written++ % CAPACITY] = sample;
      if (written - position > MOST_SECONDS * rate) position = written - LEAD_SECONDS * rate;
    },
    play(output) {
      const surplus = (written - position) / (LEAD_SECONDS * rate) - 1;
      if (surplus >= 0) isPlaying = true;
      const step = (rate / outputRate) * (1 + MOST_DRIFT * Math.min(1, surplus));
      output.fill(0);
      for (let index = 0; isPlaying && index < output.length; index++) {
        const whole = Math.floor(position);
        isPlaying = whole + 1 < written;
        if (!isPlaying) return;
        const sample = ring[whole % CAPACITY];
        output[index] = sample + (ring[(whole + 1) % CAPACITY] - sample) * (position - whole);
        position += step;
      }
    },
  };
}
