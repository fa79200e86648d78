import { musicVolume } from '../music-volume';
import type { ClassicPage } from '../stage/stage-types';
import { createLorePiano } from './lore-piano';
import { BAR_BEATS, BEAT, LORE_BARS } from './lore-score';

const LOOK_MS = 200;
const FIRST_BAR_SECONDS = 0.12;
const CATCH_UP_SECONDS = 0.08;
const AHEAD_SECONDS = 0.4;
const FADE_SECONDS = 0.08;
const FULL_GAIN = 0.6;

/** The lore's piano loop. It has an audio context of its own, so the paused menu music stays as it is. */
export interface ClassicLoreMusic {
  /** From the first bar. */
  start(options?: { enabled?: boolean }): void;
  stop(): void;
}

/** Plays until the function that it gives is called. */
function playLoop({ window, document }: ClassicPage, context: AudioContext): () => void {
  const piano = createLorePiano(context);
  const life = new window.AbortController();
  const { signal } = life;
  const resume = () => void context.resume().catch(() => {});
  let dueAt = context.currentTime + FIRST_BAR_SECONDS;
  let bar = 0;

  function syncVolume(): void {
    const isActive = !document.hidden && document.hasFocus();
    const gain = isActive ? (musicVolume(window) / 100) * FULL_GAIN : 0;
    piano.volume.setTargetAtTime(gain, context.currentTime, FADE_SECONDS);
    if (isActive && context.state === 'suspended') resume();
  }

  // Notes are placed ahead on the audio clock, so a late timer never reaches the rhythm.
  function scheduleBar(): void {
    const now = context.currentTime;
    if (dueAt < now) dueAt = now + CATCH_UP_SECONDS;
    if (dueAt > now + AHEAD_SECONDS) return;
    for (const note of LORE_BARS[bar]) piano.play(note, dueAt);
    dueAt += BAR_BEATS * BEAT;
    bar = (bar + 1) % LORE_BARS.length;
  }

  for (const type of ['focus', 'blur', 'storage']) window.addEventListener(type, syncVolume, { signal });
  document.addEventListener('visibilitychange', syncVolume, { signal });
  syncVolume();
  scheduleBar();
  const timer = window.setInterval(scheduleBar, LOOK_MS);
  resume();

  return () => {
    window.clearInterval(timer);
    life.abort();
    piano.release();
    context.close().catch(() => {});
  };
}

export function createClassicLoreMusic(page: ClassicPage): ClassicLoreMusic {
  let endLoop: (() => void) | null = null;

  function stop(): void {
    endLoop?.();
    endLoop = null;
  }

  function start({ enabled = true } = {}): void {
    stop();
    if (!enabled) return;
    try {
      endLoop = playLoop(page, new page.window.AudioContext());
    } catch {
      // The story reads as well in silence.
    }
  }

  return Object.freeze({ start, stop });
}
