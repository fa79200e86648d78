// Plays the campaign's levels with a simple player, and prints how often and how fast it wins:
//   node tools/launch.mjs try-levels [levels, as 1-10,33] [--games 5] [--player steady|newcomer] [--coop] [--ends]
//     [--pages 4] [--campaign draft.json] [--fps 30]
// With --check it looks instead for what no game may show: a block that hangs, is lost or lies in two places, play that
// stands still, boards of a co-op game that differ at rest, an error. It prints that with level and seed:
//   node tools/launch.mjs try-levels --check [levels] [--games 5] [--seed 1, of the first game] [--coop] [--fps 60]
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

const BROKEN_GAME: TrialResult = { won: false, end: 'fault', seconds: 0, pieces: 0, open: [] };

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
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error.stack)));
  page.on('console', (line) => {
    if (process.env.TRIAL_LOG) console.error(line.text());
    // A step of a frame that fails is only told here.
    if (line.type() === 'error' && !line.text().startsWith('Failed to load')) errors.push(line.text());
  });
  await page.goto(`${ORIGIN}/index.html`, { timeout: 0 });
  await page.evaluate(async () => void (await window.trialSeat));
  if (errors.length) throw new Error(errors.join('\n'));
  return { page, errors };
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
      player: { type: 'string' },
      coop: { type: 'boolean', default: false },
      pages: { type: 'string', default: String(availableParallelism()) },
      ends: { type: 'boolean', default: false },
      check: { type: 'boolean', default: false },
      seed: { type: 'string', default: '1' },
      fps: { type: 'string' },
      campaign: { type: 'string', default: join(project, 'app', 'data', 'campaign.json') },
    },
  });
  const campaign = readFileSync(values.campaign, 'utf8');
  const { worlds }: Campaign = JSON.parse(campaign);
  const all = worlds
    .flatMap((world) => world.levels.map((level, index) => ({ world, level, index })))
    .map((entry, k): PlacedLevel => ({ ...entry, number: k + 1 }));
  const usual = all.filter(({ level }) => values.check || !values.coop || differsForTwo(level));
  const wanted = readLevels(positionals[0]) ?? usual.map(({ number }) => number);
  const files = await buildPage();
  files.set('/data/campaign.json', campaign);

  const browser = await chromium.launch({
    executablePath: await ensureChromium('Trying levels needs'),
    args: ['--no-sandbox', '--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--mute-audio'],
  });
  try {
    const games = wanted.flatMap((level) =>
      Array.from({ length: Number(values.games) }, (_, k) => [level, k + Number(values.seed)]),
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
      let { page, errors } = await openPage(browser, files);
      for (let game = games.shift(); game; game = games.shift()) {
        const [level, seed] = game;
        const { check, coop } = values;
        const fps = Number(values.fps ?? (check ? 60 : 30));
        const player = (values.player ?? (check ? 'careless' : 'seasoned')) as TrialPlayerName;
        const trial: Trial = { level, seed, player, coop, check, fps };
        if (check) {
          // What a player has seen and done before would change the game, and the seed alone has to tell it.
          await page.close();
          ({ page, errors } = await openPage(browser, files));
        }
        const result = await page
          .evaluate((wanted) => window.playTrial(wanted), trial)
          .catch((error): TrialResult => ({ ...BROKEN_GAME, fault: String(error) }));
        if (result.fault) errors.push(result.fault);
        if (errors.length) {
          console.log(`\nLevel ${level}, seed ${seed}: ${errors.splice(0).join('\n')}`);
          process.exitCode = 1;
        }
        finish(level, result);
      }
    };
    await Promise.all(Array.from({ length: Math.min(games.length, Number(values.pages)) }, playAll));
  } finally {
    await browser.close();
  }
}

await main();
