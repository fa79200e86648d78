/*
 * Fixes what the editor session gives to the game and what it may ask in return. The interface
 * joins three sources: the editor's operations, the few records named in
 * `PUBLISHED_EDITOR_RECORDS`, and the members written out here. Adding a record's name to that
 * list therefore publishes it and at the same time takes it out of the session's own ports. The
 * imports are type-only, so reading this contract never loads the editor; that is left to the
 * calls marked as doing so. Several objects are published with only a few of their methods, which
 * keeps outside code from driving the rest.
 */
import type { AuthIdentitySession } from '../../auth/auth-identity-session';
import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import type { EditorGlobalDialogSession } from '../../editor/dialogs/global-dialog-session';
import type { EditorStylesSession } from '../../editor/panel/styles-session';
import type { EditorTermsStatusDeps, EditorTermsStatusSession } from '../../editor/terms/status-session';
import type { EditorLevelEntrySession } from '../../editor/visit/level-entry';
import type { EditorWorldAppearance } from '../../editor/world-dialog/choices/world-appearance';
import type { EditorWorldModalComposition } from '../../editor/world-dialog/composition';
import type { WorldsScreenLauncher } from '../../editor/worlds/launcher';
import type * as rules from '../../rules/authored-cell-rules';
import type { EditorOperations } from '../assemblies/editor/closed-editor';
import type { EditorRecords } from '../assemblies/editor/records';
import type { GamePorts } from './game-ports';

/** The editor's records that the rest of the game looks into. */
export const PUBLISHED_EDITOR_RECORDS = [
  '_editorDocument',
  '_editorInteractionState',
  '_editorLevelInteractionViews',
  '_editorPanelNavigation',
  '_editorRecentSession',
  '_editorSlots',
  '_editorWorldsControllers',
] as const satisfies readonly (keyof EditorRecords)[];

/** What the editor session gives to the rest of the game. */
export interface EditorSessionAssembly
  extends EditorOperations,
    Pick<EditorRecords, (typeof PUBLISHED_EDITOR_RECORDS)[number]> {
  /**
   * Both the payload and the result are `unknown`: the function has to check what it receives, and
   * a caller has to narrow the answer before using it.
   */
  _applyEditorAccessPayload: (payload: unknown) => unknown;
  /**
   * Typed from the same session type that the campaign shell publishes whole as
   * `_editorTermsSession`. Only this single operation is offered here, and it may be held early.
   */
  _applyEditorTermsStatus: EditorTermsStatusSession['apply'];
  /**
   * Comes from the same client type as `_editorFetch`. Use it where a request isn't made through
   * that client and still needs the header.
   */
  _buildCurrentAuthHeader: AuthenticatedBackendClient['authHeader'];
  CAMPAIGN_EDITOR_EMAIL: string;
  CAMPAIGN_EDITOR_STEAM_ID: string;
  /**
   * The `typeof rules` members keep the exact signatures of the authored cell rules. Changing a
   * rule's parameters changes the port with it, so there is no second declaration to keep in step.
   */
  _cellHiddenRewardType: typeof rules.cellHiddenRewardType;
  _cellMysteryTargetType: typeof rules.cellMysteryTargetType;
  _checkAndRefreshToken: AuthIdentitySession['checkAndRefreshToken'];
  /**
   * The campaign shell names this as a port too, so a change to the rule reaches beyond the
   * editor.
   */
  _clampEditorCols: typeof rules.clampEditorCols;
  _editorBlocksMustNotTouch: typeof rules.blocksMustNotTouch;
  _editorCellType: typeof rules.editorCellType;
  /**
   * Goes through the authenticated client, unlike the plain `fetch` that the session itself names
   * among its ports. The campaign shell also depends on it, and it may be held early.
   */
  _editorFetch: AuthenticatedBackendClient['request'];
  /**
   * Outside code can only dispose of the dialogs. Opening one through this port doesn't compile.
   */
  _editorGlobalDialogs: Pick<EditorGlobalDialogSession, 'dispose'>;
  _editorIsSecretPatternType: typeof rules.isSecretPatternType;
  _editorIsStructuralObstacleType: typeof rules.isStructuralObstacleType;
  /** Its `open` loads the editor. */
  _editorLevelEntry: Pick<EditorLevelEntrySession, 'open' | 'close' | 'invalidate'>;
  /**
   * Only the release is offered. Like the other narrowed objects here, it is not on the early list
   * and must come from the assembled session.
   */
  _editorStyles: Pick<EditorStylesSession, 'release'>;
  _editorTermsDefinition: EditorTermsStatusDeps['definition'];
  /**
   * Answers at once with a plain boolean, not a promise, so a caller can't wait on it for a newer
   * status.
   */
  _hasAcceptedCurrentEditorTerms: () => boolean;
  /**
   * The campaign data and the coop runtime read this same limit as a port, so one number holds for
   * all three.
   */
  LEVEL_HINT_MAX_LENGTH: number;
  /**
   * `ReadonlySet` stops callers from adding or deleting at compile time only. It doesn't freeze
   * the set, so a cast that changes it would change it for every holder.
   */
  _MATCHABLE_SPECIALS: ReadonlySet<string>;
  /** Loads the editor. */
  openWorldsScreen: WorldsScreenLauncher['open'];
  _preloadEditorImage: EditorWorldAppearance['preloadImage'];
  _sameEditorLevelId: typeof rules.sameEditorLevelId;
  /** Loads the editor. */
  showImageModerationDialog: EditorWorldModalComposition['showImageModerationDialog'];
  /**
   * Returns nothing, so a caller gets no sign of whether anything changed.
   */
  _syncEditorAccessUi: () => void;
  /**
   * The other two API strings, `EDITOR_API` and `STATS_API`, come from the campaign data, and the
   * session reads those through its ports.
   */
  WORLDS_API: string;
  /**
   * Only `invalidate` is offered here; opening goes through `openWorldsScreen`, which has the type
   * of the same launcher's `open`. That call may be held early, this object may not.
   */
  _worldsScreenLauncher: Pick<WorldsScreenLauncher, 'invalidate'>;
}

/** Operations that others may hold before this assembly exists. */
export const editorCallsNames = [
  '_applyEditorAccessPayload',
  '_applyEditorTermsStatus',
  '_buildCurrentAuthHeader',
  '_cellHiddenRewardType',
  '_cellMysteryTargetType',
  '_cfgActiveSpecialIds',
  '_cfgGetCurrentLevel',
  '_cfgSpecialPercentsForLevel',
  '_checkAndRefreshToken',
  '_clampEditorCols',
  '_clearEditorGamepadTooltip',
  '_editorBlockTooltipData',
  '_editorBlocksMustNotTouch',
  '_editorBoardCells',
  '_editorCellType',
  '_editorCurrentLevelKey',
  '_editorEndVisualDrag',
  '_editorEnsureWorldsGamepadFocus',
  '_editorFetch',
  '_editorIsReadOnly',
  '_editorIsSecretPatternType',
  '_editorIsStructuralObstacleType',
  '_editorLetGo',
  '_editorLevelVariant',
  '_editorMarkDirty',
  '_editorMinColsForCurrentCells',
  '_editorMissionArray',
  '_editorNavigableRow',
  '_editorOpenRecentPopup',
  '_editorRecentGamepadTargetCell',
  '_editorRemoveBlock',
  '_editorRemoveEmbeddedObject',
  '_editorRenumberLevels',
  '_editorScheduleResizeCells',
  '_editorSelectLevel',
  '_editorSetColsFromUI',
  '_editorSetLastDragged',
  '_editorSwitchTab',
  '_editorSyncEditScopeButton',
  '_editorSyncSecretMode',
  '_editorTermsDefinition',
  '_ensureEditorRandomPreviewAnimation',
  '_handleEditorRecentGamepadInput',
  '_hasAcceptedCurrentEditorTerms',
  '_hideEditorBlockTooltip',
  '_preloadEditorImage',
  '_readConfigPanel',
  '_renderConfigPanel',
  '_renderEditorLevels',
  '_renderWorldCards',
  '_returnToEditor',
  '_sameEditorLevelId',
  '_scheduleEditorGamepadTooltip',
  '_showEditorBlockTooltip',
  '_syncEditorAccessUi',
  'initEditorPalette',
  'openWorldsScreen',
  'showImageModerationDialog',
] as const satisfies readonly (keyof EditorSessionAssembly)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForEditorSessionAssembly = [
  'ATTRACTOR_MAIN_IDLE_MS',
  'EDITOR_API',
  'GAME_W',
  'MATCH_BREAK_DURATION_MS',
  'STATS_API',
  'StartCarousel',
  'ZUZeziz',
  'URL',
  '_attractorSchedule',
  '_attractorStop',
  '_attractorTick',
  '_cancelGameplayTransition',
  '_cancelMissionDoneAnimations',
  '_cancelPendingCommunityOpen',
  '_coopMissionPlayerCards',
  '_cssAssetUrl',
  '_editorMode',
  '_gamepadButtonEdge',
  '_gamepadButtonPressed',
  '_hasBlockingOverlayOpen',
  '_hasSeenHelper',
  '_inputModeSession',
  '_inventoryState',
  '_isAdminModeActive',
  '_isBackActionKey',
  '_isOnlineFeatureAvailable',
  '_languagePreferences',
  '_launchPreparedGameplay',
  '_levelCompletionState',
  '_levelDisplayName',
  '_markSeenHelper',
  '_missionComboTargetLabel',
  '_missionTeamComboTargetLabel',
  '_normalizeMissionComboSize',
  '_officialLevelDisplayName',
  '_profileStateSession',
  '_releaseGameplayRenderer',
  '_releasePauseView',
  '_resetCards',
  '_resetGameplayInputState',
  '_runMode',
  '_setSocialGameplaySession',
  '_skullDeathSequence',
  '_steamAchievement',
  '_textureRefs',
  '_worldRunContent',
  'applyI18n',
  'blockPreviewURLs',
  'cancelFrame',
  'clearCurrent',
  'cancelInterval',
  'clearMainMenuMusicTimer',
  'cancelTimeout',
  'clientToBodyPoint',
  'document',
  'editorRandomTypePool',
  'escHtml',
  'fetch',
  'getAudioCtx',
  'getBodyTransformInfo',
  'computedStyle',
  'hideGameoverImg',
  'hideLevelCompleteBanner',
  'hideOverlay',
  'isAppAudioActive',
  'persistentStore',
  'localeForLang',
  'localizedContentText',
  'localizedWorldText',
  'onResize',
  'performance',
  'playCampaignPracticeAdvanceSound',
  'playLandSound',
  'playMainMenuMusic',
  'playMatchSound',
  'playMenuConfirmSound',
  'randomConfiguredStandardType',
  'rectToBodyRect',
  'requestFrame',
  'resetGrid',
  'resetScoreDisplay',
  'startInterval',
  'startTimeout',
  't',
  'tLabel',
  'window',
  'worldUiAsset',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type EditorSessionAssemblyPorts = Omit<GamePorts, keyof EditorSessionAssembly>;
