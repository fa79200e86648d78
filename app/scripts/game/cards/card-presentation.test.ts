/*
 * Pins down what the player reads of a card: duration labels, tier classes, descriptions, the
 * markup of a face and what an active card has left. The cases build their object under test with
 * `present`, which takes mode and duration rules from the cards bench for a given run, and
 * supplies translation, escaping and card lookup itself. Two tables hold the duration cases, where
 * the same card changes its wording as the run or language changes.
 */
import { expect, test } from 'vitest';
import { TRANSLATIONS } from '../../i18n/tables';
import { type CardPresentation, createCardPresentation, type LanguageCode } from './card-presentation';
import { type BenchRun, createCardsBench } from './cards.fixture';
import type { ActiveCard, CardDefinition } from './types';

/**
 * The English text holds the placeholder twice, so that the face test can see the second one left
 * standing.
 */
const card = (details: Partial<CardDefinition> = {}): CardDefinition => ({
  id: 'luck_1',
  label: 'Luck',
  desc: { en: 'For {duration}, {duration}!', es: 'Durante {duration}', 'zh-CN': '' },
  duration: 2,
  ...details,
});

/**
 * The bench gets no cards of its own; `cards` feeds the lookup by id alone, which matters for
 * active entries. Label tests hand their card over directly.
 */
function present(
  run: BenchRun = {},
  language: LanguageCode = 'en',
  cards: CardDefinition[] = [card()],
): CardPresentation {
  const { modes, durations } = createCardsBench({ cards: [], run });
  return createCardPresentation({
    modes: modes.faces,
    language: () => language,
    // An unknown key comes back as itself, so a missing translation shows up by its key in a
    // failed comparison.
    translate: (key) => (TRANSLATIONS[language] as Record<string, string>)[key] ?? key,
    // The ampersand has to go first, or the one in `&lt;` would be escaped again. `>` is left
    // alone, which is why the face test expects `&lt;b>`.
    escapeHtml: (value) =>
      String(value).replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;'),
    isTurnModeInstantCard: durations.isTurnModeInstant,
    deathmatchEquivalentTurns: durations.equivalentTurns,
    findCard: (id) => cards.find((found) => found.id === id),
  });
}

const DUEL: BenchRun = { versus: true };
const DEATHMATCH: BenchRun = { versus: true, deathmatch: true };

type Label = [
  label: string,
  tier: string,
  details: Partial<CardDefinition>,
  run?: BenchRun,
  language?: LanguageCode,
];
/**
 * Two levels become one minute wherever the clock counts. The tier follows the levels (2 is
 * silver), except in deathmatch, where the larger number of turns lifts the same card to gold. A
 * row sets `duration: undefined` to remove the default of 2.
 */
const LABELS: Label[] = [
  ['2 levels', 'tier-silver', {}],
  ['1 level', 'tier-bronze', { duration: 1 }],
  ['2 levels', 'tier-silver', {}, { survival: true }],
  ['1 minute', 'tier-silver', {}, DUEL],
  ['1 minuto', 'tier-silver', {}, DUEL, 'es'],
  ['1m 30s', 'tier-silver', { versusDurationSeconds: 90 }, DUEL],
  ['1 minute', 'tier-gold', {}, DEATHMATCH],
  ['1 minute', 'tier-silver', {}, { inferno: true }],
  ['Permanent', 'tier-gold', { duration: 0 }],
  ['Instant', 'tier-bronze', { id: 'chest_gold_3', duration: 3 }, DUEL],
  ['3 levels', 'tier-silver', { id: 'chest_gold_3', duration: 3 }],
  ['Inventory', 'tier-bronze', { inventory: true, duration: undefined }],
  ['45 seconds', 'tier-bronze', { inventory: true, durationSeconds: 45, duration: undefined }],
  ['1 use', 'tier-bronze', { duration: 0, consumableActive: true }],
  ['Collectible', 'tier-gold', { collectible: true, duration: undefined }],
];

test.each(LABELS)('%s, %s', (label, tier, details, run, language) => {
  const shown = present(run, language);
  expect(shown.xpDurationLabel(card(details))).toBe(label);
  expect(shown.xpDurationTierClass(card(details))).toBe(tier);
});

// In the versus list three levels read as 90 seconds, but a chest keeps counting levels there.
test('the inventory counts in its own words', () => {
  const { inventoryVariantDurationLabel: label } = present();
  expect(label(card({ duration: 3 }))).toBe('3 Levels');
  expect(label(card({ duration: 3 }), 'versus-cards')).toBe('1m 30s');
  expect(label(card({ id: 'chest_gold_1', duration: 1 }), 'versus-cards')).toBe('1 Level');
});

test('a text falls back to English, a plain one stays', () => {
  const { cardText } = present({}, 'es');
  expect(cardText({ en: 'Luck' } as never)).toBe('Luck');
  expect(cardText({} as never)).toBe('');
  expect(cardText('Luck')).toBe('Luck');
  expect(cardText(undefined)).toBe('');
});

// There is no `survivalDesc` here, so survival shows the plain text. The last line asks for
// deathmatch during an inferno run and still gets the boss text.
test('each mode has its own description, where there is one', () => {
  const told = card({
    desc: 'plain',
    deathmatchDesc: 'arena',
    infernoDesc: 'boss',
    campaignDesc: 'campaign',
  });
  expect(present().cardDescriptionText(told)).toBe('plain');
  expect(present().cardDescriptionText(told, 'coop')).toBe('campaign');
  expect(present().cardDescriptionText(told, 'survival')).toBe('plain');
  expect(present(DEATHMATCH).cardDescriptionText(told)).toBe('arena');
  expect(present({ inferno: true }).cardDescriptionText(told, 'deathmatch')).toBe('boss');
});

test('a face escapes its texts and fills in the duration once', () => {
  const face = present().cardInnerMarkup(card({ label: '<b>"Luck"</b>', rarity: 'rara' }));
  expect(face).toContain('<div class="xp-card-fname">&lt;b>&quot;Luck&quot;&lt;/b></div>');
  expect(face).toContain('For 2 levels, {duration}!');
  expect(face).toContain('<span class="xp-card-duration limited tier-silver">2 levels</span>');
  expect(face).toContain('src="assets/cards/card_frame_rare.png"');
  expect(present().cardInnerMarkup(null)).toBe('');
});

// The clue is found regardless of case, yet the description's own spelling is kept.
test('a creature gives its clue away, in the letters of the description', () => {
  const { cardDescriptionMarkup: markup } = present();
  const yeti = card({ collectible: true, secretHint: 'CIRCLES' });
  expect(markup(yeti, 'Look at the Circles & wait')).toBe(
    'Look at the <strong class="xp-card-secret-keyword">Circles</strong> &amp; wait',
  );
  expect(markup(yeti, 'Nothing')).toBe('Nothing');
});

type Left = [label: string, badge: string, entry: Partial<ActiveCard>, run?: BenchRun];
/**
 * The same 12.2 seconds round up to 13 in a duel and are ignored in survival, which counts levels.
 */
const LEFT: Left[] = [
  ['13s', '13s', { levelsRemaining: 1, secondsRemaining: 12.2 }, DUEL],
  ['1 level', '1', { levelsRemaining: 1, secondsRemaining: 12.2 }, { survival: true }],
  ['1 turn', '1', { levelsRemaining: 1 }, DEATHMATCH],
  ['3 levels', '3', { levelsRemaining: 3 }],
  ['Permanent', '&infin;', { levelsRemaining: 0 }],
];

test.each(LEFT)('an active card has %s left', (label, badge, entry, run) => {
  const shown = present(run);
  const active = { id: 'luck_1', levelsRemaining: 0, ...entry };
  expect(shown.activeCardDurationLabel(active)).toBe(label);
  expect(shown.activeCardDurationBadge(active)).toBe(badge);
});

test('charges are counted', () => {
  // The entry has 0 levels remaining, which would read as permanent if charges were not recognised
  // first.
  const shown = present({}, 'en', [card({ duration: 0, consumableActive: true })]);
  expect(shown.activeCardDurationLabel({ id: 'luck_1', levelsRemaining: 0 }, 2)).toBe('2 uses');
  expect(shown.activeCardDurationBadge({ id: 'luck_1', levelsRemaining: 0 }, 2)).toBe('1');
});
