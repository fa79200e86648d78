/*
 * Lets a player pick one of the quick messages by direction, with Ctrl and the arrows, Ctrl and a
 * digit, or R1 and the stick or pad. Both devices go through `openBy`, which checks that the match
 * allows it and stops the held piece movement, then `select` marks a direction and `close` may
 * send it. They share one `source` and one `selected`, so the wheel has a single holder at a time.
 * Key events arrive one by one, while the gamepad has to be polled, because its release is noticed
 * only on the next call.
 */
import {
  localizeVersusQuickMessage,
  type QuickDirection,
  type QuickMessage,
  VERSUS_QUICK_DIRECTIONS,
  versusQuickDirectionIndex,
} from '../../../rules/versus/quick-messages';
import { PAD_AXIS, PAD_BUTTON } from '../../../runtime/gamepad-layout';
import { activeChallenge, publishedLobby } from '../../../runtime/lobby-window';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import { showWheelHub, showWheelOpen, showWheelSelection, showWheelTexts } from './quick-wheel-view';

export interface VersusQuickMessageInputDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'performance'> {
  getLang(): string;
  getSelfId(): string | null | undefined;
  getMessages(): readonly QuickMessage[];
  /** Against rivals, or with a partner. */
  isInMatch(): boolean;
  isRunning(): boolean;
  isPaused(): boolean;
  isDemo(): boolean;
  hasBlockingOverlay(): boolean;
  stopHeldMove(): void;
  stopFastDropHold(): void;
  /** Gives an arrow that is still held back to the piece. */
  resumeDirection(direction: QuickDirection): void;
  /** True when it was sent. */
  sendMessage(index: number): boolean | undefined;
  playConfirm(): void;
  consumeKey(event: KeyboardEvent): void;
  markKeyboard(): void;
  markGamepad(): void;
  gamepadButtonPressed(pad: Gamepad, index: number): boolean;
  getGamepadDeadZone(): number;
}

export type QuickWheelSource = '' | 'keyboard' | 'gamepad';

/** Hold Ctrl or R1, point, let go. The handlers answer whether the wheel took the input. */
export interface VersusQuickMessageInput {
  /** What holds the wheel open; empty while it is closed. */
  source(): QuickWheelSource;
  /** Writes the four messages into the wheel. */
  refresh(): void;
  close(options?: { send?: boolean; resumeKeyboardDirection?: boolean }): void;
  handleKeyDown(event: KeyboardEvent): boolean;
  handleKeyUp(event: KeyboardEvent): boolean;
  handleGamepad(pad: Gamepad): boolean;
}

/**
 * Counted from the last message that was really sent: after one at 1000 ms, a try at 1649 is
 * dropped and one at 1650 goes through.
 */
const SEND_INTERVAL_MS = 650;
/**
 * Digits and arrows are matched by position with `VERSUS_QUICK_DIRECTIONS`, so a change of order
 * in one list needs the same change in the others.
 */
const DIGITS = ['1', '2', '3', '4'];
const ARROWS = ['ArrowUp', 'ArrowRight', 'ArrowDown', 'ArrowLeft'];

/**
 * For a key outside the list `indexOf` gives -1, and reading index -1 gives undefined, which
 * callers take as "not mine".
 */
const directionAmong = (keys: readonly string[], { key }: KeyboardEvent): QuickDirection | undefined =>
  VERSUS_QUICK_DIRECTIONS[keys.indexOf(key)];

export function createVersusQuickMessageInput(deps: VersusQuickMessageInputDeps): VersusQuickMessageInput {
  const { document, window, performance } = deps;
  // Holds key codes, so that with both Ctrl keys down the wheel stays open until the second one is
  // released.
  const heldControls = new Set<string>();
  // A Set keeps the order of insertion, so its last entry is the arrow pressed most recently; key
  // repeat does not move an entry.
  const heldDirections = new Set<QuickDirection>();
  let source: QuickWheelSource = '';
  let selected: QuickDirection | null = null;
  let lastSentAt = 0;

  function canUse(): boolean {
    if (!deps.isInMatch() || !deps.isRunning() || deps.isPaused() || deps.isDemo()) return false;
    if (deps.hasBlockingOverlay()) return false;
    const challenge = activeChallenge(window);
    if (challenge?.state !== 'started' || challenge.match?.world.phase !== 'playing') return false;
    const own = challenge.match.players.find(({ id }) => id === deps.getSelfId());
    return own?.status === 'alive' && Boolean(publishedLobby(window)?.connected?.());
  }

  function refresh(): void {
    const messages = deps.getMessages();
    showWheelTexts(document, (index) => localizeVersusQuickMessage(messages[index], deps.getLang()).trim());
  }

  function select(direction: QuickDirection | null): void {
    selected = direction;
    showWheelSelection(document, direction);
  }

  /** True when the wheel is open by this input afterwards; one input may take it over from the other. */
  function openBy(wanted: 'keyboard' | 'gamepad'): boolean {
    // An open wheel is not checked again by `canUse`, so its holder can still steer and release it
    // after the match state has changed.
    if (source === wanted) return true;
    if (!canUse()) return false;
    // What steers the wheel must not steer the piece.
    deps.stopHeldMove();
    deps.stopFastDropHold();
    source = wanted;
    refresh();
    showWheelHub(document, wanted === 'gamepad' ? 'R1' : 'CTRL');
    // On a takeover this drops the direction that the other device had chosen.
    select(null);
    showWheelOpen(document, true);
    return true;
  }

  function sendSlot(direction: QuickDirection): void {
    const now = performance.now();
    // The interval is tested first, so `sendMessage` is not even called too early. A refused
    // message neither starts a new interval nor plays the sound.
    if (now - lastSentAt < SEND_INTERVAL_MS || !deps.sendMessage(versusQuickDirectionIndex(direction)))
      return;
    lastSentAt = now;
    deps.playConfirm();
  }

  function close({ send = false, resumeKeyboardDirection = false } = {}): void {
    const direction = selected;
    // Worked out before the reset below, which empties everything it reads. Only an arrow that is
    // both selected and still down goes back to the piece.
    const resume =
      resumeKeyboardDirection && source === 'keyboard' && direction && heldDirections.has(direction);
    if (send && direction) sendSlot(direction);
    showWheelOpen(document, false);
    select(null);
    source = '';
    heldControls.clear();
    heldDirections.clear();
    // Comes last, so the wheel is already closed and `source` empty when the piece starts to move
    // again.
    if (resume) deps.resumeDirection(direction);
  }

  function take(event: KeyboardEvent): true {
    deps.consumeKey(event);
    deps.markKeyboard();
    return true;
  }

  function pressDigit(event: KeyboardEvent, direction: QuickDirection): boolean {
    // A digit held down repeats; the repeats are swallowed, so one press sends one message.
    if (event.repeat) {
      deps.consumeKey(event);
      return true;
    }
    if (!openBy('keyboard')) return false;
    select(direction);
    take(event);
    close({ send: true });
    return true;
  }

  function pressControl(event: KeyboardEvent): boolean {
    if (!canUse()) return false;
    // The fallback name must be the same as in `handleKeyUp`, or the key would never leave the set
    // and the wheel would stay open.
    heldControls.add(event.code || 'Control');
    return openBy('keyboard') && take(event);
  }

  function pressArrow(event: KeyboardEvent, direction: QuickDirection): boolean {
    // Ctrl with an arrow can open the wheel by itself, for instance when Ctrl is still down after
    // a digit has sent its message and closed it.
    if ((!event.ctrlKey && source !== 'keyboard') || !openBy('keyboard')) return false;
    heldDirections.add(direction);
    select(direction);
    return take(event);
  }

  function handleKeyDown(event: KeyboardEvent): boolean {
    if (event.altKey || event.metaKey) return false;
    const slot = directionAmong(DIGITS, event);
    if (slot && event.ctrlKey) return pressDigit(event, slot);
    if (event.key === 'Control') return pressControl(event);
    const arrow = directionAmong(ARROWS, event);
    return arrow ? pressArrow(event, arrow) : false;
  }

  function handleKeyUp(event: KeyboardEvent): boolean {
    if (source !== 'keyboard') return false;
    const arrow = directionAmong(ARROWS, event);
    if (arrow) {
      heldDirections.delete(arrow);
      // Falls back to the arrow pressed before. With up held and then right, letting go of right
      // selects up again; letting go of up too leaves nothing to send.
      if (selected === arrow) select([...heldDirections].at(-1) ?? null);
    } else if (event.key === 'Control') {
      heldControls.delete(event.code || 'Control');
      // The selection at this moment is what gets sent, so the arrow has to be down still when the
      // last Ctrl is released.
      if (!heldControls.size) close({ send: true, resumeKeyboardDirection: true });
    } else return false;
    deps.consumeKey(event);
    return true;
  }

  /** The stronger axis decides, the vertical one in a tie. */
  function pointedDirection(pad: Gamepad): QuickDirection | null {
    // A pad button counts as a full -1 or 1, ahead of the stick on the same axis; a tilt below the
    // dead zone counts as 0.
    const along = (back: number, forth: number, axis: number): number => {
      if (deps.gamepadButtonPressed(pad, back)) return -1;
      if (deps.gamepadButtonPressed(pad, forth)) return 1;
      const tilt = pad.axes[axis] ?? 0;
      return Math.abs(tilt) >= deps.getGamepadDeadZone() ? tilt : 0;
    };
    const x = along(PAD_BUTTON.left, PAD_BUTTON.right, PAD_AXIS.leftX);
    const y = along(PAD_BUTTON.up, PAD_BUTTON.down, PAD_AXIS.leftY);
    if (!x && !y) return null;
    // With x 0.7 and y -0.6 the answer is right; with 0.6 and -0.6 it is up.
    if (Math.abs(x) > Math.abs(y)) return x < 0 ? 'left' : 'right';
    return y < 0 ? 'up' : 'down';
  }

  function handleGamepad(pad: Gamepad): boolean {
    if (!deps.gamepadButtonPressed(pad, PAD_BUTTON.r1)) {
      // R1 being up matters only to a wheel that the gamepad holds; one held by Ctrl is left
      // alone.
      if (source !== 'gamepad') return false;
      close({ send: true });
      return true;
    }
    if (!openBy('gamepad')) return false;
    // Follows the stick on each poll, so a stick back in the centre before R1 is released cancels
    // the message.
    select(pointedDirection(pad));
    deps.markGamepad();
    return true;
  }

  return { source: () => source, refresh, close, handleKeyDown, handleKeyUp, handleGamepad };
}
