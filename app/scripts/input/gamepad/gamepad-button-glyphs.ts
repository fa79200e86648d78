/*
 * Finds button names in the text of hints and puts badges with SVG pictures in their place. A
 * mutation observer on the body leads new or changed hints to `drawUnder`, and drawing happens
 * while it is disconnected, since it would otherwise hear of its own work. `sync` and
 * `nativePresence` each store what they learn about the controller, and `updateFamily` weighs both
 * and redraws the whole body when the family changes. Each badge keeps its button id in its
 * dataset, so it can be drawn again for another family.
 */
import {
  formatGamepadButtons,
  type GamepadFamily,
  gamepadFamily,
  splitAtButtons,
} from './gamepad-button-names';
import type { NativeGamepadPresence } from './gamepad-presence-session';

export interface GamepadButtonGlyphsDeps {
  document: Document;
  /** Absent in a page without a screen. */
  MutationObserver: typeof MutationObserver | undefined;
}

/** Draws the buttons that hints name as badges, the way the player's controller shows them. */
export interface GamepadButtonGlyphs {
  /** The controller that is in use; the last one when left out. */
  sync(pad?: Pick<Gamepad, 'id'>): void;
  nativePresence(presence: NativeGamepadPresence): void;
  release(): void;
}

/**
 * Joined by commas into one selector. Text outside these elements is left alone, even if it names
 * a button.
 */
const HINTS = [
  '.gamepad-hint',
  '.gamepad-help',
  '.controls-gamepad-only .controls-callout b',
  '#virtual-keyboard-help',
  '.gear-rotation-help-card .special-intro-desc',
  '#jackpot-instruction',
  '[data-gamepad-buttons]',
].join();
const KEYCAPS = '.keycap, .gamepad-keycap, .controls-gamepad-only .controls-callout b';
const BADGE = '.gamepad-button';

const SVG = 'http://www.w3.org/2000/svg';
const ELEMENT_NODE = 1;
const TEXT_NODE = 3;

/** In a square of 24. */
const PLAYSTATION_SHAPES: Readonly<Record<string, readonly [string, Record<string, string>]>> = {
  A: ['path', { d: 'M7 7 17 17M17 7 7 17' }],
  B: ['circle', { cx: '12', cy: '12', r: '6.5' }],
  X: ['rect', { x: '6', y: '6', width: '12', height: '12' }],
  Y: ['path', { d: 'M12 5 19 19H5Z' }],
};
const STROKE = {
  fill: 'none',
  stroke: 'currentColor',
  'stroke-width': '2',
  'stroke-linecap': 'round',
  'stroke-linejoin': 'round',
};

/**
 * In units of the 24 square: "A" gets 15, "L1" gets 10 and "START" gets 6.5.
 */
const letterSize = ({ length }: string): number => {
  if (length === 1) return 15;
  return length <= 3 ? 10 : 6.5;
};

const NO_GLYPHS: GamepadButtonGlyphs = { sync() {}, nativePresence() {}, release() {} };

export function createGamepadButtonGlyphs(deps: GamepadButtonGlyphsDeps): GamepadButtonGlyphs {
  const { document, MutationObserver } = deps;
  const { body } = document;
  if (!document.defaultView || !MutationObserver || !body) return NO_GLYPHS;

  let family: GamepadFamily = 'generic';
  let padId = '';
  let nativeTypes: readonly string[] = [];

  function svg(name: string, attributes: Readonly<Record<string, string>>): SVGElement {
    const element = document.createElementNS(SVG, name) as SVGElement;
    for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, value);
    return element;
  }

  function letters(id: string): SVGElement {
    const text = svg('text', {
      x: '12',
      y: '12',
      fill: 'currentColor',
      'font-size': String(letterSize(id)),
      'font-weight': '700',
      'text-anchor': 'middle',
      'dominant-baseline': 'central',
    });
    // A word has to fit between the ring's sides.
    if (id.length > 3) {
      // Squeezes or stretches the word to 18 of the 24 units, which leaves 3 on each side.
      text.setAttribute('textLength', '18');
      text.setAttribute('lengthAdjust', 'spacingAndGlyphs');
    }
    text.textContent = id;
    return text;
  }

  function draw(badge: HTMLElement): void {
    const id = badge.dataset.gamepadButton ?? '';
    const label = formatGamepadButtons(id, family);
    badge.dataset.gamepadGlyphFamily = family;
    badge.setAttribute('role', 'img');
    badge.setAttribute('aria-label', label);
    const picture = svg('svg', { viewBox: '0 0 24 24', 'aria-hidden': 'true' });
    // Only A, B, X and Y have shapes. "L1" is drawn as letters in either family.
    const shape = family === 'playstation' ? PLAYSTATION_SHAPES[id] : undefined;
    if (!shape) {
      picture.append(letters(id));
      badge.replaceChildren(picture);
      return;
    }
    const [name, geometry] = shape;
    picture.append(svg(name, { ...geometry, ...STROKE }));
    // Copied text keeps the symbol.
    const copy = document.createElement('span');
    copy.className = 'gamepad-button-copy';
    copy.setAttribute('aria-hidden', 'true');
    copy.textContent = label;
    badge.replaceChildren(copy, picture);
  }

  function badgeFor(id: string): HTMLElement {
    const badge = document.createElement('span');
    badge.className = 'gamepad-button';
    badge.dataset.gamepadButton = id;
    draw(badge);
    return badge;
  }

  // Collects first and replaces later, because `childNodes` is live and would change during the
  // walk. Badges and pictures are skipped, or the letter in a drawn badge would become a badge
  // itself.
  function collectTexts(parent: Node, texts: Text[]): Text[] {
    for (const child of parent.childNodes) {
      if (child.nodeType === TEXT_NODE) texts.push(child as Text);
      else if (child.nodeType === ELEMENT_NODE && !(child as Element).matches(`${BADGE}, svg`)) {
        collectTexts(child, texts);
      }
    }
    return texts;
  }

  function replaceNames(text: Text): void {
    const pieces = splitAtButtons(text.data);
    if (pieces.length === 1) return;
    // Has to happen before the replacement, after which the old text node has no parent.
    text.parentElement?.closest(KEYCAPS)?.setAttribute('data-gamepad-keycap', '');
    // Odd places hold button ids. "A Open · B Back" splits into '', 'A', ' Open · ', 'B' and '
    // Back'; the empty piece is dropped, which leaves two badges and two texts.
    const nodes = pieces.map((piece, index) => (index % 2 === 1 ? badgeFor(piece) : piece));
    text.replaceWith(...nodes.filter((node) => node !== ''));
  }

  function drawHint(hint: Element): void {
    // From its id, never from what it shows: a symbol would be taken for text.
    for (const badge of hint.querySelectorAll<HTMLElement>(BADGE)) {
      if (badge.dataset.gamepadGlyphFamily !== family) draw(badge);
    }
    for (const text of collectTexts(hint, [])) replaceNames(text);
  }

  function drawUnder(root: Element): void {
    // `querySelectorAll` finds only descendants, so the root is tested separately.
    if (root.matches(HINTS)) drawHint(root);
    for (const hint of root.querySelectorAll(HINTS)) drawHint(hint);
  }

  const observer = new MutationObserver((changes) => {
    const roots = new Set<Element>();
    for (const { target, addedNodes } of changes) {
      // When text is rewritten in place, the target is the text node, which has no `closest`.
      const element = target.nodeType === ELEMENT_NODE ? (target as Element) : target.parentElement;
      const hint = element?.closest(HINTS);
      if (hint) roots.add(hint);
      // An added element may be a hint or contain some, even if its parent is none. The set keeps
      // one that is reported twice from being drawn twice.
      for (const node of addedNodes) if (node.nodeType === ELEMENT_NODE) roots.add(node as Element);
    }
    if (roots.size > 0) drawUnobserved(roots);
  });

  function observe(): void {
    observer.observe(body, { childList: true, subtree: true, characterData: true });
  }

  /** The badges themselves are no news. */
  function drawUnobserved(roots: Iterable<Element>): void {
    // This also drops changes that are not delivered yet. A new family loses nothing by it, since
    // the whole body is drawn again.
    observer.disconnect();
    for (const root of roots) drawUnder(root);
    observe();
  }

  function updateFamily(): void {
    const next = gamepadFamily({ id: padId }, nativeTypes);
    // Another controller of the same family changes no badge, so the page is not searched.
    if (next === family) return;
    family = next;
    body.dataset.gamepadFamily = family;
    drawUnobserved([body]);
  }

  body.dataset.gamepadFamily = family;
  drawUnobserved([body]);

  return {
    sync(pad) {
      // Every frame comes by here.
      if (!pad || pad.id === padId) return;
      padId = pad.id;
      updateFamily();
    },
    nativePresence({ connected, controllerTypes }) {
      // Types may be missing from a report. With an empty list the browser's id alone decides, as
      // it does once the desktop's controller is gone.
      nativeTypes = connected && Array.isArray(controllerTypes) ? controllerTypes : [];
      updateFamily();
    },
    release: () => observer.disconnect(),
  };
}
