/*
 * Sends made-up keydown events through the real runtime and checks which ports it calls. The setup
 * helper builds a fresh runtime whose stub ports write readable strings to one shared log, and
 * press and takes both empty that log, so each result covers a single key. The clock, runMode,
 * held and missions it returns are the very objects the ports hold, so a test changes the game's
 * state by writing to them between presses.
 */
import { expect, test } from 'vitest';
import type { HeldGameplayInput } from '../game/piece/types';
import { createGameplayKeyActionRuntime, type GameplayKeyActionPorts } from './gameplay-key-action-runtime';

function setup({ admin = false, answered = false } = {}) {
  const calls: string[] = [];
  // Makes a port that logs its name and arguments joined by spaces, so _useItemSlot called with 3
  // leaves "item 3".
  const note =
    (call: string) =>
    (...values: unknown[]) =>
      void calls.push([call, ...values].join(' '));
  const clock = { now: 0 };
  const runMode = { running: true, coop: false, demo: false, inferno: false, survival: false };
  const runProgress = { score: 0 };
  const held = { direction: 0, downHeld: false } as HeldGameplayInput;
  const missions = [{ count: 3, completed: 1 }];
  const ports = {
    _runMode: runMode,
    _runProgress: runProgress,
    _missionState: { currentMissions: missions },
    // Null means that no key counts as held, as when the key that is down has answered a dialog.
    _latestPhysicalKeyboardGameplayHold: () => (answered ? null : {}),
    _inferno: { active: true, damage: note('damage') },
    _survivalRun: { advanceLevel: note('survival level') },
    _consumeGameplayKey: note('consumed'),
    _markKeyboardGameplayInput() {},
    _canUseTestingShortcuts: () => admin,
    _versusHorizontalInputDirection: (direction: number) => direction,
    _setPortalSlideDirFromInput() {},
    moveLeft: note('left'),
    moveRight: note('right'),
    startFastDrop: note('fast'),
    hardDrop: note('hard'),
    _canRotateCurrentBlock: () => true,
    _rotateCurrentBlockClockwise: note('turn'),
    _useItemSlot: note('item'),
    _addToXP: note('xp'),
    _openAdminUpgradeSelector: note('upgrades'),
    _launchAdminJackpotTest: note('jackpot'),
    _requestBoardFlip: note('flip'),
    updateMissionUI() {},
    // Writes down runMode during the call itself, because the skip flag is off again by the time
    // press returns.
    advanceLevelFromMissions: () => void calls.push(`advance ${JSON.stringify(runMode)}`),
    updateUI() {},
    _updateRankDisplay() {},
    triggerScoreCounter() {},
    now: () => clock.now,
    pause: note('pause'),
    cycleBot: note('bot'),
    heldInput: () => held,
    startHeldMove: note('hold'),
    random: () => 0,
  } as unknown as GameplayKeyActionPorts;
  const actions = createGameplayKeyActionRuntime(ports);
  return {
    actions,
    clock,
    runMode,
    runProgress,
    held,
    missions,
    press(key: string, details: Partial<KeyboardEvent> = {}): string[] {
      actions({ key, code: '', target: null, ...details } as KeyboardEvent);
      // Consuming is left out here, so an empty list doesn't prove that the key was ignored; takes
      // answers that.
      return calls.splice(0).filter((call) => !call.startsWith('consumed'));
    },
    /** Whether the key was kept from the page. */
    takes(key: string, details: Partial<KeyboardEvent> = {}): boolean {
      calls.length = 0;
      actions({ key, code: '', target: null, ...details } as KeyboardEvent);
      return calls.splice(0).some((call) => call.startsWith('consumed'));
    },
  };
}

test.each([
  { key: 'ArrowLeft', does: ['hold -1', 'left false'], repeated: [] },
  { key: 'D', does: ['hold 1', 'right false'], repeated: [] },
  { key: 's', does: ['fast'], repeated: ['fast'] },
  { key: ' ', does: ['hard'], repeated: ['hard'] },
  { key: 'w', does: ['turn'], repeated: [] },
  { key: '3', does: ['item 3'], repeated: [] },
  { key: 'P', does: ['pause'], repeated: [] },
])('$key plays, and its repeats do what they should', ({ key, does, repeated }) => {
  const { press } = setup();
  expect(press(key)).toEqual(does);
  expect(press(key, { repeat: true })).toEqual(repeated);
});

test.each(['a', 's', ' '])('a dialog was answered with %j, which plays nothing by being held', (key) => {
  const { press, actions } = setup({ answered: true });
  expect(press(key, { repeat: true })).toEqual([]);
  // Even a fresh press doesn't arm the repeats that follow its release: for Space, handleKeyUp
  // clears what the press had set.
  press(key);
  actions.handleKeyUp({ key, code: '' } as KeyboardEvent);
  expect(press(key, { repeat: true })).toEqual([]);
});

test('Space that is let go while nobody listens drops nothing afterwards', () => {
  const { press, actions } = setup();
  press(' ');
  const held = press(' ', { repeat: true });
  // Stands for a release that was never heard. Without it the second repeat would log "hard" like
  // the first.
  actions.resetDebugScoreHold();
  expect([held, press(' ', { repeat: true })]).toEqual([['hard'], []]);
});

test('what is pressed between two pieces waits for the next', () => {
  const { press, runMode, held } = setup();
  runMode.running = false;
  expect([...press('a'), ...press('s'), ...press(' '), ...press('1')]).toEqual([]);
  // Nothing moved, yet the direction and the drop are remembered for the piece to come.
  expect(held).toMatchObject({ direction: -1, downHeld: true });
});

test('testing shortcuts need the administrators’ mode and a running game', () => {
  const keys = ['b', 'x', 'c', 'j', 'r', 'l', 'h'];
  const player = setup();
  // Without the mode the keys aren't even consumed, so the page still gets them.
  expect(keys.filter((key) => player.takes(key))).toEqual([]);
  const admin = setup({ admin: true });
  expect(keys.filter((key) => admin.takes(key))).toEqual(keys);
  admin.runMode.running = false;
  expect(keys.filter((key) => admin.takes(key))).toEqual([]);
});

test('R turns the board only as a plain key outside of text fields', () => {
  const { press } = setup({ admin: true });
  // Its closest finds a match for whatever is asked, which is enough to pass for a text field.
  const field = { closest: () => ({}) } as unknown as EventTarget;
  expect(press('r')).toEqual(['flip']);
  expect([...press('r', { ctrlKey: true }), ...press('r', { target: field })]).toEqual([]);
});

test('testing score grows tenfold after one second and again after two', () => {
  const { actions, clock, press, runProgress } = setup({ admin: true });
  const gain = (now: number, repeat: boolean): number => {
    const before = runProgress.score;
    clock.now = now;
    press('h', { repeat });
    return runProgress.score - before;
  };
  // The first press starts the hold at 0, so the order matters: 999 ms still gives 1 × 1000, 1000
  // ms gives 10 × 1000 and 2000 ms gives 100 × 1000.
  expect([gain(0, false), gain(999, true), gain(1000, true), gain(2000, true)]).toEqual([
    1000, 1000, 10000, 100000,
  ]);
  // The release forgets the start, so the repeat at 2100 begins a new hold of 0 ms. Otherwise it
  // would add 100000.
  actions.handleKeyUp({ key: 'H', code: 'KeyH' } as KeyboardEvent);
  expect(gain(2100, true)).toBe(1000);
});

test('L skips ahead in each kind of game, and marks the skip only while it lasts', () => {
  const { press, runMode, missions } = setup({ admin: true });
  expect(press('l')[0]).toContain('"testingLevelSkip":true');
  expect(runMode).toMatchObject({ testingLevelSkip: false });
  // The skip fills the mission up from 1 to its count of 3.
  expect(missions[0].completed).toBe(3);
  runMode.survival = true;
  expect(press('l')).toEqual(['survival level']);
  // Survival stays on, so this also checks that Inferno is asked first.
  runMode.inferno = true;
  expect(press('l')).toEqual(['damage 1000']);
});
