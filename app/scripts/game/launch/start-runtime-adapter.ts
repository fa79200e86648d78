/*
 * Writes a new game's modes, rules and statistics into the records that the rest of the game
 * shares. Each method fetches the state when it is called and changes it in place; effects beyond
 * those records go through `actions`. The modes have to be installed before `resetRunState`,
 * `progressContext`, `initialScore` and `shouldRefreshLeaderboard` are called, since these read
 * `runMode` and not the session.
 */
import type { CommunityRating } from '../../community/ratings/rating-types';
import { communityCampaignTelemetryKey } from '../../rules/worlds/community-ids';
import type { PotionLevelCompletion } from '../blocks/potion-level-completion';
import type { BoardLevelState } from '../board/types';
import type { CardsMode, RunMode, RunProgress } from '../engine/types';
import type { LevelCompletionState } from '../outcome/types';
import type { OnlineWorldRun, WorldRunContent } from '../stage/world-run-content';
import type { CampaignProgressContext, GameplaySession } from './session-options';
import type { GameplayStartOptions } from './start-options';

/** The records that every start writes. */
export interface GameplayStartRuntimeState {
  runMode: RunMode;
  coopSessionState: { playerIndex: number; hostPlayerIndex: number; peerId: string };
  editorMode: { playtest: boolean; playContext: unknown };
  xpState: { threshold: number };
  /**
   * `beginRun` sets the world that `onlineWorld` then shows, so the order of the two matters to
   * whoever reads it.
   */
  worldRunContent: Pick<WorldRunContent, 'onlineWorld' | 'communityCampaign' | 'beginRun'>;
  versusWorldShift: { clear(): void };
  versusHallucinations: { clear(): void };
  communityRating: Pick<CommunityRating, 'clear'>;
  campaignEndgameStats: {
    selectScope(scope: string): void;
    reset(): void;
    /** True for the first time in the scope alone. */
    markTelemetryStarted(): boolean;
  };
  runProgress: RunProgress;
  boardLevelState: Pick<BoardLevelState, 'resolvingCombo' | 'lastPlacedCol'>;
  levelCompletionState: Pick<LevelCompletionState, 'reset'>;
  potionLevelCompletion: Pick<PotionLevelCompletion<never>, 'usePending' | 'autoRescueActive'>;
  inferno: { start(): void; stop(): void };
  /**
   * This record and the trailer's are only read here, for the progress context.
   */
  campaignSession: { worldMode: string; unlockAllPreview: boolean };
  trailerCapture: { readonly active: boolean };
}

export interface GameplayStartRuntimeActions {
  setDemoMode(active: boolean): void;
  experienceThresholdForGame(options: GameplayStartOptions): number;
  experienceCardsModeForGame(options: GameplayStartOptions): CardsMode;
  /** Whether this run counts for the statistics of a whole campaign. */
  trackCampaignEndgameStats(): boolean;
  startCampaignEndgameTelemetry(): void;
  postCampaignEndgameTelemetry(levelKey: string, event: string): unknown;
  isOnlineFeatureAvailable(): boolean;
  isAdminModeActive(): boolean;
  campaignMaxUnlockedGlobalLevel(): number;
}

/** What every start does to the records of the run. */
export interface GameplayStartRuntimeAdapter {
  /** Drops a demo that still waits to start, unless this start is one. Answers the token that holds now. */
  beginDemoStart(isDemo: boolean): number;
  installPrimaryModes(session: GameplaySession): void;
  installCoopMode(session: GameplaySession): void;
  configureExperienceRules(options: GameplayStartOptions): void;
  /** A restored game goes on with the statistics that it has. */
  resetRunState(onlineWorld: OnlineWorldRun | null, startLevel: number, options?: GameplayStartOptions): void;
  progressContext(onlineWorld: OnlineWorldRun | null, options: GameplayStartOptions): CampaignProgressContext;
  initialScore(options: GameplayStartOptions): number;
  shouldRefreshLeaderboard(onlineWorld: OnlineWorldRun | null): boolean;
  clearEditorPlayContext(): void;
}

export function createGameplayStartRuntimeAdapter(deps: {
  getState(): GameplayStartRuntimeState;
  actions: GameplayStartRuntimeActions;
}): GameplayStartRuntimeAdapter {
  const { getState, actions } = deps;

  function startCampaignStatistics(state: GameplayStartRuntimeState, community: OnlineWorldRun | null): void {
    // Expects that the run has begun and that its scope is selected, as `resetRunState` sees to.
    // Without an online world the official telemetry starts, and a community campaign reports
    // under its own key. Any other online world gets the reset alone.
    const { campaignEndgameStats, worldRunContent } = state;
    campaignEndgameStats.reset();
    if (!worldRunContent.onlineWorld) {
      actions.startCampaignEndgameTelemetry();
    } else if (
      community &&
      actions.isOnlineFeatureAvailable() &&
      !actions.isAdminModeActive() &&
      campaignEndgameStats.markTelemetryStarted()
    ) {
      // Asking `markTelemetryStarted` uses up the scope's one report, so it comes last in the
      // condition: a start while offline or in admin mode leaves the report for a later one. The
      // result isn't awaited, so the game doesn't wait for the network.
      void actions.postCampaignEndgameTelemetry(
        communityCampaignTelemetryKey(community.campaignId ?? ''),
        'played',
      );
    }
  }

  return Object.freeze({
    beginDemoStart(isDemo: boolean) {
      const { runMode } = getState();
      // A waiting demo remembers the number it was given. If that was 4, a real start makes it 5
      // and the demo no longer matches. A demo's own start leaves the number as it is, so two
      // demos in a row hold the same one.
      if (!isDemo) runMode.demoStartToken++;
      return runMode.demoStartToken;
    },

    installPrimaryModes({ demo, practice, survival, inferno }: GameplaySession) {
      // Versus and coop aren't set here; each has a step of its own in the preparation.
      actions.setDemoMode(demo);
      Object.assign(getState().runMode, { practice, survival, inferno });
    },

    installCoopMode(session: GameplaySession) {
      const { runMode, coopSessionState } = getState();
      // Written before the early return, so that a game for one also ends the last coop mode. The
      // indexes and the peer id keep their old values then and mean something only while `coop` is
      // true.
      runMode.coop = session.coop;
      if (!session.coop) return;
      coopSessionState.playerIndex = session.coopPlayerIndex;
      coopSessionState.hostPlayerIndex = session.coopHostPlayerIndex;
      coopSessionState.peerId = session.coopPeerId;
    },

    configureExperienceRules(options: GameplayStartOptions) {
      const { runMode, xpState } = getState();
      // Both values are written at every start, so no threshold or cards mode of the last game
      // remains.
      xpState.threshold = actions.experienceThresholdForGame(options);
      runMode.cardsMode = actions.experienceCardsModeForGame(options);
    },

    resetRunState(
      onlineWorld: OnlineWorldRun | null,
      startLevel: number,
      { restoredSnapshot, wonCampaign = null }: GameplayStartOptions = {},
    ) {
      const state = getState();
      // The last fight is stopped whatever comes next, so going from one boss game to another
      // starts afresh. The new mode has to be in `runMode` by now, or the old one would decide.
      state.inferno.stop();
      if (state.runMode.inferno) state.inferno.start();

      // Comes before the statistics, which look at `worldRunContent.onlineWorld` to tell an
      // official campaign from a community's.
      state.worldRunContent.beginRun(onlineWorld);
      const community = onlineWorld?.isCommunityCampaign ? onlineWorld : null;
      // Selected before any reset, which would otherwise clear the numbers of the campaign played
      // before. Each community campaign has its world's id as scope; everything else shares
      // 'campaign'.
      state.campaignEndgameStats.selectScope(community ? String(community.worldId) : 'campaign');
      state.versusWorldShift.clear();
      state.versusHallucinations.clear();
      state.communityRating.clear();
      // Only a fresh start at level 1 begins the statistics anew. A start at level 5 keeps what
      // has been gathered so far.
      if (Number(startLevel) === 1 && !restoredSnapshot && actions.trackCampaignEndgameStats()) {
        startCampaignStatistics(state, community);
      }

      state.runProgress.level = startLevel;
      // Overwritten and not merged: a mark from the last game goes, while a game begun in admin
      // mode carries it from the start.
      state.runProgress.adminUsed = actions.isAdminModeActive();
      // It outlives a match that interrupts the fight.
      if (state.runMode.inferno && !restoredSnapshot) state.runProgress.wonCampaign = wonCampaign;
      state.boardLevelState.resolvingCombo = null;
      state.levelCompletionState.reset();
      state.potionLevelCompletion.usePending = false;
      state.potionLevelCompletion.autoRescueActive = false;
      state.runMode.paused = false;
      state.boardLevelState.lastPlacedCol = -1;
    },

    // Takes the values as they are at the moment of the call. `globalLevel` comes from the active
    // level config, so before the new level's config is applied it still belongs to the former
    // one. Only the editor flag and the online world come from the caller.
    progressContext(onlineWorld: OnlineWorldRun | null, options: GameplayStartOptions) {
      const { runMode, campaignSession, trailerCapture, runProgress } = getState();
      return {
        adminMode: actions.isAdminModeActive(),
        versus: runMode.versus,
        inferno: runMode.inferno,
        survival: runMode.survival,
        demo: runMode.demo,
        practice: runMode.practice,
        editorPlay: Boolean(options.editorPlay),
        onlineWorld,
        campaignWorldMode: campaignSession.worldMode,
        unlockAllPreview: campaignSession.unlockAllPreview,
        trailerCapture: trailerCapture.active,
        videoRecording: runMode.videoRecording,
        globalLevel: runProgress.activeLevelConfig.globalLevel,
        unlockedGlobalLevel: actions.campaignMaxUnlockedGlobalLevel(),
      };
    },

    initialScore({ versusScore }: GameplayStartOptions) {
      // `Number.isFinite` turns away undefined, NaN, infinities and strings alike, so the rounding
      // below gets real numbers only: 1234.6 becomes 1235, and -3 becomes 0.
      if (!getState().runMode.versus || !Number.isFinite(versusScore)) return 0;
      return Math.max(0, Math.round(versusScore!));
    },

    // One exception is enough to say no. Survival isn't among them, so a survival game without an
    // online world still answers true.
    shouldRefreshLeaderboard(onlineWorld: OnlineWorldRun | null) {
      const { runMode, editorMode } = getState();
      const { demo, versus, coop, inferno, practice } = runMode;
      return !(onlineWorld || demo || versus || coop || inferno || practice || editorMode.playtest);
    },

    clearEditorPlayContext() {
      const { editorMode } = getState();
      // Flag and context go together, so no context outlasts its playtest. The preparation skips
      // this call when the new start is itself a playtest.
      editorMode.playtest = false;
      editorMode.playContext = null;
    },
  });
}
