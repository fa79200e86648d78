// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { createPauseViewController, type PauseViewControllerDeps } from './view-controller';

it.each([
  ['Death match', 'Death match', ['Death match']],
  ['Desert', 'Sandbank', ['Desert', 'Sandbank']],
])('heads the menu of %s, %s with %j', (world, level, lines) => {
  const given: Partial<PauseViewControllerDeps> = { document, window, translate: String };
  const nothing = () => undefined;
  const deps = new Proxy(given, { get: (own, name) => Reflect.get(own, name) ?? nothing });
  const view = createPauseViewController(deps as PauseViewControllerDeps);
  view.ensure();
  view.configure({ online: true, coop: false, title: { world, level }, successLabel: '' });
  const heading = document.getElementById('pause-level-title');
  expect([...(heading?.children ?? [])].map(({ textContent }) => textContent)).toEqual(lines);
  view.release();
});
