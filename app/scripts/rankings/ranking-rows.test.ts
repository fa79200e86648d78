import { expect, test } from 'vitest';
import { escapeMarkup } from '../community/social-markup';
import { BLOCK_DEFS, configuredStandardTypes } from '../rules/block-table';
import { formatElo } from '../rules/versus/elo-format';
import { createDeathIcons } from './death-icons';
import { VIDEO_RECORDING_RANKINGS } from './hall-of-fame/demonstration-board';
import type { RankingsMode } from './hall-of-fame/hall-of-fame-types';
import { avatarInitials, createRankingAvatars } from './hall-of-fame/ranking-avatars';
import { createRankingRows } from './ranking-rows';
import type { ScoreRow } from './record-types';

/**
 * An unknown key comes back as itself, which keeps a forgotten translation visible in a failing
 * test.
 */
const translate = (key: string) =>
  ({ 'rankings.level': 'LEVEL', 'community.anonymous': 'Anonymous' })[key] ?? key;
const deathIconHtml = createDeathIcons({
  translate,
  escHtml: escapeMarkup,
  configuredStandardTypes,
  blockDefs: BLOCK_DEFS,
  blockAssetUrl: ({ asset }) => asset ?? '',
  blockBaseAsset: 'base.png',
});
const rows = createRankingRows({
  translate,
  escHtml: escapeMarkup,
  locale: () => 'en-US',
  language: () => 'en',
  formatElo,
  isLastSubmittedHighscore: ({ scoreId }) => scoreId === 'own',
  deathIconHtml,
  rankingSeconds: ({ durationSeconds = 0 }) => durationSeconds,
  // Minutes and seconds are written with different units, so the table below can tell survival
  // from the other modes.
  formatMinutes: (seconds) => `${Math.round(seconds / 60)} min`,
  formatSurvival: (seconds) => `${seconds} s`,
});

const ROUTE = [{ levelCount: 10 }, { levelCount: 8 }];
const row: ScoreRow = {
  name: 'Ann',
  score: 12345,
  world: 2,
  level: 12,
  cause: 'skull',
  durationSeconds: 120,
};

// With the route, level 12 lies past the 10 levels of the first world: 12 − 10 = 2, so W2-L2.
// Without it the plain level is shown. A null cause is a victory only in scores, and in coop it is
// other. Classic turns an unknown cause into overflow and replaces a duration of 0 with its own
// estimate.
test.each<[RankingsMode, Partial<ScoreRow>, typeof ROUTE | null, string, string, string]>([
  ['scores', {}, null, 'W2-L12', 'skull', '2 min'],
  ['scores', { cause: null }, null, 'W2-L12', 'victory', '2 min'],
  ['coop', { cause: null }, null, 'W2-L12', 'other', '2 min'],
  ['survival', { cause: 'timeout' }, null, 'LEVEL 12', 'timeout', '120 s'],
  ['community', { cause: 'survived' }, null, 'LEVEL 12', 'survived', '2 min'],
  ['community', {}, ROUTE, 'W2-L2', 'skull', '2 min'],
  ['classic', { cause: 'unknown', durationSeconds: 0, level: 3 }, null, 'P2-L3', 'overflow', '20 min'],
])('%s %o: %s tells %s', (mode, change, route, level, cause, duration) => {
  const shown = rows.show({ ...row, ...change }, 0, mode, route);
  expect([shown.level, shown.duration, shown.score]).toEqual([level, duration, '12,345']);
  // The cause is markup, so only the class that names its icon is compared.
  expect(shown.cause).toContain(`is-${cause}`);
});

test('duellists have a rating and nothing else', () => {
  // The id matches the last submitted record, yet isLastRecord has to stay false for duellists.
  // Index 4 becomes rank 5.
  const shown = rows.show({ elo: 1499.5, scoreId: 'own' }, 4, 'elo', null);
  expect(shown).toMatchObject({
    rank: 5,
    name: 'Anonymous',
    score: '1,500',
    level: '',
    cause: '',
    isLastRecord: false,
  });
});

test('nothing that a player writes becomes markup', () => {
  const evil = '<img src=x onerror="x">';
  // Name, world and cause each reach the markup by a different path, so all three carry the tag.
  const shown = rows.show({ ...row, name: evil, world: evil, cause: evil }, 0, 'scores', null);
  expect(shown.name + shown.level + shown.cause).not.toContain('<img src=x');
  const avatar = createRankingAvatars({ document: null as never, translate, escHtml: escapeMarkup });
  // The quote in the address would close the attribute and let onload become one of its own.
  expect(avatar.html({ name: '<b', avatarUrl: 'https://a/"onload="x' })).not.toContain('"onload="');
});

// Only https addresses and the base64 JPEG become an image here. Plain http, an SVG and a script
// address must fall back to something else than an img tag.
test.each([
  ['https://a/b.png', true],
  ['data:image/jpeg;base64,AAbb+/==', true],
  ['http://a/b.png', false],
  ['data:image/svg+xml;base64,AAAA', false],
  ['javascript:alert(1)', false],
])('the picture %s is shown: %s', (avatarUrl, isShown) => {
  const avatar = createRankingAvatars({ document: null as never, translate, escHtml: escapeMarkup });
  expect(avatar.html({ name: 'Ann', avatarUrl }).startsWith('<img')).toBe(isShown);
});

// Only the first two words count, and a blank name gives a question mark. The emoji takes two
// UTF-16 units, so cutting by unit would leave half a character.
test.each([
  ['ana maria lopez', 'AM'],
  ['  ', '?'],
  ['😀x', '😀'],
])('the initials of "%s" are %s', (name, initials) => {
  expect(avatarInitials(name)).toBe(initials);
});

test('the board for films is a plausible one', () => {
  const scores = VIDEO_RECORDING_RANKINGS.map(({ score = 0 }) => score);
  expect([scores.length, scores[0], scores.at(-1)]).toEqual([26, 194_850, 16_420]);
  // Strictly falling, so no two entries may share a score.
  expect(scores.every((score, index) => index === 0 || score < scores[index - 1]!)).toBe(true);
  expect(new Set(VIDEO_RECORDING_RANKINGS.map(({ name }) => name)).size).toBe(26);
  expect(VIDEO_RECORDING_RANKINGS.at(-1)).toMatchObject({
    world: 1,
    level: 6,
    createdAt: Date.UTC(2026, 6, 3, 12),
  });
});
