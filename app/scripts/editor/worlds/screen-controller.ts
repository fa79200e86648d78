/*
 * Loads the designer's worlds, or the official ones in campaign mode, and keeps the state of their
 * list: tab, search, place and cards. `loadAndRender` notes the place, invalidates the old list,
 * signs in if needed, fetches, fills the grids and goes back to the place. State changes become
 * visible through `sync`, which applies the category and the search to the screen. A generation
 * counter marks older loads as stale, so an answer that comes late changes nothing. Campaigns have
 * a controller of their own that gets its data from here and can put off a reload.
 */
import { LOADING_BAR_MARKUP } from '../../community/social-markup';
import { isRecord } from '../../rules/is-record';
import { isMenuScreenInFront } from '../../runtime/start-screen';
import { buildElement } from '../build-element';
import { createEditorCampaignsController, type EditorCampaignsDeps } from '../campaigns/campaigns-controller';
import type { UserCampaign } from '../campaigns/types';
import { worldIdOf } from '../document/records';
import type { EditorId, EditorWorld } from '../document/types';
import { isWorldModalShown } from '../world-dialog/elements';
import { applyCardSearch } from './card-search';
import { showCategory } from './category-view';
import {
  findWorldsBody,
  findWorldsScreen,
  markSelected,
  queryAll,
  SELECTED_MARK,
  WORLD_CARDS,
} from './screen-marks';
import { rewordWorldCard } from './world-cards-view';
import {
  categoryOf,
  readWorldsList,
  TAB_CATEGORIES,
  type TabCategory,
  WORLD_CATEGORIES,
  type WorldCategory,
  type WorldsList,
} from './worlds-list';
import { setEditorWorldsSection } from './worlds-view';

/**
 * `reload` is left out because this controller supplies it to the campaigns itself.
 */
export interface EditorWorldsScreenDeps extends Omit<EditorCampaignsDeps, 'reload'> {
  AbortSource: typeof AbortController;
  campaignMode(): boolean;
  isSteamSessionActive(): boolean;
  isSignInUsable(): boolean;
  /** Completes with a false value when the dialog is dismissed. */
  openAuthModal(): Promise<unknown>;
  isAdminModeActive?(): boolean;
  showBlocked(access: Record<string, unknown>): unknown;
  applyTermsStatus(status: unknown): unknown;
  showTermsDialog(campaignMode: boolean): unknown;
  /**
   * `moderation` is passed for the designer's tabs when the list was read as an administrator.
   */
  renderWorldCards(
    worlds: readonly EditorWorld[],
    containerId: string,
    isCampaign: boolean,
    options?: { moderation?: boolean },
  ): void;
  endCardDrag(): void;
  awardAchievement(id: 'WORLD_CREATOR' | 'WORLD_ARCHITECT'): unknown;
  refreshModerationBadge(): unknown;
  playAdvanceSound(): void;
}

export interface EditorWorldsScreenController {
  /** Never rejects: a failure is shown on the screen. With a world, the list comes back on its tab. */
  loadAndRender(followed?: EditorWorld): Promise<void>;
  /** Drops the list and the request for it. */
  invalidate(): void;
  /**
   * Empties the lists and closes the campaign dialog, but leaves a running request alone.
   */
  clear(): void;
  /** The designer's cards, in the current language. */
  reword(): void;
  /** The official worlds, in the current language. */
  redrawCampaign(): void;
  /**
   * Takes the world off the screen and out of the lists. Nothing is sent to the service from here.
   */
  removeWorld(worldId: EditorId): void;
  /** False when refused. */
  selectCategory(key: string): boolean;
  setSearch(text: string): void;
  /** Without a campaign, the dialog makes a new one. */
  openCampaign(campaign?: UserCampaign): void;
  /** Without saving it. */
  closeCampaign(): void;
  campaignBusy(): boolean;
  worlds(): EditorWorld[];
  campaignWorlds(): EditorWorld[];
}

const emptyTextKey = (key: TabCategory): string =>
  key === 'pending' ? 'worlds.emptyPending' : 'worlds.empty';

/** Runs something whose outcome is nothing to the screen. */
const aside = (work: () => unknown): void => void (async () => work())().catch(() => {});

export function createEditorWorldsScreenController(
  deps: EditorWorldsScreenDeps,
): EditorWorldsScreenController {
  const { document, translate } = deps;
  // Raised by `invalidate`. A load compares it with its own copy after each wait.
  let generation = 0;
  let request: AbortController | null = null;
  // What the screen currently works with. In campaign mode it is the same list as
  // `campaignWorlds`.
  let worlds: EditorWorld[] = [];
  let campaignWorlds: EditorWorld[] = [];
  // Null until the first sync or load chooses a category.
  let selected: WorldCategory | null = null;
  /** The tab that a load comes back to. While it runs, `selected` is the grid that holds the loading bar. */
  let keptTab: TabCategory | null = null;
  // True from a rendered answer until the next `invalidate`. Until then, tabs can't be changed and
  // no place is noted.
  let loaded = false;
  let searchText = '';
  /** Where the designer stood in the list. A reload comes back to it. */
  let place: {
    tab: WorldCategory | null;
    top: number;
    index: number;
    worldId?: string;
    /** The card was no longer wholly in view. */
    wasScrolledOn: boolean;
  } = { tab: null, top: 0, index: -1, wasScrolledOn: false };

  // Shares this controller's dependencies, with the reload added.
  const campaigns = createEditorCampaignsController({
    ...deps,
    async reload() {
      // Set before the load, which comes back to the kept tab rather than picking the first one
      // with worlds.
      keptTab = 'approved';
      await loadAndRender();
      // A new campaign comes first.
      scrollToTop();
    },
  });

  const gridOf = (key: WorldCategory) => document.getElementById(`worlds-${key}-grid`);
  const showGrid = (key: WorldCategory, visible: boolean) =>
    setEditorWorldsSection(document, `worlds-${key}`, visible);

  // The text key stays on the element, so the note can be translated again without being rebuilt.
  function showNote(key: WorldCategory, textKey: string): void {
    gridOf(key)?.replaceChildren(
      buildElement(document, 'div', { class: 'worlds-empty', 'data-i18n': textKey }, translate(textKey)),
    );
  }

  function scrollToTop(): void {
    const body = findWorldsBody(document);
    if (body) body.scrollTop = 0;
  }

  // The cards of the selected tab, or none before a tab is chosen.
  const shownWorlds = () => (selected ? queryAll(gridOf(selected), WORLD_CARDS) : []);

  function isScrolledOn(card: HTMLElement | undefined): boolean {
    const [list, box] = [findWorldsBody(document), card].map((element) => element?.getBoundingClientRect());
    // A card cut off at either edge counts. With a list from 100 to 500, a card from 450 to 550 is
    // scrolled on. A missing card is not.
    return Boolean(list && box && (box.top < list.top || box.bottom > list.bottom));
  }

  // Must run while the old cards are still in the grid, as position and index are read from them.
  function notePlace(followed?: EditorWorld): void {
    const cards = shownWorlds();
    const index = cards.findIndex((card) => card.classList.contains(SELECTED_MARK));
    // An administrator who switches the admin mode off and on again finds the official worlds as they stood.
    const isWithheld = selected === 'campaign' && cards.length === 0;
    // During a load the cards are gone, so a second reload keeps the place noted by the first.
    if (loaded && !isWithheld)
      place = {
        tab: selected,
        top: findWorldsBody(document)?.scrollTop ?? 0,
        index,
        worldId: cards[index]?.dataset.worldId,
        wasScrolledOn: isScrolledOn(cards[index]),
      };
    // A followed world replaces the marked one, and clearing the flag lets the focus scroll its
    // card into view.
    if (followed) Object.assign(place, { worldId: worldIdOf(followed), wasScrolledOn: false });
  }

  /**
   * While the list loads, a controller has only the button for a new world to stand on. The level screen may
   * have closed just now: its control keeps the focus until the browser's next frame.
   */
  const isFocusFree = () =>
    !isWorldModalShown(document) &&
    (document.activeElement === document.body ||
      Boolean(document.activeElement?.closest('#btn-create-world, #editor-screen')));

  /** A world that has gone, or is on another tab now, leaves its place to the next one, the last to a new one. */
  function findPlace(): HTMLElement | null {
    const cards = shownWorlds();
    const card = cards.find(({ dataset }) => dataset.worldId === place.worldId);
    if (card) return card;
    const createWorld = document.querySelector<HTMLElement>('#btn-create-world:not([hidden])');
    // No card was marked before, so the create button gets the place just if it carries the mark
    // itself.
    if (place.index < 0) return createWorld?.classList.contains(SELECTED_MARK) ? createWorld : null;
    // With index 4 and three cards left, the last card, index 2, is taken. With no cards the index
    // is -1, the lookup is undefined and the create button follows.
    return cards[Math.min(place.index, cards.length - 1)] ?? createWorld;
  }

  function returnToPlace(): void {
    const body = findWorldsBody(document);
    // The scroll position belongs to the tab it was noted on. On another tab it would point at
    // unrelated cards.
    if (body && selected === place.tab) body.scrollTop = place.top;
    const card = findPlace();
    const isFree = isFocusFree();
    // If the designer has moved to another control of this screen meanwhile, both focus and mark
    // stay there.
    if (!card || (!isFree && findWorldsScreen(document)?.contains(document.activeElement))) return;
    // Behind another screen, the mark waits for the way back.
    markSelected(card);
    // The focus brings the card into view, unless the designer was looking elsewhere.
    const preventScroll = place.wasScrolledOn && selected === place.tab;
    if (isFree && isMenuScreenInFront(document, 'worlds-open')) card.focus({ preventScroll });
  }

  // Run after each change of category, list or search. It also corrects the category to the mode:
  // the official one in campaign mode, and one of the tabs outside it.
  function sync(): void {
    const screen = findWorldsScreen(document);
    if (!screen) return;
    const campaignMode = deps.campaignMode();
    if (campaignMode) selected = 'campaign';
    else if (!selected || selected === 'campaign') selected = 'designing';
    showCategory(screen, { category: selected, campaignMode, loaded });
    // The search hands back the text that holds from now on, which may differ from the one passed
    // in.
    searchText = applyCardSearch(screen, {
      category: selected,
      loaded,
      text: searchText,
      // Looks the creator up by id among the loaded worlds, with an empty name for an unknown one.
      creatorOf: (id) => worlds.find((world) => worldIdOf(world) === id)?.creatorName ?? '',
    });
  }

  function clear(): void {
    worlds = [];
    campaignWorlds = [];
    // Forced and without giving back the focus, since the list under the dialog is going away.
    campaigns.close({ force: true, restoreFocus: false });
    campaigns.sync([], [], !deps.campaignMode());
  }

  function invalidate(): void {
    loaded = false;
    searchText = '';
    // Raised before the abort, so the request that fails because of it already counts as stale and
    // shows no error.
    generation += 1;
    request?.abort();
    request = null;
    clear();
  }

  // Hides the grids first, then lets `sync` bring back the one that holds the loading bar.
  function showLoading(key: WorldCategory): void {
    for (const category of WORLD_CATEGORIES) showGrid(category, false);
    selected = key;
    const grid = gridOf(key);
    if (grid) grid.innerHTML = LOADING_BAR_MARKUP;
    sync();
  }

  /** The pressed button goes with its message: the focus moves on to the first card, or to the next such button. */
  async function retryLoad(): Promise<void> {
    // Needs no catch, as a failed load ends in a message on the screen.
    await loadAndRender();
    const next = selected && gridOf(selected)?.querySelector<HTMLElement>('.world-card, .worlds-retry');
    // A focus that was moved elsewhere during the wait is left where it is.
    if (!next || !isFocusFree() || !isMenuScreenInFront(document, 'worlds-open')) return;
    markSelected(next);
    next.focus();
  }

  function showFailure(key: WorldCategory, error: unknown): void {
    // This code comes with a rejected request. The error that `loadAndRender` throws for a bad
    // response has no code and gets the general message.
    const noTicket = isRecord(error) && error.code === 'STEAM_AUTH_UNAVAILABLE';
    const messageKey = noTicket ? 'worlds.steamUnavailable' : 'worlds.errorLoad';
    const retry = buildElement(
      document,
      'button',
      {
        type: 'button',
        class: 'worlds-retry ed-btn primary',
        'data-worlds-retry': true,
        'data-i18n': 'worlds.retry',
      },
      translate('worlds.retry'),
    );
    retry.addEventListener('click', retryLoad);
    // The grid is shown directly, because `loaded` is still false after a failure.
    showGrid(key, true);
    gridOf(key)?.replaceChildren(
      buildElement(
        document,
        'div',
        { class: 'worlds-empty worlds-load-error', role: 'alert' },
        buildElement(document, 'span', { 'data-i18n': messageKey }, translate(messageKey)),
        retry,
      ),
    );
  }

  // Opens the fitting dialog for a refusal the designer can be told about. The load still fails
  // afterwards, so the list shows its error with the retry button beneath.
  function explainRefusal(answer: unknown, campaignMode: boolean): void {
    if (!isRecord(answer)) return;
    if (answer.code === 'EDITOR_STRIKES_BLOCKED') deps.showBlocked(answer);
    if (answer.code === 'EDITOR_TERMS_REQUIRED') {
      deps.applyTermsStatus(answer.editorTermsStatus);
      deps.showTermsDialog(campaignMode);
    }
  }

  function renderOfficialCampaign(list: WorldsList): void {
    // Without administrator rights, nothing of an earlier list may stay, so the lists are emptied
    // before the note is shown.
    if (!list.isAdmin) {
      clear();
      showNote('campaign', 'worlds.noPermission');
      return;
    }
    campaignWorlds = list.campaignWorlds;
    // Both names refer to one array here. Later changes replace the arrays rather than alter them.
    worlds = campaignWorlds;
    deps.renderWorldCards(worlds, 'worlds-campaign-grid', true);
  }

  function renderCategories(list: WorldsList): void {
    worlds = list.worlds;
    const worldsIn = (key: TabCategory) => worlds.filter((world) => categoryOf(world) === key);
    // Fills the grids of the tabs in one go, so changing tabs needs no request.
    for (const key of TAB_CATEGORIES) {
      if (worldsIn(key).length === 0) showNote(key, emptyTextKey(key));
      else deps.renderWorldCards(worldsIn(key), `worlds-${key}-grid`, false, { moderation: list.isAdmin });
    }
    // It may have been approved while its designer was inside.
    const left = list.ownWorlds.find((world) => worldIdOf(world) === place.worldId);
    // Follows the world to its new tab just when the designer would come back to an emptied one.
    // If other worlds remain there, the tab is kept.
    if (left && keptTab && keptTab === place.tab && worldsIn(keptTab).length === 0)
      keptTab = categoryOf(left);
    // Without a kept tab, the first one that has worlds is opened, or `designing` when there are
    // none at all.
    keptTab ??= TAB_CATEGORIES.find((key) => worldsIn(key).length > 0) ?? 'designing';
    // Replaces the grid that held the loading bar as the selected category.
    selected = keptTab;

    // One approved world earns the first achievement, two earn both. They are asked for again at
    // each load, with failures ignored.
    const approvedCount = list.ownWorlds.filter((world) => world.approved === true).length;
    if (approvedCount >= 1) aside(() => deps.awardAchievement('WORLD_CREATOR'));
    if (approvedCount >= 2) aside(() => deps.awardAchievement('WORLD_ARCHITECT'));
  }

  async function loadAndRender(followed?: EditorWorld): Promise<void> {
    // Set ahead of a possible postponement, which calls this method again with the same world.
    if (followed) keptTab = categoryOf(followed);
    const screen = findWorldsScreen(document);
    // A world that was stored late takes nothing from whoever writes a campaign by now.
    if (!screen || campaigns.postpone(() => loadAndRender(followed))) return;
    // A drag must end before its card is replaced.
    deps.endCardDrag();
    // Has to come before `invalidate`, which resets `loaded` and with it the permission to note a
    // place.
    notePlace(followed);
    invalidate();
    // Read after `invalidate` has raised it. Read earlier, this load would count as stale from the
    // start.
    const startedIn = generation;
    const campaignMode = deps.campaignMode();
    // Also true once the screen element has left the document, even if no newer load has begun.
    const stopped = () => startedIn !== generation || !screen.isConnected;
    sync();

    if (!deps.isSteamSessionActive() && !deps.isSignInUsable()) {
      // Dismissing the dialog ends the load quietly, with neither list nor error.
      const signedIn = await deps.openAuthModal();
      // The session is checked again after the dialog, since completing it doesn't by itself prove
      // a usable sign-in.
      if (stopped() || !signedIn || !deps.isSignInUsable()) return;
    }

    const loadingIn = campaignMode ? 'campaign' : 'designing';
    // Shown after the sign-in, so a dismissed dialog leaves no loading bar behind.
    showLoading(loadingIn);
    const ownRequest = new deps.AbortSource();
    request = ownRequest;
    try {
      const response = await deps.fetchWorlds(deps.apiUrl, { signal: ownRequest.signal });
      if (stopped()) return;
      // A body that isn't JSON becomes null and is reported as a failure below.
      const answer: unknown = await response.json().catch(() => null);
      if (stopped()) return;
      if (!response.ok) explainRefusal(answer, campaignMode);
      // Caught at the end of this method. A successful status with an unusable body takes the same
      // path.
      if (!response.ok || !isRecord(answer)) throw new Error(`worlds-list-${response.status}`);

      const list = readWorldsList(answer, deps.isAdminModeActive?.() ?? false);
      campaigns.sync(list.campaigns, list.ownWorlds, !campaignMode);
      if (campaignMode) renderOfficialCampaign(list);
      else renderCategories(list);
      document.getElementById('cw-campaign-row')?.classList.remove('visible');
      // Must precede `sync`, which passes it on to the tabs and the search.
      loaded = true;
      sync();
      // Comes last, as the cards must be in a visible grid before one of them can take the focus.
      returnToPlace();
    } catch (error) {
      if (!stopped()) showFailure(loadingIn, error);
    } finally {
      // A newer load may have put its own request here, and that one must stay abortable.
      if (request === ownRequest) request = null;
      // Runs after success and failure alike, but not for a stale load.
      if (!stopped()) aside(deps.refreshModerationBadge);
    }
  }

  return {
    loadAndRender,
    invalidate,
    clear,

    reword() {
      // The official worlds are drawn anew by `redrawCampaign` instead.
      if (deps.campaignMode()) return;
      const texts = { translate, localizedContentText: deps.worldName };
      for (const card of queryAll(document, WORLD_CARDS)) {
        const world = worlds.find((candidate) => worldIdOf(candidate) === card.dataset.worldId);
        if (world) rewordWorldCard(card, world, texts);
      }
      campaigns.reword();
      // The search runs again too, as the names it compares may have changed with the language.
      if (loaded) sync();
    },

    redrawCampaign() {
      // Redrawing replaces the cards, so the place is noted before and restored after.
      notePlace();
      deps.renderWorldCards(campaignWorlds, 'worlds-campaign-grid', true);
      sync();
      returnToPlace();
    },

    removeWorld(worldId) {
      // Cards hold their id as text, so a numeric id has to become a string before the comparison.
      const id = String(worldId);
      const stays = (world: EditorWorld) => worldIdOf(world) !== id;
      // Notes the index of the card before it goes, so its neighbour can inherit the mark.
      notePlace();
      worlds = worlds.filter(stays);
      campaignWorlds = campaignWorlds.filter(stays);
      for (const card of queryAll(document, WORLD_CARDS)) if (card.dataset.worldId === id) card.remove();
      for (const key of TAB_CATEGORIES) {
        // A tab that still has a card stays as it is. An empty one gets its note, unless a load is
        // running, whose loading bar would be replaced.
        if (gridOf(key)?.querySelector('.world-card')) continue;
        showGrid(key, false);
        if (loaded) showNote(key, emptyTextKey(key));
      }
      if (!loaded) return;
      sync();
      const heir = findPlace();
      // Just the mark moves. The focus isn't touched, as the world may be removed from a dialog.
      if (heir) markSelected(heir);
    },

    selectCategory(key) {
      const category = WORLD_CATEGORIES.find((known) => known === key);
      // Refuses unknown keys, the tab already open and changes while nothing is loaded.
      if (!loaded || !category || category === selected) return false;
      // The official category goes with campaign mode and the tabs with the other: `approved` is
      // refused in campaign mode, `campaign` outside it.
      if ((category === 'campaign') !== deps.campaignMode()) return false;
      selected = category;
      // A later reload comes back to this tab.
      if (category !== 'campaign') keptTab = category;
      scrollToTop();
      sync();
      deps.playAdvanceSound();
      return true;
    },

    setSearch(text) {
      searchText = text;
      sync();
      // The matches start at the top, so an old scroll position could leave them out of view.
      scrollToTop();
    },

    openCampaign: (campaign) => campaigns.open(campaign),
    closeCampaign() {
      // Fetched before the dialog closes, then run if it did close: the reload that was put off
      // while the campaign was being written.
      const loadList = campaigns.awaitedLoad();
      if (campaigns.close({ force: true, restoreFocus: false })) void loadList?.();
    },
    campaignBusy: () => campaigns.isBusy(),
    // Hands out the current array itself, which the next load replaces, so callers should ask
    // again rather than keep it.
    worlds: () => worlds,
    campaignWorlds: () => campaignWorlds,
  };
}
