import { joinChain } from '../../board/matching/joined-chains';
import type { MatchWave } from '../../board/matching/match-wave';
import type { CascadeState, GridPosition } from '../../board/types';
import type { CoopPeerBlockDeps, CoopPeerPieceSession } from '../pieces/peer-piece';
import { type CoopPacket, readPacketBlock, textField } from '../wire/packets';
import { type CoopRemoteCascadeDeps, partnersChain } from './match-wave';
import type { CoopPeerCells } from './peer-cells';

export interface CoopPeerLandingDeps
  extends CoopRemoteCascadeDeps,
    Pick<CoopPeerBlockDeps, 'cols' | 'peerIndex' | 'setOwnershipHalo'>,
    MatchWave {
  createPeerCell: CoopPeerCells;
  applyGravity(): void;
  peerPiece: Pick<CoopPeerPieceSession, 'piece' | 'clear'>;
  cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
}

/** Writes the partner's landed piece into this board. False when the packet is refused. */
export type CoopPeerLanding = (payload: CoopPacket) => boolean;

/** No rule of a special block runs here: the partner reports what those do. */
export function createCoopPeerLanding(deps: CoopPeerLandingDeps): CoopPeerLanding {
  const { identities, peerPiece, boardLevelState } = deps;

  function resolveWave(anchor: GridPosition, resolutionId: string): void {
    const chain = partnersChain(deps, resolutionId);
    const gained = deps.processMatchWave({ anchor, cascadeState: chain });
    if (!deps.cascadeWaveHadMatches(chain, gained)) {
      // What the piece has landed on may be gone here: a link has crossed with it.
      deps.applyGravity();
      return;
    }
    deps.playMatchSound();
    boardLevelState.resolvingCombo = joinChain(boardLevelState.resolvingCombo, chain);
  }

  return (payload) => {
    if (!deps.rememberEvent(textField(payload.eventId))) return true;
    const block = readPacketBlock(payload, deps.cols());
    if (!block) return false;
    const { row, col } = block;
    const pieceId = textField(payload.pieceId);
    identities.ensureBoardCellIds();
    // The partner's next piece may be in the air already.
    if (peerPiece.piece?.pieceId === pieceId) peerPiece.clear();
    if (deps.grid()[row][col]) return true;
    const cell = deps.createPeerCell(block, payload);
    deps.setOwnershipHalo(cell.obj, deps.peerIndex(), { falling: false });
    cell._dropped = true;
    cell._coopOwnerIndex = deps.peerIndex();
    cell._coopCellId = `piece:${pieceId}`;
    // An anvil sets the one below it to work, which then acts on both boards.
    if (deps.grid()[row + 1]?.[col]?.kind === 'anvil') cell._anvilSettledOn = undefined;
    if (payload.hangs === true) cell.gravity = false;
    deps.grid()[row][col] = cell;
    // The partner links what has changed on the board once his piece has landed, and tells of it then.
    if (payload.replaces === true) deps.applyGravity();
    else resolveWave({ row, col }, textField(payload.resolutionId) || pieceId);
    return true;
  };
}
