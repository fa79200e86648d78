import type { WonCampaign } from '../../game/engine/types';
import type { InfernoEncounter } from '../../inferno/encounter-types';
import type { GamePorts } from './game-ports';

/** What the inferno runtime gives to the rest of the game. */
export interface InfernoRuntimeShell {
  _inferno: InfernoEncounter;
  /** Launches the encounter. Its art shows once the map has closed. */
  _startInferno: (transition?: {
    revealGate?: PromiseLike<unknown> | null;
    wonCampaign?: WonCampaign | null;
  }) => Promise<unknown>;
}

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForInfernoRuntimeShell = [
  'ROWS',
  '_abortExperienceRewardFlowForMatchEnd',
  '_abortSpecialIntroForMatchEnd',
  '_boardDimensions',
  '_boardLevelState',
  '_clearVersusParasiteState',
  '_clearVersusShrinkZoneAttackState',
  '_clearVersusWallAttackState',
  '_gameBoard',
  '_gameplayTiming',
  '_hudAwards',
  '_infernoIntro',
  '_invalidateAdminBotPlanAfterBoardChange',
  '_launchPreparedGameplay',
  '_missionState',
  '_pushedBoardState',
  '_runMode',
  '_runProgress',
  '_skullDeathSequence',
  '_specialIntroSession',
  '_stopFastDropHold',
  '_stopHeldMove',
  '_versusAttackState',
  '_xpState',
  'applyPosTilt',
  'campaignTotalLevels',
  'cellPos',
  'clearCurrent',
  'createBlockGroup',
  'createFixedObstacleCell',
  'crypto',
  'document',
  'getCampaignMapWorlds',
  'playVersusMagicMirrorSound',
  'enqueueMicrotask',
  'rectToBodyRect',
  'refreshNextDisplay',
  'removeSceneObject',
  'scene',
  'showFloatingText',
  't',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type InfernoRuntimeShellPorts = Omit<GamePorts, keyof InfernoRuntimeShell>;
