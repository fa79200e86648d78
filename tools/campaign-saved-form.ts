// The editor spells out what the level sources leave unsaid: which obstacles stand on others, and what two players
// get. Shipped worlds come that way already, so that opening and saving one changes nothing.
import { createEditorBoardDocumentController } from '../app/scripts/editor/document/board-document.ts';
import { levelsOf } from '../app/scripts/editor/document/records.ts';
import type { EditorCells, EditorWorld } from '../app/scripts/editor/document/types.ts';
import { ensureWorldMissionModes, missionsOf } from '../app/scripts/editor/missions/level-lists.ts';
import type { Campaign } from './campaign-types.ts';

/** The same data, as the editor reads it. */
interface Design {
  worlds: EditorWorld[];
  cells: EditorCells;
}

function saveInPlace(world: EditorWorld, cells: EditorCells, official: boolean): void {
  const boards = createEditorBoardDocumentController({
    documentSession: {
      currentWorld: ensureWorldMissionModes(world),
      cells: Object.fromEntries(levelsOf(world).map(({ id }) => [id, cells[`${world.id}:${id}`]])),
    },
    campaignMode: () => official,
    editScope: () => 'single',
    missionArray: missionsOf,
    currentLevelKey: () => null,
    isSecretMode: () => false,
  });
  boards.pruneToLevelCols();
  boards.normalizeForSave();
  // A save takes its snapshot last, and that marks a stacked black hole again.
  boards.recomputeObstacleGravity();
}

/** A copy as the editor would store it. Only official worlds have a design for two. */
export function inSavedForm(source: Campaign, { official }: { official: boolean }): Campaign {
  const copy: Campaign & Design = JSON.parse(JSON.stringify(source));
  const { worlds, cells }: Design = copy;
  for (const world of worlds) saveInPlace(world, cells, official);
  return copy;
}
