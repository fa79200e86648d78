import { CURRENT_LANDING_GRACE_SECONDS } from '../../../rules/board-tuning';
import type { CurrentAnvilImpact } from '../../blocks/anvil/current-impact';
import type { AnvilImpact, AnvilImpactView } from '../../blocks/anvil/impact-view';
import type { LandingResolver } from '../../board/landing-resolver';
import type { BoardCell, Grid, GridPosition, SceneObject } from '../../board/types';
import type { FallingPiece } from '../types';
import { currentLandingGraceElapsed } from './landing-grace';

export interface AnvilImpactServices {
  hasSlot: LandingResolver['hasSlot'];
  addCurrentAnvilFallStrength: CurrentAnvilImpact['addFallStrength'];
  resolveCurrentAnvilImpact: CurrentAnvilImpact['resolve'];
  shouldAnimateAnvilResistanceImpact: CurrentAnvilImpact['shouldAnimate'];
  placeCurrentAnvilOnBoard: CurrentAnvilImpact['placeOnBoard'];
  createAnvilResistanceImpactFx: AnvilImpactView['create'];
  updateAnvilResistanceImpactFx: AnvilImpactView['update'];
  anvilCellResistance(cell: BoardCell): number;
  /** True when the skull under the anvil ended the game. */
  triggerAnvilSkullGameOver(skull: SceneObject, anvil: BoardCell | null): boolean;
  activateAnvilBelow(row: number, col: number, options: { force: number }): unknown;
  playLandSound(): void;
  isResolvingCombo(): boolean;
  finishTurnWithLavaHeatOrSpawn(): void;
}

/** How a piece that may not fall is shown. */
export interface StandingPieceView {
  /** Keeps it over its column. */
  followColumn(piece: FallingPiece, delta: number): void;
  /** The same, at the piece's own height. */
  hold(piece: FallingPiece, delta: number): void;
}

/** One frame of an anvil that can't fall further: it breaks what it can, then stays. */
export function createAnvilContact(
  deps: AnvilImpactServices & { grid(): Grid },
  view: StandingPieceView,
): (piece: FallingPiece, delta: number) => void {
  function startImpact(piece: FallingPiece): boolean {
    const row = piece.row + 1;
    const support = deps.grid()[row]?.[piece.col];
    if (!support) return false;
    const pending = piece._anvilPendingSoftBreak as GridPosition | null | undefined;
    const breakSupport = pending?.row === row && pending.col === piece.col;
    if (!breakSupport && !deps.shouldAnimateAnvilResistanceImpact(support, piece.anvilStrength)) {
      return false;
    }
    const impact = deps.createAnvilResistanceImpactFx(support, row, piece.col, {
      applyDamage: !breakSupport && deps.anvilCellResistance(support) > 1,
      breakSupport,
      anvilObjs: [piece.obj],
    });
    if (!impact) return false;
    piece._anvilResistanceImpactFx = impact;
    piece._anvilPendingSoftBreak = null;
    return true;
  }

  function fallOn(piece: FallingPiece): void {
    piece._anvilResistanceImpactResolved = false;
    piece._anvilSettledOn = '';
    piece.lockTimer = 0;
    piece.landImmediatelyOnBlock = false;
  }

  function comeToRest(piece: FallingPiece): void {
    const { _anvilSkullDeathObj: skull, _anvilActivateBelowRow: anvilBelow, col } = piece;
    const placed = deps.placeCurrentAnvilOnBoard();
    deps.playLandSound();
    if (skull && deps.triggerAnvilSkullGameOver(skull, placed)) return;
    if (typeof anvilBelow === 'number') deps.activateAnvilBelow(anvilBelow, col, { force: 1 });
    // What a cascade dropped through a portal ends no turn: the cascade goes on and does.
    if (!piece.boardPortalDrop || !deps.isResolvingCombo()) deps.finishTurnWithLavaHeatOrSpawn();
  }

  return (piece, delta) => {
    const impact = piece._anvilResistanceImpactFx as AnvilImpact | null | undefined;
    if (impact) {
      if (!deps.updateAnvilResistanceImpactFx(impact, delta)) return view.followColumn(piece, delta);
      piece._anvilResistanceImpactFx = null;
      if (impact.continueFalling) return fallOn(piece);
      piece._anvilResistanceImpactResolved = true;
    } else if (!deps.hasSlot()) {
      // A turn of the board may be bringing something down into it.
      return view.hold(piece, delta);
    } else if (deps.resolveCurrentAnvilImpact()) {
      return view.followColumn(piece, delta);
    }

    // Over a skull the player keeps the usual moment to get away.
    const overSkull = Boolean(piece._anvilSkullDeathObj);
    if (overSkull && !currentLandingGraceElapsed(piece, delta, CURRENT_LANDING_GRACE_SECONDS)) {
      return view.hold(piece, delta);
    }
    if (!piece._anvilResistanceImpactResolved && startImpact(piece)) return view.followColumn(piece, delta);
    // Something may have come into the slot during the blow, or the anvil have reached the next one.
    if (!deps.hasSlot()) return view.hold(piece, delta);
    comeToRest(piece);
  };
}
