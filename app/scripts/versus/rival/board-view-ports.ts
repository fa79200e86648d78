import type { VersusInteractionAssemblyPorts } from '../../app/ports/versus-interaction';
import type { LiveRun } from '../match/local-stream/live-run';
import type { OpponentAttackNotices } from './people/attack-notices';

/** What the other compositions of a match give to this one. Read at each use: some are built after it. */
export interface VersusBoardViewNeighbours {
  readonly _versusInvasionState: LiveRun['invasion'];
  readonly _versusAttackState: LiveRun['attack'];
  readonly _versusParasiteSession: LiveRun['parasites'];
  readonly _versusInventoryTransferEffects: { release(): void };
  readonly _opponentAttackNotices: OpponentAttackNotices;
  _restoreVersusQuickMessageBubbles(): void;
}

export type VersusBoardViewPorts = VersusInteractionAssemblyPorts & VersusBoardViewNeighbours;
