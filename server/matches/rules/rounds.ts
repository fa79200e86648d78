/*
 * Leads a match through its rounds, from the start to the choice of the next world. A round goes
 * from 'selecting' to 'preparing' once there is a plan, to 'playing' once the living are ready,
 * and back to 'selecting' when all levels are done. `startMatch` skips the choice if the rules fix
 * the plan. The progress of the round lives in `match.world`, which `beginRound` replaces as a
 * whole, while the record keeps the course and the time of preparation.
 */
import type { Challenge, Match, MatchPlayer, MatchWorld } from '../../../app/scripts/rules/wire/challenge';
import { Refusal } from '../../http/refusal';
import {
  type ChallengeRecord,
  type CourseWorld,
  drawFrom,
  isHuman,
  isRace,
  livingPlayers,
  type Moment,
  seatOf,
} from './record';

/**
 * What a plan settles about the world. `beginRound` adds the round's number, phase and ready
 * players.
 */
type RoundPlan = Pick<
  MatchWorld,
  'id' | 'mode' | 'raceMode' | 'level' | 'startGlobalLevel' | 'levelCount' | 'communityWorldId'
>;

const GUIDE_VERSIONS = { versus: 1, coop: 2 } as const;
/**
 * The seed is 1 plus a whole number below this, so it lies between 1 and this value.
 */
const LARGEST_SEED = 2147483646;
/** The duel's option "random levels". */
const RANDOM_WORLD = 0;

const countLevels = (worlds: readonly CourseWorld[]): number =>
  worlds.reduce((sum, { levelCount }) => sum + levelCount, 0);

/** Null when somebody has to choose a world. */
function fixedPlan({ challenge: { rules }, course }: ChallengeRecord): RoundPlan | null {
  // All worlds played as one: with worlds of 10 and 12 levels this is a single round of 22. A
  // co-op game, which has no rules, uses it as it is.
  const wholeCourse = { id: 1, startGlobalLevel: 1, levelCount: countLevels(course) };
  if (!rules) return wholeCourse;
  if (rules.missionsMode === 'deathmatch') return { id: 'deathmatch', mode: 'deathmatch', levelCount: 1 };
  if (rules.missionsMode === 'campaign' && rules.campaignRaceMode === 'full') {
    return { ...wholeCourse, mode: 'campaign_race', raceMode: 'full' };
  }
  return null;
}

function chosenPlan(
  { challenge, course }: ChallengeRecord,
  worldId: number,
  moment: Moment,
): RoundPlan | null {
  // An unknown world, or a draw from an empty course, gives no plan.
  const world = worldId === RANDOM_WORLD ? drawFrom(course, moment) : course.find(({ id }) => id === worldId);
  if (!world) return null;
  const { id, levelCount } = world;
  if (worldId === RANDOM_WORLD) {
    // One level out of the drawn world: with 10 levels and a draw of 0.37 it is 1 + 3 = level 4.
    return { id, mode: 'random', level: 1 + Math.floor(moment.random() * levelCount), levelCount: 1 };
  }
  const { content, rules } = challenge;
  // A campaign that gets as far as a choice is raced world by world, as the full race already has
  // a fixed plan.
  const race: RoundPlan =
    rules?.missionsMode === 'campaign' ? { mode: 'campaign_race', raceMode: 'world' } : {};
  const index = course.indexOf(world);
  // Levels are counted across the campaign: after worlds of 10 and 12 levels, the third one starts
  // at 23.
  if (!content) return { ...race, id, levelCount, startGlobalLevel: 1 + countLevels(course.slice(0, index)) };
  // The course was built from the content's worlds in the same order, so the index fits both
  // lists.
  const communityWorldId = content.type === 'campaign' ? content.worlds[index]?.worldId : undefined;
  return { ...race, id: 1, levelCount, startGlobalLevel: 1, ...(communityWorldId && { communityWorldId }) };
}

/** What the chooser may pick. */
export function worldOptions({ challenge, course }: ChallengeRecord, match: Match): number[] {
  // Worlds already played are not offered again. The random choice is added after this filter and
  // so stays open.
  const open = course.map(({ id }) => id).filter((id) => !match.world.completed.includes(id));
  return challenge.rules?.missionsMode === 'duel' && !challenge.content ? [...open, RANDOM_WORLD] : open;
}

function needsGuide(record: ChallengeRecord, match: Match): boolean {
  const version = GUIDE_VERSIONS[record.challenge.gameMode];
  const seats = livingPlayers(match)
    .filter(isHuman)
    .map(({ id }) => seatOf(record, id));
  // One page that does not support the guide spares everybody from it. Otherwise it is enough that
  // one living human has not seen this version.
  return (
    seats.every(({ guideSupported = 0 }) => guideSupported >= version) &&
    seats.some(({ guideSeen = 0 }) => guideSeen < version)
  );
}

function beginRound(record: ChallengeRecord, match: Match, plan: RoundPlan, now: number): void {
  // Read before the world is replaced. What is not carried over, such as the released level,
  // starts afresh with the new round.
  const { round, completed, chooserId } = match.world;
  // Bots count as ready at once, so the launch waits for humans alone.
  const readyIds = match.players.filter((player) => !isHuman(player)).map(({ id }) => id);
  match.world = {
    ...plan,
    round: round + 1,
    phase: 'preparing',
    readyIds,
    completed,
    ...(chooserId && { chooserId }),
  };
  // `round` is still the old number here, so the guide can only be required in the first round.
  match.controlsGuide = { required: round === 0 && needsGuide(record, match), closed: false };
  for (const player of match.players) {
    // Levels are counted per round, while the score carries on through the match.
    player.finishedLevels = 0;
    player.completedLevels = 0;
  }
  record.preparingSince = now;
}

/** Hands the choice to the wished player, or to the living human with the highest score. */
export function beginSelection(match: Match, wishedId: string | undefined, moment: Moment): void {
  const humans = livingPlayers(match).filter(isHuman);
  // With no living human this is -Infinity, nobody leads and the choice belongs to no one.
  const highest = Math.max(...humans.map(({ score }) => score));
  const leaders = humans.filter(({ score }) => score === highest);
  // A wish counts only for a living human. Otherwise chance decides among those tied at the top,
  // which at the start are all humans, as everyone has 0.
  const chooser = humans.find(({ id }) => id === wishedId) ?? drawFrom(leaders, moment);
  match.world.phase = 'selecting';
  match.world.chooserId = chooser?.id;
  match.world.chooseBy = moment.now + moment.timings.chooseMs;
  match.world.readyIds = [];
}

export function startMatch(record: ChallengeRecord, chooserId: string | undefined, moment: Moment): void {
  const { challenge } = record;
  // Only those still on the roster play. Guests who declined or left remain participants without
  // becoming players.
  const cards = [challenge.host, ...challenge.participants].filter(({ id }) => challenge.roster.includes(id));
  const match: Match = {
    pieceSeed: 1 + Math.floor(moment.random() * LARGEST_SEED),
    controlsGuide: { required: false, closed: false },
    players: cards.map(({ id, name, elo }) => ({
      id,
      name,
      status: 'alive',
      score: 0,
      finishedLevels: 0,
      completedLevels: 0,
      eloAtStart: elo,
    })),
    world: { round: 0, phase: 'selecting', readyIds: [], completed: [] },
  };
  challenge.state = 'started';
  challenge.startedAt = moment.now;
  challenge.match = match;
  const plan = fixedPlan(record);
  if (plan) beginRound(record, match, plan, moment.now);
  else beginSelection(match, chooserId, moment);
}

/** False when that world is not on offer. */
export function chooseWorld(record: ChallengeRecord, match: Match, worldId: number, moment: Moment): boolean {
  // The offer is checked first, so a world already completed is turned down even though the course
  // still has it.
  const plan = worldOptions(record, match).includes(worldId) && chosenPlan(record, worldId, moment);
  if (plan) beginRound(record, match, plan, moment.now);
  return Boolean(plan);
}

export const isGuideOpen = ({ controlsGuide }: Match): boolean =>
  controlsGuide.required && !controlsGuide.closed;

export function closeGuide(record: ChallengeRecord, match: Match, now: number): void {
  // A second report changes nothing, and so cannot restart the preparation's clock below.
  if (!isGuideOpen(match)) return;
  match.controlsGuide.closed = true;
  record.preparingSince = now;
}

export function launchWhenReady(record: ChallengeRecord, match: Match, { now, timings }: Moment): void {
  // Players who are out hold nobody up, but an open guide holds up everyone.
  if (isGuideOpen(match) || livingPlayers(match).some(({ id }) => !match.world.readyIds.includes(id))) return;
  match.world.phase = 'playing';
  record.challenge.launchAt = now + timings.launchMs;
  // From here on `judge` finishes a decided match with a result instead of cancelling it.
  record.played = true;
}

/** Levels are reported one after the other, and outside a race only once they are released. */
export function isCurrentLevel(match: Match, player: MatchPlayer, level: number): boolean {
  // With levels released up to 2, a player who has completed 2 may report 3. With only 1 released,
  // that same report is turned down until the others catch up.
  const { levelCount = 0, readyLevel = 0 } = match.world;
  return (
    level === player.completedLevels + 1 && level <= levelCount && (isRace(match) || level <= readyLevel + 1)
  );
}

/** A page whose clock is ahead may be early without a trick, so it is told to ask again. */
export function refuseHaste(
  { launchAt = Infinity }: Challenge,
  level: number,
  { now, timings }: Moment,
): void {
  // With a fastest level of 2000 ms, level 3 counts from 6000 ms after the launch. Without a
  // launch time every level is too soon.
  if (now < launchAt + level * timings.fastestLevelMs)
    throw new Refusal(425, 'TRY_AGAIN', 'This level was completed too soon.');
}

/**
 * The slowest living player sets it. With nobody alive it is Infinity, so callers have to make
 * sure that somebody is.
 */
export const commonLevel = (match: Match): number =>
  Math.min(...livingPlayers(match).map(({ completedLevels }) => completedLevels));

/** Outside a race the players go on together: to the next level, or to the choice of the next world. */
export function releaseLevel(challenge: Challenge, match: Match, moment: Moment): void {
  const { world } = match;
  const level = commonLevel(match);
  // Ends here until the slowest player passes the released level: at 3 and 2 levels with 1
  // released, level 2 is released next.
  if (isRace(match) || level <= (world.readyLevel ?? 0)) return;
  if (level < (world.levelCount ?? 0)) {
    world.readyLevel = level;
    world.nextLevelAt = moment.now + moment.timings.nextLevelMs;
  } else if (typeof world.id === 'number') {
    // A random round leaves its world on offer. A deathmatch, whose id is no number, does not lead
    // to another choice at all.
    if (world.mode !== 'random') world.completed.push(world.id);
    // The old launch time must go, or the next round's levels would be timed from it.
    // `launchWhenReady` sets a new one.
    delete challenge.launchAt;
    delete world.nextLevelAt;
    beginSelection(match, undefined, moment);
  }
}
