/*
 * Wires the board's background grid and the presentation of the world around it to the game's
 * ports. The grid is built by one call; a second one creates the frame, HUD, world interface,
 * transition, launcher and boot loading together, and their methods are then spread over separate
 * ports. Both read fixed tools from `game` while they are built and reach changing state through
 * functions. The question whether a match is being played is answered here, for the presentation
 * runtime and for the other ports alike.
 */
import type { Group } from 'three';
import { type BoardGridVisuals, createBoardGridVisuals } from '../../game/render/board-grid-visuals';
import { COMMUNITY_BASE_ASSET_DIR, SURVIVAL_ASSET_DIR } from '../../game/render/world-asset-resolver';
import type { GameplayLauncher } from '../../game/stage/gameplay-launcher';
import type { GameplayTransitionController } from '../../game/stage/gameplay-transition';
import type { WorldHudView } from '../../game/stage/hud/world-hud-view';
import type { WorldFrameView } from '../../game/stage/world-frame-view';
import { createWorldPresentationRuntime } from '../../game/stage/world-presentation-runtime';
import type { WorldUiController } from '../../game/stage/world-ui-controller';
import type { BootLoadingController, BuildInfo } from '../../runtime/boot-loading';
import { activeChallenge, lobbyChallenges } from '../../runtime/lobby-window';
import type { GamePorts } from '../ports/game-ports';

export interface BoardGridPorts {
  _boardGridVisuals: BoardGridVisuals;
  gridVisuals: Group;
  buildGridVisuals(): void;
}

/** The dark back of the board and its lines, drawn at once for the board that the game starts with. */
export function createBoardGridPorts(game: GamePorts): BoardGridPorts {
  const visuals = createBoardGridVisuals({
    scene: game.scene,
    // A function, because a rebuild has to see the size of the board at that moment; the colours
    // and alphas below are read once and stay as they are.
    dimensions: () => ({
      HW: game._boardDimensions.halfWidth,
      HH: game.HH,
      COLS: game._boardDimensions.cols,
      ROWS: game.ROWS,
    }),
    backgroundColor: game.BOARD_BACKGROUND_COLOR,
    backgroundAlpha: game.BOARD_BACKGROUND_ALPHA,
    gridAlpha: game.BOARD_GRID_ALPHA,
    edgeAlpha: game.BOARD_EDGE_ALPHA,
  });
  // The first drawing uses the dimensions that `game` holds now, so they must be set before this
  // factory runs. Later changes of size show after another call of `buildGridVisuals`.
  visuals.rebuild();
  return { _boardGridVisuals: visuals, gridVisuals: visuals.group, buildGridVisuals: visuals.rebuild };
}

export interface WorldPorts {
  _worldFrameView: WorldFrameView;
  _worldHudView: WorldHudView;
  _worldUi: WorldUiController;
  applyBiome: WorldUiController['applyBiome'];
  applyCampaignBiomeToElement: WorldUiController['applyCampaignBiomeToElement'];
  _nextPaint: WorldUiController['nextPaint'];
  preloadWorldUiAssets: WorldUiController['preloadAssets'];
  prepareWorldUiForDisplay: WorldUiController['prepareForDisplay'];
  _beginGameplayTransition: GameplayTransitionController['begin'];
  _cancelGameplayTransition: GameplayTransitionController['cancel'];
  _finishGameplayTransition: GameplayTransitionController['finish'];
  _launchPreparedGameplay: GameplayLauncher['launch'];
  /** A match has begun, and the player is still in it. */
  _isMatchPlayed(): boolean;
  _bootLoading: BootLoadingController;
}

/** What shows a world around the board, and the way into a game. */
export function createWorldPorts(game: GamePorts, buildInfo: BuildInfo): WorldPorts {
  // Without a lobby, or in a lobby without a match, the chain ends in undefined, and `Boolean`
  // makes that a plain no.
  const canPlayVersus = (id: string): boolean => Boolean(lobbyChallenges(game.window)?.match?.canPlay(id));
  // Three things must hold: there is an active challenge, its world has been launched, and the
  // lobby still lets the player play it. The null check has to come first, since the last step
  // reads the challenge's id. A player who has a challenge but hasn't launched its world gets
  // false without the lobby being asked. Nothing is remembered between calls, so the answer
  // follows the lobby and the launch state.
  function isMatchPlayed(): boolean {
    const challenge = activeChallenge(game.window);
    return (
      challenge !== null && game._versusWorldLaunch.launchedWorldKey !== '' && canPlayVersus(challenge.id)
    );
  }

  // Members passed by name, such as the camera and the timeouts, are taken from `game` now and
  // must exist already. Those behind arrows may be provided or replaced later.
  const { frame, hud, worldUi, transition, launcher, bootLoading } = createWorldPresentationRuntime({
    document: game.document,
    window: game.window,
    startTimeout: game.startTimeout,
    cancelTimeout: game.cancelTimeout,
    PageImage: game.PageImage,
    scene: game.scene,
    // The render runtime has built it.
    camera: game._gameplayCamera.camera!,
    cssAssetUrl: game._cssAssetUrl,
    onResize: () => game.onResize(),
    isSurvivalWorldRef: game._isSurvivalWorldRef,
    getCampaignAssetDir: game.getCampaignAssetDir,
    getCampaignWorldAssetId: game.getCampaignWorldAssetId,
    getCampaignBiomeAsset: game.getCampaignBiomeAsset,
    getCampaignWorldDef: game.getCampaignWorldDef,
    communityBackgroundUrl: game.communityBackgroundUrl,
    worldUiAsset: game.worldUiAsset,
    survivalAssetDir: SURVIVAL_ASSET_DIR,
    communityBaseAssetDir: COMMUNITY_BASE_ASSET_DIR,
    applyWorldUiTheme: (world) => game.applyWorldUiTheme(world),
    // Null stands for no opponent world, whether the level context is absent or has no world of
    // its own.
    getOpponentWorldRef: () => game._versusOpponentUiSession.levelContext()?.world ?? null,
    isBotRunner: () => game._botRunnerMode,
    ensureStage: () => game._ensureGameplayStage(),
    // This and the two editor getters below read the current value at each call; passing the
    // values themselves would freeze the state of the moment of wiring.
    getOnlineWorld: () => game._worldRunContent.onlineWorld,
    getEditorPlayMode: () => game._editorMode.playtest,
    getEditorCurrentWorld: () => game._editorDocument.currentWorld,
    preloadImage: (address) => game._preloadEditorImage(address),
    texturesReady: game._textureRefs.ready,
    translate: (key) => game.t(key),
    canPlayVersus,
    isMatchPlayed,
    startGame: (...start) => game.startGame(...start),
    hideStartScreen: () => game.hideStartScreen(),
    // Asked for at the call, so the runtime gets the renderer that the view lifecycle holds then,
    // not the one from the time of wiring.
    getRenderer: () => game._gameplayViewLifecycle.renderer,
    // The notice stops the whole page: a match that can't begin is given up before it.
    tellNoGraphics: () => void game.startTimeout(() => game.alertDialog(game.t('loading.noGraphics')), 0),
    buildInfo,
  });
  // The methods are handed out without their objects, so they mustn't rely on `this` being the
  // controller they came from.
  return {
    _worldFrameView: frame,
    _worldHudView: hud,
    _worldUi: worldUi,
    applyBiome: worldUi.applyBiome,
    applyCampaignBiomeToElement: worldUi.applyCampaignBiomeToElement,
    _nextPaint: worldUi.nextPaint,
    preloadWorldUiAssets: worldUi.preloadAssets,
    prepareWorldUiForDisplay: worldUi.prepareForDisplay,
    _beginGameplayTransition: transition.begin,
    _cancelGameplayTransition: transition.cancel,
    _finishGameplayTransition: transition.finish,
    _launchPreparedGameplay: launcher.launch,
    _isMatchPlayed: isMatchPlayed,
    _bootLoading: bootLoading,
  };
}
