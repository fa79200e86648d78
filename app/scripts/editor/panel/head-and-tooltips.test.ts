// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type LanguageCode, normalizeSupportedLang } from '../../i18n/languages';
import { translateMountedDom } from '../../i18n/translate-mounted-dom';
import { mountEditorSessionDialogsView } from '../dialogs/session-dialogs-view';
import type { EditorWorld } from '../document/types';
import { createEditorLevelActionTooltipView } from './action-tooltip';
import { type CampaignEditorLanguageDeps, createCampaignEditorLanguageController } from './campaign-language';
import { createEditorHeaderMapView } from './header-map-view';
import { mountEditorPanelView } from './panel-view';

const byId = (id: string) => document.getElementById(id) as HTMLElement;
const nothing = () => {};

beforeEach(() => {
  // Fake time lets the tests below step through the tooltip's delay to the millisecond; it is set
  // before the views are mounted.
  vi.useFakeTimers();
  // A new body for each test drops the nodes, classes and labels that the test before it changed.
  document.body.innerHTML = '<div id="start-screen" class="level-open"></div>';
  mountEditorPanelView(document);
  mountEditorSessionDialogsView(document);
});
afterEach(() => vi.useRealTimers());

describe('the action tooltip', () => {
  // The input object is shared with the view through getControlInputSource, so a test can change
  // the device after the view is made, even in the middle of a delay.
  function setUp() {
    const input = { source: 'gamepad' };
    const view = createEditorLevelActionTooltipView({
      document,
      window,
      AbortSource: AbortController,
      gameWidth: 1920,
      // Handing the rectangle back as it is makes body coordinates equal to client coordinates, so
      // the expected places can be worked out directly.
      rectToBodyRect: (rect) => rect,
      getComputedStyle: (element) => window.getComputedStyle(element),
      // The callback is never run: whatever the view leaves for a frame does not happen here, and
      // the tests see only what it does at once or by timeout.
      requestFrame: () => 0,
      cancelFrame: nothing,
      startTimeout: (run, ms) => window.setTimeout(run, ms),
      cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
      getControlInputSource: () => input.source,
      tutorialIsOpen: () => false,
      showSpeedTooltip: nothing,
      showVarietyTooltip: nothing,
      showTimeTooltip: nothing,
      hideSpeedTooltip: nothing,
      hideVarietyTooltip: nothing,
      hideTimeTooltip: nothing,
      showWorldAssetHelp: nothing,
      hideWorldAssetHelp: nothing,
      getWorldAssetHelpTarget: () => null,
    });
    return {
      view,
      input,
      button: byId('btn-editor-secret-mode'),
      tooltip: byId('editor-level-action-portal-tooltip'),
    };
  }

  test('of a column handle, for a controller, follows the language while it is open', () => {
    const { view } = setUp();
    const handle = document.querySelector<HTMLElement>('.editor-cols-handle');
    handle?.classList.add('editor-gamepad-focus');
    view.scheduleGamepad(handle);
    translateMountedDom(document, (key) => `${key} in Spanish`);
    expect(handle?.dataset.tooltip).toBe('editor.adjustColumnsController in Spanish');
  });

  // A control of 20 by 20 at 500, 300 has its centre at 510, so a tooltip 100 wide starts at 460.
  // Above it the top is 300 - 30 - 11 = 259, below it 320 + 11 = 331. In the last case the centre
  // is 1906, but the left edge stops at 1920 - 100 - 10 = 1810 and the top at 10. The arrow would
  // need 1906 - 1810 = 96 and is held at 92.
  test.each([
    [500, 300, 'above', { left: 460, top: 259, arrowX: 50 }],
    [500, 300, 'below', { left: 460, top: 331, arrowX: 50 }],
    [1896, 5, 'above', { left: 1810, top: 10, arrowX: 92 }],
  ] as const)('of a control at %i, %i stands %s it, inside the surface', (x, y, placement, place) => {
    const size = { width: 100, height: 30, placement };
    expect(setUp().view.geometry(new DOMRect(x, y, 20, 20), size)).toMatchObject(place);
  });

  test('comes with the pointer, goes with its control, and not after a release', () => {
    const { view, button, tooltip } = setUp();
    const hover = () => button.dispatchEvent(new Event('pointerover', { bubbles: true }));
    button.setAttribute('aria-label', 'Secrets mode');
    view.install();
    // A second install must add nothing that the single release further down does not take away
    // again.
    view.install();
    hover();
    expect([tooltip.hidden, tooltip.textContent, tooltip.className]).toEqual([
      false,
      'Secrets mode',
      'is-below',
    ]);
    // Taking the button out raises no event of its own that the view is told of here; the scroll
    // is what makes it look at its control again.
    button.remove();
    document.dispatchEvent(new Event('scroll'));
    expect(tooltip.hidden).toBe(true);
    view.release();
    // The button is back in the document and hovered as before, so only the release can account
    // for the tooltip staying hidden.
    document.body.append(button);
    hover();
    expect(tooltip.hidden).toBe(true);
  });

  test.each([
    ['goes with the focus', { hovered: false, hidden: false }, true],
    ['stays under the pointer', { hovered: true, hidden: false }, false],
    ['goes when a rename hides its button under the finger', { hovered: true, hidden: true }, true],
  ])('%s', (_name, { hovered, hidden }, isGone) => {
    const { view, button, tooltip } = setUp();
    // The real method is bound before the spy replaces it, so selectors other than :hover still
    // get their true answer. No real pointer exists here, hence the fixed one for :hover.
    const matches = button.matches.bind(button);
    vi.spyOn(button, 'matches').mockImplementation((selector) =>
      selector === ':hover' ? hovered : matches(selector),
    );
    button.getBoundingClientRect = () => new DOMRect(0, 0, 40, 40);
    view.install();
    view.show(button);
    // Hidden before the focus leaves, so that the third case has a button that still matches
    // :hover and yet must lose its tooltip.
    button.hidden = hidden;
    button.dispatchEvent(new Event('focusout', { bubbles: true }));
    expect(tooltip.hidden).toBe(isGone);
  });

  test.each([
    ['the keyboard', true],
    ['a finger', false],
  ])('follows the focus that %s gives: %s', (_device, isVisible) => {
    const { view, button, tooltip } = setUp();
    // How focus was given cannot be acted out with a plain event, so the answer to :focus-visible
    // stands for the device: true for the keyboard, false for a finger.
    const matches = button.matches.bind(button);
    vi.spyOn(button, 'matches').mockImplementation((selector) =>
      selector === ':focus-visible' ? isVisible : matches(selector),
    );
    view.install();
    button.dispatchEvent(new Event('focusin', { bubbles: true }));
    expect(tooltip.hidden).toBe(!isVisible);
  });

  test('names what the keyboard has gone to at once, and while keys are pressed there', () => {
    const { view, input, button, tooltip } = setUp();
    input.source = 'keyboard';
    // A disabled button cannot take the focus, and focus() below would do nothing.
    button.removeAttribute('disabled');
    button.focus();
    // Each round clears and schedules again, as a key press would. No time is advanced, so the
    // tooltip has to be there at once, without the half second a controller waits. The names of
    // the keys only label the rounds.
    for (const _key of ['ArrowRight', 'Enter']) {
      view.clearGamepad();
      view.scheduleGamepad(button);
      expect(tooltip.hidden).toBe(false);
    }
  });

  test.each([
    ['gamepad', 'in sight', false],
    ['mouse', 'in sight', true],
    ['gamepad', 'hidden by its own press', true],
  ])('waits half a second, and then asks for the %s and a control %s', (source, place, hidden) => {
    const { view, input, button, tooltip } = setUp();
    // The play button has not been given editor-gamepad-focus here, and its request is refused
    // with false. The other button gets the class and a box before it is scheduled.
    expect(view.scheduleGamepad(byId('btn-editor-play-world'))).toBe(false);
    button.classList.add('editor-gamepad-focus');
    button.getBoundingClientRect = () => new DOMRect(0, 0, 40, 40);
    view.scheduleGamepad(button);
    // At 499 ms nothing may show, and the one millisecond further down completes the 500. The
    // device and the button's visibility change in between, so they must be read when the delay
    // ends and not when it starts.
    vi.advanceTimersByTime(499);
    expect(tooltip.hidden).toBe(true);
    input.source = source;
    button.hidden = place !== 'in sight';
    vi.advanceTimersByTime(1);
    expect(tooltip.hidden).toBe(hidden);
  });
});

describe('the map in the head', () => {
  const header = (name = '') =>
    createEditorHeaderMapView({
      document,
      mapUrl: () => 'map.png',
      worldName: () => name,
      useFallbackMap: () => true,
    });

  // The lengths 21, 31 and 45 are the first of their steps, and 20 is the last that keeps the
  // largest size.
  test.each([
    [20, '10.5px'],
    [21, '8.4px'],
    [31, '7.2px'],
    [45, '6.2px'],
  ])('writes %i characters at %s', (length, size) => {
    // This character takes two UTF-16 units. Twenty of them have a string length of 40, which
    // would give 7.2px; counted as characters they are 20 and give 10.5px.
    header('🌋'.repeat(length)).updateTitle(null);
    expect(byId('editor-world-map-world-title').style.getPropertyValue('--editor-map-title-size')).toBe(size);
  });

  test('shows only for the latest request', async () => {
    const view = header();
    // With complete held at false, the view cannot settle a load by itself, and the load events
    // sent below decide when it ends.
    const emblem = Object.defineProperty(byId('editor-world-map-emblem'), 'complete', { value: false });
    // Both calls run up to their load at once. The second cancels the first, so the single load
    // event finishes only the second: false, then true.
    const both = Promise.all([view.update(null), view.update(null)]);
    emblem.dispatchEvent(new Event('load'));
    expect([await both, byId('editor-world-map-stage').hidden]).toEqual([[false, true], false]);
    const overtaken = view.update(null);
    emblem.dispatchEvent(new Event('load'));
    // The load has succeeded, but update goes on only in a later microtask. The reset comes before
    // that, so the request is out of date when it resumes and the stage stays hidden.
    view.reset();
    expect([await overtaken, byId('editor-world-map-stage').hidden]).toEqual([false, true]);
  });
});

/**
 * Keeps the live language in a variable and notes in readIn which language was live each time the
 * config panel was read. The overrides are spread last and so win over the defaults.
 */
function editorLanguage(own: Partial<CampaignEditorLanguageDeps> = {}) {
  let live: LanguageCode = 'en';
  const readIn: string[] = [];
  const language = createCampaignEditorLanguageController({
    document,
    normalizeSupportedLang,
    getLanguage: () => live,
    setLanguage(value) {
      live = value;
    },
    // Refers to the controller that is still being made, so it may be called only after the
    // constant has its value.
    persistedSettingsLanguage: (): LanguageCode => language.setting ?? live,
    translate: () => 'Current: {language}',
    isCampaignMode: () => true,
    readConfigPanel: () => readIn.push(live),
    getCurrentWorld: () => null,
    getCurrentLevel: () => null,
    localizedWorldName: () => '',
    getRenderedCampaignWorlds: () => [],
    syncSecretMode: nothing,
    syncEditScopeButton: nothing,
    refreshLanguageRuntime: nothing,
    renderEditorLevels: nothing,
    renderConfigPanel: nothing,
    redrawCampaignWorlds: nothing,
    ...own,
  });
  return { language, readIn, live: () => live };
}

test("the campaign's language goes round, and the player's own comes back", () => {
  const { language, readIn, live } = editorLanguage();
  // Before begin a cycle must do nothing: had it read the panel, readIn would hold a third entry.
  language.cycle();
  language.begin();
  language.cycle();
  expect(byId('btn-editor-campaign-lang').getAttribute('aria-label')).toBe('Current: 中文');
  // A second begin must not take the Chinese now live for the player's own language; the restore
  // below still comes back to English. The panel is read before each change, hence 'en' and then
  // 'zh-CN'.
  language.begin();
  language.cycle();
  expect([live(), readIn]).toEqual(['es', ['en', 'zh-CN']]);
  language.restore();
  expect([live(), language.setting]).toEqual(['en', null]);
});

test('a level that takes up another language leaves the designer at his control, or at the title he is typing', () => {
  document.body.innerHTML = '<main id="start-screen" class="level-open"><ul></ul></main>';
  const list = document.querySelector('ul')!;
  const renderEditorLevels = () => {
    // Writing the markup anew replaces both buttons, so a focused one is detached and its focus
    // lost unless the controller passes it on.
    list.innerHTML = '<li><button>Rename</button><button>Hint</button></li>';
  };
  renderEditorLevels();
  const { language } = editorLanguage({ renderEditorLevels, getCurrentWorld: () => ({}) as EditorWorld });
  const hint = list.querySelectorAll('button')[1]!;
  hint.focus();
  language.refreshLocalizedContent();
  // The old button is gone, and the focus is on the new one with the same text.
  expect([hint.isConnected, document.activeElement?.textContent]).toEqual([false, 'Hint']);

  // The rendering function writes only buttons, so this input can keep the focus only if the list
  // is not rendered again while a title is being typed.
  list.innerHTML = '<input class="editor-level-rename-input">';
  list.querySelector('input')!.focus();
  language.refreshLocalizedContent();
  expect(document.activeElement?.className).toBe('editor-level-rename-input');
});
