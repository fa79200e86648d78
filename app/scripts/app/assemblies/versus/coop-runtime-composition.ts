/*
 * Puts together the parts of a co-op game and returns them as one flat set of operations. The
 * packet sender is made first, because the dialogs, the pieces and the board each take its `send`.
 * The level advance then builds on the board's `identities` and on the bonus settlement, and the
 * packet controller comes last because it takes what the others made. News for the partner leaves
 * through `send`, and the partner's packets enter through `_receiveCoopPacket`.
 */
import { createCoopLevelAdvance } from '../../../game/coop/dialogs/level-advance';
import { createCoopPacketController } from '../../../game/coop/wire/packet-controller';
import { createCoopPacketSender } from '../../../game/coop/wire/packet-sender';
import { createLevelBonusSettlement } from '../../../game/outcome/bonus/settlement';
import { isLevelCompleteBannerVisible } from '../../../game/outcome/level-complete-banner-view';
import { matchStream } from '../../../runtime/lobby-window';
import type { CoopRuntimeComposition, CoopRuntimeCompositionPorts } from '../../ports/coop-runtime';
import { wireCoopBoard } from './coop-board';
import { wireCoopDialogs } from './coop-dialogs';
import { wireCoopPieces } from './coop-pieces';
import { coopSessionPorts } from './coop-session-ports';

/** Two players on one board. It stands before the engine and the rewards, and reaches them when it runs. */
export function createCoopRuntimeComposition(api: CoopRuntimeCompositionPorts): CoopRuntimeComposition {
  // Both objects are taken once, so the closures below see changes made inside them, but not
  // another object put in their place on `api`.
  const { _coopSessionState: state, _runMode: run } = api;
  const shared = coopSessionPorts(api);

  const { send, sendHelperClose } = createCoopPacketSender({
    active: shared.isCoop,
    peerId: () => state.peerId,
    stream: () => matchStream(api.window),
    randomUUID: shared.randomUUID,
    helperClosePending: () => state.applyingHelperClose,
  });
  const { modal, helpers, drainHelperOpens } = wireCoopDialogs(api, send);
  const { peerPiece, localPiece, broadcast, replacement } = wireCoopPieces(api, shared, send);
  // Has to follow the pieces, since the board takes the `peerPiece` they return.
  const { agreement, identities, matchWaves, landPeerPiece } = wireCoopBoard(api, shared, peerPiece, send);

  const settlement = createLevelBonusSettlement({
    phase: () => api._bonusSequence.phase,
    bannerVisible: () => isLevelCompleteBannerVisible(api.document),
    cancelStart: () => api._bonusSequence.cancel(),
    startTimeBonus: (seconds) => api._startTimeBonusAnim(seconds),
    timeLeftMs: () => api._gameplayTiming.timeLeftMs,
    skipAll: () => api._skipAllBonus(),
    allDone: () => api._bonusAllDone(),
  });
  const levelAdvance = createCoopLevelAdvance({
    snapshot: () => ({
      coopMode: run.coop,
      peerId: state.peerId,
      pending: api._levelCompletionState.pendingAdvance,
      level: api._runProgress.level,
      bonusPhase: api._bonusSequence.phase,
      waitingForSpace: api._levelCompletionState.waitingForSpace,
    }),
    send,
    rememberEvent: state.rememberEvent,
    // The counts go over as a bare list in the order of `currentMissions`, so position alone ties
    // a count to its mission: counts of 3 and 5 become [3, 5].
    completeMissions: () =>
      identities.applyMissionProgress(api._missionState.currentMissions.map(({ count }) => count)),
    settleBonus: settlement.settleForContinue,
    resume: () => api.resumeAfterLevelComplete(),
  });

  const packets = createCoopPacketController({
    ...shared,
    // A pending advance isn't enough: while its cascade is still pending too, the level counts as
    // running.
    isLevelOver: () =>
      api._levelCompletionState.pendingAdvance !== null && !api._levelCompletionState.pendingCascade,
    modal: () => modal,
    levelAdvance,
    openHelper: helpers.open,
    closeHelper: helpers.close,
    peerPiece,
    localPiece,
    identities,
    agreement,
    matchWaves,
    landPeerPiece,
    gameOver: (cause, label) => api._gameOver(cause, label, false, true),
    language: () => api._languagePreferences.language,
    t: (key) => api.t(key),
  });

  return {
    _coopModal: modal,
    _coopLevelAdvance: levelAdvance,
    _coopLocalPieceLifecycle: localPiece,
    _coopPeerPieceSession: peerPiece,

    _coopSend: agreement.send,
    _receiveCoopPacket: packets.receive,
    _sendCoopHelperClose: sendHelperClose,
    _applyCoopHelperClose: helpers.close,
    _drainCoopHelperOpens: drainHelperOpens,

    _clearCoopPeerPiece: peerPiece.clear,
    // While a dialog blocks the game the partner's piece gets a delta of 0, so a step of 16 moves
    // its time on by nothing. The agreement and the level advance still get their turn, blocked or
    // not.
    _updateCoopPeerPiece(delta) {
      peerPiece.update(run.coopModalBlocked ? 0 : delta);
      agreement.update();
      levelAdvance.tellWin();
    },
    // `currentY()` is asked at each call that leaves `y` out; a `y` of 0 is passed on as it is.
    _coopPeerOverlaps: (col, y = api.currentY()) => peerPiece.overlaps(col, y),
    _coopBroadcastPieceState: broadcast,
    _resolveCoopAirMatch: localPiece.resolveAirMatch,
    _repairCoopReplacementPieceIfNeeded: replacement.repair,

    _coopEnsureBoardCellIds: identities.ensureBoardCellIds,
    _tagCoopCascadeState: identities.tagCascadeState,
    _coopMissionProgressSnapshot: identities.missionProgressSnapshot,

    _markCoopLevelReady: levelAdvance.markReady,
    _requestCoopLevelContinue: levelAdvance.requestContinue,
    _pendingCoopLevelAdvanceKey: levelAdvance.pendingKey,
    _resetCoopLevelAdvanceSync: levelAdvance.reset,
    // Goes further than `_clearCoopPeerPiece` and `_resetCoopLevelAdvanceSync`, which each touch
    // one part: it also empties the shared session state and the helper mailbox, which belongs to
    // `api` and not to this composition.
    _resetCoopRuntime() {
      modal.reset();
      peerPiece.clear();
      state.reset();
      levelAdvance.reset();
      agreement.reset();
      api._coopHelperMailbox.reset();
    },
  };
}
