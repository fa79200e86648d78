/*
 * Types for building the session's state: its ports, and the factory it receives from outside.
 */
import type { InventoryCalls } from '../../../inventory/gameplay-composition-types';
import type { GameplayRankDeps, GameplayRankSession } from '../../../rankings/gameplay-rank-session';
import type { PlayerSessionAssemblyPorts } from '../../ports/player-session';

/**
 * Includes inventory calls, which the assembly supplies as deferred ones.
 */
export type SessionStatePorts = PlayerSessionAssemblyPorts & InventoryCalls;

/** What the session's state takes from other rooms. */
export interface SessionStateParts {
  createGameplayRankSession(deps: GameplayRankDeps): GameplayRankSession;
}
