import type { ClassicStageDeps, VisitState } from './stage-types';
import { watchAttribute } from './suspension-watch';

/**
 * The page hears nothing of what happens in its frame, and yet its hints and its pointer follow the device that plays
 * there, and its full screen the key for it. To be called for each page that the frame has loaded.
 */
export function createFrameDevices(
  { window, document, noteDevice, handleFullscreenShortcut }: ClassicStageDeps,
  { view, signal }: VisitState,
): () => void {
  const pageInFrame = () => view.frame.contentDocument?.documentElement;

  function showPointer(): void {
    const page = pageInFrame();
    const { style } = document.documentElement;
    // The player's own, which the frame's page has no sheet for.
    if (page) page.style.cursor = style.cursor || style.getPropertyValue('--qv-cursor');
  }

  watchAttribute({ window, document, signal }, document.documentElement, 'style', showPointer);

  return function follow(): void {
    const page = pageInFrame();
    // Before the DOS game, which has no use for it.
    page?.addEventListener('keydown', (event) => handleFullscreenShortcut?.(event));
    // The keys that lead back are heard only when they are let go.
    for (const type of ['keydown', 'keyup']) page?.addEventListener(type, () => noteDevice?.('keyboard'));
    page?.addEventListener('pointermove', ({ pointerType, movementX, movementY }) => {
      if (pointerType === 'mouse' && (movementX || movementY)) noteDevice?.('mouse');
    });
    showPointer();
  };
}
