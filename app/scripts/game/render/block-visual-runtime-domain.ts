/*
 * Creates the parts from which board blocks are made and connects them, in the order in which they
 * need each other. The materials come first, because the black holes borrow their way of removing
 * objects and the obstacles and blocks borrow their surfaces. Black holes come before the
 * obstacles, and these before the blocks, as each hands its group maker to the next. The owner
 * glow and the environment textures depend on outside things alone. No state is held here; the
 * parts share the plane, the texture tables and the materials.
 */
import type { BoxGeometry, Mesh, Object3D, PlaneGeometry, Scene, Texture, Vector3 } from 'three';
import type { BlockDef } from '../../rules/block-data';
import type { BlockType, SceneObject } from '../board/types';
import { type CoopOwnerGlow, createCoopOwnerGlow } from '../coop/board/owner-glow';
import { type BlackHoleVisuals, createBlackHoleVisuals } from '../effects/obstacles/black-hole-visuals';
import { type BlockMaterials, createBlockMaterials } from './block-materials';
import { type BlockVisuals, createBlockVisuals } from './block-visuals';
import {
  createFixedBlockVisuals,
  type FixedBlockVisuals,
  type FixedBlockVisualsDeps,
} from './fixed-block-visuals';
import type { BlockTextureCaches } from './textures/block-texture-caches';
import { createEnvironmentFxTextures, type EnvironmentFxTextures } from './textures/environment-fx-textures';
import type { GameplayTextureReferences } from './textures/gameplay-texture-references';

/**
 * The five tables are passed on by reference and not copied, so textures entered later can be seen
 * by the parts that hold them.
 */
export interface BlockVisualRuntimeDomainDeps
  extends Pick<
    BlockTextureCaches,
    | 'blockTextures'
    | 'blockSymbolTextures'
    | 'blockGlowTextures'
    | 'blockLuckyTextures'
    | 'blockOrientationLuckyTextures'
  > {
  document: Document;
  scene: Scene;
  box: BoxGeometry;
  planeGeometry: PlaneGeometry;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  textureRefs: GameplayTextureReferences;
  NORMAL_BLOCK_COUNT: number;
  BLOCK_DEFS: readonly BlockDef[];
  obstacleTypes: FixedBlockVisualsDeps['types'];
  cellPos(row: number, col: number): Vector3;
  /** Where an object's depth card rests at the object's present height. */
  depthCardY(object: Object3D): number;
  /**
   * Board size, game mode and falling piece are functions because they can change after everything
   * is built; a value read here would be frozen.
   */
  boardSize(): { rows: number; cols: number };
  isCoop(): boolean;
  isFixedEditorBlockType(type: BlockType): boolean;
  attachPortalGlow(group: Object3D, front: Mesh): void;
  enableFade(object: Object3D): void;
  /**
   * Null while no piece is falling, so whoever asks has to allow for that.
   */
  current(): { obj: SceneObject } | null;
  brickDepthColorFor(color: unknown, damaged?: boolean): string;
}

/** Everything from which the blocks on the board are made. */
export interface BlockVisualRuntimeDomain {
  materials: BlockMaterials;
  ownerGlow: CoopOwnerGlow;
  environmentFxTextures: EnvironmentFxTextures;
  blackHoleVisuals: BlackHoleVisuals;
  fixedBlockVisuals: FixedBlockVisuals;
  blockVisuals: BlockVisuals;
}

/**
 * Nothing is remembered between calls: each runs all the makers again. Keep the result and share
 * it, or blocks made by one set would be handled with the materials of another.
 */
export function createBlockVisualRuntimeDomain(deps: BlockVisualRuntimeDomainDeps): BlockVisualRuntimeDomain {
  const { document, scene, planeGeometry, textureFromCanvas, cellPos } = deps;

  const materials = createBlockMaterials({
    document,
    textureFromCanvas,
    brickDepthColorFor: deps.brickDepthColorFor,
  });
  // `isCoop` is handed over uncalled, which leaves it to the glow to ask for the mode when it
  // matters.
  const ownerGlow = createCoopOwnerGlow({
    document,
    planeGeometry,
    blockTextures: deps.blockTextures,
    blockSymbolTextures: deps.blockSymbolTextures,
    normalBlockCount: deps.NORMAL_BLOCK_COUNT,
    textureFromCanvas,
    isActive: deps.isCoop,
  });
  const environmentFxTextures = createEnvironmentFxTextures({ document, textureFromCanvas });
  // `removeSceneObject` travels as a bare function here, so it must work without `this`. Sharing
  // it means that black holes leave the scene by the same path as blocks.
  const blackHoleVisuals = createBlackHoleVisuals({
    document,
    scene,
    cellPos,
    removeSceneObject: materials.removeSceneObject,
    depthCardY: deps.depthCardY,
    boardSize: deps.boardSize,
  });
  // Gets the whole set of materials, and the black hole's group maker as the one obstacle part
  // that is built elsewhere.
  const fixedBlockVisuals = createFixedBlockVisuals({
    boxGeometry: deps.box,
    planeGeometry,
    materials,
    types: deps.obstacleTypes,
    createBlackHoleGroup: blackHoleVisuals.createGroup,
    pictures: deps.textureRefs,
  });
  // The block maker receives the test for fixed types together with the maker for them, so the two
  // have to agree on which types are obstacles. Its depth card material is the one from the shared
  // set, the same that obstacles can reach.
  const blockVisuals = createBlockVisuals({
    document,
    planeGeometry,
    textureFromCanvas,
    depthCardMaterial: materials.depthCardMaterial,
    BLOCK_DEFS: deps.BLOCK_DEFS,
    blockTextures: deps.blockTextures,
    blockGlowTextures: deps.blockGlowTextures,
    blockLuckyTextures: deps.blockLuckyTextures,
    blockOrientationLuckyTextures: deps.blockOrientationLuckyTextures,
    current: deps.current,
    isFixedEditorBlockType: deps.isFixedEditorBlockType,
    createFixedObstacleGroup: fixedBlockVisuals.createFixedObstacleGroup,
    attachPortalGlow: deps.attachPortalGlow,
    enableFade: deps.enableFade,
  });

  return {
    materials,
    ownerGlow,
    environmentFxTextures,
    blackHoleVisuals,
    fixedBlockVisuals,
    blockVisuals,
  };
}
