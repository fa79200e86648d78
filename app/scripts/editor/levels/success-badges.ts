/*
 * Fills the success cell on the level rows from play statistics fetched per level. An update
 * aborts the batch before it, then sends the requests of all levels of the current world at once;
 * each request carries the abort signal of its own batch. A level travels from its key through the
 * request to a text with a tone, which is painted on its row. The one piece of shared state is the
 * controller of the batch in flight, which both a new update and a release replace or clear.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { levelsOf, worldIdOf } from '../document/records';
import type { EditorId, EditorLevel, EditorWorld } from '../document/types';
import { levelList, levelRow } from './rows';

interface SuccessBadge {
  text: string;
  tone: 'high' | 'mid' | 'low' | 'empty';
}

const TONES = ['high', 'mid', 'low', 'empty'];
const NO_PLAYS: SuccessBadge = { text: '--', tone: 'empty' };

export interface EditorLevelSuccessBadgesPorts {
  document: Document;
  getCurrentWorld(): EditorWorld | null;
  getCurrentWorldId(): EditorId | null;
  isCampaignMode(): boolean;
  campaignGlobalLevel(world: EditorWorld, levelId: EditorId): number;
  /** The locale of the current language. */
  localeForLang(): string;
  statsApi(): string;
  fetch: RuntimeEnvironment['fetch'];
}

/** Shows on each row of the level list how many of the level's plays were won. */
export interface EditorLevelSuccessBadges {
  /** Completes when every request of this batch has ended. */
  update(): Promise<void>;
  /** Abandons the batch in flight. */
  release(): void;
  active(): boolean;
}

/**
 * The tone follows the unrounded percentage while the text is rounded: 3 of 4 plays give 75 and
 * 'mid', 754 of 1000 give 75.4, which still reads 75% but is 'high'. Clamping keeps more
 * completions than plays at 100.
 */
export function successBadge(played: number, completed: number, locale: string): SuccessBadge {
  if (played <= 0) return NO_PLAYS;
  const percent = Math.max(0, Math.min(100, (completed / played) * 100));
  const text = `${percent.toLocaleString(locale, { maximumFractionDigits: 0 })}%`;
  if (percent > 75) return { text, tone: 'high' };
  return { text, tone: percent >= 25 ? 'mid' : 'low' };
}

function paint(element: Element, { text, tone }: SuccessBadge): void {
  element.textContent = text;
  for (const each of TONES) element.classList.toggle(`success-${each}`, each === tone);
}

export function createEditorLevelSuccessBadges(
  ports: EditorLevelSuccessBadgesPorts,
): EditorLevelSuccessBadges {
  let batch: AbortController | null = null;

  /** The key under which the game reports the level's plays. */
  function levelKey(world: EditorWorld, { id }: EditorLevel): string | null {
    if (ports.isCampaignMode() || world.userId === 'campaign' || Number.isFinite(world._campaignWorldNum)) {
      return `campaign:g${ports.campaignGlobalLevel(world, id)}`;
    }
    const worldId = worldIdOf(world) || ports.getCurrentWorldId();
    // Without a user or a world id there is no key, so the row gets the empty badge and no request
    // is sent.
    return world.userId && worldId ? `user:${world.userId}:${worldId}:${id}` : null;
  }

  async function request(key: string, signal: AbortSignal): Promise<SuccessBadge> {
    try {
      const response = await ports.fetch(`${ports.statsApi()}?${new URLSearchParams({ levelKey: key })}`, {
        signal,
      });
      const { timesPlayed, timesCompleted } = await response.json();
      return successBadge(Number(timesPlayed) || 0, Number(timesCompleted) || 0, ports.localeForLang());
    } catch {
      // A network failure, an abort and a reply that is not JSON all end here, so one failing
      // level cannot reject the Promise.all that waits for the others.
      return NO_PLAYS;
    }
  }

  async function refresh(world: EditorWorld, level: EditorLevel, signal: AbortSignal): Promise<void> {
    const element = levelRow(ports.document, level.id)?.querySelector('.editor-level-success');
    if (!element) return;
    const key = levelKey(world, level);
    const badge = key ? await request(key, signal) : NO_PLAYS;
    // The reply may come late: the batch may have been abandoned, another world opened or the row
    // rebuilt. In any of these cases the badge is dropped.
    if (!signal.aborted && ports.getCurrentWorld() === world && element.isConnected) paint(element, badge);
  }

  function release(): void {
    batch?.abort();
    batch = null;
  }

  return {
    async update() {
      release();
      const world = ports.getCurrentWorld();
      if (!world || !levelList(ports.document)) return;
      const own = new AbortController();
      batch = own;
      await Promise.all(levelsOf(world).map((level) => refresh(world, level, own.signal)));
      // A later update may have put its own controller here while this one waited; clearing that
      // would make active() deny a batch still running.
      if (batch === own) batch = null;
    },
    release,
    active: () => batch !== null,
  };
}
