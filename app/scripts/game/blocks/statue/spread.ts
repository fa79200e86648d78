/*
 * Runs the curse clocks of awake statues and turns neighbouring blocks into new statues. The frame
 * update puts unsupported statues to sleep, advances the other clocks and triggers those that are
 * due. A cast swaps the target for a fixed placeholder at once, and a timer later replaces that
 * placeholder with a real statue. Flags on the cells keep a statue from casting twice and a
 * placeholder from acting as a statue, while the batches keep what is needed to undo pending
 * curses.
 */
import { CURSED_STATUE_BLOCK_TYPE } from '../../../rules/block-table';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { findCellRef } from '../../board/board-interaction';
import type { BlockType, BoardCell, Grid, GridPosition, SceneObject, ScenePoint } from '../../board/types';
import type { ObstacleExtras } from '../obstacle-cells';
import { type CursedStatueRules, STATUE_NEIGHBOURS } from './rules';

export interface CursedStatueSpreadDeps
  extends Pick<CursedStatueRules, 'eligibleTarget' | 'spreadPotential' | 'canWake' | 'deactivateUnsupported'>,
    Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  getGrid(): Grid;
  isRunning(): boolean;
  /**
   * Asked again at each tick and each trigger, so a changed interval also applies to clocks
   * already running.
   */
  getIntervalMs(): number;
  /** The gate of the lava clock. */
  canAdvanceTimer(): boolean;
  /** Active Calm Seal cards: while there is one, no statue wakes. */
  shieldCount(): number;
  clearLavaHeat(cell: BoardCell): void;
  animateInfection(
    fromRow: number,
    fromCol: number,
    toRow: number,
    toCol: number,
    sourceObj: SceneObject,
    targetObj: SceneObject,
  ): void;
  animateEmergence(obj: SceneObject, row: number, col: number): void;
  playSound(): void;
  refreshTexture(statue: BoardCell): void;
  killBlock(obj: SceneObject): void;
  createGroup(): SceneObject;
  createFixedObstacleCell(type: BlockType, obj: SceneObject, extras: ObstacleExtras): BoardCell;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  addToScene(obj: SceneObject): void;
}

/** The clocks of the awake statues, and the curses under way. */
export interface CursedStatueSpread {
  /** Lets every statue whose time has come cast its curse. The turn never waits for it: always false. */
  trigger(): boolean;
  /** Takes back every curse under way. */
  clear(): void;
  /** Answers how many woke. */
  wakeCoveredAtStart(): number;
  /** Once per frame. Answers whether a curse was due. */
  updateTimer(deltaSeconds?: number): boolean;
}

/** One curse. Its statue, its target and the placeholder may move or vanish until it takes effect. */
interface Curse {
  statue: BoardCell;
  target: BoardCell;
  /** Holds the target's slot meanwhile, with the target's scene object. */
  placeholder: BoardCell;
  /**
   * Both places are those at the moment of casting and serve the infection animation; later steps
   * search the board for the cells instead.
   */
  from: GridPosition;
  to: GridPosition;
}

interface CurseBatch {
  grid: Grid;
  curses: readonly Curse[];
}

/**
 * Time in milliseconds between the cast and the new statue, during which the curse can still be
 * taken back.
 */
const CONVERSION_MS = 650;

/** Looks and sounds never stop a curse half-way. */
function attempt(effect: () => void): void {
  try {
    effect();
  } catch {
    // The board is right without it.
  }
}

function eachStatue(grid: Grid, visit: (statue: BoardCell, row: number, col: number) => void): void {
  for (let row = 0; row < grid.length; row++) {
    for (let col = 0; col < grid[row].length; col++) {
      const cell = grid[row][col];
      // Placeholders share the kind of a statue but have no clock to run, so they are left out.
      if (cell?.kind === 'cursed_statue' && !cell._cursePending) visit(cell, row, col);
    }
  }
}

export function createCursedStatueSpread(deps: CursedStatueSpreadDeps): CursedStatueSpread {
  // Curses under way by their timer. An entry leaves when its timer fires or when everything is
  // cleared.
  const batches = new Map<TimerHandle, CurseBatch>();

  /** The neighbour from which the curse can spread furthest; equal ones draw lots. */
  function chooseTarget(grid: Grid, row: number, col: number): GridPosition | null {
    let best: GridPosition[] = [];
    // Below any real count, so a neighbour with potential 0 can still be chosen.
    let bestPotential = -1;
    for (const [down, right] of STATUE_NEIGHBOURS) {
      const at = { row: row + down, col: col + right };
      if (!deps.eligibleTarget(grid[at.row]?.[at.col])) continue;
      const potential = deps.spreadPotential(at.row, at.col);
      // A better neighbour discards the earlier ones. Potentials of 1, 3 and 3 leave the last two
      // to draw between.
      if (potential > bestPotential) {
        best = [];
        bestPotential = potential;
      }
      if (potential === bestPotential) best.push(at);
    }
    // With no candidates the index is 0 and the lookup gives undefined, which becomes null.
    return best[Math.floor(Math.random() * best.length)] ?? null;
  }

  // Reserves the target at once. The caller must pass a slot that holds an eligible block.
  function cast(grid: Grid, statue: BoardCell, from: GridPosition, to: GridPosition): Curse {
    const target = grid[to.row][to.col] as BoardCell;
    deps.clearLavaHeat(target);
    const placeholder: BoardCell = {
      kind: 'cursed_statue',
      fixed: true,
      obj: target.obj,
      _curseElapsedMs: 0,
      _curseActive: false,
      _cursePending: true,
    };
    // The hidden reward travels through the placeholder to the new statue; without a whole number
    // the field stays unset.
    if (Number.isInteger(target.hiddenRewardType)) placeholder.hiddenRewardType = target.hiddenRewardType;
    // Stops the statue's clock and exempts it from being put to sleep until the curse lands or is
    // taken back.
    statue._curseCasting = true;
    // The placeholder is fixed and therefore no eligible target, so a second statue in the same
    // pass cannot curse this slot too.
    grid[to.row][to.col] = placeholder;
    return { statue, target, placeholder, from, to };
  }

  function raiseStatue({ placeholder }: Curse, { row, col }: GridPosition): void {
    // The placeholder carries the target's scene object, so this is where the cursed block itself
    // goes.
    deps.killBlock(placeholder.obj);
    const obj = deps.createGroup();
    const { x, y, z = 0 } = deps.cellPos(row, col);
    obj.position.set(x, y, z);
    deps.applyPosTilt(obj);
    deps.addToScene(obj);
    // A reward that is named, even as none, keeps chance from adding one.
    const statue = deps.createFixedObstacleCell(CURSED_STATUE_BLOCK_TYPE, obj, {
      hiddenRewardType: placeholder.hiddenRewardType ?? null,
      _survivalNoSkillReward: true,
    });
    deps.getGrid()[row][col] = statue;
    // Decided only once the statue is in its slot. It needs weight on it, someone to curse and no
    // active seal.
    statue._curseActive = deps.shieldCount() === 0 && deps.canWake(row, col);
    if (statue._curseActive) attempt(() => deps.refreshTexture(statue));
    attempt(() => deps.animateEmergence(obj, row, col));
  }

  function takeEffect(curse: Curse): void {
    const grid = deps.getGrid();
    const { statue } = curse;
    // Searched by identity, because the placeholder may have moved since the cast.
    const to = findCellRef(grid, curse.placeholder);
    statue._curseCasting = false;
    if (!to) {
      // The placeholder has gone, so no statue is raised; the caster stays awake and its time
      // starts over.
      statue._curseElapsedMs = 0;
      return;
    }
    // A caster that has left the board needs no new face, yet its curse still takes effect.
    if (findCellRef(grid, statue)) {
      statue._curseActive = false;
      attempt(() => deps.refreshTexture(statue));
    }
    raiseStatue(curse, to);
  }

  function trigger(): boolean {
    if (!deps.isRunning()) return false;
    const grid = deps.getGrid();
    const interval = deps.getIntervalMs();
    const curses: Curse[] = [];
    eachStatue(grid, (statue, row, col) => {
      // A clock that was never set counts as 0.
      if (!statue._curseActive || statue._curseCasting || (statue._curseElapsedMs ?? 0) < interval) return;
      const to = chooseTarget(grid, row, col);
      // With nobody to curse, the statue waits a full interval before it tries again.
      if (to) curses.push(cast(grid, statue, { row, col }, to));
      else statue._curseElapsedMs = 0;
    });
    if (curses.length === 0) return false;

    // Effects start after the whole scan, when every target of this pass is already reserved.
    for (const { statue, target, from, to } of curses) {
      attempt(() => deps.animateInfection(from.row, from.col, to.row, to.col, statue.obj, target.obj));
    }
    attempt(() => deps.playSound());
    // The callback reads the handle assigned here, so the timeout must not call back before it has
    // returned.
    const timer = deps.startTimeout(() => {
      // Removed before the curses land, so a later clearing cannot take back finished ones.
      batches.delete(timer);
      curses.forEach(takeEffect);
    }, CONVERSION_MS);
    // The board of the cast is kept because another grid may be in use by the time of a clearing.
    batches.set(timer, { grid, curses });
    return false;
  }

  function takeBack({ statue, target, placeholder }: Curse, grid: Grid): void {
    if (findCellRef(grid, statue)) statue._curseElapsedMs = 0;
    const at = findCellRef(grid, placeholder);
    // The block returns to where the placeholder is now, which need not be the slot it was taken
    // from.
    if (at) grid[at.row][at.col] = target;
  }

  return {
    trigger,
    clear() {
      for (const [timer, { grid, curses }] of batches) {
        deps.cancelTimeout(timer);
        for (const curse of curses) {
          curse.statue._curseCasting = false;
          takeBack(curse, grid);
          // Covers a board replaced since the cast. If it is still the same one, the placeholder
          // is already gone and only the clock is set to 0 again.
          takeBack(curse, deps.getGrid());
        }
      }
      batches.clear();
    },
    wakeCoveredAtStart() {
      if (deps.shieldCount() > 0) return 0;
      let woken = 0;
      eachStatue(deps.getGrid(), (statue, row, col) => {
        // Statues already awake keep the time they have gathered and do not count as woken.
        if (statue._curseActive || !deps.canWake(row, col)) return;
        statue._curseActive = true;
        statue._curseElapsedMs = 0;
        attempt(() => deps.refreshTexture(statue));
        woken++;
      });
      return woken;
    },
    updateTimer(deltaSeconds = 0) {
      if (!deps.canAdvanceTimer()) return false;
      // Comes before the clocks, so a statue that has lost its weight gains no more time. It runs
      // even when no time has passed.
      deps.deactivateUnsupported();
      const elapsed = deltaSeconds * 1000;
      // Written this way round to turn away NaN along with zero and negative steps.
      if (!(elapsed > 0)) return false;
      const interval = deps.getIntervalMs();
      let isDue = false;
      eachStatue(deps.getGrid(), (statue) => {
        if (!statue._curseActive || statue._curseCasting) return;
        // Capped at the interval: with 30000, a clock at 29990 and a step of 16 stops at 30000
        // instead of 30006.
        statue._curseElapsedMs = Math.min(interval, (statue._curseElapsedMs ?? 0) + elapsed);
        isDue ||= statue._curseElapsedMs >= interval;
      });
      // Called after the scan, so all clocks have advanced before any statue casts. The answer
      // stays true even if no target is found.
      if (isDue) trigger();
      return isDue;
    },
  };
}
