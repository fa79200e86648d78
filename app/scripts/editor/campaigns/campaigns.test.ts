// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest';
import { createEditorCampaignsController, type EditorCampaignsController } from './campaigns-controller';
import { actionButton, partOf, partsOf } from './elements';
import type { CampaignWorld, CataloguePage, EditorCampaignsDeps, UserCampaign } from './types';

/**
 * Public and approved by default, so the controller's filter for usable worlds lets it through
 * unless a test overrides one of them.
 */
const world = (id: string, more: Partial<CampaignWorld> = {}): CampaignWorld => ({
  worldId: id,
  name: `World ${id}`,
  levelCount: 3,
  isPublic: true,
  approved: true,
  ...more,
});
/**
 * Ids count from w0, so worlds(3) yields exactly the three worlds that SAGA holds.
 */
const worlds = (count: number) => Array.from({ length: count }, (_, i) => world(`w${i}`));
/**
 * The slash in the id makes the deletion test show that the id is encoded in the address. Tests
 * that need another shape spread this object, since it is shared.
 */
const SAGA: UserCampaign = {
  campaignId: 'c/1',
  name: 'Saga',
  description: 'Long',
  worldIds: ['w0', 'w1', 'w2'],
};

let controller: EditorCampaignsController;
// Forced, because a plain close is refused while a save is pending, and some tests end with a
// request that never settles.
afterEach(() => controller.close({ force: true }));

/**
 * The default answer is a success whose body isn't JSON: a 2xx status alone has to count as
 * stored. It is a function so that each request gets a Response of its own.
 */
function setUp(own = worlds(4), answer = async () => new Response('unreadable')) {
  document.body.innerHTML = `<div id="editor-worlds-screen"><button id="btn-create-campaign"></button>
    <section id="worlds-collections-section"><div id="worlds-collections-grid"></div></section></div>`;
  const fetchWorlds = vi.fn<EditorCampaignsDeps['fetchWorlds']>(answer);
  const reload = vi.fn();
  const catalogue = {
    loadMore: vi.fn(),
    search: vi.fn(),
    ensure: async () => [],
    get: () => null,
    release: vi.fn(),
  };
  // Does nothing until the dialog creates its catalogue client, which puts the real listener here.
  // deliver looks it up at each call and so reaches the latest one.
  let notify = (_: CataloguePage) => {};
  controller = createEditorCampaignsController({
    document,
    translate: (key) => key,
    fetchWorlds,
    apiUrl: 'https://api.test/editor/worlds',
    assetUrl: (key) => `/stored/${key}`,
    worldName: String,
    mapUrl: ({ worldId }) => `/${worldId}.png`,
    reload,
    createPublicWorldsClient({ onChange }) {
      notify = onChange;
      return catalogue;
    },
  });
  controller.sync([], own, true);
  // Fills in an idle, empty page, so a test names just the fields it is about.
  const deliver = (page: Partial<CataloguePage>) =>
    notify({ worlds: [], busy: false, hasMore: false, error: null, query: '', ...page });
  return { fetchWorlds, reload, catalogue, deliver };
}

const at = (selector: string) => partOf<HTMLInputElement>(document, selector);
const action = (name: string) => actionButton(document, name);
const rowButton = (id: string, name: string) => at(`[data-world-id="${id}"] [data-world-action="${name}"]`);
const listed = (side: string) =>
  partsOf(document, `[data-campaign-list="${side}"] [data-world-id]`).map((row) => row.dataset.worldId);
const isOpen = () => document.getElementById('editor-campaign-dialog') !== null;
/**
 * Sends the key to whatever has the focus. The result is that of dispatchEvent: false when a
 * handler prevented the default, true when the browser would act on the key.
 */
const press = (key: string, more: KeyboardEventInit = {}) =>
  document.activeElement?.dispatchEvent(
    new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }),
  );
/**
 * Setting a value by script fires no event, so the input event is sent by hand.
 */
function type(selector: string, text: string): void {
  at(selector).value = text;
  at(selector).dispatchEvent(new Event('input'));
}

describe('the dialog', () => {
  test('creates a campaign of own and community worlds', async () => {
    // The draft isn't approved, so the list of own worlds further down holds just "mine".
    const { fetchWorlds, reload, deliver, catalogue } = setUp([
      world('mine'),
      world('draft', { approved: false }),
    ]);
    controller.open();
    action('next').click();
    // The name is markup on purpose: the row must show it as text and not build a picture from it.
    deliver({ worlds: [world('theirs', { name: '<img src=x>' })] });
    rowButton('theirs', 'add').click();
    expect(at('[data-summary]').textContent).toBe('campaigns.selectionSummaryOne');
    // One chosen world isn't enough to go on.
    expect([at('.campaign-row-name').textContent, action('next').disabled]).toEqual(['<img src=x>', true]);
    at('[data-world-source="own"]').click();
    expect(listed('available')).toEqual(['mine']);
    rowButton('mine', 'add').click();
    // "theirs" was added first, so moving "mine" up yields the order mine, theirs, which the cover
    // and the request must both keep.
    rowButton('mine', 'up').click();
    action('next').click();
    expect(
      partsOf<HTMLImageElement>(document, '.campaign-cover-map').map((map) => map.getAttribute('src')),
    ).toEqual(['/mine.png', '/theirs.png']);
    type('#campaign-name', ' Trip ');
    // With a name but no description the campaign can't be saved yet.
    expect(action('save').disabled).toBe(true);
    type('#campaign-description', 'Far');
    action('save').click();
    // The save has just started, so an unforced close must refuse.
    expect(controller.close()).toBe(false);

    // The focus returns to the create button when the dialog has gone, which makes it the sign
    // that the save is over.
    await vi.waitFor(() => expect(document.activeElement?.id).toBe('btn-create-campaign'));
    // Without a campaign the request is a POST, and the address ends in /campaigns where the
    // service's own ends in /worlds.
    const [url, request] = fetchWorlds.mock.calls[0];
    expect([url, request?.method]).toEqual(['https://api.test/editor/campaigns', 'POST']);
    expect(JSON.parse(String(request?.body))).toEqual({
      name: 'Trip',
      description: 'Far',
      endingText: '',
      language: 'en',
      worldIds: ['mine', 'theirs'],
      coverMode: 'auto',
      requestId: expect.any(String),
    });
    // The screen behind must take input again once the dialog is gone.
    expect([isOpen(), at('#editor-worlds-screen').inert]).toEqual([false, false]);
    expect(reload).toHaveBeenCalledOnce();
    expect(catalogue.release).toHaveBeenCalledOnce();
  });

  // The code "constructor" would find an inherited member in a plain object; the lookup must
  // answer the general error instead. The empty body can't be read as JSON and ends there too.
  test.each([
    ['{"code":"EDITOR_CHANGED"}', 'campaigns.changed'],
    ['{"code":"constructor"}', 'campaigns.error'],
    ['', 'campaigns.error'],
  ])('keeps everything after the refusal %j', async (body, message) => {
    const { fetchWorlds } = setUp(undefined, async () => new Response(body, { status: 409 }));
    controller.open({ ...SAGA, coverKey: 'k.jpg' });
    action('next').click();
    action('save').click();
    await vi.waitFor(() => expect(at('.campaign-error').textContent).toBe(message));
    // After the refusal the name is still there and saving is possible again, but w0 can't move
    // up, being first. Not every button may simply be enabled.
    expect([at('#campaign-name').value, action('save').disabled, rowButton('w0', 'up').disabled]).toEqual([
      'Saga',
      false,
      true,
    ]);
    // The stored cover key makes the mode custom. The pattern runs to the end of the body, so
    // neither a new picture nor a requestId may follow the mode.
    expect(fetchWorlds.mock.calls[0][1]?.body).toMatch(/"coverMode":"custom"}$/);
  });

  test("deletes another designer's campaign after a confirmation, which Escape or a controller's B only hides", async () => {
    const { fetchWorlds } = setUp();
    // The owner goes into the address only when both moderation and userId are set.
    controller.sync([{ ...SAGA, moderation: true, userId: 'steam:7' }], [], true);
    at('.campaign-card').click();
    action('delete').click();
    // The first Escape belongs to the confirmation, so the dialog under it has to stay open.
    press('Escape');
    expect([isOpen(), at('.campaign-confirm').hidden]).toEqual([true, true]);
    action('delete').click();
    at('#btn-campaign-cancel').click();
    // Cancelling must not leave the worlds step either.
    expect([at('[data-step="worlds"]').hidden, at('.campaign-confirm').hidden]).toEqual([false, true]);
    action('delete').click();
    action('confirm-delete').click();
    await vi.waitFor(() => expect(isOpen()).toBe(false));
    // Both parts are encoded: c/1 becomes c%2F1 and steam:7 becomes steam%3A7. One call in all
    // shows that the two cancelled attempts sent nothing.
    expect(fetchWorlds).toHaveBeenCalledExactlyOnceWith(
      'https://api.test/editor/campaigns/c%2F1?userId=steam%3A7',
      expect.objectContaining({ method: 'DELETE' }),
    );
  });

  test.each([
    ['.campaign-cover', 'copy'],
    ['.campaign-panel', 'none'],
  ])('opens no file dropped on %s in place of the game', (place, effect) => {
    setUp();
    controller.open(SAGA);
    // Starts as copy, so the second case passes only if the dialog really sets none. The file list
    // is empty, so no picture is read.
    const dataTransfer = { types: ['Files'], files: [], dropEffect: 'copy' };
    // Both events need their default prevented: without it on dragover the page is no drop target,
    // and without it on drop the browser may open the file.
    for (const type of ['dragover', 'drop']) {
      const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), { dataTransfer });
      at(place).dispatchEvent(event);
      expect([event.defaultPrevented, dataTransfer.dropEffect]).toEqual([true, effect]);
    }
  });

  test('keeps the keys from the page only while it is open', () => {
    setUp();
    const heard = vi.fn();
    // Registered once, so it is used up by the first key that gets through to the document.
    document.addEventListener('keydown', heard, { once: true });
    controller.open();
    // Closes the dialog, and still the page must not hear this key; the next one comes after
    // closing and must arrive.
    press('Escape');
    expect(heard).not.toHaveBeenCalled();
    press('a');
    expect(heard).toHaveBeenCalled();
  });

  test('leaves the keys to the sign-in that comes up while it saves', () => {
    // The promise never settles, which keeps the dialog saving for the whole test.
    setUp(undefined, () => new Promise(() => {}));
    controller.open(SAGA);
    action('next').click();
    action('save').click();
    const heard = vi.fn();
    document.addEventListener('keydown', heard, { once: true });
    press('Escape');
    expect(heard).not.toHaveBeenCalled();
    // The same Escape that was held back a moment ago must now pass, because the active sign-in
    // stands above the dialog.
    document.body.insertAdjacentHTML('beforeend', '<div id="auth-modal" class="active"></div>');
    press('Escape');
    expect(heard).toHaveBeenCalled();
  });

  test.each([
    ['Escape', () => press('Escape')],
    ['its button', () => action('back').click()],
  ])('lets go by %s of who waits for a service that never answers', async (_, leave) => {
    // Set before the save, so that the time limit of the wait is a fake timer that runAllTimers
    // can run out.
    vi.useFakeTimers();
    const { reload } = setUp(undefined, () => new Promise(() => {}));
    controller.open(SAGA);
    action('next').click();
    action('save').click();
    // Too early: while the wait lasts, leaving has no effect.
    leave();
    expect(isOpen()).toBe(true);
    vi.runAllTimers();
    vi.useRealTimers();
    leave();
    // The service may have stored the change without answering, so leaving reloads the list once.
    expect([isOpen(), controller.isBusy(), reload.mock.calls.length]).toEqual([false, false, 1]);
  });

  test('shows what was stored by a request that the designer no longer waited for', async () => {
    vi.useFakeTimers();
    let answer = (_: Response) => {};
    // Keeps the resolver, so that the test can answer long after the dialog stopped waiting.
    const { reload } = setUp(undefined, () => new Promise((resolve) => (answer = resolve)));
    document.body.insertAdjacentHTML('beforeend', '<div id="start-screen" class="worlds-open"></div>');
    controller.open(SAGA);
    action('next').click();
    action('save').click();
    vi.runAllTimers();
    vi.useRealTimers();
    press('Escape');
    // The first reload comes from leaving with the outcome unknown; the late answer has to cause a
    // second.
    expect(reload).toHaveBeenCalledTimes(1);
    // The list waits for this one.
    controller.open();
    answer(new Response('{}'));
    await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2));
  });

  test('tries the same creation again after a lost answer, and shows the list anew when the designer gives up', async () => {
    // A rejected fetch leaves open whether the campaign was made, unlike a refusal by the service.
    const { fetchWorlds, reload } = setUp(undefined, () => Promise.reject(new TypeError('Failed to fetch')));
    controller.open();
    action('next').click();
    at('[data-world-source="own"]').click();
    for (const id of ['w0', 'w1']) rowButton(id, 'add').click();
    action('next').click();
    type('#campaign-name', 'Trip');
    type('#campaign-description', 'Far');
    for (const tries of [1, 2]) {
      action('save').click();
      await vi.waitFor(() =>
        expect([tries, at('.campaign-error').textContent]).toEqual([tries, 'campaigns.error']),
      );
    }
    // Both tries must carry the same requestId, by which the service can recognise the repeated
    // creation.
    const [first, second] = fetchWorlds.mock.calls.map(
      ([, init]) => JSON.parse(String(init?.body)).requestId,
    );
    // No reload yet: it waits until the designer leaves, since the dialog is still in use.
    expect([first, reload.mock.calls]).toEqual([second, []]);
    press('Escape');
    expect([isOpen(), reload.mock.calls.length]).toEqual([false, 1]);
  });

  test('answers a shoulder button with the next block, at the control last used there', () => {
    setUp();
    controller.open(SAGA);
    // This focus is what the dialog has to remember for the block.
    rowButton('w1', 'remove').focus();
    // The event's listener answers by writing the control into target, so the test reads its own
    // object afterwards.
    const detail = { from: action('next'), direction: -1, target: null };
    at('.campaign-dialog').dispatchEvent(new CustomEvent('qv-modal-block', { detail, cancelable: true }));
    expect(detail.target).toBe(rowButton('w1', 'remove'));
  });

  test('Tab leads from the cover of a stored campaign to the way on, not to its deletion', () => {
    setUp();
    controller.open(SAGA);
    action('next').click();
    at('.campaign-cover').focus();
    // A dispatched Tab moves no focus by itself, so the move seen here is the dialog's own doing.
    press('Tab');
    expect(document.activeElement).toBe(action('back'));
  });
});

describe('the picker', () => {
  test('waits for the records of the chosen worlds', () => {
    // With no own worlds, nothing is known yet about the three that SAGA names.
    const { deliver } = setUp([]);
    controller.open(SAGA);
    // Until its record arrives a row shows the id in place of the name, and the way on is closed.
    expect([at('.campaign-row-name').textContent, action('next').disabled]).toEqual(['w0', true]);
    deliver({ worlds: worlds(3) });
    expect(action('next').disabled).toBe(false);
  });

  test('walks down the list as worlds are added, and takes no 17th', () => {
    const { deliver } = setUp();
    controller.open({ ...SAGA, worldIds: [] });
    deliver({ worlds: worlds(18) });
    rowButton('w0', 'add').focus();
    // Clicks whatever has the focus, so each round works only if the focus moved on to the next
    // world. Sixteen rounds take w0 to w15 and leave w16 and w17.
    for (let i = 0; i < 16; i++) (document.activeElement as HTMLElement).click();
    expect(listed('available')).toEqual(['w16', 'w17']);
    expect(rowButton('w16', 'add')).toMatchObject({ disabled: true, title: 'campaigns.maximumWorlds' });
  });

  test.each([
    ['a pointer, only shows it', false, false],
    ['a key, presses it', true, true],
  ])('Enter, on a button whose focus came after %s', (_device, isVisible, isLeftToBrowser) => {
    setUp();
    controller.open(SAGA);
    // Kept so that the stub can answer :focus-visible and pass other selectors to the real method.
    const { matches } = Element.prototype;
    const ring = vi.spyOn(Element.prototype, 'matches').mockImplementation(function (
      this: Element,
      selector,
    ) {
      return selector === ':focus-visible' ? isVisible : matches.call(this, selector);
    });
    // Leaves w0 and w2. Removing w2 next takes the focused button away, and the focus has to land
    // on w0.
    rowButton('w1', 'remove').click();
    rowButton('w2', 'remove').focus();
    rowButton('w2', 'remove').click();
    expect(document.activeElement).toBe(rowButton('w0', 'remove'));
    // With no visible focus ring the first Enter is prevented and gives false; the second gives
    // true and is left to the browser. With a visible ring both are left to it.
    expect([press('Enter'), press('Enter')]).toEqual([isLeftToBrowser, true]);
    ring.mockRestore();
  });

  // For "all chosen" the page holds w0 to w2, which SAGA has already, so nothing remains to offer
  // although the catalogue isn't empty.
  test.each([
    ['failed', { error: new Error('offline') }, 'worlds.errorLoad'],
    ['none', {}, 'worlds.empty'],
    ['all chosen', { worlds: worlds(3) }, 'campaigns.allSelected'],
    ['loading', { busy: true }, 'campaigns.loadingWorlds'],
  ])('says why it offers nothing: %s', (_why, page, note) => {
    const { deliver } = setUp([]);
    controller.open(SAGA);
    deliver(page);
    expect(at('#campaign-available-worlds .campaign-list-note').textContent).toBe(note);
  });

  test('searches own worlds without accents, and carries the text to the catalogue', () => {
    // Thirty-one worlds, of which the list shows 25 at first. The last lies beyond these, so
    // finding it shows that the search covers worlds not yet listed.
    const { catalogue } = setUp([...worlds(30), world('sea', { name: { es: 'Océano azul' } })]);
    controller.open();
    at('[data-world-source="own"]').click();
    expect(listed('available')).toHaveLength(25);
    // Other case, other word order and no accent: each word has to match by itself.
    type('#campaign-world-search', 'AZUL oceano');
    expect(listed('available')).toEqual(['sea']);
    at('[data-world-source="community"]').click();
    // Exactly one call: typing among the own worlds didn't ask the catalogue, and the change of
    // source did so without delay.
    expect(catalogue.search).toHaveBeenCalledExactlyOnceWith('AZUL oceano', { immediate: true });
  });

  // SAGA holds w0, w1 and w2, so w3 and w4 are on offer. Sideways moves keep the row where there
  // is one: w4, second on its side, leads to w1, while w2 in the third row finds only two rows and
  // leads to w3. Up from w1 reaches w0's down button, since the first row's up button is disabled.
  test.each([
    ['w4 add', 'Right', 'w1 up'],
    ['w3 add', 'Down', 'w4 add'],
    ['w1 remove', 'Left', 'w1 up'],
    ['w1 up', 'Down', 'w1 down'],
    ['w1 up', 'Up', 'w0 down'],
    ['w0 down', 'Up', 'w0 down'],
    ['w1 remove', 'Down', 'w2 remove'],
    ['w2 up', 'Left', 'w3 add'],
  ])('from %s, %s leads to %s', (from, key, to) => {
    const button = (name: string) => rowButton(...(name.split(' ') as [string, string]));
    const { deliver } = setUp();
    controller.open(SAGA);
    deliver({ worlds: worlds(5) });
    button(from).focus();
    press(`Arrow${key}`);
    expect(document.activeElement).toBe(button(to));
  });

  test('Alt moves a world as far as the end of the list', () => {
    setUp();
    controller.open(SAGA);
    rowButton('w2', 'remove').focus();
    // Two presses bring w2 from the third place to the first; the third must change nothing.
    for (let i = 0; i < 3; i++) press('ArrowUp', { altKey: true });
    expect(listed('selected')).toEqual(['w2', 'w0', 'w1']);
    // The dialog has to reorder a copy: the campaign passed in stays as it was until something is
    // saved.
    expect(SAGA.worldIds).toEqual(['w0', 'w1', 'w2']);
  });
});
