/*
 * Turns upgrade cards over and redraws the moving rewards that can be seen inside containers. Two
 * updates are driven by the display clock: one scales the card objects in the scene in each frame
 * and redraws card canvases less often, the other redraws portal canvases. Both describe their
 * reward as a `MovingReward` and hand it to `redraw`, which paints the container faces on the
 * board and then the previews on the page. Poses are worked out from the time passed in, so
 * skipped frames do not slow the motion. The only state kept here is when each kind was last
 * drawn.
 */
import type { Mesh, MeshBasicMaterial, Object3D, Texture } from 'three';
import { PORTAL_ROT_SPEED, portalPulseScale } from '../../../rules/block-catalog';
import { CARD_UPGRADE_TYPE, MISTERY_TYPE, PORTAL_TYPE } from '../../../rules/block-table';
import { hiddenRewardContainerIdForCell } from '../../blocks/hidden-reward/containers';
import type { BlockType, BoardCell, Grid } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { hiddenRewardHoleKey } from '../../render/textures/block-artwork';
import type { BlockTextureCaches } from '../../render/textures/block-texture-caches';
import type { GameplayTextureReferences } from '../../render/textures/gameplay-texture-references';
import type { HiddenRewardArt, HiddenRewardPose } from '../../render/textures/hidden-reward-art';
import { TILE_SIZE, type TileImage } from '../../render/textures/tile-canvas';

export interface HiddenRewardAnimationsDeps
  extends Pick<HiddenRewardArt, 'makeHiddenRewardHoleCanvas' | 'makeHiddenRewardGearObjectCanvas'> {
  document: Pick<Document, 'getElementsByClassName'>;
  /**
   * When true, both updates return before they touch the scene or a canvas.
   */
  isBotRunner(): boolean;
  grid(): Grid;
  current(): FallingPiece | null;
  /** Active cards that see through containers. */
  centinelCount(): number;
  caches(): BlockTextureCaches;
  textures(): Pick<
    GameplayTextureReferences,
    'cardUpgradeBackTexture' | 'cardUpgradeFrontImage' | 'cardUpgradeBackImage' | 'portalRewardImage'
  >;
  /** Makes the picture of this reward in this container, if there is none yet. */
  ensureHiddenRewardHole(containerId: string, rewardType: BlockType): unknown;
}

export interface CardFlipState {
  /** The back of the card shows. */
  back: boolean;
  scaleX: number;
}

/** Keeps upgrade cards turning over and hidden portals spinning, on the board and in every preview. */
export interface HiddenRewardAnimationsView {
  /** How every upgrade card lies at this time, in milliseconds. */
  cardUpgradeFlipState(now: number): CardFlipState;
  /** Both are called once per display frame, on every screen. */
  updateCardUpgradeFlips(now: number): void;
  updateHiddenPortalRewards(now: number): void;
  reset(): void;
}

/**
 * One full turn, from the front over the back to the front again.
 */
export const CARD_UPGRADE_FLIP_DURATION_MS = 2800;
/**
 * The least time between two canvas redraws. It holds for hidden cards as well as for portals,
 * with a separate clock for each.
 */
export const HIDDEN_PORTAL_CANVAS_FRAME_MS = 32;

const GEAR_CONTAINER = 'steampunk_gear';
/** A card seen from its edge. */
const EDGE_SCALE = 0.004;

/**
 * Eases from one scale to the other along half a cosine wave, within 0.05 of a turn, which is 140
 * ms. Outside that span the progress is clamped, so it gives `from` before the start and `to`
 * after the end. For phase 0.225, start 0.2, from 1 to 0.004, the progress is one half and the
 * result 0.502.
 */
function fold(phase: number, start: number, from: number, to: number): number {
  const progress = Math.min(1, Math.max(0, (phase - start) / 0.05));
  return from + (to - from) * (0.5 - Math.cos(Math.PI * progress) / 2);
}

export function cardUpgradeFlipState(now: number): CardFlipState {
  const phase = (now % CARD_UPGRADE_FLIP_DURATION_MS) / CARD_UPGRADE_FLIP_DURATION_MS;
  // The side changes at 0.25 and 0.75, just where the card is at its narrowest, so the swap of
  // pictures is hardly seen. At 700 ms the phase is 0.25: the back shows, with a scale of 0.004.
  // By 0.3 it lies fully open.
  const back = phase >= 0.25 && phase < 0.75;
  if (phase < 0.25) return { back, scaleX: fold(phase, 0.2, 1, EDGE_SCALE) };
  if (phase < 0.5) return { back, scaleX: fold(phase, 0.25, EDGE_SCALE, 1) };
  if (phase < 0.75) return { back, scaleX: fold(phase, 0.7, 1, EDGE_SCALE) };
  return { back, scaleX: fold(phase, 0.75, EDGE_SCALE, 1) };
}

/** One kind of reward that moves inside its containers. */
interface MovingReward {
  type: BlockType;
  holeCanvases: BlockTextureCaches['cardUpgradeHiddenCanvases'];
  gearCanvases: BlockTextureCaches['cardUpgradeGearObjectCanvases'];
  /** The class of its canvases on the page. */
  previewClass: string;
  image: TileImage;
  pose: HiddenRewardPose;
}

const isMesh = (part: Object3D): part is Mesh => (part as Mesh).isMesh;

export function createHiddenRewardAnimationsView(
  deps: HiddenRewardAnimationsDeps,
): HiddenRewardAnimationsView {
  // Minus infinity makes the first call pass the time check, whatever its clock says.
  let cardsDrawnAt = -Infinity;
  let portalsDrawnAt = -Infinity;

  function turnCard(obj: Object3D | undefined, scaleX: number, face: Texture | null | undefined): void {
    // The type of the cell is not enough: the object must itself be marked as a card, or it is not
    // squeezed.
    if (obj?.userData.typeIdx !== CARD_UPGRADE_TYPE) return;
    // Its height tells how large it is now: it may be growing out of a mystery block.
    obj.scale.x = obj.scale.y * scaleX;
    const material = obj.children.find(isMesh)?.material as MeshBasicMaterial | undefined;
    // The scale is already set, so a card turns even while its picture is missing. Leaving when
    // the face is unchanged keeps the material from being flagged in each frame.
    if (!face || !material || material.map === face) return;
    material.map = face;
    material.needsUpdate = true;
  }

  function turnCards({ back, scaleX }: CardFlipState): void {
    const face = back
      ? deps.textures().cardUpgradeBackTexture
      : deps.caches().blockTextures[CARD_UPGRADE_TYPE];
    const grid = deps.grid();
    for (let row = 0; row < grid.length; row++) {
      for (let col = 0; col < grid[row].length; col++) {
        const cell = grid[row][col];
        if (cell?.type === CARD_UPGRADE_TYPE) turnCard(cell.obj, scaleX, face);
      }
    }
    const piece = deps.current();
    if (piece?.type === CARD_UPGRADE_TYPE) turnCard(piece.obj, scaleX, face);
  }

  const contentOf = (cell: BoardCell): BlockType | null | undefined =>
    cell.type === MISTERY_TYPE ? cell.mysteryTargetType : cell.hiddenRewardType;

  /** The containers through which a card lets this reward be seen. */
  function containersShowing(type: BlockType): Set<string> {
    // A set, so that many containers of one kind cost a single redraw: cells with the same
    // container and reward share one canvas and texture.
    const containers = new Set<string>();
    // Without such a card no face on the board is redrawn, but the previews still are.
    if (!(deps.centinelCount() > 0)) return containers;
    for (const cells of deps.grid()) {
      for (const cell of cells) {
        if (cell && contentOf(cell) === type) containers.add(hiddenRewardContainerIdForCell(cell));
      }
    }
    const piece = deps.current();
    if (piece?.type === MISTERY_TYPE && piece.mysteryTargetType === type) containers.add('mistery');
    containers.delete('');
    return containers;
  }

  function redrawFace(container: string, reward: MovingReward): void {
    const { type, image, pose } = reward;
    // Must come before the lookups below, as it may be what fills the caches they read.
    deps.ensureHiddenRewardHole(container, type);
    const caches = deps.caches();
    const isGear = container === GEAR_CONTAINER;
    const canvas = (isGear ? reward.gearCanvases : reward.holeCanvases)[container];
    // For the gear, the texture is found by the reward alone. For other containers it takes the
    // container and the reward together.
    const texture = isGear
      ? caches.hiddenRewardGearObjectTextures[type]
      : caches.hiddenRewardHoleTextures[hiddenRewardHoleKey(container, type)];
    const containerImage = caches.hiddenRewardContainerImages[container];
    if (!canvas || !texture) return;
    if (isGear) deps.makeHiddenRewardGearObjectCanvas(image, TILE_SIZE, { ...pose, canvas });
    else if (containerImage) {
      deps.makeHiddenRewardHoleCanvas(containerImage, image, TILE_SIZE, { ...pose, canvas });
    } else return;
    // three.js uploads a canvas again only when told to. The returns above skip this when nothing
    // was drawn.
    texture.needsUpdate = true;
  }

  function redrawPreviews({ previewClass, image, pose }: MovingReward): void {
    const images = deps.caches().hiddenRewardContainerImages;
    for (const element of deps.document.getElementsByClassName(previewClass)) {
      const canvas = element as HTMLCanvasElement;
      // An element that names no container, or one whose image is not there, is skipped and keeps
      // what it shows.
      const containerImage = images[canvas.dataset.hiddenRewardContainer ?? ''];
      if (containerImage) {
        deps.makeHiddenRewardHoleCanvas(containerImage, image, TILE_SIZE, { ...pose, canvas });
      }
    }
  }

  function redraw(reward: MovingReward): void {
    for (const container of containersShowing(reward.type)) redrawFace(container, reward);
    redrawPreviews(reward);
  }

  return {
    cardUpgradeFlipState,
    updateCardUpgradeFlips(now) {
      if (deps.isBotRunner()) return;
      const flip = cardUpgradeFlipState(now);
      // Runs before the time check, so cards on the board turn smoothly at the full frame rate
      // while the canvases follow at their slower pace.
      turnCards(flip);
      if (now - cardsDrawnAt < HIDDEN_PORTAL_CANVAS_FRAME_MS) return;
      cardsDrawnAt = now;
      const { cardUpgradeBackImage, cardUpgradeFrontImage } = deps.textures();
      const image = flip.back ? cardUpgradeBackImage : cardUpgradeFrontImage;
      if (!image) return;
      const caches = deps.caches();
      redraw({
        type: CARD_UPGRADE_TYPE,
        holeCanvases: caches.cardUpgradeHiddenCanvases,
        gearCanvases: caches.cardUpgradeGearObjectCanvases,
        previewClass: 'upgrade-card-hidden-canvas',
        image,
        pose: { rewardScaleX: flip.scaleX },
      });
    },
    updateHiddenPortalRewards(now) {
      const image = deps.textures().portalRewardImage;
      // The image is checked before the time is noted, so the first call that has an image can
      // draw at once.
      if (deps.isBotRunner() || !image || now - portalsDrawnAt < HIDDEN_PORTAL_CANVAS_FRAME_MS) return;
      portalsDrawnAt = now;
      // The pulse is taken from the same angle, which keeps size and rotation in step.
      const angle = (now / 1000) * PORTAL_ROT_SPEED;
      const caches = deps.caches();
      redraw({
        type: PORTAL_TYPE,
        holeCanvases: caches.portalHiddenCanvases,
        gearCanvases: caches.portalGearObjectCanvases,
        previewClass: 'portal-hidden-canvas',
        image,
        pose: { rewardRotation: angle, rewardScale: portalPulseScale(angle) },
      });
    },
    reset() {
      // Lets the next call draw at once, even if its time is no later than that of the last
      // drawing.
      cardsDrawnAt = -Infinity;
      portalsDrawnAt = -Infinity;
    },
  };
}
