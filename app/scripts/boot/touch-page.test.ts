// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { keepTouchPageStill, letFingersPushText } from './touch-page';

type Sizes = Partial<
  Record<
    'offsetWidth' | 'clientWidth' | 'clientHeight' | 'scrollWidth' | 'scrollHeight' | 'scrollTop',
    number
  >
>;

/**
 * The test's DOM does no layout, so sizes would read as zero. Defining them on the element itself
 * hides the inherited getters with fixed numbers.
 */
function add(parent: Element, tag: string, style: string, sizes: Sizes): HTMLElement {
  const element = document.createElement(tag);
  element.style.cssText = style;
  for (const [name, value] of Object.entries(sizes)) Object.defineProperty(element, name, { value });
  parent.append(element);
  return element;
}

const page = window as Window & typeof globalThis;
// Installed once for the whole file. Only the elements are removed between tests, so each gesture
// must begin with its own `touchstart`.
keepTouchPageStill(page);
letFingersPushText(page);
afterEach(() => document.body.replaceChildren());

// The last column is what `dispatchEvent` returns: true when the browser may carry out the
// movement, false when a listener has prevented it.
test.each<[string, string, { dx?: number; dy?: number; fingers?: number }, boolean]>([
  ['a list, up', 'list', { dy: -20 }, true],
  ['a list at its top, down', 'list', { dy: 20 }, false],
  ['a list, sideways', 'list', { dx: -20 }, false],
  ['a list, with two fingers', 'list', { dy: -20, fingers: 2 }, false],
  ['the list around a wide row, up', 'row', { dy: -20 }, true],
  ['a wide row in a list, sideways', 'row', { dx: -20 }, true],
  ["a slider's thumb in a list, sideways", 'slider', { dx: 20 }, true],
  ['the page, up', 'ground', { dy: -20 }, false],
])('on a tablet, a finger moves %s', (_, place, { dx = 0, dy = 0, fingers = 1 }, moves) => {
  // The ground's content is taller than its view, but it has no overflow style, so it doesn't
  // count as something to scroll. The list starts at its top, which is why only an upward finger
  // moves it.
  const ground = add(document.body, 'div', '', { clientHeight: 100, scrollHeight: 300 });
  const list = add(ground, 'div', 'overflow-y: auto', { clientHeight: 100, scrollHeight: 300, scrollTop: 0 });
  const row = add(list, 'div', 'overflow-x: auto', { clientWidth: 100, scrollWidth: 300 });
  const slider = add(list, 'input', '', {});
  slider.setAttribute('type', 'range');
  const touched = { ground, list, row, slider }[place]!;

  const send = (type: string, clientX: number, clientY: number) => {
    const touches = Array.from({ length: fingers }, () => ({ clientX, clientY }));
    // Must be cancelable, or `preventDefault` would have no effect and every case would come out
    // as true.
    const event = new Event(type, { bubbles: true, cancelable: true });
    return touched.dispatchEvent(Object.assign(event, { touches }));
  };
  send('touchstart', 50, 50);
  expect(send('touchmove', 50 + dx, 50 + dy)).toBe(moves);
});

test("on a tablet, a slider's thumb stays with a finger that drifts down and comes back", () => {
  const slider = add(document.body, 'input', '', {});
  slider.setAttribute('type', 'range');
  const send = (type: string, clientX: number, clientY: number) => {
    const event = new Event(type, { bubbles: true, cancelable: true });
    return slider.dispatchEvent(Object.assign(event, { touches: [{ clientX, clientY }] }));
  };
  const drag = (...path: [number, number][]) => {
    send('touchstart', 50, 50);
    return path.map(([x, y]) => send('touchmove', x, y));
  };
  // The first move goes 40 sideways and 2 down, which gives the gesture to the slider. The next
  // lies 3 sideways and 14 down from the start and is still let through.
  expect(drag([90, 52], [53, 64])).toEqual([true, true]);
  // The same point as the first move of a new touch is mostly downward, so it is stopped: the
  // earlier decision ended with its own touch.
  expect(drag([53, 64])).toEqual([false]);
});

test('a finger pushes a long text sideways in its field, as far as it goes itself', () => {
  const field = add(document.body, 'input', '', { offsetWidth: 200 }) as HTMLInputElement;
  // The page is drawn at half its size.
  field.getBoundingClientRect = () => new DOMRect(0, 0, 100, 20);
  field.scrollLeft = 90;
  const send = (type: string, pointerId: number, clientX: number, pointerType = 'touch') =>
    field.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId, pointerType, clientX }));

  // A mouse must leave the field's scroll position alone, as it selects text by dragging.
  send('pointerdown', 1, 10, 'mouse');
  send('pointermove', 1, 30, 'mouse');
  expect(field.scrollLeft).toBe(90);
  send('pointerdown', 2, 10);
  send('pointermove', 2, 30);
  // The field is 200 wide but drawn at 100, so 20 pixels on the screen are 40 in the field. Moving
  // right goes back towards the start of the text: 90 - 40 = 50.
  expect(field.scrollLeft).toBe(50);
});
