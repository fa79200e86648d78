/*
 * Builds the encounter's level by laying fixed values over the base configuration. Order matters:
 * the base is spread first so that everything below wins, and variety 0 overrides the fields above
 * it but not `hint`, `secret` and `inferno`.
 */
import type { BaseLevelConfig, PlacedLevelConfig } from '../game/launch/level-configuration';
import type { ActiveLevelConfig } from '../game/launch/types';
import { INFERNO_WORLD, type InfernoWorld } from './inferno-world';
import { infernoVarietyConfiguration } from './variety';

const BOARD_COLS = 8;
/**
 * Fifteen minutes, 900000 ms.
 */
const TIME_MS = 15 * 60_000;

/** The one level of the encounter: an empty board, whatever the base level says. */
export const infernoLevelConfiguration = (
  baseConfig: BaseLevelConfig,
  globalLevel: number,
  initialFallMs: number,
  world: InfernoWorld = INFERNO_WORLD,
): ActiveLevelConfig & PlacedLevelConfig => ({
  ...baseConfig,
  id: 'inferno',
  globalLevel,
  world: world.id,
  worldKey: world.key,
  worldName: world.name,
  levelTitle: '',
  level: 1,
  musicTheme: world.musicTheme,
  fallMs: initialFallMs,
  boardCols: BOARD_COLS,
  timeMs: TIME_MS,
  ...infernoVarietyConfiguration(0),
  hint: '',
  secret: null,
  inferno: true,
});
