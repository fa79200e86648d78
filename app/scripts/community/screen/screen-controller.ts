/** Opens and closes the community's screen for one visit, and holds what its lists and pages share. */
import { findStartScreen } from '../../menu/child-screens';
import type { CommunityDetailState, PublicWorld } from '../catalog-types';
import type { CommunityRuntimePorts } from '../visit-ports';
import type { CommunityViewOptions } from './screen-view';

export interface CommunityScreenControllerDeps
  extends Pick<
    CommunityRuntimePorts,
    | 'document'
    | 'isOnlineAvailable'
    | 'stopAttractor'
    | 'scheduleAttractor'
    | 'idleMs'
    | 'attractorTick'
    | 'closeInventory'
    | 'alignBack'
    | 'onClose'
    | 'translate'
    | 'user'
  > {
  mountView(options: CommunityViewOptions): unknown;
  releaseView(document: Document): void;
  navigation: { detailActionIndex: number; mount(): void; release(): void };
  favoriteDrag: { cancelActive(): void };
  favorites: { refresh(): void; release(): void };
  applyI18n(): void;
  releaseSplashPrompt(document: Document): void;
  loadWorlds(): unknown;
}

export interface CommunityScreenController {
  /** Rises with every load of the lists, and on closing: a load that holds an older one shows nothing. */
  loadToken: number;
  worldEntries: PublicWorld[];
  ratingHtmlById: Map<string, string>;
  detailState: CommunityDetailState | null;
  readonly active: boolean;
  /** Aborted when the screen closes or opens anew; none while it is closed. */
  readonly viewSignal: AbortSignal | undefined;
  open(): void;
  close(): void;
  /** Back to where the page came from. Without `restore`, the body is left to whoever comes next. */
  closeDetail(options?: { restore?: boolean }): void;
  /** After a game, which may have changed the page's figures. */
  refreshDetail(): void;
  /** After a change of player, profile or language. */
  refreshReader(): void;
}

export function createCommunityScreenController(
  deps: CommunityScreenControllerDeps,
): CommunityScreenController {
  const { document, navigation, favoriteDrag, favorites } = deps;
  let view: AbortController | null = null;
  /** For whom the open page has its figures. */
  let reader: string | undefined;
  /** One of the words that the screen shows. It tells whether a language, or its texts, have come since. */
  let word = '';
  const currentWord = () => deps.translate('community.levelsLabel');

  function onExitHint(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    if (screen.detailState) closeDetail();
    else close();
  }

  function coverStartScreen(): void {
    const startScreen = findStartScreen(document);
    if (!startScreen) return;
    startScreen.classList.remove('splash');
    deps.releaseSplashPrompt(document);
    deps.closeInventory();
    startScreen.classList.remove('rankings-open', 'settings-open');
    startScreen.classList.add('online-open');
    startScreen.style.display = 'flex';
  }

  function open(): void {
    if (!deps.isOnlineAvailable()) return;
    if (view) {
      favoriteDrag.cancelActive();
      favorites.release();
      closeDetail({ restore: false });
      view.abort();
    }
    view = new AbortController();
    reader = deps.user()?.sub;
    word = currentWord();
    navigation.mount();
    deps.stopAttractor();
    deps.mountView({ document, onBack: close, onExitHint });
    deps.applyI18n();
    coverStartScreen();
    deps.alignBack();
    deps.loadWorlds();
  }

  function close(): void {
    favoriteDrag.cancelActive();
    navigation.release();
    favorites.release();
    screen.loadToken += 1;
    view?.abort();
    view = null;
    closeDetail({ restore: false });
    screen.worldEntries = [];
    screen.ratingHtmlById = new Map();
    findStartScreen(document)?.classList.remove('online-open');
    deps.releaseView(document);
    deps.scheduleAttractor(deps.idleMs(), deps.attractorTick);
    deps.onClose();
  }

  function closeDetail({ restore = true } = {}): void {
    const detail = screen.detailState;
    if (!detail) return;
    detail.stopLevelAutoScroll?.();
    screen.detailState = null;
    navigation.detailActionIndex = 0;
    document.getElementById('online-body')?.classList.remove('detail-mode');
    for (const control of document.querySelectorAll('.online-search, .online-mode-tabs'))
      control.classList.remove('is-hidden');
    if (!restore) return;
    if (detail.returnToDetail) detail.returnToDetail();
    else deps.loadWorlds();
  }

  /** The focus stays with whoever has changed the language, on a screen before this one. */
  function redraw(): void {
    const focused = document.activeElement as HTMLElement | null;
    const { detailActionIndex } = navigation;
    if (screen.detailState) {
      screen.detailState.redraw?.();
      // Whoever comes back from a level finds that level selected.
      navigation.detailActionIndex = detailActionIndex;
    } else deps.loadWorlds();
    if (document.activeElement !== focused) focused?.focus({ preventScroll: true });
  }

  const screen: CommunityScreenController = {
    loadToken: 0,
    worldEntries: [],
    ratingHtmlById: new Map(),
    detailState: null,
    get active() {
      return view !== null;
    },
    get viewSignal() {
      return view?.signal;
    },
    open,
    close,
    closeDetail,
    refreshDetail() {
      screen.detailState?.refreshStats?.();
      screen.detailState?.refreshRatingEligibility?.();
      screen.detailState?.refreshRatingSummary?.();
    },
    refreshReader() {
      if (!view) return;
      // Whoever uncovers the screen aligns it then.
      if (findStartScreen(document)?.classList.contains('online-open')) deps.alignBack();
      favorites.refresh();
      const before = reader;
      reader = deps.user()?.sub;
      if (word !== currentWord()) {
        word = currentWord();
        redraw();
      } else if (reader !== before) screen.refreshDetail();
    },
  };
  return screen;
}
