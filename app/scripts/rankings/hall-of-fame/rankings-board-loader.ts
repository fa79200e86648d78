/*
 * Loads the board that the visit points to and draws it into the screen's body. load aborts its
 * predecessor, marks the body busy and hands over to loadBoard, which shows cached rows at once,
 * asks for newer ones when those are stale and draws again. The AbortController in owner tells
 * which load is current; after each wait this is checked before the visit or the page is touched,
 * so a late answer can't overwrite a newer board.
 */
import { isRecord } from '../../rules/is-record';
import { COMMUNITY_CAMPAIGN_PREFIX } from '../../rules/worlds/community-ids';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { CAMPAIGN_BOARD } from '../board-order';
import type { CampaignRouteWorld } from '../community-campaign-level';
import type { HighscoreStore, ScoreRow } from '../record-types';
import type { CommunityRankingWorlds } from './community-ranking-worlds';
import type { EloPlayer, EloRankingsStore } from './hall-of-fame-types';
import type { RankingsRenderer } from './rankings-renderer';
import type { RankingsVisit } from './rankings-visit';

export interface RankingsBoardDeps
  extends Pick<RuntimeEnvironment, 'document' | 'fetch'>,
    Pick<
      HighscoreStore,
      | 'readHighscoresCache'
      | 'isHighscoresCacheFresh'
      | 'refreshHighscoresInBackground'
      | 'fetchHighscoresTop'
    > {
  editorApi: string;
  eloStore: Pick<EloRankingsStore, 'getCache' | 'load'>;
  eloCacheTtlMs: number;
  communityWorlds: CommunityRankingWorlds;
  renderer: Pick<
    RankingsRenderer,
    'renderRankingsScores' | 'renderCommunityWorlds' | 'videoRecordingRankings'
  >;
  translate(key: string): string;
  loadingBar(): string;
  isVideoRecording(): boolean;
  isAdminModeActive(): boolean;
}

export interface RankingsBoardLoaderDeps extends RankingsBoardDeps {
  visit: RankingsVisit;
  body(): HTMLElement | null;
  isOpen(): boolean;
  /** The board stands as it will stay. */
  onLoaded(body: HTMLElement): void;
}

/** Fills the screen with the visit's board. A new load takes the place of the one before. */
export interface RankingsBoardLoader {
  load(options?: { highlightLast?: boolean }): Promise<void>;
  /** An answer that is still on its way changes nothing any more. */
  cancel(): void;
}

type Rows = readonly (ScoreRow | EloPlayer)[];

const BOARD_ROWS = 100;

/** The request's result, or nothing as soon as nobody waits for it any more. */
export function waitForRankingsRequest<Result>(
  request: Promise<Result>,
  signal: AbortSignal,
): Promise<Result | undefined> {
  // An abort ends the waiting here, whatever the request itself does. A promise settles once, so a
  // late result is ignored, and a late failure still has a handler and raises no unhandled
  // rejection.
  return new Promise((resolve, reject) => {
    const giveUp = () => resolve(undefined);
    if (signal.aborted) giveUp();
    else signal.addEventListener('abort', giveUp, { once: true });
    request.then(resolve, reject).finally(() => signal.removeEventListener('abort', giveUp));
  });
}

/** The worlds of a community's campaign, by the name of its board. */
export async function fetchCommunityCampaignWorlds(
  { fetch, editorApi }: Pick<RankingsBoardDeps, 'fetch' | 'editorApi'>,
  scoreWorldId: string,
  signal: AbortSignal,
): Promise<readonly CampaignRouteWorld[]> {
  // The board's name is the prefix followed by the campaign's id, and the request wants the id
  // alone. Callers must have checked the prefix, because slice cuts that many characters whatever
  // they are.
  const id = encodeURIComponent(scoreWorldId.slice(COMMUNITY_CAMPAIGN_PREFIX.length));
  const response = await fetch(`${editorApi}/campaigns/public?campaignId=${id}`, { signal });
  const answer: unknown = response.ok ? await response.json() : null;
  const campaign = isRecord(answer) && answer.ok === true ? answer.campaign : null;
  if (!isRecord(campaign) || !Array.isArray(campaign.worlds)) {
    throw new Error('community-campaign-location-unavailable');
  }
  return campaign.worlds;
}

export function createRankingsBoardLoader(deps: RankingsBoardLoaderDeps): RankingsBoardLoader {
  const { document, visit, renderer, eloStore } = deps;
  let owner: AbortController | null = null;

  function cancel(): void {
    owner?.abort();
    owner = null;
  }

  /** The name under which the records of the visit's board are kept. */
  function boardId(): string {
    if (visit.mode === 'scores') return CAMPAIGN_BOARD;
    if (visit.mode !== 'community') return visit.mode;
    // Thrown inside loadBoard, so it ends as the error message on the board.
    if (!visit.communityWorld?.worldId) throw new Error('missing-community-world');
    return visit.communityWorld.worldId;
  }

  function readCached(): { rows: Rows | null; isFresh: boolean } {
    if (visit.mode !== 'elo') {
      const id = boardId();
      return { rows: deps.readHighscoresCache(id), isFresh: deps.isHighscoresCacheFresh(id) };
    }
    const cache = eloStore.getCache();
    // A time of 0, as invalidate leaves it, makes the age decades long and so stale. With a limit
    // of 60000 ms, an age of 59999 is fresh and one of 60000 isn't.
    const isFresh = cache !== null && Date.now() - cache.cachedAt < deps.eloCacheTtlMs;
    return { rows: cache?.players ?? null, isFresh };
  }

  // Called when the cached rows are missing or stale. visit is read again here and in boardId, not
  // taken from loadBoard's start, so a change of board must go with a cancel or a new load.
  function request(): Promise<Rows | null> {
    if (visit.mode === 'elo') return eloStore.load();
    const worldId = boardId();
    if (visit.mode === 'community') return deps.fetchHighscoresTop(worldId, BOARD_ROWS);
    return deps.refreshHighscoresInBackground({ force: true, worldId, limit: BOARD_ROWS });
  }

  // Null for a board that isn't a community campaign, and also when the worlds can't be had: the
  // scores are then drawn without the route instead of failing. A failure that comes after an
  // abort isn't logged.
  async function campaignRoute(signal: AbortSignal): Promise<readonly CampaignRouteWorld[] | null> {
    const id = visit.mode === 'community' ? (visit.communityWorld?.worldId ?? '') : '';
    if (!id.startsWith(COMMUNITY_CAMPAIGN_PREFIX)) return null;
    try {
      return await fetchCommunityCampaignWorlds(deps, id, signal);
    } catch (error) {
      if (!signal.aborted) console.warn('Campaign level locations unavailable', error);
      return null;
    }
  }

  async function loadBoard(body: HTMLElement, signal: AbortSignal, highlightLast: boolean): Promise<void> {
    const { mode } = visit;
    const isCurrent = () => !signal.aborted && deps.isOpen();

    // The community board without a chosen world is the list of worlds, which is kept in
    // visit.grid and doesn't go through the score cache.
    if (mode === 'community' && !visit.communityWorld) {
      body.innerHTML = deps.loadingBar();
      const worlds = await waitForRankingsRequest(deps.communityWorlds.load({ signal }), signal);
      if (!worlds || !isCurrent()) return;
      visit.grid = worlds;
      renderer.renderCommunityWorlds(worlds);
      return;
    }
    // Needs both the recording and the admin mode; the fixed rows are then drawn without a
    // request.
    if (mode === 'scores' && deps.isVideoRecording() && deps.isAdminModeActive()) {
      renderer.renderRankingsScores(renderer.videoRecordingRankings, {
        mode,
        highlightLast,
        animatePodium: true,
      });
      return;
    }

    const communityCampaignWorlds = await campaignRoute(signal);
    if (!isCurrent()) return;
    // Stays true until a render returns true, so cached rows get the animation and the refreshed
    // ones that replace them don't. If drawing the cached rows gave false, the refreshed ones may
    // still have it.
    let animatePodium = true;
    const render = (rows: Rows) => {
      const worldName = mode === 'community' ? visit.communityWorld?.name : '';
      const options = { mode, highlightLast, worldName, communityCampaignWorlds, animatePodium };
      if (renderer.renderRankingsScores(rows, options)) animatePodium = false;
    };

    const { rows: cached, isFresh } = readCached();
    // An empty cached list still counts as cached and is drawn; the loading bar is for no list at
    // all.
    if (cached) render(cached);
    else body.innerHTML = deps.loadingBar();
    if (cached && isFresh) return;
    try {
      const rows = await waitForRankingsRequest(request(), signal);
      // A wait that was given up yields undefined, so this comes before the array test, which
      // would report it as a failed load.
      if (!isCurrent()) return;
      if (!Array.isArray(rows)) throw new Error('rankings-load-failed');
      render(rows);
    } catch (error) {
      // What was seen last is better than nothing.
      if (!cached || !isCurrent()) throw error;
      // Reached with cached rows on the screen, so the failure is logged and the load ends
      // normally. Without them the error goes on to load, which shows the message.
      console.warn('Rankings refresh failed; continuing', error);
    }
  }

  function showError(body: HTMLElement): void {
    const message = document.createElement('p');
    message.className = 'rankings-message is-error';
    message.textContent = deps.translate('rankings.error');
    body.replaceChildren(message);
  }

  return {
    cancel,
    async load({ highlightLast = true } = {}) {
      const body = deps.body();
      // Without a body nothing is cancelled either: a load under way goes on.
      if (!body) return;
      cancel();
      const own = new AbortController();
      owner = own;
      const isCurrent = () => owner === own && !own.signal.aborted && deps.isOpen();

      visit.isLoading = true;
      body.dataset.mode = visit.mode;
      body.setAttribute('aria-busy', 'true');
      try {
        await loadBoard(body, own.signal, highlightLast);
      } catch (error) {
        // A replaced load drops its error unseen and leaves isLoading and aria-busy as they are,
        // since they now belong to the load that took its place.
        if (!isCurrent()) return;
        console.warn('Rankings refresh failed; continuing', error);
        showError(body);
      }
      if (!isCurrent()) return;
      // Also reached after the error message, so a failed load ends the busy state and calls
      // onLoaded too.
      visit.isLoading = false;
      body.removeAttribute('aria-busy');
      deps.onLoaded(body);
    },
  };
}
