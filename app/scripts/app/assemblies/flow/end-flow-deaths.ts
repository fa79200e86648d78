import { createSkullDeathSequence, type SkullDeathSequence } from '../../../game/blocks/skull/death-sequence';
import {
  cancelDeathAnnouncement,
  showDeathAnnouncement,
} from '../../../game/outcome/game-over/death-announcement';
import type { DeathPresentation, GameOverDeps } from '../../../game/outcome/game-over/game-over-types';
import { isJackpotUnderWay } from '../../../game/rewards/jackpot-runtime-state';
import { activeChallenge, lobbyChallenges } from '../../../runtime/lobby-window';
import type { GameResultPorts } from './end-flow-game-result';

/** True while a potion or the level's completion decides the game: no death may cut in. */
export function isGameBeingSaved(api: GameResultPorts): boolean {
  const { _potionLevelCompletion: potion, _levelCompletionState: gates } = api;
  return (
    potion.autoRescueActive || potion.usePending || gates.pendingCascade || Boolean(gates.pendingAdvance)
  );
}

/** Play stands still, and the music knows why. */
export function setupDefeat(api: GameResultPorts): void {
  api._runMode.running = false;
  api.clearCurrent();
  api.resetTimeWarningState();
  api.ZUZeziz.defeat();
}

export function dropRewards(api: GameResultPorts): void {
  api._hudAwards.cancelFlights();
  api._hudAwards.releaseFlights();
  api.triggerScoreCounter();
  if (isJackpotUnderWay(api._jackpotRuntimeState)) api._cancelJackpotSequenceForExit();
  api._abortExperienceRewardFlowForMatchEnd();
}

/** The partner's death stands even if this player has won the level meanwhile. */
export function beginCoopDefeat(api: GameResultPorts): void {
  api._coopSessionState.gameOverActive = true;
  // QUIT would still leave the match, and its record would be lost.
  if (api._pauseSessionController.versusPauseOpen) api.hidePauseMenu();
  // From here on each player goes at their own pace, and one who closes the page takes nothing from the other.
  lobbyChallenges(api.window)?.match?.leave({ notify: false, keepsAnnouncement: true });
  api._potionLevelCompletion.reset();
  api._levelCompletionState.reset();
  api._levelCompletionState.dismissed = true;
  api.hideLevelCompleteBanner();
}

/** In co-op a death has a name. */
function coopName(api: GameResultPorts, coopRemote: boolean): string {
  const playerId = coopRemote ? api._coopSessionState.peerId : api._identity.googleUser?.sub;
  const challenge = activeChallenge(api.window);
  const name =
    challenge && [challenge.host, ...challenge.participants].find(({ id }) => id === playerId)?.name;
  return name || (coopRemote ? '' : api._currentPublicName()) || '';
}

const announceDeath = (
  api: GameResultPorts,
  cause: string,
  { coop, coopRemote }: Pick<DeathPresentation, 'coop' | 'coopRemote'>,
  playSound?: () => void,
): Promise<boolean> =>
  showDeathAnnouncement(api.document, {
    cause,
    language: api.localeForLang(),
    coopName: coop ? coopName(api, coopRemote) : '',
    playSound,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
  });

export const createDeathPresenter =
  (api: GameResultPorts, playSound: () => void): GameOverDeps['presentDeath'] =>
  (cause, game, next) => {
    // A game without a stage has nobody to tell.
    if (!api.document.getElementById('stage')) next();
    else void announceDeath(api, cause, game, playSound).then(next);
  };

/** The skull pulses while the banner already names the death. */
export function createFatalSkull(
  api: GameResultPorts,
  playDeathSound: () => void,
  showGameOver: () => void,
): SkullDeathSequence {
  return createSkullDeathSequence({
    canStart: () => !isGameBeingSaved(api),
    tryAutoPotionRescue: () => api._tryAutoPotionRescue(),
    cancelDeathFlowForAutoPotion() {
      cancelDeathAnnouncement(api.document);
      api._cancelDeathFlowForAutoPotion();
    },
    clearEarthquakeResolution: () => api._clearEarthquakeResolutionState(),
    beginDefeat() {
      setupDefeat(api);
      void announceDeath(api, 'skull', { coop: api._runMode.coop, coopRemote: false });
    },
    playDeathSound,
    showGameOver,
  });
}
