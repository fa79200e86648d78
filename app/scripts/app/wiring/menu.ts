/*
 * Wires parts of the title menu to the game: the unlock of the classic mode, the falling cubes and
 * the splash. Each function hands its module small callbacks that read the game when they are
 * called, so progress, sign-in and settings are current at that time. The cubes can be carried
 * over from a title stage that already exists, while the unlock and the splash are made anew at
 * each call.
 */
import { type ClassicUnlock, createClassicUnlock } from '../../campaign/classic-unlock';
import { createPageCubes } from '../../menu/title/page-cubes';
import { installSplashController, type SplashController } from '../../menu/title/splash-controller';
import { releaseSplashPromptView } from '../../menu/title/splash-prompt-view';
import type { StartCubes } from '../../menu/title/start-cubes';
import { publishedLobby } from '../../runtime/lobby-window';
import type { GamePorts } from '../ports/game-ports';
import type { TitleStage } from '../title-stage';

/** The classic mode, won with the first campaign world. */
export const createClassicReward = (game: GamePorts): ClassicUnlock =>
  createClassicUnlock({
    storage: game.persistentStore,
    // Undefined without a Google user; a Steam sign-in alone gives no id here.
    playerId: () => game._identity.googleUser?.sub,
    // A profile that has not been loaded counts as owning no cards.
    profileCards: () => game._profileStateSession.state?.ownedCards ?? [],
    readCampaignProgress: () => game.readCampaignProgress(),
    // The world is found by its id and not by its place in the list. The default length applies
    // when that world is missing or has no levelCount: a count of 12 gives 12, no count gives
    // LEVELS_PER_WORLD, and a count of 0 would stay 0.
    firstWorldLength: () =>
      game.getCampaignMapWorlds().find((world) => world.id === 1)?.levelCount ?? game.LEVELS_PER_WORLD,
    isLegalProgressSession: () => game._isLegalCampaignProgressSession(),
    syncMenuLayout: () => game._menuItemAvailability.syncLayout(),
    hintDialog: () => game._specialIntroSession,
    t: (key) => game.t(key),
    escHtml: (text) => game.escHtml(text),
    now: () => game.performance.now(),
    playSound: () => game.playXPOpenSound(),
  });

export interface StartCubesPorts {
  initStartCubes: StartCubes['init'];
  releaseStartCubes: StartCubes['release'];
  resizeStartCubes: StartCubes['resize'];
  resumeStartCubes: StartCubes['resume'];
  updateStartCubes: StartCubes['update'];
}

/** The cubes of a title that stands fall on. */
export function createStartCubesPorts(game: GamePorts, title: TitleStage | null): StartCubesPorts {
  // A new set is made only when there is none to take over. The ports below share one set, so a
  // release reaches the same cubes that were started.
  const cubes = title?.cubes ?? createPageCubes(game.document, game.blockTextures, game);
  return {
    initStartCubes: cubes.init,
    releaseStartCubes: cubes.release,
    resizeStartCubes: cubes.resize,
    resumeStartCubes: cubes.resume,
    updateStartCubes: cubes.update,
  };
}

/**
 * The timers, loadSettings and getAudioCtx are read from the game right here and must be in place
 * before the call. The arrow functions can wait for ports that are filled in later.
 */
export const installSplash = (game: GamePorts): SplashController =>
  installSplashController({
    window: game.window,
    document: game.document,
    startTimeout: game.startTimeout,
    cancelTimeout: game.cancelTimeout,
    isBootPreloadActive: () => game._bootPreloadIsActive(),
    isDesktopApp: () => game.IS_DESKTOP_APP,
    getControlInputSource: () => game._inputModeSession.source(),
    setCursorHidden: (isHidden) => game._setCursorHidden(isHidden),
    loadSettings: game.loadSettings,
    getAudioCtx: game.getAudioCtx,
    playMainMenuMusic: () => game.playMainMenuMusic(),
    refreshHighscoresInBackground: () => game.refreshHighscoresInBackground(),
    scheduleAttractor: () => game._attractorSchedule(game.ATTRACTOR_MAIN_IDLE_MS, game._attractorTick),
    releaseSplashPrompt: () => releaseSplashPromptView(game.document),
    releaseGameplayRenderer: () => game._releaseGameplayRenderer(),
    // Nobody waits for the presence, and its failure is the lobby's own.
    onMainMenuReady: () => void publishedLobby(game.window)?.syncSession?.(true),
  });
