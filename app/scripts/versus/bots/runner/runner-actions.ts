/*
 * Sends a bot's actions to the host and pairs each with its answer by request id. `send` parks a
 * promise in `waiting`, and `answer` settles it, whether called for a reply, by the timeout or by
 * `release`. A loss goes out through the same `send`, on a timer that repeats until the seat no
 * longer counts the bot as alive.
 */
import type { LastRank } from '../../../rules/wire/challenge';
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import { BOT_LOSS_REPEAT_MS, type BotAction } from '../runner-packets';
import type { RunnerSeat } from './runner-seat';

const ACTION_TIMEOUT_MS = 15_000;

/** What a bot reports to the service, through its host. */
export interface RunnerActions {
  /** True when the service took it. */
  send(action: BotAction, data: object): Promise<boolean>;
  /** Says it again and again, for as long as the match counts the bot as alive. */
  reportLoss(action: 'eliminate' | 'forfeit', data?: LastRank & { cause?: string }): true;
  isWaiting(requestId: string): boolean;
  answer(requestId: string, taken: boolean): void;
  release(): void;
}

export function createRunnerActions(seat: RunnerSeat): RunnerActions {
  const { environment } = seat.bridge;
  const waiting = new Map<string, { resolve(taken: boolean): void; timeout: TimerHandle }>();
  let lossTimer: TimerHandle | null = null;

  function answer(requestId: string, taken: boolean): void {
    const request = waiting.get(requestId);
    // Removed before it is resolved, so a request settles once; an unknown or already settled id
    // changes nothing.
    waiting.delete(requestId);
    environment.cancelTimeout(request?.timeout);
    request?.resolve(taken);
  }

  async function send(action: BotAction, data: object): Promise<boolean> {
    if (!seat.isAlive()) return false;
    const requestId = environment.crypto.randomUUID();
    return new Promise((resolve) => {
      const timeout = environment.startTimeout(() => answer(requestId, false), ACTION_TIMEOUT_MS);
      // Registered before the packet leaves, so an answer that arrives during the send finds its
      // request.
      waiting.set(requestId, { resolve, timeout });
      seat.send({ type: 'action', requestId, action, data });
    });
  }

  return {
    send,
    answer,
    isWaiting: (requestId) => waiting.has(requestId),
    reportLoss(action, data = {}) {
      const challengeId = seat.challenge?.id;
      const report = () => {
        // Ends the repetition once a snapshot shows the bot as out, the challenge has changed or
        // the seat was released.
        if (!seat.isAlive() || seat.challenge?.id !== challengeId) return;
        lossTimer = environment.startTimeout(report, BOT_LOSS_REPEAT_MS);
        void send(action, data);
      };
      // A second loss report takes the place of the first, so one loop runs at a time.
      environment.cancelTimeout(lossTimer);
      report();
      return true;
    },
    release() {
      environment.cancelTimeout(lossTimer);
      // Callers still awaiting an action get false instead of hanging.
      for (const requestId of waiting.keys()) answer(requestId, false);
    },
  };
}
