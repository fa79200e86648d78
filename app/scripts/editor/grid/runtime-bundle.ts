/*
 * Turns one set of inputs into the separate ports that the grid's view, presenter, cell view and
 * board operations are created with. The four share the same state and actions, so a change made
 * through one port is seen through the others. Values that may change between visits are reached
 * through getters or functions, and actions are mostly passed on whole or called through small
 * wrappers. The selection is joined to the interaction ports last, since it needs those ports
 * itself.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { EditorBoardCommands } from '../board/commands';
import type { EditorBoardOperationsDeps } from '../board/operations';
import { createEditorGridSelection } from '../selection/grid-selection';
import type { EditorGridCellViewDeps } from './cell-view';
import type {
  EditorGridInteractionPorts,
  GridActions,
  GridPage,
  GridSurroundings,
} from './interaction-ports';
import type { EditorGridInteractionDeps } from './interaction-view';
import type { EditorGridPresenterDeps } from './presenter';
import type { EditorGridSelectionHost } from './selection-contract';

/** Read at every call, so that the ports serve each visit's views. */
export interface EditorGridState
  extends GridSurroundings,
    Pick<EditorGridPresenterDeps, 'currentWorld' | 'campaignMode'> {
  currentLevelSelection: EditorBoardOperationsDeps['editorCurrentLevel'];
  gridView: EditorGridPresenterDeps['view'];
  /**
   * May answer null, in which case the presenter's clue image falls back to an empty address.
   */
  boardCommands(): Pick<EditorBoardCommands, 'clueImageUrl'> | null;
}

/**
 * Leaves out the names that GridActions already declares and the four that come from the page or
 * the state, so each port has one source.
 */
export interface EditorGridActions
  extends GridActions,
    Omit<
      EditorBoardOperationsDeps,
      keyof GridActions | 'document' | 'alertDialog' | 'editorCampaignMode' | 'editorCurrentLevel'
    > {
  _editorVariantCells: EditorGridPresenterDeps['variantCells'];
  _officialLevelDisplayName: EditorGridPresenterDeps['officialLevelDisplayName'];
  _levelDisplayName: EditorGridPresenterDeps['levelDisplayName'];
  updateHeaderMapWorldTitle(): void;
  renewHighlight(): void;
}

export interface EditorGridInputs extends GridPage, Pick<EditorBoardOperationsDeps, 'alertDialog'> {
  state: EditorGridState;
  actions: EditorGridActions;
}

export interface EditorGridRuntimeBundle {
  interaction: EditorGridInteractionDeps;
  presenter: EditorGridPresenterDeps;
  cellView: EditorGridCellViewDeps;
  boardOperations: EditorBoardOperationsDeps;
}

export const createEditorGridInteractionRuntimePorts = ({
  document,
  now,
  startTimeout,
  state,
  actions,
}: EditorGridInputs): EditorGridInteractionPorts =>
  extendPorts(actions, {
    document,
    now,
    startTimeout,
    // A getter asks the state when the port is read. A plain property would take the object that
    // the state holds while the bundle is being built.
    get interactionState() {
      return state.interactionState;
    },
    get sessionGeneration() {
      return state.sessionGeneration;
    },
    recentPopupIsOpen: state.recentPopupIsOpen,
    setRecentAnchor: state.setRecentAnchor,
    draggedType: state.draggedType,
    beginPointerDrag: state.beginPointerDrag,
    pointerDragSuppressClickUntil: state.pointerDragSuppressClickUntil,
  });

/**
 * The state's functions are taken over directly and are later called on the ports, so they must
 * not rely on this being the state. The actions are wrapped instead: each is looked up at the
 * moment of the call, and a replaced action takes effect without a new bundle.
 */
export const createEditorGridPresenterRuntimePorts = ({
  state,
  actions,
}: EditorGridInputs): EditorGridPresenterDeps => ({
  view: state.gridView,
  currentWorld: state.currentWorld,
  campaignMode: state.campaignMode,
  // The commands are asked for at each call, so this works both before they exist and after they
  // have been exchanged.
  clueImageUrl: () => state.boardCommands()?.clueImageUrl() ?? '',
  syncSecretMode: () => actions._editorSyncSecretMode(),
  closeRecentPopup: () => actions._editorCloseRecentPopup(),
  currentLevelKey: () => actions._editorCurrentLevelKey(),
  boardCells: (levelKey) => actions._editorBoardCells(levelKey),
  currentLevel: () => actions._cfgGetCurrentLevel(),
  levelVariant: (level) => actions._editorLevelVariant(level),
  variantCells: (level) => actions._editorVariantCells(level),
  isSecretMode: () => actions._editorIsSecretMode(),
  officialLevelDisplayName: (world, level, index) => actions._officialLevelDisplayName(world, level, index),
  levelDisplayName: (level, index) => actions._levelDisplayName(level, index),
  updateHeaderMapWorldTitle: () => actions.updateHeaderMapWorldTitle(),
  renewHighlight: () => actions.renewHighlight(),
});

export const createEditorGridCellViewRuntimePorts = ({
  actions,
}: EditorGridInputs): EditorGridCellViewDeps => ({
  blockPreviewMarkupForType: (type, options) => actions.blockPreviewMarkupForType(type, options),
});

/**
 * Adds what the actions type leaves out. Two names differ between the sides: campaignMode becomes
 * editorCampaignMode, and currentLevelSelection becomes editorCurrentLevel.
 */
export const createEditorBoardOperationsRuntimePorts = ({
  document,
  alertDialog,
  state,
  actions,
}: EditorGridInputs): EditorBoardOperationsDeps =>
  extendPorts(actions, {
    document,
    alertDialog,
    editorCampaignMode: state.campaignMode,
    editorCurrentLevel: state.currentLevelSelection,
  });

const withSelection = (ports: EditorGridInteractionPorts): EditorGridInteractionDeps =>
  extendPorts(ports, {
    // The selection gets the ports as they were before this member was added, together with the
    // host that the view supplies. It is created when the view calls this, not with the bundle.
    createSelection: (host: EditorGridSelectionHost) => createEditorGridSelection(ports, host),
  });

/**
 * Building the bundle creates no view and draws nothing. It only prepares the dependencies, so it
 * can run before the grid is on the page.
 */
export const createEditorGridRuntimeBundle = (inputs: EditorGridInputs): EditorGridRuntimeBundle => ({
  interaction: withSelection(createEditorGridInteractionRuntimePorts(inputs)),
  presenter: createEditorGridPresenterRuntimePorts(inputs),
  cellView: createEditorGridCellViewRuntimePorts(inputs),
  boardOperations: createEditorBoardOperationsRuntimePorts(inputs),
});

export interface EditorBreakViewInputs extends Pick<LogicalViewport, 'clientToBodyPoint' | 'rectToBodyRect'> {
  document: Document;
  getComputedStyle(element: Element): CSSStyleDeclaration;
  playMatchSound(): void;
}

export const createEditorBreakViewRuntimePorts = (inputs: EditorBreakViewInputs) =>
  extendPorts(inputs, {
    // Looks up Math.random at each call, so a replacement installed later, as in a test, is used.
    random: () => Math.random(),
  });
