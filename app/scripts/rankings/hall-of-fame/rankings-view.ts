/*
 * Builds the markup of the rankings screen, keeps hold of its section and turns the section's DOM
 * events into calls on the handlers given to mount. A visit starts with mount and ends with
 * release: the listeners go at once, while the section stays in the page until its fade has run.
 * During that time the accessors still find it, and another mount takes it over instead of
 * building a second one. The section, the listeners' AbortController and the removal timer are the
 * state these methods share, so the order in which each of them is cleared matters.
 */
import { findStartScreen } from '../../menu/child-screens';
import { silenceSection } from '../../runtime/fading-section';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type { RankingsMode } from './hall-of-fame-types';
import { RANKINGS_MODES } from './rankings-modes';

/**
 * onMode is also called for the tab that is already selected, and onCommunityWorld gets an empty
 * string from a card without an id, so both cases are left to the handlers.
 */
export interface RankingsViewHandlers {
  onBack(): void;
  onMode(mode: RankingsMode): void;
  onWheel(event: WheelEvent): void;
  onPointerDown(): void;
  onUserActivity(): void;
  onExitHint(event: Event): void;
  onAvatarError(image: HTMLImageElement): void;
  onCommunityWorld(worldId: string): void;
}

export interface ShownBoard {
  mode: RankingsMode;
  /** A community world's board stands alone: there is no way to the others. */
  isCommunityWorld: boolean;
  isSwitching: boolean;
  isOpen: boolean;
}

/** The screen's markup. It outlasts a visit by its fade. */
export interface RankingsView {
  mount(handlers: RankingsViewHandlers): HTMLElement;
  release(): void;
  /** Null while the screen isn't mounted. */
  section(): HTMLElement | null;
  body(): HTMLElement | null;
  tab(mode: RankingsMode): HTMLButtonElement | null;
  showTabs(board: ShownBoard): void;
}

export interface RankingsViewDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  loadingBar(): string;
}

const FADE_MS = 600;

/**
 * Both values are endings, not finished texts: scores gives the picture play_campaign.png and the
 * text key rankings.modeCampaign.
 */
const TABS: Readonly<Record<RankingsMode, { icon: string; label: string }>> = {
  scores: { icon: 'campaign', label: 'Campaign' },
  survival: { icon: 'survival', label: 'Survival' },
  elo: { icon: 'versus', label: 'Versus' },
  coop: { icon: 'coop', label: 'Coop' },
  community: { icon: 'community', label: 'Community' },
  classic: { icon: 'classic', label: 'Classic' },
};

const icon = (mode: RankingsMode): string =>
  `<img src="assets/mainmenu/play_${TABS[mode].icon}.png" alt="" draggable="false">`;

/**
 * The scores tab starts as pressed, in line with the mode a new visit begins with; showTabs
 * corrects it for other boards.
 */
const tabMarkup = (mode: RankingsMode): string =>
  `<button type="button" class="rankings-mode-option" data-mode="${mode}" aria-controls="rankings-body"
    aria-pressed="${mode === 'scores'}">${icon(mode)}<span data-i18n="rankings.mode${TABS[mode].label}"></span></button>`;

/**
 * The loading bar goes in as raw HTML, so loadingBar has to return markup, not plain text.
 */
const markup = (loadingBar: string): string => `
<nav class="rankings-modes" data-i18n-aria="rankings.selectBoard">${RANKINGS_MODES.map(tabMarkup).join('')}</nav>
<span class="rankings-community-icon" aria-hidden="true" hidden>${icon('community')}</span>
<button type="button" id="btn-rankings-volver" hidden></button>
<div id="rankings-body" class="rankings-body">${loadingBar}</div>
<div class="rankings-esc-hint" data-i18n-html="nav.esc"></div>`;

export function createRankingsView(deps: RankingsViewDeps): RankingsView {
  const { document } = deps;
  let screen: HTMLElement | null = null;
  let listeners: AbortController | null = null;
  // Set from release until the section is taken out; a mount in between cancels it.
  let removal: TimerHandle | null = null;

  const part = (selector: string): HTMLElement | null => screen?.querySelector<HTMLElement>(selector) ?? null;

  function build(): HTMLElement {
    const section = document.createElement('section');
    section.id = 'rankings-screen';
    section.className = 'rankings-screen';
    // Lets scripts focus the section without making it a stop for the Tab key.
    section.tabIndex = -1;
    section.dataset.i18nAria = 'start.rankings';
    section.innerHTML = markup(deps.loadingBar());
    // Without the editor's screen the reference is null and the section goes in last. Without a
    // start screen it stays detached, and the next mount builds another.
    findStartScreen(document)?.insertBefore(section, document.getElementById('editor-worlds-screen'));
    return section;
  }

  // Each listener hangs on the same signal, so one abort takes them all off. It looks its elements
  // up through part, so screen has to be set before this runs.
  function listen(section: HTMLElement, handlers: RankingsViewHandlers, signal: AbortSignal): void {
    const body = part('.rankings-body')!;
    const on = (selector: string, run: (event: Event) => void) =>
      part(selector)?.addEventListener('click', run, { signal });
    on('#btn-rankings-volver', handlers.onBack);
    on('.rankings-esc-hint', handlers.onExitHint);
    for (const tab of section.querySelectorAll<HTMLElement>('.rankings-mode-option')) {
      tab.addEventListener('click', () => handlers.onMode(tab.dataset.mode as RankingsMode), { signal });
    }
    // A picture's failure doesn't rise through the page.
    section.addEventListener(
      'error',
      ({ target }) => {
        const image = target as HTMLImageElement;
        // Capturing brings in the errors of the section's other pictures too, such as the tab
        // icons; those are passed over.
        if (image.classList.contains('ranking-user-avatar')) handlers.onAvatarError(image);
      },
      { capture: true, signal },
    );
    body.addEventListener(
      'click',
      ({ target }) => {
        // One listener on the body also serves cards that are put in later, and closest finds the
        // card when the click hits something inside it.
        const card = (target as Element).closest<HTMLElement>('.rankings-world-option');
        if (card) handlers.onCommunityWorld(card.dataset.worldId ?? '');
      },
      { signal },
    );
    // Not passive, so that the handler is able to call preventDefault on the wheel.
    body.addEventListener('wheel', handlers.onWheel, { passive: false, signal });
    body.addEventListener('pointerdown', handlers.onPointerDown, { passive: true, signal });
    for (const touch of ['touchstart', 'touchmove', 'touchend']) {
      body.addEventListener(touch, handlers.onUserActivity, { passive: true, signal });
    }
  }

  return {
    mount(handlers) {
      // Has to come before the section is reused, or the removal still pending from release would
      // take the new visit's screen away.
      deps.cancelTimeout(removal);
      removal = null;
      // A second mount without a release would otherwise leave two sets of listeners, and one
      // click would count twice.
      listeners?.abort();
      listeners = new AbortController();
      if (!screen?.isConnected) screen = build();
      screen.inert = false;
      listen(screen, handlers, listeners.signal);
      return screen;
    },

    release() {
      listeners?.abort();
      listeners = null;
      if (screen) silenceSection(screen);
      // A repeated release starts the fade's wait anew rather than leaving two removals running.
      deps.cancelTimeout(removal);
      removal = deps.startTimeout(() => {
        removal = null;
        screen?.remove();
        screen = null;
      }, FADE_MS);
    },

    section: () => screen,
    body: () => part('.rankings-body'),
    tab: (mode) => part(`.rankings-mode-option[data-mode="${mode}"]`) as HTMLButtonElement | null,

    showTabs({ mode, isCommunityWorld, isSwitching, isOpen }) {
      const tabs = part('.rankings-modes');
      if (!screen || !tabs) return;
      tabs.hidden = isCommunityWorld;
      part('.rankings-community-icon')!.hidden = !isCommunityWorld;
      for (const tab of tabs.querySelectorAll<HTMLButtonElement>('.rankings-mode-option')) {
        const isCurrent = tab.dataset.mode === mode;
        tab.setAttribute('aria-pressed', String(isCurrent));
        tab.classList.toggle('is-selected', isCurrent);
        tab.disabled = isSwitching;
        // The tabs can be reached by keyboard only while the screen is open and shows no single
        // community world.
        tab.tabIndex = isOpen && !isCommunityWorld ? 0 : -1;
      }
    },
  };
}
