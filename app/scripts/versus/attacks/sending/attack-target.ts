import type { VersusAttackMatchFacts } from '../../card-attack-types';
import { glanceAtRival, type RivalGlance } from '../../stream/rival-glance';
import type { VersusStream } from '../../stream/stream-types';

export type AttackStream = Pick<
  VersusStream,
  'selected' | 'selectedIsActive' | 'state' | 'sendAttack' | 'sendAttackTo'
>;

export interface AttackTarget {
  stream: AttackStream;
  targetId: string;
  board: RivalGlance;
}

/** The selected rival, as long as nothing says that this rival isn't playing. */
export function attackTarget(match: VersusAttackMatchFacts): AttackTarget | null {
  const stream = match.isVersus() ? match.stream() : null;
  const targetId = stream?.selected();
  if (!stream || !targetId || !stream.selectedIsActive()) return null;
  const board = glanceAtRival(stream);
  // A bot's stream has its own rule for that.
  const isAway = stream.state() && board.activity !== match.playingActivity;
  return isAway ? null : { stream, targetId, board };
}
