/** The lobby by keyboard, or by a controller whose buttons arrive as keys. */
import type { SocialView } from '../../../rules/wire/social';
import { consumeKey, isConfirmKey } from '../../../runtime/dialog-keys';
import { isControllerKeyEvent } from '../../../runtime/gameplay-keys';
import type { VersusChallenges } from '../../challenges/challenge-types';
import type { VersusLobbyBridge } from '../lobby-types';
import type { RulesPopover } from '../room/rules-popover';
import { FOCUS_MARK, type LobbyFocus } from '../screen/lobby-focus';
import { all, elementOf, targetOf } from '../screen/screen-parts';
import { type LobbyArrowInputs, moveFocus, neighbourAround } from './lobby-arrows';

export interface LobbyKeyInputs
  extends LobbyArrowInputs,
    Pick<LobbyFocus, 'enabled'>,
    Pick<
      RulesPopover,
      'changeDuelBound' | 'changeDeathmatchSpeedBound' | 'changeDeathmatchSetting' | 'changeVersusTime'
    > {
  open: boolean;
  view: SocialView;
  duelPopover: HTMLElement;
  /** Whether the quick messages' hint was drawn for the controller. */
  quickHintGamepad: boolean | null;
  bridge: Pick<
    VersusLobbyBridge,
    | 'gameplayActive'
    | 'keyboardActive'
    | 'modalActive'
    | 'gamepad'
    | 'physicalKeyboard'
    | 'openKeyboard'
    | 'navigate'
    | 'confirm'
  >;
  challenges: Pick<VersusChallenges, 'busy' | 'focused'>;
  changeCompetitiveLevel(direction: -1 | 1, endpoint?: number): void;
  closeDuelPopover(restoreFocus: boolean): void;
  closeExitConfirmation(): void;
  closeEmail(): void;
  requestLobbyClose(): void;
  renderQuickHint(): void;
}

const ARROW_KEYS = ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight'];
const SLIDER_KEYS = ['ArrowLeft', 'ArrowRight', 'Home', 'End'];
const PAGE_KEYS = ['PageUp', 'PageDown'];
/**
 * With a physical keyboard these still move the selection out of a text field; left and right stay
 * with the caret.
 */
const FIELD_LEAVING_KEYS = ['Tab', 'ArrowUp', 'ArrowDown'];

export const isBackActionKey = ({ key }: Pick<KeyboardEvent, 'key'>): boolean =>
  key === 'Escape' || key === 'Esc' || key === 'Backspace';

const isMoveKey = ({ key }: KeyboardEvent) => key === 'Tab' || ARROW_KEYS.includes(key);
const isField = (node: HTMLElement | null | undefined): node is HTMLInputElement => node?.tagName === 'INPUT';
const isSlider = (node: HTMLElement | null | undefined): node is HTMLInputElement =>
  isField(node) && node.type === 'range';

/**
 * An active modal normally takes the keys away from the lobby. The exception is the exit
 * confirmation, whose keys are handled here.
 */
const isLobbysTurn = ({ open, bridge, challenges, exitLayer }: LobbyKeyInputs) =>
  open &&
  !bridge.gameplayActive() &&
  !challenges.focused() &&
  !bridge.keyboardActive() &&
  !(bridge.modalActive() && exitLayer.hidden);

function followInputMode(event: KeyboardEvent, inputs: LobbyKeyInputs): void {
  // A controller key shows the mark on the selection, while any other key reports the physical
  // keyboard to the bridge. The hint is compared afterwards, so it is redrawn only when the mode
  // differs from the one it was drawn for.
  if (isControllerKeyEvent(event)) inputs.selected?.classList.add(FOCUS_MARK);
  else inputs.bridge.physicalKeyboard();
  if (inputs.quickHintGamepad !== inputs.bridge.gamepad()) inputs.renderQuickHint();
}

function endpointFor(key: string, slider: HTMLInputElement): number | undefined {
  if (key === 'Home') return Number(slider.min);
  return key === 'End' ? Number(slider.max) : undefined;
}

function slide(key: string, slider: HTMLInputElement, inputs: LobbyKeyInputs): void {
  // The ?? keeps an endpoint of 0, which || would discard. An arrow moves one step: 50 with a step
  // of 10 becomes 40 on ArrowLeft. Nothing is clamped here, so the change methods can receive a
  // value just outside the slider's range.
  const value =
    endpointFor(key, slider) ?? Number(slider.value) + Number(slider.step) * (key === 'ArrowLeft' ? -1 : 1);
  if (slider.matches('[data-duel-bound]')) inputs.changeDuelBound(slider, value);
  else if (slider.matches('[data-deathmatch-speed-bound]')) inputs.changeDeathmatchSpeedBound(slider, value);
  else if (slider.matches('[data-versus-time]')) inputs.changeVersusTime(value);
  else inputs.changeDeathmatchSetting(slider, value);
}

function handlePopoverKey(event: KeyboardEvent, inputs: LobbyKeyInputs): void {
  const { key } = event;
  const closes = isBackActionKey(event) || isConfirmKey(event);
  // Other keys are left unconsumed, but they don't reach the lobby's own branches either, because
  // handleLobbyKeydown hands each key to an open popover alone.
  if (!closes && !isMoveKey(event) && !SLIDER_KEYS.includes(key)) return;
  consumeKey(event);
  if (closes) {
    // A held key is consumed without closing, so the press that opened the popover can't shut it
    // again.
    if (event.repeat) return;
    inputs.closeDuelPopover(true);
    if (isConfirmKey(event)) inputs.bridge.confirm();
    return;
  }

  const controls = inputs.controls(inputs.duelPopover);
  const focused = elementOf(inputs.root.ownerDocument.activeElement);
  // The lobby's selection counts before the browser's focus, and each only if it belongs to the
  // popover. Failing both, the first slider is taken.
  const control =
    [inputs.selected, focused].find((node) => node && controls.includes(node)) ?? controls.find(isSlider);
  if (isSlider(control) && SLIDER_KEYS.includes(key)) {
    slide(key, control, inputs);
    // Focus is set again after the change, so the slider just moved remains the selection.
    inputs.focusControl(control);
  } else {
    const backwards = key === 'ArrowUp' || (key === 'Tab' && event.shiftKey);
    inputs.focusControl(neighbourAround(controls, control, backwards ? -1 : 1));
  }
  inputs.bridge.navigate();
}

function takeCompetitiveKey(event: KeyboardEvent, inputs: LobbyKeyInputs): boolean {
  const { key } = event;
  // Neither dialog may be open, since the slider lies underneath them.
  if (!inputs.emailLayer.hidden || !inputs.exitLayer.hidden || !SLIDER_KEYS.includes(key)) return false;
  // A controller acts on the marked selection, a physical keyboard on the element that received
  // the key.
  const control = isControllerKeyEvent(event) ? inputs.selected : targetOf(event);
  if (!isSlider(control) || !control.matches('[data-competitive-level]')) return false;
  // Consumed even when the slider is disabled, so that the arrow doesn't fall through and move the
  // selection instead.
  consumeKey(event);
  if (inputs.enabled(control)) {
    // Home gives -1 with the slider's minimum and End gives 1 with its maximum; the arrows give a
    // direction and no endpoint.
    inputs.changeCompetitiveLevel(key === 'ArrowLeft' || key === 'Home' ? -1 : 1, endpointFor(key, control));
  }
  return true;
}

function goBack(inputs: LobbyKeyInputs): void {
  // Closes the innermost layer only: one press per layer, and the lobby itself comes last.
  if (!inputs.exitLayer.hidden) inputs.closeExitConfirmation();
  else if (!inputs.emailLayer.hidden) inputs.closeEmail();
  else inputs.requestLobbyClose();
}

function turnView(step: number, inputs: LobbyKeyInputs): void {
  if (!inputs.emailLayer.hidden) return;
  const tabs = all(inputs.root, '[data-view]').filter(inputs.enabled);
  const current = tabs.find((tab) => tab.dataset.view === inputs.view);
  // Wraps at both ends. If the current view has no enabled tab, the count starts from outside the
  // list, so a step of 1 reaches the first tab.
  const tab = neighbourAround(tabs, current, step);
  if (!tab) return;
  inputs.focusControl(tab);
  tab.click();
  inputs.bridge.navigate();
}

function activate({ selected, controls, bridge, challenges }: LobbyKeyInputs): void {
  // Its own request has disabled it: the press must not fall to another control.
  if (selected?.matches(':disabled') && challenges.busy()) return;
  const scope = controls();
  // A selection outside the current scope gives way to the first control, so a press never lands
  // on something behind a dialog.
  const control = selected && scope.includes(selected) ? selected : scope[0];
  if (isField(control)) {
    // Inputs are focused, not clicked, and only a gamepad needs the on-screen keyboard. A range
    // has no text to type.
    control.focus();
    if (control.type !== 'range' && bridge.gamepad()) bridge.openKeyboard(control);
  } else control?.click();
}

function move({ key, shiftKey }: KeyboardEvent, inputs: LobbyKeyInputs): void {
  const { selected } = inputs;
  const scope = inputs.controls();
  // Arrows follow the layout while the selection is valid. Tab, or a lost selection, walks the
  // controls in list order and wraps.
  if (key !== 'Tab' && selected && scope.includes(selected)) moveFocus(key, inputs);
  else {
    const backwards = key === 'ArrowUp' || key === 'ArrowLeft' || (key === 'Tab' && shiftKey);
    inputs.focusControl(neighbourAround(scope, selected, backwards ? -1 : 1));
  }
  inputs.bridge.navigate();
}

/** A key that is still down from the step before moves the selection on, but decides nothing. */
export function handleLobbyKeydown(event: KeyboardEvent, inputs: LobbyKeyInputs): void {
  if (!isLobbysTurn(inputs)) return;
  followInputMode(event, inputs);
  const { key } = event;
  // Sliders are inputs as well, so they count as fields here.
  const inField = isField(targetOf(event));

  // The order of the branches matters. The popover comes first, then the competitive slider, which
  // the field branch would otherwise claim for its arrows. Back comes before the field branch, so
  // Escape works while typing, whereas Backspace in a field is left to erase text. Enter in a
  // field stays with the field unless a gamepad is in use.
  if (!inputs.duelPopover.hidden) handlePopoverKey(event, inputs);
  else if (takeCompetitiveKey(event, inputs)) return;
  else if (isBackActionKey(event) && !(inField && key === 'Backspace')) {
    consumeKey(event);
    if (!event.repeat) goBack(inputs);
  } else if (inField && !inputs.bridge.gamepad() && !FIELD_LEAVING_KEYS.includes(key)) {
    // The key is the field's, and the game must not hear it.
    event.stopPropagation();
  } else if (PAGE_KEYS.includes(key) && inputs.exitLayer.hidden) {
    consumeKey(event);
    turnView(key === 'PageUp' ? -1 : 1, inputs);
  } else if (isConfirmKey(event)) {
    consumeKey(event);
    if (!event.repeat) activate(inputs);
  } else if (isMoveKey(event)) {
    // Consumed before moving, which keeps the browser from scrolling or shifting its own focus as
    // well.
    consumeKey(event);
    move(event, inputs);
  }
}
