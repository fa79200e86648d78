/*
 * Writes the map's texts, colours and trophies from the session's present state. That state is
 * read at each call, so after a change of mode or community title the update methods have to be
 * called again. Texts that end up in markup go through `escHtml` first, while those set as text
 * content go in as they are. A community title hides the trophies and the collection's count and
 * takes the place of the mode's title.
 */
import type { CardDefinition } from '../../game/cards/types';
import { fillMarkup } from '../../i18n/fill-text';
import type { CampaignMapWorld } from '../campaign-map-worlds';
import type { CampaignSessionState } from '../campaign-session-state';
import type { LegendaryCollectionSession } from '../legendary-collection-session';
import { MAP_CLASS, MAP_ID, mapScreen } from './map-hooks';

export interface CampaignMapPresentationDeps {
  document: Document;
  session: Pick<
    CampaignSessionState,
    'worldMode' | 'unlockAllPreview' | 'allowBack' | 'autoContinue' | 'communityTitle'
  >;
  t(key: string): string;
  escHtml(text: string): string;
  _legendaryCollectibleDefs: LegendaryCollectionSession['collectibleDefs'];
  _legendaryCollectionAvailableForCurrentUser: LegendaryCollectionSession['collectionAvailable'];
  _legendaryTrophyName: LegendaryCollectionSession['trophyName'];
  _legendaryMysteryAsset: LegendaryCollectionSession['mysteryAsset'];
  _legendaryFindInWorldHint: LegendaryCollectionSession['findInWorldHint'];
  _cardFrameAsset(card: CardDefinition): string;
  hexToRgbString(color: unknown): string;
  /** What the key cap of the back key reads. */
  navigationBackKeyLabel(): string;
}

/** What the map says around its route: title, hint, colours and trophies. */
export interface CampaignMapPresentation {
  legendaryTrophySlotsMarkup(worldKey: string | undefined, ownedCards: ReadonlySet<string>): string;
  updateLegendaryMapSummary(ownedCards: ReadonlySet<string>): void;
  setCampaignWorldAccent(world: Pick<CampaignMapWorld, 'accent'> | null | undefined): void;
  updateCampaignWorldHint(world: unknown): void;
  updateCampaignWorldTitle(): void;
}

const DEFAULT_ACCENT = '#FFD166';
const BOSS_KEY = 'inferno';

export function createCampaignMapPresentation(deps: CampaignMapPresentationDeps): CampaignMapPresentation {
  const { document, session, t, escHtml } = deps;

  const isPractice = () => session.worldMode === 'practice';
  const keycap = (label: string): string => `<kbd class="keycap">${escHtml(label)}</kbd>`;
  const keyboardPart = (markup: string): string => `<span class="keyboard-hint">${markup}</span>`;
  const gamepadPart = (markup: string): string => `<span class="gamepad-hint">${markup}</span>`;
  // The click handler in `map-navigation.ts` finds these controls by their data attributes, so the
  // names have to agree.
  const backControl = (kind: 'map' | 'practice', markup: string): string =>
    `<span class="campaign-${kind}-back" data-campaign-${kind}-back role="button">${markup}</span>`;

  function slotMarkup(card: CardDefinition, isOwned: boolean): string {
    const name = deps._legendaryTrophyName(card);
    const hint = deps._legendaryFindInWorldHint(card);
    // An owned card shows its name. One not owned but `victoryOnly` shows its name too, with the
    // hint added in the tooltip; any other shows `?`, and its tooltip reads `?`, a dash and the
    // hint.
    const title = isOwned || card.victoryOnly ? name : '?';
    const tooltip = isOwned ? name : `${title} — ${hint}`;
    const art = isOwned ? (card.asset ?? '') : deps._legendaryMysteryAsset(card);
    const picture = (part: string, source: string): string =>
      `<img class="campaign-legendary-${part}" src="${escHtml(source)}" alt="" draggable="false">`;
    const text = (part: string, content: string): string =>
      `<span class="campaign-legendary-card-${part}">${escHtml(content)}</span>`;
    return `<div class="campaign-legendary-slot ${isOwned ? 'is-owned' : 'is-hidden'}" title="${escHtml(tooltip)}">
<div class="campaign-legendary-card">${picture('art', art)}${picture('frame', deps._cardFrameAsset(card))}${text('title', title)}${text('status', isOwned ? t('campaignWorlds.captured') : hint)}</div></div>`;
  }

  function hintMarkup(): string {
    const backKey = keycap(deps.navigationBackKeyLabel());
    // Practice comes before the preview, which comes before the campaign's own hints.
    if (isPractice()) {
      const back = backControl('practice', keyboardPart(backKey) + gamepadPart(keycap('B')));
      // The translation is escaped before the control is put in; the other way round, the
      // control's tags would show as text.
      return fillMarkup(escHtml(t('campaignWorlds.practiceHint')), {}, { back });
    }
    if (session.unlockAllPreview) return escHtml(t('campaignWorlds.adminPreviewHint'));
    // Picks the translation: with a way back and no auto-continue the keys are `entryHint` and
    // `entryGamepadHint`, otherwise `continueHint` and `continueGamepadHint`.
    const kind = session.allowBack && !session.autoContinue ? 'entry' : 'continue';
    const part = (name: string, back: string) =>
      fillMarkup(
        escHtml(t(`campaignWorlds.${kind}${name}`)),
        {},
        {
          confirm: keycap('A'),
          back: backControl('map', back),
        },
      );
    // Both hints are written, each in a span of its own; nothing here picks one.
    return keyboardPart(part('Hint', backKey)) + gamepadPart(part('GamepadHint', keycap('B')));
  }

  return {
    legendaryTrophySlotsMarkup(worldKey, ownedCards) {
      if (session.communityTitle) return '';
      // The boss world keeps its slots even where the collection isn't available.
      if (!deps._legendaryCollectionAvailableForCurrentUser() && worldKey !== BOSS_KEY) return '';
      const cards = deps._legendaryCollectibleDefs().filter((card) => card.worldKey === worldKey);
      if (cards.length === 0) return '';
      const slots = cards.map((card) => slotMarkup(card, ownedCards.has(card.id))).join('');
      return `<div class="campaign-legendary-slots" role="group" aria-label="${escHtml(t('campaignWorlds.legendaryCollection'))}">${slots}</div>`;
    },

    updateLegendaryMapSummary(ownedCards) {
      const summary = document.getElementById(MAP_ID.legendarySummary);
      if (!summary) return;
      const isShown = !session.communityTitle && deps._legendaryCollectionAvailableForCurrentUser();
      summary.hidden = !isShown;
      // Emptied first, since the text below is appended: a second call would otherwise repeat it,
      // and a hidden summary would keep its old count.
      summary.textContent = '';
      if (!isShown) return;
      const cards = deps._legendaryCollectibleDefs();
      const count = document.createElement('strong');
      // Counts owned cards among the collectibles: two of three give `2/3`, and owned ids outside
      // that list don't count.
      count.textContent = `${cards.filter(({ id }) => ownedCards.has(id)).length}/${cards.length}`;
      summary.append(`${t('campaignWorlds.legendaryCollection')} `, count);
    },

    setCampaignWorldAccent(world) {
      const screen = mapScreen(document);
      // Without a world the accent from the last call stays.
      if (!screen || !world) return;
      screen.style.setProperty('--world-accent', world.accent || DEFAULT_ACCENT);
      screen.style.setProperty('--world-accent-rgb', deps.hexToRgbString(world.accent));
    },

    updateCampaignWorldHint(world) {
      const hint = mapScreen(document)?.querySelector<HTMLElement>(`.${MAP_CLASS.hint}`);
      // The world only has to be there; the text itself depends on the session.
      if (!hint || !world) return;
      // The line has key caps; a plain translation would take them away.
      hint.removeAttribute('data-i18n');
      hint.innerHTML = hintMarkup();
    },

    updateCampaignWorldTitle() {
      const title = document.getElementById(MAP_ID.title);
      const screen = mapScreen(document);
      const titleKey = isPractice() ? 'campaignWorlds.modePractice' : 'campaignWorlds.modeCampaign';
      if (title && session.communityTitle) {
        // With the key left in place, a later translation of the page could put the mode's title
        // back.
        title.removeAttribute('data-i18n');
        title.textContent = session.communityTitle;
      } else if (title) {
        // Sets the key again, which an earlier community title may have removed.
        title.dataset.i18n = titleKey;
        title.textContent = t(titleKey);
      }
      // The accessible name follows the mode, even under a community title.
      const nameKey = isPractice() ? 'campaignWorlds.practiceTitle' : 'campaignWorlds.title';
      screen?.setAttribute('data-i18n-aria', nameKey);
      screen?.setAttribute('aria-label', t(nameKey));
    },
  };
}
