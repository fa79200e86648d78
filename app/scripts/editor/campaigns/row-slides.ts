/*
 * Measures where a list's rows stand and, after a reorder, animates each row from its old place to
 * its new one. The caller takes corners before the redraw and hands them to slideFrom after it.
 * Rows are matched by id, since the elements may have been replaced in between.
 */
import type { BodyPoint } from '../../runtime/logical-viewport';
import { windowOf } from './elements';
import type { EditorCampaignsDeps } from './types';
import { rowId, rowsOf } from './world-rows';

export type RowCorners = ReadonlyMap<string, BodyPoint>;

/** Lets the rows of a reordered list slide to their new places. */
export interface RowSlides {
  corners(): RowCorners;
  slideFrom(before: RowCorners): void;
  cancel(): void;
}

const SLIDE = { duration: 300, easing: 'cubic-bezier(.2,.8,.2,1)' };

export function createRowSlides(
  list: HTMLElement,
  toBodyPoint: EditorCampaignsDeps['clientToBodyPoint'],
): RowSlides {
  // Holds undefined where the browser has no animate method.
  let running: (Animation | undefined)[] = [];

  function corners(): RowCorners {
    if (!toBodyPoint) return new Map();
    return new Map(
      rowsOf(list).map((row) => {
        // The rectangle includes the transform of a running slide, so corners taken before cancel
        // let the next slide start from where the row is seen.
        const { left, top } = row.getBoundingClientRect();
        return [rowId(row), toBodyPoint(left, top)];
      }),
    );
  }

  return {
    corners,

    slideFrom(before) {
      if (windowOf(list.ownerDocument).matchMedia?.('(prefers-reduced-motion: reduce)').matches) return;
      const after = corners();
      for (const row of rowsOf(list)) {
        const [from, to] = [before.get(rowId(row)), after.get(rowId(row))];
        if (!from || !to) continue;
        // A row that went from y 120 to y 60 gets dy 60: it starts 60 pixels below its new place
        // and glides up to it.
        const [dx, dy] = [from.x - to.x, from.y - to.y];
        if (Math.abs(dx) + Math.abs(dy) >= 1)
          running.push(row.animate?.({ transform: [`translate(${dx}px, ${dy}px)`, 'none'] }, SLIDE));
      }
    },

    cancel() {
      for (const animation of running) animation?.cancel();
      running = [];
    },
  };
}
