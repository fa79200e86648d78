/*
 * Runs the result overlay controller on a fixture page and checks the card and the game-over
 * picture through their elements, their clicks and the actions they leave behind. `overlays` makes
 * a new controller for each test, so no action carries over from one to the other.
 */
import { expect, it, vi } from 'vitest';
import { createStagePage } from '../../stage/stage-page.fixture';
import { createResultOverlayController } from './result-overlays';

function overlays() {
  const page = createStagePage();
  const freezeTimerVisuals = vi.fn();
  const controller = createResultOverlayController({
    document: page.document,
    translate: (key) => ({ 'overlay.score': 'Score:', 'gameover.ok': 'OK' })[key] ?? key,
    // Throws on purpose: showing a card or a picture calls this first, so both tests pass only
    // while the controller swallows the failure.
    clearLavaHeatVisuals() {
      throw new Error('no board');
    },
    applyI18n: vi.fn(),
    gameoverImageSrc: () => 'ice.png',
    formatGameoverReason: (label) => `By ${label}`,
    freezeTimerVisuals,
  });
  const text = (selector: string) => page.find(selector).textContent;
  const click = (selector: string) => page.find(selector).dispatchEvent(new Event('click'));
  return { ...page, controller, text, click, freezeTimerVisuals };
}

it('shows one card at a time, with the newest actions', () => {
  const { controller, text, find, click, body } = overlays();
  const [old, primary, secondary] = [vi.fn(), vi.fn(), vi.fn()];
  controller.showCard('Title', 'a\nb', 2500, null, old);
  expect([text('#overlay-msg'), text('#overlay-score'), text('#overlay-btn')]).toEqual([
    'a\nb',
    'Score: 2.500',
    'OK',
  ]);
  // The title must come back as plain text, not as markup. The empty second label falls back to
  // OK, and the omitted score leaves its line empty.
  controller.showCardWithSecondary('<b>', '', 'Go', primary, '', secondary);
  expect([text('#overlay-title'), text('#overlay-score'), text('#overlay-btn2')]).toEqual(['<b>', '', 'OK']);
  click('#overlay-btn');
  click('#overlay-btn2');
  click('#overlay-card');
  // Primary ran twice, for its button and for the card around it. The replaced action stays at 0
  // because the listeners look up the current action at the moment of the click.
  expect([old, primary, secondary].map((action) => action.mock.calls.length)).toEqual([0, 2, 1]);

  controller.hideCard();
  expect([find('#overlay'), controller.primaryAction(), controller.secondaryAction()]).toEqual([
    null,
    null,
    null,
  ]);
  expect((body.classList as DOMTokenList).contains('gameover-blur')).toBe(false);
});

it('shows the world’s picture of defeat, with the score that there is', () => {
  const { controller, find, text, click, freezeTimerVisuals } = overlays();
  const action = vi.fn();
  controller.showImage('skull', 2500, action);
  expect([find('#gameover-img').src, text('#gameover-img-cause'), text('#gameover-img-score')]).toEqual([
    'ice.png',
    'By skull',
    '2.500',
  ]);
  expect(freezeTimerVisuals).toHaveBeenCalled();
  click('#gameover-img-overlay');
  expect(action).toHaveBeenCalledTimes(1);
  // A null score leaves the line empty instead of showing 0.
  controller.showImage('', null);
  expect([text('#gameover-img-cause'), text('#gameover-img-score')]).toEqual(['', '']);
  // Nobody has lost who has beaten the boss.
  expect(find('#gameover-img').src).toContain('demon/defeated.png');
  controller.hideImage();
  expect(find('#gameover-img-overlay')).toBeNull();
});
