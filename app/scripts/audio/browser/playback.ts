/** A sound that is being listened to. */
export interface Playback {
  /** Whom the spectrum follows; another one may come at any time. */
  analyser(): AnalyserNode | null;
  /** In seconds; null when there is none, or none yet. */
  position(): number | null;
  duration(): number | null;
  /** Takes a setting, 0 to 100. */
  setVolume(volume: number): void;
  /** Nothing is told about it any more. */
  stop(): void;
}

/** What whoever listens has to know. */
export interface PlaybackEvents {
  /** It is over by itself, or has failed for the reason given. */
  onEnd(reason?: unknown): void;
  /** Something went wrong, and it goes on. */
  onProblem(reason: unknown): void;
}

/** 64 bands, of which the spectrum shows every second one. */
export const FFT_SIZE = 128;
