// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createSoloResumeView, type SoloResumeViewDeps } from './solo-resume-view';

test('the question shuts off the page, but not a friend’s invitation', async () => {
  document.body.innerHTML = '<main id="stage"></main><aside id="versus-challenge-notice"></aside>';
  const deps: Partial<SoloResumeViewDeps> = { document, translate: (key) => key };
  const view = createSoloResumeView(deps as SoloResumeViewDeps);
  const inert = () => [...document.querySelectorAll<HTMLElement>('[inert]')].map(({ id }) => id);

  const answer = view.tellUnreadable('campaign');
  expect(inert()).toEqual(['stage']);
  view.release();
  expect([inert(), await answer]).toEqual([[], null]);
});
