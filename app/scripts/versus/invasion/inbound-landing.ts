/*
 * Turns an invader that has come to rest into a cell of this board and settles what follows. land
 * picks the slot, then becomeCell resolves the type, the scene object and the cell in that order.
 * The new cell either dies on a skull below it or starts a match wave. While the board is busy, or
 * when the piece rises above blocks in its slot, land answers false and the piece stays in play.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { standsOnDeadlySkull } from '../../game/board/contacts/skull';
import type { BlockType, BoardCell, GravityBlocker, GridPosition, SceneObject } from '../../game/board/types';
import { STEAMPUNK_GEAR_TURNS } from '../../rules/block-catalog';
import {
  ANVIL_TYPE,
  isFixedEditorBlockType,
  JOKER_TYPE,
  MISTERY_TYPE,
  PORTAL_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { clamp } from '../../rules/numbers';
import { slotX, slotY } from '../../rules/slot-center';
import { freeRowFrom } from './free-row';
import { decorateVersusInvaderObject } from './invader-look';
import type { Invader, VersusInvasionRuntimeState } from './invasion-session';
import type { InvasionPieceOutcome } from './piece-outcome';

export interface InboundPieceLandingDeps
  extends Pick<
    GamePorts,
    | '_addCascadeWaveScore'
    | '_boardDimensions'
    | '_boardLevelState'
    | '_cascadeWaveHadMatches'
    | '_gameBoard'
    | '_hasPendingBoardResolution'
    | '_invalidateAdminBotPlanAfterBoardChange'
    | '_isGearOrientableCell'
    | '_isSkullLethalVictim'
    | '_killBlockEffect'
    | '_newCascadeState'
    | '_normalizedBlockRotation'
    | 'applyGravity'
    | 'applyPosTilt'
    | 'chooseJokerTargetType'
    | 'createBlockGroup'
    | 'createFixedObstacleCell'
    | 'playLandSound'
    | 'playMatchSound'
    | 'playSkullDeathSound'
    | 'processMatchWave'
    | 'removeSceneObject'
    | 'scene'
  > {
  state: VersusInvasionRuntimeState;
  outcome: Pick<InvasionPieceOutcome, 'report' | 'finish'>;
  /** Those of the player's own falling piece. */
  pieceBlockers(): readonly GravityBlocker[];
}

export interface InboundPieceLanding {
  /**
   * Makes the invader a cell of this board. False while the board is busy, and when its slot has been taken: it is
   * never forced in.
   */
  land(): boolean;
}

export function createVersusInboundPieceLanding(deps: InboundPieceLandingDeps): InboundPieceLanding {
  const { state, outcome } = deps;

  /** Jokers and mystery blocks show what they are at once. */
  function landedType({ type, mysteryTargetType }: Invader, { row, col }: GridPosition): BlockType {
    // A mystery block without a target keeps its own type.
    if (type === MISTERY_TYPE) return mysteryTargetType ?? type;
    const chosen = type === JOKER_TYPE ? deps.chooseJokerTargetType(row, col) : type;
    // A negative choice stands for no target, and the joker then lands as a joker.
    return type === JOKER_TYPE && chosen < 0 ? type : chosen;
  }

  // Writes a rebuilt object back to piece.obj, because obstacleCell reads it from there.
  function placeObject(piece: Invader, type: BlockType, { row, col }: GridPosition): SceneObject {
    // The object was built for the type the piece came with, so a resolved joker or mystery block
    // needs a new one.
    if (type !== piece.type) {
      deps.removeSceneObject(piece.obj);
      piece.obj = decorateVersusInvaderObject(deps.createBlockGroup(type));
      deps.scene.add(piece.obj);
    }
    const { obj } = piece;
    obj.position.set(slotX(col, deps._boardDimensions.cols), slotY(row), 0);
    obj.scale.setScalar(1);
    deps.applyPosTilt(obj);
    return obj;
  }

  function obstacleCell({ type, obj, obstacleState: was }: Invader): BoardCell {
    // When the piece carried no hidden reward, the automatic one is suppressed, so that landing
    // here doesn't add one.
    const cell = deps.createFixedObstacleCell(type, obj, {
      gravity: true,
      hiddenRewardType: was?.hiddenRewardType,
      suppressAutomaticHiddenReward: was?.hiddenRewardType === undefined,
      brickColor: was?.brickColor,
    });
    if (cell.kind === 'cursed_statue') {
      cell._curseActive = was?.curseActive ?? false;
      cell._curseElapsedMs = was?.curseElapsedMs ?? 0;
    } else if (cell.kind === 'steampunk_gear') {
      // Capped one below STEAMPUNK_GEAR_TURNS, so a gear can't arrive with that count already
      // reached.
      cell._gearTurnCount = Math.min(was?.gearTurnCount ?? 0, STEAMPUNK_GEAR_TURNS - 1);
    }
    cell._dropped = was?.dropped ?? false;
    return cell;
  }

  function blockCell(piece: Invader, type: BlockType, obj: SceneObject): BoardCell {
    const cell: BoardCell = { type, obj, _dropped: true };
    if (type === PORTAL_TYPE) cell.portalSeq = deps._boardLevelState.nextPortalSeq();
    if (type === ANVIL_TYPE) {
      cell.kind = 'anvil';
      cell.gravity = true;
      // At least 1: a piece that comes with strength 0 lands with 1.
      cell.anvilStrength = Math.max(1, piece.anvilStrength);
    }
    // The rotation carries over only from a marked piece to a cell that can be oriented, since a
    // joker may have become a type that can't.
    if (piece._gearOrientationMarked && deps._isGearOrientableCell(cell)) {
      cell._rotation = deps._normalizedBlockRotation(piece);
      cell._gearOrientationMarked = true;
    }
    return cell;
  }

  /** A turn of the board or rain has put blocks where it came to rest: it stays in play above them. */
  function riseAboveBlocks(piece: Invader, { row, col }: GridPosition): boolean {
    // The search begins at the slot itself and goes towards row 0. With rows 5 and 4 filled and 3
    // free, the piece moves from 5 to 3 and its lock timer starts over.
    const free = freeRowFrom(deps._gameBoard.grid, row, col);
    if (free < 0 || free === row) return false;
    piece.row = free;
    piece.vy = slotY(free);
    piece.lockTimer = 0;
    return true;
  }

  // The order is fixed: the type decides the object, the object goes into the cell, and the grid
  // is written last, once the occupant's object has left the scene.
  function becomeCell(piece: Invader, slot: GridPosition): BoardCell {
    const type = landedType(piece, slot);
    const obj = placeObject(piece, type, slot);
    const cell = isFixedEditorBlockType(type) ? obstacleCell(piece) : blockCell(piece, type, obj);
    // The ids tie the cell to its attacker, portal and piece. A black hole goes without them.
    if (cell.kind !== 'black_hole') {
      cell._versusInvasionOwnerId = piece.attackerId;
      cell._versusInvasionPortalId = piece.portalId;
      cell._versusInvasionPieceId = piece.pieceId;
    }
    const row = deps._gameBoard.grid[slot.row];
    // An invader falls through items, and crushes the one on which it comes to rest.
    const crushed = row[slot.col];
    if (crushed) deps.removeSceneObject(crushed.obj);
    row[slot.col] = cell;
    deps._invalidateAdminBotPlanAfterBoardChange();
    return cell;
  }

  /** No shield or potion is asked: it is the attacker who dies. */
  function dieOnSkull(cell: BoardCell, { row, col }: GridPosition): void {
    deps._killBlockEffect(cell.obj);
    // becomeCell has just written this cell, and it has to go before gravity runs, or blocks above
    // would still find the slot filled.
    deps._gameBoard.grid[row][col] = null;
    deps.playSkullDeathSound();
    outcome.finish('skull');
    deps.applyGravity({ blockers: deps.pieceBlockers() });
  }

  function settle(piece: Invader, anchor: GridPosition): void {
    // The attacker plays on from touchdown, however long the cascade takes.
    outcome.report('landed');
    // From here on land refuses the piece, and gravityBlockers no longer lists it, since the cell
    // in the grid has taken its place.
    piece.phase = 'settling';
    const cascadeState = deps._newCascadeState();
    cascadeState.versusInvasionPieceId = piece.pieceId;
    cascadeState.versusInvasionPortalId = piece.portalId;
    cascadeState.suppressJackpot = true;
    const gained = deps.processMatchWave({ anchor, cascadeState, gravityBlockers: deps.pieceBlockers() });
    // A wave can have matches and gain nothing, so the score is checked apart. With matches, the
    // cascade is handed on through resolvingCombo and the outcome isn't finished here.
    if (deps._cascadeWaveHadMatches(cascadeState, gained)) {
      if (gained > 0) deps._addCascadeWaveScore(cascadeState, gained);
      deps._boardLevelState.resolvingCombo = cascadeState;
      deps.playMatchSound();
    } else {
      deps.playLandSound();
      outcome.finish('landed');
    }
  }

  return {
    land() {
      const piece = state.inbound?.activePiece;
      if (piece?.phase !== 'falling' || deps._hasPendingBoardResolution()) return false;
      const slot = {
        row: clamp(piece.row, 0, BOARD_ROWS - 1),
        col: clamp(piece.col, 0, deps._boardDimensions.cols - 1),
      };
      if (riseAboveBlocks(piece, slot)) return false;
      const cell = becomeCell(piece, slot);
      // Under the last row there is no row array, and the optional access yields undefined.
      const below = deps._gameBoard.grid[slot.row + 1]?.[slot.col];
      if (standsOnDeadlySkull(cell, below, { isSkullLethalVictim: deps._isSkullLethalVictim })) {
        dieOnSkull(cell, slot);
      } else settle(piece, slot);
      // Also true after a death on a skull: the landing itself was carried out.
      return true;
    },
  };
}
