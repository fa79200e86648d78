/*
 * Picks from the wide `api` the state and the actions that the start's runtime adapter asks for,
 * under names without the underscore. Both functions merely pass references on: they call nothing
 * and change nothing.
 */
import type { LaunchRuntimePorts } from '../../app/assemblies/engine/gameplay-engine-assembly-parts';
import type { LevelIntroComposition } from '../../app/assemblies/flow/level-intro-composition';
import type { AutomatedPlayComposition } from '../bot/automated-play-types';
import type { GameplayStartRuntimeActions, GameplayStartRuntimeState } from './start-runtime-adapter';

/** The launch's own ports, with what it has built itself. */
export type GameplayStartPorts = LaunchRuntimePorts & AutomatedPlayComposition & LevelIntroComposition;

/**
 * Each property is read from `api` once, at this call. Changes inside a shared object show on both
 * sides, but a property that is later replaced on `api` does not reach the result, so call this
 * after the state has been put in place.
 */
export function launchRuntimeState(api: GameplayStartPorts): GameplayStartRuntimeState {
  return {
    runMode: api._runMode,
    coopSessionState: api._coopSessionState,
    editorMode: api._editorMode,
    xpState: api._xpState,
    worldRunContent: api._worldRunContent,
    versusWorldShift: api._versusWorldShift,
    versusHallucinations: api._versusHallucinations,
    communityRating: api._communityRating,
    campaignEndgameStats: api._campaignEndgameStats,
    runProgress: api._runProgress,
    boardLevelState: api._boardLevelState,
    levelCompletionState: api._levelCompletionState,
    potionLevelCompletion: api._potionLevelCompletion,
    inferno: api._inferno,
    campaignSession: api._campaignSession,
    trailerCapture: api._trailerCapture,
  };
}

/**
 * The methods are handed over bare, so they can't count on `api` being their `this` unless they
 * were bound before.
 */
export const launchRuntimeActions = (api: GameplayStartPorts): GameplayStartRuntimeActions => ({
  setDemoMode: api._setDemoMode,
  experienceThresholdForGame: api._experienceThresholdForGame,
  experienceCardsModeForGame: api._experienceCardsModeForGame,
  trackCampaignEndgameStats: api._trackCampaignEndgameStats,
  startCampaignEndgameTelemetry: api._startCampaignEndgameTelemetry,
  postCampaignEndgameTelemetry: api._postCampaignEndgameTelemetry,
  isOnlineFeatureAvailable: api._isOnlineFeatureAvailable,
  isAdminModeActive: api._isAdminModeActive,
  campaignMaxUnlockedGlobalLevel: api.campaignMaxUnlockedGlobalLevel,
});
