/*
 * Finds, fills and empties the portrait buttons and sets the badges that belong to them. The state
 * lives on the elements: `data-uid` says whose portrait it is, and `data-avatar-visual` says which
 * picture it holds. `fillPortrait` compares the old uid before it writes the new one, then lets
 * `showVisual` replace the picture only if its key differs. `shownPortrait` relies on the uid and
 * on `hidden` to find a player after the seats have changed.
 */
import { avatarInitials } from '../../../rankings/hall-of-fame/ranking-avatars';
import type { PlayerCard } from '../../../rules/wire/challenge';

export const PORTRAIT = '.versus-opponent-stats-avatar';
export const QUICK_BUBBLE_CLASS = 'versus-quick-bubble';
export const ATTACK_BUBBLE_CLASS = 'versus-attack-event-bubble';
export const HIT_CLASS = 'is-attack-hit';

const BUBBLES = `.${QUICK_BUBBLE_CLASS}, .${ATTACK_BUBBLE_CLASS}`;
const SLOTS = ['is-center', 'is-left', 'is-right'];
const PLACES = [1, 2, 3, 4];
const SKULL = 'assets/blocks/special/skull.png';

export interface Rival {
  /** A stored or staged card may name its image `picture`. */
  card: PlayerCard & { picture?: string };
  alive: boolean;
}

/**
 * `||` lets an empty `avatar` give way to `picture` too, which `??` would not.
 */
export const pictureOf = ({ avatar, picture }: Rival['card']): string => avatar || picture || '';

export const allPortraits = (document: Document): HTMLButtonElement[] => [
  ...document.querySelectorAll<HTMLButtonElement>(PORTRAIT),
];

/** The portrait in which this player is seen now. */
export const shownPortrait = (document: Document, playerId: string): HTMLButtonElement | null =>
  allPortraits(document).find(({ hidden, dataset }) => !hidden && dataset.uid === playerId) ?? null;

/** An unchanged picture stays in place, and the bubbles stay in any case. */
function showVisual(portrait: HTMLElement, { card, alive }: Rival): void {
  const picture = alive ? pictureOf(card) : SKULL;
  const initials = avatarInitials(card.name);
  // The prefix keeps a picture and initials with the same text apart. All eliminated rivals share
  // one key, so the skull stays when one of them takes another's seat.
  const livingKey = picture ? `image:${picture}` : `initials:${initials}`;
  const key = alive ? livingKey : 'eliminated:skull';
  if (portrait.dataset.avatarVisual === key) return;
  portrait.dataset.avatarVisual = key;

  const bubbles = new Set<Node>(portrait.querySelectorAll(BUBBLES));
  for (const child of [...portrait.childNodes]) if (!bubbles.has(child)) child.remove();
  if (!picture) {
    // A string is inserted as text, so markup in a name is not parsed. It goes in front of the
    // bubbles that were kept.
    portrait.prepend(initials);
    return;
  }
  const image = portrait.ownerDocument.createElement('img');
  Object.assign(image, { referrerPolicy: 'no-referrer', alt: '', draggable: false, src: picture });
  if (!alive) image.className = 'versus-opponent-dead-icon';
  portrait.prepend(image);
}

export function emptyPortrait(portrait: HTMLButtonElement): void {
  // Bubbles go as well. The visual key below must go with the children, or the same rival coming
  // back would match it and the portrait would stay blank.
  portrait.replaceChildren();
  portrait.hidden = true;
  portrait.disabled = false;
  for (const name of ['data-avatar-visual', 'data-uid', 'data-name', 'aria-label', 'title']) {
    portrait.removeAttribute(name);
  }
}

export function fillPortrait(
  portrait: HTMLButtonElement,
  rival: Rival,
  { pressed, elo }: { pressed: boolean; elo: string },
): void {
  const { id } = rival.card;
  const name = rival.card.name ?? '';
  // Bubbles and the hit mark belong to the player who sat here before, so they go before the new
  // uid is written. For the same player they stay.
  if (portrait.dataset.uid !== id) {
    for (const bubble of portrait.querySelectorAll(BUBBLES)) bubble.remove();
    portrait.classList.remove(HIT_CLASS);
  }
  portrait.hidden = false;
  portrait.dataset.uid = id;
  portrait.dataset.name = name;
  portrait.classList.toggle('is-out', !rival.alive);
  portrait.disabled = !rival.alive;
  portrait.removeAttribute('aria-hidden');
  portrait.removeAttribute('tabindex');
  portrait.setAttribute('aria-pressed', String(pressed));
  portrait.setAttribute('aria-label', `${name}, ELO ${elo}`);
  portrait.title = name;
  showVisual(portrait, rival);
}

/** The badge under a portrait; hidden for anything but a place from 1 to 4. */
export function showPlace(portrait: HTMLElement, place: number | undefined): void {
  const slot = SLOTS.find((name) => portrait.classList.contains(name));
  const badge =
    slot && portrait.parentElement?.querySelector<HTMLElement>(`.versus-opponent-placement-badge.${slot}`);
  if (!badge) return;
  const known = PLACES.some((each) => each === place);
  // Goes through all four classes so that the one of the former place is taken off.
  for (const each of PLACES) badge.classList.toggle(`is-place-${each}`, each === place);
  badge.hidden = !known;
  badge.textContent = known ? String(place) : '';
}
