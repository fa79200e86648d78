/*
 * Wires the tooltips of blocks, of the level screen's buttons and of whatever a controller rests
 * on. One bundle yields the dependencies, and the returned functions forward to the views of the
 * moment. Showing and hiding do nothing while a view is missing, but the controller's two
 * functions have a stand-by that works without a level screen. The tutorial's check for being open
 * is read during the wiring, so it must be on the api beforehand.
 */
import type { EditorBlockTooltip, EditorBlockTooltipDeps } from '../../../../editor/palette/block-tooltip';
import type { EditorLevelActionTooltipView } from '../../../../editor/panel/action-tooltip';
import { createControllerTooltips } from '../../../../editor/panel/controller-tooltips';
import {
  createEditorTooltipRuntimeBundle,
  type EditorTooltipRuntimeBundle,
} from '../../../../editor/panel/tooltip-runtime-bundle';
import { pickMembers } from '../../../../runtime/pick-members';
import type { EditorPorts } from '../ports';
import { blockPorts, guideTooltipHiders, pagePorts } from '../shared-bags';

/** The tooltips of blocks, and those of the level screen's buttons. */
export interface EditorTooltipWiring {
  _editorLevelActionTooltipDeps: EditorTooltipRuntimeBundle['actionTooltip'];
  _editorTooltipDataDeps: EditorTooltipRuntimeBundle['tooltipData'];
  _editorBlockTooltipDeps: EditorTooltipRuntimeBundle['blockTooltip'];
  _editorBlockTooltipData: EditorBlockTooltipDeps['dataForBlock'];
  _showEditorBlockTooltip: EditorBlockTooltip['show'];
  _hideEditorBlockTooltip: EditorBlockTooltip['hide'];
  _bindEditorBlockTooltip: EditorBlockTooltip['bind'];
  _showEditorLevelActionPortalTooltip: EditorLevelActionTooltipView['show'];
  _hideEditorLevelActionPortalTooltip(): void;
  _editorInstallLevelActionTooltipListeners(): void;
  _clearEditorGamepadTooltip(): void;
  _scheduleEditorGamepadTooltip: EditorLevelActionTooltipView['scheduleGamepad'];
}

export function wireEditorTooltips(api: EditorPorts): EditorTooltipWiring {
  const views = api._editorLevelInteractionViews;
  // Null means that there are no data to show, also while the source of the data does not stand
  // yet.
  const dataForBlock: EditorBlockTooltipDeps['dataForBlock'] = (type, fallbackId = '') =>
    api._editorBoardFoundation.tooltipData?.dataForBlock(type, fallbackId) ?? null;

  const bundle = createEditorTooltipRuntimeBundle({
    ...pagePorts(api),
    ...blockPorts(api),
    ...guideTooltipHiders(api),
    ...pickMembers(api, ['tBlockInfo', 'rectToBodyRect']),
    dataForBlock,
    gameWidth: api.GAME_W,
    inputModeSession: api._inputModeSession,
    worldModalMedia: api._worldModalMedia,
    tutorialIsOpen: api._editorTutorialIsOpen,
    showSpeedTooltip: api._showEditorSpeedTooltip,
    showVarietyTooltip: api._showEditorVarietyTooltip,
    showTimeTooltip: api._showEditorTimeTooltip,
    // The help for pictures is looked up at the call, unlike the slider tooltips above, so it may
    // join the api after this wiring.
    showWorldAssetHelp: (button) => api._showCreateWorldAssetHelp(button),
    hideWorldAssetHelp: (options) => api._hideCreateWorldAssetHelp(options),
  });

  /** The dialog of a new world opens before there is a level screen with names of its own. */
  const withoutLevel = createControllerTooltips(bundle.actionTooltip, { show: () => false, hide() {} });
  // The choice is made at each call: once the level screen's view exists it takes over, and when
  // that is gone the stand-by serves again. The stand-by is created once per wiring, so a wait
  // begun by scheduling can be ended by a later clear.
  const controllerTooltips = () => views.levelActionTooltip ?? withoutLevel;

  return {
    _editorLevelActionTooltipDeps: bundle.actionTooltip,
    _editorTooltipDataDeps: bundle.tooltipData,
    _editorBlockTooltipDeps: bundle.blockTooltip,
    _editorBlockTooltipData: dataForBlock,
    _showEditorBlockTooltip: (...tooltip) => views.blockTooltip?.show(...tooltip),
    _hideEditorBlockTooltip: (options) => views.blockTooltip?.hide(options),
    _bindEditorBlockTooltip: (...tile) => views.blockTooltip?.bind(...tile),
    // False tells the caller that no tooltip appeared, which is also the answer before the view
    // exists.
    _showEditorLevelActionPortalTooltip: (target) => views.levelActionTooltip?.show(target) ?? false,
    _hideEditorLevelActionPortalTooltip: () => views.levelActionTooltip?.hide(),
    _editorInstallLevelActionTooltipListeners: () => views.levelActionTooltip?.install(),
    _clearEditorGamepadTooltip: () => controllerTooltips().clearGamepad(),
    _scheduleEditorGamepadTooltip: (element, delayMs) =>
      controllerTooltips().scheduleGamepad(element, delayMs),
  };
}
