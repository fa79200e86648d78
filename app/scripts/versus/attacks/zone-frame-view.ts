/*
 * Shows on the element `game-frame` which way the board's width is changing, with one class for
 * each direction; a page without that element is left alone.
 */
import type { ZoneDirection } from './zone-column-plan';

/** The border around the board follows while its width changes. */
export interface ZoneFrameView {
  begin(direction: ZoneDirection): void;
  clear(): void;
}

const FRAME_CLASSES: Readonly<Record<ZoneDirection, string>> = {
  shrink: 'versus-zone-closing',
  expand: 'versus-zone-opening',
};

export function createVersusZoneFrameView(
  document: Pick<Document, 'getElementById'>,
): Readonly<ZoneFrameView> {
  const classes = () => document.getElementById('game-frame')?.classList;
  const clear = () => classes()?.remove(...Object.values(FRAME_CLASSES));
  return Object.freeze({
    begin(direction: ZoneDirection) {
      // Both classes go first, so closing and opening don't stay on together.
      clear();
      classes()?.add(FRAME_CLASSES[direction]);
    },
    clear,
  });
}
