/*
 * Runs the HUD controller against a page double and checks the text, classes, data attributes and
 * styles it leaves there. hud() builds a fresh page, controller and spy for a test, so nothing
 * carries over between them. The language sits in a mutable object that the controller's callbacks
 * read when called, which lets a test change it between two calls.
 */
import { expect, it, test, vi } from 'vitest';
import { en } from '../../../i18n/en';
import { es } from '../../../i18n/es';
import { createGameplayHudController, type HudRenderOptions } from './gameplay-hud-controller';
import { createPageDouble } from './hud-page.fixture';

const IDS = ['stage', 'score-display', 'level-display', 'world-display', 'current-world-icon', 'world-map'];

function hud() {
  const page = createPageDouble(IDS);
  // Typed wider than the English table so that the Spanish one can be assigned to it later.
  const language: { texts: Record<string, string>; locale: string } = { texts: en, locale: 'en-US' };
  const applyMouseGuidePalette = vi.fn();
  const controller = createGameplayHudController({
    document: page.document,
    translate: (key) => language.texts[key] ?? key,
    localeForLang: () => language.locale,
    worldIconSvg: (world) => `<svg>${world}</svg>`,
    deathmatchAccent: '#ef405d',
    applyMouseGuidePalette,
  });
  // The level is 5 and the survival level 9, so the text on show tells which of the two was used.
  const render = (options: Partial<HudRenderOptions> = {}) =>
    controller.render({
      config: { world: 2, worldName: 'Dunes', level: 5 },
      score: 100,
      preserveScore: false,
      scoreAnimating: false,
      deathmatch: false,
      survival: false,
      survivalLevel: 9,
      ...options,
    });
  const text = (id: string) => page.element(id).textContent;
  return { page, language, controller, render, text, applyMouseGuidePalette };
}

// The size classes go by the length of the text, separators included: "999,999" has 7 characters
// and gets none, "1,000,000" has 9 and "10.000.000" has 10, which earns both.
test.each([
  [2500, 'es-ES', '2.500', []],
  [999_999, 'en-US', '999,999', []],
  [1_000_000, 'en-US', '1,000,000', ['score-img-value-million']],
  [10_000_000, 'es-ES', '10.000.000', ['score-img-value-million', 'score-img-value-ten-million']],
])('a score of %i in %s reads %s, in a size that fits', (score, locale, shown, classes) => {
  const { page, language, controller, text } = hud();
  language.locale = locale;
  controller.setScore(score);
  expect([text('score-display'), [...page.element('score-display').classes]]).toEqual([shown, classes]);
});

const inferno = { world: 9, worldName: 'Inferno', level: 1, inferno: true } as const;
// The last row sets inferno and deathmatch together, because modeOf has to test inferno first.
test.each<[string, Partial<HudRenderOptions>, string, string]>([
  ['the campaign', {}, '5', 'World 2'],
  ['survival', { survival: true }, '9', 'Survival'],
  ['a deathmatch', { deathmatch: true }, 'Death match', ''],
  ['the boss, whatever else holds', { config: inferno, deathmatch: true }, 'Inferno', 'FINAL CHALLENGE'],
])('names the level and the world of %s', (_, options, level, world) => {
  const { render, text } = hud();
  render(options);
  expect([text('level-display'), text('world-display')]).toEqual([level, world]);
});

it('tells the stage where the run is', () => {
  const { page, render } = hud();
  render();
  const { dataset, attributes } = page.element('stage');
  expect(dataset).toEqual({ phase: '2', phaseLevel: '5' });
  expect(attributes['aria-label']).toBe('World 2: Dunes, level 5');
});

// Either flag alone is enough to keep render away from the digits.
it('leaves the digits to whoever counts points in', () => {
  const { render, text } = hud();
  render({ preserveScore: true });
  render({ scoreAnimating: true });
  expect(text('score-display')).toBe('');
  render();
  expect(text('score-display')).toBe('100');
});

it('takes the first accent there is and keeps the last one that is a colour', () => {
  const { page, render, applyMouseGuidePalette } = hud();
  const channels = () => page.documentElement.style['--world-accent-rgb'];
  render();
  expect(channels()).toBe('160,80,255');
  render({ deathmatch: true, campaignAccent: '#010203' });
  expect(channels()).toBe('239,64,93');
  render({ campaignAccent: '#010203', defaultAccent: '#040506' });
  expect(channels()).toBe('1,2,3');
  // "red" is chosen because it is truthy, but it has no channels, so applyAccent returns before it
  // paints. It doesn't move on to the campaign accent, and the palette callback stays at three
  // calls for four renders.
  render({ onlineWorld: { accent: 'red' }, campaignAccent: '#040506' });
  expect(channels()).toBe('1,2,3');
  expect(page.element('world-map').style['--world-accent']).toBe('#010203');
  expect(applyMouseGuidePalette).toHaveBeenCalledTimes(3);
});

it('keeps the mode in another language', () => {
  const { page, language, controller, render, text } = hud();
  const config = { world: 2, worldName: 'Dunes', level: 5 };
  render({ survival: true, config });
  Object.assign(language, { texts: es, locale: 'es-ES' });
  // The controller kept a reference to this object, so the stage label picks up the new name
  // without another render.
  config.worldName = 'Dunas';
  controller.refreshLanguage(2, 12_345, false);
  expect([text('world-display'), text('score-display')]).toEqual([es['survival.name'], '12.345']);
  expect(page.element('stage').attributes['aria-label']).toBe('Mundo 2: Dunas, nivel 5');
  // The inferno flag overrules the stored survival mode, and an undefined score becomes NaN and
  // then 0.
  controller.refreshLanguage(9, undefined, true);
  expect([text('world-display'), text('score-display')]).toEqual([es['hud.finalChallenge'], '0']);
});
