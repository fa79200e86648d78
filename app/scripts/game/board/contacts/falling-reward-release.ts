/*
 * Drops rewards onto the board from above: those of a found level secret and those of large links.
 * Both wait in lists of the level state until the board is settled, then become cells that take
 * their resting slot in the grid at once while the scene object is still above the board. The fall
 * speed stored on such a cell marks it as falling, and `needsResolution` uses that to hold the
 * cascade open. During the fall `collectFallingReward` compares the paths of reward and piece,
 * starting from the player sample stored at release.
 */
import {
  ANVIL_TYPE,
  isBoardCollectibleType,
  isFixedEditorBlockType,
  isHourglassType,
  isRandomEditorBlockType,
  MISTERY_TYPE,
  PORTAL_TYPE,
  POTION_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  SECRET_GOGGLES_TYPE,
} from '../../../rules/block-table';
import type { FallingPiece } from '../../piece/types';
import { chainsOf } from '../matching/joined-chains';
import type {
  BlockType,
  BoardCell,
  BoardLevelState,
  CascadeState,
  GravityBlocker,
  Grid,
  SceneObject,
  ScenePoint,
  SecretReward,
} from '../types';
import { sweptContact } from './falling-reward-contact';

/** Speeds of the fall scale between which a reward falls. */
const SLOWEST_FALL_VALUE = 55;
const FASTEST_FALL_VALUE = 60;

type CellDetails = Record<string, unknown>;

/**
 * A position of the falling piece together with its scene object. The object tells whether two
 * samples belong to the same piece, since only then do they form a path.
 */
interface PlayerSample extends ScenePoint {
  obj: SceneObject;
}

export interface FallingRewardReleaseDeps {
  grid(): Grid;
  rows: number;
  cols(): number;
  levelState: Pick<
    BoardLevelState,
    'secretState' | 'pendingDeathmatchTripleRewards' | 'lastPlacedCol' | 'nextPortalSeq'
  >;
  current(): FallingPiece | null;
  currentY(): number;

  boardGravitySettledReady(): boolean;
  /** Whether an earthquake, reveal, transform, gear match or closing portal is still to change the board. */
  boardBusy(): boolean;
  isDeathmatchOrInferno(): boolean;
  /** Whether the end of the level waits for the cascade. */
  levelCompletePendingCascade(): boolean;
  /** Whether the next level is already planned. */
  levelAdvancePending(): boolean;

  secretGogglesAvailable(): boolean;
  potionAvailable(): boolean;
  unlimitedTime(): boolean;

  /** Draws an item from the random stream that all players of a match share. */
  sharedRandomItemType(eventName: string): BlockType;
  resolveRandomInitialCell(type: BlockType, row: number, col: number): BlockType;
  createBlockGroup(type: BlockType): SceneObject;
  addToScene(obj: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  createFixedObstacleCell(type: BlockType, obj: SceneObject, details: CellDetails): BoardCell;
  applyHiddenRewardToBlockCell(cell: BoardCell, details: CellDetails): BoardCell;
  /** The mystery target that an authored value names. */
  cellMysteryTargetType(value: unknown): BlockType | null | undefined;
  randomMysteryRevealType(): BlockType;
  /** Shows what is inside to a player whose card sees it. */
  syncBrickRewardOverlay(cell: BoardCell): void;
  reserveUniqueHiddenRewardType(type: BlockType): void;

  markGravityLanding(cell: BoardCell, row: number, col: number): void;
  markMotion(): void;
  addAnvilFallStrength(anvil: BoardCell, rows: number): void;
  collectBoardItemAt(row: number, col: number, options: { touchConfirmed: boolean }): boolean;
  fallSpeedValueToFallMs(value: number): number;
  random(): number;
}

export interface FallingRewardReleaseSession {
  /** Lets the rewards of a found level secret fall. True when one was released. */
  releaseSecretRewards(blockers?: readonly GravityBlocker[]): boolean;
  /** Lets the rewards of large links fall. True when one was released. */
  releaseDeathmatchTripleRewards(): boolean;
  sweptContact: typeof sweptContact;
  /** Whether the cascade must not end yet. */
  needsResolution(cascadeState?: CascadeState | null): boolean;
  /** Lets the falling piece catch a reward that fell from `from` in this frame. True when it was collected. */
  collectFallingReward(row: number, col: number, cell: BoardCell, from: ScenePoint): boolean;
}

/**
 * Null has to be ruled out by hand, because its `typeof` is also 'object'.
 */
const isRecord = (value: unknown): value is CellDetails => typeof value === 'object' && value !== null;

export function createFallingRewardReleaseSession(
  deps: FallingRewardReleaseDeps,
): FallingRewardReleaseSession {
  const boardReady = () => deps.boardGravitySettledReady() && !deps.boardBusy();

  // Goggles, potions and hourglasses can be pointless in a given level or mode; everything else
  // counts as useful.
  function isUsefulHere(type: BlockType): boolean {
    if (type === SECRET_GOGGLES_TYPE) return deps.secretGogglesAvailable();
    if (type === POTION_TYPE) return deps.potionAvailable();
    return !isHourglassType(type) || !deps.unlimitedTime();
  }

  // The height comes from `currentY`, not from the scene object. Without a falling piece there is
  // no sample.
  function playerSample(): PlayerSample | null {
    const piece = deps.current();
    return piece ? { obj: piece.obj, x: piece.obj.position.x, y: deps.currentY() } : null;
  }

  /** The scene object waits right above the board. */
  function makeSceneObject(type: BlockType, col: number): SceneObject {
    const obj = deps.createBlockGroup(type);
    const above = deps.cellPos(-1, col);
    obj.position.set(above.x, above.y, above.z ?? 0);
    deps.addToScene(obj);
    return obj;
  }

  /** Puts the cell into its slot in the grid; the gravity view then brings it down at its own speed. */
  function letFall(cell: BoardCell, row: number, col: number): void {
    // Turns milliseconds per cell into cells per second. If the two ends were 100 ms and 80 ms,
    // the speeds would be 10 and 12.5, and a random number of 0.5 would give 11.25.
    const slowest = 1000 / deps.fallSpeedValueToFallMs(SLOWEST_FALL_VALUE);
    const fastest = 1000 / deps.fallSpeedValueToFallMs(FASTEST_FALL_VALUE);
    cell._secretRewardFallCellsPerSecond = slowest + deps.random() * (fastest - slowest);
    // The sample taken at release is where the piece's path starts in the first contact check.
    cell._secretRewardPlayerSample = playerSample();
    // From here on the slot is taken, so later rewards in this column come to rest above it,
    // although nothing is seen there yet.
    deps.grid()[row][col] = cell;
    deps.markGravityLanding(cell, row, col);
  }

  // Row 0 itself is not checked, so the caller must know that it is free. The search stops above
  // the first filled or blocked row; an empty column of 14 rows gives row 13.
  function restingRow(col: number, isBlocked: (row: number) => boolean): number {
    const grid = deps.grid();
    let row = 0;
    while (row + 1 < deps.rows && !grid[row + 1][col] && !isBlocked(row + 1)) row++;
    return row;
  }

  // The random item comes from the shared stream. Other placeholders are resolved as if they stood
  // in row 0 of their column, not where they will land.
  function resolveType(type: BlockType, col: number): BlockType {
    if (type === RANDOM_ITEM_BLOCK_TYPE) return deps.sharedRandomItemType('secret-random-item');
    return isRandomEditorBlockType(type) ? deps.resolveRandomInitialCell(type, 0, col) : type;
  }

  function makeRewardCell(type: BlockType, obj: SceneObject, value: unknown): BoardCell {
    // The authored type is taken out because it may still name a placeholder; the resolved type is
    // the one that counts.
    const { type: _authoredType, ...details } = isRecord(value) ? value : {};
    if (isFixedEditorBlockType(type)) {
      // Gravity comes last so that it overrides an authored value: even a normally fixed obstacle
      // has to fall here.
      return deps.createFixedObstacleCell(type, obj, { ...details, gravity: true });
    }
    const cell = deps.applyHiddenRewardToBlockCell({ type, obj, kind: 'block' }, details);
    if (type === MISTERY_TYPE) {
      // The authored target wins; a random one fills in for null or undefined. The overlay is
      // synced afterwards because it shows that target.
      cell.mysteryTargetType = deps.cellMysteryTargetType(value) ?? deps.randomMysteryRevealType();
      deps.syncBrickRewardOverlay(cell);
    }
    if (type === PORTAL_TYPE) cell.portalSeq = deps.levelState.nextPortalSeq();
    if (type === ANVIL_TYPE) {
      cell.kind = 'anvil';
      cell.anvilStrength = 1;
    }
    return cell;
  }

  // A filled top slot holds back everything. Items may share the column with the piece, while
  // other rewards wait until the piece is in another column and no blocker sits in the top row.
  function mustWait({ type, col }: SecretReward, blockers: readonly GravityBlocker[]): boolean {
    if (deps.grid()[0][col]) return true;
    if (isBoardCollectibleType(type)) return false;
    return deps.current()?.col === col || blockers.some((slot) => slot.row === 0 && slot.col === col);
  }

  function releaseSecretReward(
    reward: SecretReward,
    type: BlockType,
    blockers: readonly GravityBlocker[],
  ): void {
    const { col } = reward;
    const cell = makeRewardCell(type, makeSceneObject(type, col), reward.value);
    // The piece passes items and catches them; anything else must stay clear of it.
    const passesPiece = isBoardCollectibleType(type);
    const row = restingRow(
      col,
      (next) => !passesPiece && blockers.some((slot) => slot.row === next && slot.col === col),
    );
    letFall(cell, row, col);
    // The fall begins above the board, so an anvil that comes to rest in row 5 has fallen 6 rows.
    if (cell.kind === 'anvil') deps.addAnvilFallStrength(cell, row + 1);
    deps.reserveUniqueHiddenRewardType(type);
  }

  /** Free columns far enough from the player, or any when there are none. */
  function fairColumns(free: readonly number[]): readonly number[] {
    // Without a piece the column of the last landing stands in for the player; a negative one
    // means there is none to keep away from.
    const playerCol = deps.current()?.col ?? deps.levelState.lastPlacedCol;
    if (playerCol < 0) return free;
    // A third of the board, but at least 2 columns. With 9 columns the distance is 3, so a player
    // in column 4 leaves columns 0, 1, 7 and 8.
    const distance = Math.max(2, Math.floor(deps.cols() / 3));
    const far = free.filter((col) => Math.abs(col - playerCol) >= distance);
    return far.length > 0 ? far : free;
  }

  function releaseDeathmatchReward(reward: unknown, col: number): void {
    // A pending reward is either a record with a type and perhaps a card, or the bare type itself.
    const { type, cardId } = (isRecord(reward) ? reward : { type: reward }) as {
      type: BlockType;
      cardId?: string;
    };
    const cell: BoardCell = {
      type,
      obj: makeSceneObject(type, col),
      kind: 'block',
      _deathmatchTripleReward: true,
    };
    if (cardId) cell._infernoCardId = cardId;
    // Nothing but filled slots stops these rewards; the falling piece is not treated as an
    // obstacle.
    letFall(
      cell,
      restingRow(col, () => false),
      col,
    );
  }

  function isFalling(matches: (cell: BoardCell) => boolean): boolean {
    return deps
      .grid()
      .some((cells) =>
        cells.some((cell) => Boolean(cell?._secretRewardFallCellsPerSecond) && matches(cell!)),
      );
  }

  return {
    // Each pending reward has one of three fates: released, kept waiting, or dropped because it is
    // of no use here. While the board is not ready the list stays untouched.
    releaseSecretRewards(blockers = []) {
      const { secretState } = deps.levelState;
      if (secretState.pendingRewards.length === 0 || !boardReady()) return false;
      let released = false;
      const waiting: SecretReward[] = [];
      for (const pending of secretState.pendingRewards) {
        // The board may have lost the column since the level was made.
        const reward = { ...pending, col: Math.min(pending.col, deps.cols() - 1) };
        // Skipped without joining `waiting`, so a useless reward is gone for good and cannot hold
        // up the list.
        if (!isUsefulHere(reward.type)) continue;
        if (mustWait(reward, blockers)) {
          waiting.push(reward);
          continue;
        }
        const type = resolveType(reward.type, reward.col);
        // Checked again because a placeholder passes the first test and may only now turn out to
        // be, say, an hourglass in a game without a time limit.
        if (!isUsefulHere(type)) continue;
        releaseSecretReward(reward, type, blockers);
        released = true;
      }
      secretState.pendingRewards = waiting;
      if (released) deps.markMotion();
      return released;
    },
    releaseDeathmatchTripleRewards() {
      // This is the list of the level state itself, not a copy: `shift` below removes what is
      // released, and the rest stays pending for a later call.
      const pending: unknown[] = deps.levelState.pendingDeathmatchTripleRewards;
      if (pending.length === 0 || !deps.isDeathmatchOrInferno() || !boardReady()) return false;
      const topRow = deps.grid()[0];
      const free = topRow.flatMap((cell, col) => (cell ? [] : [col]));
      let released = false;
      while (pending.length > 0 && free.length > 0) {
        const columns = fairColumns(free);
        // The lower bound of the two keeps the index valid even if the random number were exactly
        // 1. With 3 columns, 0.5 picks index 1.
        const col = columns[Math.min(columns.length - 1, Math.floor(deps.random() * columns.length))];
        // A column is used once per call, so the rewards fall side by side; those beyond the
        // number of free columns wait.
        free.splice(free.indexOf(col), 1);
        releaseDeathmatchReward(pending.shift(), col);
        released = true;
      }
      if (released) deps.markMotion();
      return released;
    },
    sweptContact,
    // Normally an item still in the air does not delay the end of the cascade, but any other
    // falling reward does. After a jackpot every falling reward counts, items included.
    needsResolution(cascadeState) {
      if (deps.levelCompletePendingCascade() || deps.levelAdvancePending()) return true;
      const wonJackpot = cascadeState && chainsOf(cascadeState).some((chain) => chain.jackpotTargets?.length);
      if (wonJackpot) return isFalling(() => true);
      return isFalling((cell) => !isBoardCollectibleType(cell.type));
    },
    collectFallingReward(row, col, cell, from) {
      if (!cell._secretRewardFallCellsPerSecond || !isBoardCollectibleType(cell.type)) return false;
      // During a portal animation the piece has no usable position, so nothing is caught then.
      const sample = deps.current()?.portalAnim ? null : playerSample();
      const previous = cell._secretRewardPlayerSample as PlayerSample | null | undefined;
      // Stored before the checks below, including null, so that the next frame measures from here
      // and not from a position before the portal.
      cell._secretRewardPlayerSample = sample;
      if (!sample) return false;
      // A new piece, or one without an earlier sample, is treated as standing still. Otherwise its
      // path would start at another piece's position and could touch rewards that it was nowhere
      // near.
      const playerFrom = previous?.obj === sample.obj ? previous : sample;
      if (!sweptContact(from, cell.obj.position, playerFrom, sample)) return false;
      return deps.collectBoardItemAt(row, col, { touchConfirmed: true });
    },
  };
}
