/*
 * Describes the one object through which the lobby's controllers reach each other and their common
 * helpers. The imports are types only, so a controller's module can import this one without a
 * cycle at run time. The controllers do depend on each other in a ring: the stream sends through
 * the socket, the socket passes its messages to the stream, and the session starts and stops the
 * traffic of both.
 */
import type { ChallengeGameMode } from '../../rules/wire/challenge';
import type { VersusChallenges } from '../challenges/challenge-types';
import type { SocialRealtime } from '../stream/socket/social-realtime';
import type { VersusStream } from '../stream/stream-types';
import type { LobbySession } from './lobby-session';
import type { LobbyState } from './lobby-state';
import type { LobbyRequest, LobbyUser, VersusLobbyBridge } from './lobby-types';
import type { EmailDialog } from './players/email-dialog';
import type { FriendStatuses } from './players/friend-statuses';
import type { PlayerDirectory } from './players/player-directory';
import type { PlayerList } from './players/player-list';
import type { LobbyDraft } from './room/lobby-draft';
import type { QuickMessages } from './room/quick-messages';
import type { RoomSelection } from './room/room-selection';
import type { RuleSync } from './room/rule-sync';
import type { RulesDraft } from './room/rules-draft';
import type { RulesPopover } from './room/rules-popover';
import type { ExitConfirmation } from './screen/exit-confirmation';
import type { LobbyFocus } from './screen/lobby-focus';
import type { LobbyShell } from './screen/lobby-shell';
import type { LobbyToast } from './screen/lobby-toast';
import type { LobbyTooltip } from './screen/lobby-tooltip';
import type { VideoCapture } from './video-capture';

/** The lobby's controllers as they see each other. They are made one by one: look a neighbour up when you call it. */
export interface LobbyContext {
  readonly bridge: VersusLobbyBridge;
  /**
   * The object stays the same while its fields change, so it may be taken out of the context once.
   * Copies of its fields go stale.
   */
  readonly state: LobbyState;
  readonly draft: LobbyDraft;

  readonly challenges: VersusChallenges;
  readonly stream: VersusStream;
  readonly socket: SocialRealtime;
  /**
   * Null when the bridge has no `mainMenuActive`, hence the `?.` at its callers.
   */
  readonly banner: { sync(): void; refreshLanguage(): void } | null;

  readonly session: LobbySession;
  readonly statuses: FriendStatuses;
  readonly players: PlayerDirectory;
  readonly list: PlayerList;
  readonly email: EmailDialog;
  readonly room: RoomSelection;
  readonly rules: RulesDraft;
  readonly ruleSync: RuleSync;
  readonly popover: RulesPopover;
  readonly quick: QuickMessages;
  readonly shell: LobbyShell;
  readonly exit: ExitConfirmation;
  readonly focus: LobbyFocus;
  readonly tooltip: LobbyTooltip;
  readonly toast: LobbyToast;
  readonly capture: VideoCapture;

  /**
   * Null while there is no player; the session then works with a null id.
   */
  user(): LobbyUser | null;
  /** With a time limit and cool-downs, for the current account. */
  request: LobbyRequest;
  /**
   * Part of a change of account, so that one player's cool-downs don't hold up the next. New
   * credentials for the same player leave them running.
   */
  clearRateLimits(): void;
  t(key: string): string;
  createElement(tag: keyof HTMLElementTagNameMap, className?: string, text?: string): HTMLElement;
  /** Markup of a line drawing. */
  icon(name: string): string;
  /** Draws everything, while the lobby is open. */
  render(): void;
  refreshLanguage(): void;
  setExperienceMode(mode: ChallengeGameMode | undefined): void;
}
