import { isBotId } from '../../../rules/versus/versus-bots';
import type { Challenge, MatchPlayer } from '../../../rules/wire/challenge';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { botMessageCategoryForAttack, createVersusBotMessageDirector } from '../chatter';
import { botRankRelation, livingPlayers } from '../standings';
import type { HostedMatch } from './hosted-match';

/** The bots greet one after the other, and each its rivals in turn. */
const GREETING_MS = { first: 300, perBot: 700, perHuman: 180 };
const RANK_COMMENT_INTERVAL_MS = 2000;

/** The occasions on which bots speak. Whether they do is the director's decision. */
export interface HostChatter {
  greet(challenge: Challenge): void;
  sayFarewell(challenge: Challenge): void;
  commentAttack(botId: string, rivalId: string, kind: string, direction: 'sent' | 'received'): void;
  commentRanks(): void;
  reset(): void;
}

/** Every bot with every human. */
function conversations(players: readonly MatchPlayer[]) {
  const ids = players.map(({ id }) => id);
  const humans = ids.filter((id) => !isBotId(id));
  return ids
    .filter(isBotId)
    .flatMap((botId, botPlace) =>
      humans.map((targetId, humanPlace) => ({ botId, targetId, botPlace, humanPlace })),
    );
}

const isPlaying = (challenge: Challenge | null) => challenge?.match?.world.phase === 'playing';

export function createHostChatter(match: HostedMatch): HostChatter {
  const { bridge } = match;
  const { environment } = bridge;
  /** By round, bot and human; one that has fired stays, so that it isn't set again. */
  const greetings = new Map<string, TimerHandle>();
  let rankCommentAt = -Infinity;
  /** Outlives a reset: the last snapshot of a match may come more than once. */
  let partedFrom = '';

  const director = createVersusBotMessageDirector({
    random: bridge.random,
    emit: (line) =>
      line.targetId === match.ownId()
        ? bridge.onQuickMessage?.(line)
        : match.send({ action: 'bot.quick_message', id: environment.crypto.randomUUID(), ...line }),
  });

  const scope = () => `${match.challenge?.id}:${match.scope()?.round}`;

  function say(botId: string, targetId: string, category: string, force = false): void {
    director.send({ scope: scope(), botId, targetId, category, force });
  }

  return {
    greet(challenge) {
      if (!isPlaying(challenge)) return;
      // The phase begins with the countdown, when no portrait is there to speak.
      const countdownMs = Math.max(0, (challenge.launchAt ?? 0) - match.serverNow());
      for (const { botId, targetId, botPlace, humanPlace } of conversations(livingPlayers(challenge))) {
        const key = [scope(), botId, targetId].join(':');
        if (greetings.has(key)) continue;
        const delayMs = GREETING_MS.first + GREETING_MS.perBot * botPlace + GREETING_MS.perHuman * humanPlace;
        const greet = () => {
          if (match.challenge?.id !== challenge.id || !isPlaying(match.challenge)) return;
          // A slow page is still loading its world, and would not hear it.
          if (bridge.isMatchShown?.() === false) greetings.set(key, environment.startTimeout(greet, delayMs));
          else say(botId, targetId, 'start', true);
        };
        greetings.set(key, environment.startTimeout(greet, countdownMs + delayMs));
      }
    },

    sayFarewell({ id, match: ended }) {
      if (id === partedFrom) return;
      partedFrom = id;
      for (const { botId, targetId } of conversations(ended?.players ?? [])) {
        say(botId, targetId, ended?.result?.winnerId === botId ? 'finalWin' : 'finalLose', true);
      }
    },

    commentAttack(botId, rivalId, kind, direction) {
      if (match.challenge) say(botId, rivalId, botMessageCategoryForAttack(kind, direction));
    },

    commentRanks() {
      const { challenge, ranks } = match;
      if (!challenge || match.now() - rankCommentAt < RANK_COMMENT_INTERVAL_MS) return;
      rankCommentAt = match.now();
      for (const { botId, targetId } of conversations(livingPlayers(challenge))) {
        const [bot, human] = [ranks.get(botId), ranks.get(targetId)];
        if (!bot || !human) continue;
        director.considerRank({
          scope: scope(),
          botId,
          targetId,
          relation: botRankRelation(challenge, bot, human),
        });
      }
    },

    reset() {
      for (const timer of greetings.values()) environment.cancelTimeout(timer);
      greetings.clear();
      director.reset();
      rankCommentAt = -Infinity;
    },
  };
}
