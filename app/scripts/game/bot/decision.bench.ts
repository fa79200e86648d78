/*
 * Measures how long the expert takes to choose a landing on a crowded board, once with one
 * upcoming piece and once with four. The board, missions and evaluation are built once for each
 * case, so the returned function times little besides the choice itself.
 */
import { bench, describe } from 'vitest';
import { NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { MAX_BOARD_COLS } from '../../rules/board-tuning';
import { seededRandom } from '../../rules/seeded-random';
import { drawnBoard, drawnCell } from '../board/board-drawing.fixture';
import { isLinkingCell } from '../board/matching/match-rules';
import type { Mission } from '../outcome/types';
import { createDemoBoardEvaluation } from './demo-board-evaluation';
import { chooseAdminBotTarget } from './target-choice';

/** The highest block of the heap. */
const HEAP_TOP = 6;

/** The widest board, half full, with every kind of mission. */
function createDecision(visiblePieces: number) {
  // A fixed seed gives both cases the same heap, and the same one on every run.
  const random = seededRandom(1);
  const grid = drawnBoard(new Array(MAX_BOARD_COLS).fill('.').join(' '));
  // Drawing from half of the normal types makes like blocks meet more often.
  const randomType = () => Math.floor(random() * (NORMAL_BLOCK_COUNT / 2));
  for (let col = 0; col < MAX_BOARD_COLS; col++) {
    // Rows count downwards, so each column starts between row 6 and row 9 and is filled to the
    // floor.
    for (let row = HEAP_TOP + Math.floor(random() * 4); row < grid.length; row++) {
      grid[row]![col] = { ...drawnCell('a'), type: randomType() };
    }
  }
  const missions = (['simple', 'double', 'triple', 'combo'] as const).map(
    (kind, _uid): Mission => ({ kind, comboSize: 3, count: 5, completed: 0, _uid }),
  );
  const upcoming = Array.from({ length: visiblePieces }, () => ({ type: randomType() }));
  const evaluation = createDemoBoardEvaluation({
    getGrid: () => grid,
    isMatchableCell: (row, col) => isLinkingCell(grid[row]?.[col]),
    random,
  });
  // The falling type is drawn anew in each iteration, so a single lucky or costly piece doesn't
  // decide the result.
  return () => {
    chooseAdminBotTarget({
      current: { type: randomType(), row: 0, col: 6 },
      grid,
      missions,
      level: 'expert',
      upcomingChoices: () => upcoming,
      opponentPressure: 0.5,
      rowsPerStep: 0.24,
      evaluation,
    });
  };
}

describe('the expert decides where a piece lands', () => {
  bench('with the next piece in sight', createDecision(1));
  bench('with all that the Oracle shows', createDecision(4));
});
