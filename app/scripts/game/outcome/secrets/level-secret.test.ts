/*
 * Runs a level's hidden pattern through a board session: normalising the authored data, unlocking
 * it and dropping its rewards, flashing clues, showing goggles ghosts, and saving and restoring
 * both. The levelWithSecret helper builds a quiet board on a clock that starts at 1000 and moves
 * only through wait. Start times are read from that clock, while the update methods take their
 * time as an argument, so the numbers passed to them are absolute readings and not durations.
 */
import type { Mesh, MeshBasicMaterial, Sprite } from 'three';
import { describe, expect, it, test } from 'vitest';
import { createBoardSessionBench } from '../../../app/assemblies/board/board-session.fixture';
import type { AuthoredCell } from '../../../campaign/campaign-data-types';
import { campaignCellType } from '../../../rules/authored-cell';
import {
  blockIdToIndex,
  HOURGLASS_TYPE,
  isStandardType,
  POTION_TYPE,
  SECRET_GOGGLES_TYPE,
} from '../../../rules/block-table';
import { expectBoard } from '../../board/board-drawing.fixture';

/**
 * Pattern keys are "row,col" with row 13 at the bottom of the board; reward keys are columns. A
 * reward is a bare name or an object with details.
 */
const SECRET = {
  pattern: { '13,0': 'heart', '13,1': 'heart', '12,0': 'star5' },
  rewards: { 2: 'potion', 3: 'hourglass', 4: 'secret_goggles', 5: { type: 'ice', hiddenReward: 'goldbag' } },
};

/** A level whose board already shows the pattern, save for the star. */
function levelWithSecret({
  secret = SECRET as unknown,
  star = false,
  timeMs = 60_000 as number | null,
} = {}) {
  // The two hearts stand in any case; the star completes the pattern, so the flag decides whether
  // a check can succeed.
  const bench = createBoardSessionBench({
    cells: { '13,0': 'heart', '13,1': 'heart', ...(star && { '12,0': 'star5' }) },
  });
  const { ports, session } = bench;
  let time = 1000;
  Object.assign(ports, {
    performance: { now: () => time },
    _editorIsSecretPatternType: isStandardType,
    _editorCellType: (value: AuthoredCell) => campaignCellType(value),
    _activeLegendaryWorldKey: () => 'forest',
    _ownedSecretGuide: () => ({ id: 'guide' }),
    _worldRunContent: { onlineWorld: null },
  });
  // A copy, so that setting the time limit and the secret doesn't alter the config the bench came
  // with.
  const config = { ...ports._runProgress!.activeLevelConfig, timeMs };
  ports._runProgress!.activeLevelConfig = config;
  // Six columns are numbered 0 to 5, which is why a pattern cell or a reward at 6 lies beside the
  // board in the cases below.
  config.secret = session._normalizeLevelSecret(secret, 6);
  bench.startLevel();
  // A quiet board.
  Object.assign(ports, {
    boardGravitySettledReady: () => true,
    _levelCompletionState: { pendingCascade: false, pendingAdvance: null },
    _mysteryRevealSession: { reveals: [] },
    _jokerTransformSession: { transforms: [] },
    _portalCloseView: { active: () => false },
  });
  return {
    ...bench,
    config,
    wait(ms: number) {
      time += ms;
    },
  };
}

describe('an authored secret', () => {
  test('keeps its rewards with all their details', () => {
    const { config } = levelWithSecret();
    // Keys such as "12,0" are no array indices, so they keep the order of writing and the star
    // comes third. The numeric reward keys run in ascending order, which puts column 5 at index 3.
    expect(config.secret?.pattern[2]).toEqual({ row: 12, col: 0, type: blockIdToIndex('star5') });
    expect(config.secret?.rewards[3]).toMatchObject({ col: 5, value: { hiddenReward: 'goldbag' } });
  });

  // One fault voids the whole secret, even where another cell is valid, as '13,0' is in the first
  // case. The name 'constructor' is there because a plain object inherits a property of that name,
  // so a careless lookup would find it.
  test.each([
    ['a pattern above the lowest 12 rows', { ...SECRET, pattern: { '13,0': 'heart', '1,0': 'heart' } }],
    ['a cell beside the board', { ...SECRET, pattern: { '13,6': 'heart' } }],
    ['a cell below the board', { ...SECRET, pattern: { '14,0': 'heart' } }],
    ['a place that is none', { ...SECRET, pattern: { '13.5,0': 'heart' } }],
    ['an item in the pattern', { ...SECRET, pattern: { '13,0': 'potion' } }],
    ['an unknown reward', { ...SECRET, rewards: { 0: 'constructor' } }],
    ['a reward beside the board', { ...SECRET, rewards: { 6: 'potion' } }],
    ['no rewards', { ...SECRET, rewards: {} }],
    ['a list', { ...SECRET, rewards: ['potion'] }],
    ['nothing', null],
  ])('is void with %s', (_, secret) => expect(levelWithSecret({ secret }).config.secret).toBeNull());
});

describe('the pattern on the board', () => {
  it('unlocks once, however the blocks are turned, and lets its rewards fall', () => {
    const { session, board, levelState, calls } = levelWithSecret({ star: true });
    // Turning a heart must not spoil the match: type and place count, the angle doesn't.
    board.grid[13]![0]!._rotation = 90;
    expect([session._checkLevelSecretPattern(), session._checkLevelSecretPattern()]).toEqual([true, false]);
    expect(calls).toEqual(expect.arrayContaining(['playSecretFoundSound', '_showSecretFoundNotice']));
    // The rewards wait in column order, 2 to 5, until they are released.
    expect(levelState.secretState.pendingRewards.map(({ type }) => type)).toEqual([
      POTION_TYPE,
      HOURGLASS_TYPE,
      SECRET_GOGGLES_TYPE,
      blockIdToIndex('ice'),
    ]);
    expect(session._releasePendingSecretRewards()).toBe(true);
    // Columns 2 to 5 are empty, so the rewards come to rest on the bottom row beside the hearts,
    // and the ice still holds its hidden goldbag.
    expectBoard(board.grid, 'm . . . . .\nl> l Po H1 Gg I(Gb)');
  });

  it('stays locked while a block is missing, and while nobody plays', () => {
    expect(levelWithSecret().session._checkLevelSecretPattern()).toBe(false);
    const { session, runMode } = levelWithSecret({ star: true });
    // Here the pattern is complete, so the demo flag alone keeps it locked.
    runMode.demo = true;
    expect(session._checkLevelSecretPattern()).toBe(false);
  });

  it('brings nothing that is of no use in the level', () => {
    const { session, ports, levelState } = levelWithSecret({ star: true, timeMs: null });
    // Together with the missing time limit this takes the hourglass and the goggles out of the
    // rewards; the potion and the ice stay.
    ports._isOfficialCampaignCardSession = () => false;
    session._checkLevelSecretPattern();
    expect(levelState.secretState.pendingRewards.map(({ type }) => type)).toEqual([
      POTION_TYPE,
      blockIdToIndex('ice'),
    ]);
  });
});

describe('what gives a secret away', () => {
  it('flashes for the owner of the world’s guide only', () => {
    const { session, ports, calls, wait, scene } = levelWithSecret();
    const before = scene.children.length;
    expect(session._revealLevelSecretClues()).toBe(true);
    expect(calls).toContain('playSecretHintSound');
    const clue = session._secretRevealView.clueFlash!.group.children[0] as Sprite;
    wait(200);
    session._updateSecretClueFlash(1200);
    // The flash began at 1000 and lasts 500, so 1200 is a progress of 0.4, and 1.1 * 0.4 + 0.08
    // gives the 0.52.
    expect(clue.material.opacity).toBeCloseTo(Math.sin(Math.PI * 0.52));
    // At 1500 the progress reaches 1, which takes the flash off the scene.
    session._updateSecretClueFlash(1500);
    expect(scene.children.length).toBe(before);

    ports._worldRunContent = { onlineWorld: { isCommunity: true } } as never;
    expect(session._revealLevelSecretClues()).toBe(false);
    // An online world has to say outright that it is no community world before its clues may
    // flash.
    ports._worldRunContent = { onlineWorld: { isCommunity: false } } as never;
    expect(session._revealLevelSecretClues()).toBe(true);
    ports._ownedSecretGuide = () => null;
    expect(session._revealLevelSecretClues()).toBe(false);
  });

  it('is the goggles’ ghosts, until the secret is found', () => {
    const { session, board, scene, spawn } = levelWithSecret({ star: true });
    expect([session._useSecretGoggles(), session._useSecretGoggles()]).toEqual([true, false]);
    const { group, materials } = session._secretRevealView.gogglesPreview!;
    const opacity = (ghost: number) =>
      ((group.children[ghost]!.children[0] as Mesh).material as MeshBasicMaterial).opacity;
    // Empties the star's cell, so that ghost 2 hangs over nothing while ghost 0 still covers a
    // heart.
    board.grid[12]![0] = null;
    session._updateSecretGogglesPreview(1000);
    // No time has passed since the start at 1000, so both ghosts show their resting opacity.
    expect([opacity(0), opacity(2)]).toEqual([0.32, 0.15]);
    // 900 is half a pulse of 1800, where the wave peaks at 1: 0.32 + 0.1 over a block and 0.15 +
    // 0.05 over an empty cell.
    session._updateSecretGogglesPreview(1900);
    expect(opacity(0)).toBeCloseTo(0.42);
    expect(opacity(2)).toBeCloseTo(0.2);

    // A real block stays as solid as it was.
    const shared = new Set<unknown>(materials);
    spawn(blockIdToIndex('heart')).obj.traverse((part) => {
      expect(shared.has((part as Mesh).material)).toBe(false);
    });

    // Completes the pattern again, so the check unlocks it and has to take the preview away.
    board.grid[12]![0] = { type: blockIdToIndex('star5'), obj: group };
    session._checkLevelSecretPattern();
    expect(session._secretRevealView.gogglesPreview).toBeNull();
    expect(scene.children).not.toContain(group);
    expect(session._useSecretGoggles()).toBe(false);
  });

  it('comes back with a saved game, without a sound', () => {
    const first = levelWithSecret();
    first.session._useSecretGoggles();
    first.wait(300);
    // The round trip through JSON shows that the snapshot is plain data, without scene objects.
    const saved = JSON.parse(JSON.stringify(first.session._secretRevealView.persistentSnapshot()));
    expect(saved.goggles.pattern).toEqual(first.config.secret!.pattern);

    const { session, calls, wait } = levelWithSecret();
    session._secretRevealView.restorePersistent(saved);
    expect(calls).not.toContain('playSecretHintSound');
    // The second level's clock reads 1000 again, and 300 had elapsed when the game was saved, so
    // the start lies at 700.
    expect(session._secretRevealView.gogglesPreview?.startedAt).toBe(700);
    wait(199);
    // 499 of the 500 milliseconds are over at 1199; the next one ends the flash.
    session._updateSecretClueFlash(1199);
    expect(session._secretRevealView.clueFlash).not.toBeNull();
    session._updateSecretClueFlash(1200);
    expect(session._secretRevealView.clueFlash).toBeNull();
  });
});
