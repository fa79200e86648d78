/**
 * Turns a long press on a cell into an opened popup. begin starts a timer, and the page-wide
 * listeners that init installs stop it when the same pointer moves more than 8 pixels away, is
 * lifted or is cancelled. At most one hold is waiting at a time. Losing the window's focus also
 * closes a popup that is already open, and a resize moves it back into position.
 */
const HOLD_TOLERANCE_PX = 8;

export interface EditorRecentPointerHoldDeps {
  readonly document: Document;
  readonly window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  readonly holdMs: number;
  startTimeout(callback: () => void, ms: number): number;
  cancelTimeout(handle: number): void;
  canBegin(cell: HTMLElement): boolean;
  setAnchor(cell: HTMLElement): void;
  /**
   * Answers whether the popup really opened; onOpened runs only then.
   */
  open(cell: HTMLElement): boolean;
  onOpened(): void;
  close(): void;
  position(): void;
}

/** Opens the popup under a pointer that presses a cell and stays there. */
export interface EditorRecentPointerHold {
  begin(event: PointerEvent, cell: HTMLElement): void;
  cancel(): void;
  /** Installs the page-wide listeners, once. */
  init(): void;
  release(): void;
}

export function createEditorRecentPointerHold(deps: EditorRecentPointerHoldDeps): EditorRecentPointerHold {
  const { document, window } = deps;
  let hold: { press: PointerEvent; timer: number } | null = null;
  let listening = false;

  function cancel(): void {
    if (hold) deps.cancelTimeout(hold.timer);
    hold = null;
  }

  function onMove({ pointerId, clientX, clientY }: PointerEvent): void {
    // A second finger has another id and doesn't disturb the hold. With no hold the left side is
    // undefined, so this returns as well.
    if (hold?.press.pointerId !== pointerId) return;
    // Measured from where the press began, so slow drifting adds up: 5 and 6 pixels make about 7.8
    // and keep the hold, 6 and 6 make about 8.5 and end it.
    if (Math.hypot(clientX - hold.press.clientX, clientY - hold.press.clientY) > HOLD_TOLERANCE_PX) cancel();
  }

  function onEnd({ pointerId }: PointerEvent): void {
    if (hold?.press.pointerId === pointerId) cancel();
  }

  function onBlur(): void {
    cancel();
    deps.close();
  }

  const onResize = () => deps.position();

  return {
    cancel,

    begin(press, cell) {
      // A press that is turned down here leaves an earlier hold running.
      if (press.button !== 0 || !deps.canBegin(cell)) return;
      cancel();
      // Set at the press, before it is known whether the popup will open.
      deps.setAnchor(cell);
      const timer = deps.startTimeout(() => {
        // The timer has fired, so there is nothing left to cancel; cleared first, so that open
        // already finds no hold waiting.
        hold = null;
        if (deps.open(cell)) deps.onOpened();
      }, deps.holdMs);
      hold = { press, timer };
    },

    init() {
      if (listening) return;
      listening = true;
      // Listens in the capture phase, so handlers further down the page can't keep the event from
      // arriving by stopping it.
      document.addEventListener('pointermove', onMove, true);
      document.addEventListener('pointerup', onEnd, true);
      document.addEventListener('pointercancel', onEnd, true);
      window.addEventListener('blur', onBlur);
      window.addEventListener('resize', onResize);
    },

    release() {
      cancel();
      listening = false;
      // The capture flag has to match the one given in init, or the listener would stay.
      // Afterwards init can install everything again.
      document.removeEventListener('pointermove', onMove, true);
      document.removeEventListener('pointerup', onEnd, true);
      document.removeEventListener('pointercancel', onEnd, true);
      window.removeEventListener('blur', onBlur);
      window.removeEventListener('resize', onResize);
    },
  };
}
