/*
 * Checks the two kinds of campaign reward: the classic mode that the first world unlocks, and the
 * legendary creatures that are collected. The classic tests share player(), whose state object
 * stands for the current player and may change between calls, while its store double shows what
 * was kept for whom. The legendary test builds its session with a few made-up cards.
 */
import { expect, it, vi } from 'vitest';
import type { CardDefinition } from '../game/cards/types';
import type { SpecialIntroSession } from '../game/launch/hints/special-intro-session';
import { createStagePage } from '../game/stage/stage-page.fixture';
import { LEGENDARY_COLLECTION_CARD_IDS } from '../rules/legendary-collection-ids';
import { createClassicUnlock } from './classic-unlock';
import { createLegendaryCollectionSession } from './legendary-collection-session';
import { createStoreDouble } from './store.fixture';

/**
 * Unknown keys come back as they are, so an expected text that is a key shows which one was asked
 * for. The one real text has a placeholder, which makes the replacement visible.
 */
const t = (key: string) => (key === 'legendary.findInWorld' ? 'Find it in {world}' : key);

function player() {
  const { store, entries, read } = createStoreDouble();
  const state = { id: undefined as string | undefined, completed: 0, cards: [] as string[], legal: true };
  const { body, find } = createStagePage('<div id="overlay"><div id="card"></div></div>');
  const card = Object.assign(find('#card'), { focus: vi.fn() });
  const overlay = body.children[0]!;
  const dialog = {
    active: false,
    // Every call returns the same overlay and card, and the tests follow the dialog through its
    // own fields.
    ensureView: () => ({ overlay, card, fresh: true }),
  } as unknown as SpecialIntroSession;
  const syncMenuLayout = vi.fn();
  const unlock = createClassicUnlock({
    storage: store,
    playerId: () => state.id,
    profileCards: () => state.cards,
    readCampaignProgress: () => ({ maxCompletedGlobalLevel: state.completed, maxUnlockedGlobalLevel: 1 }),
    firstWorldLength: () => 8,
    isLegalProgressSession: () => state.legal,
    syncMenuLayout,
    hintDialog: () => dialog,
    now: () => 1000,
    playSound() {},
    t,
    escHtml: (text) => text,
  });
  return { unlock, state, dialog, entries, read, syncMenuLayout };
}

it('unlocks the classic mode for good with the first world', () => {
  const { unlock, state, read, syncMenuLayout } = player();
  // The first world has 8 levels, so 7 is one short. Level 8 doesn't count either while the
  // session isn't legal, and only the third call earns the unlock.
  unlock.markCompleted(7);
  state.legal = false;
  unlock.markCompleted(8);
  expect([unlock.isUnlocked(), unlock.ownedCards(['a'])]).toEqual([false, ['a']]);
  state.legal = true;
  unlock.markCompleted(8);
  expect(read('qv_classic_unlock:guest')).toEqual({ earned: true });
  expect(syncMenuLayout).toHaveBeenCalledOnce();
  const cards = unlock.ownedCards(['a']);
  // Asking again with the extended list must not add the card a second time.
  expect([cards, unlock.ownedCards(cards)]).toEqual([['a', 'card_unlock_classic'], cards]);
  // The unlock is stored under the player's id, so what the guest earned doesn't carry over to
  // ana.
  state.id = 'ana';
  expect(unlock.isUnlocked()).toBe(false);
  // Campaign progress through the whole first world is enough for a reward, without a call to
  // markCompleted.
  state.completed = 8;
  expect(unlock.hasPendingReward()).toBe(true);
});

it('shows the reward once to whom it belongs, and goes on when it is put away', () => {
  const { unlock, state, dialog, entries, read } = player();
  const goOn = vi.fn();
  state.completed = 9;
  dialog.active = true;
  // A dialog that is already open must not be replaced, and the reward stays due for a later try.
  expect(unlock.showReward(goOn)).toBe(false);
  dialog.active = false;
  expect(unlock.showReward(goOn)).toBe(true);
  // The clock stands at 1000, so the dialog can't be closed for the first 700 milliseconds.
  expect(dialog).toMatchObject({
    active: true,
    continueOnAnyKey: true,
    canCloseAt: 1700,
    resumeRunning: false,
  });
  // Showing the reward writes nothing. It is noted as seen only once the dialog closes.
  expect(entries.size).toBe(0);
  // The player changes while the dialog is open. The note must still go to the guest, to whom it
  // was shown, and ana's own reward remains due.
  state.id = 'ana';
  dialog.active = false;
  dialog.afterClose?.();
  expect(read('qv_classic_unlock:guest')).toEqual({ earned: true, notified: true });
  expect(goOn).toHaveBeenCalledOnce();
  expect(unlock.hasPendingReward()).toBe(true);
  state.id = undefined;
  expect(unlock.showReward(goOn)).toBe(false);
});

it('collects the legendary creatures in their order, and tells where the others hide', () => {
  const creature = (id: string, more: Partial<CardDefinition> = {}) =>
    ({ id, label: `the ${id}`, collectible: true, asset: `cards/${id}.JPG`, ...more }) as CardDefinition;
  const yeti = creature('legendary_yeti', { worldKey: 'ice' });
  const boss = creature('legendary_ziraroz', { victoryOnly: true });
  const state = { language: 'zh-CN', admin: false, cards: ['legendary_yeti'] };
  const trophies = createLegendaryCollectionSession({
    collectionIds: LEGENDARY_COLLECTION_CARD_IDS,
    // The boss comes first here but last in the result, so the order is that of the collection
    // ids. The speed card is no legendary creature, and the ent is marked as not collectible.
    cardDefs: () => [boss, creature('speed'), yeti, creature('legendary_ent', { collectible: false })],
    playerId: () => undefined,
    isAdminModeActive: () => state.admin,
    ownedProfileCards: () => state.cards,
    language: () => state.language,
    cardText: (text) => text as string,
    t: (key) => (key === 'world.ice.name' ? 'Frozen World' : t(key)),
  });
  expect(trophies.collectibleDefs()).toEqual([yeti, boss]);
  // The yeti has a name of its own in Chinese, while a card without one falls back to its label.
  expect([trophies.trophyName(yeti), trophies.trophyName(creature('x'))]).toEqual(['雪人', 'the x']);
  // The suffix goes before the extension, whose capitals are kept.
  expect(trophies.mysteryAsset(yeti)).toBe('cards/legendary_yeti_mystery.JPG');
  // The boss has a hint of its own because it is won and not found in a world. The moon has no
  // translated name, so its bare key fills the placeholder.
  expect([yeti, boss, creature('x', { worldKey: 'moon' })].map(trophies.findInWorldHint)).toEqual([
    'Find it in Frozen World',
    'legendary.zirarozHint',
    'Find it in moon',
  ]);
  // Without administrator mode the preview has no effect, but the request is remembered and shows
  // as soon as the mode is on. The mode alone isn't enough, as the count drops to 1 again once the
  // preview is cleared.
  trophies.activateAllAdminPreview();
  expect(trophies.ownedCards().size).toBe(1);
  state.admin = true;
  expect(trophies.ownedCards().size).toBe(10);
  trophies.clearAdminPreview();
  expect(trophies.ownedCards().size).toBe(1);
});
