/*
 * Drives the view of the gem card and the ending through a fixture page, with fake timers that
 * each test moves on by hand. ending() opens the pages with data that a test can change in part,
 * and gives back helpers that press a key, wait out a page turn and read the page number. The
 * tests then follow a key or button to the page it leads to, and from the last page to the
 * callback that closes the ending. A table of number, time and text size formats stands at the
 * end.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createCampaignEndgameStats } from './campaign-endgame-stats';
import { endingTextSize, formatCount, formatPlayTime, formatRank, formatShare } from './ending-format';
import type { EndingData } from './ending-types';
import { storyPage } from './story-page.fixture';
import { createInfernoVictoryView } from './victory-view';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * A whole page turn: 230 ms of fading, a 16 ms animation frame and 250 ms of settling, 496 ms in
 * all. Before that has passed the view ignores a further turn.
 */
const TURN_MS = 230 + 16 + 250;
/**
 * From the key on the last page to the callback: 32 + 2500 + 27 × 110 + 3000 + 1100 = 9602 ms. The
 * 27 is the length of the key itself, not of a translated text.
 */
const OUTRO_STEPS_MS = 2 * 16 + 2500 + 'inferno.victory.outroThanks'.length * 110 + 3000 + 1100;

function ending(changes: Partial<EndingData> = {}, prepare?: (page: ReturnType<typeof storyPage>) => void) {
  const page = storyPage();
  // Runs before the view exists, so a test can still replace parts of the document that the view
  // will use.
  prepare?.(page);
  const view = createInfernoVictoryView(page.deps);
  const storage = { getItem: () => null } as unknown as Storage;
  const data: EndingData = {
    score: 1,
    stats: createCampaignEndgameStats({ storage }).snapshot(),
    items: [],
    cards: [],
    legends: [],
    worldMaps: [],
    runDurationSeconds: null,
    totalPlaySeconds: null,
    locale: 'en',
    rank: null,
    completionPercent: null,
    ...changes,
  };
  const closed = vi.fn();
  view.showEndgame(closed, data);
  const at = () => Number((page.find('.inferno-endgame-content').dataset as DOMStringMap).page);
  const turn = (key = 'a') => {
    const taken = page.press(key);
    vi.advanceTimersByTime(TURN_MS);
    return taken;
  };
  return { ...page, view, closed, at, turn };
}

describe('the ending', () => {
  it('turns one page for a key, back with the left arrow, and keeps every key', () => {
    const { at, turn, press } = ending();
    // There is no page before the first, yet the key counts as taken.
    expect([turn('ArrowLeft'), at()]).toEqual([true, 1]);
    press();
    press();
    // The second press falls into the running turn and this one is a held key. Both are kept from
    // the page without turning it, so the ending stands on page 2 and not on 3 or 4.
    expect(press('a', true)).toBe(true);
    vi.advanceTimersByTime(TURN_MS);
    expect(at()).toBe(2);
    turn('ArrowLeft');
    expect(at()).toBe(1);
  });

  it('closes over a black that outlasts the way to the menu', () => {
    const { view, closed, turn, press, find, at } = ending();
    for (let page = 1; page < 7; page++) turn();
    expect(at()).toBe(7);
    // The menu releases the view on its way.
    closed.mockImplementation(() => view.release());
    press();
    vi.advanceTimersByTime(OUTRO_STEPS_MS - 200);
    expect([closed.mock.calls.length, press()]).toEqual([0, true]);
    vi.advanceTimersByTime(200);
    // The view is closed by now, but the black is still up and goes on taking keys and the
    // controller.
    expect([closed.mock.calls.length, view.active, press()]).toEqual([1, false, true]);
    expect(view.handleGamepad({ buttons: [] } as unknown as Gamepad, () => true)).toBe(true);
    vi.advanceTimersByTime(16 + 2400);
    // Once the black has gone, keys pass through again and no timer is left behind.
    expect([find('.inferno-endgame-outro'), press(), vi.getTimerCount()]).toEqual([null, false, 0]);
  });

  it('of a community campaign has no legends and closes at once', () => {
    const { closed, turn, press, at, find } = ending({
      communityCampaign: true,
      endingText: 'x'.repeat(150),
    });
    expect(find('.inferno-endgame-message').style.fontSize).toBe('25.75px');
    for (let page = 1; page < 6; page++) turn();
    expect(at()).toBe(6);
    // No time is advanced after this key: the callback has to come within the press itself.
    press();
    expect(closed).toHaveBeenCalledOnce();
  });

  it.each([
    ['keeps', 'have room above the prompt', 410, 'pre-line'],
    ['lets flow', 'would run over the prompt', 420, ''],
  ])(
    "%s its creator's lines where they %s, also after a look at the next page",
    (_, _where, height, kept) => {
      const { find, turn } = ending(
        { communityCampaign: true, endingText: 'Thank you!\nSee you' },
        (page) => {
          const { document } = page.deps;
          // Bound and kept aside, because the replacement below calls it and would otherwise call
          // itself.
          const create = document.createElement.bind(document);
          // The prompt takes its room only once it has words.
          const room = () => (page.find('.inferno-endgame-prompt').textContent ? 400 : 425);
          // The height of the room is a getter, so it depends on the moment of asking: 400 with
          // words in the prompt, 425 without. A page rendered before its prompt would be measured
          // against 425, and the 420 case would no longer tell the difference.
          const sizes = { clientHeight: { get: room }, scrollHeight: { value: height } };
          document.createElement = (tag: string) => Object.defineProperties(create(tag), sizes);
        },
      );
      const lines = () => find('.inferno-endgame-message').style.whiteSpace;
      expect(lines()).toBe(kept);
      turn();
      // Coming back renders the first page again, and the second measurement must agree with the
      // first.
      turn('ArrowLeft');
      expect(lines()).toBe(kept);
    },
  );

  it('turns with the shoulders of a controller, but never finishes with them', () => {
    const { view, at, closed, turn } = ending({ communityCampaign: true });
    const push = (button: number) => {
      const pad = { buttons: Array(16).fill({}) } as unknown as Gamepad;
      // The buttons of the pad are all alike; which one was pushed is decided by this callback
      // alone.
      view.handleGamepad(pad, (_, index) => index === button);
      vi.advanceTimersByTime(TURN_MS);
      return at();
    };
    // From page 1: 5 goes on to 2, 15 to 3, 4 goes back to 2, and 0, which has no direction,
    // advances to 3.
    expect([push(5), push(15), push(4), push(0)]).toEqual([2, 3, 2, 3]);
    for (let page = 3; page < 6; page++) turn();
    expect([push(15), closed.mock.calls.length]).toEqual([6, 0]);
  });
});

it('carries the gem from the boss to the card, and drops it with the card', () => {
  const { view, document, find, press } = ending();
  const gem = document.createElement('img');
  // A gem that is not in the document cannot be captured; the same one can after it joins the
  // stage.
  expect(view.captureGem(gem)).toBe(false);
  document.getElementById('stage')!.append(gem);
  expect(view.captureGem(gem)).toMatchObject({ left: 0 });
  const goOn = vi.fn();
  view.showGem(goOn);
  expect(find('.inferno-gem-slot').children[0]).toBe(gem);
  press();
  expect([goOn.mock.calls.length, gem.isConnected, view.active]).toEqual([1, false, false]);
});

// Counts are cut, not rounded, and do not go below 0; a missing value or a rank of 0 becomes a
// dash. The clef takes two UTF-16 units, so its size shows that characters are counted: 110, not
// 220.
it.each([
  [formatCount('1234.9', 'en'), '1,234'],
  [formatCount(-3, 'en'), '0'],
  [formatRank(1200, 'en'), '#1,200'],
  [formatRank(0, 'en'), '—'],
  [formatShare(2.5, 'es'), '2,5%'],
  [formatShare(null, 'en'), '—'],
  [formatPlayTime(59), '0 h 00 min'],
  [formatPlayTime(123 * 60), '2 h 03 min'],
  [formatPlayTime(null), '—'],
  [endingTextSize('𝄞'.repeat(110)), 28.75],
  [endingTextSize('x'.repeat(300)), 18],
])('writes %s', (written, expected) => {
  expect(written).toBe(expected);
});
