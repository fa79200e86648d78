import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { en } from './en';

const APP = join(import.meta.dirname, '../..');
const KEYS = Object.keys(en);

const FAMILIES = [...new Set(KEYS.map((key) => key.split('.')[0]))].join('|');

const ASKED = [
  // In a call or in markup. The small text sets that some screens keep use keys without a dot.
  /\b(?:t|translate)\(\s*(['"`])([a-z]\w*\..+?)\1/g,
  /\bdata-i18n(?:-\w+)?=(\\?["'])([a-z]\w*\..+?)\1/g,
  // Anywhere else, in a data table say, a key is told by its family; "hud.css" is a file.
  new RegExp(`(['"])((?:${FAMILIES})\\.(?!(?:css|json|png|jpg|svg|mp3|html)['"])[\\w.]+)\\1`, 'g'),
];

/** "block.${id}.label" asks for any key of that shape; a table may hold the stem of several keys. */
function isHeld(asked: string): boolean {
  if (!asked.includes('${')) return KEYS.some((key) => key === asked || key.startsWith(`${asked}.`));
  const literal = asked.split(/\$\{[^}]*\}/).map((part) => part.replace(/[.*+?^$()|[\]\\]/g, '\\$&'));
  const shape = new RegExp(`^${literal.join('.+')}$`);
  return KEYS.some((key) => shape.test(key));
}

/** Names of socket messages and desktop requests that look like keys. */
const MESSAGES = /^(?:match\.event|fileBrowser\.(?:getRoots|list|read))$/;

function unknownKeys(source: string): string[] {
  const asked = ASKED.flatMap((pattern) => [...source.matchAll(pattern)].map((match) => match[2]!));
  return [...new Set(asked)].filter((key) => !isHeld(key) && !MESSAGES.test(key));
}

test('tells a key that no table holds', () => {
  const source = [
    `t('start.play') + t('start.plaay')`,
    `translate(\`block.\${def.id}.label\`) + t(\`block.\${id}.lable\`)`,
    '<b data-i18n="hud.score" data-i18n-aria="hud.scoer"></b>',
    "{ title: 'editor.tutorial.stepp', style: 'hud.css' }, t('back')",
  ].join('\n');
  expect(unknownKeys(source)).toEqual([
    'start.plaay',
    `block.\${id}.lable`,
    'hud.scoer',
    'editor.tutorial.stepp',
  ]);
});

test('every key that the game asks for has a text', () => {
  const files = readdirSync(APP, { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.(?:ts|html)$/.test(file) && !file.endsWith('.test.ts') && !file.includes('assets/'),
  );
  const missing = files.flatMap((file) =>
    unknownKeys(readFileSync(join(APP, file), 'utf8')).map((key) => `${file}: ${key}`),
  );
  expect(files.length).toBeGreaterThan(0);
  expect(missing).toEqual([]);
});
