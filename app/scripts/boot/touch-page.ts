/** The areas of the game that scroll under a finger. Everything else stands still. */
const SCROLL_AREAS = [
  '.editor-tree-scroll',
  '.editor-palette-scroll',
  '.cfg-scroll',
  '.mw-block-grid',
  '.editor-worlds-body',
  '.create-world-music-grid',
  '.inv-list',
  '.online-body',
  '.online-level-list',
  '#world-map > section:last-of-type',
  '.rankings-body',
  '.practice-upgrades-grid',
  '.ws-body',
  '.pause-active-grid',
  '.editor-terms-scroll',
  '.editor-json-import-levels',
].join(',');

interface ScrollHost {
  element: Element;
  horizontal: boolean;
  vertical: boolean;
}

interface Gesture {
  x: number;
  y: number;
  host: ScrollHost | null;
}

/** Whether an area is already at the end towards which the finger pulls its content. */
export function isAtEnd(position: number, visible: number, content: number, movement: number): boolean {
  return movement > 0 ? position <= 0 : position + visible >= content - 1;
}

/** Keeps a tablet's page from scrolling and bouncing while the lists inside it still scroll. */
export function keepTouchPageStill(window: Window & typeof globalThis): void {
  const { document } = window;
  let gesture: Gesture | null = null;

  function pinPage() {
    if (window.scrollX || window.scrollY) window.scrollTo(0, 0);
  }

  function scrollHost(target: EventTarget | null): ScrollHost | null {
    const node = target as Node | null;
    let element = node instanceof window.Element ? node : (node?.parentElement ?? null);
    for (; element && element !== document.body; element = element.parentElement) {
      if (!element.matches(SCROLL_AREAS)) continue;
      const style = window.getComputedStyle(element);
      const horizontal = scrolls(style.overflowX) && element.scrollWidth > element.clientWidth + 1;
      const vertical = scrolls(style.overflowY) && element.scrollHeight > element.clientHeight + 1;
      if (horizontal || vertical) return { element, horizontal, vertical };
    }
    return null;
  }

  function mayScroll(event: TouchEvent): boolean {
    const touch = event.touches[0];
    if (!touch || !gesture?.host || event.touches.length > 1) return false;
    if (document.documentElement.classList.contains('editor-pointer-drag-active')) return false;
    const { element, horizontal, vertical } = gesture.host;
    const dx = touch.clientX - gesture.x;
    const dy = touch.clientY - gesture.y;
    if (Math.abs(dx) > Math.abs(dy)) {
      return horizontal && !isAtEnd(element.scrollLeft, element.clientWidth, element.scrollWidth, dx);
    }
    return vertical && !isAtEnd(element.scrollTop, element.clientHeight, element.scrollHeight, dy);
  }

  const forget = () => {
    gesture = null;
  };

  document.addEventListener(
    'touchstart',
    (event) => {
      pinPage();
      const touch = event.touches[0];
      gesture = touch ? { x: touch.clientX, y: touch.clientY, host: scrollHost(event.target) } : null;
    },
    { capture: true, passive: true },
  );
  document.addEventListener(
    'touchmove',
    (event) => {
      pinPage();
      if (!mayScroll(event) && event.cancelable) event.preventDefault();
    },
    { capture: true, passive: false },
  );
  document.addEventListener('touchend', forget, { capture: true, passive: true });
  document.addEventListener('touchcancel', forget, { capture: true, passive: true });
  window.addEventListener('scroll', pinPage, { passive: true });
}

function scrolls(overflow: string) {
  return overflow === 'auto' || overflow === 'scroll' || overflow === 'overlay';
}
