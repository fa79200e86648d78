/*
 * Keeps the deadlines of both directions of an invasion and takes its sessions apart at the end.
 * `update` first repeats outcomes, then expires portals and waiting pieces, then moves the
 * crossing on, and syncs the view last so that it shows the result. Closing a portal and dropping
 * its session are separate steps: after a timeout the closed session stays in `state` as long as
 * it has an active piece. Deadlines are in wall-clock time, but the crossing animation runs on
 * `performance.now()`.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { clamp } from '../../rules/numbers';
import type { VersusStream } from '../stream/stream-types';
import { showCrossing } from './invader-look';
import type { InvasionOutcomeReport, InvasionScoreReport } from './invasion-packets';
import {
  type Invader,
  type InvasionSession,
  type OutboundSession,
  VERSUS_INVASION_ENTRY_MS,
  VERSUS_INVASION_OUTCOME_RETRY_MS,
  VERSUS_INVASION_OUTCOME_RETRY_WINDOW_MS,
  type VersusInvasionRuntimeState,
  versusInvasionRemainingMs,
} from './invasion-session';
import type { InvasionDirection, InvasionView } from './invasion-view';
import type { InvasionOutboundController } from './outbound-controller';

export interface InvasionLifecycleDeps
  extends Pick<
      GamePorts,
      '_gameBoard' | '_playGate' | '_runMode' | 'performance' | 'removeSceneObject' | 'spawnBlock'
    >,
    Pick<InvasionOutboundController, 'release' | 'sendControl'> {
  state: VersusInvasionRuntimeState;
  view: Pick<InvasionView, 'animateClose' | 'sync' | 'removeBubble' | 'clear'>;
  stream():
    | Pick<VersusStream, 'sendAttackTo' | 'sendDirectResultTo' | 'sendAttackResultTo'>
    | null
    | undefined;
  newId(): string;
  wallTime(): number;
  showStatus(key: string): void;
  clearPointerHover(): void;
}

/** The clocks of an invasion, and its end. Every `now` is wall-clock time. */
export interface InvasionSessionLifecycle {
  /** To one player, whoever is being watched. */
  sendDirect(targetId: string, packet: InvasionOutcomeReport | InvasionScoreReport): boolean;
  /** Nobody confirms an outcome, so it is repeated for a while; the attacker ignores the copies. */
  queueOutcome(targetId: string, packet: InvasionOutcomeReport, now?: number): boolean;
  retryOutcomes(now?: number): void;
  /** True when the portal was open. */
  closeOutbound(reason?: string, options?: { notify?: boolean }): boolean;
  closeInbound(reason?: string): boolean;
  disposePiece(invader: Invader, options?: { removeObject?: boolean }): void;
  clear(options?: { notify?: boolean; preservePendingOutcomes?: boolean }): void;
  /** Once per frame of a match, paused or not. */
  update(now?: number): void;
}

/**
 * A closed portal can't run out again, so the timeout is handled once even if its session lives
 * on.
 */
const hasRunOut = (session: InvasionSession, now: number): boolean =>
  session.portalOpen && versusInvasionRemainingMs(session, now) === 0;

export function createVersusInvasionSessionLifecycle(deps: InvasionLifecycleDeps): InvasionSessionLifecycle {
  const { state, view } = deps;

  const sendDirect: InvasionSessionLifecycle['sendDirect'] = (targetId, packet) => {
    const stream = deps.stream();
    if (!stream || !targetId) return false;
    // The second route is tried only when the first answers false, so a packet isn't sent twice
    // when the direct one works.
    return stream.sendDirectResultTo(targetId, packet) || stream.sendAttackResultTo(targetId, packet);
  };

  function retryOutcomes(now = deps.wallTime()): void {
    // Deleting the current entry of a Map while looping over it is allowed and skips no other
    // entry.
    for (const [key, entry] of state.pendingOutcomes) {
      if (now > entry.expiresAt) state.pendingOutcomes.delete(key);
      else if (now >= entry.nextAttemptAt) {
        // Counted from now and not from the missed time, so a long pause leads to one repeat
        // instead of a burst. The result of the send is ignored: the entry stays until its window
        // ends.
        entry.nextAttemptAt = now + VERSUS_INVASION_OUTCOME_RETRY_MS;
        sendDirect(entry.targetId, entry.payload);
      }
    }
  }

  const queueOutcome: InvasionSessionLifecycle['queueOutcome'] = (
    targetId,
    packet,
    now = deps.wallTime(),
  ) => {
    if (!targetId || !packet.pieceId) return false;
    // Target, piece and outcome form the key, so queueing the same outcome again replaces the
    // entry and restarts its window. The packet is copied, and each repeat carries the same id.
    state.pendingOutcomes.set(`${targetId}:${packet.pieceId}:${packet.outcome}`, {
      targetId,
      payload: { ...packet },
      nextAttemptAt: now,
      expiresAt: now + VERSUS_INVASION_OUTCOME_RETRY_WINDOW_MS,
    });
    // The new entry is due at `now`, so this makes the first attempt at once. The true below means
    // queued, not delivered.
    retryOutcomes(now);
    return true;
  };

  // Shared by both directions. Clearing `portalOpen` first makes a second close answer null, so
  // the animation, the notice and the status message don't repeat.
  function close(direction: InvasionDirection, reason: string): InvasionSession | null {
    const session = state[direction];
    if (!session?.portalOpen) return null;
    session.portalOpen = false;
    session.closeReason = reason;
    view.animateClose(direction);
    view.sync();
    return session;
  }

  function closeOutbound(reason = 'closed', { notify = true } = {}): boolean {
    const session = close('outbound', reason);
    if (!session) return false;
    const { targetId, portalId } = session;
    if (notify) deps.stream()?.sendAttackTo(targetId, { kind: 'invasion_close', portalId, reason });
    if (reason === 'timeout') deps.showStatus('versus.invasionExpired');
    return true;
  }

  const closeInbound = (reason = 'closed'): boolean => close('inbound', reason) !== null;

  function disposePiece(invader: Invader, { removeObject = true } = {}): void {
    view.removeBubble(invader);
    if (removeObject) deps.removeSceneObject(invader.obj);
  }

  /** Nothing falls here any more, and the attacker has no other piece until this one is accounted for. */
  function dismissInvader(): void {
    const invader = state.inbound?.activePiece;
    // A settling piece has already touched down, so it is neither reported nor removed here.
    if (!invader || invader.phase === 'settling') return;
    const { attackerId, portalId, pieceId } = invader;
    const report = {
      id: deps.newId(),
      kind: 'invasion_outcome',
      portalId,
      pieceId,
      outcome: 'landed',
    } as const;
    queueOutcome(attackerId, report);
    disposePiece(invader);
    state.setInbound(null);
  }

  function expireOutbound(session: OutboundSession, now: number): void {
    if (!hasRunOut(session, now)) return;
    closeOutbound('timeout');
    // The piece still has to be answered for, so the session stays until `stopWaiting` or an
    // outcome releases it.
    if (session.activePieceId) return;
    // With the session gone nothing else may be about to bring a piece, so a running game without
    // a current one gets its next block here.
    if (deps._runMode.running && !deps._gameBoard.current) deps.spawnBlock();
    state.setOutbound(null);
  }

  /** A piece that nobody has answered for comes back; one that was taken is written off. */
  function stopWaiting(session: OutboundSession, now: number): void {
    if (!session.activePieceId || now < session.activePieceDeadline) return;
    const unanswered = !session.activePieceAccepted;
    // Unanswered gives true for both flags: the piece is restored and the count goes down. An
    // accepted piece gives false for both, and the session is merely released.
    deps.release(session, { restore: unanswered, decrement: unanswered });
    if (unanswered) deps.showStatus('versus.invasionBlocked');
  }

  // `startedAt` must come from `performance.now()` too; a wall-clock value would make the progress
  // meaningless.
  function advanceCrossing(session: OutboundSession): void {
    const visual = session.crossingVisual;
    if (!visual) return;
    const progress = clamp((deps.performance.now() - visual.startedAt) / VERSUS_INVASION_ENTRY_MS, 0, 1);
    showCrossing(visual, progress);
    if (progress < 1) return;
    deps.removeSceneObject(visual.obj);
    session.crossingVisual = null;
    session.phase = 'controlling';
    // A column chosen during the crossing is kept until now and sent once. Column 0 is a real
    // choice, so -1 stands for none.
    const col = session.pointerTargetCol ?? -1;
    session.pointerTargetCol = null;
    if (col >= 0) deps.sendControl('target_col', { col });
  }

  return {
    sendDirect,
    queueOutcome,
    retryOutcomes,
    closeOutbound,
    closeInbound,
    disposePiece,

    // The order matters. The close notice needs the outbound session, and `dismissInvader` needs
    // the inbound one, so both run before the sessions are set to null.
    clear({ notify = false, preservePendingOutcomes = false } = {}) {
      if (notify) closeOutbound('cancelled');
      const crossing = state.outbound?.crossingVisual;
      if (crossing) deps.removeSceneObject(crossing.obj);
      dismissInvader();
      const invader = state.inbound?.activePiece;
      // Only a settling piece can still be here, because `dismissInvader` leaves it alone.
      if (invader) disposePiece(invader);
      state.setOutbound(null);
      state.setInbound(null);
      // The outcome queued just above has had its first attempt by now; clearing the queue gives
      // up its repeats.
      if (!preservePendingOutcomes) state.pendingOutcomes.clear();
      deps.clearPointerHover();
      state.ownedPortals.clear();
      view.clear();
    },

    update(now = deps.wallTime()) {
      retryOutcomes(now);
      if (state.inbound?.activePiece && deps._playGate.isHeldBy('level won', 'level start')) dismissInvader();
      for (const [portalId, { expiresAt }] of state.ownedPortals) {
        if (expiresAt <= now) state.ownedPortals.delete(portalId);
      }
      if (state.outbound) expireOutbound(state.outbound, now);
      // Read from `state` again, because `expireOutbound` may just have dropped the session.
      if (state.outbound) stopWaiting(state.outbound, now);
      const { inbound } = state;
      if (inbound && hasRunOut(inbound, now)) {
        closeInbound('timeout');
        // With a piece still on the board the session stays, since motion and the outcome report
        // find the piece through it.
        if (!inbound.activePiece) state.setInbound(null);
      }
      if (state.outbound) advanceCrossing(state.outbound);
      view.sync(now);
    },
  };
}
