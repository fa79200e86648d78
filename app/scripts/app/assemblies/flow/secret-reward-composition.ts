/*
 * Builds the operations for a level's secret and for rewards that drop onto the board, and returns
 * them as one flat record. The reveal view is created first because the reveal controller shows
 * clues through it and the secret rules clear its goggles preview. The triple-link session queues
 * rewards in the level state, and the falling-reward session gets the same level state to release
 * them from. Values that change during a run, such as the grid, the scene and the level config,
 * are passed as functions and read when needed.
 */
import type { HiddenRewardCellSession } from '../../../game/blocks/hidden-reward/cells';
import { createFallingRewardReleaseSession } from '../../../game/board/contacts/falling-reward-release';
import { createDeathmatchTripleRewards } from '../../../game/deathmatch/triple-link-rewards';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import { createLevelSecretRules } from '../../../game/outcome/secrets/level-secret-rules';
import { createSecretRevealController } from '../../../game/outcome/secrets/reveal-controller';
import { createSecretRevealView } from '../../../game/outcome/secrets/reveal-view';
import type { SecretRewardComposition } from '../../../game/outcome/secrets/reward-types';
import { fallSpeedValueToFallMs } from '../../../game/piece/fall/fall-speed';
import { infernoTripleReward, infernoTripleRewardCard } from '../../../game/rewards/triple-link-reward';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import type { BoardMechanicsPorts, BoardSetupComposition } from '../board/board-mechanics-types';

/**
 * The three setup operations aren't called by name below. They travel inside `api`, which is
 * handed whole to `extendPorts` for the view and for the falling rewards, so dropping one here
 * changes what those two can reach.
 */
export type SecretRewardPorts = BoardMechanicsPorts &
  Pick<
    BoardSetupComposition,
    'applyHiddenRewardToBlockCell' | 'createFixedObstacleCell' | 'syncBrickRewardOverlay'
  > & {
    _reserveUniqueHiddenRewardType: HiddenRewardCellSession['reserveUniqueHiddenRewardType'];
  };

/** The level's secret, and every reward that falls onto the board from above. */
export function createSecretRewardComposition(api: SecretRewardPorts): SecretRewardComposition {
  // These four objects are taken once, so they must stay the same objects for the whole session.
  // Their fields are read later through the functions below and may change freely.
  const { _gameBoard: board, _boardLevelState: levelState, _runMode: runMode, _runProgress: progress } = api;
  // Reads `board.grid` at each call, so a grid assigned after this point is the one that the view,
  // the rules and the falling rewards see.
  const grid = () => board.grid;
  // One of the three flags is enough. The controller and the rules share this function, so both
  // agree on what counts as a showcase.
  const isShowcase = (): boolean => runMode.demo || runMode.trailerCapture || runMode.videoRecording;
  const levelConfig = () => progress.activeLevelConfig;
  const secretGogglesAvailable = api._secretGogglesAvailableForActiveLevel;

  const view = createSecretRevealView(
    extendPorts(api, {
      now: () => api.performance.now(),
      getGrid: grid,
      getScene: () => api.scene,
      playHintSound: () => api.playSecretHintSound(),
    }),
  );
  const reveal = createSecretRevealController({
    view,
    getSecret: () => levelConfig().secret,
    isSecretUnlocked: () => levelState.secretState.unlocked,
    gogglesAvailable: secretGogglesAvailable,
    // The guide is looked up for the world that is active at the moment of the call, and `Boolean`
    // reduces whatever is found to yes or no.
    ownsSecretGuide: () => Boolean(api._ownedSecretGuide(api._activeLegendaryWorldKey())),
    getOnlineWorld: () => api._worldRunContent.onlineWorld,
    isVersus: () => runMode.versus,
    isShowcase,
  });
  const rules = createLevelSecretRules({
    editorIsSecretPatternType: (type) => api._editorIsSecretPatternType(type),
    editorCellType: (value) => api._editorCellType(value),
    activeLevelConfig: levelConfig,
    // Goes through `levelState` each time, so the rules follow a `secretState` that is replaced as
    // well as one that is changed in place.
    levelSecretState: () => levelState.secretState,
    isShowcase,
    grid,
    secretGogglesAvailable,
    clearSecretGogglesPreview: view.clearGoggles,
    playSecretFoundSound: () => api.playSecretFoundSound(),
    showSecretFoundNotice: () => api._showSecretFoundNotice(),
  });

  const links = createDeathmatchTripleRewards({
    // The falling rewards get the same condition as `isDeathmatchOrInferno`. Change both together,
    // or rewards could be queued in a mode that doesn't release them.
    isActive: () => api._isDeathmatchMode() || runMode.inferno,
    pendingRewards: () => levelState.pendingDeathmatchTripleRewards,
    // The inferno flag is read at the call, so one session serves both modes without being rebuilt
    // when the mode changes.
    rewardCardId: (blockType, size) => infernoTripleRewardCard({ inferno: runMode.inferno, blockType, size }),
    transformReward: (reward, blockType) =>
      infernoTripleReward(reward, { inferno: runMode.inferno, blockType }),
  });
  const falling = createFallingRewardReleaseSession(
    extendPorts(api, {
      grid,
      rows: BOARD_ROWS,
      cols: () => api._boardDimensions.cols,
      levelState,
      current: () => board.current,
      // Any one of seven signs makes the board busy. With one mystery reveal open, `length` is 1
      // and the answer is true; with none it is 0 and the next sign decides. `Boolean` hides
      // whether the answer came from a state object, a count or a flag.
      boardBusy: () =>
        Boolean(
          api._earthquakeSession.state ||
            api._earthquakeSession.resolutionPending ||
            api._bombEarthquakeQueue.state() ||
            api._mysteryRevealSession.reveals.length ||
            api._jokerTransformSession.transforms.length ||
            api._pendingGearMatchResolutions.size ||
            api._portalCloseView.active(),
        ),
      isDeathmatchOrInferno: () => api._isDeathmatchMode() || runMode.inferno,
      levelCompletePendingCascade: () => api._levelCompletionState.pendingCascade,
      levelAdvancePending: () => Boolean(api._levelCompletionState.pendingAdvance),
      secretGogglesAvailable,
      potionAvailable: () => api._isPotionAvailable(),
      unlimitedTime: () => isUnlimitedTimeMs(levelConfig().timeMs),
      // The draw uses the versus random source for the named event, not the `Math.random` that the
      // session also receives.
      sharedRandomItemType: (eventName: string) =>
        api.randomEditorItemType({ random: () => api._versusNextGameplayRandom(eventName) }),
      resolveRandomInitialCell: api._resolveRandomInitialCell,
      // `Scene.add` returns the scene; `void` drops it, so the session gets nothing back to hold
      // on to.
      addToScene: (object: Parameters<typeof api.scene.add>[0]) => void api.scene.add(object),
      cellMysteryTargetType: (value: unknown) => api._cellMysteryTargetType(value),
      reserveUniqueHiddenRewardType: api._reserveUniqueHiddenRewardType,
      markGravityLanding: api._markBoardGravityLanding,
      markMotion: api._markBoardGravityMotion,
      collectBoardItemAt: api._collectBoardItemAt,
      fallSpeedValueToFallMs,
      random: Math.random,
    }),
  );

  return {
    _secretRevealView: view,
    _normalizeLevelSecret: rules.normalize,
    _checkLevelSecretPattern: rules.checkPattern,
    _revealLevelSecretClues: reveal.revealClues,
    _updateSecretClueFlash: view.updateFlash,
    _clearSecretClueFlash: view.clearFlash,
    _useSecretGoggles: reveal.showGoggles,
    _updateSecretGogglesPreview: view.updateGoggles,
    _clearSecretGogglesPreview: view.clearGoggles,
    _queueDeathmatchTripleReward: links.queue,
    _releasePendingSecretRewards: falling.releaseSecretRewards,
    _releasePendingDeathmatchTripleRewards: falling.releaseDeathmatchTripleRewards,
    _secretRewardsNeedResolution: falling.needsResolution,
    _collectFallingSecretReward: falling.collectFallingReward,
    _secretRewardSweptContact: falling.sweptContact,
  };
}
