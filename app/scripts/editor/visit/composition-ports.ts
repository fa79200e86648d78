/*
 * Describes, in types alone, the single `api` object from which the level screen is composed.
 * Names are picked out of the game, board, config and worlds compositions, so their types follow
 * the source, and a few more are declared by hand. The pieces fall into holders that a visit fills
 * and empties, bags of dependencies its controllers are made from, longer records such as the
 * document and save progress, and plain operations. `EditorLevelScreenApi` joins them all, and the
 * composition, lifecycle and exit ports each read the part they need.
 */
import type { EditorSessionAssemblyPorts } from '../../app/ports/editor-session';
import type { EditorBoardFoundationSession } from '../board/foundation-session';
import type { EditorBoardRuntimeComposition } from '../board/runtime/composition';
import type { EditorConfigRuntimeComposition } from '../config/composition';
import type { EditorConfigPanelSession } from '../config/panel-session';
import type { EditorDocumentSession } from '../document/session';
import type { EditorVariantRuntime } from '../document/variant-runtime';
import type { EditorMissionModeController } from '../missions/mode-controller';
import type { EditorPanelNavigation } from '../panel/navigation';
import type { EditorSessionGeneration } from '../panel/session-generation';
import type { EditorStylesSession } from '../panel/styles-session';
import type { EditorSaveProgressSession } from '../persistence/save-progress';
import type { EditorRecentBlockSession } from '../recents/session';
import type { EditorTutorialSession } from '../tutorial/session';
import type { EditorWorldAppearance } from '../world-dialog/choices/world-appearance';
import type { EditorWorldModalComposition } from '../world-dialog/composition';
import type { EditorWorldsRuntimeComposition } from '../worlds/composition';
import type { EditorWorldsControllerSession } from '../worlds/controller-session';
import type { EditorLevelBoardControllers } from './board-controllers';
import type { EditorInteractionState } from './interaction-state';
import type { EditorLevelInteractionViews } from './interaction-views';
import type { EditorLevelFlowSession } from './level-flows';
import type { DepsOf } from './modules';

/**
 * The constraint on `Name` makes the compiler refuse a name that the source composition does not
 * have, so a rename over there shows up here as a type error.
 */
type FromGame<Name extends keyof EditorSessionAssemblyPorts> = Pick<EditorSessionAssemblyPorts, Name>;
/**
 * The same narrowing for the board. `FromBoard<'_editorReadOnlyView'>`, for example, yields a type
 * with that one property and hides the rest of the board composition.
 */
type FromBoard<Name extends keyof EditorBoardRuntimeComposition> = Pick<EditorBoardRuntimeComposition, Name>;
type FromConfig<Name extends keyof EditorConfigRuntimeComposition> = Pick<
  EditorConfigRuntimeComposition,
  Name
>;
/** Every port bag of a composition. */
type BagsOf<Composition> = Pick<Composition, Extract<keyof Composition, `${string}Deps`>>;

/** What a visit fills, and empties again. */
export interface LevelVisitHolders
  extends FromGame<'_editorExtraControllers' | '_editorLevelGuides'>,
    FromBoard<'_editorReadOnlyView'> {
  /**
   * The holders are not optional, and the release code calls them without a check. What may be
   * absent is the controller inside one, which is why readers write `holder.part?.method()`.
   */
  _editorBoardFoundation: EditorBoardFoundationSession;
  /**
   * `play`, `screen` and `playReturn` are read from here at the moment of a call, and each may be
   * empty. On the way out, `takeScreen()` decides between closing a finished screen and releasing
   * a partial visit.
   */
  _editorLevelFlows: EditorLevelFlowSession;
  _editorConfigSession: EditorConfigPanelSession;
  /**
   * Let go in two steps: its `pointerHold` together with the interactions, and the session itself
   * later, when a partial visit is released.
   */
  _editorRecentSession: EditorRecentBlockSession;
  /**
   * Its `lifecycle` tells whether the worlds screen is still there. While it is, ending a level
   * visit leaves the exit dialog and the styles in place, because that screen needs them as well.
   */
  _editorWorldsControllers: EditorWorldsControllerSession;
  _editorLevelBoardControllers: EditorLevelBoardControllers;
  /**
   * Cleared in two steps around the guides: the level action tooltip before them, the remainder
   * through `releaseAfterGuides()`.
   */
  _editorLevelInteractionViews: EditorLevelInteractionViews;
}

/** What the controllers of a visit are made from. */
export interface LevelPortBags
  extends BagsOf<EditorBoardRuntimeComposition>,
    BagsOf<EditorConfigRuntimeComposition>,
    BagsOf<EditorSessionAssemblyPorts>,
    BagsOf<EditorWorldsRuntimeComposition> {
  /**
   * From here on the bags are typed by a module slot and the name of a factory in it, so the
   * strings must change along with either. The bags inherited above are instead found by the
   * `Deps` ending of their names: one without that ending would not be picked up.
   */
  _editorBlockTooltipDeps: DepsOf<'blockTooltipModule', 'createEditorBlockTooltip'>;
  _editorBoardOperationsDeps: DepsOf<'boardOperationsModule', 'createEditorBoardOperations'>;
  _editorColumnHandlesDeps: DepsOf<'columnHandlesModule', 'createEditorColumnHandlesController'>;
  _editorColumnResizeDeps: DepsOf<'columnResizeModule', 'createEditorColumnResizeController'>;
  _editorGridCellViewDeps: DepsOf<'gridCellModule', 'createEditorGridCellView'>;
  _editorGridInteractionDeps: DepsOf<'gridModule', 'createEditorGridInteractionView'>;
  _editorGridPresenterDeps: DepsOf<'gridPresenterModule', 'createEditorGridPresenter'>;
  _editorGridResizeDeps: DepsOf<'gridResizeModule', 'createEditorGridResizeSession'>;
  _editorLevelActionTooltipDeps: DepsOf<'tooltipModule', 'createEditorLevelActionTooltipView'>;
  _editorLevelOperationsDeps: DepsOf<'levelOperationsModule', 'createEditorLevelOperations'>;
  _editorLevelSuccessBadgesDeps: DepsOf<'successBadgesModule', 'createEditorLevelSuccessBadges'>;
  _editorPaletteViewDeps: DepsOf<'paletteModule', 'createEditorPaletteView'>;
  _editorRandomPreviewsDeps: DepsOf<'randomPreviewsModule', 'createEditorRandomPreviews'>;
  _editorTooltipDataDeps: DepsOf<'blockTooltipDataModule', 'createEditorBlockTooltipData'>;
  _editorTreeViewDeps: DepsOf<'treeModule', 'createEditorTreeView'>;
}

interface EditorRecords {
  /**
   * Its `dirty` flag is the one answer to whether anything is unsaved. The exit dialog reads it,
   * and sets it to false when the changes are discarded.
   */
  _editorDocument: EditorDocumentSession;
  _editorInteractionState: EditorInteractionState;
  /**
   * This and the two `Pick` types below expose just the members the level screen may use, so
   * another object with those members will do, for instance in a test.
   */
  _editorMissionModes: Pick<EditorMissionModeController, 'editScope' | 'missionMode' | 'reset'>;
  _editorPanelNavigation: Pick<EditorPanelNavigation, 'currentLevel' | 'release'>;
  /**
   * While `isSaving()` is true, the exit dialog does not open and the back action does nothing.
   */
  _editorSaveProgress: Pick<EditorSaveProgressSession, 'isSaving' | 'release'>;
  /**
   * Its `sequence()` number is compared before and after a save, so that an action chosen in one
   * visit does not run in another.
   */
  _editorSessionGeneration: EditorSessionGeneration;
  /**
   * `mount()` is awaited together with the loading of the modules, and a false result stops the
   * controllers from being made.
   */
  _editorStyles: EditorStylesSession;
  _editorTutorialSession: EditorTutorialSession;
  _editorWorldAppearance: EditorWorldAppearance;
}

interface ViewOperations {
  /**
   * Indexed from the runtime's own type, so that a changed signature there is carried over without
   * an edit here.
   */
  _editorLevelVariant: EditorVariantRuntime['levelVariant'];
  _editorVariantCells: EditorVariantRuntime['variantCells'];
  initEditorGrid(): void;
  initEditorPalette(): void;
  _bindEditorColsHandles(): void;
  _renderEditorGrid(): void;
  _renderEditorLevels(): void;
  _editorScheduleResizeCells(): void;
  _editorSyncPotionTile(): void;
  _editorAddLevel(): void;
  _editorDeleteCurrentLevel(): void;
  _editorRenumberLevels(): void;
  _editorInstallLevelActionTooltipListeners(): void;
  _ensureEditorRandomPreviewAnimation(): void;
  _stopEditorRandomPreviewAnimation(): void;
  /**
   * `unknown` keeps callers from relying on a result. Its counterpart below is called when the
   * interactions are released.
   */
  _editorInitJsonDropImport(): unknown;
  _releaseEditorJsonImport(): void;
}

/**
 * Each name must be a key of the board composition. `_editorSave` matters beyond the board: its
 * boolean decides whether "save and exit" goes on to leave. `_editorReadOnlyView` is left out
 * because it arrives with the visit's holders.
 */
type BoardOperationName =
  | '_editorApplyReadOnlyState'
  | '_editorClearBoard'
  | '_editorDiscard'
  | '_editorEndVisualDrag'
  | '_editorIsAdminSupervision'
  | '_editorIsReadOnly'
  | '_editorIsSecretMode'
  | '_editorLoadWorld'
  | '_editorMarkDirty'
  | '_editorMoveBoard'
  | '_editorRecomputeObstacleGravityMetadata'
  | '_editorRedoBoard'
  | '_editorResetBoardHistory'
  | '_editorSave'
  | '_editorSetReadOnly'
  | '_editorSyncReadOnlyPopover'
  | '_editorToggleSecretMode'
  | '_editorUndoBoard'
  | '_handleEditorHistoryShortcut'
  | '_handleEditorRecentPopupKeydown'
  | '_suppressEditorRecentPopupKeyup';

/**
 * The same kind of list for the config composition. Its `Deps` bags need no entry, since
 * `LevelPortBags` brings them in.
 */
type ConfigOperationName =
  | '_cfgRefreshMissionAvailabilityConstraints'
  | '_editorCycleEditScope'
  | '_editorMissionAvailableBlockDefs'
  | '_editorSwitchTab'
  | '_handleEditorPanelKeyboard'
  | '_initConfigPanelListeners'
  | '_missionChipLabel'
  | '_readConfigPanel'
  | '_renderConfigPanel';

/**
 * Code that is handed the `api` can reach a game port only if its name is listed here or brought
 * in by another part of the interface. Constants, state, page objects and functions are mixed, so
 * an entry says nothing about whether it can be called.
 */
type GamePortName =
  | 'MATCH_BREAK_DURATION_MS'
  | 'ZUZeziz'
  | '_alignVolverToChip'
  | '_beginGameplayTransition'
  | '_blockVisuals'
  | '_campaignEditorLanguage'
  | '_cancelGameplayTransition'
  | '_cancelMissionDoneAnimations'
  | '_coopMissionPlayerCards'
  | '_coopOwnerGlow'
  | '_coopOwnerGlowTexture'
  | '_drawVersusOpponentMatch'
  | '_editorCampaignLegendaryCardIds'
  | '_editorMode'
  | '_finishGameplayTransition'
  | '_hideEditorSpeedTooltip'
  | '_hideEditorTimeTooltip'
  | '_hideEditorVarietyTooltip'
  | '_inventoryState'
  | '_isBackActionKey'
  | '_launchPreparedGameplay'
  | '_levelCompletionState'
  | '_levelDisplayName'
  | '_missionComboTargetLabel'
  | '_missionTeamComboTargetLabel'
  | '_nextPaint'
  | '_officialLevelDisplayName'
  | '_practiceUpgradeMemory'
  | '_releaseGameplayFrameSession'
  | '_releaseGameplayRenderer'
  | '_releaseGameplayStage'
  | '_releasePauseView'
  | '_resetCards'
  | '_resetGameplayInputState'
  | '_runMode'
  | '_setSocialGameplaySession'
  | '_skullDeathSequence'
  | '_updateEditorSliderWarnings'
  | '_worldRunContent'
  | '_worldUi'
  | 'applyI18n'
  | 'blockPreviewURLs'
  | 'cancelFrame'
  | 'cancelPracticeUpgradesDialog'
  | 'cancelTimeout'
  | 'clearCurrent'
  | 'clearMainMenuMusicTimer'
  | 'clientToRenderedBodyPoint'
  | 'communityAssetUrl'
  | 'communityMapUrl'
  | 'document'
  | 'getAudioCtx'
  | 'getBodyTransformInfo'
  | 'hideGameoverImg'
  | 'hideLevelCompleteBanner'
  | 'hideOverlay'
  | 'localizedContentText'
  | 'localizedEditorWorldName'
  | 'onResize'
  | 'rectToBodyRect'
  | 'rectToRenderedBodyRect'
  | 'requestFrame'
  | 'resetGrid'
  | 'resetScoreDisplay'
  | 'showPracticeUpgradesDialog'
  | 'startTimeout'
  | 't'
  | 'tLabel'
  | 'window';

/** What the level screen asks of the two screens beside it. */
export type SiblingScreenPorts = Pick<
  EditorWorldsRuntimeComposition,
  '_editorHeaderMapDeps' | '_resetEditorHeaderMap' | '_updateEditorHeaderMap' | '_worldsScreenLauncher'
> &
  Pick<
    EditorWorldModalComposition,
    '_editorFooterAction' | '_withdrawEditorWorld' | 'ensureEditorSessionDialogs' | 'openEditWorldModal'
  >;

/** Only the page (`document`, `window`, `AbortSource`) is read while the level screen is composed. */
export interface EditorLevelScreenApi
  extends FromGame<GamePortName>,
    FromBoard<BoardOperationName>,
    FromConfig<ConfigOperationName>,
    LevelVisitHolders,
    LevelPortBags,
    EditorRecords,
    ViewOperations,
    SiblingScreenPorts {
  /**
   * This is the constructor and not an instance, so each user makes a controller of its own with
   * `new`.
   */
  AbortSource: typeof AbortController;
  /**
   * Narrowed to `error`, so a substitute has to supply no other method.
   */
  console: Pick<Console, 'error'>;
}
