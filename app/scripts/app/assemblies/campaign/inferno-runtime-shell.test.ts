/*
 * Tries the pieces of the boss fight one by one: actions on the board, attack policies, the way
 * back to the menu and the launch. actionsOver() builds the actions over a drawn board and small
 * ports that log their calls and run callbacks at once, so the tests read the results without
 * waiting. The last test builds the whole shell over a proxy that throws on early reads.
 */
import { Object3D } from 'three';
import { expect, it } from 'vitest';
import { drawnBoard } from '../../../game/board/board-drawing.fixture';
import type { BoardCell, Grid } from '../../../game/board/types';
import { openPlayGate } from '../../../game/engine/play-gate.fixture';
import { createInfernoMenuReturnRuntime } from '../../../inferno/ending/menu-return';
import {
  createInfernoRuntimeActions,
  type InfernoRuntimeActionsDeps,
} from '../../../inferno/runtime-actions';
import {
  createInfernoRuntimePolicies,
  type InfernoRuntimePoliciesDeps,
} from '../../../inferno/runtime-policies';
import { ANVIL_TYPE, BRICK_BLOCK_TYPE, ICE_TYPE } from '../../../rules/block-table';
import type { InfernoRuntimeShellPorts } from '../../ports/inferno-runtime';
import { createInfernoRuntimeShell } from './inferno-runtime-shell';

/**
 * A drawing of one line fills the lowest row, number 13 of 0 to 13. The phase is the answer the
 * actions get when they ask how far the fight is.
 */
function actionsOver(drawing: string, phase = 'finale') {
  const log: string[] = [];
  const note =
    (name: string) =>
    (...details: unknown[]) =>
      void log.push([name, ...details].join(' '));
  const cascade = { score: 70 };
  // One object for the ports and the play gate, so a stop made through either is seen by both.
  const runMode = { running: true, inferno: true };
  const api = {
    _runMode: runMode,
    _playGate: openPlayGate(runMode),
    _runProgress: { activeLevelConfig: { maxTypes: 8 } },
    _gameBoard: { grid: drawnBoard(drawing) as Grid, current: null },
    _boardDimensions: { cols: 3 },
    _boardLevelState: { resolvingCombo: null },
    _pushedBoardState: { cascade: cascade as unknown },
    _hudAwards: { cancelFlights: note('cancel'), releaseFlights: note('release') },
    _skullDeathSequence: { cancel() {} },
    _specialIntroSession: { active: true },
    _infernoIntro: {
      show(complete: () => void, scene: { title: string }) {
        log.push(scene.title);
        complete();
      },
    },
    _abortExperienceRewardFlowForMatchEnd() {},
    _abortSpecialIntroForMatchEnd: note('no hint'),
    _finalizeCascadeScore: ({ score }: { score: number }) => log.push(`scored ${score}`),
    _invalidateAdminBotPlanAfterBoardChange() {},
    _stopFastDropHold() {},
    _stopHeldMove() {},
    clearCurrent: note('no piece'),
    removeSceneObject: note('removed'),
    createFixedObstacleCell: (type: number, obj: Object3D, extras: object) => ({
      made: type,
      obj,
      ...extras,
    }),
    enqueueMicrotask: (task: () => void) => task(),
    phase: () => phase,
  };
  return { api, log, actions: createInfernoRuntimeActions(api as unknown as InfernoRuntimeActionsDeps) };
}

it('names only symbols of the level that lie there twice', () => {
  const { actions } = actionsOver(`
    c a i
    i a c
    i b #`);
  // c and a each lie there twice and come back as 2 and 0, in the order in which the top row shows
  // them. b lies there once, and i is left out in spite of its three, as it is no symbol of a
  // level with maxTypes 8.
  expect(actions.eligibleBlockTypes()).toEqual([2, 0]);
});

// The made field shows that the brick came from createFixedObstacleCell. The anvil and the ice
// don't go through it, so they carry a type and a kind instead.
it.each([
  [BRICK_BLOCK_TYPE, { made: -1, gravity: true, _dropped: true, suppressAutomaticHiddenReward: true }],
  [ANVIL_TYPE, { type: ANVIL_TYPE, kind: 'anvil', gravity: true, _dropped: true, anvilStrength: 1 }],
  [ICE_TYPE, { type: ICE_TYPE, kind: 'block', gravity: true, _dropped: true }],
])('makes a landed %s part of the board', (type, expected) => {
  const { api, actions } = actionsOver('. . .');
  const obj = new Object3D();
  actions.obstacleRain.landVisual(type, obj, 13, 1);
  expect(api._gameBoard.grid[13]![1] as BoardCell).toEqual({ ...expected, obj });
});

// Play stands still while either scene is read. After half it goes on, after finale it stays
// stopped.
it.each([
  ['half', true],
  ['finale', false],
] as const)('after the story %s, play runs: %s', (scene, running) => {
  const { api, log, actions } = actionsOver('. . .');
  actions.showStory(scene, () => log.push(`read while running ${api._runMode.running}`));
  expect(log).toEqual(['no hint', 'inferno.intro.name', 'read while running false']);
  expect(api._runMode.running).toBe(running);
});

// In finale the 70 points are scored and the cascade is cleared; in ko it is left as it was. In
// both, flights are cancelled before they are released.
it.each([
  ['finale', ['cancel', 'release', 'scored 70'], null],
  ['ko', ['cancel', 'release'], { score: 70 }],
])('a freeze in %s counts the open cascade: %j', (phase, expected, left) => {
  const { api, log, actions } = actionsOver('. . .', phase);
  actions.freezeGameplay();
  expect([log, api._pushedBoardState.cascade]).toEqual([expected, left]);
});

it('empties the board and tells what was on it', () => {
  const { api, actions } = actionsOver('a . #');
  // The list has to be taken before the cells become null. Empty cells aren't in it, and the brick
  // is listed with an empty asset.
  const { rows, cols, cells } = actions.clearBoard();
  expect([rows, cols, cells]).toEqual([
    14,
    3,
    [
      { row: 13, col: 0, asset: expect.stringContaining('.png') },
      { row: 13, col: 2, asset: '' },
    ],
  ]);
  expect(api._gameBoard.grid.flat().every((cell) => cell === null)).toBe(true);
});

it('turns one attack per mirror against the boss', () => {
  const hits: number[] = [];
  // Compared before it is lowered: 2 and 1 give true, 0 gives false. The third attack therefore
  // goes through, and the boss takes 250 twice.
  let mirrors = 2;
  const policies = createInfernoRuntimePolicies({
    _versusMagicMirror: { consume: () => mirrors-- > 0 },
    _versusAttackCardPresentation: (kind: string) => (kind === 'mess' ? { title: 'BOARD SCRAMBLE' } : null),
    playVersusMagicMirrorSound() {},
    _showVersusMagicMirrorReflection() {},
    t: () => 'ATTACK FROM {name}',
    damageBoss: (amount: number) => hits.push(amount),
  } as unknown as InfernoRuntimePoliciesDeps);
  expect([1, 2, 3].map(() => policies.interceptAttack())).toEqual([true, true, false]);
  expect(hits).toEqual([250, 250]);
  expect(policies.attackPresentation('mess')).toMatchObject({ attribution: 'ATTACK FROM ZIRAROZ' });
  expect(policies.attackPresentation('obstacle_rain')).toBeNull();
});

// View, flow, fight and story are closed before the menu is shown, but only when inferno is on.
// The flag is off afterwards in both cases.
it.each([
  [true, ['view', 'flow', 'stop', 'story', 'menu x']],
  [false, ['menu x']],
])('on the way to the menu, a fight ends first: %s', (inferno, expected) => {
  const log: string[] = [];
  const runMode = { inferno };
  const showStartScreen = createInfernoMenuReturnRuntime({
    runMode,
    inferno: () => ({ stop: () => log.push('stop') }),
    victoryView: () => ({ release: () => log.push('view') }),
    victoryFlow: () => ({ reset: () => log.push('flow') }),
    intro: () => ({ cancel: () => log.push('story') }),
    showMainMenu: (options?: string) => log.push(`menu ${options}`),
  });
  showStartScreen('x');
  expect([log, runMode.inferno]).toEqual([expected, false]);
});

it('launches after the last level, and reads nothing of a later step until the fight', () => {
  const launched: object[] = [];
  const known = {
    MIN_BOARD_COLS: 3,
    document: {},
    window: {},
    rectToBodyRect() {},
    getCampaignMapWorlds: () => [{ id: 8 }],
    campaignTotalLevels: () => 80,
    _launchPreparedGameplay: async (request: object) => launched.push(request),
  };
  // A name outside known throws when it is read, so the shell has to leave later ports alone until
  // the fight needs them.
  const api = new Proxy(known, {
    get(target, name) {
      if (!(name in target)) throw new Error(`${String(name)} was read too early`);
      return target[name as keyof typeof target];
    },
  }) as unknown as InfernoRuntimeShellPorts;
  const { _inferno, _startInferno } = createInfernoRuntimeShell(api);
  expect(_inferno.active).toBe(false);
  _startInferno();
  // The map ends at world 8 and level 80, so the fight is launched as world 9, level 81. The
  // request is pushed before the launch returns its promise, so nothing has to be awaited.
  expect(launched).toMatchObject([{ worldRef: { id: 9 }, startLevel: 81, options: { inferno: true } }]);
});
