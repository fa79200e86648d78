/*
 * Takes each packet from the partner and hands it to the part of the game that it concerns. A
 * packet must come from the known partner; the board agreement hears it first, and what it doesn't
 * claim goes by its kind to one receiver. Receivers read the fields through checking helpers,
 * since nothing in a packet has been checked, and answer whether it was applied. Shared state
 * supplies the partner's id, the id of the own falling piece and the memory of events already
 * handled.
 */
import { MathUtils } from 'three';
import { isRecord } from '../../../rules/is-record';
import { deathAnnouncementCopy } from '../../outcome/game-over/death-announcement-copy';
import { type EliminationCause, multiplayerDeathCause } from '../../outcome/game-over/death-causes';
import type { FallingPiece } from '../../piece/types';
import type { CoopBoardAgreement } from '../board/board-agreement';
import type { CoopBoardIdentitySession } from '../board/board-identity';
import type { CoopMatchWaveSession } from '../board/match-wave';
import type { CoopPeerLanding } from '../board/peer-landing';
import type { CoopLevelAdvance, CoopModalSession } from '../dialogs/dialog-types';
import type { CoopLocalPieceLifecycle } from '../pieces/local-piece';
import type { CoopPeerPieceSession } from '../pieces/peer-piece';
import type { CoopRuntimeState } from '../runtime-state';
import { type CoopPacket, numberField, textField } from './packets';

/**
 * Causes that have a text of their own under `gameover.reason`, which is tried before the
 * partner's label.
 */
const BOARD_DEFEATS: ReadonlySet<EliminationCause> = new Set(['overflow', 'skull', 'timeout']);

export interface CoopPacketControllerDeps {
  state: Pick<CoopRuntimeState, 'peerId' | 'localPieceId' | 'gameOverActive' | 'rememberEvent'>;
  isCoop(): boolean;
  /** The signed-in player's subject. */
  ownId(): string;
  current(): FallingPiece | null;
  cols(): number;
  /** The level is won here, and its last cascade has ended. */
  isLevelOver(): boolean;

  modal(): Pick<CoopModalSession, 'receive'> | null;
  levelAdvance: Pick<CoopLevelAdvance, 'receivePacket'>;
  openHelper(helper: (CoopPacket & { key: string }) | null): boolean;
  closeHelper(helperKey: string): void;
  peerPiece: Pick<CoopPeerPieceSession, 'receiveState'>;
  localPiece: Pick<CoopLocalPieceLifecycle, 'resolveAirMatch' | 'destroy'>;
  identities: Pick<CoopBoardIdentitySession, 'applyMissionProgress'>;
  agreement: Pick<CoopBoardAgreement, 'hear'>;
  matchWaves: CoopMatchWaveSession;
  landPeerPiece: CoopPeerLanding;

  playAirImpactSound(): void;
  /** Ends the game as the partner's defeat. */
  gameOver(cause: EliminationCause, causeLabel: string): void;
  language(): string;
  t(key: string): string;
}

export interface CoopPacketController {
  /** True when the packet was applied, now or before; false when it is refused. */
  receive(payload: CoopPacket, context: { from: string }): boolean;
}

type Receiver = (packet: CoopPacket) => boolean;

/** The one door for all that the partner sends. */
export function createCoopPacketController(deps: CoopPacketControllerDeps): CoopPacketController {
  // Take out only the object, not its fields: the partner and the falling piece change during a
  // match and must be read anew for each packet.
  const { state } = deps;

  // Lets one event through a single time. The id is stored before the receiver runs, and a
  // repeated packet is answered with true without running it again.
  const once =
    (receive: Receiver): Receiver =>
    (packet) =>
      !state.rememberEvent(textField(packet.eventId)) || receive(packet);

  /** A stopped game would never end the cascade, and its last reward would wait for that for ever. */
  const land: Receiver = (packet) => !deps.isLevelOver() && deps.landPeerPiece(packet);

  // The news may be older than the piece. If 'bo:1' has landed and 'bo:2' falls, a packet for
  // 'bo:1' must not touch the new one.
  const aimsAtOwnPiece = ({ victimId, pieceId }: CoopPacket): boolean =>
    victimId === deps.ownId() && pieceId === state.localPieceId;

  function openHelper({ helper, helperKey }: CoopPacket): boolean {
    if (!isRecord(helper)) return deps.openHelper(null);
    // The key stands after the spread so that `helperKey` wins over the key inside the helper.
    // With neither, it is an empty text.
    return deps.openHelper({ ...helper, key: textField(helperKey) || textField(helper.key) });
  }

  function closeHelper({ helperKey }: CoopPacket): boolean {
    deps.closeHelper(textField(helperKey));
    return true;
  }

  // Not wrapped in `once`: the event id goes along to `resolveAirMatch`, and the mission progress
  // is applied even if the match itself no longer finds a piece.
  function matchInAir({ eventId, type, pieces, missionProgress }: CoopPacket): boolean {
    const resolved = deps.localPiece.resolveAirMatch(
      textField(eventId),
      Math.round(numberField(type)),
      pieces,
    );
    // Our piece may have landed meanwhile: the missions must agree all the same.
    deps.identities.applyMissionProgress(missionProgress);
    // A packet that brought a list of missions has done its work, even where the piece was already
    // gone.
    return resolved || Array.isArray(missionProgress);
  }

  const crush: Receiver = (packet) =>
    aimsAtOwnPiece(packet) && deps.localPiece.destroy(textField(packet.eventId), { anvil: true });

  function push(packet: CoopPacket): boolean {
    const piece = deps.current();
    const col = Math.round(numberField(packet.col));
    // A missing or non-numeric column arrives as NaN, which clamping would not turn into a column.
    if (!piece || !aimsAtOwnPiece(packet) || Number.isNaN(col)) return false;
    // The partner's column is only a wish: on a board of 4 columns, 4 becomes 3 and -1 becomes 0.
    piece.col = MathUtils.clamp(col, 0, deps.cols() - 1);
    piece.pushSlideX = true;
    // Time gathered towards locking in the old column must not count in the new one.
    piece.lockTimer = 0;
    deps.playAirImpactSound();
    return true;
  }

  function shareDefeat(packet: CoopPacket): boolean {
    // The match can end only once, so a defeat that is already known is answered without starting
    // a second ending.
    if (state.gameOverActive) return true;
    // An unknown cause is mapped to one this game knows. The partner's label is used only if the
    // cause came through unchanged; otherwise it could describe something else. The announcement's
    // title and then the overflow text fill in when nothing better is found.
    const cause = multiplayerDeathCause(packet.cause);
    // The partner's label is in the partner's language.
    const label =
      (BOARD_DEFEATS.has(cause) && deps.t(`gameover.reason.${cause}`)) ||
      (cause === packet.cause && textField(packet.causeLabel)) ||
      deathAnnouncementCopy(cause, deps.language())?.title ||
      deps.t('gameover.reason.overflow');
    deps.gameOver(cause, label);
    return true;
  }

  // A Map takes the unchecked `kind` as it is, and has no inherited names that could be mistaken
  // for a receiver. Piece states stay out of `once`: they come in great numbers and would push
  // other ids out of the memory of 256.
  const receivers = new Map<unknown, Receiver>([
    ['coop_level_ready', (packet) => deps.levelAdvance.receivePacket(packet)],
    ['coop_level_continue', (packet) => deps.levelAdvance.receivePacket(packet)],
    ['coop_helper_open', once(openHelper)],
    ['coop_helper_close', once(closeHelper)],
    ['coop_piece_state', (packet) => deps.peerPiece.receiveState(packet)],
    ['coop_modal', once((packet) => deps.modal()?.receive(packet) ?? false)],
    ['coop_air_match', matchInAir],
    ['coop_destroy', crush],
    ['coop_push', push],
    ['coop_match_wave', (packet) => deps.matchWaves.apply(packet, deps.isLevelOver())],
    ['coop_gameover', once(shareDefeat)],
    ['coop_land', land],
  ]);

  return {
    receive(payload, { from }) {
      // The test for an empty sender matters before a partner is known: without it, an empty
      // `from` would equal the empty `peerId`.
      if (!deps.isCoop() || !from || from !== state.peerId) return false;
      if (deps.agreement.hear(payload)) return true;
      // An unknown kind is refused, not an error.
      return receivers.get(payload.kind)?.(payload) ?? false;
    },
  };
}
