/*
 * Runs the step where worlds are added to a campaign, ordered and removed. Clicks, drops and Alt
 * with an arrow key all end in transfer, which edits the shared selected array in place and then
 * redraws both lists and the summary. Catalogue pages come in through takePage, which files their
 * records by id and redraws as well. A redraw replaces the rows, so focus is noted and put back
 * around it, and corners for a slide are measured before it.
 */
import { MAX_CAMPAIGN_WORLDS, MIN_CAMPAIGN_WORLDS } from '../../rules/worlds/world-limits';
import { isConfirmKey } from '../../runtime/dialog-keys';
import { actionButton, closestOf, partOf, partsOf } from './elements';
import { createPickerFocus } from './picker-focus';
import { createRowSlides, type RowCorners } from './row-slides';
import type {
  CampaignDialogState,
  CampaignListSide,
  CampaignWorld,
  CataloguePage,
  EditorCampaignsDeps,
} from './types';
import { createCampaignWorldDrag } from './world-drag';
import { createCampaignWorldRows, rowAround, rowId } from './world-rows';
import { campaignWorldId, levelCountOf, matchingWorlds } from './world-summaries';

export interface CampaignWorldPickerDeps
  extends Omit<EditorCampaignsDeps, 'assetUrl' | 'openFile' | 'reload'> {
  /** Of the public worlds. */
  apiUrl: string;
  root: HTMLElement;
  /** The designer's own approved public worlds. */
  worlds: readonly CampaignWorld[];
  state: CampaignDialogState;
  /** After every redraw. */
  onChange(): void;
  /** One world too many was refused. */
  onLimit(): void;
}

/** The dialog's worlds step: what can be added on the left, the campaign's route on the right. */
export interface CampaignWorldPicker {
  /** 2 to 16 worlds are chosen, and all their records are there. */
  canContinue(): boolean;
  /** In campaign order, without those whose record is still missing. */
  selectedWorlds(): CampaignWorld[];
  /** True when the arrow key was taken. */
  navigate(key: string, target?: Element | null): boolean;
  handleKeydown(event: KeyboardEvent): boolean;
  /** Words everything anew in the current language. */
  reword(): void;
  /** True when the drag had begun to move. */
  cancelDrag(): boolean;
  release(): void;
}

/**
 * The own worlds are all at hand; this just sets how many more rows each step shows.
 */
const OWN_PAGE_SIZE = 25;
/** So few worlds need no search. */
const AT_A_GLANCE = 6;
const LOAD_AHEAD_PX = 160;

export function createCampaignWorldPicker(deps: CampaignWorldPickerDeps): CampaignWorldPicker {
  const { document, root, state, translate, worlds: ownWorlds } = deps;
  const { selected, signal } = state;
  const availableList = partOf(root, '#campaign-available-worlds');
  const chosenList = partOf(root, '#campaign-selected-worlds');
  const search = partOf<HTMLInputElement>(root, '#campaign-world-search');
  const tabs = partsOf(root, '[data-world-source]');

  // Records by id, from the own worlds at first and from the catalogue later. A chosen id without
  // an entry is still unresolved.
  const known = new Map(ownWorlds.map((world) => [campaignWorldId(world), world]));
  const isChosen = (world: CampaignWorld) => selected.includes(campaignWorldId(world));
  let source: 'community' | 'own' = 'community';
  let ownLimit = OWN_PAGE_SIZE;
  // Kept from the last page without a query; otherwise a search with few hits would hide the field
  // it was typed in.
  let offersCommunitySearch = false;
  // Starts as busy, so the left list counts as loading before the first page arrives.
  let page: CataloguePage = { worlds: [], busy: true, hasMore: true, error: null, query: '' };

  const rows = createCampaignWorldRows(deps);
  const focus = createPickerFocus(root, state);
  const slides = createRowSlides(chosenList, deps.clientToBodyPoint);
  const drag = createCampaignWorldDrag({ ...deps, isBusy: () => state.busy, drop: transfer });
  // The client must not call onChange before it has been returned, since takePage reads catalogue
  // and the constants below.
  const catalogue = deps.createPublicWorldsClient({
    fetch: deps.fetchWorlds,
    apiUrl: deps.apiUrl,
    signal,
    seed: ownWorlds.filter(isChosen),
    onChange: takePage,
  });

  // An id without a record yields an empty array, which flatMap drops.
  const selectedWorlds = () => selected.flatMap((id) => known.get(id) ?? []);
  // With three ids chosen and one unresolved, selectedWorlds gives two worlds, but this stays
  // false until the third is known.
  const canContinue = () =>
    selected.length >= MIN_CAMPAIGN_WORLDS &&
    selected.length <= MAX_CAMPAIGN_WORLDS &&
    selected.every((id) => known.has(id));

  function takePage(snapshot: CataloguePage): void {
    page = snapshot;
    if (!page.query) offersCommunitySearch = page.worlds.length > AT_A_GLANCE || (page.hasMore && !page.busy);
    for (const world of page.worlds) known.set(campaignWorldId(world), world);
    // A chosen world need not be on the current page, so each is also asked for by id.
    for (const id of selected) {
      const world = catalogue.get(id);
      if (world) known.set(id, world);
    }
    render();
  }

  // Community pages arrive already searched, while the own worlds are filtered here by the field's
  // text. Chosen worlds are left out in both cases, and hasMore for the own list is judged after
  // that filtering.
  function offer() {
    if (source === 'community') {
      const worlds = page.worlds.filter((world) => !isChosen(world));
      return { worlds, hasMore: page.hasMore, busy: page.busy, failed: Boolean(page.error) };
    }
    const matches = matchingWorlds(ownWorlds, search.value).filter((world) => !isChosen(world));
    return {
      worlds: matches.slice(0, ownLimit),
      hasMore: matches.length > ownLimit,
      busy: false,
      failed: false,
    };
  }

  function fill(list: HTMLElement, children: HTMLElement[]): void {
    // Replacing the children can reset the scroll position, so it is read before and set again
    // after.
    const { scrollTop } = list;
    list.replaceChildren(...children);
    list.scrollTop = scrollTop;
  }

  function renderLists(): void {
    // The end of the list is told separately whether the source has worlds at all, counted before
    // chosen ones are removed. An empty list can thus mean no worlds, no match or all chosen.
    const { worlds, ...listState } = offer();
    fill(availableList, [
      ...worlds.map((world) => rows.row(campaignWorldId(world), world, selected)),
      ...rows.availableEnd({
        ...listState,
        isEmpty: !worlds.length,
        hasWorlds: (source === 'own' ? ownWorlds : page.worlds).length > 0,
        isSearching: search.value.trim() !== '',
      }),
    ]);
    fill(
      chosenList,
      selected.length ? selected.map((id) => rows.row(id, known.get(id), selected)) : [rows.emptyRoute()],
    );
  }

  function renderSummary(): void {
    const count = String(selected.length);
    const isOne = selected.length === 1;
    // Unresolved worlds count towards the number of worlds but add no levels until their record
    // arrives.
    const levels = selectedWorlds().reduce((sum, world) => sum + levelCountOf(world), 0);
    const badge = partOf(root, '[data-count="selected"]');
    badge.textContent = count;
    badge.setAttribute(
      'aria-label',
      translate(isOne ? 'campaigns.worldCountOne' : 'campaigns.worldCount').replace('{n}', count),
    );
    partOf(root, '[data-summary]').textContent = translate(
      isOne ? 'campaigns.selectionSummaryOne' : 'campaigns.selectionSummary',
    )
      .replace('{n}', count)
      .replace('{levels}', String(levels));
    partOf(root, '.campaign-route-icons').replaceChildren(...selected.map((id) => rows.map(known.get(id))));
    // Too few or too many worlds hold the button back on this step alone; a running save does so
    // on each step.
    actionButton(root, 'next').disabled = state.busy || (state.step === 'worlds' && !canContinue());
  }

  // The order matters: slides belong to the old rows and are stopped first, the focus is noted
  // while those rows exist, and it returns once the new ones are in place.
  function draw(focusId?: string): void {
    slides.cancel();
    const restoreFocus = focus.note();
    const offersSearch = source === 'own' ? ownWorlds.length > AT_A_GLANCE : offersCommunitySearch;
    partOf(root, '.campaign-search').hidden = search.hidden = !offersSearch;
    renderLists();
    renderSummary();
    restoreFocus(focusId);
  }

  function render(focusId?: string, positions?: RowCorners): void {
    draw(focusId);
    // Slides need the new rows laid out, so they start after the draw.
    if (positions) slides.slideFrom(positions);
    deps.onChange();
  }

  // The index counts the list without the moved world, because the id is taken out before it is
  // put in. In A, B, C, moving A to index 1 leaves B, C and then gives B, A, C. Without an index
  // the world goes to the end.
  function transfer(id: string, side: CampaignListSide, index = selected.length): void {
    const from = selected.indexOf(id);
    const keeps = side === 'selected';
    // An unresolved world can be removed but not added or moved.
    if (state.busy || (keeps && !known.has(id))) return;
    // Just a newcomer is refused at the limit; a full list can still be reordered.
    if (keeps && from < 0 && selected.length >= MAX_CAMPAIGN_WORLDS) {
      deps.onLimit();
      return;
    }
    if (from >= 0) selected.splice(from, 1);
    // An index of -1, from moving the first world up, becomes 0, and one past the end simply
    // appends. Both leave the order as it was.
    if (keeps) selected.splice(Math.max(0, index), 0, id);
    const isReordered = keeps && from >= 0 && selected.indexOf(id) !== from;
    // The corners are measured here, as the argument is evaluated, while the old rows are still on
    // the page.
    render(id, isReordered ? slides.corners() : undefined);
  }

  const shift = (id: string, places: number) => transfer(id, 'selected', selected.indexOf(id) + places);

  function loadMore(): void {
    if (source === 'community') catalogue.loadMore();
    else {
      ownLimit += OWN_PAGE_SIZE;
      render();
    }
  }

  function rewind(): void {
    // A scroll still running would carry the list away from the top again.
    focus.stopScrolls();
    availableList.scrollTop = 0;
    ownLimit = OWN_PAGE_SIZE;
  }

  function switchSource(tab: HTMLElement): void {
    source = tab.dataset.worldSource === 'own' ? 'own' : 'community';
    // The search field is hidden for so few own worlds, and leftover text would filter them with
    // nothing to show why.
    if (source === 'own' && ownWorlds.length <= AT_A_GLANCE) search.value = '';
    rewind();
    for (const other of tabs) other.setAttribute('aria-selected', String(other === tab));
    // Text typed or cleared under the own tab never reached the catalogue, so its query is brought
    // into line on return.
    if (source === 'community' && page.query !== search.value)
      catalogue.search(search.value, { immediate: true });
    render();
  }

  // One listener on the root serves the rows too, as they are replaced at each redraw. What is
  // left for the last branch is "add", which chooses the world, and the removal, which gives it
  // back.
  function onClick({ target }: Event): void {
    if (state.busy) return;
    const tab = closestOf(target, '[data-world-source]');
    const action = closestOf(target, '[data-world-action]')?.dataset.worldAction;
    const row = rowAround(target);
    if (tab) switchSource(tab);
    else if (action === 'more') loadMore();
    else if (row && (action === 'up' || action === 'down')) shift(rowId(row), action === 'up' ? -1 : 1);
    else if (row && action) transfer(rowId(row), action === 'add' ? 'selected' : 'available');
  }

  function onSearch(): void {
    rewind();
    if (source === 'community') catalogue.search(search.value);
    else render();
  }

  function onScroll(): void {
    const { scrollTop, scrollHeight, clientHeight } = availableList;
    // At a scroll height of 1000 and a visible height of 400, loading starts from scrollTop 440,
    // where 160 pixels remain. At the very top nothing loads, so a rewind doesn't ask for more.
    if (scrollTop <= 0 || scrollHeight - scrollTop - clientHeight > LOAD_AHEAD_PX) return;
    const { hasMore, busy, failed } = offer();
    // After a failure, scrolling asks no further; a click on the "more" control doesn't pass
    // through this check.
    if (hasMore && !busy && !failed) loadMore();
  }

  root.addEventListener('click', onClick, { signal });
  search.addEventListener('input', onSearch, { signal });
  availableList.addEventListener('scroll', onScroll, { signal, passive: true });
  // Draws once before the catalogue is asked, so the step has content while requests run.
  render();
  // A world that can't be loaded keeps showing its id, and can be removed.
  catalogue.ensure([...selected]).catch(() => {});
  catalogue.loadMore();

  return {
    canContinue,
    selectedWorlds,
    navigate: focus.navigate,
    // Calls draw rather than render, since no choice has changed and onChange need not hear of it.
    reword: () => draw(),
    cancelDrag: drag.cancel,

    handleKeydown(event) {
      // The check for an unseen focus comes first so that any key clears that mark. A confirm key
      // is then swallowed, as it also is while a row is being carried.
      const { key, altKey, target } = event;
      // After a drop, it might take the world out again.
      if ((focus.isNewToKeys() || drag.isCarrying()) && isConfirmKey(event)) return true;
      const from = closestOf(target, '.campaign-dialog *') ?? document.activeElement;
      if (!altKey) return focus.navigate(key, from);
      const row = rowAround(from);
      // Alt with an arrow reorders chosen rows only; a row in the left list has no place to shift
      // from.
      if (!row || state.busy || !selected.includes(rowId(row))) return false;
      if (key !== 'ArrowUp' && key !== 'ArrowDown') return false;
      shift(rowId(row), key === 'ArrowUp' ? -1 : 1);
      return true;
    },

    // The picker's own click, input and scroll listeners aren't removed here; they end with the
    // signal of the dialog's state.
    release() {
      focus.stopScrolls();
      catalogue.release();
      drag.release();
      slides.cancel();
    },
  };
}
