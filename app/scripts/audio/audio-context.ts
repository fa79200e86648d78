/** What the synthesized cues play on. Ask both anew for every play, and keep neither. */
export interface CueAudioPorts {
  /** The shared context, or null while the game may not sound. */
  openAudioContext(): AudioContext | null;
  /** The input of the effects bus, or null before the context exists. */
  getFxGain(): GainNode | null;
}

/** The part of the music engine that the context's owner drives. */
export interface MusicOutput {
  init(context: AudioContext): void;
  setVolume(gain: number): void;
  isPaused?(): boolean;
  pause?(): void;
}

/** The part of the page's window that makes audio contexts, and hears what the player does. */
export interface AudioWindow extends Pick<Window, 'addEventListener' | 'removeEventListener'> {
  AudioContext?: new () => AudioContext;
}

export interface AudioContextRuntimeDeps {
  window: AudioWindow;
  document: Pick<Document, 'hidden' | 'hasFocus'>;
  music: MusicOutput;
  loadSettings(): { musicVol: number; fxVol: number };
  /** True inside a headless bot's game, which never sounds. */
  isBotRunnerMode(): boolean;
}

export interface AudioContextRuntime {
  /** The audio context, made on first use; null while the game may not sound or can't. */
  open(): AudioContext | null;
  context(): AudioContext | null;
  effectsGain(): GainNode | null;
  isActive(): boolean;
  setFocused(value: unknown): void;
  /** Takes the player's setting, 0 to 100. */
  setMusicVolume(value: unknown): void;
  /** Takes the player's setting, 0 to 100; glides there unless `ramp` is false. */
  setEffectsVolume(value: unknown, ramp?: boolean): void;
  suspend(): void;
  resume(): void;
  release(): void;
}

/** A setting of 0 to 100 as a unit of 0 to 1; anything that isn't a finite number is silence. */
export function volumeUnit(value: unknown): number {
  const number = Number(value);
  return Number.isFinite(number) ? Math.min(100, Math.max(0, number)) / 100 : 0;
}

export function musicOutputGain(value: unknown): number {
  const unit = volumeUnit(value);
  return unit <= 0 ? 0 : unit ** 1.12 * 0.72;
}

export function effectsOutputGain(value: unknown): number {
  const unit = volumeUnit(value);
  return unit <= 0 ? 0 : unit ** 0.78 * 4;
}

/** What browsers take for the player's own wish to hear something. */
const GESTURES = ['keydown', 'pointerup', 'click'] as const;

/** Owns the one audio context of a game and the bus that all its effects play into. */
export function createAudioContextRuntime(deps: AudioContextRuntimeDeps): AudioContextRuntime {
  const { window, document, music } = deps;
  let context: AudioContext | null = null;
  let effects: GainNode | null = null;
  let focused = document.hasFocus();
  let released = false;

  const isActive = () => !released && !deps.isBotRunnerMode() && !document.hidden && focused;

  function suspend(): void {
    if (context?.state === 'running') quietly(context, 'suspend');
  }

  function resume(): void {
    if (context?.state === 'suspended') quietly(context, 'resume');
  }

  /** Some browsers let no sound start but in the middle of a gesture, and the menu may open without one. */
  function wakeByGesture(): void {
    if (isActive() && !music.isPaused?.()) resume();
  }

  function createContext(): void {
    const made = makeContext(window);
    if (!made) return;
    const settings = deps.loadSettings();
    effects = createEffectsBus(made, effectsOutputGain(settings.fxVol));
    context = made;
    music.init(made);
    music.setVolume(musicOutputGain(settings.musicVol));
    // An online game goes on in the background, and its next theme or fanfare wakes the context.
    made.addEventListener('statechange', () => {
      if (made.state === 'running' && !isActive()) music.pause?.();
    });
    // At the window, where no dialog has taken the key yet.
    for (const gesture of GESTURES) window.addEventListener(gesture, wakeByGesture, true);
  }

  return {
    open() {
      if (released) return null;
      if (!isActive()) {
        suspend();
        return null;
      }
      if (!context) createContext();
      // While the music is paused the clock stands still; cues asked for now sound when it runs again.
      if (!music.isPaused?.()) resume();
      return context;
    },
    context: () => context,
    effectsGain: () => effects,
    isActive,
    setFocused(value) {
      focused = Boolean(value);
    },
    setMusicVolume(value) {
      music.setVolume(musicOutputGain(value));
    },
    setEffectsVolume(value, ramp = true) {
      if (!context || !effects) return;
      const gain = effectsOutputGain(value);
      if (ramp) effects.gain.setTargetAtTime(gain, context.currentTime, 0.05);
      else effects.gain.setValueAtTime(gain, context.currentTime);
    },
    suspend,
    resume,
    release() {
      if (released) return;
      released = true;
      // It outlives this game, and would go on writing notes for a context that is closed.
      if (context) music.pause?.();
      const closing = context;
      context = null;
      effects = null;
      if (!closing) return;
      for (const gesture of GESTURES) window.removeEventListener(gesture, wakeByGesture, true);
      quietly(closing, 'close');
    },
  };
}

/** A machine without sound hardware, or a page without web audio, plays the game in silence. */
function makeContext(window: AudioWindow): AudioContext | null {
  if (!window.AudioContext) return null;
  try {
    return new window.AudioContext();
  } catch {
    return null;
  }
}

function createEffectsBus(context: AudioContext, gain: number): GainNode {
  const input = context.createGain();
  const compressor = context.createDynamicsCompressor();
  input.gain.value = gain;
  compressor.threshold.value = -9;
  compressor.knee.value = 18;
  compressor.ratio.value = 4.5;
  compressor.attack.value = 0.004;
  compressor.release.value = 0.16;
  input.connect(compressor);
  connectBelowCeiling(context, compressor);
  return input;
}

/** Levels up to the knee pass untouched; what is above bends towards the ceiling, with room for the music. */
const CEILING_KNEE = 0.7;
const CEILING = 0.9;
const CEILING_INPUT_RANGE = 4;

/**
 * Even compressed, the loudest cues go far beyond full scale, where the output would cut them off with a rasp.
 */
function connectBelowCeiling(context: AudioContext, source: AudioNode): void {
  const range = context.createGain();
  const shaper = context.createWaveShaper();
  range.gain.value = 1 / CEILING_INPUT_RANGE;
  const half = 2048;
  shaper.curve = Float32Array.from({ length: 2 * half + 1 }, (_, i) =>
    bendBelowCeiling((i / half - 1) * CEILING_INPUT_RANGE),
  );
  source.connect(range);
  range.connect(shaper);
  shaper.connect(context.destination);
}

function bendBelowCeiling(level: number): number {
  const over = Math.abs(level) - CEILING_KNEE;
  if (over <= 0) return level;
  const room = CEILING - CEILING_KNEE;
  return Math.sign(level) * (CEILING_KNEE + room * Math.tanh(over / room));
}

/** Asks the platform to change the context's state; it answers later, and a refusal changes nothing. */
export function quietly(context: AudioContext, request: 'suspend' | 'resume' | 'close'): Promise<void> {
  try {
    return Promise.resolve(context[request]()).catch(() => {});
  } catch {
    return Promise.resolve();
  }
}
