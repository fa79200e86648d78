import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the spawn runtime gives to the rest of the game. */
export interface SpawnRuntimeComposition {
  activeTypeCount: Unbuilt;
  clampSpecialSpawnChancePercent: Unbuilt;
  _configureVersusPieceSequence: Unbuilt;
  _deathmatchProgressionConfiguration: Unbuilt;
  DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT: Unbuilt;
  formatSpawnPercent: Unbuilt;
  _nextPieceChoices: Unbuilt;
  _normalizeSpawnChoice: Unbuilt;
  _popLookaheadChoice: Unbuilt;
  _pushLookaheadChoice: Unbuilt;
  randomConfiguredStandardType: Unbuilt;
  randomMysteryRevealType: Unbuilt;
  randomNextType: Unbuilt;
  randomTypeFromPool: Unbuilt;
  _resetVersusPieceSequenceForLevel: Unbuilt;
  _rollSynchronizedCardOffer: Unbuilt;
  roundSpecialSpawnPercent: Unbuilt;
  _setNextChoice: Unbuilt;
  SPECIAL_SPAWN_PERCENT_STEP: Unbuilt;
  _survivalFallMs: Unbuilt;
  _survivalSpecialConfiguration: Unbuilt;
  _survivalUnlockedSpecialIds: Unbuilt;
  _versusGameplayRandomForEvent: Unbuilt;
  _versusNextGameplayRandom: Unbuilt;
  _versusNextGameplayRandomGenerator: Unbuilt;
  _versusRandom: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const spawnCallsNames = [
  '_configureVersusPieceSequence',
  '_deathmatchProgressionConfiguration',
  '_normalizeSpawnChoice',
  '_popLookaheadChoice',
  '_pushLookaheadChoice',
  '_resetVersusPieceSequenceForLevel',
  '_rollSynchronizedCardOffer',
  '_setNextChoice',
  '_survivalFallMs',
  '_survivalSpecialConfiguration',
  '_survivalUnlockedSpecialIds',
  '_versusGameplayRandomForEvent',
  '_versusNextGameplayRandom',
  '_versusNextGameplayRandomGenerator',
  'activeTypeCount',
  'clampSpecialSpawnChancePercent',
  'formatSpawnPercent',
  'randomConfiguredStandardType',
  'randomMysteryRevealType',
  'randomNextType',
  'randomTypeFromPool',
  'roundSpecialSpawnPercent',
] as const satisfies readonly (keyof SpawnRuntimeComposition)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForSpawnRuntimeComposition = [
  'ROWS',
  '_boardDimensions',
  '_bombDrought',
  '_cardState',
  '_deathmatchRunState',
  '_gameBoard',
  '_isDeathmatchMode',
  '_missionState',
  '_runMode',
  '_runProgress',
  '_survivalProgress',
  '_versusRules',
  'localeForLang',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForSpawnRuntimeComposition = [
  'DEATHMATCH_INITIAL_SPECIAL_TYPES',
  'DEATHMATCH_INITIAL_STANDARD_TYPES',
  'DEATHMATCH_MAX_SPEED_MINUTES',
  'DEATHMATCH_PROGRESSION_INTERVAL_SECONDS',
  '_hiddenRewardCells',
  '_coopPeerPieceSession',
  '_adminBotForecast',
  '_experienceChoiceCount',
  '_rollXPCards',
  'anchoredMatchGroup',
] as const satisfies readonly (keyof GamePorts)[];

export type SpawnRuntimeCompositionPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForSpawnRuntimeComposition)[number]
  | (typeof localRuntimePortsForSpawnRuntimeComposition)[number]
>;
