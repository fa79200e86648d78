import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface RecordingsDeps {
  fetch: RuntimeEnvironment['fetch'];
}

/** The recorded sounds of one owner: each is fetched and decoded once, and again only after a failure. */
export interface Recordings {
  /**
   * Loads that come meanwhile share the first one. `getContext` is asked once the file has arrived.
   * A status other than success fails with `label: status`.
   */
  load(address: string, label: string, getContext: () => AudioContext | null): Promise<AudioBuffer>;
  /** Has the next load start anew. */
  forget(address: string): void;
}

export function createRecordings({ fetch }: RecordingsDeps): Recordings {
  const loads = new Map<string, Promise<AudioBuffer>>();

  async function request(address: string, label: string, getContext: () => AudioContext | null) {
    const response = await fetch(address);
    if (!response.ok) throw new Error(`${label}: ${response.status}`);
    const bytes = await response.arrayBuffer();
    const context = getContext();
    if (!context) throw new Error(`${label}: no audio context`);
    return context.decodeAudioData(bytes);
  }

  return {
    load(address, label, getContext) {
      const known = loads.get(address);
      if (known) return known;
      const load = request(address, label, getContext);
      loads.set(address, load);
      load.catch(() => {
        if (loads.get(address) === load) loads.delete(address);
      });
      return load;
    },
    forget: (address) => {
      loads.delete(address);
    },
  };
}

/** Plays a recording once, at once, and lets go of its nodes when it ends. */
export function playRecording(context: AudioContext, recording: AudioBuffer, bus: GainNode, level = 1): void {
  const source = context.createBufferSource();
  const gain = context.createGain();
  source.buffer = recording;
  gain.gain.value = level;
  source.connect(gain).connect(bus);
  source.onended = () => {
    source.disconnect();
    gain.disconnect();
  };
  source.start();
}
