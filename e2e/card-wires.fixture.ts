// Runs in the page, beside a whole game: small scenes in which a rule shows whether its card reaches it.
import type { GamePorts } from '../app/scripts/app/ports/game-ports';
import type { BoardCell } from '../app/scripts/game/board/types';
import { STEAMPUNK_GEAR_TURNS } from '../app/scripts/rules/block-catalog';
import { BLOCK_DEFS, blockIdToIndex } from '../app/scripts/rules/block-table';
import { BOARD_ROWS, LAVA_HEAT_INTERVAL_MS } from '../app/scripts/rules/board-tuning';

/**
 * Row numbers grow downwards, so the last row is the floor and `FLOOR - 1` lies directly on top of
 * it.
 */
const FLOOR = BOARD_ROWS - 1;
/**
 * Looked up at each call, not once at load, so this code can be put into the page before the game
 * exists.
 */
const game = (): GamePorts => window.QuorravelTest.game;
const at = (row: number, col: number) => game()._gameBoard.grid[row][col];

/**
 * Writes a block straight into the grid, with its object at the matching place in the scene, so no
 * fall or landing runs for it. A negative index marks a fixed obstacle, which needs the obstacle
 * factories. The cell is returned so that a scene can later ask about that very object.
 */
function put(row: number, col: number, id: string): BoardCell {
  const type = blockIdToIndex(id);
  const obj = type < 0 ? game().createFixedObstacleGroup(type) : game().createBlockGroup(type);
  const cell =
    type < 0
      ? game().createFixedObstacleCell(type, obj, { suppressAutomaticHiddenReward: true })
      : { type, obj };
  const { x, y } = game().cellPos(row, col);
  obj.position.set(x, y, 0);
  game().scene.add(obj);
  game()._gameBoard.grid[row][col] = cell;
  return cell;
}

/** A column, from the floor up. */
const stack = (col: number, ...ids: string[]): BoardCell[] =>
  ids.map((id, height) => put(FLOOR - height, col, id));

/**
 * Forces the type of the next piece and then spawns it by the game's usual way. The old piece has
 * to go first.
 */
function spawn(id: string): void {
  game().clearCurrent();
  game()._nextPieceChoices.setNextType(blockIdToIndex(id), false, {});
  game().spawnBlock();
}

/** Lets a piece fall by the game's own updater, from its slot's height. */
function land(id: string, row: number, col: number): void {
  spawn(id);
  const piece = game()._gameBoard.current!;
  // `vy` is set along with the row, because the fall goes on from that height and would otherwise
  // not start at the given slot.
  Object.assign(piece, { row, col, vy: game().cellPos(row, col).y });
  // The piece has landed once it is no longer the current one, whatever follows it. At 0.05
  // seconds a frame, the loop gives up after 5 seconds of play.
  for (let frame = 0; frame < 100 && game()._gameBoard.current === piece; frame++) game().updateFall(0.05);
}

function startJackpot() {
  const cascade = game()._newCascadeState();
  cascade.jackpotTargets.push({ targetType: blockIdToIndex('circle'), heldLinkScore: 0 });
  game()._maybeStartJackpotSequence(cascade, () => {});
  return game()._jackpotRuntimeState.round!;
}

/**
 * Counts the steps taken until the condition holds. It is tested before each step, so a condition
 * that holds at once gives 0, and one that never holds gives the limit. The step is told its
 * number from 0 on.
 */
function count(limit: number, isDone: () => boolean, step: (turn: number) => void): number {
  let turns = 0;
  while (turns < limit && !isDone()) step(turns++);
  return turns;
}

/**
 * All different, so that blocks laid or landed in this order are never twins of each other. Scenes
 * index it by turn or column, which must stay below 6.
 */
const SYMBOLS = ['circle', 'diamond', 'emerald', 'square', 'heart', 'cross'];

/**
 * Each scene boils a rule down to one number, so that plays with and without a card can be
 * compared. `satisfies` checks the signatures and still keeps the exact keys, from which `Scene`
 * is made.
 */
const scenes = {
  fallSpeed: () => game().normalFallCellsPerSecond(),
  pulsesToBurn() {
    stack(0, 'lava', 'circle');
    return count(
      20,
      () => !at(FLOOR - 1, 0),
      () => game()._updateLavaHeatTimer(LAVA_HEAT_INTERVAL_MS / 1000),
    );
  },
  blocksToBreakACrate() {
    const [crate] = stack(0, 'woodencrate');
    // Each piece is aimed one row above the one before: turn 0 at `FLOOR - 1`, turn 2 at `FLOOR -
    // 3`. The crate counts as broken when its square holds anything but the same cell object.
    return count(
      6,
      () => at(FLOOR, 0) !== crate,
      (turn) => land(SYMBOLS[turn], FLOOR - 1 - turn, 0),
    );
  },
  pointsHooked() {
    stack(0, 'diamond', 'hook');
    // The shield that a card has put into the first slot, if any.
    game()._useItem(0);
    game()._runProgress.score = 5000;
    // 300 ticks of 0.1 seconds make 30 seconds of stealing.
    for (let tick = 0; tick < 300; tick++) game()._updateHookStealTimers(0.1);
    // Points on their way to the hook count as well: with 4900 left and 20 pending, the answer is
    // 120.
    return 5000 - game()._runProgress.score + game()._hudAwards.pendingHookStealPoints;
  },
  gearTurns() {
    const [, block] = stack(0, 'steampunk_gear', 'triangle');
    // The pieces land on the floor from column 2 on, clear of the gear's column.
    for (let turn = 0; turn < STEAMPUNK_GEAR_TURNS; turn++) land(SYMBOLS[turn], FLOOR, turn + 2);
    return Number(Boolean(block._rotation || block._gearRotationPending));
  },
  statuesWoken() {
    const [statue] = stack(0, 'cursed_statue');
    land('circle', FLOOR - 1, 0);
    return Number(Boolean(statue._curseActive));
  },
  curseInterval: () => game()._cursedStatueCurseIntervalMs(),
  bricksAfterBlast() {
    stack(0, 'bomb');
    stack(1, 'brick');
    game().detonateBombCellByAnvil(FLOOR, 0);
    // A brick that is gone counts as 0, so a stronger blast gives a lower number.
    return at(FLOOR, 1)?.resistance ?? 0;
  },
  blastReach() {
    stack(0, 'bomb');
    for (let col = 1; col < 5; col++) stack(col, SYMBOLS[col]);
    game().detonateBombCellByAnvil(FLOOR, 0);
    // Counts the emptied squares: if columns 1 and 2 are cleared and 3 and 4 stand, the reach is
    // 2.
    return [1, 2, 3, 4].filter((col) => !at(FLOOR, col)).length;
  },
  columnsPushed() {
    // Uses the piece that `clearTable` has spawned. It is put on the floor with a heart right
    // beside it, so it moves a column only if the heart gives way.
    const piece = game()._gameBoard.current!;
    const { col } = piece;
    Object.assign(piece, { row: FLOOR, vy: game().cellPos(FLOOR, col).y });
    piece.obj.position.y = piece.vy;
    stack(col + 1, 'heart');
    game().moveRight();
    return piece.col - col;
  },
  deathsOnASkull() {
    stack(0, 'skull');
    land('circle', FLOOR - 1, 0);
    return Number(Boolean(game()._skullDeathSequence.getObject()));
  },
  points: () => game().scoreGainAmount(100),
  experience() {
    game()._xpState.value = 0;
    game()._addToXP(100);
    return game()._xpState.value;
  },
  piecesForetold: () => game()._cardState.lookaheadQueue.length,
  cardsOffered: () => game()._rollXPCards().length,
  reelSpeed: () => startJackpot().reels[0].speed,
  async reelTime() {
    const round = startJackpot();
    // The limit isn't set yet when the round begins, so this looks again at each animation frame.
    while (!round.reelTimeLimitMs) await new Promise(requestAnimationFrame);
    return round.reelTimeLimitMs;
  },
  luckyPieces() {
    // Luck stays out of a board that is nearly empty.
    for (let col = 0; col < 6; col++) {
      const { id } = BLOCK_DEFS[game().randomConfiguredStandardType()];
      stack(col, id, id);
    }
    let lucky = 0;
    for (let piece = 0; piece < 150; piece++) {
      // No piece gets to land, so all 150 are drawn over the same board.
      game().clearCurrent();
      game().spawnBlock();
      if (game()._gameBoard.current?.lucky) lucky++;
    }
    return lucky;
  },
} satisfies Record<string, () => number | Promise<number>>;

export type Scene = keyof typeof scenes;

/**
 * Undoes what an earlier scene may have left, as all of them share one running game: its
 * sequences, cards, items, grid and pending points. It ends with a fresh circle as the current
 * piece.
 */
function clearTable(): void {
  game()._skullDeathSequence.cancel();
  game()._cancelJackpotSequenceForExit();
  game()._runMode.running = true;
  game()._resetCards();
  game()._inventoryState.clear();
  game().clearCurrent();
  game().resetGrid();
  for (const cells of game()._gameBoard.grid) cells.fill(null);
  Object.assign(game()._boardLevelState, { hookShieldActive: false, resolvingCombo: null });
  game()._hudAwards.pendingHookStealPoints = 0;
  spawn('circle');
}

const cardTable = {
  /** Plays the scene on an empty board. */
  play(scene: Scene, cardId?: string): number | Promise<number> {
    clearTable();
    // Only after the clearing, which resets the cards, and before the scene sets anything up.
    if (cardId) game()._applyPracticeUpgradeCards([cardId], { admin: true });
    return scenes[scene]();
  },
  /** Lays a grown black hole into the lower left corner, and tells its square before a turn of the board and right after. */
  async turnWithBlackHole() {
    clearTable();
    put(FLOOR - 1, 0, 'black_hole')._blackHoleInitialSize = 2;
    const field = game()._blackHoleField;
    // Kept to be called and put back later. It is called without its object, so it must not depend
    // on `this`.
    const { syncCores } = field;
    // A copy, so that `before` keeps its numbers when the field changes its bounds.
    const square = () => ({ ...field.states()[0][1].bounds });
    syncCores();
    const before = square();
    // The field is asked before it adapts to the turned grid, and before the hole falls.
    const after = await new Promise((resolve) => {
      // Stands in for the field's method during the turn. The hole covers the lower left corner
      // until the grid is turned, so the first call that finds the corner empty comes just after.
      // Later calls to `resolve` change nothing.
      field.syncCores = () => {
        if (!at(FLOOR, 0)) resolve(square());
        syncCores();
      };
      game()._requestBoardFlip({ queue: true });
    });
    field.syncCores = syncCores;
    while (game()._boardFlipActive()) await new Promise(requestAnimationFrame);
    return { before, after, cols: game()._boardDimensions.cols };
  },
};

declare global {
  interface Window {
    cardTable: typeof cardTable;
  }
}
window.cardTable = cardTable;
