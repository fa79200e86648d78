/*
 * Writes one tutorial step into the bubble's elements and turns key presses into focus moves or
 * clicks on its buttons. Elements are looked up by id on each call, so nothing is kept between
 * calls, and a part that isn't in the document is skipped.
 */
import { fillText } from '../../i18n/fill-text';
import { isConfirmKey } from '../../runtime/dialog-keys';
import { focusInPlace, stepFocus } from '../dialogs/focus';
import type { EditorTutorialStep } from './steps';

const BACKWARD_KEYS = ['ArrowLeft', 'ArrowUp', 'a', 'A', 'w', 'W'];
const FORWARD_KEYS = ['ArrowRight', 'ArrowDown', 'd', 'D', 's', 'S'];

export const tutorialPart = (document: Document, name: string): HTMLElement | null =>
  document.getElementById(`editor-tutorial-${name}`);

export function fillBubble(
  document: Document,
  translate: (key: string) => string,
  step: EditorTutorialStep,
  count: { current: number; total: number },
): void {
  const part = (name: string) => tutorialPart(document, name);
  // The count starts at 1, so step 14 of 14 is the last and its button reads as finish.
  const isLast = count.current === count.total;
  part('kicker')?.replaceChildren(fillText(translate('editor.tutorial.step'), count));
  part('title')?.replaceChildren(translate(step.titleKey));
  part('copy')?.replaceChildren(translate(step.bodyKey));
  part('previous')?.replaceChildren(translate('editor.tutorial.previous'));
  part('previous')?.toggleAttribute('hidden', count.current === 1);
  part('next')?.replaceChildren(translate(isLast ? 'editor.tutorial.finish' : 'editor.tutorial.next'));
  const advice = part('advice');
  if (!advice) return;
  advice.hidden = !step.adviceKey;
  // Title and copy go in as plain text, but the advice is parsed as HTML. A step without advice
  // also clears what the step before it left.
  advice.innerHTML = step.adviceKey ? translate(step.adviceKey) : '';
}

/** Moves the focus among the bubble's buttons, or presses one. */
export function steerBubble(document: Document, event: KeyboardEvent): void {
  // Hidden buttons are left out, so on the first step the focus can't land on the previous button.
  const buttons = [...document.querySelectorAll<HTMLButtonElement>('#editor-tutorial-bubble button')].filter(
    (button) => !button.hidden && !button.disabled,
  );
  if (event.key === 'Tab') stepFocus(document, buttons, event.shiftKey ? -1 : 1);
  else if (BACKWARD_KEYS.includes(event.key)) stepFocus(document, buttons, -1);
  else if (FORWARD_KEYS.includes(event.key)) stepFocus(document, buttons, 1);
  else if (isConfirmKey(event)) {
    // When the focus is on none of these buttons, confirming counts as pressing next.
    const pressed =
      buttons.find((button) => button === document.activeElement) ?? tutorialPart(document, 'next');
    focusInPlace(pressed);
    pressed?.click();
  }
}
