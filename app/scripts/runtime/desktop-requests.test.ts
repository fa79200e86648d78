/*
 * Installs the bridge on a fake window and checks which requests reach the fake `apiFetch`, in
 * what shape, and how its answers come back as a Response. Each test calls `install` for fresh
 * fakes, so recorded calls don't mix. The two fakes answer different texts, 'own' and 'proxied',
 * and that text tells which way a request took.
 */
import { expect, it, vi } from 'vitest';
import { installDesktopApiFetchBridge, type ProxiedRequest } from './desktop-requests';
import type { RuntimeWindow } from './runtime-environment-types';

const API = 'https://api.example';

/**
 * The bridge is in place by the time this returns, so `window.fetch` is already the proxying one;
 * `ownFetch` remains at hand for comparison.
 */
function install(status = 200) {
  const ownFetch = vi.fn(async () => new Response('own'));
  const apiFetch = vi.fn(async (_address: string, _request: ProxiedRequest) => ({
    status,
    statusText: 'Fine',
    headers: { etag: 'a' },
    body: new TextEncoder().encode('proxied').buffer,
  }));
  const window = { fetch: ownFetch, QuorravelDesktop: { apiFetch } } as unknown as RuntimeWindow;
  const location = { href: 'https://app.quorravel.invalid/' } as Location;
  return {
    window,
    ownFetch,
    apiFetch,
    release: installDesktopApiFetchBridge({ window, location, apiOrigin: API }),
  };
}

it('proxies only what is for the backend', async () => {
  const { window } = install();
  expect(await (await window.fetch('data/campaign.json')).text()).toBe('own');
  const answer = await window.fetch(`${API}/worlds`);
  expect([await answer.text(), answer.statusText, answer.headers.get('etag')]).toEqual([
    'proxied',
    'Fine',
    'a',
  ]);
});

it('lays the options over a request object', async () => {
  const { window, apiFetch } = install();
  const request = new Request(`${API}/a`, {
    method: 'POST',
    headers: { Accept: 'x', Authorization: 'old' },
    body: 'ab',
  });
  // Header names meet in lower case, so the new `authorization` replaces the request's
  // `Authorization` while `accept` stays. The options bring no body, so the request's own 'ab' has
  // to go along.
  await window.fetch(request, { method: 'put', headers: { authorization: 'new' } });
  const [, sent] = apiFetch.mock.calls[0];
  expect(sent).toMatchObject({ method: 'PUT', headers: { accept: 'x', authorization: 'new' } });
  expect(await new Response(sent.body).text()).toBe('ab');
});

// The view covers bytes 1 to 3 of '-a=1-', so a dash in the result would mean that its whole
// buffer was sent.
it.each([
  [new TextEncoder().encode('-a=1-').subarray(1, 4)],
  [new Blob(['a=1'])],
  [new URLSearchParams({ a: '1' })],
])('carries the body %o', async (body) => {
  const { window, apiFetch } = install();
  await window.fetch(API, { method: 'POST', body });
  expect(await new Response(apiFetch.mock.calls[0][1].body).text()).toBe('a=1');
});

it('refuses form data before anything is sent', async () => {
  const { window, apiFetch } = install();
  await expect(window.fetch(API, { method: 'POST', body: new FormData() })).rejects.toThrow(
    /^Unsupported desktop/,
  );
  expect(apiFetch).not.toHaveBeenCalled();
});

// The fake sends bytes with these statuses too, and the Response constructor throws if it is given
// them.
it.each([204, 205, 304])('answers %i without a body', async (status) => {
  expect(await install(status).window.fetch(API)).toMatchObject({ status, body: null });
});

it('takes back only its own function', () => {
  const { window, ownFetch, release } = install();
  release();
  expect(window.fetch).toBe(ownFetch);
  // After someone else has replaced `fetch`, a second release must leave that function standing.
  const later = vi.fn();
  window.fetch = later;
  release();
  expect(window.fetch).toBe(later);
});
