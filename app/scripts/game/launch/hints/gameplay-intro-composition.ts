/*
 * Joins the hint dialogs to the running game and returns the functions by which the game opens,
 * queues and closes them. A policy answers for tips and co-op messages, and a slot holds the
 * controller that builds the dialogs. A call for a dialog goes through the slot to that
 * controller, which works on the intro session and the helper session taken from the ports. State
 * that changes during play, such as the board and the run mode, is passed as small functions and
 * read when needed.
 */
import type { GamePorts } from '../../../app/ports/game-ports';
import { _BLOCK_ID_TO_IDX, blockIdToIndex } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { WORLD_DEFS } from '../../../rules/worlds/world-defs';
import { createRuntimeDomainSlot, type RuntimeDomainSlot } from '../../../runtime/runtime-domain-slot';
import { isOfficialCampaignHelpSession, ownedSecretGuide } from '../../cards/secret-guide';
import type { CardDefinition } from '../../cards/types';
import { needsBothPlayers } from '../../outcome/missions/team-missions';
import { createHelperIntroPolicy, type HelperIntroPolicy } from '../intros/helper-intro-policy';
import {
  GEAR_ROTATION_HELPER_KEY,
  GEAR_ROTATION_HELPER_VERSION,
  JACKPOT_HELPER_KEY,
  JACKPOT_HELPER_VERSION,
  LEGENDARY_SECRETS_HELPER_PREFIX,
  LEGENDARY_SECRETS_HELPER_VERSION,
  MISSION_INTRO_HELPER_PREFIX,
  MISSION_INTRO_HELPER_VERSION,
  SPECIAL_INTRO_HELPER_PREFIX,
  SPECIAL_INTRO_HELPER_VERSION,
  UPGRADE_CARDS_TIP_HELPER_KEY,
  UPGRADE_CARDS_TIP_HELPER_VERSION,
  XP_INTRO_HELPER_KEY,
  XP_INTRO_HELPER_VERSION,
} from '../intros/helper-keys';
import { helperVersion } from '../intros/seen-helpers';
import type { GameplayHelperSession } from './gameplay-helper-session';
import { createGameplayIntroController } from './gameplay-intro-controller';
import type { GameplayIntroController } from './gameplay-intro-types';
import { SECRET_HINTS } from './secret-hints';
import type { AccentColor } from './special-intro-content';
import type { SpecialIntroSession } from './special-intro-session';

export type GameplayIntroPorts = Pick<
  GamePorts,
  | 'CARD_DEFS'
  | 'DEFAULT_XP_MAX'
  | '_MATCHABLE_SPECIALS'
  | '_activeCardMode'
  | '_applyCoopHelperClose'
  | '_boardDimensions'
  | '_cardInnerMarkup'
  | '_cardState'
  | '_cardText'
  | '_coopHelperMailbox'
  | '_coopSend'
  | '_coopSessionState'
  | '_editorMode'
  | '_gameBoard'
  | '_gameplayHelperSession'
  | '_hasSeenHelper'
  | '_heldGameplayInput'
  | '_hintPreviews'
  | '_identity'
  | '_languagePreferences'
  | '_legendaryTrophyName'
  | '_markSeenHelper'
  | '_missionComboTargetLabel'
  | '_missionState'
  | '_missionTeamComboTargetLabel'
  | '_ownedProfileCards'
  | '_profileStateSession'
  | '_resetGameplayInputState'
  | '_runMode'
  | '_runProgress'
  | '_shouldPersistGameplayHelperSeen'
  | '_specialIntroSession'
  | '_trailerCapture'
  | '_worldRunContent'
  | 'blockPreviewMarkup'
  | 'blockPreviewMarkupForType'
  | 'document'
  | 'escHtml'
  | 'fixedObstacleLabel'
  | 'performance'
  | 'playSpecialIntroSound'
  | 't'
  | 'tBlockInfo'
  | 'tLabel'
>;

/** The HINT dialogs as the rest of the game knows them. */
export interface GameplayIntroComposition {
  _abortSpecialIntroForMatchEnd: SpecialIntroSession['abort'];
  _closeSpecialIntro: SpecialIntroSession['close'];
  _gameplayIntroController(): GameplayIntroController;
  /** Holds one game's controller. */
  _gameplayIntroSlot: RuntimeDomainSlot<GameplayIntroController>;
  _gameplayTipsEnabledForSession: HelperIntroPolicy['tipsEnabled'];
  _gridHasFixedObstacleType: GameplayIntroController['gridHasFixedObstacle'];
  _markGameplayHelperPresented: GameplayHelperSession['markPresented'];
  _maybeShowFixedObstacleIntrosBeforeSpawn: GameplayIntroController['maybeShowFixedObstaclesBeforeSpawn'];
  /**
   * When no mission is due this returns false without calling afterClose, so the caller has to go
   * on by itself. After true, the next step belongs in afterClose.
   */
  _maybeShowMissionIntroBeforeSpawn: GameplayIntroController['maybeShowMissionBeforeSpawn'];
  _maybeShowSpecialIntroForCurrent: GameplayIntroController['maybeShowSpecialForCurrent'];
  _missionIntroHelperKey: GameplayIntroController['missionHelperKey'];
  _onCoopHelperOpened: HelperIntroPolicy['onCoopOpened'];
  /** The active level's world, unless another is named. */
  _ownedSecretGuide(worldKey?: string): CardDefinition | null;
  _queueSecretHint(): boolean;
  _queueUpgradeCardsTip: GameplayIntroController['queueUpgradeTip'];
  _showFixedObstacleIntro: GameplayIntroController['showFixedObstacle'];
  _showGearRotationHelp: GameplayIntroController['showGearRotation'];
  _showLegendarySecretsTip: GameplayIntroController['showLegendarySecrets'];
  _showMissionIntro: GameplayIntroController['showMission'];
  _showPendingSecretHint: GameplayIntroController['showSecretHint'];
  _showPendingUpgradeCardsTip: GameplayIntroController['showUpgradeTip'];
  _showSpecialIntro: GameplayIntroController['showSpecial'];
  _showSurvivalIntro: GameplayIntroController['showSurvival'];
  _showXPIntro: GameplayIntroController['showXP'];
  _stopXPIntroAnimation(): void;
}

/**
 * Used by blockColorVar when it gets no colour. 0xa050ff >> 8 is 0xa050, and the mask leaves 0x50
 * = 80; with 160 and 255 from the other two channels the result is '160,80,255'.
 */
const DEFAULT_ACCENT = 0xa050ff;

/** A colour's red, green and blue for style sheets that add an opacity of their own. */
export const blockColorVar = (color = DEFAULT_ACCENT): AccentColor =>
  [color >> 16, color >> 8, color].map((channel) => channel & 0xff).join(',');

const OFFICIAL_WORLD_KEYS = WORLD_DEFS.map(({ key }) => key);

export function createGameplayIntroComposition(api: GameplayIntroPorts): GameplayIntroComposition {
  // Both objects are taken once and shared by all the functions below. Their fields may change,
  // but another object put in the port later would not reach these functions.
  const { _specialIntroSession: session, _gameplayHelperSession: helpers } = api;

  const policy = createHelperIntroPolicy({
    isCoop: () => api._runMode.coop,
    language: () => api._languagePreferences.language,
    tipsEnabled: () => api._languagePreferences.tipsEnabled,
    hasSeen: api._hasSeenHelper,
    escapeHtml: api.escHtml,
    translate: api.t,
    sendCoop: (kind, payload) => api._coopSend(kind, payload),
    applyingRemoteOpen: () => api._coopSessionState.applyingHelperOpen,
    notifyOpened: (key, onClose) => api._coopHelperMailbox.notifyOpened(key, onClose),
    applyCoopClose: api._applyCoopHelperClose,
  });

  // Finds the secret guide that the player owns for a world, or null. The default is worked out on
  // each call, so leaving worldKey out follows the level being played, even after a change of
  // world.
  const ownedGuide = (worldKey = api._runProgress.activeLevelConfig.worldKey): CardDefinition | null =>
    ownedSecretGuide({
      worldKey,
      editorPlaytest: api._editorMode.playtest,
      activeCards: api._cardState.activeCards,
      cardDefs: api.CARD_DEFS,
      userSub: () => api._identity.googleUser?.sub,
      loadedSub: () => api._profileStateSession.loadedSub,
      ownedIds: api._ownedProfileCards,
    });

  // Records a hint in the intro session and marks it as shown in the same step. From then on
  // hasShown answers true in this game, however the dialog ends. markPresented gets the raw
  // version because it applies helperVersion itself.
  function prepareHelper(key: string, version: number): void {
    session.helperKey = key;
    session.helperVersion = helperVersion(version);
    helpers.markPresented(key, version);
  }

  function pauseRunning(): void {
    api._runMode.running = false;
  }

  // Stops the game and forgets a drop in progress. Otherwise a piece that was falling fast when
  // the hint opened would still do so when play goes on. The flags are changed on the piece
  // itself, so whoever holds it sees them go down; without a current piece that step is left out.
  function pauseGameplayInput(): void {
    pauseRunning();
    api._heldGameplayInput.downHeld = false;
    const { current } = api._gameBoard;
    if (current) Object.assign(current, { fastDrop: false, forceDrop: false });
  }

  // The slot gets a function and not a finished controller, so these dependencies are gathered
  // when a controller is made. Entries passed directly, such as tLabel, stay fixed for that
  // controller, while those written as arrows look at api again on each call.
  const slot = createRuntimeDomainSlot(() =>
    createGameplayIntroController({
      document: api.document,
      session,
      hintPreviews: api._hintPreviews,
      helperSession: helpers,
      // Called on its object, because browsers throw when performance.now runs detached from it.
      now: () => api.performance.now(),

      t: api.t,
      tLabel: api.tLabel,
      tBlockInfo: api.tBlockInfo,
      fixedObstacleLabel: api.fixedObstacleLabel,
      blockPreviewMarkup: api.blockPreviewMarkup,
      blockPreviewMarkupForType: api.blockPreviewMarkupForType,
      cardText: api._cardText,
      specialIntroNewText: policy.newText,
      missionComboTargetLabel: api._missionComboTargetLabel,
      missionTeamComboTargetLabel: api._missionTeamComboTargetLabel,

      getCardDefs: () => api.CARD_DEFS,
      cardInnerMarkup: api._cardInnerMarkup,
      activeCardMode: api._activeCardMode,
      campaignCardMode: 'campaign',
      // Passes no world on, so the controller asks about the active level's world.
      getOwnedSecretGuide: () => ownedGuide(),
      legendaryTrophyName: api._legendaryTrophyName,

      isCoopMode: () => api._runMode.coop,
      isDemoMode: () => api._runMode.demo,
      isRunning: () => api._runMode.running,
      isOnlineWorld: () => Boolean(api._worldRunContent.onlineWorld),
      isTrailerCaptureMode: () => api._trailerCapture.active,
      isVideoRecordingMode: () => api._runMode.videoRecording,
      isOfficialCampaignMode: () =>
        isOfficialCampaignHelpSession({
          runMode: api._runMode,
          worldKey: api._runProgress.activeLevelConfig.worldKey,
          officialWorldKeys: OFFICIAL_WORLD_KEYS,
          onlineWorld: api._worldRunContent.onlineWorld,
          editorPlaytest: api._editorMode.playtest,
        }),
      // An editor playtest or a rival shuts the hint whatever the mission is. In co-op the mission
      // decides: one that needs both players gives coop && !true = false and may be explained,
      // while a mission for one player gives true and stays silent.
      suppressOverlay: (mission) =>
        api._editorMode.playtest || api._runMode.versus || (api._runMode.coop && !needsBothPlayers(mission)),
      tipsEnabled: policy.tipsEnabled,

      pauseRunning,
      pauseGameplayInput,
      resetGameplayInput: () => api._resetGameplayInputState({ syncGamepadButtons: true }),

      hasShown: helpers.hasShown,
      shouldPersistSeen: api._shouldPersistGameplayHelperSeen,
      markSeen: api._markSeenHelper,
      keys: {
        missionPrefix: MISSION_INTRO_HELPER_PREFIX,
        specialPrefix: SPECIAL_INTRO_HELPER_PREFIX,
        xp: XP_INTRO_HELPER_KEY,
        gear: GEAR_ROTATION_HELPER_KEY,
        jackpot: JACKPOT_HELPER_KEY,
        upgrade: UPGRADE_CARDS_TIP_HELPER_KEY,
        legendaryPrefix: LEGENDARY_SECRETS_HELPER_PREFIX,
      },
      versions: {
        mission: MISSION_INTRO_HELPER_VERSION,
        special: SPECIAL_INTRO_HELPER_VERSION,
        xp: XP_INTRO_HELPER_VERSION,
        gear: GEAR_ROTATION_HELPER_VERSION,
        jackpot: JACKPOT_HELPER_VERSION,
        upgrade: UPGRADE_CARDS_TIP_HELPER_VERSION,
        legendary: LEGENDARY_SECRETS_HELPER_VERSION,
      },

      blockIdToIndex,
      blockIdToIndexMap: _BLOCK_ID_TO_IDX,
      matchableSpecials: api._MATCHABLE_SPECIALS,
      blockColorVar,
      maxXp: () => api.DEFAULT_XP_MAX,
      rows: BOARD_ROWS,
      cols: () => api._boardDimensions.cols,
      // Grid, missions, level and piece are fetched at the moment of use. A reference kept since
      // the controller was made would still show the earlier object after the game has put a new
      // one in its place.
      getGrid: () => api._gameBoard.grid,
      getMissions: () => api._missionState.currentMissions,
      getActiveLevelConfig: () => api._runProgress.activeLevelConfig,
      getCurrent: () => api._gameBoard.current,

      ensureView: session.ensureView,
      prepareHelper,
      optOutMarkup: policy.optOutMarkup,
      onCoopOpened: policy.onCoopOpened,
      selectAction: session.selectAction,
      playSound: () => api.playSpecialIntroSound(),
    }),
  );

  // Functions of the session, the policy and the helper session are handed on detached from their
  // objects, so they must not rely on this; markPresented, for one, works on a closure. The arrows
  // for the controller ask the slot on each call, so none of them holds on to an earlier
  // controller.
  return {
    _abortSpecialIntroForMatchEnd: session.abort,
    _closeSpecialIntro: session.close,
    _gameplayIntroController: slot.ensure,
    _gameplayIntroSlot: slot,
    _gameplayTipsEnabledForSession: policy.tipsEnabled,
    _gridHasFixedObstacleType: (id) => slot.ensure().gridHasFixedObstacle(id),
    _markGameplayHelperPresented: helpers.markPresented,
    _maybeShowFixedObstacleIntrosBeforeSpawn: (afterClose) =>
      slot.ensure().maybeShowFixedObstaclesBeforeSpawn(afterClose),
    _maybeShowMissionIntroBeforeSpawn: (afterClose) => slot.ensure().maybeShowMissionBeforeSpawn(afterClose),
    _maybeShowSpecialIntroForCurrent: () => slot.ensure().maybeShowSpecialForCurrent(),
    _missionIntroHelperKey: (mission) => slot.ensure().missionHelperKey(mission),
    _onCoopHelperOpened: policy.onCoopOpened,
    _ownedSecretGuide: ownedGuide,
    // Needs no controller: the helper session draws by itself, with Math.random as no other source
    // is given. The hint then waits in pendingSecretHint, and a second call before it is shown
    // returns false and keeps the first.
    _queueSecretHint: () => helpers.queueSecretHint(SECRET_HINTS),
    _queueUpgradeCardsTip: (card) => slot.ensure().queueUpgradeTip(card),
    _showFixedObstacleIntro: (id, afterClose) => slot.ensure().showFixedObstacle(id, afterClose),
    _showGearRotationHelp: (afterClose, options) => slot.ensure().showGearRotation(afterClose, options),
    _showLegendarySecretsTip: (afterClose) => slot.ensure().showLegendarySecrets(afterClose),
    _showMissionIntro: (mission, afterClose, options) =>
      slot.ensure().showMission(mission, afterClose, options),
    _showPendingSecretHint: (afterClose) => slot.ensure().showSecretHint(afterClose),
    _showPendingUpgradeCardsTip: (afterClose, options) => slot.ensure().showUpgradeTip(afterClose, options),
    _showSpecialIntro: (type, options) => slot.ensure().showSpecial(type, options),
    _showSurvivalIntro: (afterClose) => slot.ensure().showSurvival(afterClose),
    _showXPIntro: (afterClose, options) => slot.ensure().showXP(afterClose, options),
    // Reads current and not ensure, so with an empty slot nothing happens and no controller is
    // made just to be stopped.
    _stopXPIntroAnimation: () => slot.current?.stopXPAnimation(),
  };
}
