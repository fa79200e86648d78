/*
 * Decides what becomes of a challenge when players stay silent or time runs out. nextDeadline and
 * awaitedSign tell when something is due and which sign of life a player owes; settleDeadlines
 * then changes the record in place. In a match it settles the phase if its deadline has passed,
 * then the leases, and lets advance carry on. Times before interruptedAt are treated with care,
 * because nobody could be heard while the service was away.
 */
import type { Challenge, Match, MatchPlayer } from '../../../app/scripts/rules/wire/challenge';
import { byMerit, eliminate, finishMatch, forfeit } from './outcome';
import { advance } from './play';
import {
  type ChallengeRecord,
  closeChallenge,
  drawFrom,
  findPlayer,
  isAlive,
  isHuman,
  type Lease,
  livingPlayers,
  type Moment,
  seatOf,
} from './record';
import { tidyRoom } from './room';
import { chooseWorld, closeGuide, isGuideOpen, worldOptions } from './rounds';
import type { MatchTimings } from './timings';

export type Leases = ReadonlyMap<string, Lease>;

/** The sign of life that a player owes: inbox requests in the room, heartbeats in the match. */
export function awaitedSign(record: ChallengeRecord, id: string): 'poll' | 'beat' | null {
  const { challenge } = record;
  if (challenge.state === 'waiting') {
    // A guest who hasn't answered yet owes no sign; the time allowed for replies covers them.
    const invited = challenge.participants.some((guest) => guest.id === id && guest.status === 'pending');
    return challenge.roster.includes(id) && !invited ? 'poll' : null;
  }
  const player = findPlayer(challenge, id);
  if (challenge.state !== 'started' || !challenge.match || !player || seatOf(record, id).endedQuietly)
    return null;
  // A host who has died must go on sending heartbeats while bots are alive, since the bots are
  // heard through the host.
  const runsBots = id === challenge.host.id && !livingPlayers(challenge.match).every(isHuman);
  return isAlive(player) || runsBots ? 'beat' : null;
}

function holdDeadline(record: ChallengeRecord, match: Match, timings: MatchTimings): number {
  // The earliest timeout starts the hold, and a later interruption starts it afresh: timeouts at
  // 5,000 and 7,000 with a hold of 3,000 give 8,000, but 9,000 if interruptedAt is 6,000. Without
  // a timeout the result is Infinity, which nextDeadline turns into null.
  const times = livingPlayers(match).map(({ id }) => seatOf(record, id).timedOutAt ?? Infinity);
  return Math.max(Math.min(...times), record.interruptedAt ?? 0) + timings.timeoutHoldMs;
}

function phaseDeadline(record: ChallengeRecord, match: Match, timings: MatchTimings): number {
  const { phase, chooseBy = Infinity } = match.world;
  if (phase === 'selecting') return chooseBy + timings.chooseGraceMs;
  if (phase === 'playing') return holdDeadline(record, match, timings);
  const since = Math.max(record.preparingSince ?? 0, record.interruptedAt ?? 0);
  return since + (isGuideOpen(match) ? timings.guideMs : timings.prepareMs);
}

/** The next time at which something happens by itself, leases apart. */
export function nextDeadline(record: ChallengeRecord, timings: MatchTimings): number | null {
  const { state, match, participants, createdAt } = record.challenge;
  if (state === 'waiting') {
    return participants.some(({ status }) => status === 'pending') ? createdAt + timings.replyMs : null;
  }
  const deadline = state === 'started' && match ? phaseDeadline(record, match, timings) : Infinity;
  return Number.isFinite(deadline) ? deadline : null;
}

function settleRoom(record: ChallengeRecord, leases: Leases, { now, timings }: Moment): void {
  const { host, participants, createdAt } = record.challenge;
  // Somebody without a lease counts as heard just now. The host is judged first, as a silent host
  // closes the room for the guests too.
  const isSilent = (id: string): boolean =>
    awaitedSign(record, id) === 'poll' && now >= (leases.get(id)?.polledAt ?? now) + timings.roomLeaseMs;
  if (isSilent(host.id)) {
    closeChallenge(record, 'cancelled', now);
    return;
  }
  for (const guest of participants) {
    if (guest.status === 'pending' && now >= createdAt + timings.replyMs) guest.status = 'declined';
    else if (isSilent(guest.id)) guest.status = 'left';
  }
  tidyRoom(record, now);
}

/** Closes a co-op match that is over for both; neither is shown that. */
export function endQuietly(record: ChallengeRecord, id: string, now: number): void {
  const { state, gameMode, match, roster } = record.challenge;
  if (state !== 'started' || gameMode !== 'coop' || !match) return;
  seatOf(record, id).endedQuietly = true;
  // One player's quiet end leaves the match running for the other.
  if (roster.every((playerId) => seatOf(record, playerId).endedQuietly)) finishMatch(record, match, now);
}

/**
 * Until a heartbeat arrives after the launch, the deadline is at least launchAt + firstBeatMs.
 * With a launch at 10,000, a beat lease of 5,000 and a firstBeatMs of 20,000, a beat at 9,000
 * lasts until 30,000 instead of 14,000, and one at 11,000 until 16,000.
 */
function beatDeadline({ launchAt = -Infinity }: Challenge, { beatAt }: Lease, timings: MatchTimings): number {
  const deadline = beatAt + timings.beatLeaseMs;
  return beatAt > launchAt ? deadline : Math.max(deadline, launchAt + timings.firstBeatMs);
}

function settleLeases(record: ChallengeRecord, match: Match, leases: Leases, moment: Moment): void {
  const { now, timings } = moment;
  const silent = match.players.filter(({ id }) => {
    const lease = leases.get(id);
    if (!lease || awaitedSign(record, id) !== 'beat') return false;
    if (record.challenge.gameMode === 'versus') return now >= beatDeadline(record.challenge, lease, timings);
    // A page that still asks for its inbox and sends no heartbeats has ended the game in the regular way.
    if (lease.polledAt < lease.beatAt + timings.beatLeaseMs) {
      // Both signs stopped close together, so the silence is measured from the later one.
      return now >= Math.max(lease.beatAt, lease.polledAt) + timings.coopSilenceMs;
    }
    endQuietly(record, id, now);
    return false;
  });
  if (silent.length === 0) return;
  const hasGivenUp = (player: MatchPlayer) => isAlive(player) && isUnheard(record, leases, player.id);
  // The outage itself may be why a living player is silent, so the match is cancelled and nobody
  // loses by it.
  if (record.challenge.gameMode === 'versus' && silent.some(hasGivenUp)) {
    closeChallenge(record, 'cancelled', now);
    return;
  }
  // Of those who fell silent together, the one who was heard last held out longest.
  silent.sort((first, second) => (leases.get(first.id)?.beatAt ?? 0) - (leases.get(second.id)?.beatAt ?? 0));
  forfeit(record, match, silent, 'disconnect', moment);
}

/** Not since the service was away. A bot is heard through its host. */
function isUnheard({ interruptedAt = -Infinity, challenge }: ChallengeRecord, leases: Leases, id: string) {
  // Without a lease, or without an interruption, the answer is false.
  const lease = leases.get(isHuman({ id }) ? id : challenge.host.id);
  return lease !== undefined && lease.beatAt <= interruptedAt;
}

function settleTimeouts(record: ChallengeRecord, match: Match, leases: Leases, now: number): void {
  // If everybody alive has timed out, the match ends for all at once; otherwise those who did are
  // eliminated one by one in the order of byMerit. While somebody else is still unheard since an
  // interruption nothing is decided, and the deadline stays passed, so a later settling comes back
  // to it.
  const living = livingPlayers(match);
  const timedOut = living.filter(({ id }) => seatOf(record, id).timedOutAt !== undefined);
  // Their clocks may have run out as well.
  if (living.some((player) => !timedOut.includes(player) && isUnheard(record, leases, player.id))) return;
  if (timedOut.length === living.length) finishMatch(record, match, now);
  else for (const player of timedOut.sort(byMerit(record, match))) eliminate(match, player, 'timeout');
}

function settlePhase(record: ChallengeRecord, match: Match, leases: Leases, moment: Moment): void {
  const { phase, readyIds } = match.world;
  if (phase === 'playing') {
    settleTimeouts(record, match, leases, moment.now);
  } else if (phase === 'selecting') {
    // Nobody chose in time, so chance does. Without an option, or if chooseWorld turns down the
    // one drawn, the match is cancelled.
    const worldId = drawFrom(worldOptions(record, match), moment);
    if (worldId === undefined || !chooseWorld(record, match, worldId, moment)) {
      closeChallenge(record, 'cancelled', moment.now);
    }
  } else if (isGuideOpen(match)) {
    closeGuide(record, match, moment.now);
  } else {
    // Only the living are waited for; a dead player who isn't ready forfeits nothing here.
    const late = livingPlayers(match).filter(({ id }) => !readyIds.includes(id));
    forfeit(record, match, late, 'disconnect', moment);
  }
}

export function settleDeadlines(record: ChallengeRecord, leases: Leases, moment: Moment): void {
  const { state, match } = record.challenge;
  if (state === 'waiting') settleRoom(record, leases, moment);
  if (state !== 'started' || !match) return;
  if (moment.now >= phaseDeadline(record, match, moment.timings)) settlePhase(record, match, leases, moment);
  // The state is read again because settlePhase may have closed the match, and silence must not be
  // judged after that.
  if (record.challenge.state === 'started') settleLeases(record, match, leases, moment);
  advance(record, match, moment);
}
