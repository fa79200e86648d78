/*
 * Sets up a match that is played inside the page. A bot transport and a versus stream are joined:
 * frames, attacks and results from the bots enter the stream, which hands them to the callbacks in
 * the ports. A lobby object built around that stream then replaces the live one on the window. The
 * caller keeps the live lobby and has to put it back, close the transport and reset the stream.
 */
import type { PlayerRecord } from '../../auth/identity-types';
import type { Challenge } from '../../rules/wire/challenge';
import type { PublishedLobby } from '../../runtime/lobby-window';
import { type BotHostTransport, createBotHostTransport } from '../../versus/bots/host/host-transport';
import type { VersusStream } from '../../versus/stream/stream-types';
import { createVersusStream } from '../../versus/stream/versus-stream';
import type { TourContext } from '../trailer-types';
import { createTrailerBotRunner } from './bot-runner';
import { localChallenge } from './local-challenge';
import type { LocalMatchPorts } from './tour-ports';

/** A match against a bot of which the service never hears. */
export interface LocalMatch {
  challenge: Challenge;
  transport: BotHostTransport;
  stream: VersusStream;
}

const no = () => false;
/**
 * The counterpart of `no` for slots that answer with a promise; `as const` keeps the type at false
 * instead of boolean.
 */
const notReported = async () => false as const;

/** Takes the live lobby's place on the window. The bots boot as soon as the transport gets the challenge. */
export function installLocalMatch(
  api: LocalMatchPorts,
  context: TourContext,
  player: PlayerRecord,
  liveLobby: PublishedLobby,
): LocalMatch {
  const { environment, window } = api;
  const challenge = localChallenge(api.randomUUID(), player);
  // Shared by transport and stream: both are told that there is no connection, and that nothing
  // was sent.
  const offline = { environment, connected: no, send: no, onAttackNotice: api.attackNotice };

  const transport = createBotHostTransport({
    ...offline,
    // The wrapper delays a bot's "ready" until it has booted, and goes quiet when the tour ends.
    createRunner: (id, emit) => createTrailerBotRunner(api.createBotRunner, id, emit, context),
    ownerId: () => player.sub,
    serverNow: Date.now,
    // The stream is declared further down, and these arrows read it only when called. A bot that
    // sent a frame while the transport was still being created would hit an uninitialised
    // constant.
    onFrame: (...frame) => stream.receiveBotFrame(...frame),
    onRank: api.storeRank,
    onAttack: (botId, attack) => stream.receiveBotAttack(botId, attack),
    onAttackResult: (botId, result) => stream.receiveBotAttackResult(botId, result),
    onAction: notReported,
  });
  const stream: VersusStream = createVersusStream({
    ...offline,
    user: () => player,
    botTransport: transport,
    cards: () => [challenge.host, ...challenge.participants],
    onBotRank: api.storeRank,
    onBoard: api.opponentBoard,
    onIntel: api.opponentIntel,
    onAttack: api.receiveAttack,
    onAttackResult: api.receiveAttackResult,
  });
  // The captures are in place before the stream is published on the window below.
  stream.setCapture(api.captureBoard);
  stream.setCaptureIntel(api.captureIntel);
  stream.setCaptureRank(api.captureRank);
  stream.setCaptureSummary(api.captureSummary);

  // The spread comes first, so the entries after it replace the live lobby's own and the rest stay
  // as they were. This lobby says it is connected, although the stream inside it was told
  // otherwise.
  window.QuorravelVersusLobby = {
    ...liveLobby,
    stream,
    connected: () => true,
    realtimeConnected: no,
    sendRealtime: no,
    challenges: {
      serverNow: Date.now,
      handleGamepad: no,
      closeControls: notReported,
      match: {
        // Other challenges are refused, and so is this one as soon as the tour has ended.
        canPlay: (id: string) => context.isCurrent() && id === challenge.id,
        eliminate: no,
        leave: no,
        visible: no,
      },
      worlds: { reportFinish: notReported, reportLevel: notReported },
    },
  };
  window.QuorravelActiveChallenge = challenge;
  return { challenge, transport, stream };
}
