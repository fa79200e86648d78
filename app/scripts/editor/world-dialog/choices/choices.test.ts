// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { createWorldAssetHelp } from './asset-help';
import { generateBiomeSvg } from './biome-svg';
import { createWorldColorPalette } from './color-palette';
import { backgroundFrame, createWorldImageFiles, sizeOfUnsized } from './image-files';
import { createWorldMusicSelector } from './music-selector';
import { createWebControllerTooltip } from './web-controller-tooltip';

/**
 * The cast spares a null check: a selector that finds nothing fails where its result is used.
 */
const at = (selector: string) => document.querySelector(selector) as HTMLInputElement;
const translate = (key: string) => key;
/**
 * All times come from the faked timers and `Date.now`, so advancing the timers moves the clock and
 * the frames together.
 */
const clock = {
  performance: { now: () => Date.now() },
  // A frame is a timeout of 16 ms. `Number` turns whatever `setTimeout` returns here into a plain
  // handle.
  requestFrame: (callback: (time: number) => void) => Number(setTimeout(callback, 16)),
  cancelFrame: (handle: number) => clearTimeout(handle),
  startTimeout: (callback: () => void, delayMs?: number) => Number(setTimeout(callback, delayMs)),
  cancelTimeout: (handle?: number | null) => clearTimeout(handle ?? 0),
};

// The markup is built anew for each test, so no choice, listener on an element or open popover is
// carried over. The popover lies within the colour row, which the palette takes as its inside.
beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = `<div id="create-world-modal" class="active">
    <div class="create-world-color-row"><button id="cw-color-swatch"></button><input id="cw-accent">
      <div id="cw-color-popover"><div id="cw-color-grid"></div></div></div>
    <button id="cw-music-left"></button><div id="cw-music-grid"></div><button id="cw-music-right"></button>
    <button data-cw-help="map"></button>
    <div id="cw-ai-help-tooltip" hidden><p id="cw-ai-help-prompt-text"></p></div></div>`;
});
// Gives the real clock back, also after a test that failed halfway.
afterEach(() => vi.useRealTimers());

describe('pictures', () => {
  // Without cropping, 3000 × 1000 is scaled by 0.64 to fit the width, and 1000 × 500 stays as it
  // is. Cropped, 3000 × 1000 keeps 1777.8 of its width, which holds 111 whole units of 16 × 9:
  // 1776 × 999. From 100 × 100 come 6 units.
  test.each([
    [3000, 1000, false, 1920, 640],
    [4000, 3000, false, 1440, 1080],
    [1000, 500, false, 1000, 500],
    [3000, 1000, true, 1776, 999],
    [100, 100, true, 96, 54],
  ])('%i × %i (cropped: %s) becomes %i × %i', (sourceWidth, sourceHeight, crop, width, height) => {
    expect(backgroundFrame(sourceWidth, sourceHeight, crop)).toMatchObject({ width, height });
  });

  // The height of 5000 leaves the whole width in use for all these sources, so each is scaled to
  // 1920. Without the slack, a result just under 120 units would be cut to 119 and give 1904.
  test('no large cover falls short of the frame by rounding', () => {
    const widths = Array.from({ length: 4000 }, (_, i) => backgroundFrame(1920 + i, 5000, true).width);
    expect(new Set(widths)).toEqual(new Set([1920]));
  });

  // The bytes are zeros and no picture, so an attempt to decode them couldn't give these answers.
  // The drawing is one byte over 32 × 1024, and its ending in capitals still counts.
  test('type and size are refused before decoding', async () => {
    const files = createWorldImageFiles({ document, Image, File, URL });
    const file = (name: string, size = 1) => new File([new Uint8Array(size)], name);
    const always = () => true;
    expect(await files.background(file('a.gif'), always)).toEqual({ error: 'type' });
    expect(await files.map(file('a.jpg'), always)).toEqual({ error: 'type' });
    expect(await files.background(file('a.SVG', 32769), always)).toEqual({
      error: 'tooLarge',
      limit: '32 KB',
    });
  });

  // A percentage is no size, and neither is one on an inner element. The viewBox of 64 × 36 has
  // the frame's proportions and fills it; a square one is limited by the height, to 1080.
  // Stretching counts on the outermost element alone. One absolute length, even just a height,
  // makes the answer null.
  test.each([
    ['<svg xmlns="x" viewBox="0 0 100 100">', { width: 1080, height: 1080 }],
    ['<svg width="100%" viewBox="-5,-5, 64 36">', { width: 1920, height: 1080 }],
    ['<svg><rect width="5" height="9"/></svg>', { width: 1920, height: 1080 }],
    ['<svg viewBox="0 0 1200 120" preserveAspectRatio="none">', { width: 1920, height: 1080 }],
    ['<svg viewBox="0 0 9 9"><svg preserveAspectRatio="none"/></svg>', { width: 1080, height: 1080 }],
    ['<svg viewBox="0 0 9 9"><svg width="3" height="3"/></svg>', { width: 1080, height: 1080 }],
    ['<svg height="50" viewBox="0 0 100 100">', null],
  ])('a drawing without a size keeps its proportions, unless it is made to stretch: %s', (svg, size) => {
    expect(sizeOfUnsized(svg)).toEqual(size);
  });

  // An accent that isn't a colour falls back to the violet of hue 267. The seed left out gives a
  // fixed drawing with five far mountains, the only shapes with an opacity of exactly 0.7. "abc"
  // and "xxabc" differ in their hash, and the signs of '"><a' become underscores in the id.
  test('a landscape follows its accent and seed, and a seed is never markup', () => {
    const svg = generateBiomeSvg('nonsense');
    expect(svg).toContain('id="bgsky0"');
    expect(svg).toContain('hsl(267,28%,7%)');
    expect(svg.match(/opacity="0\.7"/g)).toHaveLength(5);
    expect(generateBiomeSvg('#a050ff', 'abc')).not.toBe(generateBiomeSvg('#a050ff', 'xxabc'));
    expect(generateBiomeSvg('#a050ff', '"><a')).toContain('id="bgsky___a"');
  });
});

test('the help leaves nothing in the body, and can be shown again', () => {
  const help = createWorldAssetHelp({ document, translate, ...clock });
  // The second round fails if the first leaves anything behind that stops the help from being
  // shown again.
  for (let i = 0; i < 2; i++) {
    help.show(at('[data-cw-help]'));
    // The visible tooltip is sought as a direct child of the body, whereas the hidden one of the
    // markup stays inside the dialog. `translate` returns its key, so the key is the text.
    expect(at('body > .is-visible').textContent).toBe('“createWorld.mapAiHelpPrompt”');
    help.hide();
    vi.advanceTimersByTime(180);
    // The one child left is the dialog itself.
    expect([document.body.children.length, at('#cw-ai-help-tooltip').hidden]).toEqual([1, true]);
  }
});

test('a controller hears that a file needs the mouse, whichever dialog asks for it', () => {
  const tooltip = createWebControllerTooltip({
    document,
    window,
    translate,
    rectToBodyRect: (rect) => rect,
    hasNativeFileBrowser: () => false,
  });
  // Replaces the dialog's markup by a lone button, so the tooltip can't rely on any element of
  // this dialog.
  document.body.innerHTML = '<button></button>';
  tooltip.show(at('button'));
  expect(at('.is-visible').textContent).toBe('createWorld.webControllerMouseRequired');
  // It goes by itself after this time, and the button is all that remains.
  vi.advanceTimersByTime(3220);
  expect(document.body.children).toHaveLength(1);

  // It would lie over the page of the dialog that he has gone back to.
  tooltip.show(at('button'));
  // Dispatched on the button and bubbling, as a scroll inside a dialog would reach its ancestors.
  // It takes the tooltip away within 220 ms, long before its own time is up.
  at('button').dispatchEvent(new CustomEvent('qv-modal-scroll', { bubbles: true }));
  vi.advanceTimersByTime(220);
  expect(document.body.children).toHaveLength(1);
});

test('a controller wraps around the palette, and returns to the swatch as the keyboard does; Tab beyond it closes it', () => {
  // Stands for the controller's focus, which is kept apart from `document.activeElement`. The
  // later half of the test switches `source` and looks at the latter.
  let focused: HTMLElement | null = null;
  let source = 'gamepad';
  const palette = createWorldColorPalette({
    document,
    translate,
    shouldRefreshPreview: () => false,
    refreshFallbackPreview() {},
    getControlInputSource: () => source,
    setGamepadFocus(element) {
      focused = element;
      return true;
    },
    getFocusedElement: () => focused,
    isGamepadUsable: () => true,
    playMenuConfirmSound() {},
    playMoveSound() {},
  });
  palette.render();
  // Spaces are trimmed and letters raised, so the value equals a colour of the palette and that
  // option is selected when it opens.
  expect(palette.setAccent(' #90a4ae ')).toBe('#90A4AE');
  palette.open();
  // From position 15, the last of the bottom row, one step right wraps to column 0 of the same
  // row: position 12.
  palette.moveFocus(1, 0);
  expect(focused).toBe(at('[data-color="#F2385A"]'));
  // From position 12, one step down wraps to the top row in the same column: position 0.
  palette.moveFocus(0, 1);
  expect(focused).toBe(at('[data-color="#A050FF"]'));
  at('[data-color="#4169E1"]').click();
  expect([at('#cw-accent').value, palette.isOpen(), focused]).toEqual([
    '#4169E1',
    false,
    at('#cw-color-swatch'),
  ]);
  source = 'keyboard';
  palette.open();
  // A real focus on the option is needed, since closing moves the keyboard's focus only if it lies
  // within the popover.
  at('[data-color="#D4D93B"]').focus();
  at('[data-color="#D4D93B"]').click();
  expect(document.activeElement).toBe(at('#cw-color-swatch'));

  palette.open();
  // Focus within the colour row leaves the popover open.
  at('[data-color="#90A4AE"]').focus();
  expect(palette.isOpen()).toBe(true);
  // Focus outside the row closes it, and must stay on the element that got it instead of jumping
  // back to the swatch.
  at('#cw-music-left').focus();
  expect([palette.isOpen(), document.activeElement]).toEqual([false, at('#cw-music-left')]);
});

describe('the music strip', () => {
  function setUp() {
    const music = { play: vi.fn(), playForWorld: vi.fn(), stop: vi.fn(), getCurrentTrack: vi.fn() };
    // The first question finds the menu's music, later ones the preview. Only a selector that
    // remembers the first answer can bring "menu" back.
    music.getCurrentTrack.mockReturnValueOnce('menu').mockReturnValue('ice');
    const isAudioActive = vi.fn(() => true);
    const selector = createWorldMusicSelector({
      ...clock,
      document,
      translate,
      music,
      isLocked: () => false,
      isAudioActive,
      getAudioCtx() {},
      playMainMenuMusic() {},
    });
    const strip = at('#cw-music-grid');
    // There is no layout here, so the widths are given by hand: 2000 in a window of 500 leaves
    // 1500 to scroll.
    Object.defineProperties(strip, { scrollWidth: { value: 2000 }, clientWidth: { value: 500 } });
    selector.bind();
    selector.render();
    // Events start on the theme's button and bubble, all with the same pointer id, so that several
    // calls make up one gesture.
    const point = (type: string, theme: string, clientX: number) =>
      at(`[data-theme="${theme}"]`).dispatchEvent(
        new PointerEvent(type, { bubbles: true, pointerId: 1, clientX }),
      );
    return { music, isAudioActive, selector, strip, point };
  }

  test('a tap selects once, and the music of before comes back, also behind who looks away', () => {
    const { music, isAudioActive, selector, point } = setUp();
    // A tap sends all three events, yet must start the music once, not once for the release and
    // again for the click.
    for (const type of ['pointerdown', 'pointerup', 'click']) point(type, 'ice', 100);
    expect(music.playForWorld).toHaveBeenCalledExactlyOnceWith('ice');
    vi.advanceTimersByTime(240);
    // A click without a press before it selects too.
    point('click', 'silence', 0);
    expect([selector.value, music.stop.mock.calls.length]).toEqual(['silence', 1]);
    selector.release();
    // From here on audio counts as inactive, and the earlier track must be asked for all the same.
    isAudioActive.mockReturnValue(false);
    selector.restorePreview();
    expect(music.play).toHaveBeenCalledExactlyOnceWith('menu');
  });

  test('the chosen theme keeps the focus', () => {
    const { strip, point } = setUp();
    at('[data-theme="ice"]').focus();
    point('click', 'ice', 0);
    // The list has to hold exactly one element, so this also shows that no second theme is still
    // marked.
    expect([...strip.querySelectorAll('.selected, [aria-selected="true"]')]).toEqual([
      document.activeElement,
    ]);
  });

  test('a choice that gets the focus is shown whole, but moves under no pointer', () => {
    const { point } = setUp();
    const reveal = vi.spyOn(at('[data-theme="ice"]'), 'scrollIntoView');
    // While the pointer is down, getting the focus must not scroll the strip: the button would
    // slide away from under it.
    point('pointerdown', 'ice', 100);
    at('[data-theme="ice"]').focus();
    expect(reveal).not.toHaveBeenCalled();
    point('pointerup', 'ice', 100);
    at('[data-theme="ice"]').blur();
    // The pointer is up now, so the same focus scrolls the theme into view.
    at('[data-theme="ice"]').focus();
    expect(reveal).toHaveBeenCalledOnce();
  });

  test('a flick selects nothing and coasts until it is released', () => {
    const { selector, strip, point } = setUp();
    point('pointerdown', 'ice', 100);
    // Time has to pass between press and move for the movement to have a finite speed.
    vi.advanceTimersByTime(50);
    for (const type of ['pointermove', 'pointerup', 'click']) point(type, 'ice', 50);
    vi.advanceTimersByTime(16);
    expect(selector.value).toBe('random');
    // 50 come from the drag, from 100 to 50, and 18 × 0.92 = 16.56 from the one frame of coasting
    // since.
    expect(strip.scrollLeft).toBeCloseTo(50 + 18 * 0.92);
    expect(at('#cw-music-left').className).toBe('visible');
    selector.release();
    // Counts all pending timers, so a coasting frame that wasn't cancelled would show up here.
    expect(vi.getTimerCount()).toBe(0);
  });
});
