import sharp from 'sharp';
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { selectCampaignCoverMaps } from '../../app/scripts/rules/worlds/campaign-cover';
import { setSwitch } from '../outside/switches';
import { startTestService, TEST_EPOCH, type TestService } from '../service.fixture';
import { composeCover } from './covers';
import { readImage } from './images';
import { readWorld, updateWorld } from './world-rows';
import { designer, LEVELS, makeWorld, picture } from './worlds.fixture';

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
});
afterEach(() => service.close());

const get = async (path: string) => (await service.guest.get(path)).body;
const idsOf = ({ worlds }: { worlds: { worldId: string }[] }) => worlds.map(({ worldId }) => worldId);
const dataAddress = async (width: number, height: number) =>
  `data:image/jpeg;base64,${(await picture('jpeg', width, height)).toString('base64')}`;

async function prepareCampaign() {
  const worlds = [await makeWorld(service, 'approved'), await makeWorld(service, 'approved')];
  const worldIds = worlds
    .map(({ id }) => id)
    .sort()
    .reverse();
  return {
    worlds,
    bo: await designer(service, 'bo'),
    sent: { name: 'Tour', description: 'Two worlds', language: 'en', worldIds, coverMode: 'generic' },
  };
}

it('pages through the approved worlds, also those of one moment, and searches as the page does', async () => {
  const hidden = await makeWorld(service, 'pending', 'Jardín');
  const older = [];
  for (const name of ['Mine', 'Tower', '高塔']) older.push((await makeWorld(service, 'approved', name)).id);
  service.advance(1);
  const { id } = await makeWorld(service, 'approved', 'El Jardín-Azul');

  const first = await get('/worlds/public?limit=2');
  const second = await get(`/worlds/public?limit=2&cursor=${first.nextCursor}`);
  expect([idsOf(first)[0], second.nextCursor]).toEqual([id, undefined]);
  expect([...idsOf(first), ...idsOf(second)].sort()).toEqual([id, ...older].sort());
  expect(first.worlds[0]).toMatchObject({ isSummary: true, levelCount: 3, creatorName: 'ana' });
  expect(first.worlds[0].levels).toBeUndefined();

  const search = async (q: string) => idsOf(await get(`/worlds/public?limit=25&q=${encodeURIComponent(q)}`));
  expect([await search('ANA %jardin_'), await search('塔'), await search('jardin bo')]).toEqual([
    [id],
    [older[2]],
    [],
  ]);
  expect(idsOf(await get(`/worlds/public?ids=${id},${hidden.id},gone`))).toEqual([id]);
  expect((await get(`/worlds/public?worldId=${id}`)).world.levels).toHaveLength(3);
  expect((await get('/worlds/public?profileIds=ana,nobody')).profiles).toEqual({
    ana: { avatar: '', provider: 'google' },
  });
  for (const query of ['cursor=x', 'ids=', 'limit=0', 'worldId=%00', 'ids=a%00']) {
    expect((await service.guest.get(`/worlds/public?${query}`)).status, query).toBe(400);
  }
});

it.each(['sqlite', 'postgres'] as const)(
  'lists all worlds without their designs, and anew once one has changed, on %s',
  async (database) => {
    const own = await startTestService({ database });
    onTestFinished(own.close);
    const { db } = own.services;
    const list = async () => (await own.guest.get('/worlds/public')).body.worlds;
    expect(await list()).toEqual([]);
    const { id } = await makeWorld(own, 'approved');
    const [listed] = await list();
    expect(listed).toMatchObject({ worldId: id, isSummary: true, levelCount: 3 });
    expect([listed.levels, listed.cells]).toEqual([undefined, undefined]);
    // As another process would, behind this one's back.
    await updateWorld(db, await readWorld(db, id), { accent: '#123456' }, TEST_EPOCH);
    expect(await list()).toMatchObject([{ accent: '#123456' }]);
    await db.deleteFrom('world').execute();
    expect(await list()).toEqual([]);
  },
);

it('has a level played by the speed, the time and the specials that the editor shows for it', async () => {
  const { id, path } = await makeWorld(service, 'draft');
  const [untouched, endless, own] = LEVELS;
  const specials = { allowedSpecials: { bomb: true }, specialSpawnPercents: { bomb: 3 } };
  const levels = [
    untouched,
    { ...endless, timeMs: null },
    { ...own, ...specials, fallMs: 63, timeMs: 90_000 },
  ];
  await service.as('ana').put(path, { levels });
  await service.as('ana').put(path, { isPublic: true });
  await service.as('admin').put(path, { approved: true });
  expect((await get(`/worlds/public?worldId=${id}`)).world.levels).toMatchObject([
    { id: 'a', fallMs: 500, timeMs: 180_000, specialSpawnPercents: { skull: 6, bomb: 4 } },
    { id: 'b', fallMs: 500, timeMs: null },
    { id: 'c', fallMs: 63, timeMs: 90_000, ...specials },
  ]);
});

it('shows no picture that would tell its owner who looks', async () => {
  const { db } = service.services;
  const { id } = await makeWorld(service, 'approved');
  const shown = async (picture: string) => {
    // Stored before it was refused.
    await db.updateTable('account').set({ picture }).where('sub', '=', 'ana').execute();
    await updateWorld(db, await readWorld(db, id), { creatorPicture: picture }, TEST_EPOCH);
    const { profiles } = await get('/worlds/public?profileIds=ana');
    return [profiles.ana.avatar, (await get('/worlds/public')).worlds[0].creatorPicture];
  };
  for (const picture of [
    'https://lh3.googleusercontent.com/a/ACg8=s96-c',
    'https://avatars.steamstatic.com/fe_full.jpg',
    'https://avatars.akamai.steamstatic.com/fe_full.jpg',
    'data:image/jpeg;base64,/9j/4A==',
  ])
    expect(await shown(picture)).toEqual([picture, picture]);
  for (const picture of [
    'https://example.org/a.jpg',
    'https://lh3.googleusercontent.com.example.org/a.jpg',
    'https://lh3.googleusercontent.com@example.org/a.jpg',
    'https://steamstatic.com:443@example.org/a.jpg',
    'http://avatars.steamstatic.com/fe_full.jpg',
  ])
    expect(await shown(picture)).toEqual(['', '']);
});

it('shows a campaign at once, and holds its worlds until it is deleted', async () => {
  const { worlds, bo, sent } = await prepareCampaign();
  const { campaignId } = (
    await bo.post('/editor/campaigns', { ...sent, coverMode: 'custom', cover: await dataAddress(160, 90) })
  ).body;
  const path = `/editor/campaigns/${campaignId}`;
  const read = async () => (await get(`/campaigns/public?campaignId=${campaignId}`)).campaign;
  const campaign = await read();
  expect(idsOf(campaign)).toEqual(sent.worldIds);
  expect(campaign.worlds[0].levels[0]).toMatchObject({ fallMs: 500, timeMs: 180_000 });
  expect((await get('/campaigns/public?limit=25&q=bo+tour')).campaigns).toMatchObject([
    { isSummary: true, levelCount: 6, worldIds: sent.worldIds },
  ]);

  expect((await service.as('ana').put(`${path}?userId=bo`, sent)).status).toBe(403);
  expect((await service.as('ana').delete(path)).status).toBe(403);
  await service.as('admin').put(`${path}?userId=bo`, { ...sent, name: 'Tidy', coverMode: 'custom' });
  expect(await read()).toMatchObject({
    name: { en: 'Tidy' },
    userId: 'bo',
    creatorName: 'bo',
    coverKey: campaign.coverKey,
  });
  await bo.put(path, sent);
  expect([(await read()).coverKey, await readImage(service.services.db, campaign.coverKey)]).toEqual([
    undefined,
    undefined,
  ]);

  const withdraw = () => service.as('ana').put(worlds[0].path, { isPublic: false });
  expect((await withdraw()).body.code).toBe('WORLD_IN_CAMPAIGN');
  expect((await service.as('admin').delete(worlds[0].path)).body.code).toBe('WORLD_IN_CAMPAIGN');
  await bo.delete(path);
  expect((await withdraw()).status).toBe(200);
  expect((await bo.put(path, sent)).body.code).toBe('EDITOR_CHANGED');
});

it('makes one campaign of a creation that is sent again', async () => {
  const { bo, sent } = await prepareCampaign();
  for (const name of ['Tour', 'Trip']) await bo.post('/editor/campaigns', { ...sent, name, requestId: '1' });
  expect((await get('/campaigns/public')).campaigns).toMatchObject([{ name: { en: 'Trip' } }]);
});

it('names why a campaign is refused', async () => {
  const { db, settings } = service.services;
  const { bo, sent } = await prepareCampaign();
  const codeOf = async (changes: object = {}) =>
    (await bo.post('/editor/campaigns', { ...sent, ...changes })).body.code;
  expect(await codeOf({ worldIds: [...'abcdefghijklmnopq'] })).toBe('CAMPAIGN_TOO_MANY_WORLDS');
  expect(await codeOf({ worldIds: [sent.worldIds[0], (await makeWorld(service, 'pending')).id] })).toBe(
    'CAMPAIGN_WORLDS_UNAVAILABLE',
  );
  expect(await codeOf({ coverMode: 'custom', cover: await dataAddress(160, 91) })).toBe(
    'INVALID_CAMPAIGN_COVER',
  );
  const cover = await dataAddress(160, 90);
  for (const [name, answer, code] of [
    ['image-review', 'reject:nudity', 'IMAGE_MODERATION_REJECTED'],
    ['translation', 'unavailable', 'TRANSLATION_UNAVAILABLE'],
    ['text-review', 'reject', 'TEXT_MODERATION_REJECTED'],
    ['text-review', 'unavailable', 'MODERATION_UNAVAILABLE'],
  ]) {
    await setSwitch(db, settings, name, answer);
    expect(await codeOf({ coverMode: 'custom', cover })).toBe(code);
  }
  expect((await get('/campaigns/public')).campaigns).toEqual([]);
});

it('spreads the maps over a cover, the lower ones in front', async () => {
  expect(selectCampaignCoverMaps(['a?1', 'a?2', ...'bcde'], String)).toEqual(['a?1', 'b', 'd', 'e']);
  const maps = await Promise.all(
    ['#f00', '#0f0', '#00f', '#ff0'].map((color) => picture('png', 8, 8, color)),
  );
  const { data, info } = await sharp(await composeCover(await picture('jpeg', 16, 9, '#000'), maps))
    .raw()
    .toBuffer({ resolveWithObject: true });
  const colorAt = (x: number, y: number) => {
    const start = 3 * (Math.round(y * info.height) * info.width + Math.round(x * info.width));
    return [...data.subarray(start, start + 3)].map((channel) => Math.round(channel / 255)).join('');
  };
  expect([
    colorAt(0.2, 0.5),
    colorAt(0.53, 0.1),
    colorAt(0.9, 0.4),
    colorAt(0.53, 0.4),
    colorAt(0.02, 0.95),
  ]).toEqual(['100', '010', '001', '110', '000']);
});
