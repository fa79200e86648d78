/*
 * Keeps the board-related controllers of one visit in named places on a frozen object, and empties
 * them together through one `release`.
 */
import type { EditorBoardDocument } from '../document/board-document';
import type { EditorBoardHistory } from '../document/history';
import type { EditorBoardPlacementController } from '../drag/placement-controller';
import type { EditorGridCellView } from '../grid/cell-view';
import type { EditorLevelOperations } from '../levels/operations';
import type { EditorLevelSuccessBadges } from '../levels/success-badges';
import type { EditorRandomPreviews } from '../palette/random-previews';
import { createNamedPlaces, type NamedPlaces } from './named-places';

interface BoardControllers {
  boardDocument: EditorBoardDocument;
  placement: EditorBoardPlacementController;
  boardHistory: EditorBoardHistory;
  gridCellView: EditorGridCellView;
  levelOperations: EditorLevelOperations;
  randomPreviews: EditorRandomPreviews;
  levelSuccessBadges: EditorLevelSuccessBadges;
}

/** Holds what works on the open world's boards and levels, for one visit of the level screen. */
export interface EditorLevelBoardControllers extends NamedPlaces<BoardControllers> {
  release(): void;
}

/**
 * The literal names serve twice, to create the places and to empty them. A controller added to
 * `BoardControllers` needs its name here too, or `release` passes it by.
 */
const NAMES = [
  'boardDocument',
  'placement',
  'boardHistory',
  'gridCellView',
  'levelOperations',
  'randomPreviews',
  'levelSuccessBadges',
] as const;

export function createEditorLevelBoardControllers(): EditorLevelBoardControllers {
  const { places, empty } = createNamedPlaces<BoardControllers>(NAMES, 'board controller');
  return Object.freeze(
    Object.assign(places, {
      release() {
        // The history must be released before the loop empties its place, after which it can no
        // longer be reached here. `?.` covers a visit that ended before a history was put there.
        places.boardHistory?.release();
        for (const name of NAMES) empty(name);
      },
    }),
  );
}
