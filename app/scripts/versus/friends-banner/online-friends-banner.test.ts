// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clockedPage } from '../clocked-page.fixture';
import { createOnlineFriendsBanner } from './online-friends-banner';

/**
 * A friend who passes the online filter as it stands; each test overrides just the field that
 * should matter.
 */
const friend = (id: string, changes = {}) => ({
  id,
  name: id,
  friendship: 'accepted',
  status: 'available',
  ...changes,
});
/**
 * The async form lets pending promises settle between timers, which the lookup needs because it
 * awaits each page.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/**
 * Each request takes the next page, and the last page stays to answer all further requests. The
 * sync at the end starts the one-second wait before the lookup.
 */
function setUp(...pages: object[]) {
  const bridge = {
    environment: clockedPage(),
    host: document.createElement('div'),
    user: () => ({ sub: 'me' }),
    language: () => 'en',
    request: vi.fn(async (_path: string) => (pages.length > 1 ? pages.shift() : pages[0])),
    authenticated: () => true,
    menuActive: vi.fn(() => true),
    openFriends: vi.fn(),
    inviteFriend: vi.fn(),
  };
  const banner = createOnlineFriendsBanner(bridge);
  banner.sync();
  return { bridge, banner, element: bridge.host.firstElementChild! };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('finds the only online friend on a later page, invites them, and shows once', async () => {
  // One entry for each of four grounds of refusal: the player's own id, a bot, an offline friend
  // and someone who is no friend.
  const others = [
    friend('me'),
    friend('b', { bot: true }),
    friend('c', { status: 'offline' }),
    friend('d', { friendship: 'none' }),
  ];
  const { bridge, banner, element } = setUp(
    { users: others, nextCursor: 'a&b' },
    { users: [friend('<Ana>')] },
  );
  await wait(1000);
  // The ampersand has to arrive encoded, or b would be read as a parameter of its own.
  expect(bridge.request.mock.lastCall?.[0]).toBe('/social/users?view=friends&limit=24&cursor=a%26b');
  expect(element.textContent).toContain('<Ana> is online');
  element.querySelector<HTMLElement>('[data-action="coop"]')!.click();
  expect(bridge.inviteFriend).toHaveBeenCalledWith(friend('<Ana>'), 'coop');
  // The account was marked as checked when the answer came, so this sync starts no second lookup.
  banner.sync();
  await wait(2000);
  expect(banner.visible()).toBe(false);
});

it('does not count the time under the pointer', async () => {
  const { banner, element } = setUp({ users: [friend('Ana'), friend('Ben')] });
  await wait(5000);
  expect(element.textContent).toContain('2 friends online');
  element.dispatchEvent(new Event('pointerenter'));
  await wait(60_000);
  element.dispatchEvent(new Event('pointerleave'));
  // Shown at 1000 ms, the banner had used 4000 of its 10000 ms when the pointer came, so 6000 are
  // left, however long the pointer stayed.
  await wait(5999);
  expect(banner.visible()).toBe(true);
  await wait(1);
  expect(banner.visible()).toBe(false);
});

it('stays after a press, until the menu is left', async () => {
  const { bridge, banner, element } = setUp({ users: [friend('Ana')] });
  await wait(1000);
  element.dispatchEvent(new Event('pointerdown'));
  await wait(60_000);
  expect(banner.visible()).toBe(true);
  bridge.menuActive.mockReturnValue(false);
  banner.sync();
  expect(banner.visible()).toBe(false);
});

it('gives up on a repeated cursor, tries again after 15 s, and leaves nothing behind', async () => {
  const { bridge, banner } = setUp({ users: [friend('Ana')], nextCursor: 'again' });
  // The second answer repeats its cursor, so the lookup fails at 1000 ms after two requests. The
  // next may be planned from 16000 ms on, and one millisecond earlier a sync sets no timer.
  await wait(15_999);
  banner.sync();
  expect([bridge.request.mock.calls.length, vi.getTimerCount(), banner.visible()]).toEqual([2, 0, false]);
  await wait(1);
  banner.sync();
  expect(vi.getTimerCount()).toBe(1);
  banner.release();
  expect([vi.getTimerCount(), bridge.host.childElementCount]).toEqual([0, 0]);
});
