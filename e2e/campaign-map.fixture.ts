import type { CampaignMapPorts } from '../app/scripts/app/assemblies/campaign/campaign-shell-parts';
import { createCampaignSessionState } from '../app/scripts/campaign/campaign-session-state';
import { createCampaignMapRuntimeComposition } from '../app/scripts/campaign/map/map-runtime-composition';
import { syncVersusCampaignMapPawns } from '../app/scripts/campaign/map/route/race-pawns';
import { createWorldRunContentState } from '../app/scripts/game/stage/world-run-content';
import { TRANSLATIONS, type TranslationKey } from '../app/scripts/i18n/tables';
import { WORLD_DEFS } from '../app/scripts/rules/worlds/world-defs';
import { resolveRuntimeEnvironment } from '../app/scripts/runtime/runtime-environment';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/** Runs in the page: the whole campaign map on its start screen, for a player who has completed so many levels. */
function createCampaignMapBench(completed = 0) {
  const page = window as unknown as RuntimeWindow;
  // Collects the names of ports that were called but have no entry in the table below.
  const calls: string[] = [];
  // The key must match CAMPAIGN_PROGRESS_KEY below. With 12 completed levels, level 13 is the
  // highest one unlocked.
  const store = new Map([
    [
      'progress',
      JSON.stringify({ maxCompletedGlobalLevel: completed, maxUnlockedGlobalLevel: completed + 1 }),
    ],
  ]);
  const persistentStore = {
    // Answers null for a missing key, as a real Storage does.
    getItem: (key: string) => store.get(key) ?? null,
    setItem: (key: string, value: string) => void store.set(key, value),
  } as Storage;
  const session = createCampaignSessionState();
  const content = createWorldRunContentState();
  const escapes: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

  // The resolved environment is spread first, so the entries after it win where names meet.
  const known: Partial<Record<string, unknown>> = {
    ...resolveRuntimeEnvironment({ persistentStore, windowStore: persistentStore }, page),
    computedStyle: (element: Element) => getComputedStyle(element),
    // An unknown key comes back as its own text instead of as undefined.
    t: (key: string) => TRANSLATIONS.en[key as TranslationKey] ?? key,
    // The pattern matches just the four characters that have an entry, so the lookup can't miss.
    escHtml: (text: string) => text.replace(/[&<>"]/g, (character) => escapes[character]!),
    LEVELS_PER_WORLD: 8,
    LEVEL_CONFIGS: [],
    ROWS: 14,
    CAMPAIGN_PROGRESS_KEY: 'progress',
    ATTRACTOR_MAIN_IDLE_MS: 5000,
    _campaignSession: session,
    _worldRunContent: content,
    _identity: { googleUser: { sub: 'me' } },
    _profileStateSession: {},
    _runMode: {},
    _textureRefs: {},
    _gameplayCamera: {},
    _classicUnlock: { hasPendingReward: () => false, showReward: () => false },
    _clampEditorCols: Number,
    getCampaignWorldDef: ({ key }: { key?: string }) => WORLD_DEFS.find((world) => world.key === key),
    localizedWorldText: ({ name }: { name: string }) => name,
    localizedContentText: (text: unknown) => text ?? '',
    // The tests compare this text, so a level's name shows its id, as in "Level 2.4".
    _officialLevelDisplayName: (_world: unknown, { id }: { id: string }) => `Level ${id}`,
    // A data URL keeps the pictures off the network, and the id and name in it make each address
    // distinct.
    worldUiAsset: ({ id }: { id: number }, name: string) => `data:image/png,${id}/${name}`,
    _legendaryCollectibleDefs: () => [],
    _legendaryMapOwnedCards: () => new Set(),
    getBodyTransformInfo: () => ({ scale: 1 }),
    _navigationBackKeyLabel: () => 'ESC',
    _isBackActionKey: ({ key }: KeyboardEvent) => key === 'Escape',
  };
  // There is no set trap, so a port that the map writes lands in the table and is found there at
  // the next read.
  const api = new Proxy(known, {
    get: (ports, name: string) => {
      // Tests for presence, not for a truthy value, so that an entry such as false or 0 would
      // still be given back as it is.
      if (name in ports) return ports[name];
      // An unlisted port reads as a function that notes its name and returns undefined. Only a
      // call is noted, not a read.
      return () => void calls.push(name);
    },
  });
  const map = createCampaignMapRuntimeComposition(api as unknown as CampaignMapPorts);
  return { map, session, content, calls, syncPawns: syncVersusCampaignMapPawns };
}

export type CampaignMapBench = ReturnType<typeof createCampaignMapBench>;

// The bundle is wrapped in a function, so its names aren't global. The test can reach the factory
// only through window.
Object.assign(window, { createCampaignMapBench });
