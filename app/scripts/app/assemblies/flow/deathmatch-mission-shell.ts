/*
 * Builds the parts of a versus match once and ties them together: run state, rules, mission state,
 * combat, clock and mission selection. They share the same state and rules objects and read mode,
 * level config and timing through closures, so a change there counts from the next call on and
 * nothing has to be rebuilt. The rules' missions mode, together with the versus flag, decides what
 * counts as a deathmatch or a duel. Resetting the mission progress notes the score from which a
 * duel is then measured, so it has to come before the score of a new level is synced.
 */
import { createDeathmatchCombatController } from '../../../game/deathmatch/deathmatch-combat';
import { createDeathmatchRunState } from '../../../game/deathmatch/deathmatch-run-state';
import {
  DEATHMATCH_INITIAL_SPECIAL_TYPES,
  DEATHMATCH_INITIAL_STANDARD_TYPES,
  DEATHMATCH_MAX_HEALTH,
  DEATHMATCH_MAX_SPEED_MINUTES,
  DEATHMATCH_PROGRESSION_INTERVAL_SECONDS,
  DEATHMATCH_WORLD_REF,
} from '../../../game/deathmatch/deathmatch-tuning';
import { registerDuelCombo, syncDuelScoreMission } from '../../../game/deathmatch/duel-mission-progress';
import { createVersusRuleSession } from '../../../game/deathmatch/versus-rule-session';
import { isUnlimitedTimeMs } from '../../../game/launch/unlimited-time';
import { createMatchClock } from '../../../game/outcome/clock/match-clock';
import {
  missionAssigneeAllowsOwner,
  missionSupportsAssignee,
  normalizeMissionAssignee,
} from '../../../game/outcome/missions/mission-records';
import { createMissionRuntimeState } from '../../../game/outcome/missions/mission-runtime-state';
import { createMissionSelectionRuntime } from '../../../game/outcome/missions/mission-selection';
import type { Mission } from '../../../game/outcome/types';
import { MAX_FALL_CELLS_PER_SECOND, MIN_FALL_CELLS_PER_SECOND } from '../../../game/piece/fall/fall-speed';
import { isJackpotUnderWay } from '../../../game/rewards/jackpot-runtime-state';
import { BLOCK_DEFS, blockIdToIndex } from '../../../rules/block-table';
import { activeChallenge, lobbyChallenges } from '../../../runtime/lobby-window';
import type {
  DeathmatchMissionRuntimeShell,
  DeathmatchMissionRuntimeShellPorts,
} from '../../ports/deathmatch-mission-runtime';

/** The missions of every mode, the rules and the time of the match under way, and the life of a deathmatch. */
export function createDeathmatchMissionRuntimeShell(
  api: DeathmatchMissionRuntimeShellPorts,
): DeathmatchMissionRuntimeShell {
  const runState = createDeathmatchRunState();
  // Full health is set before the combat controller gets this state. The rules session starts from
  // the same constant, but combat later asks the rules for the maximum, not the constant.
  runState.reset(DEATHMATCH_MAX_HEALTH);
  const rules = createVersusRuleSession(DEATHMATCH_MAX_HEALTH);
  const missionState = createMissionRuntimeState();
  // A function, not a value: whoever holds it sees the config that is in the run progress at the
  // time of the call, also after a change of level.
  const config = () => api._runProgress.activeLevelConfig;

  // Both halves are needed. The rules keep their missions mode after a versus match, and without
  // the flag a solo game would still pass for a duel or a deathmatch.
  const isVersusRun = (mode: typeof rules.missionsMode): boolean =>
    api._runMode.versus && rules.missionsMode === mode;
  const isDeathmatch = (): boolean => isVersusRun('deathmatch');
  const isDuel = (): boolean => isVersusRun('duel');

  const combat = createDeathmatchCombatController({
    state: runState,
    isActive: isDeathmatch,
    isPaused: () => api._runMode.paused,
    isRunning: () => api._runMode.running,
    maxHealth: () => rules.deathmatchMaxHealth,
    refreshMission: () => api.updateMissionUI(),
    showNotice: (...notice) => api.showFloatingText(...notice),
    translate: (key) => api.t(key),
    locale: () => api.localeForLang(),
    playerName: (id) => api._versusPlayerDisplayName(id),
    gameOver: (cause, label) => api._gameOver(cause, label),
    progressionForElapsed: (seconds) => api._deathmatchProgressionConfiguration(seconds),
    activeLevelConfig: config,
    // Combat sets the fall time straight in the shared gameplay timing, so the next read of dropMs
    // there already has the new speed.
    setDropMs(fallMs) {
      api._gameplayTiming.dropMs = fallMs;
    },
    setMusicIntensity: (intensity) => api.ZUZeziz.setAdaptiveIntensity(intensity),
    playLowHealthPulse: () => api.playDeathmatchLowHealthPulse(),
    refreshNext: () => void api.refreshNextDisplay(),
    minFallCellsPerSecond: MIN_FALL_CELLS_PER_SECOND,
    maxFallCellsPerSecond: MAX_FALL_CELLS_PER_SECOND,
  });

  /** A level of a duel begins when the server says, a world when it is launched. */
  function lateMs(): number {
    // Milliseconds since the planned start, never below 0. With serverNow at 10500 and nextLevelAt
    // at 10000 the result is 500. Without a nextLevelAt the launch time counts, and without a
    // challenge that is Infinity, so the difference is -Infinity and the result 0.
    const { launchAt = Infinity, match } = activeChallenge(api.window) ?? {};
    const serverNow = lobbyChallenges(api.window)?.serverNow() ?? 0;
    return Math.max(0, serverNow - (match?.world.nextLevelAt ?? launchAt));
  }

  // A bot's document is never seen, and its frames come by a timer.
  const drawsFrames = (): boolean => !api.document.hidden || api._botRunnerMode;
  const matchClock = createMatchClock({
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    now: () => api.performance.now(),
    lateMs,
    isVersus: () => api._runMode.versus,
    isShared: () => isDeathmatch() || isDuel(),
    isHidden: () => api.document.hidden,
    isJackpotSeen: () => isJackpotUnderWay(api._jackpotRuntimeState) && drawsFrames(),
    // Once the game or match is over, or a potion rescue holds the gate, the clock is not frozen,
    // whatever else holds it. Otherwise a lost picture freezes it even in a visible document,
    // while jackpot, board exchange and moving columns do so only when no frames are drawn.
    isFrozen: () =>
      !api._playGate.isHeldBy('game over', 'match over', 'potion rescue') &&
      (api._playGate.isHeldBy('lost picture') ||
        (!drawsFrames() && api._playGate.isHeldBy('jackpot', 'board exchange', 'moving columns'))),
    // Infinity stands for no limit. It also applies once the missions are complete, so the time
    // still shown can't end a level that is already won.
    timeLeftMs: () =>
      isUnlimitedTimeMs(config().timeMs) || api.missionsComplete()
        ? Infinity
        : api._gameplayTiming.timeLeftMs,
    updateTimer: (deltaSeconds) => api.updateTimer(deltaSeconds),
    triggerTimeOver: () => api.triggerTimeOver(),
  });

  const selection = createMissionSelectionRuntime({
    // Handed over as a getter, because the random source on the ports may be replaced after this
    // runtime is built.
    random: () => api._versusRandom,
    rules: () => rules,
    activeLevelConfig: config,
    isDeathmatch,
    isVersusDuel: isDuel,
    levelInfo: (globalLevel) => api._activeWorldLevelInfo(globalLevel),
    blockDefs: () => BLOCK_DEFS,
    blockIdToIndex,
    nextUid: missionState.nextUid,
  });

  // Survival is asked first and has no missions, even if the inferno flag is set too. The inferno
  // makes its own, and the other modes select theirs from the level config.
  function missionsOfLevel(): Mission[] {
    if (api._runMode.survival) return [];
    return api._runMode.inferno ? api._inferno.makeMissions() : selection.forConfig(config());
  }

  return {
    DEATHMATCH_INITIAL_SPECIAL_TYPES,
    DEATHMATCH_INITIAL_STANDARD_TYPES,
    DEATHMATCH_MAX_SPEED_MINUTES,
    DEATHMATCH_PROGRESSION_INTERVAL_SECONDS,
    DEATHMATCH_WORLD_REF,

    _deathmatchRunState: runState,
    _deathmatchCombat: combat,
    _isDeathmatchMode: isDeathmatch,
    _matchClock: matchClock,

    _versusRules: rules,
    _configureVersusMissionRules: (options) => void rules.configure(options),

    _missionState: missionState,
    normalizeLevelMissions: selection.normalize,
    resetMissionProgress() {
      api._cancelMissionDoneAnimations();
      // A missing or unreadable score counts as 0, and a negative one is raised to 0. If a duel
      // level begins at 1200 points and the score is now 1500, the sync below passes on 300.
      rules.duelScoreStart = Math.max(0, Number(api._runProgress.score) || 0);
      missionState.currentMissions = missionsOfLevel();
      api._levelCompletionState.transitionStarted = false;
      api._levelCompletionState.advancingThroughMap = false;
    },

    _versusDuelMissionTargets: (level = config()) => selection.duelTargets(level),
    // Outside a duel this returns false and leaves the missions untouched, so callers needn't
    // check the mode first.
    _syncVersusDuelScoreMission: () =>
      isDuel() &&
      syncDuelScoreMission(missionState.currentMissions, api._runProgress.score - rules.duelScoreStart),
    _registerVersusDuelCombo: (comboCount) =>
      isDuel() && registerDuelCombo(missionState.currentMissions, comboCount),

    _normalizeMissionAssignee: normalizeMissionAssignee,
    _missionSupportsAssignee: missionSupportsAssignee,
    // Co-op flag and host index are read at each call, because the answer depends on the session
    // as it is then.
    _missionAssigneeAllowsOwner: (mission, ownerIndex) =>
      missionAssigneeAllowsOwner(mission, ownerIndex, {
        coop: api._runMode.coop,
        hostPlayerIndex: api._coopSessionState.hostPlayerIndex,
      }),
  };
}
