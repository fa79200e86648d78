/*
 * Joins the seat, the rivals, the stream and the actions into the lobby that a bot's game uses,
 * and connects them to the host's channel. Incoming packets pass through `receive`: a `state`
 * packet sets the bot's id and clock and is followed, and other types count only if they match the
 * current challenge and bot. Calls from the game go the other way, through `challenges` and
 * `stream`, and end in `seat.send`. The pieces share one mutable seat, so what `receive` writes
 * there is seen by the others at once.
 */
import type { Challenge } from '../../../rules/wire/challenge';
import type { VersusChallenges } from '../../challenges/challenge-types';
import type { VersusLobby } from '../../lobby/lobby-types';
import type { AttackPacket } from '../../stream/stream-types';
import { type HostPacket, isRunnerPacket, resultOfAnswer } from '../runner-packets';
import { createKnownRivals } from './known-rivals';
import { createRunnerActions, type RunnerActions } from './runner-actions';
import { type BotRunnerLobbyBridge, createRunnerSeat, type RunnerSeat } from './runner-seat';
import { type BotRunnerStream, createRunnerStream } from './runner-stream';

interface BotRunnerChallenges
  extends Pick<VersusChallenges, 'serverNow' | 'handleGamepad' | 'readyWorld' | 'closeControls'> {
  readonly match: Pick<VersusChallenges['match'], 'canPlay' | 'eliminate' | 'leave' | 'ingest' | 'visible'>;
  readonly worlds: Pick<VersusChallenges['worlds'], 'reportFinish' | 'reportLevel'>;
}

/** What a bot's game finds in the lobby's place, so that it plays its match as a player's game does. */
export interface BotRunnerLobby
  extends Pick<VersusLobby, 'open' | 'close' | 'syncSession' | 'refreshLanguage' | 'release'> {
  readonly stream: BotRunnerStream;
  readonly challenges: BotRunnerChallenges;
}

function runnerChallenges(
  seat: RunnerSeat,
  stream: BotRunnerStream,
  actions: RunnerActions,
): BotRunnerChallenges {
  // Read at the moment of each report, since the seat's challenge is replaced with every snapshot.
  const round = () => seat.challenge?.match?.world.round;
  return {
    match: {
      canPlay: (id) => seat.isAlive() && id === seat.challenge?.id,
      // A loss in play carries its cause, if there is one, and the bot's own rank. Other kinds
      // become a forfeit: `abandon` keeps its name as the cause, and the rest are sent as
      // `disconnect`.
      eliminate: (loss = 'eliminate', cause = '') =>
        loss === 'eliminate'
          ? actions.reportLoss('eliminate', { ...(cause && { cause }), ...stream.ownRank() })
          : actions.reportLoss('forfeit', { cause: loss === 'abandon' ? 'abandon' : 'disconnect' }),
      leave: () => actions.reportLoss('forfeit'),
      ingest: stream.ingest,
      visible: () => false,
    },
    worlds: {
      reportFinish: (level) => actions.send('level_finish', { round: round(), level }),
      reportLevel: (level, score) =>
        actions.send('level_complete', { round: round(), level, score: Math.round(score) }),
    },
    serverNow: () => Date.now() + seat.clockAheadMs,
    handleGamepad: () => false,
    readyWorld: async () => true,
    closeControls: async () => false,
  };
}

export function createBotRunnerLobby(bridge: BotRunnerLobbyBridge): BotRunnerLobby {
  const seat = createRunnerSeat(bridge);
  const rivals = createKnownRivals(seat);
  const stream = createRunnerStream(seat, rivals);
  const actions = createRunnerActions(seat);

  function follow(challenge: Challenge, serverNow: number): void {
    // The seat and the rivals take the snapshot first, so whatever the game asks the lobby while
    // it handles `onChallenge` is answered from the new state.
    stream.ingest(challenge);
    bridge.onChallenge(challenge, serverNow, seat.botId);
  }

  async function suffer(from: string, attack: AttackPacket): Promise<void> {
    const result = resultOfAnswer(await bridge.onAttack(attack, { from, target: seat.botId }), attack);
    if (result) seat.send({ type: 'attack_result', targetId: from, result });
  }

  function receive(packet: unknown): void {
    if (seat.released || !isRunnerPacket<HostPacket>(packet)) return;
    if (packet.type === 'state') {
      // A snapshot that doesn't list the bot among its players leaves the seat as it was.
      if (!packet.challenge.match?.players.some(({ id }) => id === packet.botId)) return;
      seat.botId = packet.botId;
      // With a service time of 10500 and a local one of 10000 this is 500, which `serverNow` adds
      // to later local times.
      seat.clockAheadMs = packet.serverNow - Date.now();
      follow(packet.challenge, packet.serverNow);
      return;
    }
    // Drops packets for an earlier challenge or another bot, and whatever comes before the first
    // state.
    if (!seat.challenge || packet.challengeId !== seat.challenge.id || packet.botId !== seat.botId) return;

    switch (packet.type) {
      case 'observe':
        seat.observed = packet.observed;
        break;
      case 'opponent_summary':
        rivals.learn(packet);
        break;
      case 'opponent_attack':
        // If the game fails to handle the attack, the error ends here and the sender gets no
        // result.
        if (seat.isRival(packet.from)) suffer(packet.from, packet.attack).catch(() => {});
        break;
      case 'opponent_attack_result':
        if (seat.isRival(packet.from))
          bridge.onAttackResult({ ...packet.result }, { from: packet.from, target: seat.botId });
        break;
      case 'action_result':
        // An answer that comes after the timeout is ignored whole, with the challenge it carries.
        if (!actions.isWaiting(packet.requestId)) break;
        actions.answer(packet.requestId, Boolean(packet.challenge) && !packet.error);
        // A newer snapshot may have overtaken the answer.
        if (packet.challenge && packet.challenge.revision >= seat.challenge.revision)
          follow(packet.challenge, Date.now() + seat.clockAheadMs);
        break;
    }
  }

  const unsubscribe = bridge.channel.subscribe(receive);
  // Deferred until the running code has finished, so the caller already holds the lobby when the
  // host reacts to `ready`.
  bridge.environment.enqueueMicrotask(() => seat.send({ type: 'ready' }));

  return {
    stream,
    challenges: runnerChallenges(seat, stream, actions),
    open: () => false,
    close() {},
    async syncSession() {},
    refreshLanguage() {},
    release() {
      if (seat.released) return;
      // Set before the rest: from here on the seat sends nothing and `receive` returns at once.
      // With the challenge gone too, the bot no longer counts as alive, so code resumed by
      // `actions.release` can't start a new action.
      seat.released = true;
      seat.challenge = null;
      unsubscribe();
      actions.release();
      stream.release();
    },
  };
}
