/** A page of the same origin may embed the game as a showcase. It sets these flags on the game's window. */
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { TrailerScene } from '../trailer-types';

export const isPresentation = (window: RuntimeWindow): boolean => Boolean(window.__landingPresentationMode);

export const allowsSceneMusic = (window: RuntimeWindow): boolean =>
  !isPresentation(window) || Boolean(window.__landingPresentationAudioEnabled);

export function notifyPresentation(window: RuntimeWindow, scene: TrailerScene, sceneIndex: number): void {
  if (!isPresentation(window)) return;
  try {
    window.parent.postMessage(
      { type: 'quorravel-showcase-scene', sceneIndex, worldKey: scene.worldKey ?? '' },
      window.location.origin,
    );
  } catch {
    // The scenes go on whether or not anybody listens.
  }
}
