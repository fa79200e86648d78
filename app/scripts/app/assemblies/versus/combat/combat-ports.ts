import type { VersusAttackSessionState } from '../../../../versus/attacks/attack-session-state';
import type { VersusPendingAttackRegistry } from '../../../../versus/attacks/sending/pending-attacks';
import type { VersusBoardViewComposition } from '../../../../versus/rival/board-view-composition';
import type { OpponentAvatarBubbleQueue } from '../../../../versus/rival/people/bubble-queue';
import type { VersusInteractionAssemblyPorts } from '../../../ports/versus-interaction';

/** What the rival's view and the quick messages give to the combat. */
export interface CombatNeighbours
  extends Pick<
    VersusBoardViewComposition,
    '_clearVersusOpponentAttackNotices' | '_versusLocalBoardActivity'
  > {
  /** One bubble at a time for each portrait, be it a message or a notice. */
  readonly _opponentAvatarBubbleQueue: OpponentAvatarBubbleQueue;
  _versusPlayerDisplayName(playerId: string): string;
  _versusQuickMessageAnchor(playerId: string): Element | null;
}

/** What both halves of the combat write into. */
export interface CombatRecords {
  readonly _versusAttackSession: VersusAttackSessionState;
  readonly _versusPendingAttacks: VersusPendingAttackRegistry;
}

/** The combat is built before most of the game: but for the page and the scene, read these when they are used. */
export type CombatRuntimePorts = VersusInteractionAssemblyPorts & CombatNeighbours;

export type CombatPorts = CombatRuntimePorts & CombatRecords;
