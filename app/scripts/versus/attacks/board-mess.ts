/*
 * Spins the planned blocks under a blurred canvas and gives them new faces part of the way
 * through. A queued attack becomes a MessState once the board is free; update then advances it
 * frame by frame, swaps the faces when progress reaches swapProgress and finishes at 1. The state
 * lives with the caller, behind getState and setState, and null means that nothing is running.
 * clear can end the effect early, before or after the swap.
 */
import type { BlockType, BoardCell, Grid, SceneObject } from '../../game/board/types';
import type { QueuedLevelAttack } from './attack-session-state';
import type { MessPlanEntry } from './board-mess-plan';

/**
 * cell and obj are rewritten at the swap, so later frames turn the new block and not the one that
 * was planned.
 */
interface SpinningEntry extends MessPlanEntry {
  obj: SceneObject;
  /** Its turn before the scramble, from which the spin starts. */
  baseRotation: number;
  /** Its turn when the spin ends early. */
  settleRotation: number;
  direction: 1 | -1;
  turns: number;
}

/** The board is being scrambled. */
export interface MessState {
  attack: QueuedLevelAttack;
  entries: SpinningEntry[];
  elapsedMs: number;
  durationMs: number;
  /** The faces have changed. */
  swapped: boolean;
  /** The canvas's own styles, to be put back. */
  canvasFilter: string;
  canvasWillChange: string;
}

export interface MessBoardDeps {
  document: Pick<Document, 'getElementById'>;
  queue: QueuedLevelAttack[];
  levelGeneration(): number;
  /** Whether nothing else changes the board. */
  canStart(): boolean;
  planBoard(): MessPlanEntry[];
  getBoard(): Grid;
  getState(): MessState | null;
  setState(state: MessState | null): void;
  createBlockGroup(type: BlockType): SceneObject;
  addToScene(obj: SceneObject): void;
  removeSceneObject(obj: SceneObject): void;
  applyPosTilt(obj: SceneObject): void;
  createCell(type: BlockType, obj: SceneObject, replaced: BoardCell): BoardCell;
  clearLavaHeat(cell: BoardCell): void;
  /** What feeds on the old cell goes on with the new one. */
  retargetParasites(from: BoardCell, to: BoardCell): void;
  playSound(): void;
  showHit(): void;
  durationMs: number;
  swapProgress: number;
  startOtherAttacks(): void;
}

export interface MessBoardEffect {
  /** True when a waiting attack was used up, with or without anything to scramble. */
  start(): boolean;
  /** False while nothing is scrambled. */
  update(deltaSeconds: number): boolean;
  /** Changes the faces; false the second time. */
  swap(state: MessState): boolean;
  clear(options?: { clearQueue?: boolean }): void;
  restoreCanvas(state: MessState): void;
}

/** The same filter for an animation of the canvas's, which takes the place of its own. */
const SHARED_FILTER = '--versus-mess-filter';

/** A turn that starts and ends slowly, in whole turns. */
const spinAt = (progress: number): number => progress - Math.sin(2 * Math.PI * progress) / (2 * Math.PI);
/**
 * Gives 0 at progress 0 and a whole number of turns at 1, so the spin itself leaves no angle
 * behind. With 4 turns, a quarter of the time gives about 0.36 of a turn and half the time exactly
 * 2.
 */
const turnOf = ({ direction, turns }: SpinningEntry, progress: number): number =>
  direction * turns * 2 * Math.PI * spinAt(progress);

export function createVersusMessBoardEffect(deps: MessBoardDeps): Readonly<MessBoardEffect> {
  const { queue } = deps;
  const canvasStyle = () => deps.document.getElementById('game-canvas')?.style;

  // Entries 0 to 3 get +4, -5, +6 and -4 turns, so neighbours in the plan differ in direction and
  // speed. Without keepsTurn both rotations are 0, as a new face has no earlier turn to fade out.
  const spin = (plan: readonly MessPlanEntry[], keepsTurn: boolean): SpinningEntry[] =>
    plan.map((entry, index) => {
      const rotation = keepsTurn ? entry.cell.obj.rotation.z : 0;
      return {
        ...entry,
        obj: entry.cell.obj,
        baseRotation: rotation,
        settleRotation: rotation,
        direction: index % 2 === 0 ? 1 : -1,
        turns: 4 + (index % 3),
      };
    });

  function rest(obj: SceneObject, rotation: number): void {
    // A block that has been taken out of the scene has no parent and is left as it is.
    if (!obj.parent) return;
    obj.rotation.z = rotation;
    obj.scale.setScalar(1);
    deps.applyPosTilt(obj);
  }

  function restoreCanvas({ canvasFilter, canvasWillChange }: MessState): void {
    const style = canvasStyle();
    if (!style) return;
    style.filter = canvasFilter;
    style.removeProperty(SHARED_FILTER);
    style.willChange = canvasWillChange;
  }

  function replaceCell(entry: SpinningEntry, progress: number): void {
    const cells = deps.getBoard()[entry.row];
    // The slot must still hold the planned cell; otherwise whatever lies there now would be
    // overwritten.
    if (!cells || cells[entry.col] !== entry.cell) return;
    const { cell: replaced, obj: oldObj, nextType } = entry;
    const obj = deps.createBlockGroup(nextType);
    obj.userData.typeIdx = nextType;
    // Place, size and spin are taken over at this very progress, so the change of face shows no
    // jump. The next update reaches the same curve from a baseRotation of 0.
    obj.position.copy(oldObj.position);
    obj.scale.copy(oldObj.scale);
    obj.rotation.z = turnOf(entry, progress);
    deps.applyPosTilt(obj);
    deps.addToScene(obj);
    deps.clearLavaHeat(replaced);
    const cell = deps.createCell(nextType, obj, replaced);
    cells[entry.col] = cell;
    deps.retargetParasites(replaced, cell);
    deps.removeSceneObject(oldObj);
    entry.cell = cell;
    entry.obj = obj;
    entry.settleRotation = 0;
  }

  function swap(state: MessState): boolean {
    if (state.swapped) return false;
    state.swapped = true;
    // The board has gone on since the start: what counts is what lies there now.
    const next = spin(deps.planBoard(), false);
    const replaced = new Set(next.map(({ obj }) => obj));
    // Spinning blocks that the new plan leaves out come to rest here, since nothing reaches them
    // once entries is replaced.
    for (const { obj, settleRotation } of state.entries) {
      if (!replaced.has(obj)) rest(obj, settleRotation);
    }
    state.entries = next;
    const progress = state.elapsedMs / state.durationMs;
    for (const entry of next) replaceCell(entry, progress);
    return true;
  }

  function start(): boolean {
    while (queue.length > 0) {
      if (queue[0]!.levelGeneration !== deps.levelGeneration()) {
        queue.shift();
        continue;
      }
      // A busy board leaves the attack at the head of the queue for a later call.
      if (!deps.canStart()) return false;
      const attack = queue.shift()!;
      const entries = spin(deps.planBoard(), true);
      // The attack is already off the queue, so an empty plan uses it up without sound, hit or
      // state.
      if (entries.length === 0) return true;
      const style = canvasStyle();
      deps.setState({
        attack,
        entries,
        elapsedMs: 0,
        durationMs: deps.durationMs,
        swapped: false,
        canvasFilter: style?.filter ?? '',
        canvasWillChange: style?.willChange ?? '',
      });
      // Set after the old value has gone into the state, or restoreCanvas would put back 'filter'.
      if (style) style.willChange = 'filter';
      deps.playSound();
      deps.showHit();
      return true;
    }
    return false;
  }

  function finish(state: MessState): void {
    for (const { obj } of state.entries) rest(obj, 0);
    restoreCanvas(state);
    // Cleared before the other attacks get their chance, as a mess in progress counts as a busy
    // board.
    deps.setState(null);
    deps.startOtherAttacks();
  }

  return Object.freeze({
    start,
    swap,
    restoreCanvas,
    update(deltaSeconds: number) {
      const state = deps.getState();
      if (!state) return false;
      // Capped, so progress never passes 1 and a long frame cannot turn a block beyond its final
      // angle.
      state.elapsedMs = Math.min(state.durationMs, state.elapsedMs + deltaSeconds * 1000);
      const progress = state.elapsedMs / state.durationMs;
      // Goes from 0 up to 1 at half time and back to 0. The peak means an 8px blur, saturation
      // 1.75, brightness 1.2 and blocks at 0.9 of their size.
      const peak = Math.sin(Math.PI * progress);
      const style = canvasStyle();
      if (style) {
        const saturation = (1 + 0.75 * peak).toFixed(2);
        const filter = `blur(${(8 * peak).toFixed(2)}px) saturate(${saturation}) brightness(${(1 + 0.2 * peak).toFixed(2)})`;
        style.filter = filter;
        style.setProperty(SHARED_FILTER, filter);
      }
      for (const entry of state.entries) {
        if (!entry.obj.parent) continue;
        // The former turn fades while the spin runs: a block that began at 90 degrees has 45 of
        // them left at half time and none at the end.
        entry.obj.rotation.z = entry.baseRotation * (1 - progress) + turnOf(entry, progress);
        entry.obj.scale.setScalar(1 - 0.1 * peak);
        deps.applyPosTilt(entry.obj);
      }
      // One long frame may pass both marks; the swap then comes first, so that finish lays the new
      // blocks to rest.
      if (progress >= deps.swapProgress) swap(state);
      if (progress >= 1) finish(state);
      return true;
    },
    clear({ clearQueue = true } = {}) {
      const state = deps.getState();
      if (state) {
        // Before the swap this gives the blocks back their former turn; replaced ones stand at 0.
        for (const { obj, settleRotation } of state.entries) rest(obj, settleRotation);
        restoreCanvas(state);
        deps.setState(null);
      }
      // Emptied in place, because the caller holds the same array.
      if (clearQueue) queue.length = 0;
    },
  });
}
