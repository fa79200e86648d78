import type { DeathmatchCombat } from '../../game/deathmatch/deathmatch-combat';
import type { DeathmatchRunState } from '../../game/deathmatch/deathmatch-run-state';
import type { DeathmatchWorldRef } from '../../game/deathmatch/deathmatch-tuning';
import type { DuelTargets } from '../../game/deathmatch/duel-missions';
import type { VersusRuleSession } from '../../game/deathmatch/versus-rule-session';
import type { ActiveLevelConfig } from '../../game/launch/types';
import type { MatchClock } from '../../game/outcome/clock/match-clock';
import type {
  missionSupportsAssignee,
  normalizeMissionAssignee,
} from '../../game/outcome/missions/mission-records';
import type { Mission, MissionState } from '../../game/outcome/types';
import type { GamePorts } from './game-ports';

/** What the deathmatch mission runtime gives to the rest of the game. */
export interface DeathmatchMissionRuntimeShell {
  _configureVersusMissionRules: (options?: Parameters<VersusRuleSession['configure']>[0]) => void;
  DEATHMATCH_INITIAL_SPECIAL_TYPES: number;
  DEATHMATCH_INITIAL_STANDARD_TYPES: number;
  DEATHMATCH_MAX_SPEED_MINUTES: number;
  DEATHMATCH_PROGRESSION_INTERVAL_SECONDS: number;
  DEATHMATCH_WORLD_REF: DeathmatchWorldRef;
  _deathmatchCombat: DeathmatchCombat;
  _deathmatchRunState: DeathmatchRunState;
  _isDeathmatchMode: () => boolean;
  _matchClock: MatchClock;
  /** Whether the player with this index may earn the mission. */
  _missionAssigneeAllowsOwner: (
    mission: Pick<Mission, 'assignee'> | null | undefined,
    ownerIndex: number | null | undefined,
  ) => boolean;
  _missionState: MissionState;
  _missionSupportsAssignee: typeof missionSupportsAssignee;
  /** The missions of a level as they are played. */
  normalizeLevelMissions: (missions: unknown) => Mission[];
  _normalizeMissionAssignee: typeof normalizeMissionAssignee;
  /** True when a mission moved on. */
  _registerVersusDuelCombo: (comboCount: number) => boolean;
  /** Gives the level now in force its missions. */
  resetMissionProgress: () => void;
  /** True when a mission moved on. */
  _syncVersusDuelScoreMission: () => boolean;
  /** Of the level in force when left out. */
  _versusDuelMissionTargets: (
    config?: Pick<ActiveLevelConfig, 'worldKey' | 'globalLevel' | 'level'>,
  ) => DuelTargets;
  _versusRules: VersusRuleSession;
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type DeathmatchMissionRuntimeShellPorts = Omit<GamePorts, keyof DeathmatchMissionRuntimeShell>;
