import { MAP_OPEN } from '../../runtime/start-screen';

/*
 * The names by which the map's markup, its style sheet and its pieces find each other.
 *
 * Marks on the screen: is-loading-art, is-practice, is-admin-preview, is-auto-continue, is-campaign-entry,
 *   is-keyboard-mode or is-pointer-mode, is-loading-practice, is-fading.
 * On the route: is-idle-scroll, is-centering; data-preserve-position.
 * On a card: is-revealed, is-dark or is-mystery; is-locked, is-selected, is-selecting, is-keyboard-open,
 *   is-final-encounter, is-final-legend-pending, is-community-world, is-transition-locked, is-color-unlocking.
 * On a step: is-complete, is-locked, is-veiled, is-selected, is-player-level, is-keyboard-open, is-starting,
 *   is-denied, is-step-revealing.
 */

export const MAP_ID = {
  startScreen: 'start-screen',
  screen: 'campaign-worlds-screen',
  title: 'campaign-worlds-banner',
  legendarySummary: 'campaign-legendary-summary',
  /** The viewport in which the route moves. */
  map: 'campaign-world-map',
} as const;

export const MAP_CLASS = {
  hint: 'campaign-world-hint',
  route: 'campaign-route',

  /** Carries data-world-id. */
  card: 'campaign-world-card',
  /** Carries data-revealed-src, as the step's image does. */
  cardImage: 'campaign-world-map-img',

  steps: 'campaign-level-dots',
  /** Carries data-global-level, data-world-id and data-level-number. */
  step: 'campaign-level-dot',
  platform: 'campaign-level-platform',
  stepImage: 'campaign-level-step',
  pawn: 'campaign-player-pawn',
  peerPawn: 'campaign-peer-pawn',

  popover: 'practice-level-popover',
  worldPopover: 'practice-world-popover',
  popoverButton: 'practice-level-btn',
} as const;

type Root = ParentNode | null | undefined;

export const isMapOpen = (document: Document): boolean =>
  document.getElementById(MAP_ID.startScreen)?.classList.contains(MAP_OPEN) ?? false;

export const mapScreen = (document: Document): HTMLElement | null => document.getElementById(MAP_ID.screen);

export const mapViewport = (document: Document): HTMLElement | null => document.getElementById(MAP_ID.map);

export const routeIn = (map: Root): HTMLElement | null =>
  map?.querySelector<HTMLElement>(`.${MAP_CLASS.route}`) ?? null;

export const cardsIn = (root: Root): HTMLElement[] => [
  ...(root?.querySelectorAll<HTMLElement>(`.${MAP_CLASS.card}`) ?? []),
];

export const stepsIn = (root: Root): HTMLElement[] => [
  ...(root?.querySelectorAll<HTMLElement>(`.${MAP_CLASS.step}`) ?? []),
];

export const cardOfWorld = (root: Root, worldId: number): HTMLElement | null =>
  cardsIn(root).find((card) => Number(card.dataset.worldId) === Number(worldId)) ?? null;

export const stepOfLevel = (root: Root, globalLevel: number): HTMLElement | null =>
  stepsIn(root).find((step) => Number(step.dataset.globalLevel) === Number(globalLevel)) ?? null;

export const unmark = (elements: Iterable<Element>, ...marks: string[]): void => {
  for (const element of elements) {
    for (const mark of marks) element.classList.remove(mark);
  }
};
