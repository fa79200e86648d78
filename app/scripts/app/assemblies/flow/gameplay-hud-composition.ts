/*
 * Builds the HUD's controller, its refresh runtime, the mission panel and the level timer, and
 * offers their operations as one object. A full refresh enters through the runtime, which reads
 * the run from the ports, holds the controller, and calls on the mission panel and the timer for
 * their share. Those two are created after the runtime and reached through functions, so no
 * refresh may run before the factory has finished. Changing values such as score, level and locale
 * are read from the ports on each call, not stored here.
 */
import type { CardDefinition } from '../../../game/cards/types';
import { createGameplayTimerRuntimeDomain } from '../../../game/outcome/clock/level-clock';
import { fallMsToSpeedValue } from '../../../game/piece/fall/fall-speed';
import { createGameplayHudController } from '../../../game/stage/hud/gameplay-hud-controller';
import type { GameplayHudParts } from '../../../game/stage/hud/gameplay-hud-parts';
import { createGameplayHudRuntime } from '../../../game/stage/hud/gameplay-hud-runtime';
import { createMissionHudDomain } from '../../../game/stage/mission-panel/mission-panel-domain';
import {
  missionComboLabel,
  missionComboTargetLabel,
  missionTeamComboTargetLabel,
  normalizeMissionComboSize,
} from '../../../game/stage/mission-panel/mission-panel-labels';
import { createSurvivalStatsView } from '../../../game/survival/survival-stats-view';
import { SURVIVAL_INITIAL_STANDARD_TYPES } from '../../../game/survival/survival-world';
import { localizeContentText } from '../../../i18n/content-text';
import { normalizeSupportedLang } from '../../../i18n/languages';
import { BLOCK_DEFS, blockIdToIndex, configuredStandardTypes } from '../../../rules/block-table';
import { WORLD_DEFS } from '../../../rules/worlds/world-defs';
import type { GameplayHudComposition, GameplayHudCompositionPorts } from '../../ports/gameplay-hud';

/** The one object through which the rest of the game refreshes the HUD. */
export function createGameplayHudComposition(
  api: GameplayHudCompositionPorts,
  parts: GameplayHudParts,
): GameplayHudComposition {
  // Looks up the translator on the ports at every call, and can be passed around without them.
  const t = (key: string): string => api.t(key);
  const blockDef = (id: unknown) => BLOCK_DEFS[blockIdToIndex(id)];
  // The two target labels are bound to the translator once, so the mission panel and the returned
  // object share the same functions.
  const comboTargetLabel = (size: unknown): string => missionComboTargetLabel(t, size);
  const teamComboTargetLabel = (size: unknown): string => missionTeamComboTargetLabel(t, size);

  const controller = createGameplayHudController({
    document: api.document,
    translate: t,
    localeForLang: () => api.localeForLang(),
    worldIconSvg: (world) => api.worldIconSvg(world),
    deathmatchAccent: api.DEATHMATCH_WORLD_REF.accent,
    applyMouseGuidePalette: (accent) => api._applyMouseGuidePalette(accent),
  });

  const runtime = createGameplayHudRuntime({
    controller,
    syncDuelScoreMission: () => api._syncVersusDuelScoreMission(),
    getConfig: () => api._runProgress.activeLevelConfig,
    getScore: () => api._runProgress.score,
    isScoreAnimating: () => api._hudAwards.counterActive,
    // A refresh is not read-only: the world number that the runtime reports is stored in the
    // campaign session. With a level of world 3 active, a session that stood at 1 holds 3
    // afterwards.
    setCurrentWorldNumber: (world) => {
      api._campaignSession.currentWorldNum = world;
    },
    isDeathmatch: () => api._isDeathmatchMode(),
    isSurvival: () => api._runMode.survival,
    getSurvivalLevel: () => api._survivalProgress.level,
    getOnlineWorld: () => api._worldRunContent.onlineWorld,
    // Undefined when the level has no world information, which the optional steps let pass without
    // an error.
    getCampaignAccent: (globalLevel) => api._activeWorldLevelInfo(globalLevel)?.world?.accent,
    // Worlds count from 1 and the table from 0, so world 3 reads entry 2. World 0, or a value that
    // is no number, finds no entry and gives undefined.
    getDefaultAccent: (world) => WORLD_DEFS[Number(world) - 1]?.accent,
    syncScore: (score) => api._hudAwards.syncScore(score),
    // The mission panel and the timer are constants declared further down. Calling either function
    // while this factory is still running would throw, so the reference has to stay inside the
    // function.
    renderMissions: () => missions.render(),
    renderTimer: () => timer.session.render(),
  });

  const missions = createMissionHudDomain({
    document: api.document,
    window: api.window,
    t,
    localeForLang: () => api.localeForLang(),
    BLOCK_DEFS,
    blockIdToIndex,
    tLabel: (def) => api.tLabel(def),
    blockPreviewURLs: api.blockPreviewURLs,
    _normalizeMissionAssignee: (value) => api._normalizeMissionAssignee(value),
    _missionComboTargetLabel: comboTargetLabel,
    _missionTeamComboTargetLabel: teamComboTargetLabel,
    coopPlayerCards: api._coopMissionPlayerCards,
    hostPlayerIndex: () => api._coopSessionState.hostPlayerIndex,
    localPlayerId: () => api._identity.googleUser?.sub ?? '',
    localPublicName: () => api._currentPublicName(),
    localAvatar: () => api._currentUserAvatarDisplayUrl(),
    activeChallenge: () => api.window.QuorravelActiveChallenge,
    deathmatchHealth: () => api._deathmatchRunState.health,
    deathmatchMaxHealth: () => api._versusRules.deathmatchMaxHealth,
    // The mission panel supplies its own attribute escaping when it asks for this view, so both
    // write their markup by the same rule.
    createSurvivalStatsView: ({ escapeAttr }) =>
      createSurvivalStatsView({
        // Collected afresh on each call, so a new level shows its own blocks. The initial number
        // of standard types stands in only when maxTypes is null or undefined. With maxTypes at 9
        // and one special and one hazard unlocked, the panel shows eleven pictures. Each
        // configured type must have an entry in the block table, because the lookup asserts it.
        getState: () => ({
          standardDefs: configuredStandardTypes(
            api._runProgress.activeLevelConfig.maxTypes ?? SURVIVAL_INITIAL_STANDARD_TYPES,
          ).map((type) => BLOCK_DEFS[type]!),
          specialIds: api._survivalUnlockedSpecialIds(api._survivalProgress.level),
          hazards: api._survivalUnlockedHazards(api._survivalProgress.level),
        }),
        getBlockDef: blockDef,
        getCardDef: (id) => api.CARD_DEFS.find((card: CardDefinition) => card.id === id),
        getBlockPreviewUrl: (def) => api.blockPreviewURLs[def.id] ?? '',
        getBlockAssetUrl: (def) => api.blockAssetUrl(def),
        // The black hole takes its picture from the parts, which need the document for it. Other
        // ids go to the versus sprites.
        getSpriteUrl: (id) =>
          id === 'black_hole' ? parts.blackHoleCoreUrl(api.document) : api._versusSpriteUrl(id),
        // Labels come in two forms. A plain string goes to the block translator together with its
        // id, while a set of texts by language is resolved here for the current locale: under
        // es-ES, a card labelled "Flip" and "Giro" shows "Giro".
        translateLabel: (def) =>
          typeof def.label === 'string'
            ? api.tLabel({ id: def.id, label: def.label })
            : localizeContentText(def.label, normalizeSupportedLang(api.localeForLang())),
        translate: t,
        escapeAttr,
        localeForLang: () => api.localeForLang(),
      }),
    getMissions: () => api._missionState.currentMissions,
    isSurvival: () => api._runMode.survival,
    isDeathmatch: () => api._isDeathmatchMode(),
    isInferno: () => api._runMode.inferno,
    syncInfernoMissions: () => api._inferno.syncMissions(),
    updateRank: () => api._updateRankDisplay(),
    playMissionCompleteSound: () => api._playMissionCompleteSound(),
  });

  // The timer receives the state objects themselves, not functions that read them. Replacing one
  // of these objects on the ports later would leave the timer with the old one, so they must be
  // changed in place.
  const timer = createGameplayTimerRuntimeDomain({
    document: api.document,
    runMode: api._runMode,
    levelCompletionState: api._levelCompletionState,
    runProgress: api._runProgress,
    gameplayTiming: api._gameplayTiming,
    versusAttackState: api._versusAttackState,
    setHurry: (active) => api.ZUZeziz.setHurry(active),
    setOvertimeMusic: (active) => api.ZUZeziz.setOvertime(active),
    playWarningSound: (secondsLeft) => api.playTimeWarningSound(secondsLeft),
    missionsComplete: () => api.missionsComplete(),
    completeFinishedMissions: (source) => api._completeFinishedMissionsBeforeResume(source),
    triggerTimeOver: () => api.triggerTimeOver(),
    overtime: api._levelOvertime,
    // Converts the current fall time in milliseconds at each call, so a change of dropMs counts at
    // the next reading.
    dropSpeed: () => fallMsToSpeedValue(api._gameplayTiming.dropMs),
    takeMatchMs: () => api._matchClock.takePassedMs(),
  });

  // Members given as plain references are called without their owner, so they must not depend on
  // "this". Those wrapped in a function are called on their session and keep it.
  return {
    updateUI: runtime.updateUI,
    updateMissionUI: missions.render,
    _cancelMissionDoneAnimations: missions.cancel,
    _cacheCoopMissionPlayerCards: missions.cacheCoopMissionPlayerCards,
    _missionComboLabel: (size) => missionComboLabel(t, size),
    _missionComboTargetLabel: comboTargetLabel,
    _missionTeamComboTargetLabel: teamComboTargetLabel,
    _normalizeMissionComboSize: normalizeMissionComboSize,
    _missionPairLabel: missions.presentation.pairLabel,
    _syncMissionAssigneeBadges: missions.presentation.syncAssigneeBadges,
    _missionPanelController: missions.panel,
    _gameplayHudController: controller,
    _gameTimerSession: timer.session,
    resetTimeWarningState: timer.reset,
    // Takes no arguments on purpose of its signature: whatever a caller passes is not handed on to
    // the session.
    freezeTimerVisuals: () => timer.session.freeze(),
    updateTimeWarning: () => timer.session.updateWarning(),
    updateTimer: timer.update,
    updateTimerUI: () => timer.session.render(),
    // Goes straight to the next-queue port; none of the four parts built above is involved.
    refreshNextDisplay: (options) => api._nextQueueRuntime(options),
  };
}
