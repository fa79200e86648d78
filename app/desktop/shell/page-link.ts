// Both ends of the line between a page script and the main process.
import { isRecord } from '../helpers';
import type { PageLink } from './shell';

export interface LinkNames {
  /** The function that Chromium puts on the window; its text reaches the main process. */
  binding: string;
  /** The event that brings a text from the main process. */
  event: string;
  /** Followed by a channel, the address of a blocking request. */
  blockingAddress: string;
  /** Pages of another origin get no link. */
  origin: string;
}

export const encodeForPage = (message: unknown): string =>
  JSON.stringify(message, (_key, value) =>
    value instanceof ArrayBuffer ? { $bytes: Buffer.from(value).toString('base64') } : value,
  );

export const decodeFromPage = (text: string): unknown =>
  JSON.parse(text, (_key, value) =>
    isRecord(value) && typeof value.$bytes === 'string' ? Buffer.from(value.$bytes, 'base64') : value,
  );

/** Runs in every frame, as its source text. */
function openLink(names: LinkNames, scripts: ((link: PageLink) => void)[]): void {
  const post: (text: string) => void = Reflect.get(window, names.binding);
  Reflect.deleteProperty(window, names.binding);
  if (window !== window.top || location.origin !== names.origin) return;

  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  const listeners = new Set<{ channel: string; listener(value: unknown): void }>();
  let lastId = 0;

  function packBytes(_key: string, value: unknown): unknown {
    const view = value instanceof ArrayBuffer ? new Uint8Array(value) : value;
    if (!ArrayBuffer.isView(view)) return value;
    const bytes = new Uint8Array(view.buffer, view.byteOffset, view.byteLength);
    let text = '';
    for (let at = 0; at < bytes.length; at += 8192) {
      text += Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + 8192));
    }
    return { $bytes: btoa(text) };
  }

  function unpackBytes(_key: string, value: { $bytes?: unknown } | null): unknown {
    if (typeof value?.$bytes !== 'string') return value;
    const text = atob(value.$bytes);
    const bytes = new Uint8Array(text.length);
    for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
    return bytes.buffer;
  }

  addEventListener(names.event, (event) => {
    const { id, channel, value, error } = JSON.parse((event as CustomEvent<string>).detail, unpackBytes);
    if (error === undefined) waiting.get(id)?.resolve(value);
    else waiting.get(id)?.reject(new Error(error));
    waiting.delete(id);
    for (const entry of [...listeners]) {
      try {
        if (entry.channel === channel) entry.listener(value);
      } catch (failure) {
        reportError(failure);
      }
    }
  });

  const link: PageLink = {
    invoke: (channel, ...args) =>
      new Promise((resolve, reject) => {
        post(JSON.stringify({ id: ++lastId, channel, args }, packBytes));
        waiting.set(lastId, { resolve, reject });
      }),
    invokeBlocking(channel) {
      const request = new XMLHttpRequest();
      request.open('GET', names.blockingAddress + channel, false);
      request.send();
      const { value, error } = JSON.parse(request.responseText, unpackBytes);
      if (error !== undefined) throw new Error(error);
      return value;
    },
    on(channel, listener) {
      const entry = { channel, listener };
      listeners.add(entry);
      return () => void listeners.delete(entry);
    },
  };
  for (const script of scripts) script(link);
}

/** The TypeScript loader wraps inner functions in calls of `__name`, which the page doesn't have. */
export const linkedSource = (names: LinkNames, scripts: string[]): string =>
  `{ const __name = (target) => target; (${openLink})(${JSON.stringify(names)}, [${scripts.join(', ')}]); }`;
