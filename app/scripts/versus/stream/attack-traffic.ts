/*
 * Carries attacks, their results and public notices between this player and the rivals, bots
 * included. An outgoing attack gets an id, is remembered with its target, and goes either straight
 * to a bot hosted here or through the outbox, which `flush` empties. An incoming attack is handed
 * to the bridge, and what the bridge answers goes back as a result. Results that cannot leave yet
 * wait in a list of their own, and `repeatAwaited` queues recent co-op signals again after a lost
 * connection.
 */
import { isRecord } from '../../rules/is-record';
import { isBotId } from '../../rules/versus/versus-bots';
import type { AttackNoticeMessage } from '../../rules/wire/socket';
import type { CardAttackKind } from '../attacks/attack-packets';
import type { BoardPublishers } from './peers/board-publishers';
import type { StreamMatch } from './stream-match';
import type { AttackPacket, OutgoingAttack, VersusStream, VersusStreamBridge } from './stream-types';
import type { WatchedRival } from './watched-rival';

/**
 * With the 257th attack the oldest is forgotten, and `consumeSentAttack` then answers false for
 * it.
 */
const SENT_ATTACKS_KEPT = 256;

/** What the other half of a co-op game waits for, and would wait for for ever. He ignores what he has heard before. */
const AWAITED_KINDS: ReadonlySet<string> = new Set([
  'coop_modal',
  'coop_level_ready',
  'coop_level_continue',
  'coop_helper_open',
  'coop_helper_close',
  'coop_gameover',
]);
/** Longer than a dead connection goes unnoticed. */
const AWAITED_FOR_MS = 60_000;
/**
 * Past this number the oldest entries are dropped first.
 */
const AWAITED_KEPT = 64;

/**
 * Typed as a full record, so a new `CardAttackKind` does not compile until someone decides here
 * whether it is public. A kind marked false is neither announced nor accepted as a notice.
 */
const IS_PUBLIC: Readonly<Record<CardAttackKind, boolean>> = {
  deathmatch_damage: false,
  deathmatch_flail: true,
  wallup: true,
  invasion_open: true,
  steal_xp: true,
  steal_item: true,
  steal_card: true,
  fall_speed: true,
  reverse: true,
  time_speed: true,
  shrink_zone: true,
  hide_next: true,
  mess: true,
  parasite_swarm: true,
  object_exchange: true,
  card_exchange: true,
  board_exchange: true,
  level_back: true,
  random_teleport: true,
  hallucinations: true,
  piece_rain: true,
  board_flip: true,
  steal_mission_score: true,
  steal_mission_combo: true,
};
/** The attacks that every player of the match is told of. */
export const PUBLIC_ATTACK_KINDS: ReadonlySet<string> = new Set(
  Object.entries(IS_PUBLIC).flatMap(([kind, isPublic]) => (isPublic ? kind : [])),
);

export interface AttackTrafficDeps {
  bridge: VersusStreamBridge;
  match: StreamMatch;
  rival: Pick<WatchedRival, 'selected' | 'selectedIsActive' | 'viewer'>;
  publishers: Pick<BoardPublishers, 'sendResult'>;
}

/** Attacks and their results, both ways. What is received gives true when it was taken. */
export interface AttackTraffic
  extends Pick<
    VersusStream,
    'sendAttackTo' | 'sendAttackResultTo' | 'sendDirectResultTo' | 'consumeSentAttack'
  > {
  /** Sends what waits, in order for each rival. */
  flush(): void;
  receiveAttack(from: string, payload: unknown): boolean;
  /** From a bot that runs on another machine. */
  receiveRemoteBotAttack(from: string, payload: unknown): boolean;
  /** Between two rounds too: experience, items and cards outlast a round. */
  receiveResult(from: string, payload: unknown): boolean;
  receiveNotice(notice: AttackNoticeMessage): void;
  /** Says once more what a lost connection may have swallowed. */
  repeatAwaited(): void;
  clear(): void;
}

export const isAttackPacket = (payload: unknown): payload is AttackPacket =>
  isRecord(payload) && typeof payload.id === 'string' && typeof payload.kind === 'string';

export function createAttackTraffic({ bridge, match, rival, publishers }: AttackTrafficDeps): AttackTraffic {
  let outbox: { targetId: string; packet: AttackPacket }[] = [];
  /** They found the socket away or the round over. What they carry has already left this player. */
  const unsentResults: { targetId: string; matchId: string; result: object }[] = [];
  let awaited: { targetId: string; packet: AttackPacket; sentAt: number }[] = [];
  /** The target of each attack, the oldest first. */
  const sent = new Map<string, string>();

  // Stricter than `match.isLivingRival` alone, which is enough for results: attacks also need a
  // match that is active.
  const isInPlay = (id: string) => match.active() && match.isLivingRival(id);
  // Null for human players and for bots that do not run on this machine.
  const hostOf = (id: string) =>
    isBotId(id) && bridge.botTransport?.active(id) ? bridge.botTransport : null;

  function transmit(targetId: string, packet: AttackPacket): boolean {
    const viewer = targetId === rival.selected() ? rival.viewer() : null;
    // While the watched rival has a viewer its answer is final: after a false the packet stays in
    // the outbox and is not tried over the socket.
    if (viewer) return viewer.sendAttack(packet);
    const event = { action: 'match.event', kind: 'attack', payload: packet } as const;
    if (!isBotId(targetId)) return match.send({ ...event, targetId });
    const hostId = match.hostId();
    // A bot on another machine is reached through the host, so the host is the target and `botId`
    // names the bot.
    if (hostId && hostId !== match.ownId())
      return match.send({ ...event, targetId: hostId, botId: targetId });
    return hostOf(targetId)?.sendAttack(targetId, packet) ?? false;
  }

  function flush(): void {
    if (outbox.length + unsentResults.length === 0 || !match.active()) return;
    // `splice(0)` empties the list before the loop, because `sendAttackResultTo` puts a result
    // back when it still cannot leave. Results from an earlier match are dropped.
    for (const { targetId, matchId, result } of unsentResults.splice(0))
      if (matchId === match.id()) sendAttackResultTo(targetId, result);
    // After one failure, later packets for the same rival are not tried, so they cannot overtake
    // it. With A1, B1, A2 waiting and A out of reach, B1 leaves and A1, A2 stay in that order.
    const unreached = new Set<string>();
    outbox = outbox.filter(({ targetId, packet }) => {
      // Packets for a player who is no longer alive are dropped instead of waiting on.
      if (!match.isAlive(targetId)) return false;
      if (!unreached.has(targetId) && transmit(targetId, packet)) {
        noteAwaited(targetId, packet);
        return false;
      }
      unreached.add(targetId);
      return true;
    });
  }

  function noteAwaited(targetId: string, packet: AttackPacket): void {
    // Compares the packet object itself. A repeated packet is therefore not noted twice and keeps
    // its first `sentAt`, so repeating does not prolong its time.
    if (!AWAITED_KINDS.has(packet.kind) || awaited.some((known) => known.packet === packet)) return;
    awaited.push({ targetId, packet, sentAt: bridge.environment.performance.now() });
    awaited = awaited.slice(-AWAITED_KEPT);
  }

  function remember(attackId: string, targetId: string): void {
    sent.set(attackId, targetId);
    if (sent.size <= SENT_ATTACKS_KEPT) return;
    // A Map lists its keys in order of insertion, so the first one is the oldest.
    const [oldest] = sent.keys();
    sent.delete(oldest);
  }

  function announce(targetId: string, { id, kind }: AttackPacket): void {
    const scope = match.scope();
    if (!scope || !PUBLIC_ATTACK_KINDS.has(kind)) return;
    const notice = { id, targetId, attackKind: kind };
    // This player's own notice is raised directly and marked `local`; the socket message is for
    // the others.
    bridge.onAttackNotice({ ...notice, ...scope, from: match.ownId(), local: true });
    match.send({ action: 'attack.notice', ...notice });
  }

  function sendAttackTo(targetId: string, payload: OutgoingAttack): boolean {
    // The selected rival must also be active; for any other rival, being in play is enough.
    if (!isInPlay(targetId) || (targetId === rival.selected() && !rival.selectedIsActive())) return false;
    // An empty id counts as missing and gets a new one as well.
    const packet = { ...payload, id: payload.id || bridge.environment.crypto.randomUUID() };
    // First, since a bot may answer before its attack has returned.
    remember(packet.id, targetId);

    const botHost = hostOf(targetId);
    if (!botHost) {
      outbox.push({ targetId, packet });
      // The attack may still be in the outbox after this. It counts as sent all the same: it is
      // announced and the answer is true.
      flush();
    } else if (!botHost.sendAttack(targetId, packet)) {
      // A refused attack must not stay claimable by a later result.
      sent.delete(packet.id);
      return false;
    }
    announce(targetId, packet);
    return true;
  }

  function sendDirectResultTo(targetId: string, payload: object | null | undefined): boolean {
    if (!payload || !isInPlay(targetId)) return false;
    if (!isBotId(targetId))
      return match.send({ action: 'match.event', targetId, kind: 'attack_result', payload });
    // The socket is used only when the bot has no host here; a false from a local host is not
    // followed by a second try.
    return (
      hostOf(targetId)?.sendAttackResult(targetId, payload) ??
      match.send({ action: 'bot.attack_result', botId: targetId, payload })
    );
  }

  function sendAttackResultTo(targetId: string, payload: object | null | undefined): boolean {
    if (!payload || !match.isLivingRival(targetId)) return false;
    // The publishers get the first chance, then the direct way. Outside an active match neither is
    // tried and the result waits.
    const hasLeft =
      match.active() && (publishers.sendResult(targetId, payload) || sendDirectResultTo(targetId, payload));
    if (!hasLeft) unsentResults.push({ targetId, matchId: match.id(), result: payload });
    // True means accepted, which includes a result that is only waiting for the next `flush`.
    return true;
  }

  function apply(
    from: string,
    attack: unknown,
    label: (result: object, attack: AttackPacket) => object,
  ): boolean {
    if (!isInPlay(from) || !isAttackPacket(attack)) return false;
    // The bridge may answer through a promise, by which time another match may have begun; such a
    // late answer is dropped.
    const matchId = match.id();
    const answer = (result: unknown) => {
      if (isRecord(result) && match.id() === matchId) sendAttackResultTo(from, label(result, attack));
    };
    const warn = (error: unknown) => console.warn('An attack could not be applied.', error);
    try {
      const result = bridge.onAttack(attack, { from, target: match.ownId() });
      if (result instanceof Promise) result.then(answer).catch(warn);
      else answer(result);
    } catch (error) {
      warn(error);
    }
    // Also true when the handler has thrown: the packet was valid and has been taken, and the
    // failure is only logged.
    return true;
  }

  return {
    sendAttackTo,
    sendAttackResultTo,
    sendDirectResultTo,
    // True once for each remembered attack, since `delete` removes it. A wrong target leaves the
    // entry in place for the right one.
    consumeSentAttack: (attackId, targetId) => sent.get(attackId) === targetId && sent.delete(attackId),
    flush,
    // The attack's own id and kind are written last and win over those in the result. For a remote
    // bot below the order is reversed, so the result's values win.
    receiveAttack: (from, payload) =>
      apply(from, payload, (result, { id, kind }) => ({ ...result, id, kind })),
    receiveRemoteBotAttack: (from, payload) =>
      isBotId(from) && apply(from, payload, (result, { id, kind }) => ({ id, kind, ...result })),
    receiveResult(from, payload) {
      if (!match.isLivingRival(from) || !isRecord(payload)) return false;
      bridge.onAttackResult(payload, { from, target: match.ownId() });
      return true;
    },
    receiveNotice({ challengeId, round, id, from, targetId, attackKind }) {
      const isSound =
        typeof id === 'string' && typeof targetId === 'string' && PUBLIC_ATTACK_KINDS.has(attackKind);
      // Only the named fields are passed on, so a notice from the socket cannot arrive marked as
      // `local`.
      if (isSound && match.isLivingRival(from))
        bridge.onAttackNotice({ challengeId, round, id, from, targetId, attackKind });
    },
    repeatAwaited() {
      const since = bridge.environment.performance.now() - AWAITED_FOR_MS;
      awaited = awaited.filter(({ sentAt }) => sentAt >= since);
      // Packets still in the outbox are left out of the repeat, or they would be sent twice.
      const waiting = new Set(outbox.map(({ packet }) => packet));
      // The repeated ones go in front, because they were first sent before what is waiting now.
      outbox = [...awaited.filter(({ packet }) => !waiting.has(packet)), ...outbox];
      flush();
    },
    clear() {
      outbox = [];
      awaited = [];
      // The list is a constant, so it is emptied in place.
      unsentResults.length = 0;
      sent.clear();
    },
  };
}
