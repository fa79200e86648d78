import { BOARD_ROWS } from '../../rules/board-tuning';
import {
  type AttackAnswer,
  type AttackSource,
  countUpTo,
  type UncheckedPacket,
} from '../attacks/attack-packets';
import { textOf } from '../stream/wire-values';
import type { InvasionInboundController } from './inbound-controller';
import {
  MAX_INVASION_SCORE,
  normalizeVersusInvasionControl,
  normalizeVersusInvasionOpen,
  normalizeVersusInvasionPiece,
} from './invasion-packets';
import { createVersusInvasionSession, type VersusInvasionRuntimeState } from './invasion-session';

export interface InvasionReceiverDeps {
  state: VersusInvasionRuntimeState;
  inbound: Pick<InvasionInboundController, 'start' | 'applyControl'>;
  cols(): number;
  wallTime(): number;
  rememberAttackId(id: string): boolean;
  rememberResultId(id: string): boolean;
  closeInbound(reason: string): boolean;
  settleOutcome(report: UncheckedPacket): boolean;
  /** Answers what the points came to with the player's own multipliers. */
  applyScoreGain(points: number): number;
  isDeathmatch(): boolean;
  sendDeathmatchDamage(amount: number, targetId: string): unknown;
  showScore(points: number): void;
  showStatus(key: string): void;
  syncView(): void;
}

export interface InvasionAttackReceiver {
  /** What an attacker sends. A record goes back as the reply. */
  receive(packet: UncheckedPacket, context: AttackSource, attackId: string): AttackAnswer;
  /** What an invaded rival reports of this player's pieces: their fate and their points. */
  receiveOutcome(result: UncheckedPacket, context: AttackSource): boolean;
}

export function createVersusInvasionAttackReceiver(deps: InvasionReceiverDeps): InvasionAttackReceiver {
  const { state } = deps;

  function openPortal(packet: UncheckedPacket, attackerId: string, id: string): AttackAnswer {
    const open = normalizeVersusInvasionOpen(packet);
    if (!open || id !== open.portalId || !deps.rememberAttackId(id)) return false;
    if (state.inbound || state.outbound) return { accepted: false, reason: 'busy' };
    const portal = createVersusInvasionSession({ ...open, targetId: attackerId, now: deps.wallTime() });
    state.setInbound({ ...portal, phase: 'open', attackerId, activePiece: null });
    deps.syncView();
    deps.showStatus('versus.invasionIncoming');
    return { accepted: true, ...open };
  }

  function closePortal(packet: UncheckedPacket, attackerId: string, id: string): boolean {
    const session = state.inbound;
    if (!session || session.portalId !== packet.portalId || session.attackerId !== attackerId) return false;
    if (!deps.rememberAttackId(id)) return false;
    deps.closeInbound(textOf(packet.reason) || 'closed');
    if (!session.activePiece) state.setInbound(null);
    return true;
  }

  function takePiece(packet: UncheckedPacket, attackerId: string, id: string): AttackAnswer {
    const piece = normalizeVersusInvasionPiece(packet, { rows: BOARD_ROWS, cols: deps.cols() });
    if (!deps.rememberAttackId(id)) return false;
    const ids = { portalId: textOf(packet.portalId), pieceId: textOf(packet.pieceId) };
    return piece
      ? { accepted: deps.inbound.start(piece, attackerId), ...ids }
      : { accepted: false, ...ids, reason: 'invalid_piece' };
  }

  function steer(packet: UncheckedPacket, attackerId: string, id: string): boolean {
    const control = normalizeVersusInvasionControl(packet);
    return control !== null && deps.rememberAttackId(id) && deps.inbound.applyControl(control, attackerId);
  }

  function creditScore(report: UncheckedPacket, victimId: string): boolean {
    const points = countUpTo(report.points, MAX_INVASION_SCORE);
    if (points === null) return false;
    const applied = deps.applyScoreGain(points);
    if (deps.isDeathmatch()) deps.sendDeathmatchDamage(applied, victimId);
    deps.showScore(applied);
    return true;
  }

  return {
    receive(packet, { from }, attackId) {
      switch (packet.kind) {
        case 'invasion_open':
          return openPortal(packet, from, attackId);
        case 'invasion_close':
          return closePortal(packet, from, attackId);
        case 'invasion_piece':
          return takePiece(packet, from, attackId);
        case 'invasion_control':
          return steer(packet, from, attackId);
        default:
          return false;
      }
    },

    receiveOutcome(result, { from }) {
      const portal = state.ownedPortals.get(textOf(result.portalId));
      if (!portal || portal.targetId !== from || !deps.rememberResultId(textOf(result.id))) return false;
      if (result.kind === 'invasion_score') return creditScore(result, from);
      return result.kind === 'invasion_outcome' && deps.settleOutcome(result);
    },
  };
}
