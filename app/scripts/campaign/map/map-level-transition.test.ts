/*
 * Checks the cover's timeline on fake timers, to the millisecond. A frame takes 16 ms, a fade 150
 * ms and a title 2000 ms, so a level's start is called 166 ms after `run`, and the other times are
 * sums of these. The shared `steps` list records what the start, the paint, the gate and the intro
 * did. The last table checks how a global level number becomes a title, with no cover involved.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CampaignStartOverride } from '../campaign-session-state';
import { levelCoverTitle } from './level-cover-title';
import { createMapLevelTransition } from './map-level-transition';
import { createMapPage } from './map-page.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setup() {
  const { document, find, time } = createMapPage();
  const steps: string[] = [];
  const cover = createMapLevelTransition({
    ...time,
    document,
    levelTitle: (level) => (level ? { world: 'WORLD 2', level: `LEVEL ${level}` } : null),
    paintGameplayFrame: () => void steps.push('paint'),
  });
  // Answers whether the title took the key: `holdTitle` prevents the default of the key it accepts
  // and then drops its listener, so later keys come back false.
  const press = (more: object = {}) => {
    const event = Object.assign(new Event('keydown', { cancelable: true }), more);
    document.dispatchEvent(event);
    return event.defaultPrevented;
  };
  const element = () => find('.campaign-map-level-cover');
  /** Prepares a level for so long, then answers what begins it. */
  const level =
    (preparationMs: number): CampaignStartOverride =>
    async (selected, options) => {
      steps.push(`start ${selected} ${options?.deferIntro}`);
      void options?.revealGate.then(() => steps.push('gate'));
      await new Promise((resolve) => setTimeout(resolve, preparationMs));
      return () => steps.push('activate');
    };
  return { cover, steps, press, element, level };
}

it('shows a quick level’s title for two seconds, then the level, and begins it', async () => {
  const { cover, steps, element, level } = setup();
  const done = cover.run(level(300), { globalLevel: 3 });
  await vi.advanceTimersByTimeAsync(16);
  expect(element().className).toBe('campaign-map-level-cover is-covered');
  expect(steps).toEqual([]);
  await vi.advanceTimersByTimeAsync(150);
  expect(element().textContent).toBe('WORLD 2LEVEL 3');
  // The title began at 166 ms and ends at 2166. Preparation and two frames were over by 498, so at
  // 2165 the title alone holds the cover.
  await vi.advanceTimersByTimeAsync(1999);
  expect(steps).toEqual(['start undefined true', 'paint']);
  expect(element().className).toContain('is-covered');
  await vi.advanceTimersByTimeAsync(1 + 149);
  expect(element().className).not.toContain('is-covered');
  expect(steps).not.toContain('activate');
  await vi.advanceTimersByTimeAsync(1);
  await done;
  // The gate's callback is a microtask, while `activate` runs synchronously right after the gate
  // opens; sorting keeps their order out of the check.
  expect([steps.slice(2).sort(), element()]).toEqual([['activate', 'gate'], null]);
});

it('lets a key shorten the title but not the preparation, and keeps that key to itself', async () => {
  const { cover, press, element, level } = setup();
  void cover.run(level(4000), { globalLevel: 3 });
  await vi.advanceTimersByTimeAsync(500);
  // A held key and one that is composing text are left alone, the third ends the title, and the
  // fourth finds no listener any more.
  expect([press({ repeat: true }), press({ isComposing: true }), press(), press()]).toEqual([
    false,
    false,
    true,
    false,
  ]);
  // Now at 4100 ms, while the preparation runs until 4166. Two frames and the fade then end at
  // 4348, before the check at 4400.
  await vi.advanceTimersByTimeAsync(3600);
  expect(element().className).toContain('is-covered');
  await vi.advanceTimersByTimeAsync(300);
  expect(element()).toBeNull();
});

it('lifts from a level that fails, and reports the failure', async () => {
  const { cover, element, press } = setup();
  let gate: PromiseLike<unknown> | undefined;
  const run = cover.run(
    (_, options) => {
      gate = options?.revealGate;
      throw new Error('no level');
    },
    { globalLevel: 3 },
  );
  // Attached before the clock moves, so the rejection finds a handler when it comes at 316 ms.
  const failure = expect(run).rejects.toThrow('no level');
  await vi.advanceTimersByTimeAsync(400);
  await failure;
  // Would hang if the gate stayed shut after a failure.
  await gate;
  expect([element(), press(), vi.getTimerCount()]).toEqual([null, false, 0]);
});

it('opens the gate of a cancelled start but doesn’t begin its level', async () => {
  const { cover, steps, element, level } = setup();
  const done = cover.run(level(600), { globalLevel: 3 });
  await vi.advanceTimersByTimeAsync(300);
  // The start has been under way since 166 ms and ends at 766; the raised generation then skips
  // the paint and the intro.
  cover.cancel();
  expect(element()).toBeNull();
  await vi.advanceTimersByTimeAsync(600);
  await done;
  expect(steps).toEqual(['start undefined true', 'gate']);
});

it('opens the map in the dark, and only for the latest call', async () => {
  const { cover, element } = setup();
  const opened: string[] = [];
  void cover.enterMap(() => opened.push('first'));
  await vi.advanceTimersByTimeAsync(100);
  const entered = cover.enterMap(() => opened.push('second'));
  // The second call began at 100 ms with a new cover, so the screen is dark at 266. The first
  // call's fade ended at 166, found a later generation and left its `open` uncalled.
  await vi.advanceTimersByTimeAsync(166);
  expect([opened, element().className]).toEqual([['second'], 'campaign-map-level-cover is-covered']);
  await vi.advanceTimersByTimeAsync(32 + 150);
  await entered;
  expect(element()).toBeNull();
});

it.each([
  [11, { world: 'WORLD 2', level: 'LEVEL 3' }],
  [17, { world: 'INFERNO', level: 'FINAL' }],
  [99, null],
  [undefined, null],
])('titles global level %s', (globalLevel, title) => {
  const texts: Record<string, string> = {
    'campaignWorlds.transitionWorld': 'WORLD {world}',
    'campaignWorlds.transitionLevel': 'LEVEL {level}',
    'campaignWorlds.transitionFinalChallenge': 'FINAL',
  };
  // World 2 begins at level 9, so 11 is its level 3; 17 is the final encounter, and 99 has no
  // world and so no title.
  const worldForLevel = (level: number) => {
    const world = level > 17 ? null : { id: 2, name: '', levelCount: 8, finalEncounter: level === 17 };
    return { world, start: 9, end: 16, worlds: [] };
  };
  expect(levelCoverTitle(globalLevel, { t: (key) => texts[key]!, worldForLevel })).toEqual(title);
});
