/*
 * Wires the palette of blocks and the animated previews of the random ones. A single bundle takes
 * the page, the block labels, the tooltips and the level's state, and yields the dependencies of
 * both views. Starting the previews is one shared function, used by the bundle and by the outside
 * alike, so both act on the same controller. Mounting, starting and stopping do nothing while
 * their view or controller is missing.
 */
import type { EditorPaletteViewDeps } from '../../../../editor/palette/palette-view';
import type { EditorRandomPreviewsDeps } from '../../../../editor/palette/random-previews';
import { createEditorPaletteRuntimeBundle } from '../../../../editor/palette/runtime-bundle';
import { pickMembers } from '../../../../runtime/pick-members';
import type { EditorPorts } from '../ports';
import { blockPorts, guideTooltipHiders, pagePorts } from '../shared-bags';

/** The palette, and the changing faces of the random blocks. */
export interface EditorPaletteWiring {
  _editorRandomPreviewsDeps: EditorRandomPreviewsDeps;
  _editorPaletteViewDeps: EditorPaletteViewDeps;
  initEditorPalette(): void;
  _ensureEditorRandomPreviewAnimation(): void;
  _stopEditorRandomPreviewAnimation(): void;
}

export function wireEditorPalette(api: EditorPorts): EditorPaletteWiring {
  const views = api._editorLevelInteractionViews;
  const previews = () => api._editorLevelBoardControllers.randomPreviews;
  const ensureRandomPreviews = () => previews()?.start();

  const bundle = createEditorPaletteRuntimeBundle({
    ...pagePorts(api),
    ...blockPorts(api),
    ...guideTooltipHiders(api),
    ...pickMembers(api, [
      'randomConfiguredStandardType',
      'randomTypeFromPool',
      'randomEditorItemType',
      'hiddenRewardHolePreviewMarkup',
    ]),
    ensureRandomPreviews,
    state: api._editorInteractionState,
    // A getter, because the drag controller may not stand yet during the wiring. Reading it here
    // as a plain value would keep whatever was there at that moment.
    get pointerDrag() {
      return views.pointerDrag;
    },
    isReadOnly: api._editorIsReadOnly,
    setLastDragged: api._editorSetLastDragged,
    syncSecretPalette: api._editorSyncSecretPalette,
    getCurrentLevel: api._cfgGetCurrentLevel,
    getLevelKey: api._editorCurrentLevelKey,
    getBoardCells: api._editorBoardCells,
    levelVariant: api._editorLevelVariant,
    // Showing and hiding block tooltips come from a sibling wiring whose results are not handed
    // out until the whole composition is done, so these names are resolved at the call. The slider
    // tooltips below are read at once and must already be on the api.
    bindBlockTooltip: (tile, type) => api._bindEditorBlockTooltip(tile, type),
    hideBlockTooltip: (options) => api._hideEditorBlockTooltip(options),
    positionBlockTooltip: () => views.blockTooltip?.position(),
    positionSpeedTooltip: api._positionEditorSpeedTooltip,
    positionVarietyTooltip: api._positionEditorVarietyTooltip,
    positionTimeTooltip: api._positionEditorTimeTooltip,
  });

  return {
    _editorRandomPreviewsDeps: bundle.randomPreviews,
    _editorPaletteViewDeps: bundle.palette,
    initEditorPalette: () => views.paletteView?.mount(),
    _ensureEditorRandomPreviewAnimation: ensureRandomPreviews,
    _stopEditorRandomPreviewAnimation: () => previews()?.stop(),
  };
}
