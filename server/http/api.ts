import cors from '@fastify/cors';
import rateLimit from '@fastify/rate-limit';
import fastify, { type FastifyError, type FastifyInstance, type FastifyRequest } from 'fastify';
import type { Services } from '../services';
import { isAllowedOrigin } from './origins';
import { badRequest, notFound, Refusal, tryAgain } from './refusal';

declare module 'fastify' {
  interface FastifyContextConfig {
    /** Passing refusals (401, 429, 5xx) come without a body, which tells the client to keep what it sent. */
    silentWhenPassing?: boolean;
    /** Turns away whoever may not send a large body here, before it is read. Else every player may. */
    admit?(request: FastifyRequest): Promise<unknown>;
  }
}

export const KIB = 1024;
export const MIB = 1024 * KIB;
const USUAL_BODY_BYTES = 256 * KIB;
/** For one address, on a route that anybody may write to. */
export const ANONYMOUS_WRITE_LIMIT = { max: 60, timeWindow: 60_000 };
/** Deeper than any record of the game, and far from overflowing the stack of whoever walks it. */
const MAX_JSON_DEPTH = 32;

function isTooDeep(value: unknown, levelsLeft = MAX_JSON_DEPTH): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levelsLeft === 0 || Object.values(value).some((member) => isTooDeep(member, levelsLeft - 1));
}

function asRefusal(error: FastifyError | Refusal): Refusal | undefined {
  if (error instanceof Refusal) return error;
  const status = error.statusCode ?? 500;
  if (status === 413) return new Refusal(413, 'TOO_LARGE', 'The request is too large.');
  return status < 500 ? new Refusal(status, 'BAD_REQUEST', 'The request cannot be read.') : undefined;
}

const refusalBody = ({ code, message, details }: Refusal) => ({
  ...details,
  ok: false,
  code,
  error: message,
});

/** The API without its routes: what holds for every request and every answer. */
export async function createApi({ settings, log, callers }: Services): Promise<FastifyInstance> {
  const api = fastify({
    bodyLimit: USUAL_BODY_BYTES,
    trustProxy: (_address, hop) => hop < settings.proxyHops,
    forceCloseConnections: true,
    return503OnClosing: false,
    requestTimeout: 120_000,
    routerOptions: { maxParamLength: 300 },
    // A path that can't be decoded is turned away before any hook has run.
    frameworkErrors(_error, { headers: { origin } }, reply) {
      if (origin && isAllowedOrigin(settings, origin))
        reply.raw.setHeader('access-control-allow-origin', origin);
      reply.raw.writeHead(400, {
        'content-type': 'application/json',
        'cache-control': 'no-store',
        vary: 'Origin',
      });
      reply.raw.end(JSON.stringify(refusalBody(badRequest('The address cannot be read.'))));
    },
  });

  api.addHook('onRequest', (request, reply, done) => {
    reply.header('cache-control', 'no-store').header('x-content-type-options', 'nosniff');
    if (request.headers['access-control-request-private-network']) {
      reply.header('access-control-allow-private-network', 'true');
    }
    done();
  });
  await api.register(cors, {
    origin: (origin, answer) => answer(null, origin !== undefined && isAllowedOrigin(settings, origin)),
    methods: ['GET', 'POST', 'PUT', 'DELETE', 'OPTIONS'],
    allowedHeaders: ['accept', 'content-type', 'authorization', 'x-user-email'],
    strictPreflight: false,
    maxAge: 7200,
  });
  // Never 429: a client takes that as "lost" where 503 means "later".
  await api.register(rateLimit, { global: false, errorResponseBuilder: tryAgain });

  // A body is read before its route asks who sent it, and only those whom the route serves shall make us hold megabytes.
  api.addHook('preParsing', async (request) => {
    const { bodyLimit, config } = request.routeOptions;
    if (bodyLimit > USUAL_BODY_BYTES) await (config.admit ?? callers.player)(request);
  });

  const parseJson = api.getDefaultJsonParser('error', 'error');
  api.addContentTypeParser<string>('application/json', { parseAs: 'string' }, (request, body, done) => {
    if (body === '') return done(null, undefined);
    parseJson(request, body, (error, value) =>
      done(error ?? (isTooDeep(value) ? badRequest('The body is nested too deeply.') : null), value),
    );
  });

  api.setNotFoundHandler((_request, reply) => reply.code(404).send(refusalBody(notFound())));
  api.setErrorHandler<FastifyError | Refusal>((error, request, reply) => {
    const known = asRefusal(error);
    if (!known) log.error(error, `${request.method} ${request.routeOptions.url} failed`);
    const refusal = known ?? new Refusal(500, 'INTERNAL_ERROR', 'Something went wrong in the service.');
    const isPassing = refusal.status === 401 || refusal.status === 429 || refusal.status >= 500;
    const isSilent = isPassing && request.routeOptions.config.silentWhenPassing;
    return reply.code(refusal.status).send(isSilent ? undefined : refusalBody(refusal));
  });
  return api;
}
