/*
 * Connects the game's ports to what runs when the page starts: the boot sequence and the guards
 * that listen from the beginning. The sequence mostly receives small functions that look at the
 * ports when they are called, so it sees the state of that moment and not of the wiring. The
 * guards are bound at once, and the handle returned for them is the way to take them off again.
 */
import { createDoublePressGuard } from '../../input/pointer/double-press-guard';
import { createZoomGuards } from '../../input/zoom-guards';
import type { SplashController } from '../../menu/title/splash-controller';
import { BLOCK_BASE_ASSET, LAVA_ASSET, STEEL_ASSET, WOODEN_CRATE_ASSET } from '../../rules/block-assets';
import { BLOCK_DEFS } from '../../rules/block-table';
import { BRICK_ASSET, BRICK_DAMAGED_ASSET } from '../../rules/brick-colors';
import { type BootSequence, createBootSequence } from '../boot-sequence';
import type { GamePorts } from '../ports/game-ports';
import type { TitleStage } from '../title-stage';

/** Every picture that the menu and the first board show. */
const menuAssets = (game: GamePorts): readonly string[] => [
  BLOCK_BASE_ASSET,
  ...BLOCK_DEFS.map((def) => game.blockAssetUrl(def)),
  BRICK_ASSET,
  BRICK_DAMAGED_ASSET,
  STEEL_ASSET,
  LAVA_ASSET,
  WOODEN_CRATE_ASSET,
];

/**
 * Values passed without an arrow function, such as the window, the timers, the two boot loading
 * operations and applySettings, are read during this call, so the ports must hold them by then.
 * Everything else is looked up on each use and may be filled in later.
 */
export const createBoot = (
  game: GamePorts,
  title: TitleStage | null,
  splash: SplashController,
): BootSequence =>
  createBootSequence({
    window: game.window,
    document: game.document,
    startTimeout: game.startTimeout,
    cancelTimeout: game.cancelTimeout,
    startInterval: game.startInterval,
    cancelInterval: game.cancelInterval,
    requestFrame: game.requestFrame,
    console,
    title,
    // The void drops what leave returns, so the boot sequence has nothing here to wait for. The
    // same goes for the other void calls below, while calls without it pass their result back.
    leaveTitle: (departure) => void splash.leave(departure),
    isMobile: () => game.IS_MOBILE_CLIENT,
    isDesktop: () => game.IS_DESKTOP_APP,
    isInRoom: () => game._challengePauseSession.isRoomActive(),
    isBotRunner: () => game._botRunnerMode,
    isRunning: () => game._runMode.running,
    isDesktopSignInPageRequest: () => game._isDesktopSignInPageRequest(),
    openAuthModal: () => void game.openAuthModal(),
    initGoogle: () => void game._initGoogle(),
    googleInitialized: () => game._googleIdentityButton.initialized,
    applyI18n: () => game.applyI18n(),
    translate: (key) => game.t(key),
    setProgress: game._bootLoading.progress,
    runDesktopUpdate: game._bootLoading.checkDesktopUpdate,
    loadCampaignData: () => game.loadCampaignData({ useCache: true }),
    preloadBlockTextures: (onProgress) => game.preloadBlockTextures(onProgress),
    preloadFixedTextures: (onProgress) => game.preloadFixedTextures(onProgress),
    preloadMysteryTextures: (onProgress) => game.preloadMysteryTargetHoleTextures(onProgress),
    resolveTexturesReady: () => game._textureRefs.resolveReady(),
    initStartCubes: () => game.initStartCubes(),
    applyLevelConfig: () => void game.applyLevelConfig(),
    resetGrid: () => void game.resetGrid(),
    alignBackHeader: () => game._alignVolverToChip(),
    applySettings: game.applySettings,
    restoreWebSplash: () => game._restoreWebSplashOnBoot(),
    // The list of pictures is put together when the preload is called, because each block's
    // address is asked from the ports.
    preloadMenuAssets: (onProgress) =>
      game._decodedImageCache.preloadAssets(menuAssets(game), { concurrency: 8, onProgress }),
    updateUI: () => game.updateUI(),
    releaseGameplayStage: () => game._releaseGameplayStage(),
    // The loop is read at this moment and handed over as a bare function, so replacing the port
    // afterwards does not change what was given to the scheduler.
    startLoop: () => game._appFrameScheduler.start(game.loop),
  });

export type PageGuards = ReturnType<typeof bindPageGuards>;

/** What listens from the start, ahead of every dialog. */
export function bindPageGuards(game: GamePorts) {
  // The first two guards are made here, while the controls intro belongs to the game and merely
  // offers the same bind and release operations. One list serves both directions, so exactly what
  // was bound is released, in the same order.
  const guards = [createZoomGuards(game.document), createDoublePressGuard(game), game._controlsIntro];
  for (const guard of guards) guard.bind();
  return {
    release() {
      for (const guard of guards) guard.release();
    },
  };
}
