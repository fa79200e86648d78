// @vitest-environment happy-dom
import { expect, it, onTestFinished } from 'vitest';
import { translateMountedDom } from '../../../i18n/translate-mounted-dom';
import {
  createPauseViewController,
  type PauseViewConfiguration,
  type PauseViewControllerDeps,
} from './view-controller';

/**
 * Tests name only the deps they care about. `String` as `translate` gives each key back as its own
 * text, so the expectations below compare keys, not words.
 */
function open(own: Partial<PauseViewControllerDeps> = {}) {
  const given: Partial<PauseViewControllerDeps> = { document, window, translate: String, ...own };
  const nothing = () => undefined;
  // A dep that isn't given reads as a function that does nothing, so the view can call it without
  // a stub.
  const deps = new Proxy(given, { get: (known, name) => Reflect.get(known, name) ?? nothing });
  const view = createPauseViewController(deps as PauseViewControllerDeps);
  // Registered before the mount, so the overlay also goes when a test fails, and the next test
  // gets a fresh one in the shared document.
  onTestFinished(view.release);
  view.ensure();
  return view;
}

function configure(configuration: Partial<PauseViewConfiguration>): void {
  const view = open();
  const title = { world: '', level: '' };
  view.configure({ online: true, coop: false, title, successLabel: '', ...configuration });
}

it.each([
  ['Death match', 'Death match', ['Death match']],
  ['Desert', 'Sandbank', ['Desert', 'Sandbank']],
])('heads the menu of %s, %s with %j', (world, level, lines) => {
  configure({ title: { world, level } });
  const heading = document.getElementById('pause-level-title');
  // The match is online, so no success badge follows as a further child.
  expect([...(heading?.children ?? [])].map(({ textContent }) => textContent)).toEqual(lines);
});

it.each([
  [false, ['pause.versusTitle', 'pause.abandonChallenge']],
  [true, ['pause.coopTitle', 'pause.leaveCoop']],
])('keeps the words of a match (co-op: %s) when the page is translated anew', (coop, words) => {
  configure({ coop });
  // Had `configure` changed only the text, the keys from the markup, `pause.title` and
  // `pause.quit`, would come back here.
  translateMountedDom(document, String);
  const shown = ['#pause-title', '[data-pause-action="menu-principal"]'];
  expect(shown.map((selector) => document.querySelector(selector)?.textContent)).toEqual(words);
});

it('takes the notice of a lost controller away at a click', () => {
  // `view` is read only at the click, when it has long been assigned.
  const view = open({ hideNotice: () => view.setGamepadDisconnected(false) });
  const shows = () => document.querySelector('.gamepad-disconnected') !== null;
  view.setGamepadDisconnected(true);
  expect(shows()).toBe(true);
  // The click bubbles from the title up to the overlay, which holds the listener.
  document.getElementById('gamepad-disconnect-title')?.click();
  expect(shows()).toBe(false);
});
