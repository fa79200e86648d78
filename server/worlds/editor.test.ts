/*
 * Drives the world editor through its HTTP routes: each test gets a service of its own, makes
 * worlds with the fixtures and sends requests as ana, bo, admin or a guest. The checks look at the
 * status and body of the answers, and often read the world again to see what was really stored.
 * The service sits in one shared variable that is set before each test, so the helpers work only
 * inside a running test.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { BLOCK_DEFS } from '../../app/scripts/rules/block-table';
import { setSwitch } from '../outside/switches';
import { startTestService, type TestService } from '../service.fixture';
import { readImage } from './images';
import { importOfficialCampaign } from './official-campaign';
import { designer, LEVELS, makeWorld, picture } from './worlds.fixture';

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
});
afterEach(() => service.close());

const OFFICIAL = {
  worlds: [
    {
      id: 1,
      name: { en: 'Forest', es: 'Bosque' },
      levels: LEVELS.map((level) => ({ ...level, title: { en: 'One', es: 'Uno' } })),
    },
  ],
};

/**
 * The header says PNG even for a JPEG, which must not matter: the server goes by the bytes.
 */
const upload = (path: string, bytes: Uint8Array, name = 'ana') =>
  service.as(name).send('PUT', path, bytes, { 'content-type': 'image/png' });
const review = (answer: string) =>
  setSwitch(service.services.db, service.services.settings, 'image-review', answer);

it('lets each change a world only as its state allows', async () => {
  // Bo is made a designer too, yet no row allows him: being a designer gives no right over a world
  // that is ana's.
  await designer(service, 'bo');
  const rename = { name: 'New' };
  const moderate = { ...rename, adminModeration: true };
  // The last column names those who get 200; the others must get 403, and an empty text refuses
  // all three. It is searched as plain text, so no name may be part of another. The row 'pending',
  // 'GET', 'ana admin' gives ana 200, bo 403 and admin 200.
  const cases: [state: 'draft' | 'pending' | 'approved', method: string, body: unknown, allowed: string][] = [
    ['draft', 'GET', undefined, 'ana'],
    ['pending', 'GET', undefined, 'ana admin'],
    ['draft', 'PUT', moderate, 'ana'],
    ['pending', 'PUT', rename, ''],
    ['approved', 'PUT', moderate, 'admin'],
    ['approved', 'PUT', { order: 3 }, 'ana'],
    ['draft', 'PUT', { isPublic: true }, 'ana'],
    ['draft', 'PUT', { isPublic: true, approved: true }, ''],
    ['pending', 'PUT', { approved: true }, 'admin'],
    ['pending', 'PUT', { isPublic: false, approved: false }, 'admin'],
    ['approved', 'PUT', { isPublic: false }, 'ana admin'],
    ['draft', 'DELETE', undefined, 'ana'],
    ['approved', 'DELETE', undefined, 'admin'],
  ];
  for (const [state, method, body, allowed] of cases) {
    for (const name of ['ana', 'bo', 'admin']) {
      // Each request gets a new world, because a PUT or DELETE that is allowed would change the
      // state the next name meets. The soft check goes on after a mismatch, so one run shows all
      // the wrong combinations.
      const { status } = await service.as(name).send(method, (await makeWorld(service, state)).path, body);
      expect
        .soft(status, `${name} ${method} ${JSON.stringify(body)} on ${state}`)
        .toBe(allowed.includes(name) ? 200 : 403);
    }
  }
});

it('stores a design as it was sent, its texts by language, and counts its revisions', async () => {
  const { path } = await makeWorld(service, 'draft');
  // The made-up field `future` must survive the save, and the 70 characters of the hint must come
  // back cut to 64.
  const first = { future: [1], title: 'Uno', id: 'a', cols: 9, coopConfig: { hint: 'x'.repeat(70) } };
  const cells = { a: { '13,8': { type: 'brick', future: true }, '13,0': -12 } };
  // The edit names both languages and wins over the bare title 'Uno', which `language` alone would
  // file under 'en'.
  const textEdits = [
    { levelId: 'a', field: 'title', sourceLanguage: 'es', values: { en: 'One', es: 'Uno' } },
  ];
  const sent = {
    name: 'Garden',
    levels: [first, ...LEVELS.slice(1)],
    cells: { ...cells, gone: {} },
    textEdits,
    language: 'en',
  };

  const { world } = (await service.as('ana').put(path, sent)).body;
  // Compared as text because toEqual ignores the order of keys, and here the order must be kept as
  // well.
  expect(JSON.stringify(world.levels[0])).toBe(
    JSON.stringify({
      ...first,
      title: { en: 'One', es: 'Uno' },
      coopConfig: { hint: { en: 'x'.repeat(64) } },
    }),
  );
  // `gone` has no cells and is dropped. The name was sent with language 'en' but stays under 'es'
  // alone, as it is the text the world already had.
  expect([world.name, world.cells, world.contentRevision]).toEqual([{ es: 'Garden' }, cells, 2]);
  // Sends the levels back in their stored form, with texts as objects by language, and must get
  // them back unchanged. The bgKey is passed over without an error: the answer still has the old
  // one.
  const again = await service
    .as('ana')
    .put(path, { levels: world.levels, cells, accent: '#112233', bgKey: '../x' });
  expect(again.body.world).toEqual({
    ...world,
    accent: '#112233',
    updatedAt: world.updatedAt + 1,
    contentRevision: 3,
  });
  expect((await service.as('ana').get('/editor/worlds')).body.worlds[0].levels).toHaveLength(3);
});

it('puts a world where its designer drops it, whatever the worlds of other tabs are numbered', async () => {
  const names = [...'abcde'];
  const worlds = [];
  for (const name of names) worlds.push(await makeWorld(service, 'draft', name));
  const ana = service.as('ana');
  await ana.put(worlds[0].path, { isPublic: true });
  await ana.put(worlds[1].path, { isPublic: true });
  const list = async () => {
    const { worlds: listed } = (await ana.get('/editor/worlds')).body;
    const shown = listed.filter(({ isPublic }: { isPublic: boolean }) => !isPublic);
    return shown.map(({ name }: { name: { es: string } }) => name.es).join('');
  };
  expect(await list()).toBe('cde');
  // "e" in front of "d": each of the two is sent with its new place.
  for (const [at, order] of [
    [4, 1],
    [3, 2],
  ])
    expect((await ana.put(worlds[at].path, { order })).body.world.order).toBe(order);
  // Places count from 0 among the drafts alone: c keeps 0, e takes 1 and d takes 2, whatever
  // numbers a and b hold.
  expect(await list()).toBe('ced');
});

it('refuses the save and the approval of a window that has not seen the latest state', async () => {
  const { path } = await makeWorld(service, 'draft');
  const ana = service.as('ana');
  const { contentRevision } = (await ana.get(path)).body;
  // revisionStep makes one save count as several, here 70, where a save without it counts as 1.
  const renamed = (await ana.put(path, { name: 'New', contentRevision, revisionStep: 70 })).body.world;
  expect(renamed.contentRevision).toBe(contentRevision + 70);
  // Neither of these is lost by saving the world as it was loaded.
  await ana.put(path, { order: 5, contentRevision });
  await upload(`${path}/background`, await picture('jpeg', 32, 20));

  // The refusal still names the revision of the rename, so neither the new order nor the
  // background has counted as a change of content. The rename alone makes this save stale.
  const old = await ana.put(path, { name: 'Garden', levels: LEVELS, contentRevision });
  expect(old).toMatchObject({
    status: 409,
    body: { code: 'WORLD_CHANGED', contentRevision: renamed.contentRevision },
  });
  // A save that names the current revision passes, and so does one that names none: undefined is
  // left out of the JSON, so there is nothing to compare.
  for (const revision of [renamed.contentRevision, undefined])
    expect((await ana.put(path, { accent: '#112233', contentRevision: revision })).status).toBe(200);
  expect((await ana.get(path)).body.name).toEqual(renamed.name);

  await ana.put(path, { isPublic: true });
  expect((await ana.put(path, { accent: '#112233' })).body.code).toBe('WORLD_PUBLISHED');
  const { contentRevision: latest, bgTs } = (await ana.get(path)).body;
  const approve = (revision: number, seenPicture: number) =>
    service.as('admin').put(path, { approved: true, contentRevision: revision, bgTs: seenPicture, mapTs: 0 });
  // One approval has an old revision with the right picture, the other the right revision with a
  // picture stamp that is one too low; either is enough to refuse.
  for (const unseen of [await approve(renamed.contentRevision, bgTs), await approve(latest, bgTs - 1)])
    expect([unseen.status, unseen.body.code]).toEqual([409, 'WORLD_CHANGED']);
  expect((await approve(latest, bgTs)).body.world.approved).toBe(true);
  await ana.put(path, { isPublic: false });
  expect((await approve(latest, bgTs)).body.code).toBe('EDITOR_CHANGED');
});

it('makes one world of a creation that is sent again, with the settings of the last', async () => {
  const ana = await designer(service, 'ana');
  const create = async (requestId: string, name: string, levels = LEVELS) =>
    (await ana.post('/editor/worlds', { requestId, name, levels, language: 'en' })).body;
  const first = await create('1', 'Garden');
  // The repeat has another name and reversed levels: the name is taken over, while the levels stay
  // in the order of the first request.
  const again = await create('1', 'Park', [...LEVELS].reverse());
  expect(again).toMatchObject({ worldId: first.worldId, name: { en: 'Park' }, levels: first.levels });
  const bo = await designer(service, 'bo');
  // Request ids count per designer: bo's '1' must not meet ana's.
  await bo.post('/editor/worlds', { requestId: '1', name: 'Mine', levels: LEVELS, language: 'en' });
  await create('2', 'Other');
  const namesOf = async (name: string) =>
    (await service.as(name).get('/editor/worlds')).body.worlds.map((world: { name: object }) => world.name);
  expect([await namesOf('ana'), await namesOf('bo')]).toEqual([
    [{ en: 'Park' }, { en: 'Other' }],
    [{ en: 'Mine' }],
  ]);
});

it("keeps the other languages of a designer's text that is changed in one, until he deletes it", async () => {
  const { path } = await makeWorld(service, 'draft');
  // One text serves as world name, level title and co-op hint. The title and the hint go with
  // edits by language, but the name has only `language` and so lands under 'en'.
  const save = async (title: string, values: object, description: string) => {
    const textEdits = [
      { levelId: 'a', field: 'title', sourceLanguage: 'es', values },
      { levelId: 'a', variant: 'coopConfig', field: 'hint', sourceLanguage: 'es', values },
    ];
    const levels = [{ ...LEVELS[0], title, coopConfig: { hint: title } }, ...LEVELS.slice(1)];
    const sent = { name: title, description, levels, textEdits, language: 'en' };
    return (await service.as('ana').put(path, sent)).body.world;
  };
  await save('One', { en: 'One', es: 'Uno' }, 'Green');
  const world = await save('Dos', { es: 'Dos' }, '');
  expect([world.levels[0].title, world.levels[0].coopConfig.hint]).toEqual(
    Array(2).fill({ en: 'One', es: 'Dos' }),
  );
  // 'Garden' is the name from makeWorld; the two saves wrote 'One' and then 'Dos' beside it. The
  // emptied description is kept as an empty text, and 'Green' is gone.
  expect([world.name, world.description]).toEqual([{ es: 'Garden', en: 'Dos' }, { en: '' }]);
});

it('keeps the other languages of an official text that is changed in one', async () => {
  const admin = service.as('admin');
  await importOfficialCampaign(service.services.db, OFFICIAL, 1);
  const path = '/editor/worlds/1';
  const { levels } = (await admin.get(path)).body;
  const textEdits = [{ levelId: 'a', field: 'title', sourceLanguage: 'es', values: { es: 'Dos' } }];
  const sent = { levels: [{ ...levels[0], title: 'Dos' }, ...levels.slice(1)], textEdits };
  const { world } = (await admin.put(path, { ...sent, name: 'Selva', language: 'es' })).body;
  expect(world.levels[0].title).toEqual({ en: 'One', es: 'Dos' });
  expect(world.name).toEqual({ en: 'Forest', es: 'Selva' });
  expect((await admin.put(path, { order: 3 })).status).toBe(403);
});

it('refuses what the editor cannot make, and changes nothing', async () => {
  const { path } = await makeWorld(service, 'draft');
  const before = (await service.as('ana').get(path)).body;
  const level = (fields: object) => ({ levels: [{ id: 'a', ...fields }, ...LEVELS.slice(1)] });
  const board = (a: object) => ({ cells: { a } });
  // Cell keys read 'row,column'. The co-op board has 3 columns, 0 to 2, so '13,3' is just outside.
  // '13,8' is refused here but accepted above, where the level was 9 columns wide. 'constructor'
  // is a name that plain objects inherit, so a bare property lookup would find it, and
  // BLOCK_DEFS.length is the first index past the end of the table.
  for (const body of [
    { name: ' \0' },
    { name: { en: 1 } },
    { accent: 'red;x:url(y)' },
    { assetPack: '../x' },
    { musicTheme: 'polka' },
    { order: 1e300 },
    { levels: LEVELS.slice(1) },
    { levels: 'x' },
    { cells: [[]] },
    level({ id: 'b' }),
    level({ cols: 13 }),
    level({ fallMs: 62 }),
    level({ timeMs: 600_001 }),
    level({ maxTypes: 1 }),
    level({ missions: [{ kind: 'win', count: 1 }] }),
    level({ coopConfig: { cols: 3, cells: { '13,3': 'bomb' } } }),
    board({ '14,0': 'bomb' }),
    board({ '13,8': 'bomb' }),
    board({ '13,0': 'constructor' }),
    board({ '13,0': BLOCK_DEFS.length }),
    // Far more than can be complained about one by one.
    board(Object.fromEntries(Array.from({ length: 150_000 }, (_, index) => [index, {}]))),
    board({ '13,0': 'board_flip', '13,2': { type: 'board_flip' } }),
  ]) {
    // The description is valid by itself; if part of a refused request were saved, the comparison
    // at the end would show it.
    expect
      .soft(
        (await service.as('ana').put(path, { description: 'changed', ...body })).status,
        JSON.stringify(body),
      )
      .toBe(400);
  }
  expect((await service.as('ana').get(path)).body).toEqual(before);
});

it('forgets the scores of a withdrawn world, which then needs a new approval', async () => {
  const { id, path } = await makeWorld(service, 'approved');
  const scores = async () => (await service.guest.get(`/highscores/top?worldId=${id}`)).body.scores;
  await service.guest.post('/highscores', { worldId: id, score: 5, name: 'Bo', world: 1, level: 1 });
  const promises = async () =>
    (await service.guest.get(`/highscores/check?score=9&worldId=${id}`)).body.qualifies;
  expect([(await scores()).length, await promises()]).toEqual([1, true]);
  await service.as('ana').put(path, { isPublic: false });
  expect([await scores(), await promises()]).toEqual([[], false]);
  // Publishing again only asks for approval. The old one does not come back, so guests get 404.
  expect((await service.as('ana').put(path, { isPublic: true })).body.world.approved).toBe(false);
  expect((await service.guest.get(`/worlds/public?worldId=${id}`)).status).toBe(404);
});

it('writes an upload anew under a new key, and deletes the old one', async () => {
  const { db } = service.services;
  const { id, path } = await makeWorld(service, 'draft');
  const sent = await picture('jpeg', 320, 200);
  const first = (await upload(`${path}/background`, sent)).body;
  expect(first).toMatchObject({
    bgExt: 'jpg',
    bgKey: `assets/levels/community/backgrounds/${id}-${first.bgTs}.jpg`,
  });
  // The sent file must contain the text, or its absence from the stored one would prove nothing.
  expect(
    [sent, Buffer.from((await readImage(db, first.bgKey))!)].map((file) => file.includes('Ana Secret')),
  ).toEqual([true, false]);

  await service.as('ana').delete(`${path}/background`);
  expect((await service.as('ana').get(path)).body.bgCustom).toBe(false);
  // The very same bytes get another key, because the key holds the stamp of the upload and not a
  // hash of the picture.
  const second = (await upload(`${path}/background`, sent)).body;
  expect(second.bgKey).not.toBe(first.bgKey);
  expect(await readImage(db, first.bgKey)).toBeUndefined();
  await service.as('ana').delete(path);
  expect(await readImage(db, second.bgKey)).toBeUndefined();
});

it('takes only pictures of the right kind and size', async () => {
  const { path } = await makeWorld(service, 'draft');
  // In turn: no JPEG signature, a PNG where a JPEG is wanted, one pixel too wide, one pixel short
  // in height, and a PNG cut off after 900 bytes, whose header still looks right but whose pixels
  // cannot all be read.
  const wrong: [string, Uint8Array][] = [
    ['background', Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')],
    ['background', await picture('png', 600, 600)],
    ['background', await picture('jpeg', 1921, 8)],
    ['map', await picture('png', 600, 599)],
    ['map', (await picture('png', 600, 600)).subarray(0, 900)],
  ];
  for (const [kind, bytes] of wrong)
    expect((await upload(`${path}/${kind}`, bytes)).body.code).toBe('INVALID_IMAGE');
});

it('locks the editor at the third rejected picture, for three months', async () => {
  const { path } = await makeWorld(service, 'draft');
  const map = await picture('png', 600, 600);
  const send = async () => (await upload(`${path}/map`, map)).body;
  await review('warn');
  const { moderationWarning, mapKey } = await send();
  expect(moderationWarning).toBe(true);
  await review('unavailable');
  expect((await send()).code).toBe('IMAGE_MODERATION_UNAVAILABLE');
  await review('reject:nudity');
  // The count starts at 1, so neither the warning nor the outage was a strike. The third rejection
  // is still answered as a rejection; the block shows from the next request on.
  for (const activeStrikes of [1, 2, 3]) {
    expect(await send()).toMatchObject({
      code: 'IMAGE_MODERATION_REJECTED',
      reasonCode: 'nudity',
      activeStrikes,
    });
  }
  expect((await service.as('ana').get(path)).body).toMatchObject({
    code: 'EDITOR_STRIKES_BLOCKED',
    canAccessEditor: false,
  });
  // Three calendar months last 92 days at most, so the strikes have lapsed by then. The key is
  // that of the picture with the warning: no rejected one has replaced it.
  service.advance(92 * 24 * 3_600_000);
  expect((await service.as('ana').get(path)).body.mapKey).toBe(mapKey);
});
