// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createInventoryNavigation, type InventoryNavigationDeps } from './navigation';

test('Enter presses the tile that has the focus only where the Tab key shows it', () => {
  document.body.innerHTML = `<div id="start-screen" class="inventory-open"><div id="inventory-content">
    <button data-inventory-id="diamond"></button><button data-inventory-id="cross"></button></div></div>`;
  // Just the dependencies this path touches; with empty `actions`, the optional calls in `select`
  // do nothing.
  const deps: Partial<InventoryNavigationDeps> = {
    document,
    window,
    actions: {},
    getMode: () => 'blocks',
    positionIndicator: () => true,
  };
  const navigation = createInventoryNavigation(deps as InventoryNavigationDeps);
  // True means the key was let through to the browser, false that navigation swallowed it.
  const isPressed = (key: string) => {
    const event = new KeyboardEvent('keydown', { key, cancelable: true });
    navigation.handleKeydown(event);
    return !event.defaultPrevented;
  };

  document.querySelector('button')?.focus();
  // Moves the selection to the second tile while the focus stays on the first, which is the case
  // the Enter key must not act on.
  navigation.setSelected(1);
  expect(['Enter', ' '].map(isPressed)).toEqual([false, false]);
  isPressed('Tab');
  expect(['Enter', ' '].map(isPressed)).toEqual([true, true]);
});
