/*
 * Turns an untrusted packet into a typed attack body, or into null. The kind picks the branch, the
 * match mode may rule it out, and the fields that the kind needs are then checked or normalized
 * one by one. Bodies are built anew, so surplus fields of the packet go no further. The id is not
 * handled here; the receiver adds it once the body has passed.
 */
import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../../inventory/types';
import { MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../../rules/board-tuning';
import type { BoardExchangeSnapshot } from '../../exchanges/board/board-exchange-model';
import { numberOf, textOf } from '../../stream/wire-values';
import {
  ATTACK_DURATIONS,
  type AttackBody,
  type AttackKind,
  countUpTo,
  FLAIL_PERCENTS,
  MAX_DEATHMATCH_DAMAGE,
  MISSION_THEFTS,
  type MissionTheft,
  type UncheckedPacket,
} from '../attack-packets';
import type { LevelBoundAttackKind } from '../attack-state';
import { normalizeVersusWallAttackRows } from '../wall-offer';

/** Each gives what a rival sent in a form that is safe to use, or null. */
export interface ExchangeNormalizers {
  normalizeItems(items: unknown): InventoryItem[] | null;
  normalizeCards(cards: unknown): ExchangedCard[] | null;
  normalizeBoard(board: unknown): BoardExchangeSnapshot | null;
}

export interface AttackCheckDeps extends ExchangeNormalizers {
  isDeathmatch(): boolean;
  isDuel(): boolean;
  isCampaign(): boolean;
  /** Of the player's own board. */
  cols(): number;
  /**
   * The player's own count, never the sender's; it is stamped on attacks that belong to a level.
   */
  levelGeneration(kind: LevelBoundAttackKind): number;
}

/**
 * A missing or null duration becomes the first allowed one. Any other value has to be in the list
 * exactly; it isn't rounded to the nearest.
 */
function durationOf(
  { durationSeconds }: UncheckedPacket,
  kind: keyof typeof ATTACK_DURATIONS,
): number | null {
  const allowed = ATTACK_DURATIONS[kind];
  const seconds = numberOf(durationSeconds ?? allowed[0]);
  return allowed.includes(seconds) ? seconds : null;
}

/**
 * A capacity that counts as 0 refuses the theft. The resulting kind comes from the table, not from
 * the packet.
 */
function missionTheft({ capacity: sent }: UncheckedPacket, { attackKind, limit }: MissionTheft) {
  const capacity = countUpTo(sent, limit);
  return capacity ? { kind: attackKind, capacity } : null;
}

/** Builds a rival's attack anew from the fields that its kind has. Null when it has no place in this match. */
export function checkAttack(packet: UncheckedPacket, deps: AttackCheckDeps): AttackBody | null {
  // No more than a claim: a rival may send any text.
  const kind = textOf(packet.kind) as AttackKind;
  switch (kind) {
    case 'steal_xp':
    case 'steal_item':
    case 'steal_card':
    case 'piece_rain':
    case 'board_flip':
      return { kind };
    case 'level_back':
    case 'random_teleport':
      return deps.isCampaign() ? { kind } : null;
    case 'steal_mission_score':
      return deps.isDuel() ? missionTheft(packet, MISSION_THEFTS.score) : null;
    case 'steal_mission_combo':
      return deps.isDuel() ? missionTheft(packet, MISSION_THEFTS.combo) : null;
    case 'deathmatch_damage': {
      // An amount of 0 is refused like a wrong mode, so no empty hit is passed on.
      const amount = countUpTo(packet.amount, MAX_DEATHMATCH_DAMAGE);
      return deps.isDeathmatch() && amount ? { kind, amount } : null;
    }
    case 'deathmatch_flail': {
      // Rounded down before the lookup: 10.7 is looked up as 10, and passes only if 10 is in the
      // list.
      const percent = Math.floor(numberOf(packet.percent));
      return deps.isDeathmatch() && FLAIL_PERCENTS.includes(percent) ? { kind, percent } : null;
    }
    case 'fall_speed':
    case 'reverse':
    case 'time_speed':
    case 'hide_next': {
      const durationSeconds = durationOf(packet, kind);
      return durationSeconds ? { kind, levelGeneration: deps.levelGeneration(kind), durationSeconds } : null;
    }
    case 'hallucinations': {
      const durationSeconds = durationOf(packet, kind);
      return durationSeconds ? { kind, durationSeconds } : null;
    }
    case 'shrink_zone':
    case 'mess':
      return { kind, levelGeneration: deps.levelGeneration(kind) };
    case 'object_exchange': {
      const items = deps.normalizeItems(packet.items);
      // Only null refuses the exchange here. An empty list is truthy and would pass, so whether
      // one is acceptable is up to the normalizer.
      return items && { kind, items };
    }
    case 'card_exchange': {
      const cards = deps.normalizeCards(packet.cards);
      return cards && { kind, cards };
    }
    case 'board_exchange': {
      const board = deps.normalizeBoard(packet.board);
      return board && { kind, board };
    }
    case 'parasite_swarm':
      // Only a literal true counts; 1 or "true" gives the plain swarm.
      return packet.boosted === true ? { kind, boosted: true } : { kind };
    case 'wallup': {
      // The rows are checked against the width of the player's own board, so the same packet may
      // give different results for two victims.
      const wallRows = normalizeVersusWallAttackRows(packet, deps.cols(), MIN_BOARD_COLS, MAX_BOARD_COLS);
      return wallRows && { kind, wallRows };
    }
    default:
      // Fails the type check when a kind is added without a case. At run time this is where
      // unknown text ends up, since the cast above checks nothing.
      kind satisfies never;
      return null;
  }
}
