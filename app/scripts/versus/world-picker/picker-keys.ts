/** The picker under keyboard and controller. While it shows, nothing behind it hears either. */
import { gamepadPrimaryAxis, PAD_BUTTON } from '../../runtime/gamepad-layout';
import type { PickerFocus } from './picker-focus';
import type { PickerMode } from './picker-rules';

/**
 * An axis at exactly 0.5 still counts as at rest.
 */
const STICK_THRESHOLD = 0.5;
/**
 * A direction first seen at 1000 acts at once, again from 1300, and then from 1460 if it was
 * polled right at 1300.
 */
const FIRST_REPEAT_MS = 300;
const REPEAT_MS = 160;

/** What the player can ask for. Each does nothing where it doesn't apply. */
export interface PickerCommands {
  mode(): PickerMode | null;
  /** The choose view shows and no request is under way. */
  canChoose(): boolean;
  selectWorld(id: number): void;
  move(step: number): void;
  choose(): void;
  chooseRandom(): void;
  exitSelection(): void;
}

export interface PickerKeys {
  onKey(event: KeyboardEvent): void;
  handleGamepad(pad: Gamepad, now: number, edge: (index: number) => boolean): void;
}

/**
 * Whatever isn't named here falls through to `choose`, so Enter on a focused card, whose action is
 * `world-` and its id, confirms the selection.
 */
export function runAction(commands: PickerCommands, action: string | undefined): void {
  if (action === 'back') commands.exitSelection();
  else if (action === 'random') commands.chooseRandom();
  else if (action === 'previous') commands.move(-1);
  else if (action === 'next') commands.move(1);
  else commands.choose();
}

/**
 * Sideways wins when both axes are pushed, so one poll gives one arrow at the most.
 */
function padArrow(pad: Gamepad): string | null {
  const { dx, dy } = gamepadPrimaryAxis(
    pad,
    (value = 0) => (Math.abs(value) <= STICK_THRESHOLD ? 0 : value < 0 ? -1 : 1),
    (_, index) => Boolean(pad.buttons[index]?.pressed),
  );
  if (dx) return dx < 0 ? 'ArrowLeft' : 'ArrowRight';
  if (dy) return dy < 0 ? 'ArrowUp' : 'ArrowDown';
  return null;
}

export function createPickerKeys(commands: PickerCommands, focus: PickerFocus): PickerKeys {
  let heldArrow: string | null = null;
  let repeatAt = 0;

  const activateFocused = () => runAction(commands, focus.action());

  // On the two buttons below the cards, left and right move between them; from anywhere else they
  // turn the carousel.
  function sideways(step: number): void {
    const action = focus.action();
    if (action === 'choose' || action === 'random') focus.focusAction(step < 0 ? 'choose' : 'random');
    else commands.move(step);
  }

  function arrow(key: string): void {
    if (commands.mode() !== 'choose') return;
    // Down goes to `choose`, or to `random` when `choose` is disabled, as it is for a completed
    // world. From `random` it stays there.
    if (key === 'ArrowUp') focus.focusCard();
    else if (key !== 'ArrowDown') sideways(key === 'ArrowLeft' ? -1 : 1);
    else if (focus.action() === 'random' || !focus.focusAction('choose')) focus.focusAction('random');
  }

  // Outside the choose view Tab goes to the back button, and does nothing in the launch views,
  // which have none.
  function tab(step: number): void {
    if (commands.mode() === 'choose') focus.tab(step);
    else focus.focusAction('back');
  }

  return {
    onKey(event) {
      // Comes before the key is looked at, so that keys the picker has no use for don't reach
      // later listeners either. Those keep their browser default, as the last branch returns
      // before `preventDefault`.
      event.stopImmediatePropagation();
      const { key, repeat } = event;
      if (key.startsWith('Arrow')) arrow(key);
      else if (key === 'Tab') tab(event.shiftKey ? -1 : 1);
      else if (key === 'Enter' || key === ' ') {
        // A held key acts once, but its repeats are still kept from the browser below.
        if (!repeat) activateFocused();
      } else if (['Escape', 'Esc', 'Backspace'].includes(key)) {
        if (!repeat) commands.exitSelection();
      } else return;
      event.preventDefault();
    },
    handleGamepad(pad, now, edge) {
      if (edge(PAD_BUTTON.b)) return commands.exitSelection();
      if (edge(PAD_BUTTON.a)) return activateFocused();
      const direction = padArrow(pad);
      const isNew = direction !== heldArrow;
      // Stored even when null: letting go makes the next push new, and a new push doesn't wait for
      // `repeatAt`.
      heldArrow = direction;
      if (!direction || (!isNew && now < repeatAt)) return;
      repeatAt = now + (isNew ? FIRST_REPEAT_MS : REPEAT_MS);
      arrow(direction);
    },
  };
}
