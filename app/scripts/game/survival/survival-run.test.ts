/*
 * Plays survival runs through the assembled runtime, with the surrounding game replaced by
 * recorders and switches. Each test builds its own bench, sets a level, then links cells or rolls
 * and applies hazards, and reads the outcome from the notices, the achievements and the state
 * objects that the runtime changes. The economy tests for containers and offers use a bare session
 * instead. Draws are passed in as functions, so no outcome depends on chance.
 */
import { describe, expect, it, vi } from 'vitest';
import type { BoardCell } from '../board/types';
import type { CardDefinition } from '../cards/types';
import type { ActiveLevelConfig } from '../launch/types';
import { survivalFallMs } from '../piece/spawn/survival-pieces';
import { createSurvivalEconomySession } from './survival-economy';
import { createSurvivalRuntime, type SurvivalRuntimeDeps } from './survival-runtime';

/** A survival run of which everything that the player sees or hears is written down. */
function survivalBench() {
  const notices: string[] = [];
  const achievements: string[] = [];
  // Tests flip these after the runtime is built. The dependencies read them at each call, so a
  // change counts from the next call on.
  const state = { ready: true, mirrors: 0, usable: true, random: 0.5 };
  const runMode = { survival: true, running: true };
  const deps = {
    runMode,
    runProgress: { level: 1, activeLevelConfig: { level: 1 } as ActiveLevelConfig },
    timing: { dropMs: 500, timeLeftMs: 480000 },
    boardDimensions: { cols: 8 },
    attackState: {
      hideNextActive: false,
      hideNextTurnsRemaining: 0,
      messLevelGeneration: 3,
      shrinkZoneLevelGeneration: 4,
    },
    attackSession: {
      wallQueue: [],
      shrinkZoneQueue: [],
      messQueue: [],
    } as SurvivalRuntimeDeps['attackSession'],
    effects: { canUse: () => state.usable } as unknown as SurvivalRuntimeDeps['effects'],
    // The spawn chance equals the level, so a test can tell which level's configuration was put
    // into force.
    specialConfiguration: (level: number) => ({
      allowedSpecials: {},
      specialSpawnChance: level,
      specialSpawnPercents: {},
    }),
    fallMs: survivalFallMs,
    updateUI: vi.fn(),
    refreshNext: vi.fn(),
    playLevelSound: vi.fn(),
    showNotice: (text: string, ...details: unknown[]) => {
      // The reward sits in an options object at the end of the arguments. Level and time notices
      // end in a number instead, which has no reward and so leaves the text alone.
      const { reward = '' } = (details.at(-1) ?? {}) as { reward?: string };
      notices.push([text, reward].join(' ').trim());
    },
    translate: (key: string) => (key === 'survival.levelUp' ? 'LEVEL {n}' : 'INCOMING'),
    // Just one card has a name. Any other hazard is announced by its id in capitals, as in
    // INCOMING VS_STEAL_XP.
    cardDefinitions: () => [{ id: 'vs_wallup', label: 'Wall Up', asset: 'wall.png' }] as CardDefinition[],
    cardLabel: (card: CardDefinition | undefined) => String(card?.label ?? ''),
    steamAchievement: (id: string) => void achievements.push(id),
    onLevelAdvanced: vi.fn(),
    canStartBoardHazard: () => state.ready,
    // Each question uses up one mirror. Below zero the answer stays false, so setting mirrors to 1
    // reflects exactly one hazard.
    consumeMirror: () => state.mirrors-- > 0,
    playMirrorSound: vi.fn(),
    showMirrorReflection: vi.fn(),
    newId: () => 'id',
    wallRows: () => [['brick']],
    startWall: (): boolean => true,
    startShrinkZone: (): boolean => true,
    startMess: (): boolean => true,
    applyParasiteSwarm: vi.fn(),
    playHideNextSound: vi.fn(),
  } satisfies SurvivalRuntimeDeps;
  const runtime = createSurvivalRuntime(deps);
  // Restoring sets the level without calling onLevel: no notice or achievement is recorded, and
  // the active configuration stays as it was.
  const reachLevel = (level: number) => runtime.progress.restore({ level });
  return { ...runtime, deps, state, notices, achievements, reachLevel };
}

describe('the levels of a survival run', () => {
  it('come with every 25 linked cells; a cascade that brings several applies each and tells of one', () => {
    const { run, progress, deps, notices } = survivalBench();
    // Twelve pairs make 24 points, one short of level 2.
    for (let link = 0; link < 12; link++) expect(run.registerMatchPoints(2)).toBe(false);
    expect([progress.matchPoints, progress.level]).toEqual([24, 1]);
    // 24 + 31 = 55 points pass both 25 and 50, so one link brings levels 2 and 3.
    expect(run.registerMatchPoints(31)).toBe(true);
    expect(progress.level).toBe(3);
    expect(deps.onLevelAdvanced.mock.calls).toEqual([[2], [3]]);
    // The time bonus comes first, because the link is rewarded before its points are counted.
    // Level 2 has no notice of its own.
    expect(notices).toEqual(['+5s', 'LEVEL 3']);
    expect(deps.runProgress).toMatchObject({
      level: 3,
      activeLevelConfig: { level: 3, fallMs: 480, maxTypes: 8, specialSpawnChance: 3 },
    });
    expect(deps.timing.dropMs).toBe(480);
  });

  it('award what was passed on the way, once', () => {
    const { run, achievements, reachLevel } = survivalBench();
    reachLevel(14);
    // Level 14 starts at 13 * 25 = 325 points. 60 more make 385, which is level 16, so level 15 is
    // passed without being the final one.
    run.registerMatchPoints(60);
    run.advanceLevel();
    expect(achievements).toEqual(['SURVIVAL_LEVEL_15']);
  });

  it('stay where they are outside a running survival game', () => {
    const { run, progress, deps } = survivalBench();
    deps.runMode.running = false;
    expect(run.registerMatchPoints(60)).toBe(false);
    // Advancing by hand asks for survival mode but not for a running game, so the mode has to be
    // switched off as well.
    deps.runMode.survival = false;
    expect(run.advanceLevel()).toBe(false);
    expect(progress.matchPoints).toBe(0);
  });

  it('come back with a saved game, never below their threshold', () => {
    const { progress } = survivalBench();
    // Each saved value is out of range in its own way: 3 points are below the 100 of level 5, 99
    // is over the limit of 3 containers, and the seconds are negative. The counter left out comes
    // back as 0.
    progress.restore({ level: 5, matchPoints: 3, economy: { emptyContainers: 99, skillSeconds: -4 } });
    expect(progress.snapshot()).toMatchObject({
      level: 5,
      matchPoints: 100,
      economy: { emptyContainers: 3, skillSeconds: 0, offersWithoutTime: 0 },
    });
    // A level that is no number falls back to 1, the lowest.
    progress.restore({ level: 'x' } as never);
    expect([progress.level, progress.matchPoints]).toEqual([1, 0]);
  });
});

describe('the time that a run gives back', () => {
  it('is earned by skill, at most 8 seconds a turn, and once for each obstacle', () => {
    const { run, progress, deps } = survivalBench();
    const brick = {} as BoardCell;
    run.registerMatchPoints(5);
    run.registerMatchPoints(4);
    // The two links have used up the 8 seconds of this turn, so even a fresh obstacle earns
    // nothing.
    expect(progress.economy.awardObstacle({} as BoardCell)).toBe(0);
    expect(deps.timing.timeLeftMs).toBe(488000);
    progress.economy.beginTurn();
    // A new turn brings a new allowance. The second award fails because the same cell object has
    // been paid already, not because of the limit.
    expect([progress.economy.awardObstacle(brick), progress.economy.awardObstacle(brick)]).toEqual([2, 0]);
    // Only 2 of the 8 seconds are spent here, so it is the flag on the cell that refuses the
    // reward.
    expect(progress.economy.awardObstacle({ _survivalNoSkillReward: true } as BoardCell)).toBe(0);
    expect(deps.timing.timeLeftMs).toBe(490000);
  });

  it('comes to those whom luck forgets', () => {
    const economy = createSurvivalEconomySession({ addTime() {} });
    const open = (found: { hasObject?: boolean; clock?: boolean; earthquake?: boolean } = {}) =>
      economy.recordContainer({ hasObject: false, clock: false, earthquake: false, ...found });
    for (let count = 0; count < 3; count++) open();
    // Three empty containers in a row promise an object in the next one.
    expect(economy.containerGuarantee()).toBe('object');
    open({ hasObject: true, earthquake: true });
    expect([economy.containerGuarantee(), economy.canGenerateEarthquake()]).toEqual(['', false]);
    for (let count = 0; count < 2; count++) open({ hasObject: true });
    // Six containers in a row have now brought no clock, although the last three held something.
    expect(economy.containerGuarantee()).toBe('clock');
    for (let count = 0; count < 9; count++) open({ hasObject: true, clock: true });
    // The earthquake rests for twelve containers. Two and nine make eleven since the last one, and
    // the next container completes the count.
    expect(economy.canGenerateEarthquake()).toBe(false);
    open();
    expect(economy.canGenerateEarthquake()).toBe(true);
  });

  it.each([
    [100000, 0.999, true],
    [120000, 0.59, true],
    [240000, 0.61, false],
    [240001, 0.41, false],
    [300000, 0.39, true],
  ])('with %i ms left and a draw of %d an offer keeps a place for time: %s', (left, draw, reserved) => {
    const economy = createSurvivalEconomySession({ addTime() {} });
    expect(economy.reserveTimeOffer(left, () => draw)).toBe(reserved);
    economy.recordOffer(false);
    economy.recordOffer(false);
    // After two offers without time the place is kept whatever the draw: 0.999 succeeds even with
    // 300000 ms left.
    expect(economy.reserveTimeOffer(left, () => 0.999)).toBe(true);
  });
});

describe('the hazards of a survival run', () => {
  /** Lands pieces until the hazard that owns this draw is chosen. */
  const rollUntilChosen = ({ hazards }: ReturnType<typeof survivalBench>, draw: number) => {
    // Six landings are enough to outlast the longest recovery of five turns.
    for (let landing = 0; landing < 6; landing++) {
      const chosen = hazards.roll(() => draw);
      if (chosen) return chosen;
    }
    return false;
  };

  it.each([
    [9, 0, false],
    [10, 0.014, 'vs_hidenext'],
    [10, 0.0151, false],
    [15, 0.049, 'vs_hidenext'],
    [15, 0.05, 'vs_wallup'],
    [15, 0.0901, false],
    [60, 0.1999, 'vs_steal_xp'],
  ])('on level %i a draw of %d brings %s', (level, draw, cardId) => {
    const bench = survivalBench();
    bench.reachLevel(level);
    // One draw decides both whether a hazard comes and which. On level 15 the chance is 9 %,
    // shared by weights 3 and 2.5: draws below 0.0491 hide the queue, those up to 0.09 raise a
    // wall, and higher ones bring nothing.
    expect(bench.hazards.roll(() => draw)).toBe(cardId);
  });

  it('hand the share of those that can’t strike to the others', () => {
    const bench = survivalBench();
    bench.reachLevel(20);
    // Level 20 has a chance of 16.5 %. With the zone out of the choice, the wall's share runs from
    // 0.09 to 0.165 instead of ending near 0.13.
    bench.deps.boardDimensions.cols = 3;
    // The narrowest board can't shrink, and so the last draws belong to the wall.
    expect(bench.hazards.roll(() => 0.1649)).toBe('vs_wallup');
  });

  it('wait for a quiet board, are announced, and leave five turns of peace', () => {
    const bench = survivalBench();
    const { hazards, deps, state, notices } = bench;
    bench.reachLevel(15);
    state.ready = false;
    expect(rollUntilChosen(bench, 0.05)).toBe('vs_wallup');
    // While the board is busy the hazard stays pending and holds the piece back, without a notice.
    // Asking again changes nothing.
    expect([hazards.apply(), hazards.apply(), notices]).toEqual([true, true, []]);
    state.ready = true;
    expect(hazards.apply()).toBe(true);
    expect(notices).toEqual(['INCOMING WALL UP']);
    expect(deps.attackSession.wallQueue).toEqual([{ id: 'id', wallRows: [['brick']] }]);
    expect(hazards.apply()).toBe(false);
    const landings = Array.from({ length: 6 }, () => hazards.roll(() => 0));
    // Five landings are spent on recovery, and the sixth may choose again. A draw of 0 picks the
    // first hazard in the table.
    expect(landings).toEqual([false, false, false, false, false, 'vs_hidenext']);
    // Hiding the queue takes effect at once and holds no piece back, unlike the wall above.
    expect(hazards.apply()).toBe(false);
    expect(deps.attackState).toMatchObject({ hideNextActive: true, hideNextTurnsRemaining: 10 });
  });

  it('that change how the game obeys are told of a turn ahead', () => {
    const bench = survivalBench();
    const { hazards, notices } = bench;
    bench.reachLevel(60);
    expect(rollUntilChosen(bench, 0.1999)).toBe('vs_steal_xp');
    expect(notices).toEqual(['INCOMING VS_STEAL_XP']);
    // The warning turn is still running, so applying neither strikes nor announces again.
    expect([hazards.apply(), notices.length]).toEqual([false, 1]);
    // This landing uses up the warning turn and makes the hazard due.
    expect(hazards.roll(() => 0)).toBe(false);
    bench.state.mirrors = 1;
    expect([hazards.apply(), notices.length]).toEqual([false, 2]);
    expect(bench.deps.showMirrorReflection).toHaveBeenCalledOnce();
    // A reflected hazard counts as one that struck: the five turns of recovery follow all the
    // same.
    expect(hazards.snapshot()).toEqual({ pendingId: '', warningTurns: 0, recoveryTurns: 5 });
  });

  it('are dropped without a break when their moment has passed', () => {
    const bench = survivalBench();
    bench.reachLevel(15);
    rollUntilChosen(bench, 0.05);
    // Switched off after the choice, so that the hazard is pending when it turns out to be
    // unusable.
    bench.state.usable = false;
    expect(bench.hazards.apply()).toBe(false);
    expect(bench.hazards.snapshot().recoveryTurns).toBe(0);
    expect(bench.notices).toEqual([]);
  });

  it('come back with a saved game as far as they are known', () => {
    const { hazards, run } = survivalBench();
    hazards.restore({ pendingId: 'vs_nothing', warningTurns: 1, recoveryTurns: 9 });
    // An unknown id takes its warning with it, while the recovery is kept and cut to five turns.
    expect(hazards.snapshot()).toEqual({ pendingId: '', warningTurns: 0, recoveryTurns: 5 });
    hazards.restore({ pendingId: 'vs_mess', warningTurns: 4 });
    // A known hazard keeps its place, with the warning cut to one turn.
    expect(hazards.snapshot()).toEqual({ pendingId: 'vs_mess', warningTurns: 1, recoveryTurns: 0 });
    run.release();
    expect(hazards.snapshot().pendingId).toBe('');
  });
});
