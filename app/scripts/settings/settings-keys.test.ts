// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { createSettingsNavigation } from './settings-navigation';

// The spy sits on the prototype shared by all elements and would otherwise outlast the test.
afterEach(() => vi.restoreAllMocks());

it('presses what Tab has led to', () => {
  document.body.innerHTML = `<div id="start-screen" class="settings-open"><section id="settings-screen">
    <div class="settings-row"><button id="en" class="active"></button><button id="es"></button></div>
    <div class="settings-row"><button id="credits"></button></div></section></div>`;
  // The navigation skips rows and controls without a client rect, so each element is given one.
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList);
  const pressed: string[] = [];
  for (const button of document.querySelectorAll('button'))
    button.addEventListener('click', () => pressed.push(button.id));
  const navigation = createSettingsNavigation({
    document,
    computedStyle: () => ({ visibility: 'visible' }) as CSSStyleDeclaration,
    now: () => 0,
    playMoveSound() {},
    isPublicNameEditing: () => false,
    savePublicNameEdit() {},
    cancelPublicNameEdit() {},
    gamepad: {
      buttonEdge: () => false,
      buttonPressed: () => false,
      axisDir: () => 0,
      getRepeat: () => ({ dirKey: '', repeatAt: 0 }),
      setRepeat() {},
      onHome() {},
    },
    statistics: { isOpen: () => false },
  });
  const send = (type: string, key: string) => document.dispatchEvent(new KeyboardEvent(type, { key }));
  navigation.mount();
  // focus() stands in for the browser's Tab; the keyup makes the navigation adopt the focused
  // element. That selects row 0, control 1 for `es`, then row 1, control 0 for `credits`. Without
  // it Enter would press `en`, as both indices start at 0.
  for (const id of ['es', 'credits']) {
    document.getElementById(id)!.focus();
    send('keyup', 'Tab');
    send('keydown', 'Enter');
  }
  expect(pressed).toEqual(['es', 'credits']);
  navigation.unmount();
});
