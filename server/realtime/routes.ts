/*
 * Opens sockets in two steps. An identified caller posts for a ticket, of which only the hash is
 * stored, and gets a socket address that contains it. The request to that address redeems the
 * ticket before validation, and the handler then gives the socket to the relay under the player's
 * `sub`. `ticketHolders` carries the `sub` from one step to the other, keyed by the request.
 */
import { createHash, randomBytes } from 'node:crypto';
import websocket from '@fastify/websocket';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import type { RealtimeTicket } from '../../app/scripts/rules/wire/socket';
import { MIB } from '../http/api';
import { isAllowedOrigin } from '../http/origins';
import { forbidden, unauthorized } from '../http/refusal';
import type { Services } from '../services';
import type { SocialCaller } from '../social/caller';
import type { Relay } from './relay';

const TICKET_LIFE_MS = 30_000;
const RENEW_AFTER_MS = 480_000;
/** Whoever holds a socket must show from time to time that they may still have one. */
const LONGEST_LIFE_MS = 2 * RENEW_AFTER_MS;
const SOCKET_PATH = '/social/socket';

const ticketQuery = z.object({ ticket: z.string() });
const hashTicket = (ticket: string): string => createHash('sha256').update(ticket).digest('hex');

function socketAddress({ apiOrigin, settings }: Services, ticket: string): string {
  const address = new URL(`${SOCKET_PATH}?ticket=${ticket}`, apiOrigin());
  if (!settings.apiOrigin && settings.host === '127.0.0.1') address.hostname = settings.host;
  const isPlain = address.protocol === 'http:' && ['127.0.0.1', 'localhost'].includes(address.hostname);
  address.protocol = isPlain ? 'ws:' : 'wss:';
  return address.href;
}

export async function registerRealtimeRoutes(
  api: FastifyInstance,
  services: Services,
  relay: Relay,
  callerOf: SocialCaller,
): Promise<void> {
  const { db, clock, settings } = services;
  const ticketHolders = new WeakMap<FastifyRequest, string>();

  async function redeemTicket(request: FastifyRequest): Promise<void> {
    const { origin } = request.headers;
    if (origin !== undefined && !isAllowedOrigin(settings, origin)) throw forbidden();
    // Looking up and deleting are one statement, so a ticket opens one socket even if two requests
    // bring it at once.
    const redeemed = await db
      .deleteFrom('socket_ticket')
      .where('ticketHash', '=', hashTicket(ticketQuery.safeParse(request.query).data?.ticket ?? ''))
      .where('expiresAt', '>', clock())
      .returning('sub')
      .executeTakeFirst();
    if (!redeemed) throw unauthorized();
    ticketHolders.set(request, redeemed.sub);
  }

  await api.register(websocket, {
    // Far above what is relayed, since a message beyond this closes the socket.
    options: { maxPayload: MIB },
    // Open sockets would hold up the shutdown, and closing the WebSocket server doesn't end them.
    preClose(done) {
      for (const socket of this.websocketServer.clients) socket.terminate();
      this.websocketServer.close(() => done());
    },
  });
  api.addHook('onClose', relay.close);

  api.post('/social/realtime', async (request): Promise<RealtimeTicket> => {
    const { sub } = await callerOf(request);
    const ticket = randomBytes(32).toString('base64url');
    await db
      .insertInto('socket_ticket')
      .values({ ticketHash: hashTicket(ticket), sub, expiresAt: clock() + TICKET_LIFE_MS })
      .execute();
    return { available: true, url: socketAddress(services, ticket), renewAfterMs: RENEW_AFTER_MS };
  });

  api.get(SOCKET_PATH, { websocket: true, preValidation: redeemTicket }, (socket, request) => {
    const sub = ticketHolders.get(request);
    // The timer alone doesn't keep the process running, and it is cleared on close so that it
    // doesn't hold on to a dead socket for 16 minutes.
    const end = setTimeout(() => socket.terminate(), LONGEST_LIFE_MS).unref();
    socket.on('close', () => clearTimeout(end));
    if (sub) relay.accept(socket, sub);
    else socket.terminate();
  });

  // Clears away tickets that nobody redeemed. Redeeming checks the expiry itself, so it doesn't
  // depend on when this runs.
  services.every(TICKET_LIFE_MS, () =>
    db.deleteFrom('socket_ticket').where('expiresAt', '<=', clock()).execute(),
  );
}
