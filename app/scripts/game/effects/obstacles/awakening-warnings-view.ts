/*
 * Fades an awakened face in over skulls and cursed statues that are about to be touched, and out
 * again when the danger has passed. Each update works out the targets from the height of whatever
 * approaches, then walks the grid and moves every hazard's level one step towards open or closed.
 * The level is kept on the cell, the overlay mesh in the userData of its object, so both travel
 * with the block. Overlays are made on first need and stay until clearBoard removes them. Shields
 * suppress targets and also close eyes that are already open.
 */
import { Mesh, type MeshBasicMaterial, type PlaneGeometry, type Texture } from 'three';
import { SKULL_TYPE } from '../../../rules/block-table';
import { HALF_HEIGHT } from '../../../rules/slot-center';
import type { BoardCell, Grid, SceneObject } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { createArtworkMaterial } from '../../render/artwork-material';
import { blockLook } from '../../render/block-look';
import { hiddenRewardHoleKey } from '../../render/textures/block-artwork';
import type { BlockTextureCaches, TextureSlot } from '../../render/textures/block-texture-caches';

/** The time of a full fade, in or out. */
export const SKULL_AWAKEN_FADE_SECONDS = 0.3;
export const CURSED_STATUE_AWAKEN_FADE_SECONDS = 0.3;

/** Something that may come to rest on a hazard: a cell of the board or the falling piece. */
export type ApproachingCell = BoardCell | FallingPiece;

export interface AwakeningWarningsDeps {
  planeGeometry: PlaneGeometry;
  getGrid(): Grid;
  getCols(): number;
  getCurrent(): FallingPiece | null;
  /** The falling piece's continuous height. */
  currentY(): number;
  getSkullAwakenedTexture(): TextureSlot;
  getSkullShieldCount(): number;
  /** A covered skull keeps its shield after the card has ended. */
  isSkullShieldRetained(skull: BoardCell): boolean;
  /** The skull that is killing the player right now. */
  getSkullDeathObject(): SceneObject | null | undefined;
  isSkullLethalVictim(victim: ApproachingCell, skull: BoardCell): boolean;
  getCursedStatueAwakenedTexture(): TextureSlot;
  getHiddenRewardHoleTextures(): BlockTextureCaches['hiddenRewardHoleTextures'];
  /** Active cards that see through containers. */
  getCentinelCount(): number;
  getCursedStatueShield(): number;
  cursedStatueCanWake(row: number, col: number, above: ApproachingCell): boolean;
}

/** Opens a skull's eyes, and a statue's, just before something comes to rest on it that wakes it. */
export interface AwakeningWarningsView {
  /** Both are called once per frame, with the time since the last one. */
  updateSkull(deltaSeconds?: number): void;
  updateCursedStatue(deltaSeconds?: number): void;
  /** Leaves nothing of the warnings on the present board. */
  clearBoard(): void;
  /** The skull's awakened face, made if it has none. */
  ensureSkullOverlay(cell: BoardCell): Mesh | null;
  /** What the falling piece is about to wake. */
  currentSkullTarget(): BoardCell | null;
  currentCursedStatueTarget(): BoardCell | null;
}

/**
 * The names under which an overlay is stored in the userData of a block's object; there is at most
 * one of each per block.
 */
type OverlayKey = 'skullAwakenedOverlay' | 'cursedStatueAwakenedOverlay';
type Overlay = Mesh<PlaneGeometry, MeshBasicMaterial>;

/**
 * Measured from the skull's face, which is the overlay's parent, whereas the statue's offset is
 * measured from the whole block.
 */
const SKULL_OVERLAY_Z = 0.015;
/** Just in front of the statue's box. */
const STATUE_OVERLAY_Z = 0.501;
const OVERLAY_RENDER_ORDER = 2;
const AWAKENED_STATUE_CONTAINER = 'cursed_statue_awakened';
/** Keeps a piece that exactly fills a slot out of the one below. */
const EDGE_TOLERANCE = 0.000001;

const isCursedStatue = (cell: BoardCell): boolean => cell.kind === 'cursed_statue';

const isPaintedMesh = (part: SceneObject): boolean =>
  (part as Mesh).isMesh && Boolean(((part as Mesh).material as MeshBasicMaterial).map);

/**
 * Prefers the front mesh recorded in the block's look and otherwise takes the first direct child
 * that has a texture.
 */
const skullFace = (obj: SceneObject): SceneObject | undefined =>
  blockLook(obj).blockFrontMesh ?? obj.children.find(isPaintedMesh);

/**
 * Moves a level by one step and keeps it from 0 to 1; a missing level counts as 0. An awake hazard
 * at 0.5 with a step of 0.67 ends at 1, not 1.17.
 */
function fade(level: number | undefined, isAwake: boolean, step: number): number {
  return Math.min(1, Math.max(0, (level ?? 0) + (isAwake ? step : -step)));
}

function overlayOf(obj: SceneObject, key: OverlayKey): Overlay | null {
  return (obj.userData[key] as Overlay | undefined) ?? null;
}

/**
 * Frees the material, which belongs to this overlay alone. The plane geometry is shared between
 * overlays and the texture comes from outside, so neither is disposed here.
 */
function discardOverlay(obj: SceneObject, key: OverlayKey): void {
  const overlay = overlayOf(obj, key);
  if (!overlay) return;
  overlay.removeFromParent();
  overlay.material.dispose();
  delete obj.userData[key];
}

export function createAwakeningWarningsView(deps: AwakeningWarningsDeps): AwakeningWarningsView {
  // Refilled by findStatueTargets on each statue update; it is a set because a landing block and
  // the piece may point at the same statue.
  const statueTargets = new Set<BoardCell>();

  function attachOverlay(
    obj: SceneObject,
    key: OverlayKey,
    parent: SceneObject,
    map: Texture,
    z: number,
  ): Overlay {
    // A material of its own lets each hazard fade separately. It starts invisible, and the update
    // that asked for it sets the opacity.
    const material = createArtworkMaterial(map, { transparent: true, opacity: 0, depthWrite: false });
    const overlay: Overlay = new Mesh(deps.planeGeometry, material);
    overlay.position.z = z;
    overlay.renderOrder = OVERLAY_RENDER_ORDER;
    parent.add(overlay);
    obj.userData[key] = overlay;
    return overlay;
  }

  /** The row below the one that a block of this height has begun to enter. */
  const rowBelow = (height: number): number => Math.floor(HALF_HEIGHT - (height - 0.5 + EDGE_TOLERANCE)) + 1;
  // The board is centred on x = 0: with 10 columns, x = -4.5 gives column 0 and x = 4.5 gives
  // column 9.
  const colAt = (x: number): number => Math.floor(x + deps.getCols() / 2);

  function currentSkullTarget(): BoardCell | null {
    const piece = deps.getCurrent();
    if (!piece || deps.getSkullShieldCount() > 0) return null;
    // If HALF_HEIGHT is 7, a height of -4.5 gives floor(11.999999) + 1 = 12, while -4.51 gives
    // floor(12.009999) + 1 = 13. The piece must dip into a row before the one below it is warned.
    const row = rowBelow(deps.currentY());
    // Row 0 has nothing above it to fall from. A row below the board or an empty cell yields no
    // skull, and the type check then returns null.
    const skull = row > 0 ? deps.getGrid()[row]?.[colAt(piece.obj.position.x)] : null;
    if (skull?.type !== SKULL_TYPE || deps.isSkullShieldRetained(skull)) return null;
    return deps.isSkullLethalVictim(piece, skull) ? skull : null;
  }

  function ensureSkullOverlay(cell: BoardCell): Overlay | null {
    const texture = deps.getSkullAwakenedTexture();
    const face = cell.obj && skullFace(cell.obj);
    if (!texture || !face) return null;
    const overlay = overlayOf(cell.obj, 'skullAwakenedOverlay');
    // An overlay is reused only while it still hangs on the present face. If the block's look has
    // been rebuilt, the old one is discarded and a new one is attached.
    if (overlay?.parent === face) return overlay;
    discardOverlay(cell.obj, 'skullAwakenedOverlay');
    return attachOverlay(cell.obj, 'skullAwakenedOverlay', face, texture, SKULL_OVERLAY_Z);
  }

  // Serves both the falling piece and blocks moved by gravity. A statue whose curse is already
  // pending is left out, and the final word lies with cursedStatueCanWake.
  function statueBelow(approaching: ApproachingCell, height: number): BoardCell | null {
    const row = rowBelow(height);
    const col = colAt(approaching.obj.position.x);
    const statue = row > 0 ? deps.getGrid()[row]?.[col] : null;
    if (!statue || !isCursedStatue(statue) || statue._cursePending) return null;
    return deps.cursedStatueCanWake(row, col, approaching) ? statue : null;
  }

  function currentCursedStatueTarget(): BoardCell | null {
    const piece = deps.getCurrent();
    return piece && !(deps.getCursedStatueShield() > 0) ? statueBelow(piece, deps.currentY()) : null;
  }

  function findStatueTargets(): void {
    statueTargets.clear();
    if (deps.getCursedStatueShield() > 0) return;
    for (const cells of deps.getGrid()) {
      for (const cell of cells) {
        if (!cell?._landedByBoardGravity || !cell.obj) continue;
        // The drawn height counts here, not the cell's row in the grid, so a block that is still
        // sliding down wakes the statue when it is seen to arrive.
        const statue = statueBelow(cell, cell.obj.position.y);
        if (statue) statueTargets.add(statue);
      }
    }
    const statue = currentCursedStatueTarget();
    if (statue) statueTargets.add(statue);
  }

  /** A statue that hides something shows it in its open face while a card sees through it. */
  function awakenedStatueTexture({ hiddenRewardType }: BoardCell, plain: Texture): Texture {
    if (!(deps.getCentinelCount() > 0)) return plain;
    // A missing, fractional or negative type means that there is no reward to show.
    if (!Number.isInteger(hiddenRewardType) || (hiddenRewardType as number) < 0) return plain;
    const key = hiddenRewardHoleKey(AWAKENED_STATUE_CONTAINER, hiddenRewardType as number);
    // Falls back to the plain face as long as no texture exists under this key.
    return deps.getHiddenRewardHoleTextures()[key] ?? plain;
  }

  function ensureStatueOverlay(cell: BoardCell, plain: Texture): Overlay {
    const map = awakenedStatueTexture(cell, plain);
    const overlay = overlayOf(cell.obj, 'cursedStatueAwakenedOverlay');
    if (overlay) {
      // Set on every update, so the reward appears and disappears with the card. One texture
      // replaces another, so the material need not be compiled again.
      overlay.material.map = map;
      return overlay;
    }
    return attachOverlay(cell.obj, 'cursedStatueAwakenedOverlay', cell.obj, map, STATUE_OVERLAY_Z);
  }

  return {
    updateSkull(deltaSeconds = 0) {
      // Without the texture the levels stay as they are, and fading goes on once it is there.
      if (!deps.getSkullAwakenedTexture()) return;
      // The share of a full fade that this frame covers: 0.15 seconds give 0.5. A negative time
      // counts as 0, so it cannot reverse a fade.
      const step = Math.max(0, deltaSeconds) / SKULL_AWAKEN_FADE_SECONDS;
      const target = currentSkullTarget();
      const killer = deps.getSkullDeathObject();
      const shielded = deps.getSkullShieldCount() > 0;
      for (const cells of deps.getGrid()) {
        for (const cell of cells) {
          if (cell?.type !== SKULL_TYPE || !cell.obj) continue;
          // The skull that is killing the player keeps its eyes open even when the piece no longer
          // points at it. It is compared by object because the dependency returns a scene object,
          // not a cell.
          const isAwake =
            !shielded && (cell === target || cell.obj === killer) && !deps.isSkullShieldRetained(cell);
          const level = fade(cell._skullAwakenedOpacity, isAwake, step);
          cell._skullAwakenedOpacity = level;
          // Spares skulls that have never woken a mesh of their own. Once an overlay exists the
          // loop goes on, so that the last step to 0 is written to it.
          if (level === 0 && !isAwake && !overlayOf(cell.obj, 'skullAwakenedOverlay')) continue;
          const overlay = ensureSkullOverlay(cell);
          if (overlay) overlay.material.opacity = level;
        }
      }
    },
    updateCursedStatue(deltaSeconds = 0) {
      const texture = deps.getCursedStatueAwakenedTexture();
      if (!texture) return;
      // Must run before the loop, which reads the set it fills.
      findStatueTargets();
      const step = Math.max(0, deltaSeconds) / CURSED_STATUE_AWAKEN_FADE_SECONDS;
      const shielded = deps.getCursedStatueShield() > 0;
      for (const cells of deps.getGrid()) {
        for (const cell of cells) {
          if (!cell?.obj || !isCursedStatue(cell)) continue;
          // An active curse keeps the statue awake after the block that woke it has stopped being
          // a target.
          const isAwake = !shielded && (Boolean(cell._curseActive) || statueTargets.has(cell));
          const level = fade(cell._curseAwakenedOpacity, isAwake, step);
          cell._curseAwakenedOpacity = level;
          if (level === 0 && !isAwake && !overlayOf(cell.obj, 'cursedStatueAwakenedOverlay')) continue;
          ensureStatueOverlay(cell, texture).material.opacity = level;
        }
      }
    },
    // Works on the grid that getGrid returns at this moment, so it has to run before that grid is
    // replaced.
    clearBoard() {
      for (const cells of deps.getGrid()) {
        for (const cell of cells) {
          if (!cell) continue;
          if (cell.obj) {
            discardOverlay(cell.obj, 'skullAwakenedOverlay');
            discardOverlay(cell.obj, 'cursedStatueAwakenedOverlay');
          }
          // Outside the check for an object, so that a cell without one also starts again from 0.
          delete cell._skullAwakenedOpacity;
          delete cell._curseAwakenedOpacity;
        }
      }
    },
    ensureSkullOverlay,
    currentSkullTarget,
    currentCursedStatueTarget,
  };
}
