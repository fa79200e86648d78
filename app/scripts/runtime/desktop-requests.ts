/*
 * Replaces `window.fetch` with a function that sorts requests by origin: those for the API go to
 * the desktop's `apiFetch`, the rest to the function that was there before. A request for the API
 * is first reduced to a plain method, headers and body, and the plain answer is then made into a
 * Response. Without a desktop `apiFetch` nothing is replaced, and the release does nothing.
 */
import type { RuntimeEnvironment } from './runtime-environment-types';

export interface ProxiedRequest {
  method: string;
  headers: Record<string, string>;
  body?: string | ArrayBuffer;
}

export interface ProxiedAnswer {
  status: number;
  statusText: string;
  headers: Record<string, string>;
  body?: ArrayBuffer;
}

/** A response of these statuses can't be made with a body, not even an empty one. */
const BODYLESS_STATUSES = [204, 205, 304];

async function portableBody(body: BodyInit | null | undefined): Promise<ProxiedRequest['body']> {
  if (body === null || body === undefined) return undefined;
  if (typeof body === 'string' || body instanceof ArrayBuffer) return body;
  // A view may cover a part of a larger buffer. The `slice` copies just its own bytes;
  // `body.buffer` alone would send the neighbours too.
  if (ArrayBuffer.isView(body))
    return new Uint8Array(body.buffer, body.byteOffset, body.byteLength).slice().buffer;
  if (body instanceof Blob) return body.arrayBuffer();
  if (body instanceof URLSearchParams) return body.toString();
  throw new TypeError('Unsupported desktop API request body');
}

async function portableRequest(request: Request | null, options: RequestInit): Promise<ProxiedRequest> {
  // Headers yields its names in lower case, so equal names collide whatever their spelling, and
  // the options, spread last, win.
  const headers = {
    ...Object.fromEntries(request?.headers ?? []),
    ...Object.fromEntries(new Headers(options.headers)),
  };
  const hasOwnBody = request && !['GET', 'HEAD'].includes(request.method);
  // The clone is read so that the caller's request keeps its body unread. A GET or HEAD is passed
  // over, as it would yield an empty buffer instead of no body.
  const body = options.body ?? (hasOwnBody ? await request.clone().arrayBuffer() : null);
  const method = (options.method || request?.method || 'GET').toUpperCase();
  return { method, headers, body: await portableBody(body) };
}

/**
 * In the desktop game, sends the page's requests for the backend through the main process.
 * Only method, headers and body go along: an abort signal doesn't. Returns the release.
 */
export function installDesktopApiFetchBridge({
  window,
  location,
  apiOrigin,
}: Pick<RuntimeEnvironment, 'window' | 'location'> & { apiOrigin: string }): () => void {
  const ownFetch = window.fetch;
  const apiFetch = window.QuorravelDesktop?.apiFetch;
  if (typeof apiFetch !== 'function') return () => {};

  const proxiedFetch: RuntimeEnvironment['fetch'] = async (...args) => {
    const [target, options] = args;
    const request = target instanceof Request ? target : null;
    const url = new URL(request?.url ?? String(target), location.href);
    // The comparison is exact, so `apiOrigin` must be a bare origin without a path or a closing
    // slash. The browser's `fetch` needs the window as its `this`.
    if (url.origin !== apiOrigin) return ownFetch.apply(window, args);
    // The request is made portable before `apiFetch` is called, so an unsupported body rejects
    // with nothing sent.
    const { body, ...head } = await apiFetch(url.href, await portableRequest(request, options ?? {}));
    return new Response(BODYLESS_STATUSES.includes(head.status) ? null : body, head);
  };

  window.fetch = proxiedFetch;
  return () => {
    // If another function has been put over this one since, restoring would throw that one away.
    if (window.fetch === proxiedFetch) window.fetch = ownFetch;
  };
}
