/*
 * Checks how a build is resolved, which avatar addresses are accepted, and what the Steam wrapper
 * answers when its client throws. Temporary files, a stubbed fetch and a handmade client take the
 * place of an installation, the network and Steam.
 */
import { join } from 'node:path';
import { afterEach, expect, it, vi } from 'vitest';
import { folderWith } from '../desktop.fixture';
import { resolveBuildInfo } from './build-info';
import { createSteam } from './steam';
import { lookUpSteamAvatar } from './steam-avatar';

afterEach(() => vi.unstubAllGlobals());

// The rows meet a build file that says direct and a steam_appid.txt that says 9. Case and outer
// spaces don't matter, an unusable id yields to the next source, and an empty variable counts as
// unset.
it.each([
  [{ QUORRAVEL_DISTRIBUTION: ' Direct ', SteamAppId: '7' }, 'direct', null],
  [{ QUORRAVEL_DISTRIBUTION: 'other', QUORRAVEL_STEAM_APP_ID: 'x', SteamAppId: '7' }, 'steam', 7],
  [{ QUORRAVEL_DISTRIBUTION: 'steam' }, 'steam', 9],
  [{ QUORRAVEL_DISTRIBUTION: '' }, 'direct', null],
])('resolves the build from %o', (environment, distribution, appId) => {
  const root = folderWith({
    'app/desktop/build-info.json': '{"distribution":"direct"}',
    'steam_appid.txt': ' 9\n',
  });
  expect(resolveBuildInfo(environment, join(root, 'app'))).toMatchObject({ distribution, appId });
});

// In turn: an escaped ampersand is decoded, a host that merely ends alike is refused, and an id of
// 16 digits isn't looked up.
it.each([
  ['76561197960287930', 'https://a.steamstatic.com/a?b&amp;c', 'https://a.steamstatic.com/a?b&c'],
  ['76561197960287930', 'https://notsteamstatic.com/a', ''],
  ['7656119796028793', 'https://a.steamstatic.com/a', ''],
])('the avatar of %s at %s', async (id, listed, found) => {
  vi.stubGlobal('fetch', async () => new Response(`<avatarFull><![CDATA[${listed}]]></avatarFull>`));
  expect(await lookUpSteamAvatar(id)).toBe(found);
});

it('stores an achievement once, and keeps failures from the page', async () => {
  const achieved = new Set<string>();
  const store = vi.fn(() => true);
  // Throws at once and doesn't reject, so the wrapper must catch that too.
  const broken = () => {
    throw new Error('Steam has gone');
  };
  const steam = createSteam({
    achievement: { isActivated: (id) => achieved.has(id), activate: (id) => Boolean(achieved.add(id)) },
    stats: { store, getInt: broken, setInt: () => false },
    auth: { getAuthTicketForWebApi: async () => ({ getBytes: () => Buffer.from([0xab, 1]) }) },
    localplayer: { getName: broken, getLevel: broken, getIpCountry: broken, getSteamId: broken },
  });
  // The second call starts after the first has ended and finds the achievement active, so it
  // succeeds without storing again.
  expect([await steam.unlockAchievement('a'), await steam.unlockAchievement('a')]).toEqual([true, true]);
  expect(store).toHaveBeenCalledOnce();
  const answers = [
    steam.getSteamAuthTicket(),
    steam.getPlayer(),
    steam.getStatInt('n'),
    steam.setStatInt('n', 1),
  ];
  expect(await Promise.all(answers)).toEqual(['ab01', null, null, false]);
});
