/*
 * Turns ranking records into markup and writes it into the page: boards and the grid of community
 * worlds go into #rankings-body, the table of a single world into #ws-body. For a board, the row
 * builder first makes ShownRow objects from the raw records; these are cut by position into
 * podium, elite wall and aspirants, and helpers that return strings are joined into one innerHTML
 * assignment. A render therefore replaces everything in its container, and elements found there
 * earlier are gone. Language, locale and mode are asked for through the deps, so a new render is
 * enough to pick up a change.
 */
import type { WorldAssetResolver } from '../../game/render/world-asset-resolver';
import type { BlockDef } from '../../rules/block-table';
import { rankMedalForRank } from '../../rules/rank-medal';
import type { CampaignRouteWorld } from '../community-campaign-level';
import { createDeathIcons } from '../death-icons';
import { createRankingRows, type ShownRow } from '../ranking-rows';
import type { RankingDuration, ScoreRow } from '../record-types';
import { VIDEO_RECORDING_RANKINGS } from './demonstration-board';
import type { CommunityRankingWorld, EloPlayer, RankingsMode } from './hall-of-fame-types';
import { avatarInitials, createRankingAvatars } from './ranking-avatars';

/**
 * The whole object is also passed on to the builders of death icons, avatars and rows. Members
 * such as blockDefs or formatElo are there for them and are not read by the renderer itself.
 */
export interface RankingsRendererDeps
  extends Pick<RankingDuration, 'rankingSeconds' | 'formatMinutes' | 'formatSurvival'>,
    Pick<WorldAssetResolver, 'communityAssetUrl' | 'communityMapUrl'> {
  document: Document;
  translate(key: string): string;
  /** Makes a text fit for markup. */
  escHtml(text: string): string;
  configuredStandardTypes(count: number): readonly number[];
  blockDefs: readonly BlockDef[];
  blockAssetUrl(def: BlockDef): string;
  blockBaseAsset: string;
  currentMode(): RankingsMode;
  language(): string;
  locale(): string;
  formatElo(value: unknown, language: string): string;
  isLastSubmittedHighscore(row: ScoreRow): boolean;
  localizedContentText(text: unknown): string;
}

export interface RenderRankingsOptions {
  /**
   * Falls back to the currentMode of the deps.
   */
  mode?: RankingsMode;
  /** Brings the record that was handed in last into view. */
  highlightLast?: boolean;
  /**
   * Only adds the class podium-entering to the podium; left out, it counts as false.
   */
  animatePodium?: boolean;
  /**
   * Shows up only in the heading of a mode without a title of its own, which is community. It is
   * escaped there, so it is passed as plain text.
   */
  worldName?: string;
  /** By which a community campaign's levels are told apart. */
  communityCampaignWorlds?: readonly CampaignRouteWorld[] | null;
}

export interface RankingsRenderer {
  /** False when there was nothing to show. */
  renderRankingsScores(scores: readonly (ScoreRow | EloPlayer)[], options?: RenderRankingsOptions): boolean;
  renderCommunityWorlds(worlds: readonly CommunityRankingWorld[]): void;
  renderWorldScores(scores: readonly ScoreRow[]): boolean;
  replaceAvatarWithInitials(image: HTMLImageElement): void;
  avatarInitials(name: unknown): string;
  avatarHtml(score: ScoreRow): string;
  deathIconHtml(cause: unknown, completedCampaign: boolean): string;
  videoRecordingRankings: readonly ScoreRow[];
}

/**
 * By position in the list, 1 to 3 stand on the podium, 4 to 10 on the elite wall and 11 to 100
 * among the aspirants. Records after the hundredth are not drawn.
 */
const PODIUM = 3;
const ELITE_END = 10;
const MOST_ROWS = 100;
/** Who won stands in the middle. */
const PODIUM_ORDER = [2, 1, 3];
/**
 * Looked up by rank - 1, so rank 1 gets trophy_gold.
 */
const TROPHIES = ['gold', 'silver', 'bronze'];
const DEFAULT_COVER = 'assets/campaign-default-background.jpg';

/**
 * The art completes file names such as halloffame_podium_versus.png and
 * halloffame_elite_versus_wall.png, so a new value needs both pictures. The title completes a
 * translation key such as rankings.boardTitleVersus; an empty one makes titleOf use the world's
 * name.
 */
const BOARDS: Readonly<Record<RankingsMode, { art: string; title: string }>> = {
  scores: { art: 'campaign', title: 'Campaign' },
  survival: { art: 'survival', title: 'Survival' },
  elo: { art: 'versus', title: 'Versus' },
  coop: { art: 'coop', title: 'Coop' },
  classic: { art: 'campaign', title: 'Classic' },
  community: { art: 'campaign', title: '' },
};

/**
 * Both arguments go into the markup as they are, so they have to come from constants such as
 * BOARDS and TROPHIES.
 */
const artMarkup = (file: string, className = 'rankings-art'): string =>
  `<img class="${className}" src="assets/halloffame_${file}.png" alt="" draggable="false">`;

/** The browser's own way would also move what lies around the list. */
function scrollToCentre(list: HTMLElement, item: Element): void {
  // Rectangles are measured after CSS transforms, scrollTop before them. A list 600 px high that
  // is drawn 300 px high has a scale of 0.5, so a gap of 100 px on the screen becomes 200 px of
  // scrolling. A list without height gives 0 / 0, which is NaN and falls back to 1.
  const [outer, inner] = [list.getBoundingClientRect(), item.getBoundingClientRect()];
  const scale = outer.height / list.offsetHeight || 1;
  list.scrollTop += (inner.top + inner.height / 2 - outer.top - outer.height / 2) / scale;
}

export function createRankingsRenderer(deps: RankingsRendererDeps): RankingsRenderer {
  const { document, translate, escHtml } = deps;
  // Made before the rows, because the row builder takes it as one of its dependencies.
  const deathIconHtml = createDeathIcons(deps);
  const avatars = createRankingAvatars(deps);
  const rows = createRankingRows({ ...deps, deathIconHtml });
  // For translations that go straight into markup or an attribute. Where a text is first joined
  // with others, translate is called directly and the joined result is escaped once.
  const text = (key: string) => escHtml(translate(key));

  /** What every card of a record starts with, whatever it looks like. */
  function opening(tag: string, className: string, row: ShownRow): string {
    // Unset flags leave falsy entries, which the filter drops so that no "false" ends up among the
    // classes. The class last-record is also what renderRankingsScores looks for when it scrolls.
    const classes = [className, row.isLastRecord && 'last-record', row.isPending && 'pending-sync'];
    const title = row.isPending ? ` title="${text('rankings.pendingSync')}"` : '';
    // Only the opening tag is written; the caller has to close the same tag. The length of the
    // name goes to the stylesheet as --letters.
    return `<${tag} class="${classes.filter(Boolean).join(' ')}" data-rank="${row.rank}" style="--letters:${row.nameLength}"${title}>`;
  }

  // Takes a duration that is already fit for markup. A filled one gets a spoken label and is
  // announced as one item; an empty one keeps its span but is hidden from screen readers.
  function durationHtml(duration: string): string {
    const label = duration
      ? `aria-label="${text('rankings.duration')}: ${duration}" role="img"`
      : 'aria-hidden="true"';
    return `<span class="ranking-duration" ${label}>${duration}</span>`;
  }

  // The fields of a ShownRow are inserted as they are, here and in the helpers below, so the row
  // builder has to deliver them ready for markup.
  const nameHtml = (row: ShownRow) => `<span class="ranking-name">${row.name}</span>`;
  const scoreHtml = (row: ShownRow) =>
    `<span class="ranking-score">${row.score}${row.isElo ? '<small>ELO</small>' : ''}</span>`;
  const levelHtml = (row: ShownRow) => `<span class="ranking-level">${row.level}</span>`;

  // Elo rows get no facts at all. The default duration is built only when the argument is missing;
  // the elite wall passes a plain span without label or role.
  function factsHtml(row: ShownRow, duration = durationHtml(row.duration)): string {
    if (row.isElo) return '';
    const survival = row.isSurvival ? ' is-survival' : '';
    return `<span class="ranking-facts${survival}">${levelHtml(row)}${row.cause}${duration}</span>`;
  }

  function podiumHtml(top: readonly ShownRow[], art: string, isEntering: boolean): string {
    // Where a rank is not taken, the lookup gives an empty list, which flatMap drops. With a
    // single record only the card of rank 1 remains, and opening never receives undefined.
    const cards = PODIUM_ORDER.flatMap((rank) => top[rank - 1] ?? []).map(
      (row) => `${opening('article', 'rankings-podium-card', row)}
        <span class="rankings-trophy">${artMarkup(`trophy_${TROPHIES[row.rank - 1]}`, 'rankings-trophy-art')}<b aria-hidden="true">${row.rank}</b></span>
        ${nameHtml(row)}${scoreHtml(row)}${factsHtml(row)}</article>`,
    );
    return `<div class="rankings-podium${isEntering ? ' podium-entering' : ''}">${artMarkup(`podium_${art}`)}${cards.join('')}</div>`;
  }

  function eliteHtml(elite: readonly ShownRow[], art: string): string {
    // The rank is written into each entry, since this list begins at 4 while an ordered list
    // numbers itself from 1.
    const entries = elite.map(
      (row) => `${opening('li', 'rankings-elite-entry', row)}<b class="ranking-rank">${row.rank}</b>
        ${nameHtml(row)}${scoreHtml(row)}${factsHtml(row, `<span class="ranking-duration">${row.duration}</span>`)}</li>`,
    );
    return `<section class="rankings-elite-wall">${artMarkup(`elite_${art}_wall`)}
      <h2 class="rankings-elite-title">${text('rankings.elite')}</h2><ol>${entries.join('')}</ol></section>`;
  }

  function aspirantsHtml(aspirants: readonly ShownRow[]): string {
    const cards = aspirants.map(
      (row) => `${opening('li', 'rankings-aspirant', row)}<b class="ranking-rank">${row.rank}</b>
        ${nameHtml(row)}${scoreHtml(row)}${factsHtml(row)}</li>`,
    );
    return `<section class="rankings-aspirants-section"><h2 class="rankings-aspirants-title">${text('rankings.aspirants')}</h2>
      <ol class="rankings-aspirants">${cards.join('')}</ol></section>`;
  }

  function titleOf(mode: RankingsMode, worldName: string): string {
    const { title } = BOARDS[mode];
    return title
      ? text(`rankings.boardTitle${title}`)
      : `${text('rankings.topScores')} ${escHtml(worldName)}`;
  }

  // All three arguments are finished markup. The place of the podium can also hold a message,
  // which is how an empty community board keeps its heading.
  const sectionsHtml = (title: string, podium: string, others = ''): string =>
    `<div class="rankings-sections"><section class="rankings-podium-section">
      <h2 class="rankings-board-title">${title}</h2>${podium}</section>${others}</div>`;

  const messageHtml = (key: string): string => `<p class="rankings-message">${text(key)}</p>`;

  function communityCardHtml(world: CommunityRankingWorld): string {
    const isCampaign = Boolean(world.isCommunityCampaign);
    const name = deps.localizedContentText(world.name) || translate('community.unnamed');
    const type = isCampaign ? translate('rankings.communityCampaign') : '';
    const best = translate('rankings.bestPosition');
    // A rank of 0, null or undefined counts as unranked, here and for the class below.
    const rank = world.rank ? `#${world.rank}` : translate('hud.unranked');
    const picture = isCampaign
      ? deps.communityAssetUrl(world.coverKey || DEFAULT_COVER)
      : deps.communityMapUrl(world);
    // Rank 2 gives is-podium-2, rank 7 gives no class, and a missing rank gives is-unranked.
    const standing = world.rank ? (world.rank <= PODIUM ? ` is-podium-${world.rank}` : '') : ' is-unranked';
    // For a single map the type is empty, so the label begins with the name and has no stray
    // colon.
    const label = `${type && `${type}: `}${name} · ${best}: ${rank}`;
    // The screen finds the world of a card by comparing data-world-id with the id as a string, so
    // the id has to be written in that form.
    return `<button type="button" class="rankings-world-option${isCampaign ? ' is-campaign' : ''}${standing}"
      data-world-id="${escHtml(String(world.worldId ?? ''))}" aria-label="${escHtml(label)}">
      ${type && `<span class="rankings-world-type">${escHtml(type)}</span>`}
      <img class="rankings-world-picture" src="${escHtml(picture)}" alt="" draggable="false">
      <span class="rankings-world-name">${escHtml(name)}</span>
      <span class="rankings-world-best">${escHtml(best)}<b>${escHtml(rank)}</b></span></button>`;
  }

  function scoreTableHtml(scores: readonly ScoreRow[]): string {
    const locale = deps.locale();
    // Creating an Intl formatter is costly, so both are made once for the table and used for all
    // its rows.
    const day = new Intl.DateTimeFormat(locale, { day: '2-digit', month: 'short', year: '2-digit' });
    const time = new Intl.DateTimeFormat(locale, { hour: '2-digit', minute: '2-digit' });
    const dateOf = ({ createdAt }: ScoreRow) => {
      // An undefined or unreadable createdAt gives an invalid date. Formatting one would throw a
      // RangeError and lose the whole table, so the cell stays empty.
      const date = new Date(Number(createdAt));
      return Number.isNaN(date.getTime()) ? '' : escHtml(`${day.format(date)} ${time.format(date)}`);
    };
    const lines = scores.map((score, index) => {
      // The rank is just the position, so the scores have to arrive in their final order.
      const rank = index + 1;
      // A record that still waits to be synced shows pending-sync instead of a podium class, even
      // in first place.
      const standing = score.pendingSync ? 'pending-sync' : rank <= PODIUM ? `is-podium-${rank}` : '';
      const title = score.pendingSync ? ` title="${text('rankings.pendingSync')}"` : '';
      // These seven cells follow the order of the headings below, where '#' stands over the first.
      // A column has to be added or moved in both lists.
      const cells = [
        `<span class="ws-place">${avatars.html(score)}<b class="rank-medal" data-rank="${rank}">${rankMedalForRank(rank) || rank}</b></span>`,
        escHtml(score.name || translate('community.anonymous')),
        rows.count(score.score),
        rows.place('W', score),
        deathIconHtml(score.cause, false),
        durationHtml(escHtml(deps.formatMinutes(deps.rankingSeconds(score)))),
        dateOf(score),
      ];
      return `<tr class="${standing}"${title}>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`;
    });
    const heads = ['name', 'score', 'level', 'death', 'duration', 'date'].map((key) =>
      text(`rankings.${key}`),
    );
    return `<table class="ws-table"><thead><tr>${['#', ...heads].map((head) => `<th>${head}</th>`).join('')}</tr></thead>
      <tbody>${lines.join('')}</tbody></table>`;
  }

  return {
    renderRankingsScores(scores, options = {}) {
      const body = document.getElementById('rankings-body');
      if (!body) return false;
      const { mode = deps.currentMode(), highlightLast = true, communityCampaignWorlds = null } = options;
      // Set before the check for records, so that an empty board carries its mode as well.
      body.dataset.mode = mode;
      const title = titleOf(mode, options.worldName ?? '');
      // Whatever the type promises, null or another value that is no array also ends in the
      // message for an empty board.
      if (!Array.isArray(scores) || scores.length === 0) {
        const message = messageHtml('rankings.empty');
        body.innerHTML = mode === 'community' ? sectionsHtml(title, message) : message;
        return false;
      }
      // The index passed to rows.show counts through the whole board, so the rows are made before
      // the list is cut: the first elite entry has index 3.
      const shown = scores
        .slice(0, MOST_ROWS)
        .map((row, index) => rows.show(row, index, mode, communityCampaignWorlds));
      // Twelve records fill the podium with 3, the wall with 7 and leave 2 aspirants. With three
      // or fewer, both lists are empty and their sections are left out.
      const elite = shown.slice(PODIUM, ELITE_END);
      const aspirants = shown.slice(ELITE_END);
      const { art } = BOARDS[mode];
      body.innerHTML = sectionsHtml(
        title,
        podiumHtml(shown.slice(0, PODIUM), art, options.animatePodium ?? false),
        (elite.length > 0 ? eliteHtml(elite, art) : '') +
          (aspirants.length > 0 ? aspirantsHtml(aspirants) : ''),
      );
      // Has to follow the assignment above, as the card to be found exists only from then on. The
      // elo board stays where it is.
      if (highlightLast && mode !== 'elo') {
        const last = body.querySelector('.last-record');
        if (last) scrollToCentre(body, last);
      }
      return true;
    },

    renderCommunityWorlds(worlds) {
      const body = document.getElementById('rankings-body');
      if (!body) return;
      body.innerHTML =
        worlds.length > 0
          ? `<div class="rankings-worlds">${worlds.map(communityCardHtml).join('')}</div>`
          : messageHtml('rankings.communityEmpty');
    },

    // False stands both for a missing #ws-body and for a world without records; only in the second
    // case is a message shown.
    renderWorldScores(scores) {
      const body = document.getElementById('ws-body');
      if (!body) return false;
      const hasRows = Array.isArray(scores) && scores.length > 0;
      body.innerHTML = hasRows ? scoreTableHtml(scores) : messageHtml('rankings.noRecords');
      return hasRows;
    },

    replaceAvatarWithInitials: avatars.replaceWithInitials,
    avatarInitials,
    avatarHtml: avatars.html,
    deathIconHtml,
    videoRecordingRankings: VIDEO_RECORDING_RANKINGS,
  };
}
