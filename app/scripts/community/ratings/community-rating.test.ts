// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WorldEntry } from '../../campaign/campaign-data-types';
import type { QueuedWrite } from '../../rules/profile-progress';
import { TIMERS, textOf } from '../runs/runs.fixture';
import { createCommunityRating } from './community-rating';

// Fake time lets the tests step through the check limit and the fade. The body is emptied because
// mountRatingView reuses any modal it finds, so one left by an earlier test would arrive with that
// test's listeners.
beforeEach(() => {
  vi.useFakeTimers();
  document.body.replaceChildren();
});
afterEach(() => vi.useRealTimers());

/**
 * These defaults describe a player who is asked: two levels are enough, though one game alone
 * wouldn't be.
 */
const GAME = { owner: 'ana', levels: 2, playCount: 1, vote: '', status: 200, silent: false, worldId: 'w' };

/**
 * The callbacks read `game` at the moment of the call, so a test can change the owner midway and
 * the same client meets another player.
 */
function bench(changes: Partial<typeof GAME> = {}, world: WorldEntry = {}) {
  const game = { ...GAME, ...changes };
  const steps: string[] = [];
  const queue: Pick<QueuedWrite, 'userSub' | 'queueType' | 'body'>[] = [];
  // Reads and writes both end here, so `steps` holds them in the order they were sent.
  function answerTo(address: string, body: string): Promise<Response> {
    steps.push(`${address} ${body}`.trim());
    const isTaken = game.status === 200 || game.status === 202;
    const answer = { ok: isTaken, status: game.status, json: async () => ({ ...game, played: true }) };
    // A promise that never settles leaves the time limit as the only way on.
    return game.silent ? new Promise(() => {}) : Promise.resolve(answer as Response);
  }
  const rating = createCommunityRating({
    ...TIMERS,
    document,
    requestFrame: (run) => TIMERS.startTimeout(() => run(0), 16),
    hsApi: '',
    getOwner: () => game.owner,
    editorFetch: (address) => answerTo(address, ''),
    write(address, { queueType = '', body = {} } = {}) {
      // Only a 202 means that the write waits, so only then does it join the queue, under whoever
      // plays at that moment.
      if (game.status === 202) queue.push({ userSub: game.owner, queueType, body });
      return answerTo(address, JSON.stringify(body));
    },
    queuedWrites: () => queue,
    t: (key) => (key === 'community.ratingBy' ? 'By {name}' : key),
    applyI18n() {},
    localizedContentText: textOf,
    attractorStop() {},
    attractorReset() {},
    // Both names hold what could go wrong on the way to the page: tags, and `$&`, which a plain
    // string replacement would expand.
    getOnlineWorld: () => ({
      worldId: game.worldId,
      name: '<b>W</b>',
      creatorName: '$& Co',
      isCommunity: true,
      data: { worlds: [world] },
    }),
    getOnlineDetailState: () => ({ worldId: 'w', refreshRatingSummary: () => steps.push('summary') }),
    getLevelsCompletedThisRun: () => game.levels,
  });
  // `next` is noted in `steps` too, which lets a test compare its place with that of the requests.
  return { game, rating, steps, queue, next: vi.fn(() => void steps.push('next')) };
}

/**
 * A closed modal stays in the document during the fade, so the class tells, not the element.
 */
const shownModal = () => document.querySelector('#rating-modal.active');

// Two levels or three games suffice, while one level and two games miss both bounds. An earlier
// vote, a queued game (202), a refused one (404) or silence each lead straight to `next`.
test.each([
  [{ levels: 2 }, true],
  [{ levels: 1, playCount: 2 }, false],
  [{ levels: 0, playCount: 3 }, true],
  [{ vote: 'down' }, false],
  [{ status: 202 }, false],
  [{ status: 404 }, false],
  [{ silent: true }, false],
])('after a game with %o the player is asked: %s', async (game, isAsked) => {
  const { rating, next } = bench(game);
  rating.prepareAutomatic();
  rating.open(next);
  await vi.advanceTimersByTimeAsync(3500);
  expect([Boolean(shownModal()), next.mock.calls.length]).toEqual([isAsked, isAsked ? 0 : 1]);
});

test('a new run drops the question and what was to follow it', async () => {
  const { rating, next } = bench();
  rating.prepareAutomatic();
  rating.open(next);
  // Clearing comes before the check settles: `open` then finds another `pending` than its own and
  // calls nothing.
  rating.clear();
  await vi.runAllTimersAsync();
  expect([shownModal(), next.mock.calls]).toEqual([null, []]);
});

test('a click takes the focus from the marked answer only where it presses another one', () => {
  const { rating } = bench();
  rating.savePending('w', 'W');
  rating.open();
  // dispatchEvent returns false where a listener prevented the default, here on the title and
  // between the answers, but not on the buttons.
  const movesFocus = ['rating-title', 'rating-choices', 'rating-choice-down', 'btn-rating-skip'].map((id) =>
    document.getElementById(id)?.dispatchEvent(new Event('mousedown', { bubbles: true, cancelable: true })),
  );
  expect(movesFocus).toEqual([false, false, true, true]);
});

test("a vote lets play go on first, and stays the voter's", async () => {
  const { game, rating, steps, next } = bench();
  rating.savePending('w', 'W');
  rating.open(next);
  document.getElementById('rating-choice-down')?.click();
  await vi.runAllTimersAsync();
  // `next` stands first because submit closes the question before it sends anything. The game is
  // reported before the vote, and the page is refreshed last.
  expect(steps).toEqual([
    'next',
    '/highscores/played {"worldId":"w"}',
    '/highscores/rate {"worldId":"w","vote":"down"}',
    'summary',
  ]);
  expect([rating.hasPlayed('w'), rating.hasRated('w'), document.body.innerHTML]).toEqual([true, true, '']);
  game.owner = 'ben';
  expect([rating.hasPlayed('w'), rating.hasRated('w')]).toEqual([false, false]);
});

test('a game and a vote that wait for the next sign-in count for their player, after a new start too', async () => {
  const { game, rating, queue } = bench({ status: 202 });
  rating.prepareAutomatic();
  rating.savePending('w', 'W');
  await rating.submit('up');
  expect([rating.hasPlayed('w'), rating.hasRated('w')]).toEqual([true, true]);

  const later = bench({ status: 401 });
  // The new client starts with no standings, and its backend answers 401, so only the queue can
  // tell it that ana has played. For ben the same entries count for nothing.
  later.queue.push(...queue);
  expect(await later.rating.fetchEligibility('w')).toBe(true);
  later.game.owner = game.owner = 'ben';
  expect([await later.rating.fetchEligibility('w'), rating.hasPlayed('w')]).toEqual([false, false]);
});

test("shows strangers' words as text, and keeps its markup when reopened at once", async () => {
  const { rating } = bench({ worldId: 'community-campaign:c' });
  rating.prepareAutomatic();
  rating.open();
  await vi.runAllTimersAsync();
  const modal = shownModal();
  expect(modal?.className).toContain('is-campaign');
  expect(modal?.textContent).toMatch(/<b>W<\/b>\s+By \$& Co/);
  expect(document.activeElement?.id).toBe('rating-choice-up');

  rating.close();
  // Closing forgot the prompt, so a new one is saved. Reopening before the fade ends must keep the
  // element, and the accent that is no colour must give way to the default.
  rating.savePending('w', 'W', '', '', 'url(//elsewhere)');
  rating.open();
  await vi.runAllTimersAsync();
  expect(shownModal()).toBe(modal);
  expect(document.getElementById('rating-card')?.style.getPropertyValue('--rating-accent')).toBe('#A050FF');
});

test.each([
  [{ isPublic: false }, false],
  [{ isPublic: true, approved: false }, false],
  [{ isPublic: true, approved: true }, true],
])('the playtest of a world that is %o counts as a play: %s', (world, counts) => {
  const { rating, steps } = bench({}, world);
  // The array is evaluated from left to right, so `steps` is read after the preparation, which
  // must have sent its first request without waiting.
  expect([rating.prepareAutomatic(), steps.length > 0]).toEqual([counts, counts]);
});
