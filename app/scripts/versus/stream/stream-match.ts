import type { Challenge } from '../../rules/wire/challenge';
import type { ClientMatchMessage, MatchScope } from '../../rules/wire/socket';
import type { VersusStreamBridge } from './stream-types';

type Unscoped<Message> = Message extends unknown ? Omit<Message, keyof MatchScope> : never;

/** The match as every piece of the stream sees it. */
export interface StreamMatch {
  /** Keeps a challenge only while it is started. */
  hold(next: Challenge | null | undefined): void;
  /** The same through all its rounds; empty without a match. */
  id(): string;
  /** Names the match and its round; empty without one. */
  key(): string;
  /** Null unless the match is being played. */
  scope(): MatchScope | null;
  active(): boolean;
  isCampaignRace(): boolean;
  /** Both play on one board, and nobody sends pictures of it. */
  isCoop(): boolean;
  ownId(): string;
  hostId(): string | undefined;
  isAlive(id: string): boolean;
  /** In the roster, and not the local player. */
  isRival(id: string): boolean;
  isLivingRival(id: string): boolean;
  /** In the order of the match. */
  livingRivals(): string[];
  /** Sends through the socket in the name of this match and round. */
  send(message: Unscoped<ClientMatchMessage>): boolean;
}

export function createStreamMatch(
  bridge: Pick<VersusStreamBridge, 'user' | 'send' | 'connected'>,
): StreamMatch {
  let challenge: Challenge | null = null;

  const world = () => challenge?.match?.world;
  const players = () => challenge?.match?.players ?? [];
  const ownId = () => bridge.user()?.sub ?? '';
  const active = () => world()?.phase === 'playing';
  const isAlive = (id: string) => players().some((player) => player.id === id && player.status === 'alive');
  const isRival = (id: string) => id !== ownId() && challenge !== null && challenge.roster.includes(id);
  const isLivingRival = (id: string) => isRival(id) && isAlive(id);
  const scope = () =>
    challenge?.match && active() ? { challengeId: challenge.id, round: challenge.match.world.round } : null;

  return {
    hold(next) {
      challenge = next?.state === 'started' ? next : null;
    },
    id: () => challenge?.id ?? '',
    key: () => (challenge ? `${challenge.id}:${world()?.round}` : ''),
    scope,
    active,
    isCampaignRace: () => world()?.mode === 'campaign_race',
    isCoop: () => challenge?.gameMode === 'coop',
    ownId,
    hostId: () => challenge?.host.id,
    isAlive,
    isRival,
    isLivingRival,
    livingRivals: () =>
      players()
        .map(({ id }) => id)
        .filter(isLivingRival),
    send(message) {
      const current = scope();
      return current !== null && bridge.connected() && bridge.send({ ...message, ...current });
    },
  };
}
