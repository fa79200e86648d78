import type { GamePorts } from '../../app/ports/game-ports';
import { activeChallenge } from '../../runtime/lobby-window';
import { isStartScreenShown } from '../../runtime/start-screen';
import { isJackpotUnderWay } from '../rewards/jackpot-runtime-state';

/** Everything for which play stands still. */
export type PlayHold =
  | 'no game'
  | 'menu'
  | 'pause'
  | 'co-op dialog'
  | 'level start'
  | 'saved game'
  | 'countdown'
  | 'controls intro'
  | 'creator hint'
  | 'hint'
  | 'story'
  | 'boss finale'
  | 'card choice'
  | 'card gifts'
  | 'jackpot'
  | 'potion rescue'
  | 'board exchange'
  | 'world shift'
  | 'moving columns'
  | 'lost picture'
  | 'level won'
  | 'skull death'
  | 'game over'
  | 'match over'
  | 'match begins';

/** Decides when play may go on. Whoever ends a reason asks; whoever has one just stops the game. */
export interface PlayGate {
  /** Whether play is held, leaving these reasons aside. */
  isHeld(apart?: readonly PlayHold[]): boolean;
  isHeldBy(...reasons: PlayHold[]): boolean;
  /**
   * False stops play. True asks for it, and is the only way to it: the answer tells whether the game runs
   * then. Somebody who isn't there finds it in its pause menu.
   */
  setRunning(running: boolean, apart?: readonly PlayHold[]): boolean;
}

export type PlayGatePorts = Pick<
  GamePorts,
  | '_adminUpgradeFlow'
  | '_appFocusSession'
  | '_controlsIntro'
  | '_creatorHint'
  | '_gamepadDisconnect'
  | '_gameplayFrameSlot'
  | '_inferno'
  | '_infernoIntro'
  | '_isLevelStarting'
  | '_isSoloGameReturning'
  | '_jackpotRuntimeState'
  | '_levelActivation'
  | '_levelCompletionState'
  | '_levelIntroSequence'
  | '_pauseSessionController'
  | '_pauseViewController'
  | '_potionLevelCompletion'
  | '_restorePhysicalKeyboardGameplayHolds'
  | '_runMode'
  | '_skullDeathSequence'
  | '_specialIntroSession'
  | '_syncChallengePause'
  | '_versusAttackState'
  | '_versusBoardExchangeSession'
  | '_versusInterruptedGameSession'
  | '_versusWorldShift'
  | '_webglRecovery'
  | '_xpFlowSession'
  | '_xpState'
  | 'document'
  | 'enqueueMicrotask'
  | 'showPauseMenu'
  | 'window'
>;

/** Each reason is read from its owner when somebody asks, so that none can outlive it. */
const createHolds = (api: PlayGatePorts): Record<PlayHold, () => boolean> => ({
  'no game': () => api._gameplayFrameSlot.current === null,
  menu: () => isStartScreenShown(api.document),
  // The side menu of a match lies beside a game that goes on.
  pause: () =>
    api._runMode.paused ||
    (api._pauseViewController.isActive() && !api._pauseSessionController.versusPauseOpen),
  'co-op dialog': () => api._runMode.coopModalBlocked,

  'level start': () => api._levelActivation.pending || api._isLevelStarting(),
  'saved game': () => api._isSoloGameReturning(),
  countdown: () => api._levelIntroSequence.counting,
  'controls intro': () => api._controlsIntro.active(),
  'creator hint': () => api._creatorHint.key !== '',
  hint: () => api._specialIntroSession.active || api._specialIntroSession.closing,
  story: () => api._infernoIntro.active,
  'boss finale': () => api._inferno.active && api._inferno.phase === 'finale',

  'card choice': () => api._xpState.dialogOpen || api._xpState.dialogClosing || api._xpFlowSession.playWaits,
  'card gifts': () => api._adminUpgradeFlow.isOpen(),
  jackpot: () => isJackpotUnderWay(api._jackpotRuntimeState),
  'potion rescue': () => api._potionLevelCompletion.autoRescueActive,

  'board exchange': () => api._versusBoardExchangeSession.state() !== null,
  'world shift': () => (api._versusWorldShift.state()?.phase ?? 'playing') !== 'playing',
  'moving columns': () => Boolean(api._versusAttackState.shrinkZone),
  'lost picture': () => api._webglRecovery.lost,

  'level won'() {
    const gates = api._levelCompletionState;
    // Until its last cascade rests, a won level is played on.
    const isDecided = Boolean(gates.pendingAdvance) && !gates.pendingCascade;
    return isDecided || gates.waitingForXPReward || gates.waitingForSpace || gates.advancingThroughMap;
  },
  'skull death': () => api._skullDeathSequence.getObject() !== null,
  'game over': () => api._levelCompletionState.dismissed,
  'match over': () => api._runMode.versus && Boolean(activeChallenge(api.window)?.match?.result),
  'match begins'() {
    const { versus, coop } = api._runMode;
    const { starting, snapshot } = api._versusInterruptedGameSession;
    return !versus && !coop && starting && snapshot !== null;
  },
});

export function createPlayGate(api: PlayGatePorts): PlayGate {
  const holds = createHolds(api);
  const reasons = Object.keys(holds) as PlayHold[];

  const isHeldBy = (...asked: PlayHold[]): boolean => asked.some((reason) => holds[reason]());
  const isHeld = (apart: readonly PlayHold[] = []): boolean =>
    reasons.some((reason) => !apart.includes(reason) && holds[reason]());

  /** The player may have gone, to a match's room or out of the room, while something held the game. */
  function awaitPlayer(): void {
    api._syncChallengePause();
    const { running, versus, coop, demo, adminBot } = api._runMode;
    if (!running || versus || coop || demo || adminBot) return;
    if (api._appFocusSession.isAway()) api.showPauseMenu();
    else if (api._gamepadDisconnect.takeMissed()) api.showPauseMenu({ gamepadDisconnected: true });
  }

  return Object.freeze<PlayGate>({
    isHeld,
    isHeldBy,
    setRunning(running, apart) {
      const { _runMode: runMode } = api;
      if (!running) runMode.running = false;
      else if (!runMode.running && !isHeld(apart)) {
        runMode.running = true;
        awaitPlayer();
        // A key that is still down moves the piece, once whoever started play has brought it.
        api.enqueueMicrotask(api._restorePhysicalKeyboardGameplayHolds);
      }
      return runMode.running;
    },
  });
}
