import { MathUtils } from 'three';
import { PORTAL_ROT_SPEED, portalPulseScale } from '../../../rules/block-catalog';
import { PORTAL_TYPE } from '../../../rules/block-table';
import { slotX } from '../../../rules/slot-center';
import { restoreBoardFlipTiming } from '../../blocks/board-flip/timing';
import { BLOCK_COLLISION_EPS } from '../../board/piece-collision';
import type { BlockType, SceneObject } from '../../board/types';
import type { CoopRuntimeState } from '../runtime-state';
import { type CoopPacket, numberField, type PacketBlock, readPacketBlock, textField } from '../wire/packets';
import type { CoopBrakeGauge } from './brake-view';
import { advancePeerMotion, type CoopPeerMotion, readPeerMotion } from './peer-motion';

/** The partner's falling piece, predicted from what its owner last said of it. */
export interface PredictedPeerPiece extends CoopPeerMotion, PacketBlock {
  pieceId: string;
  obj: SceneObject;
  /** Of the last state applied; −1 before the first. */
  seq: number;
  /** Seconds. */
  spawnAge: number;
  /** The server time up to which the prediction has run; null when the last packet bore none. */
  predictionAt: number | null;
  /** The height before the last packet, kept for one frame. */
  pendingFromY: number | null;
  /** The height at the start of this frame. */
  previousVy: number;
}

/** What it takes to put a block of the partner's into the scene. */
export interface CoopPeerBlockDeps {
  cols(): number;
  peerIndex(): number;
  createBlockGroup(type: BlockType, details: { brickColor?: string }): SceneObject;
  addToScene(obj: SceneObject): void;
  setOwnershipHalo(obj: SceneObject, ownerIndex: number, options: { falling: boolean }): void;
}

export interface CoopPeerPieceDeps extends CoopPeerBlockDeps {
  state: Pick<CoopRuntimeState, 'lostPeerPieceId'>;
  removeSceneObject(obj: SceneObject): void;
  killBlockEffect(obj: SceneObject, options: { artBurst: boolean }): void;
  /** Turns the block's face. */
  setVisualRotation(obj: SceneObject, radians: number): void;
  applyPosTilt(obj: SceneObject): void;
  updatePortalGlow(obj: SceneObject): void;
  brakeView: Pick<CoopBrakeGauge, 'update'>;
  /** The clock that both players share, in milliseconds. */
  networkNow(): number;
}

export interface CoopPeerPieceSession {
  readonly piece: PredictedPeerPiece | null;
  /** True when applied, or too late to matter. */
  receiveState(payload: CoopPacket): boolean;
  /** One frame of prediction; a `delta` of 0 holds the piece. False without a piece. */
  update(delta: number): boolean;
  /** Whether a piece at this place would stick in the partner's. */
  overlaps(col: number, y: number): boolean;
  clear(options?: { explode?: boolean }): void;
}

/** A late packet or a skewed clock must not drop the piece far down in one step. */
const MAX_CATCH_UP_MS = 150;
const MAX_STEP_SECONDS = 0.1;
const SIDEWAYS_EASE = 22;
const SPAWN_SCALE = 0.18;
const SPAWN_SECONDS = 0.18;
const MAX_SPAWN_AGE = 0.3;

const spawnScale = (age: number): number =>
  MathUtils.lerp(SPAWN_SCALE, 1, 1 - (1 - Math.min(1, age / SPAWN_SECONDS)) ** 3);

export function createCoopPeerPieceSession(deps: CoopPeerPieceDeps): CoopPeerPieceSession {
  let held: PredictedPeerPiece | null = null;

  function clear({ explode = false } = {}): void {
    const obj = held?.obj;
    if (held && explode) deps.state.lostPeerPieceId = held.pieceId;
    held = null;
    // The gauge goes first: it must not break with the block.
    deps.brakeView.update(null);
    if (!obj) return;
    if (explode) deps.killBlockEffect(obj, { artBurst: true });
    else deps.removeSceneObject(obj);
  }

  function appear(pieceId: string, block: PacketBlock, vy: number): PredictedPeerPiece {
    clear();
    const obj = deps.createBlockGroup(block.type, { brickColor: block.brickColor });
    obj.scale.setScalar(SPAWN_SCALE);
    deps.addToScene(obj);
    deps.setOwnershipHalo(obj, deps.peerIndex(), { falling: true });
    obj.position.set(slotX(block.col, deps.cols()), vy, 0);
    return {
      ...block,
      ...readPeerMotion({}, block.row, vy),
      pieceId,
      obj,
      seq: -1,
      spawnAge: 0,
      predictionAt: null,
      pendingFromY: null,
      previousVy: vy,
    };
  }

  function catchUp(piece: PredictedPeerPiece, sentAt: number): void {
    const now = deps.networkNow();
    const timed = Number.isFinite(now - sentAt);
    piece.predictionAt = timed ? now : null;
    if (timed) advancePeerMotion(piece, MathUtils.clamp(now - sentAt, 0, MAX_CATCH_UP_MS) / 1000);
  }

  function follow(piece: PredictedPeerPiece, col: number, motion: CoopPeerMotion, sentAt: number): void {
    const fromY = piece.pendingFromY ?? piece.vy;
    const continuous =
      piece.col === col && piece.speed > 0 && piece.motion !== 'portal' && motion.motion !== 'portal';
    Object.assign(piece, motion, { col });
    catchUp(piece, sentAt);
    // The contact test sweeps the whole way that the piece has fallen, but not a jump.
    piece.pendingFromY = continuous ? Math.max(fromY, piece.vy) : piece.vy;
    piece.previousVy = piece.pendingFromY;
    piece.obj.position.y = piece.vy;
  }

  /** On the shared clock, so that what a packet has caught up isn't fallen again, nor a hold made up for. */
  function takeStepSeconds(piece: PredictedPeerPiece, delta: number): number {
    const now = deps.networkNow();
    let seconds = delta;
    if (piece.predictionAt !== null && Number.isFinite(now)) {
      if (delta > 0) seconds = (now - piece.predictionAt) / 1000;
      piece.predictionAt = now;
    }
    return MathUtils.clamp(seconds, 0, MAX_STEP_SECONDS);
  }

  function draw(piece: PredictedPeerPiece, seconds: number): void {
    const { obj } = piece;
    obj.position.x = MathUtils.damp(obj.position.x, slotX(piece.col, deps.cols()), SIDEWAYS_EASE, seconds);
    obj.position.y = piece.vy;
    const scale = spawnScale(piece.spawnAge);
    if (piece.type === PORTAL_TYPE) {
      obj.rotation.z += seconds * PORTAL_ROT_SPEED;
      obj.scale.setScalar(portalPulseScale(obj.rotation.z, scale));
      deps.updatePortalGlow(obj);
    } else {
      obj.scale.setScalar(scale);
      deps.applyPosTilt(obj);
    }
    deps.brakeView.update(piece, true, seconds);
  }

  return {
    get piece() {
      return held;
    },
    receiveState(payload) {
      const pieceId = textField(payload.pieceId);
      const block = readPacketBlock(payload, deps.cols());
      const vy = numberField(payload.vy);
      const seq = Math.round(numberField(payload.seq));
      if (!pieceId || !block || Number.isNaN(vy) || Number.isNaN(seq)) return false;
      if (pieceId === deps.state.lostPeerPieceId) return true;
      if (held?.pieceId !== pieceId) held = appear(pieceId, block, vy);
      if (seq <= held.seq) return true;
      held.seq = seq;
      restoreBoardFlipTiming(held.obj, payload);
      follow(held, block.col, readPeerMotion(payload, block.row, vy), numberField(payload.sentAt));
      deps.setVisualRotation(held.obj, MathUtils.degToRad(numberField(payload.rotation, 0)));
      deps.applyPosTilt(held.obj);
      deps.brakeView.update(held, true, 0);
      return true;
    },
    update(delta) {
      if (!held) return false;
      const seconds = takeStepSeconds(held, delta || 0);
      held.previousVy = held.pendingFromY ?? held.vy;
      held.pendingFromY = null;
      held.spawnAge = Math.min(MAX_SPAWN_AGE, held.spawnAge + seconds);
      advancePeerMotion(held, seconds);
      draw(held, seconds);
      return true;
    },
    overlaps: (col, y) => held?.col === col && Math.abs(held.vy - y) < 1 - BLOCK_COLLISION_EPS,
    clear,
  };
}
