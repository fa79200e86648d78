/*
 * Fixes at compile time what the hud assembly hands out and what it takes in. The imports are
 * type-only and vanish when compiled, so the two name arrays are the only content that exists at
 * run time. `satisfies` rejects a name that is no key of its type, but it does not ask for a
 * complete list, so a new early-held operation must be added to the array by hand. The ports type
 * subtracts the hud's own members from GamePorts, which keeps the assembly from asking for its own
 * output.
 */
import type { GameTimerDomain, GameTimerSession } from '../../game/outcome/clock/level-clock';
import type { NextQueueRuntime } from '../../game/piece/spawn/next-queue';
import type { GameplayHudController } from '../../game/stage/hud/gameplay-hud-controller';
import type { GameplayHudRuntime } from '../../game/stage/hud/gameplay-hud-runtime';
import type { MissionPanelController } from '../../game/stage/mission-panel/mission-panel';
import type { MissionHudDomain } from '../../game/stage/mission-panel/mission-panel-domain';
import type { MissionPresentation } from '../../game/stage/mission-panel/mission-panel-presentation';
import type { GamePorts } from './game-ports';

/** What the gameplay hud gives to the rest of the game. */
export interface GameplayHudComposition {
  _cacheCoopMissionPlayerCards: MissionHudDomain['cacheCoopMissionPlayerCards'];
  _cancelMissionDoneAnimations: () => void;
  freezeTimerVisuals: () => void;
  _gameplayHudController: GameplayHudController;
  _gameTimerSession: GameTimerSession;
  _missionComboLabel: (size: unknown) => string;
  _missionComboTargetLabel: (size: unknown) => string;
  /**
   * Taken from MissionPresentation, unlike the combo labels with their written-out signatures. It
   * is not in hudCallsNames, so it does not count among the operations that may be held early.
   */
  _missionPairLabel: MissionPresentation['pairLabel'];
  _missionPanelController: MissionPanelController;
  _missionTeamComboTargetLabel: (size: unknown) => string;
  /**
   * Accepts `unknown`, as the combo label functions do, so a raw size needs no cast at the call;
   * the result is always typed as a number.
   */
  _normalizeMissionComboSize: (size: unknown) => number;
  /**
   * Has the whole NextQueueRuntime type, not one method picked from it, so a change to that type
   * reaches the inferno and player session code that names this port.
   */
  refreshNextDisplay: NextQueueRuntime;
  resetTimeWarningState: () => void;
  _syncMissionAssigneeBadges: () => void;
  updateMissionUI: () => void;
  updateTimer: GameTimerDomain['update'];
  updateTimerUI: () => void;
  updateTimeWarning: () => void;
  updateUI: GameplayHudRuntime['updateUI'];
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type GameplayHudCompositionPorts = Omit<GamePorts, keyof GameplayHudComposition>;
