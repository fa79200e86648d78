import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the deathmatch mission runtime gives to the rest of the game. */
export interface DeathmatchMissionRuntimeShell {
  _configureVersusMissionRules: Unbuilt;
  DEATHMATCH_INITIAL_SPECIAL_TYPES: Unbuilt;
  DEATHMATCH_INITIAL_STANDARD_TYPES: Unbuilt;
  DEATHMATCH_MAX_SPEED_MINUTES: Unbuilt;
  DEATHMATCH_PROGRESSION_INTERVAL_SECONDS: Unbuilt;
  DEATHMATCH_WORLD_REF: Unbuilt;
  _deathmatchCombat: Unbuilt;
  _deathmatchRunState: Unbuilt;
  _isDeathmatchMode: Unbuilt;
  _missionAssigneeAllowsOwner: Unbuilt;
  _missionState: Unbuilt;
  _missionSupportsAssignee: Unbuilt;
  normalizeLevelMissions: Unbuilt;
  _normalizeMissionAssignee: Unbuilt;
  _registerVersusDuelCombo: Unbuilt;
  resetMissionProgress: Unbuilt;
  _syncVersusDuelScoreMission: Unbuilt;
  _versusDuelMissionTargets: Unbuilt;
  _versusRules: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const deathmatchMissionCallsNames = [
  '_configureVersusMissionRules',
  '_isDeathmatchMode',
  '_missionAssigneeAllowsOwner',
  '_registerVersusDuelCombo',
  '_versusDuelMissionTargets',
  '_syncVersusDuelScoreMission',
  'normalizeLevelMissions',
  'resetMissionProgress',
] as const satisfies readonly (keyof DeathmatchMissionRuntimeShell)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForDeathmatchMissionRuntimeShell = [
  'ZUZeziz',
  '_activeWorldLevelInfo',
  '_cancelMissionDoneAnimations',
  '_coopSessionState',
  '_gameplayTiming',
  '_inferno',
  '_levelCompletionState',
  '_runMode',
  '_runProgress',
  '_versusRandom',
  'localeForLang',
  'refreshNextDisplay',
  'showFloatingText',
  't',
  'updateMissionUI',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForDeathmatchMissionRuntimeShell = [
  '_deathmatchProgressionConfiguration',
  '_gameOver',
  '_versusPlayerDisplayName',
  'playDeathmatchLowHealthPulse',
] as const satisfies readonly (keyof GamePorts)[];

export type DeathmatchMissionRuntimeShellPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForDeathmatchMissionRuntimeShell)[number]
  | (typeof localRuntimePortsForDeathmatchMissionRuntimeShell)[number]
>;
