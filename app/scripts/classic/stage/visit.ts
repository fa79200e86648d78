import sheet from '../../../styles/classic/classic.css?inline';
import { findStartScreen } from '../../menu/child-screens';
import { consumeKey } from '../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import { createClassicGamepadInput, pollGamepad } from '../emulator/gamepad-input';
import { type FrameMessage, isClassicBackKey, readClassicMessage } from '../frame-messages';
import { startPlayTimeClock } from './play-time';
import { createRunReports } from './run-reports';
import { showScanlines, showSound } from './stage-switches';
import type { ClassicStageDeps, Stage, TestPlay, VisitState } from './stage-types';
import { type ClassicView, mountClassicView } from './stage-view';
import { stopClassicFrame } from './stop-frame';
import { watchSuspension } from './suspension-watch';
import { installVisitAdmin } from './visit-admin';
import { createVisitRuns } from './visit-runs';

/** The cabinet, from its opening to the return to the menu. */
export interface ClassicVisit {
  /** Settles when the visit has ended, or the editor has kept it. */
  close(): Promise<void>;
  syncSound(): void;
  onLoreClosed(): void;
  onEditorOpened(): void;
  onEditorClosed(restoreFocus: boolean): void;
  startTestPlay(test: TestPlay): void;
}

const mountStage = ({ document, translate }: ClassicStageDeps): ClassicView =>
  mountClassicView(document, {
    title: 'CLASSIC',
    editor: 'Editor Classic',
    translate,
    frameUrl: new URL('classic.html', document.baseURI).href,
  });

export function openClassicVisit(stage: Stage, onEnded: () => void): ClassicVisit {
  const { deps, lore, editor, switches } = stage;
  const { window, document, translate } = deps;
  const life = new window.AbortController();
  const { signal } = life;
  const style = Object.assign(document.createElement('style'), { textContent: sheet });
  document.head.append(style);
  const view = mountStage(deps);
  const visit: VisitState = {
    view,
    signal,
    achievementOwner: deps.achievements?.scope(),
    token: window.crypto.randomUUID(),
    game: null,
    runSequence: 0,
    records: new Set(),
    finishedGames: new Set(),
    customPlay: null,
    suspended: false,
    closing: false,
    resetting: false,
  };
  const runs = createVisitRuns(stage, visit);
  const reports = createRunReports(stage, visit);
  const admin = installVisitAdmin(stage, visit, runs.reset);

  const isUncovered = () => !visit.suspended && !lore.isOpen() && !editor.isOpen();
  const isInFront = () => !visit.closing && isUncovered() && !document.hidden;
  const isRunning = () => view.root.dataset.emulatorState === 'running';
  const coverMenu = (covers: boolean) => findStartScreen(document)?.classList.toggle('classic-open', covers);
  const sendPause = (paused: boolean) => runs.send({ type: 'quorravel-classic-pause', paused });
  const syncScanlines = () => showScanlines(view, switches.scanlinesOn, translate);

  const flushPlayTime = startPlayTimeClock({
    window,
    signal,
    // While another window has the focus, the game stands still.
    isPlaying: () => isInFront() && document.hasFocus() && !visit.customPlay && isRunning(),
    record: (seconds) => deps.recordPlayTime?.(seconds),
  });

  function syncSound(): void {
    showSound(view, switches.soundOn, translate);
    runs.send({ type: 'quorravel-classic-sound', muted: runs.isMuted() });
  }

  /** Until the game runs, its page may be deaf, and the keys that lead back must be heard. */
  function focusGame(): void {
    if (!isInFront()) return;
    if (!isRunning()) {
      view.root.focus({ preventScroll: true });
      return;
    }
    view.frame.focus({ preventScroll: true });
    view.frame.contentDocument?.getElementById('dos-canvas')?.focus({ preventScroll: true });
  }

  /** In a window with bars, a click on one must not take the keys from the game, nor from the editor. */
  function keepFocus(event: MouseEvent): void {
    if (!visit.suspended && (event.target as Node).contains(view.root)) event.preventDefault();
  }

  function restartNormal(): void {
    if (!visit.closing && !visit.resetting) admin.restartWith(null);
  }

  /** The editor may ask something first, and no game plays on behind a question. */
  async function mayLeave(): Promise<boolean> {
    sendPause(true);
    const isEditorClosed = await editor.close();
    sendPause(visit.suspended || editor.isOpen());
    // A question gives the focus back to the button that led to it.
    if (!isEditorClosed) focusGame();
    return isEditorClosed;
  }

  async function close(): Promise<void> {
    if (visit.closing || !(await mayLeave()) || visit.closing) return;
    visit.closing = true;
    flushPlayTime();
    view.root.setAttribute('aria-busy', 'true');
    lore.close({ restoreFocus: false });
    view.root.inert = true;
    // The stage listens on meanwhile: the frame's last look at its drive may find a record.
    await stopClassicFrame(window, view.frame, visit.token);
    life.abort();
    view.root.remove();
    style.remove();
    coverMenu(false);
    onEnded();
  }

  /**
   * The page looks at the controller once in each frame, and must have seen the button while it was the cabinet's.
   * Else the menu takes it for a press of its own.
   */
  const closeSoon = () => window.requestAnimationFrame(() => isUncovered() && void close());

  /** Until the visit goes on, the editor is closed. */
  let wasEditing = false;

  function setSuspended(suspended: boolean): void {
    if (visit.closing || suspended === visit.suspended) return;
    visit.suspended = suspended;
    if (suspended) {
      lore.close({ restoreFocus: false });
      wasEditing = editor.isOpen();
      if (wasEditing) void editor.close({ force: true, restoreFocus: false, keepDraft: true });
      // Hidden while it has its page's focus, the canvas would draw the keys into that page.
      for (const page of [view.frame.contentDocument, document])
        (page?.activeElement as HTMLElement | null)?.blur();
    }
    view.root.hidden = suspended;
    view.root.inert = suspended;
    coverMenu(!suspended);
    sendPause(suspended);
    syncSound();
    if (suspended) return;
    deps.pauseMusic();
    if (wasEditing) void editor.open(view.root);
    focusGame();
  }

  function onMessage(event: MessageEvent): void {
    const message = readClassicMessage<FrameMessage>(window, view.frame.contentWindow, event);
    if (message?.token !== visit.token) return;
    switch (message.type) {
      case 'quorravel-classic-back':
        closeSoon();
        break;
      case 'quorravel-classic-menu-ready':
        stage.introHistory.markSeen();
        break;
      case 'quorravel-classic-game-finished':
        reports.gameFinished(message.result);
        break;
      case 'quorravel-classic-record':
        reports.record(message.record);
        break;
      case 'quorravel-classic-portal-completed':
        reports.portalCompleted(message.portal);
        break;
      case 'quorravel-classic-running':
        runs.settle('running');
        syncSound();
        focusGame();
        break;
      case 'quorravel-classic-error':
        runs.settle('error');
        break;
    }
  }

  function onKey(event: KeyboardEvent): void {
    if (!isUncovered()) return;
    const pressed = event.type === 'keydown';
    if (pressed && !visit.closing && isClassicBackKey(event)) {
      consumeKey(event);
      if (!event.repeat) void close();
    } else if (isControllerKeyEvent(event) && event.key !== 'Escape') {
      event.preventDefault();
      runs.send({ type: 'quorravel-classic-key', code: event.code, pressed });
    }
  }

  const onClick = (element: HTMLElement, act: () => unknown) =>
    element.addEventListener('click', act, { signal });
  onClick(view.exitButton, close);
  onClick(view.exitHint, close);
  onClick(view.resetButton, restartNormal);
  // An editor that is on its way would open behind the lore.
  onClick(view.infoButton, () => editor.isOpen() || lore.open(view.root, view.infoButton));
  onClick(view.soundButton, () => {
    switches.flipSound();
    syncSound();
  });
  onClick(view.scanlinesButton, () => {
    switches.flipScanlines();
    syncScanlines();
  });
  onClick(view.root, focusGame);
  // Where a finger was last, it leaves no pointer that could ask for a tooltip.
  view.root.addEventListener(
    'pointerover',
    ({ pointerType }) => view.root.toggleAttribute('data-touched', pointerType === 'touch'),
    { signal },
  );
  document.addEventListener('mousedown', keepFocus, { signal });
  window.addEventListener('focus', focusGame, { signal });
  document.addEventListener('visibilitychange', focusGame, { signal });
  window.addEventListener('message', onMessage, { signal });
  window.addEventListener('keydown', onKey, { capture: true, signal });
  window.addEventListener('keyup', onKey, { capture: true, signal });
  // As with the keys: until the game runs, its page may be deaf.
  const backButton = createClassicGamepadInput({
    navigator: window.navigator,
    sendKey() {},
    isActive: () => isInFront() && !isRunning() && document.hasFocus(),
    onBack: closeSoon,
  });
  pollGamepad(window, backButton, signal);

  coverMenu(true);
  syncSound();
  syncScanlines();
  runs.begin(admin.syncAdmin);
  focusGame();
  watchSuspension({ window, document, signal }, setSuspended);

  return {
    close,
    syncSound,
    onLoreClosed() {
      if (visit.closing) return;
      syncSound();
      focusGame();
    },
    onEditorOpened() {
      view.frame.inert = true;
      sendPause(true);
      syncSound();
    },
    onEditorClosed(restoreFocus) {
      if (visit.closing) return;
      view.frame.inert = false;
      sendPause(visit.suspended);
      syncSound();
      if (restoreFocus) view.editorButton.focus({ preventScroll: true });
    },
    startTestPlay(test) {
      if (stage.isAdmin()) admin.restartWith(test);
    },
  };
}
