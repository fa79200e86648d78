import type { MoveDirection } from '../types';

export interface HorizontalCaptureState {
  running: boolean;
  paused: boolean;
  demo: boolean;
  startScreenHidden: boolean;
  adminBot: boolean;
  blockingOverlay: boolean;
  /** A quick message is being typed. */
  quickMessageActive: boolean;
  /** The match has a wheel of quick messages. */
  hasQuickMessages: boolean;
  ctrlKey: boolean;
  /** The level's end waits for the player's confirmation. */
  waitingForSpace: boolean;
  /** The phase of the bonus tally at the level's end, if there is one. */
  bonusPhase?: string | null;
}

/** Whether Left and Right belong to the board. */
export function canCaptureGameplayHorizontalInput(state: HorizontalCaptureState): boolean {
  if (!state.running || state.paused || state.demo || !state.startScreenHidden || state.adminBot)
    return false;
  if (state.blockingOverlay || state.quickMessageActive || state.waitingForSpace) return false;
  // With Ctrl, an arrow picks a message on the wheel.
  if (state.hasQuickMessages && state.ctrlKey) return false;
  return !state.bonusPhase || state.bonusPhase === 'done';
}

export interface GameplayHorizontalKeyDeps {
  canMove(event: KeyboardEvent): boolean;
  /** Keeps the key from the page and from every other listener. */
  consume(event: KeyboardEvent): void;
  markKeyboardInput(): void;
  /** Turns the direction around while the controls are reversed. */
  inputDirection(dir: MoveDirection): MoveDirection;
  setPortalSlideDirection(dir: MoveDirection): void;
  startHeldMove(dir: MoveDirection): void;
  moveLeft(): void;
  moveRight(): void;
}

/** Answers whether the board took the key. */
export function createGameplayHorizontalKeyHandler(
  deps: GameplayHorizontalKeyDeps,
): (event: KeyboardEvent) => boolean {
  return (event) => {
    if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return false;
    if (!deps.canMove(event)) return false;
    deps.consume(event);
    deps.markKeyboardInput();
    // A held key repeats at the game's pace, not at the system's.
    if (event.repeat) return true;
    const dir = deps.inputDirection(event.key === 'ArrowRight' ? 1 : -1);
    deps.setPortalSlideDirection(dir);
    deps.startHeldMove(dir);
    if (dir < 0) deps.moveLeft();
    else deps.moveRight();
    return true;
  };
}

export interface HorizontalInputSession {
  bind(): void;
  release(): void;
  active(): boolean;
}

/**
 * Listens before every other key handler of the page: a menu that outlives a screen change can't take
 * Left or Right from a live board.
 */
export function createHorizontalInputSession(deps: {
  document: Pick<Document, 'addEventListener' | 'removeEventListener'>;
  onKeyDown(event: KeyboardEvent): unknown;
}): HorizontalInputSession {
  let bound = false;
  const listener = (event: KeyboardEvent): void => void deps.onKeyDown(event);
  return {
    bind() {
      if (bound) return;
      bound = true;
      deps.document.addEventListener('keydown', listener, { capture: true });
    },
    release() {
      bound = false;
      deps.document.removeEventListener('keydown', listener, { capture: true });
    },
    active: () => bound,
  };
}
