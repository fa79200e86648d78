/*
 * Builds the ordered list of ending pages from one EndingData object, for the main campaign as
 * well as for a community campaign. Headings are translated when the list is created, while the
 * bodies are built only when a page's render is called with an empty place to fill. Pages with
 * moving parts return a function that stops them, and the caller has to run it when the page goes.
 * Small helpers shared by the pages create the elements and append them at once, so the order of
 * calls is the order on the page.
 */
import type { MissionPreviewState } from '../../game/launch/hints/mission-preview-types';
import { BOSS_GEM_ART } from '../boss-frames';
import { startCardScroll } from './ending-card-scroll';
import { endingTextSize, formatCount, formatPlayTime, formatRank, formatShare } from './ending-format';
import type { EndingData } from './ending-types';
import type { InfernoVictoryViewDeps } from './story-view-types';

export type EndingPageKind = 'celebration' | 'stats' | 'collection' | 'legends' | 'ranking' | 'farewell';

export interface EndingPage {
  /**
   * Not unique: the item page and the card page are both 'collection'.
   */
  kind: EndingPageKind;
  heading: string;
  /** Fills the page, and answers what stops everything that moves on it. */
  render(body: HTMLElement): (() => void) | undefined;
}

export type EndingPagesDeps = Pick<
  InfernoVictoryViewDeps,
  'document' | 'window' | 'translate' | 'createLinkPreviewAnimation'
>;

/**
 * Limits only the pictures; the community heading still counts all the maps.
 */
const MAPS_SHOWN = 8;
/** Between a page and the prompt below it: a last line may stand in it. */
const PROMPT_GAP_PX = 14;
const DEFAULT_COVER = 'assets/campaign-default-background.jpg';

/**
 * The counter serves twice: as the field read from stats.links and as the ending of the label's
 * translation key.
 */
const LINK_TILES: readonly {
  counter: 'pairs' | 'triples' | 'quadruples' | 'combos';
  preview: MissionPreviewState;
}[] = [
  { counter: 'pairs', preview: { type: 'pair', linkSize: 'simple' } },
  { counter: 'triples', preview: { type: 'pair', linkSize: 'double' } },
  { counter: 'quadruples', preview: { type: 'pair', linkSize: 'triple' } },
  { counter: 'combos', preview: { type: 'combo', comboSize: 2, showComboText: false } },
];

/** A page's heading, cast in gold. */
export function addEndingHeading(document: Document, body: HTMLElement, text: string): void {
  const heading = document.createElement('h3');
  heading.className = 'inferno-endgame-metal-message';
  heading.textContent = text;
  body.append(heading);
}

/**
 * Data is read when a page renders, apart from the locale, the maps and the headings, which are
 * taken here.
 */
export function createEndingPages(deps: EndingPagesDeps, data: EndingData): EndingPage[] {
  const { document, translate: t } = deps;
  const { locale, communityCampaign: isCommunity } = data;
  const maps = data.worldMaps ?? [];
  // Turns a missing or malformed list into an empty one, so that a page shows its empty text or
  // nothing instead of failing.
  const list = <T>(entries: readonly T[] | undefined): readonly T[] =>
    Array.isArray(entries) ? entries : [];
  const count = (value: unknown): string => formatCount(value, locale);

  // Sets the text as textContent, so markup in a label or in a creator's words shows up as plain
  // characters.
  function add(parent: HTMLElement, tag: string, name: string, text = ''): HTMLElement {
    const element = document.createElement(tag);
    element.className = name;
    element.textContent = text;
    parent.append(element);
    return element;
  }

  function addPicture(parent: HTMLElement, name: string, src: string, alt = ''): void {
    const image = document.createElement('img');
    image.className = name;
    image.src = src;
    image.alt = alt;
    image.draggable = false;
    parent.append(image);
  }

  const addMessage = (body: HTMLElement, text: string): HTMLElement =>
    add(body, 'p', 'inferno-endgame-message', text);

  /** Pictures with "×" and how many there are of each. */
  function addCounted(
    body: HTMLElement,
    name: string,
    entries: readonly { label: string; src: string; amount: number }[],
    emptyText: string,
  ): HTMLElement | null {
    // Null tells the caller that there is no list, only a message.
    if (entries.length === 0) {
      addMessage(body, emptyText);
      return null;
    }
    const holder = add(body, 'ul', name);
    entries.forEach(({ label, src, amount }, index) => {
      const entry = add(holder, 'li', `${name}-entry`);
      // Hands the entry's position to the stylesheet.
      entry.style.setProperty('--order', String(index));
      // Entries with an amount of 0 stay in the list and merely lack this class.
      entry.classList.toggle('has-count', amount > 0);
      // Names the entry and its amount together, as the picture has an empty alt text.
      entry.setAttribute('aria-label', `${label}: ${count(amount)}`);
      // An item without a picture comes with an empty src and gets no image element at all, but
      // still its count.
      if (src) addPicture(entry, `${name}-art`, src);
      add(entry, 'span', `${name}-count`, `×${count(amount)}`);
    });
    return holder;
  }

  // In a community campaign the heading carries the number of worlds in place of '{count}'. Render
  // can read the heading from this constant because it runs only after the object has been
  // assigned.
  const celebration: EndingPage = {
    kind: 'celebration',
    heading: isCommunity
      ? t('community.endgame.complete').replace('{count}', count(maps.length))
      : t('inferno.victory.endLead'),
    render(body) {
      const row = add(body, 'div', 'inferno-endgame-worlds');
      // The map's alt text is the world's name, as no caption shows it.
      maps.slice(0, MAPS_SHOWN).forEach(({ name, src }, index) => {
        const world = add(row, 'span', 'inferno-endgame-world');
        world.style.setProperty('--order', String(index));
        addPicture(world, 'inferno-endgame-world-map', src, name);
      });
      addEndingHeading(document, body, celebration.heading);
      const ownWords = isCommunity ? data.endingText : undefined;
      const fallback = isCommunity ? 'community.endgame.defaultEnding' : 'inferno.victory.endThanks';
      // An empty ending text counts as none and gives way to the translated default.
      const message = addMessage(body, ownWords || t(fallback));
      if (ownWords) {
        // Up to 110 letters keep 28.75 px; 190 letters give 28.75 - 80 * 0.075 = 22.75 px, and
        // from 254 letters on it stays at 18 px.
        message.style.fontSize = `${endingTextSize(ownWords)}px`;
        // Keeps the creator's line breaks. The size and this style must be set before the height
        // is measured below, since both change it.
        message.style.whiteSpace = 'pre-line';
        // Under two rows of worlds, many lines would run over the prompt: there, the words flow.
        if (body.scrollHeight > body.clientHeight + PROMPT_GAP_PX) message.style.whiteSpace = '';
      }
      return undefined;
    },
  };

  const stats: EndingPage = {
    kind: 'stats',
    heading: t('inferno.victory.statsTitle'),
    render(body) {
      const highlights = add(body, 'dl', 'inferno-endgame-highlights');
      // Each key completes a translation key. A missing value is formatted as 0, not left out.
      for (const [key, value] of [
        ['score', data.score],
        ['xp', data.stats?.xpEarned],
      ] as const) {
        const highlight = add(highlights, 'div', 'inferno-endgame-highlight');
        add(highlight, 'dt', '', t(`inferno.victory.stat.${key}`));
        add(highlight, 'dd', '', count(value));
      }
      add(body, 'div', 'inferno-endgame-divider');
      const tiles = add(body, 'div', 'inferno-endgame-links');
      // Each tile gets an animation of its own, and all are collected here because the stop
      // function below needs them.
      const previews = LINK_TILES.map(({ counter, preview }) => {
        const tile = add(tiles, 'figure', 'inferno-endgame-link');
        const canvas = document.createElement('canvas');
        canvas.width = 180;
        canvas.height = 130;
        tile.append(canvas);
        const caption = add(tile, 'figcaption', '');
        add(caption, 'span', '', t(`inferno.victory.stat.${counter}`));
        add(caption, 'strong', '', count(data.stats?.links?.[counter]));
        const animation = deps.createLinkPreviewAnimation();
        animation.render(canvas, preview);
        return animation;
      });
      // Without this call the four previews would keep running after the page is gone.
      return () => {
        for (const preview of previews) preview.stop();
      };
    },
  };

  const items: EndingPage = {
    kind: 'collection',
    heading: t('inferno.victory.itemsTitle'),
    render(body) {
      // Gives the count the common name that addCounted expects; the cards do the same with
      // theirs.
      const entries = list(data.items).map((item) => ({ ...item, amount: item.acquired }));
      addCounted(body, 'inferno-endgame-items', entries, t('inferno.victory.noItems'));
      return undefined;
    },
  };

  const cards: EndingPage = {
    kind: 'collection',
    heading: t('inferno.victory.cardsTitle'),
    render(body) {
      const entries = list(data.cards).map((card) => ({ ...card, amount: card.count }));
      const holder = addCounted(body, 'inferno-endgame-cards', entries, t('inferno.victory.noCards'));
      // Scrolling needs the list element, so with no cards there is nothing to start or to stop.
      return holder ? startCardScroll(deps.window, holder) : undefined;
    },
  };

  const legends: EndingPage = {
    kind: 'legends',
    heading: t('inferno.victory.legendsTitle'),
    render(body) {
      const gallery = add(body, 'ul', 'inferno-endgame-legends');
      list(data.legends).forEach(({ label, src, mysterySrc, captured, inferno }, index) => {
        // An uncaught legend shows '?' on screen, in the accessible label and beside its mystery
        // picture, so its name is nowhere given away.
        const name = captured ? label : '?';
        const legend = add(gallery, 'li', 'inferno-endgame-legend');
        legend.style.setProperty('--order', String(index));
        legend.classList.add(captured ? 'is-captured' : 'is-mystery');
        legend.classList.toggle('is-inferno', inferno);
        legend.setAttribute('aria-label', name);
        addPicture(legend, 'inferno-endgame-legend-art', captured ? src : mysterySrc);
        add(legend, 'span', 'inferno-endgame-legend-name', name);
      });
      return undefined;
    },
  };

  const ranking: EndingPage = {
    kind: 'ranking',
    heading: t('inferno.victory.rankingTitle'),
    render(body) {
      const { rank, completionPercent, runDurationSeconds, totalPlaySeconds } = data;
      const table = add(body, 'dl', 'inferno-endgame-ranking');
      // A dl may group each dt and dd in a div, which here also carries the class for the entry.
      const addEntry = (name: string, label: string, value: string): HTMLElement => {
        const entry = add(table, 'div', `inferno-endgame-rank is-${name}`);
        add(entry, 'dt', '', t(`inferno.victory.${label}`));
        add(entry, 'dd', '', value);
        return entry;
      };
      const place = addEntry('rank', 'rankingPosition', formatRank(rank, locale));
      // Everything but 1 and 2 is 'other', also a missing rank, which formatRank shows as a dash.
      place.dataset.tone = rank === 1 ? 'first' : rank === 2 ? 'second' : 'other';
      addEntry('percent', 'rankingPercent', formatShare(completionPercent, locale));
      addEntry('run', 'rankingRunTime', formatPlayTime(runDurationSeconds));
      addEntry('total', 'rankingTotalTime', formatPlayTime(totalPlaySeconds));
      return undefined;
    },
  };

  const farewell: EndingPage = {
    kind: 'farewell',
    heading: t('inferno.victory.farewellTitle'),
    render(body) {
      const look = isCommunity
        ? 'inferno-endgame-farewell-art is-campaign-cover'
        : 'inferno-endgame-farewell-art';
      // The || also replaces an empty cover address with the default picture.
      addPicture(body, look, isCommunity ? data.coverUrl || DEFAULT_COVER : BOSS_GEM_ART);
      addMessage(body, t(isCommunity ? 'community.endgame.farewell' : 'inferno.victory.farewellText'));
      addMessage(body, t(isCommunity ? 'community.endgame.more' : 'inferno.victory.endMore'));
      return undefined;
    },
  };

  // This order is the order of the pages: seven in the main campaign, six in a community campaign,
  // which has no legends page.
  return [celebration, stats, items, cards, ...(isCommunity ? [] : [legends]), ranking, farewell];
}
