import { consumeKey, hasModifier, isConfirmKey } from '../runtime/dialog-keys';

const isBackKey = ({ key }: KeyboardEvent): boolean => key === 'Escape' || key === 'Backspace';

/** While a card is carried, no key opens another one, and the way back leads only out of the drag. */
export function holdKeysWhileCarrying(
  window: Pick<Window, 'addEventListener'>,
  putBack: () => void,
  signal: AbortSignal,
): void {
  function onKey(event: KeyboardEvent): void {
    const leadsBack = isBackKey(event);
    if (hasModifier(event) || !(leadsBack || isConfirmKey(event))) return;
    consumeKey(event);
    if (leadsBack) putBack();
  }
  window.addEventListener('keydown', onKey, { capture: true, signal });
}
