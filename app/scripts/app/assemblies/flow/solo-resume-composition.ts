/*
 * Hands the game's live state, views and actions to the runtime that saves and resumes a solo
 * game. The state records are passed as the objects themselves, so what the runtime restores into
 * them is at once what the rest of the game sees. Three helpers supply the steps that need several
 * ports: choosing the card textures, refreshing the display before the pause is lifted, and
 * playing an intro whose outcome is a promise.
 */
import { Group } from 'three';
import {
  createSoloResumeRuntime,
  type SoloResumeRuntime,
} from '../../../game/outcome/solo-save/solo-resume-runtime';
import type { GamePorts } from '../../ports/game-ports';

/**
 * The functions below can reach only the ports named here, so a new use needs its name in this
 * list first. The four ports that `restoreCardTextures` asks for are among them, which is why the
 * whole `api` can be passed to it.
 */
export type SoloResumePorts = Pick<
  GamePorts,
  | '_activeWorldLevelInfo'
  | '_adminBotForecast'
  | '_anvilChains'
  | '_applyBombTexture'
  | '_applySkullTexture'
  | '_blackHoleField'
  | '_blockVisuals'
  | '_boardClearSession'
  | '_boardDimensions'
  | '_boardFlipActive'
  | '_boardGravitySession'
  | '_boardLevelState'
  | '_bombDrought'
  | '_bombEarthquakeQueue'
  | '_campaignEndgameStats'
  | '_campaignSession'
  | '_cancelLevelIntro'
  | '_cardState'
  | '_cursedStatueRefreshTexture'
  | '_earthquakeSession'
  | '_editorMode'
  | '_gameBoard'
  | '_gameTimerSession'
  | '_gameplayHelperSession'
  | '_gameplayHudController'
  | '_gearAnimations'
  | '_gearIndicatorFrontMesh'
  | '_gearOrientationView'
  | '_horizontalMotionState'
  | '_hudAwards'
  | '_interruptedGameFields'
  | '_isAdminModeActive'
  | '_jackpotRuntimeState'
  | '_jokerTransformSession'
  | '_isMatchPlayed'
  | '_launchPreparedGameplay'
  | '_lavaHeatVisuals'
  | '_legendaryResonance'
  | '_levelCompletionState'
  | '_levelIntroSequence'
  | '_levelIntroTimeBonus'
  | '_levelUniqueHiddenRewards'
  | '_materialConversionView'
  | '_mysteryRevealSession'
  | '_playGate'
  | '_portalCloseView'
  | '_potionLevelCompletion'
  | '_pushedBoardState'
  | '_rankingDuration'
  | '_resetGameplayInputState'
  | '_runMode'
  | '_runProgress'
  | '_secretRevealView'
  | '_setAdminBotMode'
  | '_setBlockVisualRotation'
  | '_skullDeathSequence'
  | '_skullShieldRetention'
  | '_survivalHazards'
  | '_survivalProgress'
  | '_syncEnvironmentalProtectionVisuals'
  | '_textureRefs'
  | '_translateLevelNames'
  | '_updateItemsPanel'
  | '_updateRankDisplay'
  | '_updateXPUI'
  | '_versusAttackSession'
  | '_versusAttackState'
  | '_versusHallucinations'
  | '_versusInterruptedGameSession'
  | '_versusParasiteSession'
  | '_versusParasiteView'
  | '_versusPieceRain'
  | '_worldFrameView'
  | '_worldRunContent'
  | '_xpState'
  | 'applyPosTilt'
  | 'blockPreviewMarkupForType'
  | 'buildGridVisuals'
  | 'cancelInterval'
  | 'cellPos'
  | 'clearCurrent'
  | 'createBlockGroup'
  | 'createFixedObstacleGroup'
  | 'createGhostGroup'
  | 'document'
  | 'dyingBlocks'
  | 'localizedContentText'
  | 'onResize'
  | 'persistentStore'
  | 'playMenuConfirmSound'
  | 'refreshNextDisplay'
  | 'resetGrid'
  | 'scene'
  | 'showStartScreen'
  | 'startInterval'
  | 'syncBrickRewardOverlay'
  | 't'
  | 'updateUI'
  | 'window'
>;

/** Bombs and skulls as the restored cards leave them. */
export function restoreCardTextures(
  api: Pick<GamePorts, '_textureRefs' | '_cardState' | '_applyBombTexture' | '_applySkullTexture'>,
): void {
  // Takes a narrower set of ports than the rest, so it can also be called where the full resume
  // ports aren't at hand. The card counts must already hold the restored values, since the choice
  // below is made once and doesn't follow later changes.
  const { bombPower, bombNormal, skullShield, skullNormal } = api._textureRefs;
  // A bonus of 1 or more gives the power texture and 0 gives the normal one, so a game saved
  // without the card also undoes a texture left from an earlier run.
  api._applyBombTexture(api._cardState.bombRadiusBonus > 0 ? bombPower : bombNormal);
  // Only having a shield matters, not how many: counts of 1 and 3 look the same.
  api._applySkullTexture(api._cardState.skullShieldCount > 0 ? skullShield : skullNormal);
}

/** Shows what has been restored. It runs when the player has been counted in. */
function finishRestore(api: SoloResumePorts): void {
  // The order matters at the end: the display is brought up to date step by step while the game is
  // still held, and the pause goes last.
  const { _runProgress: progress } = api;
  api.buildGridVisuals();
  // The mark is set here but not cleared, so a run that was saved with `adminUsed` keeps it even
  // when admin mode is off now.
  if (api._isAdminModeActive()) progress.adminUsed = true;
  // The game may have been saved in another language.
  api._translateLevelNames();
  // The award display and the HUD controller each receive the restored score directly. `updateUI`
  // further down is therefore told to preserve the score.
  api._hudAwards.syncScore(progress.score);
  api._gameplayHudController.setScore(progress.score);
  api._updateXPUI();
  api._updateItemsPanel();
  api.refreshNextDisplay();
  api._syncEnvironmentalProtectionVisuals();
  api.updateUI({ preserveScore: true });
  api._updateRankDisplay();
  api.onResize();
  // Lifted after all the refreshes, so play doesn't go on over a half-restored display. If one of
  // the steps above throws, this line isn't reached and the flag stays as it was.
  api._runMode.paused = false;
}

/**
 * Turns the intro's two callbacks into one answer: true when it played to its end, false when it
 * was cancelled. A cancelled intro is thus a normal result for the caller and not a rejection.
 */
const playResumeIntro = (api: SoloResumePorts): Promise<boolean> =>
  new Promise((resolve) => {
    // Must come before `play`. Called afterwards, it would cancel the intro that has just begun
    // and the promise would resolve to false.
    api._cancelLevelIntro();
    // A resumed level asks for no time bonus. A promise settles once, so if both callbacks should
    // fire, the first one decides.
    api._levelIntroSequence.play(() => resolve(true), { timeBonus: false, onCancel: () => resolve(false) });
  });

/** Build it when every record that it keeps exists; its session then waits for `install`. */
export function createSoloResumeComposition(api: SoloResumePorts): SoloResumeRuntime {
  // Kept in a local because two of the view's functions are passed on below as bare references.
  const frame = api._worldFrameView;
  return createSoloResumeRuntime({
    window: api.window,
    document: api.document,
    persistentStore: api.persistentStore,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,

    fields: api._interruptedGameFields,
    runMode: api._runMode,
    editorMode: api._editorMode,
    worldContent: api._worldRunContent,
    progress: api._runProgress,
    board: api._gameBoard,
    dimensions: api._boardDimensions,
    boardLevel: api._boardLevelState,
    completion: api._levelCompletionState,
    cards: api._cardState,
    xp: api._xpState,
    resonance: api._legendaryResonance,
    ranking: api._rankingDuration,
    survivalProgress: api._survivalProgress,
    survivalHazards: api._survivalHazards,
    bombDrought: api._bombDrought,
    hiddenRewards: api._levelUniqueHiddenRewards,
    attacks: api._versusAttackState,
    attackQueues: api._versusAttackSession,
    pieceRain: api._versusPieceRain,
    hallucinations: api._versusHallucinations,
    parasites: api._versusParasiteSession,
    parasiteView: api._versusParasiteView,
    interrupted: api._versusInterruptedGameSession,
    skullDeath: api._skullDeathSequence,
    dyingBlocks: api.dyingBlocks,
    earthquake: api._earthquakeSession,
    bombEarthquake: api._bombEarthquakeQueue,
    jackpot: api._jackpotRuntimeState,
    potion: api._potionLevelCompletion,
    gravity: api._boardGravitySession,
    joker: api._jokerTransformSession,
    mystery: api._mysteryRevealSession,
    anvils: api._anvilChains,
    pushed: api._pushedBoardState,
    gearAnimations: api._gearAnimations,
    conversion: api._materialConversionView,
    portalClose: api._portalCloseView,
    boardClear: api._boardClearSession,
    hudAwards: api._hudAwards,
    introBonus: api._levelIntroTimeBonus,
    blackHoles: api._blackHoleField,
    skullRetention: api._skullShieldRetention,
    timer: api._gameTimerSession,
    horizontal: api._horizontalMotionState,
    campaignStats: api._campaignEndgameStats,
    helpers: api._gameplayHelperSession,
    lavaVisuals: api._lavaHeatVisuals,
    botForecast: api._adminBotForecast,
    secretReveal: api._secretRevealView,
    campaignSession: api._campaignSession,

    // Entries wrapped like this look their port up at the time of the call. Entries passed without
    // a wrapper are fixed to what the port holds while this object is being built, so those ports
    // must be filled in beforehand.
    boardFlipActive: () => api._boardFlipActive(),
    isAdminModeActive: () => api._isAdminModeActive(),
    setAdminBotMode: (on, options) => api._setAdminBotMode(on, options),
    // The world comes from the level info for the current level number. When there is no info, or
    // the info has no world, the active level config stands in. The level number is read at the
    // call, so the answer follows a restored level.
    worldRef: () =>
      api._activeWorldLevelInfo(api._runProgress.level)?.world ?? api._runProgress.activeLevelConfig,
    translate: api.t,
    localizedText: (content) => api.localizedContentText(content),
    blockMarkup: api.blockPreviewMarkupForType,
    frameAsset: frame.frameAsset,
    loadFrameSlices: frame.loadSlices,
    playConfirm: () => api.playMenuConfirmSound(),

    cellPos: api.cellPos,
    tilt: api.applyPosTilt,
    rotate: api._setBlockVisualRotation,
    createBlock: api.createBlockGroup,
    createFixed: api.createFixedObstacleGroup,
    createGhost: api.createGhostGroup,
    // Makes a new group for each call. A shared one would collect the children of several pieces
    // and move them together.
    createEmpty: () => new Group(),
    // `void` drops the scene that `add` returns.
    addToScene: (object) => void api.scene.add(object),
    frontMesh: api._gearIndicatorFrontMesh,
    setOrientation: api._gearOrientationView.setIndicator,
    attachLucky: (object) => void api._blockVisuals.attachLuckyHalo(object),
    syncReward: api.syncBrickRewardOverlay,
    refreshStatue: api._cursedStatueRefreshTexture,

    prepareRestore: () => api._resetGameplayInputState(),
    clearCurrent: () => api.clearCurrent(),
    resetGrid: () => api.resetGrid(),
    // The card records are passed to the runtime as `cards`; this has to run once they are filled,
    // because the textures are chosen from their counts.
    restoreCardTextures: () => restoreCardTextures(api),
    finishRestore: () => finishRestore(api),
    launchGameplay: api._launchPreparedGameplay,
    // Does nothing when `_isMatchPlayed` answers true, so the start screen isn't laid over the
    // match.
    returnToMenu() {
      // A match may be what came in between.
      if (!api._isMatchPlayed()) api.showStartScreen();
    },
    // The play gate is separate from the `paused` flag that `finishRestore` clears. Neither of
    // these two steps does the work of the other.
    startPlay: () => api._playGate.setRunning(true),
    // Resolves to false when the intro is cancelled, so the runtime has to look at the answer and
    // not only wait for it.
    playResumeIntro: () => playResumeIntro(api),
  });
}
