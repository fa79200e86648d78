/*
 * Sets the contract for piece spawning: types for the compiler, plus two arrays of names that
 * remain at run time. Many signatures are borrowed by indexed access from the rule and session
 * types, so a method changed there changes its port too. The satisfies checks reject a name that
 * is no key, but report neither an absent nor a repeated one. The ports type takes this
 * interface's own keys out of GamePorts, so code written against it cannot reach its own members
 * through the ports it receives.
 */
import type { SpecialSpawnRules } from '../../game/board/spawn/special-spawn-rules';
import type { BlockType } from '../../game/board/types';
import type { LevelSpawnChoice } from '../../game/piece/spawn/level-spawn-choice';
import type { NextPieceChoices } from '../../game/piece/spawn/next-piece-choices';
import type {
  DeathmatchProgressionConfiguration,
  SurvivalSpecialConfiguration,
} from '../../game/piece/spawn/spawn-mode-rules';
import type { VersusRandomSession } from '../../game/piece/versus-random';
import type { GamePorts } from './game-ports';

/** What the spawn runtime gives to the rest of the game. */
export interface SpawnRuntimeComposition {
  activeTypeCount: () => number;
  clampSpecialSpawnChancePercent: SpecialSpawnRules['clampChance'];
  _configureVersusPieceSequence: VersusRandomSession['configure'];
  /**
   * Takes elapsed time in seconds, not milliseconds or a level, so a run ninety seconds old is
   * passed as 90. The argument may be absent, and the implementation has to settle what a bare
   * call means.
   */
  _deathmatchProgressionConfiguration: (elapsedSeconds?: number) => DeathmatchProgressionConfiguration;
  /**
   * A plain number and not an operation, so spawnCallsNames leaves it out, as it does the percent
   * step and the two objects _nextPieceChoices and _versusRandom.
   */
  DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT: number;
  formatSpawnPercent: (value: unknown) => string;
  _nextPieceChoices: NextPieceChoices;
  _normalizeSpawnChoice: NextPieceChoices['normalize'];
  _popLookaheadChoice: NextPieceChoices['popLookaheadChoice'];
  _pushLookaheadChoice: NextPieceChoices['pushLookaheadChoice'];
  randomConfiguredStandardType: LevelSpawnChoice['randomConfiguredStandardType'];
  randomMysteryRevealType: () => BlockType;
  randomNextType: NextPieceChoices['randomNextType'];
  randomTypeFromPool: LevelSpawnChoice['randomTypeFromPool'];
  _resetVersusPieceSequenceForLevel: VersusRandomSession['resetForLevel'];
  _rollSynchronizedCardOffer: VersusRandomSession['rollSynchronizedCardOffer'];
  roundSpecialSpawnPercent: SpecialSpawnRules['roundPercent'];
  _setNextChoice: NextPieceChoices['setNextChoice'];
  SPECIAL_SPAWN_PERCENT_STEP: number;
  /**
   * Accepts unknown where the two survival calls below take only a number, so the implementation
   * must cope with text, null or no level and still return a number.
   */
  _survivalFallMs: (level?: unknown) => number;
  _survivalSpecialConfiguration: (level?: number) => SurvivalSpecialConfiguration;
  _survivalUnlockedSpecialIds: (level?: number) => string[];
  _versusGameplayRandomForEvent: VersusRandomSession['gameplayRandomForEvent'];
  _versusNextGameplayRandom: VersusRandomSession['nextGameplayRandom'];
  _versusNextGameplayRandomGenerator: VersusRandomSession['nextGameplayRandomGenerator'];
  /**
   * Its methods are also ports of their own, such as configure under
   * _configureVersusPieceSequence, so a changed signature in VersusRandomSession reaches both
   * routes.
   */
  _versusRandom: VersusRandomSession;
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type SpawnRuntimeCompositionPorts = Omit<GamePorts, keyof SpawnRuntimeComposition>;
