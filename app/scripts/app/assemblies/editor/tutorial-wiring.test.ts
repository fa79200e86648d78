// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import {
  type ControllerTooltipDeps,
  createControllerTooltips,
} from '../../../editor/panel/controller-tooltips';
import { mountEditorPanelView } from '../../../editor/panel/panel-view';
import type { EditorPorts } from './ports';
import { wireEditorTutorial } from './tutorial-wiring';

const nothing = () => {};

// Both cases end alike but start on either side of the wait. After 100 ms the name is still
// pending, so opening the tutorial must cancel it; after 600 ms it is on display, so opening must
// take it away.
test.each([
  ['still waits for', 100],
  ['has got', 600],
])('the name that a resting controller %s is gone while the tutorial is open', async (_state, restedMs) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  document.body.innerHTML = '<div id="start-screen" class="level-open"></div>';
  mountEditorPanelView(document);
  const control = document.getElementById('btn-editor-secret-mode') as HTMLElement;
  control.hidden = false;
  control.classList.add('editor-gamepad-focus');
  // happy-dom does no layout and would report an empty box, so the control gets one of 40 by 40.
  control.getBoundingClientRect = () => new DOMRect(0, 0, 40, 40);

  let named: Element | null = null;
  const page = {
    document,
    window,
    startTimeout: (run: () => void, ms?: number) => window.setTimeout(run, ms),
    cancelTimeout: (timer?: number) => window.clearTimeout(timer),
    // Frames are timeouts of 16 ms here, so advancing the fake clock drives them as well.
    requestFrame: (run: () => void) => window.setTimeout(run, 16),
    cancelFrame: (frame: number) => window.clearTimeout(frame),
  };
  const hiders = {
    hideSpeedTooltip: nothing,
    hideVarietyTooltip: nothing,
    hideTimeTooltip: nothing,
    getWorldAssetHelpTarget: () => null,
  };
  const tooltips = createControllerTooltips(
    {
      ...page,
      ...hiders,
      getControlInputSource: () => 'gamepad',
      // The tooltips and the tutorial need each other. This closure names a constant declared
      // further down, which works only because it is first called after that declaration has run.
      tutorialIsOpen: () => tutorial._editorTutorialIsOpen(),
    } as unknown as ControllerTooltipDeps,
    {
      show: (element) => {
        named = element;
      },
      hide: () => {
        named = null;
      },
    },
  );
  const tutorial = wireEditorTutorial({
    ...page,
    performance,
    t: String,
    _editorLevelEntry: { currentGeneration: () => 1 },
    _editorDocument: { currentWorld: {} },
    _editorSwitchTab: nothing,
    _editorIsReadOnly: () => false,
    _languagePreferences: { tipsEnabled: true },
    _hasSeenHelper: () => false,
    _hideEditorBlockTooltip: nothing,
    _clearEditorGamepadTooltip: tooltips.clearGamepad,
  } as unknown as EditorPorts);
  const { ensure, activate, show, release } = tutorial._editorTutorialSession;
  onTestFinished(release);
  // The number matches what currentGeneration answers above.
  await ensure(1);
  activate();

  tooltips.scheduleGamepad(control);
  vi.advanceTimersByTime(restedMs);
  expect(named).toBe(restedMs < 500 ? null : control);
  show();
  // A name still pending at 100 ms would be due well within this further second, so null proves
  // that it was cancelled and not merely late.
  vi.advanceTimersByTime(1000);
  expect([tutorial._editorTutorialIsOpen(), named]).toEqual([true, null]);
});
