/*
 * Checks the small decisions made while the page boots: language, device class, the end of a
 * scrolled list and the move between development origins. The first three are tables of plain
 * inputs and results. The last runs on a hand-made page whose `replace` only notes the address, so
 * one visit's window name can be fed into the next.
 */
import { expect, test } from 'vitest';
import { detectBootLang } from './boot-language';
import { moveDevelopmentOrigin } from './development-origin';
import { classifyDevice } from './device-class';
import { isAtEnd } from './touch-page';

// A stored zh-TW isn't among the accepted Chinese tags, so the search goes on to es-MX. With fr
// preferred, de is tried as well, and then English is the fallback.
test.each([
  ['ZH-Hans-SG', 'es-MX', 'zh-CN'],
  ['zh-TW', 'es-MX', 'es'],
  [null, 'fr', 'en'],
  [null, 'en-GB', 'en'],
])('stored %s, preferred %s: %s', (stored, language, expected) => {
  const page = { localStorage: { getItem: () => stored }, navigator: { language, languages: ['de'] } };
  expect(detectBootLang(page)).toBe(expected);
});

// The touch points alone tell the two Macintosh rows apart, and the missing "Mobi" makes the
// second Android device a tablet.
test.each([
  ['Macintosh', 5, 'tablet'],
  ['Macintosh', 0, 'other'],
  ['iPad', 5, 'tablet'],
  ['Linux; Android 15; Pixel Mobile', 5, 'phone'],
  ['Linux; Android 15; SM-X900', 5, 'tablet'],
  ['iPhone', 5, 'phone'],
  ['Windows NT 10.0', 10, 'other'],
])('%s with %i touch points: %s', (userAgent, touchPoints, expected) => {
  const { touchTablet, phone } = classifyDevice({ userAgent, touchPoints, presentation: false });
  expect(touchTablet ? 'tablet' : phone ? 'phone' : 'other').toBe(expected);
  expect(classifyDevice({ userAgent, touchPoints, presentation: true }).phone).toBe(false);
});

// At 199.4 the list is 0.6 short of its last position, 300 - 100 = 200, and still counts as being
// at the end.
test.each([
  // position, visible, content, movement of the finger
  [0, 100, 300, 5, true],
  [10, 100, 300, 5, false],
  [199.4, 100, 300, -5, true],
  [150, 100, 300, -5, false],
])('a list at %i of %i/%i, pulled by %i', (position, visible, content, movement, atEnd) => {
  expect(isAtEnd(position, visible, content, movement)).toBe(atEnd);
});

function fakeStore(values: Record<string, string>) {
  const map = new Map(Object.entries(values));
  return {
    map,
    get length() {
      return map.size;
    },
    key: (index: number) => [...map.keys()][index] ?? null,
    getItem: (key: string) => map.get(key) ?? null,
    setItem: (key: string, value: string) => void map.set(key, value),
  };
}

function devPage(address: string, name: string, referrer: string, stored: Record<string, string> = {}) {
  const { protocol, hostname, port, origin, href } = new URL(address);
  const went: string[] = [];
  const location = { protocol, hostname, port, origin, href, replace: (to: string) => void went.push(to) };
  const localStorage = fakeStore(stored);
  const page = { name, localStorage, sessionStorage: fakeStore({}), location, document: { referrer } };
  moveDevelopmentOrigin(page as unknown as Parameters<typeof moveDevelopmentOrigin>[0]);
  return { page, went, stored: Object.fromEntries(localStorage.map) };
}

test('what is stored moves along to localhost, but only from the page it names', () => {
  const left = devPage('http://127.0.0.1:8765/?a=1', '', '', { qv_lang: 'es' });
  expect(left.went).toEqual(['http://localhost:8765/?a=1']);

  // The name left by the first visit plays the part of the tab's name, and the referrer matches
  // the source written in it.
  const arrived = devPage('http://localhost:8765/', left.page.name, 'http://127.0.0.1:8765/');
  expect([arrived.stored, arrived.page.name]).toEqual([{ qv_lang: 'es' }, '']);

  // The same name with another referrer restores nothing, yet the name is cleared all the same.
  const forged = devPage('http://localhost:8765/', left.page.name, 'http://elsewhere.example/');
  expect([forged.stored, forged.page.name]).toEqual([{}, '']);
});
