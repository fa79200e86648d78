// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { translateMountedDom } from '../../../i18n/translate-mounted-dom';
import { createSoloResumeView, type SoloResumeViewDeps } from './solo-resume-view';
import type { SoloSave } from './types';

test('the question shuts off the page, but not a friend’s invitation', async () => {
  document.body.innerHTML = '<main id="stage"></main><aside id="versus-challenge-notice"></aside>';
  const deps: Partial<SoloResumeViewDeps> = { document, translate: (key) => key };
  const view = createSoloResumeView(deps as SoloResumeViewDeps);
  const inert = () => [...document.querySelectorAll<HTMLElement>('[inert]')].map(({ id }) => id);

  // The dialog is built and the page shut off before the promise is handed back, so nothing needs
  // awaiting here. Only the stage is inert: the notice is on the exempt list, and the dialog joins
  // the body after the shutting off.
  const answer = view.tellUnreadable('campaign');
  expect(inert()).toEqual(['stage']);
  view.release();
  expect([inert(), await answer]).toEqual([[], null]);
});

test('the question follows a language that comes while it is open', () => {
  document.body.innerHTML = '';
  let language = 'en';
  const translate = (key: string) => `${language} ${key}`;
  const view = createSoloResumeView({
    document,
    translate,
    localizedText: () => translate('world.forest.name'),
    blockMarkup: () => '',
    frameAsset: () => '',
    loadFrameSlices: () => new Promise(() => {}),
    playConfirm() {},
  });
  // The key 'forest' gives 'world.forest.name', whose text equals the answer of `localizedText`.
  // So the world's name is written as a keyed text too, which can be translated later.
  const save = {
    mode: 'campaign',
    worldRef: { key: 'forest' },
    board: { cols: 7, grid: [], current: { data: { col: 3, vy: 0 }, visual: {} } },
    state: { level: 5, score: 1234 },
  };
  void view.show(save as unknown as SoloSave);
  const read = () => {
    const labels = [...document.querySelectorAll('[aria-label]')].map((part) =>
      part.getAttribute('aria-label'),
    );
    return [document.body.textContent, ...labels].join();
  };
  const english = read();
  language = 'es';
  translateMountedDom(document, translate);
  // Each text of the double starts with its language, so a word that `translateMountedDom` passed
  // over would still read 'en ' and fail here.
  expect(read()).toBe(english.replaceAll('en ', 'es '));
  view.release();
});
