/*
 * Assembles the editor's board surface from fixed limits and pure rules plus five groups of wired
 * functions. One set of actions is built from the api first and handed to the five groups, so
 * editing, modes, document, recents and dragging act through the same functions. What comes out is
 * one flat object, whose members mostly look up the current controllers when they are called.
 */
import {
  blocksMustNotTouch,
  cellHiddenRewardType,
  cellMysteryTargetType,
  clampEditorCols,
  editorCellType,
  isSecretPatternType,
  isStructuralObstacleType,
  sameEditorLevelId,
} from '../../../rules/authored-cell-rules';
import { secretFromGridCells, secretGridCells, valueForSave } from '../../document/cell-codec';
import {
  EDITOR_MAX_WORLD_LEVELS,
  EDITOR_MIN_PLACE_ROW,
  EDITOR_MIN_WORLD_LEVELS,
  EDITOR_NEW_WORLD_LEVELS,
  EDITOR_SECRET_MIN_ROW,
  EDITOR_SECRET_REWARD_ROW,
} from '../../document/limits';
import { editorLevelHasSecret } from '../level-secret';
import { createEditorBoardActions } from './actions';
import { type EditorDocumentWiring, wireEditorDocument } from './document-wiring';
import { type EditorDragWiring, wireEditorDrag } from './drag-wiring';
import { type EditorEditWiring, wireEditorEdits } from './edit-wiring';
import { type EditorModeWiring, wireEditorModes } from './mode-wiring';
import type { EditorBoardRuntimeApi } from './ports';
import { type EditorRecentsWiring, wireEditorRecents } from './recents-wiring';

/** Limits and pure rules, under the names by which the rest of the game asks for them. */
const BOARD_RULES = {
  EDITOR_MIN_WORLD_LEVELS,
  EDITOR_MAX_WORLD_LEVELS,
  EDITOR_NEW_WORLD_LEVELS,
  EDITOR_MIN_PLACE_ROW,
  EDITOR_SECRET_MIN_ROW,
  EDITOR_SECRET_REWARD_ROW,
  _editorCellType: editorCellType,
  _cellHiddenRewardType: cellHiddenRewardType,
  _cellMysteryTargetType: cellMysteryTargetType,
  _editorCellValueForSave: valueForSave,
  _editorSecretGridCells: secretGridCells,
  _editorSecretFromGridCells: secretFromGridCells,
  _sameEditorLevelId: sameEditorLevelId,
  _clampEditorCols: clampEditorCols,
  _editorIsStructuralObstacleType: isStructuralObstacleType,
  _editorBlocksMustNotTouch: blocksMustNotTouch,
  _editorIsSecretPatternType: isSecretPatternType,
  _editorLevelHasSecret: editorLevelHasSecret,
} as const;

/** Board editing as the rest of the editor reaches it. It outlives the visits; between them it answers neutrally. */
export type EditorBoardRuntimeComposition = typeof BOARD_RULES &
  EditorEditWiring &
  EditorModeWiring &
  EditorDocumentWiring &
  EditorRecentsWiring &
  EditorDragWiring;

/**
 * Needs to run only once for an api: the result holds lookups into it, so controllers that appear
 * or vanish later are picked up without composing again.
 */
export function createEditorBoardRuntimeComposition(
  api: EditorBoardRuntimeApi,
): EditorBoardRuntimeComposition {
  const actions = createEditorBoardActions(api);
  // Spreading copies top-level values once and lets a later group win if two groups share a name.
  // Getters that must stay live therefore sit inside nested objects, such as the state getters in
  // the deps, and a getter placed directly in a group's result would be frozen here.
  return {
    ...BOARD_RULES,
    ...wireEditorEdits(api, actions),
    ...wireEditorModes(api, actions),
    ...wireEditorDocument(api, actions),
    ...wireEditorRecents(api, actions),
    ...wireEditorDrag(api, actions),
  };
}
