/*
 * Holds only types: the contract between the level screen and the modules for dragging missions
 * and for the mission wizard. The screen passes MissionDragOptions to createEditorMissionDrag and
 * steers the MissionDrag it gets back, which returns to the editor through callbacks such as
 * syncMissionChip and markDirty.
 */
import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { MissionReader } from '../document/types';

/**
 * One entry of the list a MissionReader returns, so it follows that reader's type without being
 * declared twice.
 */
export type ChipMission = ReturnType<MissionReader>[number];

export interface MissionDragOptions
  extends Pick<LogicalViewport, 'rectToRenderedBodyRect' | 'clientToRenderedBodyPoint'> {
  document: Document;
  window: Window;
  dragInsertBeforeElement(
    container: Element,
    selector: string,
    y: number,
    ignored?: readonly Element[],
  ): Element | null;
  setDragBoxSize(element: HTMLElement, width: number, height: number): void;
  syncMissionChip(chip: HTMLElement, mission: ChipMission): void;
  missionFromChip(chip: HTMLElement): ChipMission;
  isReadOnly(): boolean;
  markDirty(): void;
}

export interface MissionDrag {
  start(event: PointerEvent, list: HTMLElement, chip: HTMLElement, handle: HTMLElement): void;
  source(): HTMLElement | null;
  clearDropMarkers(): void;
  moveImage(x: number, y: number): void;
  updatePlaceholder(list: HTMLElement, y: number): void;
  movePlaceholder(target: HTMLElement, before: boolean): void;
  /**
   * Unlike destroy, this is the ending that records the drag; the answer is a plain yes or no.
   */
  commit(): boolean;
  /** Ends a drag without recording it. Answers whether there was one. */
  destroy(): boolean;
}

/** What the level screen needs of the missions' modules. */
export interface MissionTools<WizardDeps> {
  mountMissionWizardView(document: Document): unknown;
  releaseMissionWizardView(document: Document): void;
  installMissionWizard(deps: WizardDeps): { close(): void; destroy(): void };
  createEditorMissionDrag(options: MissionDragOptions): MissionDrag;
}
