// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { all, type Backend, find, openCatalog, press, texts, until, world } from './worlds.fixture';

/**
 * Ids count from zero: worlds(3) gives w0, w1 and w2.
 */
const worlds = (count: number) => Array.from({ length: count }, (_, index) => world(`w${index}`));
/**
 * Fails just the requests that carry the given query parameter and lets others through. A test
 * ends the outage by putting an empty function in its place.
 */
const failing = (parameter: string) => (url: URL) => {
  if (url.searchParams.has(parameter)) throw new Error('down');
};
const selected = () => find('.online-world-card.kb-selected')?.dataset.worldId;

/**
 * Opens the page of the only world by key. It waits for a practice button and for a difficulty
 * separately, so that tests start with both on the page.
 */
async function openPage() {
  const visit = openCatalog({ worlds: worlds(1) });
  await until('.assets-ready');
  press('Enter');
  await until('.online-level-practice');
  await until('.diff-extreme');
  return visit;
}

test("a stranger's texts and colour reach the card and the page as text only", async () => {
  // Would close a double-quoted attribute and its tag and then add an element. Looking for #trap
  // thus covers text placed inside attributes as well as between tags.
  const trap = '"><b id="trap">';
  openCatalog({
    worlds: [
      world('w0', {
        name: trap,
        description: trap,
        creatorName: 'Ana María López',
        creatorCountry: 'es',
        accent: 'red;x',
      }),
    ],
  });
  const card = await until('.assets-ready');
  // The accent 'red;x' is no usable colour and must not reach the style; the card has this one
  // instead.
  expect(card.style.getPropertyValue('--wc-ui')).toBe('182,125,251');
  // The initials come from the first two names, while only the first name is written out. The
  // world's name must come back character for character, which shows that it was neither cut nor
  // read as markup.
  expect(texts('.owc-creator > *, .owc-name, .owc-rating > *')).toEqual([
    'AM',
    'Ana',
    '🇪🇸',
    trap,
    '👍 67%',
    '(11)',
  ]);
  card.click();
  await until('.online-detail');
  expect(texts('.online-detail-world, .online-detail-desc')).toEqual([trap, trap]);
  expect(all('#trap, .online-detail-card-slot button')).toEqual([]);
});

test('a failed page can be tried again, and no world gets two cards', async () => {
  // Pages of two, so w3 isn't on the first one and reaches the lists as a favourite. The failure
  // hits only the request for the next page.
  const backend = { worlds: worlds(4), pageSize: 2, favoriteIds: ['w3', 'w0'], before: failing('cursor') };
  const { screen } = openCatalog(backend);
  (await until('.online-load-more')).click();
  await vi.waitFor(() => expect(texts('.online-load-more')).toEqual(['worlds.retry']));
  backend.before = () => {};
  find('.online-load-more').click();
  await until('.online-load-more[hidden]');
  // The second page brings w3 again, yet it appears once in the grid and worldEntries holds four
  // worlds, not five.
  expect(texts('#online-explore-grid .owc-name')).toEqual(['w0', 'w1', 'w2', 'w3']);
  expect(texts('#online-favorites-grid .owc-name')).toEqual(['w3', 'w0']);
  expect(screen.worldEntries).toHaveLength(4);
});

// No request has a parameter called 'nothing', so the first case runs without failure and expects
// one save: the kept order, then the former one. In the second the lookup of saved ids fails, and
// no save may follow.
test.each([
  ['nothing', [[['w0'], ['gone', 'w0']]]],
  ['ids', []],
])('a favourite is dropped only when it is known to be gone (%s fails)', async (parameter, saves) => {
  const { favorites } = openCatalog({
    worlds: worlds(1),
    favoriteIds: ['gone', 'w0'],
    before: failing(parameter),
  });
  await until('.online-worlds-lists');
  expect(favorites.queueOrderSave.mock.calls).toEqual(saves);
});

test('a failing catalogue says so, and the keys try again and go on in the list', async () => {
  const backend: Backend = { worlds: worlds(1), before: failing('limit') };
  openCatalog(backend);
  expect((await until('.online-loading')).textContent).toBe('rankings.error');
  // Nothing else had the focus, so showFailure has put it on the retry button. That is why the
  // Enter below can press it.
  expect(document.activeElement).toBe(find('.online-load-more'));
  backend.before = () => {};
  press('Enter');
  await until('.assets-ready');
  expect(selected()).toBe('w0');
});

test('a world that cannot be had says so on its card; a late one does not replace a newer page', async () => {
  const backend = { worlds: worlds(2), before: failing('worldId') as (url: URL) => unknown };
  const { catalog, screen } = openCatalog(backend);
  const card = await until('.assets-ready');
  // The card also serves as the grid, since opening a world only needs that argument not to be
  // null.
  const open = (index: number) =>
    catalog._openOnlineDetail(
      card,
      all('.online-world-card')[index] ?? card,
      screen.worldEntries[index] ?? world(''),
    );
  await open(0);
  // The failed request leaves its message in the card's title and no page behind.
  expect([card.title, screen.detailState]).toEqual(['rankings.error', null]);
  backend.before = () => {};
  // Both requests are under way before either is answered. The second opening has raised the
  // counter, so the answer for w0 counts as overtaken in whichever order they arrive.
  await Promise.all([open(0), open(1)]);
  expect(texts('.online-detail-world')).toEqual(['w1']);
});

test('the keys lead through the grid, the search and the tabs', async () => {
  openCatalog({ worlds: worlds(5) });
  await until('.assets-ready');
  // The inner array presses the key first and reads the selection second; index 1 keeps the
  // latter.
  const walk = (...keys: string[]) => keys.map((key) => [press(key), selected()][1]);
  // The cards stand in three columns: w0 to w2 above, w3 and w4 below. Down from w1 leads to w4,
  // right from there has nowhere to go, and down from w2 finds no card beneath it, so both stay
  // put.
  expect(
    walk('ArrowLeft', 'ArrowRight', 'ArrowDown', 'ArrowRight', 'ArrowUp', 'ArrowRight', 'ArrowDown'),
  ).toEqual(['w0', 'w1', 'w4', 'w4', 'w1', 'w2', 'w2']);
  // Up from the top row leaves the cards, so none is selected while the search field has the
  // focus. The next Up goes on to the tabs.
  press('ArrowUp', 'Enter');
  expect([document.activeElement?.id, selected()]).toEqual(['online-search-input', undefined]);
  press('ArrowUp', 'ArrowLeft');
  expect(find('[aria-selected="true"]').id).toBe('online-recent-tab');
});

test('whoever comes back from a page finds its card marked, also when others stand before it now', async () => {
  const backend = { worlds: worlds(4), favoriteIds: ['w1', 'w2'] };
  const { screen } = openCatalog(backend);
  await until('.assets-ready');
  find('#online-favorites-tab').click();
  await until('#online-favorites-grid .assets-ready[data-world-id="w2"]');
  press('ArrowRight', 'Enter');
  await until('.online-detail');
  // On the return w2 is fourth instead of second. A selection kept by position would mark w0, one
  // kept by id still finds w2.
  backend.favoriteIds = ['w3', 'w0', 'w1', 'w2'];
  screen.closeDetail();
  await until('.online-worlds-lists');
  expect(selected()).toBe('w2');
});

test('a card comes all the way into view, while the next page arrives and after a visit to its own', async () => {
  const { screen } = openCatalog({ worlds: worlds(6), pageSize: 4 });
  await until('.assets-ready');
  const body = find('#online-body');
  // The test environment does no layout, so sizes are supplied: a view 500 high over a content of
  // 2000.
  const heights = { offsetHeight: 500, clientHeight: 500, scrollHeight: 2000 };
  for (const [name, value] of Object.entries(heights)) Object.defineProperty(body, name, { value });
  // A function, not an arrow, because it needs the element as this. Card w3 begins at 600 and is
  // 200 high, and its top moves up as the body scrolls.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const top = this.dataset.worldId === 'w3' ? 600 - body.scrollTop : 0;
    return new DOMRect(0, top, 300, this === body ? 500 : 200);
  });
  // The spy sits on a prototype shared by all elements, so it is removed even when the test fails.
  onTestFinished(() => void vi.restoreAllMocks());
  press('ArrowDown');
  find('.online-load-more').click();
  // The lower edge of w3 is at 800, which takes a scroll of 300 in a view of 500; 336 leaves
  // another 36 pixels below the card.
  const isInView = () => expect(body.scrollTop).toBe(336);
  await vi.waitFor(isInView);
  press('Enter');
  // Scrolling with the wheel on the page must not keep the card from being brought into view after
  // the return.
  (await until('.online-detail')).dispatchEvent(new Event('wheel', { bubbles: true }));
  screen.closeDetail();
  // The reload first puts the body back to the top; only then is the card scrolled to again.
  expect(body.scrollTop).toBe(0);
  await vi.waitFor(isInView);
});

test('Enter presses the button that Tab has reached, and neither opens nor starts a world', async () => {
  const { screen, worldLauncher, favorites } = openCatalog({ worlds: worlds(3), pageSize: 2 });
  await until('.assets-ready');
  const heart = find('.owc-favorite-btn');
  heart.focus();
  press('Enter');
  // The heart was toggled exactly once, and the selection is on its card.
  expect([favorites.toggle.mock.calls, selected()]).toEqual([[[heart]], 'w0']);
  find('.online-load-more').focus();
  press('Enter');
  // World w2 is on the second page, so its card proves that Enter pressed the button for more.
  (await until('.assets-ready[data-world-id="w2"]')).click();
  await until('.online-detail');
  find('#btn-online-volver').focus();
  press('Enter');
  // Enter on the back button ended the screen; had it gone to the page's selected action, a world
  // would have been started.
  expect([screen.active, worldLauncher.start.mock.calls]).toEqual([false, []]);
});

test("the page shows difficulties and the levels of the player's own scores; the keys skip a locked rating", async () => {
  const { screen } = await openPage();
  // One entry for each of three levels, while only two of them offer practice.
  expect(texts('.online-level-diff')).toEqual(['diff.extreme', 'diff.unrated', 'diff.unrated']);
  expect(all('.online-level-practice')).toHaveLength(2);
  // More presses than there are actions to pass, so the marking comes to rest at the last one that
  // can be reached, with the locked rating left out.
  press(...Array(6).fill('ArrowDown'));
  expect(find('.kb-selected')).toBe(find('.online-detail-favorite'));
  press('ArrowRight', 'ArrowDown');
  // Fresh figures arrive while a practice button has the focus; the button for level 2 must still
  // have it afterwards.
  await screen.detailState?.refreshStats?.();
  expect(document.activeElement).toBe(find('.is-practice-selected [data-practice-level="2"]'));
  press('ArrowLeft');
  expect(find('.kb-selected')).toBe(find('.online-detail-play'));
});

test('on the way back, no action of the page is marked; an arrow returns to the one that was', async () => {
  await openPage();
  press('ArrowDown');
  const action = find('.kb-selected');
  find('#btn-online-volver').focus();
  // The first value makes sure that an action had been marked at all; without it, the comparison
  // after the arrow could pass with nothing found.
  expect([action === null, all('.online-detail .kb-selected')]).toEqual([false, []]);
  press('ArrowDown');
  expect([document.activeElement, all('.online-detail .kb-selected')]).toEqual([action, [action]]);
});

test.each([
  ['pressed by key, out of sight', () => press('Enter')],
  ["clicked in the list's faded end", () => find('.is-practice-selected .online-level-practice').click()],
])('a practice button that is %s is brought into sight before its popover opens', async (_how, act) => {
  await openPage();
  press('ArrowRight', 'ArrowDown');
  const popovers: unknown[] = [];
  const noteWhenShown = () => void popovers.push(find('.online-practice-popover'));
  const button = find('.is-practice-selected .online-level-practice');
  // Notes at the moment of scrolling whether a popover exists. The second note follows after the
  // act, so the expected pair is none, then one. Without any scrolling the list would hold a
  // single entry.
  vi.spyOn(button, 'scrollIntoView').mockImplementation(noteWhenShown);
  act();
  noteWhenShown();
  expect(popovers).toEqual([null, expect.any(HTMLElement)]);
});

test('nothing of a practice lies over what comes before the page, also when it ends a choice of upgrades', async () => {
  const { showPracticeUpgrades: picker, cancelPracticeUpgrades, screen } = await openPage();
  // Before giving way, the popover must be open unless the choice of upgrades has already taken
  // its place. The timeout lets pending promises finish, so a popover that reopens late would be
  // caught.
  const giveWay = async () => {
    expect(find('.online-practice-popover') === null).toBe(picker.mock.calls.length > 0);
    screen.detailState?.giveWay?.();
    await new Promise((done) => setTimeout(done));
    return find('.online-practice-popover');
  };
  find('[data-practice-level="2"]').click();
  expect(await giveWay()).toBeNull();

  // The choice stays open until it is cancelled, and then answers null. That is also the answer
  // which normally reopens the popover, and here it must not.
  picker.mockImplementation(
    () => new Promise((choose) => cancelPracticeUpgrades.mockImplementation(() => choose(null))),
  );
  find('[data-practice-level="2"]').click();
  // Tab moves on to the start with upgrades, and Enter calls the picker.
  press('Tab', 'Enter');
  expect(await giveWay()).toBeNull();
});

test('practice with upgrades: a cancel reopens the popover, a choice is played and remembered, closing cancels', async () => {
  const { showPracticeUpgrades: picker, cancelPracticeUpgrades, worldLauncher, screen } = await openPage();
  // Three answers in turn: a cancel, the choice of x, and y for the picker that is open when the
  // page closes.
  picker.mockResolvedValueOnce(null).mockResolvedValueOnce(['x']).mockResolvedValueOnce(['y']);
  press('ArrowRight', 'ArrowDown', 'Enter', 'Tab', 'Enter');
  // After the cancel the popover is back with the upgrades option still selected, so a single
  // Enter asks the picker again.
  await until('.online-practice-popover [data-practice-start-upgrades].is-selected');
  press('Enter');
  await vi.waitUntil(() => worldLauncher.start.mock.calls.length);
  expect(worldLauncher.start.mock.calls[0]?.slice(1)).toEqual([
    'w0',
    2,
    { practice: true, practiceCards: ['x'] },
  ]);

  find('[data-practice-level="2"]').click();
  // No Tab is needed this time, because the option used last is selected from the start; the
  // picker also begins with the earlier choice.
  press('Enter');
  expect(picker.mock.lastCall?.[1]?.initialSelectedIds).toEqual(['x']);
  // Closes before the third answer has been taken up, so y arrives for a page that is gone and
  // must not start a second run.
  screen.closeDetail();
  await until('.online-worlds-lists');
  expect(cancelPracticeUpgrades).toHaveBeenCalledOnce();
  expect(worldLauncher.start).toHaveBeenCalledOnce();
  expect(find('.online-practice-popover')).toBeNull();
});

test('after a search and a visit to what it found, the list begins with the newest worlds again', async () => {
  const shown = () => texts('#online-explore-grid .owc-name');
  const names = ['new', 'newer sea', 'old', 'older sea'];
  // Pages of two: the whole list begins with 'new' and 'newer sea', the search for 'sea' with
  // 'newer sea' and 'older sea'.
  const { screen } = openCatalog({ worlds: names.map((name) => world(name, { name })), pageSize: 2 });
  await until('.assets-ready');
  const input = document.querySelector<HTMLInputElement>('#online-search-input')!;
  input.value = 'sea';
  input.dispatchEvent(new Event('input'));
  // This world isn't on the first page of the whole list, so its card shows that the search has
  // taken effect.
  (await until('#online-explore-grid .assets-ready[data-world-id="older sea"]')).click();
  await until('.online-detail');
  screen.closeDetail();
  await until('#online-explore-grid .assets-ready');
  // The text still stands in the field, and the reload after the visit searches by it again.
  expect(shown()).toEqual(['newer sea', 'older sea']);
  find('.online-search-clear').click();
  await vi.waitFor(() => expect(shown()).toEqual(['new', 'newer sea']));
  // The first arrow lands on the first card, not on a place remembered from the search.
  press('ArrowDown');
  expect(selected()).toBe('new');
});

test('a page that was asked for as the search was cleared still opens', async () => {
  // Pages of one, so that the search shows 'sea' first and 'seal' only after a request for more.
  const backend: Backend = { worlds: [world('new'), world('sea'), world('seal')], pageSize: 1 };
  openCatalog(backend);
  await until('.assets-ready');
  const input = document.querySelector<HTMLInputElement>('#online-search-input')!;
  input.value = 'sea';
  input.dispatchEvent(new Event('input'));
  const card = await until('#online-explore-grid .assets-ready[data-world-id="sea"]');
  find('.online-load-more').click();
  await until('[data-world-id="seal"]');
  let answer = () => {};
  // The executor runs at once, so answer is already the real resolve when it is called below.
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Holds back only the request for a single world; others get false and go on, so the list can
  // change meanwhile.
  backend.before = (url) => url.searchParams.has('worldId') && held;
  find('.online-search-clear').click();
  card.click();
  // The disappearance of 'seal' shows that the cleared search has replaced the results while the
  // world is still awaited.
  await vi.waitUntil(() => !find('[data-world-id="seal"]'));
  // Only now does completeWorld get its answer. It gives up when its card has left the document,
  // so the clicked card has to survive the change of the list.
  answer();
  await until('.online-detail');
});
