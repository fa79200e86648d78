/*
 * Turns the live scene into one wire frame: a meta array and a list of entities whose positions,
 * angles and scales are whole units. A capture visits the grid, the current piece, the invader,
 * the rain and the effects in that order, and passes each find to one `add`, which drops repeats
 * and keeps the entity limit. The ids of scene objects outlive a capture and are kept until
 * `reset`, so that one object has the same id in successive frames.
 */
import type { BlockType, Grid, SceneObject } from '../../../game/board/types';
import type { VersusMatchCaptureEffects } from '../../../game/effects/versus-match-capture-effects';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import type { FallingPiece } from '../../../game/piece/types';
import {
  type BoardEntity,
  type BoardFrame,
  type BoardMeta,
  FULL_OPACITY,
  MAX_ENTITIES,
  UNITS_PER_CELL,
  UNITS_PER_RADIAN,
} from '../board-frame';
import { roundedOf } from '../wire-values';
import { boardActivity } from './board-activity';
import {
  type CellSprites,
  type CellSpritesDeps,
  cellType,
  createCellSprites,
  invasionPieceSprite,
  type PicturedCell,
  spriteId,
} from './cell-sprites';

/** A rival's piece on its way into the local board. */
export interface InboundInvader extends Omit<PicturedCell, 'obj'> {
  obj?: SceneObject | null;
  phase?: string;
  portalAnim?: unknown;
  fastDrop?: boolean;
  forceDrop?: boolean;
}

export interface BoardCaptureState {
  versus: boolean;
  running: boolean;
  paused: boolean;
  grid: Grid;
  current: FallingPiece | null;
  inboundInvader?: InboundInvader | null;
  earthquakeActive: boolean;
  bombEarthquakeActive: boolean;
  /** Set while a landing on ice is still being resolved. */
  boardIceAsyncResolution: unknown;
  cols: number;
  rows: number;
  config: { globalLevel?: number; timeMs?: number | null } | null | undefined;
  /** In radians. */
  boardRotation: number;
  level: number;
  score: number;
  xpValue: number;
  xpMax: number;
  timeLeftMs: number;
  centinelCount: number;
  hallucinating: boolean;
  activity: number;
}

export interface VersusBoardSnapshotDeps extends CellSpritesDeps {
  captureEffects(): Pick<VersusMatchCaptureEffects, 'forEachActive'>;
  /** Visits the pieces of a rain that are in flight; the velocity is in cells per second. */
  captureFallingRain?(visitor: (object: SceneObject, type: BlockType, velocityY: number) => void): void;
  /** With what attacks add to it. */
  currentFallCellsPerSecond(): number;
  normalFallCellsPerSecond(): number;
  fastDropCellsPerSecond(): number;
  forceDropCellsPerSecond(): number;
}

/** Describes what the local scene shows, for the rivals' miniatures. */
export interface VersusBoardSnapshot extends CellSprites {
  /** Forgets the ids of the scene objects. */
  reset(): void;
  spriteId: typeof spriteId;
  cellType: typeof cellType;
  activity: typeof boardActivity;
  /** Null outside a versus run. */
  capture(now: number, state: BoardCaptureState): BoardFrame | null;
}

/**
 * Half a cell becomes 32 units, and -6.5 cells become -416.
 */
const toUnits = (cells: number): number => Math.round(cells * UNITS_PER_CELL);
const toAngle = (radians: number): number => Math.round(radians * UNITS_PER_RADIAN);

/**
 * The xp is capped at its maximum: 700 of 500 goes out as 500 of 500. The time left is rounded up
 * to whole seconds, so 59,001 ms reads as 60,000 and the field stays the same until the next
 * second; without a limit it is 0. A `globalLevel` of 0 gives way to the board's own level, as a
 * missing one does.
 */
function metaOf(state: BoardCaptureState): BoardMeta {
  const xpMax = roundedOf(state.xpMax, 1);
  const timeLimitMs = isUnlimitedTimeMs(state.config?.timeMs) ? 0 : roundedOf(state.config?.timeMs);
  return [
    state.cols,
    state.rows,
    state.config?.globalLevel || state.level,
    Math.round(state.score),
    state.activity,
    Math.min(xpMax, roundedOf(state.xpValue)),
    xpMax,
    timeLimitMs > 0 ? roundedOf(Math.ceil(state.timeLeftMs / 1000)) * 1000 : 0,
    timeLimitMs,
    state.hallucinating ? 1 : 0,
    toAngle(state.boardRotation),
  ];
}

/**
 * Each of these conditions can hold a piece in place. If one fails, the piece is still sent, but
 * with velocity 0. A lock timer above 0 counts as no longer falling.
 */
const fallsFreely = (piece: FallingPiece, state: BoardCaptureState): boolean =>
  state.running &&
  !state.paused &&
  !piece.portalAnim &&
  !piece.iceSlide &&
  !state.earthquakeActive &&
  !state.bombEarthquakeActive &&
  !state.boardIceAsyncResolution &&
  piece.lockTimer <= 0;

/** A cell that came down through a portal keeps its look, turned as the piece is. */
const pictureOf = (piece: FallingPiece): PicturedCell =>
  piece.portalSourceCell
    ? {
        ...piece.portalSourceCell,
        _rotation: piece._rotation,
        _gearOrientationMarked: piece._gearOrientationMarked,
      }
    : piece;

export function createVersusBoardSnapshot(deps: VersusBoardSnapshotDeps): VersusBoardSnapshot {
  const { cellSpriteId, cellRotationZ } = createCellSprites(deps);
  // Weak keys let the objects of removed blocks be collected. `nextId` only rises between resets,
  // so a number isn't given to a second object in that time.
  let ids = new WeakMap<SceneObject, number>();
  let nextId = 1;

  function idOf(object: SceneObject): number {
    const id = ids.get(object) ?? nextId++;
    ids.set(object, id);
    return id;
  }

  // A forced drop is tested first and wins when both drop flags are set.
  function invaderSpeed(invader: InboundInvader): number {
    if (invader.phase !== 'falling' || invader.portalAnim) return 0;
    if (invader.forceDrop) return deps.forceDropCellsPerSecond();
    return invader.fastDrop ? deps.fastDropCellsPerSecond() : deps.normalFallCellsPerSecond();
  }

  function capture(now: number, state: BoardCaptureState): BoardFrame | null {
    if (!state.versus) return null;
    const { current, inboundInvader: invader, centinelCount } = state;
    const entities: BoardEntity[] = [];
    // New for each capture. A piece that has just landed can be in the grid and still be the
    // current one; the grid is visited first, so it is sent once, at rest.
    const added = new Set<SceneObject>();

    // `fallSpeed` is positive downwards, in cells per second, and is negated for the wire, where y
    // points up.
    function add(
      object: SceneObject | null,
      sprite: string,
      angle: number,
      fallSpeed = 0,
      opacity = FULL_OPACITY,
    ): void {
      // This comes before `idOf`, so an object that is left out uses up no id.
      if (!object || added.has(object) || entities.length >= MAX_ENTITIES) return;
      added.add(object);
      const { position, scale } = object;
      // Negating a speed of 0 gives -0, which `|| 0` turns into a plain 0. A speed of 2 becomes
      // -128.
      entities.push([
        idOf(object),
        sprite,
        toUnits(position.x),
        toUnits(position.y),
        toAngle(angle),
        toUnits(scale.x),
        toUnits(scale.y),
        opacity,
        0,
        toUnits(-fallSpeed) || 0,
      ]);
    }

    // In the order of importance: when the list is full, the bursts are the first to be left out.
    for (const row of state.grid) {
      for (const cell of row) if (cell) add(cell.obj, cellSpriteId(cell, centinelCount), cellRotationZ(cell));
    }
    if (current) {
      const speed = fallsFreely(current, state) ? deps.currentFallCellsPerSecond() : 0;
      // Only the sprite may come from the portal's source cell. The object, and with it the
      // position and the id, is the piece's own.
      add(current.obj, cellSpriteId(pictureOf(current), centinelCount), cellRotationZ(current), speed);
    }
    // A settling invader is no longer reported here; it shows only if another source, such as the
    // grid, holds its object.
    if (invader?.obj && invader.phase !== 'settling') {
      const { obj } = invader;
      add(
        obj,
        invasionPieceSprite(invader.type, obj),
        cellRotationZ({ ...invader, obj }),
        invaderSpeed(invader),
      );
    }
    // The rain's velocity is already signed as on the wire. It is negated here because `add`
    // negates it again: -3 becomes a speed of 3 and goes out as -192.
    deps.captureFallingRain?.((object, type, velocityY) =>
      add(object, spriteId(type, object), object.rotation.z, -velocityY),
    );
    // The effects bring their own opacity, where the other sources use the full one, and are sent
    // without a velocity.
    deps
      .captureEffects()
      .forEachActive(now, ({ group, versusSprite }, opacity) =>
        add(group, versusSprite, group.rotation.z, 0, opacity),
      );

    return { time: now, meta: metaOf(state), entities };
  }

  return {
    // Numbers start at 1 again, so ids from before a reset don't match those that come after it.
    reset() {
      ids = new WeakMap();
      nextId = 1;
    },
    spriteId,
    cellType,
    cellSpriteId,
    cellRotationZ,
    activity: boardActivity,
    capture,
  };
}
