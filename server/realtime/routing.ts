import { isBotId } from '../../app/scripts/rules/versus/versus-bots';
import type { ServiceMessage } from '../../app/scripts/rules/wire/socket';

/** All that the relay knows of a match. */
export interface RelayedMatch {
  id: string;
  revision: number;
  round: number;
  hostId: string;
  roster: string[];
  /** Once it is over, only last words are passed on. */
  over: boolean;
}

export interface Sender {
  sub: string;
  connectionId: string;
}

export type Fields = Record<string, unknown>;

export interface Route {
  /** Empty when the target is no other human of the match. */
  players: string[];
  /** Only this connection, provided it belongs to one of the players. */
  connectionId?: string;
  message: Fields & { type: ServiceMessage['type'] };
}

const PUBLIC_BOT_MESSAGES = {
  'bot.attack_notice': 'attack.notice',
  'bot.rank.update': 'rank.update',
} as const;

/** Who gets a client's message, and as what. Nothing when it is to be dropped. */
export function routeMessage(match: RelayedMatch, sender: Sender, sent: Fields): Route | undefined {
  const { roster, hostId } = match;
  // What the service vouches for is never taken from the message.
  const { action, from: _from, watcherId: _watcherId, connectionId: addressed, ...fields } = sent;
  if (fields.round !== match.round || !roster.includes(sender.sub)) return undefined;
  if (match.over && action !== 'quick.message' && action !== 'bot.quick_message') return undefined;

  const from = sender.sub;
  const { connectionId } = sender;
  const others = roster.filter((id) => id !== from && !isBotId(id));
  const target = others.filter((id) => id === fields.targetId);
  const botId = roster.find((id) => id === fields.botId && isBotId(id));
  const ownBot = from === hostId ? botId : undefined;
  const route = (players: string[], stamps: Route['message']): Route => ({
    players,
    message: { ...fields, ...stamps },
  });

  switch (action) {
    case 'stream.subscribe': {
      const watchesBot = roster.some((id) => id === fields.targetId && isBotId(id));
      return route(watchesBot ? [hostId] : target, { type: 'stream.watch', watcherId: from, connectionId });
    }
    case 'stream.send':
      if (typeof addressed !== 'string') return undefined;
      return {
        players: roster,
        connectionId: addressed,
        message: { ...fields, type: 'stream.message', from, connectionId },
      };
    case 'match.event':
      return route(target, { type: action, from });
    case 'attack.notice':
    case 'rank.update':
    case 'quick.message':
      return route(others, { type: action, from });
    case 'bot.attack':
      return ownBot ? route(target, { type: action, from: ownBot }) : undefined;
    case 'bot.attack_result': {
      if (from !== hostId) return botId ? route([hostId], { type: action, from }) : undefined;
      // The host's bot transport also answers in the host's own name.
      const answering = fields.botId === hostId ? hostId : ownBot;
      return answering ? route(target, { type: action, from: answering }) : undefined;
    }
    case 'bot.attack_notice':
    case 'bot.rank.update':
      return ownBot ? route(others, { type: PUBLIC_BOT_MESSAGES[action], from: ownBot }) : undefined;
    case 'bot.quick_message':
      return ownBot ? route(target, { type: 'quick.message', from: ownBot }) : undefined;
    default:
      return undefined;
  }
}
