/*
 * Holds the whole card catalogue to rules that no single table can check, such as unique ids,
 * pictures, complete translations and effects that leave nothing behind. The first tests read one
 * list of definitions that is built when the module loads. Tests that play cards build a bench of
 * their own, so counters and active cards do not leak from one to the next. The last tests follow
 * single cards through levels, the inventory and the boss encounter.
 */
import { expect, test, vi } from 'vitest';
import { listPictures } from '../../../../../art/draw';
import {
  createCardSystemBench,
  tracesOfEndedCards,
} from '../../../app/assemblies/rewards/card-system.fixture';
import { BLOCK_DEFS } from '../../../rules/block-table';
import { VERSUS_INVASION_VARIANTS } from '../../../rules/versus/invasion-card-variants';
import { CARD_COUNTERS } from '../card-runtime-state';
import { createOracleLookaheadSession } from '../oracle-lookahead';
import type { CardDefinition, LocalizedText } from '../types';
import { createRuntimeDeathmatchCardDefs } from './deathmatch-cards';
import { createGameplayCardDefs } from './gameplay-cards';
import { createSpecialCardDefs } from './special-cards';
import { createUtilityCardDefs } from './utility-cards';
import { createVersusCardDefs } from './versus-cards';

const parts = {
  createVersusCardDefs,
  createSpecialCardDefs,
  createUtilityCardDefs,
  createGameplayCardDefs,
  createRuntimeDeathmatchCardDefs,
  createOracleLookaheadSession,
  VERSUS_INVASION_VARIANTS,
};

const game = (ports: Record<string, unknown> = {}) => createCardSystemBench({ parts, ports });
const { CARD_DEFS } = game();

/**
 * What is left are the cards that stay in effect for a time or for the whole run; the test of
 * untouched runs takes all the others.
 */
const isLasting = ({ inventory, instant, collectible }: CardDefinition) =>
  !inventory && !instant && !collectible;

test('every card has an id of its own', () => {
  const ids = CARD_DEFS.map(({ id }) => id);
  // Lists each id that already stood earlier in the catalogue, so a failure names the duplicates.
  expect(ids.filter((id, at) => ids.indexOf(id) < at)).toEqual([]);
});

test('every card and block has its picture, and no card is drawn that the game lacks', async () => {
  const drawn = [...(await listPictures()).keys()].map((path) => `assets/${path}`);
  const shown = [...CARD_DEFS, ...BLOCK_DEFS].map(({ id, asset }) => [id, asset!]);
  // A second look needs its picture too, and only some blocks have one.
  for (const { id, alternateAsset } of BLOCK_DEFS) if (alternateAsset) shown.push([id, alternateAsset]);
  expect(shown.filter(([, asset]) => !drawn.includes(asset))).toEqual([]);
  // Pictures ending in _mystery are left out, as no definition has to name them.
  const faces = drawn.filter((path) => /^assets\/cards\/.*(?<!_mystery)\.jpg$/.test(path));
  expect(faces.filter((path) => !shown.some(([, asset]) => asset === path))).toEqual([]);
});

test('lasting cards leave the run as it was, however many there were and however they end', () => {
  expect(tracesOfEndedCards({ parts })).toEqual([]);
});

test('cards that are used at once or kept for later never touch the run', () => {
  for (const { id } of CARD_DEFS.filter((card) => !isLasting(card))) {
    // A new game for each card, so that a trace can only come from the card just applied.
    const { _applyCard, _cardState: state } = game();
    _applyCard(id);
    const changed = CARD_COUNTERS.filter((counter) => state[counter] !== 0);
    // The id stands on both sides only to name the card when the comparison fails.
    expect([id, state.activeCards, changed]).toEqual([id, [], []]);
  }
});

test('a player reads every card in three languages', () => {
  // Finds the texts by their shape, so a new text field is checked without being listed here.
  // Plain strings have no "en" and drop out.
  const texts = (card: CardDefinition) =>
    Object.values(card).filter((value): value is Exclude<LocalizedText, string> => Boolean(value?.en));
  // A duration of 0 marks a permanent card and counts as no length.
  const hasLength = ({ duration, durationSeconds }: CardDefinition) => Boolean(duration || durationSeconds);
  const takesDuration = (text: string) => text.includes('{duration}');
  for (const card of CARD_DEFS) {
    for (const { en, es, 'zh-CN': zh } of texts(card)) {
      expect([card.id, ...[en, es, zh].map(Boolean)]).toEqual([card.id, true, true, true]);
      expect([es, takesDuration(es)]).toEqual([es, takesDuration(en)]);
      expect([zh, takesDuration(zh)]).toEqual([zh, takesDuration(en)]);
      // A permanent card has none to tell: it would read "for Permanent".
      if (takesDuration(en)) expect(card).toSatisfy(hasLength);
    }
  }
});

test('before the boss, no card promises points at later levels, or help in jackpots', () => {
  // The text for the boss encounter goes before the usual one, as it does the promising there.
  // "Adds 5,000 points per level" would be caught; the chest passes because its infernoDesc says
  // "Adds 5,000 points to your score."
  const promises = CARD_DEFS.filter(({ modes }) => modes?.includes('campaign'))
    .filter(({ id }) => !id.startsWith('jackpot_'))
    .map(({ infernoDesc, desc }) => (infernoDesc ?? desc) as Exclude<LocalizedText, string>)
    .filter(({ en }) => /points .*level|jackpot/i.test(en));
  expect(promises).toEqual([]);
});

test("a creature's description holds its clue in every language", () => {
  const creatures = CARD_DEFS.filter(({ secretHint }) => secretHint);
  // Ziraroz is the one creature without a clue.
  expect(creatures).toHaveLength(9);
  for (const { secretHint, desc } of creatures) {
    for (const language of ['en', 'es', 'zh-CN'] as const) {
      // Compared in lower case, since a clue may open a sentence in one text and stand inside one
      // in the other.
      const [clue, text] = [secretHint, desc].map((field) =>
        (field as Exclude<LocalizedText, string>)[language].toLowerCase(),
      );
      expect(text).toContain(clue);
    }
  }
});

test('skulls and bombs keep their look until the last of their cards is over', () => {
  const looks: string[] = [];
  const { _applyCard, _tickCardDurations: nextLevel } = game({
    _textureRefs: { bombNormal: 'plain bomb', bombPower: 'strong bomb' },
    _applyBombTexture: (texture: string) => looks.push(texture),
    _activateSkullShield: () => looks.push('shield'),
    _expireSkullShield: () => looks.push('no shield'),
  });
  for (const id of ['bomb_power_1', 'bomb_power_5', 'skull_shield_1', 'skull_shield_3']) _applyCard(id);
  // Taking the entries out empties the list, so the checks below see only what the level changes
  // add.
  expect(looks.splice(0)).toEqual(['strong bomb', 'strong bomb', 'shield', 'shield']);
  nextLevel();
  nextLevel();
  expect(looks).toEqual([]);
  nextLevel();
  // Sorted because the order in which the two looks end does not matter.
  expect(looks.sort()).toEqual(['no shield', 'plain bomb']);
});

test('a chest of several levels pays at once and at the level starts that are left', () => {
  const pay = vi.fn();
  const bench = game({ _applyTreasureChestScore: pay });
  bench._applyCard('chest_silver_3');
  // More levels than the card lasts, to show that it stops. It pays once when applied; the first
  // two ticks leave levels over, so two starts pay, and the third tick ends it before its level
  // start.
  for (let level = 0; level < 5; level++) {
    bench._tickCardDurations();
    bench._applyLevelStartCardEffects();
  }
  expect(pay.mock.calls).toEqual([[5000], [5000], [5000]]);
});

test('a rising wall is drawn for the hand and keeps its rows in the inventory', () => {
  const wall = CARD_DEFS.find(({ id }) => id === 'vs_wallup')!;
  const rows = [['brick', 'brick']];
  const kept = wall.inventoryPayload!({
    ...wall,
    versusWallHeight: 7,
    versusWallMaterials: ['brick'],
    versusWallRows: rows,
  });
  // A height of 7 is held to 3, while a card without a drawn wall gets 1 and empty lists, as
  // below.
  expect(kept).toEqual({ versusWallHeight: 3, versusWallMaterials: ['brick'], versusWallRows: rows });
  // The rows are copied one by one, so a later change to the hand's wall does not reach the kept
  // one.
  expect(kept!.versusWallRows![0]).not.toBe(rows[0]);
  expect(wall.inventoryPayload!(wall)).toEqual({
    versusWallHeight: 1,
    versusWallMaterials: [],
    versusWallRows: [],
  });
});

test('the flail hits the boss in its encounter, and a rival elsewhere', () => {
  // This boss never drops below 1, so a hit of 1000 takes 500 to 1 and counts, while the next
  // changes nothing and returns false.
  const boss = { health: 500, damage: (points: number) => (boss.health = Math.max(1, boss.health - points)) };
  const run = { inferno: true };
  const sendFlail = vi.fn(() => false);
  const heal = vi.fn();
  const cards = createRuntimeDeathmatchCardDefs({
    modes: ['deathmatch'],
    heal,
    sendFlail,
    isInferno: () => run.inferno,
    inferno: () => boss,
  });
  const use = (id: string) => cards.find((card) => card.id === id)!.effect!();

  expect([use('card_dm_spiked_flail_common'), boss.health]).toEqual([true, 1]);
  expect(use('card_dm_spiked_flail_common')).toBe(false);
  boss.health = 10000;
  use('card_dm_spiked_flail_common');
  expect(boss.health).toBe(9000);
  // The same cards now go to the rival, because the encounter is asked about at every use.
  run.inferno = false;
  expect(use('card_dm_spiked_flail_rare')).toBe(false);
  expect(sendFlail).toHaveBeenCalledExactlyOnceWith(25);

  use('card_dm_health_very_rare');
  use('card_dm_health_very_rare_plus');
  expect(heal.mock.calls).toEqual([
    [50, false],
    [75, true],
  ]);
});
