import type { InfernoEncounter } from '../../inferno/encounter-types';
import type { GamePorts } from './game-ports';

/** What the inferno runtime gives to the rest of the game. */
export interface InfernoRuntimeShell {
  _inferno: InfernoEncounter;
  /** Launches the encounter. Its art shows once the map has closed. */
  _startInferno: (transition?: { revealGate?: PromiseLike<unknown> | null }) => Promise<unknown>;
}

/** What it takes from the shared port map. */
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

/** What it takes besides. */
export const localRuntimePortsForInfernoRuntimeShell = [
  'MIN_BOARD_COLS',
  '_boardGridVisuals',
  '_coopPeerPieceSession',
  '_missionPanelController',
  '_versusAttackEffects',
  '_versusMagicMirror',
  '_versusParasiteRules',
  'playInfernoHealLaugh',
  'playInfernoHurt',
  'playInfernoNo',
  '_beginInfernoVictory',
  '_clearVersusMessAttackState',
  '_isVersusMessReplaceableCell',
  '_showVersusMagicMirrorReflection',
  '_versusAttackCardPresentation',
  '_finalizeCascadeScore',
  '_infernoVictoryFlow',
  '_infernoVictoryView',
  '_prepareVersusWallCardOffer',
  '_versusWallRowsForOffer',
  'currentTouchedCols',
] as const satisfies readonly (keyof GamePorts)[];

export type InfernoRuntimeShellPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForInfernoRuntimeShell)[number]
  | (typeof localRuntimePortsForInfernoRuntimeShell)[number]
>;
