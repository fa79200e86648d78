import pg from 'pg';
import type { Logger } from 'pino';

/** A notification holds less than 8000 bytes. */
const CHUNK_CHARACTERS = 7800;
const RECONNECT_MS = 1000;
const SHARED_CHANNEL = 'quorravel_all';

export interface LinkListener {
  onText(text: string, fromProcess: string): void;
  /** From here on texts may have been lost, in both directions. */
  onBroken(): void;
  onRestored(): void;
}

/** Carries texts between the processes on one PostgreSQL, in the order in which each one sent them. */
export interface NotifyLink {
  /** To one process, or to all others. */
  send(text: string, toProcess?: string): void;
  close(): Promise<void>;
}

const channelOf = (processId?: string): string => (processId ? `quorravel_${processId}` : SHARED_CHANNEL);

export async function openNotifyLink(
  connectionString: string,
  processId: string,
  listener: LinkListener,
  log: Logger,
): Promise<NotifyLink> {
  let client: pg.Client | undefined;
  let closed = false;
  let retry: NodeJS.Timeout | undefined;
  let outbox: [channel: string, chunk: string][] = [];
  let sending = false;
  let sentTexts = 0;
  /** The chunks of a text are sent in one statement, so no other text's come between them. */
  let received = '';

  function receive({ payload = '' }: pg.Notification): void {
    const [fromProcess, , index, count, chunk] = payload.split(':');
    if (fromProcess === processId || chunk === undefined) return;
    received = index === '1' ? chunk : received + chunk;
    if (index === count) listener.onText(Buffer.from(received, 'base64').toString(), fromProcess);
  }

  function lose(broken: pg.Client, error?: unknown): void {
    if (client !== broken) return;
    log.warn(error, 'The link to the other processes broke');
    client = undefined;
    outbox = [];
    broken.end().catch(() => {});
    listener.onBroken();
    reconnectSoon();
  }

  function reconnectSoon(): void {
    if (closed) return;
    retry = setTimeout(
      () => connect().then(() => closed || listener.onRestored(), reconnectSoon),
      RECONNECT_MS,
    );
  }

  async function connect(): Promise<void> {
    const opened = new pg.Client({
      connectionString,
      application_name: 'quorravel-link',
      keepAlive: true,
      connectionTimeoutMillis: 5000,
      query_timeout: 5000,
    });
    opened.on('error', (error) => lose(opened, error));
    opened.on('end', () => lose(opened));
    opened.on('notification', receive);
    try {
      await opened.connect();
      // Notifications don't outlive a crash anyway, so their commits needn't wait for the disk.
      await opened.query(
        `set synchronous_commit = off; listen ${SHARED_CHANNEL}; listen ${channelOf(processId)}`,
      );
      if (!closed) client = opened;
    } finally {
      if (client !== opened) await opened.end();
    }
  }

  async function drain(): Promise<void> {
    sending = true;
    while (client && outbox.length > 0) {
      const [used, batch] = [client, outbox];
      outbox = [];
      await used
        .query(
          'select pg_notify(channel, chunk) from unnest($1::text[], $2::text[]) as batch (channel, chunk)',
          [batch.map(([channel]) => channel), batch.map(([, chunk]) => chunk)],
        )
        .catch((error) => lose(used, error));
    }
    sending = false;
  }

  await connect();
  return {
    send(text, toProcess) {
      if (!client) return;
      const encoded = Buffer.from(text).toString('base64');
      const count = Math.ceil(encoded.length / CHUNK_CHARACTERS);
      // Numbered also because PostgreSQL folds equal notifications of one transaction into one.
      sentTexts += 1;
      for (let index = 1; index <= count; index += 1) {
        const chunk = encoded.slice((index - 1) * CHUNK_CHARACTERS, index * CHUNK_CHARACTERS);
        outbox.push([channelOf(toProcess), `${processId}:${sentTexts}:${index}:${count}:${chunk}`]);
      }
      if (!sending) void drain();
    },
    async close() {
      closed = true;
      clearTimeout(retry);
      const open = client;
      client = undefined;
      await open?.end();
    },
  };
}
