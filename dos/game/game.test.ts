/** The whole program in the emulator, held against what the page reads and writes. */
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { ClassicFinish, ClassicRecord } from '../../app/scripts/classic/classic-record.ts';
import { textOf } from '../../app/scripts/classic/drive/dos-bytes.ts';
import { ascii } from '../../app/scripts/classic/drive/drive.fixture.ts';
import type { DriveTimers } from '../../app/scripts/classic/drive/drive-poll.ts';
import { readClassicFinishes, readClassicRecords } from '../../app/scripts/classic/drive/event-files.ts';
import {
  watchClassicFinishes,
  watchClassicPortals,
  watchClassicRecords,
} from '../../app/scripts/classic/drive/event-watchers.ts';
import {
  isValidClassicHighScores,
  isValidClassicSettings,
} from '../../app/scripts/classic/drive/stored-file-rules.ts';
import { smallClassicCampaign } from '../../app/scripts/rules/classic/campaign.fixture.ts';
import {
  type ClassicCampaign,
  type ClassicLevel,
  encodeClassicLevels,
} from '../../app/scripts/rules/classic/campaign-file.ts';
import { buildBundle } from '../bundle.ts';
import { KEYS, type Pc, startPc } from '../emulator.fixture.ts';
import { boardOf } from '../levels/first-campaign.ts';
import { BOARD_Y, SCREEN_WIDTH, SOLO_BOARD_X } from './art-layout.ts';

const PATIENCE = { timeout: 100_000, interval: 100 };
// The program keeps time like a real PC, and a test plays several of its games.
vi.setConfig({ testTimeout: 400_000 });
const LOW_TABLE = ascii('OLD 9 1 1\n'.repeat(5));
let bundle: Uint8Array;
beforeAll(() => {
  bundle = buildBundle();
});

async function boot(files: Record<string, Uint8Array>, skipIntro = true): Promise<Pc> {
  const pc = await startPc(bundle, { files, skipIntro });
  onTestFinished(() => pc.instance.exit());
  return pc;
}

const awaitFile = (pc: Pc, name: string) => vi.waitUntil(() => pc.read(name), PATIENCE);
const colourAt = (pc: Pc, x: number, y: number) => pc.screen().subarray(3 * (y * SCREEN_WIDTH + x));
/** Of a card's or a panel's frame. */
const isGolden = (pc: Pc, x: number, y: number) => colourAt(pc, x, y)[0] > 180;

/** The first piece, which can only be a 1, lands on a row of its twins near the top and wins. */
function wonByItself(): ClassicCampaign {
  const board = () => boardOf(`...1.... ...#....${' ........'.repeat(7)}`);
  return smallClassicCampaign({ timer: 1, target: 1, pool: 1, speed: 100, boards: [board(), board()] });
}

/** Won by who steers to the only twin, at the far right. Any other has no room for the first piece, and soon no life. */
function wonAtTheRight(): Uint8Array {
  const board = boardOf(`...#.... .......1 .......#${' ........'.repeat(7)}`);
  const campaign = smallClassicCampaign({
    timer: 0,
    target: 1,
    pool: 1,
    speed: 100,
    boards: [board, board],
  });
  return encodeClassicLevels(campaign, { world: 4 });
}

/** Cuts a guardian's words short, which would take five seconds. */
async function passGuardian(pc: Pc): Promise<void> {
  // The line above the door, which no other screen has there.
  const isThere = () => colourAt(pc, 30, 21)[1] > 110;
  await vi.waitUntil(isThere, PATIENCE);
  await pc.press(KEYS.enter);
  await vi.waitUntil(() => !isThere(), { ...PATIENCE, interval: 20 });
}

let twoPlayers: Uint8Array | undefined;

/** Gives the settings file that the program writes for it. */
async function chooseTwoPlayers(): Promise<Uint8Array> {
  if (twoPlayers) return twoPlayers;
  const pc = await boot({});
  await awaitFile(pc, 'QVINTRO.DAT');
  await pc.press(KEYS.down);
  await pc.press(KEYS.enter);
  twoPlayers = await awaitFile(pc, 'QX3.DAT');
  return twoPlayers;
}

test('the menu is reported only after the intro, which Enter cuts short', async () => {
  const pc = await boot({}, false);
  // The moon.
  await vi.waitUntil(() => pc.instance.width() === SCREEN_WIDTH && colourAt(pc, 268, 105)[0] > 150, PATIENCE);
  expect(await pc.read('QVINTRO.DAT')).toBeUndefined();
  await pc.press(KEYS.enter);
  await awaitFile(pc, 'QVINTRO.DAT');
});

test('a key pressed too often does nothing to a screen that is not seen yet', async () => {
  const pc = await boot({});
  const pressTwice = () => {
    for (const pressed of [true, false, true, false]) pc.instance.sendKeyEvent(KEYS.enter, pressed);
  };
  const awaitTitle = () => vi.waitUntil(() => isGolden(pc, 212, 140), PATIENCE);
  const awaitPanel = () => vi.waitUntil(() => isGolden(pc, 12, 100), PATIENCE);
  await awaitFile(pc, 'QVINTRO.DAT');
  await pc.press(KEYS.up);
  pressTwice();
  await awaitPanel();
  pressTwice();
  await awaitTitle();
  // From the scores to the options, whose first row turns the sound off.
  for (const key of [KEYS.up, KEYS.up]) await pc.press(key);
  pressTwice();
  await awaitPanel();
  expect(await pc.read('QX3.DAT')).toBeUndefined();
});

test('the saved choice of two players holds at the next start, and their game is reported', async () => {
  const saved = await chooseTwoPlayers();
  expect([isValidClassicSettings(saved), saved[16]]).toEqual([true, 2]);

  // They open the third door and then run out of time.
  const campaign = wonByItself();
  Object.assign(campaign.worlds[3].levels[0], {
    target: 99,
    boards: [boardOf('........'), boardOf('........')],
  });
  const levels = encodeClassicLevels(campaign, { world: 3 });
  const next = await boot({ 'QX3.DAT': saved, 'HISCORES.DAT': LOW_TABLE, 'LEVELS.DAT': levels });
  await awaitFile(next, 'QVINTRO.DAT');
  await next.press(KEYS.enter);
  // The third one's challenge and farewell, and the fourth one's challenge.
  for (let time = 0; time < 3; time++) await passGuardian(next);
  const finishes = readClassicFinishes(await awaitFile(next, 'QVFIN.DAT'));
  // Whoever leaves now, before anything is signed, loses neither's score.
  await vi.waitUntil(
    async () => /^(AAA \d+ 4 1\r\n){2}OLD/.test(textOf((await next.read('HISCORES.DAT'))!)),
    PATIENCE,
  );
  const unsigned = readClassicRecords((await next.read('QVOPEN.DAT'))!);
  const records = await vi.waitUntil(async () => {
    await next.press(KEYS.enter);
    const read = readClassicRecords((await next.read('QVRECS.DAT')) ?? new Uint8Array());
    return read.length === 2 && read;
  }, PATIENCE);

  const end = { world: 4, level: 1, cause: 'timeout' };
  expect(finishes).toMatchObject([{ sequence: 1, score: records[0].score, ...end }]);
  expect(finishes[0].durationSeconds).toBeGreaterThan(15);
  expect(finishes[0].durationSeconds).toBeLessThan(300);
  expect(records).toMatchObject([
    { sequence: 1, player: 1, initials: 'AAA', ...end },
    { sequence: 2, player: 2, initials: 'AAA', ...end },
  ]);
  expect(unsigned).toEqual(records.map((record) => ({ ...record, initials: '' })));
  expect([await next.read('QVPORT3.DAT'), await next.read('QVPORT4.DAT')].map(Boolean)).toEqual([
    true,
    false,
  ]);
  const table = (await next.read('HISCORES.DAT'))!;
  expect(isValidClassicHighScores(table)).toBe(true);
  expect(textOf(table)).toBe(
    `AAA ${records[0].score} 4 1\r\nAAA ${records[1].score} 4 1\r\n${'OLD 9 1 1\r\n'.repeat(3)}`,
  );

  // The next game begins at the door that they reached.
  const settings = await awaitFile(next, 'QX3.DAT');
  expect(isValidClassicSettings(settings)).toBe(true);
  const later = await boot({ 'QX3.DAT': settings, 'LEVELS.DAT': encodeClassicLevels(wonByItself()) });
  await awaitFile(later, 'QVINTRO.DAT');
  await later.press(KEYS.enter);
  await passGuardian(later);
  await awaitFile(later, 'QVPORT4.DAT');
  expect(await later.read('QVPORT1.DAT')).toBeUndefined();
});

test('the second player opens the last door with keys of his own, and the page hears of it', async () => {
  const pc = await boot({
    'QX3.DAT': await chooseTwoPlayers(),
    'HISCORES.DAT': LOW_TABLE,
    'LEVELS.DAT': wonAtTheRight(),
  });
  const portals: number[] = [];
  const records: ClassicRecord[] = [];
  const finishes: ClassicFinish[] = [];
  const window: DriveTimers = { setTimeout: (step, ms) => Number(setTimeout(step, ms)), clearTimeout };
  const watchers = [
    watchClassicPortals(pc.instance, { window, onPortalCompleted: (portal) => portals.push(portal) }),
    watchClassicRecords(pc.instance, { window, onRecord: (record) => records.push(record) }),
    watchClassicFinishes(pc.instance, { window, onGameFinished: (finish) => finishes.push(finish) }),
  ];
  onTestFinished(async () => void (await Promise.all(watchers.map((watcher) => watcher.stop()))));

  await awaitFile(pc, 'QVINTRO.DAT');
  await pc.press(KEYS.enter);
  await passGuardian(pc);
  // A click between the boards pauses, and does nothing to the menu that comes up under it.
  await vi.waitUntil(() => isGolden(pc, 8, 90), PATIENCE);
  await vi.waitUntil(() => !isGolden(pc, 8, 90), { ...PATIENCE, interval: 20 });
  await pc.click(160, 113);
  const isPaused = () => isGolden(pc, 100, 100);
  const goOn = () => vi.waitUntil(() => pc.press(KEYS.enter).then(() => !isPaused()), PATIENCE);
  await vi.waitUntil(isPaused, PATIENCE);
  await goOn();
  // Nor does the key of a player who was still dropping his block.
  for (const key of [KEYS.enter, KEYS.down])
    for (const pressed of [true, false]) pc.instance.sendKeyEvent(key, pressed);
  await vi.waitUntil(isPaused, PATIENCE);
  pc.instance.sendKeyEvent(KEYS.d, true);
  await goOn();
  await vi.waitUntil(() => portals.length > 0, PATIENCE);
  pc.instance.sendKeyEvent(KEYS.d, false);
  await vi.waitUntil(() => pc.press(KEYS.enter).then(() => records.length === 2), PATIENCE);

  // Both get the door's points; the link and the level's are the second player's alone.
  const end = { world: 4, level: 1, cause: 'unknown' };
  expect(portals).toEqual([4]);
  expect(finishes).toMatchObject([{ score: 5000, ...end }]);
  expect(records).toMatchObject([
    { player: 2, score: 6060, ...end },
    { player: 1, score: 5000, ...end },
  ]);
});

test('the first to make the links wins, and his score waits to be signed while his rival plays on', async () => {
  // The first player lands a row lower, but the second one's link drops a stone from the top to the ground.
  const campaign = smallClassicCampaign({
    timer: 0,
    target: 1,
    pool: 1,
    speed: 100,
    boards: [
      boardOf(`...1.... ...#....${' ........'.repeat(5)}`),
      boardOf(`..O..... ..1..... ..=#....${' ........'.repeat(7)}`),
    ],
  });
  const [{ levels }] = campaign.worlds;
  // On the next level, there is no room for the second one.
  const boards: ClassicLevel['boards'] = [
    boardOf('........'),
    boardOf('...#....'.concat(' ...#....'.repeat(9))),
  ];
  levels.push({ ...levels[0], speed: 1, target: 99, boards });
  const pc = await boot({
    'QX3.DAT': await chooseTwoPlayers(),
    'HISCORES.DAT': LOW_TABLE,
    'LEVELS.DAT': encodeClassicLevels(campaign),
  });
  await awaitFile(pc, 'QVINTRO.DAT');
  await pc.press(KEYS.enter);
  await passGuardian(pc);
  expect(readClassicRecords(await awaitFile(pc, 'QVOPEN.DAT'))).toMatchObject([
    { player: 2, score: 315, world: 1, level: 2, initials: '', cause: 'overflow' },
  ]);
  await vi.waitUntil(
    async () => textOf((await pc.read('HISCORES.DAT')) ?? LOW_TABLE).startsWith('AAA 315 1 2\r\nOLD'),
    PATIENCE,
  );
  expect(await pc.read('QVFIN.DAT')).toBeUndefined();
});

test('with two players, a controller still moves the first one after he has chosen other keys', async () => {
  const pc = await boot({ 'HISCORES.DAT': LOW_TABLE, 'LEVELS.DAT': wonAtTheRight() });
  await awaitFile(pc, 'QVINTRO.DAT');
  // Two players; then the first one's keys, among the options.
  for (const key of [KEYS.down, KEYS.enter, KEYS.down, KEYS.enter]) await pc.press(key);
  await vi.waitUntil(() => isGolden(pc, 12, 100), PATIENCE);
  for (const key of [KEYS.down, KEYS.enter, 74, 76, 75]) await pc.press(key);
  for (const key of [KEYS.up, KEYS.up, KEYS.enter]) await pc.press(key);
  await vi.waitUntil(() => isGolden(pc, 212, 140), PATIENCE);
  for (const key of [KEYS.up, KEYS.up, KEYS.enter]) await pc.press(key);
  await passGuardian(pc);
  pc.instance.sendKeyEvent(KEYS.right, true);
  const finishes = readClassicFinishes(await awaitFile(pc, 'QVFIN.DAT'));
  pc.instance.sendKeyEvent(KEYS.right, false);
  expect(finishes).toMatchObject([{ score: 6060 }]);
});

test('who has only a mouse or a finger plays a whole game and signs it', async () => {
  const pc = await boot({ 'HISCORES.DAT': LOW_TABLE, 'LEVELS.DAT': wonAtTheRight() });
  await awaitFile(pc, 'QVINTRO.DAT');
  await pc.click(160, 115);
  await vi.waitUntil(
    () => pc.click(SOLO_BOARD_X + 7 * 16 + 8, 150, 400).then(() => pc.read('QVPORT4.DAT')),
    PATIENCE,
  );
  // The first initial is turned on; a click beside them goes on to the next.
  for (let time = 0; time < 12; time++) await pc.click(66, 50, 400);
  // Who leaves now has the row as far as it is signed.
  await vi.waitUntil(async () => /^[B-Z]AA /.test(textOf((await pc.read('HISCORES.DAT'))!)), PATIENCE);
  // With a controller, a letter far away is reached by one long press.
  const initial = async () => textOf((await pc.read('HISCORES.DAT'))!)[0];
  const passed = new Set<string>();
  pc.instance.sendKeyEvent(KEYS.up, true);
  await vi.waitUntil(async () => passed.add(await initial()).size > 3, PATIENCE);
  pc.instance.sendKeyEvent(KEYS.up, false);
  const records = await vi.waitUntil(async () => {
    await pc.click(160, 120);
    return pc.read('QVRECS.DAT');
  }, PATIENCE);
  expect(readClassicRecords(records)).toMatchObject([
    { player: 1, initials: expect.stringMatching(/^.AA$/) },
  ]);
});

test('in a test play, one press of Enter starts the chosen level, and nothing is reported', async () => {
  const levels = encodeClassicLevels(wonByItself(), { world: 4 });
  const pc = await boot({ 'QVTEST.DAT': Uint8Array.of(1), 'LEVELS.DAT': levels });
  // The level's one brick, well clear of the notices: red where the well and the night sky are not.
  const showsBrick = () => {
    const [red, green, blue] = colourAt(pc, SOLO_BOARD_X + 3 * 16 + 4, BOARD_Y + 2 * 16 + 2);
    return red > 120 && red > 1.4 * green && green > blue;
  };
  await awaitFile(pc, 'QVINTRO.DAT');
  expect(showsBrick()).toBe(false);
  await pc.press(KEYS.enter, 100);
  await vi.waitUntil(showsBrick, PATIENCE);
  // The arch of the opened door, where the well was dark.
  await vi.waitUntil(() => colourAt(pc, 106, 150)[2] > 70, PATIENCE);
  const { nodes } = await pc.instance.fsTree();
  expect(
    nodes
      ?.map(({ name }) => name)
      .filter((name) => name.startsWith('QV'))
      .sort(),
  ).toEqual(['QVINTRO.DAT', 'QVTEST.DAT']);
});

test('a damaged level file is refused', async () => {
  const pc = await boot({ 'LEVELS.DAT': encodeClassicLevels(smallClassicCampaign()).with(600, 1) });
  await vi.waitUntil(() => pc.output().includes('LEVELS.DAT is missing or damaged.'), PATIENCE);
  expect(await pc.read('QVINTRO.DAT')).toBeUndefined();
});
