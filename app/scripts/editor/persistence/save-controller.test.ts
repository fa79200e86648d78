// @vitest-environment happy-dom
import { readFileSync } from 'node:fs';
import { describe, expect, it, vi } from 'vitest';
import { createSilentBackend } from '../../auth/silent-backend.fixture';
import type { CampaignData } from '../../campaign/campaign-data-types';
import { campaignLevelVariant } from '../../campaign/level-resolver';
import { nothing, openDocument } from '../document/document.fixture';
import { _editorCloneJson, levelsOf } from '../document/records';
import { setEditorLocalizedText } from '../document/text-edits';
import type { EditorLevel, EditorWorld } from '../document/types';
import { ensureWorldMissionModes } from '../missions/level-lists';
import { createEditorSaveController } from './save-controller';
import { createEditorSaveRuntimePorts } from './save-ports';
import { createEditorSaveProgressSession } from './save-progress';
import { createEditorWorldDocumentService } from './world-loading';
import type { FetchWorlds } from './world-requests';
import { createWorldSaves } from './world-saves';

/**
 * Joins the real save controller, world loading and save progress to one document session and
 * replaces only their surroundings. A request stays open until the test calls its `answer`, so a
 * test can edit, leave or save again while one is under way. Passing `silent` bypasses this list,
 * and `requests` then stays empty.
 */
function openEditor(campaign: unknown = null, silent?: FetchWorlds) {
  document.body.innerHTML = '<button id="btn-editor-save"></button>';
  const editor = openDocument();
  const { session, boards, screen } = editor;
  // In the order of sending. The body is parsed from the text that was sent, so later edits of the
  // document don't reach it; a request without a body gets null.
  const requests: {
    body: EditorWorld & { textEdits: unknown; revisionStep: number };
    answer(response: Response | Promise<Response>): void;
  }[] = [];
  const fetchWorlds: FetchWorlds =
    silent ??
    ((_url, init) =>
      new Promise((answer) => requests.push({ body: JSON.parse(String(init?.body ?? null)), answer })));
  const [alertUser, writeCampaignDataCache, renderLevels] = [vi.fn(), vi.fn(), vi.fn()];
  const confirmOverwrite = vi.fn(async () => true);
  const saves = createWorldSaves();
  // `String` returns the key itself, which is why the tests expect keys such as
  // `editor.saveFailed` where a player would read a sentence.
  const shared = { apiUrl: '/worlds', documentSession: session, translate: String, isReadOnly: () => false };
  const service = createEditorWorldDocumentService({
    ...shared,
    fetchWorld: fetchWorlds,
    AbortSource: AbortController,
    sessionGeneration: { setWorldLoad: nothing, finishWorldLoad: nothing },
    releaseSecretSession: nothing,
    resetMissionModes: nothing,
    resetRecentBlocks: nothing,
    ensureWorldMissionModes,
    recomputeObstacleGravity: boards.recomputeObstacleGravity,
    // Read at each call, so a test can switch to the campaign after the editor has been set up.
    isCampaignMode: () => screen.campaign,
    getCampaignData: () => campaign,
    setCampaignData: nothing,
    writeCampaignDataCache,
  });
  const progress = createEditorSaveProgressSession({
    ...shared,
    document,
    isDirty: () => session.dirty,
    // Hands out a handle but never runs the callback, so whatever the button shows after a save
    // stays there to be checked.
    startTimeout: () => 1,
    cancelTimeout: nothing,
  });
  const { save } = createEditorSaveController(
    createEditorSaveRuntimePorts({
      ...shared,
      document,
      fetchWorlds,
      alertUser,
      confirmOverwrite,
      saves,
      progress,
      reportError: nothing,
      boardDocument: boards,
      history: editor.history,
      captureSnapshot: editor.runtime.capture,
      syncSavedCampaignWorld: service.syncSavedCampaignWorld,
      language: () => 'en',
      isAdminModeration: () => false,
      flushPanel: nothing,
      showConsistencyIssues: () => false,
      renderLevels,
      renderGrid: nothing,
      updateActionButtons: nothing,
    }),
  );
  const spies = { alertUser, confirmOverwrite, writeCampaignDataCache, renderLevels };
  return { ...editor, ...spies, service, saves, save, requests };
}

describe('the official worlds', () => {
  const campaign: CampaignData & { worlds: EditorWorld[] } = JSON.parse(
    readFileSync('app/data/campaign.json', 'utf8'),
  );
  const worlds: EditorWorld[] = campaign.worlds;
  // The campaign keeps all boards in one record under world and level id, while a single world has
  // them under the level id alone: `w:a` there is `a` here.
  const boardsOf = (world: EditorWorld) =>
    Object.fromEntries(levelsOf(world).map(({ id }) => [id, campaign.cells?.[`${world.id}:${id}`]]));

  // Request 0 is the load and request 1 the save. Loading alone must leave the document clean,
  // which is checked before `dirty` is set by hand to give the save a reason to run.
  async function openAndSave(stored: EditorWorld) {
    const editor = openEditor(campaign);
    editor.screen.campaign = true;
    const loading = editor.service.loadWorld(String(stored.id));
    editor.requests[0].answer(Response.json(stored));
    expect(await loading).toBe(true);
    editor.history.recomputeDirty();
    expect(editor.session.dirty).toBe(false);
    editor.session.dirty = true;
    const saving = editor.save();
    editor.requests[1].answer(Response.json({}));
    expect(await saving).toBe(true);
    return { ...editor, sent: editor.requests[1].body };
  }

  it.each([1, 2, 3, 4, 5, 6, 7, 8])('world %i comes out of open and save to the letter', async (number) => {
    const world = worlds[number - 1];
    // A field the editor doesn't know must survive in each level, and another one in the world
    // below.
    const levels = levelsOf(world).map((level) => ({ ...level, future: [1] }));
    // Compared as text, so the order of the keys counts as well: `b` before `a` would show any
    // sorting or rebuilding on the way.
    const stored = JSON.stringify({ ...world, future: { b: 1, a: 2 }, levels, cells: boardsOf(world) });
    const { sent, session, writeCampaignDataCache } = await openAndSave(JSON.parse(stored));
    expect(JSON.stringify([sent.levels, sent.cells])).toBe(JSON.stringify([levels, boardsOf(world)]));
    expect(JSON.stringify(session.currentWorld)).toBe(stored);
    // The cache gets the boards of the whole campaign, so saving one world must not drop those of
    // the others.
    expect(writeCampaignDataCache.mock.calls[0][0].cells).toEqual(campaign.cells);
  });

  it('a level without a design for two gets one that plays as before, alone and in co-op', async () => {
    const world = worlds[0];
    // Takes both co-op fields away, as in a level that was stored without them.
    const levels = levelsOf(world).map(({ coopConfig: _, coopMissions: __, ...level }) => level);
    const { sent } = await openAndSave({ ...world, levels });
    expect(levelsOf(sent).every((level) => level.coopConfig && level.coopMissions)).toBe(true);
    for (const coop of [false, true]) {
      // The two added fields are blanked on both sides, since they differ by design. What remains
      // is what the level plays like, compared once alone and once in co-op.
      const played = (level: EditorLevel) => ({
        ...campaignLevelVariant(level, coop),
        coopConfig: null,
        coopMissions: null,
      });
      expect(levelsOf(sent).map(played)).toEqual(levels.map(played));
    }
  });
});

// Two texts are typed for one title. The one typed as `fr` is expected under `en`, the language
// this editor runs in, next to the Spanish one. The level itself carries the last text typed,
// `Hello`.
it('sends typed texts with their languages and adopts the translations', async () => {
  const { levels, history, save, requests, session } = openEditor();
  setEditorLocalizedText(levels()[0], 'title', 'Hola', 'es');
  setEditorLocalizedText(levels()[0], 'title', 'Hello', 'fr');
  history.markDirty();
  const saving = save();
  // The first save is still waiting for its answer, so a second one is turned down.
  expect(await save()).toBe(false);
  const [{ body, answer }] = requests;
  const values = { es: 'Hola', en: 'Hello' };
  expect(body.textEdits).toEqual([{ levelId: 'a', field: 'title', sourceLanguage: 'en', values }]);
  expect(levelsOf(body)[0].title).toBe('Hello');
  const title = { ...values, 'zh-CN': '你好' };
  answer(
    Response.json({ world: { updatedAt: 2, levels: levelsOf(body).map((level) => ({ ...level, title })) } }),
  );
  await saving;
  // The title turns from plain text into the stored record of languages, and the noted edits go
  // because the service now has them.
  expect(levels()[0].title).toEqual(title);
  expect(levels()[0]._textEdits).toBeUndefined();
  expect([session.dirty, document.body.textContent]).toEqual([false, 'editor.saved']);
});

// Between request and answer the designer retitles the second level, replaces the third and places
// a block. The answer may only touch what was sent and not changed since: `a` takes the stored
// title, `b` keeps its own with its edits, and `d` gets none. The block is on the board but not in
// the baseline, so the document stays dirty.
it('keeps all that is edited while the save is under way', async () => {
  const { levels, history, save, requests, session, place } = openEditor();
  setEditorLocalizedText(levels()[0], 'title', 'Sent');
  history.markDirty();
  const saving = save();
  setEditorLocalizedText(levels()[1], 'title', 'Later');
  levels().splice(2, 1, { id: 'd' });
  place('13,1', 'bomb');
  const stored = levelsOf(requests[0].body).map((level) => ({ ...level, title: { en: 'Stored' } }));
  requests[0].answer(Response.json({ world: { levels: stored } }));
  await saving;
  expect(levels().map(({ id, title, _textEdits }) => [id, title, Boolean(_textEdits)])).toEqual([
    ['a', { en: 'Stored' }, false],
    ['b', { en: 'Later' }, true],
    ['d', undefined, false],
  ]);
  expect([session.dirty, session.cells.a['13,1'], session.savedCells.a['13,1']]).toEqual([
    true,
    'bomb',
    undefined,
  ]);
});

// Drawing the levels anew would remove a rename field or a drag placeholder from the tree, so with
// either of them there the count is 0.
it.each([
  ['', 1],
  ['<input class="editor-level-rename-input">', 0],
  ['<div class="tree-drag-placeholder"></div>', 0],
])('draws the levels anew, unless the designer has one in hand: %s', async (inHand, draws) => {
  const { place, save, requests, renderLevels } = openEditor();
  place('13,1', 'bomb');
  const saving = save();
  document.body.insertAdjacentHTML('beforeend', `<div id="editor-tree">${inHand}</div>`);
  requests[0].answer(Response.json({}));
  await saving;
  expect(renderLevels).toHaveBeenCalledTimes(draws);
});

// The status is 404 in both rows, so only the code decides. The session is released before the
// answer comes, yet a world that still exists gets its notice.
it.each([
  ['WORLD_NOT_FOUND', 0],
  ['WORLD_PUBLISHED', 1],
])(
  'says why the levels of a world that was left could not be saved, unless it is gone (%s)',
  async (code, notices) => {
    const { place, save, requests, session, alertUser } = openEditor();
    place('13,1', 'bomb');
    const saving = save();
    session.release();
    requests[0].answer(Response.json({ code }, { status: 404 }));
    expect([await saving, alertUser.mock.calls.length]).toEqual([false, notices]);
  },
);

it.each([
  ['fails', 500, 'SERVER_ERROR', 'editor.saveFailed'],
  ['meets a world that another window has published', 403, 'WORLD_PUBLISHED', 'editor.readOnlyReason'],
  ['meets a world that its designer has taken back', 403, 'EDITOR_CHANGED', 'campaigns.changed'],
  ['meets a world that is gone', 404, 'WORLD_NOT_FOUND', 'campaigns.changed'],
])('loses nothing when the save %s, and says why', async (_, status, code, reason) => {
  const { levels, history, save, requests, session, alertUser } = openEditor();
  setEditorLocalizedText(levels()[0], 'hint', 'Look up');
  history.markDirty();
  // A copy, because comparing the world with itself would hide a change made in place.
  const before = _editorCloneJson(session.currentWorld);
  const saving = save();
  requests[0].answer(Response.json({ code }, { status }));
  expect([await saving, session.dirty, session.currentWorld]).toEqual([false, true, before]);
  expect(alertUser).toHaveBeenCalledWith(reason);
});

// The first save sends revision 4 and learns 5. The second sends 5 and is told that 7 is stored.
// After a yes it is sent again with 7, so the service can tell that this state was seen; after a
// no there is no third request and the document stays dirty.
it.each([true, false])("asks before it overwrites another window's save (answer: %s)", async (overwrites) => {
  const { history, save, requests, session, place, alertUser, confirmOverwrite } = openEditor();
  confirmOverwrite.mockResolvedValue(overwrites);
  Object.assign(session.currentWorld ?? {}, { contentRevision: 4 });
  place('13,1', 'bomb');
  const first = save();
  requests[0].answer(Response.json({ world: { contentRevision: 5 } }));
  await first;

  // The first save made the bomb part of the baseline, so undoing it is a new change to save.
  history.undo();
  const second = save();
  requests[1].answer(Response.json({ code: 'WORLD_CHANGED', contentRevision: 7 }, { status: 409 }));
  // Waits for the answer to the question, not just for its being asked.
  await vi.waitUntil(() => confirmOverwrite.mock.settledResults.length === 1);
  if (overwrites) await vi.waitUntil(() => requests.length === 3);
  requests[2]?.answer(Response.json({ world: { contentRevision: 8 } }));
  expect([await second, session.dirty]).toEqual([overwrites, !overwrites]);
  expect(requests.map(({ body }) => body.contentRevision)).toEqual(overwrites ? [4, 5, 7] : [4, 5]);
  expect(alertUser).not.toHaveBeenCalled();
});

// A save whose answer was lost may have been stored all the same. If the service then reports
// exactly 4 plus the step that was sent, the change is our own and no question is asked. One more
// than that means somebody else has saved since, and the question comes once.
it.each([
  ['knows its own save again that was never answered', 0],
  ['still asks before it overwrites what another window has saved since', 1],
])('%s', async (_, savedSince) => {
  const { save, requests, session, place, confirmOverwrite } = openEditor();
  Object.assign(session.currentWorld ?? {}, { contentRevision: 4 });
  place('13,1', 'bomb');
  const lost = save();
  requests[0].answer(Promise.reject(new TypeError('Failed to fetch')));
  expect(await lost).toBe(false);

  const contentRevision = 4 + requests[0].body.revisionStep + savedSince;
  const second = save();
  requests[1].answer(Response.json({ code: 'WORLD_CHANGED', contentRevision }, { status: 409 }));
  await vi.waitUntil(() => requests.length === 3);
  requests[2].answer(Response.json({}));
  expect([await second, confirmOverwrite.mock.calls.length]).toEqual([true, savedSince]);
  // With or without the question, the repeated save builds on the revision the service reported.
  expect(requests[2].body.contentRevision).toBe(contentRevision);
});

// After a lost answer nobody knows whether the bomb was stored. Going back to the baseline, by
// undo or by discarding, must therefore still count as unsaved. The next save sends the board with
// only its circle, and its answer makes the document clean.
it('has the baseline saved again that was discarded to after a save without an answer', async () => {
  const { save, requests, session, place, history } = openEditor();
  place('13,1', 'bomb');
  const lost = save();
  requests[0].answer(Promise.reject(new TypeError('Failed to fetch')));
  await lost;
  history.undo();
  expect(session.dirty).toBe(true);
  history.redo();
  session.discard();
  expect(session.dirty).toBe(true);
  const second = save();
  expect(requests[1].body.cells).toEqual({ a: { '13,0': 'circle' } });
  requests[1].answer(Response.json({}));
  expect([await second, session.dirty]).toEqual([true, false]);
});

it('waits for the settings that are still being sent, and saves the world with them', async () => {
  const { place, saves, session, save, requests } = openEditor();
  place('13,1', 'bomb');
  let answerSettings = nothing;
  // Takes the turn of world `w` and holds it until `answerSettings` is called.
  void saves.contentInTurn('w', () => new Promise<void>((resolve) => (answerSettings = resolve)));
  const saving = save();
  await Promise.resolve();
  // The first save waits without having sent anything, and a second one meanwhile is refused.
  expect([requests.length, await save()]).toEqual([0, false]);
  // Changed before the turn is given up, so finding both values in the request shows that its body
  // is built only after the wait.
  Object.assign(session.currentWorld ?? {}, { accent: '#00A6FF', contentRevision: 5 });
  answerSettings();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  expect(requests[0].body).toMatchObject({ accent: '#00A6FF', contentRevision: 5 });
  requests[0].answer(Response.json({}));
  expect([await saving, session.dirty]).toEqual([true, false]);
});

// A missing time becomes 180,000 ms and a missing speed 500. A time of null is a value of its own
// and stays, and an unlimited level gets 0.
it('gives a level the time and the speed on show where it has none of its own', async () => {
  const { service, requests, levels } = openEditor();
  const loading = service.loadWorld('garden');
  const stored = [{}, { timeMs: null }, { timeMs: 90_000, fallMs: 63 }, { timeUnlimited: true }];
  requests[0].answer(Response.json({ levels: stored.map((level, id) => ({ id, ...level })) }));
  await loading;
  expect(levels().map(({ timeMs, fallMs }) => [timeMs, fallMs])).toEqual([
    [180_000, 500],
    [null, 500],
    [90_000, 63],
    [0, 500],
  ]);
});

// Running out the timers ends the wait. The save then fails with a single notice and the document
// stays dirty; a load answers false in the same way.
it('keeps nobody waiting for a service that never answers, and loses nothing', async () => {
  const { save, session, place, alertUser, service } = openEditor(null, createSilentBackend().request);
  place('13,1', 'bomb');
  const saving = save();
  await vi.runAllTimersAsync();
  expect([await saving, session.dirty, alertUser.mock.calls]).toEqual([false, true, [['editor.saveFailed']]]);
  const loading = service.loadWorld('other');
  await vi.runAllTimersAsync();
  expect(await loading).toBe(false);
});

// The defaults come only as a pair, for a level with no setting for specials at all. A level that
// has one of them, even a chance of 0, keeps it, and the other fields stay undefined.
it('gives a level the specials on show where it has none of its own', async () => {
  const { service, requests, levels } = openEditor();
  const loading = service.loadWorld('garden');
  const stored = [{}, { allowedSpecials: { bomb: false } }, { specialSpawnChance: 0 }];
  requests[0].answer(Response.json({ levels: stored.map((level, id) => ({ id, ...level })) }));
  await loading;
  expect(
    levels().map(({ allowedSpecials, specialSpawnPercents }) => [allowedSpecials, specialSpawnPercents]),
  ).toEqual([
    [
      { skull: true, bomb: true },
      { skull: 6, bomb: 4 },
    ],
    [{ bomb: false }, undefined],
    [undefined, undefined],
  ]);
});

// Opening another world leaves the first one while its save is under way. The save still answers
// true, because the service took it, but writes nothing back. The load is no longer wanted when
// its answer comes, so it answers false and no world is open.
it('drops a late answer of a save or a load', async () => {
  const { save, requests, session, place, service } = openEditor();
  place('13,1', 'bomb');
  const saving = save();
  let wanted = true;
  const loading = service.loadWorld('other', null, { isCurrent: () => wanted });
  wanted = false;
  for (const { answer } of requests) answer(Response.json({ world: {} }));
  expect([await saving, await loading, session.currentWorld, session.savedWorld]).toEqual([
    true,
    false,
    null,
    null,
  ]);
});
