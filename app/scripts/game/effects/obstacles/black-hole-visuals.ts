/*
 * Draws black holes as three stacked picture layers and makes the cells around them lean towards
 * the middle, each with a ribbon, while their groups stay in their slots. Creating a group stores
 * its look in the user data; growing only records a start and a goal, which update turns into
 * scale and position. Update advances one private clock, moves the flights, then places each hole
 * and pulls its ring. Cells that no hole pulled in that frame are put back. After a growth is
 * started, the state must hold the new bounds before the next update, or the picture snaps to the
 * old square.
 */
import {
  Group,
  LinearMipmapLinearFilter,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Plane,
  PlaneGeometry,
  type Texture,
  Vector3,
} from 'three';
import { BLACK_HOLE_BLOCK_TYPE } from '../../../rules/block-table';
import { clamp01 } from '../../../rules/numbers';
import {
  BLACK_HOLE_INTERVAL_MS,
  type BlackHoleBounds,
  compareBlackHoles,
} from '../../blocks/black-hole/bounds';
import { type BlackHoleState, blackHoleCoreOf } from '../../blocks/black-hole/plan';
import type { BoardCell, Grid, SceneObject, ScenePoint } from '../../board/types';
import { blockLook } from '../../render/block-look';
import { createCanvasTexture } from '../../render/scene-primitives';
import type { CanvasMaker } from '../../render/textures/tile-canvas';
import {
  BLACK_HOLE_ART_SIZE,
  BLACK_HOLE_LAYERS,
  type BlackHoleLayer,
  getBlackHoleArt,
} from './black-hole-art';
import {
  type BlackHoleRibbon,
  createBlackHoleRibbon,
  releaseBlackHoleRibbon,
  shapeBlackHoleRibbon,
} from './black-hole-ribbon';

/**
 * One full swing of the halo's opacity.
 */
export const BLACK_HOLE_BREATH_MS = 2800;
export const BLACK_HOLE_ORBIT_MS = 5000;
/** The tug grows over this stretch before a pulse. */
const TUG_RAMP_MS = 5000;
/**
 * One full swing of a cell towards the hole and back.
 */
const TUG_PERIOD_MS = 3200;
const GROWTH_MS = 500;
const FLIGHT_MS = 520;
/** A cell farther than this from its slot is still on its way there, and out of a hole's reach. */
const SLOT_REACH = 0.5;

const TAU = 2 * Math.PI;

/** Size of the picture while a hole grows or shrinks: a little too far, then back. */
export function blackHoleGrowthScale(from: number, to: number, progress: number): number {
  // Two curves meet at progress 0.78, where both give the overshoot, so there is no jump. From 1
  // to 2 the size is about 1.95 at progress 0.39, 2.08 at 0.78 and 2 at the end. The clamp holds
  // the end size for late calls.
  const t = clamp01(progress);
  const overshoot = to + (to - from) * 0.08;
  if (t < 0.78) return from + (overshoot - from) * (1 - (1 - t / 0.78) ** 3);
  return to + (overshoot - to) * (1 - (t - 0.78) / 0.22) ** 2;
}

/** How far the hole pulls the cell at this moment, in cells. */
export function blackHoleTugAmount(nowMs: number, row: number, col: number, holeElapsedMs = 0): number {
  // Row and column shift the phase, so neighbouring cells don't swing in step.
  const phase = (TAU * nowMs) / TUG_PERIOD_MS + 0.31 * row + 0.43 * col;
  const ramp = clamp01((holeElapsedMs - (BLACK_HOLE_INTERVAL_MS - TUG_RAMP_MS)) / TUG_RAMP_MS);
  // 1 - cos runs from 0 to 2, so the result stays between 0 and the current peak: a cell is pulled
  // or at rest, never pushed away. The peak is 0.025 before the ramp and 0.125 at its end.
  return ((0.025 + 0.1 * ramp) * (1 - Math.cos(phase))) / 2;
}

export interface BlackHoleVisualsDeps {
  document: CanvasMaker;
  scene: SceneObject;
  cellPos(row: number, col: number): ScenePoint;
  removeSceneObject(obj: SceneObject): void;
  /** Where an object's depth card rests at the object's present height. */
  depthCardY(obj: SceneObject): number;
  /**
   * Lets a new group be clipped before the first update. Without it the clipping planes stay where
   * they are until update receives rows and columns.
   */
  boardSize?(): { rows: number; cols: number };
}

/**
 * Order matters where the rings of two holes overlap: a cell has one shift and one ribbon, so the
 * later hole that pulls it in the list sets both.
 */
type HoleStates = readonly (readonly [core: BoardCell, state: BlackHoleState])[];

/** How black holes look, and what they do to the look of the cells around them. Changes no rule's state. */
export interface BlackHoleVisuals {
  /** The scene group of a new core. */
  createGroup(): Group;
  /** The middle of the square. */
  centerFor(bounds: BlackHoleBounds): { x: number; y: number };
  grow(
    core: BoardCell,
    previous: BlackHoleBounds,
    next: BlackHoleBounds,
    options?: { immediate?: boolean },
  ): void;
  /** Flies a cell that has left the board into the hole, and removes it there. */
  absorb(cell: BoardCell, target: ScenePoint): void;
  /** Once per frame. */
  update(deltaSeconds: number, states: HoleStates, grid: Grid, rows: number, cols: number): void;
  /** Drops every effect and puts the cells back in their place. */
  clear(): void;
}

/** What a core's group carries in its user data. The picture stands on the hole's square, not on the core. */
export interface BlackHoleLook {
  visual: Group;
  halo: Mesh<PlaneGeometry, MeshBasicMaterial>;
  core: Mesh<PlaneGeometry, MeshBasicMaterial>;
  orbit: Mesh<PlaneGeometry, MeshBasicMaterial>;
  /**
   * Size and offsets are the goal; the from fields are where the present growth began. Offsets are
   * measured from the core's group.
   */
  size: number;
  fromSize: number;
  offsetX: number;
  offsetY: number;
  fromX: number;
  fromY: number;
  /**
   * A time on the visuals' own clock, or null when the picture was placed without a growth.
   */
  startedAt: number | null;
}

/**
 * Position and scale at take-off. Each frame is computed from these, so rounding and uneven frame
 * times don't add up.
 */
interface Flight {
  obj: SceneObject;
  target: ScenePoint;
  startedAt: number;
  x: number;
  y: number;
  sx: number;
  sy: number;
}

/**
 * The layers skip the depth test, so renderOrder decides which one lies on top. The halo's opacity
 * here holds only until the first update of its hole.
 */
const LAYER_LOOKS: Readonly<Record<BlackHoleLayer, { opacity: number; z: number; renderOrder: number }>> = {
  halo: { opacity: 0.6, z: 0.15, renderOrder: 71 },
  core: { opacity: 1, z: 0.2, renderOrder: 72 },
  orbit: { opacity: 1, z: 0.22, renderOrder: 73 },
};

const lookOf = (core: BoardCell): BlackHoleLook | undefined => core.obj?.userData.blackHoleVisual;

export function createBlackHoleVisuals(deps: BlackHoleVisualsDeps): BlackHoleVisuals {
  const { scene, cellPos, removeSceneObject } = deps;
  // A plane keeps the points where normal · point + constant is at least 0, so 10000 leaves the
  // view practically open until the board's size is known. Three.js applies a material's planes
  // only while the renderer has local clipping enabled.
  const [leftEdge, rightEdge, bottomEdge, topEdge] = [
    new Plane(new Vector3(1, 0, 0), 10000),
    new Plane(new Vector3(-1, 0, 0), 10000),
    new Plane(new Vector3(0, 1, 0), 10000),
    new Plane(new Vector3(0, -1, 0), 10000),
  ];
  const clippingPlanes = [leftEdge, rightEdge, bottomEdge, topEdge];
  const ribbons = new Map<SceneObject, BlackHoleRibbon>();
  // Holds the same objects as the ribbon map: pull adds to both and letGo removes from both. That
  // is why walking this set is enough to release every ribbon.
  const tugged = new Set<SceneObject>();
  // Rest positions of shifted parts, noted at the first shift and kept after release, so a later
  // tug starts from the same place.
  const tugOrigins = new WeakMap<Object3D, { x: number; y: number }>();
  const flights = new Set<Flight>();
  /** The cells in the rings of this frame. */
  const active = new Set<SceneObject>();
  const plane = new PlaneGeometry(BLACK_HOLE_ART_SIZE, BLACK_HOLE_ART_SIZE);
  let textures: Record<BlackHoleLayer, Texture> | null = null;
  // Runs only in update, so breathing, growth, tugs and flights all stand still when update isn't
  // called.
  let elapsedMs = 0;

  function layerTexture(layer: BlackHoleLayer): Texture {
    const texture = createCanvasTexture(getBlackHoleArt(deps.document).layers[layer]);
    // Shown at a fifth of its size.
    texture.generateMipmaps = true;
    // This filter reads the mipmaps, so it depends on their generation being switched on above.
    texture.minFilter = LinearMipmapLinearFilter;
    return texture;
  }

  function createLayer(layer: BlackHoleLayer): BlackHoleLook[BlackHoleLayer] {
    // All three textures are made with the first layer and shared by every later hole.
    textures ??= { halo: layerTexture('halo'), core: layerTexture('core'), orbit: layerTexture('orbit') };
    const { opacity, z, renderOrder } = LAYER_LOOKS[layer];
    // Geometry and texture are shared, but each mesh needs its own material because the halo's
    // opacity differs from hole to hole.
    const mesh = new Mesh(
      plane,
      new MeshBasicMaterial({
        map: textures[layer],
        transparent: true,
        opacity,
        depthWrite: false,
        depthTest: false,
        clippingPlanes,
      }),
    );
    mesh.position.z = z;
    mesh.renderOrder = renderOrder;
    return mesh;
  }

  /** Neither glow nor ribbons reach beyond the board. */
  function clipToBoard(rows: number, cols: number): void {
    // An empty board has no corner cells to measure; the planes keep their last place.
    if (!(rows > 0 && cols > 0)) return;
    const first = cellPos(0, 0);
    const last = cellPos(rows - 1, cols - 1);
    // Half a cell is added beyond the outermost centres. With six columns at x = 0 to 5 the
    // constants become 0.5 and 5.5, which keeps x from -0.5 to 5.5. Min and max make this work
    // whichever way rows and columns run.
    leftEdge.constant = 0.5 - Math.min(first.x, last.x);
    rightEdge.constant = 0.5 + Math.max(first.x, last.x);
    bottomEdge.constant = 0.5 - Math.min(first.y, last.y);
    topEdge.constant = 0.5 + Math.max(first.y, last.y);
  }

  function centerFor({ top, left, bottom, right }: BlackHoleBounds): { x: number; y: number } {
    // Averaging the corner cells also works for even sizes: columns 2 to 3 at x = 2 and 3 give
    // 2.5, between the cells.
    const first = cellPos(top, left);
    const last = cellPos(bottom, right);
    return { x: (first.x + last.x) / 2, y: (first.y + last.y) / 2 };
  }

  function placeAtOnce(look: BlackHoleLook, size: number, offsetX: number, offsetY: number): void {
    // Start and goal become equal, so the animation that follows in the same update leaves the
    // picture where it was put.
    Object.assign(look, { size, fromSize: size, offsetX, offsetY, fromX: offsetX, fromY: offsetY });
    look.startedAt = null;
    look.visual.scale.setScalar(size);
    look.visual.position.set(offsetX, offsetY, 0);
  }

  /** A board that was turned, resumed or brought back has moved the square without a growth. */
  function keepOnSquare(look: BlackHoleLook, { row, col, bounds }: BlackHoleState, center: ScenePoint): void {
    const slot = cellPos(row, col);
    const offsetX = center.x - slot.x;
    const offsetY = center.y - slot.y;
    // Compares the goal, not the present picture, so a running growth towards this square isn't
    // cut short.
    const isThere =
      look.size === bounds.size &&
      Math.abs(look.offsetX - offsetX) < 0.01 &&
      Math.abs(look.offsetY - offsetY) < 0.01;
    if (!isThere) placeAtOnce(look, bounds.size, offsetX, offsetY);
  }

  function animateHole(look: BlackHoleLook): void {
    const progress = look.startedAt === null ? 1 : clamp01((elapsedMs - look.startedAt) / GROWTH_MS);
    // The slide eases out without overshoot; only the scale goes too far and returns.
    const eased = 1 - (1 - progress) ** 3;
    const { visual, fromX, fromY } = look;
    visual.scale.setScalar(blackHoleGrowthScale(look.fromSize, look.size, progress));
    visual.position.set(fromX + (look.offsetX - fromX) * eased, fromY + (look.offsetY - fromY) * eased, 0);
    const breath = (1 - Math.cos((TAU * elapsedMs) / BLACK_HOLE_BREATH_MS)) / 2;
    look.orbit.rotation.z = (TAU * elapsedMs) / BLACK_HOLE_ORBIT_MS;
    // At rest the halo swings between 0.18 and 0.32. A growth adds up to 0.12 at its start, fading
    // to nothing at its end.
    look.halo.material.opacity = 0.18 + 0.14 * breath + 0.12 * (1 - progress);
  }

  function fly(flight: Flight, deltaSeconds: number): void {
    const { obj, target, x, y, sx, sy } = flight;
    const t = Math.min(1, (elapsedMs - flight.startedAt) / FLIGHT_MS);
    // Starts and ends slowly: 0 at t = 0, 0.5 at 0.5, 1 at 1.
    const eased = t * t * (3 - 2 * t);
    obj.position.x = x + (target.x - x) * eased;
    obj.position.y = y + (target.y - y) * eased;
    // The cell gets thin and long on its way. Halfway the width is 0.525 of its start and the
    // height 1.7 * 0.52 = 0.884; at the end 0.05 and 0.04 are left.
    obj.scale.set(sx * (1 - 0.95 * eased), sy * (1 + 0.7 * Math.sin(Math.PI * t)) * (1 - 0.96 * eased), 1);
    // The one value that builds up frame by frame, turning faster from 1.5 to 7.5 radians per
    // second.
    obj.rotation.z += deltaSeconds * (1.5 + 6 * t);
    if (t < 1) return;
    flights.delete(flight);
    removeSceneObject(obj);
  }

  function shift(part: Object3D, dx: number, dy: number): void {
    let origin = tugOrigins.get(part);
    if (!origin) {
      origin = { x: part.position.x, y: part.position.y };
      tugOrigins.set(part, origin);
    }
    // Set from the rest position rather than added to the present one, so repeated tugs don't
    // drift and a shift of 0, 0 restores the part exactly.
    part.position.x = origin.x + dx;
    part.position.y = origin.y + dy;
  }

  /** Moves what is seen of the cell. Its group stays in the slot: gravity compares the two. */
  function setTug(obj: SceneObject, dx: number, dy: number): void {
    // Without a front mesh every child moves except the depth card, which is placed separately
    // below. A hole's core is left out, because its picture is positioned by its own animation.
    const { blockFrontMesh, depthCard } = blockLook(obj);
    if (blockFrontMesh) shift(blockFrontMesh, dx, dy);
    else if (!obj.userData.blackHole) {
      for (const part of obj.children) if (part !== depthCard) shift(part, dx, dy);
    }
    // The resting height is asked for each time, since it depends on where the object is now.
    depthCard?.position.set(dx, deps.depthCardY(obj) + dy, depthCard.position.z);
  }

  /** A hole pulls at the cells of a weaker one, never the other way round. */
  function pullsAt(cell: BoardCell, core: BoardCell, state: BlackHoleState, states: HoleStates): boolean {
    const owner = blackHoleCoreOf(cell);
    if (!owner) return true;
    // A hole doesn't pull at cells it owns.
    if (owner === core) return false;
    for (const [other, otherState] of states) {
      // A negative result means this hole ranks before the owner. If the owner isn't in the list,
      // the cell is left alone.
      if (other === owner) return compareBlackHoles(state, otherState) < 0;
    }
    return false;
  }

  function pull(obj: SceneObject, row: number, col: number, target: ScenePoint, holeElapsedMs: number): void {
    const { x, y } = obj.position;
    const dx = target.x - x;
    const dy = target.y - y;
    // Dividing by the distance makes the shift as long as the tug in any direction, diagonals
    // included. A cell exactly on the middle has distance 0; dividing by 1 then gives no shift
    // instead of NaN.
    const share = blackHoleTugAmount(elapsedMs, row, col, holeElapsedMs) / (Math.hypot(dx, dy) || 1);
    // Marks the cell as pulled in this frame; otherwise the end of update would let it go again.
    active.add(obj);
    tugged.add(obj);
    setTug(obj, dx * share, dy * share);
    let ribbon = ribbons.get(obj);
    if (!ribbon) {
      ribbon = createBlackHoleRibbon(obj, clippingPlanes);
      ribbons.set(obj, ribbon);
      scene.add(ribbon.mesh);
    }
    shapeBlackHoleRibbon(ribbon, x, y, target, elapsedMs);
    // Swings between 0.16 and 0.27.
    ribbon.mesh.material.opacity = 0.16 + (0.11 * (1 + Math.sin(0.005 * elapsedMs))) / 2;
  }

  function isInSlot({ position }: SceneObject, row: number, col: number): boolean {
    const { x, y } = cellPos(row, col);
    return Math.abs(position.x - x) < SLOT_REACH && Math.abs(position.y - y) < SLOT_REACH;
  }

  function pullRing(
    core: BoardCell,
    state: BlackHoleState,
    target: ScenePoint,
    states: HoleStates,
    grid: Grid,
  ) {
    const { top, left, bottom, right } = state.bounds;
    // The ring is one cell wide, corners included, and cut off at the board's edges. A square of
    // size 2 away from the edges has 16 - 4 = 12 cells around it.
    for (let row = Math.max(0, top - 1); row <= Math.min(grid.length - 1, bottom + 1); row++) {
      for (let col = Math.max(0, left - 1); col <= Math.min(grid[row].length - 1, right + 1); col++) {
        if (row >= top && row <= bottom && col >= left && col <= right) continue;
        const cell = grid[row][col];
        if (cell?.obj && isInSlot(cell.obj, row, col) && pullsAt(cell, core, state, states)) {
          pull(cell.obj, row, col, target, state.elapsedMs);
        }
      }
    }
  }

  function letGo(obj: SceneObject): void {
    // delete tells whether the object was tugged, so one that never was keeps its parts untouched.
    if (tugged.delete(obj)) setTug(obj, 0, 0);
    const ribbon = ribbons.get(obj);
    if (!ribbon) return;
    ribbons.delete(obj);
    releaseBlackHoleRibbon(ribbon);
  }

  return {
    createGroup() {
      const size = deps.boardSize?.();
      if (size) clipToBoard(size.rows, size.cols);
      const group = new Group();
      const visual = new Group();
      const look: BlackHoleLook = {
        visual,
        halo: createLayer('halo'),
        core: createLayer('core'),
        orbit: createLayer('orbit'),
        size: 1,
        fromSize: 1,
        offsetX: 0,
        offsetY: 0,
        fromX: 0,
        fromY: 0,
        startedAt: null,
      };
      visual.add(...BLACK_HOLE_LAYERS.map((layer) => look[layer]));
      group.add(visual);
      blockLook(group).typeIdx = BLACK_HOLE_BLOCK_TYPE;
      // blackHole keeps the tug off the core's picture, and blackHoleVisual is where lookOf finds
      // the look again.
      Object.assign(group.userData, { fixed: true, blackHole: true, blackHoleVisual: look });
      return group;
    },
    centerFor,
    grow(core, _previous, next, { immediate = false } = {}) {
      const look = lookOf(core);
      if (!look) return;
      const center = centerFor(next);
      const offsetX = center.x - core.obj.position.x;
      const offsetY = center.y - core.obj.position.y;
      look.halo.material.opacity = 1;
      if (immediate) {
        placeAtOnce(look, next.size, offsetX, offsetY);
        return;
      }
      const { visual } = look;
      // Starts from the size shown now rather than from the previous bounds, so a growth that
      // interrupts another goes on without a jump.
      Object.assign(look, { size: next.size, fromSize: visual.scale.x, offsetX, offsetY });
      look.fromX = visual.position.x;
      look.fromY = visual.position.y;
      look.startedAt = elapsedMs;
    },
    absorb({ obj }, target) {
      if (!obj) return;
      // Must come before take-off: the flight moves the whole object, and a leftover shift or
      // ribbon would stay with a cell that has left the grid.
      letGo(obj);
      const { position, scale } = obj;
      flights.add({
        obj,
        target,
        startedAt: elapsedMs,
        x: position.x,
        y: position.y,
        sx: scale.x,
        sy: scale.y,
      });
    },
    update(deltaSeconds, states, grid, rows, cols) {
      elapsedMs += deltaSeconds * 1000;
      // A finished flight removes itself from the set during this loop, which a Set allows.
      for (const flight of flights) fly(flight, deltaSeconds);
      active.clear();
      if (states.length > 0) clipToBoard(rows, cols);
      for (const [core, state] of states) {
        const target = centerFor(state.bounds);
        const look = lookOf(core);
        if (look) {
          // Has to run before the animation, so that a moved square shows in this very frame.
          keepOnSquare(look, state, target);
          animateHole(look);
        }
        pullRing(core, state, target, states, grid);
      }
      // Catches cells that were swallowed, fell out of their slot or lost their hole since the
      // last frame. With no holes at all, every tugged cell is released here.
      for (const obj of tugged) if (!active.has(obj)) letGo(obj);
    },
    clear() {
      for (const obj of tugged) letGo(obj);
      // Cells in flight are off the board already, so they are removed at once rather than put
      // back. The holes' own pictures stay with their cores.
      for (const { obj } of flights) removeSceneObject(obj);
      flights.clear();
    },
  };
}
