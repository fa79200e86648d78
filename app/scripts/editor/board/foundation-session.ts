import type { EditorBreakCellView, EditorBreakViewDeps } from '../drag/break-view';
import type { EditorDropTargetController, EditorDropTargetDeps } from '../drag/drop-target';
import type { EditorColumnResizeController, EditorColumnResizeDeps } from '../grid/column-resize';
import type { EditorGridResizeDeps, EditorGridResizeSession } from '../grid/resize-session';
import type { EditorBlockTooltipData, EditorBlockTooltipDataDeps } from '../palette/tooltip-data';
import type { EditorBoardPlacementRules } from './placement-rules';

type KeyboardHandler = (event: KeyboardEvent) => void;

export interface EditorFoundationModules<KeyboardPorts> {
  placementRules: { createEditorBoardPlacementRules(): EditorBoardPlacementRules };
  breakView: { createEditorBreakCellView(deps: EditorBreakViewDeps): EditorBreakCellView };
  columnResize: {
    createEditorColumnResizeController(deps: EditorColumnResizeDeps): EditorColumnResizeController;
  };
  dropTarget: { createEditorDropTargetController(deps: EditorDropTargetDeps): EditorDropTargetController };
  gridResize: { createEditorGridResizeSession(deps: EditorGridResizeDeps): EditorGridResizeSession };
  tooltipData: { createEditorBlockTooltipData(deps: EditorBlockTooltipDataDeps): EditorBlockTooltipData };
  keyboard: { createEditorPanelKeyboardHandler(ports: KeyboardPorts): KeyboardHandler };
}

export interface EditorFoundationDeps<KeyboardPorts> {
  breakView: EditorBreakViewDeps;
  columnResize: EditorColumnResizeDeps;
  dropTarget: EditorDropTargetDeps;
  gridResize: EditorGridResizeDeps;
  tooltipData: EditorBlockTooltipDataDeps;
  keyboard: KeyboardPorts;
}

interface Components {
  placementRules: EditorBoardPlacementRules;
  breakView: EditorBreakCellView;
  columnResize: EditorColumnResizeController;
  dropTarget: EditorDropTargetController;
  gridResize: EditorGridResizeSession;
  tooltipData: EditorBlockTooltipData;
  keyboardHandler: KeyboardHandler;
}

/** Null while no level screen is open. */
export type EditorFoundationComponents = { readonly [Name in keyof Components]: Components[Name] | null };

/** Holds what the level screen mounts first, for one visit. */
export interface EditorBoardFoundationSession extends EditorFoundationComponents {
  /** Makes what is missing. */
  mount<KeyboardPorts>(
    modules: EditorFoundationModules<KeyboardPorts>,
    deps: EditorFoundationDeps<KeyboardPorts>,
  ): void;
  release(): void;
}

export function createEditorBoardFoundationSession(): EditorBoardFoundationSession {
  let held: Partial<Components> = {};
  return Object.freeze<EditorBoardFoundationSession>({
    mount(modules, deps) {
      held.placementRules ??= modules.placementRules.createEditorBoardPlacementRules();
      held.breakView ??= modules.breakView.createEditorBreakCellView(deps.breakView);
      held.columnResize ??= modules.columnResize.createEditorColumnResizeController(deps.columnResize);
      held.dropTarget ??= modules.dropTarget.createEditorDropTargetController(deps.dropTarget);
      held.gridResize ??= modules.gridResize.createEditorGridResizeSession(deps.gridResize);
      held.tooltipData ??= modules.tooltipData.createEditorBlockTooltipData(deps.tooltipData);
      held.keyboardHandler ??= modules.keyboard.createEditorPanelKeyboardHandler(deps.keyboard);
    },
    release() {
      held.breakView?.clear();
      held.gridResize?.release();
      held = {};
    },
    get placementRules() {
      return held.placementRules ?? null;
    },
    get breakView() {
      return held.breakView ?? null;
    },
    get columnResize() {
      return held.columnResize ?? null;
    },
    get dropTarget() {
      return held.dropTarget ?? null;
    },
    get gridResize() {
      return held.gridResize ?? null;
    },
    get tooltipData() {
      return held.tooltipData ?? null;
    },
    get keyboardHandler() {
      return held.keyboardHandler ?? null;
    },
  });
}
