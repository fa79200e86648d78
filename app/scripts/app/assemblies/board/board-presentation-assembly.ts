/*
 * Builds the parts that draw blocks and run the hints, and hands them out as one flat object. The
 * level state, the helper session, the hint dialog and the texture references come first; the
 * markup previews follow, then the intros, which take in the previews and both sessions, and the
 * textures, which share the references and caches. Some early parts need later ones, so they hold
 * arrow functions that look up `intros` and `textures` when called. Those callbacks must not run
 * before this function has built both. Card state and run progress are likewise read through `api`
 * at call time.
 */
import { cursedStatueCurseIntervalMs } from '../../../game/blocks/statue/rules';
import { createBoardLevelState } from '../../../game/board/game-board';
import { createRandomEditorItemSelector } from '../../../game/board/random-editor-item';
import { getBlackHoleArt } from '../../../game/effects/obstacles/black-hole-art';
import { createGameplayHelperSession } from '../../../game/launch/hints/gameplay-helper-session';
import {
  createGameplayIntroComposition,
  type GameplayIntroComposition,
} from '../../../game/launch/hints/gameplay-intro-composition';
import { createSpecialIntroSession } from '../../../game/launch/hints/special-intro-session';
import { MISSION_INTRO_HELPER_VERSION } from '../../../game/launch/intros/helper-keys';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import { createBlockPreviewMarkup } from '../../../game/render/block-preview-markup';
import { createBlockTextureCaches } from '../../../game/render/textures/block-texture-caches';
import {
  type BlockTextureComposition,
  createBlockTextureComposition,
} from '../../../game/render/textures/block-texture-composition';
import { createGameplayTextureReferences } from '../../../game/render/textures/gameplay-texture-references';
import { syncInventoryObstacleAnimations } from '../../../inventory/obstacle-animation-sync';
import { EDITOR_RANDOM_ITEM_TYPES, EDITOR_RANDOM_ITEM_WEIGHTS } from '../../../rules/block-catalog';
import { BLOCK_DEFS, isHourglassType, POTION_TYPE } from '../../../rules/block-table';
import { LAVA_HEAT_INTERVAL_MS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import type {
  BoardPresentationAssembly,
  BoardPresentationAssemblyPorts,
} from '../../ports/board-presentation';
import { createAfterLevelIntro } from './board-presentation-start';

/** How the board is shown and explained, before there is any game. The title may have begun to fill `caches`. */
export function createBoardPresentationAssembly(
  api: BoardPresentationAssemblyPorts,
  caches = createBlockTextureCaches(BLOCK_DEFS.length),
): BoardPresentationAssembly {
  // Shadows the global `document`, so the code below works on the one handed in by the ports.
  const { document } = api;
  const isCoopMode = () => api._runMode.coop;

  // Mutable and shared: the object is returned as `_boardLevelState`, and its pending gear matches
  // are also returned under a name of their own. Both names must keep pointing at one collection,
  // so empty it in place and do not assign a new one.
  const levelState = createBoardLevelState({ lavaHeatIntervalMs: LAVA_HEAT_INTERVAL_MS });

  const helpers = createGameplayHelperSession({
    hasSeenHelper: (key, version) => api._hasSeenHelper(key, version),
  });
  const hintDialog = createSpecialIntroSession({
    document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    now: () => api.performance.now(),
    isBackActionKey: api._isBackActionKey,
    isCoopMode,
    sendCoopHelperClose: (key) => api._sendCoopHelperClose(key),
    shouldPersistSeen: () => api._shouldPersistGameplayHelperSeen(),
    markSeenHelper: (key, version) => api._markSeenHelper(key, version),
    // `intros` is declared further down and itself takes in this dialog. The arrow function puts
    // off the lookup; passing the method directly would read the constant before it is set.
    stopXPIntroAnimation: () => intros._stopXPIntroAnimation(),
    stopMissionHintPreview: () => api._hintPreviews.stopMission(),
    clearPendingSecretHint() {
      // Pending hints are kept on the helper session, so the dialog gets small functions that
      // empty them there.
      helpers.pendingSecretHint = null;
    },
    clearPendingUpgradeTip() {
      helpers.pendingUpgradeTip = null;
    },
    resumeGameplay: () => api.resumeGameplayIfNotPaused(),
    drainCoopHelperOpens: () => api._drainCoopHelperOpens(),
  });

  const textureRefs = createGameplayTextureReferences();
  // The two members named here are taken out so that the spread of `previews` carries them neither
  // into the intros nor into the returned object.
  const { upgradeCardFlipMarkup, editorRandomPlaceholderKind, ...previews } = createBlockPreviewMarkup({
    ...caches,
    translate: api.t,
    escapeHtml: api.escHtml,
    // Passed as functions because the card state can change after this point; the markup then
    // shows the count that holds when it is made.
    getSkullShieldCount: () => api._cardState.skullShieldCount,
    getBombRadiusBonus: () => api._cardState.bombRadiusBonus,
    ensureHiddenRewardHole: (container, reward) => textures.ensureHiddenRewardHole(container, reward),
    blackHoleArtUrls: () => getBlackHoleArt(document).urls,
  });
  const randomEditorItemType = createRandomEditorItemSelector({
    weights: EDITOR_RANDOM_ITEM_WEIGHTS,
    types: EDITOR_RANDOM_ITEM_TYPES,
    // Asks for the time of the level that is active at the moment of the draw, not the one at
    // construction.
    levelTimeMs: () => api._runProgress.activeLevelConfig.timeMs,
    isHourglassType,
    isUnlimitedTimeMs,
    // Any type but the potion passes without asking the port. The potion passes only while
    // `_isPotionAvailable` says so, which is asked anew on each check.
    isAllowedType: (type) => type !== POTION_TYPE || api._isPotionAvailable(),
  });

  // The type is written out because the initializer uses `hintDialog`, whose callback refers back
  // to `intros`; inference could otherwise run in a circle. The same holds for `textures` and the
  // previews.
  const intros: GameplayIntroComposition = createGameplayIntroComposition(
    extendPorts(api, {
      ...previews,
      _gameplayHelperSession: helpers,
      _specialIntroSession: hintDialog,
    }),
  );
  // Held back from the returned object. The hint dialog still reaches it through `intros`.
  const { _stopXPIntroAnimation, ...publishedIntros } = intros;

  // Gets the very caches and references that are returned below, so a texture stored here is seen
  // by whoever reads them there.
  const textures: BlockTextureComposition = createBlockTextureComposition(
    extendPorts(api, { _textureRefs: textureRefs, _blockTextureCaches: caches }),
  );

  // The named members follow the spreads, so they win if a spread part has a member of the same
  // name.
  return {
    ...previews,
    ...publishedIntros,
    ...textures,

    _boardLevelState: levelState,
    _pendingGearMatchResolutions: levelState.pendingGearMatchResolutions,
    _gameplayHelperSession: helpers,
    _specialIntroSession: hintDialog,
    _textureRefs: textureRefs,

    blockTextures: caches.blockTextures,
    blockSymbolTextures: caches.blockSymbolTextures,
    blockGlowTextures: caches.blockGlowTextures,
    blockLuckyTextures: caches.blockLuckyTextures,
    blockOrientationTextures: caches.blockOrientationTextures,
    blockOrientationLuckyTextures: caches.blockOrientationLuckyTextures,
    blockPreviewURLs: caches.blockPreviewURLs,
    hiddenRewardHoleTextures: caches.hiddenRewardHoleTextures,
    hiddenRewardHolePreviewURLs: caches.hiddenRewardHolePreviewURLs,
    hiddenRewardGearObjectTextures: caches.hiddenRewardGearObjectTextures,

    _startAfterLevelIntro: createAfterLevelIntro({
      isCoop: isCoopMode,
      // Read when the intro starts, so missions set after construction are the ones that count.
      missions: () => api._missionState.currentMissions,
      missionHelperKey: (mission) => intros._missionIntroHelperKey(mission),
      // The version is part of the check, so all mission hints are looked up under this one
      // version.
      hasShown: (key) => helpers.hasShown(key, MISSION_INTRO_HELPER_VERSION),
      startAfterHelpers: (start) => api._levelIntroSequence.startAfterHelpers(start),
      startCoopIntro: (keys, start) => api._coopModal.startIntro(keys, start),
    }),
    // A call without a cell passes on `null`, not `undefined`.
    _lavaHeatBurnThreshold: (cell = null) => api._lavaHeatController.burnThreshold(cell),
    // The card's delay is read on each call, so a change to it counts from the next call on.
    _cursedStatueCurseIntervalMs: () => cursedStatueCurseIntervalMs(api._cardState.cursedStatueDelay),
    // Without an argument the whole document is searched; a caller that has redrawn one part can
    // pass that part as `root`.
    _syncInventoryObstacleAnimations: (root = document) => syncInventoryObstacleAnimations(root, document),
    randomEditorItemType,
  };
}
