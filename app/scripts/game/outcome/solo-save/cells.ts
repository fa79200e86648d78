/*
 * Turns a board cell or the falling piece into plain data and builds it anew from that. Capturing
 * splits it into a type, its own data and a visual part read from the scene object. Rebuilding
 * makes the object from the type and data, gives it a default place and look through the injected
 * functions, and then lays the saved clock and pose over them. That order matters, since the later
 * steps overwrite what the earlier ones set.
 */
import type { Mesh } from 'three';
import { BLACK_HOLE_BLOCK_TYPE, UNKNOWN_BLOCK_TYPE } from '../../../rules/block-table';
import { typeOfCell } from '../../board/cell-type';
import type { BlockType, BoardCell, SceneObject, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { type BlockLook, blockLook } from '../../render/block-look';
import { BOARD_FLIP_FULL_MS } from '../../render/board-flip-clock';
import { cloneSoloData } from './data';
import type { PlainRecord, SavedCell, SavedCellVisual } from './types';

type BlockDetails = { brickColor?: string };

export interface SoloSaveCellDeps {
  frontMesh(cell: BoardCell | FallingPiece): Mesh | null | undefined;
  /** An object without a look, for a slot that a black hole has claimed. */
  createEmpty(): SceneObject;
  createFixed(type: BlockType, details: BlockDetails): SceneObject;
  createBlock(type: BlockType, details: BlockDetails): SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  addToScene(object: SceneObject): void;
  tilt(object: SceneObject): void;
  /** Shows the notch of a turned block. */
  setOrientation(cell: BoardCell | FallingPiece, shown: boolean): void;
  rotate(object: SceneObject, frontMesh: Mesh | null | undefined, angle: number): void;
  attachLucky(object: SceneObject): void;
  syncReward(cell: BoardCell | FallingPiece): void;
}

export interface SoloSaveCells {
  capture(cell: BoardCell | FallingPiece): SavedCell;
  /** Makes the cell and its object. The caller puts it on the board. */
  rebuildCell(saved: SavedCell, row: number, col: number): BoardCell;
  /**
   * The piece stands at the height vy, while its column and depth come from the cell's place.
   */
  rebuildPiece(saved: SavedCell, row: number, col: number, vy: number): FallingPiece;
}

type ClockLook = BlockLook & { boardFlipIntervalMs?: number };

/** The type under which a cell is saved. A kind that nobody knows gives one that no save may hold. */
const savedCellType = (cell: Pick<BoardCell, 'type' | 'kind' | 'resistance'>): BlockType =>
  Number.isInteger(cell.type) ? (cell.type as BlockType) : (typeOfCell(cell) ?? UNKNOWN_BLOCK_TYPE);

function captureVisual(object: SceneObject, front: Mesh | null | undefined): SavedCellVisual {
  const look: ClockLook = blockLook(object);
  const frontAngle = front?.rotation.z ?? 0;
  // Falsy for a block without a flip clock, in which case the spread below adds no clock fields.
  const clock = look.updateBoardFlipClock && {
    boardFlipRemainingMs: look.boardFlipRemainingMs,
    boardFlipIntervalMs: look.boardFlipIntervalMs,
  };
  // The order belongs to the angles: the same three numbers read in another order give another
  // pose.
  const { x, y, z, order } = object.rotation;
  return {
    lucky: Boolean(look.luckyHalo),
    ...clock,
    position: object.position.toArray(),
    scale: object.scale.toArray(),
    rotation: [x, y, z, order],
    frontAngle,
    oriented: Boolean(look.orientationNotched),
    angle: z + frontAngle,
  };
}

function restoreClock(object: SceneObject, { boardFlipRemainingMs, boardFlipIntervalMs }: SavedCellVisual) {
  const look: ClockLook = blockLook(object);
  // Does nothing for a block without a clock, or for a save without a finite remaining time.
  if (!look.updateBoardFlipClock || !Number.isFinite(boardFlipRemainingMs)) return;
  // A missing interval, or one of 0, becomes the full one.
  look.boardFlipIntervalMs = boardFlipIntervalMs || BOARD_FLIP_FULL_MS;
  look.boardFlipRemainingMs = Math.max(0, boardFlipRemainingMs as number);
  look.updateBoardFlipClock(look.boardFlipRemainingMs);
}

function restorePose(object: SceneObject, front: Mesh | null | undefined, visual: SavedCellVisual): void {
  const { position, scale, rotation, frontAngle } = visual;
  if (position) object.position.fromArray(position);
  if (scale) object.scale.fromArray(scale);
  // Without a saved rotation the turn already made from the single angle stands, for the object
  // and its front mesh alike.
  if (!rotation) return;
  object.rotation.fromArray(rotation);
  if (front) front.rotation.z = frontAngle;
}

/** Turns blocks into plain data and back. */
export function createSoloSaveCells(deps: SoloSaveCellDeps): SoloSaveCells {
  function makeObject(type: BlockType, { brickColor, _blackHoleSegment }: PlainRecord): SceneObject {
    // Both conditions count: a segment mark on a block of another type still gets a visible
    // object.
    if (_blackHoleSegment && type === BLACK_HOLE_BLOCK_TYPE) return deps.createEmpty();
    const details = { brickColor: brickColor as string | undefined };
    // Negative types are the fixed blocks; 0 and above are built as ordinary ones.
    return type < 0 ? deps.createFixed(type, details) : deps.createBlock(type, details);
  }

  function rebuild<Cell extends BoardCell | FallingPiece>(
    { type, data, visual }: SavedCell,
    row: number,
    col: number,
    vy?: number,
  ): Cell {
    const obj = makeObject(type, data);
    // The new object comes last, so it wins over any obj in the data. The saved type isn't copied
    // in: it chooses the object, and the cell keeps what its data say.
    const cell = { ...data, obj } as unknown as Cell;
    const { x, y, z = 0 } = deps.cellPos(row, col);
    // A height of 0 is a real one, hence ?? and not ||.
    obj.position.set(x, vy ?? y, z);
    deps.addToScene(obj);
    deps.tilt(obj);
    if (visual.oriented) deps.setOrientation(cell, true);
    const front = deps.frontMesh(cell);
    // Uses the sum of the object's and the front mesh's angle; restorePose then sets the two
    // separately if the save has them.
    deps.rotate(obj, front, visual.angle || 0);
    if (visual.lucky) deps.attachLucky(obj);
    restoreClock(obj, visual);
    // After placing, tilting and turning, because the saved position, scale and rotation replace
    // what those steps left.
    restorePose(obj, front, visual);
    deps.syncReward(cell);
    return cell;
  }

  return {
    capture: (cell) => ({
      type: savedCellType(cell),
      data: cloneSoloData(cell) as PlainRecord,
      visual: captureVisual(cell.obj, deps.frontMesh(cell)),
    }),
    rebuildCell: (saved, row, col) => rebuild<BoardCell>(saved, row, col),
    rebuildPiece: (saved, row, col, vy) => rebuild<FallingPiece>(saved, row, col, vy),
  };
}
