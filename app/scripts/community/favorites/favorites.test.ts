// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { ProfileState } from '../../auth/profile-state';
import { createFavoriteCardDrag } from './card-drag';
import { createCommunityFavorites } from './favorites';

/**
 * The cast hides that the result can be null, which the test of the refusals relies on when it
 * expects a mark to be gone.
 */
const find = (selector: string) => document.querySelector(selector) as HTMLElement;
/**
 * The heart on the card only; world a has a second one, as on a detail page.
 */
const heart = (id: string) => find(`.owc-favorite-btn[data-world-id="${id}"]`);

type Favorites = ReturnType<typeof favoritesOf>;

/**
 * Builds the hearts and a favourites object whose requests stay open until the test answers them.
 * `profile` and `player` are handed out as the same objects each time, so a test changes them in
 * place to sign somebody else in.
 */
function favoritesOf(profile: ProfileState) {
  // Comes first, so that the timeouts below run on the fake clock.
  vi.useFakeTimers();
  // World a has two hearts and world b one. The campaign has the id a too, to show that equal ids
  // of the two kinds don't mix.
  document.body.innerHTML = `<p id="online-favorites-notice"></p>
    <button class="owc-favorite-btn" data-world-id="a"></button><button class="owc-favorite-btn" data-world-id="b"></button>
    <button class="online-detail-favorite" data-world-id="a"></button><button class="owc-favorite-btn" data-campaign-id="a"></button>`;
  // In the order of sending, so index 0 is the oldest request. Answering them in another order
  // plays out a slow network.
  const requests: { body: unknown; sendWhile?(): boolean; answer(body: object): void }[] = [];
  const player = { sub: 'ana' };
  const heard = { saveProfileState: vi.fn(), reloadProfile: vi.fn(async () => {}), playConfirm: vi.fn() };
  const favorites = createCommunityFavorites({
    ...heard,
    document,
    startTimeout: (run, ms) => window.setTimeout(run, ms),
    cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
    console: { warn() {}, error() {} },
    t: (key) => key,
    editorApi: () => '',
    getProfileState: () => profile,
    user: () => player,
    arrangeCards() {},
    fetchUser: (_, options) =>
      new Promise((resolve) =>
        requests.push({
          body: options?.body,
          sendWhile: options?.sendWhile,
          answer: (body) => resolve(Response.json(body)),
        }),
      ),
  });
  // `done` is the promise of an action that has already begun. Advancing by 0 lets waiting
  // promises and due timers run, so that a request which starts a little later is in the list
  // before it is answered.
  async function answer(index: number, body: object, done: Promise<void>) {
    await vi.advanceTimersByTimeAsync(0);
    requests[index]?.answer(body);
    await done;
  }
  return { favorites, requests, answer, player, ...heard };
}

// The fake clock would otherwise carry over into the next test.
afterEach(() => vi.useRealTimers());

test('an older answer adds only its own world, and every heart of that world follows', async () => {
  const { favorites, requests, answer } = favoritesOf({ favoriteWorldIds: [] });
  const [first, second] = [favorites.toggle(heart('a')), favorites.toggle(heart('b'))];
  // The heart of a still waits for its answer, so this press sends nothing; the count of 2
  // requests below proves it.
  await favorites.toggle(heart('a'));
  await answer(1, { ok: true, favoriteWorldIds: ['b'] }, second);
  // The older answer comes last and doesn't know b. Taken as the whole list it would drop b, but
  // the order below has both.
  await answer(0, { ok: true, favoriteWorldIds: ['a'] }, first);
  expect([favorites.order(), requests.length]).toEqual([['a', 'b'], 2]);
  // Two hearts of world a and one of world b.
  expect(document.querySelectorAll('[data-world-id].is-favorite:not(.is-pending)')).toHaveLength(3);
  expect(find('[data-campaign-id]').className).toBe('owc-favorite-btn');
});

test('without a profile it is fetched, not made up', async () => {
  // The empty profile has no list of favourites yet, so the answer must lead to a reload and not
  // to a saved profile with only this world in it.
  const { favorites, answer, saveProfileState, reloadProfile } = favoritesOf({});
  await answer(0, { ok: true, favoriteWorldIds: ['a'] }, favorites.toggle(heart('a')));
  expect(saveProfileState).not.toHaveBeenCalled();
  expect(reloadProfile).toHaveBeenCalledOnce();
});

test('the hearts follow the profile of a guest who signs in, except one that waits for its answer', async () => {
  const profile: ProfileState = {};
  const { favorites, requests, answer, player } = favoritesOf(profile);
  // Without a `sub` the player is a guest; the press happens in that state and the sign-in follows
  // while the request is open.
  Object.assign(player, { sub: undefined });
  const first = favorites.toggle(heart('b'));
  Object.assign(player, { sub: 'ana' });
  Object.assign(profile, { favoriteWorldIds: ['a'] });
  // A guest who becomes ana still counts as the one who pressed, so the request may go on.
  expect(requests[0]?.sendWhile?.()).toBe(true);
  favorites.refresh();
  // World b is still pending and so is missing here, while both hearts of a follow the new
  // profile.
  expect([...document.querySelectorAll('.is-favorite')]).toEqual([
    heart('a'),
    find('.online-detail-favorite'),
  ]);
  expect(heart('b').classList).toContain('is-pending');
  await answer(0, { ok: true, favoriteWorldIds: ['b', 'a'] }, first);
  expect(favorites.order()).toEqual(['b', 'a']);
});

// Success and failure both arrive too late, and neither may touch the hearts of the player who is
// there by then.
test.each([
  { ok: true, favoriteWorldIds: [] },
  { ok: false, error: 'Broken' },
])('a heart that waits while another player signs in then shows theirs, after %o', async (body) => {
  const profile: ProfileState = { favoriteWorldIds: ['a'] };
  const { favorites, requests, answer, player } = favoritesOf(profile);
  // Draws the hearts of a as favourites, so the press that follows is a removal.
  favorites.refresh();
  const late = favorites.toggle(heart('a'));
  Object.assign(player, { sub: 'ben' });
  // From ana to ben is a change of player, unlike a guest's sign-in, and `sendWhile` turns false.
  expect(requests[0]?.sendWhile?.()).toBe(false);
  Object.assign(profile, { favoriteWorldIds: ['b'] });
  favorites.refresh();
  await answer(0, body, late);
  // One selector checks three things: ben's favourite shows, no heart still waits, and the late
  // failure leaves no error mark.
  expect([...document.querySelectorAll('.is-favorite, .is-pending, .is-error')]).toEqual([heart('b')]);
});

// The text of the limit goes to the notice line, any other refusal to the pressed heart.
test.each([
  ['Favorite limit reached.', '#online-favorites-notice.is-visible'],
  ['Broken', '.owc-favorite-btn.is-error'],
])('the refusal "%s" shows for a while', async (error, mark) => {
  const { favorites, answer } = favoritesOf({ favoriteWorldIds: [] });
  await answer(0, { ok: false, error }, favorites.toggle(heart('a')));
  // Exactly one mark, and no heart that stayed favourite after the refusal.
  expect([...document.querySelectorAll('.is-visible, .is-error, .is-favorite')]).toEqual([find(mark)]);
  // As long as `NOTICE_MS` and `ERROR_MS`, so either mark has just run out.
  vi.advanceTimersByTime(2400);
  expect(find(mark)).toBeNull();
});

// In the first two cases the choice still counts and both hearts of a show it. Once another player
// is there, the list keeps only x and no heart changes.
test.each<{ left: string; leave(view: Favorites): void; kept: string[]; hearts: number }>([
  {
    left: 'the page',
    // The clone stands for a card that was drawn again: the pressed button is no longer in the
    // document, yet the new one must follow the answer.
    leave: () => heart('a').replaceWith(heart('a').cloneNode()),
    kept: ['a', 'x'],
    hearts: 2,
  },
  { left: 'the screen', leave: ({ favorites }) => favorites.release(), kept: ['a', 'x'], hearts: 2 },
  {
    left: 'the game to another',
    leave: ({ player }) => Object.assign(player, { sub: 'ben' }),
    kept: ['x'],
    hearts: 0,
  },
])('a world that was chosen before the player has left $left', async ({ leave, kept, hearts }) => {
  const view = favoritesOf({ favoriteWorldIds: ['x'] });
  const late = view.favorites.toggle(heart('a'));
  leave(view);
  await view.answer(0, { ok: true, favoriteWorldIds: ['a', 'x'] }, late);
  expect(view.favorites.order()).toEqual(kept);
  expect(document.querySelectorAll('[data-world-id="a"].is-favorite')).toHaveLength(hearts);
  // The confirming sound belongs to a player who is still looking at the pressed heart, which none
  // of the three cases has.
  expect(view.playConfirm).not.toHaveBeenCalled();
});

test("a new order never becomes the next player's", async () => {
  const profile: ProfileState = { favoriteWorldIds: ['x', 'y'] };
  const { favorites, requests, answer, player, reloadProfile } = favoritesOf(profile);
  // The new order comes first, then the one the cards had before.
  const save = favorites.queueOrderSave(['y', 'x'], ['x', 'y']);
  // The save isn't sent at once, so the request exists only after this.
  await vi.advanceTimersByTimeAsync(0);
  expect(requests[0]?.sendWhile?.()).toBe(true);
  Object.assign(player, { sub: 'ben' });
  Object.assign(profile, { favoriteWorldIds: ['z'] });
  expect(requests[0]?.sendWhile?.()).toBe(false);
  await answer(0, { ok: true, favoriteWorldIds: ['y', 'x'] }, save);
  // The late answer neither replaces ben's list nor makes his profile load again.
  expect([favorites.order(), reloadProfile.mock.calls]).toEqual([['z'], []]);
});

test('a new order keeps the favourites that have no card, and yields to a later toggle', async () => {
  const { favorites, requests, answer } = favoritesOf({ favoriteWorldIds: ['x', 'unseen', 'y'] });
  // Both orders are the same, so nothing is sent. That is why the next save is request 0.
  await favorites.queueOrderSave(['x', 'y'], ['x', 'y']);
  const save = favorites.queueOrderSave(['y', 'x'], ['x', 'y']);
  await vi.advanceTimersByTimeAsync(0);
  // The toggle is sent after the order but answered first, and its answer has no list; a is put in
  // front all the same.
  await answer(1, { ok: true }, favorites.toggle(heart('a')));
  await answer(0, { ok: true, favoriteWorldIds: ['y', 'x', 'unseen'] }, save);
  // The favourite without a card isn't lost: it follows the two sorted ones.
  expect(requests[0]?.body).toBe('{"worldIds":["y","x","unseen"]}');
  // The older answer lacks a, but its order for the rest is taken over and a stays in front.
  expect(favorites.order()).toEqual(['a', 'y', 'x', 'unseen']);
});

// A move of 6 is below the 7 that start a drag, so the click opens the world. At 250 the card goes
// from first to last, which gives b, c, a; a cancel or Escape puts it back and saves nothing. The
// last row shows that a click by key opens the world even after a drag.
test.each([
  { to: 6, end: 'pointerup', order: 'abc', saves: [], by: 'hand', opens: 1 },
  { to: 250, end: 'pointerup', order: 'bca', saves: [[[...'bca'], [...'abc']]], by: 'hand', opens: 0 },
  { to: 250, end: 'pointercancel', order: 'abc', saves: [], by: 'hand', opens: 0 },
  { to: 250, end: 'keydown', order: 'abc', saves: [], by: 'hand', opens: 0 },
  { to: 250, end: 'pointercancel', order: 'abc', saves: [], by: 'key', opens: 1 },
])('a card moved by $to px, then $end, and pressed by $by', ({ to, end, order, saves, by, opens }) => {
  const cards = [...'abc'].map((id) => `<div class="online-world-card" data-world-id="${id}">${id}</div>`);
  document.body.innerHTML = `<div id="online-favorites-grid">${cards.join('')}</div>`;
  const [grid, card] = [find('#online-favorites-grid'), find('.online-world-card')];
  const [saveOrder, open] = [vi.fn(), vi.fn()];
  // Listens on the grid, so it hears a click only if the card lets it through.
  grid.addEventListener('click', open);
  createFavoriteCardDrag({
    window,
    document,
    // Never calls the step, so no scrolling happens here.
    requestFrame: () => 0,
    cancelFrame() {},
    rectToBodyRect: (rect) => rect,
    clientToBodyPoint: (x, y) => ({ x, y }),
    // Columns of 100 pixels in one row: 250 / 100 rounds down to index 2, the third card.
    findTargetIndex: (_grid, _cards, x) => Math.floor(x / 100),
    saveOrder,
  }).bindCard(card);
  // The extra `pointerup` comes after the gesture has ended and must do nothing, or a drop would
  // be saved twice and a cancelled drag once.
  for (const [type, clientX] of [
    ['pointerdown', 0],
    ['pointermove', to],
    [end, to],
    ['pointerup', to],
    ['click', to],
  ] as const)
    card.dispatchEvent(
      type === 'keydown'
        ? new KeyboardEvent(type, { key: 'Escape', bubbles: true })
        : new PointerEvent(type, { clientX, bubbles: true, detail: by === 'key' ? 0 : 1 }),
    );
  // The text of the whole body gives the order and also shows that the ghost is gone, since its
  // letter would stand at the end.
  expect([document.body.textContent, saveOrder.mock.calls, open.mock.calls.length]).toEqual([
    order,
    saves,
    opens,
  ]);
});
