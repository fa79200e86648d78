/*
 * Fills a grid with cards for worlds, each of which opens its world by click or by a confirm key.
 * For each world the texts, accent and picture are settled first, then a common builder makes the
 * element with its listeners, and last come the id, the accent bar, the review mark and the
 * dragging. Campaign mode takes the official names and pictures, numbers the worlds by their place
 * and ends with a card for the finale. Two exported functions later change the colour or the words
 * of a card in place, and find its parts by the class names given here.
 */
import type { NamedWorld } from '../../campaign/world-names';
import type { WorldRef } from '../../game/render/world-asset-resolver';
import type { WorldDefinition } from '../../rules/worlds/world-defs';
import { consumeKey, isConfirmKey } from '../../runtime/dialog-keys';
import { buildElement, buildPicture } from '../build-element';
import { levelsOf, worldIdOf } from '../document/records';
import type { EditorWorld } from '../document/types';
import { isWorldsScreenOpen, markSelected } from './screen-marks';
import { categoryOf } from './worlds-list';

export interface WorldCardsRequest {
  document: Document;
  worlds: readonly EditorWorld[];
  containerId: string;
  /**
   * The order of the worlds then has a meaning: the first card opens as campaign world 1, the
   * second as 2.
   */
  campaignMode: boolean;
  /** The cards open with an administrator's rights, and keep their order. */
  moderation: boolean;
  translate(key: string): string;
  campaignWorldDef(world: EditorWorld): WorldDefinition | null | undefined;
  localizedEditorWorldName(world: EditorWorld): string;
  localizedWorldText(world: NamedWorld): string;
  localizedContentText(content: unknown): string;
  confirmSound(): void;
  openWorld(
    worldId: string,
    userId: string | undefined,
    campaignWorldNum: number | null,
    options: { adminWrite: boolean },
  ): unknown;
  initDrag(card: HTMLElement, containerId: string): void;
  campaignBiomeAsset(world: WorldRef): string;
  communityBackgroundUrl(world: EditorWorld): string;
  communityDefaultBackgroundUrl: string;
}

interface CardTexts {
  name: string;
  meta: string;
}

interface CardFace extends CardTexts {
  /** "#RRGGBB". */
  accent: string;
  picture: string;
}

const DEFAULT_ACCENT = '#A050FF';
const FINALE_ACCENT = '#E84B29';

/**
 * Turns "#A050FF" into "160,80,255" by reading two digits at 1, 3 and 5. It needs all six digits:
 * a short form such as "#abc" would end in NaN.
 */
const components = (accent: string): string =>
  [1, 3, 5].map((at) => Number.parseInt(accent.slice(at, at + 2), 16)).join(',');

/**
 * Only the two functions that wording needs, so a card can be reworded without a whole request.
 */
type DesignerTexts = Pick<WorldCardsRequest, 'translate' | 'localizedContentText'>;

function designerTexts(world: EditorWorld, { translate, localizedContentText }: DesignerTexts): CardTexts {
  // Only exactly one level takes the singular, so an empty world reads as the plural with 0.
  const levels = levelsOf(world).length;
  return {
    name: localizedContentText(world.name) || translate('worlds.unnamed'),
    meta: translate(levels === 1 ? 'worlds.levelOne' : 'worlds.levelOther').replace('{n}', `${levels}`),
  };
}

function faceOf(world: EditorWorld, request: WorldCardsRequest): CardFace {
  const { campaignMode } = request;
  const official = campaignMode ? request.campaignWorldDef(world) : null;
  // An empty accent counts as none and falls through to the next. The result is tested again
  // below, because the colour is later cut up by position.
  const accent = world.accent || official?.accent || DEFAULT_ACCENT;

  // Remains only for a world that has no official picture, no custom background and no id. A
  // custom background also wins over the official picture.
  let picture = request.communityDefaultBackgroundUrl;
  if (official && !world.bgCustom) picture = request.campaignBiomeAsset(official);
  else if (world.bgCustom || worldIdOf(world)) picture = request.communityBackgroundUrl(world);

  return {
    ...designerTexts(world, request),
    ...(campaignMode && {
      name: request.localizedEditorWorldName(world) || request.localizedWorldText(official ?? world),
    }),
    accent: /^#[0-9a-f]{6}$/i.test(accent) ? accent : DEFAULT_ACCENT,
    picture,
  };
}

/**
 * The info part has to stay the last child, since the accent bar is inserted before it. The card
 * is handed to choose so that a caller can act on the element before it has a reference of its
 * own.
 */
function buildCard(document: Document, face: CardFace, choose: (card: HTMLElement) => void): HTMLElement {
  const part = (name: string, ...children: (Node | string)[]) =>
    buildElement(document, 'div', { class: `world-card-${name}` }, ...children);
  const card = buildElement(
    document,
    'div',
    { class: 'world-card', tabindex: '0', role: 'button', 'aria-label': face.name },
    part('bg', buildPicture(document, face.picture, { loading: 'eager', decoding: 'async' })),
    part('glow'),
    part('info', part('name', face.name), part('meta', face.meta)),
  );
  // Unlike focus, focusin bubbles, so focus on something inside the card marks it as well.
  card.addEventListener('focusin', () => markSelected(card));
  card.addEventListener('click', () => {
    markSelected(card);
    choose(card);
  });
  card.addEventListener('keydown', (event) => {
    // A div with the role of a button gets no click from the keyboard, so the key is handled here.
    // Keys from an element inside the card are left to that element, and a card does nothing while
    // the worlds screen is closed.
    if (event.target !== card || !isConfirmKey(event) || !isWorldsScreenOpen(document)) return;
    consumeKey(event);
    choose(card);
  });
  return card;
}

export function colourWorldCard(card: HTMLElement, accent: string): void {
  card.style.setProperty('--wc', components(accent));
  // The finale's card has no bar and takes only the property.
  const bar = card.querySelector<HTMLElement>('.world-card-accent-bar');
  if (bar) bar.style.background = accent;
}

/** In another language, a designer's card keeps its place, its picture and the focus. */
export function rewordWorldCard(card: HTMLElement, world: EditorWorld, texts: DesignerTexts): void {
  // Uses the designer's wording only, so a card built in campaign mode would lose its official
  // name here.
  const { name, meta } = designerTexts(world, texts);
  card.setAttribute('aria-label', name);
  // A string becomes a text node, so markup in a name is shown as it was typed.
  card.querySelector('.world-card-name')?.replaceChildren(name);
  card.querySelector('.world-card-meta')?.replaceChildren(meta);
}

function buildWorldCard(world: EditorWorld, index: number, request: WorldCardsRequest): HTMLElement {
  const { document, campaignMode, moderation } = request;
  const face = faceOf(world, request);
  const card = buildCard(document, face, () => {
    request.confirmSound();
    request.openWorld(worldIdOf(world), world.userId, campaignMode ? index + 1 : null, {
      adminWrite: moderation,
    });
  });
  card.dataset.worldId = worldIdOf(world);

  // Must be in the card before it is coloured, because colourWorldCard looks the bar up.
  card.lastElementChild?.before(buildElement(document, 'div', { class: 'world-card-accent-bar' }));
  colourWorldCard(card, face.accent);

  // With null, neither branch below applies, so campaign and moderation cards are never hidden or
  // badged by category.
  const category = campaignMode || moderation ? null : categoryOf(world);
  if (category === 'designing') card.classList.add('is-hidden');
  if (category === 'pending') {
    card.classList.add('is-review');
    card.append(
      buildElement(
        document,
        'span',
        { class: 'world-review-badge', 'data-i18n': 'worlds.inReview' },
        request.translate('worlds.inReview'),
      ),
    );
  }
  // An official world's place is its number.
  if (!moderation && !campaignMode) request.initDrag(card, request.containerId);
  return card;
}

/** The game's last fight closes the campaign, but has no levels to edit. */
function buildFinaleCard({ document, translate, campaignBiomeAsset }: WorldCardsRequest): HTMLElement {
  const meta = translate('worlds.gameFinale');
  const face = { name: 'Inferno', meta, accent: FINALE_ACCENT, picture: campaignBiomeAsset('inferno') };
  // Choosing it opens nothing; the focus merely marks it, through the focusin listener. It gets no
  // world id either, so the WORLD_CARDS selector passes it over.
  const card = buildCard(document, face, (self) => self.focus({ preventScroll: true }));
  card.classList.add('is-display-only', 'is-inferno');
  colourWorldCard(card, face.accent);
  card.setAttribute('aria-label', `${face.name} · ${meta}`);
  return card;
}

export function renderEditorWorldCards(request: WorldCardsRequest): void {
  const { document, worlds, campaignMode } = request;
  const grid = document.getElementById(request.containerId);
  if (!grid) return;
  grid.replaceChildren(...worlds.map((world, index) => buildWorldCard(world, index, request)));
  // In campaign mode the finale stands even when there are no worlds, so the notice of an empty
  // list is for the other modes.
  if (campaignMode) grid.append(buildFinaleCard(request));
  else if (worlds.length === 0)
    grid.append(buildElement(document, 'div', { class: 'worlds-empty' }, request.translate('worlds.empty')));
}
