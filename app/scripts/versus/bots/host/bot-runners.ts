import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import {
  BOT_LOSS_REPEAT_MS,
  BOT_PACKET_SOURCE,
  type BotMessage,
  type BotPacket,
  type HostMessage,
  type HostPacket,
  isRunnerPacket,
} from '../runner-packets';
import type { BotRunner } from '../runtime/memory-runner';
import type { HostedMatch } from './hosted-match';

const FAILURE_CHECK_MS = 1000;

export interface RunnerEntry {
  readonly botId: string;
  port: BotRunner | null;
  /** Its lobby listens; its game may still be starting. */
  ready: boolean;
  /** What it was last told about being watched. */
  observed: boolean;
  forfeitedAt: number;
}

/** The games of the living bots. */
export interface BotRunners {
  readonly entries: ReadonlyMap<string, RunnerEntry>;
  /** Makes the bot's game unless it runs already. */
  ensure(botId: string): void;
  /** False when the bot isn't ready for it. */
  send(botId: string, message: HostMessage): boolean;
  /** Tells the bot, when that is news to it. */
  setObserved(botId: string, observed: boolean): void;
  remove(botId: string): void;
}

export function createBotRunners(
  match: HostedMatch,
  onMessage: (botId: string, message: BotMessage) => void,
): BotRunners {
  const { bridge } = match;
  const entries = new Map<string, RunnerEntry>();
  let failureCheck: TimerHandle | null = null;

  function send(botId: string, message: HostMessage): boolean {
    const entry = entries.get(botId);
    if (!entry?.ready || !entry.port) return false;
    const packet: HostPacket = {
      source: BOT_PACKET_SOURCE,
      challengeId: match.challenge?.id,
      botId,
      ...message,
    };
    return entry.port.postMessage(packet);
  }

  function receive(entry: RunnerEntry, packet: unknown): void {
    if (entries.get(entry.botId) !== entry || !isRunnerPacket<BotPacket>(packet)) return;
    if (packet.type === 'ready') entry.ready = true;
    else if (packet.challengeId !== match.challenge?.id || packet.botId !== entry.botId) return;
    onMessage(entry.botId, packet);
  }

  /** Nobody is to wait for a bot whose game never started. */
  function forfeitFailed(): void {
    const { challenge } = match;
    for (const entry of entries.values()) {
      const isDue = match.now() - entry.forfeitedAt >= BOT_LOSS_REPEAT_MS;
      if (!challenge || !isDue || entry.port?.status().state !== 'failed') continue;
      entry.forfeitedAt = match.now();
      bridge.onAction?.(entry.botId, 'forfeit', challenge.id, { cause: 'disconnect' }).catch(() => {});
    }
  }

  return {
    entries,
    send,

    ensure(botId) {
      if (entries.has(botId)) return;
      if (!bridge.createRunner) throw new Error('Canonical in-memory bot runtime is unavailable');
      const entry: RunnerEntry = { botId, port: null, ready: false, observed: false, forfeitedAt: -Infinity };
      entries.set(botId, entry);
      try {
        entry.port = bridge.createRunner(botId, (packet) => receive(entry, packet));
      } finally {
        if (!entry.port) entries.delete(botId);
      }
      if (!entry.port) throw new Error(`Canonical in-memory bot runtime failed for ${botId}`);
      failureCheck ??= bridge.environment.startInterval(forfeitFailed, FAILURE_CHECK_MS);
    },

    setObserved(botId, observed) {
      const entry = entries.get(botId);
      // One that isn't ready is told when it is.
      if (!entry?.ready || entry.observed === observed) return;
      entry.observed = observed;
      send(botId, { type: 'observe', observed });
    },

    remove(botId) {
      entries.get(botId)?.port?.close();
      entries.delete(botId);
      if (entries.size > 0) return;
      bridge.environment.cancelInterval(failureCheck);
      failureCheck = null;
    },
  };
}
