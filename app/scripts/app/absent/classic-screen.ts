import type { ClassicUnlock } from '../../campaign/classic-unlock';
import type { ClassicScreen, ClassicScreenDeps } from '../../menu/title/start-carousel-types';

/** Stands in for the classic game until its screen is built: it never opens. */
export const createClassicScreen = (_: ClassicScreenDeps): ClassicScreen => ({
  open() {},
  close() {},
  isOpen: () => false,
});

/** The main menu doesn't offer what doesn't open. */
export function withoutClassicItem(menu: HTMLElement): HTMLElement {
  for (const part of menu.querySelectorAll('[data-action="classic"], .sim-classic-divider')) part.remove();
  return menu;
}

/** The game is earned now, but announced and handed over only once it can be played. */
export const withheldClassicUnlock = (unlock: ClassicUnlock): ClassicUnlock => ({
  markCompleted: unlock.markCompleted,
  isUnlocked: () => false,
  hasPendingReward: () => false,
  ownedCards: (cards) => cards,
  showReward: () => false,
});
