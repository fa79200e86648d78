import type { Edges } from '../edges';

/** An element, or a region that only answers for its box in the window. */
export interface TutorialTarget {
  getBoundingClientRect(): Edges;
  scrollIntoView?(options: ScrollIntoViewOptions): void;
}

/** The world's title together with its settings button. */
export function worldTitleTarget(document: Document): TutorialTarget | null {
  const title = document.getElementById('editor-world-title');
  const button = document.getElementById('btn-world-settings');
  if (!title || !button) return title ?? button;
  return {
    getBoundingClientRect() {
      const a = title.getBoundingClientRect();
      const b = button.getBoundingClientRect();
      return {
        left: Math.min(a.left, b.left),
        top: Math.min(a.top, b.top),
        right: Math.max(a.right, b.right),
        bottom: Math.max(a.bottom, b.bottom),
      };
    },
  };
}

/** What a scrolling container shows of a box; a line at its nearer edge when it shows nothing. */
export function clipEdges(box: Edges, container: Edges): Edges {
  const left = Math.max(box.left, container.left);
  const right = Math.max(left, Math.min(box.right, container.right));
  const top = Math.min(Math.max(box.top, container.top), container.bottom);
  const bottom = Math.min(box.bottom, container.bottom);
  return { left, right, top, bottom: right > left && bottom > top ? bottom : top };
}

export function clippedTarget(
  document: Document,
  targetId: string,
  containerId: string,
): TutorialTarget | null {
  const target = document.getElementById(targetId);
  const container = document.getElementById(containerId);
  if (!target || !container) return target;
  return {
    getBoundingClientRect: () => clipEdges(target.getBoundingClientRect(), container.getBoundingClientRect()),
  };
}
