/*
 * Runs the hint dialogs on a bench that joins them to a small game. The tests put blocks, missions
 * or a piece in place, ask for a hint and let readAll go through the open dialogs, collecting what
 * each one showed. The log tells which follow-up steps ran, and in what order. The HINTS table
 * puts the same two questions to many kinds of hint: in which games they may open, and whether
 * they leave an open dialog alone.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { blockIdToIndex } from '../../../rules/block-table';
import type { Mission } from '../../outcome/types';
import { createHintDialogsBench } from './hint-dialogs.fixture';

beforeEach(() => {
  vi.useFakeTimers();
});

const mission = (kind: Mission['kind'], details: Partial<Mission> = {}): Mission => ({
  kind,
  count: 1,
  completed: 0,
  _uid: 1,
  ...details,
});

test('explains what lies on the board, one thing after the other, and once in a game', () => {
  const { intros, helpers, place, readAll, after, log } = createHintDialogsBench();
  // board_flip is placed first yet read last, since the two obstacles come before it. The heart
  // brings no hint at all.
  place('board_flip', 'lava', 'brick', 'heart');
  expect(intros._maybeShowFixedObstacleIntrosBeforeSpawn(after('all'))).toBe(true);
  expect(readAll()).toEqual(['obstacle -1', 'obstacle -4', 'board_flip']);
  expect(log).toEqual(['after all']);
  expect(intros._maybeShowFixedObstacleIntrosBeforeSpawn(after('nothing'))).toBe(false);
  helpers.reset();
  expect(intros._maybeShowFixedObstacleIntrosBeforeSpawn()).toBe(true);
});

test('introduces one new mission before a level, in the order of the missions', () => {
  const { intros, missions, seen, readAll, log, after } = createHintDialogsBench();
  // Version 2 is enough for simple to be passed over, while double, known only at version 1, is
  // explained again: the mission hint stands at version 2. The score mission comes first in the
  // list but has no hint, and it must not block those behind it.
  seen.set('missionIntro:simple', 2).set('missionIntro:double', 1);
  missions.push(mission('score'), mission('simple'), mission('double'), mission('combo', { comboSize: 3 }));
  intros._maybeShowMissionIntroBeforeSpawn(after('missions'));
  expect(readAll()).toEqual(['missionIntro.double.name']);
  expect(log).toEqual(['after missions']);
  intros._maybeShowMissionIntroBeforeSpawn();
  expect(readAll()).toEqual(['combo 3']);
  expect(intros._maybeShowMissionIntroBeforeSpawn()).toBe(false);
});

test('plays the mission while its hint is open', () => {
  const { intros, previews, readAll } = createHintDialogsBench();
  intros._showMissionIntro(mission('triple', { team: true }));
  // Fetched while the hint is open, because closing empties the slot. It is the same object that
  // the controller draws with, so its render calls can be read below.
  const preview = previews.mission();
  vi.advanceTimersByTime(16);
  const [canvas, state] = preview.render.mock.calls[0]!;
  expect([canvas.width, canvas.height, state]).toEqual([
    260,
    270,
    { type: 'pair', linkSize: 'triple', comboSize: 2, teamLink: true },
  ]);
  readAll();
  expect(preview.stop).toHaveBeenCalledOnce();
  expect(previews.mission()).not.toBe(preview);
});

type Bench = ReturnType<typeof createHintDialogsBench>;
/**
 * Each entry does what its hint needs beforehand, such as queueing a card or a secret, and returns
 * whether the dialog opened.
 */
const HINTS: Record<string, (bench: Bench) => boolean> = {
  xp: ({ intros }) => intros._showXPIntro(),
  survival: ({ intros }) => intros._showSurvivalIntro(),
  gear: ({ intros }) => intros._showGearRotationHelp(),
  special: ({ intros }) => intros._showSpecialIntro(blockIdToIndex('bomb')),
  jackpot: ({ intros }) => intros._gameplayIntroController().showJackpot(),
  upgrade({ intros }) {
    intros._queueUpgradeCardsTip({ id: 'luck', label: 'Luck', desc: '' });
    return intros._showPendingUpgradeCardsTip();
  },
  legendary: ({ intros }) => intros._showLegendarySecretsTip(),
  mission: ({ intros }) => intros._showMissionIntro(mission('simple')),
  teamMission: ({ intros }) => intros._showMissionIntro(mission('simple', { team: true })),
  airMission: ({ intros }) => intros._showMissionIntro(mission('block', { blockIdx: 0, linkSize: 'air' })),
  secret({ intros }) {
    intros._queueSecretHint();
    return intros._showPendingSecretHint();
  },
};

const ALL = Object.keys(HINTS);

// The shown lists follow the order of HINTS, because ALL is filtered in that order. In the row
// with a partner tips are off, and still two missions open; airMission has no team flag, but its
// 'air' link also counts as a task for both.
test.each([
  { game: 'alone', mode: {}, shown: ALL },
  { game: 'without tips', mode: {}, tipsEnabled: false, shown: ['secret'] },
  {
    game: 'with a partner',
    mode: { coop: true },
    tipsEnabled: false,
    shown: ['teamMission', 'airMission', 'secret'],
  },
  { game: 'with a rival', mode: { versus: true }, shown: ['secret'] },
  { game: 'of the demo', mode: { demo: true }, shown: ['secret'] },
])('a game $game has room for $shown', ({ mode, tipsEnabled = true, shown }) => {
  const opened = ALL.filter((name) => {
    // A fresh bench for each hint: on a shared one, the first dialog left open would shut out the
    // others.
    const bench = createHintDialogsBench();
    Object.assign(bench.runMode, mode);
    bench.settings.tipsEnabled = tipsEnabled;
    const hasOpened = HINTS[name]!(bench);
    expect(bench.session.active).toBe(hasOpened);
    return hasOpened;
  });
  expect(opened).toEqual(shown);
});

test.each(ALL)('no hint takes the place of an open one, and what follows it: %s', (name) => {
  const bench = createHintDialogsBench();
  bench.intros._showFixedObstacleIntro('steel', bench.after('steel'));
  expect(HINTS[name]!(bench)).toBe(false);
  bench.readAll();
  expect(bench.log).toEqual(['after steel']);
});

test('tips about cards are known as soon as they show, but a secret is never', () => {
  const { intros, readAll, log } = createHintDialogsBench();
  intros._showLegendarySecretsTip();
  readAll();
  intros._queueUpgradeCardsTip({ id: 'luck', label: 'Luck', desc: '' });
  intros._showPendingUpgradeCardsTip();
  readAll();
  expect(log).toEqual(['seen legendarySecrets:forest 1', 'seen cards:upgradeInventory 1']);
  // Once shown, the card tip counts as known and is not even queued. The second secret on the next
  // line is refused for another reason: the first one still waits.
  expect(intros._queueUpgradeCardsTip({ id: 'luck', label: 'Luck', desc: '' })).toBe(false);
  expect([intros._queueSecretHint(), intros._queueSecretHint()]).toEqual([true, false]);
  intros._showPendingSecretHint();
  readAll();
  expect(log).toHaveLength(2);
});

test('a secret waits for the end of an open hint, an upgrade tip is dropped', () => {
  const { intros, readAll } = createHintDialogsBench();
  intros._queueSecretHint();
  intros._queueUpgradeCardsTip({ id: 'luck', label: 'Luck', desc: '' });
  intros._showXPIntro();
  expect([intros._showPendingSecretHint(), intros._showPendingUpgradeCardsTip()]).toEqual([false, false]);
  readAll();
  expect([intros._showPendingUpgradeCardsTip(), intros._showPendingSecretHint()]).toEqual([false, true]);
});

test('a special piece is explained once it has entered the board, and stops meanwhile', () => {
  const { intros, board, runMode, readAll, log } = createHintDialogsBench();
  const piece = { type: blockIdToIndex('hook'), row: 0, fastDrop: true, forceDrop: true };
  board.current = piece;
  expect(intros._maybeShowSpecialIntroForCurrent()).toBe(false);
  piece.row = 1;
  expect(intros._maybeShowSpecialIntroForCurrent()).toBe(true);
  // Checks the very object put on the board, so the flags have to be cleared in place and not on a
  // copy.
  expect([runMode.running, piece]).toMatchObject([false, { fastDrop: false, forceDrop: false }]);
  readAll();
  expect(log).toEqual(['resume']);
  board.current = { type: piece.type, row: 1 };
  expect(intros._maybeShowSpecialIntroForCurrent()).toBe(false);
});

test('shows what a link of special blocks is worth', () => {
  const { intros, find } = createHintDialogsBench();
  intros._showSpecialIntro(blockIdToIndex('skull'));
  // Three entries run together: 75, 300 and 675 points, each with its label and the 2, 3 or 4
  // blocks it is for. The points are 75 times 1, 4 and 9, the square of the blocks less one.
  expect(find('.special-intro-stats')!.textContent).toBe(
    '75 ptsmatch.blocks2300 ptsmatch.blocks3675 ptsmatch.blocks4',
  );
  intros._abortSpecialIntroForMatchEnd();
  intros._showSpecialIntro(blockIdToIndex('ice'));
  expect(find('.special-intro-stats')).toBeNull();
});
