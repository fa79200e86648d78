/*
 * Applies the reports and choices of players to a started match and then moves the match on.
 * `actInMatch` checks the sender, handles choices and the controls guide itself, and hands the
 * rest through `readReport` to `report`, which notes levels, scores and losses. An action that is
 * neither refused nor dropped at the start ends in `advance`, which judges first and then takes
 * the step that fits the phase. Outdated reports change nothing, while forbidden ones throw.
 */
import { isBotId } from '../../../app/scripts/rules/versus/versus-bots';
import type {
  DeathCause,
  LastRank,
  Match,
  MatchAction,
  MatchPlayer,
  PlayerReport,
} from '../../../app/scripts/rules/wire/challenge';
import { forbidden } from '../../http/refusal';
import { eliminate, forfeit, hasForfeited, judge } from './outcome';
import {
  type ChallengeRecord,
  closeChallenge,
  conflict,
  findPlayer,
  isAlive,
  isRace,
  livingPlayers,
  type Moment,
  seatOf,
} from './record';
import {
  beginSelection,
  chooseWorld,
  closeGuide,
  isCurrentLevel,
  launchWhenReady,
  refuseHaste,
  releaseLevel,
} from './rounds';

/**
 * A cause outside this list is stored as 'death', so no unknown text reaches the player's reason.
 */
const DEATH_CAUSES: readonly DeathCause[] = ['overflow', 'timeout', 'skull', 'deathmatch'];

/** Takes every step that the match can take by itself. */
export function advance(record: ChallengeRecord, match: Match, moment: Moment): void {
  // Judging comes first, since it may close the challenge, and a closed one must not launch a
  // round or hand out a new choice.
  judge(record, match, moment.now);
  if (record.challenge.state !== 'started') return;
  // The phase is read once, so a call takes at most one step: a round launched here has its levels
  // released by a later call.
  const { phase, chooserId } = match.world;
  if (phase === 'preparing') launchWhenReady(record, match, moment);
  else if (phase === 'playing') releaseLevel(record.challenge, match, moment);
  else if (!livingPlayers(match).some(({ id }) => id === chooserId)) beginSelection(match, undefined, moment);
}

function die(
  record: ChallengeRecord,
  match: Match,
  player: MatchPlayer,
  cause: string | undefined,
  now: number,
): void {
  // Outside a race, several players' time may run out together. The first timeout is therefore
  // only noted and the player stays alive, until the match is finished and merits are compared. A
  // repeated report does not move the noted time.
  const isShared = record.challenge.gameMode === 'versus' && !isRace(match);
  if (cause === 'timeout' && isShared && record.played && isAlive(player)) {
    seatOf(record, player.id).timedOutAt ??= now;
  } else if (cause === 'disconnect') {
    eliminate(match, player, cause);
  } else {
    eliminate(match, player, DEATH_CAUSES.find((known) => known === cause) ?? 'death');
  }
}

function giveUp(
  record: ChallengeRecord,
  match: Match,
  player: MatchPlayer,
  cause: string | undefined,
  moment: Moment,
) {
  // Any cause but 'abandon' counts as a broken connection, a missing one included.
  const reason = cause === 'abandon' ? cause : 'disconnect';
  // Who died in a race and then leaves gives up the saved mark.
  if (isRace(match) && !isAlive(player) && !hasForfeited(player)) player.reason = reason;
  forfeit(record, match, [player], reason, moment);
}

/**
 * Scores for humans are ignored, and a bot that the report leaves out keeps its earlier score.
 */
function noteBotScores(record: ChallengeRecord, scores: Record<string, number> = {}): void {
  for (const seat of record.seats) {
    if (isBotId(seat.id) && Object.hasOwn(scores, seat.id)) seat.hostScore = scores[seat.id];
  }
}

/**
 * The first word stays. This has to run before `die`, because nothing is noted for a player who is
 * already out.
 */
function noteLastRank(record: ChallengeRecord, player: MatchPlayer, { score, health = 0 }: LastRank): void {
  if (score !== undefined && isAlive(player)) seatOf(record, player.id).lastRank ??= { score, health };
}

function report(
  record: ChallengeRecord,
  match: Match,
  player: MatchPlayer,
  told: PlayerReport,
  moment: Moment,
): void {
  const { world } = match;
  const { now } = moment;
  if (told.action === 'heartbeat') return;
  // Taken before the checks of round and phase, so the host's scores count even with a report that
  // is dropped further down.
  if ('botScores' in told && player.id === record.challenge.host.id) noteBotScores(record, told.botScores);
  if (told.action === 'forfeit') {
    giveUp(record, match, player, told.cause, moment);
    return;
  }
  // Losses, like forfeits, are handled ahead of the round check and so count whichever round the
  // page believes it is in.
  if (told.action === 'eliminate') {
    noteLastRank(record, player, told);
    die(record, match, player, told.cause, now);
    return;
  }
  // Readiness and levels belong to one round: a late report from round 1 must not count in round
  // 2.
  if (told.round !== world.round || !isAlive(player)) return;
  if (told.action === 'ready_world') {
    if (world.phase === 'preparing' && !world.readyIds.includes(player.id)) world.readyIds.push(player.id);
    return;
  }
  // Co-op partners settle their levels between them.
  if (world.phase !== 'playing' || record.challenge.gameMode === 'coop') return;
  // A repeated report falls through here: once level 3 is completed, only level 4 is current.
  if (!isCurrentLevel(match, player, told.level)) return;
  refuseHaste(record.challenge, told.level, moment);
  // 'level_finish' stops after this line. It leaves `completedLevels` alone, so the report that
  // completes the same level is still accepted afterwards.
  player.finishedLevels = told.level;
  if (told.action === 'level_finish') return;
  player.completedLevels = told.level;
  player.score = told.score;
  seatOf(record, player.id).markAt = now;
}

/** Who a report is about, and the report without the bots' prefix. */
function readReport(
  record: ChallengeRecord,
  sender: MatchPlayer,
  action: Exclude<MatchAction, { action: 'cancel_selection' | 'choose_world' | 'controls_close' }>,
): [MatchPlayer, PlayerReport] {
  // A report with a target speaks for a bot, which only the host may do. Without its prefix,
  // 'bot_eliminate' is handled like a player's own 'eliminate'.
  if (!('targetId' in action)) return [sender, action];
  const bot = isBotId(action.targetId) && findPlayer(record.challenge, action.targetId);
  if (!bot || sender.id !== record.challenge.host.id) {
    throw forbidden();
  }
  return [bot, { ...action, action: action.action.slice('bot_'.length) } as PlayerReport];
}

export function actInMatch(
  record: ChallengeRecord,
  playerId: string,
  action: MatchAction,
  moment: Moment,
): void {
  const { match, state } = record.challenge;
  // A report that arrives after the end is dropped without an error.
  if (state !== 'started' || !match) return;
  const player = findPlayer(record.challenge, playerId);
  if (!player) throw forbidden();
  // Whoever has entered another room may still sit in this game. The partner must hear that they go from it.
  if (seatOf(record, playerId).endedQuietly && action.action !== 'forfeit') return;
  const { world } = match;
  switch (action.action) {
    case 'cancel_selection':
      if (world.phase === 'selecting' && isAlive(player)) closeChallenge(record, 'cancelled', moment.now);
      break;
    case 'choose_world':
      // A choice for an earlier round is merely late and is ignored, whereas a choice by the wrong
      // player is refused.
      if (world.phase !== 'selecting' || action.round !== world.round) break;
      if (world.chooserId !== playerId) throw forbidden();
      if (!chooseWorld(record, match, action.worldId, moment)) {
        throw conflict('CHALLENGE_CHANGED', 'This world cannot be chosen.');
      }
      break;
    case 'controls_close':
      if (world.phase === 'preparing' && action.round === world.round && isAlive(player)) {
        closeGuide(record, match, moment.now);
      }
      break;
    default:
      report(record, match, ...readReport(record, player, action), moment);
  }
  // Reached even when the action changed nothing, so a mere heartbeat can move the match on.
  advance(record, match, moment);
}
