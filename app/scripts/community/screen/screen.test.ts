// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { type CommunityScreenControllerDeps, createCommunityScreenController } from './screen-controller';
import { mountCommunityView, releaseCommunityView } from './screen-view';
import { createCommunitySearch } from './search';

/**
 * The cast hides a possible null, which some tests expect on purpose.
 */
const find = (selector: string) => document.querySelector(selector) as HTMLInputElement;
const nothing = () => {};
/**
 * Only the campaigns start out busy, as a list whose cards are still to come.
 */
const LISTS = `
<section id="online-explore-section"><div id="online-explore-grid"></div></section>
<section id="online-campaigns-section" aria-busy="true"><div id="online-campaigns-grid"></div></section>
<section id="online-favorites-section"><div class="online-content-group"><div id="online-favorites-grid"></div></div></section>
<p id="online-search-empty"></p>`;

/**
 * Each card carries "Ana" in its search text besides its id, so a search for "ana" matches them
 * all.
 */
function card(id: string): HTMLElement {
  const element = Object.assign(document.createElement('div'), { className: 'online-world-card' });
  Object.assign(element.dataset, { worldId: id, searchText: `${id} Ana` });
  return element;
}

/**
 * A card also counts as hidden when its group or its section is, so only the chosen category's
 * cards are returned.
 */
const shown = () =>
  [...document.querySelectorAll<HTMLElement>('.online-world-card')]
    .filter((element) => !element.closest('[hidden]'))
    .map(({ dataset }) => dataset.worldId);

/**
 * Setting a value from a script fires no event, so the input event is sent by hand.
 */
function type(text: string): void {
  find('input').value = text;
  find('input').dispatchEvent(new Event('input'));
}

/**
 * Joins the real controller, view and search, with stubs for the rest. `favoriteOrder` and
 * `reader` are read anew at each call, so a test changes them in place.
 */
function openScreen(favoriteOrder: string[] = [], reader = { sub: 'ana', language: 'en' }) {
  document.body.innerHTML = '<div id="start-screen"></div>';
  const [onSearchChange, setSelection] = [vi.fn(), vi.fn()];
  const search = createCommunitySearch({
    document,
    translate: (key) => key,
    setSelection,
    keepSelection: nothing,
    favoriteOrder: () => favoriteOrder,
    createFavoriteCard: card,
    // `screen` is declared further down. This works because the search first asks for the signal
    // when the screen opens.
    viewSignal: () => screen.viewSignal,
    remoteAvailable: () => true,
    hasMore: () => false,
    arrangeCampaigns: nothing,
    onCategoryChange: nothing,
    onSearchChange,
  });
  const loadWorlds = vi.fn((): void => {
    // Binding comes before the lists, as on a first load. On a reload it finds the same input and
    // signal and leaves the text alone.
    search.bindOnlineWorldSearch();
    find('#online-body').innerHTML = LISTS;
    find('#online-explore-grid').append(card('Café'), card('Sea'));
    search.arrangeOnlineWorldCards();
  });
  const navigation = { detailActionIndex: 0, mount: nothing, release: nothing };
  const screen = createCommunityScreenController({
    document,
    mountView: mountCommunityView,
    releaseView: releaseCommunityView,
    navigation,
    favoriteDrag: { cancelActive: nothing },
    favorites: { refresh: nothing, release: nothing },
    // The language is part of each word, so changing it changes the word that the controller
    // compares. The search above gets bare keys instead.
    translate: (key) => `${key} ${reader.language}`,
    user: () => reader as ReturnType<CommunityScreenControllerDeps['user']>,
    isOnlineAvailable: () => true,
    idleMs: () => 5000,
    stopAttractor: nothing,
    scheduleAttractor: nothing,
    attractorTick: nothing,
    applyI18n: nothing,
    releaseSplashPrompt: nothing,
    closeInventory: nothing,
    alignBack: nothing,
    onClose: nothing,
    loadWorlds,
  });
  screen.open();
  return { screen, search, navigation, loadWorlds, onSearchChange, setSelection };
}

afterEach(() => vi.useRealTimers());

test('what is shown follows the language, and a page also its player', () => {
  const reader = { sub: 'ana', language: 'en' };
  const { screen, loadWorlds } = openScreen([], reader);
  const [redraw, refreshStats] = [vi.fn(), vi.fn()];
  // Returns the running totals of list loads, page redraws and figure refreshes. Opening has
  // already loaded the lists once, hence the 1 at the start.
  const change = (news: object) => {
    Object.assign(reader, news);
    screen.refreshReader();
    return [loadWorlds, redraw, refreshStats].map(({ mock }) => mock.calls.length);
  };
  expect(change({})).toEqual([1, 0, 0]);
  expect(change({ language: 'es' })).toEqual([2, 0, 0]);
  screen.detailState = { worldId: 'sea', redraw, refreshStats };
  // With a page open, a new language redraws the page and leaves the lists alone. A new player
  // alone then refreshes only its figures.
  expect(change({ language: 'en' })).toEqual([2, 1, 0]);
  expect(change({ sub: 'ben' })).toEqual([2, 1, 1]);
  screen.close();
  expect(change({ sub: 'ana', language: 'es' })).toEqual([2, 1, 1]);
});

test('a page keeps its selected action in another language', () => {
  const reader = { sub: 'ana', language: 'en' };
  const { screen, navigation } = openScreen([], reader);
  // Like a page that draws itself anew by closing first. Closing sets the selected action to 0, so
  // the 6 survives only because the controller puts it back.
  const show = () => {
    screen.closeDetail({ restore: false });
    screen.detailState = { worldId: 'sea', redraw: show };
  };
  show();
  navigation.detailActionIndex = 6;
  reader.language = 'es';
  screen.refreshReader();
  expect(navigation.detailActionIndex).toBe(6);
});

test('the hint leads back one step at a time: to the campaign, to the lists, out', () => {
  const { screen, loadWorlds } = openScreen();
  // Taken now, since the controller gives no signal once it is closed.
  const signal = screen.viewSignal;
  // The campaign has no way back of its own, so the second click loads the lists, and the third
  // finds no page and closes the screen.
  const returnToDetail = () => Object.assign(screen, { detailState: { worldId: 'campaign' } });
  screen.detailState = { worldId: 'world', returnToDetail };
  const steps = [1, 2, 3].map(() => {
    find('.rankings-esc-hint').click();
    return [screen.detailState?.worldId, loadWorlds.mock.calls.length, signal?.aborted];
  });
  expect(steps).toEqual([
    ['campaign', 1, false],
    [undefined, 2, false],
    [undefined, 2, true],
  ]);
  expect(find('.online-open')).toBeNull();
});

test('the markup goes after it has faded, unless the screen opens again first', () => {
  vi.useFakeTimers();
  const { screen } = openScreen();
  const section = find('#online-screen');
  screen.close();
  // One millisecond short of the removal. Had reopening not cancelled it, the 600 that follow
  // would take the section out.
  vi.advanceTimersByTime(599);
  screen.open();
  vi.advanceTimersByTime(600);
  expect(find('#online-screen')).toBe(section);
  screen.close();
  vi.advanceTimersByTime(600);
  expect(section.isConnected).toBe(false);
});

test('whoever leaves from one of its buttons has the keys in the menu at once', () => {
  const { screen } = openScreen();
  find('#btn-online-volver').focus();
  screen.close();
  // The button is still in the page, as its removal is pending, so the focus can only have left it
  // through the blur.
  expect([find('#btn-online-volver').isConnected, document.activeElement]).toEqual([true, document.body]);
});

test('the search text outlives a reload of the lists, but not a new opening', () => {
  const { screen, loadWorlds, onSearchChange } = openScreen();
  // Becomes the terms "ana" and "cafe", which may match in any order. "Café Ana" is compared as
  // "cafe ana" and has both, while "Sea Ana" lacks "cafe".
  type('ana CAFE');
  loadWorlds();
  expect([shown(), onSearchChange.mock.calls]).toEqual([['Café'], [['ana CAFE', 'explore']]]);
  type('none');
  expect(find('#online-search-empty.is-visible').textContent).toBe('community.searchEmpty');
  // The campaigns are still busy, so having no cards there doesn't count as an empty result.
  find('#online-campaigns-tab').click();
  expect(find('#online-search-empty.is-visible')).toBeNull();
  // The input is the same, but the signal is new, and that resets text and category.
  screen.open();
  expect(shown()).toEqual(['Café', 'Sea']);
});

test('whoever has scrolled down sees the results of a search from the first one on', () => {
  const { setSelection } = openScreen();
  const steps = [() => type('sea'), () => find('.online-search-clear').click()].map((act) => {
    find('#online-body').scrollTop = 900;
    // Each step then holds only its own call.
    setSelection.mockClear();
    act();
    return [find('#online-body').scrollTop, setSelection.mock.calls];
  });
  const fromTheTop = [0, [[0, { scroll: false }]]];
  expect(steps).toEqual([fromTheTop, fromTheTop]);
});

test("the campaigns' search text waits for their cards to come back", () => {
  const { search, loadWorlds, onSearchChange } = openScreen();
  const showCampaigns = (ids: string) => {
    find('#online-campaigns-grid').append(...[...ids].map(card));
    find('#online-campaigns-section').ariaBusy = 'false';
    search.applyOnlineWorldSearch();
  };
  search.setCategory('campaigns');
  // Seven cards are one more than the six that go without a search, so the box is offered.
  showCampaigns('1234567');
  type('3');
  // The campaigns are empty and busy again. The text is kept because cards are awaited, and it is
  // reported once they arrive, which is the one call expected below.
  loadWorlds();
  onSearchChange.mockClear();
  showCampaigns('1234567');
  expect([shown(), find('input').value, onSearchChange.mock.calls]).toEqual([
    ['3'],
    '3',
    [['3', 'campaigns']],
  ]);
});

// The text is typed among the worlds and carried over to the favourites. Six cards offer no
// search, so the text is dropped and all are shown; seven keep it and leave only "3".
test.each([
  ['123456', true, [...'123456']],
  ['1234567', false, ['3']],
])('the favourites %s are searched only when they are more than six', (ids, isHidden, cards) => {
  openScreen([...ids]);
  type('3');
  find('#online-favorites-tab').click();
  expect([find('.online-search').hidden, shown()]).toEqual([isHidden, cards]);
});

// From a, b, c to c, d, a: b is removed and d created. Normally the cards are put in the new
// order. During a drag a and c stay where they are, and d goes in at its index 1, which gives a,
// d, c.
test.each([
  ["follow the player's list", '', 'cda'],
  ['keep their order while the player drags one', 'world-sort-active', 'adc'],
])("the favourites' cards %s", (_, marks, cards) => {
  const order = [...'abc'];
  const { search } = openScreen(order);
  search.setCategory('favorites');
  find('#online-favorites-grid').className = marks;
  // Changes the array in place, because the search holds a function that returns this very one.
  order.splice(0, 3, ...'cda');
  search.arrangeOnlineWorldCards();
  expect(shown()).toEqual([...cards]);
});
