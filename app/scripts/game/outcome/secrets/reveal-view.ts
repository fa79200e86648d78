/*
 * Draws two kinds of hints into the scene: pulsing ghost blocks that stay until they are cleared,
 * and a short flash of glints that ends itself. One preview and one flash can be held at a time,
 * each as a group with its starting time, and the update methods derive opacity, turn and size
 * from the time elapsed since then. Cells and types are also written into userData, from which the
 * pulse and the persistent snapshot read them back. Live objects can be handed over by detach and
 * restore, while persistentSnapshot and restorePersistent go through plain data and build new
 * objects.
 */
import {
  AdditiveBlending,
  Group,
  type Material,
  type Mesh,
  Sprite,
  SpriteMaterial,
  type Texture,
} from 'three';
import type { BlockType, Grid, GridPosition, SceneObject, ScenePoint } from '../../board/types';
import type { SecretPatternCell } from '../../launch/types';
import { createCanvasTexture } from '../../render/scene-primitives';
import { createSecretClueCanvas } from './clue-canvas';

export const SECRET_CLUE_DURATION_MS = 500;
export const SECRET_GOGGLES_PULSE_MS = 1800;

const GHOST_ORDER = 190;
/**
 * Above the ghosts' order: both are drawn without a depth test, so this order puts the glints on
 * top.
 */
const CLUE_ORDER = 200;
const CLUE_DEPTH = 1;
/** Opacity at rest, and how far the pulse lifts it. A ghost over a block has to shine through it. */
const EMPTY_GHOST = { rest: 0.15, pulse: 0.05 };
const OCCUPIED_GHOST = { rest: 0.32, pulse: 0.1 };

export interface SecretRevealViewDeps {
  document: Document;
  /** Milliseconds. */
  now(): number;
  getGrid(): Grid;
  getScene(): SceneObject;
  createBlockGroup(type: BlockType): SceneObject;
  /** Detaches an object and disposes what is its own. */
  removeSceneObject(object: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  playHintSound(): void;
}

export interface GogglesPreview {
  group: SceneObject;
  /**
   * The ghosts' own copies, gathered from all of them; none is shared with a block on the board.
   */
  materials: readonly Material[];
  startedAt: number;
}

export interface ClueFlash {
  group: SceneObject;
  startedAt: number;
}

/** What is in the scene. */
export interface SecretRevealObjects {
  readonly gogglesPreview: GogglesPreview | null;
  readonly clueFlash: ClueFlash | null;
}

/** What a saved game keeps of it. */
export interface SecretRevealSave {
  /**
   * Elapsed time is kept instead of the start, since a later session's clock may begin elsewhere.
   */
  goggles: { elapsedMs: number; pattern: SecretPatternCell[] } | null;
  clue: { elapsedMs: number; pattern: GridPosition[] } | null;
}

/** The glints and ghosts that give a level's secret away. */
export interface SecretRevealView extends SecretRevealObjects {
  /** False while a preview shows. */
  showGoggles(pattern: readonly SecretPatternCell[]): boolean;
  /**
   * The time has to come from the same clock as now(), because the start was read there.
   */
  updateGoggles(at?: number): void;
  clearGoggles(): void;
  showFlash(pattern: readonly GridPosition[], options?: { silent?: boolean }): void;
  updateFlash(at?: number): void;
  clearFlash(): void;
  /** The live objects, for a game that makes way for another. */
  snapshot(): SecretRevealObjects;
  /** Forgets them as well; whoever called takes their roots off the scene. */
  detach(): SecretRevealObjects;
  /**
   * Takes the objects over as they are and doesn't add them to the scene.
   */
  restore(saved: SecretRevealObjects): void;
  persistentSnapshot(): SecretRevealSave;
  restorePersistent(saved: SecretRevealSave | null | undefined): void;
  /** The light over a clue, made when the first one flashes. */
  readonly clueTexture: Texture | null;
  /** Call it when the textures on the graphics card are gone. */
  forgetTexture(): void;
}

/** The marks on the scene objects, from which a saved game is read. */
interface GhostMarks {
  secretGogglesGhost: true;
  secretGogglesRow: number;
  secretGogglesCol: number;
  secretGogglesType: BlockType;
  secretGogglesMaterials: Material[];
}

interface ClueMarks {
  secretClueRow: number;
  secretClueCol: number;
}

const ghostMarks = (ghost: SceneObject) => ghost.userData as GhostMarks;
const clueMarks = (clue: SceneObject) => clue.userData as ClueMarks;

export function createSecretRevealView(deps: SecretRevealViewDeps): SecretRevealView {
  const { now } = deps;
  let gogglesPreview: GogglesPreview | null = null;
  let clueFlash: ClueFlash | null = null;
  let clueTexture: Texture | null = null;

  /** From 0 to 1 and back within one pulse. */
  function ghostOpacity(row: number, col: number, wave: number): number {
    // The grid is read at each call, so a ghost changes its brightness when a block arrives in its
    // cell or leaves it.
    const { rest, pulse } = deps.getGrid()[row]?.[col] ? OCCUPIED_GHOST : EMPTY_GHOST;
    return rest + pulse * wave;
  }

  function createGhost({ row, col, type }: SecretPatternCell): SceneObject {
    const ghost = deps.createBlockGroup(type);
    // Maps each shared material to its one copy, so that parts which share a material within a
    // ghost go on sharing it.
    const own = new Map<Material, Material>();
    const opacity = ghostOpacity(row, col, 0);
    // Blocks share materials, and those must not fade with the ghost.
    const ownCopy = (material: Material): Material => {
      let copy = own.get(material);
      if (!copy) {
        copy = material.clone();
        // Without depth test and depth writing the ghost shows through a block in front of it and
        // hides nothing itself. The alpha test is off because a threshold above the low opacity
        // would discard the pixels altogether.
        Object.assign(copy, {
          transparent: true,
          depthWrite: false,
          depthTest: false,
          alphaTest: 0,
          opacity,
        });
        own.set(material, copy);
      }
      return copy;
    };
    ghost.traverse((part) => {
      const mesh = part as Mesh;
      if (!mesh.material) return;
      mesh.material = Array.isArray(mesh.material) ? mesh.material.map(ownCopy) : ownCopy(mesh.material);
      mesh.renderOrder = GHOST_ORDER;
    });
    const { x, y, z = 0 } = deps.cellPos(row, col);
    ghost.position.set(x, y, z);
    // The copies are listed here so that the pulse can reach them without walking through the
    // meshes again.
    Object.assign(ghost.userData, {
      secretGogglesGhost: true,
      secretGogglesRow: row,
      secretGogglesCol: col,
      secretGogglesType: type,
      secretGogglesMaterials: [...own.values()],
    } satisfies GhostMarks);
    return ghost;
  }

  function createClue({ row, col }: GridPosition, map: Texture): Sprite {
    // A material for each sprite, disposed with the flash; the texture is shared by them all.
    const clue = new Sprite(
      new SpriteMaterial({
        map,
        transparent: true,
        opacity: 0.3,
        depthWrite: false,
        depthTest: false,
        blending: AdditiveBlending,
      }),
    );
    const { x, y } = deps.cellPos(row, col);
    clue.position.set(x, y, CLUE_DEPTH);
    clue.scale.setScalar(0.85);
    clue.renderOrder = CLUE_ORDER;
    Object.assign(clue.userData, { secretClueRow: row, secretClueCol: col } satisfies ClueMarks);
    return clue;
  }

  const view: SecretRevealView = {
    get gogglesPreview() {
      return gogglesPreview;
    },
    get clueFlash() {
      return clueFlash;
    },
    get clueTexture() {
      return clueTexture;
    },

    showGoggles(pattern) {
      if (gogglesPreview) return false;
      const group = new Group();
      group.userData.secretGogglesPreview = true;
      for (const cell of pattern) group.add(createGhost(cell));
      deps.getScene().add(group);
      // Safe to read as ghosts throughout, since the group has no other children.
      const materials = group.children.flatMap((ghost) => ghostMarks(ghost).secretGogglesMaterials);
      gogglesPreview = { group, materials, startedAt: now() };
      return true;
    },
    updateGoggles(at = now()) {
      if (!gogglesPreview) return;
      const elapsed = Math.max(0, at - gogglesPreview.startedAt);
      // A cosine wave that starts and ends at 0: 450 ms give 0.5, 900 ms give 1 and 1800 ms give 0
      // again.
      const wave = (1 - Math.cos((2 * Math.PI * elapsed) / SECRET_GOGGLES_PULSE_MS)) / 2;
      for (const ghost of gogglesPreview.group.children) {
        const marks = ghostMarks(ghost);
        const opacity = ghostOpacity(marks.secretGogglesRow, marks.secretGogglesCol, wave);
        for (const material of marks.secretGogglesMaterials) material.opacity = opacity;
      }
    },
    clearGoggles() {
      if (!gogglesPreview) return;
      const { group } = gogglesPreview;
      // Forgotten before the removal, so the view no longer reports a preview while its objects
      // are taken apart.
      gogglesPreview = null;
      deps.removeSceneObject(group);
    },

    showFlash(pattern, { silent = false } = {}) {
      view.clearFlash();
      // Made once and kept for later flashes, until forgetTexture drops it.
      clueTexture ??= createCanvasTexture(createSecretClueCanvas(deps.document));
      const group = new Group();
      for (const cell of pattern) group.add(createClue(cell, clueTexture));
      deps.getScene().add(group);
      clueFlash = { group, startedAt: now() };
      if (!silent) deps.playHintSound();
    },
    updateFlash(at = now()) {
      if (!clueFlash) return;
      // A time before the start counts as the start.
      const progress = Math.max(0, (at - clueFlash.startedAt) / SECRET_CLUE_DURATION_MS);
      if (progress >= 1) {
        view.clearFlash();
        return;
      }
      // Starts at about 0.25 instead of 0, peaks at a progress of about 0.38 and reaches 0 at
      // about 0.84. The cap at 1 holds it there; beyond it the sine would turn negative.
      const strength = Math.sin(Math.PI * Math.min(1, 1.1 * progress + 0.08));
      // One full turn that eases in and out: a progress of 0.25 gives about 0.16 of it, and 0.5
      // gives half.
      const turn = 2 * Math.PI * progress ** 2 * (3 - 2 * progress);
      for (const clue of clueFlash.group.children as Sprite[]) {
        clue.material.opacity = strength;
        clue.material.rotation = turn;
        clue.scale.setScalar(0.85 + 0.3 * strength);
      }
    },
    clearFlash() {
      if (!clueFlash) return;
      const { group } = clueFlash;
      clueFlash = null;
      group.removeFromParent();
      // Disposing a material leaves its map alone, so the shared texture survives for the next
      // flash.
      for (const clue of group.children as Sprite[]) clue.material.dispose();
    },

    snapshot: () => ({ gogglesPreview, clueFlash }),
    detach() {
      const live = { gogglesPreview, clueFlash };
      gogglesPreview = null;
      clueFlash = null;
      return live;
    },
    restore(saved) {
      // Whatever shows now is removed first. Objects that are to come back must therefore have
      // been detached, or these calls would take them down too.
      view.clearGoggles();
      view.clearFlash();
      ({ gogglesPreview, clueFlash } = saved);
    },

    persistentSnapshot: () => ({
      goggles: gogglesPreview && {
        elapsedMs: now() - gogglesPreview.startedAt,
        pattern: gogglesPreview.group.children.map(ghostMarks).map((marks) => ({
          row: marks.secretGogglesRow,
          col: marks.secretGogglesCol,
          type: marks.secretGogglesType,
        })),
      },
      clue: clueFlash && {
        elapsedMs: now() - clueFlash.startedAt,
        pattern: clueFlash.group.children
          .map(clueMarks)
          .map(({ secretClueRow: row, secretClueCol: col }) => ({ row, col })),
      },
    }),
    restorePersistent(saved) {
      view.clearGoggles();
      view.clearFlash();
      if (saved?.goggles) {
        view.showGoggles(saved.goggles.pattern);
        // Moves the start back, so the pulse goes on where it stopped: a clock at 1000 and 300
        // elapsed give 700.
        gogglesPreview!.startedAt = now() - saved.goggles.elapsedMs;
        view.updateGoggles();
      }
      if (saved?.clue) {
        view.showFlash(saved.clue.pattern, { silent: true });
        clueFlash!.startedAt = now() - saved.clue.elapsedMs;
        // Draws the right moment at once, and clears the flash if its time was already over.
        view.updateFlash();
      }
    },
    forgetTexture() {
      // Drops the reference without disposing; the next flash makes a new texture.
      clueTexture = null;
    },
  };
  return view;
}
