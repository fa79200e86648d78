// Plays the campaign's levels with a simple player, and prints how often and how fast it wins:
//   node tools/launch.mjs try-levels [levels, as 1-10,33] [--games 5] [--player steady|newcomer] [--coop] [--ends]
//     [--pages 4] [--campaign draft.json]
import { readFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { isDeepStrictEqual, parseArgs } from 'node:util';
import { type Browser, chromium } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import type { Campaign, Level, World } from './campaign-types.ts';
import { ensureChromium } from './chromium.ts';
import type { Trial, TrialResult } from './level-trial/trial-page.ts';
import type { TrialSeat } from './level-trial/trial-pair.ts';
import type { TrialPlayerName } from './level-trial/trial-player.ts';
import { project } from './project.ts';

declare global {
  interface Window {
    trialSeat: Promise<TrialSeat>;
    playTrial(trial: Trial): Promise<TrialResult>;
  }
}

type PageFiles = Map<string, string | Uint8Array>;

/** A level with its place in its world and, from 1, in the campaign. */
interface PlacedLevel {
  world: World;
  level: Level;
  index: number;
  number: number;
}

const ORIGIN = 'http://trial.localhost';
/** Stands for every picture: nobody looks. */
const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

/** The game's page with the trial in place of its entry module: its files by address. */
async function buildPage(): Promise<PageFiles> {
  const { output } = (await build({
    configFile: join(project, 'tools', 'level-trial', 'vite.config.ts'),
  })) as Rolldown.RolldownOutput;
  return new Map(
    output.map((file) => [`/${file.fileName}`, file.type === 'chunk' ? file.code : file.source]),
  );
}

const TYPES: Record<string, string> = {
  html: 'text/html',
  js: 'text/javascript',
  css: 'text/css',
  json: 'application/json',
};

async function openPage(browser: Browser, files: PageFiles) {
  const page = await browser.newPage({ viewport: { width: 960, height: 540 } });
  await page.route('**/*', (route) => {
    const { origin, pathname } = new URL(route.request().url());
    if (origin !== ORIGIN) return route.abort();
    if (/\.(png|jpe?g|webp|svg)$/.test(pathname))
      return route.fulfill({ body: PIXEL, contentType: 'image/png' });
    const body = files.get(pathname);
    if (!body) return route.fulfill({ status: 404, body: '' });
    return route.fulfill({ body: Buffer.from(body), contentType: TYPES[pathname.split('.').pop()!] });
  });
  page.on('pageerror', (error) => console.error(String(error.stack)));
  if (process.env.TRIAL_LOG) page.on('console', (line) => console.error(line.text()));
  await page.goto(`${ORIGIN}/index.html`, { timeout: 0 });
  await page.evaluate(async () => void (await window.trialSeat));
  return page;
}

function readLevels(text: string | undefined): number[] | undefined {
  return text?.split(',').flatMap((part) => {
    const [from, to = from] = part.split('-').map(Number);
    return Array.from({ length: to - from + 1 }, (_, k) => from + k);
  });
}

const median = (values: number[]): number | undefined =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];
const minutes = (seconds?: number) =>
  seconds === undefined ? '' : `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

function report({ world, level, index, number }: PlacedLevel, games: TrialResult[], showEnds: boolean) {
  const won = games.filter((game) => game.won);
  const ends = games
    .filter((game) => !game.won)
    .map(({ end, open }) => (showEnds ? `${end} (${open})` : end));
  const limit = level.timeMs ? minutes(level.timeMs / 1000) : '∞';
  console.log(
    [
      String(number).padStart(2),
      `${world.key} ${index + 1}`.padEnd(11),
      level.title.en.padEnd(24),
      `${String(Math.round((100 * won.length) / games.length)).padStart(3)} %`,
      minutes(median(won.map(({ seconds }) => seconds))).padStart(6),
      `of ${limit}`.padEnd(8),
      `${String(median(games.map(({ pieces }) => pieces))).padStart(4)} pieces`,
      ends.join(', '),
    ].join('  '),
  );
}

/** The built campaign spells out a design for two even where it is only a copy. */
function differsForTwo(level: Level): boolean {
  const missions = level.coopMissions ?? level.missions;
  return !isDeepStrictEqual({ ...level, ...level.coopConfig, missions }, level);
}

async function main() {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      games: { type: 'string', default: '5' },
      player: { type: 'string', default: 'seasoned' },
      coop: { type: 'boolean', default: false },
      pages: { type: 'string', default: String(availableParallelism()) },
      ends: { type: 'boolean', default: false },
      campaign: { type: 'string', default: join(project, 'app', 'data', 'campaign.json') },
    },
  });
  const campaign = readFileSync(values.campaign, 'utf8');
  const { worlds }: Campaign = JSON.parse(campaign);
  const all = worlds
    .flatMap((world) => world.levels.map((level, index) => ({ world, level, index })))
    .map((entry, k): PlacedLevel => ({ ...entry, number: k + 1 }));
  const usual = all.filter(({ level }) => !values.coop || differsForTwo(level));
  const wanted = readLevels(positionals[0]) ?? usual.map(({ number }) => number);
  const files = await buildPage();
  files.set('/data/campaign.json', campaign);

  const browser = await chromium.launch({
    executablePath: await ensureChromium('Trying levels needs'),
    args: ['--no-sandbox', '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--mute-audio'],
  });
  try {
    const games = wanted.flatMap((level) =>
      Array.from({ length: Number(values.games) }, (_, k) => [level, k + 1]),
    );
    const results = new Map<number, TrialResult[]>(wanted.map((level) => [level, []]));
    let printed = 0;
    const finish = (level: number, result: TrialResult) => {
      results.get(level)!.push(result);
      while (printed < wanted.length && results.get(wanted[printed])!.length === Number(values.games)) {
        const number = wanted[printed++];
        report(all[number - 1], results.get(number)!, values.ends);
      }
    };
    const playAll = async () => {
      const page = await openPage(browser, files);
      for (let game = games.shift(); game; game = games.shift()) {
        const [level, seed] = game;
        const trial: Trial = { level, seed, player: values.player as TrialPlayerName, coop: values.coop };
        finish(level, await page.evaluate((wanted) => window.playTrial(wanted), trial));
      }
    };
    await Promise.all(Array.from({ length: Math.min(games.length, Number(values.pages)) }, playAll));
  } finally {
    await browser.close();
  }
}

await main();
