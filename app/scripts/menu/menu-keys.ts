import { consumeKey, digitOfKey, hasModifier, isConfirmKey } from '../runtime/dialog-keys';
import { createCampaignMapKeys } from './campaign-map-keys';
import { findStartScreen, isCovered, isStartScreenShown } from './child-screens';
import type { MenuSelection } from './menu-selection';
import type { PlayLayer } from './play-layer';
import type { StartCarouselDeps } from './title/start-carousel-types';

export interface MenuKeysDeps extends StartCarouselDeps {
  selection: MenuSelection;
  playLayer: PlayLayer;
  /** Items are changing places, or an online game is about to open. */
  isBusy(): boolean;
  activateSelected(): void;
  /** False when there was nothing to leave. */
  goBack(): boolean;
}

const ARROWS: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowRight: [1, 0],
  ArrowLeft: [-1, 0],
  ArrowDown: [0, 1],
  ArrowUp: [0, -1],
};
const LAST_DIGIT = 8;
const CONTROLS = 'button, a, input, [role="button"]';

/** The keys of the main menu; a controller sends the same. Screens and dialogs above take theirs first. */
export function createMenuKeys(deps: MenuKeysDeps): (event: KeyboardEvent) => void {
  const { document, selection, playLayer } = deps;
  const takeMapKey = createCampaignMapKeys(deps);
  let lastKey = '';
  let lastKeyTime = 0;

  /** False for a key that comes too soon after the same one. */
  function accept(key: string): boolean {
    const now = deps.performance.now();
    if (key === lastKey && now - lastKeyTime < deps.MENU_KEY_NAV_COOLDOWN_MS) return false;
    lastKey = key;
    lastKeyTime = now;
    return true;
  }

  function takeBackKey(event: KeyboardEvent): void {
    consumeKey(event);
    if (deps.goBack()) return;
    if (deps.IS_DESKTOP_APP && deps._isEscapeBackKey(event)) deps.openDesktopQuitDialog();
  }

  /** The Hall of Fame that the idle menu has opened goes at any key. */
  function endIdleRankings(event: KeyboardEvent): void {
    event.preventDefault();
    deps._attractorStop();
    deps.closeRankings();
    deps._attractorSchedule(deps.ATTRACTOR_MAIN_IDLE_MS, deps._attractorTick);
  }

  function takeArrow(event: KeyboardEvent, [dx, dy]: readonly [number, number]): void {
    if (dy !== 0 && !playLayer.isGrid) return;
    event.preventDefault();
    if (!accept(event.key)) return;
    deps._attractorReset();
    if (deps.isBusy()) return;
    if (playLayer.isGrid) selection.stepInGrid(dx, dy);
    else selection.step(dx);
    // Enter presses the item that is marked now, no longer the control that the player has left. An invitation lies
    // over the menu and keeps the focus: without it, Enter would accept what the player was about to decline.
    const isInMenu = findStartScreen(document)?.contains(event.target as Node);
    if (isInMenu && isOnOtherControl(event)) selection.selected?.focus({ preventScroll: true });
  }

  /** A control beside the menu's items, which is pressed by the key itself. */
  function isOnOtherControl({ target }: KeyboardEvent): boolean {
    const control = (target as Partial<Element> | null)?.closest?.(CONTROLS);
    return Boolean(control) && !selection.items.includes(control as HTMLElement);
  }

  function takeMenuKey(event: KeyboardEvent): void {
    const digit = hasModifier(event) ? null : digitOfKey(event);
    const arrow = ARROWS[event.key];
    if (digit && digit <= Math.min(LAST_DIGIT, selection.items.length)) {
      consumeKey(event);
      deps._attractorReset();
      deps.getAudioCtx();
      if (deps.isBusy()) return;
      selection.select(digit - 1);
      deps.activateSelected();
    } else if (arrow) {
      takeArrow(event, arrow);
    } else if (isConfirmKey(event) && !isOnOtherControl(event)) {
      event.preventDefault();
      deps._attractorReset();
      deps.getAudioCtx();
      deps.activateSelected();
    }
  }

  return (event) => {
    const startScreen = findStartScreen(document);
    if (!isStartScreenShown(startScreen)) return;
    const shows = (name: string) => startScreen.classList.contains(name);
    if (shows('splash')) return;

    if (shows('campaign-worlds-open')) takeMapKey(event);
    else if (deps._isBackActionKey(event)) takeBackKey(event);
    else if (shows('rankings-open') && deps._rankingsFromAttractor) endIdleRankings(event);
    else if (!isCovered(startScreen)) takeMenuKey(event);
    else if (shows('rankings-open') && deps._rankingsReturnTimer) {
      deps.scheduleRankingsReturnToMenu(deps.ATTRACTOR_RANKINGS_MS);
    }
  };
}
