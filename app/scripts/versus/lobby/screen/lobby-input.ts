/*
 * Connects a mounted lobby screen to the parts of the lobby that answer its events. Most listeners
 * sit on the root and look up the control from the event's target, so rows and slots can be
 * redrawn without being connected again. The listeners share one signal, and aborting it ends them
 * together. A pointer press begins at pointerdown and ends at click, and the press object is kept
 * in state.press, where the drawing code asks whether it must wait. Keys are caught at the window
 * and handed on with the state as it is at that moment.
 */
import { isPointerHidden } from '../../../runtime/hidden-pointer';
import { createControlPress } from '../../control-press';
import type { LobbyContext } from '../lobby-context';
import { positionCampaignRaceTail } from '../room/rule-controls';
import { handleLobbyKeydown } from '../view/lobby-keys';
import type { VersusLobbyView } from '../view/lobby-view';
import { pressControl } from './lobby-actions';
import { FOCUS_MARK } from './lobby-focus';
import { elementOf, part, targetOf } from './screen-parts';

const SEARCH_DELAY_MS = 300;
const CONTROL = 'button, [role="button"]';

function onLobbyKeydown(lobby: LobbyContext, screen: VersusLobbyView, event: KeyboardEvent): void {
  const { bridge, state, challenges, focus, popover, rules, exit, email, quick } = lobby;
  // A closed screen stays mounted while it fades and its listeners still run, so keys must pass it
  // by.
  if (!state.open) return;
  handleLobbyKeydown(event, {
    ...screen,
    bridge,
    challenges,
    open: state.open,
    view: state.view,
    roomView: state.roomView,
    emailMode: email.mode(),
    quickHintGamepad: quick.hintGamepad(),
    selected: focus.selected(),
    enabled: focus.enabled,
    controls: focus.controls,
    center: focus.center,
    nearest: focus.nearest,
    discoveryBands: focus.discoveryBands,
    roomBands: focus.roomBands,
    switchRoomTab: focus.switchRoomTab,
    focusControl: focus.focusControl,
    changeDuelBound: popover.changeDuelBound,
    changeDeathmatchSpeedBound: popover.changeDeathmatchSpeedBound,
    changeDeathmatchSetting: popover.changeDeathmatchSetting,
    changeVersusTime: popover.changeVersusTime,
    changeCompetitiveLevel: rules.changeCompetitiveLevel,
    closeDuelPopover: popover.close,
    closeExitConfirmation: exit.close,
    closeEmail: email.close,
    requestLobbyClose: exit.requestLobbyClose,
    renderQuickHint: quick.renderQuickHint,
  });
}

/** Everything that a mounted screen listens to, until the signal fires. */
export function listenToScreen(lobby: LobbyContext, screen: VersusLobbyView, signal: AbortSignal): void {
  const { bridge, state, focus, tooltip, popover, rules, quick, list } = lobby;
  const { environment } = bridge;
  const { root } = screen;

  function on<Type extends keyof HTMLElementEventMap>(
    node: HTMLElement,
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ): void {
    node.addEventListener(type, listener, { signal });
  }

  function onResize(): void {
    popover.position();
    positionCampaignRaceTail(lobby);
    tooltip.place();
  }

  function onPointerMove(event: PointerEvent): void {
    // Redraws the hint only when the device in use differs from the one it was drawn for, as this
    // runs for each pointer movement.
    if (quick.hintGamepad() !== bridge.gamepad()) quick.renderQuickHint();
    // A mouse that is hidden leaves the tooltip to the keys, also when the lists change under it.
    const isUnused = event.pointerType === 'mouse' && isPointerHidden(environment.document);
    if (!bridge.gamepad() && !isUnused) tooltip.show(targetOf(event)?.closest<HTMLElement>('[data-tooltip]'));
  }

  // The event also comes when the pointer moves between children of one control. If the element it
  // enters still lies within the tooltip's target, nothing changes. Otherwise the tooltip goes
  // back to the selected control if that is marked, or is hidden.
  function onPointerOut(event: PointerEvent): void {
    const target = tooltip.target();
    if (
      bridge.gamepad() ||
      !target?.contains(targetOf(event)) ||
      target.contains(elementOf(event.relatedTarget))
    )
      return;
    const selected = focus.selected();
    tooltip.show(selected?.classList.contains(FOCUS_MARK) ? selected : null);
  }

  function afterFocusMoved(): void {
    // This runs in a microtask, and by then the screen may have been released or replaced.
    if (state.screen !== screen) return;
    const node = bridge.gamepad() ? focus.selected() : elementOf(environment.document.activeElement);
    tooltip.show(bridge.modalActive() || bridge.keyboardActive() || !root.contains(node) ? null : node);
  }

  const press = createControlPress(environment, signal, lobby.render);
  // renderLobby reads it from the state and draws nothing while the press holds the drawing.
  state.press = press;

  popover.listen(screen.duelPopover, signal);
  environment.window.addEventListener('resize', onResize, { signal });
  // In the capture phase the lobby gets a key before the elements inside the page do.
  environment.window.addEventListener('keydown', (event) => onLobbyKeydown(lobby, screen, event), {
    signal,
    capture: true,
  });
  on(part(root, '[data-duel-objective-row]'), 'transitionend', popover.position);

  on(root, 'click', (event) => {
    const control = targetOf(event)?.closest<HTMLElement>(CONTROL);
    // A click beside the controls ends the press too, just without an action; otherwise the press
    // would stay open.
    press.end(() => control && pressControl(lobby, control));
  });
  // The input event comes with each step of a slider or each typed character, and only updates the
  // value. The change event below comes when the value is settled, and commits it.
  on(root, 'input', (event) => {
    const field = targetOf(event)?.closest('input');
    if (field?.matches('[data-competitive-level]')) rules.setCompetitiveLevel(field.value);
    else if (field?.matches('[data-quick-message]')) quick.edit(field);
  });
  on(root, 'change', (event) => {
    const field = targetOf(event);
    if (field?.matches('[data-competitive-level]')) rules.commitCompetitiveLevel();
    else if (field?.matches('[data-quick-message]')) quick.commit();
  });
  on(screen.emailLayer, 'submit', (event) => {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault();
    void lobby.email.submit();
  });
  // Typing passes a delay, while opening the lobby searches without one.
  on(screen.input, 'input', () => list.search(SEARCH_DELAY_MS));
  // Scroll events of an element don't bubble, so this listens on the list itself. Placing the
  // tooltip again also shows it for a row that was cut off until now.
  on(screen.scroll, 'scroll', () => {
    list.pageIfNearEnd();
    tooltip.place();
  });

  on(root, 'pointerover', onPointerMove);
  on(root, 'pointermove', onPointerMove);
  on(root, 'pointerout', onPointerOut);
  on(root, 'pointerdown', (event) => {
    const control = targetOf(event)?.closest(CONTROL);
    // A click beside the answers of the question leaves the marked one to Enter.
    if (control || screen.exitLayer.hidden) focus.forget();
    if (control) press.begin();
  });
  // During focusout the active element isn't yet the one that gets the focus, so the check waits
  // for a microtask.
  on(root, 'focusout', () => environment.enqueueMicrotask(afterFocusMoved));
  on(root, 'focusin', (event) => focus.follow(targetOf(event) ?? root));
}
