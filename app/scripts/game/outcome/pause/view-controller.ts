import { translateMountedDom } from '../../../i18n/translate-mounted-dom';
import { onPointed } from '../../../runtime/hidden-pointer';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { PauseLevelTitle } from './level-title';
import { mountPauseView, releasePauseView, setPauseOverlayVisible } from './view';

const OPEN_CLASSES = ['active', 'versus-live', 'jackpot-pause', 'gamepad-disconnected'] as const;

export interface PauseViewControllerDeps
  extends Pick<RuntimeEnvironment, 'document' | 'requestFrame' | 'cancelFrame'> {
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
  translate(key: string): string;
  /** The row of active cards below the menu. */
  cards: {
    updateArrows(): void;
    scroll(direction: number): unknown;
    startDrag(event: PointerEvent): void;
    moveDrag(event: PointerEvent): void;
    endDrag(event: PointerEvent): void;
  };
  visibleItems(): HTMLElement[];
  /** The pointer has reached a visible entry. */
  onPoint(index: number): void;
  onActivate(index: number): void;
  /** Takes the notice of a lost controller away, if it shows. */
  hideNotice(): void;
  /** Writes the texts anew: the language may have changed in the settings. */
  refill(): void;
  /** Runs before the markup goes. */
  onRelease(): void;
}

export interface PauseViewConfiguration {
  online: boolean;
  coop: boolean;
  title: PauseLevelTitle;
  successLabel: string;
}

/** The markup of the pause menu: when it is there, and what it says. */
export interface PauseViewController {
  /** Mounts the overlay if need be. */
  ensure(): HTMLElement;
  /** True when the level's title was filled. */
  configure(configuration: PauseViewConfiguration): boolean;
  /** Shows the menu at once, as it was before the settings. False when one of the two is missing. */
  showFromSettings(startScreen: HTMLElement | null | undefined): boolean;
  resetVisibility(): void;
  deactivate(): void;
  isActive(): boolean;
  setGamepadDisconnected(visible: boolean): void;
  release(): void;
}

export function createPauseViewController(deps: PauseViewControllerDeps): PauseViewController {
  const { document, window, translate, requestFrame, cancelFrame, cards } = deps;
  const findOverlay = () => document.getElementById('pause-overlay');
  let frame: number | null = null;
  let listeners: AbortController | null = null;

  function cancelPendingFrame(): void {
    if (frame !== null) cancelFrame(frame);
    frame = null;
  }

  function onNextFrame(action: () => void): void {
    cancelPendingFrame();
    frame = requestFrame(() => {
      frame = null;
      action();
    });
  }

  /** The row has its new width only after the layout has settled. */
  const onResize = () => onNextFrame(() => onNextFrame(cards.updateArrows));

  function bindCards(signal: AbortSignal): void {
    const grid = document.getElementById('pause-active-grid');
    grid?.addEventListener('scroll', () => cards.updateArrows(), { signal });
    grid?.addEventListener('pointerdown', cards.startDrag, { signal });
    grid?.addEventListener('pointermove', cards.moveDrag, { signal });
    for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
      grid?.addEventListener(end, cards.endDrag, { signal });
    }
    const arrows = { 'pause-active-left': -1, 'pause-active-right': 1 };
    for (const [id, direction] of Object.entries(arrows)) {
      document.getElementById(id)?.addEventListener('click', () => cards.scroll(direction), { signal });
    }
  }

  function bindEntries(overlay: HTMLElement, signal: AbortSignal): void {
    for (const item of overlay.querySelectorAll<HTMLElement>('#pause-menu .start-menu-item')) {
      const point = () => deps.onPoint(deps.visibleItems().indexOf(item));
      onPointed(item, point, signal);
      item.addEventListener('click', () => deps.onActivate(deps.visibleItems().indexOf(item)), { signal });
    }
  }

  function ensure(): HTMLElement {
    const { overlay, fresh } = mountPauseView(document);
    if (!fresh) return overlay;
    translateMountedDom(overlay, translate);
    listeners?.abort();
    listeners = new AbortController();
    bindCards(listeners.signal);
    bindEntries(overlay, listeners.signal);
    // While the notice shows, nothing else can be clicked: a player without a keyboard would be stuck.
    overlay.addEventListener('click', () => deps.hideNotice(), { signal: listeners.signal });
    window.addEventListener('resize', onResize);
    return overlay;
  }

  /** The key goes along: every view that opens has the whole page translated anew. */
  function write(element: HTMLElement | null, key: string): void {
    if (!element) return;
    element.dataset.i18n = key;
    element.textContent = translate(key);
  }

  function line(id: string, text: string): HTMLElement {
    const element = document.createElement('span');
    element.id = id;
    element.className = id;
    element.textContent = text;
    return element;
  }

  return {
    ensure,

    configure({ online, coop, title, successLabel }) {
      const overlay = findOverlay();
      if (!overlay) return false;
      const quit = overlay.querySelector<HTMLElement>('[data-pause-action="menu-principal"]');
      const settings = overlay.querySelector<HTMLElement>('[data-pause-action="ajustes"]');
      if (settings) settings.hidden = online;
      const solo = { title: 'pause.title', quit: 'pause.quit' };
      const match = coop
        ? { title: 'pause.coopTitle', quit: 'pause.leaveCoop' }
        : { title: 'pause.versusTitle', quit: 'pause.abandonChallenge' };
      const keys = online ? match : solo;
      write(document.getElementById('pause-title'), keys.title);
      write(quit, keys.quit);

      const heading = document.getElementById('pause-level-title');
      if (!heading) return false;
      heading.replaceChildren();
      // A deathmatch and the boss are a world of one level, which has its name.
      if (title.world && title.world !== title.level) heading.append(line('pause-level-world', title.world));
      heading.append(line('pause-level-name', title.level));
      if (!online) {
        const badge = line('pause-level-success', `${successLabel} ...`);
        badge.classList.add('success-empty');
        heading.append(badge);
      }
      return true;
    },

    showFromSettings(startScreen) {
      const overlay = findOverlay();
      if (!overlay || !startScreen) return false;
      setPauseOverlayVisible(overlay, document, true);
      overlay.classList.add('instant', 'active');
      startScreen.style.display = 'none';
      deps.refill();
      onNextFrame(() => overlay.classList.remove('instant'));
      return true;
    },

    resetVisibility() {
      const overlay = findOverlay();
      setPauseOverlayVisible(overlay, document, false);
      overlay?.classList.remove(...OPEN_CLASSES);
    },
    deactivate() {
      const overlay = findOverlay();
      setPauseOverlayVisible(overlay, document, false);
      overlay?.classList.remove('active');
    },
    isActive: () => findOverlay()?.classList.contains('active') === true,
    setGamepadDisconnected(visible) {
      findOverlay()?.classList.toggle('gamepad-disconnected', visible);
    },

    release() {
      deps.onRelease();
      listeners?.abort();
      listeners = null;
      window.removeEventListener('resize', onResize);
      cancelPendingFrame();
      releasePauseView(document);
    },
  };
}
