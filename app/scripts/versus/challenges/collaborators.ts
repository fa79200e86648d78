/** What the challenge service makes and leans on besides the lobby. */
import type { PlayerPiece } from '../../rules/versus/player-pieces';
import type { VersusRules } from '../../rules/versus/versus-rules';
import type { Challenge } from '../../rules/wire/challenge';
import type { VersusMatch, VersusMatchBridge } from '../match/session/versus-match-types';
import type { ChallengeBridge, SendMatchAction } from './challenge-types';

/** Something that follows the snapshots and has a screen of its own. */
interface MatchOverlay {
  ingest(challenge: Challenge): void;
  visible(): boolean;
  handleGamepad(pad: Gamepad, now: number, edge: (index: number) => boolean): boolean;
  refreshLanguage(): void;
  reset(): void;
}

export interface VersusWorlds extends MatchOverlay {
  /** Closes the picker when its challenge has ended. */
  syncInitial(challenge: Challenge): void;
  reportFinish(level: number): Promise<boolean>;
  reportLevel(level: number, score: number): Promise<boolean>;
}

type Shared = 'environment' | 'user' | 'language' | 'confirm';

export interface VersusWorldsBridge
  extends Pick<
    ChallengeBridge,
    Shared | 'worlds' | 'navigate' | 'onWorldStarted' | 'contentName' | 'contentImage'
  > {
  send: SendMatchAction;
  serverNow(): number;
  cancelSelection(challengeId: string): Promise<boolean>;
}

/** The player's chess piece on this machine, and the control that changes it. */
export interface ChallengePieces {
  remembered(playerId: string): PlayerPiece;
  remember(playerId: string, piece: PlayerPiece): void;
  /** The neighbour among the pieces that this player may use. */
  next(playerId: string, piece: PlayerPiece, direction: number): PlayerPiece;
  selector(options: {
    challenge: Challenge;
    playerId: string;
    piece: PlayerPiece;
    language: string;
    editable: boolean;
    disabled: boolean;
  }): HTMLElement;
  reconcile(previousRoot: HTMLElement, nextNodes: HTMLElement[]): void;
}

export interface ChallengeCollaborators {
  createMatch(bridge: VersusMatchBridge): VersusMatch;
  createWorlds(bridge: VersusWorldsBridge): VersusWorlds;
  pieces: ChallengePieces;
  competitiveLevel(rules: VersusRules, fixedContent: boolean): number;
}
