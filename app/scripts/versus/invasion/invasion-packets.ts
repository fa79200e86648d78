import type { BlockType } from '../../game/board/types';
import type { FallingPiece } from '../../game/piece/types';
import { BLOCK_DEFS, blockIdToIndex, blockIndexToId, isFixedEditorBlockType } from '../../rules/block-table';
import { clamp } from '../../rules/numbers';
import type { UncheckedPacket } from '../attacks/attack-packets';
import { numberOf, textOf } from '../stream/wire-values';
import { VERSUS_INVASION_MAX_PIECES } from './invasion-session';

/** The edge by which a piece leaves the attacker's board. */
export type InvasionSide = 'left' | 'right';
export type InvasionOutcome = 'landed' | 'skull';

const ACTIONS = ['left', 'right', 'fast_on', 'fast_off', 'hard_drop', 'rotate', 'target_col'] as const;
export type InvasionAction = (typeof ACTIONS)[number];

interface PieceIds {
  portalId: string;
  pieceId: string;
}

interface ObstacleFacts {
  dropped: boolean;
  curseActive: boolean;
  curseElapsedMs: number;
  gearTurnCount: number;
  brickColor?: string;
}

export interface InvasionObstacleState extends ObstacleFacts {
  hiddenRewardType?: BlockType;
}

/** A crossing piece, once it has been checked. */
export interface InvasionPiece extends PieceIds {
  typeId: string;
  type: BlockType;
  side: InvasionSide;
  row: number;
  rotation: number;
  mysteryTargetType?: BlockType;
  anvilStrength: number;
  lucky: boolean;
  obstacleState?: InvasionObstacleState;
}

export type InvasionControl = PieceIds &
  ({ action: Exclude<InvasionAction, 'target_col'> } | { action: 'target_col'; col: number });

export interface InvasionOutcomeReport extends PieceIds {
  id: string;
  kind: 'invasion_outcome';
  outcome: InvasionOutcome;
}

export interface InvasionScoreReport {
  id: string;
  kind: 'invasion_score';
  portalId: string;
  points: number;
}

export const MAX_INVASION_SCORE = 1_000_000_000;
const MAX_ANVIL_STRENGTH = 64;
const MAX_CURSE_MS = 3_600_000;
const MAX_GEAR_TURNS = 100;
const MAX_TARGET_COL = 31;
const INVASION_ID = /^[\da-f-]{36}$/i;
const BRICK_COLOR = /^[a-z_]{1,32}$/;

const isInvasionId = (id: unknown): id is string => typeof id === 'string' && INVASION_ID.test(id);
const isRecord = (value: unknown): value is UncheckedPacket => typeof value === 'object' && value !== null;
/** NaN when unreadable. */
const wholePart = (value: unknown): number => Math.trunc(numberOf(value));
const wholeUpTo = (value: unknown, most: number): number => clamp(wholePart(value) || 0, 0, most);
const degreesOf = (value: unknown): number => ((wholePart(value) % 360) + 360) % 360 || 0;

/** Undefined for obstacles, placeholders and unknown ids. */
function tableTypeOf(id: unknown): BlockType | undefined {
  const type = blockIdToIndex(textOf(id));
  return type >= 0 ? type : undefined;
}

/** Whether a piece of this type may travel to a rival's board. */
export const isVersusInvasionTransferType = (type: BlockType): boolean =>
  isFixedEditorBlockType(type) || BLOCK_DEFS[type] !== undefined;

/** An obstacle becomes a falling piece by way of a portal, and remembers the cell that it was. */
export function serializeInvasionObstacleState({
  type,
  portalSourceCell: cell,
}: Pick<FallingPiece, 'type' | 'portalSourceCell'>):
  | (ObstacleFacts & { hiddenRewardId?: string })
  | undefined {
  if (!isFixedEditorBlockType(type)) return undefined;
  return {
    dropped: Boolean(cell?._dropped),
    curseActive: Boolean(cell?._curseActive),
    curseElapsedMs: wholeUpTo(cell?._curseElapsedMs, Infinity),
    gearTurnCount: wholeUpTo(cell?._gearTurnCount, Infinity),
    ...(cell?.brickColor ? { brickColor: cell.brickColor } : {}),
    ...(typeof cell?.hiddenRewardType === 'number' && {
      hiddenRewardId: blockIndexToId(cell.hiddenRewardType),
    }),
  };
}

export function invasionPiecePacket(
  piece: FallingPiece,
  crossing: PieceIds & Pick<InvasionPiece, 'side' | 'row' | 'rotation'>,
) {
  const { mysteryTargetType, anvilStrength } = piece;
  const obstacleState = serializeInvasionObstacleState(piece);
  return {
    id: crossing.pieceId,
    kind: 'invasion_piece',
    ...crossing,
    typeId: blockIndexToId(piece.type),
    ...(Number.isInteger(mysteryTargetType) && { mysteryTargetId: blockIndexToId(mysteryTargetType) }),
    ...(Number.isFinite(anvilStrength) && { anvilStrength }),
    ...(piece.lucky && { lucky: true }),
    ...(obstacleState && { obstacleState }),
  };
}

export function normalizeVersusInvasionOpen({
  portalId,
  maxPieces,
}: UncheckedPacket): { portalId: string; maxPieces: number } | null {
  return isInvasionId(portalId) && wholePart(maxPieces) === VERSUS_INVASION_MAX_PIECES
    ? { portalId, maxPieces: VERSUS_INVASION_MAX_PIECES }
    : null;
}

function normalizeObstacleState(state: UncheckedPacket): InvasionObstacleState {
  const { brickColor } = state;
  return {
    dropped: state.dropped === true,
    curseActive: state.curseActive === true,
    curseElapsedMs: wholeUpTo(state.curseElapsedMs, MAX_CURSE_MS),
    gearTurnCount: wholeUpTo(state.gearTurnCount, MAX_GEAR_TURNS),
    brickColor: typeof brickColor === 'string' && BRICK_COLOR.test(brickColor) ? brickColor : undefined,
    hiddenRewardType: tableTypeOf(state.hiddenRewardId),
  };
}

export function normalizeVersusInvasionPiece(
  packet: UncheckedPacket,
  { rows, cols }: { rows: number; cols: number },
): InvasionPiece | null {
  const { portalId, pieceId, side, obstacleState } = packet;
  if (!isInvasionId(portalId) || !isInvasionId(pieceId) || (side !== 'left' && side !== 'right')) return null;
  const typeId = textOf(packet.typeId);
  const type = blockIdToIndex(typeId);
  const row = wholePart(packet.row);
  const fits = row >= 0 && row < rows && Number.isInteger(cols) && cols >= 1;
  if (!fits || !isVersusInvasionTransferType(type)) return null;
  return {
    portalId,
    pieceId,
    typeId,
    type,
    side,
    row,
    rotation: degreesOf(packet.rotation),
    mysteryTargetType: tableTypeOf(packet.mysteryTargetId),
    anvilStrength: wholeUpTo(packet.anvilStrength, MAX_ANVIL_STRENGTH),
    lucky: packet.lucky === true,
    obstacleState: isRecord(obstacleState) ? normalizeObstacleState(obstacleState) : undefined,
  };
}

export function normalizeVersusInvasionControl(packet: UncheckedPacket): InvasionControl | null {
  const { portalId, pieceId } = packet;
  const action = ACTIONS.find((known) => known === packet.action);
  if (!action || !isInvasionId(portalId) || !isInvasionId(pieceId)) return null;
  if (action !== 'target_col') return { portalId, pieceId, action };
  const col = wholePart(packet.col);
  return col >= 0 && col <= MAX_TARGET_COL ? { portalId, pieceId, action, col } : null;
}
