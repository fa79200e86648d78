/*
 * Shows the guide to the controls as an overlay and lets keyboard, pointer and controller answer
 * it. `show` decides whether the guide is due, mounts and binds it, and returns a promise that
 * `close` settles. `overlay` tells whether the guide is open, and handlers that outlive it check
 * that first. The listeners of one showing hang on one abort controller, while the key listener
 * for matches stays from `bind` to `release`. Unless told that the others know, closing reports to
 * the lobby in a match and to the partner in co-op.
 */
import { mountControlsIntroView, releaseControlsIntroView } from '../game/launch/intros/controls-intro-view';
import { isConfirmKey } from '../runtime/dialog-keys';
import { PAD_AXIS, PAD_BUTTON } from '../runtime/gamepad-layout';
import { isControllerKeyEvent } from '../runtime/gameplay-keys';
import { onPointed } from '../runtime/hidden-pointer';
import { activeChallenge, lobbyChallenges } from '../runtime/lobby-window';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { isForVersusNotice } from '../runtime/versus-notices';

/** Whose controls the guide shows. */
export type ControlsIntroMode = 'campaign' | 'versus' | 'coop';

export interface ControlsIntroDeps {
  document: Document;
  window: RuntimeWindow;
  translate(key: string): string;
  translateMountedDom(root: ParentNode, translate: (key: string) => string): void;
  getCoopMode(): boolean;
  sendCoopHelperClose(key: string): unknown;
  shouldPersistGameplayHelperSeen(): boolean;
  markSeenHelper(key: string, version: number): unknown;
  gameplayTipsEnabledForSession(): boolean;
  hasSeenHelper(key: string, version: number): boolean;
  markGameplayHelperPresented(key: string, version: number): unknown;
  onCoopHelperOpened(key: string, descriptor: { type: 'controls'; version: number }): unknown;
  drainCoopHelperOpens(): unknown;
  setControlInputMode(mode: 'gamepad' | 'keyboard'): unknown;
  isBackActionKey(event: KeyboardEvent): boolean;
  resetGamepadMenuRepeat(): void;
  gamepad: {
    buttonEdge(pad: Gamepad, index: number): boolean;
    buttonPressed(pad: Gamepad, index: number): boolean;
    axisDir(value: number): number;
    playMoveSound(): unknown;
    /** The repeat of a held direction, one for every menu and dialog. */
    getRepeat(): { key: string; at: number };
    /**
     * `at` is the time from which a direction that is still held may move the selection again.
     */
    setRepeat(repeat: { key: string; at: number }): void;
  };
  CONTROLS_INTRO_HELPER_KEY: string;
  CONTROLS_TOUCH_INTRO_HELPER_KEY: string;
  CONTROLS_INTRO_HELPER_VERSION: number;
  VERSUS_CONTROLS_INTRO_HELPER_KEY: string;
  VERSUS_CONTROLS_INTRO_HELPER_VERSION: number;
  COOP_CONTROLS_INTRO_HELPER_KEY: string;
  COOP_CONTROLS_INTRO_HELPER_VERSION: number;
}

/** The guide to the controls, over everything else. */
export interface ControlsIntroController {
  /** Settles with true when the guide has closed, with false at once when it isn't due. */
  show(options?: { force?: boolean; mode?: ControlsIntroMode }): Promise<boolean>;
  /** `hideNext`: never again. `synchronized`: the others know already. */
  close(options?: { hideNext?: boolean; synchronized?: boolean }): void;
  setSelected(index: number): void;
  moveSelection(delta: number): void;
  activateSelected(): void;
  /** Shows this step of every key label that changes. */
  setCycleFrame(frame: number): void;
  /** Of the mode that is shown, unless another is given. */
  helperKey(mode?: ControlsIntroMode): string;
  helperVersion(mode?: ControlsIntroMode): number;
  active(): boolean;
  mode(): ControlsIntroMode;
  selectedIndex(): number;
  /** True when the guide has taken the controller's frame. */
  handleGamepad(pad: Gamepad, now: number): boolean;
  /** To be called before any dialog opens, so that a match's guide hears of the keys ahead of them all. */
  bind(): void;
  release(): void;
}

const HIDE_NEXT_ID = 'controls-intro-hide-next';
const CLOSE_ID = 'controls-intro-ok';
/**
 * The query returns the buttons in document order, not in the order written here, so the indexes
 * rest on how the view lays them out.
 */
const BUTTONS = `#${HIDE_NEXT_ID}, #${CLOSE_ID}`;
/**
 * Holds while both buttons are present. When only the closing button is left, `setSelected` wraps
 * 1 round to 0, which is that button again.
 */
const CLOSE_INDEX = 1;

/** The ways to do the same thing. The labels take turns. */
function keyHints(translate: (key: string) => string): Readonly<Record<string, readonly string[]>> {
  const hold = (key: string): string => translate('controls.holdKey').replace('{key}', key);
  return {
    move: ['A / D', '← / →', translate('controls.click')],
    softDrop: [hold('S'), hold('↓'), translate('controls.holdClick')],
    items: ['1 – 9', translate('controls.clickItem')],
    rotate: ['W', '↑', translate('controls.rightClick')],
  };
}
const CYCLE_MS = 2000;

const FIRST_REPEAT_MS = 300;
const REPEAT_MS = 180;

const TITLES: Readonly<Record<ControlsIntroMode, string>> = {
  campaign: 'controls.title',
  versus: 'controls.versusTitle',
  coop: 'controls.coopTitle',
};

const STEP_BY_KEY: ReadonlyMap<string, -1 | 1> = new Map([
  ['ArrowLeft', -1],
  ['ArrowUp', -1],
  ['ArrowRight', 1],
  ['ArrowDown', 1],
]);

export function createControlsIntroController(deps: ControlsIntroDeps): ControlsIntroController {
  const { document, window, gamepad } = deps;
  let overlay: HTMLElement | null = null;
  let finish: (() => void) | null = null;
  let selected = 0;
  let mode: ControlsIntroMode = 'campaign';
  let cycleTimer = 0;
  let listeners: AbortController | null = null;

  // The default is read at each call, so it follows the mode last asked for. In the campaign,
  // touch tablets have a key of their own but share the version with the keyboard guide.
  function helperKey(of: ControlsIntroMode = mode): string {
    if (of === 'versus') return deps.VERSUS_CONTROLS_INTRO_HELPER_KEY;
    if (of === 'coop') return deps.COOP_CONTROLS_INTRO_HELPER_KEY;
    const isTouch = document.documentElement.classList.contains('is-touch-tablet');
    return isTouch ? deps.CONTROLS_TOUCH_INTRO_HELPER_KEY : deps.CONTROLS_INTRO_HELPER_KEY;
  }

  function helperVersion(of: ControlsIntroMode = mode): number {
    if (of === 'versus') return deps.VERSUS_CONTROLS_INTRO_HELPER_VERSION;
    if (of === 'coop') return deps.COOP_CONTROLS_INTRO_HELPER_VERSION;
    return deps.CONTROLS_INTRO_HELPER_VERSION;
  }

  // Asked afresh each time, since the first button can be hidden. Empty while the guide is closed.
  const buttons = (): HTMLButtonElement[] =>
    [...(overlay?.querySelectorAll<HTMLButtonElement>(BUTTONS) ?? [])].filter(
      (button) => !button.hidden && !button.disabled,
    );

  function setSelected(index: number): void {
    const present = buttons();
    if (present.length === 0) return;
    const whole = Math.trunc(index) || 0;
    // Wraps at both ends: with two buttons, -1 becomes (-1 + 2) % 2 = 1, and 2 becomes 0. An index
    // that is no number has become 0 before.
    selected = ((whole % present.length) + present.length) % present.length;
    present.forEach((button, at) => {
      button.classList.toggle('controls-intro-selected', at === selected);
      button.setAttribute('aria-selected', String(at === selected));
    });
    // Focusing calls this function once more through the button's focus listener. It ends there,
    // because focusing a button that already has the focus fires no event.
    present[selected].focus({ preventScroll: true });
  }

  /** The focus may have moved on its own. */
  function selectedPlace(present: readonly HTMLButtonElement[]): number {
    const focused = present.indexOf(document.activeElement as HTMLButtonElement);
    return focused >= 0 ? focused : Math.min(selected, present.length - 1);
  }

  // Goes one step whatever the size of `delta`, and forward when it is 0.
  const moveSelection = (delta: number): void =>
    setSelected(selectedPlace(buttons()) + (Math.sign(delta) || 1));

  function activateSelected(): void {
    const present = buttons();
    // A real click, so that keys and controller take the same path as the pointer. Without buttons
    // the place is -1 and nothing happens.
    present[selectedPlace(present)]?.click();
  }

  function setCycleFrame(frame: number): void {
    const labels = keyHints(deps.translate);
    for (const label of overlay?.querySelectorAll<HTMLElement>('[data-controls-cycle]') ?? []) {
      const hints = labels[label.dataset.controlsCycle ?? ''];
      // Each label runs through its own list: in frame 2, `items` with its two hints is back at
      // the first, while `move` shows its third. A label with an unknown name keeps its text.
      if (hints) label.textContent = hints[frame % hints.length];
    }
  }

  function startCycles(): void {
    let frame = 0;
    setCycleFrame(frame);
    // Frame 0 is on show already, so the first tick goes to 1.
    cycleTimer = window.setInterval(() => setCycleFrame(++frame), CYCLE_MS);
  }

  // Leaving by the back key or button counts as the plain closing button, never as a wish to hide
  // the guide for good.
  function dismiss(): void {
    setSelected(CLOSE_INDEX);
    close();
  }

  function handleKey(event: KeyboardEvent): void {
    // Every key is swallowed, even one without a meaning here, so that nothing beneath the guide
    // reacts to it.
    event.preventDefault();
    event.stopPropagation();
    // Key events that come from a controller must not switch the input mode to the keyboard.
    if (!isControllerKeyEvent(event)) deps.setControlInputMode('keyboard');
    const step = event.key === 'Tab' ? (event.shiftKey ? -1 : 1) : STEP_BY_KEY.get(event.key);
    if (step) moveSelection(step);
    // A key still held from the menu is no answer.
    else if (event.repeat) return;
    else if (isConfirmKey(event)) activateSelected();
    else if (deps.isBackActionKey(event)) dismiss();
  }

  /** A match asks for its guide whatever is open. */
  function takeMatchKey(event: KeyboardEvent): void {
    if (!overlay || mode === 'campaign') return;
    // Also keeps the listener bound at opening, which sits on the same window, from handling the
    // key a second time.
    event.stopImmediatePropagation();
    handleKey(event);
  }

  // The target can be the document itself, which has no `closest`; that counts as outside.
  const isWithin = (event: Event, selector: string): boolean =>
    Boolean((event.target as Partial<Element> | null)?.closest?.(selector));

  function bindButton(id: string, index: number, press: () => void, signal: AbortSignal): void {
    const button = overlay?.querySelector<HTMLButtonElement>(`#${id}`);
    if (!button) return;
    // The place is looked up at the time of the event, because it shifts when the other button is
    // hidden.
    const select = () => setSelected(buttons().indexOf(button));
    button.addEventListener('focus', select, { signal });
    onPointed(button, select, signal);
    button.addEventListener(
      'click',
      (event) => {
        event.stopPropagation();
        event.preventDefault();
        setSelected(index);
        press();
      },
      { signal },
    );
  }

  function bind(view: HTMLElement): void {
    // Aborting this one controller in `close` removes all the listeners added below.
    listeners = new window.AbortController();
    const { signal } = listeners;
    const first = { capture: true, signal };
    view.addEventListener(
      'click',
      (event) => {
        // Clicks on the buttons go through to their own listeners; any other click on the view
        // ends here, in the capture phase.
        if (isWithin(event, BUTTONS)) return;
        event.stopPropagation();
        event.preventDefault();
      },
      first,
    );
    // What other players send stays within reach.
    const withhold = (event: Event): void => {
      if (!isWithin(event, BUTTONS) && !isForVersusNotice(event)) event.stopImmediatePropagation();
    };
    document.addEventListener('pointerdown', withhold, first);
    document.addEventListener('touchstart', withhold, { ...first, passive: true });
    // On the window: before the game's and every dialog's own listeners.
    window.addEventListener('keydown', handleKey, first);
    bindButton(HIDE_NEXT_ID, 0, () => close({ hideNext: true }), signal);
    bindButton(CLOSE_ID, CLOSE_INDEX, () => close(), signal);
  }

  /** The match itself decides when the guide ends, so a failed report changes nothing. */
  async function reportGuideClosed(): Promise<void> {
    try {
      await lobbyChallenges(window)?.closeControls(activeChallenge(window));
    } catch {}
  }

  function show({
    force = false,
    mode: wanted = 'campaign',
  }: Parameters<ControlsIntroController['show']>[0] = {}) {
    // A guide that is already open answers true at once, without waiting for it to close, and
    // keeps its mode.
    if (overlay) return Promise.resolve(true);
    // Set before the checks, since `helperKey` and `helperVersion` below read it. It stays set
    // even if the guide turns out not to be due.
    mode = wanted === 'versus' || wanted === 'coop' ? wanted : 'campaign';
    if (!force && !deps.gameplayTipsEnabledForSession()) return Promise.resolve(false);
    const isCoop = deps.getCoopMode();
    const key = helperKey();
    const version = helperVersion();
    const isSeen = deps.hasSeenHelper(key, version);
    // Having been seen holds the guide back only outside co-op, and only where that is remembered;
    // `force` passes over both this check and the one for tips.
    if (!force && !isCoop && isSeen && deps.shouldPersistGameplayHelperSeen()) return Promise.resolve(false);

    const view = mountControlsIntroView(document);
    overlay = view;
    deps.translateMountedDom(view, deps.translate);
    bind(view);
    view.classList.toggle('is-versus', mode === 'versus');
    view.classList.toggle('is-coop', mode === 'coop' || isCoop);
    const title = view.querySelector('#controls-intro-title');
    title?.setAttribute('data-i18n', TITLES[mode]);
    title?.replaceChildren(deps.translate(TITLES[mode]));
    const hideNext = view.querySelector<HTMLElement>(`#${HIDE_NEXT_ID}`);
    // In co-op and in matches the choice is offered only until the guide is marked as seen. This
    // has to be settled before the selection is set below, which counts only visible buttons.
    if (hideNext) hideNext.hidden = (isCoop || mode !== 'campaign') && isSeen;

    deps.resetGamepadMenuRepeat();
    deps.markGameplayHelperPresented(key, version);
    startCycles();
    view.classList.add('active');
    setSelected(CLOSE_INDEX);

    const closed = new Promise<boolean>((resolve) => {
      // Must be in place before the co-op callback below: if that closes the guide at once,
      // `close` needs it to settle the promise.
      finish = () => resolve(true);
    });
    // In co-op the partner may have closed it already.
    if (mode === 'campaign') deps.onCoopHelperOpened(key, { type: 'controls', version });
    return closed;
  }

  function close({ hideNext = false, synchronized = false } = {}): void {
    if (!overlay) return;
    const key = helperKey();
    const isMatch = mode !== 'campaign';
    if (!synchronized) {
      if (isMatch) void reportGuideClosed();
      else if (deps.getCoopMode()) deps.sendCoopHelperClose(key);
    }
    // In a match the choice is kept even where gameplay helpers aren't remembered otherwise.
    if (hideNext && (isMatch || deps.shouldPersistGameplayHelperSeen())) {
      deps.markSeenHelper(key, helperVersion());
    }
    overlay.classList.remove('active');
    // Cleared early, so that a second call to `close` from one of the steps below returns at once.
    overlay = null;
    deps.resetGamepadMenuRepeat();
    window.clearInterval(cycleTimer);
    listeners?.abort();
    listeners = null;
    releaseControlsIntroView(document);
    finish?.();
    finish = null;
    // Comes last, when timer, listeners and promise are done with, so that a guide opened from
    // here starts from a clean state.
    deps.drainCoopHelperOpens();
  }

  /** The buttons stand in a row, but up and down work too. */
  function heldDirection(pad: Gamepad): number {
    // Gives -1, 0 or 1; both directions pressed together cancel out.
    const dpad = (back: number, forth: number): number =>
      Number(gamepad.buttonPressed(pad, forth)) - Number(gamepad.buttonPressed(pad, back));
    // The first that isn't 0 wins: sideways before up and down, and in each case the d-pad before
    // the stick.
    return (
      dpad(PAD_BUTTON.left, PAD_BUTTON.right) ||
      gamepad.axisDir(pad.axes[PAD_AXIS.leftX]) ||
      dpad(PAD_BUTTON.up, PAD_BUTTON.down) ||
      gamepad.axisDir(pad.axes[PAD_AXIS.leftY])
    );
  }

  function moveWithPad(pad: Gamepad, now: number): void {
    const direction = heldDirection(pad);
    if (direction === 0) {
      // With the direction let go, the next push moves at once instead of waiting for the repeat.
      deps.resetGamepadMenuRepeat();
      return;
    }
    // The sign is part of the key, so turning round counts as a first push and isn't held back.
    const key = `controls-intro:${Math.sign(direction)}`;
    const held = gamepad.getRepeat();
    const isFirst = key !== held.key;
    if (!isFirst && now < held.at) return;
    moveSelection(direction);
    gamepad.playMoveSound();
    // Pushed at 1000 ms, it moves at once, may move again from 1300, and after a move at 1300 from
    // 1480.
    gamepad.setRepeat({ key, at: now + (isFirst ? FIRST_REPEAT_MS : REPEAT_MS) });
  }

  return {
    show,
    close,
    // `release` has to pass the same capture flag, or the listener would stay.
    bind: () => window.addEventListener('keydown', takeMatchKey, true),
    release: () => window.removeEventListener('keydown', takeMatchKey, true),
    setSelected,
    moveSelection,
    activateSelected,
    setCycleFrame,
    helperKey,
    helperVersion,
    active: () => overlay !== null,
    mode: () => mode,
    selectedIndex: () => selected,
    handleGamepad(pad, now) {
      if (!overlay) return false;
      // A button pressed in this frame goes before a held direction, so the selection can't move
      // just ahead of its own confirmation.
      if (gamepad.buttonEdge(pad, PAD_BUTTON.a) || gamepad.buttonEdge(pad, PAD_BUTTON.start))
        activateSelected();
      else if (gamepad.buttonEdge(pad, PAD_BUTTON.b)) dismiss();
      else moveWithPad(pad, now);
      // Taken even when nothing was pressed, so that an open guide keeps the controller to itself.
      return true;
    },
  };
}
