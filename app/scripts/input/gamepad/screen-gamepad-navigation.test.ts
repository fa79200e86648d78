// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { fakeGamepad } from './gamepad.fixture';
import { createScreenGamepadNavigation } from './screen-gamepad-navigation';

it("takes the focus on the designer's worlds only once the controller is used", () => {
  // The `worlds-open` class on the start screen is the mark that `handle` looks for before it asks
  // for the focus on the worlds.
  document.body.innerHTML = '<div id="start-screen" class="worlds-open"></div>';
  const ensureEditorWorldFocus = vi.fn();
  // No button fires and the stick is centred, so after the focus step `handle` only clears the
  // repeat.
  const navigation = createScreenGamepadNavigation({
    document,
    gameplayControlsActive: () => false,
    hasBlockingOverlayOpen: () => false,
    buttonEdge: () => false,
    primaryAxis: () => ({ dx: 0, dy: 0 }),
    dispatchKey() {},
    getRepeat: () => ({ key: '', at: 0 }),
    setRepeat() {},
    ensureEditorWorldFocus,
    isCampaignPracticeMode: () => false,
    isAttractorMainMenuEligible: () => false,
  });
  const { pad } = fakeGamepad();
  navigation.handle(pad, 0);
  expect(ensureEditorWorldFocus).not.toHaveBeenCalled();
  // Nothing else on the page changes between the two calls, so this class alone accounts for the
  // one expected call.
  document.body.classList.add('gamepad-active');
  navigation.handle(pad, 16);
  expect(ensureEditorWorldFocus).toHaveBeenCalledTimes(1);
});
