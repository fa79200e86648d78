// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DEFAULT_VERSUS_RULES } from '../../rules/versus/versus-rules';
import type { Challenge, MatchWorld } from '../../rules/wire/challenge';
import { refusal, started } from '../challenges/challenges.fixture';
import type { VersusWorlds, VersusWorldsBridge } from '../challenges/collaborators';
import { clockedPage } from '../clocked-page.fixture';
import { circularOffset, dragSteps } from './carousel';
import { createVersusWorlds } from './versus-worlds';

const rules = { ...DEFAULT_VERSUS_RULES, missionsMode: 'campaign' } as const;
/**
 * `changes` is spread after `rules`, so a test can replace the rules as well.
 */
const choice = (world: Partial<MatchWorld> = {}, changes: Partial<Challenge> = {}) =>
  started({ round: 0, phase: 'selecting', chooserId: 'me', ...world }, { rules, ...changes });
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const shownMode = () => find('.vs-world-overlay')?.dataset.mode;
/**
 * Gives false when a listener has prevented the default, and true when nobody took the key.
 */
const press = (key: string) =>
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));

const send = vi.fn<VersusWorldsBridge['send']>();
const onWorldStarted = vi.fn<() => Promise<void>>();
const cancelSelection = vi.fn<() => Promise<boolean>>();
const sent = () => send.mock.calls.map(([action, , options]) => ({ action, ...options?.data }));
let picker: VersusWorlds;

// The reset also wipes the mocks' behaviour, so the usual answer of `send` has to be set again
// after it.
beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  send.mockResolvedValue(choice());
  picker = createVersusWorlds({
    environment: clockedPage(),
    user: () => ({ sub: 'me' }),
    language: () => 'en',
    serverNow: () => Date.now(),
    // World 3 has 7 levels by this sum, which the expected request relies on.
    worlds: () => [1, 2, 3].map((id) => ({ id, name: `W${id}`, levelCount: id + 4, accent: '', image: '' })),
    contentName: ({ name }) => String(name),
    contentImage: () => '',
    navigate() {},
    confirm() {},
    send,
    onWorldStarted,
    cancelSelection,
  });
});

afterEach(() => {
  picker.reset();
  // No timer, no element and no key listener may outlive `reset`; the unhandled Enter shows the
  // last.
  expect([vi.getTimerCount(), document.body.childElementCount, press('Enter')]).toEqual([0, 0, true]);
  vi.useRealTimers();
});

it('turns the cards in place, and confirms only a world that is not completed', async () => {
  picker.ingest(choice({ completed: [2] }));
  const panel = find('.vs-world-panel');
  press('ArrowRight');
  press('Enter');
  await wait(1000);
  expect(find('.vs-world-random')?.textContent).toBe('Random · 19s');
  expect(find('.vs-world-panel')).toBe(panel);
  // The first Enter met completed world 2 and sent nothing. One more step reaches world 3; the
  // second Enter here finds the request still under way, so a single one is sent.
  for (const key of ['ArrowRight', 'Enter', 'Enter']) press(key);
  expect(sent()).toEqual([{ action: 'choose_world', worldId: 3, levelCount: 7, round: 0 }]);
});

it('chooses an open world at the deadline, and again while that fails', async () => {
  send.mockRejectedValue(refusal(500));
  picker.ingest(choice({ round: 2, completed: [0, 1, 3] }));
  await wait(19_900);
  // The same round arriving again must not start the 20 seconds afresh.
  picker.ingest(choice({ round: 2, completed: [0, 1, 3] }));
  expect(sent()).toEqual([]);
  // This reaches 21.5 seconds: the first attempt falls at 20 and the next one 1.5 seconds later.
  // World 2 is the one left open, so the random choice is predictable.
  await wait(1600);
  expect(sent()).toMatchObject([{ worldId: 2 }, { worldId: 2 }]);
  expect(find('[role="alert"]')?.textContent).toBe('Could not confirm. Please try again.');
});

it('sends a community world by its place, and leaves its launch to the notice', () => {
  const worlds = ['x', 'y'].map((worldId) => ({
    worldId,
    userId: 'u',
    name: worldId,
    revision: 1,
    levelCount: 3,
  }));
  const content = {
    type: 'campaign',
    id: 'k',
    name: 'K',
    imageKey: '',
    worldCount: 2,
    levelCount: 6,
    worlds,
  } as const;
  // One step left from the first world wraps round to the last, which is sent as 2 and not as its
  // own id 'y'.
  picker.ingest(choice({}, { content }));
  press('ArrowLeft');
  press('Enter');
  expect(sent()).toMatchObject([{ worldId: 2, levelCount: 3 }]);
  picker.ingest(choice({ round: 2, phase: 'preparing' }, { content }));
  expect(picker.visible()).toBe(false);
});

it('lets the others watch from the second choice on, and leave', async () => {
  picker.ingest(choice({ chooserId: 'Ana' }));
  expect(shownMode()).toBeUndefined();
  picker.ingest(choice({ chooserId: 'Ana', round: 1 }));
  expect(find('h2')?.textContent).toBe('Ana is choosing the next world');
  cancelSelection.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  // The first Escape is answered with false and leaves the watcher's view open; the second
  // succeeds and closes it.
  for (const after of ['watch', undefined]) {
    press('Escape');
    await wait(0);
    expect(shownMode()).toBe(after);
  }
});

it('launches a later round once, and says that it loads until that has settled', async () => {
  // The launch fails after a second, to show that a failed one is not tried again either.
  onWorldStarted.mockImplementation(() => new Promise((_, fail) => setTimeout(fail, 1000)));
  const round = choice({ round: 2, phase: 'playing', id: 1 }, { launchAt: Date.now() + 3000 });
  picker.ingest(round);
  // Just short of the launch at 3000. The next waits end at 3900, with the launch still pending,
  // and at 4000, when it has settled.
  await wait(2900);
  expect(onWorldStarted).not.toHaveBeenCalled();
  await wait(1000);
  expect(find('.vs-world-status')?.textContent).toBe('Preparing the world…');
  await wait(100);
  picker.ingest(round);
  expect([shownMode(), onWorldStarted.mock.calls.length]).toEqual([undefined, 1]);
});

it('shares a report that waits for its retry, and gives up once the player is out', async () => {
  const round = choice({ round: 1, phase: 'playing' });
  picker.ingest(round);
  send.mockRejectedValueOnce(refusal(503));
  const first = picker.reportLevel(1, 10.6);
  // Both calls get the same promise, so level 2 is not sent here. The two requests expected below
  // are the refused one for level 1 and its repeat, with 10.6 rounded to 11.
  expect(picker.reportLevel(2, 0)).toBe(first);
  await wait(1300);
  expect(await first).toBe(true);
  expect(sent()).toEqual(Array(2).fill({ action: 'level_complete', round: 1, level: 1, score: 11 }));
  send.mockRejectedValueOnce(refusal(503));
  const second = picker.reportLevel(2, 0);
  // Changing the object in place is enough, because the picker keeps the very snapshot it was
  // given. The repeat is then stopped before sending, which leaves three requests in all.
  round.match!.players[1]!.status = 'eliminated';
  await wait(1300);
  expect([await second, sent().length]).toEqual([false, 3]);
});

it('places cards the short way round, and lets a flick carry', () => {
  // Card 7 of 8 lies one place to the left of card 0. At an exact half, 4 of 8, the positive side
  // wins, while 5 of 9 is nearer by the left.
  expect([circularOffset(7, 0, 8), circularOffset(4, 0, 8), circularOffset(5, 0, 9)]).toEqual([-1, 4, -4]);
  expect([dragSteps(60, 1, 10, 300), dragSteps(60, 1, 90, 300), dragSteps(-5000, 0, 0, 300)]).toEqual([
    -1, 0, 3,
  ]);
});
