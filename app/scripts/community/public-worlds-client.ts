/** Pages through the published worlds or campaigns, and remembers every entry that it has met. */
import type { LocalizedContent } from '../campaign/campaign-data-types';
import { normalizeWorldSearch, searchTerms } from '../rules/search-text';
import { isCatalogueId } from '../rules/worlds/community-ids';
import type { PublicWorld } from './catalog-types';

const PAGE_SIZE = 25;
const LONGEST_QUERY = 128;
const TYPING_PAUSE_MS = 250;

type Collection = 'worlds' | 'campaigns';

/** What the client itself reads of an entry. */
export interface ListedEntry {
  id?: unknown;
  worldId?: unknown;
  campaignId?: unknown;
  name?: LocalizedContent;
  creatorName?: string;
  isSummary?: boolean;
}

/** The entries that match the search stand under the collection's name. */
export type CatalogSnapshot<Entry = PublicWorld, Name extends Collection = 'worlds'> = Record<
  Name,
  Entry[]
> & {
  busy: boolean;
  hasMore: boolean;
  /** Why the last page failed; null when it didn't. */
  error: unknown;
  query: string;
};

export interface PublicWorldsClientOptions<Entry = PublicWorld, Name extends Collection = 'worlds'> {
  fetch(url: string, options: { signal?: AbortSignal }): Promise<Response>;
  /** The endpoint, without a query. */
  apiUrl: string;
  /** Its abort releases the client. */
  signal?: AbortSignal;
  onChange?(snapshot: CatalogSnapshot<Entry, Name>): void;
  seed?: readonly Entry[];
  idField?: 'worldId' | 'campaignId';
  collection?: Name;
  singular?: 'world' | 'campaign';
}

export interface PublicWorldsClient<Entry = PublicWorld, Name extends Collection = 'worlds'> {
  /** Loads the next page, or joins the load under way. A failure stands in the snapshot. */
  loadMore(): Promise<void>;
  /** Waits for a pause in the typing, unless `immediate`. */
  search(text: string, options?: { immediate?: boolean }): Promise<void> | undefined;
  /** The entries of these ids, fetched where they aren't known yet. */
  ensure(ids: readonly unknown[]): Promise<Entry[]>;
  /** The full record of a summary. */
  detail(entry: Entry): Promise<Entry>;
  snapshot(): CatalogSnapshot<Entry, Name>;
  get(id: unknown): Entry | undefined;
  release(): void;
}

interface Answer<Entry> extends Partial<Record<Collection, Entry[]> & Record<'world' | 'campaign', Entry>> {
  ok?: boolean;
  code?: string;
  nextCursor?: string | null;
}

function matches({ name = '', creatorName }: ListedEntry, terms: readonly string[]): boolean {
  const names = name && typeof name === 'object' ? Object.values(name) : [name];
  const text = normalizeWorldSearch([...names, creatorName].join(' '));
  return terms.every((term) => text.includes(term));
}

export function createPublicWorldsClient<
  Entry extends ListedEntry = PublicWorld,
  Name extends Collection = 'worlds',
>(options: PublicWorldsClientOptions<Entry, Name>): PublicWorldsClient<Entry, Name> {
  const { fetch, apiUrl, signal, seed = [], idField = 'worldId', singular = 'world' } = options;
  const collection: Collection = options.collection ?? 'worlds';
  const idOf = (entry: Entry): string => String(entry[idField] || entry.id);

  const cache = new Map(seed.map((entry) => [idOf(entry), entry]));
  /** What the pages of the current search brought. */
  const listed = new Set<string>();
  let query = '';
  let cursor: string | null = null;
  let hasMore = true;
  let error: unknown = null;
  let released = false;
  // Only a typing player starts this timer, never a bot's game: the page's own clock serves.
  let typingPause: ReturnType<typeof globalThis.setTimeout> | undefined;
  /** The page load under way. One that was aborted has been overtaken, and touches nothing. */
  let request: AbortController | null = null;
  let loading = Promise.resolve();

  const cached = (ids: Iterable<string>): Entry[] => [...ids].flatMap((id) => cache.get(id) ?? []);
  const read = async (response: Response): Promise<Answer<Entry>> => (await response.json()) ?? {};

  function snapshot(): CatalogSnapshot<Entry, Name> {
    const terms = searchTerms(query);
    const known = cached(query ? new Set([...listed, ...cache.keys()]) : listed);
    const entries = terms.length ? known.filter((entry) => matches(entry, terms)) : known;
    const list = { [collection]: entries } as Record<Name, Entry[]>;
    return { ...list, busy: request !== null, hasMore, error, query };
  }

  function notify(): void {
    if (!released) options.onChange?.(snapshot());
  }

  /** Tells how many entries the page held. */
  async function readPage(own: AbortSignal): Promise<number> {
    const search = new URLSearchParams({ limit: String(PAGE_SIZE) });
    if (query.trim()) search.set('q', query.trim());
    if (cursor) search.set('cursor', cursor);
    const response = await fetch(`${apiUrl}?${search}`, { signal: own });
    const answer = await read(response);
    own.throwIfAborted();
    const entries = answer[collection];
    if (!response.ok || answer.ok !== true || !Array.isArray(entries))
      throw new Error(answer.code || 'public-catalog-load');
    for (const entry of entries.slice(0, PAGE_SIZE)) {
      cache.set(idOf(entry), entry);
      listed.add(idOf(entry));
    }
    if (cursor && answer.nextCursor === cursor) throw new Error('public-worlds-stalled-cursor');
    cursor = answer.nextCursor || null;
    hasMore = cursor !== null;
    return entries.length;
  }

  async function readPages(own: AbortSignal): Promise<void> {
    try {
      // The service searches only a stretch of the catalogue at a time: an empty page may have a next one.
      let found = await readPage(own);
      while (!found && hasMore && query.trim() && !own.aborted) found = await readPage(own);
    } catch (failure) {
      if (!own.aborted) error = failure;
    }
    if (own.aborted) return;
    request = null;
    notify();
  }

  function loadMore(): Promise<void> {
    if (released || signal?.aborted || !hasMore) return Promise.resolve();
    if (request) return loading;
    request = new AbortController();
    error = null;
    loading = readPages(request.signal);
    notify();
    return loading;
  }

  function abandonSearch(): void {
    request?.abort();
    request = null;
    globalThis.clearTimeout(typingPause);
    listed.clear();
  }

  async function hydrate(ids: string[]): Promise<void> {
    const response = await fetch(`${apiUrl}?ids=${encodeURIComponent(ids.join(','))}`, { signal });
    const answer = response.ok ? await read(response) : {};
    const entries = answer[collection];
    if (answer.ok !== true || !Array.isArray(entries)) throw new Error('public-worlds-hydration');
    if (!released) for (const entry of entries) cache.set(idOf(entry), entry);
  }

  function release(): void {
    released = true;
    abandonSearch();
    cache.clear();
    signal?.removeEventListener('abort', release);
  }

  if (signal?.aborted) release();
  else signal?.addEventListener('abort', release);

  return {
    loadMore,
    search(text, { immediate = false } = {}) {
      const next = text.slice(0, LONGEST_QUERY);
      if (next !== query && !released) {
        abandonSearch();
        query = next;
        cursor = null;
        hasMore = true;
        error = null;
        if (!immediate) typingPause = globalThis.setTimeout(loadMore, TYPING_PAUSE_MS);
        notify();
      }
      return immediate ? loadMore() : undefined;
    },
    async ensure(ids) {
      const valid = [...new Set(ids.map(String))].filter(isCatalogueId);
      const missing = valid.filter((id) => !cache.has(id));
      while (missing.length && !released) await hydrate(missing.splice(0, PAGE_SIZE));
      notify();
      return cached(valid);
    },
    async detail(entry) {
      if (!entry.isSummary) return entry;
      const id = idOf(entry);
      const response = await fetch(`${apiUrl}?${idField}=${encodeURIComponent(id)}`, { signal });
      const { ok, [singular]: full } = await read(response);
      if (!response.ok || ok !== true || !full) throw new Error('public-content-unavailable');
      if (!released) cache.set(id, full);
      return full;
    },
    snapshot,
    get: (id) => cache.get(String(id)),
    release,
  };
}
