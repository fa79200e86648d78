/** Runs on the audio thread. */
import { createSampleQueue } from './sample-queue';

declare const sampleRate: number;
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: typeof AudioWorkletProcessor): void;

class DosSoundProcessor extends AudioWorkletProcessor {
  /**
   * In the worklet's scope `sampleRate` is the rate of the audio context, and so the queue's
   * output rate.
   */
  private readonly queue = createSampleQueue(sampleRate);

  constructor() {
    super();
    this.port.onmessage = ({ data }: MessageEvent<Float32Array | { type: 'init'; sourceRate: number }>) => {
      if (data instanceof Float32Array) this.queue.push(data);
      else this.queue.init(data.sourceRate);
    };
  }

  process(_inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
    // One channel is enough, as the node is created with a single mono output.
    this.queue.play(outputs[0][0]);
    // Keeps the processor alive although it has no inputs, also through silent stretches.
    return true;
  }
}

registerProcessor('dos-sound', DosSoundProcessor);
