/*
 * Builds the parts that time a run, keep and send its record and count the time spent in community
 * worlds, and joins them by callbacks. The order matters: the cadence takes the finished duration,
 * and the store takes the sender and the memory of submitted records. One test of whether the game
 * is being played serves both clocks. The player, the run and the world are read through functions
 * at the time of use, since they can change after the parts are built.
 */
import type { AuthIdentityState } from '../auth/auth-identity-state';
import type { AuthenticatedBackendClient } from '../auth/authenticated-backend-client';
import type { ProfileStateSession } from '../auth/profile-state-session';
import type { CommunityPlayTime, CommunityPlayTimeDeps } from '../community/runs/play-time';
import type { PlayTimeChunk } from '../community/runs/play-time-ledger';
import type { RunMode, RunProgress } from '../game/engine/types';
import type { WorldRunContent } from '../game/stage/world-run-content';
import type { RuntimeEnvironment, RuntimeWindow } from '../runtime/runtime-environment-types';
import { isStartScreenShown } from '../runtime/start-screen';
import { CAMPAIGN_BOARD } from './board-order';
import type { GameplayLeaderboard } from './gameplay-leaderboard';
import type { RankingCursorController } from './hall-of-fame/hall-of-fame-types';
import { createHighscoreStore } from './highscore-store';
import { createPostGameRankingTransition } from './post-game-transition';
import { createRankDisplayCadence, createRankingDuration } from './ranking-duration';
import { createRecordSender } from './record-sender';
import type { GameplayRecordRuntime, ScoreRow } from './record-types';
import { createSubmittedRecordSession } from './submitted-records';

export interface GameplayRecordDeps
  extends Pick<
    RuntimeEnvironment,
    'document' | 'persistentStore' | 'navigator' | 'performance' | 'fetch' | 'startTimeout' | 'cancelTimeout'
  > {
  window: RuntimeWindow;
  AbortSource: typeof AbortController;
  /**
   * The two interval functions are left out of what is passed here, so whoever supplies this
   * creator has to bring them.
   */
  createPlayTime(deps: Omit<CommunityPlayTimeDeps, 'startInterval' | 'cancelInterval'>): CommunityPlayTime;
  hsApi: string;
  editorApi: string;
  runMode: Pick<RunMode, 'running' | 'paused' | 'survival'>;
  runProgress: Pick<RunProgress, 'score' | 'activeLevelConfig'>;
  worldRunContent: WorldRunContent;
  webglRecovery: { readonly lost: boolean };
  getIdentity(): Pick<AuthIdentityState, 'googleUser'>;
  /**
   * loadedSub tells whose profile is held; it is compared with the signed-in player before play
   * time may sync.
   */
  getProfileStateSession(): Pick<ProfileStateSession, 'state' | 'loadedSub'>;
  levelsPerWorld: number;
  updateRankDisplay(): void;
  /** True when the HUD's board took the rows. */
  applyLeaderboardScores(scores: readonly ScoreRow[]): boolean;
  gameplayLeaderboard: Pick<GameplayLeaderboard, 'markFresh'>;
  currentUserAvatarDisplayUrl(): string;
  isOnlineFeatureAvailable(): boolean;
  setNetworkAvailable(isAvailable: boolean): void;
  buildCurrentAuthHeader: AuthenticatedBackendClient['authHeader'];
  backendRequest: AuthenticatedBackendClient['request'];
  /** Built later than this. */
  rankingCursorController(): Pick<RankingCursorController, 'setCampaignScores' | 'setModeScores'>;
  setMainDataRefreshingSafe(isRefreshing: boolean): void;
}

/** Which of other players' worlds is being played; none in the official campaign. */
function communityContext({ worldRunContent, runProgress }: GameplayRecordDeps) {
  const { onlineWorld } = worldRunContent;
  if (!onlineWorld?.isCommunity) return null;
  const { isCommunityCampaign } = onlineWorld;
  const worlds = onlineWorld.data?.worlds ?? [];
  // The level's world counts from 1, so world 3 is entry 2. Outside a campaign the world being
  // played is taken from entry 0.
  const index = isCommunityCampaign ? Number(runProgress.activeLevelConfig.world) - 1 : 0;
  const worldId = worlds[index]?.worldId;
  // Also catches a world number that is unreadable or beyond the list, since the index then finds
  // no entry.
  if (!worldId) return null;
  // In a campaign, onlineWorld.worldId is passed on as the campaign's id, while worldId is that of
  // the single world inside it.
  return { worldId, campaignId: isCommunityCampaign ? String(onlineWorld.worldId ?? '') : '' };
}

export function createGameplayRecordRuntime(deps: GameplayRecordDeps): GameplayRecordRuntime {
  const { document, runMode, runProgress } = deps;
  // Gives '' when nobody is signed in. Two empty values would count as the same player, so the
  // comparisons below rule out the empty string first.
  const ownSub = () => deps.getIdentity().googleUser?.sub ?? '';

  // One failing condition is enough to stop counting: a pause, a hidden page, a lost WebGL context
  // or the start screen. The ranking duration and the community time share this test, so a change
  // here moves both.
  const isPlayed = () =>
    runMode.running &&
    !runMode.paused &&
    !document.hidden &&
    !deps.webglRecovery.lost &&
    !isStartScreenShown(document);

  const transition = createPostGameRankingTransition(deps);
  const submittedRecord = createSubmittedRecordSession({
    persistentStore: deps.persistentStore,
    getOwner: ownSub,
  });
  const duration = createRankingDuration({
    performance: deps.performance,
    isActive: isPlayed,
    levelsPerWorld: deps.levelsPerWorld,
    // A function, so that data put on worldRunContent later is seen as well.
    campaignData: () => deps.worldRunContent.campaignData,
  });
  const cadence = createRankDisplayCadence({
    duration,
    isSurvival: () => runMode.survival,
    score: () => runProgress.score,
    updateRankDisplay: deps.updateRankDisplay,
  });

  // Goes into the store and also out with the result, so both ways of sending share one sender.
  const sendRecord = createRecordSender({
    fetch: deps.fetch,
    hsApi: deps.hsApi,
    getUserSub: ownSub,
    buildCurrentAuthHeader: deps.buildCurrentAuthHeader,
    backendRequest: deps.backendRequest,
  });
  const store = createHighscoreStore({
    persistentStore: deps.persistentStore,
    navigator: deps.navigator,
    fetch: deps.fetch,
    hsApi: deps.hsApi,
    editorApi: deps.editorApi,
    getUserSub: ownSub,
    getCurrentUserAvatarDisplayUrl: deps.currentUserAvatarDisplayUrl,
    rememberSubmittedHighscore: submittedRecord.remember,
    isOnlineFeatureAvailable: deps.isOnlineFeatureAvailable,
    setNetworkAvailable: deps.setNetworkAvailable,
    sendRecord,
    // The controller is fetched only when scores arrive. Asking for it while this function is
    // still building could come too early.
    onCampaignScoresWritten: (scores) => deps.rankingCursorController().setCampaignScores(scores),
    onModeScoresWritten: (mode, scores) => deps.rankingCursorController().setModeScores(mode, scores),
    onCampaignLeaderboardScores(scores) {
      // Rows that the HUD's board has taken needn't be fetched again until their time is up. It
      // refuses them while it holds another mode, and then nothing may be marked.
      if (deps.applyLeaderboardScores(scores)) deps.gameplayLeaderboard.markFresh(CAMPAIGN_BOARD);
    },
    setMainDataRefreshingSafe: deps.setMainDataRefreshingSafe,
  });

  // Sends one chunk of play time for its owner. Gives the backend's answer, or null when nothing
  // was sent or the status wasn't a success; a request that throws rejects.
  async function sendPlayTime(owner: string, chunk: PlayTimeChunk): Promise<unknown> {
    if (!owner || owner !== ownSub()) return null;
    // Play time is no reason to ask the player to sign in. If no Authorization entry comes back,
    // the chunk isn't sent.
    const authorization = await deps.buildCurrentAuthHeader({ interactive: false });
    // Whoever has signed in meanwhile hasn't played this.
    if (!authorization.Authorization || owner !== ownSub()) return null;
    const response = await deps.backendRequest(`${deps.editorApi}/user/progress`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...authorization },
      body: JSON.stringify({ event: 'communityContentTime', ...chunk }),
      authInteractive: false,
      // Passes the owner check on to backendRequest, for a change of player after the checks
      // above.
      sendWhile: () => owner === ownSub(),
    });
    return response.ok ? response.json() : null;
  }

  const communityTime = deps.createPlayTime({
    storage: deps.persistentStore,
    window: deps.window,
    document,
    getOwner: ownSub,
    isActive: isPlayed,
    // Needs a profile that was loaded for the player now signed in. An empty loadedSub is ruled
    // out first, as it would equal the '' of nobody. Without communityContentSeconds in the loaded
    // state there is no sync either.
    canSync() {
      const { state, loadedSub } = deps.getProfileStateSession();
      return Boolean(loadedSub && loadedSub === ownSub() && state?.gameStats?.communityContentSeconds);
    },
    getContext: () => communityContext(deps),
    sendUpdate: sendPlayTime,
  });

  return { transition, submittedRecord, duration, cadence, store, sendRecord, communityTime };
}
