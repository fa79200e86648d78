import type { AttackAnswer, AttackOutcome, AttackSource, CheckedAttack } from '../attack-packets';
import { type AttackCheckDeps, checkAttack } from './attack-check';
import type { PacketReceiver } from './attack-router';

export interface StandardAttackReceiverDeps extends AttackCheckDeps {
  /** True the first time. */
  rememberAttackId(id: string): boolean;
  applyDamage(amount: number, attackerId: string): AttackAnswer;
  /** Offers the attack to the mirror, and then to the queue of presentations. */
  enqueue(attack: CheckedAttack, context: AttackSource): AttackOutcome;
}

/** Takes in each sound attack once. */
export interface VersusStandardAttackReceiver {
  receive: PacketReceiver<AttackOutcome>;
}

export function createVersusStandardAttackReceiver(
  deps: StandardAttackReceiverDeps,
): VersusStandardAttackReceiver {
  return {
    receive(payload, context, attackId) {
      const body = checkAttack(payload, deps);
      if (!body || !deps.rememberAttackId(attackId)) return false;
      // Every score of a deathmatch is damage: far too many to be shown or mirrored.
      if (body.kind === 'deathmatch_damage') return deps.applyDamage(body.amount, context.from);
      return deps.enqueue({ id: attackId, ...body }, context);
    },
  };
}
