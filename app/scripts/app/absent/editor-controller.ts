/*
 * Supplies controller support for the editor that accepts every call and handles none. The modal's
 * answers agree with each other: no candidates, no focused element, and false from each attempt to
 * move, focus or activate. No state is kept, so calls may come in any order.
 */
import type {
  EditorGamepadBundle,
  EditorGamepadBundleDeps,
  EditorGamepadModal,
  EditorLevelExtraControllers,
  WebControllerTooltip,
  WebControllerTooltipDeps,
} from '../../input/gamepad/editor-controller-types';

/** Stands in for what a controller does in the editor until there is one. No dialog, no panel, no file. */
const nothing = (): void => {};
const no = (): boolean => false;

export const createWebControllerTooltip = (_: WebControllerTooltipDeps): WebControllerTooltip => ({
  show: no,
  hide: nothing,
});

export const createEditorGamepadRuntimeBundle = (_: EditorGamepadBundleDeps): EditorGamepadBundle => ({
  modal: {},
  panel: {},
});

/**
 * The getter is never called, so it may be passed before the controllers it would return exist.
 */
export const createEditorGamepadModalPort = (_getControllers: () => unknown): EditorGamepadModal => ({
  handle: no,
  setFocus: no,
  candidates: () => [],
  move: no,
  activate: no,
  isUsable: no,
  focusedElement: () => null,
  setRoot: nothing,
  setFocusedElement: nothing,
  clearRoot: nothing,
  clearFocusedWithin: no,
  reset: nothing,
});

export const createEditorLevelExtraControllers = (): EditorLevelExtraControllers => ({
  gamepadPanelNavigation: null,
  clear: nothing,
});
