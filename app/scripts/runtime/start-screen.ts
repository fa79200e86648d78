/** Whether the main menu covers the game. */
export function isStartScreenShown(document: Pick<Document, 'getElementById'>): boolean {
  const screen = document.getElementById('start-screen');
  return screen !== null && screen.style.display !== 'none';
}

/** Whether the game itself is on screen: the main menu exists and has made way for it. */
export function isGameShown(document: Pick<Document, 'getElementById'>): boolean {
  return document.getElementById('start-screen')?.style.display === 'none';
}

/** Whether the editor's level screen is in front. During a playtest it only waits behind the game. */
export function isLevelScreenShown(document: Pick<Document, 'getElementById'>): boolean {
  const isOpen = document.getElementById('start-screen')?.classList.contains('level-open') ?? false;
  return isOpen && isStartScreenShown(document);
}
