import type { CoopSend } from './packets';

export interface CoopPacketStream {
  sendAttackTo(targetId: string, packet: { kind: string; eventId: string }): boolean;
}

export interface CoopPacketSenderDeps {
  active(): boolean;
  peerId(): string;
  stream(): CoopPacketStream | null | undefined;
  randomUUID(): string;
  /** The partner's close of a hint is being applied. */
  helperClosePending(): boolean;
}

export interface CoopPacketSender {
  /** A payload without an `eventId` gets a random one. */
  send: CoopSend;
  /** Never echoes a close that came from the partner. */
  sendHelperClose(helperKey: string): boolean;
}

export function createCoopPacketSender(deps: CoopPacketSenderDeps): CoopPacketSender {
  function send(kind: string, payload: { eventId?: string }): boolean {
    const peerId = deps.peerId();
    if (!deps.active() || !peerId) return false;
    const eventId = payload.eventId || deps.randomUUID();
    return deps.stream()?.sendAttackTo(peerId, { kind, ...payload, eventId }) ?? false;
  }

  function sendHelperClose(helperKey: string): boolean {
    if (!helperKey || deps.helperClosePending()) return false;
    const close = { eventId: `coop-helper-close:${deps.randomUUID()}`, helperKey };
    return send('coop_helper_close', close);
  }

  return Object.freeze({ send, sendHelperClose });
}
