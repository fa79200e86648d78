/*
 * Checks the legendary creatures through the assembled runtime: when one is offered, who counts as
 * its owner, how earthquakes raise its chance, and what the notices show. Each test describes a
 * game as changes to one ordinary campaign run, builds a runtime over it and asks the runtime
 * questions. The run stays changeable, so a test can move to another world or end a playtest
 * halfway. Notices and achievements are collected in arrays instead of being shown.
 */
import { expect, test } from 'vitest';
import { createLegendaryRuntime } from '../../app/assemblies/rewards/legendary-runtime';
import {
  LEGENDARY_COLLECTION_CARD_IDS,
  LEGENDARY_HUNTER_CARD_IDS,
} from '../../rules/legendary-collection-ids';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import type { LegendaryReadRecord, LegendaryRuntimeDeps } from './card-effects-types';
import { CARD_MODE_PRESETS } from './card-modes';
import type { CardTablePorts } from './card-table-ports';
import { createLegendaryCreatureCards } from './tables/legendary-creature-cards';

const CREATURES = createLegendaryCreatureCards({ CARD_MODE_PRESETS } as CardTablePorts);
const creature = (name: string) => CREATURES.find(({ id }) => id === `legendary_${name}`)!;

/**
 * A game in which the Ent is offered, so a case needs to name only the facts that it changes.
 * Tests replace the lists on their own copy and don't push into these, which the copies share.
 */
const OFFICIAL = {
  world: 'forest',
  admin: false,
  sub: 'ada' as string | undefined,
  loadedSub: 'ada',
  owned: [] as string[],
  activeCards: [] as LegendaryReadRecord['activeCards'],
  progressEligible: true,
  practice: false,
  versus: false,
  missionsMode: 'duel',
  onlineWorld: null as unknown,
  demo: false,
  trailer: false,
  testingLevelSkip: false,
  playtest: false,
  campaignEditor: false,
};

function legends(changes: Partial<typeof OFFICIAL> = {}) {
  const run = { ...OFFICIAL, ...changes };
  const shown: unknown[][] = [];
  const achievements: string[] = [];
  // Builds the record anew from `run` at each call; that is why assigning to `run.world` or
  // `run.owned` takes effect in a runtime that already exists.
  const read = () =>
    ({
      profileState: { ownedCards: run.owned },
      loadedSub: run.loadedSub,
      activeCards: run.activeCards,
      activeLevelConfig: { globalLevel: 3, worldKey: run.world },
      level: 3,
      user: run.sub ? { sub: run.sub } : null,
      editorMode: { playtest: run.playtest, campaign: run.campaignEditor },
      runMode: { ...run, videoRecording: false },
      trailerCapture: { active: run.trailer },
      campaignSession: { progressEligible: run.progressEligible },
      versusRules: { missionsMode: run.missionsMode },
      worldRunContent: { onlineWorld: run.onlineWorld },
    }) as unknown as LegendaryReadRecord;
  const deps: Partial<LegendaryRuntimeDeps> = {
    read,
    definitions: () => CREATURES,
    collectibleDefs: () =>
      LEGENDARY_COLLECTION_CARD_IDS.map((id) => CREATURES.find((card) => card.id === id)!),
    campaignWorldDef: (world) => WORLD_DEFS.find(({ key }) => key === world) ?? null,
    officialWorldKeys: () => WORLD_DEFS.map(({ key }) => key),
    activeWorldLevelInfo: () => null,
    isLegalCampaignSession: () => run.progressEligible && !run.versus,
    isAdminModeActive: () => run.admin,
    ownedGuide: () => null,
    mysteryAsset: ({ id }) => `${id}?`,
    trophyName: ({ id }) => id.replace('legendary_', ''),
    showFloatingText: (...notice) => void shown.push(notice),
    // Keys come back as text with a placeholder, which shows whether it was filled:
    // `legendary.nearbyChance 2` went through fillText, while `secret.found {chance}` did not.
    translate: (key) => (key === 'legendary.nearby' ? '{creature} near' : `${key} {chance}`),
    locale: () => 'es',
    unlockAchievement: (id) => void achievements.push(id),
  };
  // Each call makes its own runtime, so earthquakes counted in one don't show in another.
  return { run, shown, achievements, ...createLegendaryRuntime(deps as LegendaryRuntimeDeps) };
}

// Each row holds the expected answer, a name for the title and the changed facts. The Ent lives in
// the forest, so `ice` refuses it. The administrator is refused in the campaign but not in the
// campaign editor's playtest, because a preview is accepted before the admin flag is looked at. A
// trailer ends the preview, and the same playtest then counts as staged.
test.each<[boolean, string, Partial<typeof OFFICIAL>]>([
  [true, 'the campaign', {}],
  [true, 'practice', { progressEligible: false, practice: true }],
  [true, 'a match through the campaign', { versus: true, missionsMode: 'campaign' }],
  [true, 'a playtest of the campaign editor', { playtest: true, campaignEditor: true, admin: true }],
  [false, 'a duel', { versus: true }],
  [false, 'a game that counts for nothing', { progressEligible: false }],
  [false, 'a world of the community', { onlineWorld: {} }],
  [false, 'an administrator’s game', { admin: true }],
  [false, 'a playtest of a world editor', { playtest: true }],
  [false, 'the demo', { demo: true }],
  [false, 'a trailer of the editor’s campaign', { playtest: true, campaignEditor: true, trailer: true }],
  [false, 'a level reached by a skip', { testingLevelSkip: true }],
  [false, 'another world', { world: 'ice' }],
  [false, 'the boss encounter', { world: 'inferno' }],
  [false, 'a guest', { sub: undefined }],
  [false, 'a player whose profile isn’t loaded yet', { loadedSub: 'bob' }],
  [false, 'its owner', { owned: ['legendary_ent'] }],
])('is the Ent offered? %s for %s', (offered, _, changes) => {
  expect(legends(changes).canOfferCollectible(creature('ent'))).toBe(offered);
});

test('Ziraroz is won, never offered', () => {
  const { canOfferCollectible, ownsAnyCreature } = legends({
    world: 'inferno',
    owned: ['legendary_ziraroz'],
  });
  expect(canOfferCollectible(creature('ziraroz'))).toBe(false);
  expect(ownsAnyCreature()).toBe(false);
});

test('a capture in the editor’s playtest lasts as long as the test', () => {
  const { run, hasCollectible, ownsAnyCreature, pauseCards } = legends({
    playtest: true,
    campaignEditor: true,
  });
  // An active preview card is enough for ownsAnyCreature, but hasCollectible waits until the card
  // is marked as captured.
  run.activeCards = [{ id: 'legendary_ent', levelsRemaining: 0, editorPreview: true }];
  expect([ownsAnyCreature(), hasCollectible('legendary_ent')]).toEqual([true, false]);
  run.activeCards = [{ ...run.activeCards[0]!, editorPreviewCaptured: true }];
  expect(hasCollectible('legendary_ent')).toBe(true);
  expect(pauseCards()).toEqual([creature('ent')]);
  // The captured card stays in `activeCards`; ending the playtest alone takes the creature away.
  run.playtest = false;
  expect(hasCollectible('legendary_ent')).toBe(false);
});

test('the pause menu and the editor know the creatures of a world', () => {
  // Owned in another order than the collection's, to show that the menu sorts them: Minotaur
  // before Ent. The Yeti lives in another world and must drop out.
  const owned = ['legendary_ent', 'legendary_minotaur', 'legendary_yeti'];
  const both = ['legendary_minotaur', 'legendary_ent'];
  expect(
    legends({ owned })
      .pauseCards()
      .map(({ id }) => id),
  ).toEqual(both);
  expect(legends({ owned, versus: true }).pauseCards()).toEqual([]);
  expect(legends({ campaignEditor: true }).editorCampaignCardIds('forest')).toEqual(both);
  expect(legends({ campaignEditor: true }).editorCampaignCardIds('mine')).toEqual([]);
  expect(legends().editorCampaignCardIds('forest')).toEqual([]);
});

test('the hunter’s achievement asks for the nine creatures of the worlds', () => {
  const { achievements, unlockHunter } = legends();
  // With Ziraroz added these are nine ids again, but one hunted creature is missing, so the count
  // alone must not be enough.
  const eight = LEGENDARY_HUNTER_CARD_IDS.slice(1);
  expect(unlockHunter([...eight, 'legendary_ziraroz'])).toBe(false);
  // Each of the nine ids has unlocked something even though the answer was false. Emptying the
  // list here lets the next count start at zero: nine again and LEGENDARY_HUNTER make ten.
  expect(achievements.splice(0)).toHaveLength(9);
  expect(unlockHunter(LEGENDARY_HUNTER_CARD_IDS)).toBe(true);
  expect(achievements).toHaveLength(10);
  expect(achievements).toContain('LEGENDARY_HUNTER');
});

test('earthquakes draw the creatures of their world near', () => {
  const { run, shown, recordEarthquake, offerChance, formatChance, resonance, missingCollectibles } =
    legends();
  const chances = () => [offerChance(creature('ent'), true), offerChance(creature('minotaur'), true)];
  expect(chances()).toEqual([0.005, 0.01]);
  expect(recordEarthquake()).toBe(true);
  // One earthquake adds 0.01 to each base: 0.005 becomes 0.015 and the Minotaur's 0.01 becomes
  // 0.02. The notice names the Minotaur and its 2 percent, while formatChance without an argument
  // starts from the common base and gives 1,5.
  expect(chances()).toEqual([0.015, 0.02]);
  expect(formatChance()).toBe('1,5');
  expect(shown).toEqual([
    [
      'MINOTAUR near',
      0,
      4.2,
      'legendary-resonance',
      260,
      1700,
      {
        reward: 'legendary.nearbyChance 2',
        pickup: { src: 'legendary_minotaur?', stationary: true, playSound: false },
      },
    ],
  ]);

  // Steps of 0, -4 and NaN count as one each and 2.9 as two, which makes five; with the earthquake
  // before them, six.
  for (const steps of [0, -4, Number.NaN, 2.9]) recordEarthquake(steps);
  expect(resonance.earthquakes()).toBe(6);
  // The count stops at 20, and 0.005 + 0.2 is cut to 0.2. Without the resonance flag the base
  // chance stays as it was.
  recordEarthquake(99);
  expect(chances()).toEqual([0.2, 0.2]);
  expect(offerChance(creature('ent'))).toBe(0.005);

  // The first earthquake in another world drops the forest's count and begins again at one.
  run.world = 'ice';
  recordEarthquake();
  expect([resonance.worldKey(), resonance.earthquakes()]).toEqual(['ice', 1]);
  run.owned = ['legendary_yeti'];
  expect(missingCollectibles()).toEqual([]);
  expect(recordEarthquake()).toBe(false);
  expect(legends({ versus: true }).recordEarthquake()).toBe(false);
  expect(legends({ loadedSub: 'bob' }).recordEarthquake()).toBe(false);
});

test('a creature that is tried second keeps its own chance', () => {
  const { conditionalChance } = legends();
  // The second creature is tried in 0.99 of the cases, so 0.005 / 0.99 there comes to 0.005
  // overall. A prior of 1 leaves no case to try, and a prior below 0 counts as 0.
  expect(conditionalChance(0.005, 0.01)).toBeCloseTo(0.005 / 0.99);
  expect(conditionalChance(0.2, 0.2)).toBeCloseTo(0.25);
  expect([conditionalChance(0.2, 1), conditionalChance(-1, 0.2), conditionalChance(0.2, -3)]).toEqual([
    0, 0, 0.2,
  ]);
});

test('the resonance goes through a saved game', () => {
  const { recordEarthquake, resonance, resonanceLevelKey } = legends();
  recordEarthquake(2);
  resonance.setRolledLevelKey(resonanceLevelKey());
  // Goes through JSON as a stored game would, so a value that JSON can't carry would be lost here.
  const saved = JSON.parse(JSON.stringify(resonance.snapshot()));
  const { resonance: resumed } = legends();
  resumed.restore(saved);
  expect([resumed.worldKey(), resumed.earthquakes(), resumed.rolledLevelKey()]).toEqual([
    'forest',
    2,
    'forest:3',
  ]);
  // Stored counts are brought into the range from 0 to 20: too many are cut, negative or
  // unreadable ones become 0, and fractions are dropped.
  for (const [count, restored] of [
    [35, 20],
    [-3, 0],
    ['abc', 0],
    [2.7, 2],
  ]) {
    resumed.restore({ legendaryResonanceEarthquakes: count });
    expect(resumed.earthquakes()).toBe(restored);
  }
  resumed.restore(null);
  expect(resumed.snapshot()).toEqual(legends().resonance.snapshot());
});

test('a found secret shows the outline of who lives there', () => {
  const picture = (src: string) => ({ pickup: { src, stationary: true, playSound: false } });
  for (const [world, height, details] of [
    ['forest', 4.2, picture('legendary_minotaur?')],
    ['meadow', 1.8, {}],
  ] as const) {
    // The Minotaur is owned and still shown, since this picture is chosen from all creatures of
    // the world and not from the missing ones. The meadow yields no picture, so its text stands
    // lower and has no pickup.
    const { notices, shown } = legends({ world, owned: ['legendary_minotaur'] });
    notices.secretFound();
    expect(shown).toEqual([['secret.found {chance}', 0, height, 'secret-found', 0, 2200, details]]);
  }
});
