import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../../inventory/types';
import { isRecord } from '../../../rules/is-record';
import { type ExchangeGoods, without } from '../../exchanges/exchange-goods';
import type { AttackAnswer, AttackSource, CheckedAttack, UncheckedPacket } from '../attack-packets';

export interface ExchangeShortfallDeps {
  items: ExchangeGoods<InventoryItem>;
  cards: ExchangeGoods<ExchangedCard>;
  /** Items or cards are promised to somebody else just now. */
  isExchanging(): boolean;
}

/**
 * The victim's side of an exchange that was completed late. The attacker had the goods back for a while, and names
 * those that were used up meanwhile: here they go too, or they would serve twice.
 */
export interface ExchangeShortfalls {
  /** Of every attack that was shown, with its answer. */
  note(attack: CheckedAttack, context: AttackSource, answer: AttackAnswer): void;
  receive(payload: UncheckedPacket, context: AttackSource): boolean;
}

export function createExchangeShortfalls(deps: ExchangeShortfallDeps): ExchangeShortfalls {
  /** Each rival's latest exchange of either kind that went through. */
  const swaps = new Map<string, { from: string; attack: CheckedAttack }>();

  /** Never more than the exchange brought. */
  function takeBack<Good>(goods: ExchangeGoods<Good>, brought: Good[], named: unknown): boolean {
    const used = goods.normalize(named);
    const held = goods.held();
    if (!used || !held || without(used, brought, goods.keyOf).length > 0) return false;
    return goods.replace(without(held, used, goods.keyOf));
  }

  return {
    note(attack, { from }, answer) {
      const isOfGoods = attack.kind === 'object_exchange' || attack.kind === 'card_exchange';
      if (isOfGoods && isRecord(answer) && answer.busy !== true)
        swaps.set(`${attack.kind} ${from}`, { from, attack });
    },

    receive({ sourceAttackId, goods }, context) {
      for (const [key, { from, attack }] of swaps) {
        if (from !== context.from || attack.id !== sourceAttackId) continue;
        swaps.delete(key);
        if (deps.isExchanging()) return false;
        if (attack.kind === 'object_exchange') return takeBack(deps.items, attack.items, goods);
        if (attack.kind === 'card_exchange') return takeBack(deps.cards, attack.cards, goods);
      }
      return false;
    },
  };
}
