import { BLOCK_DEFS, isFixedEditorBlockType } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { isRecord } from '../../../rules/is-record';
import type { BlockType, GridPosition } from '../../board/types';

/** A packet as it came from the partner: nothing in it has been checked. */
export type CoopPacket = Readonly<Record<string, unknown>>;

/** True when the packet left. Nothing is acknowledged, and nothing sent again. */
export type CoopSend = (kind: string, payload: object) => boolean;

export const partnerIndexOf = (playerIndex: number): number => (playerIndex === 0 ? 1 : 0);

// Both ends are this same game, so these take a field only in its own type: no text passes for a number.

/** A record inside a packet; an empty one for anything else. */
export const recordField = (value: unknown): CoopPacket => (isRecord(value) ? value : {});

export const textField = (value: unknown): string => (typeof value === 'string' ? value : '');

/** JSON turns a number that isn't finite into null, which must not pass for 0. */
export const numberField = (value: unknown, otherwise = Number.NaN): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : otherwise;

/** Truncated, and at least 0. */
export const countField = (value: unknown): number => Math.max(0, Math.trunc(numberField(value, 0)));

export const isTableType = (value: unknown): value is BlockType =>
  typeof value === 'number' && Number.isInteger(value) && value >= 0 && value < BLOCK_DEFS.length;

export interface PacketBlock extends GridPosition {
  type: BlockType;
  brickColor?: string;
}

/** The block that a packet speaks of; null unless there is such a type, and such a slot on the board. */
export function readPacketBlock(packet: CoopPacket, cols: number): PacketBlock | null {
  const [type, row, col] = [packet.type, packet.row, packet.col].map((at) => Math.round(numberField(at)));
  const onBoard = row >= 0 && row < BOARD_ROWS && col >= 0 && col < cols;
  if (!onBoard || !(isFixedEditorBlockType(type) || isTableType(type))) return null;
  const { brickColor } = packet;
  return typeof brickColor === 'string' ? { type, row, col, brickColor } : { type, row, col };
}
