/*
 * Runs the loading screen's bar and holds the start back while a desktop update is sought or
 * installed. `progress`, `label` and the animation share the shown percent, its target and the
 * text, so whichever is called last takes over the bar. The update check turns the updater's
 * statuses into calls of those two and settles on a closing status, a failed start or a search
 * that takes too long.
 */
import { clamp, easeOutCubic } from '../rules/numbers';
import type { RuntimeEnvironment, TimerHandle } from './runtime-environment-types';
import type { WindowGlobals } from './window-globals';

/** Paints the loading screen's progress bar and looks for a desktop update at start. */
export interface BootLoadingController {
  /** Moves the bar to `percent`; settles when it has arrived or another move took over. */
  progress(percent: number, label?: string): Promise<void>;
  /** Shows only a text, over a bar that slides endlessly. */
  label(text?: string): void;
  /** Settles when the start may go on. It doesn't while a found update downloads and installs. */
  checkDesktopUpdate(): Promise<void>;
}

/** What the desktop shell says of the build it runs; empty on the web. */
export interface BuildInfo {
  distribution?: 'steam' | 'direct';
  selfUpdates?: boolean;
}

export interface DesktopUpdateStatus {
  phase?: string;
  percent?: number;
}

export interface DesktopUpdates {
  start(): Promise<DesktopUpdateStatus | undefined> | DesktopUpdateStatus | undefined;
  onStatus?(listener: (status: DesktopUpdateStatus) => void): (() => void) | undefined;
}

export interface BootLoadingControllerDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  document: Document;
  window: Pick<Window, 'requestAnimationFrame' | 'cancelAnimationFrame' | 'performance'> &
    Pick<WindowGlobals, 'QuorravelDesktop'>;
  buildInfo: BuildInfo;
  translate: (key: string) => string;
}

const ANIMATION_MS = 300;
/**
 * Limits the search alone; once an update is found, this time no longer ends the wait.
 */
const UPDATE_SEARCH_MS = 15000;

export function createBootLoadingController(deps: BootLoadingControllerDeps): BootLoadingController {
  const { document, window, translate } = deps;
  let shown = 0;
  let target = 0;
  let text = '';
  let running = Promise.resolve();
  let stopAnimation = () => {};

  function paint() {
    const bar = document.getElementById('loading-spinner');
    bar?.classList.add('determinate');
    bar?.style.setProperty('--loading-progress', String(shown / 100));
    paintLabel(`${text ? `${text} ` : ''}${Math.round(shown)}%`);
  }

  function paintLabel(label: string) {
    const element = document.getElementById('loading-progress');
    if (element) element.textContent = label;
  }

  // Resolves through `stop`, whether the bar arrived or another call cut it short, so nobody waits
  // on an abandoned animation. Frames and the fallback timer share `step`; whichever reaches the
  // end first cancels the other.
  function animate(from: number, to: number) {
    return new Promise<void>((resolve) => {
      const startedAt = window.performance.now();
      let frame = 0;
      // A hidden window draws no frames; the start must not wait for it to be shown.
      const overdue = deps.startTimeout(() => step(startedAt + ANIMATION_MS), ANIMATION_MS * 2);
      const stop = () => {
        window.cancelAnimationFrame(frame);
        deps.cancelTimeout(overdue);
        resolve();
      };
      const step = (time: number) => {
        // The lower bound matters too: a frame's timestamp can lie slightly before `startedAt`.
        const t = clamp((time - startedAt) / ANIMATION_MS, 0, 1);
        shown = from + (to - from) * easeOutCubic(t);
        paint();
        if (t < 1) frame = window.requestAnimationFrame(step);
        else stop();
      };
      frame = window.requestAnimationFrame(step);
      stopAnimation = stop;
    });
  }

  // Rounds and limits the goal: 140 becomes 100, and what isn't a number becomes 0. The new text
  // shows at once, even when the goal is unchanged; then the caller gets the promise of the move
  // under way. A new goal starts from the percent shown now, so the bar doesn't jump.
  function progress(percent: number, label = '') {
    const next = clamp(Math.round(Number(percent) || 0), 0, 100);
    text = label;
    paint();
    if (next === target) return running;
    stopAnimation();
    target = next;
    running = animate(shown, next);
    return running;
  }

  function label(next = '') {
    // Must come first: a frame still pending would paint a percent over the text. Resetting both
    // numbers lets the next `progress` glide up from 0.
    stopAnimation();
    shown = 0;
    target = 0;
    text = next;
    const bar = document.getElementById('loading-spinner');
    bar?.classList.remove('determinate');
    bar?.style.removeProperty('--loading-progress');
    paintLabel(next);
  }

  function checkDesktopUpdate(): Promise<void> {
    const updates = window.QuorravelDesktop?.updates;
    const { distribution, selfUpdates } = deps.buildInfo;
    if (distribution !== 'direct' || !selfUpdates || typeof updates?.start !== 'function') {
      return Promise.resolve();
    }
    const updater = updates as DesktopUpdates;
    return new Promise((resolve) => {
      let found = false;
      let ended = false;
      let highest = 0;
      let unsubscribe: (() => void) | undefined;
      const timer: TimerHandle = deps.startTimeout(() => {
        // With an update found this does nothing, and the wait goes on until a closing phase or a
        // failed start.
        if (!found) end();
      }, UPDATE_SEARCH_MS);

      function end() {
        if (ended) return;
        ended = true;
        deps.cancelTimeout(timer);
        unsubscribe?.();
        resolve();
      }

      // Takes statuses from the subscription and the answer of `start` alike. An unknown phase or
      // no status changes nothing and leaves the wait running.
      function follow(status: DesktopUpdateStatus | undefined) {
        if (ended) return;
        switch (status?.phase) {
          case 'checking':
            if (!found) label(translate('boot.checkingUpdate'));
            break;
          case 'downloading':
          case 'updating':
            found = true;
            // Keeps the highest percent so far, and at least 1, so late or missing numbers don't
            // pull the bar back.
            highest = Math.max(highest, 1, Number(status.percent) || 0);
            progress(highest, translate('boot.downloadingUpdate'));
            break;
          case 'installing':
          case 'ready':
            found = true;
            progress(100, translate('boot.installingUpdate'));
            break;
          case 'current':
          case 'error':
          case 'disabled':
          case 'development':
            end();
        }
      }

      unsubscribe = updater.onStatus?.(follow) ?? undefined;
      // A listener called during `onStatus` itself may already have ended the wait, before there
      // was an `unsubscribe` for `end` to call.
      if (ended) unsubscribe?.();
      // Starting inside `then` turns a thrown error into a rejection, so both end the wait and the
      // game starts without the update.
      Promise.resolve()
        .then(() => updater.start())
        .then(follow)
        .catch(end);
    });
  }

  return { progress, label, checkDesktopUpdate };
}
