import { consumeKey } from '../../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../../runtime/gameplay-keys';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { mountSpecialIntroView, releaseSpecialIntroView, type SpecialIntroView } from './special-intro-view';

/** As long as the card needs to leave the screen. */
const CLOSING_MS = 520;

const MODIFIER_KEYS: ReadonlySet<string> = new Set(['Shift', 'Control', 'Alt', 'Meta', 'AltGraph']);
const PRESS_KEYS: ReadonlySet<string> = new Set(['Enter', ' ', 'Spacebar']);
const BACKWARD_KEYS: ReadonlySet<string> = new Set(['ArrowLeft', 'ArrowUp']);
const FORWARD_KEYS: ReadonlySet<string> = new Set(['ArrowRight', 'ArrowDown']);

export interface SpecialIntroSessionDeps
  extends Pick<
    RuntimeEnvironment,
    'document' | 'startTimeout' | 'cancelTimeout' | 'requestFrame' | 'cancelFrame'
  > {
  now(): number;
  isBackActionKey(event: KeyboardEvent): boolean;
  isCoopMode(): boolean;
  sendCoopHelperClose(key: string): void;
  /** Whether this kind of game remembers what its player has put away. */
  shouldPersistSeen(): boolean;
  markSeenHelper(key: string, version: number): void;
  stopXPIntroAnimation(): void;
  stopMissionHintPreview(): void;
  clearPendingSecretHint(): void;
  clearPendingUpgradeTip(): void;
  /** Lets the game go on, unless something else holds it. */
  resumeGameplay(): void;
  /** Lets a hint open that a co-op partner's game has asked for meanwhile. */
  drainCoopHelperOpens(): void;
}

/**
 * The one open HINT dialog. Who opens one mounts the view, fills the card and sets the fields here; `active`
 * comes last. The game stands still while `active` or `closing` is set.
 */
export interface SpecialIntroSession {
  /** Stays true until the card has left the screen. */
  active: boolean;
  closing: boolean;
  /** Without an `afterClose`, the game goes on once the dialog has closed. */
  resumeRunning: boolean;
  /** Earlier than this, only a partner can close it. */
  canCloseAt: number;
  /** Called once, after the dialog has closed; never after an abort. */
  afterClose: (() => void) | null;
  /** Empty for a dialog that nobody remembers. */
  helperKey: string;
  helperVersion: number;
  selectedIdx: number;
  /** The dialog has no buttons: any key or click closes it. */
  continueOnAnyKey: boolean;

  ensureView(): SpecialIntroView;
  /** An index beyond the last button selects the last. */
  selectAction(index: number): void;
  /** Shows on the card, after the delay, that it can be closed. */
  scheduleContinue(card: Element, delayMs: number): void;
  cancelContinue(): void;
  /** Calls back on the next frame if the dialog is still open then. */
  schedulePreview(callback: () => void): void;
  cancelPreview(): void;
  scheduleClose(callback: () => void, delayMs: number): void;
  cancelClose(): void;
  /** `hideNext`: the player doesn't want to see it again. `synchronized`: the partner has closed it. */
  close(options?: { hideNext?: boolean; synchronized?: boolean }): void;
  /** Ends it at once, without what should have followed, and forgets the hints that wait. */
  abort(): void;
  release(): void;
}

export function createSpecialIntroSession(deps: SpecialIntroSessionDeps): SpecialIntroSession {
  const { document } = deps;

  let overlay: HTMLElement | null = null;
  let continueTimer: TimerHandle | null = null;
  let closeTimer: TimerHandle | null = null;
  let previewFrame = 0;

  const actionButtons = (): HTMLElement[] =>
    overlay ? [...overlay.querySelectorAll<HTMLElement>('[data-helper-action]')] : [];

  function onAnyKey(event: KeyboardEvent): void {
    if (event.repeat || event.isComposing || MODIFIER_KEYS.has(event.key)) return;
    if (event.ctrlKey || event.altKey || event.metaKey) return;
    if (isControllerKeyEvent(event) && !PRESS_KEYS.has(event.key)) return;
    session.close();
  }

  function onButtonKey(event: KeyboardEvent): void {
    const { key } = event;
    const buttons = actionButtons();
    if (buttons.length === 0) return;
    if (BACKWARD_KEYS.has(key)) session.selectAction(0);
    else if (FORWARD_KEYS.has(key)) session.selectAction(1);
    else if (key === 'Tab') {
      const step = event.shiftKey ? -1 : 1;
      session.selectAction((session.selectedIdx + step + buttons.length) % buttons.length);
    } else if (PRESS_KEYS.has(key)) {
      // A key that was held in play is no answer.
      if (!event.repeat) buttons[session.selectedIdx]?.click();
    } else if (deps.isBackActionKey(event)) session.close();
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (!session.active) return;
    consumeKey(event);
    if (session.continueOnAnyKey) onAnyKey(event);
    else onButtonKey(event);
  }

  function onClick(event: Event): void {
    if (!session.active) return;
    consumeKey(event);
    const button = (event.target as Element).closest<HTMLElement>('[data-helper-action]');
    if (button) session.close({ hideNext: button.dataset.helperAction === 'hide' });
    else if (session.continueOnAnyKey) session.close();
  }

  function dropView(): void {
    document.removeEventListener('keydown', onKeyDown, true);
    overlay?.removeEventListener('click', onClick, true);
    overlay = null;
    releaseSpecialIntroView(document);
  }

  function finishClosing(afterClose: (() => void) | null): void {
    session.active = false;
    session.closing = false;
    session.continueOnAnyKey = false;
    dropView();
    const resumes = session.resumeRunning;
    session.resumeRunning = false;
    if (afterClose) afterClose();
    else if (resumes) deps.resumeGameplay();
    deps.drainCoopHelperOpens();
  }

  const session: SpecialIntroSession = {
    active: false,
    closing: false,
    resumeRunning: false,
    canCloseAt: 0,
    afterClose: null,
    helperKey: '',
    helperVersion: 1,
    selectedIdx: 1,
    continueOnAnyKey: false,

    ensureView() {
      const view = mountSpecialIntroView(document);
      if (overlay !== view.overlay) {
        overlay = view.overlay;
        overlay.addEventListener('click', onClick, true);
        document.addEventListener('keydown', onKeyDown, true);
      }
      return view;
    },

    selectAction(index) {
      const buttons = actionButtons();
      if (buttons.length === 0) return;
      session.selectedIdx = Math.min(buttons.length - 1, Math.max(0, Math.trunc(index) || 0));
      for (const button of buttons) button.classList.remove('is-selected');
      const selected = buttons[session.selectedIdx]!;
      selected.classList.add('is-selected');
      selected.focus({ preventScroll: true });
    },

    scheduleContinue(card, delayMs) {
      session.cancelContinue();
      continueTimer = deps.startTimeout(() => card.classList.add('can-continue'), delayMs);
    },
    cancelContinue() {
      deps.cancelTimeout(continueTimer);
      continueTimer = null;
    },

    schedulePreview(callback) {
      session.cancelPreview();
      previewFrame = deps.requestFrame(() => {
        if (session.active && !session.closing) callback();
      });
    },
    cancelPreview() {
      deps.cancelFrame(previewFrame);
      previewFrame = 0;
    },

    scheduleClose(callback, delayMs) {
      session.cancelClose();
      closeTimer = deps.startTimeout(callback, delayMs);
    },
    cancelClose() {
      deps.cancelTimeout(closeTimer);
      closeTimer = null;
    },

    close({ hideNext = false, synchronized = false } = {}) {
      if (!session.active || session.closing) return;
      if (!synchronized && deps.now() < session.canCloseAt) return;

      const { helperKey, helperVersion, afterClose } = session;
      if (helperKey && !synchronized) {
        if (deps.isCoopMode()) deps.sendCoopHelperClose(helperKey);
        if (hideNext && deps.shouldPersistSeen()) deps.markSeenHelper(helperKey, helperVersion);
      }
      session.helperKey = '';
      session.helperVersion = 1;
      session.afterClose = null;
      session.cancelContinue();
      session.cancelPreview();
      deps.stopXPIntroAnimation();
      session.closing = true;
      overlay?.firstElementChild?.classList.remove('can-continue');
      overlay?.classList.remove('active');
      overlay?.classList.add('closing');
      session.scheduleClose(() => finishClosing(afterClose), CLOSING_MS);
    },

    abort() {
      session.release();
      deps.clearPendingSecretHint();
      deps.clearPendingUpgradeTip();
      deps.stopXPIntroAnimation();
      deps.stopMissionHintPreview();
    },

    release() {
      session.cancelContinue();
      session.cancelPreview();
      session.cancelClose();
      session.active = false;
      session.resumeRunning = false;
      session.closing = false;
      session.continueOnAnyKey = false;
      session.canCloseAt = 0;
      session.afterClose = null;
      session.helperKey = '';
      session.helperVersion = 1;
      session.selectedIdx = 1;
      dropView();
    },
  };
  return session;
}
