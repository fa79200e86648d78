/*
 * Repeats the page's layout at five fixed delays after a resize or a change of full screen. The
 * events that install listens to lead to schedule, which cancels the series under way and starts a
 * new one; its timers run layOut, which calls the functions handed in. The revision number ties a
 * timer to its series. After release, install may be called again.
 */
import type { RuntimeEnvironment, TimerHandle } from './runtime-environment-types';

/** Lays the page out again several times after a resize, until the window has come to rest. */
export interface StableResizeSession {
  install(): void;
  /** Starts a series of layouts, in place of one still under way. */
  schedule(): void;
  release(): void;
}

export interface StableResizeSessionDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  window: Pick<Window, 'visualViewport' | 'addEventListener' | 'removeEventListener'>;
  document: Pick<Document, 'addEventListener' | 'removeEventListener'>;
  isMobile: () => boolean;
  applyScale: () => void;
  onResize: () => void;
  editorOpen: () => boolean;
  scheduleEditorResize: () => void;
  scheduleCampaignRoute: () => void;
  snapInventorySelection: () => void;
}

const LAYOUT_DELAYS_MS = [0, 60, 180, 360, 700];

export function createStableResizeSession(deps: StableResizeSessionDeps): StableResizeSession {
  let installed = false;
  let revision = 0;
  let timers: TimerHandle[] = [];
  let sources: { target: Pick<EventTarget, 'addEventListener' | 'removeEventListener'>; event: string }[] =
    [];

  function cancelSeries() {
    revision += 1;
    for (const timer of timers) deps.cancelTimeout(timer);
    timers = [];
  }

  function layOut(series: number) {
    // Cancelling the timer is not relied on alone: with revision at 4, a callback from series 3
    // returns here, as does one that runs while the session is not installed.
    if (!installed || series !== revision) return;
    deps.applyScale();
    deps.onResize();
    if (deps.editorOpen()) deps.scheduleEditorResize();
    deps.scheduleCampaignRoute();
    deps.snapInventorySelection();
  }

  function schedule() {
    // On mobile the call leaves before cancelSeries, so it neither starts a series nor stops one.
    if (deps.isMobile()) return;
    cancelSeries();
    // Read after cancelSeries has raised the number; read earlier, it would make layOut reject the
    // whole new series.
    const series = revision;
    timers = LAYOUT_DELAYS_MS.map((delay) => deps.startTimeout(() => layOut(series), delay));
  }

  return {
    install() {
      if (installed) return;
      installed = true;
      sources = [
        { target: deps.window, event: 'resize' },
        { target: deps.document, event: 'fullscreenchange' },
        { target: deps.document, event: 'webkitfullscreenchange' },
      ];
      if (deps.window.visualViewport) sources.push({ target: deps.window.visualViewport, event: 'resize' });
      for (const { target, event } of sources) target.addEventListener(event, schedule);
    },
    schedule,
    release() {
      cancelSeries();
      installed = false;
      for (const { target, event } of sources) target.removeEventListener(event, schedule);
      sources = [];
    },
  };
}
