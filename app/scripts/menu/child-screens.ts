/** The classes with which another screen covers the main menu on the start screen. */
export const CHILD_SCREENS = [
  'inventory-open',
  'settings-open',
  'achievements-open',
  'versus-lobby-open',
  'rankings-open',
  'campaign-worlds-open',
  'online-open',
  'editor-open',
  'worlds-open',
  'level-open',
  'credits-open',
  'editor-loading',
  'classic-open',
] as const;

export type ChildScreen = (typeof CHILD_SCREENS)[number];

export const findStartScreen = (document: Pick<Document, 'getElementById'>): HTMLElement | null =>
  document.getElementById('start-screen');

/** A running game takes the whole start screen off the page. */
export const isStartScreenShown = (startScreen: HTMLElement | null): startScreen is HTMLElement =>
  startScreen !== null && startScreen.style.display !== 'none';

export const isCovered = (startScreen: Element): boolean =>
  CHILD_SCREENS.some((name) => startScreen.classList.contains(name));
