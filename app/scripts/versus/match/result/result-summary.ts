/** What the result panel says, worked out from a snapshot. */
import { type EliminationCause, multiplayerDeathCause } from '../../../game/outcome/game-over/death-causes';
import type { Challenge, MatchPlayer, MatchResult } from '../../../rules/wire/challenge';
import { fillText } from '../../challenges/challenge-text';
import { isFiniteNumber, isSafeInteger } from '../../stream/wire-values';
import {
  cardOf,
  isCoopMatch,
  isWinner,
  playerOf,
  type RatingEntry,
  ratingEntry,
} from '../session/match-reading';
import type { LocalLoss } from '../session/versus-match-types';
import type { OutNoticeTexts } from './out-notice';
import type { ResultTexts } from './result-texts';

export interface ResultInput {
  active: Challenge | null;
  localLoss: LocalLoss | null;
  /**
   * Used when the server gives no reason for the player's loss, or just "death".
   */
  localCause: string;
}

export interface RosterRow {
  name: string;
  avatar: string;
  status: 'won' | 'winnerRow' | 'alive' | 'offline' | 'dead';
}

export interface ResultSummary {
  /** "eliminated" is a race that the others still run. */
  outcome: 'won' | 'lost' | 'finished' | 'eliminated';
  title: string;
  /** Beside a place, a loss reads the same among any number of players. */
  trayTitle: string;
  subtitle: string;
  winnerLine: string;
  mode: string;
  modeLabel: string;
  place: number | undefined;
  playerCount: number;
  entry: RatingEntry | undefined;
  unrated: boolean;
  minutes: number | undefined;
  roster: RosterRow[];
  /** The server hasn't heard of the player's loss yet. */
  confirming: boolean;
}

type TextKey = keyof ResultTexts;

const CAUSE_TEXTS: Record<EliminationCause, TextKey> = {
  timeout: 'causeTimeout',
  skull: 'causeSkull',
  overflow: 'causeOverflow',
  deathmatch: 'causeDeathmatch',
  disconnect: 'causeDisconnect',
  score: 'causeScore',
  abandon: 'causeAbandon',
};
const RACE_LABELS: Partial<Record<string, TextKey>> = {
  world: 'modeCampaignWorld',
  full: 'modeCampaignFull',
};
const DUEL_LABELS: Partial<Record<string, TextKey>> = {
  points: 'modePoints',
  combos: 'modeCombos',
  mixed: 'modeMixed',
};
/** A smaller time stamp counts in seconds. */
const FIRST_MILLISECOND_STAMP = 1e12;

/**
 * Checked from the most specific to the most general; a campaign or duel variant missing from its
 * table falls back to the plain label of its kind.
 */
function modeLabelKey({ rules, content }: Challenge): TextKey {
  // A single world is raced from end to end, whatever the rules say of campaigns.
  if (content?.type === 'world') return 'modeCampaignWorld';
  if (rules?.missionsMode === 'campaign') return RACE_LABELS[rules.campaignRaceMode] ?? 'modeCampaign';
  if (rules?.missionsMode === 'deathmatch') return 'modeDeathmatch';
  return DUEL_LABELS[rules?.duelObjective ?? ''] ?? 'modeDuel';
}

function lossCauseKey(player: MatchPlayer | undefined, { localLoss, localCause }: ResultInput): TextKey {
  if (localLoss === 'abandon') return 'causeAbandon';
  // "death" names no cause, so it yields to the local one: the reason "death" with the local cause
  // "timeout" looks up "timeout", while the reason "skull" is used as it is.
  const reason = (player?.reason !== 'death' && player?.reason) || localCause;
  return CAUSE_TEXTS[multiplayerDeathCause(reason.toLowerCase())];
}

/**
 * Goes from the strongest evidence to the weakest: the server's placement, a win, the order of
 * elimination, and at last the size of the match. Undefined means that the place can't be told,
 * and the card then shows a list.
 */
function finalPlacement(
  players: readonly MatchPlayer[],
  result: MatchResult,
  ownId: string,
): number | undefined {
  const placement = ratingEntry(result, ownId)?.placement;
  if (isSafeInteger(placement) && placement >= 1) return placement;
  const player = players.find(({ id }) => id === ownId);
  if (!player) return undefined;
  if (isWinner(result, ownId)) return 1;
  const order = player.eliminationOrder;
  if (player.status === 'eliminated' && isFiniteNumber(order)) {
    // A rival without an order takes the player's own and so doesn't count as having lasted
    // longer; equal orders share a place. For a player with order 2 against one living rival and
    // rivals with orders 1 and 3, two lasted longer, which gives place 3.
    const outlasted = (other: MatchPlayer) =>
      other.status === 'alive' || (other.eliminationOrder ?? order) > order;
    return 1 + players.filter(outlasted).length;
  }
  // With just two players, a named winner who isn't this player leaves second place. In a larger
  // match that proves nothing.
  return result.winnerId && players.length === 2 ? 2 : undefined;
}

function playMinutes({ startedAt, match }: Challenge): number | undefined {
  const finishedAt = match?.result?.finishedAt;
  if (!isFiniteNumber(startedAt) || !isFiniteNumber(finishedAt)) return undefined;
  // A start of 1,700,000,000 is below the limit and gets multiplied by 1000. The finish is taken
  // as milliseconds as it stands.
  const startedMs = startedAt < FIRST_MILLISECOND_STAMP ? startedAt * 1000 : startedAt;
  // 90 seconds round up to 2 minutes, and a match of 10 seconds still counts as 1.
  return Math.max(1, Math.round((finishedAt - startedMs) / 60_000));
}

/** What a player who is out reads while the match goes on without a panel. */
export function summarizeWait(input: ResultInput, ownId: string, texts: ResultTexts): OutNoticeTexts | null {
  const { active, localLoss } = input;
  if (active?.state !== 'started' || isCoopMatch(active)) return null;
  // Either side's word is enough: a loss noted locally shows the notice before the server marks
  // the player as eliminated.
  if (!localLoss && playerOf(active, ownId)?.status !== 'eliminated') return null;
  const isOffline = localLoss === 'forfeit';
  // The others play on only if at least two of them are alive. With one or none left, the text
  // speaks of confirming the result instead.
  const rivals = active.match?.players.filter(({ id, status }) => id !== ownId && status === 'alive') ?? [];
  return {
    title: isOffline ? texts.disconnected : texts.out,
    detail: isOffline || rivals.length < 2 ? texts.confirming : texts.playedOn,
    leave: texts.leave,
  };
}

/** Null while there is nothing to show: the panel never shows half a result. */
export function summarizeResult(input: ResultInput, ownId: string, texts: ResultTexts): ResultSummary | null {
  const { active, localLoss } = input;
  if (!active?.match || isCoopMatch(active)) return null;
  const { result, players, world } = active.match;
  const player = playerOf(active, ownId);
  const lossPending = localLoss !== null || player?.status === 'eliminated';
  const race = world.mode === 'campaign_race';
  const gaveUp = localLoss === 'abandon' || player?.reason === 'disconnect' || player?.reason === 'abandon';
  // Before the result, only a campaign race gets a panel, and only for a player who is out without
  // having given up. A local "forfeit" still passes unless the server's reason is "disconnect" or
  // "abandon".
  if (!result && !(race && lossPending && !gaveUp)) return null;

  const won = isWinner(result, ownId);
  // Being beaten takes a named winner. A result without one is treated as a draw, even for a
  // player who was eliminated.
  const beaten = !won && Boolean(result?.winnerId);
  // An empty roster gives way to the match's own list of players.
  const playerCount = active.roster.length || players.length;
  // Stays empty until there is a result, so a racer who is waiting gets the list layout.
  const place = result && finalPlacement(players, result, ownId);

  function outcome(): ResultSummary['outcome'] {
    if (!result) return 'eliminated';
    if (won) return 'won';
    // Only a duel is plainly "lost"; among more players, and in a draw, the outcome is "finished".
    return beaten && playerCount === 2 ? 'lost' : 'finished';
  }

  function titleKey(): TextKey {
    if (!result) return localLoss === 'forfeit' ? 'disconnected' : 'out';
    if (!beaten) return won ? 'won' : 'draw';
    return playerCount === 2 ? 'duelLost' : 'lost';
  }

  function subtitleKey(): TextKey {
    // The server may drop the mark of a player whose connection is lost.
    if (!result) return localLoss === 'forfeit' ? 'confirming' : 'raceWaiting';
    if (won) return race ? 'raceWonHint' : 'wonHint';
    // Without a winner, first place or never having been out earns the draw text. An eliminated
    // player in third place reads the cause of the loss instead.
    const sharesFirst = !beaten && (place === 1 || !lossPending);
    return sharesFirst ? 'drawHint' : lossCauseKey(player, input);
  }

  function statusOf({ id, status, reason }: MatchPlayer): RosterRow['status'] {
    // The winner's row is worded by who is reading: "won" if the reader won, "winnerRow" if
    // somebody else did.
    if (isWinner(result, id)) return won ? 'won' : 'winnerRow';
    // For the player's own row a local loss outweighs a server status that still says "alive".
    if (status === 'alive' && !(id === ownId && localLoss)) return 'alive';
    return reason === 'disconnect' ? 'offline' : 'dead';
  }

  return {
    outcome: outcome(),
    title: texts[titleKey()],
    trayTitle: texts[beaten ? 'duelLost' : titleKey()],
    subtitle: texts[subtitleKey()],
    winnerLine: beaten ? fillText(texts.winner, { name: cardOf(active, result?.winnerId)?.name || '?' }) : '',
    mode: active.rules?.missionsMode ?? 'duel',
    modeLabel: texts[modeLabelKey(active)],
    place,
    playerCount,
    entry: ratingEntry(result, ownId),
    unrated: result?.rated === false,
    minutes: playMinutes(active),
    roster: players.map((member) => {
      // A player without a card keeps the row, with "?" for the name and no avatar.
      const card = cardOf(active, member.id);
      return { name: card?.name || '?', avatar: card?.avatar ?? '', status: statusOf(member) };
    }),
    confirming: !result && localLoss === 'eliminate' && player?.status === 'alive',
  };
}
