/** The two ways from the emulator's chunks of sound to the page. */
import type { FrameWindow } from './dos-engine';
import processorAddress from './sound-processor.ts?worker&url';

/**
 * The rate comes with every chunk, so it may change while the outlet is in use.
 */
export interface SoundOutlet {
  play(samples: Float32Array, rate: number): void;
  close(): void;
}

const LEAST_LEAD_SECONDS = 0.002;
const FRESH_LEAD_SECONDS = 0.06;

/** Null where there are no worklets, or this one can't be had. */
export async function createWorkletOutlet(
  window: FrameWindow,
  context: AudioContext,
  target: AudioNode,
  firstRate: number,
): Promise<SoundOutlet | null> {
  if (!context.audioWorklet) return null;
  let node: AudioWorkletNode | undefined;
  let sourceRate = 0;

  function announce(rate: number): void {
    // Sent only on a change, because the queue behind the port drops its waiting samples on every
    // init.
    if (rate !== sourceRate) node?.port.postMessage({ type: 'init', sourceRate: rate });
    sourceRate = rate;
  }

  function close(): void {
    node?.port.close();
    node?.disconnect();
  }

  try {
    await context.audioWorklet.addModule(processorAddress);
    node = new window.AudioWorkletNode(context, 'dos-sound', {
      numberOfInputs: 0,
      numberOfOutputs: 1,
      outputChannelCount: [1],
    });
    announce(firstRate);
    node.connect(target);
  } catch (failure) {
    // The node may exist already when a later step fails, so it is taken down before giving up.
    close();
    console.warn('Classic audio worklet unavailable; using buffered mono audio', failure);
    return null;
  }
  return {
    play(samples, rate) {
      announce(rate);
      // The buffer is transferred, which detaches it from this thread. The copy leaves the
      // caller's samples usable.
      const chunk = new Float32Array(samples);
      node.port.postMessage(chunk, [chunk.buffer]);
    },
    close,
  };
}

/** Schedules the chunks back to back on the audio clock. */
export function createBufferedOutlet(context: AudioContext, target: AudioNode): SoundOutlet {
  const scheduled = new Set<AudioBufferSourceNode>();
  let nextStart = 0;

  return {
    play(samples, rate) {
      const buffer = context.createBuffer(1, samples.length, rate);
      buffer.getChannelData(0).set(samples);
      const source = context.createBufferSource();
      source.buffer = buffer;
      source.connect(target);
      source.onended = () => {
        source.disconnect();
        scheduled.delete(source);
      };
      // At time 2.000, a next start of 2.001 is too close, so the chunk is put at 2.060 and the
      // lead is built anew. A next start of 2.030 is kept, and the chunk follows the last without
      // a gap.
      if (nextStart < context.currentTime + LEAST_LEAD_SECONDS)
        nextStart = context.currentTime + FRESH_LEAD_SECONDS;
      source.start(nextStart);
      nextStart += buffer.duration;
      scheduled.add(source);
    },
    close() {
      // Sources scheduled for later are stopped too, so nothing sounds after the close.
      for (const source of scheduled) source.stop();
      scheduled.clear();
    },
  };
}
