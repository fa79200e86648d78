/*
 * Holds each table against English: the same keys, placeholders and line breaks, and the same tags
 * but for the listed exceptions. `faults` gathers what is wrong with a text instead of stopping at
 * the first find, so a failed run shows it all. English passes through the same checks, which
 * covers its own braces and tags.
 */
import { describe, expect, test } from 'vitest';
import { en } from './en';
import { es } from './es';
import { zhCN } from './zh-cn';

type Table = Readonly<Record<string, string>>;

const english: Table = en;
const tables: [string, Table][] = [
  ['en', en],
  ['es', es as Table],
  ['zh-cn', zhCN as Table],
];

/**
 * Sorted, so a translation may change their order: `{max}` before `{count}` still gives `count`,
 * `max`.
 */
const placeholders = (text: string) => [...text.matchAll(/\{(\w+)\}/g)].map((match) => match[1]!).sort();
const tags = (text: string) => [...text.matchAll(/<[^>]*>/g)].map((match) => match[0]);

/**
 * Matches whole tags with exact classes, so a new class must be added here before a text can use
 * it.
 */
const ALLOWED_TAG =
  /^<(?:span class="(?:keycap|keyboard-hint|gamepad-hint|touch-hint|editor-tutorial-advice-line)"|strong|br|\/span|\/strong)>$/;

/** These two read better with other runs of emphasis and key caps in Chinese. */
const OWN_MARKUP: Readonly<Record<string, readonly string[]>> = {
  'zh-cn': ['intro.pauseHint', 'editor.tutorial.missionsAdvice'],
};

/** What is wrong with one text, as the translator would want to read it. */
function faults(language: string, key: string, text: string): string[] {
  const found: string[] = [];
  const reference = english[key] ?? '';
  if (!text || text !== text.trim()) found.push('empty, or a blank at an end');
  if (new Set(placeholders(text)).size !== placeholders(text).length) found.push('a placeholder twice');
  if (placeholders(text).join() !== placeholders(reference).join()) found.push('other placeholders');
  // Complete placeholders are taken out first; a brace that remains, as in `{n`, has no partner.
  if (/[{}]/.test(text.replace(/\{\w+\}/g, ''))) found.push('a stray brace');
  if (tags(text).some((tag) => !ALLOWED_TAG.test(tag))) found.push('a tag that is not allowed');
  if (/[<>&]/.test(text.replace(/<[^>]*>/g, ''))) found.push('a stray < > or &');
  if (!balanced(tags(text))) found.push('tags that do not close');
  const markupKept = tags(text).join() === tags(reference).join();
  if (!markupKept && !OWN_MARKUP[language]?.includes(key)) found.push('other markup');
  if ((text.match(/\n/g) ?? []).length !== (reference.match(/\n/g) ?? []).length)
    found.push('other line breaks');
  return found.map((fault) => `${key}: ${fault}`);
}

/**
 * Keeps the open names on a stack: `<strong><span class="keycap"></strong>` fails, because `span`
 * comes off where `strong` is closed.
 */
function balanced(list: readonly string[]): boolean {
  const open: string[] = [];
  for (const tag of list) {
    if (tag === '<br>') continue;
    if (!tag.startsWith('</')) open.push(tag.slice(1).split(/[ >]/)[0]!);
    else if (open.pop() !== tag.slice(2, -1)) return false;
  }
  return open.length === 0;
}

describe.each(tables)('the texts of %s', (language, table) => {
  test('cover every key, and no other', () => {
    expect(Object.keys(english).filter((key) => !Object.hasOwn(table, key))).toEqual([]);
    expect(Object.keys(table).filter((key) => !Object.hasOwn(english, key))).toEqual([]);
  });

  test('keep placeholders, markup and line breaks in order', () => {
    expect(Object.entries(table).flatMap(([key, text]) => faults(language, key, text))).toEqual([]);
  });
});

test('the lore keeps the place of its floppy disk', () => {
  for (const [, table] of tables) {
    // Blank lines part the paragraphs, and the marker must be the fifth, at index 4.
    const paragraphs = (table['classic.loreBody'] ?? english['classic.loreBody']!).split('\n\n');
    expect(paragraphs).toHaveLength(6);
    expect(paragraphs[4]).toBe('[disquette]');
  }
});
