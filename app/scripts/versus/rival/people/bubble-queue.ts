export type BubbleOwner = 'attack' | 'quick';

/**
 * Puts a bubble up and calls `done` once when it is over, at once if there is nothing to show. What it returns
 * takes the bubble down early, without `done`.
 */
export type BubbleStart = (done: () => void) => (() => void) | undefined;

/** One bubble at a time on each rival's portrait, in the order of arrival, whatever its source. */
export interface OpponentAvatarBubbleQueue {
  /** Beyond `maxPending`, the owner's oldest waiting bubble for this player is dropped. */
  enqueue(playerId: string, owner: BubbleOwner, start: BubbleStart, options?: { maxPending?: number }): true;
  /** The owner's bubbles, showing or waiting; everybody's without one. */
  clear(owner?: BubbleOwner): void;
}

interface Entry {
  owner: BubbleOwner;
  start: BubbleStart;
  cancel?: ReturnType<BubbleStart>;
}

interface Line {
  showing: Entry | undefined;
  waiting: Entry[];
}

export function createOpponentAvatarBubbleQueue(): OpponentAvatarBubbleQueue {
  const lines = new Map<string, Line>();

  function pump(playerId: string): void {
    const line = lines.get(playerId);
    if (!line || line.showing) return;
    const entry = line.waiting.shift();
    if (!entry) {
      lines.delete(playerId);
      return;
    }
    line.showing = entry;
    entry.cancel = entry.start(() => {
      if (line.showing !== entry) return;
      line.showing = undefined;
      pump(playerId);
    });
  }

  return {
    enqueue(playerId, owner, start, { maxPending = Number.POSITIVE_INFINITY } = {}) {
      const line = lines.get(playerId) ?? { showing: undefined, waiting: [] };
      lines.set(playerId, line);
      line.waiting.push({ owner, start });
      const own = line.waiting.filter((entry) => entry.owner === owner);
      const dropped = own.slice(0, Math.max(0, own.length - maxPending));
      line.waiting = line.waiting.filter((entry) => !dropped.includes(entry));
      pump(playerId);
      return true;
    },

    clear(owner) {
      const goes = (entry: Entry) => !owner || entry.owner === owner;
      for (const [playerId, line] of [...lines]) {
        const { showing } = line;
        line.waiting = line.waiting.filter((entry) => !goes(entry));
        if (showing && goes(showing)) {
          line.showing = undefined;
          showing.cancel?.();
        }
        pump(playerId);
      }
    },
  };
}
