interface Gesture {
  x: number;
  y: number;
  /** What the finger scrolls sideways, and what up and down. */
  across: Element | null;
  along: Element | null;
  /** It began on a slider. */
  isOnSlider: boolean;
  /** It has gone sideways there. The browser moves the thumb by itself, however the finger drifts from then on. */
  slides: boolean;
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

  function begin(touch: Touch, target: EventTarget | null): Gesture {
    const node = target as Node | null;
    let element = node instanceof window.Element ? node : (node?.parentElement ?? null);
    const begun: Gesture = {
      x: touch.clientX,
      y: touch.clientY,
      across: null,
      along: null,
      isOnSlider: element?.matches('input[type="range"]') ?? false,
      slides: false,
    };
    for (; element && element !== document.body; element = element.parentElement) {
      const { overflowX, overflowY } = window.getComputedStyle(element);
      if (scrolls(overflowX) && element.scrollWidth > element.clientWidth + 1) begun.across ??= element;
      if (scrolls(overflowY) && element.scrollHeight > element.clientHeight + 1) begun.along ??= element;
    }
    return begun;
  }

  function mayScroll(event: TouchEvent): boolean {
    const touch = event.touches[0];
    if (!touch || !gesture || event.touches.length > 1) return false;
    if (document.documentElement.classList.contains('editor-pointer-drag-active')) return false;
    const { across, along } = gesture;
    const dx = touch.clientX - gesture.x;
    const dy = touch.clientY - gesture.y;
    const isSideways = Math.abs(dx) > Math.abs(dy);
    gesture.slides ||= gesture.isOnSlider && isSideways;
    if (gesture.slides) return true;
    if (isSideways) {
      return across !== null && !isAtEnd(across.scrollLeft, across.clientWidth, across.scrollWidth, dx);
    }
    return along !== null && !isAtEnd(along.scrollTop, along.clientHeight, along.scrollHeight, dy);
  }

  const forget = () => {
    gesture = null;
  };

  document.addEventListener(
    'touchstart',
    (event) => {
      pinPage();
      const touch = event.touches[0];
      gesture = touch ? begin(touch, event.target) : null;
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

/** Lets a finger push a long text in a field of one line. The browser leaves sideways movements to the page. */
export function letFingersPushText(window: Window & typeof globalThis): void {
  const { document } = window;
  let push: ((event: PointerEvent) => void) | null = null;

  document.addEventListener(
    'pointerdown',
    ({ target: field, pointerType, pointerId, clientX }) => {
      if (pointerType !== 'touch') return;
      push = null;
      if (!(field instanceof window.HTMLInputElement)) return;
      const { scrollLeft, offsetWidth } = field;
      const scale = field.getBoundingClientRect().width / offsetWidth || 1;
      push = (move) => {
        if (move.pointerId === pointerId) field.scrollLeft = scrollLeft + (clientX - move.clientX) / scale;
      };
    },
    { capture: true, passive: true },
  );
  document.addEventListener('pointermove', (event) => push?.(event), { capture: true, passive: true });
}
