/*
 * Connects the level screen's two drags, one of the level tree and one of the mission chips, to
 * the panel's view session, which hands them out under the keys 'tree' and 'mission'. The chip
 * view gets its ports from here: a press goes through ensureDrag, and the other drag ports ask for
 * the drag afresh at each call. In the other direction the mission drag reaches the chip view
 * through syncMissionChip. Neither side holds the other directly, so either may be absent.
 */
import { extendPorts } from '../../runtime/extend-ports';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { EditorTreeDrag, EditorTreeDragPorts } from '../levels/tree-drag';
import type { OpenMissionWizard } from '../missions/wizard/dialog';
import type { MissionDrag, MissionDragOptions } from './mission-tools';
import type { EditorPanelViewSession } from './panel-view-session';

/**
 * syncMissionChip is taken out of the options because the runtime makes it itself from
 * missionChipView.
 */
export interface EditorPanelDragRuntimeDeps<ChipPorts>
  extends EditorTreeDragPorts,
    Omit<MissionDragOptions, 'syncMissionChip'> {
  window: RuntimeWindow;
  panelViewSession: Pick<EditorPanelViewSession, 'ensureDrag' | 'drag' | 'releaseDrag'>;
  /** Absent while the level screen has no chips. */
  missionChipView(): { sync: MissionDragOptions['syncMissionChip'] } | null | undefined;
  /** The chip view's other ports; they reach it as they are. */
  chipPorts: ChipPorts;
}

/** What the mission chips ask of their drag and of the wizard. Without either, nothing happens. */
export interface ChipDragPorts {
  dragSource: MissionDrag['source'];
  clearDropMarkers: MissionDrag['clearDropMarkers'];
  moveDragImage: MissionDrag['moveImage'];
  updateDragPlaceholder: MissionDrag['updatePlaceholder'];
  moveDragPlaceholder: MissionDrag['movePlaceholder'];
  commitDrag: MissionDrag['commit'];
  startPointerDrag: MissionDrag['start'];
  openMissionWizard: OpenMissionWizard;
}

/** Makes the level screen's two drags when they are first needed. */
export interface EditorPanelDragRuntime<ChipPorts> {
  ensureTree(): EditorTreeDrag | null;
  startTree: EditorTreeDrag['start'];
  releaseTree(): boolean;
  /** The drag of the mission chips. */
  ensure(): MissionDrag | null;
  release(): boolean;
  /**
   * A chip port that shares its name with one in ChipDragPorts has the type given there, not its
   * own.
   */
  chipViewDeps: Omit<ChipPorts, keyof ChipDragPorts> & ChipDragPorts;
}

export function createEditorPanelDragRuntime<ChipPorts extends object>(
  deps: EditorPanelDragRuntimeDeps<ChipPorts>,
): EditorPanelDragRuntime<ChipPorts> {
  // Looks the chip view up at each call, so the drag never keeps a view that has been replaced;
  // without a view the sync is skipped.
  const syncMissionChip: MissionDragOptions['syncMissionChip'] = (chip, mission) =>
    deps.missionChipView()?.sync(chip, mission);
  const ensureTree = () => deps.panelViewSession.ensureDrag('tree', deps);
  const ensure = () => deps.panelViewSession.ensureDrag('mission', extendPorts(deps, { syncMissionChip }));
  // Uses drag, not ensureDrag: moving, marking or committing makes no sense for a drag that no
  // press has started.
  const chipDrag = () => deps.panelViewSession.drag('mission');

  const chipDragPorts: ChipDragPorts = {
    dragSource: () => chipDrag()?.source() ?? null,
    clearDropMarkers: () => chipDrag()?.clearDropMarkers(),
    moveDragImage: (x, y) => chipDrag()?.moveImage(x, y),
    updateDragPlaceholder: (list, y) => chipDrag()?.updatePlaceholder(list, y),
    moveDragPlaceholder: (target, before) => chipDrag()?.movePlaceholder(target, before),
    commitDrag: () => chipDrag()?.commit() ?? false,
    // The one chip port that goes through ensure, as a press may come before there is a drag. If
    // ensure answers null, the press does nothing.
    startPointerDrag: (...press) => ensure()?.start(...press),
    // Read from the window at the moment of the request, so the wizard can be installed after this
    // runtime is made.
    openMissionWizard: (...request) => deps.window._openMissionWizard?.(...request),
  };

  return {
    ensureTree,
    startTree: (...press) => ensureTree()?.start(...press),
    releaseTree: () => deps.panelViewSession.releaseDrag('tree'),
    ensure,
    release: () => deps.panelViewSession.releaseDrag('mission'),
    chipViewDeps: extendPorts(deps.chipPorts, chipDragPorts),
  };
}
