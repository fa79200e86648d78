/*
 * Checks the preview markup as plain strings, with no page behind it: two regular expressions pull
 * image sources and clock digits out of the returned HTML. A test takes its own bench, changes the
 * caches or card counts that the bench hands back, and asks for the preview again. That works
 * because the markup maker looks at both when it is called, not when it is built. Requests for
 * hole pictures are recorded in a list and draw nothing.
 */
import { describe, expect, it } from 'vitest';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BLOCK_DEFS,
  BOARD_FLIP_TYPE,
  BOMB_TYPE,
  BRICK_BLOCK_TYPE,
  CARD_UPGRADE_TYPE,
  ICE_BOOT_TYPE,
  MISTERY_TYPE,
  POTION_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
  SKULL_TYPE,
} from '../../rules/block-table';
import type { BlockType } from '../board/types';
import { createBlockPreviewMarkup } from './block-preview-markup';
import { editorRandomPlaceholderTypeForKind, editorRandomTypePool } from './editor-placeholders';
import { createBlockTextureCaches } from './textures/block-texture-caches';

/**
 * Writes the four characters as numeric references, so `<` becomes `&#60;`. The addresses used in
 * these tests hold none of them, which lets `sources` compare them unchanged.
 */
const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`);

function bench() {
  const caches = createBlockTextureCaches(BLOCK_DEFS.length);
  const cards = { shields: 0, bombs: 0 };
  const asked: string[] = [];
  const markup = createBlockPreviewMarkup({
    ...caches,
    translate: (key) => key,
    escapeHtml,
    getSkullShieldCount: () => cards.shields,
    getBombRadiusBonus: () => cards.bombs,
    // Notes the request as `container:type`, the same form as the keys of the hole pictures used
    // below.
    ensureHiddenRewardHole: (container, reward) => asked.push(`${container}:${reward}`),
    blackHoleArtUrls: () => ({ halo: '', core: '', orbit: '' }),
  });
  return { caches, cards, asked, markup, preview: markup.blockPreviewMarkupForType };
}

/**
 * Sources come in the order of the markup, so a stacked block gives its tile before its symbol.
 */
const sources = (html: string) => [...html.matchAll(/src="([^"]*)"/g)].map(([, src]) => src);
const digits = (html: string) => [...html.matchAll(/<text[^>]*>(.)/g)].map(([, digit]) => digit).join('');

describe('block previews', () => {
  it('stack tile and symbol until the composed face is there', () => {
    const { caches, preview } = bench();
    const stacked = ['assets/blocks/block-base.png', 'assets/blocks/standard/circle.png'];
    expect(sources(preview(0))).toEqual(stacked);
    caches.blockPreviewURLs.circle = 'data:face';
    caches.blockOrientationPreviewURLs.circle = 'data:notched';
    expect(sources(preview(0))).toEqual(['data:face']);
    expect(sources(preview(0, { oriented: true }))).toEqual(['data:notched']);
    // The composed face is in the cache by now; asking for separate parts has to win over it.
    expect(sources(preview(0, { splitStandard: true }))).toEqual(stacked);
  });

  it('show what cards do to bombs and skulls when asked for the present state', () => {
    const { cards, preview } = bench();
    cards.bombs = 2;
    // A bonus of 2 picks the picture for power 2. The next call leaves `active` out, and the same
    // bonus changes nothing.
    expect(sources(preview(BOMB_TYPE, { active: true }))).toEqual(['assets/blocks/special/bomb_power2.png']);
    expect(sources(preview(BOMB_TYPE))).toEqual(['assets/blocks/special/bomb.png']);
    expect(sources(preview(SKULL_TYPE, { active: true }))).toEqual(['assets/blocks/special/skull.png']);
  });

  // The clock doesn't take 45000 as an interval: the active preview falls back to the full time
  // and reads 30, the other passes null on and shows 00. A running clock puts two 8s before its
  // digits.
  it.each([
    [60000, false, '8860'],
    [45000, true, '8830'],
    [45000, false, '00'],
  ])('a board flip of %i ms (active: %s) has the digits %s', (boardFlipIntervalMs, active, expected) => {
    const { preview } = bench();
    expect(digits(preview(BOARD_FLIP_TYPE, { active, details: { boardFlipIntervalMs } }))).toBe(expected);
  });

  it('let something else look out of a container', () => {
    const { asked, caches, preview } = bench();
    const reveal = (type: BlockType, details: object) => preview(type, { revealHidden: true, details });
    caches.hiddenRewardHolePreviewURLs[`brick_color_blue:${POTION_TYPE}`] = 'data:hole';
    const brick = { brickColor: 'blue', hiddenRewardType: POTION_TYPE };
    expect(sources(reveal(BRICK_BLOCK_TYPE, brick))).toEqual(['data:hole']);
    // The hole is asked for although its picture is already in the cache.
    expect(asked).toEqual([`brick_color_blue:${POTION_TYPE}`]);
    // Still closed, or nothing in it: the container itself.
    const blueBrick = 'assets/blocks/special/brick_blue.png';
    expect(sources(preview(BRICK_BLOCK_TYPE, { details: brick }))).toEqual([blueBrick]);
    expect(sources(reveal(BRICK_BLOCK_TYPE, { ...brick, hiddenRewardType: null }))).toEqual([blueBrick]);
    // No hole exists for a black hole, and none for what a mystery block can't become.
    const mystery = 'assets/blocks/special/mistery.png';
    expect(sources(reveal(MISTERY_TYPE, { mysteryTargetType: BLACK_HOLE_BLOCK_TYPE }))).toEqual([mystery]);
    expect(sources(reveal(MISTERY_TYPE, { mysteryTargetType: MISTERY_TYPE }))).toEqual([mystery]);

    // A card in a hole is a canvas without a source, so class and container are checked instead.
    // With no colour given, the container is the plain `brick`.
    const card = reveal(BRICK_BLOCK_TYPE, { hiddenRewardType: CARD_UPGRADE_TYPE });
    expect(card).toContain('class="block-preview-img upgrade-card-hidden-canvas"');
    expect(card).toContain('data-hidden-reward-container="brick"');
  });

  it('show the first thing that a random placeholder may become', () => {
    const { asked, markup, preview } = bench();
    const item = preview(RANDOM_ITEM_BLOCK_TYPE);
    expect(item).toContain(`data-random-kind="item" data-current-type="${ICE_BOOT_TYPE}"`);
    expect(sources(item)).toEqual(['assets/blocks/special/ice_boot.png']);

    const hidden = markup.lavaRewardPreviewMarkup(RANDOM_ITEM_BLOCK_TYPE, 'Lava');
    expect(hidden).toContain('data-hidden-reward-container="lava"');
    // The request names the item shown, not the placeholder, for which no hole could be drawn.
    expect(asked).toEqual([`lava:${ICE_BOOT_TYPE}`]);

    expect(['block', 'other'].map(editorRandomPlaceholderTypeForKind)).toEqual([-10, -999]);
    expect(editorRandomTypePool(5)).toHaveLength(21);
  });

  it('carry a label as text, whatever it holds', () => {
    const { preview } = bench();
    // One type for each way of building markup: stacked tile, single picture, turning card,
    // obstacle and placeholder.
    for (const type of [0, BOMB_TYPE, CARD_UPGRADE_TYPE, BRICK_BLOCK_TYPE, RANDOM_ITEM_BLOCK_TYPE]) {
      expect(preview(type, { label: '"><script>' })).not.toContain('<script>');
    }
    expect(preview(0)).toContain('aria-label="Círculo"');
    expect(preview(999)).toBe('');
  });
});
