/*
 * Keeps the main menu's items in step with what the player can use at the moment: it shows or
 * hides some of them with an animation and marks others as locked, offline or in need of a
 * sign-in. A change of visibility runs through setDynamicItemVisible, which drops the item's
 * pending timer or frame, picks opening or closing, and ends in syncLayout. That in turn counts
 * the shown items for the spacing and rebuilds the carousel. The two maps of pending work are the
 * only state held here; the rest is read from the page and the deps at each call.
 */
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { OnlineAccountState } from '../versus/online-account-types';
import { findMenuItem } from './menu-network-view';

export interface MenuItemAvailabilityDeps
  extends Pick<
    RuntimeEnvironment,
    'window' | 'document' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
  > {
  computedStyle(element: Element): CSSStyleDeclaration;
  rebuildCarousel(): void;
  isCampaignEditor(): boolean;
  /** Somebody is signed in, and the credential is usable. */
  hasProviderIdentity(): boolean;
  isOnlineAvailable(): boolean;
  onlineAuthState(): OnlineAccountState;
  isClassicUnlocked(): boolean;
}

/** Which items the main menu offers. */
export interface MenuItemAvailability {
  syncLayout(): void;
  isItemDisabled(item: Element | null | undefined): boolean;
  setDynamicItemVisible(item: HTMLElement | null | undefined, isVisible: boolean): void;
  updateCampaignEditor(): void;
  updatePractice(): void;
  updateMultiplayer(): void;
  clear(): void;
}

/** As long as the styles take to close an item. */
const COLLAPSE_MS = 440;
/** From this many items on they stand closer together. */
const DENSE_MENU_ITEMS = 8;

export function createMenuItemAvailability(deps: MenuItemAvailabilityDeps): MenuItemAvailability {
  const { document, window } = deps;
  const hideTimers = new Map<HTMLElement, number>();
  const revealFrames = new Map<HTMLElement, number>();

  const isDisplayed = (item: Element) => deps.computedStyle(item).display !== 'none';

  // Until window._startCarouselReady is set this does nothing, so the update methods may run
  // before the carousel exists.
  function rebuildCarousel(): void {
    if (window._startCarouselReady) deps.rebuildCarousel();
  }

  // Must run before a new change of the same item. Otherwise an old hide timer could set display
  // to none on an item that is just opening, or an old frame could open one that is closing.
  function cancelPending(item: HTMLElement): void {
    const timer = hideTimers.get(item);
    if (timer !== undefined) deps.cancelTimeout(timer);
    hideTimers.delete(item);
    const frame = revealFrames.get(item);
    if (frame !== undefined) deps.cancelFrame(frame);
    revealFrames.delete(item);
  }

  function syncLayout(): void {
    const menu = document.getElementById('start-menu');
    if (!menu) return;

    const classic = findMenuItem(document, 'classic');
    if (classic) {
      const isLocked = !deps.isClassicUnlocked();
      classic.classList.toggle('mode-disabled', isLocked);
      classic.setAttribute('aria-disabled', String(isLocked));
      const lock = classic.querySelector<HTMLElement>('.sim-mode-lock');
      if (lock) lock.hidden = !isLocked;
    }

    // An item that is closing counts as gone at once, although it stays displayed until its timer
    // ends.
    const shown = [...menu.querySelectorAll('.sim-item')].filter(
      (item) =>
        !item.classList.contains('menu-collapsed') &&
        !item.classList.contains('menu-layer-hidden') &&
        isDisplayed(item),
    );
    // With 7 shown items the class is off, with 8 it is on; in the grid of play modes it stays off
    // whatever the count.
    menu.classList.toggle(
      'menu-dense',
      !menu.classList.contains('play-modes-grid') && shown.length >= DENSE_MENU_ITEMS,
    );
    rebuildCarousel();
  }

  function show(item: HTMLElement): void {
    item.style.display = 'flex';
    item.classList.add('menu-collapsed');
    // The closed item has to be laid out once; only then does it open with an animation.
    void item.offsetWidth;
    const frame = deps.requestFrame(() => {
      revealFrames.delete(item);
      // The menu may have left the page between the request and the frame; a detached item must
      // not trigger a new layout.
      if (!item.isConnected) return;
      item.classList.remove('menu-collapsed');
      syncLayout();
    });
    revealFrames.set(item, frame);
  }

  // The class goes on before syncLayout, so that the item is already missing from the count.
  // Display turns to none only after COLLAPSE_MS, since setting it at once would cut the animation
  // off.
  function hide(item: HTMLElement): void {
    item.classList.add('menu-collapsed');
    syncLayout();
    const timer = deps.startTimeout(() => {
      hideTimers.delete(item);
      if (item.classList.contains('menu-collapsed')) item.style.display = 'none';
    }, COLLAPSE_MS);
    hideTimers.set(item, timer);
  }

  function setDynamicItemVisible(item: HTMLElement | null | undefined, isVisible: boolean): void {
    if (!item) return;
    item.classList.add('menu-dynamic-item');
    cancelPending(item);
    const isThere = isDisplayed(item);
    // Displayed alone isn't enough to skip the opening. An item asked for again 200 ms into its
    // closing is still displayed but collapsed, so show() opens it anew. Asked to hide again at
    // that point, it gets a fresh 440 ms.
    if (isVisible && (!isThere || item.classList.contains('menu-collapsed'))) show(item);
    else if (!isVisible && isThere) hide(item);
    else syncLayout();
  }

  return {
    syncLayout,
    setDynamicItemVisible,

    isItemDisabled: (item) =>
      Boolean(item?.classList.contains('offline-disabled') || item?.classList.contains('mode-disabled')),

    updateCampaignEditor() {
      setDynamicItemVisible(document.getElementById('btn-campaign-editor'), deps.isCampaignEditor());
    },

    updatePractice() {
      const practice = document.getElementById('btn-practice-mode');
      if (!practice) return;
      // Removing the inline value leaves it to the style sheet whether the item shows.
      practice.style.display = '';
      rebuildCarousel();
    },

    updateMultiplayer() {
      const items = [findMenuItem(document, 'versus'), findMenuItem(document, 'coop')].filter(
        (item) => item !== null,
      );
      if (items.length === 0) return;
      const isOnline = deps.isOnlineAvailable();
      // Offline wins over a missing sign-in: without a connection only offline-disabled is set,
      // and sign-in-required comes off.
      const needsSignIn = isOnline && !deps.hasProviderIdentity();
      for (const item of items) {
        item.classList.toggle('offline-disabled', !isOnline);
        item.classList.toggle('sign-in-required', needsSignIn);
        item.setAttribute('aria-disabled', String(!isOnline));
        item.dataset.onlineAuth = deps.onlineAuthState();
      }
      rebuildCarousel();
    },

    clear() {
      // Pending steps are dropped, not finished: an item caught while closing keeps menu-collapsed
      // and stays displayed.
      for (const item of [...hideTimers.keys(), ...revealFrames.keys()]) cancelPending(item);
    },
  };
}
