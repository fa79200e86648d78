/*
 * Builds the guide to the controls as one block of HTML and keeps one such overlay per document.
 * Callout tables for keyboard and gamepad become lists on both sides of a device drawing, and
 * touch gestures become simple rows. The variants for all devices and game modes are in the page
 * together, marked by classes such as controls-touch-only, and nothing here chooses among them.
 * Texts start in English and carry their key in data-i18n. Mounting is repeatable, and releasing
 * forgets the overlay.
 */
import { controls } from '../../../i18n/en/controls';
import { GAMEPAD_DRAWING } from './controls-intro-gamepad';
import { DROP_GESTURE, ITEM_GESTURE, MOVE_GESTURE, PAUSE_GESTURE } from './controls-intro-gestures';
import { KEYBOARD_AND_MOUSE_DRAWING } from './controls-intro-keyboard';

/**
 * Ties the tables to the dictionary, so a misspelt key fails the type check.
 */
type TextKey = keyof typeof controls;
type Role = 'move' | 'action' | 'system' | 'brake' | 'versus-action' | 'reveal';

interface Callout {
  role: Role;
  /** Markup. The keys' own names are the same in every language. */
  keys: string;
  /**
   * Key of the explanation, which stands behind the keys in the callout.
   */
  text: TextKey;
  /** The only games in which it is shown. */
  only?: 'versus' | 'coop';
}

/**
 * Returns the tail of an opening tag plus its text. The caller writes the tag name and a space
 * before it and the closing tag after it, so it cannot stand alone.
 */
const translated = (key: TextKey) => `data-i18n="${key}">${controls[key]}`;

const keyLabel = (label: string) => `<b>${label}</b>`;
/** The controller of this guide shows the other ways to do the same in turn. */
const cyclingLabel = (cycle: string) => `<b data-controls-cycle="${cycle}"></b>`;

const KEYBOARD_LEFT: readonly Callout[] = [
  { role: 'move', keys: cyclingLabel('move'), text: 'controls.move' },
  { role: 'move', keys: cyclingLabel('softDrop'), text: 'controls.softDrop' },
  { role: 'action', keys: cyclingLabel('rotate'), text: 'controls.rotate' },
  {
    role: 'brake',
    keys: `<b ${translated('controls.brakeKeyboard')}</b>`,
    text: 'controls.coopBrake',
    only: 'coop',
  },
  { role: 'versus-action', keys: keyLabel('Q / E'), text: 'controls.switchOpponentView', only: 'versus' },
  { role: 'versus-action', keys: keyLabel('CTRL + ↑↓←→'), text: 'controls.quickMessages', only: 'versus' },
];

/**
 * Where a key name and a word share a label, as with F, just the word sits in a translated span,
 * and the key name stays outside it.
 */
const KEYBOARD_RIGHT: readonly Callout[] = [
  { role: 'system', keys: keyLabel('P'), text: 'controls.pause' },
  { role: 'action', keys: cyclingLabel('items'), text: 'controls.items' },
  { role: 'action', keys: keyLabel('SPACE'), text: 'controls.hardDrop' },
  {
    role: 'reveal',
    keys: keyLabel(`F · <span ${translated('controls.holdBrake')}</span>`),
    text: 'controls.revealOpponentItems',
    only: 'versus',
  },
  {
    role: 'versus-action',
    keys: `<b ${translated('controls.click')}</b>`,
    text: 'controls.mouseVersus',
    only: 'versus',
  },
];

const GAMEPAD_LEFT: readonly Callout[] = [
  { role: 'move', keys: keyLabel('L STICK / D-PAD ←→'), text: 'controls.move' },
  { role: 'move', keys: keyLabel('L STICK / D-PAD ↓'), text: 'controls.softDrop' },
  { role: 'action', keys: keyLabel('Y / ↑'), text: 'controls.rotate' },
  { role: 'versus-action', keys: keyLabel('L2 / R2'), text: 'controls.switchOpponentView', only: 'versus' },
  {
    role: 'versus-action',
    keys: keyLabel('R1 + D-PAD / L STICK'),
    text: 'controls.quickMessages',
    only: 'versus',
  },
];

/**
 * B appears twice, since it closes the pause menu and, in coop games, also brakes.
 */
const GAMEPAD_RIGHT: readonly Callout[] = [
  { role: 'action', keys: keyLabel('A'), text: 'controls.hardDrop' },
  { role: 'action', keys: keyLabel('R STICK + X'), text: 'controls.items' },
  {
    role: 'reveal',
    keys: keyLabel(`L1 · <span ${translated('controls.holdBrake')}</span>`),
    text: 'controls.revealOpponentItems',
    only: 'versus',
  },
  { role: 'system', keys: keyLabel('START'), text: 'controls.pause' },
  { role: 'system', keys: keyLabel('B'), text: 'controls.closePause' },
  {
    role: 'brake',
    keys: keyLabel(`B <span ${translated('controls.holdBrake')}</span>`),
    text: 'controls.coopBrake',
    only: 'coop',
  },
];

const TOUCH_ROWS: readonly (readonly [gesture: string, text: TextKey])[] = [
  [MOVE_GESTURE, 'controls.touchMove'],
  [DROP_GESTURE, 'controls.touchDrop'],
  [PAUSE_GESTURE, 'controls.touchPause'],
  [ITEM_GESTURE, 'controls.touchItems'],
];

function callouts(column: readonly Callout[]): string {
  const items = column.map(({ role, keys, text, only }) => {
    // A brake callout limited to coop gets the classes controls-callout, is-brake and
    // controls-coop-only. Without a limit the last one is left out.
    const audience = only ? ` controls-${only}-only` : '';
    return `<li class="controls-callout is-${role}${audience}">${keys}<span ${translated(text)}</span></li>`;
  });
  return `<ul class="controls-column">${items.join('')}</ul>`;
}

const deviceMap = (
  device: 'desktop' | 'gamepad',
  left: readonly Callout[],
  drawing: string,
  right: readonly Callout[],
) =>
  `<div class="controls-device-map controls-${device}-only">${callouts(left)}${drawing}${callouts(right)}</div>`;

/**
 * These rows lie directly in the grid without a common wrapper, so each needs the touch class
 * itself.
 */
const touchRow = ([gesture, text]: (typeof TOUCH_ROWS)[number]) => `
<div class="controls-intro-row controls-touch-only">${gesture}<span class="controls-intro-action" ${translated(text)}</span></div>`;

const markup = () => `
<div class="controls-intro-card">
  <h2 id="controls-intro-title" class="controls-intro-title" ${translated('controls.title')}</h2>
  <p class="controls-intro-device-badge controls-desktop-only" ${translated('controls.mouseKeyboard')}</p>
  <p class="controls-intro-device-badge controls-gamepad-only" ${translated('controls.controller')}</p>
  <div class="controls-intro-grid">
    ${deviceMap('desktop', KEYBOARD_LEFT, KEYBOARD_AND_MOUSE_DRAWING, KEYBOARD_RIGHT)}
    ${deviceMap('gamepad', GAMEPAD_LEFT, GAMEPAD_DRAWING, GAMEPAD_RIGHT)}
    ${TOUCH_ROWS.map(touchRow).join('')}
  </div>
  <div class="controls-intro-footer">
    <button type="button" id="controls-intro-hide-next" class="helper-dialog-button helper-hide-button" ${translated('controls.hideNext')}</button>
    <button type="button" id="controls-intro-ok" class="helper-dialog-button controls-intro-selected" ${translated('controls.close')}</button>
  </div>
</div>`;

/**
 * Weak keys, so that an entry here does not keep a discarded document in memory.
 */
const mounted = new WeakMap<Document, HTMLElement>();

/** Puts the guide to the controls into the page, invisible until it has the class "active". */
export function mountControlsIntroView(document: Document): HTMLElement {
  const present = mounted.get(document);
  // An overlay that something else has taken out of the page is not reused. A new one is built and
  // replaces the entry.
  if (present?.isConnected) return present;
  const overlay = document.createElement('div');
  overlay.id = 'controls-intro-overlay';
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  // Must match the id of the heading in the markup, from which the dialog gets its accessible
  // name.
  overlay.setAttribute('aria-labelledby', 'controls-intro-title');
  // Filled before it is appended, so the page receives the finished guide in one step.
  overlay.innerHTML = markup();
  document.body.append(overlay);
  mounted.set(document, overlay);
  return overlay;
}

export function releaseControlsIntroView(document: Document): void {
  // Does nothing if no guide was mounted. With the entry gone, the next mount builds new elements,
  // so references to the old buttons are of no more use.
  mounted.get(document)?.remove();
  mounted.delete(document);
}
