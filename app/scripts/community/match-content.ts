/** A community world or campaign as the content of a match: its record, its name and how it is shown. */
import '../../styles/community/match-content.css';
import { communityWorldAssetDir } from '../game/render/community-asset-packs';
import type {
  ChallengeContentWorld,
  ChallengeGameMode,
  ContentName,
  ContentSelection,
} from '../rules/wire/challenge';
import { CAMPAIGN_COVER_BACKGROUND } from '../rules/worlds/campaign-cover';
import { node } from '../runtime/node';
import { WEB_ORIGIN } from '../runtime/service-origins';
import { lineIcon } from '../versus/challenges/challenge-icons';
import type { CatalogEntry } from './catalog-types';

/**
 * Serves twice: custom map keys are built with it, and publishedUrl tells by it which keys need
 * the web origin.
 */
const COMMUNITY_ART = 'assets/levels/community/';
const COUNT_WORDS = {
  en: { worlds: 'worlds', levels: 'levels' },
  es: { worlds: 'mundos', levels: 'niveles' },
  zh: { worlds: '个世界', levels: '个关卡' },
};
const ICONS: Record<ChallengeGameMode, string> = {
  coop: 'M9 4a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7M2.5 20a6.5 6 0 0 1 13 0M16 4.3a3.5 3.5 0 0 1 0 6.4M18 14.5a6 6 0 0 1 3.5 5.5',
  versus: 'M14.5 17.5 3 6V3h3l11.5 11.5M13 19l6-6m-3 3 5 5M14.5 6.5 18 3h3v3l-3.5 3.5M5 14l5 5m-2.5-2.5L3 21',
};

/**
 * Leaves out the three fields by which the match loader recognises unchanged content; a selection
 * made here doesn't carry them.
 */
type ContentWorld = Omit<ChallengeContentWorld, 'userId' | 'revision' | 'levelCount'>;

/** What the lobby's own record and the backend's have in common. */
export interface CommunityContent extends ContentSelection {
  name: ContentName;
  imageKey?: string;
  worldCount: number;
  levelCount: number;
  worlds: ContentWorld[];
}

/**
 * Brings both kinds of catalogue entry into one shape. A world becomes the only item of its own
 * list, so counts, names and pictures need no second path.
 */
export function communityContentSelection(
  type: ContentSelection['type'],
  entry: CatalogEntry,
): CommunityContent {
  // The entry's own campaignId decides here, while `type` is only copied into the result, so the
  // caller has to pass a pair that fits.
  const { id, imageKey, worlds } =
    'campaignId' in entry
      ? {
          id: entry.campaignId,
          imageKey: entry.coverKey || CAMPAIGN_COVER_BACKGROUND,
          worlds: entry.worlds ?? [],
        }
      : { id: entry.worldId, imageKey: entry.mapKey, worlds: [entry] };
  return {
    type,
    id,
    name: entry.name ?? '',
    imageKey,
    worldCount: worlds.length,
    levelCount: worlds.flatMap(({ levels = [] }) => levels).length,
    worlds: worlds.map(({ worldId, name = '', assetPack, mapKey, mapCustom, mapTs }) => ({
      worldId,
      name,
      assetPack,
      mapKey,
      mapCustom,
      mapTs,
    })),
  };
}

/**
 * A plain string is the name in every language. Otherwise the reader's language is tried first,
 * then English, Spanish and whatever else is there; blank or non-text values are passed over, and
 * with nothing left the name is empty.
 */
export function communityContentName(
  content: { name?: ContentName } | null | undefined,
  language = 'en',
): string {
  const name: string | Partial<Record<string, string>> = content?.name ?? '';
  if (typeof name === 'string') return name;
  // "zh" and "zh-TW" both look up "zh-CN", while "es-MX" is cut to "es".
  const own = name[language.startsWith('zh') ? 'zh-CN' : language.slice(0, 2)];
  return (
    [own, name.en, name.es, ...Object.values(name)].find((text) => text && typeof text === 'string') ?? ''
  );
}

/** Only the web game's server has what players uploaded. */
const publishedUrl = (key: string): string => (key.startsWith(COMMUNITY_ART) ? `${WEB_ORIGIN}/${key}` : key);

export function communityContentImage(
  { type, imageKey, worlds }: Pick<CommunityContent, 'type' | 'imageKey' | 'worlds'>,
  assetUrl = publishedUrl,
): string {
  // A campaign's cover goes before the maps of its worlds. Without one, the first world's map
  // stands in.
  if (type !== 'world' && imageKey) return assetUrl(imageKey);
  const [world] = worlds;
  // Gives a falsy value unless the world has both a custom map and an id, so the next line can
  // fall through to imageKey. World a gives assets/levels/community/maps/a.png.
  const customMap = world?.mapCustom && world.worldId && `${COMMUNITY_ART}maps/${world.worldId}.png`;
  const key = world?.mapKey || customMap || imageKey;
  // A changed mapTs changes the URL, so a browser doesn't reuse the picture it cached under the
  // old one.
  if (key) return assetUrl(key) + (world?.mapTs ? `?t=${world.mapTs}` : '');
  // The world is undefined here when the list is empty.
  return `${communityWorldAssetDir(world)}/map.png`;
}

export function createCommunityContentSummary(
  document: Document,
  content: CommunityContent,
  language = 'en',
  assetUrl = publishedUrl,
): HTMLElement {
  const isCampaign = content.type === 'campaign';
  const picture = node(document, 'img', isCampaign ? 'is-cover' : 'is-map');
  // The empty alt makes screen readers skip the picture; the name follows as text.
  Object.assign(picture, { alt: '', draggable: false, src: communityContentImage(content, assetUrl) });
  // A picture that can't be loaded disappears and leaves the text. Errors arrive asynchronously,
  // so adding the listener after src misses none.
  picture.addEventListener('error', () => picture.toggleAttribute('hidden', true), { once: true });

  const name = communityContentName(content, language);
  // Matches by prefix, so "es-MX" gets Spanish words; a language without words of its own, such as
  // "fr", gets English.
  const words = COUNT_WORDS[(['es', 'zh'] as const).find((code) => language.startsWith(code)) ?? 'en'];
  const size = `${isCampaign ? `${content.worldCount} ${words.worlds} · ` : ''}${content.levelCount} ${words.levels}`;
  const copy = node(document, 'div', 'vs-community-content-copy');
  copy.append(
    Object.assign(node(document, 'strong', '', name), { title: name }),
    node(document, 'span', '', size),
  );

  const summary = node(document, 'div', 'vs-community-content');
  summary.dataset.contentType = content.type;
  summary.append(picture, copy);
  return summary;
}

export interface MultiplayerActionsOptions {
  document: Document;
  /** A detail page, with its action area and play button. */
  container: ParentNode;
  translate(key: string): string;
  /** Co-op when no mode is given. */
  openCooperative(button: HTMLButtonElement, mode?: ChallengeGameMode): unknown;
}

/** Puts the two match buttons under the page's play button, and answers their row. */
export function mountCommunityMultiplayerActions(options: MultiplayerActionsOptions): HTMLElement {
  const { document, container, translate, openCooperative } = options;
  const actions = container.querySelector('.online-detail-actions, #online-detail-actions');
  const play = actions?.querySelector('.online-detail-play, #online-detail-play');
  // Thrown before anything is moved, so a page that doesn't fit is left as it was.
  if (!actions || !play) throw new Error('The detail page has no play button');

  function matchButton(mode: ChallengeGameMode, labelKey: string): HTMLButtonElement {
    const icon = node(document, 'span', 'online-detail-action-icon');
    icon.setAttribute('aria-hidden', 'true');
    icon.append(lineIcon(document, ICONS[mode]));
    const content = node(document, 'span', 'online-detail-action-content');
    content.append(icon, node(document, 'span', 'online-detail-action-label', translate(labelKey)));
    const button = node(document, 'button', `online-detail-secondary online-detail-${mode}`);
    // Inside a form, a button without a type would submit it.
    button.type = 'button';
    button.append(content);
    // Co-op is passed without a mode and relies on the default that openCooperative promises. The
    // button goes along, so the receiver knows which one was pressed.
    button.addEventListener('click', () =>
      mode === 'coop' ? openCooperative(button) : openCooperative(button, mode),
    );
    return button;
  }

  const row = node(document, 'div', 'online-detail-multiplayer');
  row.append(matchButton('coop', 'community.playCoop'), matchButton('versus', 'community.playVersus'));
  const playGroup = node(document, 'div', 'online-detail-play-actions');
  // The group must take the play button's place before the button moves into it. The other way
  // round, the group would have to replace its own child with itself, which the DOM refuses.
  play.replaceWith(playGroup);
  playGroup.append(play, row);
  const others = node(document, 'div', 'online-detail-secondary-actions');
  // The children are a live collection and appending moves them, so they are copied first. The
  // play button has to be a direct child of the action area: a wrapper around it would be moved
  // along with the rest.
  others.append(...[...actions.children].filter((child) => child !== playGroup));
  actions.append(others);
  return row;
}
