import type { GameplayEngineAssemblyPorts } from '../../ports/gameplay-engine';
import type { LaunchRuntimeParts } from '../flow/launch-runtime-composition-parts';
import type { GameplayActionAssembly } from './gameplay-action-assembly';
import type { GameplayActionParts } from './gameplay-action-assembly-parts';

/** What the launch half uses of the action half. None of it exists while the launch half is being built. */
export const actionCallsOfTheLaunch = [
  '_clearBufferedMove',
  '_clearFloatingTexts',
  '_highestPendingCascadeComboMission',
  '_iceInputLocked',
  '_isSkullLethalVictim',
  '_normalizedBlockRotation',
  '_versusHorizontalInputDirection',
  'cellKey',
  'currentFallCellsPerSecond',
  'hideLevelCompleteBanner',
  'isJokerCopiableCell',
  'missionsComplete',
  'moveLeft',
  'moveRight',
  'showFloatingText',
  'spawnBlock',
  'startFastDrop',
  'visualCurrentRow',
] as const satisfies readonly (keyof GameplayActionAssembly)[];

export type LaunchRuntimePorts = GameplayEngineAssemblyPorts &
  Pick<GameplayActionAssembly, (typeof actionCallsOfTheLaunch)[number] | '_horizontalMotionState'>;

/** What the engine takes from other rooms. */
export type GameplayEngineParts = GameplayActionParts & LaunchRuntimeParts;
