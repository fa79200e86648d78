import type { ClassicUnlock } from '../../campaign/classic-unlock';
import { mountMainMenuView } from '../../menu/main-menu-view';

const UNBUILT = '[data-action="classic"], .sim-classic-divider, #start-footer';

/**
 * The main menu without the ways to the classic game and the sign-in, until they are built. What needs the service
 * is greyed by the menu itself.
 */
export function mountBuiltMenuView(document: Document): HTMLElement {
  const root = mountMainMenuView(document);
  for (const item of root.querySelectorAll(UNBUILT)) item.remove();
  return root;
}

/** The classic game is earned, but announced and handed over only once it can be played. */
export const withoutClassicGame = (unlock: ClassicUnlock): ClassicUnlock => ({
  markCompleted: unlock.markCompleted,
  isUnlocked: () => false,
  hasPendingReward: () => false,
  ownedCards: (cards) => cards,
  showReward: () => false,
});
