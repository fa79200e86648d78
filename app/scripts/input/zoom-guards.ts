/** Keeps the game at the size at which it fills the window. A plain Z lifts that, and brings it back. */
export interface ZoomGuards {
  bind(): void;
  release(): void;
}

const ZOOM_KEYS: ReadonlySet<string> = new Set(['+', '-', '=', '0']);
const GESTURES = ['gesturestart', 'gesturechange', 'gestureend'] as const;
/** A passive listener couldn't refuse the zoom. */
const ACTIVE = { passive: false };

export function createZoomGuards(document: Document): ZoomGuards {
  let isUnlocked = false;

  function refuseWheelZoom(event: WheelEvent): void {
    if (!isUnlocked && (event.ctrlKey || event.metaKey)) event.preventDefault();
  }

  function refuseGesture(event: Event): void {
    if (!isUnlocked) event.preventDefault();
  }

  function handleKey(event: KeyboardEvent): void {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
    const isZoomShortcut = ctrlKey || metaKey;
    if ((key === 'z' || key === 'Z') && !isZoomShortcut && !altKey && !shiftKey) isUnlocked = !isUnlocked;
    else if (!isUnlocked && isZoomShortcut && ZOOM_KEYS.has(key)) event.preventDefault();
  }

  return {
    // The same listener twice counts once.
    bind() {
      document.addEventListener('wheel', refuseWheelZoom, ACTIVE);
      for (const gesture of GESTURES) document.addEventListener(gesture, refuseGesture, ACTIVE);
      document.addEventListener('keydown', handleKey);
    },
    release() {
      document.removeEventListener('wheel', refuseWheelZoom);
      for (const gesture of GESTURES) document.removeEventListener(gesture, refuseGesture);
      document.removeEventListener('keydown', handleKey);
    },
  };
}
