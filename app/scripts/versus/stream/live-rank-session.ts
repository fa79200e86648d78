/*
 * Captures the local player's rank values and keeps the latest ones told by the players of a
 * match. `capture` only computes; `receive` checks that a packet comes from somebody else and
 * belongs to the current round, then leaves the merge to `store`, which can also be called
 * directly. Records live in one map by player id and are tied to a challenge, a round and a level,
 * so older values don't leak into a new one.
 */
import type { Mission, MissionKind } from '../../game/outcome/types';
import { clamp } from '../../rules/numbers';
import type { Challenge } from '../../rules/wire/challenge';
import {
  type IntelEffect,
  RANK_PROGRESS_FIELDS,
  type RankRecord,
  type RankValues,
  VERSUS_RANK_PROGRESS_MAX,
} from './intel-types';
import { isFiniteNumber, isList, isSafeInteger, roundedOf, textOf, wholeOf } from './wire-values';

/** The latest that a player has told in this round and on this level. */
export interface LiveRankRecord extends Partial<RankRecord> {
  /**
   * Together with `round` this says what the record belongs to; `store` merges nothing from a
   * record where either differs.
   */
  challengeId: string;
  round: number;
  receivedAt: number;
  /**
   * Older than `receivedAt` when the latest packet brought no effect list.
   */
  effectsReceivedAt?: number;
}

/** Rank fields as somebody else sent them. */
export type ToldRank = { readonly [Field in keyof RankRecord]?: unknown };
export type RankPacket = ToldRank & { from?: unknown; challengeId?: unknown; round?: unknown };

export interface RankState {
  level: number;
  score: number;
  xp: number;
  xpMax: number;
  missions: readonly Mission[];
  deathmatch: boolean;
  health: number;
}

export interface RankContext {
  challenge: Pick<Challenge, 'id' | 'match'> | null | undefined;
  versus: boolean;
  now: number;
}

export interface VersusLiveRankSessionDeps {
  /** Over the missions of these kinds, or over all. */
  missionProgress(missions: readonly Mission[], kinds?: readonly MissionKind[]): { total: number };
  /** In millionths. */
  rankMissionProgress(missions: readonly Mission[], kinds?: readonly MissionKind[]): number;
  /** Drops the effects that may not be shown. */
  normalizeEffects(effects: readonly unknown[]): IntelEffect[];
  onRankChanged(uid: string): void;
}

export interface VersusLiveRankSession {
  /**
   * The live map that `store` changes, not a copy.
   */
  readonly ranks: ReadonlyMap<string, LiveRankRecord>;
  capture(state: RankState): RankValues;
  /** Merges a player's values; false when they were refused. */
  store(uid: string, values: ToldRank, context: RankContext): boolean;
  receive(packet: RankPacket, context: RankContext & { ownId: string | undefined }): boolean;
  clear(): void;
}

/** Each measure of a rank, with the kinds of mission that count for it. */
export const MISSION_MEASURES = [
  ['missionProgress', undefined],
  ['pointsProgress', ['score']],
  ['comboProgress', ['duel_combo']],
] as const;

export function createVersusLiveRankSession(deps: VersusLiveRankSessionDeps): VersusLiveRankSession {
  const ranks = new Map<string, LiveRankRecord>();

  function capture(state: RankState): RankValues {
    const xpMax = roundedOf(state.xpMax);
    // 30 of 120 xp gives 250000. With an `xpMax` of 0 the `&&` yields 0 and skips the division.
    const values: RankValues = {
      level: wholeOf(state.level, 1),
      score: roundedOf(state.score),
      xpProgress: xpMax && roundedOf((clamp(state.xp, 0, xpMax) / xpMax) * VERSUS_RANK_PROGRESS_MAX),
    };
    // In a deathmatch health takes the place of the mission measures.
    if (state.deathmatch) return { ...values, health: roundedOf(state.health) };
    for (const [field, kinds] of MISSION_MEASURES) {
      // A measure without missions stays absent, which differs from a progress of 0.
      if (deps.missionProgress(state.missions, kinds).total > 0)
        values[field] = deps.rankMissionProgress(state.missions, kinds);
    }
    return values;
  }

  function store(uid: string, values: ToldRank, { challenge, versus, now }: RankContext): boolean {
    if (!versus || !challenge?.match?.players.some(({ id }) => id === uid)) return false;
    const { round } = challenge.match.world;
    if (!isSafeInteger(round)) return false;

    const last = ranks.get(uid);
    const held = last?.challengeId === challenge.id && last.round === round ? last : undefined;
    const level = isSafeInteger(values.level) && values.level > 0 ? values.level : undefined;
    // An unknown level on either side counts as no climb. Held 3 and told 2 gives -1, so a packet
    // that arrives late is refused.
    const climbed = level && held?.level ? level - held.level : 0;
    if (climbed < 0) return false;

    // On the same level, fields that weren't told keep their held values. After a climb the record
    // starts empty, or the progress of the finished level would show on the new one.
    const record: LiveRankRecord = {
      ...(climbed === 0 && held),
      challengeId: challenge.id,
      round,
      receivedAt: now,
    };
    if (level) record.level = level;
    if (isFiniteNumber(values.score)) record.score = wholeOf(values.score);
    if (isFiniteNumber(values.health)) record.health = wholeOf(values.health);
    for (const field of RANK_PROGRESS_FIELDS) {
      if (isFiniteNumber(values[field]))
        record[field] = Math.min(VERSUS_RANK_PROGRESS_MAX, wholeOf(values[field]));
    }
    // The list and both flags are replaced together: with a list, a flag that isn't told turns
    // false; without one, all three stay.
    if (isList(values.effects)) {
      record.effects = deps.normalizeEffects(values.effects);
      record.iceBootActive = values.iceBootActive === true;
      record.hookShieldActive = values.hookShieldActive === true;
      record.effectsReceivedAt = now;
    }
    ranks.set(uid, record);
    // Called after the map is updated, so the listener can read the new record.
    deps.onRankChanged(uid);
    return true;
  }

  return {
    ranks,
    capture,
    store,
    receive(packet, context) {
      const from = textOf(packet.from);
      const { challenge } = context;
      // Without a challenge both sides can be undefined and match; `store` then refuses the
      // packet.
      const isOfThisRound =
        packet.challengeId === challenge?.id && packet.round === challenge?.match?.world.round;
      return from !== context.ownId && isOfThisRound && store(from, packet, context);
    },
    clear: () => ranks.clear(),
  };
}
