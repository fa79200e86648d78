// @vitest-environment happy-dom
import { afterEach, describe, expect, it, vi } from 'vitest';
import { find, openConfig, point, press } from '../config.fixture';
import { totalTone } from './percent-controls';

/**
 * Looked up at each use, because a change may render the panel anew and leave an old element
 * detached.
 */
const tile = (id: string) => find(`[data-special-id="${id}"]`);
/**
 * The delta is the sign in the data attribute, 1 for + and -1 for −, and not the size of a step.
 */
const button = (id: string, delta: number) => find(`[data-special-id="${id}"] [data-prob-delta="${delta}"]`);
const zoneOf = (id: string) => tile(id).parentElement?.id;

afterEach(() => {
  // The tests share one document, so tiles left behind could be found by the next one.
  document.body.replaceChildren();
  vi.useRealTimers();
});

describe('special percentages', () => {
  // Totals on either side of each bound. The offsets of 1e-12 imitate the error of summed tenths,
  // which must not turn 20 or 40 orange.
  it.each([
    ['is-red', [0, 9.9, 50.1]],
    ['is-orange', [10, 19.9, 40.1, 50]],
    ['is-purple', [20 - 1e-12, 40 + 1e-12]],
  ])('marks a total %s', (tone, totals) => {
    for (const total of totals) expect(totalTone(total)).toBe(tone);
  });

  it('speeds up while + is held, stops at 100 in all, and undoes as one step', () => {
    vi.useFakeTimers();
    // Together 97.5, so skull can rise by 2.5, from 2 to 4.5.
    const { level, history } = openConfig({ specialSpawnPercents: { skull: 2, bomb: 95.5 } });
    point(button('skull', 1), 'pointerdown');
    const after = (ms: number) => {
      vi.advanceTimersByTime(ms);
      return level().specialSpawnPercents?.skull;
    };
    // The press gives 2.1 and the first repeat, at 360 ms, 2.2. Five fine steps up to 885 ms make
    // 2.7, the snap at 990 ms makes 3, and 250 ms later comes 4. The next whole step is cut to
    // 4.5, where the total is 100.
    expect([359, 1, 525, 105, 250, 5000].map(after)).toEqual([2.1, 2.2, 2.7, 3, 4, 4.5]);
    expect(button('bomb', 1).disabled).toBe(true);
    // The hold has ended without a pointerup, because + can go no further.
    expect(vi.getTimerCount()).toBe(0);
    history.undo();
    // Back to 2 and not to 4, since the whole hold was one history group.
    expect(level().specialSpawnPercents?.skull).toBe(2);
  });

  it('leaves no timer when it is released during a hold', () => {
    vi.useFakeTimers();
    const { session } = openConfig();
    point(button('skull', 1), 'pointerdown');
    // The press has set the first repeat for 360 ms later, and that timer has to go.
    session.releaseInteraction();
    expect(vi.getTimerCount()).toBe(0);
  });

  it('keeps a required special active and above zero', () => {
    const { level } = openConfig({
      specialSpawnPercents: { skull: 0.2, bomb: 0.2 },
      missions: [{ kind: 'block', blockIdx: 'bomb' }],
    });
    // Skull isn't required and goes from 0.2 over 0.1 to 0. The second press on bomb is clamped to
    // its minimum of 0.1 and changes nothing.
    for (const id of ['skull', 'skull', 'bomb', 'bomb']) press(button(id, -1), 'Enter');
    // Would send the tile to the inactive zone if it weren't required.
    point(tile('bomb'), 'dblclick');
    expect(level().specialSpawnPercents).toMatchObject({ skull: 0, bomb: 0.1 });
    expect(tile('bomb').title).toBe('editor.specialRequiredByMission');
    // The lock's own tooltip says the same.
    const lock = tile('bomb').querySelector('[role="img"]')!;
    // The search starts at the lock itself, so its own empty title is found before the tile's.
    expect(lock.closest<HTMLElement>('[title]')?.title).toBe('');
    expect(zoneOf('bomb')).toBe('cfg-specials-active');
  });

  it('shows the lock of a special that only the other mode needs', () => {
    openConfig(
      {
        missions: [],
        coopMissions: [{ kind: 'block', blockIdx: 'bomb' }],
        coopConfig: { secret: { pattern: { '5,0': 'skull' }, rewards: { 0: 'potion' } } },
      },
      { scope: 'all' },
    );
    // A change refreshes without a mission list, and then the missions of both modes count in this
    // scope.
    press(button('bomb', 1), 'Enter');
    expect([tile('bomb').title, tile('skull').title]).toEqual([
      'editor.specialRequiredByMission',
      'editor.specialRequiredBySecret',
    ]);
  });

  it('gives a newly active special no more than is left', () => {
    const { level } = openConfig({ specialSpawnPercents: { skull: 90, bomb: 7 } });
    point(tile('ice'), 'dblclick');
    // With 90 and 7 taken, the default for ice is cut to 3, and the total comes to exactly 100.
    expect(level()).toMatchObject({ specialSpawnChance: 100, specialSpawnPercents: { ice: 3 } });
  });
});

describe('dragging a tile', () => {
  const release = () => point(document, 'pointerup');

  it.each([
    ['moves it', 7, release, 'cfg-specials-inactive'],
    ['needs seven pixels', 6, release, 'cfg-specials-active'],
    [
      'ends with the focus of the window',
      7,
      () => window.dispatchEvent(new Event('blur')),
      'cfg-specials-active',
    ],
  ])('%s', (_name, distance, end, zone) => {
    openConfig();
    // No layout is done here, so the zone is given a box from y 100 to 200. The press at 95 ends
    // at 102 after seven pixels and at 101 after six. Both are inside, so in the second case the
    // threshold alone keeps the tile in place.
    find('#cfg-specials-inactive').getBoundingClientRect = () => new DOMRect(0, 100, 100, 100);
    point(tile('skull'), 'pointerdown', { clientX: 50, clientY: 95 });
    point(document, 'pointermove', { clientX: 50, clientY: 95 + distance });
    end();
    expect(zoneOf('skull')).toBe(zone);
    // However the drag ended, neither the ghost nor a highlight may stay behind.
    expect(find('.cfg-special-drag-ghost, .dragover, .is-pointer-dragging')).toBeNull();
  });

  it('is put back before the screen changes, as a block is', () => {
    const { config } = openConfig();
    find('#cfg-specials-inactive').getBoundingClientRect = () => new DOMRect(0, 100, 100, 100);
    point(tile('skull'), 'pointerdown', { clientX: 50, clientY: 95 });
    point(document, 'pointermove', { clientX: 50, clientY: 105 });
    // The first call ends the drag and says so; the second finds none.
    expect([config._editorLetGo(), config._editorLetGo()]).toEqual([true, false]);
    // The drag's listeners are gone by now, so this pointerup drops nothing.
    release();
    expect(zoneOf('skull')).toBe('cfg-specials-active');
  });
});
