import type { Mesh, MeshBasicMaterial, PlaneGeometry } from 'three';
import { findFrontMesh } from '../../blocks/gear/front-mesh';
import type { OrientedBlock } from '../../blocks/gear/rotation-policy';
import type { BlockType, Grid } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { blockLook } from '../../render/block-look';
import type { BlockTextureCaches } from '../../render/textures/block-texture-caches';
import { createOrientationGlows, type OrientationGlowDeps } from '../orientation-glow';

export interface GearOrientationViewDeps
  extends OrientationGlowDeps,
    Pick<
      BlockTextureCaches,
      'blockTextures' | 'blockLuckyTextures' | 'blockOrientationTextures' | 'blockOrientationLuckyTextures'
    > {
  getGrid(): Grid;
  getRows(): number;
  getCols(): number;
  getCurrent(): FallingPiece | null;
  isRunning(): boolean;
  isStandardBlockCell(block: OrientedBlock | null | undefined): boolean;
  isGearOrientableCell(block: OrientedBlock | null | undefined): boolean;
  normalizedBlockRotation(block: OrientedBlock): number;
  levelUsesManualGearRotation(): boolean;
  cellBlocksCurrentAt(row: number, col: number): boolean;
  /** The row in which the falling piece would come to rest. */
  calcGhostRow(): number;
}

/** One glowing notch of the landing guide. */
export interface OrientationGuideEntry {
  cell: OrientedBlock;
  mesh: Mesh<PlaneGeometry, MeshBasicMaterial>;
  /** Whether the angles agree. */
  aligned: boolean;
}

/** Shows how blocks are turned: a notch in every turned face, and a glow where the falling piece would fit. */
export interface GearOrientationView {
  frontMesh(block: OrientedBlock | null | undefined): Mesh | null;
  /** Shows or hides the notch on a standard block's face. */
  setIndicator(block: OrientedBlock, show: boolean): void;
  /** Whether the block is turned, so that it has a notch. */
  notchEligible(block: OrientedBlock): boolean;
  /** Marks the blocks that rest on gears, and gives every face its notch or takes it away. */
  updateIndicators(): void;
  /** The glows around the landing place. Once per frame; both in seconds. */
  updateGuide(deltaSeconds: number, nowSeconds: number): void;
  /** Takes every glow away. */
  clear(): void;
  /** Hands the guide's list over and starts an empty one. */
  detach(): OrientationGuideEntry[];
  restore(entries?: OrientationGuideEntry[]): void;
  /** The live list. */
  entries(): OrientationGuideEntry[];
  /** The glow pictures made so far. */
  textures(): ReturnType<ReturnType<typeof createOrientationGlows>['textures']>;
}

const GLOW_PERIOD_SECONDS = 1.05;

export function createGearOrientationView(deps: GearOrientationViewDeps): GearOrientationView {
  const glows = createOrientationGlows(deps);
  let guide: OrientationGuideEntry[] = [];
  /** What should glow in this frame, and whether it fits. Refilled, never replaced. */
  const wanted: OrientedBlock[] = [];
  const wantedAligned: boolean[] = [];

  const frontMesh: GearOrientationView['frontMesh'] = (block) => findFrontMesh(block?.obj);

  const isTurned = (block: OrientedBlock): boolean =>
    deps.isStandardBlockCell(block) && deps.normalizedBlockRotation(block) !== 0;

  /** The record that now stands for the block's object. */
  function liveRecord(block: OrientedBlock): OrientedBlock {
    const piece = deps.getCurrent();
    if (piece?.obj === block.obj) return piece;
    for (const row of deps.getGrid()) {
      for (const cell of row) if (cell?.obj === block.obj) return cell;
    }
    return block;
  }

  const notchEligible = (block: OrientedBlock): boolean => isTurned(liveRecord(block));

  function setIndicator(block: OrientedBlock, show: boolean): void {
    if (!deps.isStandardBlockCell(block)) return;
    const type = block.type as BlockType;
    const face = (show ? deps.blockOrientationTextures : deps.blockTextures)[type];
    const material = frontMesh(block)?.material as MeshBasicMaterial | undefined;
    if (!material || !face) return;
    const look = blockLook(block.obj);
    look.orientationNotched = show;
    const lucky = (show ? deps.blockOrientationLuckyTextures : deps.blockLuckyTextures)[type];
    const glowsLucky = Boolean(look.luckyGlow && lucky);
    if (glowsLucky) look.luckyOriginalMap = face;
    const map = glowsLucky ? lucky : face;
    if (material.map === map) return;
    material.map = map;
    material.needsUpdate = true;
  }

  function want(block: OrientedBlock, aligned: boolean): void {
    if (!isTurned(block) || wanted.includes(block)) return;
    wanted.push(block);
    wantedAligned.push(aligned);
  }

  /** Whether the piece would touch a block of its own kind there; if so, it may glow. */
  function offerTarget(piece: FallingPiece, row: number, col: number): 'aligned' | 'mismatch' | null {
    const cell = deps.getGrid()[row]?.[col];
    if (!cell || cell.type !== piece.type || cell._gearRotationPending || !deps.isStandardBlockCell(cell)) {
      return null;
    }
    const aligned = deps.normalizedBlockRotation(cell) === deps.normalizedBlockRotation(piece);
    want(cell, aligned);
    return aligned ? 'aligned' : 'mismatch';
  }

  /** The first cell below the piece that would stop it. */
  function supportRow({ row, col }: FallingPiece): number {
    const grid = deps.getGrid();
    for (let at = row + 1; at < deps.getRows(); at++) {
      if (grid[at]?.[col] && deps.cellBlocksCurrentAt(at, col)) return at;
    }
    return -1;
  }

  function findWanted(): void {
    wanted.length = 0;
    wantedAligned.length = 0;
    const piece = deps.getCurrent();
    if (!piece || !deps.isRunning() || piece.portalAnim) return;
    if (!deps.isStandardBlockCell(piece) || !deps.levelUsesManualGearRotation()) return;
    const landingRow = deps.calcGhostRow();
    const below = offerTarget(piece, supportRow(piece), piece.col);
    const left = offerTarget(piece, landingRow, piece.col - 1);
    const right = offerTarget(piece, landingRow, piece.col + 1);
    if (below || left || right) {
      want(piece, below === 'aligned' || left === 'aligned' || right === 'aligned');
    }
  }

  function isGuideCurrent(): boolean {
    if (wanted.length !== guide.length) return false;
    for (const { cell, aligned } of guide) {
      const at = wanted.indexOf(cell);
      if (at < 0 || wantedAligned[at] !== aligned) return false;
    }
    return true;
  }

  function clear(): void {
    const entries = guide;
    guide = [];
    for (const { cell, mesh } of entries) {
      mesh.removeFromParent();
      mesh.material.dispose();
      setIndicator(cell, notchEligible(cell));
    }
  }

  function showWanted(): void {
    wanted.forEach((cell, index) => {
      const aligned = wantedAligned[index];
      setIndicator(cell, true);
      const mesh = glows.create(aligned ? 'aligned' : 'mismatch');
      frontMesh(cell)?.add(mesh);
      guide.push({ cell, mesh, aligned });
    });
  }

  return {
    frontMesh,
    setIndicator,
    notchEligible,
    updateIndicators() {
      const grid = deps.getGrid();
      for (let row = 0; row < grid.length; row++) {
        for (let col = 0; col < grid[row].length; col++) {
          const cell = grid[row][col];
          if (!cell?.obj) continue;
          const onGear = grid[row + 1]?.[col]?.kind === 'steampunk_gear';
          if (onGear && deps.isGearOrientableCell(cell)) cell._gearOrientationMarked = true;
          setIndicator(cell, isTurned(cell));
        }
      }
    },
    updateGuide(_deltaSeconds, nowSeconds) {
      findWanted();
      if (!isGuideCurrent()) {
        clear();
        showWanted();
      }
      const pulse = (Math.sin((2 * Math.PI * nowSeconds) / GLOW_PERIOD_SECONDS) + 1) / 2;
      for (const { mesh } of guide) mesh.material.opacity = 0.52 + 0.48 * pulse;
    },
    clear,
    detach() {
      const entries = guide;
      guide = [];
      return entries;
    },
    restore(entries = []) {
      clear();
      guide = entries;
    },
    entries: () => guide,
    textures: glows.textures,
  };
}
