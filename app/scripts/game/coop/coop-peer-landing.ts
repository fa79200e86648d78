/*
 * Turns the partner's report of a landed piece into a cell of this board and starts the match wave
 * that follows from it. The returned function first sorts out repeated and refused packets, then
 * builds the scene object, wraps it in a cell with its owner marked, writes it into the grid and
 * only then resolves matches around it. The grid and `boardLevelState.resolvingCombo` outlive a
 * call: a cascade still held there is folded into the new one, so that one alone remains to be
 * paid.
 */
import { ANVIL_TYPE, isFixedEditorBlockType } from '../../rules/block-table';
import { slotX, slotY } from '../../rules/slot-center';
import { restoreBoardFlipTiming } from '../blocks/board-flip/timing';
import type { ObstacleCells } from '../blocks/obstacle-cells';
import type { MatchWave } from '../board/matching/match-wave';
import type { BoardCell, CascadeState, GridPosition, SceneObject } from '../board/types';
import type { CoopRemoteCascadeDeps } from './coop-match-wave';
import { type CoopPacket, isTableType, type PacketBlock, readPacketBlock, textField } from './coop-packets';
import type { CoopPeerBlockDeps, CoopPeerPieceSession } from './coop-peer-piece';

export interface CoopPeerLandingDeps
  extends CoopRemoteCascadeDeps,
    CoopPeerBlockDeps,
    MatchWave,
    Pick<ObstacleCells, 'createFixedObstacleCell'> {
  peerPiece: Pick<CoopPeerPieceSession, 'piece' | 'clear'>;
  cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
}

/** Writes the partner's landed piece into this board. False when the packet is refused. */
export type CoopPeerLanding = (payload: CoopPacket) => boolean;

/**
 * A packet field is copied only after its check, and a failed check leaves the key out altogether,
 * so spreading the result into a cell never overwrites anything with undefined.
 */
function cellExtras({ mysteryTargetType, hiddenRewardType, brickColor }: CoopPacket): Partial<BoardCell> {
  const extras: Partial<BoardCell> = {};
  if (isTableType(mysteryTargetType)) extras.mysteryTargetType = mysteryTargetType;
  if (isTableType(hiddenRewardType)) extras.hiddenRewardType = hiddenRewardType;
  // Even "nothing" has been decided by the partner: this board must not roll a reward of its own.
  if (hiddenRewardType !== undefined) extras.suppressAutomaticHiddenReward = true;
  if (typeof brickColor === 'string') extras.brickColor = brickColor;
  return extras;
}

/** A cascade is paid when it ends: the one that gives way must not take its earnings with it. */
function inheritEarnings(cascade: CascadeState, interrupted: CascadeState): void {
  cascade.score += interrupted.score;
  cascade.scoreFlightPoints += interrupted.scoreFlightPoints;
  cascade.secretMatchBonus += interrupted.secretMatchBonus;
  cascade.jackpotBonus += interrupted.jackpotBonus;
  cascade.jackpotTargets.push(...interrupted.jackpotTargets);
  // The higher count wins, not the sum: combos of 2 and 3 go on as 3, while the points above are
  // added up.
  cascade.comboCount = Math.max(cascade.comboCount, interrupted.comboCount);
  cascade.comboMissionRegistered ||= interrupted.comboMissionRegistered;
}

/** No rule of a special block runs here: the partner reports what those do. */
export function createCoopPeerLanding(deps: CoopPeerLandingDeps): CoopPeerLanding {
  const { identities, peerPiece, boardLevelState } = deps;

  function showBlock({ type, row, col, brickColor }: PacketBlock, payload: CoopPacket): SceneObject {
    const obj = deps.createBlockGroup(type, { brickColor });
    restoreBoardFlipTiming(obj, payload);
    obj.position.set(slotX(col, deps.cols()), slotY(row), 0);
    obj.scale.setScalar(1);
    deps.addToScene(obj);
    deps.setOwnershipHalo(obj, deps.peerIndex(), { falling: false });
    return obj;
  }

  // Fixed obstacles are tested first because they need their own factory. An anvil takes none of
  // the extras.
  function createCell({ type }: PacketBlock, obj: SceneObject, extras: Partial<BoardCell>): BoardCell {
    if (isFixedEditorBlockType(type))
      return deps.createFixedObstacleCell(type, obj, { gravity: true, ...extras });
    if (type === ANVIL_TYPE) return { type, kind: 'anvil', obj, gravity: true, anvilStrength: 1 };
    return { type, obj, ...extras };
  }

  function resolveWave(anchor: GridPosition, pieceId: string): void {
    const cascade = identities.tagCascadeState(deps.newCascadeState(0), pieceId, { remote: true });
    const gained = deps.processMatchWave({ anchor, cascadeState: cascade });
    // Without a match the new cascade is dropped, and one that was already resolving stays as it
    // is.
    if (!deps.cascadeWaveHadMatches(cascade, gained)) return;
    // A wave can count as matched and still gain nothing, so scoring has a condition of its own.
    if (gained > 0) deps.addCascadeWaveScore(cascade, gained);
    deps.playMatchSound();
    // Must come before the assignment below, which drops the only reference held here to the
    // interrupted cascade.
    if (boardLevelState.resolvingCombo) inheritEarnings(cascade, boardLevelState.resolvingCombo);
    boardLevelState.resolvingCombo = cascade;
  }

  return (payload) => {
    // A repeated event answers true: it has been dealt with, which is not the same as refused.
    if (!deps.rememberEvent(textField(payload.eventId))) return true;
    const block = readPacketBlock(payload, deps.cols());
    if (!block) return false;
    const { row, col } = block;
    const pieceId = textField(payload.pieceId);
    identities.ensureBoardCellIds();
    // The partner's next piece may be in the air already.
    if (peerPiece.piece?.pieceId === pieceId) peerPiece.clear();
    // A filled slot keeps its cell. Checking before the block is built leaves no stray object in
    // the scene.
    if (deps.grid()[row][col]) return true;
    const cell = createCell(block, showBlock(block, payload), cellExtras(payload));
    cell._dropped = true;
    cell._coopOwnerIndex = deps.peerIndex();
    cell._coopCellId = `piece:${pieceId}`;
    // The wave is anchored at this slot, so the cell has to be in the grid before it runs.
    deps.grid()[row][col] = cell;
    resolveWave({ row, col }, pieceId);
    return true;
  };
}
