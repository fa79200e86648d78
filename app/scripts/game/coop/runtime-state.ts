import type { CascadeState } from '../board/types';

/** A co-op match as this player's game knows it. */
export interface CoopRuntimeState {
  /** The partner's player id; messages from anyone else are ignored. */
  peerId: string;
  /** 0 or 1. */
  playerIndex: number;
  hostPlayerIndex: number;
  /** Empty while no piece of the player's own falls. */
  localPieceId: string;
  /** The partner's piece that was lost in the air here. Over there it still moves until the news arrives. */
  lostPeerPieceId: string;
  /** Counts through the whole match. */
  localPieceSerial: number;
  /** Of the last message about the piece. */
  pieceSequence: number;
  /** Milliseconds. */
  lastPieceSentAt: number;
  lastPieceSignature: string;
  /** The match is lost, by whomever. */
  gameOverActive: boolean;
  /** What the partner did to a hint is being done here: it must not be sent back. */
  applyingHelperOpen: boolean;
  applyingHelperClose: boolean;
  /** A piece that is owed after the last one was lost in the air, and when it may come. */
  replacementPendingId: string;
  replacementReadyAt: number;
  readonly resolvedEvents: ReadonlySet<string>;
  /** True the first time. Seen on the own board or told by the partner, an event counts once. */
  rememberEvent(eventId: string): boolean;
  /** The partner's latest cascades by their ids. One that has ended here may go on over there. */
  readonly partnersChains: Map<string, CascadeState>;
  reset(): void;
}

const MAX_REMEMBERED_EVENTS = 256;

const unplayed = () => ({
  peerId: '',
  playerIndex: 0,
  hostPlayerIndex: 0,
  localPieceId: '',
  lostPeerPieceId: '',
  localPieceSerial: 0,
  pieceSequence: 0,
  lastPieceSentAt: 0,
  lastPieceSignature: '',
  gameOverActive: false,
  applyingHelperOpen: false,
  applyingHelperClose: false,
  replacementPendingId: '',
  replacementReadyAt: 0,
});

export function createCoopRuntimeState(): CoopRuntimeState {
  const resolvedEvents = new Set<string>();
  const state: CoopRuntimeState = {
    ...unplayed(),
    resolvedEvents,
    partnersChains: new Map(),
    rememberEvent(eventId) {
      if (!eventId || resolvedEvents.has(eventId)) return false;
      resolvedEvents.add(eventId);
      for (const oldest of resolvedEvents) {
        if (resolvedEvents.size <= MAX_REMEMBERED_EVENTS) break;
        resolvedEvents.delete(oldest);
      }
      return true;
    },
    reset() {
      Object.assign(state, unplayed());
      resolvedEvents.clear();
      state.partnersChains.clear();
    },
  };
  return state;
}
