import { MIB } from '../http/api';
import type { Clock } from '../services';

/** Longer than a client without a socket waits before it forfeits. */
const KEPT_MS = 10_000;

interface Letter {
  id: number;
  text: string;
  since: number;
}

/**
 * What no socket of its player is known to have. After a restart some are back before others, a process may die
 * with its sockets, and nobody says anything twice: two partners whose dialog lost a word would wait for each other
 * for ever.
 */
export interface Mailbox {
  /** Answers the letter's number. */
  keep(sub: string, text: string): number;
  /** The player has it. */
  discard(sub: string, letter: number): void;
  /** Empties the player's part, oldest first. */
  collect(sub: string): string[];
  clearOld(): void;
}

const lengthOf = (letters: readonly Letter[]): number =>
  letters.reduce((sum, { text }) => sum + text.length, 0);

export function createMailbox(clock: Clock): Mailbox {
  const players = new Map<string, Letter[]>();
  let lastId = 0;

  const freshOf = (sub: string): Letter[] =>
    players.get(sub)?.filter(({ since }) => clock() < since + KEPT_MS) ?? [];

  function store(sub: string, letters: Letter[]): void {
    if (letters.length > 0) players.set(sub, letters);
    else players.delete(sub);
  }

  return {
    keep(sub, text) {
      const letters = freshOf(sub);
      lastId += 1;
      if (lengthOf(letters) + text.length <= MIB) letters.push({ id: lastId, text, since: clock() });
      store(sub, letters);
      return lastId;
    },
    discard(sub, letter) {
      store(sub, players.get(sub)?.filter(({ id }) => id !== letter) ?? []);
    },
    collect(sub) {
      const letters = freshOf(sub);
      players.delete(sub);
      return letters.map(({ text }) => text);
    },
    clearOld() {
      for (const sub of players.keys()) store(sub, freshOf(sub));
    },
  };
}
