/*
 * Runs the guided tour of one visit: activation lets it open, showing starts it at the first step,
 * and closing hides it after a fade. Rendering a step switches the tab if needed, scrolls the
 * lists, fills the bubble and then places ring and bubble; scrolling calls back into the placement
 * while the lists move. The step index, the pending frames, the close timer and the active flag
 * are shared by these functions, while the layer's hidden attribute tells whether the tour is
 * open.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { isLevelScreenShown } from '../../runtime/start-screen';
import { focusInPlace } from '../dialogs/focus';
import { fillBubble, steerBubble, tutorialPart } from './bubble';
import { placeTutorial } from './placement';
import { createTutorialScrolling } from './scrolling';
import type { createEditorTutorialSteps } from './steps';
import { clippedTarget, worldTitleTarget } from './targets';

const FADE_OUT_MS = 320;

export interface EditorTutorialPorts
  extends Pick<
    RuntimeEnvironment,
    'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
  > {
  readonly window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  readonly performance: Pick<Performance, 'now'>;
  readonly createSteps: typeof createEditorTutorialSteps;
  readonly helperKey: string;
  readonly helperVersion: number;
  translate(key: string): string;
  switchTab(tab: 'palette' | 'config'): void;
  markSeenHelper(key: string, version: number): unknown;
  hasSeenHelper(key: string, version: number): boolean;
  tipsEnabled(): boolean;
  isReadOnly(): boolean;
  hasCurrentWorld(): boolean;
  hideEditorTooltips(): void;
  isBackActionKey(event: KeyboardEvent): boolean;
}

export interface EditorTutorialOperations {
  /** Begins the visit; until then nothing opens. */
  activate(): void;
  /** Also while it fades out. */
  isOpen(): boolean;
  reposition(): void;
  renderStep(options?: { reposition?: boolean }): void;
  setStep(index: number, options?: { focus?: 'previous' | 'next' }): void;
  close(options?: { markSeen?: boolean; immediate?: boolean }): void;
  /** Unforced, it opens only for a player who wants hints and hasn't dismissed it yet. */
  show(options?: { force?: boolean }): void;
  /** An unforced `show`, once the screen is laid out. */
  schedule(): void;
  /** Ends the visit, without marking the tutorial seen. */
  release(): void;
}

/** The guided tour of one visit of the level screen. */
export interface EditorTutorial extends EditorTutorialOperations {
  readonly stepIndex: number;
  readonly stepCount: number;
}

export function createEditorTutorial(ports: EditorTutorialPorts): EditorTutorial {
  const { document, window, helperKey, helperVersion } = ports;
  // The steps are built once, but each looks up its target when asked, so the elements needn't
  // exist yet.
  const steps = ports.createSteps({
    document,
    _editorTutorialWorldTitleTarget: () => worldTitleTarget(document),
    _editorTutorialClippedTarget: (targetId, containerId) => clippedTarget(document, targetId, containerId),
  });
  const now = () => ports.performance.now();
  const scrolling = createTutorialScrolling({ document, nextFrame, now, onScrolled: reposition });
  // Frames requested but not yet run, so that release can cancel them.
  const frames = new Set<number>();
  let active = false;
  let stepIndex = 0;
  let closeTimer: TimerHandle | null = null;

  const part = (name: string) => tutorialPart(document, name);
  // A missing layer gives undefined, which counts as closed. The attribute is set only when the
  // fade ends.
  const isOpen = () => part('layer')?.hidden === false;
  // Two frames, so that the layout caused by the current change is done before anything is
  // measured.
  const afterLayout = (run: () => void) => nextFrame(() => nextFrame(run));

  // Outside a visit the request is dropped. The flag is checked again when the frame comes,
  // because the visit may have ended meanwhile. The port must call back later, not at once, since
  // the callback reads the handle that the request returns.
  function nextFrame(run: () => void): void {
    if (!active) return;
    const frame = ports.requestFrame(() => {
      frames.delete(frame);
      if (active) run();
    });
    frames.add(frame);
  }

  function cancelCloseTimer(): void {
    if (closeTimer !== null) ports.cancelTimeout(closeTimer);
    closeTimer = null;
  }

  function reposition(): void {
    const layer = part('layer');
    const step = steps[stepIndex];
    // Behind a match nothing has a place, and the layer's own pixels stay the same in a window of any size.
    if (layer && !layer.hidden && step && isLevelScreenShown(document)) placeTutorial(layer, step);
  }

  // Does nothing while the layer is hidden. With placeLater off, the caller has to place the ring
  // and bubble itself.
  function renderStep({ reposition: placeLater = true } = {}): void {
    const step = steps[stepIndex];
    if (!isOpen() || !step) return;
    // The tab comes first, because scrolling and placing measure elements that may lie inside it.
    if (step.tab) ports.switchTab(step.tab);
    scrolling.toStep(step);
    fillBubble(document, (key) => ports.translate(key), step, {
      current: stepIndex + 1,
      total: steps.length,
    });
    if (step.revealTarget) step.target()?.scrollIntoView?.({ block: 'nearest' });
    if (placeLater) afterLayout(reposition);
  }

  function show({ force = false } = {}): void {
    if (!active || ports.isReadOnly() || !ports.hasCurrentWorld()) return;
    // Force skips the hints setting and the seen mark, but not the checks above.
    if (!force && (!ports.tipsEnabled() || ports.hasSeenHelper(helperKey, helperVersion))) return;
    ports.hideEditorTooltips();
    const layer = part('layer');
    if (!layer) return;
    // A tour reopened during its fade would otherwise be hidden by the old timer.
    cancelCloseTimer();
    scrolling.toTop({ immediate: true });
    stepIndex = 0;
    layer.hidden = false;
    layer.setAttribute('aria-hidden', 'false');
    renderStep({ reposition: false });
    // Placed at once, so that the bubble doesn't start from an old position, and again in the next
    // frame when the layout has settled.
    reposition();
    nextFrame(() => {
      // The tour may have been closed before this frame ran; then it must neither become visible
      // again nor take the focus.
      if (layer.hidden || closeTimer !== null) return;
      reposition();
      layer.classList.add('is-visible');
      focusInPlace(part('dismiss'));
    });
  }

  // A second call during the fade replaces the pending timer, so at most one hide is due. The
  // layer is looked up once, so the delayed hide acts on the same element.
  function dismiss(immediate: boolean): void {
    cancelCloseTimer();
    scrolling.toTop({ immediate });
    const layer = part('layer');
    layer?.classList.remove('is-visible');
    layer?.setAttribute('aria-hidden', 'true');
    const hide = () => {
      closeTimer = null;
      if (layer) layer.hidden = true;
    };
    if (immediate) hide();
    else closeTimer = ports.startTimeout(hide, FADE_OUT_MS);
  }

  function close({ markSeen = false, immediate = false } = {}): void {
    if (!isOpen()) return;
    if (markSeen) ports.markSeenHelper(helperKey, helperVersion);
    dismiss(immediate);
  }

  function onKey(event: KeyboardEvent): void {
    // A match may have begun over the level screen, which comes back as it was.
    if (!isOpen() || !isLevelScreenShown(document)) return;
    // Every key is consumed while the tour is open, also during the fade and when it does nothing
    // here, so the editor behind doesn't react to it.
    consumeKey(event);
    // The back key works even when held down; other repeats are ignored, so a held key doesn't
    // race through the buttons or steps.
    if (ports.isBackActionKey(event)) close({ markSeen: true });
    else if (!event.repeat) steerBubble(document, event);
  }

  return {
    isOpen,
    reposition,
    renderStep,
    show,
    close,
    schedule: () => afterLayout(show),
    stepCount: steps.length,
    get stepIndex() {
      return stepIndex;
    },

    setStep(index, { focus = 'next' } = {}) {
      // Out-of-range indexes stop at the ends: with 14 steps, 14 becomes 13 and -1 becomes 0.
      stepIndex = Math.max(0, Math.min(index, steps.length - 1));
      renderStep();
      nextFrame(() => {
        const previous = part('previous');
        // Going back to the first step hides the previous button, so the focus falls to next.
        focusInPlace(focus === 'previous' && previous && !previous.hidden ? previous : part('next'));
      });
    },

    activate() {
      if (active) return;
      active = true;
      // The capture phase on the window lets the tour take a key before handlers further down.
      // Removal must pass the same flag, or the listener stays.
      window.addEventListener('keydown', onKey, true);
      window.addEventListener('resize', reposition);
    },

    release() {
      // Cleared first, so that nothing below can request a new frame. The immediate dismissal also
      // cancels a running fade.
      active = false;
      window.removeEventListener('keydown', onKey, true);
      window.removeEventListener('resize', reposition);
      for (const frame of frames) ports.cancelFrame(frame);
      frames.clear();
      dismiss(true);
      stepIndex = 0;
    },
  };
}
