/*
 * Checks the composed campaign map from outside: where leaving practice leads, how community
 * worlds are numbered, whether a screen left while opening stays away, and which keys count as a
 * start. Each test builds its own runtime through setup, on a small page with stubbed ports and
 * fake timers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CampaignMapPorts } from '../../app/assemblies/campaign/campaign-shell-parts';
import { createStagePage } from '../../game/stage/stage-page.fixture';
import { createWorldRunContentState } from '../../game/stage/world-run-content';
import { createCampaignSessionState } from '../campaign-session-state';
import { createMapPage } from './map-page.fixture';
import { createCampaignMapRuntimeComposition } from './map-runtime-composition';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function setup() {
  const { document, find } = createStagePage('<div id="start-screen"></div>');
  const content = createWorldRunContentState();
  const api = {
    ...createMapPage().time,
    document,
    window: {},
    persistentStore: { getItem: () => null },
    t: (key: string) => key,
    LEVELS_PER_WORLD: 8,
    LEVEL_CONFIGS: [],
    _campaignSession: createCampaignSessionState(),
    _worldRunContent: content,
    _runMode: { practice: false },
    _classicUnlock: { markCompleted: vi.fn() },
    _cancelPendingCommunityOpen: vi.fn(),
    _canUseCampaignUnlockPreview: () => false,
    _isLegalCampaignProgressSession: () => false,
    _ownsInventoryLegendaryCard: () => false,
    _setSocialGameplaySession() {},
    _attractorSchedule() {},
    showStartScreen: vi.fn(),
    getCampaignWorldDef: () => null,
    localizedContentText: String,
  };
  // The cast lets a partial api through. A test that reaches a port left out above gets undefined
  // there.
  const map = createCampaignMapRuntimeComposition(api as unknown as CampaignMapPorts);
  return { api, map, content, find };
}

it('goes from the practice of a community’s world to the menu, not to the map', () => {
  const { api, map, content } = setup();
  api._runMode.practice = true;
  // Without the campaign flag the run counts as a single online world, which together with
  // practice leads to the menu.
  content.beginRun({ data: { worlds: [] } });
  map.returnFromPractice('pause_quit');
  expect(api.showStartScreen.mock.calls).toEqual([[]]);
});

it('shows a community campaign’s worlds in their order, without the boss', () => {
  const { map, content } = setup();
  // The ids are names here, but the journey numbers worlds by position: 'b' becomes 1 and 'a'
  // becomes 2. Two levels each make the total of 4.
  const worlds = ['b', 'a'].map((name) => ({ id: name, name, levels: [{ id: 1 }, { id: 2 }] }));
  content.beginRun({ isCommunityCampaign: true, data: { worlds } });
  expect(map.getCampaignJourneyWorlds()).toMatchObject([
    { id: 1, name: 'b', levelCount: 2 },
    { id: 2, name: 'a', levelCount: 2 },
  ]);
  expect(map.campaignTotalLevels()).toBe(4);
});

it.each(['resetCampaignWorldsScreenState', 'closeCampaignWorldsScreen'] as const)(
  'doesn’t open the map any more after %s in the dark',
  async (leave) => {
    const { api, map, find } = setup();
    // No visit exists yet, so this returns undefined and doesn't build one.
    expect(map.startSelectedCampaignWorld()).toBeUndefined();
    void map.openCampaignWorldsScreen({ selectedGlobalLevel: 1, transitionToGlobalLevel: 2 });
    expect(api._cancelPendingCommunityOpen).toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(100);
    expect(find('.campaign-map-level-cover')).not.toBeNull();
    // Leaves while the cover is up. The 1000 ms after it would let a still pending opening show
    // itself.
    map[leave]();
    await vi.advanceTimersByTimeAsync(1000);
    expect([find('.campaign-map-level-cover'), find('#start-screen').className]).toEqual([null, '']);
  },
);

// Shift may be held, but Ctrl and Alt belong to shortcuts, and a dead key is only the first half
// of an accented character.
it.each([
  [{ key: 'a', shiftKey: true }, true],
  [{ key: 's', ctrlKey: true }, false],
  [{ key: 'Enter', altKey: true }, false],
  [{ key: 'Dead' }, false],
])('takes %j for a start: %s', (event, starts) => {
  expect(setup().map.isCampaignWorldStartKey(event as KeyboardEvent)).toBe(starts);
});
