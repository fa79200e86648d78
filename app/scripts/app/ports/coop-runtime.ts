/*
 * Fixes what the coop runtime hands out and what it may ask of the game. Packets enter through
 * `_receiveCoopPacket` and leave through `_coopSend`, while the rest of the game drives pieces,
 * helpers and level advance through the other operations. Whole sessions are published beside
 * single calls typed from them, but only the calls may be held before the runtime exists. The
 * ports type leaves out the runtime's own keys, so it can't be typed to read itself back.
 */
import type { CascadeState } from '../../game/board/types';
import type { CoopLevelAdvance, CoopModalSession } from '../../game/coop/dialogs/dialog-types';
import type { CoopLocalPieceLifecycle } from '../../game/coop/pieces/local-piece';
import type { CoopPeerPieceSession } from '../../game/coop/pieces/peer-piece';
import type { CoopPacketController } from '../../game/coop/wire/packet-controller';
import type { GamePorts } from './game-ports';

/** What the coop runtime gives to the rest of the game. */
export interface CoopRuntimeComposition {
  _applyCoopHelperClose: (helperKey: string) => boolean;
  /**
   * Typed from the session published as `_coopPeerPieceSession`. This call may be held early, the
   * session may not.
   */
  _clearCoopPeerPiece: CoopPeerPieceSession['clear'];
  _coopBroadcastPieceState: (force?: boolean) => void;
  _coopEnsureBoardCellIds: () => void;
  _coopLevelAdvance: CoopLevelAdvance;
  _coopLocalPieceLifecycle: CoopLocalPieceLifecycle;
  /**
   * The numbers carry no mission ids, so a reader can tell them apart only by their position.
   */
  _coopMissionProgressSnapshot: () => number[];
  _coopModal: CoopModalSession;
  /**
   * `y` may be left out, so the implementation has to cope with `undefined` as well as with 0.
   */
  _coopPeerOverlaps: (col: number, y?: number) => boolean;
  _coopPeerPieceSession: CoopPeerPieceSession;
  /** True when it left. */
  _coopSend(kind: string, payload: object): unknown;
  /**
   * Tells yes or no, not how many helpers were opened.
   */
  _drainCoopHelperOpens: () => boolean;
  _markCoopLevelReady: () => boolean;
  /**
   * The type has no null, so even the absence of a pending advance has to be told by a string.
   */
  _pendingCoopLevelAdvanceKey: () => string;
  _receiveCoopPacket: CoopPacketController['receive'];
  _repairCoopReplacementPieceIfNeeded: (now?: number) => boolean;
  _requestCoopLevelContinue: () => boolean;
  _resetCoopLevelAdvanceSync: () => void;
  _resetCoopRuntime: () => void;
  _resolveCoopAirMatch: CoopLocalPieceLifecycle['resolveAirMatch'];
  _sendCoopHelperClose: (helperKey: string) => boolean;
  /**
   * Go on with the returned state: the type doesn't promise that it is the object passed in.
   */
  _tagCoopCascadeState: (cascade: CascadeState, pieceId?: string) => CascadeState;
  /**
   * The time is in seconds, so a step of 50 ms is passed as 0.05. Passing milliseconds would make
   * the step a thousand times too long.
   */
  _updateCoopPeerPiece: (deltaSeconds: number) => void;
}

/** Operations that others may hold before this assembly exists. */
export const coopCallsNames = [
  '_applyCoopHelperClose',
  '_clearCoopPeerPiece',
  '_coopBroadcastPieceState',
  '_coopEnsureBoardCellIds',
  '_coopMissionProgressSnapshot',
  '_coopPeerOverlaps',
  '_coopSend',
  '_drainCoopHelperOpens',
  '_markCoopLevelReady',
  '_pendingCoopLevelAdvanceKey',
  '_receiveCoopPacket',
  '_repairCoopReplacementPieceIfNeeded',
  '_requestCoopLevelContinue',
  '_resetCoopLevelAdvanceSync',
  '_resetCoopRuntime',
  '_resolveCoopAirMatch',
  '_sendCoopHelperClose',
  '_tagCoopCascadeState',
  '_updateCoopPeerPiece',
] as const satisfies readonly (keyof CoopRuntimeComposition)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForCoopRuntimeComposition = [
  'startInterval',
  'cancelInterval',
  'HH',
  'LEVEL_HINT_MAX_LENGTH',
  'ROWS',
  '_boardDimensions',
  '_boardLevelState',
  '_bombEarthquakeQueue',
  '_cascadeWaveHadMatches',
  '_clearLavaHeatBeforeCellRemoval',
  '_closeControlsIntro',
  '_completeFinishedMissionsBeforeResume',
  '_controlsIntro',
  '_coopSessionState',
  '_earthquakeSession',
  '_finalizeCascadeScore',
  '_gameBoard',
  '_gameplayTiming',
  '_hasPendingBoardResolution',
  '_identity',
  '_jackpotRuntimeState',
  '_killBlockEffect',
  '_levelCompletionState',
  '_missionState',
  '_newCascadeState',
  '_normalizedBlockRotation',
  '_potionLevelCompletion',
  '_runMode',
  '_runProgress',
  '_setBlockVisualRotation',
  '_specialIntroSession',
  '_xpState',
  'applyGravity',
  'applyPosTilt',
  'applyScoreGain',
  'boardGravitySettledReady',
  'cellPos',
  'createBlockGroup',
  'createFixedObstacleCell',
  'crypto',
  'currentFallCellsPerSecond',
  'currentY',
  'document',
  'isHiddenRewardContainerCell',
  'missionsComplete',
  'performance',
  'playMatchSound',
  'processMatchWave',
  'removeSceneObject',
  'resumeGameplayIfNotPaused',
  'revealBrickHiddenReward',
  'scene',
  'spawnBlock',
  'syncBrickRewardOverlay',
  't',
  'updateMissionUI',
  'updatePortalGlow',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type CoopRuntimeCompositionPorts = Omit<GamePorts, keyof CoopRuntimeComposition>;
