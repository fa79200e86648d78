/*
 * Builds the challenges, standings and recorded dependencies that the match tests feed in and
 * check. A snapshot starts from the stream fixture's match and is then overlaid with the scene, so
 * a test states only what differs. The recorder answers for members that a test leaves out and
 * notes their calls in one shared list.
 */
import type { Challenge, Match, MatchPlayer, MatchResult } from '../../../rules/wire/challenge';
import { matchOf } from '../../stream/stream.fixture';

interface Scene extends Partial<Challenge> {
  /** Who is out and why, earliest first. */
  out?: Record<string, MatchPlayer['reason']>;
  world?: Partial<Match['world']>;
  result?: Partial<MatchResult>;
}

/** A match that "ana" hosts; with a result it is finished. */
export function snapshot({
  roster = ['ana', 'ben'],
  out = {},
  world,
  result,
  ...fields
}: Scene = {}): Challenge {
  // The order of the keys is the order of elimination: { ben, cy } gives ben 1 and cy 2.
  const fallen = Object.keys(out);
  const base = matchOf(roster, fallen);
  const match = base.match!;
  const card = (id: string) => ({ ...base.host, id, name: id.toUpperCase() });
  // The remaining fields are spread last and win over what is derived here, so a test can set
  // state to 'cancelled'.
  return {
    ...base,
    id: 'm1',
    state: result ? 'finished' : 'started',
    host: card('ana'),
    participants: roster.slice(1).map((id) => ({ ...card(id), status: 'ready', bot: false })),
    match: {
      ...match,
      world: { ...match.world, ...world },
      players: match.players.map((player) =>
        player.id in out
          ? { ...player, reason: out[player.id], eliminationOrder: fallen.indexOf(player.id) + 1 }
          : player,
      ),
      result: result && { cooperative: false, rated: true, finishedAt: 0, standings: [], ...result },
    },
    ...fields,
  };
}

/**
 * The new rating is derived: standing(2, 1234, -12) gives an eloAfter of 1222. The entry is for
 * "ana" alone.
 */
export const standing = (placement: number, eloBefore: number, eloDelta: number, eloUpdatedAt = 10) => [
  { id: 'ana', placement, eloBefore, eloDelta, eloAfter: eloBefore + eloDelta, eloUpdatedAt },
];

/** Records every call, whatever its name. */
export function recorder<Deps extends object>(given: Partial<Deps>): { deps: Deps; calls: unknown[][] } {
  const calls: unknown[][] = [];
  const record =
    (name: PropertyKey) =>
    (...values: unknown[]) =>
      void calls.push([name, ...values]);
  // A given member wins. Reading another name yields a fresh function, and only calling it adds an
  // entry, with the name first and the arguments after it.
  const deps = new Proxy(given, { get: (own, name) => Reflect.get(own, name) ?? record(name) }) as Deps;
  return { deps, calls };
}
