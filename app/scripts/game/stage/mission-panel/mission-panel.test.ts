/*
 * Runs the panel controller against a small list that knows the order of its rows, with faked
 * timers in place of real waiting. The panel helper returns the controller with its list, its
 * missions and the sound spy; a test changes the missions, calls render again and reads the rows
 * as "uid: count". Covered are the tick and the slide, missions completed together, a change of
 * level, and the rows that Inferno swaps at once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import type { Mission } from '../../outcome/types';
import { createElementDouble, type ElementDouble } from '../hud/hud-page.fixture';
import { createMissionPanelController } from './mission-panel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const ROW_HEIGHT = 80;

type RowDouble = ReturnType<typeof createRow>;

/** The list lays its rows out one below the other. */
function createList() {
  const list = {
    isConnected: true,
    children: [] as RowDouble[],
    replaceChildren: (...rows: RowDouble[]) => {
      list.children = rows;
    },
  };
  return list;
}

function createRow(list: { children: unknown[] }, uid: number) {
  const parts: Record<string, ElementDouble> = {
    '.mission-fill': createElementDouble(),
    '.mission-count': createElementDouble(),
    '.mission-label': createElementDouble(),
  };
  const row = {
    ...createElementDouble(),
    parts,
    querySelector: (selector: string) => parts[selector],
    // Worked out from the row's present place, so taking out a row above moves it by 80 at once,
    // as layout would. The slide is measured from that difference.
    get offsetTop(): number {
      return list.children.indexOf(row) * ROW_HEIGHT;
    },
    remove: () => {
      list.children = list.children.filter((other) => other !== row);
    },
  };
  row.dataset.uid = String(uid);
  return row;
}

const mission = (_uid: number, completed = 0): Mission => ({ kind: 'simple', count: 5, completed, _uid });

function panel(missions: Mission[], isInferno = false) {
  const list = createList();
  // Held in an object so that a test can put in a whole new array, which getMissions then returns.
  const state = { missions };
  const playMissionCompleteSound = vi.fn();
  const controller = createMissionPanelController({
    document: {
      getElementById: () => list,
      // The heading's panel is never found, so writeHeading changes nothing in these tests.
      querySelector: () => null,
    } as unknown as Document,
    window: globalThis as unknown as RuntimeWindow,
    translate: (key) => key,
    getMissions: () => state.missions,
    isSurvival: () => false,
    isDeathmatch: () => false,
    isInferno: () => isInferno,
    updateRank: () => {},
    buildMissionElement: ({ _uid }) => createRow(list, _uid) as unknown as HTMLElement,
    missionProgressText: ({ count, completed }) => String(count - completed),
    missionLabel: ({ kind }) => kind,
    syncAssigneeBadges: () => {},
    renderSurvival: () => {},
    renderDeathmatch: () => {},
    playMissionCompleteSound,
  });
  const rows = () =>
    list.children.map(({ dataset, parts }) => `${dataset.uid}: ${parts['.mission-count']!.textContent}`);
  return { ...controller, state, list, rows, playMissionCompleteSound };
}

it('shows a tick, takes the row out and slides the others up', () => {
  const missions = [mission(1), mission(2, 2), mission(3)];
  const { render, rows, list, playMissionCompleteSound } = panel(missions);
  render();
  expect(rows()).toEqual(['1: 5', '2: 3', '3: 5']);
  expect(list.children[1]!.parts['.mission-fill']!.style.width).toBe('40%');

  missions[0]!.completed = 5;
  render();
  // The second render must neither chime again nor write a number over the tick: the first one has
  // marked the mission as _removing.
  render();
  expect(rows()).toEqual(['1: ✓', '2: 3', '3: 5']);
  expect(playMissionCompleteSound).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(520);
  expect(rows()).toEqual(['2: 3', '3: 5']);
  // The two rows stood at 80 and 160 and now stand at 0 and 80, so both start their slide 80
  // lower.
  expect(list.children.map((row) => row.animations[0]?.frames[0]?.transform)).toEqual([
    'translateY(80px)',
    'translateY(80px)',
  ]);
});

it('lets two missions that one landing completed leave together, with one chime', () => {
  const missions = [mission(1), mission(2), mission(3)];
  const { render, rows, playMissionCompleteSound } = panel(missions);
  render();
  missions[0]!.completed = 5;
  // 7 of 5 is complete too: going past the goal counts like reaching it.
  missions[2]!.completed = 7;
  render();
  expect(playMissionCompleteSound).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(520);
  expect(rows()).toEqual(['2: 5']);
});

it('never touches the next level from the last one', () => {
  const { render, rows, state } = panel([mission(1), mission(2)]);
  render();
  state.missions[0]!.completed = 5;
  render();
  state.missions = [mission(3), mission(4)];
  render();
  // The tick of mission 1 was still waiting. Building the new rows has to clear its timer, or it
  // would fire in the next level.
  expect(vi.getTimerCount()).toBe(0);
  expect(rows()).toEqual(['3: 5', '4: 5']);
});

it('puts the missions that the boss sets next in the place of the old ones', () => {
  const { render, rows, state, playMissionCompleteSound } = panel([mission(1), mission(2)], true);
  render();
  // Filling an empty list replaces nothing, so it makes no sound.
  expect(playMissionCompleteSound).not.toHaveBeenCalled();
  // Mission 2 keeps its row and shows its tick in place, while mission 3 takes the place of
  // mission 1. The chime is for that replacement, not for the tick.
  state.missions = [mission(2, 5), mission(3)];
  render();
  expect(rows()).toEqual(['2: ✓', '3: 5']);
  expect(playMissionCompleteSound).toHaveBeenCalledTimes(1);
});
