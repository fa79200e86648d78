/*
 * Tests the movement session with a simulated falling piece, and the bot's mode controller with a
 * fake page. Time is advanced by hand in small frames, so no real timers run. The scene logs the
 * controls that the bot uses, with the second at which it used them, while the switch collects
 * announcements and the names of called dependencies. Both builders take overrides, so a test
 * replaces just the dependencies it is about.
 */
import { expect, test, vi } from 'vitest';
import type { BotLevel, RunMode } from '../engine/types';
import type { FallingPiece } from '../piece/types';
import { type BotModeDeps, createAdminBotModeController } from './bot-mode-controller';
import { botSkill } from './bot-skills';
import type { RouteCell } from './landing-routes';
import { type BotMovementDeps, createAdminBotMovementSession } from './movement-session';
import type { BotChoice } from './target-choice';

/** The way of a piece, from its slots. */
function route(...slots: [row: number, col: number][]): RouteCell {
  // Each slot points back to the one before, and the last, the landing, is returned. At least one
  // slot is needed, or null would get out.
  let at: RouteCell | null = null;
  for (const [row, col] of slots) at = { row, col, from: at, horizontalAtRow: 0, horizontalMoves: 0 };
  return at!;
}

/** A piece that falls a row every half second, and a bot that wants it in column 3. */
function createScene(own: Partial<BotMovementDeps> = {}, level: BotLevel = 'expert') {
  const piece = { row: 0, col: 1, spawnAge: 0, fastDrop: false, forceDrop: false } as FallingPiece;
  const scene = { piece: piece as FallingPiece | null, running: true, active: true };
  const log: string[] = [];
  // The scene's own clock: it stands still between calls of play, and the log rounds it to a
  // tenth.
  let seconds = 0;
  const note = (name: string) => log.push(`${name} ${seconds.toFixed(1)}`);
  const chooseTarget = vi.fn<BotMovementDeps['chooseTarget']>(() => ({
    ...({} as BotChoice),
    col: 3,
    row: 13,
    landing: route([0, 1], [0, 2], [4, 2], [4, 3]),
  }));
  const bot = createAdminBotMovementSession({
    current: () => scene.piece,
    typeAt: () => undefined,
    active: () => scene.active,
    running: () => scene.running,
    iceInputLocked: () => false,
    blockingOverlay: () => false,
    skill: () => botSkill(level),
    chooseTarget,
    fastDropStartRow: () => 5,
    trailerCapture: () => false,
    // No chance and no pressure: the drop delay is then the least one, scaled only by the skill,
    // which keeps the logged times fixed.
    random: () => 0,
    opponentPressure: () => 0,
    visualCurrentRow: () => piece.row,
    horizontalRepeatMs: () => 120,
    controlsReversed: () => false,
    moveLeft() {
      note('left');
      piece.col--;
    },
    moveRight() {
      note('right');
      piece.col++;
    },
    startFastDrop() {
      // The session asks for the drop again in each frame once it is due, so only the first
      // request is logged.
      if (!piece.fastDrop) note('drop');
      piece.fastDrop = true;
    },
    ...own,
  });
  function play(duration: number): string[] {
    for (let frame = 0; frame < duration * 100; frame++) {
      // The bot acts before the clock moves on, which is why a first step is logged at 0.0.
      bot.update(0.01);
      seconds += 0.01;
      piece.spawnAge += 0.01;
      // The row follows from the total time, not from the frames of this call, so a second play
      // goes on where the first ended.
      piece.row = Math.floor(seconds / 0.5);
    }
    // Empties the log, so the next play returns only its own moves.
    return log.splice(0);
  }
  return { bot, scene, piece, play, chooseTarget };
}

test('a piece follows its route, each step a row early, and then drops', () => {
  const { play, chooseTarget } = createScene();
  // The turn in row 4 is due in row 3, at 3 * 0.5 = 1.5 seconds. The drop waits for row 5, at 2.5
  // seconds.
  expect(play(4)).toEqual(['right 0.0', 'right 1.5', 'drop 2.5']);
  expect(chooseTarget).toHaveBeenCalledOnce();
});

test.each<[BotLevel, string[]]>([
  ['expert', ['right 0.0', 'right 0.1']],
  ['beginner', ['right 0.0', 'right 0.2']],
])('the %s takes its time between two steps', (level, moves) => {
  // Without a landing to follow, the piece heads straight for column 3. In 0.4 seconds it is still
  // in row 0, so no drop mixes with the steps.
  const chooseTarget = () => ({ ...({} as BotChoice), col: 3, row: 13 });
  expect(createScene({ chooseTarget }, level).play(0.4)).toEqual(moves);
});

test('reversed controls mislead each piece once', () => {
  const chooseTarget = () => ({ ...({} as BotChoice), col: 2, row: 13 });
  const { play } = createScene({ chooseTarget, controlsReversed: () => true });
  // From column 1 the first step goes left to 0, then two steps right reach column 2: only the
  // first is reversed.
  expect(play(0.4)).toEqual(['left 0.0', 'right 0.1', 'right 0.3']);
});

test.each<[BotLevel, number]>([
  ['expert', 2],
  ['beginner', 1],
])('the %s plans %i times when the block under the landing changes', (level, plans) => {
  let below = 1;
  // Row 14 lies right under the landing in row 13. The first play records its block, so the change
  // must come after it; only a wary skill keeps such a record.
  const { play, chooseTarget } = createScene({ typeAt: (row) => (row === 14 ? below : undefined) }, level);
  play(1);
  below = 2;
  play(1);
  expect(chooseTarget).toHaveBeenCalledTimes(plans);
});

test('the expert plans again when its piece has fallen past a turn', () => {
  // The piece can't move right, and row 1 is full, type 0 being a block as well. At 0.5 seconds it
  // falls to row 1 with its turn in row 0 untaken, so the plan fails. The new plan starts from row
  // 1 and holds for the remaining 0.4 seconds.
  const walled = { typeAt: (row: number) => (row === 1 ? 0 : undefined), moveRight() {} };
  const { play, chooseTarget } = createScene(walled);
  play(0.9);
  expect(chooseTarget).toHaveBeenCalledTimes(2);
});

test('nothing counts down while the piece slides', () => {
  const { piece, play } = createScene({ fastDropStartRow: () => 0 });
  // Any object counts as a slide. The session then returns before it plans, so the first step
  // comes at 2.0 although the piece has been falling all the while.
  piece.iceSlide = {} as FallingPiece['iceSlide'];
  expect(play(2)).toEqual([]);
  piece.iceSlide = null;
  expect(play(0.1)).toEqual(['right 2.0']);
});

test('a changed board stops the drop and has the piece planned again', () => {
  const { bot, scene, piece, play, chooseTarget } = createScene();
  play(3);
  expect(bot.invalidateAfterBoardChange()).toBe(true);
  expect(piece.fastDrop).toBe(false);
  play(0.1);
  expect(chooseTarget).toHaveBeenCalledTimes(2);

  // A forced drop isn't the bot's to stop, so it survives the change of board.
  piece.fastDrop = piece.forceDrop = true;
  bot.invalidateAfterBoardChange();
  expect(piece.fastDrop).toBe(true);
  scene.active = false;
  expect(bot.invalidateAfterBoardChange()).toBe(false);
});

test('a ready plan is followed without planning', () => {
  const { bot, piece, play, chooseTarget } = createScene();
  // The plan names the current piece, so the session takes it as already planned. Without a row
  // for the fast drop that row is Infinity, and no drop follows the step.
  bot.setPlan({ current: piece, col: 0 });
  expect(play(1)).toEqual(['left 0.0']);
  expect(chooseTarget).not.toHaveBeenCalled();
});

/** A bot's switch, in a game that runs. */
function createSwitch(own: Partial<BotModeDeps> = {}) {
  const runMode: Pick<RunMode, 'adminBot' | 'adminBotLevel' | 'demo'> = {
    adminBot: false,
    adminBotLevel: 'expert',
    demo: false,
  };
  // Read when the controller asks, like the rights, so a test can change them after the switch is
  // built.
  const page = { startScreen: 'none', classes: new Set<string>() };
  const rights = { shortcuts: true };
  const said: string[] = [];
  const calls: string[] = [];
  const document = {
    getElementById: () => ({ style: { display: page.startScreen } }),
    body: {
      classList: {
        toggle: (name: string, on: boolean) => (on ? page.classes.add(name) : page.classes.delete(name)),
        remove: (name: string) => page.classes.delete(name),
      },
    },
  } as unknown as Document;
  // Builds a dependency that only records its name; the order of the calls can then be checked.
  const note = (name: string) => () => void calls.push(name);
  const mode = createAdminBotModeController({
    document,
    runMode,
    isBotRunner: () => false,
    canUseTestingShortcuts: () => rights.shortcuts,
    resetMovement: note('movement'),
    invalidatePiece: note('replan'),
    resetForecast: note('forecast'),
    ensureForecast: note('look ahead'),
    resetDecisions: note('decisions'),
    clearOffers: note('offers'),
    cancelKeyboard: note('keyboard'),
    cancelMouse: note('mouse'),
    resetSimulationTime: note('clock'),
    announce: (text) => said.push(text),
    updateMovement: note('move'),
    ...own,
  });
  return { mode, runMode, page, rights, said, calls };
}

test('the switch goes through the levels and off again', () => {
  const { mode, said, page, runMode } = createSwitch();
  const isOn = [1, 2, 3, 4].map(() => mode.cycle());
  expect(isOn).toEqual([true, true, true, false]);
  expect(said).toEqual(['BOT MODE PRINCIPIANTE', 'BOT MODE INTERMEDIO', 'BOT MODE EXPERT', 'BOT MODE OFF']);
  // Whatever classes the levels put on the body must be gone once the fourth turn switches the bot
  // off.
  expect([...page.classes]).toEqual([]);
  expect(runMode.adminBot).toBe(false);
});

test.each<[string, { startScreen?: string; demo?: boolean; shortcuts?: boolean }]>([
  ['over the menu', { startScreen: '' }],
  ['in the demo', { demo: true }],
  ['for a player', { shortcuts: false }],
])('it stays off %s', (_, { startScreen = 'none', demo = false, shortcuts = true }) => {
  const { mode, page, runMode, rights, said } = createSwitch();
  page.startScreen = startScreen;
  runMode.demo = demo;
  rights.shortcuts = shortcuts;
  expect(mode.setMode(true)).toBe(false);
  // A refused switch still announces that the bot is off.
  expect(said).toEqual(['BOT MODE OFF']);
  expect([...page.classes]).toEqual([]);
});

test('it goes off silently with the administrator, but not in an instance of its own', () => {
  const { mode, rights, said, calls, runMode } = createSwitch();
  mode.setMode(true, { announce: false });
  mode.update(0.1);
  rights.shortcuts = false;
  mode.update(0.1);
  // Only the first update moves the piece: by the second the right is gone, and the bot switches
  // itself off instead.
  expect(calls.filter((call) => call === 'move')).toHaveLength(1);
  expect(said).toEqual([]);
  expect(runMode.adminBot).toBe(false);

  // A bot runner may switch on without the right to the shortcuts.
  const runner = createSwitch({ isBotRunner: () => true, canUseTestingShortcuts: () => false });
  expect(runner.mode.setMode(true)).toBe(true);
});

test('only a new level plans the piece again', () => {
  const { mode, calls } = createSwitch();
  // The current level is accepted but changes nothing. 'toString' is a name that plain objects
  // inherit, so a careless lookup in a table of levels would find it.
  expect([mode.setLevel('expert'), mode.setLevel('toString')]).toEqual([true, false]);
  expect(calls).toEqual([]);
  expect(mode.setLevel('beginner')).toBe(true);
  expect(calls).toEqual(['replan', 'offers']);
});
