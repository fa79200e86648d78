import type { ChallengePauseSession } from '../../../../versus/challenges/challenge-pause-session';
import type { InterruptedGameSession } from '../../../../versus/interrupted/session';
import type { VersusConnectionGuard } from '../../../../versus/match/connection-guard';
import type { VersusControlsGuideController } from '../../../../versus/match/controls-guide';
import type { VersusWorldLaunchController } from '../../../../versus/match/session/world-launch';

/** What both the lobby and the end of a match work on. */
export interface SessionParts {
  pause: ChallengePauseSession;
  interrupted: InterruptedGameSession;
  connectionGuard: VersusConnectionGuard;
  controlsGuide: VersusControlsGuideController;
  worldLaunch: VersusWorldLaunchController;
  /** Done once the player is back in the menu, unless a solo game comes back instead. */
  keepForMenu(open: (() => unknown) | null): void;
}
