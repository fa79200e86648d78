import type { PortalApproach, PortalPassage } from '../../game/blocks/portal/travel';
import type { BlockType, BoardCell, SceneObject } from '../../game/board/types';
import type { FallingPiece } from '../../game/piece/types';
import type { InvasionOutcome, InvasionOutcomeReport, InvasionPiece, InvasionSide } from './invasion-packets';

export const VERSUS_INVASION_DURATION_MS = 20_000;
export const VERSUS_INVASION_WARNING_MS = 5000;
/** The way out of one board, and the way into the other. */
export const VERSUS_INVASION_ENTRY_MS = 460;
export const VERSUS_INVASION_ACK_TIMEOUT_MS = 5000;
export const VERSUS_INVASION_OUTCOME_TIMEOUT_MS = 30_000;
export const VERSUS_INVASION_OUTCOME_RETRY_MS = 1000;
export const VERSUS_INVASION_OUTCOME_RETRY_WINDOW_MS = 25_000;
/** A landed invader goes on scoring, and can still die, long after its portal has closed. */
export const VERSUS_INVASION_OWNED_PORTAL_MS = 3_600_000;
export const VERSUS_INVASION_MAX_PIECES = 1;

const BEYOND_EDGE = 0.72;

/** Where a piece is just out of sight beside the board. */
export const outsideX = (side: InvasionSide, halfWidth: number): number =>
  (side === 'left' ? -1 : 1) * (halfWidth + BEYOND_EDGE);

export type InvasionPhase = 'opening' | 'open' | 'crossing' | 'controlling' | 'closed';

/** One portal, as either player keeps it. Its times are wall-clock times: a pause doesn't stretch them. */
export interface InvasionSession {
  portalId: string;
  /** The other player. */
  targetId: string;
  maxPieces: number;
  piecesUsed: number;
  startedAt: number;
  deadline: number;
  phase: InvasionPhase;
  /** A session outlives its portal while a piece is in play. */
  portalOpen: boolean;
  closeReason?: string;
}

/** What it takes to give a piece back. */
export interface CrossingSnapshot
  extends Pick<
    FallingPiece,
    'row' | 'col' | 'type' | 'vy' | 'lucky' | 'mysteryTargetType' | 'anvilStrength'
  > {
  rotation: number;
  orientationMarked: boolean;
  /** Of a container: its look, and what it hides. */
  details: Pick<FallingPiece, 'brickColor' | 'hiddenRewardType'>;
  portalSourceCell: Omit<BoardCell, 'obj'> | null;
}

export interface CrossingVisual {
  obj: SceneObject;
  fromX: number;
  toX: number;
  /** On the monotonic clock. */
  startedAt: number;
}

/** The attacker's piece, from the push through the edge until its fate is known. */
export interface PieceAway {
  activePieceId: string;
  activePieceSide: InvasionSide | '';
  activePieceType: BlockType | undefined;
  activePieceSnapshot: CrossingSnapshot | null;
  activePieceAccepted: boolean;
  /** When the wait for the answer, or for the outcome, ends. */
  activePieceDeadline: number;
  crossingVisual: CrossingVisual | null;
  /** The rival's column that was picked before the piece could be steered. */
  pointerTargetCol?: number | null;
}

export const NO_PIECE_AWAY: Readonly<PieceAway> = Object.freeze({
  activePieceId: '',
  activePieceSide: '',
  activePieceType: undefined,
  activePieceSnapshot: null,
  activePieceAccepted: false,
  activePieceDeadline: 0,
  crossingVisual: null,
  pointerTargetCol: null,
});

export interface OutboundSession extends InvasionSession, PieceAway {
  /** Goes back to the inventory when the rival refuses the portal. */
  cardId: string;
}

type OfLocalPiece = 'slideDir' | 'fromBoardResolution' | 'fromX' | 'toX';
export type InvaderApproach = Omit<PortalApproach, OfLocalPiece>;
export type InvaderPassage = Omit<PortalPassage, OfLocalPiece>;

/** A rival's piece on this board. */
export interface Invader extends InvasionPiece {
  attackerId: string;
  col: number;
  vy: number;
  obj: SceneObject;
  /** Settling: it is a cell by now, and its cascade still runs. */
  phase: 'entering' | 'falling' | 'settling';
  /** Of the entry, in seconds. */
  elapsed: number;
  duration: number;
  fromX: number;
  toX: number;
  lockTimer: number;
  fastDrop: boolean;
  forceDrop: boolean;
  /** The column that the attacker aims at, −1 for none. */
  targetCol: number;
  /** The next step towards it, on the monotonic clock. */
  targetMoveAt: number;
  _rotation?: number;
  _gearOrientationMarked?: boolean;
  portalAnim: InvaderApproach | InvaderPassage | null;
  /** The attacker's badge. */
  bubble?: HTMLElement | null;
  outcomeReported?: InvasionOutcome;
}

export interface InboundSession extends InvasionSession {
  attackerId: string;
  activePiece: Invader | null;
}

export interface QueuedOutcome {
  targetId: string;
  payload: InvasionOutcomeReport;
  nextAttemptAt: number;
  expiresAt: number;
}

/** A player is attacker or victim, never both at once. */
export interface VersusInvasionRuntimeState {
  readonly outbound: OutboundSession | null;
  readonly inbound: InboundSession | null;
  /** The portals that this player has opened, by id. */
  readonly ownedPortals: Map<string, { targetId: string; expiresAt: number }>;
  readonly pendingOutcomes: Map<string, QueuedOutcome>;
  setOutbound(value: OutboundSession | null): void;
  setInbound(value: InboundSession | null): void;
}

export function createVersusInvasionRuntimeState(): VersusInvasionRuntimeState {
  let outbound: OutboundSession | null = null;
  let inbound: InboundSession | null = null;
  return {
    get outbound() {
      return outbound;
    },
    get inbound() {
      return inbound;
    },
    ownedPortals: new Map(),
    pendingOutcomes: new Map(),
    setOutbound(value) {
      outbound = value;
    },
    setInbound(value) {
      inbound = value;
    },
  };
}

export interface InvasionSessionRequest {
  portalId?: string;
  targetId?: string;
  /** Whatever a card or a packet asks for, a portal takes one piece. */
  maxPieces?: number;
  now?: number;
}

export function createVersusInvasionSession({
  portalId = '',
  targetId = '',
  now,
}: InvasionSessionRequest): InvasionSession {
  const startedAt = now !== undefined && Number.isFinite(now) ? now : Date.now();
  return {
    portalId,
    targetId,
    maxPieces: VERSUS_INVASION_MAX_PIECES,
    piecesUsed: 0,
    startedAt,
    deadline: startedAt + VERSUS_INVASION_DURATION_MS,
    phase: 'opening',
    portalOpen: true,
  };
}

export const versusInvasionRemainingMs = (session: InvasionSession | null, now: number): number =>
  session ? Math.max(0, session.deadline - now) : 0;

export const hasPiecesLeft = ({ piecesUsed, maxPieces }: InvasionSession): boolean => piecesUsed < maxPieces;

export const versusInvasionCanCross = (session: InvasionSession | null, now: number): boolean =>
  session !== null &&
  versusInvasionRemainingMs(session, now) > 0 &&
  hasPiecesLeft(session) &&
  (session.phase === 'open' || session.phase === 'opening');

export function versusInvasionUsesWarningGlow(session: InvasionSession | null, now: number): boolean {
  const remaining = versusInvasionRemainingMs(session, now);
  return remaining > 0 && remaining <= VERSUS_INVASION_WARNING_MS;
}
