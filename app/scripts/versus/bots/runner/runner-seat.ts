import type { Challenge } from '../../../rules/wire/challenge';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { BotRunnerBridge } from '../../match/lobby-runtime/lobby-runtime-types';
import { BOT_PACKET_SOURCE, type BotMessage, type BotPacket } from '../runner-packets';
import { isLiving } from '../standings';

export interface BotRunnerLobbyBridge extends BotRunnerBridge {
  environment: Pick<
    RuntimeEnvironment,
    'startTimeout' | 'cancelTimeout' | 'enqueueMicrotask' | 'performance'
  > & { crypto: Pick<Crypto, 'randomUUID'> };
  /** For the choice of a target. */
  random?(): number;
}

/** A bot's place in its match, as every piece of its lobby sees it. */
export interface RunnerSeat {
  readonly bridge: BotRunnerLobbyBridge;
  challenge: Challenge | null;
  /** Empty until the host has sent the first state. */
  botId: string;
  /** Somebody watches the bot's board. */
  observed: boolean;
  released: boolean;
  /** How far the service's clock is ahead of this one. */
  clockAheadMs: number;
  /** Without an id, the bot itself. */
  isAlive(id?: string): boolean;
  /** Alive, and somebody else. */
  isRival(id: string): boolean;
  /** To the host. */
  send(message: BotMessage): boolean;
}

export function createRunnerSeat(bridge: BotRunnerLobbyBridge): RunnerSeat {
  const seat: RunnerSeat = {
    bridge,
    challenge: null,
    botId: '',
    observed: false,
    released: false,
    clockAheadMs: 0,
    isAlive: (id = seat.botId) => seat.challenge?.state === 'started' && isLiving(seat.challenge, id),
    isRival: (id) => id !== seat.botId && seat.isAlive(id),
    send(message) {
      const { challenge, botId } = seat;
      const packet: BotPacket = { source: BOT_PACKET_SOURCE, challengeId: challenge?.id, botId, ...message };
      return !seat.released && bridge.channel.send(packet);
    },
  };
  return seat;
}
