import type { PlayerRoster } from '../../../rules/versus/player-pieces';
import type { MatchPlayer, MatchWorld } from '../../../versus/level-advance-types';

export interface RaceWorld extends MatchWorld {
  id?: number | string;
  /** "world" ends with the race's world, anything else with the map. */
  raceMode?: string;
}

export interface RacePlayer extends MatchPlayer {
  /** Why the player is out. */
  reason?: string;
}

interface NamedPlayer {
  id?: string | number;
  name?: string;
  piece?: unknown;
}

/** What the server told last of a match between campaign players. */
export interface RaceChallenge extends PlayerRoster {
  host?: NamedPlayer | null;
  participants?: readonly NamedPlayer[];
  match?: { world?: RaceWorld | null; players?: readonly RacePlayer[] } | null;
}

/** A world of the map with the number of its steps. */
export interface SteppedWorld {
  id: number;
  levelCount: number;
}

/** Where a pawn stands on its platform: across and its size in percent, its rise in pixels. */
export type PawnPlace = readonly [x: number, rise: number, size: number];

const DEATHS: readonly string[] = ['death', 'timeout', 'skull', 'overflow', 'deathmatch'];

/** Players who only left the match don't count. */
export const isDeadRacePlayer = ({ status, reason }: RacePlayer): boolean =>
  status === 'eliminated' && DEATHS.includes(reason ?? 'death');

export const isCampaignRace = (world: RaceWorld | null | undefined): world is RaceWorld =>
  world?.mode === 'campaign_race';

export const findRacePlayer = (
  challenge: RaceChallenge | null | undefined,
  playerId: unknown,
): RacePlayer | undefined =>
  challenge?.match?.players?.find((player) => String(player.id) === String(playerId));

const countedLevels = ({ levelCount }: SteppedWorld): number => Math.max(1, levelCount);
const sumOfLevels = (worlds: readonly SteppedWorld[]): number =>
  worlds.reduce((sum, world) => sum + countedLevels(world), 0);

/** The level that a player of a race plays, by the map's count. Who is through stays on the last one. */
export function raceMapGlobalLevel(
  matchWorld: RaceWorld | null | undefined,
  player: RacePlayer | null | undefined,
  worlds: readonly SteppedWorld[],
): number | null {
  if (!isCampaignRace(matchWorld) || !player) return null;
  const index = worlds.findIndex(({ id }) => Number(id) === Number(matchWorld.id));
  if (index < 0) return null;
  const raced = matchWorld.raceMode === 'world' ? worlds.slice(index, index + 1) : worlds.slice(index);
  const completed = Math.max(0, Number(player.completedLevels) || 0);
  return 1 + sumOfLevels(worlds.slice(0, index)) + Math.min(sumOfLevels(raced) - 1, completed);
}

const FORMATIONS: readonly (readonly PawnPlace[])[] = [
  [[50, 0, 88.2]],
  [[50, 0, 88.2]],
  [
    [30, 0, 72],
    [70, 0, 72],
  ],
  [
    [50, 18, 66],
    [29, -9, 66],
    [71, -9, 66],
  ],
  [
    [25, 0, 60],
    [75, 0, 60],
    [50, 22, 60],
    [50, -22, 60],
  ],
];

/** A few stand in a fixed formation, more of them in a ring that makes them smaller. */
export function pawnPositions(count: number): readonly PawnPlace[] {
  const formation = FORMATIONS[count];
  if (formation) return formation;
  const size = Math.max(42, 60 - 4 * (count - 4));
  return Array.from({ length: count }, (_, index): PawnPlace => {
    const angle = (index / count - 0.25) * 2 * Math.PI;
    return [50 + 27 * Math.cos(angle), 18 * Math.sin(angle), size];
  });
}

/** Whoever stands nearer is drawn later, so that nobody further back covers him. */
export const pawnDepths = (places: readonly PawnPlace[]): number[] =>
  places.map(
    ([, rise], index) =>
      places.filter(([, other], at) => other > rise || (other === rise && at < index)).length,
  );

const NAME_HEIGHT = 28;
const SKULL_ROOM = 34;

/** How far each name rises above its own pawn, so that names don't cover a skull. */
export function pawnNameOffsets(places: readonly PawnPlace[], someoneIsDead: boolean): number[] {
  if (!someoneIsDead) return places.map(() => 0);
  const highest = Math.max(...places.map(([, rise]) => rise));
  return places.map(([, rise], index) => highest + SKULL_ROOM + NAME_HEIGHT * index - rise);
}
