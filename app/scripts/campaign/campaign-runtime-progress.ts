/*
 * Wires one large set of dependencies to the ports, the run's content, the level resolver and the
 * titles. Most of them are functions that read their source when called, so a change of level,
 * mode, player or profile is seen without building the runtime again. A few values, such as
 * levelsPerWorld, fetch and the service addresses, are taken once at creation.
 */
import type { WorldRunContent } from '../game/stage/world-run-content';
import { type CampaignProgressRuntime, createCampaignProgressRuntime } from './campaign-progress-runtime';
import type { CampaignRuntimeParts, CampaignRuntimePorts } from './campaign-runtime-parts';
import type { CampaignLevelResolver } from './level-resolver';
import type { CampaignLevelTitles } from './level-titles';

/** Joins the reports on every level to the run, the player and the backend. */
export function createCampaignRuntimeProgress(
  api: CampaignRuntimePorts,
  parts: CampaignRuntimeParts,
  {
    content,
    resolver,
    titles,
  }: { content: WorldRunContent; resolver: CampaignLevelResolver; titles: CampaignLevelTitles },
): CampaignProgressRuntime {
  const activeLevelConfig = () => api._runProgress.activeLevelConfig;

  return createCampaignProgressRuntime({
    campaignData: () => content.campaignData,
    onlineWorld: () => content.onlineWorld,
    activeLevelConfig,
    runLevel: () => api._runProgress.level,
    editor: () => ({
      campaign: api._editorMode.campaign,
      playContext: api._editorMode.playContext,
      currentWorld: api._editorDocument.currentWorld,
    }),
    challenge: () => api.window.QuorravelActiveChallenge,

    /** An attack may have put the player on another board; the race goes on with the level of its route. */
    completionConfig() {
      // Outside versus the shift isn't consulted and route stays null, so the active configuration
      // decides.
      const route = api._runMode.versus
        ? resolver.activeWorldLevelInfo(api._versusWorldShift.canonicalLevel())
        : null;
      // `li` counts from 0 and the reported level from 1: li 4 becomes level 5. A route that can't
      // be resolved also falls back to the active configuration.
      return route ? { world: route.worldNum, level: route.li + 1 } : activeLevelConfig();
    },

    flags() {
      const { versus, coop, inferno, survival, practice, demo, videoRecording, testingLevelSkip } =
        api._runMode;
      // A new record on each call, gathered from several ports. It doesn't follow later changes,
      // so a caller that keeps it holds the flags of that moment.
      return {
        versus,
        coop,
        inferno,
        survival,
        practice,
        demo,
        videoRecording,
        testingLevelSkip,
        editorPlay: api._editorMode.playtest,
        progressEligible: api._campaignSession.progressEligible,
        admin: api._isAdminModeActive(),
        trailerCapture: api._trailerCapture.active,
        botRunner: api._botRunnerMode,
      };
    },

    playerId: () => api._identity.googleUser?.sub,
    profileState: () => api._profileStateSession.state,
    profileOwner: () => api._profileStateSession.loadedSub,
    // The profile and its owner are replaced in one step on the shared session, which keeps
    // profileState and profileOwner in agreement.
    setProfile: (profile, owner) =>
      Object.assign(api._profileStateSession, { state: profile, loadedSub: owner }),
    loadCachedProfile: () => api._loadCachedUserState(),
    cacheProfile: (profile) => api._cacheUserState(profile),
    write: (url, options) => api._authenticatedJsonWrite(url, options),
    writeQueue: () => parts.readAuthWriteQueue(api.persistentStore),

    levelsPerWorld: api.LEVELS_PER_WORLD,
    levelFallbackName: titles.fallbackName,
    sameLevelId: (a, b) => api._sameEditorLevelId(a, b),
    gameplayMode: () => api.gameplayMode(),
    markCampaignLevelCompleted: (globalLevel) => api.markCampaignLevelCompleted(globalLevel),
    markCampaignLevelReached: (globalLevel) => api.markCampaignLevelReached(globalLevel),
    awardAchievement: (id) => api._steamAchievement(id),
    fetch: api.fetch,
    statsApi: api.STATS_API,
    editorApi: api.EDITOR_API,
    now: Date.now,
  });
}
