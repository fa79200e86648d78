import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

export interface SharedBackHeaderAlignmentDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  /** Turns a rectangle of the window into surface pixels. */
  rectToBodyRect(rect: DOMRect): { left: number; right: number };
}

/** Keeps the back buttons of the community's and the editor's headers clear of the player's chip. */
export interface SharedBackHeaderAlignment {
  /** Measures once in the next frame, however often it is asked. */
  align(): void;
  release(): void;
}

const CHIP_CLEARANCE = 64;

export function createSharedBackHeaderAlignment(
  deps: SharedBackHeaderAlignmentDeps,
): SharedBackHeaderAlignment {
  const { document, rectToBodyRect } = deps;
  let frame: number | null = null;

  function release(): void {
    if (frame !== null) deps.cancelFrame(frame);
    frame = null;
  }

  function padHeaders(): void {
    frame = null;
    const chip = document.getElementById('user-chip');
    const startScreen = document.getElementById('start-screen');
    if (!chip || !startScreen) return;
    const { right } = rectToBodyRect(startScreen.getBoundingClientRect());
    const { left, right: chipRight } = rectToBodyRect(chip.getBoundingClientRect());
    // A hidden chip measures as a point at the page's corner, and needs no room.
    const padding = left === chipRight ? '' : `${Math.round(right - left + CHIP_CLEARANCE)}px`;
    for (const header of document.querySelectorAll<HTMLElement>('.editor-head, .online-head')) {
      header.style.paddingRight = padding;
    }
  }

  return {
    align() {
      release();
      frame = deps.requestFrame(padHeaders);
    },
    release,
  };
}
