/*
 * Works out the factor by which a co-op player's piece is slowed. The partner's piece and the open
 * air missions give an automatic factor, and the brake rule combines it with the held brake.
 * Everything is asked for anew on each call, so the result follows the current state of the game.
 */
import { ANVIL_TYPE } from '../../rules/block-table';
import type { RunMode } from '../engine/types';
import type { Mission } from '../outcome/types';
import type { CoopPeerPiece, CoopPieceRules } from './coop-piece-rules';
import type { FallSpeedDeps } from './fall/fall-speed';

export interface CoopFallMultiplierDeps
  extends Pick<CoopPieceRules, 'coopAirFallMultiplier' | 'coopBrakeMultiplier'> {
  runMode: Pick<RunMode, 'coop' | 'adminBot' | 'demo' | 'paused'>;
  peer(): CoopPeerPiece | null;
  playerIndex(): number;
  currentY(): number;
  missions(): readonly Mission[];
  /** Whether the player holds the brake, on the keyboard or the controller. */
  brakeHeld(): boolean;
}

/**
 * A mission with 2 of 3 done is open; at 3 of 3 it no longer counts.
 */
const isOpenAirMission = ({ kind, linkSize, completed, count }: Mission): boolean =>
  (kind === 'air' || linkSize === 'air') && completed < count;

/** What a partner in the air and the brake leave of the falling speed. */
export function createCoopFallMultiplier(deps: CoopFallMultiplierDeps): FallSpeedDeps['coopFallMultiplier'] {
  const { runMode } = deps;
  return (piece, delta, normalSpeed) => {
    // A factor of 1 leaves the speed unchanged outside co-op.
    if (!runMode.coop) return 1;
    // This switches off only the held brake. Giving way to the partner goes on for a bot, a demo
    // or a paused game.
    const playedByHand = !runMode.adminBot && !runMode.demo && !runMode.paused;
    return deps.coopBrakeMultiplier({
      piece,
      active: true,
      held: playedByHand && deps.brakeHeld(),
      automatic: deps.coopAirFallMultiplier({
        active: true,
        local: piece,
        peer: deps.peer(),
        y: deps.currentY(),
        playerIndex: deps.playerIndex(),
        anvilType: ANVIL_TYPE,
        pendingAirMission: deps.missions().some(isOpenAirMission),
      }),
      normalSpeed,
      delta,
    });
  };
}
