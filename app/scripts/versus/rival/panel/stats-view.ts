/*
 * Draws the watched rival's stats into rows that the page already holds, marked with `data-stat`.
 * `render` gathers the values from `deps`, compares them as one JSON signature with those last
 * drawn, and leaves the page alone when they match. Otherwise it fills the row of each stat, then
 * `arrange` orders the rows and hides those without a stat. The signature in `drawn` is the one
 * piece of state. If something else changes or replaces the rows, `reset` must come before the
 * next `render`, since equal values would be skipped.
 */
import { localeForLang } from '../../../i18n/languages';
import { clamp } from '../../../rules/numbers';
import type { Challenge } from '../../../rules/wire/challenge';
import type { BoardSample, BoardStreamState } from '../../stream/board-frame';
import type { NormalizedIntel } from '../../stream/intel-types';
import type { LiveRankRecord } from '../../stream/live-rank-session';
import type { OpponentLocation } from './level-context';
import { opponentStatValues, type StatKind, type StatRules, type StatValue } from './stat-values';

export interface VersusOpponentStatsDeps {
  document: Document;
  translate(key: string): string;
  language(): string;
  sample(): BoardSample | null;
  intel(): NormalizedIntel | null;
  selectedId(): string;
  levelLocation(state: BoardStreamState | undefined): OpponentLocation | null;
  liveRankByPlayer(): ReadonlyMap<string, LiveRankRecord>;
  activeChallenge(): Challenge | null;
  missionsMode(): StatRules['missionsMode'];
  duelObjective(): StatRules['duelObjective'];
  isDeathmatchMode(): boolean;
  /** The level's limit, for as long as the rival's board hasn't told its own. */
  configuredTimeMs(): number | null | undefined;
}

/** The score and the bars of the watched rival. */
export interface VersusOpponentStatsView {
  /** Touches the page only when there is something else to show. */
  render(): void;
  /** The next `render` draws everything. */
  reset(): void;
}

const CRITICAL_HEALTH_PERCENT = 20;

/**
 * Kinds without an entry, such as xp, keep the label that the page came with.
 */
const LABEL_KEYS: Readonly<Partial<Record<StatKind, string>>> = {
  'points-progress': 'stats.points',
  'combo-progress': 'stats.combo',
  missions: 'stats.missions',
  health: 'deathmatch.life',
  time: 'stats.time',
};

const partOf = (row: HTMLElement, name: 'label' | 'value' | 'bar' | 'fill') =>
  row.querySelector<HTMLElement>(`.versus-opponent-stat-${name}`);

// The panel is a live region: a text that is set again would be read out again.
function setText(element: HTMLElement | null, text: string): void {
  if (element && element.textContent !== text) element.textContent = text;
}

/** Shows these rows, first and in this order. Rows that are in place stay, or their bars would jump. */
function arrange(list: Element, rows: readonly HTMLElement[], shown: readonly HTMLElement[]): void {
  // With rows a, b, c and c, a shown, the order becomes c, a, b: hidden rows go to the end but
  // stay in the list for later matches.
  const ordered = [...shown, ...rows.filter((row) => !shown.includes(row))];
  // `append` moves nodes that are already in the list, so it runs only when at least one row is
  // out of place.
  if (ordered.some((row, place) => row !== rows[place])) list.append(...ordered);
  for (const row of rows) row.hidden = !shown.includes(row);
}

export function createVersusOpponentStatsView(deps: VersusOpponentStatsDeps): VersusOpponentStatsView {
  let drawn = '';

  function currentRank(): LiveRankRecord | undefined {
    const rank = deps.liveRankByPlayer().get(deps.selectedId());
    const challenge = deps.activeChallenge();
    // A rank from another challenge or an earlier round of this one must not fill the gaps of the
    // current round. With no stored rank the result is undefined either way.
    const counts = rank?.challengeId === challenge?.id && rank?.round === challenge?.match?.world.round;
    return counts ? rank : undefined;
  }

  function drawLocation(row: HTMLElement, location: OpponentLocation | null): void {
    row.classList.toggle('has-location', location !== null);
    const line = row.querySelector<HTMLElement>('.versus-opponent-stats-location');
    if (!line) return;
    // The line is hidden and also emptied below, so no old location stays in the page's text.
    line.hidden = !location;
    const [world, level] = [deps.translate('hud.world'), deps.translate('hud.level')];
    setText(line, location ? `${world} ${location.world} · ${level} ${location.level}` : '');
  }

  function drawBar(row: HTMLElement, stat: StatValue): void {
    // The clamped value serves the width, the ARIA value and the health check alike. 33.4 gives a
    // width of 33.4% and an `aria-valuenow` of 33.
    const percent = clamp(stat.percent, 0, 100);
    const label = partOf(row, 'label');
    const labelKey = LABEL_KEYS[stat.kind];
    if (labelKey) setText(label, deps.translate(labelKey));
    partOf(row, 'fill')?.style.setProperty('width', `${percent}%`);
    const bar = partOf(row, 'bar');
    // Reads the label after it was translated above, so the bar's name follows the language. For a
    // kind without a key it takes the page's own text.
    bar?.setAttribute('aria-label', label?.textContent ?? '');
    bar?.setAttribute('aria-valuenow', String(Math.round(percent)));
    if (stat.kind === 'health')
      row.classList.toggle('is-critical-health', percent > 0 && percent < CRITICAL_HEALTH_PERCENT);
  }

  function render(): void {
    const list = deps.document.querySelector('.versus-opponent-stats .versus-opponent-stats-list');
    // Leaves before `drawn` is touched, so the first render after the list appears still draws.
    if (!list) return;
    const state = deps.sample()?.current;
    // The arena is in no world.
    const location = deps.isDeathmatchMode() ? null : deps.levelLocation(state);
    const stats = opponentStatValues({
      meta: state?.meta,
      intel: deps.intel(),
      rank: currentRank(),
      deathmatch: deps.isDeathmatchMode(),
      missionsMode: deps.missionsMode(),
      duelObjective: deps.duelObjective(),
      configuredTimeMs: deps.configuredTimeMs(),
      locale: localeForLang(deps.language()),
    });
    // The language is part of the signature because labels and the location's words are translated
    // while drawing and don't show up in `stats`.
    const signature = JSON.stringify([stats, location, deps.language()]);
    if (signature === drawn) return;
    drawn = signature;

    const rows = [...list.querySelectorAll<HTMLElement>('[data-stat]')];
    const shown: HTMLElement[] = [];
    for (const stat of stats) {
      const row = rows.find(({ dataset }) => dataset.stat === stat.kind);
      // A stat that has no row in the page is skipped; the others are drawn as usual.
      if (!row) continue;
      shown.push(row);
      setText(partOf(row, 'value'), stat.text);
      if (stat.kind === 'score') drawLocation(row, location);
      else drawBar(row, stat);
    }
    arrange(list, rows, shown);
  }

  return {
    render,
    reset() {
      drawn = '';
    },
  };
}
