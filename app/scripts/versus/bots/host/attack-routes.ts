/*
 * Passes attacks, and the answers to them, to wherever the target lives: a bot gets them through
 * its runner, the local player through the bridge, and a player elsewhere through the socket. Both
 * directions first check that sender and target are two different living players. An attack that
 * is passed on may also be announced and commented on, while a result is only passed on.
 */
import { isBotId } from '../../../rules/versus/versus-bots';
import type { AttackPacket } from '../../stream/stream-types';
import { resultOfAnswer } from '../runner-packets';
import { isLiving } from '../standings';
import type { BotRunners } from './bot-runners';
import type { HostChatter } from './host-chatter';
import type { HostedMatch } from './hosted-match';

/** Between bots, the local player and the players on other machines. True when delivered. */
export interface AttackRoutes {
  attack(from: string, targetId: string, attack: AttackPacket): boolean;
  /** From the player who was attacked back to the attacker. */
  result(from: string, targetId: string, result: object): boolean;
}

export function createAttackRoutes(
  match: HostedMatch,
  runners: Pick<BotRunners, 'send'>,
  chatter: Pick<HostChatter, 'commentAttack'>,
): AttackRoutes {
  const { bridge } = match;

  const areRivals = (one: string, other: string) =>
    one !== other && isLiving(match.challenge, one) && isLiving(match.challenge, other);

  /** Humans announce their attacks themselves. */
  function announce(from: string, targetId: string, { id, kind: attackKind }: AttackPacket): void {
    const scope = match.scope();
    if (!scope || !isBotId(from)) return;
    bridge.onAttackNotice?.({ id, from, targetId, attackKind, ...scope, local: true });
    match.send({ action: 'bot.attack_notice', botId: from, targetId, id, attackKind });
  }

  function attackBot(from: string, botId: string, attack: AttackPacket): boolean {
    // A bot that isn't ready refuses the message, and then there is neither a notice nor a remark
    // about an attack that never arrived.
    if (!runners.send(botId, { type: 'opponent_attack', from, attack })) return false;
    announce(from, botId, attack);
    chatter.commentAttack(botId, from, attack.kind, 'received');
    return true;
  }

  function attackRemotePlayer(botId: string, targetId: string, attack: AttackPacket): boolean {
    if (!match.send({ action: 'bot.attack', botId, targetId, payload: attack })) return false;
    announce(botId, targetId, attack);
    chatter.commentAttack(botId, targetId, attack.kind, 'sent');
    return true;
  }

  async function attackLocalPlayer(botId: string, targetId: string, attack: AttackPacket): Promise<void> {
    const pending = bridge.onAttack?.(botId, attack);
    // The answer may be a promise, so only an immediate false holds the notice back. A bridge
    // without a handler yields undefined, which counts as accepted.
    if (pending !== false) announce(botId, targetId, attack);
    const answer = await pending;
    const result = resultOfAnswer(answer, attack);
    // Only a record goes back to the bot: an answer of true sends no result, yet still earns the
    // remark below.
    if (result) runners.send(botId, { type: 'opponent_attack_result', from: targetId, result });
    if (answer !== false) chatter.commentAttack(botId, targetId, attack.kind, 'sent');
  }

  return {
    attack(from, targetId, attack) {
      if (!areRivals(from, targetId)) return false;
      if (isBotId(targetId)) return attackBot(from, targetId, attack);
      if (targetId !== match.ownId()) return attackRemotePlayer(from, targetId, attack);
      // The caller isn't kept waiting for the answer, so true here means handed over. A handler
      // that throws or rejects ends in this catch, with no result and no remark.
      attackLocalPlayer(from, targetId, attack).catch(() => {});
      return true;
    },

    result(from, targetId, result) {
      if (!areRivals(from, targetId)) return false;
      if (isBotId(targetId)) return runners.send(targetId, { type: 'opponent_attack_result', from, result });
      if (targetId === match.ownId()) return bridge.onAttackResult?.(from, result) !== false;
      return match.send({ action: 'bot.attack_result', botId: from, targetId, payload: result });
    },
  };
}
