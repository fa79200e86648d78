/** The keyboard and the controller on the notice. Both act by pressing its buttons. */
import { consumeKey, isConfirmKey } from '../../../runtime/dialog-keys';
import { gamepadPrimaryAxis, PAD_BUTTON, type PadDirection } from '../../../runtime/gamepad-layout';
import { isInTextField } from '../../../runtime/gameplay-keys';
import type { ChallengeBridge, VersusChallenges } from '../challenge-types';
import type { FriendPrompt } from './friend-prompt';
import type { NoticeFocus } from './notice-focus';
import type { NoticeView } from './notice-parts';

const BACK_KEYS = ['Escape', 'Esc', 'Backspace'];
const KEY_STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowUp', -1],
  ['ArrowRight', 1],
  ['ArrowDown', 1],
]);
const STICK_THRESHOLD = 0.5;
const FIRST_REPEAT_MS = 280;
const REPEAT_MS = 150;

export interface NoticeInputPorts {
  notice: HTMLElement;
  view(): NoticeView;
  focus: NoticeFocus;
  friend: Pick<FriendPrompt, 'back'>;
  isPressUsed: ChallengeBridge['isPressUsed'];
}

export interface NoticeInput {
  handleKey(event: KeyboardEvent): void;
  handleGamepad: VersusChallenges['handleGamepad'];
}

const isBackKey = ({ key }: KeyboardEvent) => BACK_KEYS.includes(key);

/**
 * Gives 0 for a key that doesn't move the selection, which the caller takes as a sign to look for
 * back and confirm keys.
 */
function keyStep({ key, shiftKey }: KeyboardEvent): number {
  if (key === 'Tab') return shiftKey ? -1 : 1;
  return KEY_STEPS.get(key) ?? 0;
}

/**
 * The value has to go beyond the threshold: 0.5 is still rest, 0.51 gives 1 and -0.51 gives -1. A
 * missing axis counts as 0.
 */
function stickDirection(value = 0): -1 | 0 | 1 {
  if (Math.abs(value) <= STICK_THRESHOLD) return 0;
  return value < 0 ? -1 : 1;
}

const padDirection = (pad: Gamepad): PadDirection =>
  gamepadPrimaryAxis(pad, stickDirection, (_, index) => pad.buttons[index]?.pressed ?? false);

export function createNoticeInput({
  notice,
  view,
  focus,
  friend,
  isPressUsed,
}: NoticeInputPorts): NoticeInput {
  // The direction seen at the last call and the earliest time for its next step. They are kept
  // between calls because the controller is polled and sends no repeats of its own.
  let heldStep = 0;
  let repeatAt = 0;

  // Clicks the button itself, so a disabled one does nothing. The result is true even when the
  // notice has no such button: the press is used up all the same.
  function press(action: string): true {
    notice.querySelector<HTMLButtonElement>(`button[data-action="${action}"]`)?.click();
    return true;
  }

  /** A key that is still down from the step before decides nothing. */
  const pressOnce = (event: KeyboardEvent, action: string) => event.repeat || press(action);

  /** Enter presses the button that Tab or an arrow has reached, and the usual one while the focus is elsewhere. */
  const pressByEnter = (event: KeyboardEvent, usual: string) =>
    pressOnce(event, notice.querySelector<HTMLElement>('button:focus')?.dataset.action ?? usual);

  // Tells whether the key was one it knows. A held arrow or Tab goes on stepping with each key
  // repeat, while back and confirm act on the first press only and swallow the repeats.
  function navigateByKey(event: KeyboardEvent, back: () => void): boolean {
    const step = keyStep(event);
    if (step) focus.move(step);
    else if (!isBackKey(event) && !isConfirmKey(event)) return false;
    else if (event.repeat) return true;
    else if (isBackKey(event)) back();
    else focus.activate();
    return true;
  }

  const isUsed = (event: KeyboardEvent): boolean =>
    isInTextField(event.target) || isPressUsed('keys') || (isBackKey(event) && isPressUsed('back'));

  function takesKey(event: KeyboardEvent): boolean {
    const shown = view();
    // In these views each key is taken without any effect. The check stands before all others, so
    // it holds with and without the focus.
    if (shown === 'launching' || shown === 'preparing' || shown === 'selecting') return true;
    // A card arrives at any moment, and what is typed or answered then isn't meant for it.
    if (!focus.held() && isUsed(event)) return false;
    if (shown === 'friend-mode') return navigateByKey(event, friend.back);
    if (shown === 'friend' && event.key === 'Enter') return pressByEnter(event, 'invite-online');
    // Back dismisses this card even while it holds the focus. It doesn't merely give the focus up,
    // as it does in the views that reach the end of this method.
    if (shown === 'friend' && isBackKey(event)) return pressOnce(event, 'dismiss-online');
    if (shown === 'invitation' && event.key === 'Enter') return pressByEnter(event, 'accept');
    // Without the focus an invitation still takes Escape as a refusal, but not Backspace, although
    // both are back keys. The remaining views let the key pass.
    if (!focus.held()) return shown === 'invitation' && event.key === 'Escape' && pressOnce(event, 'decline');
    // The result is ignored on purpose: while the notice holds the focus, a key without a meaning
    // here counts as taken too.
    navigateByKey(event, focus.giveUp);
    return true;
  }

  function navigateByPad(
    step: number,
    now: number,
    edge: (index: number) => boolean,
    back: () => void,
  ): true {
    // A change of direction steps at once, the next step follows after 280 ms and further ones
    // every 150 ms. A stick held from 0 therefore steps at 0, 280 and 430 ms at the earliest.
    // Letting go sets the held step to 0, which makes the next push fresh again.
    const fresh = step !== heldStep;
    heldStep = step;
    // One call does one thing: B goes before A, and both go before a step.
    if (edge(PAD_BUTTON.b)) back();
    else if (edge(PAD_BUTTON.a)) focus.activate();
    else if (step && (fresh || now >= repeatAt)) {
      repeatAt = now + (fresh ? FIRST_REPEAT_MS : REPEAT_MS);
      focus.move(step);
    }
    return true;
  }

  /** Before the player has turned to the card. Whoever looks at a button's press spends it, and so asks first. */
  function answerByPad(shown: NoticeView, edge: (index: number) => boolean): boolean {
    if (!isPressUsed('turn') && edge(PAD_BUTTON.y)) {
      focus.take();
      return true;
    }
    if ((shown !== 'friend' && shown !== 'invitation') || isPressUsed('buttons')) return false;
    if (edge(PAD_BUTTON.a)) return press(shown === 'friend' ? 'invite-online' : 'accept');
    // Back can be in use elsewhere while A is free, so it is asked about separately and before the
    // press is looked at.
    if (isPressUsed('back') || !edge(PAD_BUTTON.b)) return false;
    return press(shown === 'friend' ? 'dismiss-online' : 'decline');
  }

  return {
    handleKey(event) {
      if (!notice.hidden && takesKey(event)) consumeKey(event);
    },
    handleGamepad(pad, now, edge) {
      const shown = view();
      if (notice.hidden || shown === 'message') return false;
      // The controller counts as used, but its buttons aren't read.
      if (shown === 'launching' || shown === 'preparing') return true;
      if (shown === 'friend-mode' && (focus.held() || !isPressUsed('buttons')))
        return navigateByPad(padDirection(pad).dx, now, edge, friend.back);
      if (!focus.held()) return answerByPad(shown, edge);
      if (edge(PAD_BUTTON.y)) {
        focus.giveUp();
        return true;
      }
      const { dx, dy } = padDirection(pad);
      // An outgoing invitation gets no steps, only A and B. Elsewhere the horizontal direction
      // wins, and the vertical one counts when there is none.
      return navigateByPad(shown === 'outgoing' ? 0 : dx || dy, now, edge, focus.giveUp);
    },
  };
}
