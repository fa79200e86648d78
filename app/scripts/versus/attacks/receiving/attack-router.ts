import { VERSUS_BOARD_ACTIVITY_PLAYING } from '../../../rules/versus/board-activity';
import { textOf } from '../../stream/wire-values';
import {
  type AttackOutcome,
  type AttackSource,
  isValidVersusAttackId,
  type UncheckedPacket,
} from '../attack-packets';
import type { VersusMagicMirrorSession } from '../mirror/magic-mirror-session';

/** Takes a packet whose id is known to be sound. */
export type PacketReceiver<Result> = (
  payload: UncheckedPacket,
  context: AttackSource,
  attackId: string,
) => Result;

export interface AttackRouterDeps {
  isCoop(): boolean;
  isVersus(): boolean;
  isCampaignRace(): boolean;
  /** What the player is doing, as the rivals are told. */
  boardActivity(): number;
  receiveCoopPacket(payload: UncheckedPacket, context: AttackSource): AttackOutcome;
  receiveInvasionAttack: PacketReceiver<AttackOutcome>;
  /** What became of the player's pieces on a rival's board. */
  receiveInvasionOutcome: PacketReceiver<boolean>;
  /** The invaded player's answer to a portal or to a piece. */
  receiveInvasionReply: PacketReceiver<boolean>;
  mirror: Pick<VersusMagicMirrorSession, 'receiveResult' | 'receiveTransfer'>;
  attacks: { receive: PacketReceiver<AttackOutcome> };
  results: { receive: PacketReceiver<boolean> };
}

/** The one door for all that the stream delivers of attacks. */
export interface VersusAttackRouter {
  /** False when it is refused. */
  receive(payload: UncheckedPacket, context: AttackSource): AttackOutcome;
  /** Whether the result did anything. */
  receiveResult(payload: UncheckedPacket, context: AttackSource): boolean;
}

export function createVersusAttackRouter(deps: AttackRouterDeps): VersusAttackRouter {
  return {
    receive(payload, context) {
      const { id } = payload;
      const kind = textOf(payload.kind);
      if (deps.isCoop() && kind.startsWith('coop_')) return deps.receiveCoopPacket(payload, context);
      if (!deps.isVersus() || !isValidVersusAttackId(id)) return false;
      if (deps.isCampaignRace() && deps.boardActivity() !== VERSUS_BOARD_ACTIVITY_PLAYING)
        return { denied: true };
      if (kind.startsWith('invasion_')) return deps.receiveInvasionAttack(payload, context, id);
      return deps.attacks.receive(payload, context, id);
    },

    receiveResult(payload, context) {
      const { id, kind } = payload;
      if (!deps.isVersus() || !isValidVersusAttackId(id)) return false;
      if (kind === 'invasion_score' || kind === 'invasion_outcome')
        return deps.receiveInvasionOutcome(payload, context, id);
      if (kind === 'invasion_open' || kind === 'invasion_piece')
        return deps.receiveInvasionReply(payload, context, id);
      if (payload.mirrored === true) return deps.mirror.receiveResult(payload, context);
      if (kind === 'magic_mirror_transfer') return deps.mirror.receiveTransfer(payload, context);
      return deps.results.receive(payload, context, id);
    },
  };
}
