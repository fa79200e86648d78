import { pickMembers } from '../../../runtime/pick-members';
import type { EditorShellPorts } from './ports';

/** The page, under the names by which the editor's views ask for it. */
export const pagePorts = (api: EditorShellPorts) => ({
  ...pickMembers(api, [
    'document',
    'window',
    'performance',
    'AbortSource',
    'alertDialog',
    'requestFrame',
    'cancelFrame',
    'startTimeout',
    'cancelTimeout',
    'startInterval',
    'cancelInterval',
  ]),
  getComputedStyle: api.computedStyle,
  translate: api.t,
  now: () => api.performance.now(),
});

export const guideTooltipHiders = (api: EditorShellPorts) => ({
  hideSpeedTooltip: api._hideEditorSpeedTooltip,
  hideVarietyTooltip: api._hideEditorVarietyTooltip,
  hideTimeTooltip: api._hideEditorTimeTooltip,
});

/** How a block is named and drawn. */
export const blockPorts = (api: EditorShellPorts) =>
  pickMembers(api, ['tLabel', 'fixedObstacleLabel', 'editorRandomBlockLabel', 'blockPreviewMarkupForType']);
