import type { CoopPieceRules } from '../../game/piece/coop-piece-rules';
import type { RewardSystemParts } from '../../game/rewards/reward-ports';
import type { CoopRuntimeComposition, CoopRuntimeCompositionPorts } from '../ports/coop-runtime';

const nothing = (): void => {};
const no = (): boolean => false;

/** No partner is there to meet, and no brake to hold. */
export const ABSENT_COOP_PIECE_RULES: CoopPieceRules = {
  createCoopAirContactSession: () => ({ horizontal: () => 'none', vertical: () => false }),
  coopAirFallMultiplier: () => 1,
  coopBrakeMultiplier: ({ automatic }) => automatic,
};

/** Nobody else points at the cards of a choice. */
export const ABSENT_COOP_REWARDS: Pick<RewardSystemParts, 'renderCoopCardPointers'> = {
  renderCoopCardPointers: nothing,
};

/** The board belongs to one player: whatever happens on it is nobody else's business. */
export const ABSENT_COOP_BOARD: Pick<
  CoopRuntimeComposition,
  '_coopEnsureBoardCellIds' | '_coopMissionProgressSnapshot' | '_coopSend' | '_tagCoopCascadeState'
> = {
  _coopEnsureBoardCellIds: nothing,
  _coopMissionProgressSnapshot: () => [],
  _coopSend: no,
  _tagCoopCascadeState: (cascade) => cascade,
};

/** Stands in for games of two players on one board until they are built. */
export const createCoopRuntimeComposition = (api: CoopRuntimeCompositionPorts): CoopRuntimeComposition => ({
  ...ABSENT_COOP_BOARD,
  _coopModal: {
    started: false,
    introActive: false,
    active: null,
    isOwner: false,
    request: no,
    action: no,
    complete: no,
    receive: no,
    reset: nothing,
    startIntro: (_keys, start) => start(),
  },
  _coopLevelAdvance: {
    continueKey: '',
    pendingKey: () => '',
    tryComplete: no,
    markReady: no,
    requestContinue: no,
    receivePacket: no,
    reset: nothing,
  },
  _coopLocalPieceLifecycle: { begin: nothing },
  _coopPeerPieceSession: { piece: null },

  _applyCoopHelperClose: no,
  _clearCoopPeerPiece: nothing,
  _coopBroadcastPieceState: nothing,
  _coopPeerOverlaps: no,
  _drainCoopHelperOpens: no,
  _markCoopLevelReady: no,
  _pendingCoopLevelAdvanceKey: () => '',
  _receiveCoopPacket: no,
  _repairCoopReplacementPieceIfNeeded: no,
  _requestCoopLevelContinue: no,
  _resetCoopLevelAdvanceSync: nothing,
  _resetCoopRuntime() {
    api._runMode.coopModalBlocked = false;
    api._coopSessionState.reset();
    api._coopHelperMailbox.reset();
  },
  _resolveCoopAirMatch: no,
  _sendCoopHelperClose: no,
  _updateCoopPeerPiece: nothing,
});
