/*
 * Draws a playback as 32 spectrum bars, a progress bar and a time text. createVisualizer builds
 * the markup once and keeps hold of its parts. Nothing here repeats by itself: draw has to be
 * called for each new picture, asks the playback afresh and changes just the styles and the text.
 */
import type { Playback } from './playback';

/** The spectrum of what is listened to, and how far it has come. */
export interface Visualizer {
  element: HTMLElement;
  /** Hidden while there is nothing to listen to. */
  draw(playback: Playback | null): void;
}

const BARS = 32;
const LOWEST_BAR_PX = 3;
const HIGHEST_BAR_PX = 37;

const MARKUP = `
<div class="audio-debug-spectrum" aria-hidden="true">${'<i class="audio-debug-bar"></i>'.repeat(BARS)}</div>
<div class="audio-debug-timeline">
  <div class="audio-debug-progress"><div class="audio-debug-progress-fill"></div></div>
  <span class="audio-debug-time"></span>
</div>`;

function timeText(seconds: number | null): string {
  // A media length that is not known yet is NaN, which is shown as a dash like null; 75.9 seconds
  // become 1:15.
  if (seconds === null || !Number.isFinite(seconds)) return '—';
  const whole = Math.floor(seconds);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** In percent. */
const progress = (position: number, duration: number | null): number =>
  duration && duration > 0 && Number.isFinite(duration) ? Math.min(100, (position / duration) * 100) : 0;

export function createVisualizer(document: Document): Visualizer {
  const element = document.createElement('div');
  element.className = 'audio-debug-visualizer';
  element.hidden = true;
  element.innerHTML = MARKUP;
  const bars = [...element.querySelectorAll<HTMLElement>('.audio-debug-bar')];
  const fill = element.querySelector<HTMLElement>('.audio-debug-progress-fill')!;
  const time = element.querySelector<HTMLElement>('.audio-debug-time')!;
  let bins = new Uint8Array(0);

  function drawSpectrum(analyser: AnalyserNode): void {
    // The buffer is reused from call to call and replaced when an analyser with another band count
    // comes.
    if (bins.length !== analyser.frequencyBinCount) bins = new Uint8Array(analyser.frequencyBinCount);
    analyser.getByteFrequencyData(bins);
    bars.forEach((bar, i) => {
      // Bar 31 reads band 62 of 64; the limit repeats the last band if there are fewer. A byte of
      // 255 gives 37 px, 128 about 18.6, and 0 the 3 px minimum.
      const level = bins[Math.min(bins.length - 1, 2 * i)]! / 255;
      bar.style.height = `${Math.max(LOWEST_BAR_PX, level * HIGHEST_BAR_PX)}px`;
    });
  }

  return {
    element,
    draw(playback) {
      element.hidden = playback === null;
      if (!playback) return;
      const position = playback.position() ?? 0;
      const duration = playback.duration();
      const text = `${timeText(position)} / ${timeText(duration)}`;
      if (time.textContent !== text) time.textContent = text;
      fill.style.width = `${progress(position, duration)}%`;
      const analyser = playback.analyser();
      if (analyser) drawSpectrum(analyser);
    },
  };
}
