import { memoryUsage } from 'node:process';
import { bench, describe } from 'vitest';
import { NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { BOARD_ROWS, MAX_BOARD_COLS } from '../../rules/board-tuning';
import { seededRandom } from '../../rules/seeded-random';
import { slotX, slotY } from '../../rules/slot-center';
import { drawnBoard, drawnCell } from './board-drawing.fixture';
import { createRulesBench } from './rules.fixture';

/** Rows at the top that stay free for the piece. */
const FREE_ROWS = 2;
const FRAME_MS = 1000 / 30;
const OPTIONS = { time: 500, warmupTime: 100 };

/** The largest board there is, filled up again before every turn. */
function fullBoard() {
  const random = seededRandom(1);
  const grid = drawnBoard(new Array(MAX_BOARD_COLS).fill('.').join(' '));

  function fillUp(): void {
    for (let row = FREE_ROWS; row < BOARD_ROWS; row++) {
      for (let col = 0; col < MAX_BOARD_COLS; col++) {
        if (grid[row][col]) continue;
        const neighbours = [grid[row - 1][col], grid[row + 1]?.[col], grid[row][col - 1], grid[row][col + 1]];
        const cell = drawnCell('a');
        cell.type = Math.floor(random() * NORMAL_BLOCK_COUNT);
        while (neighbours.some((neighbour) => neighbour?.type === cell.type)) {
          cell.type = (cell.type + 1) % NORMAL_BLOCK_COUNT;
        }
        cell.obj.position.set(slotX(col, MAX_BOARD_COLS), slotY(row), 0);
        grid[row][col] = cell;
      }
    }
  }

  const rules = createRulesBench({
    grid,
    random,
    // Every other piece links with the cell on which it lands.
    nextPiece() {
      const col = Math.floor(random() * MAX_BOARD_COLS);
      const below = grid[FREE_ROWS][col]?.type ?? 0;
      return { col, type: random() < 0.5 ? below : Math.floor(random() * NORMAL_BLOCK_COUNT) };
    },
  });
  fillUp();
  rules.spawnBlock();

  return {
    frame: () => rules.frame(FRAME_MS),
    /** From the fall of a piece until the board rests again. */
    playTurn(): void {
      rules.dropPiece();
      while (!rules.gameBoard.current || !rules.atRest()) rules.frame(FRAME_MS);
      for (let row = 0; row < FREE_ROWS; row++) grid[row].fill(null);
      fillUp();
    },
  };
}

/** What a frame leaves for the garbage collector, once the engine has optimised it. */
function bytesPerFrame(frame: () => void): number {
  const play = (frames: number) => {
    for (let count = 0; count < frames; count++) frame();
  };
  play(30_000);
  const rounds = Array.from({ length: 15 }, () => {
    const before = memoryUsage().heapUsed;
    play(200);
    return (memoryUsage().heapUsed - before) / 200;
  });
  // The middle one: a collection may have run during another.
  return Math.round(rounds.sort((one, other) => one - other)[7]);
}

describe(`a full board of ${MAX_BOARD_COLS} × ${BOARD_ROWS}`, () => {
  const played = fullBoard();
  bench('one turn', played.playTurn, OPTIONS);

  const idle = fullBoard();
  bench(`one idle frame, allocating ${bytesPerFrame(idle.frame)} bytes`, idle.frame, OPTIONS);
});
