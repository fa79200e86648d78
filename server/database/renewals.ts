import { setImmediate } from 'node:timers/promises';

const ROWS_A_STATEMENT = 250;

export interface Renewals<Key> {
  note(key: Key, now: number): void;
  flush(): Promise<void>;
}

/**
 * Collects the renewals of leases and writes them together. One commit for each heartbeat would keep the
 * process waiting for the disk, and a renewal that dies with the process is made good by the next one.
 */
export function createRenewals<Key>(
  precisionMs: number,
  write: (keys: Key[], time: number) => Promise<unknown>,
): Renewals<Key> {
  let keysByTime = new Map<number, Key[]>();
  return {
    note(key, now) {
      const time = now - (now % precisionMs);
      const keys = keysByTime.get(time);
      if (keys) keys.push(key);
      else keysByTime.set(time, [key]);
    },
    async flush() {
      const noted = keysByTime;
      keysByTime = new Map();
      for (const [time, keys] of noted) {
        for (let from = 0; from < keys.length; from += ROWS_A_STATEMENT) {
          await write(keys.slice(from, from + ROWS_A_STATEMENT), time);
          await setImmediate();
        }
      }
    },
  };
}
