/*
 * A single player's game is checked for its texts, its layout, its saved record and the way it
 * ends or is set aside. One page is opened in Spanish, taken past the title and shared by the
 * tests, so the language and other settings carry over from one to the next. Tests that need a
 * running game call `startSurvival`, which returns to the start screen and begins afresh. Most
 * steps call the game directly through `window.QuorravelTest` and then read the document or the
 * game's state. The last test opens its own page, because its browser has to refuse 3D drawing
 * from the start.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { validSoloSave } from '../app/scripts/game/outcome/solo-save/validation';
import { TRANSLATIONS } from '../app/scripts/i18n/tables';
import { blockIdToIndex } from '../app/scripts/rules/block-table';
import { BOARD_ROWS } from '../app/scripts/rules/board-tuning';
import { isRecord } from '../app/scripts/rules/is-record';
import { useBrowser } from './browser.fixture';
import { roomForAccents } from './page.fixture';
import {
  chooseMode,
  enterMenu,
  PATIENCE,
  SLOW_TEST_MS,
  SMALL_WINDOW,
  seedChance,
  untilPieceFalls,
} from './played-game.fixture';

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  // The Spanish locale is what the first test relies on: it expects Spanish before any language is
  // chosen. With seed 5, the page's first random number is (5 × 16807 − 1) / 2147483646, about
  // 0.00004.
  ({ page, errors } = await openGame({ ...SMALL_WINDOW, locale: 'es' }, '', (context) =>
    context.addInitScript(seedChance, 5),
  ));
  await enterMenu(page);
}, SLOW_TEST_MS);

test("only the player's language is loaded, and another when it is chosen", async () => {
  const skip = () => page.evaluate(() => window.QuorravelTest.game.t('xp.skip'));
  expect(await skip()).toBe(TRANSLATIONS.es['xp.skip']);
  // The choice and the reading share one evaluation, which leaves the new table no time to arrive.
  // English therefore stands in; read in a second call, the text might already be Chinese.
  const meanwhile = await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languageCommands.setLanguage('zh-CN');
    return game.t('xp.skip');
  });
  expect(meanwhile).toBe(TRANSLATIONS.en['xp.skip']);
  await expect.poll(skip, PATIENCE).toBe(TRANSLATIONS['zh-CN']['xp.skip']);
  await page.evaluate(() => window.QuorravelTest.game._languageCommands.setLanguage('en'));
});

test("a card that announces an attack has room for each word of the attack's name", async () => {
  // A word that is sure to break proves that the measurement notices a break. Without it, an empty
  // result could also mean that nothing was measured.
  const tooLong = 'W'.repeat(20);
  const broken = await page.evaluate((longest) => {
    const popover = document.createElement('div');
    popover.className = 'versus-attack-popover';
    popover.innerHTML = '<span class="versus-attack-popover-title">A</span>';
    document.body.append(popover);
    const title = popover.querySelector('span')!;
    // Taken while the title is a single letter, so it is the height of one line. A word that makes
    // the title taller has been broken across lines.
    const lineHeight = title.offsetHeight;
    const names = window.QuorravelTest.game.CARD_DEFS.filter(({ attackTitle }) => attackTitle).flatMap(
      ({ label }) => Object.values(label) as string[],
    );
    // Names may wrap at their spaces, so the words are tried one by one, in all the languages of
    // the label. The set drops repeated words.
    const words = new Set([...names.flatMap((name) => name.split(' ')), longest]);
    const broken = [...words].filter((word) => {
      title.textContent = word;
      return title.offsetHeight > lineHeight;
    });
    popover.remove();
    return broken;
  }, tooLong);
  expect(broken).toEqual([tooLong]);
});

test('the name on each won trophy of the map stays within its frame', async () => {
  const tooLong = await page.evaluate(async () => {
    const { game } = window.QuorravelTest;
    // Text measured before the font is there would have the widths of a substitute.
    await document.fonts.load('800 18px Cinzel');
    const title = document.createElement('span');
    title.className = 'campaign-legendary-card-title';
    document.body.append(title);
    const names = (['es', 'zh-CN', 'en'] as const).flatMap((language) => {
      // The names come in the language that is set at that moment, so they are collected language
      // by language. English is last and stays on for the tests that follow.
      game._languageCommands.setLanguage(language);
      return game._legendaryCollectibleDefs().map(game._legendaryTrophyName);
    });
    // 'Minotauros' is the sample that has to overflow. A name fits as long as its content is no
    // wider than the box that the style gives the title.
    const tooLong = ['Minotauros', ...names].filter((name) => {
      title.textContent = name;
      return title.scrollWidth > title.clientWidth;
    });
    title.remove();
    return tooLong;
  });
  expect(tooLong).toEqual(['Minotauros']);
});

test('the way past a new record is told for the device that is in use', async () => {
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languageCommands.setLanguage('en');
    const record = { world: 1, level: 2, cause: 'skull', durationSeconds: 60 };
    game._highscorePrompt.show(900, record, 2);
  });
  const told: string[] = [];
  // The keyboard comes twice to show that the text also changes back. The prompt stays open
  // throughout, so it has to be reworded in place.
  for (const device of ['keyboard', 'gamepad', 'keyboard']) {
    await page.evaluate((mode) => window.QuorravelTest.game._setControlInputMode(mode), device);
    // Line breaks and runs of spaces from the layout become one space, which leaves the wording
    // alone to be compared.
    told.push((await page.innerText('.hs-skip')).replace(/\s+/g, ' '));
  }
  await page.evaluate(() => window.QuorravelTest.game._highscorePrompt.release());
  expect(told).toEqual(['← to skip', 'B to skip', '← to skip']);
});

/**
 * Going to the start screen first ends a game that an earlier test has left running. The start
 * itself is not awaited in the page; `untilPieceFalls` tells when the game is really under way.
 */
async function startSurvival(): Promise<void> {
  await page.evaluate(() => {
    const { game } = window.QuorravelTest;
    game._languagePreferences.tipsEnabled = false;
    game.showStartScreen();
    void game.startSurvivalMode();
  });
  await untilPieceFalls(page);
}

test(
  'items, pause menu, hints and endings speak the language that is chosen in the middle of a game',
  async () => {
    await startSurvival();
    expect(await page.locator('.hud-label').first().evaluate(roomForAccents)).toBeGreaterThanOrEqual(0);
    // A minute on screen is long enough for the notice to be found and measured. It is cleared by
    // hand afterwards.
    await page.evaluate(() => window.QuorravelTest.game.showFloatingText('POCIÓN', 0, 0, 'item', 0, 60_000));
    const notice = page.locator('.floating-notice-label', { hasText: 'POCIÓN' });
    expect(await notice.evaluate(roomForAccents)).toBeGreaterThanOrEqual(0);
    await page.evaluate(() => window.QuorravelTest.game._clearFloatingTexts());
    const names = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._awardIceBoot();
      game.showPauseMenu();
      // Both languages are read in one evaluation while the menu stays open, so the texts have to
      // change where they stand. A title's first line is enough, as more may follow it.
      return (['es', 'en'] as const).flatMap((language) => {
        game._languageCommands.setLanguage(language);
        return [
          document.querySelector<HTMLElement>('#items-zone-slots [title]')?.title.split('\n')[0],
          document.querySelector('#pause-level-name')?.textContent,
        ];
      });
    });
    expect(names).toEqual([
      'Crampones — pulsa 1 para usar',
      'Nivel 1',
      'Crampons — press 1 to use',
      'Level 1',
    ]);
    const hints = await page.evaluate((skull) => {
      const { game } = window.QuorravelTest;
      game.hidePauseMenu();
      game._languagePreferences.tipsEnabled = true;
      game._showSpecialIntro(skull, { force: true });
      return (['es', 'en'] as const).map((language) => {
        game._languageCommands.setLanguage(language);
        // The button is matched only while it has the focus. If rewording the hint lost the focus,
        // the list would be one text short.
        const texts = document.querySelectorAll('.special-intro-name, .helper-dialog-button:focus');
        return [...texts].map((text) => text.textContent);
      });
    }, blockIdToIndex('skull'));
    expect(hints).toEqual([
      ['Calavera', 'Cerrar'],
      ['Skull', 'Close'],
    ]);
    await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      game._abortSpecialIntroForMatchEnd();
      game._languagePreferences.tipsEnabled = false;
      // A whole threshold is added, so the dialog is due whatever has been gathered before.
      game._addToXP(game._xpState.threshold);
    });
    // The cards have to be at rest before their names are compared.
    await page.waitForFunction(
      () => {
        const { dialogOpen, rerollAnimating } = window.QuorravelTest.game._xpState;
        return dialogOpen && !rerollAnimating;
      },
      null,
      PATIENCE,
    );
    const cards = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      // Set without drawing anything. The "×2" in the expected texts therefore also shows that the
      // button is written anew from the current count.
      game._xpState.rerollsRemaining = 2;
      return (['es', 'en'] as const).map((language) => {
        game._languageCommands.setLanguage(language);
        // As with every view that opens, and every profile.
        game.applyI18n();
        const names = document.querySelectorAll('#xp-modal .xp-card:not([hidden]) .xp-card-fname');
        // Which cards are offered depends on chance, so the expected names come from the pending
        // roll instead of a fixed list.
        const expected = game._cardState.pendingCardRoll.map((card) => game._cardText(card.label));
        const isReworded = [...names].map((name) => name.textContent).join() === expected.join();
        const [reroll, skip] = document.querySelectorAll('#xp-modal .xp-actions button');
        // The first entry is false when a name differs, and otherwise the number of names. A 3
        // thus says two things: three cards are shown, and all are named correctly.
        return [isReworded && names.length, reroll?.textContent, skip?.ariaLabel ?? skip?.textContent];
      });
    });
    expect(cards).toEqual([
      [3, 'Cambiar ×2', 'Omitir'],
      [3, 'Reroll ×2', 'Skip'],
    ]);
    const endings = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      // The reason is handed over in English, the language the step before has left. The first
      // reading is Spanish, so the overlay cannot just keep the text it was given.
      game._resultOverlays.showImage(game.t('gameover.reason.skull'));
      game._savePendingRating('sea', 'Sea', 'Ana');
      game.openRatingModal();
      const shown = (['es', 'en'] as const).map((language) => {
        game._languageCommands.setLanguage(language);
        const lines = document.querySelectorAll('#gameover-img-cause, #rating-world-author');
        return [...lines].map((line) => line.textContent);
      });
      game._communityRating.close();
      game.hideGameoverImg();
      return shown;
    });
    expect(endings).toEqual([
      ['Por Calavera', 'De Ana'],
      ['By Skull', 'By Ana'],
    ]);
  },
  SLOW_TEST_MS,
);

test(
  'what a survival run has in play fits its panel at every level, and its achievements hide no item',
  async () => {
    await startSurvival();
    const spilling = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      const levels: number[] = [];
      // Level 70 is still measured, since the level rises before the check. The loop ends only
      // because `advanceLevel` raises it.
      while (game._survivalProgress.level < 70) {
        game._survivalRun.advanceLevel();
        game.updateMissionUI();
        // Looked up again for each level, as the update may have replaced the rows. A last row
        // that ends exactly at the panel's edge still fits.
        const last = document.querySelector('.survival-stat-row:last-child')!;
        const room = last.parentElement!.getBoundingClientRect().bottom;
        if (last.getBoundingClientRect().bottom > room) levels.push(game._survivalProgress.level);
      }
      return levels;
    });
    expect(spilling).toEqual([]);
    const names = await page
      .locator('.is-special .survival-stat-chip')
      .evaluateAll((chips) => chips.map((chip) => chip.getAttribute('title')));
    expect(names).toContain(
      await page.evaluate(() => window.QuorravelTest.game.t('block.woodencrate.label')),
    );

    const gap = await page.waitForFunction(
      () => {
        // Cancelling the slide on each try puts the notice at its final place, so the gap is not
        // measured halfway.
        const notice = document.querySelector('.achievement-notice');
        // Where it stands once it has slid in.
        for (const animation of notice?.getAnimations() ?? []) animation.cancel();
        const items = document.querySelector('#items-zone')!.getBoundingClientRect();
        // The number is wrapped because `waitForFunction` goes on waiting while it gets a falsy
        // value. A bare gap of 0 would look like "not yet" and run into the timeout; as an object,
        // 0 or less reaches the check below and fails there.
        return notice && { px: items.left - notice.getBoundingClientRect().right };
      },
      null,
      PATIENCE,
    );
    expect((await gap.jsonValue())?.px).toBeGreaterThan(0);
  },
  SLOW_TEST_MS,
);

/** The paths of the fields in which a value of another kind goes unnoticed. */
function uncheckedFields(save: unknown, owner: Record<string, unknown>, path: string): string[] {
  // Spoils one field at a time and asks whether the whole save still passes. A score of 50, for
  // example, becomes [7]: if the save is then refused, the field is checked; if it passes,
  // 'state.score' is reported.
  return Object.entries(owner).flatMap(([name, value]) => {
    // An array stays an array but gets a wrong element, so a check that looks no further than "is
    // it a list" is found out too.
    owner[name] = Array.isArray(value) ? [[]] : [7];
    const isUnchecked = validSoloSave(save);
    // Put back before going deeper. Otherwise the outer damage would have the save refused, and
    // the fields within would all seem checked.
    owner[name] = value;
    if (isUnchecked) return [`${path}.${name}`];
    // The ending's counters are sifted by their owner.
    return isRecord(value) && name !== 'campaignStats' ? uncheckedFields(save, value, `${path}.${name}`) : [];
  });
}

test(
  'a game with every card is saved, and every field of its record is checked',
  async () => {
    await startSurvival();
    await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      // Cards that act at once or are collected are left out; the rest make the record as full as
      // it can be here.
      const lasting = game.CARD_DEFS.filter((card) => !card.instant && !card.collectible);
      game._applyPracticeUpgradeCards(lasting, { practice: true });
      game._runProgress.score = 50;
      // Removed after the changes and in the same evaluation, so the save that turns up next was
      // written with the cards and the score in it.
      localStorage.removeItem('qv_solo_save_v1_survival');
    });
    const text = await page.waitForFunction(
      () => localStorage.getItem('qv_solo_save_v1_survival'),
      null,
      PATIENCE,
    );
    const save = JSON.parse((await text.jsonValue())!);
    // A nearly empty record would leave little to check.
    expect(save.state.activeCards.length).toBeGreaterThan(20);
    // The untouched save has to pass first. If it were refused anyway, each spoiled copy would be
    // refused as well, and the empty list below would prove nothing.
    expect(validSoloSave(save)).toBe(true);
    expect(uncheckedFields(save, save.state, 'state')).toEqual([]);
  },
  SLOW_TEST_MS,
);

test(
  'a jackpot that is still closing ends with the game',
  async () => {
    await startSurvival();
    const left = await page.evaluate(() => {
      const { game } = window.QuorravelTest;
      const jackpot = game._jackpotRuntimeState;
      // The closing state is set up by hand: an empty queue and a timer far too long to run out by
      // itself. If it is gone afterwards, the return to the start screen has cleared it.
      Object.assign(jackpot, { sequence: { queue: [] }, exitTimer: game.startTimeout(() => {}, 60_000) });
      game.showStartScreen();
      return [jackpot.sequence, jackpot.exitTimer, game._runMode.running];
    });
    expect(left).toEqual([null, null, false]);
    // The list has been growing since the page was opened, so it covers the tests before this one
    // too. Refused connections are left out.
    expect(errors.filter((error) => !error.includes('ERR_CONNECTION_REFUSED'))).toEqual([]);
  },
  SLOW_TEST_MS,
);

test(
  'a jackpot, a black hole and a shielded skull wait for the end of a match',
  async () => {
    await startSurvival();
    // The circle lies directly on the skull, in the same column one row up, and so covers it. The
    // order counts: the hole is used below as `placed[0]` and the circle as `placed[2]`.
    const placed = [
      { row: BOARD_ROWS - 2, col: 0, type: blockIdToIndex('black_hole') },
      { row: BOARD_ROWS - 1, col: 4, type: blockIdToIndex('skull') },
      { row: BOARD_ROWS - 2, col: 4, type: blockIdToIndex('circle') },
    ];
    const seen = await page.evaluate(async (placed) => {
      const { game } = window.QuorravelTest;
      const { _versusInterruptedGameSession: away, _jackpotRuntimeState: jackpot } = game;
      game.clearCurrent();
      game.resetGrid();
      for (const { row, col, type } of placed) {
        // A negative type is built as a fixed obstacle, any other as an ordinary block, and the
        // cell has to match its object.
        const obj = type < 0 ? game.createFixedObstacleGroup(type) : game.createBlockGroup(type);
        game.scene.add(obj);
        game._gameBoard.grid[row][col] = type < 0 ? game.createFixedObstacleCell(type, obj) : { type, obj };
      }
      // Set before `syncCores`, so that the hole's state begins at size 2. The time and the count
      // that follow make it a hole with a past, which one begun anew would not match.
      game._gameBoard.grid[placed[0].row][0]!._blackHoleInitialSize = 2;
      game._blackHoleField.syncCores();
      Object.assign(game._blackHoleField.states()[0][1], { elapsedMs: 4000, absorbed: 1 });
      game._skullShieldRetention.retainCovered({ untilUncovered: true });

      const cascade = game._newCascadeState();
      cascade.jackpotTargets.push({ targetType: placed[2].type, heldLinkScore: 70 });
      game._maybeStartJackpotSequence(cascade, () => {});
      // The states are cloned because the three readings are compared at the end; a shared object
      // would show later changes in the earlier ones. Without a round, the jackpot entry is null.
      const look = () => ({
        hole: game._blackHoleField.states().map(([, state]) => structuredClone(state)),
        shields: game._skullShieldRetention.snapshot(),
        jackpot: jackpot.round && [jackpot.round.heldLinkScore, jackpot.round.paused],
        machine: Boolean(document.querySelector('#jackpot-overlay.active')),
      });

      const challenge = { id: 'match', state: 'started' };
      // Three stages follow: in the room everything is still there and the jackpot is paused,
      // `detach` then empties the game for the match, and `restore` brings it back.
      away.roomActive(true, challenge);
      game._challengePauseSession.setRoomActive(true);
      const inRoom = look();
      away.roomActive(false, challenge);
      game._challengePauseSession.setRoomActive(false);
      away.detach();
      game._blackHoleField.syncCores();
      const inMatch = look();
      away.restore(challenge);
      // The restoring goes on over several frames, and the snapshot is let go when it is over.
      while (away.snapshot) await new Promise(requestAnimationFrame);
      return { inRoom, inMatch, after: look() };
    }, placed);
    expect(seen.inRoom).toMatchObject({
      hole: [{ size: 2, elapsedMs: 4000, absorbed: 1 }],
      shields: [{ row: BOARD_ROWS - 1, col: 4 }],
      jackpot: [70, true],
      machine: true,
    });
    expect(seen.inMatch).toEqual({ hole: [], shields: [], jackpot: null, machine: false });
    // Equality with the first reading includes the pause: the jackpot comes back, but does not yet
    // run on.
    expect(seen.after).toEqual(seen.inRoom);
  },
  SLOW_TEST_MS,
);

test(
  'where the browser draws nothing in 3D, the player is told why no level starts, and may go on in the menu',
  async () => {
    // This `page` hides the shared one within the test. The init script runs before the page's own
    // scripts, so the game never gets a WebGL context.
    const { page } = await openGame(SMALL_WINDOW, '', (context) =>
      context.addInitScript(() => {
        const { getContext } = HTMLCanvasElement.prototype;
        // A `function` rather than an arrow, since `this` has to be the canvas. Both 'webgl' and
        // 'webgl2' get null, the browser's own answer for a context it cannot give; a 2D context
        // is still made.
        HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string) {
          return kind.startsWith('webgl') ? null : getContext.call(this, kind);
        } as typeof getContext;
      }),
    );
    const told: string[] = [];
    // Once there is a listener, Playwright leaves the dialog to it. If it were not accepted, the
    // page would stand still behind it.
    page.on('dialog', (dialog) => {
      told.push(dialog.message());
      void dialog.accept();
    });
    await enterMenu(page);
    await chooseMode(page, '2');
    await page.waitForSelector('#campaign-worlds-screen:not(.is-loading-art)', PATIENCE);
    await page.keyboard.press('Enter');
    // The whole list is compared, so a second message would fail the test as surely as a missing
    // one.
    await expect.poll(() => told, PATIENCE).toEqual([TRANSLATIONS.en['loading.noGraphics']]);
    // The failed start has to let go of the selection before Escape is tried as the way back to
    // the menu.
    await page.waitForFunction(() => !window.QuorravelTest.game._campaignSession.selecting, null, PATIENCE);
    await page.keyboard.press('Escape');
    await page.waitForFunction(() => window.QuorravelTest.game._isMainMenuScreenActive(), null, PATIENCE);
  },
  SLOW_TEST_MS,
);
