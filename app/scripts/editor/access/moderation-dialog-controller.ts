/*
 * Builds the notice for a rejected image or a locked editor and runs it from opening to closing.
 * `show` hands the payload to the access state, clears any earlier notice, mounts fresh markup,
 * fills it and listens for clicks and keys. Each way of closing goes through `close`, which adds
 * the `onClosed` call to the cleanup in `dismiss`. The variables at the top of the factory hold
 * the one open notice, so `dismiss` must reset them before the next one is set up.
 */
import { fillText } from '../../i18n/fill-text';
import { followLanguage } from '../../i18n/follow-language';
import { isRecord } from '../../rules/is-record';
import { onBackdropClick } from '../../runtime/backdrop-click';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { returnFocus } from '../../runtime/start-screen';
import type { MountedDialog } from '../body-dialog';
import { focusedElement } from '../dialogs/focus';
import { strikeCounts } from './access';
import { moderationReason } from './moderation-reasons';

export interface ModerationDialogDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  mount(document: Document): MountedDialog;
  release(document: Document): void;
  applyAccess(payload: unknown): unknown;
  translate(key: string): string;
  language(): string;
  isBackActionKey(event: KeyboardEvent): boolean;
  closeCreateWorld(): void;
  closeWorlds(): void;
  onClosed?(): void;
}

/** Tells the player that an image was turned down, or that the editor is locked. */
export interface ModerationDialogController {
  /** Takes an access record, or the service's refusal. */
  show(payload?: unknown, options?: { blockedOnly?: boolean }): void;
  close(): void;
  readonly active: boolean;
}

const WARNING_STRIKES = 2;
const DANGER_STRIKES = 3;

/**
 * Turns a Unix time in seconds into a date in the given language: 86400 becomes 86400000 ms, which
 * is 2 January 1970 in UTC. Zero, a missing value or text that is no number gives an empty string.
 */
function lockEnd(blockedUntil: unknown, language: string): string {
  const seconds = Number(blockedUntil);
  if (!seconds) return '';
  const moment = new Date(seconds * 1000);
  // A malformed language tag makes `toLocaleDateString` throw a RangeError; the date is then
  // written in the environment's default locale.
  try {
    return moment.toLocaleDateString(language, { day: 'numeric', month: 'long', year: 'numeric' });
  } catch {
    return moment.toLocaleDateString();
  }
}

export function createModerationDialogController(deps: ModerationDialogDeps): ModerationDialogController {
  const { document } = deps;
  // The editor's screens capture keys at the document, and were there first.
  const keyTarget: GlobalEventHandlers = document.defaultView ?? document;
  let dialog: HTMLElement | null = null;
  let focusFrame: number | null = null;
  let focusBefore: HTMLElement | null = null;
  // Set by `show` and read once by `dismiss`: true means that closing the notice also closes the
  // editor's screens.
  let exitsEditor = false;
  let following: AbortController | null = null;

  function onKey(event: KeyboardEvent) {
    if (!dialog?.classList.contains('open')) return;
    // Runs before the key is examined, so keys that do not close the notice are consumed as well
    // while it is open.
    consumeKey(event);
    if (deps.isBackActionKey(event) || isConfirmKey(event)) close();
  }

  // Also runs when nothing is open, because `show` calls it first; each step therefore copes with
  // null.
  function dismiss() {
    following?.abort();
    dialog?.classList.remove('open');
    dialog = null;
    keyTarget.removeEventListener('keydown', onKey, true);
    // A notice closed before its frame has come must not take the focus afterwards.
    if (focusFrame !== null) deps.cancelFrame(focusFrame);
    focusFrame = null;
    deps.release(document);
    const before = focusBefore;
    focusBefore = null;
    // The focus goes back only if the player stays where he was; otherwise the screens behind the
    // notice are closed instead.
    if (!exitsEditor) return returnFocus(before);
    exitsEditor = false;
    deps.closeCreateWorld();
    deps.closeWorlds();
  }

  function close() {
    dismiss();
    deps.onClosed?.();
  }

  function show(payload: unknown = {}, { blockedOnly = false } = {}) {
    deps.applyAccess(payload);
    // Without `onClosed`: the owner would forget a controller that is about to show a notice.
    dismiss();
    const view = deps.mount(document).dialog;
    const part = (id: string) => view.querySelector<HTMLElement>(`#${id}`);
    const title = part('image-moderation-title');
    const reason = part('image-moderation-reason');
    const strikes = part('image-moderation-strikes');
    const ok = part('btn-image-moderation-ok');
    const corner = part('btn-image-moderation-close');
    // The view is already mounted here, so giving up has to go through `close`, which releases it
    // and tells the owner. The corner button may be missing.
    if (!title || !reason || !strikes || !ok) return close();

    dialog = view;
    corner?.addEventListener('click', close);
    ok.addEventListener('click', close);
    onBackdropClick(view, close);

    const notice = isRecord(payload) ? payload : {};
    // Only an explicit false locks. A payload without the flag counts as a rejected image unless
    // `blockedOnly` is set.
    const blocked = notice.canAccessEditor === false || blockedOnly;
    const { activeStrikes: count, maxStrikes: max } = strikeCounts(notice);
    // The two marks exclude each other: 2 strikes without a lock give the warning, 3 or more give
    // the danger mark, and a lock gives danger whatever the count.
    strikes.classList.toggle('warning', !blocked && count === WARNING_STRIKES);
    strikes.classList.toggle('danger', blocked || count >= DANGER_STRIKES);

    // Kept as a function because a change of language has to write every text again, the date and
    // the reason included.
    const writeTexts = () => {
      title.textContent = deps.translate(
        blocked ? 'imageModeration.blockedTitle' : 'imageModeration.rejectedTitle',
      );
      reason.textContent = blocked
        ? fillText(deps.translate('imageModeration.blocked'), {
            date: lockEnd(notice.blockedUntil, deps.language()),
          })
        : moderationReason(notice.reasonCode, deps.language());
      strikes.textContent = fillText(deps.translate('imageModeration.strikes'), { count, max });
      ok.textContent = deps.translate('imageModeration.ok');
      corner?.setAttribute('aria-label', deps.translate('ui.close'));
    };
    writeTexts();
    // Whoever signs in for the editor may meet the lock while his profile is still on its way.
    following = new AbortController();
    followLanguage(deps, writeTexts, following.signal);

    exitsEditor =
      blocked && Boolean(document.getElementById('start-screen')?.classList.contains('editor-open'));
    keyTarget.addEventListener('keydown', onKey, true);
    view.classList.add('open');
    focusFrame = deps.requestFrame(() => {
      // Cleared first, so that `dismiss` does not try to cancel a frame that has already run.
      focusFrame = null;
      if (!view.isConnected) return;
      // A save that has just failed gives its button the focus first.
      focusBefore = focusedElement(document);
      ok.focus({ preventScroll: true });
    });
  }

  return {
    show,
    close,
    get active() {
      return dialog !== null;
    },
  };
}
