/*
 * Checks that each block has a base entry, and that `createBlockTexts` prefers translated text,
 * falls back to the Spanish entry and keeps the style class.
 */
import { describe, expect, it } from 'vitest';
import { en } from '../../i18n/en';
import { BLOCK_DEFS } from '../../rules/block-table';
import { BLOCK_INFO, createBlockTexts } from './block-info';

const english = createBlockTexts((key) => (en as Record<string, string>)[key] ?? key);
/**
 * Returns the key unchanged, which counts as having no translation, so the Spanish texts show.
 */
const speechless = createBlockTexts((key) => key);

describe('block texts', () => {
  it('have an entry for every block and obstacle', () => {
    for (const { id } of BLOCK_DEFS) expect(BLOCK_INFO.has(id), id).toBe(true);
  });

  it('speak the language of the game and keep their style', () => {
    const bomb = english.tBlockInfo('bomb');
    expect(bomb.tag).toBe(en['block.bomb.tag']);
    expect(bomb.tagClass).toBe('tag-special');
    expect(speechless.tBlockInfo('bomb')).toMatchObject({ tag: 'ESPECIAL', tagClass: 'tag-special' });
    // `toEqual` ignores undefined fields, so the absent tag, class and rule need no mention.
    expect(english.tBlockInfo('circle')).toEqual({ flavor: en['block.circle.flavor'] });
    expect(english.tBlockInfo('hook_shield')).toMatchObject({ tag: en['block.hook_shield.tag'] });
    // The style class comes only from `BLOCK_INFO`, never from a translation.
    expect(english.tBlockInfo('hook_shield').tagClass).toBeUndefined();
    expect(english.tBlockInfo('nope')).toEqual({});
  });

  it('name blocks', () => {
    expect([
      english.tLabel(BLOCK_DEFS[0]),
      speechless.tLabel(BLOCK_DEFS[0]),
      english.tLabel(undefined),
    ]).toEqual(['Circle', 'Círculo', '']);
  });
});
