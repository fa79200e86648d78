/*
 * Carries DevTools commands and events over two streams. A command gets a number and waits in a
 * map until the reply with that number settles it; a message without a number is an event for the
 * listeners of its session and name. Sessions share the counter, the map and the streams, and
 * differ only in the id they send. When the input closes, waiting commands are rejected and later
 * ones fail at once.
 */
import type { Readable, Writable } from 'node:stream';

/** The events of the DevTools protocol that the shell listens to, with the fields it reads. */
interface DevtoolsEvents {
  'Fetch.requestPaused': { requestId: string; frameId: string; request: { url: string } };
  'Page.frameNavigated': { frame: { id: string; url: string } };
  'Page.frameResized': unknown;
  'Page.frameStartedLoading': { frameId: string };
  'Page.frameStoppedLoading': { frameId: string };
  'Page.windowOpen': { url: string };
  'Runtime.bindingCalled': { name: string; payload: string; executionContextId: number };
  'Runtime.executionContextCreated': {
    context: {
      id: number;
      uniqueId: string;
      origin: string;
      auxData?: { frameId?: string; isDefault?: boolean };
    };
  };
  'Target.targetCreated': { targetInfo: { targetId: string; type: string; url: string; openerId?: string } };
  'Target.targetDestroyed': { targetId: string };
}

/** Speaks to the browser as a whole, or to one of its pages. */
export interface DevtoolsSession {
  /**
   * Has no time limit: it settles on the reply or when the pipe closes.
   */
  send<Result = unknown>(method: string, params?: object): Promise<Result>;
  /** For commands that may come too late, when their page or request is gone. */
  tell(method: string, params?: object): void;
  on<Name extends keyof DevtoolsEvents>(event: Name, listener: (params: DevtoolsEvents[Name]) => void): void;
}

export interface DevtoolsPipe extends DevtoolsSession {
  attach(targetId: string): Promise<DevtoolsSession>;
}

/** Messages are JSON texts, each ended by a zero byte. */
export function connectDevtoolsPipe(output: Writable, input: Readable): DevtoolsPipe {
  const waiting = new Map<number, { resolve(result: never): void; reject(error: Error): void }>();
  const listeners = new Map<string, ((params: never) => void)[]>();
  let lastId = 0;
  let unfinished = '';
  let closed = false;

  function receive(text: string): void {
    // The browser's own events carry no session id, so their key starts with a space, as in `
    // Target.targetCreated`.
    const { id, error, result, method, params, sessionId = '' } = JSON.parse(text);
    // Numbers start at 1, so a missing `id` marks an event.
    if (error) waiting.get(id)?.reject(new Error(error.message));
    else if (id) waiting.get(id)?.resolve(result as never);
    else for (const listener of listeners.get(`${sessionId} ${method}`) ?? []) listener(params as never);
    waiting.delete(id);
  }

  // A chunk can end inside a message. After `{"id":1}\0{"id"` the first message is handled and
  // `{"id"` is kept; the next chunk, `:2}\0`, completes `{"id":2}` and leaves an empty rest.
  input.setEncoding('utf8').on('data', (chunk: string) => {
    const texts = chunk.split('\0');
    texts[0] = unfinished + texts[0];
    unfinished = texts.pop()!;
    texts.forEach(receive);
  });
  input.on('close', () => {
    closed = true;
    for (const { reject } of waiting.values()) reject(new Error('The browser has ended'));
    waiting.clear();
  });
  // A broken pipe also closes, which is where it is dealt with.
  for (const stream of [input, output]) stream.on('error', () => {});

  function session(sessionId?: string): DevtoolsSession {
    const send = <Result>(method: string, params: object = {}) =>
      new Promise<Result>((resolve, reject) => {
        // Thrown inside the promise, so it becomes a rejection. Without it the command would wait
        // for a reply that can't come.
        if (closed) throw new Error('The browser has ended');
        waiting.set(++lastId, { resolve, reject });
        // For the browser itself `sessionId` is undefined, and `JSON.stringify` leaves it out.
        output.write(`${JSON.stringify({ id: lastId, method, params, sessionId })}\0`);
      });
    return {
      send,
      tell: (method, params) => void send(method, params).catch(() => {}),
      on(event, listener) {
        const key = `${sessionId ?? ''} ${event}`;
        // A new array, so a listener added while an event is being handed out doesn't get that
        // event.
        listeners.set(key, [...(listeners.get(key) ?? []), listener]);
      },
    };
  }

  const browser = session();
  return {
    ...browser,
    async attach(targetId) {
      // `flatten` puts the page's messages on this same pipe, marked with the `sessionId` that
      // `receive` reads.
      const attached = await browser.send<{ sessionId: string }>('Target.attachToTarget', {
        targetId,
        flatten: true,
      });
      return session(attached.sessionId);
    },
  };
}
