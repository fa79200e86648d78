/*
 * Builds the badges that mark a mission as the host's, the guest's or the team's, and keeps the
 * players' badges current. A built player badge carries its role and a key of its look in data
 * attributes. A later sync works the key out again and swaps the badges whose stored key differs.
 * Those attributes are the only memory between calls, so badges can be dropped from the page
 * without telling this code.
 */
import { type MissionOwnership, type MissionRole, pictogramAttr } from './mission-panel-pictogram';
import type { MissionPlayerCard } from './mission-panel-types';

export interface AssigneeBadgeState {
  card: MissionPlayerCard | null;
  name: string;
  avatar: string;
  initials: string;
  /** Changes whenever the badge would look different. */
  visualKey: string;
}

export interface AssigneeBadgesDeps {
  document: Document;
  t(key: string): string;
  roleCard(role: MissionRole): MissionPlayerCard | null | undefined;
  /** Reads the players of the match again: names and avatars may arrive late. */
  cachePlayerCards(): void;
}

const ROLE_LABEL_KEYS: Readonly<Record<MissionRole, string>> = {
  host: 'wizard.assigneeHost',
  guest: 'wizard.assigneeGuest',
};

const CHAIN =
  '<svg viewBox="0 0 24 24" aria-hidden="true" focusable="false">' +
  '<path d="M10.5 13.5a4 4 0 0 0 5.7 0l3-3a4 4 0 0 0-5.7-5.7l-1.3 1.3"/>' +
  '<path d="M13.5 10.5a4 4 0 0 0-5.7 0l-3 3a4 4 0 0 0 5.7 5.7l1.3-1.3"/></svg>';

/** The first letters of the first two words, or the first two characters of the fallback. */
function initialsOf(name: string, fallback: string): string {
  const words = name.split(/\s+/).filter(Boolean).slice(0, 2);
  // Spreading splits by code point, so a name that starts with an emoji isn't cut inside a
  // surrogate pair. "red fox jumps" gives "RF".
  const letters = words.length ? words.map((word) => [...word][0]) : [...fallback].slice(0, 2);
  return letters.join('').toLocaleUpperCase();
}

/** The small pictures that say whose mission a row is. */
export function createAssigneeBadges({ document, t, roleCard, cachePlayerCards }: AssigneeBadgesDeps) {
  const roleLabel = (role: MissionRole): string => t(ROLE_LABEL_KEYS[role]);

  function badgeState(role: MissionRole): AssigneeBadgeState {
    const card = roleCard(role) ?? null;
    const name = String(card?.name ?? '').trim();
    // An empty avatar also falls through to the picture, which ?? would not allow.
    const avatar = String(card?.avatar || card?.picture || '').trim();
    // Without a name the initials are the first character of the translated role, and G or H if
    // that label is empty.
    const initials = initialsOf(name, [...roleLabel(role)][0] ?? (role === 'guest' ? 'G' : 'H'));
    // Id 7, the name "Red Fox" and no avatar give "7|Red Fox||RF". Anything new that changes the
    // look of a badge must be added here, or sync will not notice it.
    return { card, name, avatar, initials, visualKey: [card?.id ?? '', name, avatar, initials].join('|') };
  }

  // Carries no data-assignee-role, so sync passes it by: nothing in it depends on a player.
  function teamMarkup(): string {
    const label = pictogramAttr(t('mission.teamOwnership'));
    return `<span class="mission-assignee-avatar team" role="img" aria-label="${label}" title="${label}">${CHAIN}</span>`;
  }

  // Works without a card too: the badge then shows the role alone until a sync finds the player.
  // The initials are put in even when there is an avatar, as they are what remains if the picture
  // fails to load.
  function playerMarkup(role: MissionRole): string {
    const { name, avatar, initials, visualKey } = badgeState(role);
    const label = pictogramAttr(name ? `${roleLabel(role)}: ${name}` : roleLabel(role));
    const picture =
      avatar &&
      `<img src="${pictogramAttr(avatar)}" alt="" draggable="false" referrerpolicy="no-referrer" decoding="async">`;
    return (
      `<span class="mission-assignee-avatar ${role}" data-assignee-role="${role}"` +
      ` data-assignee-visual="${pictogramAttr(visualKey)}" title="${label}">` +
      `<span class="mission-assignee-initials" aria-hidden="true">${pictogramAttr(initials)}</span>${picture}</span>`
    );
  }

  /** Null for a mission that is everybody's. */
  function build(ownership: MissionOwnership): HTMLElement | null {
    if (!ownership) return null;
    const holder = document.createElement('span');
    holder.innerHTML = ownership === 'team' ? teamMarkup() : playerMarkup(ownership);
    const badge = holder.firstElementChild as HTMLElement;
    const picture = badge.querySelector('img');
    // The initials are behind it.
    picture?.addEventListener('error', () => picture.remove(), { once: true });
    return badge;
  }

  function sync(): void {
    // Must come first, so that the keys below are worked out from the latest cards.
    cachePlayerCards();
    for (const badge of document.querySelectorAll<HTMLElement>('[data-assignee-role]')) {
      const role = badge.dataset.assigneeRole;
      if (role !== 'host' && role !== 'guest') continue;
      // Replacing only on a difference spares unchanged pictures a reload. The list from
      // querySelectorAll is static, so swapping inside the loop is fine, and build gives null only
      // for a missing ownership, which the role check has ruled out.
      if (badgeState(role).visualKey !== badge.dataset.assigneeVisual) badge.replaceWith(build(role)!);
    }
  }

  return { badgeState, build, sync };
}
