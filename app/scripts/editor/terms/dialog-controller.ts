/*
 * Runs the dialog in which a player reads and answers the editor's terms. `show` mounts it and
 * makes a `Showing`, which holds all state of that one appearance; scrolling to the end unlocks
 * the accept button, and accepting sends the version to the service and opens the worlds screen
 * once the status confirms it. The variable `showing` is the only link to the current appearance:
 * async work compares its own `Showing` with it after each wait and stops if they differ. Both
 * buttons, the keys and outside callers end it through `close`.
 */
import { followLanguage } from '../../i18n/follow-language';
import type { EditorTerms, EditorTermsCopy } from '../../legal/editor-terms';
import { isRecord } from '../../rules/is-record';
import type { ProfileRecord } from '../../rules/profile-progress';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { returnFocus } from '../../runtime/start-screen';
import type { MountedDialog } from '../body-dialog';
import { focusedElement } from '../dialogs/focus';
import { ANSWER_LIMIT_MS, type FetchWorlds, jsonRequest } from '../persistence/world-requests';
import { renderEditorTerms } from './dialog-content';

export interface EditorTermsDialogDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  mount(document: Document): MountedDialog;
  release(document: Document): void;
  definition(): EditorTerms | null;
  /** The terms in the player's language. */
  language(): EditorTermsCopy | null;
  currentLanguage(): string;
  /**
   * A rejection counts as an acceptance that was not recorded, and the dialog stays open.
   */
  fetchEditor: FetchWorlds;
  /** The service's origin. */
  editorApi: string;
  applyStatus(payload: unknown, profile: ProfileRecord | null): unknown;
  /**
   * Asked right after `applyStatus`, so it must already reflect that payload.
   */
  hasAccepted(): boolean;
  saveProfileState(profile: ProfileRecord): void;
  openWorlds(campaignMode: boolean, options: { skipTerms: true }): unknown;
  isBackActionKey(event: KeyboardEvent): boolean;
  onClosed?(): void;
}

export interface EditorTermsDialogController {
  /** An acceptance opens the worlds screen in this mode. */
  show(campaignMode?: boolean): void;
  /** While an acceptance is on its way, only by force. */
  close(options?: { force?: boolean }): void;
  readonly active: boolean;
}

/** One showing of the dialog. An answer that finds another one, or none, is dropped. */
interface Showing {
  dialog: HTMLElement;
  body: HTMLElement;
  declineButton: HTMLButtonElement;
  acceptButton: HTMLButtonElement;
  campaignMode: boolean;
  /**
   * Once true it stays true: scrolling back up does not lock the button again.
   */
  readToEnd: boolean;
  /** Where the keys are scrolling the text to; null once it was moved in another way. */
  scrollAim: number | null;
  accepting: boolean;
  /**
   * The pending first frame, or null once it has run.
   */
  frame: number | null;
  language: AbortController;
  /** It gets the focus back when the terms are declined. */
  focusBefore: HTMLElement | null;
}

/**
 * Distance from the bottom that counts as the end. `scrollTop` can be fractional while the heights
 * are rounded, so an exact zero might never be reached.
 */
const END_SLACK_PX = 14;
const SCROLL_STEP_PX = 90;
/**
 * Languages without an entry fall back to 'SAVING...'.
 */
const SAVING_LABELS: Partial<Record<string, string>> = { es: 'GUARDANDO...', 'zh-CN': '保存中...' };

const focus = (button: HTMLElement) => button.focus({ preventScroll: true });

function syncUnlock(shown: Showing): void {
  const { scrollHeight, scrollTop, clientHeight } = shown.body;
  // With a height of 1000 and a view of 300, a `scrollTop` of 685 leaves 15 and stays locked; 686
  // leaves 14 and unlocks.
  shown.readToEnd ||= scrollHeight - scrollTop - clientHeight <= END_SLACK_PX;
  shown.acceptButton.disabled = !shown.readToEnd || shown.accepting;
  shown.declineButton.disabled = shown.accepting;
  shown.dialog.querySelector('#editor-terms-scroll-hint')?.toggleAttribute('hidden', shown.readToEnd);
}

/**
 * The next step may come before the text is at rest, and none is lost. A held key doesn't wait for a smooth scroll,
 * which each step would begin anew.
 */
function scrollText(shown: Showing, change: number, isHeld: boolean): void {
  const { body, scrollAim } = shown;
  // A text shorter than its box would give a negative end, hence the floor of 0.
  const end = Math.max(0, body.scrollHeight - body.clientHeight);
  // Adds to the last aim and not to the current position: three quick steps from 0 aim at 90, 180
  // and 270 even if the text has barely moved.
  shown.scrollAim = Math.max(0, Math.min((scrollAim ?? body.scrollTop) + change, end));
  body.scrollTo({ top: shown.scrollAim, behavior: isHeld ? 'instant' : 'smooth' });
}

export function createEditorTermsDialogController(deps: EditorTermsDialogDeps): EditorTermsDialogController {
  const { document } = deps;
  let showing: Showing | null = null;

  // Also runs when nothing is showing, as `show` uses it to clear the way. Force gets past a
  // running acceptance and leaves the focus alone, since the caller decides what comes next.
  function close({ force = false } = {}) {
    const shown = showing;
    if (shown?.accepting && !force) return;
    // Cleared before the callbacks below, so a late answer no longer matches and `onClosed` may
    // call `show` again.
    showing = null;
    shown?.language.abort();
    shown?.dialog.classList.remove('open');
    // The capture flag must match the one used when adding, or the listener would stay.
    document.removeEventListener('keydown', onKey, true);
    if (shown && shown.frame !== null) deps.cancelFrame(shown.frame);
    deps.release(document);
    if (!force) returnFocus(shown?.focusBefore);
    if (shown) deps.onClosed?.();
  }

  // Derives the label from `accepting`, so it has to run again after each change of that flag.
  function labelAccept({ acceptButton, accepting }: Showing): void {
    const saving = SAVING_LABELS[deps.currentLanguage()] ?? 'SAVING...';
    acceptButton.textContent = accepting ? saving : (deps.language()?.accept ?? '');
  }

  // The label comes last because `renderEditorTerms` also writes the accept button; a language
  // change during saving would otherwise bring back the normal label.
  function writeTexts(shown: Showing): void {
    const terms = deps.definition();
    const copy = deps.language();
    if (terms && copy) renderEditorTerms(shown.dialog, terms, copy);
    labelAccept(shown);
  }

  /** True when the service has recorded it, and the dialog still waits for that. */
  async function sendAcceptance(shown: Showing, version: string): Promise<boolean> {
    const response = await deps.fetchEditor(`${deps.editorApi}/user/editor-terms/accept`, {
      ...jsonRequest('POST', { version }),
      answerWithinMs: ANSWER_LIMIT_MS,
    });
    // A body that isn't JSON becomes null and is then treated as an empty answer.
    const decoded: unknown = await response.json().catch(() => null);
    // Checked before anything is applied, so an answer for a closed dialog changes neither status
    // nor profile.
    if (showing !== shown) return false;
    const answer = isRecord(decoded) ? decoded : {};
    const profile = isRecord(answer.state) ? answer.state : null;
    deps.applyStatus(answer.editorTermsStatus, profile);
    // A good response is not enough: a 200 with an empty body leaves the status unaccepted and
    // returns false.
    if (!response.ok || !deps.hasAccepted()) return false;
    if (profile) deps.saveProfileState(profile);
    return true;
  }

  async function accept(shown: Showing) {
    const terms = deps.definition();
    const { acceptButton } = shown;
    // The disabled button stands for unread text as well as for a request under way, and the first
    // press wins.
    if (!terms || acceptButton.disabled || shown.accepting) return;
    shown.accepting = true;
    labelAccept(shown);
    syncUnlock(shown);

    const accepted = await sendAcceptance(shown, terms.version).catch(() => false);
    // False also means that the dialog was replaced meanwhile, and then its buttons must not be
    // touched.
    if (showing !== shown) return;
    if (accepted) {
      // Needs force, because `accepting` is still true here.
      close({ force: true });
      deps.openWorlds(shown.campaignMode, { skipTerms: true });
      return;
    }
    shown.accepting = false;
    labelAccept(shown);
    syncUnlock(shown);
    // It lost the focus when it was disabled.
    focus(acceptButton);
  }

  function onKey(event: KeyboardEvent) {
    if (!showing?.dialog.classList.contains('open')) return;
    // Consumed before any decision, so keys without a meaning here, or pressed while saving, don't
    // reach the screen behind.
    consumeKey(event);
    if (showing.accepting) return;
    const { acceptButton, declineButton } = showing;
    // Lower case makes W, A, S and D work with Shift or Caps Lock too.
    const key = event.key.toLowerCase();

    if (deps.isBackActionKey(event)) close();
    else if (key === 'arrowup' || key === 'w') scrollText(showing, -SCROLL_STEP_PX, event.repeat);
    else if (key === 'arrowdown' || key === 's') scrollText(showing, SCROLL_STEP_PX, event.repeat);
    else if (key === 'arrowleft' || key === 'a') focus(declineButton);
    else if (key === 'arrowright' || key === 'd') focus(acceptButton.disabled ? declineButton : acceptButton);
    else if (isConfirmKey(event) && document.activeElement === acceptButton) void accept(showing);
    else if (isConfirmKey(event) && document.activeElement === declineButton) close();
  }

  function show(campaignMode = false) {
    // Ends an earlier showing even while its acceptance is on its way; that answer is then
    // dropped.
    close({ force: true });
    if (!deps.definition() || !deps.language()) return;

    const { dialog } = deps.mount(document);
    const body = dialog.querySelector<HTMLElement>('#editor-terms-scroll');
    const declineButton = dialog.querySelector<HTMLButtonElement>('#btn-editor-terms-decline');
    const acceptButton = dialog.querySelector<HTMLButtonElement>('#btn-editor-terms-accept');
    // `showing` is still null here, so this only releases the view that was just mounted.
    if (!body || !declineButton || !acceptButton) return close({ force: true });

    const shown: Showing = {
      dialog,
      body,
      declineButton,
      acceptButton,
      campaignMode,
      readToEnd: false,
      scrollAim: null,
      accepting: false,
      frame: null,
      language: new AbortController(),
      focusBefore: null,
    };
    showing = shown;
    body.addEventListener('scroll', () => syncUnlock(shown), { passive: true });
    // The player has moved the text himself, so the next key starts from where it really is. The
    // `scroll` event can't serve for this, as key steps fire it too.
    for (const type of ['wheel', 'pointerdown'])
      body.addEventListener(type, () => (shown.scrollAim = null), { passive: true });
    dialog.querySelector('#btn-editor-terms-close')?.addEventListener('click', () => close());
    declineButton.addEventListener('click', () => close());
    acceptButton.addEventListener('click', () => accept(shown));
    writeTexts(shown);
    // Whoever signs in for the editor meets the terms while his profile is still on its way.
    const translate = () => deps.language()?.title ?? '';
    // The signal is aborted in `close`, which stops a closed dialog from being rewritten.
    followLanguage({ document, translate }, () => writeTexts(shown), shown.language.signal);

    document.addEventListener('keydown', onKey, true);
    body.scrollTop = 0;
    dialog.classList.add('open');
    // Measured a frame after opening, when the layout exists. A text that fits its box never fires
    // `scroll`, so without this check it could not be accepted.
    shown.frame = deps.requestFrame(() => {
      shown.frame = null;
      if (!dialog.isConnected) return;
      syncUnlock(shown);
      shown.focusBefore = focusedElement(document);
      // Accept is usually still disabled now and could not take the focus.
      focus(declineButton);
    });
  }

  return {
    show,
    close,
    get active() {
      return showing !== null;
    },
  };
}
