/*
 * Swaps the main menu's items between its top level and the game modes behind PLAY. The open and
 * animating flags live in the closure, and the classes and attributes on the page are set from
 * them. An animated swap has three steps: the leaving items are hidden at once, the entering ones
 * are shown when the first timer fires, and the second timer clears the delays and the animating
 * flag. Without animation the reveal runs directly and no timer is set.
 */
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import { menuIconUrl, PLAY_MENU_LAYOUT } from './main-menu-items';
import type { MenuSelection } from './menu-selection';

export interface PlayLayerDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  selection: Pick<MenuSelection, 'rebuild'>;
  cancelPendingCommunityOpen(): void;
  resetAttractor(): void;
  syncItemLayout(): void;
  translate(key: string): string;
}

export interface PlayLayerOptions {
  /** True unless told otherwise. */
  animate?: boolean;
  preferredAction?: string;
}

/** The layer of game modes behind PLAY. */
export interface PlayLayer {
  readonly isOpen: boolean;
  /** Its modes stand in rows. */
  readonly isGrid: boolean;
  /** The layers are changing places: nothing can be selected by keys, and nothing activated. */
  readonly isAnimating: boolean;
  setOpen(isOpen: boolean, options?: PlayLayerOptions): void;
  /** For a menu that leaves the page. */
  reset(): void;
}

const REVEAL_MS = 120;
const SETTLE_MS = 700;
/**
 * Entering items follow one another: indexes 0 to 4 wait 0, 35, 70, 105 and 140 ms, and later ones
 * also wait 140 ms, so a long list takes no longer.
 */
const REVEAL_STEP_MS = 35;
const LAST_REVEAL_STEP = 4;

export function createPlayLayer(deps: PlayLayerDeps): PlayLayer {
  const { document, startTimeout, cancelTimeout } = deps;
  let isOpen = false;
  let isAnimating = false;
  let revealTimer: TimerHandle | null = null;
  let settleTimer: TimerHandle | null = null;

  const menuItems = () => [...document.querySelectorAll<HTMLElement>('#start-menu .sim-item')];

  function cancelTimers(): void {
    cancelTimeout(revealTimer);
    cancelTimeout(settleTimer);
    revealTimer = null;
    settleTimer = null;
  }

  function setShown(item: HTMLElement, isShown: boolean, delay: string): void {
    item.style.transitionDelay = delay;
    item.classList.toggle('menu-layer-hidden', !isShown);
    if (!isShown) item.classList.remove('selected');
    item.setAttribute('aria-hidden', String(!isShown));
    // Keeps a hidden item, which is still in the document, from focus and clicks.
    item.inert = !isShown;
  }

  function renderPlayItem(item: HTMLElement | undefined): void {
    if (!item) return;
    item.setAttribute('aria-expanded', String(isOpen));
    const icon = item.querySelector<HTMLImageElement>('.sim-icon');
    if (icon) icon.src = menuIconUrl(isOpen ? 'play_back' : 'play');
    const label = item.querySelector<HTMLElement>('.sim-label');
    if (!label) return;
    label.dataset.i18n = isOpen ? 'start.back' : 'start.play';
    label.textContent = deps.translate(label.dataset.i18n);
  }

  function setOpen(shallOpen: boolean, { animate = true, preferredAction }: PlayLayerOptions = {}): void {
    if (shallOpen === isOpen) return;
    if (!shallOpen) deps.cancelPendingCommunityOpen();
    isOpen = shallOpen;
    // On a quick reversal the earlier reveal has to go: its closure holds the items of the other
    // direction and would show them again.
    cancelTimers();
    isAnimating = animate;
    const menu = document.getElementById('start-menu');
    menu?.classList.toggle('play-modes-open', isOpen);
    menu?.classList.toggle('play-modes-grid', isOpen && PLAY_MENU_LAYOUT === 'rows');
    deps.resetAttractor();

    const items = menuItems();
    renderPlayItem(items.find(({ dataset }) => dataset.action === 'play'));
    const others = items.filter(({ dataset }) => dataset.action !== 'play');
    // On opening, the items marked for the play layer enter; on closing, the others do, since
    // false equals false.
    const entering = others.filter(({ dataset }) => (dataset.menuLayer === 'play') === isOpen);
    for (const item of others) if (!entering.includes(item)) setShown(item, false, animate ? '0s' : '');

    function reveal(): void {
      revealTimer = null;
      entering.forEach((item, index) => {
        setShown(item, true, animate ? `${Math.min(index, LAST_REVEAL_STEP) * REVEAL_STEP_MS}ms` : '');
      });
      // Comes after the entering items are shown, because the action to select is one of them.
      // Closing goes back to PLAY unless told otherwise.
      deps.selection.rebuild(preferredAction ?? (isOpen ? 'comenzar' : 'play'));
      deps.syncItemLayout();
    }

    if (!animate) {
      reveal();
      return;
    }
    revealTimer = startTimeout(reveal, REVEAL_MS);
    // Both timers start together, so this runs 580 ms after the reveal, well past the longest
    // delay of 140 ms.
    settleTimer = startTimeout(() => {
      settleTimer = null;
      isAnimating = false;
      for (const item of menuItems()) item.style.transitionDelay = '';
    }, SETTLE_MS);
  }

  return {
    get isOpen() {
      return isOpen;
    },
    get isGrid() {
      return isOpen && PLAY_MENU_LAYOUT === 'rows';
    },
    get isAnimating() {
      return isAnimating;
    },
    setOpen,
    // Clears only timers and flags; the items and the menu's classes stay as they are.
    reset() {
      cancelTimers();
      isOpen = false;
      isAnimating = false;
    },
  };
}
