/*
 * Builds the parts that load, draw and swap block pictures, and hands out their methods as one
 * object. The loader, the compositor and the animations work on the same texture caches, so a
 * picture stored by one is there for the others. The parts are made in order of need: the hidden
 * reward loader before the session that preloads its holes, and the session before the shield
 * retention that paints through it. Board, card counts and skull textures are read through
 * functions at each use. Only the skull shield has steps of its own here, where the retention
 * changes before the session repaints.
 */
import type { Mesh, Object3D, PlaneGeometry, Texture } from 'three';
import { createDecodedImageCache, type DecodedImageCache } from '../../../runtime/decoded-image-cache';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { createSkullShieldRetention, type SkullShieldRetention } from '../../blocks/skull/shield-retention';
import type { BlockType, BoardCell, BoardDimensions, GameBoard } from '../../board/types';
import type { CardStateFields } from '../../cards/types';
import {
  createHiddenRewardAnimationsView,
  type HiddenRewardAnimationsView,
} from '../../effects/specials/hidden-reward-animations-view';
import { createPortalGlowView, type PortalGlowView } from '../../effects/specials/portal-glow-view';
import { createCanvasTexture } from '../scene-primitives';
import type { BlockTextureCaches, TextureSlot } from './block-texture-caches';
import { createBlockTextureCompositor } from './block-texture-compositor';
import { createBlockTextureSession } from './block-texture-session';
import type { GameplayTextureReferences } from './gameplay-texture-references';
import { createHiddenRewardArt } from './hidden-reward-art';
import {
  createHiddenRewardTextureLoader,
  type HiddenRewardHole,
  type TextureProgress,
} from './hidden-reward-texture-loader';

/** The names are those of the ports, so that an assembly can hand its own on. */
export interface BlockTextureCompositionPorts
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'performance'> {
  readonly PLANE_GEO: PlaneGeometry;
  /**
   * Read anew whenever a part asks, so a change after assembly still counts.
   */
  readonly _botRunnerMode: boolean;
  readonly _boardDimensions: BoardDimensions;
  readonly _gameBoard: GameBoard;
  readonly _cardState: Pick<CardStateFields, 'centinelCount' | 'skullShieldCount'>;
  readonly _textureRefs: GameplayTextureReferences;
  readonly _blockTextureCaches: BlockTextureCaches;
  /**
   * Looked up at each update, so the view may be replaced after assembly.
   */
  readonly _awakeningWarningsView: {
    updateSkull(delta?: number): void;
    updateCursedStatue(delta?: number): void;
  };
  /**
   * This and the next two functions are handed to the session detached from the ports, so they
   * mustn't rely on `this`.
   */
  isHiddenRewardContainerCell(cell: BoardCell): boolean;
  syncBrickRewardOverlay(cell: BoardCell): void;
  refreshNextDisplay(): void;
}

/** Everything that loads, draws and swaps the pictures of blocks in one runtime instance. */
export interface BlockTextureComposition {
  preloadBlockTextures(onProgress?: TextureProgress): Promise<void>;
  preloadFixedTextures(onProgress?: TextureProgress): Promise<void>;
  /** After the other two. */
  preloadMysteryTargetHoleTextures(onProgress?: TextureProgress): Promise<void>;
  /**
   * The result can be null, so check it before use.
   */
  ensureHiddenRewardHole(containerId: string, rewardType: BlockType): HiddenRewardHole | null;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  /**
   * The same cache that the loader and the compositor load their images through.
   */
  _decodedImageCache: DecodedImageCache;
  _releaseDecodedCardImages(): void;
  attachPortalGlow(group: Object3D, frontMesh: Mesh): void;
  updatePortalGlow(group: Object3D): void;
  _portalGlowView: PortalGlowView;
  updateCardUpgradeFlips(now?: number): void;
  updateHiddenPortalRewards(now?: number): void;
  _hiddenRewardAnimationsView: HiddenRewardAnimationsView;
  /**
   * Takes a slot, so the texture may be null.
   */
  _applyBombTexture(texture: TextureSlot): void;
  _applySkullTexture(texture: TextureSlot): void;
  /** A Skull Shield card takes effect. */
  _activateSkullShield(): void;
  /** The last one has ended: covered skulls keep their shield for as long as they are covered. */
  _expireSkullShield(): void;
  _skullShieldRetention: Readonly<SkullShieldRetention>;
  updateSkullAwakenedFx(delta?: number): void;
  updateCursedStatueAwakenedFx(delta?: number): void;
}

export function createBlockTextureComposition(api: BlockTextureCompositionPorts): BlockTextureComposition {
  // These are taken once. Replacing them on the ports later has no effect here, so the caches and
  // references have to be filled in place.
  const { document, performance, _textureRefs: textureRefs, _blockTextureCaches: caches } = api;
  const isBotRunner = () => api._botRunnerMode;
  // Canvases drawn by any of the parts thus get the same filtering, wrapping and colour space.
  const textureFromCanvas = createCanvasTexture;
  // `Image` is read here once; later changes to the window's constructor don't reach the cache.
  const images = createDecodedImageCache({ Image: api.window.Image });
  const art = createHiddenRewardArt(document);
  // What the loader and the compositor have in common. Sharing `loadAssetImage` sends both to one
  // image cache.
  const drawing = { document, caches, textureFromCanvas, loadAssetImage: images.loadAssetImage };

  const hiddenRewards = createHiddenRewardTextureLoader({ ...drawing, art, isBotRunner });
  // The compositor's functions are spread first, so a field named below would win over one of the
  // same name.
  const session = createBlockTextureSession({
    ...createBlockTextureCompositor(drawing),
    caches,
    textureRefs,
    isBotRunner,
    preloadHoles: hiddenRewards.preloadHoles,
    // A function and not the board itself, so that the session follows when the ports get another
    // board.
    board: () => api._gameBoard,
    columns: () => api._boardDimensions.cols,
    isHiddenRewardContainerCell: api.isHiddenRewardContainerCell,
    syncBrickRewardOverlay: api.syncBrickRewardOverlay,
    refreshNextDisplay: api.refreshNextDisplay,
  });
  const portalGlow = createPortalGlowView({
    document,
    textureFromCanvas,
    getPlaneGeometry: () => api.PLANE_GEO,
  });
  const animations = createHiddenRewardAnimationsView({
    ...art,
    document,
    isBotRunner,
    // Grid and falling piece are fetched separately at each use, since either can be replaced
    // between frames.
    grid: () => api._gameBoard.grid,
    current: () => api._gameBoard.current,
    centinelCount: () => api._cardState.centinelCount,
    caches: () => caches,
    textures: () => textureRefs,
    ensureHiddenRewardHole: hiddenRewards.ensureHole,
  });
  // Keeps track of which skulls hold on to their shield after the last card. It changes faces
  // through the session's own setter, so it can only be made after the session.
  const shieldRetention = createSkullShieldRetention<TextureSlot>({
    grid: () => api._gameBoard.grid,
    setTexture: session.setSkullCellTexture,
    // Read late, because the skull textures may be set after this assembly, as they are once their
    // pictures have loaded.
    normalTexture: () => textureRefs.skullNormal,
    shieldTexture: () => textureRefs.skullShield,
    globalShieldActive: () => api._cardState.skullShieldCount > 0,
  });

  return {
    preloadBlockTextures: session.preloadBlocks,
    preloadFixedTextures: session.preloadFixed,
    preloadMysteryTargetHoleTextures: hiddenRewards.preloadMysteryTargets,
    ensureHiddenRewardHole: hiddenRewards.ensureHole,
    textureFromCanvas,
    _decodedImageCache: images,
    _releaseDecodedCardImages: images.releaseCards,
    attachPortalGlow: portalGlow.attach,
    updatePortalGlow: portalGlow.update,
    _portalGlowView: portalGlow,
    // The default is worked out at each call. A caller that passes one time to this and to the
    // portal update keeps both on the same moment.
    updateCardUpgradeFlips: (now = performance.now()) => animations.updateCardUpgradeFlips(now),
    updateHiddenPortalRewards: (now = performance.now()) => animations.updateHiddenPortalRewards(now),
    _hiddenRewardAnimationsView: animations,
    _applyBombTexture: session.applyBomb,
    // Passes the texture alone: without a test for protected cells, the session has no exceptions
    // to make.
    _applySkullTexture: (texture) => session.applySkull(texture),
    // Tells the retention first, then shows the shield on covered and open skulls alike.
    _activateSkullShield() {
      shieldRetention.activate();
      session.applySkull(textureRefs.skullShield);
    },
    // Lower `skullShieldCount` before calling this, as the retention judges by the live count.
    _expireSkullShield() {
      shieldRetention.expire();
      // `isProtected` names the exceptions, so it needs the expiry to have run. With one skull
      // under a cover and one in the open, the first keeps the shield and the second gets its
      // normal face.
      session.applySkull(textureRefs.skullNormal, shieldRetention.isProtected);
    },
    _skullShieldRetention: shieldRetention,
    // Called on the view itself, so its methods keep their `this`; a missing delta becomes 0.
    updateSkullAwakenedFx: (delta = 0) => api._awakeningWarningsView.updateSkull(delta),
    updateCursedStatueAwakenedFx: (delta = 0) => api._awakeningWarningsView.updateCursedStatue(delta),
  };
}
