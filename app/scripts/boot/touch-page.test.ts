// @vitest-environment happy-dom
import { afterEach, expect, test } from 'vitest';
import { keepTouchPageStill } from './touch-page';

type Sizes = Partial<
  Record<'clientWidth' | 'clientHeight' | 'scrollWidth' | 'scrollHeight' | 'scrollTop', number>
>;

function add(parent: Element, tag: string, style: string, sizes: Sizes): HTMLElement {
  const element = document.createElement(tag);
  element.style.cssText = style;
  for (const [name, value] of Object.entries(sizes)) Object.defineProperty(element, name, { value });
  parent.append(element);
  return element;
}

const page = window as Window & typeof globalThis;
keepTouchPageStill(page);
afterEach(() => document.body.replaceChildren());

test.each<[string, string, { dx?: number; dy?: number; fingers?: number }, boolean]>([
  ['a list, up', 'list', { dy: -20 }, true],
  ['a list at its top, down', 'list', { dy: 20 }, false],
  ['a list, sideways', 'list', { dx: -20 }, false],
  ['a list, with two fingers', 'list', { dy: -20, fingers: 2 }, false],
  ['the list around a wide row, up', 'row', { dy: -20 }, true],
  ['a wide row in a list, sideways', 'row', { dx: -20 }, true],
  ['the page, up', 'ground', { dy: -20 }, false],
])('on a tablet, a finger moves %s', (_, place, { dx = 0, dy = 0, fingers = 1 }, moves) => {
  const ground = add(document.body, 'div', '', { clientHeight: 100, scrollHeight: 300 });
  const list = add(ground, 'div', 'overflow-y: auto', { clientHeight: 100, scrollHeight: 300, scrollTop: 0 });
  const row = add(list, 'div', 'overflow-x: auto', { clientWidth: 100, scrollWidth: 300 });
  const touched = { ground, list, row }[place]!;

  const send = (type: string, clientX: number, clientY: number) => {
    const touches = Array.from({ length: fingers }, () => ({ clientX, clientY }));
    const event = new Event(type, { bubbles: true, cancelable: true });
    return touched.dispatchEvent(Object.assign(event, { touches }));
  };
  send('touchstart', 50, 50);
  expect(send('touchmove', 50 + dx, 50 + dy)).toBe(moves);
});
