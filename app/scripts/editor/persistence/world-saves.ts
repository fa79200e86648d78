import type { EditorId } from '../document/types';

/** Runs a save once the earlier ones of that world have ended; at once if there are none. Saves must not nest. */
type InTurn = <T>(worldId: EditorId, save: (hasWaited: boolean) => Promise<T>) => Promise<T>;

/** The saves of one world, one after the other: each is built on what the one before has stored. */
export interface WorldSaves {
  /** Settings and levels. */
  contentInTurn: InTurn;
  /** They may be reviewed for minutes, and hold up no content. */
  imagesInTurn: InTurn;
  /** The states, by address and revision, to which saves have led that nobody has answered. */
  unanswered: Set<string>;
}

function createTurns(): InTurn {
  const last = new Map<string, Promise<unknown>>();
  return (worldId, save) => {
    const id = String(worldId);
    const before = last.get(id);
    const turn = before ? before.then(() => save(true)) : save(false);
    const ended = turn
      .catch(() => {})
      .then(() => {
        if (last.get(id) === ended) last.delete(id);
      });
    last.set(id, ended);
    return turn;
  };
}

export const createWorldSaves = (): WorldSaves => ({
  contentInTurn: createTurns(),
  imagesInTurn: createTurns(),
  unanswered: new Set(),
});
