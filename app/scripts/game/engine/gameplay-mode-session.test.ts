/*
 * Pins down how the flags of a game become its reported mode, its statistics category and the
 * decision to remember hints, and when friends see the player as playing. Each test overrides a
 * few flags of a plain campaign game and asks a fresh session.
 */
import { expect, test } from 'vitest';
import { createGameplayModeSession, type GameplayModeSnapshot } from './gameplay-mode-session';

const CAMPAIGN: GameplayModeSnapshot = {
  versus: false,
  coop: false,
  survival: false,
  demo: false,
  editorPlay: false,
  practice: false,
  onlineWorld: false,
  trailer: false,
  recording: false,
  admin: false,
};

function setup(game: Partial<GameplayModeSnapshot>, syncSocialSession: () => unknown = () => {}) {
  return createGameplayModeSession({ read: () => ({ ...CAMPAIGN, ...game }), syncSocialSession });
}

// Columns: flags, mode, category, whether hints are remembered. The two names follow different
// orders: co-op with survival is mode `coop` but category `survival`, and a versus demo keeps its
// mode while the demo flag removes its category.
test.each<[Partial<GameplayModeSnapshot>, string | null, string | null, boolean]>([
  [{}, 'campaign', 'campaign', true],
  [{ onlineWorld: true }, 'community', 'community', true],
  [{ practice: true }, 'practice_campaign', 'campaign', true],
  [{ practice: true, onlineWorld: true }, 'practice_community', 'community', true],
  [{ survival: true }, 'survival', 'survival', true],
  [{ coop: true }, 'coop', 'coop', false],
  [{ coop: true, survival: true }, 'coop', 'survival', false],
  [{ versus: true }, 'versus', 'versusDuel', false],
  [{ versus: true, versusMissionsMode: 'deathmatch' }, 'versus', 'versusDeathmatch', false],
  [{ versus: true, versusMissionsMode: 'campaign' }, 'versus', 'versusCampaign', false],
  [{ versus: true, demo: true }, 'versus', null, false],
  [{ editorPlay: true }, null, null, false],
  [{ demo: true }, null, null, false],
  [{ admin: true }, 'campaign', null, true],
  [{ recording: true }, 'campaign', null, true],
])('%o', (game, mode, category, remembersHints) => {
  const session = setup(game);
  expect(session.mode()).toBe(mode);
  expect(session.statsCategory()).toBe(category);
  expect(session.shouldPersistHelperSeen()).toBe(remembersHints);
});

// One lobby call throws at once, the other rejects later; neither may escape.
test.each([
  () => {
    throw new Error('offline');
  },
  () => Promise.reject(new Error('offline')),
])('presence is told once, and its failure stays away from the game', async (offline) => {
  let told = 0;
  const session = setup({}, () => {
    told++;
    return offline();
  });
  session.setSocialGameplay(true);
  // 1 counts as true, so nothing changes and the lobby isn't told again.
  session.setSocialGameplay(1);
  await Promise.resolve();
  expect(told).toBe(1);
  expect(session.activity()).toBe('playing');
  session.release();
  expect(session.activity()).toBe('available');
  // Releasing resets the activity without another call to the lobby.
  expect(told).toBe(1);
});

test('a playtest keeps the player available', () => {
  const session = setup({ editorPlay: true });
  session.setSocialGameplay(true);
  expect(session.activity()).toBe('available');
});
