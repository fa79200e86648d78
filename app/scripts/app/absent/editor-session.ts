/*
 * Builds the object through which the game reaches the level editor, out of three kinds of
 * members. Constants and cell rules are handed through from the settings and rules modules.
 * Backend, access and terms calls are forwarded to the ports, and the rest answers as an editor
 * with no world open. The ports are read inside the arrow functions, at the time of a call and not
 * while the object is built.
 */
import { publishedEditorTerms } from '../../editor/terms/status-session';
import * as rules from '../../rules/authored-cell-rules';
import * as settings from '../../runtime/editor-settings';
import type { EditorSessionAssembly, EditorSessionAssemblyPorts } from '../ports/editor-session';

const nothing = (): void => {};
const no = (): boolean => false;
const none = (): null => null;

/**
 * Stands in for the level editor until it is built: no world is open, and no screen of it can be. What the game asks
 * of it all the same is real: the rules for placed cells, and the way to the backend.
 */
export const createEditorSessionAssembly = (api: EditorSessionAssemblyPorts): EditorSessionAssembly => ({
  CAMPAIGN_EDITOR_EMAIL: settings.CAMPAIGN_EDITOR_EMAIL,
  CAMPAIGN_EDITOR_STEAM_ID: settings.CAMPAIGN_EDITOR_STEAM_ID,
  LEVEL_HINT_MAX_LENGTH: settings.LEVEL_HINT_MAX_LENGTH,
  WORLDS_API: settings.WORLDS_API,
  _MATCHABLE_SPECIALS: rules.MATCHABLE_SPECIALS,

  // Called as a method on the client, not handed over as a bare function, so `this` inside the
  // request is still the client. The same goes for the other forwarded calls.
  _editorFetch: (url, options) => api._authenticatedBackendClient.request(url, options),
  _buildCurrentAuthHeader: (options) => api._authenticatedBackendClient.authHeader(options),
  _checkAndRefreshToken: () => api._authIdentitySession.checkAndRefreshToken(),

  _cellHiddenRewardType: rules.cellHiddenRewardType,
  _cellMysteryTargetType: rules.cellMysteryTargetType,
  _clampEditorCols: rules.clampEditorCols,
  _editorBlocksMustNotTouch: rules.blocksMustNotTouch,
  _editorCellType: rules.editorCellType,
  _editorIsSecretPatternType: rules.isSecretPatternType,
  _editorIsStructuralObstacleType: rules.isStructuralObstacleType,
  _sameEditorLevelId: rules.sameEditorLevelId,

  _editorDocument: { currentWorld: null, cells: null },
  // Returns a fresh object each time, as the array lookups below do, so a caller that writes into
  // the result can't change what the next one gets.
  _editorBoardCells: () => ({}),
  _editorCurrentLevelKey: none,
  _editorInteractionState: { visibleCols: 8 },
  _editorPanelNavigation: { currentLevel: null },
  _cfgActiveSpecialIds: () => [],
  _cfgGetCurrentLevel: none,
  _cfgSpecialPercentsForLevel: () => ({}),
  _editorIsReadOnly: no,
  _editorLevelVariant: none,
  // With no cells to measure, 1 goes in as the width and the shared clamp rule decides what comes
  // out, so no limit is repeated here.
  _editorMinColsForCurrentCells: () => rules.clampEditorCols(1),
  _editorMissionArray: () => [],
  // Row 5 stays row 5: nothing is skipped or clamped, so the caller's own range holds.
  _editorNavigableRow: (row) => row,
  _missionFromChip: none,

  _applyEditorAccessPayload: (payload) => api._editorAccess.apply(payload),
  // Goes to the same terms session that the acceptance check below asks, so both work on one
  // state.
  _applyEditorTermsStatus: (payload, profile) => api._editorTermsSession.apply(payload, profile),
  _editorTermsDefinition: () => publishedEditorTerms(api.window),
  _hasAcceptedCurrentEditorTerms: () => api._editorTermsSession.hasAccepted(),
  _syncEditorAccessUi: () => api._editorAccess.sync(),
  openWorldsScreen: no,
  showImageModerationDialog: nothing,
  _returnToEditor: nothing,

  _editorGlobalDialogs: { dispose: nothing },
  _editorLevelEntry: { open: async () => false, close: nothing, invalidate: nothing },
  _editorLevelInteractionViews: null,
  _editorRecentSession: null,
  _editorSlots: { releaseAll: nothing },
  _editorStyles: { release: nothing },
  _editorWorldsControllers: {
    dialogsView: null,
    mountSessionDialogs: nothing,
    releaseGamepadModal: nothing,
  },
  _worldsScreenLauncher: { invalidate: nothing },

  _closeEditorAddLevelTutorial: nothing,
  _editorTutorialIsOpen: no,
  _releaseEditorTutorial: nothing,
  _renderEditorTutorialStep: nothing,

  _cwCloseColorPalette: no,
  _cwColorPaletteIsOpen: no,
  _cwMoveColorPaletteFocus: no,
  _syncCwAssetHoverLabels: nothing,

  _clearEditorGamepadTooltip: nothing,
  _editorBlockTooltipData: none,
  _editorEndVisualDrag: nothing,
  _editorEnsureWorldsGamepadFocus: no,
  _editorMarkDirty: nothing,
  _editorOpenRecentPopup: no,
  _editorRecentGamepadTargetCell: none,
  _editorRemoveBlock: no,
  _editorRemoveEmbeddedObject: no,
  _editorRenumberLevels: nothing,
  _editorScheduleResizeCells: nothing,
  _editorSelectLevel: no,
  _editorSetColsFromUI: nothing,
  _editorSetLastDragged: nothing,
  _editorSwitchTab: nothing,
  _editorSyncEditScopeButton: nothing,
  _editorSyncSecretMode: nothing,
  _ensureEditorRandomPreviewAnimation: nothing,
  _handleEditorRecentGamepadInput: no,
  _hideEditorBlockTooltip: nothing,
  initEditorPalette: nothing,
  // Resolves to null and doesn't reject, so code that awaits the image goes on and has to cope
  // with having none.
  _preloadEditorImage: async () => null,
  _readConfigPanel: nothing,
  _renderConfigPanel: nothing,
  _renderEditorLevels: nothing,
  _renderWorldCards: nothing,
  _scheduleEditorGamepadTooltip: nothing,
  _showEditorBlockTooltip: nothing,
});
