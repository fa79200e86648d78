import { appendFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { useBrowser } from './browser.fixture';
import { bundleFixture } from './bundle.fixture';
import type { PlayOnWire } from './coop-wire.fixture';
import { enterMenu, SLOW_TEST_MS, SMALL_WINDOW } from './played-game.fixture';

declare global {
  interface Window {
    playOnWire: PlayOnWire;
  }
}

const openGame = useBrowser();
let page: Page;
let errors: string[];

beforeAll(async () => {
  const content = await bundleFixture('coop-wire.fixture.ts');
  ({ page, errors } = await openGame(SMALL_WINDOW, '', (context) => context.addInitScript({ content })));
  await enterMenu(page);
}, SLOW_TEST_MS);

test('survey', {timeout: 200000}, async () => {
  const t0 = Date.now();
  for (const level of process.env.L!.split(',').map(Number)) for (let seed=1; seed<=Number(process.env.N??1); seed++) {
    if (Date.now()-t0 > 70000) break;
    const t = Date.now();
    const r = await page.evaluate((game) => window.playOnWire(game), { level, seed, pieces: 40 });
    appendFileSync('/tmp/c2.log', `== ${level}/${seed} ${r.end} rests ${r.rests} ${Date.now()-t}ms ${r.seen.filter(s=>!/state|land|wave|level|modal|helper/.test(s))}\n${/parted|stuck/.test(r.end)? r.story.replace(/"(kind|resolutionId|secretMatchBonus|comboCount|coopOwnerIndexes|missionProgress|ownerIndex)":("[^"]*"|\[[^\]]*\]|\d+),?/g,'').replace(/"/g,'')+'\n':''}`);
  }
  appendFileSync('/tmp/c2.log', [...new Set(errors)].join('\n').slice(0,2500));
});
