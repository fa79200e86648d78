import type { EditorDragState } from '../drag/types';

export interface EditorInteractionFields extends EditorDragState {
  readOnly: boolean;
  visibleCols: number;
  /** The world was opened from the administrators' moderation list. */
  adminWriteMode: boolean;
  /** An administrator who supervises a public world has switched editing on. */
  moderationEditing: boolean;
}

/** The passing input and view flags of one visit to the level screen. */
export interface EditorInteractionState extends EditorInteractionFields {
  release(): void;
}

/** The flags before, between and after visits. */
export const restingInteraction = (): EditorInteractionFields => ({
  readOnly: false,
  dragFromGrid: false,
  lastDraggedBlock: null,
  lastDraggedDetails: null,
  brickColorByType: Object.create(null),
  recentSuppressClickUntil: 0,
  dragSourceCell: null,
  draggingHiddenReward: false,
  dropWasHandled: false,
  visibleCols: 8,
  adminWriteMode: false,
  moderationEditing: false,
});

export function createEditorInteractionState(): EditorInteractionState {
  const state: EditorInteractionState = {
    ...restingInteraction(),
    release: () => void Object.assign(state, restingInteraction()),
  };
  return state;
}
