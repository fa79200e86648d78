import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

/** A hint as one player's game announces it to the other's. */
export type HelperAnnouncement = Readonly<Record<string, unknown>>;

/** Holds what the partner did to hints until this player's game gets there. */
export interface CoopHelperMailbox {
  reset(): void;
  /** False for a hint that waits already, and when too many do. */
  queueOpen(key: string, helper: HelperAnnouncement): boolean;
  /** Opens the oldest hint that waits, once the present work is done. False when a hint is on screen. */
  drain(enabled: boolean, activeKey: string, open: (helper: HelperAnnouncement) => unknown): boolean;
  /** The partner has closed a hint that hasn't opened here. */
  rememberClose(key: string): void;
  /** Closes a hint that has just opened if the partner is done with it. */
  notifyOpened(key: string, close: (key: string) => unknown): boolean;
}

const MAX_WAITING = 8;

export function createCoopHelperMailbox({
  enqueueMicrotask,
}: Pick<RuntimeEnvironment, 'enqueueMicrotask'>): CoopHelperMailbox {
  const opens = new Map<string, HelperAnnouncement>();
  const closes = new Set<string>();
  let generation = 0;

  /** Not if the match has ended by then. */
  function afterThis(work: () => unknown): void {
    const started = generation;
    enqueueMicrotask(() => {
      if (generation === started) work();
    });
  }

  return {
    reset() {
      generation += 1;
      opens.clear();
      closes.clear();
    },
    queueOpen(key, helper) {
      if (opens.has(key) || opens.size >= MAX_WAITING) return false;
      opens.set(key, helper);
      return true;
    },
    drain(enabled, activeKey, open) {
      const [oldest] = opens;
      if (!enabled || activeKey || !oldest) return false;
      const [key, helper] = oldest;
      opens.delete(key);
      afterThis(() => open(helper));
      return true;
    },
    rememberClose: (key) => void closes.add(key),
    notifyOpened(key, close) {
      if (!closes.delete(key)) return false;
      afterThis(() => close(key));
      return true;
    },
  };
}
