/*
 * Searches the players of the current tab, first in the cache and then page by page at the
 * service. A search cancels its predecessor, shows local matches at once and starts page on a
 * timer; page takes the answer into the directory and adds its ids to the visible set. The set
 * holds ids alone, and rows looks the players up in the cache and filters them again, so a changed
 * status or friendship shows without a new search. Further pages load while the area isn't filled,
 * or when scrolling nears the end.
 */
import type { SocialView } from '../../../rules/wire/social';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { LobbyContext } from '../lobby-context';
import { isCoop } from '../lobby-state';
import type { LobbyPlayer } from '../lobby-types';
import { errorKey, inView, isUnauthorized, onlineUsersFirst } from '../player-rules';
import { normalize } from '../view/lobby-texts';

const PAGE_SIZE = 24;
/**
 * Counts the pages after the first: a budget of 5 allows six requests in a row, up to 144 players.
 */
const AUTO_PAGES = 5;
/** A list that overflows by no more than this doesn't fill its area yet. */
const FILL_SLACK_PX = 100;
const NEAR_END_PX = 250;

export interface ListProgress {
  cursor: string | null;
  loaded: boolean;
  loading: boolean;
  /** A text key; empty when there is none. */
  error: string;
}

/** The searched and paged list of the current tab. */
export interface PlayerList {
  progress(): Readonly<ListProgress>;
  /** In the order in which they are shown. */
  rows(): LobbyPlayer[];
  search(delay?: number, preservePosition?: boolean): void;
  /** Goes to a tab, with an empty search field. */
  showView(view: SocialView): void;
  page(autoBudget?: number): Promise<void>;
  pageIfNearEnd(): void;
  /** Takes the rows from the cache again. */
  rebuild(): void;
  forgetRows(): void;
  /** A complete list of these players, without asking the service. */
  showOnly(ids: readonly string[]): void;
  /** Ends the search and forgets it. */
  reset(): void;
}

export function createPlayerList(lobby: LobbyContext): PlayerList {
  const { state } = lobby;
  const { environment } = lobby.bridge;
  // Changed in place, never replaced, because progress() hands out this same object.
  const progress: ListProgress = { cursor: null, loaded: false, loading: false, error: '' };
  let query = '';
  let visibleIds = new Set<string>();
  /** Aborted by the next search. */
  let currentSearch = new AbortController();
  let debounce: TimerHandle | null = null;

  const matches = (user: LobbyPlayer) => inView(user, state.view) && normalize(user.name).includes(query);
  const localMatches = () => [...state.cache.values()].filter(matches).map(({ id }) => id);

  function rebuild(): void {
    visibleIds = new Set(localMatches());
  }

  function restart(): void {
    // Stops both a page still waiting on its timer and one under way. The latter sees its aborted
    // signal and leaves the fresh progress alone.
    environment.cancelTimeout(debounce);
    currentSearch.abort();
    currentSearch = new AbortController();
    Object.assign(progress, { cursor: null, loaded: false, loading: false, error: '' });
  }

  function reset(): void {
    restart();
    query = '';
    visibleIds.clear();
    if (state.screen) state.screen.input.value = '';
  }

  // With preservePosition the scroll position stays, for refreshes the player didn't ask for.
  function search(delay = 0, preservePosition = false): void {
    if (state.capturePlayer || !state.screen) return;
    restart();
    query = normalize(state.screen.input.value);
    if (!preservePosition) state.screen.scroll.scrollTop = 0;
    lobby.players.seedBots();
    rebuild();
    lobby.render();
    // Even a delay of 0 goes through the timer, so several searches in one turn cancel each other
    // and make a single request.
    debounce = environment.startTimeout(() => void page(), delay);
  }

  async function page(autoBudget = AUTO_PAGES): Promise<void> {
    const { cursor, loaded, loading } = progress;
    // A loaded list without a cursor is complete. Before the first page the cursor is null too,
    // which is why loaded is checked with it.
    if (!state.open || loading || !lobby.session.usable() || (loaded && !cursor)) return;
    // Held before the await, since a new search replaces currentSearch meanwhile.
    const { signal } = currentSearch;
    progress.loading = true;
    progress.error = '';
    lobby.render();

    const parameters = new URLSearchParams({ view: state.view, q: query, limit: String(PAGE_SIZE) });
    if (cursor) parameters.set('cursor', cursor);
    try {
      const answer = await lobby.players.fetch(`/social/users?${parameters}`, { signal });
      if (signal.aborted) return;
      // The answer was older than what is known, so its cursor is no use and the search starts
      // over in place.
      if (!lobby.players.ingest(answer)) return search(0, true);
      for (const user of answer.users ?? []) visibleIds.add(user.id);
      // A cursor that repeats itself counts as the end; otherwise the same page would be asked for
      // again and again.
      progress.cursor = answer.nextCursor && answer.nextCursor !== cursor ? answer.nextCursor : null;
      progress.loaded = true;
    } catch (error) {
      if (signal.aborted) return;
      if (isUnauthorized(error)) state.authRequired = true;
      progress.error = errorKey(error);
    }
    progress.loading = false;
    lobby.render();

    const scroll = state.screen?.scroll;
    // An area 400 px high has room up to a content height of 500.
    const hasRoom = scroll && scroll.scrollHeight <= scroll.clientHeight + FILL_SLACK_PX;
    if (progress.cursor && !progress.error && autoBudget > 0 && hasRoom) await page(autoBudget - 1);
  }

  return {
    progress: () => progress,
    search,
    page,
    rebuild,
    reset,
    forgetRows: () => visibleIds.clear(),

    rows() {
      // Ids whose player has left the cache drop out here.
      const users = [...visibleIds].flatMap((id) => state.cache.get(id) ?? []);
      return onlineUsersFirst(users.filter((user) => !(user.bot && isCoop(state)) && matches(user)));
    },

    showView(view) {
      state.view = view;
      if (state.screen) state.screen.input.value = '';
      search();
    },

    pageIfNearEnd() {
      const scroll = state.screen?.scroll;
      // After an error, scrolling doesn't retry by itself.
      if (!scroll || progress.error) return;
      // With a height of 1000, an area of 400 and a scroll position of 400, 200 px remain and the
      // next page loads.
      if (scroll.scrollHeight - scroll.scrollTop - scroll.clientHeight <= NEAR_END_PX) void page();
    },

    showOnly(ids) {
      reset();
      // Loaded without a cursor makes page return early, so nothing is requested. This follows
      // reset, which would undo it.
      progress.loaded = true;
      visibleIds = new Set(ids);
    },
  };
}
