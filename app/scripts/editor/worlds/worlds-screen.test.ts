// @vitest-environment happy-dom
import { describe, expect, it, vi } from 'vitest';
import { translateMountedDom } from '../../i18n/translate-mounted-dom';
import { autoScrollSpeed, createWorldCardDragController } from './card-drag';
import { createEditorDeleteDialogController } from './delete-dialog';
import { createEditorWorldsNavigation } from './navigation';
import { markSelected, queryAll, WORLD_CARDS } from './screen-marks';
import type { WorldsListAnswer } from './worlds-list';
import { openWorldsList, world } from './worlds-screen.fixture';

/**
 * A response body can be read once, so each call makes a new Response.
 */
const answering = (answer: WorldsListAnswer) => ({ fetchWorlds: async () => Response.json(answer) });
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;
/**
 * A card counts as shown when neither it nor an element around it is hidden, which leaves out the
 * cards of the other tabs.
 */
const shownCards = () => queryAll(document, WORLD_CARDS).filter((card) => !card.closest('[hidden]'));
const shownIds = () =>
  shownCards()
    .map((card) => card.dataset.worldId)
    .join('');
/**
 * One world for each letter: drafts('abc') gives the worlds a, b and c. Without isPublic they
 * belong to the designing tab.
 */
const drafts = (ids: string) => [...ids].map((id) => world(id));
/**
 * The callback is dropped, so work that waits for a frame does not run in these tests.
 */
const frames = { requestFrame: () => 1, cancelFrame: () => {} };
/**
 * Stands in for the fixture's client, which throws, in the tests that open a campaign.
 */
const createPublicWorldsClient = () => {
  const nothing = () => {};
  return { loadMore: nothing, search: nothing, ensure: async () => [], get: () => null, release: nothing };
};

/** Three cards of 100 × 100 to a row, wherever they stand in the grid at the moment. */
function layOut(): void {
  // The test DOM does no layout, so sizes and places are supplied here. The getters look up a
  // card's index anew at each reading: the fourth card, index 3, stands at left 0 and top 100, and
  // moves as soon as the drag reorders the DOM.
  const grid = find('#worlds-designing-grid');
  const size = (value: number) => ({ offsetWidth: { value }, offsetHeight: { value } });
  Object.defineProperties(grid, size(300)).getBoundingClientRect = () => new DOMRect(0, 0, 300, 300);
  for (const card of shownCards()) {
    const place = () => shownCards().indexOf(card);
    Object.defineProperties(card, {
      ...size(100),
      animate: { value: undefined },
      offsetLeft: { get: () => (place() % 3) * 100 },
      offsetTop: { get: () => Math.floor(place() / 3) * 100 },
    }).getBoundingClientRect = () => new DOMRect(card.offsetLeft, card.offsetTop, 100, 100);
  }
}

describe('the list of worlds', () => {
  it('opens on the first tab that has worlds, and keeps the tab when it empties', async () => {
    // A public world without approval is a pending one, so the designing tab is empty and the
    // screen opens on the pending tab.
    const screen = openWorldsList(document, answering({ worlds: [world('a', { isPublic: true })] }));
    await screen.loadAndRender();
    expect(shownIds()).toBe('a');
    expect(find('.world-review-badge').textContent).toBe('worlds.inReview');
    screen.removeWorld('a');
    expect(find('#worlds-pending-grid').textContent).toBe('worlds.emptyPending');
    // A section that is switched off gets display none, so the empty string shows that the grid
    // with its message is still visible.
    expect(find('#worlds-pending-grid').style.display).toBe('');
    // The language may come with the profile of a designer who has just signed in.
    translateMountedDom(document, (key) => `${key} in Spanish`);
    // The message has to keep its key in the DOM, or a later translation of the page could not
    // reach it.
    expect(find('#worlds-pending-grid').textContent).toBe('worlds.emptyPending in Spanish');
  });

  it('comes back to the chosen tab when one reload overtakes another, as after an approval', async () => {
    const screen = openWorldsList(
      document,
      answering({ worlds: [world('a'), world('b', { isPublic: true })] }),
    );
    await screen.loadAndRender();
    screen.selectCategory('pending');
    // The draft a would be shown if the overtaken load made the screen fall back to the first tab
    // with worlds.
    await Promise.all([screen.loadAndRender(), screen.loadAndRender()]);
    expect(shownIds()).toBe('b');
  });

  it.each([false, true])(
    'comes back to the world that was open, or to a new one (controller: %s)',
    async (pad) => {
      // Runs in the middle of a reload. With a controller, the navigation looks for a focus at
      // that moment and must not make the screen forget which card was marked.
      const fetchWorlds = async () => {
        if (pad) createNavigation().ensureGamepadFocus();
        // A browser scrolls back up what has been emptied.
        find('.editor-worlds-body').scrollTop = 0;
        return Response.json({ worlds: drafts('abc') });
      };
      const screen = openWorldsList(document, { fetchWorlds });
      await screen.loadAndRender();
      // The stubbed openWorld does nothing, so the click leaves the screen as it is on the way
      // into a level.
      find('[data-world-id="b"]').click();
      find('.editor-worlds-body').scrollTop = 400;
      await screen.loadAndRender();
      expect(document.activeElement).toBe(find('[data-world-id="b"]'));
      expect(find('.editor-worlds-body').scrollTop).toBe(400);
      // With the focus given up, the world handed to the reload decides: c gets the focus although
      // b was the last one marked.
      (document.activeElement as HTMLElement).blur();
      await screen.loadAndRender(world('c'));
      expect(document.activeElement).toBe(find('[data-world-id="c"]'));
    },
  );

  it.each([
    ['stays where the designer has scrolled to, past half of the marked card', -50, true],
    ['follows a marked card that was in view', 50, false],
  ])('%s', async (_, top, preventScroll) => {
    const screen = openWorldsList(document, answering({ worlds: drafts('ab') }));
    await screen.loadAndRender();
    // The body covers 0 to 500. With top -50 the card reaches from -50 to 50, so half of it is cut
    // off and the focus must not scroll; with top 50 it is wholly in view and the focus may scroll
    // along with it.
    find('.editor-worlds-body').getBoundingClientRect = () => new DOMRect(0, 0, 300, 500);
    const card = find('[data-world-id="a"]');
    card.getBoundingClientRect = () => new DOMRect(0, top, 100, 100);
    card.focus();
    // Spied on only now, so that the focus call above is not recorded. The spy sits on the shared
    // prototype and has to be restored.
    const focus = vi.spyOn(HTMLElement.prototype, 'focus');
    await screen.loadAndRender();
    expect(document.activeElement).toBe(find('[data-world-id="a"]'));
    expect(focus).toHaveBeenLastCalledWith({ preventScroll });
    focus.mockRestore();
  });

  it.each([
    ['deleted', 'b', 'abc', '[data-world-id="c"]'],
    ['deleted', 'c', 'abc', '[data-world-id="b"]'],
    ['deleted', 'a', 'a', '#btn-create-world'],
    ['moved to another tab', 'b', 'abc', '[data-world-id="c"]'],
  ])('goes on after a world that was %s (%s of %s) at %s', async (change, id, ids, heir) => {
    // The heir is the next card in the same tab, or the one before if the last card went: c
    // follows b, and b follows c. With no card left, the button for a new world takes the focus.
    let worlds = drafts(ids);
    const screen = openWorldsList(document, { fetchWorlds: async () => Response.json({ worlds }) });
    await screen.loadAndRender();
    find(`[data-world-id="${id}"]`).focus();
    // That happens on the level screen, or was done by somebody else.
    find(`[data-world-id="${id}"]`).blur();
    // Both cases take the world out of the answer. A moved one is added again as public, so it
    // turns up in the pending tab, while the focus stays with its old neighbours.
    worlds = worlds.filter(({ worldId }) => worldId !== id);
    if (change === 'deleted') screen.removeWorld(id);
    else worlds.push(world(id, { isPublic: true }));
    await screen.loadAndRender();
    expect(document.activeElement).toBe(find(heir));
  });

  it('follows the world that was open to its new tab when the old one is empty without it', async () => {
    // The same object goes into every answer, so setting approved on it below changes what the
    // next load receives.
    const open = world('a', { isPublic: true });
    const screen = openWorldsList(document, {
      fetchWorlds: async () => Response.json({ worlds: [open, world('b')] }),
    });
    await screen.loadAndRender();
    screen.selectCategory('pending');
    find('[data-world-id="a"]').focus();
    find('[data-world-id="a"]').blur();
    open.approved = true;
    await screen.loadAndRender();
    // Pending is empty after the approval. The screen goes to the approved tab with a, not to the
    // designing tab, where b would be the first world it could find.
    expect([shownIds(), document.activeElement]).toEqual(['a', find('[data-world-id="a"]')]);
  });

  it('comes back from a campaign to the campaigns, also when the designer has only drafts', async () => {
    // The campaign's worlds x and y are not among the designer's own, so the approved tab has no
    // world card and the draft would speak for the designing tab.
    const campaign = { campaignId: 'c', name: 'Saga', worldIds: ['x', 'y'] };
    const answer = answering({ worlds: drafts('a'), campaigns: [campaign] });
    const screen = openWorldsList(document, { ...answer, createPublicWorldsClient });
    await screen.loadAndRender();
    // The mark is put on the draft first, so that the click on the campaign has to move it even if
    // no focus follows.
    find('[data-world-id="a"]').focus();
    // Not every browser gives a pressed button the focus.
    find('[data-campaign-id="c"]').click();
    for (const action of ['delete', 'confirm-delete'])
      find(`#editor-campaign-dialog [data-action="${action}"]`).click();
    // The deletion and the reload after it are asynchronous, hence the wait.
    await vi.waitFor(() => expect(find('#worlds-approved-section').hidden).toBe(false));
  });

  it('takes the focus from a control of the level screen that has just closed', async () => {
    const screen = openWorldsList(document, answering({ worlds: drafts('ab') }));
    await screen.loadAndRender();
    find('[data-world-id="b"]').focus();
    document.body.insertAdjacentHTML('beforeend', '<section id="editor-screen"><button></button></section>');
    // This focus sits on an element that is still connected and outside the list, so the reload
    // cannot take it for granted that a missing focus means it may act.
    find('#editor-screen button').focus();
    await screen.loadAndRender();
    expect(document.activeElement).toBe(find('[data-world-id="b"]'));
  });

  it('keeps the chosen official world while the admin mode is off', async () => {
    let isAdminMode = true;
    const answer = answering({ isAdmin: true, campaignWorlds: drafts('abc') });
    const deps = { ...answer, campaignMode: () => true, isAdminModeActive: () => isAdminMode };
    const screen = openWorldsList(document, deps);
    await screen.loadAndRender();
    find('[data-world-id="b"]').focus();
    // The loop assigns to the outer variable, which isAdminModeActive reads at each call: one load
    // runs with the mode off, the next with it on again. The mark on b has to outlast the first.
    for (isAdminMode of [false, true]) await screen.loadAndRender();
    expect(document.activeElement).toBe(find('[data-world-id="b"]'));
  });

  it('shows an administrator each world once, for moderation, and counts only his own', async () => {
    const approved = { isPublic: true, approved: true };
    const [awardAchievement, openWorld, initDrag] = [vi.fn(), vi.fn(), vi.fn()];
    // World a comes in both lists of the answer, as the administrator's own and for moderation,
    // while b belongs to somebody else.
    const moderationWorlds = [world('a', approved), world('b', { ...approved, userId: 'ben' })];
    const answer = answering({ isAdmin: true, worlds: [world('a', approved)], moderationWorlds });
    const deps = { ...answer, awardAchievement, isAdminModeActive: () => true };
    await openWorldsList(document, deps, { openWorld, initDrag }).loadAndRender();
    expect(shownIds()).toBe('ab');
    shownCards()[1]?.click();
    // The second card is b. It opens under its owner's id, not the administrator's, and with the
    // right to write.
    expect(openWorld).toHaveBeenCalledWith('b', 'ben', null, { adminWrite: true });
    expect(initDrag).not.toHaveBeenCalled();
    // Comparing all the calls proves that there was a single award, although two approved worlds
    // are on the screen.
    expect(awardAchievement.mock.calls).toEqual([['WORLD_CREATOR']]);
  });

  it.each([true, false])('shows the official campaign only in administrator mode (%s)', async (admin) => {
    const [openWorld, initDrag] = [vi.fn(), vi.fn()];
    const answer = answering({ campaignWorlds: drafts('abc') });
    const deps = { ...answer, campaignMode: () => true, isAdminModeActive: () => admin };
    await openWorldsList(document, deps, { openWorld, initDrag }).loadAndRender();
    for (const card of queryAll(document, '.world-card')) card.click();
    // The third argument is the world's place in the campaign, counted from 1. Without the mode
    // there is no card that opens anything, so the list stays empty.
    expect(openWorld.mock.calls.map((call) => call[2])).toEqual(admin ? [1, 2, 3] : []);
    // Neither case allows dragging, and the button for a new world is hidden in both.
    expect([initDrag.mock.calls, find('#btn-create-world').hidden]).toEqual([[], true]);
    expect(find('#worlds-campaign-grid').lastChild?.textContent).toBe(
      admin ? 'Infernoworlds.gameFinale' : 'worlds.noPermission',
    );
  });

  it('keeps the chosen official world and the search when the campaign takes up another language', async () => {
    // Eight worlds are enough for the search to be on offer. The last has an id that differs from
    // its name, so the test can tell a match by name from one by id.
    const worlds = [...drafts('abcdefg'), world('h', { name: 'ab' })];
    const deps = { ...answering({ campaignWorlds: worlds }), campaignMode: () => true };
    const screen = openWorldsList(document, { ...deps, isAdminModeActive: () => true });
    await screen.loadAndRender();
    screen.setSearch('b');
    find('[data-world-id="h"]').focus();
    // On the way back from a level, only the mark is left.
    find('[data-world-id="h"]').blur();
    // The search for b matches the names b and ab at first. Renamed to z, the second world drops
    // out at the redraw, and h alone is left, now as the first card, with the mark still on it.
    screen.campaignWorlds()[1]!.name = 'z';
    screen.redrawCampaign();
    expect(shownIds()).toBe('h');
    expect(document.activeElement).toBe(shownCards()[0]);
  });

  it('takes names as text and refuses a strange accent', async () => {
    // Had the name been parsed as HTML, its text would be x alone. The accent carries a second CSS
    // declaration, and the card falls back to the default colour.
    const hostile = world('a', { name: '<b>x</b>', accent: 'red;top:0' });
    await openWorldsList(document, answering({ worlds: [hostile] })).loadAndRender();
    expect(find('.world-card-name').textContent).toBe('<b>x</b>');
    expect(find('.world-card').style.getPropertyValue('--wc')).toBe('160,80,255');
  });

  it('searches names and creators from seven cards on', async () => {
    // Six drafts and g make seven, the smallest number for which the search is offered.
    const worlds = [...drafts('abcdef'), world('g', { name: 'Café', creatorName: 'Zoë' })];
    const screen = openWorldsList(document, answering({ worlds }));
    await screen.loadAndRender();
    // Case, accents, extra spaces and the order of the words do not matter, and the words may be
    // spread over name and creator.
    screen.setSearch(' zoe  CAFE ');
    expect(shownIds()).toBe('g');
    // Every word has to match: cafe finds g, but ben stands nowhere.
    screen.setSearch('cafe ben');
    expect(find('.worlds-search-empty').hidden).toBe(false);
    // Six cards are left, so the search field goes away. Its text must stop filtering too, or the
    // remaining worlds would be out of reach.
    screen.removeWorld('g');
    expect([shownIds(), find('.worlds-search').hidden]).toEqual(['abcdef', true]);
  });

  it.each([
    [
      'the designer has left',
      'btn-create-campaign',
      () => find('#editor-campaign-dialog [data-action="back"]').click(),
    ],
    ['a match has closed', '', (screen: ReturnType<typeof openWorldsList>) => screen.closeCampaign()],
  ])(
    'shows a world that is stored late only once %s the campaign that is being written',
    async (_, focused, end) => {
      // Read at each fetch, so a later assignment acts as a world that the service has stored in
      // the meantime.
      let stored = 'a';
      const fetchWorlds = async () => Response.json({ worlds: drafts(stored) });
      const screen = openWorldsList(document, { fetchWorlds, createPublicWorldsClient });
      await screen.loadAndRender();
      screen.openCampaign();
      const dialog = find('#editor-campaign-dialog');
      stored = 'ab';
      await screen.loadAndRender();
      // The reload has finished, but drawing its result is put off as long as the dialog is open,
      // so b is not to be seen yet.
      expect([dialog.isConnected, shownIds()]).toEqual([true, 'a']);
      end(screen);
      await vi.waitFor(() => expect(shownIds()).toBe('ab'));
      expect([dialog.isConnected, document.activeElement?.id]).toEqual([false, focused]);
    },
  );

  it('drops the answer of a load that a newer one overtook', async () => {
    // Holds the resolvers in the order of the requests, so the test can answer them in the
    // opposite order. The second must exist as soon as both loads have been started.
    const waiting: ((response: Response) => void)[] = [];
    const fetchWorlds = () => new Promise<Response>((answer) => waiting.push(answer));
    const screen = openWorldsList(document, { fetchWorlds });
    const [first, second] = [screen.loadAndRender(), screen.loadAndRender()];
    waiting[1]?.(Response.json({ worlds: drafts('b') }));
    await second;
    // The older answer arrives last and must not replace b.
    waiting[0]?.(Response.json({ worlds: drafts('a') }));
    await first;
    expect(shownIds()).toBe('b');
  });

  it('asks for the terms when the service does, and offers another try', async () => {
    const showTermsDialog = vi.fn();
    // The answers come in this order: terms required, server error, and from the third call on a
    // list with one world.
    const fetchWorlds = vi
      .fn(async () => Response.json({ worlds: drafts('a') }))
      .mockResolvedValueOnce(Response.json({ code: 'EDITOR_TERMS_REQUIRED' }, { status: 403 }))
      .mockResolvedValueOnce(Response.json({}, { status: 500 }));
    const screen = openWorldsList(document, { fetchWorlds, showTermsDialog });
    await screen.loadAndRender();
    expect(showTermsDialog).toHaveBeenCalledWith(false);
    // No list has been loaded, so there is no tab to change to.
    expect(screen.selectCategory('pending')).toBe(false);
    find('#btn-create-world').focus();
    // One step down from the header leads to the retry button, which takes the place of the cards.
    createNavigation().moveWorldCardFocus(0, 1);
    const pressed = find('.worlds-retry');
    expect(document.activeElement).toBe(pressed);
    pressed.click();
    await vi.waitFor(() => expect(document.activeElement).toBe(find('.worlds-retry')));
    // The pressed button is gone, so the focus found above is on the one built after the second
    // failure.
    expect(pressed.isConnected).toBe(false);
    find('.worlds-retry').click();
    await vi.waitFor(() => expect(document.activeElement).toBe(find('.world-card[data-world-id="a"]')));
  });
});

describe('dragging a card', () => {
  // Presses the first card at x 50, its middle, moves it to toX and sends the event named by end.
  // Passing pointermove as end leaves the drag under way, for tests that go on from there.
  async function dragFirstCard(toX: number, end: string) {
    const [queueOrderSave, openWorld] = [vi.fn(), vi.fn()];
    const drag = createWorldCardDragController({
      document,
      window,
      ...frames,
      queueOrderSave,
      // Nothing is scaled here, so client and body coordinates are the same.
      rectToRenderedBodyRect: (rect) => rect,
      clientToRenderedBodyPoint: (x, y) => ({ x, y }),
    });
    const cards = { openWorld, initDrag: drag.bind };
    await openWorldsList(document, answering({ worlds: drafts('abc') }), cards).loadAndRender();
    layOut();
    const card = find('.world-card');
    const point = (type: string, clientX: number) =>
      card.dispatchEvent(new PointerEvent(type, { clientX, clientY: 50, bubbles: true }));
    point('pointerdown', 50);
    point('pointermove', toX);
    point(end, toX);
    // Only a pointer's click has a count.
    const click = (detail: number) =>
      card.dispatchEvent(new MouseEvent('click', { detail, bubbles: true, cancelable: true }));
    return { card, point, click, queueOrderSave, openWorld };
  }

  it.each([
    { toX: 56, end: 'pointerup', order: 'abc', saves: [], opens: 1 },
    { toX: 57, end: 'pointerup', order: 'abc', saves: [], opens: 0 },
    { toX: 250, end: 'pointerup', order: 'bca', saves: [[[...'bca'], [...'abc']]], opens: 0 },
    { toX: 250, end: 'pointercancel', order: 'abc', saves: [], opens: 0 },
  ])('to $toX, ended by $end', async ({ toX, end, order, saves, opens }) => {
    // A move of 6 pixels, from 50 to 56, still counts as a click; 7 make it a drag, whose click
    // opens nothing even if the order stays. At 250 the card is over the third column, so abc
    // becomes bca, and the save gets the new order and the old one. A cancelled drag restores abc
    // without saving.
    const { click, queueOrderSave, openWorld } = await dragFirstCard(toX, end);
    click(1);
    expect(shownIds()).toBe(order);
    expect(queueOrderSave.mock.calls).toEqual(saves);
    expect(openWorld).toHaveBeenCalledTimes(opens);
  });

  it('opens nothing by a key, and the way back only puts the card back', async () => {
    const { card, point, openWorld, queueOrderSave } = await dragFirstCard(250, 'pointermove');
    const press = (key: string) => {
      const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
      card.dispatchEvent(event);
      return event.defaultPrevented;
    };
    // Enter is swallowed during the drag, and Escape takes the card back to its first place.
    expect([press('Enter'), press('Escape'), shownIds()]).toEqual([true, true, 'abc']);
    // Letting go after Escape must not save anything, as the drag is already over.
    point('pointerup', 250);
    expect([openWorld, queueOrderSave].map(({ mock }) => mock.calls)).toEqual([[], []]);
    // With no drag left to end, Escape is passed on to whoever else listens.
    expect(press('Escape')).toBe(false);
  });

  it('does not swallow the next press when the drag gave no click', async () => {
    const { point, click, openWorld } = await dragFirstCard(250, 'pointerup');
    // The drag still expects a click to swallow. A new press has to clear that, or the honest
    // click after it would be lost.
    point('pointerdown', 250);
    point('pointerup', 250);
    click(1);
    expect(openWorld).toHaveBeenCalledOnce();
  });

  it('leaves the next key its press on the card', async () => {
    const { card, openWorld } = await dragFirstCard(250, 'pointerup');
    markSelected(card);
    // Opening by key sends no pointer press that could clear the swallowing first, so a key's
    // click has to be told apart from a pointer's.
    createNavigation().handleKeyboard(new KeyboardEvent('keydown', { key: 'Enter' }));
    expect(openWorld).toHaveBeenCalledOnce();
  });

  it('scrolls faster towards the edges', () => {
    const host = Object.defineProperty(document.createElement('div'), 'scrollHeight', { value: 2000 });
    host.getBoundingClientRect = () => new DOMRect(0, 0, 900, 600);
    // The host reaches from 0 to 600. At 96 and 504, both 96 pixels from an edge, the speed is
    // zero; at 10 it is negative, which means upwards, and at 900, below the host, it is 20.
    expect([10, 96, 504, 900].map((y) => autoScrollSpeed(host, y).toFixed(1)).join()).toBe(
      '-16.4,0.0,0.0,20.0',
    );
  });
});

/**
 * Each call gives a new controller, so what a test marks has to be found through the document and
 * not in an earlier controller. The tests above may use this constant because they run after the
 * module has been evaluated.
 */
const createNavigation = () =>
  createEditorWorldsNavigation({
    document,
    window,
    getComputedStyle,
    getCampaignMode: () => false,
    playAdvanceSound() {},
  });

// Seven cards, three to a row, make abc, def and g, and are enough for the search field to show.
// Down from b is therefore e, while c has nothing to its right. In the search field the left arrow
// belongs to the caret unless a controller sent it. The tabs wrap round, passing over the hidden
// campaign tab.
it.each([
  ['[data-world-id="b"]', 'ArrowDown', false, '[data-world-id="e"]'],
  ['[data-world-id="c"]', 'ArrowRight', false, '[data-world-id="c"]'],
  ['[data-world-id="c"]', 'ArrowUp', false, '#worlds-search-input'],
  ['#worlds-search-input', 'ArrowLeft', false, '#worlds-search-input'],
  ['#worlds-search-input', 'ArrowLeft', true, '#btn-create-campaign'],
  ['#btn-create-world', 'ArrowDown', false, '[data-world-id="a"]'],
  ['#worlds-pending-tab', 'ArrowRight', false, '#worlds-designing-tab'],
  ['#worlds-designing-tab', 'ArrowLeft', false, '#worlds-pending-tab'],
  // It takes no focus: who stands nowhere begins with the first card.
  ['.editor-worlds-body', 'ArrowLeft', false, '[data-world-id="a"]'],
])('from %s, %s (controller: %s) leads to %s', async (from, key, _qvGamepadSynthetic, to) => {
  await openWorldsList(document, answering({ worlds: drafts('abcdefg') })).loadAndRender();
  layOut();
  const navigation = createNavigation();
  find(from).focus();
  find(from).addEventListener('keydown', navigation.handleKeyboard);
  // The mark of a controller's key press is a property on the event itself, which the constructor
  // would not take over.
  find(from).dispatchEvent(Object.assign(new KeyboardEvent('keydown', { key }), { _qvGamepadSynthetic }));
  expect(document.activeElement).toBe(find(to));
});

it('opens the marked world by Enter after a click beside it, but not by a press that is meant for others', async () => {
  const openWorld = vi.fn();
  const screen = openWorldsList(document, answering({ worlds: drafts('ab') }), { openWorld });
  await screen.loadAndRender();
  find('[data-world-id="b"]').focus();
  find('[data-world-id="b"]').blur();
  const press = (repeat = false) =>
    createNavigation().handleKeyboard(new KeyboardEvent('keydown', { key: 'Enter', repeat }));
  // A held key repeats, and a repeat must not open the world.
  press(true);
  document.body.insertAdjacentHTML('beforeend', '<div id="auth-modal" class="active"></div>');
  // The open sign-in dialog owns this press, although the mark on b is still there.
  press();
  expect(openWorld).not.toHaveBeenCalled();
  find('#auth-modal').remove();
  press();
  expect(openWorld.mock.calls.map(([id]) => id)).toEqual(['b']);
});

it('steps sideways along the worlds, past the campaign that stands above and between them', async () => {
  const worlds = [...'ab'].map((id) => world(id, { isPublic: true, approved: true }));
  const campaigns = [{ campaignId: 'c', name: 'Saga', worldIds: ['a', 'b'] }];
  await openWorldsList(document, answering({ worlds, campaigns })).loadAndRender();
  // The campaign's middle is at x 250, between those of a at 100 and b at 400. Judged by sideways
  // distance alone it would be the nearest from either world, so the row has to count as well.
  const places = {
    '[data-campaign-id="c"]': [150, 0],
    '[data-world-id="a"]': [0, 200],
    '[data-world-id="b"]': [300, 200],
  };
  for (const [card, [left, top]] of Object.entries(places))
    find(card).getBoundingClientRect = () => new DOMRect(left, top, 200, 150);
  const navigation = createNavigation();
  find('[data-world-id="a"]').focus();
  navigation.moveWorldCardFocus(1, 0);
  expect(document.activeElement).toBe(find('[data-world-id="b"]'));
  navigation.moveWorldCardFocus(-1, 0);
  expect(document.activeElement).toBe(find('[data-world-id="a"]'));
});

it("brings a group's name into view with the first row of its cards", async () => {
  const worlds = [world('a', { isPublic: true, approved: true })];
  const campaigns = [{ campaignId: 'c', name: 'Saga', worldIds: ['a'] }];
  await openWorldsList(document, answering({ worlds, campaigns })).loadAndRender();
  const body = find('.editor-worlds-body');
  const size = { offsetHeight: { value: 500 }, clientHeight: { value: 500 }, scrollHeight: { value: 900 } };
  Object.defineProperties(body, size).getBoundingClientRect = () => new DOMRect(0, 0, 300, 500);
  // The rectangle is worked out from scrollTop at each reading, so it moves with the scrolling as
  // in a real layout.
  const place = (element: HTMLElement, top: number, height: number) => {
    element.getBoundingClientRect = () => new DOMRect(0, top - body.scrollTop, 300, height);
  };
  place(find('[data-worlds-heading]'), 300, 30);
  place(find('[data-world-id="a"]'), 340, 200);
  // The heading at 300 is now 20 pixels above the visible edge, while the card at 340 is in view.
  // Scrolling for the card alone would leave the heading cut off.
  body.scrollTop = 320;
  // The campaign's card is the first.
  createNavigation().focusWorldCard(1);
  // 264 leaves 36 pixels free above the heading.
  await vi.waitFor(() => expect(body.scrollTop).toBe(264));
});

it('leaves the arrows to the terms, which cannot be accepted unscrolled', () => {
  openWorldsList(document, {});
  document.body.insertAdjacentHTML('beforeend', '<div id="editor-terms-dialog" class="open"></div>');
  // Without cancelable, defaultPrevented would stay false whatever the handler did, and the test
  // would prove nothing.
  const arrow = new KeyboardEvent('keydown', { key: 'ArrowDown', cancelable: true });
  createNavigation().handleKeyboard(arrow);
  expect(arrow.defaultPrevented).toBe(false);
});

it('keeps the delete dialog locked during a deletion, and drops the result of an earlier one', () => {
  document.body.innerHTML = `<div id="editor-delete-level-dialog"><p id="editor-delete-dialog-body"></p>
    <button id="btn-delete-level-cancel"></button><button id="btn-delete-level-confirm"></button></div>`;
  const dialog = createEditorDeleteDialogController({
    document,
    ...frames,
    translate: String,
    ensureDialogs() {},
  });
  const confirmed = vi.fn();
  find('#btn-delete-level-confirm').addEventListener('click', confirmed);
  const press = (key: string) => dialog.handleKeydown(new KeyboardEvent('keydown', { key }));
  dialog.open({ world: { worldId: 'a' } });
  // These three presses together give one click on the confirm button. The Enter after
  // showDeleting must add none.
  for (const key of ['Enter', 'd', 'Enter']) press(key);
  const token = dialog.showDeleting();
  press('Enter');
  dialog.close();
  // The world is still pending after close, so closing has no effect while the deletion runs.
  expect([confirmed.mock.calls.length, dialog.pendingWorld()]).toEqual([1, { worldId: 'a' }]);

  // The token belongs to the running deletion, so its error is shown, and the focus goes to the
  // cancel button.
  dialog.showWorldError(token, 'campaigns.worldLocked');
  expect([find('p').textContent, document.activeElement?.id]).toEqual([
    'campaigns.worldLocked',
    'btn-delete-level-cancel',
  ]);
  dialog.open({ level: { worldId: 'a', levelId: 1 } });
  // Opening the dialog for a level has made the old token stale, so its late error must not
  // overwrite the new question.
  dialog.showWorldError(token);
  expect(find('p').textContent).toBe('editor.deleteLevelDialogBody');
});
