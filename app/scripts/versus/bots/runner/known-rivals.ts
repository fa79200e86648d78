/*
 * Keeps two tables about the other players, their reported summaries and their ranks, and the one
 * target chosen from them. `sync` seeds and prunes the tables from the seat's challenge, `learn`
 * fills them from reports, and `selected` draws a target when the present one can't be attacked.
 * Eligibility rests on `ranks`, so a rival can be aimed at before its first report.
 */
import { VERSUS_BOARD_ACTIVITY_PLAYING } from '../../../rules/versus/board-activity';
import type { BotSummary } from '../../stream/intel-types';
import type { ToldRank } from '../../stream/live-rank-session';
import type { RivalReport } from '../runner-packets';
import { livingPlayers, seedRank, selectBotAttackTarget } from '../standings';
import type { RunnerSeat } from './runner-seat';

/** Of a player on another machine only the rank is known. */
export interface KnownRival extends Partial<BotSummary> {
  rank?: ToldRank;
}

/** What a bot knows of the others, and whom it aims at. */
export interface KnownRivals {
  /** Keeps its target while that can be attacked, and else draws another. Empty for none. */
  selected(): string;
  summary(): KnownRival | null;
  watch(id: string): boolean;
  deselect(): void;
  isAttackable(id: string): boolean;
  learn(report: RivalReport): void;
  /** The bot may be the leader itself. */
  noteOwnRank(rank: ToldRank): void;
  /** Follows the seat's challenge. */
  sync(): void;
  clear(): void;
}

export function createKnownRivals(seat: RunnerSeat): KnownRivals {
  const { bridge } = seat;
  const opponents = new Map<string, KnownRival>();
  const ranks = new Map<string, ToldRank>();
  let target = '';

  const isValidTarget = (id: string) => seat.isRival(id) && ranks.has(id);
  // In a campaign race a rival must also have reported that it is playing; one without a report
  // can't be attacked there.
  const isAttackable = (id: string) =>
    isValidTarget(id) &&
    (seat.challenge?.match?.world.mode !== 'campaign_race' ||
      opponents.get(id)?.activity === VERSUS_BOARD_ACTIVITY_PLAYING);

  function aimAt(id: string): void {
    target = id;
    const rank = opponents.get(id)?.rank;
    if (rank) bridge.onRank(rank, id);
  }

  function selected(): string {
    if (!isAttackable(target)) {
      const eligible = [...ranks.keys()].filter(isAttackable);
      aimAt(selectBotAttackTarget(seat.challenge, seat.botId, ranks, bridge.random, eligible));
    }
    return target;
  }

  return {
    selected,
    isAttackable,
    // Not a plain read: `selected` may draw a new target first and pass its rank to the bridge.
    summary: () => opponents.get(selected()) ?? null,
    watch(id) {
      if (id === target || !isValidTarget(id)) return false;
      aimAt(id);
      return true;
    },
    deselect() {
      target = '';
    },
    learn({ playerId, summary, rank }) {
      if (!seat.isRival(playerId)) return;
      // Later spreads win: a report without a rank keeps the rank stored before, and intel that is
      // present is replaced by its filtered form.
      opponents.set(playerId, {
        ...opponents.get(playerId),
        ...summary,
        ...(summary?.intel && { intel: bridge.filterIntel(summary.intel) }),
        ...(rank && { rank }),
      });
      if (rank) ranks.set(playerId, rank);
      // Aims again at the same player so that the bridge gets the rank just stored.
      if (playerId === target) aimAt(playerId);
    },
    noteOwnRank: (rank) => void ranks.set(seat.botId, rank),
    sync() {
      for (const player of livingPlayers(seat.challenge)) {
        // Only gaps are seeded, so a rank learned from a report isn't overwritten.
        if (player.id !== seat.botId && !ranks.has(player.id)) ranks.set(player.id, seedRank(player));
      }
      if (!isValidTarget(target)) target = '';
      for (const table of [opponents, ranks]) {
        // `isAlive` also needs a started challenge; in any other state this empties both tables.
        for (const id of table.keys()) if (!seat.isAlive(id)) table.delete(id);
      }
    },
    clear() {
      opponents.clear();
      ranks.clear();
      target = '';
    },
  };
}
