/*
 * Checks in a browser how clicks, taps and keys reach controls, on small pieces of markup. One
 * page is opened before the tests and shared by them, and each test replaces its content, so they
 * can't run side by side. Tests of looks and places read their style sheets from app/styles; tests
 * of the guard inject its bundled script and call window.guardPresses before they press. For
 * presses, listeners in the page write what they heard into the document's title, and the test
 * compares that with the text it expects.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { project } from '../tools/project.ts';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import { doubleClick, pressTwice } from './page.fixture';
import type { GuardPresses } from './presses.fixture';

/**
 * This only tells the compiler about the function. It exists in the page once the bundled script
 * has been added there.
 */
declare global {
  interface Window {
    guardPresses: GuardPresses;
  }
}

const openGame = useBrowser();
let page: Page;

/**
 * The script as text, empty until beforeAll has bundled it. A test that needs the guard adds it
 * after setting its content.
 */
let guard = '';

// The bundle and the page are made once for all tests. Going to about:blank leaves the page that
// was opened first, so its scripts and styles have no part here.
beforeAll(async () => {
  guard = await bundleFixture('presses.fixture.ts');
  ({ page } = await openGame());
  await page.goto('about:blank');
});

/** A button in its own sheet. The page's title gets a mark for each click on it. */
async function showButton(sheet: string, markup: string) {
  // The real sheet is read from disk, so a changed rule in it can fail these tests.
  const styles = readFileSync(join(project, `app/styles/${sheet}.css`), 'utf8');
  // The pointer waits in the corner, away from the stage at 600, 300. Otherwise the new button
  // could be under it from the start and already look pointed at.
  await page.mouse.move(0, 0);
  // Without transitions a changed style has its final value at once, so measuring needs no wait.
  // Tags left open in the markup are closed by the parser.
  await page.setContent(
    `<style>${styles}</style><style>* { transition: none !important }</style>
    <div id="stage" style="position: absolute; inset: 300px auto auto 600px; width: 300px">${markup}`,
  );
  // The markup must hold exactly one button or picture, since a locator that matches several makes
  // evaluate fail.
  const button = page.locator('button, img');
  await button.evaluate((element) => {
    // An empty button could be too small to have distinct edges to press.
    element.style.minWidth = element.style.minHeight = '40px';
    element.addEventListener('click', () => {
      document.title += '!';
    });
  });
  return button;
}

/**
 * Shares of the button's width and height: the right side is the full width at half the height.
 */
const SIDES = { top: [0.5, 0], right: [1, 0.5], bottom: [0.5, 1], left: [0, 0.5] } as const;

// A button moves or shrinks under the press. What has left the pointer would lose the click.
test.each([
  ['admin/admin', '<button id="admin-shortcuts-ok">'],
  ['auth/sign-in', '<button class="auth-desktop-google-btn">'],
  ['community/rating', '<button class="rating-choice">'],
  ['editor/base', '<button class="ed-btn">'],
  ['input/virtual-keyboard', '<button class="virtual-keyboard-key">'],
  ['intros/helper-dialog-buttons', '<button class="helper-dialog-button">'],
  ['menu/quit-dialog', '<div class="editor-exit-btns"><button>'],
  ['outcome/results', '<div class="overlay-buttons"><button>'],
  ['outcome/resume-dialog', '<button class="solo-resume-action">'],
  ['screens/record-prompt', '<button class="hs-submit">'],
  ['screens/statistics', '<button class="player-stats-close">'],
  ['stage/inventory-panel', '<div class="item-slot-wrap"><img class="item-potion">'],
  ['versus/challenge-notice', '<button class="challenge-button">'],
  ['versus/lobby/controls', '<button class="vs-icon-button">'],
  ['versus/match-result', '<button class="vs-result-button">'],
  ['versus/rival-people', '<button class="versus-opponent-switch">'],
])('%s: a press on any edge of a button clicks it', async (sheet, markup) => {
  const button = await showButton(sheet, markup);
  const missed: string[] = [];
  for (const [side, [x, y]] of Object.entries(SIDES)) {
    // Hovering first brings on the styles for a pointed button, so the box measured next is the
    // one that the press meets.
    await button.hover();
    const box = (await button.boundingBox())!;
    const before = await page.title();
    // One pixel inside the edge: for a button 40 wide at x 600, the left press is at 601 and the
    // right one at 600 + 1 + 38 = 639.
    await page.mouse.move(box.x + 1 + x * (box.width - 2), box.y + 1 + y * (box.height - 2));
    await page.mouse.down();
    // If the button has slipped away since the press, the release hits something else. The browser
    // then sends the click to a common ancestor, and the title stays as it was.
    await page.mouse.up();
    // Sides are gathered rather than failing at the first, so the result names each edge that lost
    // its click.
    if ((await page.title()) === before) missed.push(side);
  }
  expect(missed).toEqual([]);
});

// As by a tap on a touchpad. The tooltips of these screens measure the page at each new place under the pointer.
test.each([
  ['editor/base', '<button class="ed-btn">'],
  ['versus/lobby/controls', '<button class="vs-icon-button">'],
])('%s: a button hears a press that ends at once, under a tooltip too', async (sheet, markup) => {
  const button = await showButton(sheet, markup);
  await button.evaluate((element) => {
    // Reading the box forces a layout while the pointer event is still being handled, as a tooltip
    // that measures does.
    document.addEventListener('pointerover', () => element.getBoundingClientRect());
  });
  await button.hover();
  // Both commands are sent without waiting for the answer to the first, so the release follows the
  // press as closely as it can. Five presses must leave five marks.
  for (let press = 0; press < 5; press++) await Promise.all([page.mouse.down(), page.mouse.up()]);
  expect(await page.title()).toBe('!!!!!');
});

// Its text would lie over what the keys or a controller have reached since, and two controls would look marked.
test.each([
  [
    'classic/classic',
    '<style>i { opacity: 0 }</style><button class="classic-control"><i class="classic-control-tooltip">',
  ],
  ['community/card', '<button class="owc-favorite-btn" data-tooltip="Add">'],
  ['editor/base', '<button class="ed-btn">'],
  ['editor/campaign-picker', '<div class="campaign-world-row"><button>'],
  ['editor/palette', '<button class="palette-tile">'],
  ['editor/tree', '<div class="editor-level-item"><button class="ed-tree-btn">'],
  ['menu/quit-dialog', '<div class="editor-exit-btns"><button>'],
  ['outcome/results', '<div class="overlay-buttons"><button>'],
  [
    'screens/settings',
    '<div id="settings-screen" style="pointer-events: auto"><button class="settings-option" data-tooltip="Music">',
  ],
])('%s: the light and the text under a pointer go when the pointer is hidden', async (sheet, markup) => {
  const button = await showButton(sheet, markup);
  // Reads computed styles, so the same function serves before the hover, under the pointer and
  // after the pointer is hidden.
  const look = () =>
    button.evaluate((element) => {
      // Text comes in two ways: as a child element that fades in, or as generated content after
      // the button. Where there is such a child, its opacity decides.
      const tooltip = element.querySelector('i');
      const { content, visibility } = getComputedStyle(element, '::after');
      const isTextShown = tooltip
        ? getComputedStyle(tooltip).opacity === '1'
        : content !== 'none' && visibility === 'visible';
      const { backgroundColor, borderColor, boxShadow, filter, opacity } = getComputedStyle(element);
      return { isTextShown, light: [backgroundColor, borderColor, boxShadow, filter, opacity] };
    });
  const before = await look();
  await button.hover();
  const pointed = await look();
  // The markup itself tells whether text is due: each row with a text has "tooltip" in a class or
  // an attribute, and the others must show none.
  expect(pointed.isTextShown).toBe(markup.includes('tooltip'));
  // At least one of the five values must differ under the pointer. Without this, a sheet with no
  // light at all would pass the last check.
  expect(pointed.light).not.toEqual(before.light);
  // The mouse stays where it is, so the button still counts as hovered. The class on the root
  // alone has to undo the look.
  await page.evaluate(() => document.documentElement.classList.add('cursor-hidden'));
  expect(await look()).toEqual(before);
});

// Each row gives the code that a click on "first" runs, the ids that must be heard in order, and
// sometimes a sideways step and the time between the clicks. A button that takes the place of
// "first" misses the second click after the usual 100 ms, which leaves "first", but hears it after
// 350 ms, which leaves "first next".
test.each([
  ['what a closing dialog uncovers', "first.style.display = 'none'", 'first'],
  ['the backdrop of a dialog that opens', "first.style.zIndex = '-1'", 'first'],
  ['the button that takes its place', "first.outerHTML = '<button id=next>Next'", 'first'],
  ['that button, when it comes late', "first.outerHTML = '<button id=next>Next'", 'first next', 0, 350],
  ['the same button', '', 'first first'],
  ['the same button, drawn anew', 'first.outerHTML = first.outerHTML', 'first first'],
  [
    'the next of a list that closes up',
    "first.remove(); Object.assign(beside, { style: 'left: 0', textContent: 'First', id: 'first' })",
    'first',
  ],
  [
    'another one like it, drawn in its place',
    "first.outerHTML = '<button id=first aria-label=Next>First'",
    'first',
  ],
  [
    "a player's button, whose name says what the first has changed",
    "first.dataset.uid = 'ana'; first.outerHTML = '<button id=first data-uid=ana aria-label=Knight>First'",
    'first first',
  ],
  ['what lies there once the button has moved', "first.style.left = '300px'", 'first behind'],
  ['the button beside it', '', 'first beside', 4],
  ['what a game shows', "first.style.display = menu.style.display = 'none'", 'first behind'],
])('the second click of a double click and %s', async (_, answer, clicked, aside = 0, apartMs = 100) => {
  // "behind" and "first" lie on the same 100 by 50 pixels, with "first" on top as the later one.
  // Hiding or moving it uncovers "behind".
  await page.setContent(
    `<style>button { position: absolute; inset: 0 auto auto 0; width: 100px; height: 50px }</style>
    <i id="start-screen"></i><button id="behind"></button><button id="first">First</button>
    <button id="beside" style="left: 100px"></button>`,
  );
  await page.addScriptTag({ content: guard });
  await page.evaluate((change) => {
    window.guardPresses();
    document.title = '';
    // The row's text becomes the body of a function, and an empty text does nothing. "beside" is
    // no parameter: the browser finds it as a global, because an element has that id.
    const answer = new Function('first', 'menu', change);
    // Listening on the document also catches clicks on buttons that the answer adds later.
    document.addEventListener('click', ({ target }) => {
      const { id } = target as Element;
      // Reading a title strips and collapses white space, so the blank before the first id is gone
      // when the next is added: " first" and then " next" read as "first next".
      document.title += ` ${id}`;
      // The id is written down before the answer runs, as the answer may replace the button.
      if (id === 'first') answer(target, document.getElementById('start-screen'));
    });
  }, answer);
  // The click at 98 is near the right edge, so a step of 4 leads to 102, inside "beside", which
  // starts at 100.
  await doubleClick(page.locator('#first'), { x: 98, aside, apartMs });
  expect(await page.title()).toBe(clicked);
});

/**
 * Has neither a start screen nor a pause overlay. A test that needs one brings it in its own
 * markup, which comes later and so lies on top.
 */
const PAGE = `<style>button { position: absolute; inset: 0 auto auto 0; width: 100px; height: 50px }</style>
  <button id="behind"></button>`;

/** Writes down what is clicked. The first click takes its button away. */
async function guardPage(markup: string): Promise<void> {
  await page.setContent(PAGE + markup);
  await page.addScriptTag({ content: guard });
  await page.evaluate(() => {
    window.guardPresses();
    document.title = '';
    document.addEventListener('click', ({ target }) => {
      const button = target as HTMLElement;
      document.title += ` ${button.id}`;
      // Hiding the button lets the second click fall on "behind", if the guard lets it through.
      if (button.id === 'first') button.style.display = 'none';
    });
  });
}

// The two rows differ only in the pause overlay around the button. With it the second click is
// held back; without it the click reaches "behind".
test.each([
  ['a game', '<b><button id="first">', 'first behind'],
  ["a game's pause menu", '<b id="pause-overlay"><button id="first">', 'first'],
])('the second click of a double click in %s', async (_, markup, clicked) => {
  await guardPage(markup);
  await doubleClick(page.locator('#first'));
  expect(await page.title()).toBe(clicked);
});

// The second tap comes 0.1 seconds after the first. At 20 pixels it is dropped, so "behind" hears
// only the later tap; at 30 pixels "behind" hears both.
test.each([
  [20, 'first behind'],
  [30, 'first behind behind'],
])('a second tap %i pixels away, and a later one', async (apart, clicked) => {
  await guardPage('<i id="start-screen"></i><button id="first">');
  // The browser's own protocol lets the test give each touch a time stamp.
  const input = await page.context().newCDPSession(page);
  await input.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  // Time stamps count in seconds. With times set by the test, the gaps stay 0.1 and 0.9 seconds
  // however long the commands take.
  const start = Date.now() / 1000;
  for (const [after, x] of [
    [0, 0],
    [0.1, apart],
    [1, 0],
  ] as const) {
    const timestamp = start + after;
    const touchPoints = [{ x: 20 + x, y: 20 }];
    await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
    // The end of a touch lists the points that remain, here none.
    await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
  }
  await input.detach();
  // The clicks that the browser makes of taps may come after the commands are answered, so the
  // title is polled.
  await expect.poll(() => page.title()).toBe(clicked);
});

/**
 * An empty element with the id is enough to stand for the menu. The pause overlay also needs its
 * "active" class.
 */
const MENU = '<i id="start-screen"></i>';
const PAUSED = '<i id="pause-overlay" class="active"></i>';

// Each row gives the page's state, the code that a key press runs, and how many of two presses
// must be heard. A screen that opens leaves 1 after 100 ms and 2 after 350 ms. A dialog leaves 1
// over the menu but 2 in a game.
test.each([
  ['a dialog that opens', MENU, "dialog.className = 'open'", 1],
  ['a screen that opens', MENU, "menu.className = 'campaign-worlds-open'", 1],
  ['that screen, when it comes late', MENU, "menu.className = 'campaign-worlds-open'", 2, 350],
  ['a question within that screen', MENU, 'menu.innerHTML = \'<b role="dialog">Leave?\'', 1],
  ['the menu behind a game', `${PAUSED}<i id="start-screen" style="display: none">`, "menu.style = ''", 1],
  ['the game behind its pause menu', PAUSED, "pause.className = ''", 1],
  ['the same screen', MENU, '', 2],
  ['a dialog in a game', '', "dialog.className = 'open'", 2],
])(
  'the second press of a key that is pressed twice and %s',
  async (_, markup, answer, heard, apartMs = 100) => {
    await page.setContent(`<i id="desktop-quit-dialog"></i>${markup}`);
    await page.addScriptTag({ content: guard });
    await page.evaluate((change) => {
      window.guardPresses();
      document.title = '';
      const answer = new Function('menu', 'dialog', 'pause', change);
      // The order must match the parameter names above. A part that the markup lacks is passed as
      // null, so a row's code may only touch parts that its page has.
      const parts = ['start-screen', 'desktop-quit-dialog', 'pause-overlay'];
      // The answer runs for each press that gets here, so the second one runs it again.
      document.addEventListener('keydown', () => {
        document.title += '!';
        answer(...parts.map((id) => document.getElementById(id)));
      });
    }, answer);
    await pressTwice(page, apartMs);
    expect(await page.title()).toBe('!'.repeat(heard));
  },
);

test('the guide\'s first step keeps the room of the button that joins "Next"', async () => {
  const styles = ['editor/layout', 'editor/tutorial'].map((sheet) =>
    readFileSync(join(project, `app/styles/${sheet}.css`), 'utf8'),
  );
  await page.setContent(`<style>${styles.join('')}</style><section id="editor-screen">
    <div class="editor-tutorial-footer"><button id="editor-tutorial-previous" hidden>Previous</button>
    <button id="editor-tutorial-next">Next</button>`);
  // "Next" is measured first with "Previous" hidden and then with it shown. Reading the box forces
  // a layout, so both places are true within one call.
  const places = await page.evaluate(() =>
    [true, false].map((hidden) => {
      document.getElementById('editor-tutorial-previous')!.hidden = hidden;
      return document.getElementById('editor-tutorial-next')!.getBoundingClientRect().x;
    }),
  );
  expect(places[0]).toBe(places[1]);
});

test("a finger on a campaign world's number or picture drags it, and presses no arrow beside them", async () => {
  const styles = readFileSync(join(project, 'app/styles/editor/campaign-picker.css'), 'utf8');
  await page.setContent(`<style>${styles}</style><div class="campaign-world-row"><div class="campaign-world-order">
    <button id="up"></button><div id="number" class="campaign-world-number">2</div><button id="down"></button></div>
    <div id="picture" class="campaign-world-icon"><div style="width: 78px; height: 78px">`);
  await page.evaluate(() => {
    document.title = '';
    document.addEventListener('pointerdown', ({ target }) => {
      // A touch on the picture may hit the plain box within it, so the nearest ancestor with an id
      // is written down.
      document.title += ` ${(target as HTMLElement).closest('[id]')!.id}`;
    });
  });
  const input = await page.context().newCDPSession(page);
  for (const id of ['up', 'number', 'down', 'picture']) {
    const { x, y, width, height } = (await page.locator(`#${id}`).boundingBox())!;
    // The finger covers 16 pixels around its point, so a neighbour may lie under it too. It
    // touches the picture only 2 pixels inside its left edge, and the others in their middle.
    const finger = { x: x + (id === 'picture' ? 2 : width / 2), y: y + height / 2, radiusX: 16, radiusY: 16 };
    await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [finger] });
    await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }
  await input.detach();
  await expect.poll(() => page.title()).toBe('up number down picture');
});

test('the line that marks where a carried campaign world goes sticks out on both sides of it', async () => {
  const styles = readFileSync(join(project, 'app/styles/editor/campaign-picker.css'), 'utf8');
  await page.setContent(`<style>${styles} * { box-sizing: border-box }</style>
    <div class="campaign-list" style="width: 344px"><div id="row" class="campaign-world-row"></div>
    <div id="line" class="campaign-drop-marker"></div></div>
    <div id="carried" class="campaign-world-row campaign-world-ghost"></div>`);
  // The carried row gets the left edge and width of the row in the list, so the line is compared
  // with what would cover it.
  const seen = await page.evaluate(() => {
    const [row, line, carried] = ['row', 'line', 'carried'].map((id) => document.getElementById(id)!);
    const { left, width } = row.getBoundingClientRect();
    Object.assign(carried.style, { left: `${left}px`, width: `${width}px` });
    const [mark, cover] = [line.getBoundingClientRect(), carried.getBoundingClientRect()];
    // How far the line reaches past each side. A line from 76 to 424 under a row from 100 to 400
    // gives 24 and 24; a negative number means that the side is covered.
    return [cover.left - mark.left, mark.right - cover.right];
  });
  // The smaller of the two counts, so a line that sticks out far on one side only still fails.
  expect(Math.min(...seen)).toBeGreaterThan(20);
});
