import type { NextQueueRuntime } from '../../game/piece/next-queue';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the gameplay hud gives to the rest of the game. */
export interface GameplayHudComposition {
  _cacheCoopMissionPlayerCards: Unbuilt;
  _cancelMissionDoneAnimations: Unbuilt;
  freezeTimerVisuals: Unbuilt;
  _gameplayHudController: Unbuilt;
  _gameTimerSession: Unbuilt;
  _missionComboLabel: Unbuilt;
  _missionComboTargetLabel: Unbuilt;
  _missionPairLabel: Unbuilt;
  _missionPanelController: Unbuilt;
  _missionTeamComboTargetLabel: Unbuilt;
  _normalizeMissionComboSize: Unbuilt;
  refreshNextDisplay: NextQueueRuntime;
  resetTimeWarningState: Unbuilt;
  _syncMissionAssigneeBadges: Unbuilt;
  updateMissionUI: Unbuilt;
  updateTimer: Unbuilt;
  updateTimerUI: Unbuilt;
  updateTimeWarning: Unbuilt;
  updateUI: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const hudCallsNames = [
  '_cacheCoopMissionPlayerCards',
  '_cancelMissionDoneAnimations',
  '_missionComboLabel',
  '_missionComboTargetLabel',
  '_missionTeamComboTargetLabel',
  '_normalizeMissionComboSize',
  'freezeTimerVisuals',
  'refreshNextDisplay',
  'resetTimeWarningState',
  'updateMissionUI',
  'updateTimeWarning',
  'updateTimer',
  'updateTimerUI',
  'updateUI',
] as const satisfies readonly (keyof GameplayHudComposition)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForGameplayHudComposition = [
  'CARD_DEFS',
  'DEATHMATCH_WORLD_REF',
  'ZUZeziz',
  '_activeWorldLevelInfo',
  '_campaignSession',
  '_completeFinishedMissionsBeforeResume',
  '_coopMissionPlayerCards',
  '_coopSessionState',
  '_currentPublicName',
  '_currentUserAvatarDisplayUrl',
  '_deathmatchRunState',
  '_gameplayTiming',
  '_hudAwards',
  '_identity',
  '_inferno',
  '_isDeathmatchMode',
  '_levelCompletionState',
  '_levelOvertime',
  '_missionState',
  '_runMode',
  '_runProgress',
  '_survivalProgress',
  '_updateRankDisplay',
  '_versusAttackState',
  '_versusRules',
  '_worldRunContent',
  'blockAssetUrl',
  'blockPreviewURLs',
  'document',
  'localeForLang',
  'missionsComplete',
  't',
  'tLabel',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForGameplayHudComposition = [
  '_nextQueueRuntime',
  '_normalizeMissionAssignee',
  '_playMissionCompleteSound',
  'playTimeWarningSound',
  '_applyMouseGuidePalette',
  'worldIconSvg',
  '_survivalUnlockedHazards',
  '_survivalUnlockedSpecialIds',
  '_syncVersusDuelScoreMission',
  '_versusSpriteUrl',
  'triggerTimeOver',
] as const satisfies readonly (keyof GamePorts)[];

export type GameplayHudCompositionPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForGameplayHudComposition)[number]
  | (typeof localRuntimePortsForGameplayHudComposition)[number]
>;
