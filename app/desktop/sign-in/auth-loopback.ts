/*
 * Receives the outcome of a browser sign-in over HTTP on the loopback address. Starting it draws a
 * random path and state, waits until the server listens and returns both for the sign-in page to
 * use. A request passes the checks of origin and path, then the body reader, then the checks of
 * state and content. The first post that passes, a close by the owner or the timeout sets the
 * shared `ended`, after which no post is accepted.
 */
import { randomBytes, timingSafeEqual } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { isRecord } from '../helpers';

/**
 * Holds the longest valid credential, 16384 characters, with 4096 bytes over for the state and the
 * JSON around it.
 */
export const MAX_BODY_BYTES = 20 * 1024;
const GIVE_UP_MS = 5 * 60_000;

export interface AuthLoopback {
  callbackUrl: string;
  state: string;
  /** Ends the flow without a cancellation. */
  close(): void;
}

export interface AuthLoopbackOptions {
  /** The only origin that may post. */
  webOrigin: string;
  onCredential(credential: string): void;
  onCancel(reason?: 'timeout'): void;
  timeoutMs?: number;
}

/**
 * Checks the shape alone: three parts between dots, 80 to 16384 characters in all, so `a.b.c`
 * fails by its length.
 */
export const validGoogleCredential = (value: unknown): value is string =>
  typeof value === 'string' && /^[\w.-]{80,16384}$/.test(value) && value.split('.').length === 3;

/**
 * `timingSafeEqual` throws for buffers of unequal length, so the lengths in bytes are compared
 * first. What isn't a string counts as empty and can't match.
 */
function isSameSecret(given: unknown, expected: string): boolean {
  const [a, b] = [Buffer.from(typeof given === 'string' ? given : ''), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}

function answer(response: ServerResponse, status: number): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' });
  response.end(JSON.stringify({ ok: status === 200 }));
}

/** Drops the connection of a body that is too large. */
function readBody(request: IncomingMessage, onBody: (text: string) => void): void {
  const chunks: Buffer[] = [];
  let size = 0;
  request.on('data', (chunk: Buffer) => {
    size += chunk.length;
    if (size > MAX_BODY_BYTES) request.socket.destroy();
    else chunks.push(chunk);
  });
  request.on('end', () => size <= MAX_BODY_BYTES && onBody(Buffer.concat(chunks).toString()));
}

/** A server for one sign-in: the sign-in page in the system's browser posts its outcome here. */
export async function startAuthLoopback(options: AuthLoopbackOptions): Promise<AuthLoopback> {
  const { webOrigin, onCredential, onCancel, timeoutMs = GIVE_UP_MS } = options;
  const state = randomBytes(24).toString('hex');
  const path = `/auth/${randomBytes(24).toString('hex')}`;
  let ended = false;
  let giveUp: NodeJS.Timeout | undefined;

  function close(): void {
    ended = true;
    clearTimeout(giveUp);
    server.close();
  }

  function takePost(text: string, response: ServerResponse): void {
    // Another post may have won while this one's body was on its way.
    if (ended) return void answer(response, 403);
    let parsed: unknown;
    try {
      parsed = JSON.parse(text);
    } catch {
      return void answer(response, 400);
    }
    const post = isRecord(parsed) ? parsed : {};
    if (!isSameSecret(post.state, state)) return void answer(response, 403);
    const credential =
      post.type === 'credential' && validGoogleCredential(post.credential) && post.credential;
    if (!credential && post.type !== 'cancel') return void answer(response, 400);

    // Nothing is awaited between the check of `ended` above and this line, so of two posts that
    // arrive together just one gets here. A post refused earlier leaves the flow open for another
    // try.
    ended = true;
    answer(response, 200);
    setImmediate(close);
    if (credential) onCredential(credential);
    else onCancel();
  }

  const server = createServer((request, response) => {
    const fromWebOrigin = request.headers.origin === webOrigin;
    response.setHeader('Cache-Control', 'no-store');
    response.setHeader('Connection', 'close');
    if (fromWebOrigin) {
      response.setHeader('Access-Control-Allow-Origin', webOrigin);
      response.setHeader('Access-Control-Allow-Methods', 'POST, OPTIONS');
      response.setHeader('Access-Control-Allow-Headers', 'Content-Type');
      response.setHeader('Access-Control-Allow-Private-Network', 'true');
      response.setHeader('Vary', 'Origin');
    }
    if (!fromWebOrigin || request.url !== path) answer(response, 403);
    else if (request.method === 'OPTIONS') response.writeHead(204).end();
    else if (request.method !== 'POST' || ended) answer(response, 403);
    else readBody(request, (text) => takePost(text, response));
  });
  // Port 0 lets the system pick a free port, which is known once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening');

  giveUp = setTimeout(
    () => {
      // Read before `close` sets `ended`, or a timeout would look like a flow that was already
      // over and go unreported.
      const wasOpen = !ended;
      close();
      if (wasOpen) onCancel('timeout');
    },
    Math.max(1000, timeoutMs),
  ).unref();

  return { callbackUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`, state, close };
}
