/*
 * Installs the first content into an empty service and checks what guests, a designer and the
 * administrator then find through the HTTP routes. One test saves the worlds back as they were
 * read, one tries what nobody may do to the official worlds, and one edits, installs again and
 * imports a newer campaign.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import shipped from '../../app/data/campaign.json';
import { startTestService, type TestService } from '../service.fixture';
import { installFirstContent } from './first-content';
import { importOfficialCampaign } from './official-campaign';
import { designer } from './worlds.fixture';

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
});
afterEach(() => service.close());

const get = async (path: string) => (await service.guest.get(path)).body;

it('serves the shipped campaign, and every first world survives a save in the editor', async () => {
  expect(await get('/campaign')).toEqual({ found: false });
  await installFirstContent(service.services);
  const admin = service.as('admin');
  const { campaignWorlds, moderationWorlds } = (await admin.get('/editor/worlds')).body;
  expect([campaignWorlds.length, moderationWorlds.length]).toEqual([8, 4]);
  for (const { worldId } of [...campaignWorlds, ...moderationWorlds]) {
    const world = (await admin.get(`/editor/worlds/${worldId}`)).body;
    const { name, description, accent, musicTheme, assetPack, levels, cells } = world;
    const saved = await admin.put(`/editor/worlds/${worldId}`, {
      name,
      description,
      accent,
      musicTheme,
      assetPack,
      levels,
      cells,
      adminModeration: true,
    });
    // Only updatedAt may differ. contentRevision must be equal too, so saving what was just read
    // counts as no change.
    expect(saved.body).toEqual({ ok: true, world: { ...world, updatedAt: expect.any(Number) } });
  }
  expect((await get('/campaign')).data).toMatchObject(shipped);
});

it('keeps the official worlds to the administrator, and at eight', async () => {
  await installFirstContent(service.services);
  const admin = service.as('admin');
  // The levels of the ninth world are taken from the shipped file, so that the request is refused
  // for its number and not for its content.
  const refused = [
    await (await designer(service, 'ana')).put('/editor/worlds/1', { name: 'Mine', adminModeration: true }),
    await admin.delete('/editor/worlds/1'),
    await admin.put('/editor/worlds/1', { approved: true }),
    await admin.post('/editor/worlds', { name: 'Ninth', isCampaign: true, levels: shipped.worlds[0].levels }),
  ];
  expect(refused.map(({ status }) => status)).toEqual([403, 403, 403, 403]);
});

it('follows a newer game, but undoes nothing that the administrator did', async () => {
  await installFirstContent(service.services);
  await service.as('admin').put('/editor/worlds/2', { cells: { mirage: { '13,0': 'bomb' } } });
  await service.as('admin').delete('/editor/campaigns/the-grand-tour');
  // The second install finds the stored hash and the mark of the samples, so it neither imports
  // again nor brings the campaign back.
  await installFirstContent(service.services);
  expect((await get('/campaigns/public')).campaigns).toEqual([]);

  const newer = { worlds: shipped.worlds.map(({ id }) => ({ id, levels: [{ id: 'new' }] })), future: 1 };
  await importOfficialCampaign(service.services.db, newer, service.services.clock() + 1000);
  const { data } = await get('/campaign');
  // World 1 takes the one new level, while world 2, which the administrator has edited, keeps its
  // 8. The campaign's own field `future` is taken over.
  expect([data.future, data.worlds[0].levels, data.worlds[1].levelCount]).toEqual([1, [{ id: 'new' }], 8]);
  expect(data.cells).toEqual({ '2:mirage': { '13,0': 'bomb' } });
});
