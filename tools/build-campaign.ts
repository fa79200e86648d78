// Builds the shipped campaign from its level sources: node tools/launch.mjs build-campaign
// With --check it writes nothing and fails when the built files are not up to date.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { campaignFaults } from './campaign-check.ts';
import { LANGUAGES, readWorld } from './campaign-format.ts';
import { inSavedForm } from './campaign-saved-form.ts';
import type { Campaign, Language, Level, World } from './campaign-types.ts';

/**
 * Resolves from this file's own place, so the tool works from any current folder.
 */
const at = (path: string) => fileURLToPath(new URL(`../app/${path}`, import.meta.url));
/**
 * The closing slash matters: file names are appended to it as plain text.
 */
const SOURCES = at('scripts/campaign/levels/');

/**
 * Reads each source and puts the worlds in the order of their ids, whatever the files are called.
 * A mistake of form throws out of readWorld; faults of content are left to the caller, who has to
 * ask campaignFaults.
 */
export function buildCampaign(): Campaign {
  const worlds = readdirSync(SOURCES)
    .filter((name) => name.endsWith('.txt'))
    .map((name) => readWorld(readFileSync(SOURCES + name, 'utf8')))
    .sort((a, b) => a.world.id - b.world.id);
  // The keys of the boards begin with the world's id, so worlds with different ids can be merged
  // without one board replacing another.
  return {
    worlds: worlds.map(({ world }) => world),
    cells: Object.assign({}, ...worlds.map(({ cells }) => cells)),
  };
}

/** One line for each level and board, so that a change of one level is a change of one line. */
export function campaignJson({ worlds, cells }: Campaign): string {
  const lines = (items: string[]) => items.join(',\n');
  // The head is written as an object, its closing brace is cut off, and the levels are added
  // before a new one closes it. This relies on the head having at least one field, or the comma
  // would follow an open brace.
  const world = ({ levels, ...head }: World) =>
    `${JSON.stringify(head).slice(0, -1)},"levels":[\n${lines(levels.map((level) => JSON.stringify(level)))}\n]}`;
  const boards = Object.entries(cells).map(
    ([key, board]) => `${JSON.stringify(key)}:${JSON.stringify(board)}`,
  );
  return `{"worlds":[\n${lines(worlds.map(world))}\n],"cells":{\n${lines(boards)}\n}}\n`;
}

function titlesModule({ worlds }: Campaign): string {
  // Single quotes, unless the text has an apostrophe: then JSON's double quotes hold it without
  // escaping.
  const quote = (text: string) => (text.includes("'") ? JSON.stringify(text) : `'${text}'`);
  const titles = (levels: Level[], language: Language) =>
    levels.map((level) => `      ${quote(level.title[language])},\n`).join('');
  const languages = (levels: Level[]) =>
    LANGUAGES.map((language) => {
      // A name with a hyphen, such as zh-CN, is no plain property name and needs quotes.
      const name = language.includes('-') ? `'${language}'` : language;
      return `    ${name}: [\n${titles(levels, language)}    ],\n`;
    }).join('');
  return `// Written by tools/build-campaign.ts from the level sources.

/** The levels' titles by world key and language, in level order. */
export const OFFICIAL_LEVEL_TITLES: Readonly<
  Record<string, Readonly<Record<'en' | 'es' | 'zh-CN', readonly string[]>>>
> = Object.freeze({
${worlds.map(({ key, levels }) => `  ${key}: {\n${languages(levels)}  },\n`).join('')}});
`;
}

/** The files that the campaign is built into, by path. */
export function campaignFiles(campaign: Campaign): Record<string, string> {
  // The JSON is made from the saved form, the titles from the campaign as it was read.
  return {
    [at('data/campaign.json')]: campaignJson(inSavedForm(campaign, { official: true })),
    [at('scripts/campaign/official-level-titles.ts')]: titlesModule(campaign),
  };
}

function main() {
  const campaign = buildCampaign();
  const faults = campaignFaults(campaign);
  // Any fault ends the run before a file is touched.
  if (faults.length) {
    console.error(faults.join('\n'));
    process.exit(1);
  }
  for (const [path, text] of Object.entries(campaignFiles(campaign))) {
    // With --check the texts are compared character for character, and the first file that differs
    // ends the run with exit code 1.
    if (!process.argv.includes('--check')) writeFileSync(path, text);
    else if (readFileSync(path, 'utf8') !== text) {
      console.error(`${path} is out of date: run node tools/launch.mjs build-campaign`);
      process.exit(1);
    }
  }
  console.log(campaign.worlds.map(({ key, levels }) => `${key} ${levels.length}`).join(', '));
}

// Runs only when this file is the program started. The tests and the sample builder import it and
// must not set off a build.
if (process.argv[1] === fileURLToPath(import.meta.url)) main();
