/*
 * Fetches the description of the DOS game and lays out the cabinet by it. Its fields are optional,
 * and arrangeStage changes only what they mention, so the rest of the view stays as it was.
 */
import type { ClassicView } from './stage-view';

/**
 * Each name is a key of `controls` and, with 'Button' after it, a field of the view, so a new one
 * needs both.
 */
const CONTROLS = ['exit', 'reset', 'sound', 'scanlines', 'info', 'editor'] as const;

interface Bounds {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The shipped DOS game: where it is, what it can report, and how it sits in its cabinet, in stage pixels. */
export interface ClassicGame {
  bundleUrl?: string;
  frameOverlayUrl?: string;
  emulatorBounds?: Bounds;
  controls?: Partial<Record<(typeof CONTROLS)[number], { x: number; y: number; size: number }>>;
  supportsSkipIntro?: boolean;
  supportsPortalEvents?: boolean;
  supportsRecordEvents?: boolean;
  supportsFinishEvents?: boolean;
  supportsExternalLevels?: boolean;
  highScoresFile?: string;
  settingsFile?: string;
}

export async function fetchClassicGame(
  window: Pick<Window, 'fetch'>,
  signal: AbortSignal,
): Promise<ClassicGame> {
  const response = await window.fetch('data/classic/game.json', { cache: 'no-store', signal });
  // fetch doesn't reject for a status such as 404, so that has to be made a failure here.
  if (!response.ok) throw new Error('Classic configuration unavailable');
  return response.json();
}

function place({ style }: HTMLElement, { x, y, width, height }: Bounds): void {
  Object.assign(style, { left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px` });
}

export function arrangeStage(
  view: ClassicView,
  { frameOverlayUrl, emulatorBounds, controls }: ClassicGame,
): void {
  if (frameOverlayUrl) view.artwork.src = frameOverlayUrl;
  if (emulatorBounds) {
    // The scanlines have to cover the frame exactly, so both get the same bounds. The transform is
    // cleared because it would shift or scale them away from those pixels.
    for (const element of [view.frame, view.scanlines]) {
      place(element, emulatorBounds);
      element.style.transform = 'none';
    }
  }
  for (const name of CONTROLS) {
    const spot = controls?.[name];
    // A spot has one size for both sides: a size of 30 makes a box 30 pixels wide and 30 high.
    if (spot) place(view[`${name}Button`], { ...spot, width: spot.size, height: spot.size });
  }
}
