/*
 * Passes a page's request on to the backend and hands the answer back as plain data. Address and
 * options arrive as unknown values, so origin, method and body size are checked first, and a
 * failed check throws before anything is sent. Headers off the list are dropped without an error.
 */
import type { ProxiedAnswer } from '../scripts/runtime/desktop-requests';
import { isRecord, parseAddress } from './helpers';

const METHODS = new Set(['GET', 'POST', 'PUT', 'DELETE', 'OPTIONS']);
const HEADERS = new Set(['accept', 'content-type', 'authorization', 'x-user-email']);
export const MAX_API_BODY_BYTES = 25 * 1024 * 1024;

/**
 * Names are lowercased before the lookup, so `Authorization` passes as `authorization`. Anything
 * but a record gives no headers.
 */
function allowedHeaders(given: unknown): Record<string, string> {
  const entries = Object.entries(isRecord(given) ? given : {});
  return Object.fromEntries(
    entries.map(([name, value]) => [name.toLowerCase(), String(value)]).filter(([name]) => HEADERS.has(name)),
  );
}

/**
 * A value that is neither text nor binary counts as no body.
 */
function bodyOf(given: unknown): string | Uint8Array<ArrayBuffer> | undefined {
  if (typeof given === 'string') return given;
  if (given instanceof ArrayBuffer) return new Uint8Array(given);
  if (!ArrayBuffer.isView(given)) return undefined;
  // Takes the bytes of the view alone, not its whole buffer, and `slice` copies them into a buffer
  // of their own.
  return new Uint8Array(given.buffer, given.byteOffset, given.byteLength).slice();
}

/** Makes a request of the page, if it is one for the backend and of a kind that the backend takes. */
export async function proxyApiRequest(
  apiOrigin: string,
  address: unknown,
  options: unknown,
): Promise<ProxiedAnswer> {
  const url = parseAddress(String(address));
  if (!url) throw new Error('Invalid API URL');
  // `url.origin` has no path or trailing slash, so `apiOrigin` must have none either.
  if (url.origin !== apiOrigin) throw new Error('API origin not allowed');
  const given = isRecord(options) ? options : {};
  const method = String(given.method || 'GET').toUpperCase();
  if (!METHODS.has(method)) throw new Error('API method not allowed');
  const body = bodyOf(given.body);
  // Counts bytes, not characters. A body given with GET is measured too, though it isn't sent.
  if (Buffer.byteLength(body ?? '') > MAX_API_BODY_BYTES) throw new Error('API request body too large');

  // `fetch` throws on a GET with a body, so it is left out there. A redirect rejects, since it
  // could lead away from the origin checked above.
  const answer = await fetch(url, {
    method,
    headers: allowedHeaders(given.headers),
    body: method === 'GET' ? undefined : body,
    redirect: 'error',
  });
  return {
    status: answer.status,
    statusText: answer.statusText,
    headers: Object.fromEntries(answer.headers),
    body: await answer.arrayBuffer(),
  };
}
