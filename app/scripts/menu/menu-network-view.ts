import type { MenuAction } from './main-menu-items';

export const findMenuItem = (
  document: Pick<Document, 'querySelector'>,
  action: MenuAction,
): HTMLElement | null => document.querySelector(`#start-menu .sim-item[data-action="${action}"]`);

const FETCHED_LATER = ['classic', 'online', 'editor'] as const satisfies readonly MenuAction[];

/** Shows on the menu whether the game reaches its backend. */
export function renderMenuNetworkAvailability(document: Document, isOnline: boolean): void {
  document.documentElement.classList.toggle('is-offline', !isOnline);
  const community = findMenuItem(document, 'online');
  community?.classList.toggle('offline-disabled', !isOnline);
  community?.setAttribute('aria-disabled', String(!isOnline));
  findMenuItem(document, 'editor')?.classList.toggle('offline-disabled', !isOnline);
  if (isOnline) for (const action of FETCHED_LATER) markOutOfReach(document, action, false);
}

/** Says of an item that what it opens couldn't be fetched. It may be tried again at any time. */
export function markOutOfReach(
  document: Document,
  action: (typeof FETCHED_LATER)[number],
  isOutOfReach: boolean,
): void {
  findMenuItem(document, action)?.classList.toggle('out-of-reach', isOutOfReach);
}

/** Shows or hides the sign that game data is being brought up to date. */
export function renderMainDataRefresh(document: Document, isActive: boolean, title: string): void {
  const sign = document.getElementById('main-data-refresh');
  if (!sign) return;
  sign.classList.toggle('visible', Boolean(isActive));
  sign.setAttribute('aria-hidden', String(!isActive));
  sign.title = title;
}
