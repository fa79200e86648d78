/*
 * Describes everything that board editing needs from outside, grouped into what a visit mounts,
 * longer-lived editor state, the rest of the level screen, shared services and the platform. The
 * groups are joined into one interface that the wiring functions take as their api. Types are
 * mostly narrowed to the members in use, so board code cannot reach further into a controller
 * without a visible change here. The holders themselves are read-only, though some state inside
 * them can be written.
 */
import type { BlockPreviewMarkup } from '../../../game/render/block-preview-markup';
import type { ButtonTest, PadDirection } from '../../../runtime/gamepad-layout';
import type { LogicalViewport } from '../../../runtime/logical-viewport';
import type { EditorBoardDocument } from '../../document/board-document';
import type { EditorBoardHistory } from '../../document/history';
import type {
  EditorLevel,
  EditorLevelSelection,
  EditorWorld,
  EditScope,
  MissionReader,
} from '../../document/types';
import type { EditorBoardDragView } from '../../drag/drag-view';
import type { EditorBoardHoverController } from '../../drag/hover-controller';
import type { EditorBoardPlacementController } from '../../drag/placement-controller';
import type { EditorPointerBlockDrag } from '../../drag/pointer-drag';
import type { EditorDragState } from '../../drag/types';
import type { EditorGridCellView } from '../../grid/cell-view';
import type { EditorGridInteractionView } from '../../grid/interaction-view';
import type { EditorMissionAvailability } from '../../missions/availability';
import type { BlockLabels } from '../../palette/block-name';
import type { EditorPanelDragRuntime } from '../../panel/drag-runtime';
import type { EditorPanelScreenController } from '../../panel/panel-screen-controller';
import type { EditorPublishDialogController } from '../../persistence/publish-dialog';
import type { EditorSaveController } from '../../persistence/save-controller';
import type { EditorSaveRuntimeDeps } from '../../persistence/save-ports';
import type { EditorSaveProgressSession } from '../../persistence/save-progress';
import type { EditorWorldDocumentDeps } from '../../persistence/world-loading';
import type { FetchWorlds } from '../../persistence/world-requests';
import type { WorldSaves } from '../../persistence/world-saves';
import type { EditorRecentBlockSession } from '../../recents/session';
import type { EditorBoardCommands } from '../commands';
import type { EditorFoundationComponents } from '../foundation-session';
import type { EditorBoardOperations } from '../operations';
import type { ReadOnlyState } from '../read-only';
import type { EditorSecretModeController } from '../secret-mode';

/** A holder's places, empty while no level screen is open. */
type Held<Places> = { readonly [Name in keyof Places]: Places[Name] | null };

/** What a visit of the level screen fills. */
interface VisitHolders {
  /**
   * Not wrapped as the holders below are. The placement rules may still be absent, and the drag
   * wiring then falls back to a default set.
   */
  readonly _editorBoardFoundation: Pick<
    EditorFoundationComponents,
    'placementRules' | 'breakView' | 'dropTarget'
  >;
  /**
   * Everything but mount, so board code can use and release the session but not start it.
   */
  readonly _editorRecentSession: Omit<EditorRecentBlockSession, 'mount'>;
  /**
   * Each place can be null on its own, so code has to check the one it uses and must not infer it
   * from another.
   */
  readonly _editorLevelBoardControllers: Held<{
    boardDocument: EditorBoardDocument;
    placement: EditorBoardPlacementController;
    boardHistory: EditorBoardHistory;
    gridCellView: EditorGridCellView;
  }>;
  /**
   * Filled separately from the board controllers, so a mounted board document does not prove that
   * the grid view or pointer drag is there.
   */
  readonly _editorLevelInteractionViews: Held<{
    pointerDrag: EditorPointerBlockDrag;
    gridInteractionView: EditorGridInteractionView;
    boardOperations: EditorBoardOperations;
    /**
     * Narrowed to the one question that the secret session asks.
     */
    missionAvailability: Pick<EditorMissionAvailability, 'specialMissionState'>;
  }>;
  /**
   * The wirings reach these four through lookup functions. Keep it so: a stored reference would
   * outlast the visit it belongs to.
   */
  readonly _editorLevelExtraControllers: Held<{
    secretSession: EditorSecretModeController;
    boardCommands: EditorBoardCommands;
    boardHoverController: EditorBoardHoverController;
    boardDragView: EditorBoardDragView;
  }>;
  /**
   * Null means that saving is impossible now, and the save function then resolves to false.
   */
  readonly _editorLevelFlows: Held<{ save: EditorSaveController }>;
  readonly _editorWorldsControllers: Held<{
    /**
     * Board code can ask for consent to overwrite but cannot open or drive the rest of the dialog.
     */
    publishDialog: Pick<EditorPublishDialogController, 'confirmOverwrite'>;
  }>;
}

interface EditorState {
  /**
   * Shares its type with the save ports, so loading, history and saving work on one session. The
   * history ports also write its dirty flag.
   */
  readonly _editorDocument: EditorSaveRuntimeDeps['documentSession'];
  /**
   * One object serves dragging, read-only state and the visible columns. The controllers receive
   * it by getter, so a change made by one is seen by the others. The column count is read-only
   * here.
   */
  readonly _editorInteractionState: EditorDragState & ReadOnlyState & { readonly visibleCols: number };
  /**
   * The holder cannot be replaced through this type, but currentLevel can be assigned. Choosing a
   * level during a load relies on that.
   */
  readonly _editorPanelNavigation: { currentLevel: EditorLevelSelection | null };
  /**
   * The scope can only be read here, and it changes through reset or outside board code. Loading a
   * world is given reset as its way to clear the mission modes.
   */
  readonly _editorMissionModes: { readonly editScope: EditScope; reset(): void };
  readonly _editorSaveProgress: Pick<
    EditorSaveProgressSession,
    'begin' | 'finish' | 'isSaving' | 'refreshLevelIndicators'
  >;
  /**
   * Exposed as a plain value, so whoever needs to notice a change must read it again instead of
   * keeping it.
   */
  readonly _editorSessionGeneration: EditorWorldDocumentDeps['sessionGeneration'];
  readonly _editorPanelViewSession: {
    /**
     * Null when there is no panel screen, in which case there are no action buttons to update.
     */
    current(): Pick<EditorPanelScreenController, 'updateActionButtons'> | null;
  };
  /**
   * The type argument is only object, since board code starts and releases drags without looking
   * at what is dragged. The two release methods are not the same: releaseTree is used for tree
   * drags and release for mission drags.
   */
  readonly _editorPanelDragRuntime: Pick<
    EditorPanelDragRuntime<object>,
    'startTree' | 'releaseTree' | 'release'
  >;
  readonly _worldSaves: WorldSaves;
  isCampaignMode(): boolean;
  /** A level is being tested. */
  isPlayMode(): boolean;
}

/** The rest of the level screen. */
interface Neighbours {
  /**
   * Null is a normal answer, and callers pass it on or check it.
   */
  _cfgGetCurrentLevel(): EditorLevel | null;
  _readConfigPanel(): void;
  _renderConfigPanel(level: EditorLevel | null): void;
  _editorMissionArray: MissionReader;
  _editorSwitchTab(name: string): void;
  _renderEditorGrid(): void;
  _renderEditorLevels(): void;
  /**
   * The options are required, so each caller has to decide whether the tooltip goes at once.
   */
  _hideEditorBlockTooltip(options: { immediate: boolean }): void;
  _editorTutorialIsOpen(): boolean;
  /** Checks the world; true when it found issues and shows them. */
  showConsistencyIssues(): boolean;
  updateAddMissionButton(): void;
  updateSliderWarnings(): void;
  refreshSpecialPercentControls(): void;
  syncClipboardButtons(): void;
  /** The element that the level screen's action tooltip points at. */
  actionTooltipTarget(): Element | null;
  showActionTooltip(target: HTMLElement): void;
  /** Forgets where a controller's cursor stood on the board. */
  clearBoardFocus(): void;
  /** After a change, brings the highlight of the keyboard and the controller back to something usable. */
  renewHighlight(): void;
  /** If the world dialog is open with a world in it, gives it its edit mode again. */
  refreshWorldDialogMode(): void;
  /** Makes sure of the session dialogs, and shows the editor's notice, once the editor is in front. */
  alertUser(message: string): void;
  /**
   * Awaited before the question about overwriting. Since it takes time, look up a controller after
   * it and not before.
   */
  _untilEditorMaySpeak(): Promise<void>;
}

interface SharedServices
  extends BlockLabels,
    Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'>,
    Pick<EditorWorldDocumentDeps, 'getCampaignData' | 'setCampaignData' | 'writeCampaignDataCache'> {
  /**
   * Handed over by value while the ports are built, so a later change to it would not reach
   * loading or saving.
   */
  readonly WORLDS_API: string;
  /**
   * Read through the holder at each key shortcut check, so both flags must be kept up to date on
   * this object.
   */
  readonly runMode: { readonly running: boolean; readonly paused: boolean };
  readonly levelCompletion: { readonly waitingForSpace: boolean };
  localizedEditorWorldName(world: EditorWorld): string;
  /**
   * Loading and saving both send their requests through this one function.
   */
  _editorFetch: FetchWorlds;
  t(key: string): string;
  language(): string;
  cssAssetUrl(path: string): string;
  playLandSound(): void;
  playMatchSound(): void;
  /**
   * Edge and pressed share a signature, so the compiler will not notice if they are swapped: an
   * edge is true for the start of a press, the other for as long as it lasts.
   */
  _gamepadButtonEdge: ButtonTest;
  _gamepadButtonPressed: ButtonTest;
  _gamepadPrimaryAxis(pad: Gamepad): PadDirection;
  _isBackActionKey(event: KeyboardEvent): boolean;
  isTypingTarget(target: EventTarget | null): boolean;
  hasBlockingOverlayOpen(): boolean;
  reportError(message: string, error: unknown): void;
}

interface Platform
  extends Pick<
    LogicalViewport,
    'clientToBodyPoint' | 'clientToRenderedBodyPoint' | 'rectToBodyRect' | 'rectToRenderedBodyRect'
  > {
  /**
   * Handed over as a value in several places, so it has to be ready before the board is composed.
   */
  readonly document: Document;
  readonly window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  readonly performance: Pick<Performance, 'now'>;
  /**
   * A constructor and not an instance. It lets each load create its own controller, since an
   * aborted one cannot be used again.
   */
  readonly AbortSource: typeof AbortController;
  getComputedStyle(element: Element): CSSStyleDeclaration;
  /**
   * The returned number is what cancelFrame expects. Do not mix it with timeout handles, which are
   * numbers too and would pass the type check.
   */
  requestFrame(callback: () => void): number;
  cancelFrame(frame: number): void;
  startTimeout(callback: () => void, ms: number): number;
  cancelTimeout(handle: number): void;
}

/** Only `document`, `window`, `AbortSource` and `WORLDS_API` are read while the board is composed; all else at each call. */
export interface EditorBoardRuntimeApi
  extends VisitHolders,
    EditorState,
    Neighbours,
    SharedServices,
    Platform {}
