import { isInTextField } from '../runtime/gameplay-keys';

export interface GameplayKeyActionDeps {
  isRunning(): boolean;
  isCoop(): boolean;
  isDemo(): boolean;
  /** Keeps the key from the page and from every other listener. */
  consume(event: KeyboardEvent): void;
  markKeyboardInput(): void;
  /** Milliseconds. */
  now(): number;
  canUseTestingShortcuts(): boolean;

  pause(): void;
  /** −1 and +1 as the key says, whatever the controls make of it. */
  moveHorizontal(requested: -1 | 1): void;
  fastDrop(): void;
  /** False for a drop key that has answered a dialog and is still down. */
  holdsDrop(): boolean;
  hardDrop(): void;
  canRotate(): boolean;
  rotate(): void;
  /** Slots count from 1. */
  useItemSlot(slot: number): void;

  cycleBot(): void;
  addDebugScore(multiplier: number): void;
  addDebugXp(): void;
  openAdminUpgrades(): void;
  launchAdminJackpot(): void;
  requestBoardFlip(): void;
  skipTestingLevel(): void;
  isInfernoActive(): boolean;
  damageInferno(amount: number): void;
  isSurvivalActive(): boolean;
  advanceSurvivalLevel(): void;
}

/** What each key does to the board. */
export interface GameplayKeyActions {
  (event: KeyboardEvent): void;
  /** Whoever looks away may let go unheard: neither Space nor the key that adds testing score counts as held. */
  resetDebugScoreHold(): void;
  handleKeyUp(event: KeyboardEvent): void;
}

const TESTING_DAMAGE = 1000;

/** Testing score grows with the time in ms for which its key is held. */
const debugScoreMultiplier = (heldMs: number): number => (heldMs >= 2000 ? 100 : heldMs >= 1000 ? 10 : 1);

export function createGameplayKeyActions(deps: GameplayKeyActionDeps): GameplayKeyActions {
  let scoreHoldStart: number | null = null;
  /** Space went down over the board: one that has answered a dialog drops nothing by being held. */
  let spaceDrops = false;

  function mark(event: KeyboardEvent): void {
    deps.consume(event);
    deps.markKeyboardInput();
  }

  function testingShortcut(event: KeyboardEvent, act: () => void): void {
    if (event.repeat || !deps.isRunning() || !deps.canUseTestingShortcuts()) return;
    deps.consume(event);
    act();
  }

  function move(event: KeyboardEvent, direction: -1 | 1): void {
    mark(event);
    // A held key repeats at the game's pace, not at the system's.
    if (!event.repeat) deps.moveHorizontal(direction);
  }

  function addScore(event: KeyboardEvent): void {
    if (!deps.isRunning() || !deps.canUseTestingShortcuts()) {
      scoreHoldStart = null;
      return;
    }
    deps.consume(event);
    const now = deps.now();
    if (!event.repeat || scoreHoldStart === null) scoreHoldStart = now;
    deps.addDebugScore(debugScoreMultiplier(now - scoreHoldStart));
  }

  function skipAhead(): void {
    if (deps.isInfernoActive()) deps.damageInferno(TESTING_DAMAGE);
    else if (deps.isSurvivalActive()) deps.advanceSurvivalLevel();
    else deps.skipTestingLevel();
  }

  function useItem(event: KeyboardEvent): void {
    if (event.repeat || !deps.isRunning()) return;
    mark(event);
    deps.useItemSlot(Number(event.key));
  }

  function act(event: KeyboardEvent): void {
    switch (event.key) {
      case 'Shift':
        // The brake follows the key itself.
        if (deps.isCoop() && deps.isRunning()) mark(event);
        return;
      case 'ArrowLeft':
      case 'a':
      case 'A':
        move(event, -1);
        return;
      case 'ArrowRight':
      case 'd':
      case 'D':
        move(event, 1);
        return;
      case 'ArrowDown':
      case 's':
      case 'S':
        mark(event);
        if (!event.repeat || deps.holdsDrop()) deps.fastDrop();
        return;
      case ' ':
        mark(event);
        if (!event.repeat) spaceDrops = true;
        if (spaceDrops && deps.isRunning()) deps.hardDrop();
        return;
      case 'ArrowUp':
      case 'w':
      case 'W':
        if (event.repeat || !deps.canRotate()) return;
        mark(event);
        deps.rotate();
        return;
      case 'p':
      case 'P':
        if (event.repeat || !deps.isRunning()) return;
        deps.consume(event);
        deps.pause();
        return;
      case '1':
      case '2':
      case '3':
      case '4':
      case '5':
      case '6':
      case '7':
      case '8':
      case '9':
        useItem(event);
        return;

      case 'b':
      case 'B':
        if (!deps.isDemo()) testingShortcut(event, deps.cycleBot);
        return;
      case 'h':
      case 'H':
        addScore(event);
        return;
      case 'x':
      case 'X':
        testingShortcut(event, deps.addDebugXp);
        return;
      case 'c':
      case 'C':
        testingShortcut(event, deps.openAdminUpgrades);
        return;
      case 'j':
      case 'J':
        testingShortcut(event, deps.launchAdminJackpot);
        return;
      case 'r':
      case 'R':
        // With a modifier it reloads the page.
        if (event.ctrlKey || event.metaKey || event.altKey || isInTextField(event.target)) return;
        testingShortcut(event, deps.requestBoardFlip);
        return;
      case 'l':
      case 'L':
        testingShortcut(event, skipAhead);
    }
  }

  return Object.assign(act, {
    resetDebugScoreHold() {
      scoreHoldStart = null;
      spaceDrops = false;
    },
    handleKeyUp(event: KeyboardEvent) {
      if (event.key === ' ') spaceDrops = false;
      if (event.code === 'KeyH' || event.key.toLowerCase() === 'h') scoreHoldStart = null;
    },
  });
}
