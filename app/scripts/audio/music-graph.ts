/** The nodes that the music of one stretch plays through; the whole set is replaced, never rewired. */
export interface MusicGraph {
  master: GainNode;
  analyser: AnalyserNode;
  reverb: ConvolverNode;
  /** What comes back from the reverb, on its way to the master. */
  reverbGain: GainNode;
}

export function buildMusicGraph(
  context: BaseAudioContext,
  impulse: AudioBuffer,
  initialGain: number,
): MusicGraph {
  const master = context.createGain();
  const analyser = context.createAnalyser();
  const reverb = context.createConvolver();
  const reverbGain = context.createGain();
  master.gain.value = initialGain;
  analyser.fftSize = 128;
  reverb.buffer = impulse;
  reverbGain.gain.value = 0.27;
  reverb.connect(reverbGain);
  reverbGain.connect(master);
  master.connect(analyser);
  analyser.connect(context.destination);
  return { master, analyser, reverb, reverbGain };
}

export function disconnectMusicGraph(graph: MusicGraph): void {
  for (const node of [graph.master, graph.reverbGain, graph.reverb, graph.analyser]) {
    ignoreFailure(() => node.disconnect());
  }
}

/** Noise that dies away over 2.2 seconds: the room that the music plays in. */
export function createReverbImpulse(context: BaseAudioContext): AudioBuffer {
  const { sampleRate } = context;
  const length = Math.floor(sampleRate * 2.2);
  const impulse = context.createBuffer(2, length, sampleRate);
  for (let channel = 0; channel < 2; channel++) {
    const samples = impulse.getChannelData(channel);
    for (let i = 0; i < length; i++) {
      samples[i] = (Math.random() * 2 - 1) * Math.exp((-3 * i) / sampleRate);
    }
  }
  return impulse;
}

/** Freezes a gain where it stands, so that what comes next starts from there and not with a jump. */
export function holdGain(gain: AudioParam, now: number): void {
  const present = gain.value;
  gain.cancelScheduledValues(now);
  gain.setValueAtTime(present, now);
}

/** Nodes and sources may already be gone, or in another state; letting go of them never matters. */
export function ignoreFailure(release: () => void): void {
  try {
    release();
  } catch {
    // Already released.
  }
}
