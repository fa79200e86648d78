/*
 * Checks how queued rewards enter the board, which of them stay queued, and when the falling piece
 * catches one on its way down. The session helper joins a drawn grid with the piece and level
 * state of a small bench, and replaces the remaining dependencies with fixed answers. A released
 * reward occupies its resting slot in the grid at once, while its object starts above the board.
 * Tests can therefore compare the grid with a second drawing straight after a release, without
 * playing frames.
 */
import { Object3D } from 'three';
import { describe, expect, it, vi } from 'vitest';
import {
  ANVIL_TYPE,
  BOMB_TYPE,
  HOURGLASS_TYPE,
  MISTERY_TYPE,
  POTION_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
} from '../../../rules/block-table';
import { slotX, slotY } from '../../../rules/slot-center';
import { drawnBoard, expectBoard } from '../board-drawing.fixture';
import { drawnBench } from '../drawn.fixture';
import type { BoardCell, SecretReward } from '../types';
import { sweptContact } from './falling-reward-contact';
import { createFallingRewardReleaseSession, type FallingRewardReleaseDeps } from './falling-reward-release';

/**
 * Builds the release session on its own drawn grid. Without `pieceCol` no piece is requested from
 * the bench; with it, a piece is made and then moved to that column.
 */
function session(
  drawing: string,
  deps: Partial<FallingRewardReleaseDeps> = {},
  pieceCol: number | null = null,
) {
  const grid = drawnBoard(drawing);
  // The bench is a one-column board of its own that lends its piece and level state. The rewards
  // land in `grid`, not in the bench's grid.
  const { gameBoard, boardLevelState } = drawnBench('.', pieceCol === null ? {} : { piece: 'a' });
  // This changes the logical column but not the piece's object, so a test that depends on drawn
  // positions has to place the object itself.
  if (gameBoard.current) gameBoard.current.col = pieceCol as number;
  const nothing = () => {};
  const rewards = createFallingRewardReleaseSession({
    grid: () => grid,
    rows: 14,
    cols: () => grid[0].length,
    levelState: boardLevelState,
    current: () => gameBoard.current,
    currentY: () => gameBoard.current?.vy ?? 0,
    boardGravitySettledReady: () => true,
    boardBusy: () => false,
    isDeathmatchOrInferno: () => true,
    levelCompletePendingCascade: () => false,
    levelAdvancePending: () => false,
    secretGogglesAvailable: () => true,
    potionAvailable: () => true,
    unlimitedTime: () => true,
    // A random item block resolves to a potion here, which is why the drawings show `Po` for it.
    sharedRandomItemType: () => POTION_TYPE,
    resolveRandomInitialCell: () => 0,
    createBlockGroup: () => new Object3D(),
    addToScene: nothing,
    cellPos: (row, col) => ({ x: slotX(col, grid[0].length), y: slotY(row) }),
    // `kind`, `obj` and `fixed` follow the spread, so they win over the same fields in `details`.
    createFixedObstacleCell: (_type, obj, details) => ({ ...details, kind: 'steel', obj, fixed: false }),
    applyHiddenRewardToBlockCell: (cell) => cell,
    cellMysteryTargetType: () => null,
    randomMysteryRevealType: () => 0,
    syncBrickRewardOverlay: nothing,
    reserveUniqueHiddenRewardType: nothing,
    markGravityLanding: nothing,
    markMotion: nothing,
    addAnvilFallStrength: (anvil, rows) => {
      anvil.anvilStrength = (anvil.anvilStrength ?? 0) + rows;
    },
    collectBoardItemAt: () => true,
    // The two answers reveal which speed value was asked for: 55 gives 161 ms a row, or 1000 / 161
    // ≈ 6.21 rows a second, while another value gives 145 ms, about 6.90.
    fallSpeedValueToFallMs: (value) => (value === 55 ? 161 : 145),
    // Zero makes random picks repeatable. The spread of `deps` comes last, so a test can replace
    // this or another default.
    random: () => 0,
    ...deps,
  });
  // Replaces the queue, releases once and returns how many rewards are still waiting. The list is
  // read again from the level state, because the release may have put a new array there.
  const release = (...pending: SecretReward[]) => {
    boardLevelState.secretState.pendingRewards = pending;
    rewards.releaseSecretRewards();
    return boardLevelState.secretState.pendingRewards.length;
  };
  return { rewards, grid, release, gameBoard, levelState: boardLevelState };
}

describe('the rewards of a secret', () => {
  it('fall into their columns from above the board', () => {
    const { grid, release } = session('. a .');
    expect(
      release(
        { col: 1, type: POTION_TYPE },
        { col: 2, type: RANDOM_ITEM_BLOCK_TYPE },
        { col: 0, type: STEEL_BLOCK_TYPE },
      ),
    ).toBe(0);
    // The potion comes to rest on the `a`, in row 12. The steel block and the resolved random item
    // reach the bottom row.
    expectBoard(grid, '.  Po .\n=! a  Po');
    expect(grid[12][1]?._secretRewardFallCellsPerSecond).toBeCloseTo(6.21, 2);
    // The slot is row 12, but the object still stands one row above the top of the board.
    expect(grid[12][1]?.obj.position.y).toBe(slotY(-1));
  });

  it('keep clear of the piece, unless it can catch them', () => {
    const { grid, release } = session('. . .', {}, 1);
    // Both rewards aim at the piece's column. The potion may fall there because it can be caught;
    // the bomb stays queued.
    expect(release({ col: 1, type: POTION_TYPE }, { col: 1, type: BOMB_TYPE })).toBe(1);
    expectBoard(grid, '.  Po .');
  });

  it('wait for a free column, and go when the level has no use for them', () => {
    // Column 0 is filled in all 14 rows and column 1 is empty. The bomb has no slot and waits,
    // while the hourglass under unlimited time and the unavailable potion leave the queue, so one
    // remains.
    const { release } = session(new Array(14).fill('a .').join('\n'), { potionAvailable: () => false });
    const waiting = release(
      { col: 0, type: BOMB_TYPE },
      { col: 1, type: HOURGLASS_TYPE },
      { col: 1, type: POTION_TYPE },
    );
    expect(waiting).toBe(1);
  });

  it('stay on a board that has become narrower than the level', () => {
    const { grid, release } = session('. . .');
    // Column 3 lies outside a three-column grid, and the reward lands in column 2 instead. The
    // length check matters because writing to index 3 would silently widen the row.
    release({ col: 0, type: POTION_TYPE }, { col: 3, type: POTION_TYPE });
    expectBoard(grid, 'Po . Po');
    expect(grid[13]).toHaveLength(3);
  });

  it('let a card see into a mystery block while it falls', () => {
    const seen: BoardCell[] = [];
    const { release } = session('.', {
      cellMysteryTargetType: () => BOMB_TYPE,
      // The copy keeps the cell as it was at the moment of the call, so later changes to it cannot
      // alter what is compared.
      syncBrickRewardOverlay: (cell) => void seen.push({ ...cell }),
    });
    release({ col: 0, type: MISTERY_TYPE });
    expect(seen).toMatchObject([{ type: MISTERY_TYPE, mysteryTargetType: BOMB_TYPE }]);
  });

  it('make an anvil as strong as it falls deep', () => {
    const { grid, release } = session('a');
    release({ col: 0, type: ANVIL_TYPE });
    expect(grid[12][0]).toMatchObject({ kind: 'anvil', anvilStrength: 14 });
  });
});

describe('the rewards of large links', () => {
  it('fall far from the piece while there is room', () => {
    const { rewards, grid, levelState } = session('. . . . . . . .', {}, 0);
    // A queue entry may be a bare type or an object that also names a card. With the piece in
    // column 0 the rewards skip the neighbouring column 1 and take 2 and 3, and the card id ends
    // up on the second.
    (levelState.pendingDeathmatchTripleRewards as unknown[]).push(POTION_TYPE, {
      type: POTION_TYPE,
      cardId: 'ward',
    });
    expect(rewards.releaseDeathmatchTripleRewards()).toBe(true);
    expectBoard(grid, '.  .  Po Po .  .  .  .');
    expect(grid[13][3]?._infernoCardId).toBe('ward');
  });

  it('wait when the columns run out', () => {
    const { rewards, levelState } = session('. . .');
    // Four rewards meet three columns. One release uses a column once, so the fourth entry stays
    // for a later call.
    (levelState.pendingDeathmatchTripleRewards as unknown[]).push(1, 1, 1, 1);
    rewards.releaseDeathmatchTripleRewards();
    expect(levelState.pendingDeathmatchTripleRewards).toHaveLength(1);
  });
});

describe('catching a falling reward', () => {
  const at = (x: number, y: number) => ({ x, y });

  it.each([
    ['standing side by side', at(0, 0), at(0, 0), at(0.5, 0), at(0.5, 0), true],
    ['standing apart', at(0, 0), at(0, 0), at(1, 0), at(1, 0), false],
    ['passing through each other', at(0, 3), at(0, -3), at(0, 0), at(0, 0), true],
    ['passing at different times', at(0, 3), at(0, -3), at(-4, 2), at(4, 2), false],
  ])('%s', (_case, rewardFrom, rewardTo, playerFrom, playerTo, touches) => {
    // Both paths are covered in the same span of time, so crossing lines are not enough. In the
    // last case they cross at (0, 2), but the reward is there after 1/6 of the span and the player
    // after 1/2; they come no closer than 1.6.
    expect(sweptContact(rewardFrom, rewardTo, playerFrom, playerTo)).toBe(touches);
  });

  it('follows the piece from frame to frame', () => {
    const collectBoardItemAt = vi.fn(() => true);
    const { rewards, grid, gameBoard } = session('Po . . .', { collectBoardItemAt }, 2);
    const potion = grid[13][0] as BoardCell;
    potion._secretRewardFallCellsPerSecond = 6;
    potion.obj.position.set(0, 6.5, 0);
    const piece = gameBoard.current!;
    piece.obj.position.set(3, 6.5, 0);
    // The first call finds the piece 3 to the side. The session must remember that place for the
    // next call to have a path to test.
    expect(rewards.collectFallingReward(13, 0, potion, at(0, 6.6))).toBe(false);
    // Now the piece is 3 away on the other side. Neither end position touches the potion; the path
    // between them does.
    piece.obj.position.x = -3;
    expect(rewards.collectFallingReward(13, 0, potion, at(0, 6.6))).toBe(true);
    expect(collectBoardItemAt).toHaveBeenCalledWith(13, 0, { touchConfirmed: true });
  });
});

it('a cascade waits for a falling block, but for an item only with a jackpot to come', () => {
  const { rewards, grid } = session('Po b');
  const cascade = drawnBench('.').cascades.newState();
  grid[13][0]!._secretRewardFallCellsPerSecond = 6;
  // The falling potion alone does not hold up a cascade, until a jackpot target is pending.
  expect(rewards.needsResolution(cascade)).toBe(false);
  expect(rewards.needsResolution({ ...cascade, jackpotTargets: [0] })).toBe(true);
  // A falling ordinary block is reason enough to wait, even when no cascade is passed.
  grid[13][1]!._secretRewardFallCellsPerSecond = 6;
  expect(rewards.needsResolution()).toBe(true);
});
