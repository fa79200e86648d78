/*
 * Runs the campaign data assembly over ports made of plain objects and checks what it does to the
 * rest of the game. game() builds both and gives them back with way, the log to which many of the
 * ports write. A test changes stored or state, calls the assembly and reads the log, so the order
 * of the calls is checked too. CAMPAIGN reaches the assembly through fetch alone, so a test that
 * needs its levels awaits loadCampaignData first.
 */
import { expect, it, vi } from 'vitest';
import type { CampaignData } from '../../../campaign/campaign-data-types';
import type { CampaignRuntimeParts } from '../../../campaign/campaign-runtime-parts';
import { createStoreDouble } from '../../../campaign/store.fixture';
import type { PlacedLevelConfig } from '../../../game/launch/level-configuration';
import type { ActiveLevelConfig } from '../../../game/launch/types';
import { LEVEL_CONFIGS, LEVELS_PER_WORLD } from '../../../rules/worlds/level-configs';
import type { CampaignDataAssemblyPorts } from '../../ports/campaign-data';
import { createCampaignDataAssembly } from './campaign-data-assembly';

const nothing = () => {};

/**
 * Counted through both worlds, a is level 1, b is level 2 and c is level 3, as in
 * _runProgress.level. Neither b nor c has a title, which shows the name a level gets without one.
 */
const CAMPAIGN: CampaignData = {
  worlds: [
    { id: 1, key: 'forest', levels: [{ id: 'a', cols: 6, title: 'Two by Two', fallMs: 300 }, { id: 'b' }] },
    { id: 2, key: 'desert', levels: [{ id: 'c' }] },
  ],
};

/** The assembly in a game whose backend has the campaign. `way` holds what it did to the others, in order. */
function game() {
  const way: string[] = [];
  // Logs the name and the plain values of a call, so applyBiome with a 1 becomes 'biome 1'.
  // Objects and null are dropped, as typeof gives 'object' for both.
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void way.push([name, ...values.filter((value) => typeof value !== 'object')].join(' '));
  const runMode = {
    versus: false,
    coop: false,
    inferno: false,
    survival: false,
    practice: false,
    demo: false,
  };
  // An image that is complete but has naturalWidth 0 is one the browser has failed to load.
  // Setting src logs the address, so a retry is seen as 'load failed.png'.
  const picture = (name: string, naturalWidth: number) => ({
    complete: true,
    naturalWidth,
    getAttribute: () => name,
    set src(address: string) {
      note('load')(address);
    },
  });
  // The ports read these at each call, so a test can turn on admin mode or move the route after
  // the assembly is built.
  const state = { admin: false, canonicalLevel: 1, backend: CAMPAIGN };
  const stored = {
    window: new EventTarget(),
    document: Object.assign(new EventTarget(), {
      getElementById: () => null,
      querySelectorAll: () => [picture('play.png', 128), picture('failed.png', 0)],
    }),
    navigator: { onLine: true },
    persistentStore: createStoreDouble().store,
    // The answer goes through JSON text, so the assembly gets a copy equal to CAMPAIGN and not the
    // same object; hence toEqual in the tests.
    fetch: async () => {
      const text = JSON.stringify({ found: true, data: state.backend });
      return { ok: true, text: async () => text, json: async () => JSON.parse(text) };
    },
    startTimeout: () => 1,
    cancelTimeout: nothing,
    LEVELS_PER_WORLD,
    LEVEL_CONFIGS,
    LEVEL_HINT_MAX_LENGTH: 64,
    DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT: 10,
    _identity: {} as { googleUser?: { sub: string } },
    _profileStateSession: { state: { progress: 'saved' }, loadedSub: 'ana' },
    _runMode: runMode,
    _runProgress: { level: 1, activeLevelConfig: {} as ActiveLevelConfig, score: 0, adminUsed: false },
    _editorMode: { campaign: false, playtest: false, playContext: null },
    _editorDocument: {},
    _campaignSession: { progressEligible: false },
    _trailerCapture: { active: false },
    _botRunnerMode: false,
    _versusRules: { missionsMode: 'campaign', timeMinutes: 0 },
    _versusWorldShift: { canonicalLevel: () => state.canonicalLevel },
    _boardDimensions: { cols: 8 },
    _boardLevelState: { lastPlacedCol: 4 },
    _gameplayTiming: { dropMs: 0, timeLeftMs: 0 },
    _boardArrival: { finish: note('arrived') },
    _isAdminModeActive: () => state.admin,
    _isDeathmatchMode: () => false,
    _steamAchievement: note('award'),
    _syncEditorAccessUi: note('editor'),
    _updateVersusModeBtn: note('versus'),
    // Fails after it has logged. 'account' is still expected after 'scores', so a refused sync
    // mustn't stop the rest.
    _syncPendingHighscores: async () => {
      note('scores')();
      throw new Error('refused');
    },
    _validateVersusOnlineSession: note('account'),
    _normalizeLevelSecret: () => null,
    _gridHasFixedObstacleType: () => false,
    campaignTotalLevels: () => 3,
    getCampaignMapWorlds: () => [{ id: 1 }, { id: 2 }],
    clampSpecialSpawnChancePercent: (value: number) => value,
    localizedContentText: (text: unknown) => (typeof text === 'string' ? text : ''),
    localizedWorldText: ({ key }: { key: string }) => key,
    t: (key: string) => key,
    buildGridVisuals: note('grid'),
    onResize: note('resize'),
    clearCurrent: nothing,
    resetGrid: note('reset'),
    placeFixedBricksForLevel: note('bricks'),
    _resolveInitialBlockGravity: nothing,
    _updateGearIndicators: nothing,
    applyBiome: note('biome'),
    _pauseSessionController: { versusPauseOpen: false, refill: note('side menu') },
  };
  const sync = vi.fn();
  const parts: CampaignRuntimeParts = {
    createCampaignEndgameStats: () => ({ levelStarted: note('started') }) as never,
    // The factor makes the input traceable: the 210 expected of the boss level means that a
    // percent of 30 came in.
    infernoFallMs: (percent) => percent * 7,
    infernoLevelConfiguration: (base, globalLevel, fallMs, { id }) =>
      ({ ...base, globalLevel, fallMs, world: id, boardCols: 8 }) as ActiveLevelConfig & PlacedLevelConfig,
    getAchievementRuntime: () => ({ syncCampaignProgress: sync }),
    renderMenuNetworkAvailability: (_, online) => note('menu')(online),
    renderMainDataRefresh() {
      throw new Error('The menu is gone');
    },
    readAuthWriteQueue: () => [],
  };
  const assembly = createCampaignDataAssembly(stored as unknown as CampaignDataAssemblyPorts, parts);
  return { ...assembly, stored, state, way, sync };
}

it('puts the present level in force once the last board has settled', async () => {
  const { stored, way, ...campaign } = game();
  await campaign.loadCampaignData({ useCache: true });
  campaign.applyLevelConfig({ resetBoard: true });
  expect(stored._runProgress.activeLevelConfig).toMatchObject({
    levelTitle: 'Two by Two',
    worldKey: 'forest',
  });
  expect([stored._boardDimensions.cols, stored._gameplayTiming.dropMs]).toEqual([6, 300]);
  // The arrival of the previous board is finished before the grid is built anew, and the bricks
  // are laid after the reset.
  expect(way).toEqual(['arrived', 'grid', 'resize', 'reset', 'bricks', 'biome 1', 'started 1']);

  way.length = 0;
  stored._runMode.practice = true;
  stored._runProgress.level = 3;
  stored._pauseSessionController.versusPauseOpen = true;
  // Without resetBoard there is no 'reset' and no 'bricks'. Level 3 is the first of world 2, hence
  // the id 2.1, and without a title its name is the translated key and 1. Practice logs no
  // 'started'.
  campaign.applyLevelConfig();
  expect(stored._runProgress.activeLevelConfig).toMatchObject({
    id: '2.1',
    levelTitle: 'editor.levelName 1',
  });
  expect(way).toEqual(['arrived', 'grid', 'resize', 'biome 3', 'side menu']);
});

it('names the level anew in another language, and leaves its rules as play has made them', () => {
  const { stored, applyLevelConfig, _translateLevelNames } = game();
  applyLevelConfig();
  const level = stored._runProgress.activeLevelConfig;
  level.maxTypes = 3;
  // Replaced after the assembly was built, so the port has to be looked up when the names are
  // made, not kept from the start.
  stored.localizedWorldText = ({ key }) => `es ${key}`;
  _translateLevelNames();
  expect(level).toMatchObject({ worldName: 'es forest', maxTypes: 3 });
  // The start of a level that counts down goes on only with the record that it began with.
  expect(stored._runProgress.activeLevelConfig).toBe(level);
});

it('makes the boss encounter the level after the last', () => {
  const { stored, way, applyLevelConfig } = game();
  stored._runMode.inferno = true;
  applyLevelConfig({ resetBoard: true });
  // With 3 levels and the worlds 1 and 2, the boss gets level 4 in world 3.
  expect(stored._runProgress.activeLevelConfig).toMatchObject({ globalLevel: 4, world: 3, fallMs: 210 });
  expect(way).not.toContain('bricks');
});

it('makes up for everything when the network is back, and only then', async () => {
  const { way, getActiveWorldData, _setNetworkAvailable } = game();
  // The first report of a working network isn't a return, so nothing is made up for yet.
  _setNetworkAvailable(true);
  _setNetworkAvailable(false);
  expect(way).toEqual(['menu true', 'editor', 'versus', 'menu false', 'editor', 'versus']);
  way.length = 0;
  _setNetworkAvailable(true);
  // This much is logged by the time the call returns. The campaign itself arrives later, so the
  // next line waits for it.
  expect(way).toEqual(['menu true', 'editor', 'versus', 'load failed.png', 'scores', 'account']);
  await vi.waitFor(() => expect(getActiveWorldData()).toEqual(CAMPAIGN));
});

it('tells the achievements of a signed-in player what the campaign is now', async () => {
  const { stored, state, sync, loadCampaignData } = game();
  await loadCampaignData();
  expect(sync).not.toHaveBeenCalled();
  stored._identity.googleUser = { sub: 'ana' };
  state.admin = true;
  await loadCampaignData();
  // One call from two loads: at the first nobody was signed in. The progress saved for ana goes
  // along, and with admin mode on awardMilestones is false.
  expect(sync.mock.calls).toEqual([['saved', CAMPAIGN.worlds, 'ana', { awardMilestones: false }]]);
});

it('counts a race by its route, not by the board to which an attack has sent the player', async () => {
  const { stored, state, way, ...campaign } = game();
  await campaign.loadCampaignData();
  stored._runMode.versus = true;
  stored._identity.googleUser = { sub: 'ana' };
  // The board under play is the last of world 1, while the route is still at level 1, so finishing
  // it must award nothing.
  stored._runProgress.activeLevelConfig = { world: 1, level: 2 } as ActiveLevelConfig;
  const players = [{ id: 'ana', status: 'alive' }];
  const rules = { missionsMode: 'campaign' };
  Object.assign(stored.window, {
    QuorravelActiveChallenge: { state: 'started', gameMode: 'versus', rules, match: { players } },
  });
  campaign._reportLevelFinished(true);
  expect(way).toEqual([]);
  // Level 3 of the route is the only one of world 2 and so its last, which earns that world's
  // award.
  state.canonicalLevel = 3;
  campaign._reportLevelFinished(true);
  expect(way).toEqual(['award VERSUS_WORLD_2']);
});

it('follows whole runs of a campaign, official or not', () => {
  const { stored, _trackCampaignEndgameStats: tracks, _worldRunContent: content } = game();
  expect(tracks()).toBe(true);
  content.beginRun({ isCommunityCampaign: true });
  expect(tracks()).toBe(true);
  content.beginRun({});
  expect(tracks()).toBe(false);
  content.beginRun();
  stored._editorMode.playtest = true;
  expect(tracks()).toBe(false);
});
