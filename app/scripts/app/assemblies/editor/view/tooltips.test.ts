// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { EditorPorts } from '../ports';
import { wireEditorTooltips } from './tooltips';

// The container of views is empty here, so the wiring has to use its own tooltips for the time
// without a level.
test("a controller that rests on a picture's help sees it, also before any level was opened", () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<button class="cw-asset-help-btn editor-gamepad-modal-focus"></button>';
  const button = document.body.firstElementChild as HTMLElement;
  button.getBoundingClientRect = () => new DOMRect(0, 0, 17, 17);
  const showHelp = vi.fn();
  const known = {
    document,
    startTimeout: (run: () => void, ms: number) => setTimeout(run, ms),
    cancelTimeout: clearTimeout,
    _inputModeSession: { source: () => 'gamepad' },
    _worldModalMedia: { assetHelp: { target: button } },
    _editorLevelInteractionViews: {},
    _editorTutorialIsOpen: () => false,
    _showCreateWorldAssetHelp: showHelp,
    _hideCreateWorldAssetHelp: vi.fn(),
  };
  // A port that the test doesn't name becomes a function that does nothing, so the wiring can read
  // all its members without a full api.
  const others = { get: (ports: object, name: string) => Reflect.get(ports, name) ?? (() => {}) };
  const tooltips = wireEditorTooltips(new Proxy(known, others) as unknown as EditorPorts);

  tooltips._scheduleEditorGamepadTooltip(button);
  // Scheduling alone must not show the help; it appears only once the timers have run.
  expect(showHelp).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(showHelp).toHaveBeenCalledWith(button);
  tooltips._clearEditorGamepadTooltip();
  // Clearing must hide at once, hence the check of the option and not just of the call.
  expect(known._hideCreateWorldAssetHelp).toHaveBeenLastCalledWith({ immediate: true });
  vi.useRealTimers();
});
