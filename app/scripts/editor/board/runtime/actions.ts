/*
 * Turns the runtime's holders of board pieces into one flat object of functions, so that a piece
 * can call another without keeping a reference to it. A call goes from an action to the holder,
 * and on to the piece stored there at that moment. The object can therefore be created before the
 * pieces exist, and it follows a piece that is replaced later. While a holder is empty, commands
 * do nothing and questions get a default of the expected type. Other actions go straight to
 * functions of the runtime API.
 */
import type { BlockType } from '../../../game/board/types';
import type { EditorBoardDocument } from '../../document/board-document';
import type { EditorBoardHistory } from '../../document/history';
import type { EditorId } from '../../document/types';
import type { EditorBreakCellView } from '../../drag/break-view';
import type { EditorDropTargetController } from '../../drag/drop-target';
import type { EditorBoardHoverController } from '../../drag/hover-controller';
import type { EditorBoardPlacementController } from '../../drag/placement-controller';
import { syncEditorBlackHoleOccupancy } from '../../grid/black-hole-preview';
import { editorGrid } from '../../grid/cells';
import type { EditorRecentBlockHistory } from '../../recents/history';
import type { EditorBoardOperations } from '../operations';
import type { EditorBoardRuntimeApi } from './ports';

/** What the board's pieces ask of each other. Each reaches the piece of the current visit, or answers neutrally. */
export interface EditorBoardActions
  extends Pick<EditorBoardDocument, 'boardCells' | 'writeCell' | 'recomputeObstacleGravity'>,
    Pick<EditorBoardHistory, 'markDirty' | 'syncCurrentSnapshot'>,
    Pick<EditorBoardHoverController, 'setLastDragged' | 'clearHoverPreview'>,
    Omit<EditorBoardPlacementController, 'cellIsEmpty' | 'blocksMustNotTouch' | 'usesGravityRules'>,
    Omit<EditorBoardOperations, 'removeEmbeddedObject'> {
  translate(key: string): string;
  now(): number;
  isReadOnly(): boolean;
  isCampaignMode(): boolean;
  currentLevelKey(): EditorId | null;
  levelVariant: EditorBoardDocument['variant'];
  boardCellsForMode: EditorBoardDocument['cellsForMode'];
  setBoardCellsForMode: EditorBoardDocument['setCellsForMode'];
  pushHistory(): void;
  isSecretMode(): boolean;
  secretAllowsTypeAtCell(cell: HTMLElement, type: BlockType): boolean;
  secretDisablesType(type: BlockType): boolean;
  rememberRecentBlock: EditorRecentBlockHistory['remember'];
  closeRecentPopup(): void;
  cancelRecentPointerHold(): void;
  setRecentAnchor(cell: HTMLElement | null): void;
  dropBlockOnCell: EditorDropTargetController['drop'];
  breakCellVisual: EditorBreakCellView['show'];
  endVisualDrag(): void;
  hideBlockTooltip(options: { immediate: boolean }): void;
  updateToolbar(): void;
  updateActionButtons(): void;
  renderWorldTitle(): void;
  renderLevels(): void;
  renderGrid(): void;
  /** For the selected level. */
  renderConfig(): void;
  flushPanel(): void;
}

export function createEditorBoardActions(api: EditorBoardRuntimeApi): EditorBoardActions {
  // These getters are functions because the fields start out empty and may change. Reading a field
  // once here would freeze whatever it held, possibly null, for the life of the actions.
  const boards = () => api._editorLevelBoardControllers.boardDocument;
  const history = () => api._editorLevelBoardControllers.boardHistory;
  const placement = () => api._editorLevelBoardControllers.placement;
  const operations = () => api._editorLevelInteractionViews.boardOperations;
  const secret = () => api._editorLevelExtraControllers.secretSession;
  const hover = () => api._editorLevelExtraControllers.boardHoverController;

  return {
    translate: (key) => api.t(key),
    // Called as a method of `api.performance`, since the browser's `now` throws when it is
    // detached from its object.
    now: () => api.performance.now(),
    isReadOnly: () => api._editorInteractionState.readOnly,
    isCampaignMode: () => api.isCampaignMode(),
    currentLevelKey: () => api._editorPanelNavigation.currentLevel?.levelId ?? null,

    // Without a board document the level itself stands in for its variant, so a caller still gets
    // a level to read from.
    levelVariant: (level, mode) => boards()?.variant(level, mode) ?? level,
    // The fallback is a new empty object at each call. It reads as an empty board, and anything
    // written into it reaches no level.
    boardCells: (key) => boards()?.boardCells(key) ?? {},
    boardCellsForMode: (...layout) => boards()?.cellsForMode(...layout) ?? {},
    setBoardCellsForMode: (...layout) => boards()?.setCellsForMode(...layout),
    writeCell: (...cell) => boards()?.writeCell(...cell),
    recomputeObstacleGravity: () => boards()?.recomputeObstacleGravity(),

    pushHistory: () => history()?.push(),
    markDirty: () => history()?.markDirty(),
    syncCurrentSnapshot: (options) => history()?.syncCurrentSnapshot(options),

    // Without the placement controller the rules here answer false. For the `can…` questions that
    // refuses the drop, while for the conflict questions it means that no conflict is known, so a
    // conflict check alone does not prove that a cell may be used.
    canPlaceAtRow: (row) => placement()?.canPlaceAtRow(row) ?? false,
    canPlaceAtCell: (cell) => placement()?.canPlaceAtCell(cell) ?? false,
    canDropOnCell: (...test) => placement()?.canDropOnCell(...test) ?? false,
    canSetHiddenReward: (...test) => placement()?.canSetHiddenReward(...test) ?? false,
    canSetMysteryTarget: (...test) => placement()?.canSetMysteryTarget(...test) ?? false,
    touchesSameType: (...test) => placement()?.touchesSameType(...test) ?? false,
    conflictsSkullSupport: (...test) => placement()?.conflictsSkullSupport(...test) ?? false,
    hasPotion: (except) => placement()?.hasPotion(except) ?? false,
    potionWouldConflict: (...test) => placement()?.potionWouldConflict(...test) ?? false,

    placeBlock: (...edit) => operations()?.placeBlock(...edit),
    removeBlock: (...edit) => operations()?.removeBlock(...edit),
    // False tells the caller that no reward was set, which is also the answer while there are no
    // board operations.
    setBrickHiddenReward: (...edit) => operations()?.setBrickHiddenReward(...edit) ?? false,
    setMysteryTarget: (...edit) => operations()?.setMysteryTarget(...edit) ?? false,
    refreshCellFromState: (...cell) => operations()?.refreshCellFromState(...cell),
    renderSecretRewardPreview: (...cell) => operations()?.renderSecretRewardPreview(...cell) ?? false,
    syncPotionTile: () => operations()?.syncPotionTile(),

    isSecretMode: () => secret()?.isActive() ?? false,
    // This default is true, unlike those of the placement rules: without a secret session there is
    // no secret layout to restrict a type. It agrees with the two neighbours, which then report
    // that the mode is off and that no type is disabled.
    secretAllowsTypeAtCell: (cell, type) => secret()?.allowsTypeAtCell(cell, type) ?? true,
    secretDisablesType: (type) => secret()?.paletteTypeDisabled(type) ?? false,

    rememberRecentBlock: (type, details) => api._editorRecentSession.history?.remember(type, details),
    closeRecentPopup: () => api._editorRecentSession.controller?.close(),
    cancelRecentPointerHold: () => api._editorRecentSession.pointerHold?.cancel(),
    setRecentAnchor: (cell) => api._editorRecentSession.controller?.setAnchor(cell),

    setLastDragged: (type, options) => hover()?.setLastDragged(type, options),
    clearHoverPreview: (cell) => hover()?.clearHoverPreview(cell),
    // False means that the drop was not taken, so a missing drop target looks to the caller like a
    // refused drop.
    dropBlockOnCell: (event, cell) => api._editorBoardFoundation.dropTarget?.drop(event, cell) ?? false,
    breakCellVisual: (...effect) => api._editorBoardFoundation.breakView?.show(...effect),
    endVisualDrag: () => api._editorLevelExtraControllers.boardDragView?.end(),
    hideBlockTooltip: (options) => api._hideEditorBlockTooltip(options),

    updateToolbar() {
      // The occupancy is brought up to date from the grid in the page before the toolbar is
      // refreshed, and the highlight is renewed last, when both have run. This step and the last
      // one run even without board commands.
      syncEditorBlackHoleOccupancy(editorGrid(api.document));
      api._editorLevelExtraControllers.boardCommands?.updateToolbar();
      api.renewHighlight();
    },
    updateActionButtons: () => api._editorPanelViewSession.current()?.updateActionButtons(),
    renderWorldTitle() {
      const world = api._editorDocument.currentWorld;
      // `||` rather than `??` lets an empty localized name fall back to the translated title as
      // well, just as a missing world does.
      const name = (world && api.localizedEditorWorldName(world)) || api.t('editor.title');
      // A string given to `replaceChildren` becomes a text node, so markup in a world's name is
      // shown as characters and not parsed.
      api.document.getElementById('editor-world-title')?.replaceChildren(name);
    },
    renderLevels: () => api._renderEditorLevels(),
    renderGrid: () => api._renderEditorGrid(),
    // The level is looked up when the panel is drawn, so a change of selection just before the
    // call is respected.
    renderConfig: () => api._renderConfigPanel(api._cfgGetCurrentLevel()),
    flushPanel: () => api._readConfigPanel(),
  };
}
