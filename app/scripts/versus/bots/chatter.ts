import { isBotId } from '../../rules/versus/versus-bots';
import { type BotLine, type BotMessageCategory, VERSUS_BOT_MESSAGES } from './chatter-lines';

export interface BotMessagePacket {
  botId: string;
  targetId: string;
  category: BotMessageCategory;
  text: BotLine;
}

export interface VersusBotMessageDirectorDeps {
  /** False when the line couldn't be delivered. */
  emit(packet: BotMessagePacket): unknown;
  random?(): number;
  now?(): number;
}

interface Conversation {
  /** Names one round of one match. */
  scope?: string;
  botId: string;
  targetId: string;
}

/** Decides when a bot speaks to a human, so that it is company and no nuisance. True when a line went out. */
export interface VersusBotMessageDirector {
  /** `force` skips the pauses and the chance, but a greeting or a farewell is still said only once. */
  send(request: Conversation & { category: string; force?: boolean }): boolean;
  /** Told often; speaks of "leading" or "trailing" every 45 to 75 s at most. */
  considerRank(report: Conversation & { relation: string | null | undefined }): boolean;
  reset(): void;
}

/** What isn't listed is always said. */
const EVENT_CHANCE: Readonly<Partial<Record<BotMessageCategory, number>>> = {
  attack: 0.35,
  attacked: 0.45,
  invasionReceive: 0.8,
  invasionUse: 0.8,
  leading: 0.55,
  trailing: 0.55,
};
const ONCE_ONLY: readonly BotMessageCategory[] = ['start', 'finalWin', 'finalLose'];
const PRIORITY: readonly BotMessageCategory[] = ['invasionReceive', 'invasionUse'];

/** Silence after a bot's last line: to anyone, to this rival, and to this rival on this topic. */
const NORMAL_PAUSE_MS = { bot: 18_000, pair: 25_000, topic: 55_000 };
const PRIORITY_PAUSE_MS = { bot: 6000, pair: 10_000, topic: 30_000 };
const RANK_PAUSE_MS = 45_000;
const RANK_PAUSE_SPREAD_MS = 30_000;

const isCategory = (category: string): category is BotMessageCategory =>
  Object.hasOwn(VERSUS_BOT_MESSAGES, category);

const keyOf = (...parts: string[]) => parts.join('\n');

/** Seen from the bot; empty for the packets that only carry an invasion on. */
export function botMessageCategoryForAttack(kind: string, direction: string): BotMessageCategory | '' {
  const received = direction === 'received';
  if (kind === 'invasion_open') return received ? 'invasionReceive' : 'invasionUse';
  if (kind.startsWith('invasion_')) return '';
  return received ? 'attacked' : 'attack';
}

export function chooseVersusBotMessage(category: string, random: () => number = Math.random): BotLine | null {
  if (!isCategory(category)) return null;
  const lines = VERSUS_BOT_MESSAGES[category];
  const draw = Math.min(Math.max(random() || 0, 0), 0.999999999);
  return lines[Math.floor(draw * lines.length)] ?? null;
}

export function createVersusBotMessageDirector({
  emit,
  random = Math.random,
  now = Date.now,
}: VersusBotMessageDirectorDeps): VersusBotMessageDirector {
  /** By bot, by pair and by topic: their keys differ in the number of their parts. */
  const spokenAt = new Map<string, number>();
  const rankDueAt = new Map<string, number>();

  const send: VersusBotMessageDirector['send'] = ({
    scope = '',
    botId,
    targetId,
    category,
    force = false,
  }) => {
    if (!isBotId(botId) || !targetId || isBotId(targetId) || !isCategory(category)) return false;
    const time = now() || 0;
    const pair = keyOf(botId, targetId);
    const topic = keyOf(scope, pair, category);
    if (ONCE_ONLY.includes(category) && spokenAt.has(topic)) return false;

    if (!force) {
      const pause = PRIORITY.includes(category) ? PRIORITY_PAUSE_MS : NORMAL_PAUSE_MS;
      const since = (key: string) => time - (spokenAt.get(key) ?? Number.NEGATIVE_INFINITY);
      if (since(botId) < pause.bot || since(pair) < pause.pair || since(topic) < pause.topic) return false;
      if (!(random() < (EVENT_CHANCE[category] ?? 1))) return false;
    }

    const text = chooseVersusBotMessage(category, random);
    if (!text || emit({ botId, targetId, category, text }) === false) return false;
    for (const key of [botId, pair, topic]) spokenAt.set(key, time);
    return true;
  };

  return {
    send,

    considerRank({ scope = '', botId, targetId, relation }) {
      if (relation !== 'leading' && relation !== 'trailing') return false;
      const key = keyOf(scope, botId, targetId);
      const time = now() || 0;
      const dueAt = rankDueAt.get(key);
      if (dueAt !== undefined && time < dueAt) return false;
      rankDueAt.set(key, time + RANK_PAUSE_MS + Math.floor(random() * RANK_PAUSE_SPREAD_MS));
      return dueAt !== undefined && send({ scope, botId, targetId, category: relation });
    },

    reset() {
      spokenAt.clear();
      rankDueAt.clear();
    },
  };
}
