import { JOKER_TYPE } from '../../../rules/block-table';
import { findCellRef, normalizedRotation } from '../../board/board-interaction';
import type { JokerTransformContext } from '../../board/transform-resolution';
import type {
  BlockType,
  BoardCell,
  GravityBlocker,
  Grid,
  GridPosition,
  GridSlot,
  SceneObject,
  ScenePoint,
} from '../../board/types';
import type { CoopCellChanges } from '../coop-cell-changes';
import { createSuctionCopy, poseJoker, posePop, poseSuctionCopy } from './motion';
import { copyCandidates, interactionType, isCopiableCell, type JokerTargeting } from './targeting';

/** What the caller wants to happen after the transform, and what the new block keeps of the joker's cell. */
export interface JokerContext extends JokerTransformContext {
  fromMysteryReveal?: boolean;
  gravityBlockers?: readonly GravityBlocker[];
  _dropped?: boolean;
  _authoredLevelCell?: boolean;
  /** False keeps the new block hanging. */
  gravity?: boolean;
}

/** One joker on its way to another block. Durations in seconds. */
export interface JokerTransform extends GridPosition {
  /** The joker's cell, then the cell of the new block. */
  cell: BoardCell;
  obj: SceneObject;
  targetType: BlockType;
  phase: 'suction' | 'burst' | 'pop';
  elapsed: number;
  suctionDuration: number;
  popDuration: number;
  /** The neighbour that is copied, null for a random symbol. */
  source: GridPosition | null;
  /** The translucent image of that neighbour, while it is sucked in. */
  suctionObj: SceneObject | null;
  copiedRotation: number;
  copiedOrientationMarked: boolean;
  context: JokerContext;
}

/** What the board's joker step reads of the rest of the game. */
export interface JokerBoardResolution extends Pick<JokerTargeting, 'chooseTargetType'> {
  /** Whether the board rests and no other special block is at work. */
  canResolve(): boolean;
  pushedResolutionActive(): boolean;
  hasResolvingCombo(): boolean;
  bombEarthquakeActive(): boolean;
  earthquakeResolutionPending(): boolean;
}

export interface JokerTransformDeps {
  getGrid(): Grid;
  createBlockGroup(type: BlockType): SceneObject;
  removeSceneObject(object: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(object: SceneObject): void;
  setObjOpacity(object: SceneObject, opacity: number): void;
  addToScene(object: SceneObject): void;
  /** Removes the object with the effect of a breaking block. */
  killBlock(object: SceneObject): void;
  playSuctionSound(): void;
  playTransformSound(): void;
  onCompleted(transform: JokerTransform): void;
  /** Shows the new block turned as its cell says. */
  applyCopiedOrientation?(cell: BoardCell): void;
  boardResolution: JokerBoardResolution;
  coopCellChanges?: CoopCellChanges;
}

export interface JokerTransformSession {
  /** The live list. Most of the board waits until it is empty. */
  readonly transforms: readonly JokerTransform[];
  /** False without an object or a target. */
  start(row: number, col: number, targetType: BlockType, obj: SceneObject, context?: JokerContext): boolean;
  /** Once per gameplay frame; `delta` in seconds. */
  update(delta: number): void;
  /** Starts the lowest joker that lies on a settled board. True when there was one. */
  resolveBoardJokersIfSettled(): boolean;
  /** Drops the transforms of an object that another effect takes off the board. */
  removeForObject(obj: SceneObject): void;
  /** Takes every transform and its objects off the scene. */
  release(): void;
  /** Forgets the transforms and leaves the scene alone. */
  detach(): void;
  restore(saved: readonly JokerTransform[] | null | undefined): void;
}

const SUCTION_SECONDS = 0.38;
const POP_SECONDS = 0.46;

/** The marks that the joker's cell hands on to the next one. */
function keptFields({ _dropped, _authoredLevelCell, gravity }: JokerContext): Partial<BoardCell> {
  return {
    ...(_dropped && { _dropped }),
    ...(_authoredLevelCell && { _authoredLevelCell }),
    ...(gravity === false && { gravity }),
  };
}

const coopFields = ({ _coopCellId, _coopOwnerIndex }: BoardCell): Partial<BoardCell> =>
  _coopCellId === undefined ? {} : { _coopCellId, _coopOwnerIndex };

export function createJokerTransformSession(deps: JokerTransformDeps): JokerTransformSession {
  let transforms: JokerTransform[] = [];

  function findSource(row: number, col: number, targetType: BlockType): GridPosition | null {
    const grid = deps.getGrid();
    const isSource = (at: GridPosition): boolean => {
      const cell = grid[at.row]?.[at.col];
      return isCopiableCell(cell) && interactionType(cell) === targetType;
    };
    return copyCandidates(row, col).find(isSource) ?? null;
  }

  function dropSuctionCopy(transform: JokerTransform): void {
    if (transform.suctionObj) deps.removeSceneObject(transform.suctionObj);
    transform.suctionObj = null;
  }

  function beginPop(transform: JokerTransform): void {
    const { row, col, targetType, context, cell: joker } = transform;
    dropSuctionCopy(transform);
    deps.coopCellChanges?.replacing([{ cell: joker, row, col }]);
    deps.killBlock(transform.obj);

    const obj = deps.createBlockGroup(targetType);
    const { x, y } = deps.cellPos(row, col);
    obj.position.set(x, y, 0);
    posePop(obj, 0);
    deps.applyPosTilt(obj);
    deps.addToScene(obj);

    const cell: BoardCell = { type: targetType, obj, ...keptFields(context), ...coopFields(joker) };
    if (transform.copiedRotation !== 0) cell._rotation = transform.copiedRotation;
    if (transform.copiedOrientationMarked) cell._gearOrientationMarked = true;
    deps.getGrid()[row][col] = cell;
    deps.coopCellChanges?.placed({ cell, row, col });

    Object.assign(transform, { cell, obj, phase: 'pop', elapsed: 0 });
    deps.applyCopiedOrientation?.(cell);
    deps.playTransformSound();
  }

  function updateSuction(transform: JokerTransform, delta: number): void {
    const { row, col, source, suctionObj } = transform;
    const progress = Math.min(1, transform.elapsed / transform.suctionDuration);
    if (source && suctionObj) {
      const from = deps.cellPos(source.row, source.col);
      deps.setObjOpacity(suctionObj, poseSuctionCopy(suctionObj, from, deps.cellPos(row, col), progress));
    }
    poseJoker(transform.obj, progress, delta);
    if (progress >= 1) beginPop(transform);
  }

  function complete(transform: JokerTransform): void {
    transforms.splice(transforms.indexOf(transform), 1);
    deps.onCompleted(transform);
  }

  function updateTransform(transform: JokerTransform, delta: number): void {
    const at = findCellRef(deps.getGrid(), transform.cell);
    if (!at) {
      // Whatever took the cell has changed the board around it.
      dropSuctionCopy(transform);
      transform.context.processFullBoardAfterTransform = true;
      complete(transform);
      return;
    }
    transform.row = at.row;
    transform.col = at.col;
    transform.elapsed += delta;
    if (transform.phase !== 'pop') {
      updateSuction(transform, delta);
      return;
    }
    const progress = Math.min(1, transform.elapsed / transform.popDuration);
    posePop(transform.obj, progress);
    if (progress >= 1) complete(transform);
  }

  function start(
    row: number,
    col: number,
    targetType: BlockType,
    obj: SceneObject,
    context: JokerContext = {},
  ): boolean {
    if (!obj || !(targetType >= 0)) return false;
    const grid = deps.getGrid();
    const joker = grid[row][col];
    const source = findSource(row, col, targetType);
    const copied = source && grid[source.row][source.col];
    const ownContext = { ...keptFields(joker ?? {}), ...context };
    const cell: BoardCell = {
      type: JOKER_TYPE,
      obj,
      ...keptFields(ownContext),
      ...(joker && coopFields(joker)),
    };
    grid[row][col] = cell;

    const transform: JokerTransform = {
      cell,
      row,
      col,
      targetType,
      obj,
      phase: source ? 'suction' : 'burst',
      elapsed: 0,
      suctionDuration: SUCTION_SECONDS,
      popDuration: POP_SECONDS,
      source,
      suctionObj: null,
      copiedRotation: normalizedRotation(copied),
      copiedOrientationMarked: Boolean(copied?._gearOrientationMarked),
      context: ownContext,
    };
    transforms.push(transform);
    if (source && copied) {
      transform.suctionObj = createSuctionCopy(
        deps.createBlockGroup(targetType),
        deps.cellPos(source.row, source.col),
        copied.obj.rotation.z,
      );
      deps.addToScene(transform.suctionObj);
      deps.playSuctionSound();
    } else {
      beginPop(transform);
    }
    return true;
  }

  /** A joker of the co-op partner changes on the partner's board first. */
  const isOwnJoker = (cell: GridSlot): boolean =>
    cell?.type === JOKER_TYPE && deps.coopCellChanges?.decides(cell) !== false;

  function lowestJoker(): GridPosition | null {
    const grid = deps.getGrid();
    for (let row = grid.length - 1; row >= 0; row--) {
      const col = grid[row].findIndex(isOwnJoker);
      if (col >= 0) return { row, col };
    }
    return null;
  }

  return {
    get transforms() {
      return transforms;
    },
    start,
    update(delta) {
      for (let index = transforms.length - 1; index >= 0; index--) {
        // The match that follows one transform can end others.
        if (index < transforms.length) updateTransform(transforms[index], delta);
      }
    },
    resolveBoardJokersIfSettled() {
      const board = deps.boardResolution;
      if (transforms.length > 0 || !board.canResolve()) return false;
      const at = lowestJoker();
      const joker = at && deps.getGrid()[at.row][at.col];
      if (!joker) return false;
      const fromPushedResolution = board.pushedResolutionActive();
      const boardGoesOn =
        board.hasResolvingCombo() ||
        fromPushedResolution ||
        board.bombEarthquakeActive() ||
        board.earthquakeResolutionPending();
      return start(at.row, at.col, board.chooseTargetType(at.row, at.col), joker.obj, {
        fromBoardResolution: true,
        fromPushedResolution,
        spawnAfter: !boardGoesOn,
      });
    },
    removeForObject(obj) {
      transforms.filter((transform) => transform.obj === obj).forEach(dropSuctionCopy);
      transforms = transforms.filter((transform) => transform.obj !== obj);
    },
    release() {
      for (const transform of transforms) {
        dropSuctionCopy(transform);
        deps.removeSceneObject(transform.obj);
      }
      transforms = [];
    },
    detach() {
      transforms = [];
    },
    restore(saved) {
      transforms = [...(saved ?? [])];
    },
  };
}
