import type { Mesh } from 'three';
import type { BoardCell, Grid, GridPosition, SceneObject } from '../../board/types';
import { blockLook } from '../../render/block-look';
import { findFrontMesh } from './front-mesh';
import {
  blockTurnOffset,
  GEAR_TURN_DURATION,
  gearTurnOffset,
  gearTwitch,
  PIECE_TURN_DURATION,
  QUARTER_TURN,
  TWITCH_LIFT,
  TWITCH_NUDGE,
  turnLift,
} from './motion';

interface CarriedObject {
  obj: SceneObject;
  startX: number;
  startY: number;
}

/** One moving gear, or one block that the player turns. */
export interface GearAnimation {
  mode: 'twitch' | 'rotate' | 'player-rotate';
  gearCell: BoardCell | null;
  blockCell: BoardCell | null;
  /** Degrees; what the block's orientation becomes at the end. */
  finalLogicalRotation: number | null;
  frontMesh: Mesh | null;
  gearMesh: Mesh | null;
  frontStart: number;
  frontEnd: number;
  gearStart: number;
  gearEnd: number;
  amplitude: number;
  blockAmplitude: number;
  /** Whose face turns. */
  blockObj: SceneObject | null;
  /** The block first, then what lies on it. */
  liftedColumn: CarriedObject[];
  /** Seconds. */
  elapsed: number;
  duration: number;
  onComplete: (() => void) | null;
  _completionFired: boolean;
}

export interface GearAnimationDeps {
  getGrid(): Grid;
  findGridCellRef(cell: BoardCell): GridPosition | null;
  setBlockVisualRotation(obj: SceneObject, front: Mesh, angle: number): void;
  updateGearIndicators(): void;
  playRotateSound(): void;
}

export interface GearAnimationController {
  /** Whether a quarter turn of that gear or of that block is running. */
  isRotationActiveFor(gear: BoardCell | null, block: BoardCell | null): boolean;
  /** Ends every animation of that face or that gear at once, in its final state. */
  cancelFor(frontMesh: Mesh | null | undefined, gearMesh: Mesh | null | undefined): void;
  twitch(gear: BoardCell, block: BoardCell, turnCount: number): void;
  /** Null when there is nothing to be seen: the caller then turns the block at once. */
  rotate(
    row: number,
    col: number,
    block: BoardCell | null,
    gear: BoardCell,
    finalLogicalRotation: number | null,
  ): GearAnimation | null;
  /** `deltaSeconds` of every animation. */
  update(deltaSeconds: number): void;
  add(animation: GearAnimation): void;
  /** Puts everything back and forgets it; nothing completes. */
  clear(): void;
  /** The live list. */
  snapshot(): GearAnimation[];
  /** Hands the list over and starts an empty one. */
  detach(): GearAnimation[];
  restore(saved: GearAnimation[] | null | undefined): void;
}

const carried = (obj: SceneObject): CarriedObject => ({
  obj,
  startX: obj.position.x,
  startY: obj.position.y,
});

/** What something else has moved away meanwhile, such as a turn of the board, is no longer carried. */
const isStillCarried = ({ obj, startX, startY }: CarriedObject): boolean =>
  Math.abs(obj.position.x - startX) < 0.5 && Math.abs(obj.position.y - startY) < 0.75;

function lift(animation: GearAnimation, height: number): void {
  for (const entry of animation.liftedColumn) {
    if (isStillCarried(entry)) entry.obj.position.y = entry.startY + height;
  }
}

function putBack({ liftedColumn }: GearAnimation): void {
  for (const entry of liftedColumn) {
    if (isStillCarried(entry)) entry.obj.position.set(entry.startX, entry.startY, entry.obj.position.z);
  }
}

function createAnimation(
  frontMesh: Mesh | null,
  gearMesh: Mesh | null,
  own: Partial<GearAnimation>,
): GearAnimation {
  const frontStart = frontMesh?.rotation.z ?? 0;
  const gearStart = gearMesh?.rotation.z ?? 0;
  return {
    mode: 'rotate',
    gearCell: null,
    blockCell: null,
    finalLogicalRotation: null,
    frontMesh,
    gearMesh,
    frontStart,
    frontEnd: frontStart + QUARTER_TURN,
    gearStart,
    gearEnd: gearStart + QUARTER_TURN,
    amplitude: 0,
    blockAmplitude: 0,
    blockObj: null,
    liftedColumn: [],
    elapsed: 0,
    duration: GEAR_TURN_DURATION,
    onComplete: null,
    _completionFired: false,
    ...own,
  };
}

/** The turn of a face by the player: nothing else moves, and the orientation has changed already. */
export const createPlayerTurn = (obj: SceneObject, frontMesh: Mesh): GearAnimation =>
  createAnimation(frontMesh, null, {
    mode: 'player-rotate',
    blockObj: obj,
    duration: PIECE_TURN_DURATION,
  });

/** Moves gears and what rests on them, and commits a block's new orientation when its turn has ended. */
export function createGearAnimationController(deps: GearAnimationDeps): GearAnimationController {
  let animations: GearAnimation[] = [];

  /** The block and the stack on it, up to the first gap or fixed cell. */
  function liftedColumn(row: number, col: number): CarriedObject[] {
    const grid = deps.getGrid();
    const column: CarriedObject[] = [];
    for (let at = row; at >= 0; at--) {
      const cell = grid[at][col];
      if (!cell || cell.fixed) break;
      column.push(carried(cell.obj));
    }
    return column;
  }

  const isRotationActiveFor: GearAnimationController['isRotationActiveFor'] = (gear, block) =>
    animations.some(
      ({ mode, gearCell, blockCell }) =>
        mode === 'rotate' && ((gear && gearCell === gear) || (block && blockCell === block)),
    );

  function setFace({ frontMesh, blockObj }: GearAnimation, angle: number): void {
    if (frontMesh && blockObj) deps.setBlockVisualRotation(blockObj, frontMesh, angle);
  }

  function complete(animation: GearAnimation): void {
    if (animation._completionFired) return;
    animation._completionFired = true;
    const { blockCell, finalLogicalRotation, onComplete } = animation;
    if (blockCell) {
      if (finalLogicalRotation !== null) blockCell._rotation = finalLogicalRotation;
      blockCell._gearRotationPending = undefined;
      deps.updateGearIndicators();
    }
    onComplete?.();
  }

  function showEnd(animation: GearAnimation): void {
    const twitched = animation.mode === 'twitch';
    if (animation.gearMesh) {
      animation.gearMesh.rotation.z = twitched ? animation.gearStart : animation.gearEnd;
    }
    putBack(animation);
    setFace(animation, twitched ? animation.frontStart : animation.frontEnd);
  }

  function showTwitch(animation: GearAnimation, t: number): void {
    const pulse = Math.sin(Math.PI * t);
    if (animation.gearMesh) {
      animation.gearMesh.rotation.z = animation.gearStart + animation.amplitude * pulse;
    }
    const block = animation.liftedColumn[0];
    if (isStillCarried(block)) block.obj.position.x = block.startX + TWITCH_NUDGE * pulse;
    lift(animation, TWITCH_LIFT * pulse);
    setFace(animation, animation.frontStart + animation.blockAmplitude * pulse);
  }

  function showTurn(animation: GearAnimation, t: number): void {
    if (animation.gearMesh) animation.gearMesh.rotation.z = animation.gearStart + gearTurnOffset(t);
    const offset = blockTurnOffset(t);
    lift(animation, turnLift(offset));
    setFace(animation, animation.frontStart + offset);
  }

  /** Completions may change the board, so they follow when the list is whole again. */
  function finish(ended: readonly GearAnimation[]): void {
    animations = animations.filter((animation) => !ended.includes(animation));
    for (const animation of ended) showEnd(animation);
    for (const animation of ended) complete(animation);
  }

  function cancelFor(frontMesh: Mesh | null | undefined, gearMesh: Mesh | null | undefined): void {
    const ended = animations.filter(
      (animation) =>
        (frontMesh && animation.frontMesh === frontMesh) || (gearMesh && animation.gearMesh === gearMesh),
    );
    if (ended.length > 0) finish(ended.reverse());
  }

  return {
    isRotationActiveFor,
    cancelFor,
    twitch(gearCell, blockCell, turnCount) {
      const frontMesh = findFrontMesh(blockCell.obj);
      const gearMesh = blockLook(gearCell.obj).brickMesh ?? null;
      if ((!frontMesh && !gearMesh) || isRotationActiveFor(gearCell, blockCell)) return;
      cancelFor(frontMesh, gearMesh);
      const at = deps.findGridCellRef(blockCell);
      const column = at ? liftedColumn(at.row, at.col) : [];
      animations.push(
        createAnimation(frontMesh, gearMesh, {
          ...gearTwitch(turnCount),
          mode: 'twitch',
          blockObj: blockCell.obj,
          liftedColumn: column.length > 0 ? column : [carried(blockCell.obj)],
        }),
      );
    },
    rotate(row, col, blockCell, gearCell, finalLogicalRotation) {
      deps.playRotateSound();
      const frontMesh = findFrontMesh(blockCell?.obj);
      const gearMesh = blockLook(gearCell.obj).brickMesh ?? null;
      if (!frontMesh && !gearMesh) return null;
      cancelFor(frontMesh, gearMesh);
      const animation = createAnimation(frontMesh, gearMesh, {
        gearCell,
        blockCell,
        finalLogicalRotation,
        blockObj: blockCell?.obj ?? null,
        liftedColumn: liftedColumn(row, col),
      });
      if (blockCell) blockCell._gearRotationPending = true;
      animations.push(animation);
      return animation;
    },
    update(deltaSeconds) {
      let ended: GearAnimation[] | null = null;
      for (let at = animations.length - 1; at >= 0; at--) {
        const animation = animations[at];
        animation.elapsed += deltaSeconds;
        const t = animation.elapsed / animation.duration;
        if (t >= 1) {
          ended ??= [];
          ended.push(animation);
        } else if (animation.mode === 'twitch') {
          showTwitch(animation, t);
        } else {
          showTurn(animation, t);
        }
      }
      if (ended) finish(ended);
    },
    add(animation) {
      animations.push(animation);
    },
    clear() {
      for (const animation of animations) putBack(animation);
      animations = [];
    },
    snapshot: () => animations,
    detach() {
      const handedOver = animations;
      animations = [];
      return handedOver;
    },
    restore(saved) {
      animations = Array.isArray(saved) ? saved : [];
    },
  };
}
