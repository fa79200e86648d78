/** Whether the notice has the player's input, and which of its controls is selected. */
import { returnFocus } from '../../../runtime/start-screen';
import type { ChallengeContext } from '../challenge-state';
import { isFriendView, type NoticeView } from './notice-parts';

const SELECTED = 'is-selected';

export interface NoticeFocus {
  held(): boolean;
  take(): void;
  /** An open room keeps the focus unless it is forced. */
  giveUp(forced?: boolean): void;
  /** The control to select when the notice is drawn next. */
  prefer(action: string): void;
  select(control: HTMLButtonElement): void;
  /** Finds the selected control again after a redraw. */
  reselect(): void;
  /** To the neighbouring control, around the ends. */
  move(step: number): void;
  activate(): void;
  refreshHint(): void;
}

export interface NoticeFocusPorts {
  notice: HTMLElement;
  roomOpen(): boolean;
  view(): NoticeView;
}

export function createNoticeFocus(
  { bridge, t }: ChallengeContext,
  { notice, roomOpen, view }: NoticeFocusPorts,
): NoticeFocus {
  const { document } = bridge.environment;
  let focused = false;
  let focusedBefore: HTMLElement | null = null;
  let selectedAction = 'accept';

  const controls = () => [
    ...(notice.querySelector('.challenge-choices') ?? notice).querySelectorAll('button'),
  ];
  const enabledControls = () => controls().filter((control) => !control.disabled);

  // A control that is disabled for the time of its request stays the selected one: the next press mustn't land on "Leave".
  const selected = () =>
    controls().find(({ dataset }) => dataset.action === selectedAction) ?? enabledControls()[0];

  function mark(control: HTMLButtonElement | null): void {
    for (const button of notice.querySelectorAll('button'))
      button.classList.toggle(SELECTED, button === control);
  }

  function select(control: HTMLButtonElement | undefined): void {
    if (!control) return;
    selectedAction = control.dataset.action ?? selectedAction;
    mark(control);
    if (document.activeElement !== control) control.focus({ preventScroll: true });
  }

  /** Names only what works now. An invitation that A and B answer says so by its buttons. */
  function hintText(): string {
    if (focused) return t('back');
    const isAnswered = !bridge.isPressUsed('buttons') && !bridge.isPressUsed('back');
    if (bridge.isPressUsed('turn') || (view() === 'invitation' && isAnswered)) return '';
    return t(isFriendView(view()) ? 'onlineFocusPad' : 'focusPad');
  }

  function refreshHint(): void {
    const hint = notice.querySelector<HTMLElement>('.challenge-hint');
    if (!hint) return;
    const text = hintText();
    hint.hidden = text === '';
    // The buttons in it become badges, so what it contains doesn't tell what it says.
    if (hint.dataset.words === text) return;
    hint.dataset.words = text;
    hint.textContent = text;
  }

  return {
    select,
    refreshHint,
    held: () => focused,
    reselect: () => select(selected()),
    activate: () => selected()?.click(),
    prefer(action) {
      selectedAction = action;
    },
    take() {
      if (notice.hidden) return;
      if (!focused) {
        focused = true;
        focusedBefore = document.activeElement as HTMLElement | null;
        bridge.onFocus(true);
      }
      notice.classList.add('is-active');
      select(selected());
      refreshHint();
    },
    giveUp(forced = false) {
      if (!focused || (roomOpen() && !forced)) return;
      focused = false;
      notice.classList.remove('is-active');
      mark(null);
      notice.querySelector<HTMLElement>(':focus')?.blur();
      // What has opened over it, such as the choice of a world, has taken the focus already.
      const isTaken = document.activeElement !== document.body;
      bridge.onFocus(false);
      if (!isTaken && !notice.contains(focusedBefore) && !focusedBefore?.closest('[inert]'))
        returnFocus(focusedBefore);
      focusedBefore = null;
      refreshHint();
    },
    move(step) {
      const choices = enabledControls();
      if (choices.length === 0) return;
      const from = Math.max(0, choices.indexOf(selected()!));
      select(choices.at((from + step) % choices.length));
      bridge.navigate();
    },
  };
}
