/*
 * Opens a WebSocket and watches whether the other side still answers. Opening and each ping start
 * the same watchdog, which the owner must stop by calling `answered` when it recognizes a pong,
 * since messages are passed on unparsed. A close, an error, a failed ping or a missed deadline all
 * end in `lose`, which cleans up before it tells the owner.
 */
import type { ClientMessage } from '../../../rules/wire/socket';
import type {
  RuntimeEnvironment,
  RuntimeWindow,
  TimerHandle,
} from '../../../runtime/runtime-environment-types';

/** For the socket to open, and for a pong. */
export const ANSWER_LIMIT_MS = 15_000;
const HEARTBEAT_MS = 40_000;
const SOCKET_OPEN = 1;

export interface SocketLineDeps {
  environment: Pick<
    RuntimeEnvironment,
    'startTimeout' | 'cancelTimeout' | 'startInterval' | 'cancelInterval'
  > & {
    window: Pick<RuntimeWindow, 'WebSocket'>;
  };
  address: string;
  onMessage(data: unknown): void;
  /** It closed, failed or fell silent. Told once, and never after `hangUp`. */
  onLost(): void;
}

/** One socket, which pings for as long as it is open. */
export interface SocketLine {
  isOpen(): boolean;
  /** False when it wasn't sent. */
  write(message: ClientMessage): boolean;
  /** A pong has come. */
  answered(): void;
  hangUp(): void;
}

export function openSocketLine({ environment, address, onMessage, onLost }: SocketLineDeps): SocketLine {
  const socket = new environment.window.WebSocket(address);
  let heartbeat: TimerHandle | null = null;
  let watchdog: TimerHandle | null = null;

  const isOpen = () => socket.readyState === SOCKET_OPEN;

  function write(message: ClientMessage): boolean {
    if (!isOpen()) return false;
    try {
      socket.send(JSON.stringify(message));
      return true;
    } catch {
      return false;
    }
  }

  function hangUp(): void {
    environment.cancelInterval(heartbeat);
    environment.cancelTimeout(watchdog);
    // The handlers go before `close`, or the close event would reach `lose` and report a line that
    // was hung up on purpose.
    socket.onopen = socket.onmessage = socket.onclose = socket.onerror = null;
    socket.close();
  }

  function lose(): void {
    hangUp();
    onLost();
  }

  function expectAnswer(): void {
    // Only one deadline runs at a time; a new ping replaces the one before.
    environment.cancelTimeout(watchdog);
    watchdog = environment.startTimeout(lose, ANSWER_LIMIT_MS);
  }

  function ping(): void {
    if (write({ action: 'ping' })) expectAnswer();
    else lose();
  }

  // Started before the socket opens, so a connection attempt that hangs is given up too.
  expectAnswer();
  socket.onopen = () => {
    heartbeat = environment.startInterval(ping, HEARTBEAT_MS);
    // The interval first fires after 40 s, so this ping gets the early pong. Later, silence is
    // noticed 15 s after a ping.
    ping();
  };
  socket.onmessage = ({ data }) => onMessage(data);
  socket.onclose = socket.onerror = lose;

  return { isOpen, write, answered: () => environment.cancelTimeout(watchdog), hangUp };
}
