/*
 * Runs `proxyApiRequest` against refusals, which reject before any fetch, and against a local
 * server that reports what reached it.
 */
import { buffer } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import { MAX_API_BODY_BYTES, proxyApiRequest } from './api-proxy';
import { serve } from './desktop.fixture';

const API = 'http://localhost:4';

// The second address begins with the text of `API` but has port 41, so a prefix check would let it
// in. In the last row each é takes two bytes in UTF-8: half the limit in characters fills it
// exactly, and the `!` is the byte too many.
it.each([
  ['/worlds', {}, 'Invalid API URL'],
  ['http://localhost:41/', {}, 'API origin not allowed'],
  [API, { method: 'patch' }, 'API method not allowed'],
  [API, { method: 'POST', body: `${'é'.repeat(MAX_API_BODY_BYTES / 2)}!` }, 'API request body too large'],
])('refuses request %#', async (address, options, message) => {
  await expect(proxyApiRequest(API, address, options)).rejects.toThrow(message);
});

it('sends the largest body, and only the allowed headers', async () => {
  const origin = await serve(async (request, response) => {
    const { authorization, cookie } = request.headers;
    response.end(JSON.stringify({ authorization, cookie, size: (await buffer(request)).length }));
  });
  // A view that leaves out the first and last byte of its buffer. Sending the whole buffer would
  // make `size` two too large.
  const body = new Uint8Array(MAX_API_BODY_BYTES + 2).subarray(1, -1);
  const answer = await proxyApiRequest(origin, origin, {
    method: 'put',
    headers: { Authorization: 'a', Cookie: 'c' },
    body,
  });
  // `JSON.stringify` leaves out an undefined `cookie`, so its absence here shows that the header
  // never arrived.
  expect(await new Response(answer.body).json()).toEqual({ authorization: 'a', size: MAX_API_BODY_BYTES });
});

it('follows no redirect', async () => {
  // `/b` would answer 200, so following the redirect would fail this test.
  const origin = await serve(({ url }, response) =>
    response.writeHead(url === '/' ? 302 : 200, { location: '/b' }).end(),
  );
  await expect(proxyApiRequest(origin, origin, {})).rejects.toThrow();
});
