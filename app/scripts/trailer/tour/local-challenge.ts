/*
 * Holds the fixed terms of the staged deathmatch and builds a challenge that is already under way.
 * The player becomes the host and the chosen bots become participants; the roster and the match's
 * players come from that one list, so their ids and order agree. The lobby and the game start use
 * the same constants, which keeps them in step with the challenge.
 */
import type { PlayerRecord } from '../../auth/identity-types';
import { seedFromText } from '../../game/piece/versus-random';
import { VERSUS_BOTS } from '../../rules/versus/versus-bots';
import { normalizeVersusRules } from '../../rules/versus/versus-rules';
import type { Challenge, Participant, PlayerCard } from '../../rules/wire/challenge';

/**
 * Takes just the second bot, but stays an array, so callers can loop over it and spread it.
 */
export const CAPTURE_BOTS = VERSUS_BOTS.slice(1, 2);
/**
 * Goes into both the challenge and the start options; the two must carry the same seed.
 */
export const CAPTURE_SEED = seedFromText('trailer-versus');
export const CAPTURE_SCORE = 120_000;
export const CAPTURE_RULES = normalizeVersusRules({
  missionsMode: 'deathmatch',
  deathmatchTimeMinutes: 10,
  deathmatchHealth: 20_000,
  deathmatchInitialSpeed: 10,
  deathmatchMaxSpeed: 35,
  cardsMode: 'versus',
  xpPerUpgrade: 1500,
});

/** A deathmatch under way, as the service would tell of it. */
export function localChallenge(uuid: string, player: PlayerRecord): Challenge {
  const host: PlayerCard = {
    id: player.sub,
    name: player.name ?? '',
    avatar: player.picture ?? '',
    elo: 2400,
    piece: 'pawn',
  };
  // The fields after the spread win over whatever the bot's own entry says.
  const participants = CAPTURE_BOTS.map(
    (bot): Participant => ({ ...bot, piece: 'pawn', bot: true, status: 'accepted' }),
  );
  // The host comes first because the place in this list sets the numbers below: place 0 has a
  // score of 120,000 and 15,000 health, place 1 has 111,000 and 13,800.
  const cards = [host, ...participants];
  return {
    id: `trailer:${uuid}`,
    revision: 1,
    state: 'started',
    gameMode: 'versus',
    createdAt: Date.now(),
    host,
    participants,
    roster: cards.map(({ id }) => id),
    rules: CAPTURE_RULES,
    content: null,
    preflight: false,
    match: {
      pieceSeed: CAPTURE_SEED,
      controlsGuide: { required: false, closed: true },
      players: cards.map(({ id, name, elo }, place) => ({
        id,
        name,
        status: 'alive',
        score: CAPTURE_SCORE - 9000 * place,
        health: 15_000 - 1200 * place,
        level: 1,
        finishedLevels: 0,
        completedLevels: 0,
        eloAtStart: elo,
      })),
      world: {
        id: 'deathmatch',
        level: 1,
        round: 1,
        mode: 'deathmatch',
        phase: 'playing',
        readyIds: [],
        completed: [],
      },
    },
  };
}
