/*
 * Plays a sound file through a media element that feeds an analyser on a context made for it, and
 * hands back the controls. The natural end and a failed play both go through end, which is silent
 * once stop has set isStopped.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { quietly, volumeUnit } from '../audio-context';
import { FFT_SIZE, type Playback, type PlaybackEvents } from './playback';

export type FilePlaybackDeps = Pick<RuntimeEnvironment, 'window' | 'document'>;

const HURRY_UP_FILE = '/hurry_up.mp3';
/** The tag under which the game itself asks for that file. */
const HURRY_UP_TAG = 'hurry-up-22';

function fileAddress(path: string, document: Document): string {
  const address = new URL(path, document.baseURI);
  if (path.endsWith(HURRY_UP_FILE)) address.searchParams.set('v', HURRY_UP_TAG);
  return address.href;
}

export function playFile(
  path: string,
  volume: number,
  { window, document }: FilePlaybackDeps,
  events: PlaybackEvents,
): Playback {
  const context = new window.AudioContext();
  const element = new window.Audio(fileAddress(path, document));
  const analyser = context.createAnalyser();
  let isStopped = false;
  analyser.fftSize = FFT_SIZE;
  context.createMediaElementSource(element).connect(analyser).connect(context.destination);
  element.volume = volumeUnit(volume);

  const end = (reason?: unknown): void => {
    if (!isStopped) events.onEnd(reason);
  };
  // Wrapped so that the event object is not passed on as a reason; a rejected play below does pass
  // its error.
  element.addEventListener('ended', () => end());
  element.play().catch(end);

  return {
    analyser: () => analyser,
    position: () => element.currentTime,
    duration: () => element.duration,
    setVolume(value) {
      element.volume = volumeUnit(value);
    },
    stop() {
      // Comes first, because pausing and unloading can make a pending play reject, which would
      // otherwise be told as an end.
      isStopped = true;
      void quietly(context, 'close');
      // Without a source it lets go of the file.
      element.pause();
      element.removeAttribute('src');
      element.load();
    },
  };
}
