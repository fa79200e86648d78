/*
 * Finds the authored board of a level and hands it to the sketch renderer with a column count. The
 * board is looked up under either of two key forms, and a level without one is drawn from an empty
 * board.
 */
import type { AuthoredBoard, LevelEntry, WorldEntry } from '../../campaign/campaign-data-types';
import type { CommunityRuntimePorts } from '../visit-ports';

const DEFAULT_COLS = 8;

export interface PreviewedLevel extends LevelEntry {
  boardCols?: number;
  isPublic?: boolean;
}

/** A published world keeps its boards by level id, a run's record by world and level. */
export function onlineLevelCells({ cells = {}, worldId }: WorldEntry, { id }: LevelEntry): AuthoredBoard {
  // For level 7 of world w1 the key '7' is tried before 'w1:7'.
  const boards = [cells[`${id}`], cells[`${worldId}:${id}`]];
  return boards.find((board) => board && typeof board === 'object') ?? {};
}

export const onlineLevelSketchMarkup = (
  deps: Pick<CommunityRuntimePorts, 'levelSketchMarkup' | 'clampEditorCols'>,
  world: WorldEntry,
  level: PreviewedLevel,
  published: boolean,
): string =>
  deps.levelSketchMarkup({
    cells: onlineLevelCells(world, level),
    cols: deps.clampEditorCols(level.cols ?? level.boardCols ?? DEFAULT_COLS),
    published,
  });
