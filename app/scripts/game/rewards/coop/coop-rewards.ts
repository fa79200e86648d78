/*
 * Wires the shared reward view to the game by handing it the ports it needs and returns it as a
 * port of its own. Values passed directly, such as the experience state and the flow session, are
 * taken once, so they must exist on the api before this runs. What is wrapped in a function is
 * looked up at each call and may be replaced or filled in later.
 */
import { BLOCK_DEFS } from '../../../rules/block-table';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { activeChallenge } from '../../../runtime/lobby-window';
import type { CardChoiceDialog } from '../card-choice/card-choice-types';
import { releaseExperienceDialogView } from '../card-choice/card-choice-view';
import type { RewardPorts, RewardSystemParts } from '../reward-ports';
import { createCoopRewardView } from './coop-reward-view';

/** The dialog is built after its shared form. */
const DIALOG_CALLS = [
  'open',
  'applyShared',
  'releaseShared',
  'resetSharedPointers',
] as const satisfies readonly (keyof CardChoiceDialog)[];

/** The rewards that both players of a co-op game see. */
export function createCoopRewards(
  api: RewardPorts,
  { renderCoopCardPointers }: Pick<RewardSystemParts, 'renderCoopCardPointers'>,
) {
  const { document, _runMode: runMode } = api;
  const view = createCoopRewardView({
    ...createDeferredDomainCalls(() => api._experienceDialogController, DIALOG_CALLS),
    document,
    startTimeout: api.startTimeout,
    modal: api._coopModal,
    // Read at each call, so the view follows a change of the player's index or of the level.
    playerIndex: () => api._coopSessionState.playerIndex,
    level: () => api._runProgress.level,
    randomId: () => api.crypto.randomUUID(),
    xpState: api._xpState,
    flowSession: api._xpFlowSession,
    reroll: api._cardReroll.reroll,
    activeRerollCount: api._activeRerollCount,
    rollXPCards: () => api._rollXPCards(),
    board: () => api._gameBoard,
    cardDefs: () => api.CARD_DEFS,
    drainXPQueue: api._drainXPQueue,
    flushDeferredXPReward: api._flushDeferredXPRewardIfReady,
    finishDialogAndContinue: api._finishXPDialogAndContinue,
    resetDialogDom: api._resetXPDialogDom,
    releaseDialogView: releaseExperienceDialogView,
    renderPointers: (owner, indexes) =>
      renderCoopCardPointers(
        document,
        activeChallenge(api.window),
        owner,
        indexes,
        api._languagePreferences.language,
      ),
    // The result is dropped on purpose: the view doesn't wait for the gate to switch.
    setRunning: (running) => void api._playGate.setRunning(running),
    resetGameplayInput: () => api._resetGameplayInputState({ syncGamepadButtons: true }),
    closeSideMenu() {
      // Asks first, so the menu is hidden only when the versus pause is what is open.
      if (api._pauseSessionController.versusPauseOpen) api.hidePauseMenu();
    },
    isModalBlocked: () => runMode.coopModalBlocked,
    resumeGameplayIfNotPaused: () => api.resumeGameplayIfNotPaused(),

    jackpotContexts: api._coopJackpotContexts,
    failedCards: new Set(),
    jackpotState: api._jackpotRuntimeState,
    blockDefs: BLOCK_DEFS,
    prepareJackpotRound: api._jackpotRoundController.prepareRound,
    activateJackpotMotion: api._jackpotMotion.activate,
    applyRemoteJackpotStop: api._jackpotMotion.applyRemoteStop,
    newCascadeState: api._newCascadeState,
  });
  // Checked against the ports without being widened to them, so callers still see the exact type
  // of the view.
  return { _coopRewardView: view } satisfies Partial<RewardPorts>;
}
