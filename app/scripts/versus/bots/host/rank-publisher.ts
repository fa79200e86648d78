/*
 * Stores each rank a bot reports and shows it to the local page at once, but limits what goes over
 * the socket. Each report is compared with the last one that counted as news for that bot, and one
 * that is held back leaves this record untouched, so later reports are still measured against it.
 */
import { isBotId } from '../../../rules/versus/versus-bots';
import type { RankRecord } from '../../stream/intel-types';
import { livingPlayers } from '../standings';
import type { HostedMatch } from './hosted-match';

const NETWORK_RANK_INTERVAL_MS = 1000;
const RANK_HEARTBEAT_MS = 10_000;

interface Publication {
  signature: string;
  effectSignature: string;
  at: number;
}

/** Shows a bot's rank here at once, and to the other machines sparingly. */
export interface RankPublisher {
  publish(botId: string, rank: RankRecord): void;
  forget(botId: string): void;
}

/** Without the seconds, which the viewers count down themselves. */
const effectSignatureOf = ({ effects, iceBootActive, hookShieldActive }: RankRecord): string =>
  JSON.stringify([
    effects.map(({ id, remaining, status }) => [id, remaining, status === true]),
    iceBootActive,
    hookShieldActive,
  ]);

function isNews(next: Publication, last: Publication | undefined): boolean {
  // The first report of a bot always passes here, as there is no earlier signature to equal.
  if (next.effectSignature !== last?.effectSignature) return true;
  return (
    next.at - last.at >= (next.signature === last.signature ? RANK_HEARTBEAT_MS : NETWORK_RANK_INTERVAL_MS)
  );
}

export function createRankPublisher(match: HostedMatch): RankPublisher {
  const published = new Map<string, Publication>();

  const hasRemotePlayers = () =>
    livingPlayers(match.challenge).some(({ id }) => !isBotId(id) && id !== match.ownId());

  return {
    publish(botId, rank) {
      match.ranks.set(botId, rank);
      match.bridge.onRank?.(botId, rank);
      const next = {
        signature: JSON.stringify(rank),
        effectSignature: effectSignatureOf(rank),
        at: match.now(),
      };
      if (!isNews(next, published.get(botId))) return;
      published.set(botId, next);
      // Only a living human on another machine makes sending worthwhile.
      if (hasRemotePlayers()) match.send({ action: 'bot.rank.update', botId, ...rank });
    },
    forget: (botId) => void published.delete(botId),
  };
}
