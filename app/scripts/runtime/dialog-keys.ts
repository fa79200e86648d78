import type { KeyFacts } from './gameplay-keys';

type ModifierFacts = Pick<KeyboardEvent, 'altKey' | 'ctrlKey' | 'metaKey'>;

export const isSpaceKey = ({ key, code }: KeyFacts): boolean =>
  key === ' ' || key === 'Spacebar' || code === 'Space';

export const isConfirmKey = (event: KeyFacts): boolean => event.key === 'Enter' || isSpaceKey(event);

/** The digit by the key's place in the upper row, else by what it types: the number pad also has the arrows. */
export function digitOfKey({ key, code }: KeyFacts): number | null {
  const digit = /^Digit(\d)$/.exec(code)?.[1] ?? /^\d$/.exec(key)?.[0];
  return digit === undefined ? null : Number(digit);
}

/** Shift doesn't count. */
export const hasModifier = ({ altKey, ctrlKey, metaKey }: ModifierFacts): boolean =>
  altKey || ctrlKey || metaKey;

/** A letter of a shortcut, pressed once and alone. The letter is given in lower case. */
export const isShortcutLetter = (event: KeyboardEvent, letter: string): boolean =>
  (event.key === letter || event.key === letter.toUpperCase()) && !event.repeat && !hasModifier(event);

/** Keeps the key from the page and from every other listener. */
export function consumeKey(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
