/** The chess piece that a player chose on this machine. Queen and king are for those who hold a first place. */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { normalizePlayerPiece, PLAYER_PIECES, type PlayerPiece } from './player-pieces';

type PieceStore = Pick<Storage, 'getItem' | 'setItem'>;
type PlayerId = string | null | undefined;

export const GOLD_STATUS_EVENT = 'quorravel:gold-status';

const OPEN_PIECES: readonly PlayerPiece[] = PLAYER_PIECES.slice(0, 4);

/** Both last for the run. A status of null is not decided yet. */
const goldStatus = new Map<PlayerId, boolean | null>();
const written = new Map<string, { piece: PlayerPiece; stored: boolean }>();

const keyOf = (playerId: PlayerId) => `qv_versus_piece:${playerId || 'guest'}`;

export const playerHasGold = (playerId: PlayerId): boolean => goldStatus.get(playerId) === true;

export function rememberPlayerPiece(store: PieceStore, playerId: PlayerId, choice: unknown): PlayerPiece {
  const piece = normalizePlayerPiece(choice);
  let stored = true;
  try {
    store.setItem(keyOf(playerId), piece);
  } catch {
    stored = false;
  }
  written.set(keyOf(playerId), { piece, stored });
  return piece;
}

function storedPiece(store: PieceStore, playerId: PlayerId): unknown {
  const copy = written.get(keyOf(playerId));
  // A full store can still be read, and would answer the choice before the last.
  if (copy && !copy.stored) return copy.piece;
  try {
    return store.getItem(keyOf(playerId));
  } catch {
    return copy?.piece;
  }
}

/** While gold is undecided a royal piece only waits; once it is lost, the piece is lost too. */
export function eligiblePlayerPiece(store: PieceStore, playerId: PlayerId, choice: unknown): PlayerPiece {
  const piece = normalizePlayerPiece(choice);
  if (OPEN_PIECES.includes(piece) || playerHasGold(playerId)) return piece;
  if (goldStatus.get(playerId) === false) rememberPlayerPiece(store, playerId, 'pawn');
  return 'pawn';
}

export const rememberedPlayerPiece = (store: PieceStore, playerId: PlayerId): PlayerPiece =>
  eligiblePlayerPiece(store, playerId, storedPiece(store, playerId));

export function nextPlayerPiece(piece: unknown, direction: number, hasGold = false): PlayerPiece {
  const cycle = hasGold ? PLAYER_PIECES : OPEN_PIECES;
  const index = cycle.indexOf(normalizePlayerPiece(piece));
  if (index < 0) return 'pawn';
  return cycle.at((index + (direction < 0 ? -1 : 1)) % cycle.length)!;
}

export function setPlayerGoldStatus(
  playerId: PlayerId,
  gold: unknown,
  { window, persistentStore }: Pick<RuntimeEnvironment, 'window' | 'persistentStore'>,
): void {
  if (!playerId || (typeof gold !== 'boolean' && gold !== null)) return;
  if ((goldStatus.get(playerId) ?? null) === gold) return;
  goldStatus.set(playerId, gold);
  // Reading the piece gives up a queen or a king.
  if (gold === false) rememberedPlayerPiece(persistentStore, playerId);
  window.dispatchEvent(new window.CustomEvent(GOLD_STATUS_EVENT, { detail: { playerId, gold } }));
}
