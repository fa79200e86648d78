import { SKULL_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { BoardCell, GridPosition, GridSlot, SceneObject } from '../../board/types';
import type { AnvilBoardActions } from './board-actions';
import {
  addAnvilFallStrength,
  anvilCellResistance,
  anvilStrength,
  cellKey,
  consumeAnvilStrength,
} from './cell';
import { type AnvilColumnDeps, createAnvilColumn } from './column';
import { type AnvilImpact, type AnvilImpactView, releaseAnvilImpact } from './impact-view';

/** An anvil of the board at work, one step at a time. It follows the anvil, not a slot. */
export interface AnvilSequence {
  readonly anvil: BoardCell;
  row: number;
  col: number;
  /** Cells per second at which the anvil and what it carries are seen to fall. */
  readonly visualFallSpeed: number;
  /** Driven by the weight of the anvils on top. */
  fromStackImpact: boolean;
  /** Weight still to spend. */
  stackImpactForce: number;
  resistanceImpactFx: AnvilImpact | null;
  /** A blow on the present support is over. */
  resistanceImpactResolved: boolean;
  /** A unit is paid for a soft support that still stands. */
  softImpactConsumed: boolean;
  /** The last blow broke its support: go on without waiting for the anvil to settle. */
  impactContinuesFalling: boolean;
  /** It has broken something or moved: blocks may have come to lie beside their like. */
  changedBoard: boolean;
}

export interface AnvilStrike {
  force?: number;
  visualFallSpeed?: number;
  fromStackImpact?: boolean;
}

export interface AnvilChainStart {
  playSound?: boolean;
  visualFallSpeed?: number;
  fromStackImpact?: boolean;
  stackImpactForce?: number;
}

export interface AnvilChainDeps
  extends AnvilColumnDeps,
    Pick<AnvilBoardActions, 'breakAnvilSoftCell' | 'damageResistantCell'> {
  /** Lets the board down around the falling piece. */
  applyGravity(): unknown;
  findGridCellRef(cell: BoardCell): GridPosition | null | undefined;
  /** Cells per second. */
  normalFallCellsPerSecond(): number;
  isRunning(): boolean;
  isResolvingCombo(): boolean;
  /** Has the board look for links once it has settled. That ends no turn. */
  startCascade(): void;
  createAnvilResistanceImpactFx: AnvilImpactView['create'];
  updateAnvilResistanceImpactFx: AnvilImpactView['update'];
  playMetalConvertSound(): void;
  /** Answers whether the contact was dealt with. */
  triggerAnvilSkullGameOver(skull: SceneObject, anvil: BoardCell): boolean;
}

/** The anvils that lie on the board: they fall, break, strike and pass blows on by themselves. */
export interface AnvilChainSession {
  readonly sequences: AnvilSequence[];
  readonly activeCount: number;
  /** Leaves the old list as it is: someone may keep it for an interrupted game. */
  reset(): void;
  restore(saved: unknown): void;
  /** A blow from above on the anvil in this slot. */
  activateAnvilBelow(row: number, col: number, strike?: AnvilStrike): boolean;
  /** Once per frame; `delta` in seconds. */
  updateAnvilSequences(delta: number): void;
  resolveAnvilChainFrom(startRow: number, col: number, options?: AnvilChainStart): boolean;
  /** Finds resting anvils that have something to do. True when one of them ended the game. */
  resolveBoardAnvilImpactsIfSettled(): boolean;
  syncAnvilDrivenGravityVisualSpeed(col: number, visualFallSpeed: number): boolean;
  /** False when the anvil is gone. */
  refreshAnvilSequenceAfterGravity(seq: AnvilSequence, anvil: BoardCell | null | undefined): boolean;
}

const wholeNumber = (value: unknown): number => Math.trunc(Number(value)) || 0;

export function createAnvilChainSession(deps: AnvilChainDeps): AnvilChainSession {
  const column = createAnvilColumn(deps);
  const { cellAt, isAnvil, stackedCount } = column;
  let sequences: AnvilSequence[] = [];

  const isActiveAt = (row: number, col: number): boolean =>
    sequences.some((seq) => seq.row === row && seq.col === col);

  function finish(seq: AnvilSequence): void {
    releaseAnvilImpact(seq.resistanceImpactFx);
    seq.resistanceImpactFx = null;
    const at = sequences.indexOf(seq);
    if (at >= 0) sequences.splice(at, 1);
    if (seq.changedBoard && deps.isRunning()) resolveWhatIsLeft();
  }

  function resolveWhatIsLeft(): void {
    deps.applyGravity();
    // A cascade that still resolves finds the links with its next wave.
    if (!deps.isResolvingCombo()) deps.startCascade();
  }

  function settle(seq: AnvilSequence): void {
    seq.anvil._anvilSettledOn = cellKey(seq.row + 1, seq.col);
    finish(seq);
  }

  function refreshAnvilSequenceAfterGravity(
    seq: AnvilSequence,
    anvil: BoardCell | null | undefined,
  ): boolean {
    if (!seq || !anvil) return false;
    deps.applyGravity();
    const place = deps.findGridCellRef(anvil);
    if (!place) return false;
    seq.row = place.row;
    seq.col = place.col;
    column.syncFallSpeed(seq.col, seq.visualFallSpeed);
    return true;
  }

  function moveDown(seq: AnvilSequence, gain: number): void {
    const { anvil, row, col, visualFallSpeed } = seq;
    if (!column.moveIntoClearedCell(row, col, row + 1, visualFallSpeed)) {
      finish(seq);
      return;
    }
    seq.changedBoard = true;
    addAnvilFallStrength(anvil, gain);
    if (!refreshAnvilSequenceAfterGravity(seq, anvil)) finish(seq);
  }

  /** Shows a blow on the support. False when there is nothing to show it on. */
  function startImpact(
    seq: AnvilSequence,
    support: BoardCell,
    effect: { applyDamage?: boolean; breakSupport?: boolean },
  ): boolean {
    seq.resistanceImpactFx = deps.createAnvilResistanceImpactFx(support, seq.row + 1, seq.col, {
      ...effect,
      anvilObjs: column.stackObjects(seq.row, seq.col),
    });
    return seq.resistanceImpactFx !== null;
  }

  /** Weight on the anvil: what a blow from above left of its force, or the anvils that lie there. */
  const weightOn = (seq: AnvilSequence): number =>
    Math.max(seq.stackImpactForce, stackedCount(seq.row, seq.col));

  /** The anvil's own strength pays first, then the weight on it. */
  function payForSoftBreak(seq: AnvilSequence): boolean {
    if (consumeAnvilStrength(seq.anvil)) return true;
    const weight = weightOn(seq);
    if (weight <= 0) return false;
    seq.stackImpactForce = weight - 1;
    if (!seq.fromStackImpact) {
      seq.fromStackImpact = true;
      column.markStackSettled(seq.row, seq.col);
    }
    return true;
  }

  function meetSoftSupport(seq: AnvilSequence, support: BoardCell): void {
    if (!seq.softImpactConsumed) {
      if (!payForSoftBreak(seq)) {
        if (!seq.resistanceImpactResolved && startImpact(seq, support, {})) return;
        seq.resistanceImpactResolved = false;
        settle(seq);
        return;
      }
      seq.softImpactConsumed = true;
      if (startImpact(seq, support, { breakSupport: true })) return;
    }
    // Paid, but no blow could be shown, or it ended on a support that had changed.
    seq.softImpactConsumed = false;
    seq.anvil._anvilSettledOn = '';
    seq.changedBoard = deps.breakAnvilSoftCell(seq.row + 1, seq.col) || seq.changedBoard;
    deps.playMetalConvertSound();
    moveDown(seq, 0);
  }

  function strikeBrick(seq: AnvilSequence, strikes: number): void {
    for (let strike = 0; strike < strikes; strike++) {
      if (cellAt(seq.row + 1, seq.col)?.kind !== 'brick') return;
      deps.damageResistantCell(seq.row + 1, seq.col);
      deps.playMetalConvertSound();
    }
  }

  function meetHardSupport(seq: AnvilSequence, support: BoardCell): void {
    if (!seq.resistanceImpactResolved && startImpact(seq, support, { applyDamage: true })) return;
    const firstBlowDealt = seq.resistanceImpactResolved && support.kind === 'brick';
    seq.resistanceImpactResolved = false;
    const weight = weightOn(seq);
    strikeBrick(seq, weight + (firstBlowDealt ? 0 : 1));
    seq.stackImpactForce = 0;
    const { row, col, visualFallSpeed } = seq;
    if (!cellAt(row + 1, col)) {
      seq.anvil._anvilSettledOn = '';
      moveDown(seq, 0);
      return;
    }
    const passWeightOn = !seq.fromStackImpact && weight > 0;
    settle(seq);
    if (!passWeightOn) return;
    column.markStackSettled(row, col);
    activateAnvilBelow(row, col, { force: weight, visualFallSpeed });
  }

  function meetSupport(seq: AnvilSequence, support: BoardCell): void {
    const { anvil, row, col, visualFallSpeed } = seq;
    if (anvil._anvilSettledOn === cellKey(row + 1, col)) {
      finish(seq);
    } else if (support.type === SKULL_TYPE) {
      settle(seq);
      deps.triggerAnvilSkullGameOver(support.obj, anvil);
    } else if (support.kind === 'anvil') {
      settle(seq);
      activateAnvilBelow(row + 1, col, { visualFallSpeed });
    } else if (anvilCellResistance(support) <= 1) {
      meetSoftSupport(seq, support);
    } else {
      meetHardSupport(seq, support);
    }
  }

  /** Answers whether a blow still runs. */
  function continueImpact(seq: AnvilSequence, delta: number): boolean {
    const impact = seq.resistanceImpactFx;
    if (!impact) return false;
    const isOver = deps.updateAnvilResistanceImpactFx(impact, delta);
    if (impact.continueFalling) seq.changedBoard = true;
    if (!isOver) return true;
    seq.resistanceImpactFx = null;
    seq.resistanceImpactResolved = !impact.continueFalling;
    if (impact.continueFalling) {
      seq.softImpactConsumed = false;
      seq.impactContinuesFalling = true;
    }
    return false;
  }

  function advanceAnvilSequence(seq: AnvilSequence, delta: number): void {
    const place = deps.isRunning() ? deps.findGridCellRef(seq.anvil) : null;
    if (!place || seq.anvil.kind !== 'anvil') {
      finish(seq);
      return;
    }
    seq.row = place.row;
    seq.col = place.col;
    if (continueImpact(seq, delta)) return;
    if (!seq.impactContinuesFalling && !column.isDrawnOnSlot(seq.anvil, seq.row, seq.col)) return;
    seq.impactContinuesFalling = false;

    if (seq.row >= BOARD_ROWS - 1) {
      finish(seq);
      return;
    }
    const support = cellAt(seq.row + 1, seq.col);
    if (support) meetSupport(seq, support);
    else moveDown(seq, 1);
  }

  function resolveAnvilChainFrom(startRow: number, col: number, options: AnvilChainStart = {}): boolean {
    if (col < 0 || col >= deps.getCols()) return false;
    const row = Math.min(BOARD_ROWS - 1, Math.max(0, startRow));
    const anvil = cellAt(row, col);
    if (anvil?.kind !== 'anvil') return false;
    if (isActiveAt(row, col)) return true;
    const { playSound = false, visualFallSpeed = 0, fromStackImpact = false, stackImpactForce = 0 } = options;
    const seq: AnvilSequence = {
      anvil,
      row,
      col,
      visualFallSpeed: visualFallSpeed > 0 ? visualFallSpeed : deps.normalFallCellsPerSecond(),
      fromStackImpact,
      stackImpactForce: Math.max(0, wholeNumber(stackImpactForce)),
      resistanceImpactFx: null,
      resistanceImpactResolved: false,
      softImpactConsumed: false,
      impactContinuesFalling: false,
      changedBoard: false,
    };
    sequences.push(seq);
    if (playSound) deps.playMetalConvertSound();
    advanceAnvilSequence(seq, 0);
    return true;
  }

  function activateAnvilBelow(row: number, col: number, strike: AnvilStrike = {}): boolean {
    const anvil = cellAt(row, col);
    if (anvil?.kind !== 'anvil') return false;
    const { visualFallSpeed = 0, fromStackImpact = true } = strike;
    const force = Math.max(1, wholeNumber(strike.force));
    addAnvilFallStrength(anvil, force);
    return resolveAnvilChainFrom(row, col, {
      playSound: true,
      visualFallSpeed,
      fromStackImpact,
      stackImpactForce: fromStackImpact ? force : 0,
    });
  }

  /** Sets a resting anvil to work. True when it ended the game. */
  function wakeAnvil(anvil: BoardCell, support: GridSlot, row: number, col: number): boolean {
    if (!support) {
      resolveAnvilChainFrom(row, col);
      return false;
    }
    if (support.obj && !column.isDrawnOnSlot(support, row + 1, col)) return false;
    const supportKey = cellKey(row + 1, col);
    if (anvil._anvilSettledOn === supportKey) return false;
    if (support.type === SKULL_TYPE) {
      anvil._anvilSettledOn = supportKey;
      return deps.triggerAnvilSkullGameOver(support.obj, anvil);
    }
    if (support.kind === 'anvil') {
      anvil._anvilSettledOn = supportKey;
      activateAnvilBelow(row + 1, col);
    } else if (anvilCellResistance(support) > 1 || anvilStrength(anvil) > 0) {
      resolveAnvilChainFrom(row, col, { playSound: true });
    } else {
      anvil._anvilSettledOn = supportKey;
    }
    return false;
  }

  return {
    get sequences() {
      return sequences;
    },
    get activeCount() {
      return sequences.length;
    },
    reset() {
      sequences = [];
    },
    restore(saved) {
      sequences = Array.isArray(saved) ? saved : [];
    },
    activateAnvilBelow,
    updateAnvilSequences(delta) {
      if (sequences.length === 0) return;
      for (const seq of [...sequences]) {
        if (sequences.includes(seq)) advanceAnvilSequence(seq, delta);
      }
    },
    resolveAnvilChainFrom,
    resolveBoardAnvilImpactsIfSettled() {
      if (!deps.isRunning()) return false;
      for (let row = BOARD_ROWS - 1; row >= 0; row--) {
        for (let col = 0; col < deps.getCols(); col++) {
          if (!isAnvil(row, col)) continue;
          if (!deps.isRunning()) return true;
          const anvil = cellAt(row, col) as BoardCell;
          if (row === BOARD_ROWS - 1 || isActiveAt(row, col)) continue;
          if (!column.isDrawnOnSlot(anvil, row, col)) continue;
          if (wakeAnvil(anvil, cellAt(row + 1, col), row, col)) return true;
        }
      }
      return false;
    },
    syncAnvilDrivenGravityVisualSpeed: column.syncFallSpeed,
    refreshAnvilSequenceAfterGravity,
  };
}
