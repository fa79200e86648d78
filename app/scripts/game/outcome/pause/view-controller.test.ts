// @vitest-environment happy-dom
import { expect, it, onTestFinished } from 'vitest';
import { translateMountedDom } from '../../../i18n/translate-mounted-dom';
import {
  createPauseViewController,
  type PauseViewConfiguration,
  type PauseViewControllerDeps,
} from './view-controller';

function configure(configuration: Partial<PauseViewConfiguration>): void {
  const given: Partial<PauseViewControllerDeps> = { document, window, translate: String };
  const nothing = () => undefined;
  const deps = new Proxy(given, { get: (own, name) => Reflect.get(own, name) ?? nothing });
  const view = createPauseViewController(deps as PauseViewControllerDeps);
  onTestFinished(view.release);
  view.ensure();
  const title = { world: '', level: '' };
  view.configure({ online: true, coop: false, title, successLabel: '', ...configuration });
}

it.each([
  ['Death match', 'Death match', ['Death match']],
  ['Desert', 'Sandbank', ['Desert', 'Sandbank']],
])('heads the menu of %s, %s with %j', (world, level, lines) => {
  configure({ title: { world, level } });
  const heading = document.getElementById('pause-level-title');
  expect([...(heading?.children ?? [])].map(({ textContent }) => textContent)).toEqual(lines);
});

it.each([
  [false, ['pause.versusTitle', 'pause.abandonChallenge']],
  [true, ['pause.coopTitle', 'pause.leaveCoop']],
])('keeps the words of a match (co-op: %s) when the page is translated anew', (coop, words) => {
  configure({ coop });
  translateMountedDom(document, String);
  const shown = ['#pause-title', '[data-pause-action="menu-principal"]'];
  expect(shown.map((selector) => document.querySelector(selector)?.textContent)).toEqual(words);
});
