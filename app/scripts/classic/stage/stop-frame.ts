import { type FrameMessage, postClassicMessage, readClassicMessage } from '../frame-messages';

const STOP_LIMIT_MS = 2500;

/** Asks the frame to end its run. Settles when the frame may be destroyed, or has had its time. */
export function stopClassicFrame(window: Window, frame: HTMLIFrameElement, token: string): Promise<void> {
  const page = frame.contentWindow;
  // A page of the browser's own has no run, and would never answer.
  if (!page || !frame.contentDocument) return Promise.resolve();
  return new Promise((done) => {
    function finish(): void {
      window.removeEventListener('message', onMessage);
      window.clearTimeout(timer);
      done();
    }

    function onMessage(event: MessageEvent): void {
      const message = readClassicMessage<FrameMessage>(window, page, event);
      if (message?.token !== token) return;
      if (message.type === 'quorravel-classic-disposable' || message.type === 'quorravel-classic-stopped')
        finish();
    }

    const timer = window.setTimeout(finish, STOP_LIMIT_MS);
    window.addEventListener('message', onMessage);
    postClassicMessage(page, token, { type: 'quorravel-classic-stop' });
  });
}
