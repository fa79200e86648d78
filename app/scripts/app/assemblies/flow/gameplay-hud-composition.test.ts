/*
 * Tests the HUD composition against a page double and a hand-made set of ports. Each test builds
 * its own composition, lets the HUD refresh, and then reads the elements of the double or the
 * ports that the refresh has written to. The helper hands back the very object that the HUD reads,
 * so a test can change the run after the HUD exists and see the next refresh follow.
 */
import { expect, it, vi } from 'vitest';
import { createPageDouble } from '../../../game/stage/hud/hud-page.fixture';
import { type GameplayHudCompositionPorts, hudCallsNames } from '../../ports/gameplay-hud';
import { createGameplayHudComposition } from './gameplay-hud-composition';

function composition({ survival = false } = {}) {
  const { document, element, documentElement } = createPageDouble([
    'stage',
    'score-display',
    'level-display',
    'world-display',
    'current-world-icon',
    'mission-list',
    'time-display',
  ]);
  Object.assign(document, {
    // Searches by selector or class find nothing, so only the elements listed above by id are
    // there to be written to.
    querySelector: () => null,
    querySelectorAll: () => [],
    getElementsByClassName: () => [],
  });
  // Holds just the ports that these tests reach. The cast further down hides the absent ones from
  // the type checker, so a refresh that starts to use another port shows up here only when the
  // tests run.
  const api = {
    document,
    window: {},
    t: (key: string) => key,
    localeForLang: () => 'es-ES',
    tLabel: ({ id }: { id: string }) => `block ${id}`,
    worldIconSvg: () => '',
    _applyMouseGuidePalette() {},
    DEATHMATCH_WORLD_REF: { accent: '#ef405d' },
    CARD_DEFS: [{ id: 'vs_flip', label: { en: 'Flip', es: 'Giro', 'zh-CN': '' }, asset: 'flip.png' }],
    blockPreviewURLs: {},
    blockAssetUrl: ({ id }: { id: string }) => `${id}.png`,
    _versusSpriteUrl: (id: string) => `${id}.png`,
    _runProgress: {
      activeLevelConfig: {
        world: 3,
        globalLevel: 27,
        level: 7,
        worldName: 'Ice',
        maxTypes: 9,
        timeMs: 90000,
      },
      score: 1234,
    },
    _runMode: { survival, inferno: false },
    _gameplayTiming: { dropMs: 500, timeLeftMs: 61000 },
    _survivalProgress: { level: 4 },
    _worldRunContent: { onlineWorld: null },
    _campaignSession: { currentWorldNum: 1 },
    _hudAwards: { counterActive: false, syncScore: vi.fn() },
    _missionState: { currentMissions: [] },
    // The accent carries the level it was asked for. Level 27 gives #000027, which proves that the
    // global level was used and not the 7 within the world.
    _activeWorldLevelInfo: (level: number) => ({ world: { accent: `#0000${level}` } }),
    // Level 1 yields only the skull, and level 2 adds the black hole behind it.
    _survivalUnlockedSpecialIds: (level: number) => ['skull', 'black_hole'].slice(0, level),
    _survivalUnlockedHazards: () => [{ cardId: 'vs_flip', chancePercent: 1.5 }],
    _syncVersusDuelScoreMission() {},
    _isDeathmatchMode: () => false,
    _updateRankDisplay() {},
  };
  const hud = createGameplayHudComposition(api as unknown as GameplayHudCompositionPorts, {
    blackHoleCoreUrl: () => 'core.png',
  });
  // The double's list has no rows.
  Object.assign(element('mission-list'), { children: [], querySelectorAll: () => [] });
  return { hud, api, element, documentElement };
}

it('refreshes everything that the HUD shows of the run', () => {
  const { hud, api, element, documentElement } = composition();
  hud.updateUI();
  expect([element('score-display').textContent, element('world-display').textContent]).toEqual([
    '1.234',
    'hud.world 3',
  ]);
  expect(documentElement.style['--world-accent']).toBe('#000027');
  expect(api._campaignSession.currentWorldNum).toBe(3);
  expect(api._hudAwards.syncScore).toHaveBeenCalledWith(1234);
  // 61000 ms are 61 seconds, hence one minute and one second.
  expect(element('time-display').textContent).toBe('01:01');
  // The count stays at the one call of the first refresh, so this option must keep the score from
  // being synchronised again.
  hud.updateUI({ preserveScore: true });
  expect(api._hudAwards.syncScore).toHaveBeenCalledTimes(1);
});

it('has every operation that others may hold before it exists', () => {
  const { hud } = composition();
  for (const name of hudCallsNames) expect(hud[name], name).toBeTypeOf('function');
});

it('shows what a survival level puts into play, in the language of the moment', () => {
  const { hud, api, element } = composition({ survival: true });
  api._survivalProgress.level = 1;
  // Renders the panel anew, then turns each picture in its markup into "title: source".
  const pictures = (): (string | undefined)[] => {
    hud.updateMissionUI();
    return [...element('mission-list').innerHTML.matchAll(/title="([^"]*)"><img src="([^"]*)"/g)].map(
      ([, title, src]) => `${title}: ${src}`,
    );
  };
  const shown = pictures();
  // Nine standard types from maxTypes, one special block at level 1, and one hazard.
  expect(shown).toHaveLength(9 + 1 + 1);
  expect(shown.slice(-2)).toEqual(['block skull: skull.png', 'Giro · 1.5%: flip.png']);
  api._survivalProgress.level = 2;
  // The hazard stays last, so the newly unlocked special is the second from the end. Its picture
  // comes from the function given in the parts, not from the sprite port.
  expect(pictures().at(-2)).toBe('block black_hole: core.png');
});
