/*
 * Turns a DevTools session into a page that the main process can load, push values to and answer.
 * A call from the page arrives as a binding event, is decoded and given to `onRequest`, and its
 * answer goes back as a custom event dispatched inside the page. Browser events keep the shared
 * state current: the context that may speak, its address and the steps that wait for a load. The
 * link script reaches only documents created after the setup, so `load` comes after linking.
 */
import { randomUUID } from 'node:crypto';
import { isRecord, messageOf } from '../helpers';
import { APP_URL } from '../settings';
import type { DevtoolsPipe, DevtoolsSession } from './devtools-pipe';
import { decodeFromPage, encodeForPage, linkedSource } from './page-link';
import type { PageOptions, ShellPage } from './shell';

export const BLOCKING_ADDRESS = `${APP_URL}.shell/ask/`;
const BINDING = 'quorravelShellCall';

export interface ChromiumPage extends ShellPage {
  /** The text that answers a blocking request. */
  answerBlocking(channel: string): Promise<string>;
}

interface ChromiumPageDeps extends Pick<PageOptions, 'onRequest'> {
  browser: DevtoolsPipe;
  session: DevtoolsSession;
  /** Also the id of the page's top frame. */
  targetId: string;
  origin: string;
  scripts: string[];
}

/** Links a page of the browser to the main process. Only its top frame is heard, and only on `origin`. */
export async function linkChromiumPage(deps: ChromiumPageDeps): Promise<ChromiumPage> {
  const { browser, session, targetId, origin } = deps;
  const event = randomUUID();
  let top: { id: number; uniqueId: string } | null = null;
  let address = '';
  // Null while nothing loads; a list, even an empty one, means that a load is under way.
  let afterLoading: (() => void)[] | null = null;
  let destroyed = false;

  function deliver(context: typeof top, text: string): void {
    if (!context) return;
    // The text is JSON already and is encoded once more to become a string literal: `{"id":1}` is
    // sent as `"{\"id\":1}"`.
    session.tell('Runtime.evaluate', {
      uniqueContextId: context.uniqueId,
      expression: `dispatchEvent(new CustomEvent('${event}', { detail: ${JSON.stringify(text)} }))`,
    });
  }

  async function answer(id: unknown, channel: string, args: unknown[]): Promise<string> {
    try {
      // Encoding stands inside the `try` too, so a value that can't be serialised rejects the
      // page's promise instead of leaving it waiting.
      return encodeForPage({ id, value: await deps.onRequest({ page, address }, channel, args) });
    } catch (error) {
      return encodeForPage({ id, error: messageOf(error) });
    }
  }

  // The answer goes to the context that asked, not to the current `top`. Each document counts its
  // requests from 1, so after a navigation a late answer could settle the wrong one.
  async function receive(context: typeof top, payload: string): Promise<void> {
    const request = decodeFromPage(payload);
    if (!isRecord(request) || !Array.isArray(request.args)) return;
    deliver(context, await answer(request.id, String(request.channel), request.args));
  }

  const page: ChromiumPage = {
    async load(url) {
      // Set before the command is sent, so a step given to `whenLoaded` straight afterwards waits
      // for this load.
      afterLoading ??= [];
      const { errorText } = await session.send<{ errorText?: string }>('Page.navigate', { url });
      if (errorText) throw new Error(errorText);
    },
    whenLoaded: (step) => void (afterLoading ? afterLoading.push(step) : step()),
    push: (channel, value) => deliver(top, encodeForPage({ channel, value })),
    answerBlocking: (channel) => answer(null, channel, []),
    isDestroyed: () => destroyed,
    destroy: () => browser.send('Target.closeTarget', { targetId }),
  };

  session.on('Runtime.executionContextCreated', ({ context }) => {
    if (context.auxData?.frameId !== targetId || !context.auxData.isDefault) return;
    top = context.origin === origin ? context : null;
  });
  session.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
    if (name === BINDING && executionContextId === top?.id) receive(top, payload).catch(() => {});
  });
  session.on('Page.frameNavigated', ({ frame }) => {
    if (frame.id === targetId) address = frame.url;
  });
  session.on('Page.frameStartedLoading', ({ frameId }) => {
    if (frameId === targetId) afterLoading ??= [];
  });
  session.on('Page.frameStoppedLoading', ({ frameId }) => {
    if (frameId !== targetId) return;
    const steps = afterLoading ?? [];
    // Cleared before the steps run, so a step that calls `whenLoaded` has its own step run at
    // once.
    afterLoading = null;
    for (const step of steps) step();
  });
  browser.on('Target.targetDestroyed', (gone) => {
    destroyed ||= gone.targetId === targetId;
  });

  const names = { binding: BINDING, event, blockingAddress: BLOCKING_ADDRESS, origin };
  // The listeners are in place by now because `Runtime.enable` also reports contexts that already
  // exist.
  await Promise.all([
    session.send('Page.enable'),
    session.send('Runtime.enable'),
    session.send('Runtime.addBinding', { name: BINDING }),
    session.send('Page.addScriptToEvaluateOnNewDocument', { source: linkedSource(names, deps.scripts) }),
  ]);
  return page;
}
