/*
 * Wraps online play in short calls for tests: posts to the challenge route, and a socket that
 * collects what it receives. Messages are parsed into one unread list, from which next removes the
 * first of the wanted type, so the others stay there to be checked. The match launcher chains the
 * posts that take two players from an invitation to a launch time.
 */
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { WebSocket } from 'ws';
import type { Challenge, ChallengeInbox } from '../app/scripts/rules/wire/challenge';
import type { Fields } from './realtime/routing';
import type { Answer, TestClient } from './service.fixture';

export interface TestSocket {
  socket: WebSocket;
  send(message: Fields): void;
  /** Takes the first message of this type that has come or will come. */
  next(type: string): Promise<Fields>;
  /** What has come and wasn't taken. */
  unread: Fields[];
}

export async function openSocket(client: TestClient): Promise<TestSocket> {
  const socket = new WebSocket((await client.post('/social/realtime')).body.url);
  const unread: Fields[] = [];
  // Listens before the socket is open, so that a message right after the opening isn't missed.
  socket.on('message', (data) => unread.push(JSON.parse(String(data))));
  const send = (message: Fields) => socket.send(JSON.stringify(message));
  async function next(type: string): Promise<Fields> {
    for (;;) {
      const index = unread.findIndex((message) => message.type === type);
      if (index >= 0) return unread.splice(index, 1)[0];
      // The listener above was added first, so it has stored the message by the time this
      // resolves. The loop then searches again, as the message may be of another type.
      await once(socket, 'message');
    }
  }
  await once(socket, 'open');
  // The pong shows that the service already answers on this socket before a test relies on it.
  send({ action: 'ping' });
  await next('pong');
  return { socket, send, next, unread };
}

export const comeOnline = (client: TestClient, activity = 'available'): Promise<Answer> =>
  client.post('/social/presence', { sessionId: 'session', activity });

export const act = (
  client: TestClient,
  challengeId: string,
  action: string,
  fields: Fields = {},
): Promise<Answer> =>
  client.post('/social/challenges', { action, challengeId, sessionId: 'session', ...fields });

export const inboxOf = async (client: TestClient): Promise<ChallengeInbox> =>
  (await client.get('/social/challenges')).body;

/** Invites, accepts, starts and prepares: a deathmatch, unless the fields of `create` say otherwise. */
export async function launchMatch(
  host: TestClient,
  guest: TestClient,
  guestId: string,
  fields: Fields = {},
): Promise<Challenge> {
  const id = randomUUID();
  await comeOnline(guest);
  const rules = { missionsMode: 'deathmatch' };
  await act(host, id, 'create', { participants: [guestId], gameMode: 'versus', rules, ...fields });
  await act(guest, id, 'accept');
  await act(host, id, 'start');
  const answers = await Promise.all(
    [host, guest].map((client) => act(client, id, 'ready_world', { round: 1 })),
  );
  // Both players report at the same time, so either answer may be the one that carries the launch
  // time.
  const launched = answers.find(({ body }) => body.challenge?.launchAt);
  if (!launched) throw new Error(`The match was not launched: ${JSON.stringify(answers[0].body)}`);
  return launched.body.challenge;
}
