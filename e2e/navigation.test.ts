/*
 * Checks the credits, the question before the desktop game ends and the file browser in a page
 * whose clock stands still. A test opens one of them through the bench, uses keys or clicks, and
 * compares the DOM and the calls that take() has read and emptied. Timers in the page move on when
 * a test calls clock.runFor(), while expect.poll waits in real time for what promises and pictures
 * bring about. Each test gets a new document with a start screen and the button origin, whose
 * focus tells whether a closed dialog gives it back.
 */
import type { Page } from 'playwright-core';
import { beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { NavigationBench } from './navigation.fixture';

declare global {
  interface Window {
    createNavigationBench(): NavigationBench;
    navigationBench: NavigationBench;
    /**
     * Optional, because credits.release() takes openCredits off the window again.
     */
    openCredits?(): void;
    closeCredits?(): void;
  }
}

const openGame = useBrowser();
let script = '';
let page: Page;

beforeAll(async () => {
  script = await bundleFixture('navigation.fixture.ts');
  ({ page } = await openGame());
  // A page with a game in it may need longer than the clock is let run here.
  await page.goto('about:blank');
  // Installed once, the clock holds for later navigations too. It is stopped at 3,600,000 ms, one
  // hour after time 0.
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(3_600_000);
});

beforeEach(async () => {
  await page.goto('about:blank');
  await page.setContent('<div id="start-screen" class="splash"></div><button id="origin"></button>');
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    window.navigationBench = window.createNavigationBench();
  });
});

const take = () => page.evaluate(() => window.navigationBench.take());
/** Writes down every key that gets as far as the page. */
const listen = (isFirst: boolean) =>
  page.evaluate((capture) => {
    // With capture true the listener hears a key on its way down to the target, with false on its
    // way back up. The title is the record: "a" and then Escape make "aEscape".
    document.addEventListener(
      'keydown',
      ({ key }) => {
        document.title += key;
      },
      capture,
    );
  }, isFirst);
const text = (selector: string) => page.locator(selector).first().textContent();

describe('the credits', () => {
  const open = () => page.evaluate(() => window.openCredits!());
  // Thirteen characters are enough to tell the slides apart. "More than 30 " is thirteen with its
  // last blank.
  const slide = async () => (await text('#credits-block'))?.trim().slice(0, 13);
  const screens = () => page.locator('#credits-screen').count();
  const startClasses = () => page.locator('#start-screen').getAttribute('class');

  test('tell their story for as long as they are open', async () => {
    await open();
    expect([await take(), await startClasses()]).toEqual([['stop attractor'], 'credits-open']);
    const told: unknown[] = [await slide()];
    for (const ms of [5700, 9600, 4500, 3900]) {
      // A slide changes 140 ms after the time listed for it. After 5839 ms the first is still
      // there, and one more millisecond brings the second. Four changes lead back to the first
      // slide, so the story goes round.
      await page.clock.runFor(ms + 139);
      const before = await slide();
      await page.clock.runFor(1);
      told.push(await slide());
      // The new slide has been pushed already, so the one before it stands at -2.
      expect(before).toBe(told.at(-2));
    }
    expect(told).toEqual([
      'More than 30 ',
      'Today, that s',
      'We hope you e',
      'ORIGINAL IDEA',
      'More than 30 ',
    ]);
    const pieces = page.locator('.credits-orbit-piece');
    expect(
      await pieces.evaluateAll((all) => all.map((piece) => (piece as HTMLElement).dataset.piece)),
    ).toEqual(expect.arrayContaining(['skull', 'hook', 'brick', 'steel', 'lava']));
    expect(await pieces.count()).toBe(34);
  });

  test('close with the back key, before anything beneath hears of it, and keep their screen for a moment', async () => {
    // The listener is there before the credits open and hears keys on the way down, so an Escape
    // that they stopped too late would show up in the title.
    await listen(true);
    await open();
    await take();
    await page.keyboard.press('a');
    await page.keyboard.press('Escape');
    expect(await page.title()).toBe('a');
    // After 300 ms the screen is still there, though the start screen has lost its class. Further
    // down, 360 ms are enough for it to go.
    await page.clock.runFor(300);
    expect([await take(), await screens(), await startClasses()]).toEqual([['focus menu'], 1, '']);
    // Opened again within that moment, the credits must outlive the removal that was due, without
    // a second screen, and begin at the first slide.
    await open();
    await page.clock.runFor(1000);
    expect([await screens(), await slide()]).toEqual([1, 'More than 30 ']);
    await page.locator('.rankings-esc-hint').click();
    await page.clock.runFor(360);
    expect(await screens()).toBe(0);
    // Closed credits no longer hold the key back, so this Escape reaches the title.
    await page.keyboard.press('Escape');
    expect(await page.title()).toBe('aEscape');
  });

  test('leave nothing behind', async () => {
    await open();
    // Released while still open, the credits have to take away their screen, the class on the
    // start screen and the function on the window.
    await page.evaluate(() => window.navigationBench.credits.release());
    expect([
      await screens(),
      await startClasses(),
      await page.evaluate(() => typeof window.openCredits),
    ]).toEqual([0, '', 'undefined']);
  });

  test('pass over a logo that does not arrive', async () => {
    // The colour doubles as a name, since current() looks for red or blue in the picture's src.
    const picture = (color: string) =>
      `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"><path fill="${color}" d="M0 0h4v4H0z"/></svg>`;
    await page.evaluate(
      (sources) => window.navigationBench.showLogos(sources),
      [picture('red'), 'data:image/png,broken', picture('blue')],
    );
    // The names are joined, so two current pictures at once would show up as "red,blue" and fail
    // the test.
    const current = () =>
      page
        .locator('.is-current')
        .evaluateAll((all) =>
          all.map((image) => /red|blue|logo/.exec((image as HTMLImageElement).src)?.[0]).join(),
        );
    /** The next logo's turn, once its picture has come or failed. */
    async function takeTurn(): Promise<void> {
      // decode() rejects for the broken picture. Promise.all would pass that on and end the test,
      // while allSettled just waits for both.
      await page.evaluate(() =>
        Promise.allSettled([...document.images].map((image: HTMLImageElement) => image.decode())),
      );
      await page.clock.runFor(2000);
    }
    expect(await current()).toBe('logo');
    await takeTurn();
    await expect.poll(current).toBe('red');
    // This turn falls to the broken picture, so red stays for one more round and blue follows a
    // turn later.
    await takeTurn();
    expect(await current()).toBe('red');
    await takeTurn();
    await expect.poll(current).toBe('blue');
  });
});

describe('before the desktop game ends', () => {
  const open = () => page.evaluate(() => window.navigationBench.quit.open());
  const selected = () => text('#desktop-quit-dialog .kb-selected');
  const isOpen = async () => (await page.locator('#desktop-quit-dialog').count()) === 1;

  test('the player is asked, and nothing else hears a key', async () => {
    // Listening on the way up is enough here: the dialog has to stop a key before it gets back to
    // the document.
    await listen(false);
    expect(await open()).toBe(true);
    expect(await take()).toEqual(['stop attractor', 'clear theme', 'pause music']);
    const shown: unknown[] = [await selected()];
    for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowDown', 'x']) {
      await page.keyboard.press(key);
      shown.push(await selected());
    }
    // Left stays on Cancel, Right goes to Quit, and neither Down nor x changes anything after
    // that.
    expect(shown).toEqual(['Cancel', 'Cancel', 'Quit', 'Quit', 'Quit']);
    await page.keyboard.press('Enter');
    expect([await take(), await isOpen(), await page.title()]).toEqual([['quit'], true, '']);
    // quitApp only writes a line here, so the dialog is still open. Opening it again answers true
    // and marks Cancel, but does not pause the music a second time.
    expect([await open(), await selected(), await take()]).toEqual([true, 'Cancel', []]);
    await page.keyboard.press('Space');
    await page.clock.runFor(50);
    expect(await isOpen()).toBe(false);
    expect(await take()).toEqual(['resume music', 'schedule attractor 5000', 'focus menu']);
  });

  test('a click beside the card cancels; one on its text, or a drag from there, does not', async () => {
    // With the theme still due when the dialog opens, cancelling has to start it instead of
    // resuming music.
    await page.evaluate(() => Object.assign(window.navigationBench.answers, { isMusicPending: true }));
    await open();
    await take();
    const dialog = page.locator('#desktop-quit-dialog');
    await page.locator('#desktop-quit-body').click();
    // The last pointerdown was on the text, so this click on the dialog itself is what a drag from
    // there ends in. It cancels only after a pointerdown on the dialog too.
    await dialog.dispatchEvent('click');
    expect(await isOpen()).toBe(true);
    await dialog.dispatchEvent('pointerdown');
    await dialog.dispatchEvent('click');
    expect([await isOpen(), (await take())[0]]).toEqual([false, 'play theme']);
  });

  test('nobody is asked elsewhere, and silence stays silence', async () => {
    await page.evaluate(() => Object.assign(window.navigationBench.answers, { isAudioActive: false }));
    await open();
    await take();
    await page.keyboard.press('Escape');
    // take() has dropped the entries of the opening, so these come from the closing alone.
    expect((await take()).join()).not.toMatch(/music|theme/);
    await page.evaluate(() => Object.assign(window.navigationBench.answers, { isEligible: false }));
    expect([await open(), await isOpen()]).toEqual([false, false]);
  });
});

describe('the file browser', () => {
  const open = (kind: 'map' | 'json') =>
    page.evaluate((asked) => window.navigationBench.openFiles(asked), kind);
  const back = () => page.evaluate(() => window.navigationBench.files.back());
  const tile = (name: string) => page.locator(`.controller-file-browser-entry[title="${name}"]`);
  const status = () => text('#controller-file-browser-status');
  const path = () => text('#controller-file-browser-path');
  const dialogs = () => page.locator('#controller-file-browser').count();

  beforeEach(() => page.locator('#origin').focus());

  test('hands a map over that keeps the rules, and says which one another breaks', async () => {
    expect(await open('map')).toBe(true);
    expect([await path(), await take()]).toEqual([
      '/home/ana/Pictures',
      ['walk controller-file-browser', 'light MapsFolder'],
    ]);
    // The width of 900 against a height of 600 breaks the square rule alone, so a single line may
    // be marked as failed.
    await tile('wide.png').click();
    await expect.poll(status).toBe('This PNG does not meet the map requirements.');
    expect(await page.locator('li.fail').allTextContents()).toEqual(['×Square image (1:1)']);
    expect(await text('#controller-file-browser-preview-meta')).toBe('900 × 600');
    await take();
    await tile('isle.png').click();
    await expect.poll(dialogs).toBe(0);
    // Each poll empties the log, so other entries read along the way are lost. Nothing later in
    // this test needs them.
    await expect.poll(take).toContain('file isle.png image/png map');
    expect(await page.evaluate(() => document.activeElement?.id)).toBe('origin');
  });

  test('comes back to the folder of its kind, and goes up and out', async () => {
    await open('map');
    await tile('Maps').click();
    await expect.poll(path).toBe('/home/ana/Pictures/Maps');
    // A folder that can't be listed must not be remembered: the next map still opens in Maps.
    await tile('locked').click();
    await expect.poll(status).toBe('This location could not be opened');
    await page.locator('#btn-controller-file-browser-cancel').click();
    expect(await dialogs()).toBe(0);

    await open('json');
    expect([await path(), await status()]).toEqual([
      '/home/ana/Downloads',
      'No compatible files in this folder',
    ]);
    // Downloads has no folder above it, so back closes the browser, and a second back finds
    // nothing open and answers false. From Maps, back goes up to Pictures first.
    expect([await back(), await dialogs(), await back()]).toEqual([true, 0, false]);

    await open('map');
    expect(await path()).toBe('/home/ana/Pictures/Maps');
    expect(await back()).toBe(true);
    await expect.poll(path).toBe('/home/ana/Pictures');
    expect(await page.locator('#btn-controller-file-browser-up').isDisabled()).toBe(true);
  });

  test('never lets a key that finds nothing chosen close it, and chooses what a folder holds', async () => {
    const use = (inputSource: 'keyboard' | 'mouse') =>
      page.evaluate((source) => {
        window.navigationBench.answers.inputSource = source;
      }, inputSource);
    await use('mouse');
    await open('map');
    // With the mouse nothing is lit on opening, so there is no "light" entry.
    expect(await take()).toEqual(['walk controller-file-browser']);
    // A key with nothing chosen may fall to the first enabled button. That is a place to look in,
    // not one that closes the dialog.
    expect(await page.locator('#controller-file-browser button:enabled').first().textContent()).toBe(
      'Downloads',
    );
    await use('keyboard');
    await tile('Maps').dispatchEvent('click');
    // With the keyboard the first entry of the new folder is lit, here the folder locked.
    await expect.poll(take).toContain('light lockedFolder');
  });

  test.each([
    ['keyboard', 'origin', ['walk nothing', 'walk create-world-modal']],
    ['gamepad', '', ['walk nothing', 'walk create-world-modal', 'light ']],
  ] as const)('leads back to the picture that it was opened for (%s)', async (source, focused, calls) => {
    await page.evaluate((inputSource) => {
      window.navigationBench.answers.inputSource = inputSource;
      const dialog = Object.assign(document.createElement('div'), {
        id: 'create-world-modal',
        className: 'active',
      });
      const picture = document.querySelector<HTMLElement>('#origin')!;
      picture.before(dialog);
      dialog.append(picture);
      // Moving an element within the document takes the focus from it, so it is focused again
      // afterwards.
      picture.focus();
    }, source);
    await open('map');
    // The focus goes into the browser first; otherwise it might never have left origin.
    await tile('isle.png').focus();
    await take();
    await page.evaluate(() => window.navigationBench.files.close());
    expect(await take()).toEqual(calls);
    // With the keyboard the focus itself returns to origin. With the gamepad the picture is lit
    // instead, as "light " because it has no text, and the empty id is that of the body.
    expect(await page.evaluate(() => document.activeElement?.id)).toBe(focused);
  });

  test('remembers twelve previews', async () => {
    await open('map');
    await tile('Maps').click();
    await expect.poll(path).toBe('/home/ana/Pictures/Maps');
    await take();
    const asked = await page.evaluate(async () => {
      const { files, take } = window.navigationBench;
      const look = (name: number) =>
        files.preview({ type: 'file', name: `${name}`, path: `/m/${name}.png`, extension: '.png', size: 1 });
      // The names 0 to 11 fill the twelve places. Looking at 0 again doesn't renew its place, so
      // 12 pushes out 0, the oldest.
      for (let name = 0; name < 12; name++) await look(name);
      await look(0);
      await look(12);
      take();
      // Still kept, 1 asks for nothing. It has to come before 0, whose new preview takes a place
      // again and could push 1 out.
      await look(1);
      await look(0);
      return take();
    });
    expect(asked).toEqual(['preview /m/0.png']);
  });

  test('drops an answer that comes after it has closed', async () => {
    await open('map');
    await take();
    await page.evaluate(() => {
      // Click and close share one turn, so the answer to the preview can't arrive between them.
      const tile = document.querySelector<HTMLElement>('[title="isle.png"]')!;
      tile.click();
      window.navigationBench.files.close();
    });
    await page.clock.runFor(100);
    expect((await take()).join()).not.toContain('file ');
  });
});
