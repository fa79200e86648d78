/*
 * Runs the real encounter against views and a board that do nothing but write to a log.
 * `fightBench` starts the fight, gives it missions and empties the log, so a test sees only what
 * it causes. The test then moves time with `pass`, ends a scene with `read` and collects the
 * entries with `news`. Timers and uids are counted here, which makes each run repeat exactly.
 */
import { Object3D } from 'three';
import type { Mission } from '../game/outcome/types';
import { PORTAL_TYPE, SKULL_TYPE } from '../rules/block-table';
import type { InfernoAttackKind } from './attack-table';
import type { InfernoBossView, InfernoPortalFinaleView } from './boss-view-types';
import { createInfernoRuntimeDomain } from './encounter';
import type { InfernoEncounterDeps } from './encounter-types';

const nothing = (): void => {};

const UNSEEN_BOSS: InfernoBossView = {
  mount: nothing,
  play: nothing,
  tick: nothing,
  holdFrame: nothing,
  setFocus: nothing,
  setFloating: nothing,
  setCinematic: nothing,
  setSharp: nothing,
  update: nothing,
  setHealthClear: nothing,
  fadeHealth: nothing,
  showAttackCard: nothing,
  clearAttackCard: nothing,
  release: nothing,
  image: () => null,
  gemCore: () => null,
  animationDuration: () => 0,
};

const UNSEEN_PORTAL: InfernoPortalFinaleView = {
  tease: nothing,
  prepareFinale: nothing,
  open: nothing,
  explodeBoard: nothing,
  // Completes at once, as no animation runs whose end could call it.
  engulf: (complete) => complete(),
  release: nothing,
};

/** A whole fight without a page, for tests. `log` tells what the player would notice, in order. */
export function fightBench({
  kinds = ['mess'] as InfernoAttackKind[],
  onVictory = undefined as InfernoEncounterDeps['onVictory'] | undefined,
} = {}) {
  const log: string[] = [];
  // By id, each with the moment it is due on the clock `now`, which only `pass` moves.
  const timers = new Map<number, { at: number; run: () => void }>();
  let now = 0;
  let timerId = 0;
  let uid = 0;
  let readStory: (() => void) | null = null;
  // Tests may change this between steps: `mirrors` is how many of the coming attacks are turned
  // back.
  const run = { missions: [] as Mission[], mirrors: 0 };
  // Makes a callback that logs its name and arguments joined by spaces, so `note('tease')` called
  // with 3 writes `tease 3`.
  const note =
    (name: string) =>
    (...details: unknown[]): void =>
      void log.push([name, ...details].join(' '));

  const bossView = {
    ...UNSEEN_BOSS,
    play: note('boss'),
    // Replaces the null above, so that a victory is handed a gem; it has no working members.
    gemCore: () => ({}) as HTMLElement,
  };
  const deps: InfernoEncounterDeps = {
    bossView,
    finaleView: {
      ...UNSEEN_PORTAL,
      tease: note('tease'),
      explodeBoard: () => log.push('burst'),
    },
    // A draw of 0 makes `drawOne` take the first choice.
    random: () => 0,
    startTimeout(callback, delayMs = 0) {
      timers.set(++timerId, { at: now + delayMs, run: callback });
      return timerId;
    },
    cancelTimeout: (id) => void timers.delete(id!),
    nextUid: () => uid++,
    getEligibleBlockTypes: () => [],
    getMissions: () => run.missions,
    setMissions(missions) {
      run.missions = missions;
    },
    onMissionsChanged: note('missions'),
    setDropMs: note('fall'),
    skullType: SKULL_TYPE,
    portalType: PORTAL_TYPE,
    showSkullHeal: note('heal'),
    playSkullHealLaugh: note('laugh'),
    playFinaleNo: note('cry'),
    obstacleRain: {
      grid: () => [[]],
      rows: 1,
      // With no columns, the rain has no place to fall.
      cols: () => 0,
      skullType: SKULL_TYPE,
      obstacleTypes: () => [],
      blockedCols: () => [],
      createVisual: () => new Object3D(),
      removeVisual() {},
      landVisual() {},
      cellPos: () => ({ x: 0, y: 0 }),
      applyPosTilt() {},
    },
    availableAttack: (kind) => kinds.includes(kind),
    applyAttack: note('attack'),
    clearAttackEffects: note('clear'),
    attackPresentation: () => null,
    // Uses up one mirror and deals 250 damage. `encounter` is declared further down, which works
    // because nothing calls this before it exists.
    interceptAttack() {
      if (run.mirrors === 0) return false;
      run.mirrors--;
      encounter.damage(250);
      return true;
    },
    isPieceBehindHealth: () => false,
    applyVariety: ({ specialSpawnPercents }) => log.push(`portals ${specialSpawnPercents.portal ?? 0}`),
    // The scene stays open until a test calls `read`, so the fight can be examined while it is
    // halted.
    showStory(scene, complete) {
      log.push(`story ${scene}`);
      readStory = complete;
    },
    freezeGameplay: note('freeze'),
    clearBoard: () => ({ rows: 1, cols: 0, cells: [] }),
    resetVictory: note('pages closed'),
    onVictory: onVictory ?? ((_gem, { resumed }) => log.push(resumed ? 'victory resumed' : 'victory')),
  };
  const encounter = createInfernoRuntimeDomain(deps);
  encounter.start();
  run.missions = encounter.makeMissions();
  // Drops what starting the fight logged.
  log.length = 0;

  return {
    encounter,
    run,
    log,
    /** What was noticed since the last look. */
    news: () => log.splice(0),
    /** Lets timers run out. */
    pass(ms: number) {
      // The clock jumps to the end first, so a timer started by a callback counts from there:
      // after `pass(1000)`, one of 100 ms is due at 1100. Due timers run in the order they were
      // started, not by their time.
      now += ms;
      for (const [id, timer] of timers) {
        if (timer.at > now) continue;
        // Deleted before it runs, so it can't fire twice if its callback calls `pass`.
        timers.delete(id);
        timer.run();
      }
    },
    // Does nothing before the first scene; afterwards it completes the latest one.
    read: () => readStory?.(),
  };
}
