/*
 * Runs the real frame and pause parts on a bench that writes down each call made to the rest of
 * the game. Most checks read the list of names that one frame returns: which steps ran, in what
 * order, and which did not. The first tests cover the build and a plain frame, the later ones the
 * turn of the board: when it may begin, what it shows and cancels, and when the rivals hear of it.
 * Each test builds its own bench, so changed records do not leak into the next.
 */
import { Object3D } from 'three';
import { describe, expect, test, vi } from 'vitest';
import type { BoardCell } from '../../../game/board/types';
import { createGameplayControlBench } from './gameplay-control.fixture';

test('the keyboard guards are bound before the hands listen', () => {
  // The whole list is compared, so this also proves that the build makes no other noted call.
  expect(createGameplayControlBench().take()).toEqual(['guards bound', 'input built']);
});

test('no member is missing', () => {
  const { control } = createGameplayControlBench();
  // Keeps the entries without a value, so a failure prints the names of the missing members.
  expect(Object.entries(control).filter(([, member]) => member === undefined)).toEqual([]);
});

describe('a frame', () => {
  test('plays the game from its start to its exit', () => {
    const { control, frame } = createGameplayControlBench();
    // The loop already runs here, but without a mounted session it does not move the piece.
    expect(frame(16)).not.toContain('updateFall');
    control._mountGameplayFrameSession();
    const first = control._gameplayFrameSlot.current;
    const steps = frame(32);
    for (const step of ['updateFall', 'updateGravityLerp', 'resolveComboIfSettled', '_updateMouseAimGuide']) {
      // Filtering down to a list of one proves that the step ran, and ran only once in the frame.
      expect(steps.filter((name) => name === step)).toEqual([step]);
    }
    // Combos are settled after the fall and before the next piece, so a new piece does not enter a
    // board that is still to be resolved.
    expect(steps.indexOf('updateFall')).toBeLessThan(steps.indexOf('resolveComboIfSettled'));
    expect(steps.indexOf('resolveComboIfSettled')).toBeLessThan(steps.indexOf('spawnBlock'));
    expect(steps.at(-1)).toBe('render');

    // A second mount must retire the first session, or two of them would play the same game.
    control._mountGameplayFrameSession();
    expect(first?.active).toBe(false);
    control._releaseGameplayFrameSession();
    expect(control._gameplayFrameSlot.current).toBeNull();
    expect(frame(48)).not.toContain('updateFall');
  });

  test('on the menu draws and plays nothing', () => {
    const { control, frame, startScreen } = createGameplayControlBench();
    control._mountGameplayFrameSession();
    // The session stays mounted: the visible start screen alone turns the frame into a menu frame.
    startScreen.style.display = 'flex';
    const steps = frame(16);
    expect(steps).toContain('updateStartCubes');
    expect(steps).not.toContain('updateFall');
    expect(steps).not.toContain('render');
  });

  test('gives a campaign level its lost missions back instead of a piece', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { control, frame, records } = createGameplayControlBench();
    control._mountGameplayFrameSession();
    records._missionState.currentMissions = [];
    const steps = frame(16);
    expect(steps).toContain('resetMissionProgress');
    expect(steps).not.toContain('spawnBlock');
    // The 3 is the `globalLevel` of the bench's active level.
    expect(warn).toHaveBeenCalledWith('Restored missing campaign objectives', 3);
    warn.mockRestore();
  });
});

describe('the turn of the board', () => {
  test('leaves the controller to the pause menu that opens half-way', () => {
    const { runMode, beginTurn, frame, clock } = createGameplayControlBench();
    beginTurn();
    // The board is turning and the game is not paused, so the controller is not read. Pausing
    // during the same turn brings it back, or the menu could not be operated with it.
    expect(frame(clock.now + 16)).not.toContain('updateGamepadInput');
    runMode.paused = true;
    expect(frame(clock.now + 16)).toContain('updateGamepadInput');
  });

  // Each row puts one unfinished process on an otherwise quiet board. That one alone must keep the
  // requested turn from beginning.
  test.each<[string, (bench: ReturnType<typeof createGameplayControlBench>) => void]>([
    ['earthquake', ({ records }) => (records._earthquakeSession.state = {})],
    ['pushed match', ({ records }) => (records._pushedBoardState.pendingBoardMatch = true)],
    ['joker', ({ records }) => records._jokerTransformSession.transforms.push({})],
    ['mystery', ({ records }) => records._mysteryRevealSession.reveals.push({})],
    ['portal', ({ records }) => (records._gameBoard.current = { portalAnim: {} } as never)],
    ['ice slide', ({ records }) => (records._gameBoard.current = { iceSlide: {} } as never)],
    [
      'blow of the piece',
      ({ records }) => (records._gameBoard.current = { _anvilResistanceImpactFx: {} } as never),
    ],
    ['blow on the board', ({ records }) => records._anvilChains.sequences.push({ resistanceImpactFx: {} })],
    ['moving board', ({ records }) => (records.boardGravitySettledReady = () => false)],
  ])('waits for: %s', (_, change) => {
    const bench = createGameplayControlBench();
    change(bench);
    expect(bench.beginTurn()).toBe(false);
  });

  test('takes the preview of a falling bomb away: its cells are elsewhere afterwards', () => {
    const { control, frame, clock } = createGameplayControlBench();
    control._mountGameplayFrameSession();
    control._requestBoardFlip({ queue: true });
    expect(frame(clock.now + 16)).toContain('bomb preview gone');
    // The preview is released once for the turn and not again in each of its frames.
    expect(frame(clock.now + 16)).not.toContain('bomb preview gone');
  });

  test('is seen within the board only', () => {
    const { canvas, beginTurn, finishTurn } = createGameplayControlBench();
    expect(beginTurn()).toBe(true);
    // The canvas is 1450 px high and `CAM_H` is 14.5, which makes 100 px to a unit. Eight columns
    // take 800 of the 1000 px and leave 100 at each side; 25 px above and below leave 1400.
    expect(canvas.style.clipPath).toBe('inset(25px 100px 25px 100px)');
    finishTurn();
    expect(canvas.style.clipPath).toBe('');
  });

  test('breaks off a steal, and the loot on its way does not count', () => {
    const { records, beginTurn } = createGameplayControlBench();
    const idle: BoardCell = { obj: new Object3D() };
    const hook: BoardCell = {
      obj: new Object3D(),
      _hookStealCycle: { total: 40 } as BoardCell['_hookStealCycle'],
      _hookStealWaiting: true,
      _hookStealCooldownMs: 9000,
      _hookStealEpoch: 2,
    };
    const staged: unknown[] = [];
    // `records` is what the bench's recorder looks names up in, so members added after the build
    // replace the noting operations.
    Object.assign(records, {
      _hookShieldView: { stageSteal: (...stage: unknown[]) => staged.push(stage.slice(0, 4)) },
      _hudAwards: { stageHookSteal: (...stage: unknown[]) => staged.push(stage) },
    });
    records._gameBoard.grid = [[null, idle, hook]];
    beginTurn();
    // The running cycle and the waiting mark are gone, the cooldown drops from 9000 to 0 and the
    // epoch rises from 2 to 3. `toEqual` takes a property set to undefined as absent.
    expect(hook).toEqual({ obj: hook.obj, _hookStealCooldownMs: 0, _hookStealEpoch: 3 });
    expect(idle).toEqual({ obj: idle.obj });
    // The shield view is told before the awards, and both get the 40 of the broken-off cycle.
    expect(staged).toEqual([
      ['cancel', hook.obj, null, 40],
      ['cancel', hook.obj, 40],
    ]);
  });

  test('reaches the rivals once, when the board has come to rest', () => {
    const bench = createGameplayControlBench();
    const { control, records, runMode, clock, captured, frame } = bench;
    const cell = records._gameBoard.grid.flat().find(Boolean) as BoardCell;
    runMode.versus = true;
    bench.beginTurn();
    bench.finishTurn();
    const turnedAt = clock.now;
    expect(frame(turnedAt + 499)).not.toContain('_updateAdminBot');
    frame(turnedAt + 520);
    expect(captured).toEqual([]);
    // The operations that would move the cells only note their calls here, so the test itself ends
    // the fall and the pending match. Until then no picture is sent, as the frame at 520 ms shows.
    delete cell._boardFlipFall;
    records._pushedBoardState.pendingBoardMatch = false;
    frame(turnedAt + 540);
    expect(frame(turnedAt + 560)).toContain('_updateAdminBot');
    expect(captured).toEqual([turnedAt + 540]);

    bench.beginTurn();
    bench.finishTurn();
    control._releaseGameplayFrameSession();
    frame(clock.now + 2000);
    // The second turn ended, but its session was released before the picture went out. Even 2000
    // ms later only the first one has been captured.
    expect(captured).toEqual([turnedAt + 540]);
  });
});
