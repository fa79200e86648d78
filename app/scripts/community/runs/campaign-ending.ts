/** The official campaign's last pages, filled with what a community campaign's run has to tell. */
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import { collectCards, collectItems } from '../../inferno/ending/ending-data';
import { completionShare, NO_RANKING } from '../../inferno/ending/ending-ranking';
import type { EndingRanking } from '../../inferno/ending/ending-types';
import { communityCampaignTelemetryKey } from '../../rules/worlds/community-ids';
import { withinTime } from '../../runtime/time-limit';
import type { CommunityEndgameDeps, CommunityEndgameFlow } from './ending-types';

/**
 * Covers the telemetry write and both reads together, so the last pages come after this time at
 * the latest.
 */
const TIME_LIMIT_MS = 3500;

export function createCommunityEndgameFlow(deps: CommunityEndgameDeps): CommunityEndgameFlow {
  /** Counts this run as finished, then asks how it compares. */
  async function askPlace(run: OnlineWorldRun, signal: AbortSignal): Promise<EndingRanking> {
    const read = async (address: string): Promise<Record<string, unknown> | null> =>
      (await deps.fetch(address, { signal })).json();
    const levelKey = communityCampaignTelemetryKey(run.campaignId ?? '');
    // Awaited before the reads, so that the completion share can already include this run.
    if (deps.stats.markTelemetryCompleted()) await deps.postTelemetry(levelKey, 'completed', signal);
    // If the time ran out during the write, the two reads aren't started any more.
    signal.throwIfAborted();
    // 12.7 becomes 12; a negative score or NaN becomes 0.
    const score = Math.max(0, Math.trunc(deps.score()) || 0);
    const worldId = encodeURIComponent(String(run.worldId));
    // The reads run side by side. If either fails, the whole place is given up and fetchPlace
    // answers with NO_RANKING.
    const [place, runs] = await Promise.all([
      read(`${deps.highscoresApi}/highscores/check?score=${score}&worldId=${worldId}`),
      read(`${deps.statsApi}?levelKey=${encodeURIComponent(levelKey)}`),
    ]);
    // A missing rank becomes NaN and a null one 0; neither passes the test below, so the pages get
    // null.
    const rank = Number(place?.rank);
    return {
      rank: place?.ok === true && Number.isFinite(rank) && rank > 0 ? rank : null,
      completionPercent: completionShare(runs?.timesPlayed, runs?.timesCompleted),
    };
  }

  async function fetchPlace(run: OnlineWorldRun): Promise<EndingRanking> {
    // Offline or as an admin nothing is sent, so such a run isn't reported as completed here
    // either.
    if (!deps.isOnline() || deps.isAdmin()) return NO_RANKING;
    return withinTime(deps, TIME_LIMIT_MS, (signal) => askPlace(run, signal)).catch(() => NO_RANKING);
  }

  function showPages(run: OnlineWorldRun, place: EndingRanking, onContinue: () => void): void {
    const stats = deps.stats.snapshot();
    deps.playEndgameMusic();
    deps.view.showEndgame(onContinue, {
      ...place,
      communityCampaign: true,
      score: deps.score(),
      stats,
      items: collectItems(deps, stats),
      cards: collectCards({ cardDefinitions: deps.cardDefinitions(), cardText: deps.cardText }, stats),
      worldMaps: (run.data?.worlds ?? []).map((world) => ({
        name: deps.localizedText(world.name),
        src: deps.communityMapUrl(world),
      })),
      endingText: String(run.endingText ?? ''),
      coverUrl: run.mapUrl ?? undefined,
      runDurationSeconds: deps.runDurationSeconds(),
      totalPlaySeconds: deps.totalPlaySeconds(String(run.worldId)),
      locale: deps.locale(),
    });
  }

  return {
    async show(run, onContinue, isWanted) {
      // Saved before showPages reads the total play time.
      deps.savePlayTime();
      const place = await fetchPlace(run);
      // Asked after the wait, not before: the player may have left the ending in the meantime.
      if (isWanted()) showPages(run, place, onContinue);
    },
    // Shows the pages at once, without telemetry and without a ranking.
    preview(run, onContinue) {
      deps.savePlayTime();
      showPages(run, NO_RANKING, onContinue);
    },
  };
}
