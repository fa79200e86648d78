/*
 * Pins down which address each kind of world reference leads to, and how community packs are
 * chosen. The resolver runs against the real world definitions with a made-up host, so the
 * expected strings change when a world's key or id does. The second group covers pack names and
 * the session that settles a random pack for the length of a level.
 */
import { describe, expect, it } from 'vitest';
import { WORLD_DEFS } from '../../rules/worlds/world-defs';
import {
  COMMUNITY_ASSET_PACKS,
  communityWorldAssetDir,
  createCommunityLevelAssetSession,
  normalizeCommunityAssetPack,
} from './community-asset-packs';
import { createWorldAssetResolver, WEB_ASSET_ORIGIN, type WorldRef } from './world-asset-resolver';

/**
 * The defaults stand for the public site over https, where addresses stay relative.
 */
const resolver = ({ desktop = false, host = 'quorravel.example', protocol = 'https:' } = {}) =>
  createWorldAssetResolver({
    worldDefs: WORLD_DEFS,
    isDesktopRuntime: () => desktop,
    location: { protocol, hostname: host },
  });
const web = resolver();

describe('world art', () => {
  // The last reference shows that a name matching no world doesn't end the search.
  it.each([3, '3', 'w3', 'W3', 'ice', 'ICE', 'Mundo helado', { name: 'x', short: 'Hielo' }] as WorldRef[])(
    '%j is the third world',
    (ref) => expect(web.getCampaignWorldDef(ref)?.id).toBe(3),
  );

  // The community row has no directory and still gets layout 3, because the definition is looked
  // up by key whether or not the world is a community one.
  it.each<[WorldRef, string | null, number | null]>([
    [4, 'assets/levels/campaign/ocean', 4],
    [{ assetKey: 'deathmatch' }, 'assets/levels/deathmatch', null],
    ['inferno', 'assets/levels/campaign/inferno', 9],
    [{ key: 'inferno', id: 12 }, 'assets/levels/campaign/inferno', 12],
    [{ isCommunity: true, key: 'ice' }, null, 3],
    [null, null, null],
  ])('%j has the directory %s and the layout of %s', (ref, dir, id) => {
    expect([web.getCampaignAssetDir(ref), web.getCampaignWorldAssetId(ref)]).toEqual([dir, id]);
  });

  it('has a background for every reference', () => {
    expect(web.getCampaignBiomeAsset('w2')).toBe(
      'assets/levels/campaign/desert/background.jpg?v=20260729-v28',
    );
    // No world answers to 12, so the address is built from the number itself.
    expect(web.getCampaignBiomeAsset(12)).toBe('assets/levels/campaign/w12-bg.svg?v=2');
  });

  const community = { isCommunity: true, worldId: 77, assetPack: 'neon' };
  // The pair of map.png rows with mapCustom differ in their query: mapTs gives ?t=5, and without
  // it nothing is appended.
  it.each<[WorldRef, string, string]>([
    [3, 'map.png', 'assets/levels/campaign/ice/map.png?v=20260729-v28'],
    [3, 'score.png', 'assets/levels/campaign/ice/score.png'],
    [{ worldId: 'Survival' }, 'map.png', 'assets/levels/survival/map.png'],
    [community, 'score.png', 'assets/levels/community/neon/score.png'],
    [community, 'step.png', 'assets/levels/campaign/forest/step.png'],
    [community, 'map_dark.png', 'assets/levels/community/neon/map.png'],
    [{ ...community, mapCustom: true, mapTs: 5 }, 'map.png', 'assets/levels/community/maps/77.png?t=5'],
    [{ key: 'ice', worldId: 'ice', mapCustom: true }, 'map.png', 'assets/levels/community/maps/ice.png'],
    ['nowhere', 'score.png', 'assets/levels/community/base/score.png'],
  ])('%j shows %s from %s', (ref, asset, address) => {
    expect(web.worldUiAsset(ref, asset)).toBe(address);
  });

  // Three settings, same three files: the public site keeps all relative, a local server has the
  // pack but neither cover nor upload, and the desktop fetches everything.
  it('that players uploaded comes from the web game wherever the page has no copy', () => {
    const pack = '/assets/levels/community/neon/map.png';
    const cover = 'assets/levels/community/campaigns/9.jpg';
    const upload = { bgCustom: true, worldId: 77 };
    const file = 'assets/levels/community/backgrounds/77.svg';
    const addresses = ({ communityAssetUrl, communityBackgroundUrl }: typeof web) => [
      communityAssetUrl(pack),
      communityAssetUrl(cover),
      communityBackgroundUrl(upload, '?fresh'),
    ];
    expect(addresses(web)).toEqual([pack.slice(1), cover, `${file}?fresh`]);
    expect(addresses(resolver({ host: 'localhost', protocol: 'http:' }))).toEqual([
      pack.slice(1),
      `${WEB_ASSET_ORIGIN}/${cover}`,
      `${WEB_ASSET_ORIGIN}/${file}?fresh`,
    ]);
    expect(addresses(resolver({ desktop: true }))).toEqual([
      WEB_ASSET_ORIGIN + pack,
      `${WEB_ASSET_ORIGIN}/${cover}`,
      `${WEB_ASSET_ORIGIN}/${file}?fresh`,
    ]);
    // A known upload time replaces the fallback query and isn't added to it.
    expect(web.communityBackgroundUrl({ ...upload, bgTs: 5 }, '?fresh')).toBe(`${file}?t=5`);
    expect(web.communityAssetUrl('')).toBe('');
  });
});

describe('art packs', () => {
  it('fall back to the base art', () => {
    // Names are case-sensitive, so 'Neon' is unknown. 'random' is a valid choice although it has
    // no directory of its own.
    expect(['neon', 'random', 'Neon', '', null].map(normalizeCommunityAssetPack)).toEqual([
      'neon',
      'random',
      'base',
      'base',
      'base',
    ]);
    expect(communityWorldAssetDir({ assetPack: 'random' })).toBe('assets/levels/community/base');
  });

  it('are drawn once a level, for worlds that want it so', () => {
    // The draws 0, 0.5 and 0.999 land on places 0, 28 and 55 of the pack list. Level '1' is the
    // same level as 1 and keeps place 0; a new level or a restart draws again.
    const draws = [0, 0.5, 0.999, 1];
    const session = createCommunityLevelAssetSession(() => draws.shift()!);
    const world = { isCommunity: true, worldId: 77, assetPack: 'random' };
    const packs = [
      session.begin(world, 1),
      session.begin(world, '1'),
      session.begin(world, 2),
      session.begin(world, 2, { restart: true }),
      session.resolve(world),
    ].map(({ assetPack }) => COMMUNITY_ASSET_PACKS.indexOf(assetPack));
    expect(packs).toEqual([0, 0, 28, 55, 55]);
    // The drawn pack comes back in the result, while the world's own record still says 'random'.
    expect(world.assetPack).toBe('random');

    // The draw belongs to world 77, so another world comes back as the very same object, as does
    // one with a fixed pack.
    const other = { ...world, worldId: 78 };
    expect(session.resolve(other)).toBe(other);
    const fixed = { ...world, assetPack: 'neon' };
    expect(session.begin(fixed, 9)).toBe(fixed);
    session.release();
    expect(session.resolve(world)).toBe(world);
  });
});
