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

/** Fills what a saved record lacks, and drops lists that aren't any. */
function complete(saved: Record<string, unknown>): CampaignRunRecord {
  const empty = emptyRecord();
  const { levelsPlayed, links, items, cards } = saved;
  return {
    ...empty,
    ...saved,
    levelsPlayed: Array.isArray(levelsPlayed) ? levelsPlayed : empty.levelsPlayed,
    links: { ...empty.links, ...(isObject(links) && links) },
    items: isObject(items) ? (items as CampaignRunRecord['items']) : empty.items,
    cards: isObject(cards) ? (cards as CampaignRunRecord['cards']) : empty.cards,
  };
}

const storageKey = (scope: string): string =>
  scope === OFFICIAL_SCOPE ? STORAGE_KEY : `${STORAGE_KEY}:${scope}`;

/** Counts over a whole campaign run. Every change is saved at once, so that an interrupted run goes on counting. */
export function createCampaignEndgameStats({ storage }: { storage: Storage }): CampaignEndgameStats {
  let scope = '';
  let record = emptyRecord();

  function save(): void {
    try {
      storage.setItem(storageKey(scope), JSON.stringify(record));
    } catch {
      // The next change tries again.
    }
  }

  function load(): void {
    record = emptyRecord();
    let saved: unknown;
    try {
      saved = JSON.parse(storage.getItem(storageKey(scope)) ?? 'null');
    } catch {
      return;
    }
    if (!isObject(saved)) return;
    record = complete(saved);
    if (saved.linkTotalsIncludeSecrets === true) return;
    record.links.quadruples += Math.max(0, Number(record.links.diamonds) || 0);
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
    if (wanted === scope) return;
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
      record = complete(copy(saved));
      save();
    },
  };
}
