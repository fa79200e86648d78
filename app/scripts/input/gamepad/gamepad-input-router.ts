import { PAD_AXIS, PAD_BUTTON, pressedButtons } from '../../runtime/gamepad-layout';
import { DOUBLE_PRESS_MS } from '../pointer/double-press-guard';
import type { GamepadDeviceSession } from './gamepad-device-session';
import type { GamepadGameplaySession } from './gamepad-gameplay';

/** Answers whether it took the frame. `now` is the frame's time in ms. */
type FrameOwner = (pad: Gamepad, now: number) => boolean;

/** Who may take a frame, in the order in which they are asked. */
export interface GamepadFrameOwners {
  handleAudioDebug: FrameOwner;
  disconnectDialogOpen(): boolean;
  /** With the sound of a controller that is back. */
  hideDisconnectDialog(): void;
  handleInfernoIntro(pad: Gamepad, buttonEdge: GamepadDeviceSession['buttonEdge']): boolean;
  handleControlsIntro: FrameOwner;
  handleChallenge(pad: Gamepad, now: number, edge: (index: number) => boolean): boolean;
  handleVersusMenu: FrameOwner;
  /** Looks at the rival's items; the frame goes on. */
  handleOpponentItems(pad: Gamepad): unknown;
  /** The side menu of a match that goes on behind it. */
  versusPauseMenuOpen(): boolean;
  handleOpponentSwitch(pad: Gamepad): boolean;
  handleVirtualKeyboard: FrameOwner;
  creatorHintActive(): boolean;
  continueCreatorHint(): void;
  handleEditorRecent: FrameOwner;
  handleJackpot(pad: Gamepad): boolean;
  handleEditor: FrameOwner;
  /** The classic game reads the controller itself. */
  classicGamepadActive(): boolean;
  handleGlobalButtons(pad: Gamepad): boolean;
  handleHeaderFilters(pad: Gamepad): boolean;
  handleInventory: FrameOwner;
  handleRankings(pad: Gamepad): boolean;
  handleSettings: FrameOwner;
  handleKeyboardScreen: FrameOwner;
  handleVersusQuickMessages(pad: Gamepad): boolean;
}

export interface GamepadInputRouterDeps
  extends GamepadFrameOwners,
    Pick<
      GamepadDeviceSession,
      | 'hasMeaningfulInput'
      | 'buttonPressed'
      | 'buttonEdge'
      | 'axisDir'
      | 'previousButtons'
      | 'setPreviousButtons'
    >,
    Pick<GamepadGameplaySession, 'handleHorizontal' | 'handleDrop' | 'handleBrake' | 'handleItemStick'> {
  /** How often a missing controller may be reported lost, in ms. */
  disconnectCheckMs: number;
  /** How far the right stick has to lean to choose an item. */
  itemDeadZone: number;
  /** The controller was the last device that played. */
  gameplayInUse(): boolean;
  running(): boolean;
  paused(): boolean;
  activeOrFirstGamepad: GamepadDeviceSession['activeOrFirst'];
  setActiveGamepadIndex(index: number): void;
  gamepadConnected(): boolean;
  setGamepadActive(active: boolean): void;
  handleDisconnected(now: number): void;
  syncButtonGlyphs(pad: Gamepad): void;
  setControlInputMode(mode: 'gamepad'): void;
  /** The device that opened the view of the rival's items. */
  opponentItemsViewSource(): string | null | undefined;
  setOpponentItemsView(source: 'gamepad', active: boolean): void;

  gameplayControlsActive(): boolean;
  isCoop(): boolean;
  markGameplayInput(): void;
  canRotateCurrentBlock(): boolean;
  rotateCurrentBlockClockwise(): void;
  hardDrop(): void;
  useSelectedItem(): void;
}

/** Gives the controller's input of each frame to exactly one owner, and to the falling piece if nobody wants it. */
export interface GamepadInputRouter {
  update(now: number): void;
  /** Forgets what is held. */
  reset(): void;
}

export function createGamepadInputRouter(deps: GamepadInputRouterDeps): GamepadInputRouter {
  const { buttonPressed, buttonEdge, axisDir } = deps;
  let polled: Gamepad | null = null;
  let isTurnHeld = false;
  let isSideMenuTurnHeld = false;
  let nextDisconnectCheck = 0;
  /** Buttons with which the boss was answered last: they steer nothing until they are let go. */
  let answers: number[] = [];
  /** When A was last pressed in a dialog or pause menu over the game. */
  let answeredAt = Number.NEGATIVE_INFINITY;

  const edgeOfPolled = (index: number): boolean => buttonEdge(polled, index);
  const stickX = (pad: Gamepad) => axisDir(pad.axes[PAD_AXIS.leftX]);
  const stickY = (pad: Gamepad) => axisDir(pad.axes[PAD_AXIS.leftY]);

  function reset(): void {
    isTurnHeld = false;
    isSideMenuTurnHeld = false;
    deps.handleBrake(false);
  }

  /** No button that is down now fires for the next owner. */
  function syncButtons(pad: Gamepad): true {
    deps.setPreviousButtons(pressedButtons(pad));
    return true;
  }

  /** Besides, the piece stops moving under the dialog. */
  function consume(pad: Gamepad, now: number): void {
    deps.handleHorizontal(0, now);
    deps.handleDrop(false);
    syncButtons(pad);
  }

  function missController(now: number): void {
    reset();
    if (deps.opponentItemsViewSource() === 'gamepad') deps.setOpponentItemsView('gamepad', false);
    if (!deps.gamepadConnected() || now < nextDisconnectCheck) return;
    nextDisconnectCheck = now + deps.disconnectCheckMs;
    deps.handleDisconnected(now);
  }

  function meetController(pad: Gamepad, now: number): void {
    deps.setActiveGamepadIndex(pad.index);
    deps.syncButtonGlyphs(pad);
    nextDisconnectCheck = now + deps.disconnectCheckMs;
    if (!deps.gamepadConnected()) deps.setGamepadActive(true);
    if (deps.hasMeaningfulInput(pad)) deps.setControlInputMode('gamepad');
  }

  /** Followed through every dialog, so that up held into one doesn't turn the piece after it. */
  function readTurn(pad: Gamepad): boolean {
    const wasHeld = isTurnHeld;
    isTurnHeld = buttonPressed(pad, PAD_BUTTON.up) || stickY(pad) < 0;
    return isTurnHeld && !wasHeld;
  }

  function takeDisconnectDialog(): boolean {
    if (!deps.disconnectDialogOpen()) return false;
    deps.hideDisconnectDialog();
    return true;
  }

  function takeInfernoIntro(pad: Gamepad): boolean {
    const previous = [...deps.previousButtons()];
    if (!deps.handleInfernoIntro(pad, buttonEdge)) return false;
    const fresh = pad.buttons.flatMap(({ pressed }, button) => (pressed && !previous[button] ? button : []));
    if (fresh.length > 0) answers = fresh;
    return true;
  }

  function takeCreatorHint(pad: Gamepad): boolean {
    if (!deps.creatorHintActive()) return false;
    const previous = deps.previousButtons();
    if (pad.buttons.some(({ pressed }, index) => pressed && !previous[index])) deps.continueCreatorHint();
    return true;
  }

  function turnPiece(): void {
    if (deps.canRotateCurrentBlock()) deps.rotateCurrentBlockClockwise();
  }

  /** The buttons belong to the side menu, the left stick goes on playing. */
  function steerBehindSideMenu(pad: Gamepad, now: number): void {
    const direction = stickX(pad);
    const vertical = stickY(pad);
    const isTurn = vertical < 0 && !isSideMenuTurnHeld;
    isSideMenuTurnHeld = vertical < 0;
    if (direction !== 0 || vertical > 0 || isTurn) deps.markGameplayInput();
    deps.handleHorizontal(direction, now);
    deps.handleDrop(vertical > 0);
    if (isTurn) turnPiece();
  }

  function takeSideMenu(pad: Gamepad, now: number): boolean {
    if (!deps.versusPauseMenuOpen()) return false;
    steerBehindSideMenu(pad, now);
    return syncButtons(pad);
  }

  /** Dialogs that lie over everything, the match's side menu among them. */
  const isTakenByDialog = (pad: Gamepad, now: number): boolean =>
    takeDisconnectDialog() ||
    takeInfernoIntro(pad) ||
    deps.handleControlsIntro(pad, now) ||
    deps.handleChallenge(pad, now, edgeOfPolled) ||
    deps.handleVersusMenu(pad, now);

  /** What a match does with the controller while its piece goes on as it was. */
  function isTakenByMatch(pad: Gamepad, now: number): boolean {
    deps.handleOpponentItems(pad);
    return takeSideMenu(pad, now) || (deps.handleOpponentSwitch(pad) && syncButtons(pad));
  }

  const isTakenByScreen = (pad: Gamepad, now: number): boolean =>
    deps.handleVirtualKeyboard(pad, now) ||
    takeCreatorHint(pad) ||
    deps.handleEditorRecent(pad, now) ||
    deps.handleJackpot(pad) ||
    deps.handleEditor(pad, now) ||
    deps.classicGamepadActive() ||
    deps.handleGlobalButtons(pad) ||
    deps.handleHeaderFilters(pad) ||
    deps.handleInventory(pad, now) ||
    deps.handleRankings(pad) ||
    deps.handleSettings(pad, now) ||
    deps.handleKeyboardScreen(pad, now) ||
    deps.handleVersusQuickMessages(pad);

  const steers = (pad: Gamepad, button: number): boolean =>
    buttonPressed(pad, button) && !answers.includes(button);

  function horizontalOf(pad: Gamepad): number {
    if (steers(pad, PAD_BUTTON.left)) return -1;
    return steers(pad, PAD_BUTTON.right) ? 1 : stickX(pad);
  }

  function play(pad: Gamepad, now: number, isTurnPressed: boolean): void {
    const direction = horizontalOf(pad);
    const isDrop = steers(pad, PAD_BUTTON.down) || stickY(pad) > 0;
    // Every edge is read on every frame, whatever comes before it.
    const isY = buttonEdge(pad, PAD_BUTTON.y);
    // The second press of a button that was pressed twice is not meant for the piece that the first uncovers.
    const isHardDrop = buttonEdge(pad, PAD_BUTTON.a) && now - answeredAt >= DOUBLE_PRESS_MS;
    const isItem = buttonEdge(pad, PAD_BUTTON.x);
    const isCoop = deps.isCoop();
    const isBrake = isCoop && buttonPressed(pad, PAD_BUTTON.b);
    // A brake held into a dialog is no step back there.
    if (isCoop) buttonEdge(pad, PAD_BUTTON.b);
    const itemX = axisDir(pad.axes[PAD_AXIS.rightX], deps.itemDeadZone);
    const itemY = axisDir(pad.axes[PAD_AXIS.rightY], deps.itemDeadZone);
    const isTurn = isTurnPressed || isY;

    const isActive =
      direction !== 0 || isDrop || isBrake || itemX !== 0 || itemY !== 0 || isTurn || isHardDrop || isItem;
    if (isActive) deps.markGameplayInput();

    deps.handleHorizontal(direction, now);
    deps.handleDrop(isDrop);
    deps.handleBrake(isBrake);
    // Before the item is used: the player means the one just chosen.
    deps.handleItemStick(itemX, itemY, now);
    if (isTurn) turnPiece();
    if (isHardDrop) deps.hardDrop();
    if (isItem) deps.useSelectedItem();
  }

  function update(now: number): void {
    deps.handleBrake(false);
    const lockActive = deps.gameplayInUse() && (deps.running() || deps.paused());
    const pad = deps.activeOrFirstGamepad({ lockActive });
    polled = pad;
    if (!pad) {
      missController(now);
      return;
    }
    meetController(pad, now);
    if (deps.handleAudioDebug(pad, now)) {
      consume(pad, now);
      return;
    }
    answers = answers.filter((button) => buttonPressed(pad, button));
    const isTurnPressed = readTurn(pad);
    const wasPaused = deps.paused();
    const isFreshA = buttonPressed(pad, PAD_BUTTON.a) && !deps.previousButtons()[PAD_BUTTON.a];
    const isDialogs = isTakenByDialog(pad, now);
    if (isFreshA && (isDialogs || wasPaused)) answeredAt = now;
    if (isDialogs) consume(pad, now);
    else if (isTakenByMatch(pad, now)) return;
    else if (isTakenByScreen(pad, now) || !deps.gameplayControlsActive()) {
      answers = [];
      consume(pad, now);
    } else play(pad, now, isTurnPressed);
  }

  return { update, reset };
}
