/** Whether the main menu covers the game. */
export function isStartScreenShown(document: Pick<Document, 'getElementById'>): boolean {
  const screen = document.getElementById('start-screen');
  return screen !== null && screen.style.display !== 'none';
}

/** Whether the game itself is on screen: the main menu exists and has made way for it. */
export function isGameShown(document: Pick<Document, 'getElementById'>): boolean {
  return document.getElementById('start-screen')?.style.display === 'none';
}

/** On the start screen while the campaign map is open. */
export const MAP_OPEN = 'campaign-worlds-open';

/**
 * Whether the screen that puts this mark on the start screen is in front. Behind a match it stays open, and must
 * leave every key to the game, and between two levels to the map.
 */
export function isMenuScreenInFront(document: Pick<Document, 'getElementById'>, mark: string): boolean {
  const has = (name: string) => document.getElementById('start-screen')?.classList.contains(name) ?? false;
  return isStartScreenShown(document) && has(mark) && (mark === MAP_OPEN || !has(MAP_OPEN));
}

/** Whether the editor's level screen is in front. During a playtest it only waits behind the game. */
export const isLevelScreenShown = (document: Pick<Document, 'getElementById'>): boolean =>
  isMenuScreenInFront(document, 'level-open');
