/*
 * Connects the board's key actions to the ports of the game. Most callbacks look up their port or
 * mode flag when a key is handled, so one set of actions serves through changes of mode. Moves and
 * fast drops go through the held input as well, which lets a key pressed while the game isn't
 * running still count afterwards. The testing actions change score, XP, missions or level through
 * the same ports.
 */
import type { GamePorts } from '../app/ports/game-ports';
import type { HeldGameplayInput, MoveDirection } from '../game/piece/types';
import { createGameplayKeyActions, type GameplayKeyActions } from './gameplay-key-actions';

const DEBUG_XP = 250;
const DEBUG_SCORE_STEP = 50;

export interface GameplayKeyActionPorts
  extends Pick<
    GamePorts,
    | '_addToXP'
    | '_canRotateCurrentBlock'
    | '_canUseTestingShortcuts'
    | '_consumeGameplayKey'
    | '_inferno'
    | '_latestPhysicalKeyboardGameplayHold'
    | '_launchAdminJackpotTest'
    | '_markKeyboardGameplayInput'
    | '_missionState'
    | '_openAdminUpgradeSelector'
    | '_requestBoardFlip'
    | '_rotateCurrentBlockClockwise'
    | '_runMode'
    | '_runProgress'
    | '_setPortalSlideDirFromInput'
    | '_survivalRun'
    | '_updateRankDisplay'
    | '_useItemSlot'
    | '_versusHorizontalInputDirection'
    | 'advanceLevelFromMissions'
    | 'hardDrop'
    | 'moveLeft'
    | 'moveRight'
    | 'startFastDrop'
    | 'triggerScoreCounter'
    | 'updateMissionUI'
    | 'updateUI'
  > {
  now(): number;
  pause(): void;
  cycleBot(): void;
  /** What keys hold: made after the key actions. */
  heldInput(): HeldGameplayInput;
  startHeldMove(direction: MoveDirection): void;
  /** From 0 up to 1. */
  random(): number;
}

/** The keys of the board, bound to the game that runs. */
export function createGameplayKeyActionRuntime(api: GameplayKeyActionPorts): GameplayKeyActions {
  // The object is taken once and its flags are read on each call, so the modes have to be changed
  // on this object and not by replacing it.
  const { _runMode: runMode } = api;

  function moveHorizontal(requested: -1 | 1): void {
    // Mapped before the branch, so that the stored direction and the immediate step agree. If the
    // controls are reversed, a requested -1 becomes 1 and the piece goes right.
    const direction = api._versusHorizontalInputDirection(requested);
    if (!runMode.running) {
      // The next piece moves as soon as it is there.
      api.heldInput().direction = direction;
      return;
    }
    api._setPortalSlideDirFromInput(direction);
    // Starting the hold only sets up the repeats; the first step is the direct call below, with
    // false because it doesn't come from the buffer.
    api.startHeldMove(direction);
    if (direction < 0) api.moveLeft(false);
    else api.moveRight(false);
  }

  function addDebugScore(multiplier: number): void {
    // Gives 20 to 59 steps. A random value of 0.5 makes 20 + 20 = 40 steps, which is 40 * 50 =
    // 2000 points at a multiplier of 1.
    const steps = Math.floor(api.random() * 40) + 20;
    api._runProgress.score += steps * DEBUG_SCORE_STEP * multiplier;
    api.updateUI({ preserveScore: true });
    api._updateRankDisplay();
    api.triggerScoreCounter();
  }

  function skipTestingLevel(): void {
    // A level that was skipped isn't reported as finished.
    runMode.testingLevelSkip = true;
    // The flag has to be set before the level advances, and the finally clears it even if a step
    // throws; otherwise later levels would count as skipped too.
    try {
      // `completed` is a count and not a flag, so a mission is finished by raising it to its
      // target.
      for (const mission of api._missionState.currentMissions) mission.completed = mission.count;
      api.updateMissionUI();
      api.advanceLevelFromMissions();
    } finally {
      runMode.testingLevelSkip = false;
    }
  }

  return createGameplayKeyActions({
    isRunning: () => runMode.running,
    isCoop: () => runMode.coop,
    isDemo: () => runMode.demo,
    // Calls through `api` keep its `this` and find a port that is replaced later; `now`, `pause`
    // and `cycleBot` are read once, when the actions are made.
    consume: (event) => api._consumeGameplayKey(event),
    markKeyboardInput: () => api._markKeyboardGameplayInput(),
    now: api.now,
    canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
    pause: api.pause,
    moveHorizontal,
    fastDrop() {
      // Held between two pieces, it acts on the next.
      api.heldInput().downHeld = true;
      if (runMode.running) api.startFastDrop();
    },
    holdsDrop: () => api._latestPhysicalKeyboardGameplayHold('drop') !== null,
    hardDrop: () => api.hardDrop(),
    canRotate: () => api._canRotateCurrentBlock(),
    rotate: () => api._rotateCurrentBlockClockwise(),
    useItemSlot: (slot) => api._useItemSlot(slot),
    cycleBot: api.cycleBot,
    addDebugScore,
    addDebugXp: () => api._addToXP(DEBUG_XP),
    openAdminUpgrades: () => api._openAdminUpgradeSelector(),
    launchAdminJackpot: () => api._launchAdminJackpotTest(),
    requestBoardFlip: () => void api._requestBoardFlip(),
    skipTestingLevel,
    // Both are needed: the mode can be on while the inferno itself isn't active.
    isInfernoActive: () => runMode.inferno && api._inferno.active,
    damageInferno: (amount) => api._inferno.damage(amount),
    isSurvivalActive: () => runMode.survival,
    advanceSurvivalLevel: () => api._survivalRun.advanceLevel(),
  });
}
