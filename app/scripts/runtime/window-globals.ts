import type { ShownGame } from '../app/page-runtime';
import type { GoogleIdentityState } from '../auth/dialog/google-identity-button';
import type { GoogleIdentityClient } from '../auth/google-identity';
import type { ErrorReporter } from '../boot/error-reporter';
import type { OpenMissionWizard } from '../editor/missions/wizard/dialog';
import type { BotDebugApi } from '../game/bot/automated-play-types';
import type { EditorTerms } from '../legal/editor-terms';
import type { Challenge } from '../rules/wire/challenge';
import type { TrailerTour } from '../trailer/trailer-types';
import type { DesktopBridge } from './desktop-bridge-types';
import type { PublishedLobby } from './lobby-window';

/** Everything that stands on a game's window besides the browser's own. Each may be absent. */
export interface WindowGlobals {
  // Put there by the desktop shell, the page's first scripts and Google's.
  /** Absent on the web and in a bot's game. */
  QuorravelDesktop?: DesktopBridge;
  QuorravelErrorReporter?: ErrorReporter;
  QV_EDITOR_TERMS?: EditorTerms;
  google?: { accounts?: { id?: GoogleIdentityClient } };
  /** Only a bot's window brings a store of its own. */
  persistentStore?: Storage;

  // Set by a page that embeds the game as a showcase.
  __quorravelLandingPresentation?: unknown;
  __landingPresentationMode?: unknown;
  __landingPresentationAudioEnabled?: unknown;

  // Published by the game.
  QUORRAVEL_VERSION?: string;
  __quorravelGoogleIdentityState?: GoogleIdentityState;
  QuorravelVersusLobby?: PublishedLobby | null;
  /** The match being played, as the server told it last. */
  QuorravelActiveChallenge?: Challenge | null;
  QuorravelBot?: BotDebugApi;
  QuorravelTrailerTour?: TrailerTour;
  /** Who plays the trailer's matches. */
  QuorravelTrailerPlayer?: { sub: string };
  /** Only a test build has it. */
  QuorravelTest?: ShownGame;

  // The ways into screens, for as long as these are installed.
  enterMainMenuFromSplash?(source?: string): boolean;
  _startCarouselReady?: boolean;
  _focusMainMenuAfterReturn?(): void;
  openCredits?(): void;
  closeCredits?(): void;
  _openMissionWizard?: OpenMissionWizard;
}
