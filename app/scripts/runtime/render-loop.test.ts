/*
 * Checks which hooks a frame calls, in what order, and what becomes of the frame when some of them
 * throw. `setup` builds a loop on hooks that record their names, and each test replaces the few
 * answers it is about. Time comes in only through the argument of `tick`, so the limits of once a
 * second are tested to the millisecond.
 */
import { expect, test } from 'vitest';
import { type AppRenderLoopHooks, createAppRenderLoop } from './render-loop';

/** A loop whose hooks write down that they ran; `answers` replaces some of them. */
function setup(answers: Partial<AppRenderLoopHooks> = {}) {
  const ran: string[] = [];
  const reports: string[] = [];
  const steps = [
    'tickGameplay',
    'recoverBoardFlip',
    'tickSocialStream',
    'renderOpponent',
    'relayout',
    'updateMenu',
    'updateInput',
    'updateCardFlips',
    'updateHiddenRewards',
    'updateSecretClue',
    'updateSecretGoggles',
    'updateInvasion',
    'updateCoopPeer',
    'accumulateRankingDuration',
    'accumulateGameplayTime',
    'updateActiveEffects',
    'broadcastCoopPiece',
    'renderGame',
  ];
  // The answers are spread last and win over the recorders, so a replaced step no longer shows up
  // in `ran`. Optional hooks such as `modalOnly` and `boardFlipActive` are absent unless a test
  // gives them.
  const hooks = {
    ...Object.fromEntries(steps.map((name) => [name, () => void ran.push(name)])),
    // The loop takes this as the time of its previous tick, so a first tick at 16 has a delta of
    // 0.016.
    now: () => 0,
    wallTime: () => 0,
    advanceBotSimulation: (now: number) => now,
    gameplayActive: () => true,
    isVersus: () => false,
    isCoop: () => false,
    isBot: () => false,
    versusViewIntact: () => true,
    canRender: () => true,
    reportError: (label: string) => void reports.push(label),
    ...answers,
  } as AppRenderLoopHooks;
  return { loop: createAppRenderLoop(hooks), ran, reports };
}

const fail = () => {
  throw new Error('broken');
};
const upkeep =
  'updateMenu updateInput updateCardFlips updateHiddenRewards updateSecretClue updateSecretGoggles'.split(
    ' ',
  );
const clocks = ['accumulateRankingDuration', 'accumulateGameplayTime'];
const game = ['tickGameplay', 'updateActiveEffects'];

// The lists are compared whole, so a step too many fails as surely as a missing one. Without
// active gameplay nothing is drawn, and a bot's frame leaves out input, the opponent and drawing.
// A turning board keeps even the clocks and the active effects out of its frame.
test.each<[string, Partial<AppRenderLoopHooks>, string[]]>([
  ['alone', {}, [...upkeep, ...clocks, ...game, 'renderGame']],
  ['on the menu', { gameplayActive: () => false }, [...upkeep, ...clocks]],
  ['behind a dialog', { modalOnly: () => true }, ['updateInput']],
  [
    'in versus',
    { isVersus: () => true },
    [...upkeep, 'tickSocialStream', 'renderOpponent', 'updateInvasion', ...clocks, ...game, 'renderGame'],
  ],
  [
    'in versus, as a bot',
    { isVersus: () => true, isBot: () => true },
    [
      ...upkeep.filter((step) => step !== 'updateInput'),
      'tickSocialStream',
      'updateInvasion',
      ...clocks,
      ...game,
    ],
  ],
  [
    'in co-op',
    { isCoop: () => true },
    [...upkeep, 'tickSocialStream', 'updateCoopPeer', ...clocks, ...game, 'broadcastCoopPiece', 'renderGame'],
  ],
  [
    'in versus, while the board turns',
    { isVersus: () => true, boardFlipActive: () => true },
    ['tickGameplay', 'tickSocialStream', 'renderOpponent', 'renderGame'],
  ],
])('the order of a frame %s', (_, answers, expected) => {
  const { loop, ran } = setup(answers);
  loop.tick(16);
  expect(ran).toEqual(expected);
});

test('a step that fails every frame is reported once a second and stops no other', () => {
  const { loop, ran, reports } = setup({ updateMenu: fail, updateSecretClue: fail });
  for (let now = 0; now <= 1000; now += 100) loop.tick(now);
  // Each label has its own limit: both are reported at 0, and at 1000 the gap is still not more
  // than a second. The tick at 1001 reports both again, which makes four.
  expect(reports).toEqual(['Menu update recovered', 'Secret clue update recovered']);
  loop.tick(1001);
  expect(reports).toHaveLength(4);
  // Eleven ticks from 0 to 1000 and the one at 1001.
  expect(ran.filter((name) => name === 'tickGameplay')).toHaveLength(12);
  expect(loop.lastErrorAt).toBe(1001);
});

test('a failed game frame is made up for, and its failures are named', () => {
  const { loop, ran, reports } = setup({
    isCoop: () => true,
    updateActiveEffects: fail,
    recoverGameplayFault: () => [{ name: 'idle repair', error: new Error('again') }],
  });
  loop.tick(16);
  expect(reports).toEqual(['Render loop recovered', 'Gameplay idle repair recovery failed']);
  // The effects run unguarded within the frame, so their failure skips what follows there, the
  // broadcast included; drawing comes after the recovery and still happens.
  expect(ran).not.toContain('broadcastCoopPiece');
  expect(ran.at(-1)).toBe('renderGame');
});

test('a board turn that fails is aborted', () => {
  const { loop, ran, reports } = setup({ boardFlipActive: () => true, tickGameplay: fail });
  loop.tick(16);
  // The failure is handled within the turn, so the general recovery does not run and the abort
  // happens once.
  expect([reports, ran]).toEqual([['Board flip recovered'], ['recoverBoardFlip', 'renderGame']]);
});

test('a long pause advances the game by a tenth of a second', () => {
  const deltas: number[] = [];
  const { loop } = setup({ tickGameplay: (_, delta) => void deltas.push(delta) });
  for (const now of [5000, 5020, 9000]) loop.tick(now);
  // The first tick comes 5 s after the loop's start at 0 and the last 3.98 s after its
  // predecessor; both are cut to 0.1.
  expect(deltas).toEqual([0.1, 0.02, 0.1]);
});

test('a versus view that lost its place is laid out again, once a second at most', () => {
  const { loop, ran } = setup({ isVersus: () => true, versusViewIntact: () => false });
  for (let now = 0; now <= 1100; now += 100) loop.tick(now);
  // The checks fall at 0 and at 1100, since at 1000 exactly a second has passed and more is
  // needed.
  expect(ran.filter((name) => name === 'relayout')).toHaveLength(2);
});
