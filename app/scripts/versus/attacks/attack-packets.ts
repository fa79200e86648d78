import type { ExchangedCard } from '../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../inventory/types';
import { BLOCK_DEFS } from '../../rules/block-table';
import {
  VERSUS_MISSION_COMBO_STEAL_AMOUNT,
  VERSUS_MISSION_SCORE_STEAL_AMOUNT,
  VERSUS_PARASITE_DRAIN_SHARE,
} from '../../rules/versus/attack-tuning';
import type { BoardExchangeSnapshot } from '../exchanges/board/board-exchange-model';
import { numberOf } from '../stream/wire-values';
import type { TimedAttackKind } from './attack-state';

/** An attack or a result as it came over the wire: nothing in it has been checked. */
export type UncheckedPacket = Readonly<Record<string, unknown>>;

export type MissionTheftKind = 'steal_mission_score' | 'steal_mission_combo';
export type DuelMissionKind = 'score' | 'combo';

/** What an attack says besides its id, once it has been checked. Invasions have packets of their own. */
export type AttackBody =
  | { kind: 'steal_xp' | 'steal_item' | 'steal_card' }
  | { kind: MissionTheftKind; capacity: number }
  | { kind: 'deathmatch_damage'; amount: number }
  | { kind: 'deathmatch_flail'; percent: number }
  | { kind: 'object_exchange'; items: InventoryItem[] }
  | { kind: 'card_exchange'; cards: ExchangedCard[] }
  | { kind: 'board_exchange'; board: BoardExchangeSnapshot }
  | { kind: 'level_back' | 'random_teleport' | 'piece_rain' | 'board_flip' }
  | { kind: 'hallucinations'; durationSeconds: number }
  | { kind: TimedAttackKind; durationSeconds: number; levelGeneration: number }
  | { kind: 'shrink_zone' | 'mess'; levelGeneration: number }
  | { kind: 'parasite_swarm'; boosted?: true }
  | { kind: 'wallup'; wallRows: string[][] };

export type AttackKind = AttackBody['kind'];
/** What a card sends. The packets of an invasion go their own way. */
export type CardAttackKind = AttackKind | 'invasion_open';
export type CheckedAttack = AttackBody & { id: string };

export interface AttackSource {
  /** The player who sent it. */
  from: string;
  target?: string;
  /** The player's own attack, come back from the mirror of `from`. */
  reflected?: boolean;
}

/** A record goes back to the attacker as the reply; true and false stay here. */
export type AttackAnswer = boolean | object;
/** Later, when the attack has to be shown first. */
export type AttackOutcome = AttackAnswer | Promise<AttackAnswer>;

/** The answer of a victim whose mirror caught the attack. */
export interface MirroredReply {
  mirrored: true;
  neutralized: boolean;
  reflectedAttack: CheckedAttack | null;
}

/** What a reflected theft took from the thief, on its way to the mirror's owner. */
export interface MirrorTransfer {
  id: string;
  kind: 'magic_mirror_transfer';
  sourceAttackId: string;
  attackKind: string;
  amount: number;
  blocked: boolean;
}

/** The items or cards that the sender of an exchange had used up when its late reply came. */
export interface ExchangeShortfall {
  id: string;
  kind: 'exchange_shortfall';
  sourceAttackId: string;
  goods: unknown[];
}

const ATTACK_ID = /^[\da-f]{8}-[\da-f-]{27}$/i;
export const isValidVersusAttackId = (id: unknown): id is string =>
  typeof id === 'string' && ATTACK_ID.test(id);

/** The lengths of the cards that last, in seconds. A packet that names none means the first. */
export const ATTACK_DURATIONS: Readonly<Record<TimedAttackKind | 'hallucinations', readonly number[]>> = {
  fall_speed: [30, 60, 180],
  reverse: [30, 60, 90],
  time_speed: [30, 60, 90],
  hide_next: [30, 60, 90],
  hallucinations: [15, 30, 45],
};

export const FLAIL_PERCENTS: readonly number[] = [10, 25, 50, 75];
export const MAX_DEATHMATCH_DAMAGE = 1_000_000_000;

export interface MissionTheft {
  kind: DuelMissionKind;
  attackKind: MissionTheftKind;
  cardId: string;
  /** The most progress that one theft takes. */
  limit: number;
}

export const MISSION_THEFTS: Readonly<Record<DuelMissionKind, MissionTheft>> = {
  score: {
    kind: 'score',
    attackKind: 'steal_mission_score',
    cardId: 'vs_steal_score_5000',
    limit: VERSUS_MISSION_SCORE_STEAL_AMOUNT,
  },
  combo: {
    kind: 'combo',
    attackKind: 'steal_mission_combo',
    cardId: 'vs_steal_combo_5',
    limit: VERSUS_MISSION_COMBO_STEAL_AMOUNT,
  },
};

const POINTS_OF_A_PLAIN_BLOCK = 10;

/** The most that one parasite can honestly drain at once: its share of the dearest block. */
export const VERSUS_PARASITE_MAX_DRAIN_POINTS = Math.ceil(
  Math.max(...BLOCK_DEFS.map(({ points }) => points ?? POINTS_OF_A_PLAIN_BLOCK)) *
    VERSUS_PARASITE_DRAIN_SHARE,
);

/** A number or numeric text, rounded down; null unless that lies between 1 and `most`. */
export function countUpTo(value: unknown, most: number): number | null {
  const count = Math.floor(numberOf(value));
  return count >= 1 && count <= most ? count : null;
}
