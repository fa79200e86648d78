import { MAX_VERSUS_XP_MAX } from '../../../game/rewards/experience/experience-rules';
import { isRecord } from '../../../rules/is-record';
import { VERSUS_MAGIC_MIRROR_NEUTRALIZED_KINDS } from '../../../rules/versus/attack-tuning';
import type { VersusStream } from '../../stream/stream-types';
import { textOf, wholeOf } from '../../stream/wire-values';
import {
  type AttackAnswer,
  type AttackOutcome,
  type AttackSource,
  type CheckedAttack,
  type DuelMissionKind,
  MISSION_THEFTS,
  type MirroredReply,
  type MirrorTransfer,
  type UncheckedPacket,
} from '../attack-packets';
import type {
  PendingCardExchange,
  PendingInventoryExchange,
  VersusPendingAttackRegistry,
} from '../sending/pending-attacks';
import { consumeMagicMirror, type MagicMirrorDeps } from './magic-mirror-charges';

/** The card is spent, and the flash has said all there is to say. */
const SILENTLY = { returnCard: false, showFeedback: false } as const;

export interface MagicMirrorSessionDeps extends MagicMirrorDeps {
  playSound(mode: 'activated' | 'reflected'): void;
  showReflection(): unknown;
  pendingAttacks: Pick<VersusPendingAttackRegistry, 'parasite' | 'settleMirrored'>;
  restoreInventoryExchange(pending: PendingInventoryExchange, options: typeof SILENTLY): unknown;
  restoreCardExchange(pending: PendingCardExchange, options: typeof SILENTLY): unknown;
  /** Lets the waiting board play on, without giving the card back. */
  cancelBoardExchange(attackId: string): unknown;
  stream(): Pick<VersusStream, 'consumeSentAttack' | 'sendAttackResultTo'> | null | undefined;
  randomUUID(): string;
  /** True the first time. */
  rememberResultId(id: string): boolean;
  /** The way in for every incoming attack. */
  receiveAttack(payload: UncheckedPacket, context: AttackSource): AttackOutcome;
  /** Both answer how much they credited, or whether they did. */
  creditXp(amount: number): number | boolean;
  creditMission(kind: DuelMissionKind, amount: number): number | boolean;
}

/** Both sides of a mirror: that of its owner, and that of the attacker who meets it. */
export interface VersusMagicMirrorSession {
  /** Spends one of the player's mirrors; false when none is in force. */
  consume(): boolean;
  /** The reply when a mirror catches the attack; null when it goes on. */
  intercept(payload: CheckedAttack, context: AttackSource): MirroredReply | null;
  /** Gets ready for what a reflected theft or swarm will bring in. */
  track(payload: CheckedAttack, attackerId: string): void;
  /** Ends the wait for an own attack that will never be answered. */
  settlePending(kind: string, attackId: string): void;
  /** An own attack has met a mirror. */
  receiveResult(payload: UncheckedPacket, context: AttackSource): boolean;
  /** Tells the mirror's owner what the reflected attack did here. */
  sendExecutionResult(
    sourceAttackId: string,
    mirrorOwnerId: string,
    kind: string,
    result: AttackAnswer,
  ): boolean;
  /** What a theft that the player reflected took from the thief. */
  receiveTransfer(payload: UncheckedPacket, context: AttackSource): boolean;
  clear(): void;
}

interface PendingReflection {
  attackerId: string;
  kind: string;
  limit: number;
}

/** The thefts that work the other way round when reflected, with the most that each can bring. */
const TRANSFER_LIMITS: ReadonlyMap<string, number> = new Map([
  ['steal_xp', MAX_VERSUS_XP_MAX],
  ['steal_mission_score', MISSION_THEFTS.score.limit],
  ['steal_mission_combo', MISSION_THEFTS.combo.limit],
]);

export function createVersusMagicMirrorSession(deps: MagicMirrorSessionDeps): VersusMagicMirrorSession {
  const { pendingAttacks } = deps;
  const reflections = new Map<string, PendingReflection>();
  const consume = () => consumeMagicMirror(deps);

  function flash(mode: 'activated' | 'reflected'): void {
    deps.playSound(mode);
    deps.showReflection();
  }

  function track(attack: CheckedAttack, attackerId: string): void {
    const { id, kind } = attack;
    if (attack.kind === 'parasite_swarm') {
      // From here on it is a swarm that the owner has sent.
      pendingAttacks.parasite.set(id, {
        targetId: attackerId,
        attached: 0,
        boosted: attack.boosted === true,
      });
      return;
    }
    const limit = TRANSFER_LIMITS.get(kind);
    if (limit) reflections.set(id, { attackerId, kind, limit });
  }

  function settlePending(kind: string, attackId: string): void {
    const settled = pendingAttacks.settleMirrored(kind, attackId);
    if (settled?.category === 'inventoryExchange') deps.restoreInventoryExchange(settled.pending, SILENTLY);
    if (settled?.category === 'cardExchange') deps.restoreCardExchange(settled.pending, SILENTLY);
    if (settled?.category === 'boardExchange') deps.cancelBoardExchange(attackId);
  }

  function sendExecutionResult(sourceAttackId: string, ownerId: string, kind: string, result: AttackAnswer) {
    const stream = deps.stream();
    if (!stream || !ownerId) return false;
    const fields = isRecord(result) ? result : null;
    if (kind === 'parasite_swarm')
      return stream.sendAttackResultTo(ownerId, { ...(fields ?? { attached: 0 }), id: sourceAttackId, kind });
    if (!TRANSFER_LIMITS.has(kind)) return false;
    return stream.sendAttackResultTo(ownerId, {
      id: deps.randomUUID(),
      kind: 'magic_mirror_transfer',
      sourceAttackId,
      attackKind: kind,
      amount: wholeOf(fields?.amount),
      blocked: fields?.blocked === true,
    } satisfies MirrorTransfer);
  }

  function suffer(attack: UncheckedPacket, id: string, kind: string, context: AttackSource): boolean {
    const outcome = deps.receiveAttack(attack, { ...context, reflected: true });
    const report = (result: AttackAnswer) => sendExecutionResult(id, context.from, kind, result);
    if (outcome instanceof Promise) outcome.then(report).catch(() => {});
    else report(outcome);
    return outcome !== false;
  }

  return {
    consume,
    track,
    settlePending,
    sendExecutionResult,

    intercept(attack, { from, reflected }) {
      if (reflected || !from || !consume()) return null;
      const neutralized = VERSUS_MAGIC_MIRROR_NEUTRALIZED_KINDS.has(attack.kind);
      if (!neutralized) track(attack, from);
      flash('activated');
      return { mirrored: true, neutralized, reflectedAttack: neutralized ? null : attack };
    },

    receiveResult(payload, context) {
      const id = textOf(payload.id);
      const kind = textOf(payload.kind);
      const neutralized = payload.neutralized === true;
      const attack = !neutralized && isRecord(payload.reflectedAttack) ? payload.reflectedAttack : null;
      const isSound = neutralized
        ? VERSUS_MAGIC_MIRROR_NEUTRALIZED_KINDS.has(kind)
        : attack?.id === id && attack.kind === kind;
      if (!isSound || payload.mirrored !== true || !context.from) return false;
      if (!deps.stream()?.consumeSentAttack(id, context.from) || !deps.rememberResultId(id)) return false;

      settlePending(kind, id);
      flash('reflected');
      // A board exchange that came back would only swap the player's board with an older copy of itself.
      if (!attack || kind === 'board_exchange') return true;
      return suffer(attack, id, kind, context);
    },

    receiveTransfer(payload, { from }) {
      const sourceAttackId = textOf(payload.sourceAttackId);
      const amount = wholeOf(payload.amount);
      const theft = reflections.get(sourceAttackId);
      if (!theft || theft.attackerId !== from || theft.kind !== payload.attackKind) return false;
      if (amount > theft.limit || !deps.rememberResultId(textOf(payload.id))) return false;
      reflections.delete(sourceAttackId);

      if (payload.blocked === true || amount === 0) return true;
      if (theft.kind === 'steal_xp') return Boolean(deps.creditXp(amount));
      return Boolean(deps.creditMission(theft.kind === 'steal_mission_combo' ? 'combo' : 'score', amount));
    },

    clear: () => reflections.clear(),
  };
}
