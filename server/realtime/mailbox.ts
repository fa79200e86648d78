import { MIB } from '../http/api';
import type { Clock } from '../services';

/** Longer than a client without a socket waits before it forfeits. */
const KEPT_MS = 10_000;

/**
 * What found its player without a socket. After a restart some are back before others, and nobody says anything
 * twice: two partners whose dialog lost a word would wait for each other for ever.
 */
export interface Mailbox {
  keep(sub: string, text: string): void;
  /** Empties the player's part, oldest first. */
  collect(sub: string): string[];
  clearOld(): void;
}

export function createMailbox(clock: Clock): Mailbox {
  const letters = new Map<string, { texts: string[]; length: number; since: number }>();
  const isOld = ({ since }: { since: number }) => clock() >= since + KEPT_MS;

  return {
    keep(sub, text) {
      const held = letters.get(sub);
      const player = held && !isOld(held) ? held : { texts: [], length: 0, since: clock() };
      if (player.length + text.length > MIB) return;
      player.texts.push(text);
      player.length += text.length;
      letters.set(sub, player);
    },
    collect(sub) {
      const held = letters.get(sub);
      letters.delete(sub);
      return held && !isOld(held) ? held.texts : [];
    },
    clearOld() {
      for (const [sub, held] of letters) if (isOld(held)) letters.delete(sub);
    },
  };
}
