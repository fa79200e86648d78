import type { CommandInterface } from 'emulators';
import { SETTING_KEYS } from '../../settings/settings-record';
import { musicVolume } from '../music-volume';
import type { FrameWindow } from './dos-engine';
import { createBufferedOutlet, createWorkletOutlet } from './sound-outlets';

export interface DosAudio {
  setMuted(value: boolean): void;
  /** A browser lets sound begin only on the player's input. */
  resume(): void;
  close(): void;
}

const USUAL_RATE = 44_100;
/** Hz; a constant level has none. */
const LOWEST_TONE = 20;

/** The DOS game's sound, as loud as the game's music, and silent while the app is in the background. */
export async function createDosAudio(
  window: FrameWindow,
  instance: Pick<CommandInterface, 'soundFrequency' | 'events'>,
  { muted = false } = {},
): Promise<DosAudio> {
  const app = window.parent;
  const context = new window.AudioContext({ latencyHint: 'interactive' });
  const gain = context.createGain();
  // The emulated speaker doesn't rest at zero, and a change of volume would make that heard as a click.
  const levelled = context.createBiquadFilter();
  levelled.type = 'highpass';
  levelled.frequency.value = LOWEST_TONE;
  levelled.connect(gain);
  const sourceRate = () => instance.soundFrequency() || USUAL_RATE;
  const outlet =
    (await createWorkletOutlet(window, context, levelled, sourceRate())) ??
    createBufferedOutlet(context, levelled);
  const life = new AbortController();
  const { signal } = life;
  let isMuted = muted;

  function syncVolume(): void {
    const isSilent = isMuted || app.document.hidden || !app.document.hasFocus();
    gain.gain.value = isSilent ? 0 : musicVolume(window) / 100;
  }

  function onStoreChanged({ key }: StorageEvent): void {
    if (key === null || key === SETTING_KEYS.musicVol) syncVolume();
  }

  syncVolume();
  gain.connect(context.destination);
  for (const target of new Set<Window>([window, app])) {
    target.addEventListener('focus', syncVolume, { signal });
    target.addEventListener('blur', syncVolume, { signal });
  }
  app.document.addEventListener('visibilitychange', syncVolume, { signal });
  window.addEventListener('storage', onStoreChanged, { signal });
  instance.events().onSoundPush((samples) => {
    if (!signal.aborted && context.state === 'running' && samples.length > 0)
      outlet.play(samples, sourceRate());
  });

  return {
    setMuted(value) {
      isMuted = value;
      syncVolume();
    },
    resume() {
      if (!signal.aborted && context.state === 'suspended') context.resume().catch(() => {});
    },
    close() {
      life.abort();
      outlet.close();
      gain.disconnect();
      context.close().catch(() => {});
    },
  };
}
