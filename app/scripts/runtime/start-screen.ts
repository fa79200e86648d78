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
/** The same for the lobby. */
export const LOBBY_OPEN = 'versus-lobby-open';

/**
 * The screens that open over any other, the foremost first, each with its section; their style sheets say the same.
 * What lies behind them stays open: behind the map between two levels of a match, behind the lobby while a friend is
 * invited, behind the settings of a paused game that was started there.
 */
const OVER_OTHERS = [
  { name: MAP_OPEN, section: 'campaign-worlds-screen' },
  { name: LOBBY_OPEN, section: 'versus-lobby' },
  { name: 'credits-open', section: 'credits-screen' },
  { name: 'settings-open', section: 'settings-screen' },
];

/**
 * Whether the screen that puts this mark on the start screen is in front. Behind a match it stays open, too, and must
 * leave every key to the game.
 */
export function isMenuScreenInFront(document: Pick<Document, 'getElementById'>, mark: string): boolean {
  const marks = document.getElementById('start-screen')?.classList;
  const foremost = OVER_OTHERS.find(({ name }) => marks?.contains(name))?.name ?? mark;
  return isStartScreenShown(document) && foremost === mark && Boolean(marks?.contains(mark));
}

/** Whether any screen covers the main menu, whichever it is. */
export function isMenuScreenOpen(document: Pick<Document, 'getElementById'>): boolean {
  const marks = document.getElementById('start-screen')?.classList ?? [];
  return isStartScreenShown(document) && [...marks].some((mark) => mark.endsWith('-open'));
}

/** Whether one of the menu's own screens is in front: neither a game nor a screen that opens over any other. */
export function isMenuInFront(document: Pick<Document, 'getElementById'>): boolean {
  const marks = document.getElementById('start-screen')?.classList;
  return isStartScreenShown(document) && !OVER_OTHERS.some(({ name }) => marks?.contains(name));
}

/** Whether the editor's level screen is in front. During a playtest it only waits behind the game. */
export const isLevelScreenShown = (document: Pick<Document, 'getElementById'>): boolean =>
  isMenuScreenInFront(document, 'level-open');

/**
 * Gives the focus back to whatever had it, unless another screen has opened over that one meanwhile: keys would change
 * there what nobody sees.
 */
export function returnFocus(element: HTMLElement | null | undefined): void {
  const screen = element?.closest('#start-screen > section');
  const marks = screen?.parentElement?.classList;
  const foremost = OVER_OTHERS.find(({ name }) => marks?.contains(name));
  if (element?.isConnected && (!foremost || foremost.section === screen?.id))
    element.focus({ preventScroll: true });
}
