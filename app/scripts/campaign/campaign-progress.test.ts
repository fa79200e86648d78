/*
 * Checks how far a player may go in the campaign and which worlds the map shows, using the real
 * world and level tables. Each test builds its own page through campaign(), changes the shared
 * state or session object, and then asks the progress or journey methods again. The device's
 * record sits in a store double, so a test can compare what is written with what the methods
 * answer. The expected numbers rest on eight worlds of eight levels, unless a test supplies other
 * data.
 */
import { describe, expect, it, vi } from 'vitest';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import type { LevelProgressEntry } from '../rules/profile-progress';
import { LEVEL_CONFIGS, LEVELS_PER_WORLD } from '../rules/worlds/level-configs';
import { WORLD_DEFS } from '../rules/worlds/world-defs';
import type { CampaignData, LevelEntry } from './campaign-data-types';
import { createCampaignRuntimeProgressDomain } from './campaign-runtime-progress-domain';
import { createCampaignSessionState } from './campaign-session-state';
import { createStoreDouble } from './store.fixture';

const KEY = 'progress';
const levels = (count: number): LevelEntry[] => Array.from({ length: count }, (_, id) => ({ id }));
const summary = (maxCompletedGlobalLevel: number, maxUnlockedGlobalLevel: number) => ({
  maxCompletedGlobalLevel,
  maxUnlockedGlobalLevel,
});
/**
 * The extra fields are spread last and so win over the defaults: done(30, { globalLevel: 14 }) is
 * an entry for level 14, not 30.
 */
const done = (globalLevel: number, more: LevelProgressEntry = {}): LevelProgressEntry => ({
  type: 'campaign',
  globalLevel,
  unlockedAt: 9,
  timesCompleted: 1,
  ...more,
});

/**
 * Leaving out the profile makes a guest. An empty list is a signed-in player who has done nothing,
 * and 'not loaded' is one who is signed in but has no profile state yet.
 */
interface Player {
  stored?: ReturnType<typeof summary>;
  /** Of a signed-in player. */
  profile?: LevelProgressEntry[] | 'not loaded';
}

function campaign({ stored, profile }: Player = {}) {
  const { store, read } = createStoreDouble(stored && { [KEY]: stored });
  const screen = { classList: { toggle: vi.fn(), remove: vi.fn() } };
  const route = {} as HTMLElement;
  // The callbacks below read these fields at every call, so a test can sign the player out or
  // start a community campaign halfway through.
  const state = {
    data: null as CampaignData | null,
    community: null as OnlineWorldRun | null,
    legal: true,
    admin: false,
    ownsZiraroz: false,
    signedIn: profile !== undefined,
  };
  const session = createCampaignSessionState();
  const renderMap = vi.fn();
  const domain = createCampaignRuntimeProgressDomain({
    worldDefs: WORLD_DEFS,
    levelsPerWorld: LEVELS_PER_WORLD,
    levelConfigs: () => LEVEL_CONFIGS,
    progressKey: KEY,
    storage: store,
    campaignData: () => state.data,
    communityCampaign: () => state.community,
    getCampaignWorldDef: ({ key }) => WORLD_DEFS.find((world) => world.key === key),
    localizedContentText: (text) => (text as { en?: string })?.en ?? (typeof text === 'string' ? text : ''),
    localizedWorldText: ({ key }) => `the ${key}`,
    // Spreading the list gives the keys 0, 1 and so on, so an entry's level has to come from its
    // globalLevel and not from its key.
    profileState: () => (Array.isArray(profile) ? { progress: { levels: { ...profile } as never } } : null),
    isSignedIn: () => state.signedIn,
    playerId: () => (state.signedIn ? 'ana' : undefined),
    canUseUnlockPreview: () => state.admin,
    isLegalProgressSession: () => state.legal,
    session,
    document: { querySelector: () => route, getElementById: () => screen } as never,
    ownsZiraroz: () => state.ownsZiraroz,
    // The offset is returned only for the very element that querySelector hands out. Seeing -120
    // in renderMap therefore proves that the right route was frozen.
    freezeRoute: (frozen) => (frozen === route ? -120 : undefined),
    renderMap,
  });
  return { ...domain, state, session, renderMap, screen, store, stored: () => read(KEY) };
}

describe('progress', () => {
  it('outlasts a full store, and is written when there is room again', () => {
    const { progress, store, stored } = campaign();
    // Reading still works while every write throws, as with a store that has run out of room.
    const full = vi.spyOn(store, 'setItem').mockImplementation(() => {
      throw new Error('The store is full');
    });
    for (let level = 1; level <= 5; level++) progress.markCompleted(level);
    // Level 5 is done, so 6 is open, although nothing has reached the store. The progress is held
    // in memory as unwritten.
    expect([progress.maxUnlockedGlobalLevel(), stored()]).toEqual([6, null]);
    full.mockRestore();
    // Asking for the highest level is what offers the unwritten record again. The list is
    // evaluated from left to right, so stored() already sees the result of that write.
    expect([progress.maxUnlockedGlobalLevel(), stored()]).toEqual([6, summary(5, 6)]);
  });

  // A record of 5 completed and 3 opened gives 6, as the level after the last completed one is
  // open too. The winner's 65 is cut to the 64 levels there are. The entry for level 14 was opened
  // but never completed, so it opens 14 itself and not 15.
  it.each<[string, Player, number]>([
    ['a new guest', {}, 1],
    ['a guest who has completed more than was opened', { stored: summary(5, 3) }, 6],
    ['a signed-in player, whatever the device says', { stored: summary(40, 41), profile: [] }, 1],
    ['a player whose profile has not come yet', { stored: summary(4, 5), profile: 'not loaded' }, 5],
    ['a player', { profile: [done(12), done(30, { timesCompleted: 0, globalLevel: 14 })] }, 14],
    ['a player who has practised', { profile: [done(2), done(9, { mode: 'practice_campaign' })] }, 3],
    ['a winner', { stored: summary(64, 65) }, 64],
  ])('opens the levels of %s', (_, player, highest) => {
    expect(campaign(player).progress.maxUnlockedGlobalLevel()).toBe(highest);
  });

  it('writes what is new, and only for a game that counts', () => {
    const { progress, state, stored } = campaign({ stored: summary(3, 4) });
    // Two separate conditions block recording: a session that doesn't count, and a community
    // campaign even when the session does. Each is tried alone, and the record must stay at 3 and
    // 4.
    state.legal = false;
    progress.markCompleted(8);
    progress.markReached(8);
    state.legal = true;
    state.community = { data: null };
    progress.markCompleted(8);
    expect(stored()).toEqual(summary(3, 4));
    state.community = null;
    // Level 2 lies below the open level 4 and changes nothing. Reaching 6 raises only the opened
    // level, and the completed one stays at 3.
    progress.markReached(2);
    progress.markReached(6);
    expect(stored()).toEqual(summary(3, 6));
    progress.markCompleted(8);
    // Level 5 is below the 8 already completed, so the record doesn't go back.
    progress.markCompleted(5);
    expect(stored()).toEqual(summary(8, 9));
  });

  it('keeps a signed-in player’s levels on the device, also when the profile has them first', () => {
    const { progress, state } = campaign({ stored: summary(3, 4), profile: [done(8)] });
    // The profile already says 8, but the device says 3. The lower of the two decides what is
    // known, so 8 still counts as new here and is written.
    progress.markCompleted(8);
    state.signedIn = false;
    expect(progress.maxUnlockedGlobalLevel()).toBe(9);
  });

  it('takes nothing from the guest of a device on which a beginner signs in', () => {
    const { progress, stored } = campaign({ stored: summary(40, 41), profile: [] });
    // Both calls do get as far as writing, since 1 and 2 are new to this beginner. The store keeps
    // the higher value of each number, so 40 and 41 remain.
    progress.markCompleted(1);
    progress.markReached(2);
    expect(stored()).toEqual(summary(40, 41));
  });
});

describe('the map', () => {
  it('has all eight worlds, with what the data says of them', () => {
    const { progress, state } = campaign();
    // The list is out of order, has a world the game doesn't know and names the forest twice. The
    // result follows the game's own order, leaves out the moon and takes the first forest. Worlds
    // without data get 8 levels.
    state.data = {
      worlds: [
        { key: 'ice', id: 'w-ice', name: 'Hielo', levels: levels(6) },
        { key: 'moon', levels: levels(50) },
        { key: 'forest', name: { en: 'Old Woods' }, accent: '#123456', levels: levels(10) },
        { key: 'forest', name: { en: 'Again' }, levels: levels(3) },
      ],
    };
    const worlds = progress.getMapWorlds();
    expect(worlds.map(({ id, levelCount }) => [id, levelCount])).toEqual([
      [1, 10],
      [2, 8],
      [3, 6],
      [4, 8],
      [5, 8],
      [6, 8],
      [7, 8],
      [8, 8],
    ]);
    expect(worlds[0]).toMatchObject({ name: 'Old Woods', accent: '#123456', assetKey: 'forest' });
    expect(worlds[2]).toMatchObject({ id: 3, name: 'the ice' });
    // 10 + 8 + 6 and five times 8 make 64, because the forest's two extra levels make up for the
    // two the ice lacks.
    expect(progress.totalLevels()).toBe(64);
    // The forest takes levels 1 to 10 here, so the second world begins at 11 and its eight levels
    // end at 18.
    expect(progress.worldForGlobalLevel(18)).toMatchObject({ world: { id: 2 }, start: 11, end: 18 });
    // Zero is treated as level 1, while 65 lies beyond the last level and falls back to the first
    // world.
    expect(progress.worldForGlobalLevel(0)).toMatchObject({ world: { id: 1 }, start: 1 });
    expect(progress.worldForGlobalLevel(65)).toMatchObject({ world: { id: 1 }, start: 1, end: 10 });
    // No world has the id 9, so all 64 levels are counted and the start is one past them.
    expect(progress.worldStartGlobalLevel(worlds, 9)).toBe(65);
  });

  it('has the worlds of a community campaign in its place, and nothing done in them', () => {
    const { progress, journey, state, session } = campaign({ stored: summary(7, 8) });
    state.community = { data: { worlds: [{ id: 'a', name: { en: 'Reef' }, levels: levels(3) }] } };
    session.selectedGlobalLevel = 3;
    expect(journey.worlds()).toMatchObject([{ id: 1, name: 'Reef', isCommunity: true, levelCount: 3 }]);
    // The device's 7 and 8 belong to the official campaign and must not open levels in this one.
    expect(progress.read()).toEqual(summary(0, 1));
    expect(journey.worldForLevel(4).world?.id).toBe(1);
  });

  it('shows the boss world once it is within reach', () => {
    // The map has eight ordinary worlds, so a ninth can only be that of the boss.
    const shown = (prepare: (page: ReturnType<typeof campaign>) => void, player?: Player) => {
      const page = campaign(player);
      prepare(page);
      return page.journey.worlds().length === 9;
    };
    // In practice the selected level doesn't bring the boss closer, though 60 would be far enough
    // otherwise. Only the completion of all 64 levels does.
    const practise = ({ session }: ReturnType<typeof campaign>) => {
      session.worldMode = 'practice';
      session.selectedGlobalLevel = 60;
    };
    expect(shown(({ session }) => (session.selectedGlobalLevel = 56))).toBe(false);
    // Level 57 is the first of the eighth world, after seven worlds of eight levels.
    expect(shown(({ session }) => (session.selectedGlobalLevel = 57))).toBe(true);
    expect(shown(practise, { stored: summary(63, 64) })).toBe(false);
    expect(shown(practise, { stored: summary(64, 65) })).toBe(true);
    const win = ({ session }: ReturnType<typeof campaign>) => (session.infernoUnlockPending = true);
    expect(shown(win)).toBe(true);
    // Who won as a guest and signs in then has other levels, too.
    expect(shown(win, { profile: [] })).toBe(false);
    expect(shown(({ state }) => (state.ownsZiraroz = true))).toBe(true);
    // The boss level can be looked up even when the map doesn't show its world. The plain progress
    // lookup answers the first world for 65.
    expect(campaign().journey.worldForLevel(65)).toMatchObject({
      world: { id: 9, finalEncounter: true },
      start: 65,
    });
  });

  it('opens everything to an administrator for as long as the preview is on', () => {
    const { progress, journey, state, session, renderMap, screen } = campaign();
    expect(journey.toggleUnlockAllPreview()).toBe(false);
    state.admin = true;
    session.selectedWorldId = 3;
    expect(journey.toggleUnlockAllPreview()).toBe(true);
    // The third world starts at 17, after two worlds of eight levels.
    expect(session).toMatchObject({ practiceSelectedGlobalLevel: 17, practiceSelectionKind: 'level' });
    // The boss adds a world to the map but no level to the count, so the highest open level stays
    // 64.
    expect([journey.worlds().length, progress.maxUnlockedGlobalLevel()]).toEqual([9, 64]);
    session.selectedWorldId = 9;
    journey.toggleUnlockAllPreview();
    // Switching the preview off takes the boss world away again, so a selection on it has to move
    // to the last world that is left.
    expect(session.selectedWorldId).toBe(8);
    // Two calls and not three: the attempt without administrator rights must leave the screen
    // alone.
    expect(screen.classList.toggle.mock.calls.map(([, on]) => on)).toEqual([true, false]);
    expect(renderMap).toHaveBeenLastCalledWith({ preserveRouteX: -120 });
  });
});
