/*
 * Answers the requests of the sign-in page: the page itself, its style, script and fonts, and the
 * POST that signs a local account in. localIdentityFor is asked both when the page is rendered and
 * when the POST arrives, so a POST is checked even if the page was never opened. A false result
 * leaves the response untouched for the next handler, and refusals are thrown for the caller to
 * answer.
 */
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { createRequire } from 'node:module';
import { isLocalPage } from '../../http/origins';
import { badRequest, forbidden } from '../../http/refusal';
import type { Services } from '../../services';
import { listLocalAccounts, signInLocally } from './local-accounts';
import { GOOGLE_ORIGIN, renderSignInPage } from './markup';
import { readWayBack } from './way-back';

const MAX_BODY_BYTES = 2048;

const locate = createRequire(import.meta.url).resolve;
const font = (family: string, weight: number) => ({
  file: `@fontsource/${family}/files/${family}-latin-${weight}-normal.woff2`,
  type: 'font/woff2',
});
/**
 * The request path is only a key here and never becomes part of a file name.
 */
const FILES = new Map([
  ['/auth/page.css', { file: './page.css', type: 'text/css; charset=utf-8' }],
  ['/auth/page.js', { file: './page.js', type: 'text/javascript; charset=utf-8' }],
  ['/auth/title.woff2', font('cinzel', 600)],
  ['/auth/text.woff2', font('nunito', 400)],
  ['/auth/text-bold.woff2', font('nunito', 700)],
]);

const PAGE_POLICY = [
  `default-src 'self' ${GOOGLE_ORIGIN}/gsi/`,
  `style-src 'self' 'unsafe-inline' ${GOOGLE_ORIGIN}/gsi/`,
  `connect-src 'self' http://127.0.0.1:* ${GOOGLE_ORIGIN}/gsi/`,
  "img-src 'self' data: https:",
  "base-uri 'none'",
  "frame-ancestors 'none'",
].join('; ');

function send(response: ServerResponse, type: string, content: string | Buffer): true {
  response.writeHead(200, {
    'content-type': type,
    'cache-control': 'no-store',
    'content-security-policy': PAGE_POLICY,
    'x-content-type-options': 'nosniff',
  });
  response.end(content);
  return true;
}

/** By one of these, a proxy tells that it asks for somebody else. */
const FORWARDING_HEADER = /^(via|forwarded|x-forwarded(-.+)?|x-real-ip|(true|cf)-(client|connecting)-ip)$/;

/**
 * The local sign-in asks for no password. It answers this machine only: no foreign name that points at it, and nobody
 * who comes by way of a proxy on it.
 */
function localIdentityFor({ settings, outside }: Services, { socket, headers }: IncomingMessage) {
  const isFromHere =
    /^(::1$|(::ffff:)?127\.)/.test(socket.remoteAddress ?? '') && isLocalPage(`http://${headers.host}`);
  // Node gives header names in lower case, so the pattern needs no other spelling.
  const isForwarded =
    settings.proxyHops > 0 || Object.keys(headers).some((name) => FORWARDING_HEADER.test(name));
  return isFromHere && !isForwarded && !settings.googleClientId ? outside.localIdentity : undefined;
}

async function readJson(request: IncomingMessage): Promise<unknown> {
  // A missing or malformed length becomes NaN, for which the comparison is false, so the negation
  // refuses it too. 2048 passes and 2049 does not.
  if (!(Number(request.headers['content-length']) <= MAX_BODY_BYTES))
    throw badRequest('The body is too large.');
  try {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk);
    return JSON.parse(Buffer.concat(chunks).toString());
  } catch {
    throw badRequest('The body is not JSON.');
  }
}

/** Serves /auth.html and what it asks for; false for any other request. */
export async function answerSignIn(
  services: Services,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const { settings } = services;

  if (request.method === 'POST' && path === '/auth/local') {
    const identity = localIdentityFor(services, request);
    // Browsers name the sending page's origin here, so a POST from another site is refused, as is
    // one without an Origin.
    if (!identity || request.headers.origin !== `http://${request.headers.host}`) throw forbidden();
    const credential = await signInLocally(services, identity, await readJson(request));
    return send(response, 'application/json', JSON.stringify({ ok: true, credential }));
  }
  if (request.method !== 'GET' && request.method !== 'HEAD') return false;

  if (path === '/auth.html') {
    // For '/auth.html?lang=es' the slice leaves '?lang=es', and URLSearchParams skips the question
    // mark.
    const query = new URLSearchParams(request.url?.slice(path.length));
    const page = renderSignInPage({
      language: query.get('lang') ?? request.headers['accept-language'] ?? '',
      wayBack: readWayBack(query, settings.webOrigin),
      googleClientId: settings.googleClientId,
      local: localIdentityFor(services, request) && {
        accounts: await listLocalAccounts(services),
        administratorEmail: settings.administratorEmail,
      },
    });
    return send(response, 'text/html; charset=utf-8', page);
  }

  const asset = FILES.get(path);
  return asset !== undefined && send(response, asset.type, await readFile(locate(asset.file)));
}
