import type { CampaignEndgameStats } from '../../campaign/campaign-endgame-runtime-domain';

const STORAGE_KEY = 'qv_campaign_endgame_stats_v1';
const OFFICIAL_SCOPE = 'campaign';

export interface CampaignRunLinks {
  pairs: number;
  triples: number;
  /** Links of four or more, secret patterns included. */
  quadruples: number;
  /** Secret patterns: four alike around a block of another type. */
  diamonds: number;
  /** Cascades that were worth more than their links. */
  combos: number;
}

/** What a player has done from the first level of a campaign to its ending. */
export interface CampaignRunRecord {
  xpEarned: number;
  /** Global numbers, in the order in which the levels were first played. */
  levelsPlayed: number[];
  links: CampaignRunLinks;
  /** False in old records, whose quadruples lack the secret patterns. */
  linkTotalsIncludeSecrets: boolean;
  items: Record<string, { acquired: number; used: number }>;
  cards: Record<string, number>;
  telemetryStarted: boolean;
  telemetryCompleted: boolean;
}

const emptyRecord = (): CampaignRunRecord => ({
  xpEarned: 0,
  levelsPlayed: [],
  links: { pairs: 0, triples: 0, quadruples: 0, diamonds: 0, combos: 0 },
  linkTotalsIncludeSecrets: true,
  items: {},
  cards: {},
  telemetryStarted: false,
  telemetryCompleted: false,
});

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T;

const isCounter = (value: unknown): value is number => Number.isFinite(value) && (value as number) >= 0;
const counter = (value: unknown): number => (isCounter(value) ? value : 0);
const fieldsOf = (value: unknown): Record<string, unknown> => (isObject(value) ? value : {});

/** The record that a store or a saved game holds: what is missing or is no counter starts at 0. */
function complete(saved: Record<string, unknown>): CampaignRunRecord {
  const links = fieldsOf(saved.links);
  const items = Object.entries(fieldsOf(saved.items)).flatMap(([id, item]) =>
    isObject(item) ? [[id, { acquired: counter(item.acquired), used: counter(item.used) }] as const] : [],
  );
  const cards = Object.entries(fieldsOf(saved.cards)).flatMap(([id, count]) =>
    isCounter(count) ? [[id, count] as const] : [],
  );
  return {
    xpEarned: counter(saved.xpEarned),
    levelsPlayed: Array.isArray(saved.levelsPlayed) ? saved.levelsPlayed.filter(isCounter) : [],
    links: {
      pairs: counter(links.pairs),
      triples: counter(links.triples),
      quadruples: counter(links.quadruples),
      diamonds: counter(links.diamonds),
      combos: counter(links.combos),
    },
    linkTotalsIncludeSecrets: saved.linkTotalsIncludeSecrets !== false,
    items: Object.fromEntries(items),
    cards: Object.fromEntries(cards),
    telemetryStarted: saved.telemetryStarted === true,
    telemetryCompleted: saved.telemetryCompleted === true,
  };
}

const storageKey = (scope: string): string =>
  scope === OFFICIAL_SCOPE ? STORAGE_KEY : `${STORAGE_KEY}:${scope}`;

/** Counts over a whole campaign run. Every change is saved at once, so that an interrupted run goes on counting. */
export function createCampaignEndgameStats({ storage }: { storage: Storage }): CampaignEndgameStats {
  let scope = '';
  let record = emptyRecord();
  let isSaved = true;

  function save(): void {
    try {
      storage.setItem(storageKey(scope), JSON.stringify(record));
      isSaved = true;
    } catch {
      // The next change tries again.
      isSaved = false;
    }
  }

  function load(): void {
    record = emptyRecord();
    isSaved = true;
    let saved: unknown;
    try {
      saved = JSON.parse(storage.getItem(storageKey(scope)) ?? 'null');
    } catch {
      return;
    }
    if (!isObject(saved)) return;
    record = complete(saved);
    if (saved.linkTotalsIncludeSecrets === true) return;
    record.links.quadruples += record.links.diamonds;
    record.linkTotalsIncludeSecrets = true;
    save();
  }

  function countItem(id: string, kind: 'acquired' | 'used'): void {
    if (typeof id !== 'string' || !id) return;
    record.items[id] ??= { acquired: 0, used: 0 };
    record.items[id][kind]++;
    save();
  }

  function mark(marker: 'telemetryStarted' | 'telemetryCompleted'): boolean {
    if (record[marker]) return false;
    record[marker] = true;
    save();
    return true;
  }

  function selectScope(wanted = OFFICIAL_SCOPE): void {
    // The same run may have gone on in another window.
    if (wanted === scope && !isSaved) return;
    scope = wanted;
    load();
  }

  selectScope();

  return {
    selectScope,

    reset() {
      record = emptyRecord();
      save();
    },

    levelStarted(globalLevel) {
      const level = Math.trunc(Number(globalLevel) || 0);
      if (level < 1 || record.levelsPlayed.includes(level)) return;
      record.levelsPlayed.push(level);
      save();
    },

    addXP(amount) {
      const points = Math.max(0, Math.round(Number(amount) || 0));
      if (points === 0) return;
      record.xpEarned += points;
      save();
    },

    addLink(size, secret = false) {
      if (!(size >= 2)) return;
      record.links[size === 2 ? 'pairs' : size === 3 ? 'triples' : 'quadruples']++;
      if (secret) record.links.diamonds++;
      save();
    },

    addCombo() {
      record.links.combos++;
      save();
    },

    addItem: (id) => countItem(id, 'acquired'),
    useItem: (id) => countItem(id, 'used'),

    addCard(id) {
      if (typeof id !== 'string' || !id) return;
      record.cards[id] = (record.cards[id] ?? 0) + 1;
      save();
    },

    markTelemetryStarted: () => mark('telemetryStarted'),
    markTelemetryCompleted: () => mark('telemetryCompleted'),
    snapshot: () => copy(record),

    restore(saved) {
      if (!isObject(saved)) return;
      record = complete(saved);
      save();
    },
  };
}
