/*
 * Turns the body of a challenge request into checked and normalized fields. The value of action
 * picks one schema of the union, so a body is held to the fields of its own action. Small field
 * groups are spread into the entries that share them, and the action helper adds the literal name
 * and the challenge id. Parsing also converts: pieces, rules and scores come out changed, not
 * merely checked.
 */
import { z } from 'zod';
import { normalizePlayerPiece } from '../../app/scripts/rules/versus/player-pieces';
import { normalizeVersusRules } from '../../app/scripts/rules/versus/versus-rules';
import { contentId, identifier, text } from '../http/fields';

const MAX_GUESTS = 3;
const MAX_SCORE = 999_999_999;

const playerId = identifier(160);
/**
 * No shape is asked for here, so what an unusable piece becomes is up to the normalizer.
 */
const piece = z.unknown().transform(normalizePlayerPiece);
/**
 * A loose object keeps unknown keys, so the normalizer gets to see them.
 */
const rules = z.looseObject({}).transform(normalizeVersusRules);
/**
 * Corrects a number instead of refusing it: -3.2 becomes 0, 12.5 becomes 13 and 2000000000 becomes
 * 999999999.
 */
const score = z.number().transform((value) => Math.min(MAX_SCORE, Math.max(0, Math.round(value))));
const guide = { controlsGuideSupported: z.int().optional(), controlsGuideSeen: z.int().optional() };
const round = { round: z.int() };
const level = { ...round, level: z.int() };
const loss = { cause: text(20) };
const ownLoss = { ...loss, botScores: z.record(playerId, score).optional() };
const lastRank = { score: score.optional(), health: score.optional() };
const target = { targetId: playerId };

/**
 * The const type parameter keeps the name a literal type, by which TypeScript narrows the parsed
 * union to the fields of one action.
 */
const action = <const Name extends string, Fields extends z.ZodRawShape>(name: Name, fields: Fields) =>
  z.object({ action: z.literal(name), challengeId: z.guid(), ...fields });

/** The body of POST `/social/challenges`. */
export const challengeRequest = z.discriminatedUnion('action', [
  z.object({ action: z.literal('reset') }),
  z.object({ action: z.literal('resolve_email'), targetEmail: identifier(160) }),
  action('create', {
    participants: z.array(playerId).min(1).max(MAX_GUESTS),
    piece: piece.optional(),
    gameMode: z.enum(['versus', 'coop']).default('versus'),
    content: z.object({ type: z.enum(['world', 'campaign']), id: contentId }).nullish(),
    rules: rules.optional(),
    participantEmails: z.record(playerId, text(160)).optional(),
  }),
  action('accept', { piece: piece.optional(), ...guide }),
  action('ready', guide),
  action('unready', {}),
  action('decline', {}),
  action('leave', {}),
  action('cancel', {}),
  action('remove', target),
  action('configure', { rules }),
  action('start', { rules: rules.optional(), chooserId: text(160), ...guide }),
  action('select_piece', { piece }),
  action('cancel_selection', {}),
  action('choose_world', { ...round, worldId: z.int() }),
  action('controls_close', round),
  action('ready_world', round),
  action('level_finish', level),
  action('level_complete', { ...level, score }),
  action('heartbeat', {}),
  action('eliminate', { ...ownLoss, ...lastRank }),
  action('forfeit', ownLoss),
  action('bot_ready_world', { ...target, ...round }),
  action('bot_level_finish', { ...target, ...level }),
  action('bot_level_complete', { ...target, ...level, score }),
  action('bot_heartbeat', target),
  action('bot_eliminate', { ...target, ...loss, ...lastRank }),
  action('bot_forfeit', { ...target, ...loss }),
]);
