/*
 * Builds a stream for the player "me" on top of fakes, so that tests can play the socket, the peer
 * connections and the clock by hand. `playing` ingests a match and lets the first watch happen;
 * after that, a test feeds messages in through `receive`, `signal` or `watchedBy` and reads what
 * went out from `sentAs` and from the `sent` list of a channel. The arrays of channels and
 * connections are filled as the stream creates them, in order of creation. Channels stay unopened
 * until a test calls `open`.
 */
import { vi } from 'vitest';
import type { Challenge, PlayerCard } from '../../rules/wire/challenge';
import type { ClientMatchMessage } from '../../rules/wire/socket';
import type { BoardEntity, BoardFrame } from './board-frame';
import type { StreamBotTransport, VersusStreamBridge } from './stream-types';
import { createVersusStream } from './versus-stream';

export const timers = {
  startTimeout: (callback: () => void, ms?: number) => Number(globalThis.setTimeout(callback, ms)),
  cancelTimeout: (handle?: number | null) => globalThis.clearTimeout(handle ?? undefined),
  startInterval: (callback: () => void, ms?: number) => Number(globalThis.setInterval(callback, ms)),
  cancelInterval: (handle?: number | null) => globalThis.clearInterval(handle ?? undefined),
};

/**
 * The velocity comes last and the id first: `block(4)` gives `[4, 'circle', 32, 0, 0, 64, 64, 255,
 * 0, 0]`. Two calls with the same arguments give equal entities, which is how tests make a board
 * that stands still.
 */
export const block = (id: number, y = 0, velocityY = 0, sprite = 'circle'): BoardEntity => [
  id,
  sprite,
  32,
  y,
  0,
  64,
  64,
  255,
  0,
  velocityY,
];
export const frameOf = (time: number, ...entities: BoardEntity[]): BoardFrame => ({
  time,
  entities,
  meta: [8, 14, 1, 0, 0, 0, 500, 0, 0, 0, 0],
});

const cardOf = (id: string): PlayerCard => ({ id, name: id, avatar: '', elo: 300, piece: 'pawn' });
export const SCOPE = { challengeId: 'match', round: 1 };

/**
 * The first id of the roster becomes the host, which decides where the bots of the match run. Ids
 * in `fallen` stay in the roster but count as eliminated.
 */
export const matchOf = (roster: string[], fallen: string[] = [], mode?: 'campaign_race'): Challenge => ({
  id: SCOPE.challengeId,
  revision: 1,
  state: 'started',
  gameMode: 'versus',
  createdAt: 0,
  host: cardOf(roster[0]),
  participants: [],
  roster,
  content: null,
  preflight: true,
  match: {
    pieceSeed: 1,
    controlsGuide: { required: false, closed: true },
    players: roster.map((id) => ({
      id,
      name: id,
      status: fallen.includes(id) ? 'eliminated' : 'alive',
      score: 0,
      finishedLevels: 0,
      completedLevels: 0,
      eloAtStart: 300,
    })),
    world: { round: SCOPE.round, phase: 'playing', mode, readyIds: [], completed: [] },
  },
});

/**
 * Keeps what was sent in parsed form. Tests set `bufferedAmount` themselves to imitate congestion,
 * since sending doesn't raise it.
 */
export class FakeChannel {
  readyState = 'connecting';
  bufferedAmount = 0;
  sent: { k: string; p?: Record<string, unknown> }[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  send(text: string) {
    this.sent.push(JSON.parse(text));
  }
  open() {
    this.readyState = 'open';
    this.onopen?.();
  }
  close() {
    this.readyState = 'closed';
  }
}

/** The stream of the player "me", 150 ms into a match. Needs fake timers. */
export function playing(challenge: Challenge, botTransport?: StreamBotTransport) {
  const sent: ClientMatchMessage[] = [];
  const channels: FakeChannel[] = [];
  const connections: { connectionState?: string; onconnectionstatechange?: () => void }[] = [];
  // Declared empty and filled afterwards, so that the fake class isn't checked against the full
  // type of a peer connection.
  const window = {};
  Object.assign(window, {
    RTCPeerConnection: class {
      connectionState = 'new';
      onconnectionstatechange?: () => void;
      constructor() {
        connections.push(this);
      }
      ondatachannel?: (event: { channel: FakeChannel }) => void;
      /**
       * `push` returns the new length, so the index of the first channel is 1 - 1 = 0.
       */
      createDataChannel = () => channels[channels.push(new FakeChannel()) - 1];
      createOffer = async () => ({});
      createAnswer = async () => ({});
      async setLocalDescription() {}
      /**
       * An offer brings its data channel at once, and that channel lands in `channels` too. An
       * answer brings none.
       */
      async setRemoteDescription({ type }: { type: string }) {
        if (type === 'offer') this.ondatachannel?.({ channel: this.createDataChannel() });
      }
      close() {}
    },
  });
  // Ids count up from 1. `signal` relies on the first viewer drawing the first one, `0-0-0-0-1`.
  let ids = 0;
  const bridge = {
    environment: {
      ...timers,
      window,
      performance: { now: () => Date.now() },
      crypto: { randomUUID: () => `0-0-0-0-${++ids}` as const },
    },
    user: () => ({ sub: 'me' }),
    send: (message) => sent.push(message) > 0,
    connected: vi.fn(() => true),
    cards: () => challenge.roster.map(cardOf),
    botTransport,
    onBoard: vi.fn<VersusStreamBridge['onBoard']>(),
    onIntel: vi.fn<VersusStreamBridge['onIntel']>(),
    onAttack: vi.fn<VersusStreamBridge['onAttack']>(),
    onAttackResult: vi.fn(),
    onAttackNotice: vi.fn(),
    onBotRank: vi.fn(),
  } satisfies VersusStreamBridge;
  const stream = createVersusStream(bridge);
  stream.ingest(challenge);
  // Exactly the delay of the first watch, so a rival is already selected when this returns.
  vi.advanceTimersByTime(150);

  /** As off the socket: whatever the fields are. */
  const receive = (message: object) => stream.handle(JSON.parse(JSON.stringify({ ...SCOPE, ...message })));
  return {
    stream,
    bridge,
    channels,
    connections,
    receive,
    sentAs: (action: string) => sent.filter((message) => message.action === action),
    /** To the first viewer. */
    signal: (from: string, kind: unknown, payload?: unknown) =>
      receive({
        type: 'stream.message',
        watchId: '0-0-0-0-1',
        connectionId: `${from}-socket`,
        from,
        kind,
        payload,
      }),
    watchedBy: (watcherId: string, watchId = 'watch', connectionId = 'theirs') =>
      receive({ type: 'stream.watch', targetId: 'me', watcherId, watchId, connectionId }),
  };
}
