import type { VersusAttackMatchFacts } from '../../card-attack-types';
import { type BoardStreamState, META } from '../../stream/board-frame';
import type { VersusStream } from '../../stream/stream-types';

export type AttackStream = Pick<
  VersusStream,
  'selected' | 'selectedIsActive' | 'state' | 'sendAttack' | 'sendAttackTo'
>;

export interface AttackTarget {
  stream: AttackStream;
  targetId: string;
  /** Null until a frame of the rival's board has come. */
  board: BoardStreamState | null;
}

/** The selected rival, as long as nothing says that this rival isn't playing. */
export function attackTarget(match: VersusAttackMatchFacts): AttackTarget | null {
  const stream = match.isVersus() ? match.stream() : null;
  const targetId = stream?.selected();
  if (!stream || !targetId || !stream.selectedIsActive()) return null;
  const board = stream.state();
  return !board || board.meta[META.activity] === match.playingActivity ? { stream, targetId, board } : null;
}
