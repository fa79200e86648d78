/*
 * Declares, as types alone, the one object from which the worlds screen is put together.
 * EditorWorldsPorts merges four groups: ports picked from the game, records that hold state, bags
 * of dependencies for the controllers, and operations of the editor. The composition receives it
 * as api and reads many members at the moment of a call, so a member filled in after the
 * composition was built still counts. Slots that can be null belong to controllers or views that
 * may not exist yet, and their users have to check at each use.
 */
import type { EditorSessionAssemblyPorts } from '../../app/ports/editor-session';
import type { EditorDocumentSession } from '../document/session';
import type { EditorWorld } from '../document/types';
import type { EditorStylesSession } from '../panel/styles-session';
import type { FetchWorlds } from '../persistence/world-requests';
import type { WorldSaves } from '../persistence/world-saves';
import type { EditorWorldsControllerSession, WorldSavePorts } from './controller-session';
import type { VisitControllers, VisitDeps, WorldScreenModules } from './modules';
import type { WorldCardsRequest } from './world-cards-view';
import type { WorldsView } from './worlds-view';

/**
 * Null stands for no world here. The composition puts in the open world when a caller leaves the
 * argument out, so undefined and null give different results.
 */
interface HeaderMapView {
  update(world: EditorWorld | null, campaignWorldNum: number | null): void;
  reset(): void;
  updateTitle(world: EditorWorld | null): void;
}

/** The editor's records that outlive a visit. */
interface EditorRecords {
  /**
   * The composition takes this object once and keeps it. Visits must fill and empty its slots; a
   * replaced object would go unnoticed.
   */
  _editorWorldsControllers: EditorWorldsControllerSession;
  /**
   * Also taken once and changed in place: after a deletion the composition clears these four
   * fields together.
   */
  _editorDocument: Pick<
    EditorDocumentSession,
    'currentWorld' | 'currentWorldId' | 'currentWorldUserId' | 'dirty'
  >;
  _editorStyles: EditorStylesSession;
  _editorSessionGeneration: { invalidate(): unknown };
  _editorMissionModes: { missionMode: string; reset(): void };
  _editorSaveProgress: { isSaving(): boolean };
  /**
   * The holder stays while its member comes and goes, so the member has to be read through the
   * holder each time.
   */
  _editorBoardFoundation: { readonly gridResize: { release(): void } | null };
  _editorLevelBoardControllers: { readonly levelSuccessBadges: { release(): void } | null };
  _editorLevelFlows: {
    readonly play: { invalidate(): void } | null;
    readonly playReturn: { cancelPendingResize(): void } | null;
  };
  /**
   * The two writable slots are the controllers that the visit's own holder leaves out of its type.
   * They are therefore emptied here by name, through clear, and not by the holder's clear.
   */
  _editorExtraControllers: {
    exitDialog: VisitControllers['exitDialog'] | null;
    gamepadPanelNavigation: VisitControllers['gamepadPanelNavigation'] | null;
    readonly headerMapView: HeaderMapView | null;
    clear(name: 'exitDialog' | 'gamepadPanelNavigation'): void;
  };
  _worldModalMedia: {
    mount(modules: WorldScreenModules): void;
    release(): void;
    releaseMusicSelector(): void;
  };
  _campaignEditorLanguage: { readonly setting: string | null };
}

/** Read at each open: some come from compositions that are built later. */
interface PortBags {
  _worldModalScreenDeps: VisitDeps['modalScreen'];
  /**
   * Lacks createEditorWorld, which arrives with the loaded modules and is added when the save
   * controller is mounted.
   */
  _worldModalSaveDeps: WorldSavePorts;
  _worldModalModeDeps: VisitDeps['modalMode'];
  _editorWorldPublicationDeps: VisitDeps['publication'];
  _editorDeleteDialogDeps: VisitDeps['deleteDialog'];
  _editorPublishDialogDeps: VisitDeps['publishDialog'];
  _editorExitDialogDeps: VisitDeps['exitDialog'];
  _editorGamepadModalDeps: VisitDeps['gamepadModal'];
  _editorGamepadPanelDeps: VisitDeps['gamepadPanelNavigation'];
}

interface EditorOperations {
  /**
   * Null while there is no such world. A deletion compares this id, as well as the document's,
   * with the world being deleted.
   */
  readonly _cwSession: { readonly worldId: string | null };
  _editorFetch: FetchWorlds;
  readonly _worldSaves: Pick<WorldSaves, 'contentInTurn'>;
  /**
   * Shares its type with the card's openWorld, so the composition can pass a card's arguments on
   * unchanged.
   */
  openLevelEditor: WorldCardsRequest['openWorld'];
  _editorLevelEntry: { invalidate(): void };
  _closeEditorNow(): void;
  closeEditorExitDialog(): void;
  handleEditorExitDialogBack(event: KeyboardEvent): unknown;
  handleEditorExitDialogKeydown(event: KeyboardEvent): unknown;
  handleEditorDeleteDialogKeydown(event: KeyboardEvent): unknown;
  _releaseMissionWizard(): void;
  _releaseEditorInteractionListeners(): void;
  _releaseEditorPanelView(): void;

  bindEditorWorldsView(view: WorldsView): void;
  closeCreateWorldModal(): void;
  handleCreateWorldModalBack(event: KeyboardEvent): unknown;
  _syncCreateWorldResponsiveOverlays(): void;
  ensureEditorSessionDialogs(): unknown;
  showImageModerationDialog(payload: Record<string, unknown>, options: { blockedOnly: boolean }): unknown;
  showEditorTermsDialog(campaignMode: boolean): unknown;
  closeEditorTermsDialog(): void;
  _ensureEditorTermsStatus(): Promise<unknown>;
  _hasAcceptedCurrentEditorTerms(): boolean;
  _applyEditorTermsStatus(status: unknown): unknown;

  _editorHeaderMapUrl(world: EditorWorld | null, campaignWorldNum?: number | null): string;
  _editorCloseJsonImportDialog(): void;
  _hideEditorLevelActionPortalTooltip(): void;
  _stopEditorRandomPreviewAnimation(): void;
  _restoreCampaignEditorLanguage(): void;
  _syncCampaignEditorLanguageButton(): void;
}

/**
 * Every name must be a key of EditorSessionAssemblyPorts, or the Pick below fails to compile. A
 * port that the worlds screen starts to use has to be added here before api offers it.
 */
type GamePortName =
  | 'ATTRACTOR_MAIN_IDLE_MS'
  | 'StartCarousel'
  | 'ZUZeziz'
  | '_alignVolverToChip'
  | '_attractorSchedule'
  | '_attractorStop'
  | '_attractorTick'
  | '_communitySlot'
  | '_editorAccess'
  | '_editorMode'
  | '_inputModeSession'
  | '_isAdminModeActive'
  | '_isGoogleSessionValid'
  | '_isOnlineFeatureAvailable'
  | '_isSteamSessionActive'
  | '_menuRuntimeShell'
  | '_openControllerFriendlyFile'
  | '_practiceUpgradeMemory'
  | '_refreshModerationBadge'
  | '_steamAchievement'
  | 'applyI18n'
  | 'cancelFrame'
  | 'cancelTimeout'
  | 'clientToBodyPoint'
  | 'clientToRenderedBodyPoint'
  | 'communityAssetUrl'
  | 'communityBackgroundUrl'
  | 'communityMapUrl'
  | 'computedStyle'
  | 'document'
  | 'getCampaignBiomeAsset'
  | 'getCampaignWorldDef'
  | 'localizedContentText'
  | 'localizedEditorWorldName'
  | 'localizedWorldText'
  | 'openAuthModal'
  | 'playCampaignPracticeAdvanceSound'
  | 'playMainMenuMusic'
  | 'playMenuConfirmSound'
  | 'rectToRenderedBodyRect'
  | 'requestFrame'
  | 'startTimeout'
  | 't'
  | 'window';

/**
 * The groups must not declare one member with conflicting types, since an interface can't extend
 * both. Members that belong to no group are declared in the body.
 */
export interface EditorWorldsPorts
  extends Pick<EditorSessionAssemblyPorts, GamePortName>,
    EditorRecords,
    PortBags,
    EditorOperations {
  WORLDS_API: string;
  AbortSource: typeof AbortController;
  console: Pick<Console, 'error'>;
}
