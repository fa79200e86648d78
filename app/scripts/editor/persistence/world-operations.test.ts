// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { createSilentBackend } from '../../auth/silent-backend.fixture';
import { nothing, smallWorld } from '../document/document.fixture';
import type { EditorWorld } from '../document/types';
import { createEditorWorldPublicationController } from './publication';
import { createEditorPublishDialogController } from './publish-dialog';
import { createDefaultEditorWorldLevels, createEditorWorld } from './world-create';
import { createWorldDeleteOperation } from './world-delete';
import { removeWorldImage } from './world-images';
import { createWorldOrderSave, saveWorldOrder } from './world-order';
import type { FetchWorlds } from './world-requests';
import { createWorldSaves } from './world-saves';

/** Gives these answers in turn, and success after them. */
function service(...answers: Response[]) {
  // Collects the requests as short texts in the order they were sent, so a test can compare a
  // whole sequence in one expectation.
  const calls: string[] = [];
  const fetchWorlds: FetchWorlds = async (url, init) => {
    // Short JSON bodies such as {"order":0} join the log line. A text of 80 characters or more, or
    // a body that is no string such as a Blob, is left out, so a stored world or an image shows up
    // as "PUT /w/n" or "PUT /w/n/map".
    const body = typeof init?.body === 'string' && init.body.length < 80 ? ` ${init.body}` : '';
    // A request that names no method is logged as "undefined /w/w"; that is how a plain read looks
    // in the expectations below.
    calls.push(`${init?.method} ${url}${body}`);
    return answers.shift() ?? Response.json({});
  };
  // Both names hold the same address because the operations under test ask for it by different
  // ones: saveWorldOrder, for example, takes worldsApi.
  return { calls, fetchWorlds, apiUrl: '/w', worldsApi: '/w' };
}

/**
 * The code travels in the JSON body, where readAnswer looks for it. With the status alone,
 * refusalTextKey would have nothing to choose a text by.
 */
const refusal = (status: number, code = '') => Response.json({ code }, { status });

type DeletionPorts = Parameters<typeof createWorldDeleteOperation>[0];

/**
 * Overrides come in two groups, so a test can replace a single member of the dialog and keep the
 * rest. Passing `dialog` among the ports would replace the whole dialog, since the ports are
 * spread last.
 */
const createDeletion = (
  ports: Partial<DeletionPorts>,
  dialog: Partial<NonNullable<ReturnType<DeletionPorts['dialog']>>>,
) =>
  createWorldDeleteOperation({
    ...service(),
    dialog: () => ({
      open: nothing,
      // This 1 comes back as the first argument of showWorldError, which is why the tests below
      // expect [1, key].
      showDeleting: () => 1,
      isCurrent: () => true,
      finishDeleting: nothing,
      showWorldError: nothing,
      ...dialog,
    }),
    isOpen: () => false,
    removeWorld: nothing,
    clearDocument: nothing,
    closeDialog: nothing,
    worldModalOpen: () => false,
    closeWorldModal: nothing,
    closeLevelEditor: nothing,
    reloadWorlds: nothing,
    ...ports,
  });

/**
 * uploadWorldImage and removeWorldImage throw an Error with the text that readAssetError answers,
 * so 'refused' is the message to look for after a failed image request.
 */
const imagePorts = {
  onModerating: nothing,
  warnModerationUnavailable: nothing,
  readAssetError: () => 'refused',
};

// The three answers cover the creation, the content and the refused map of the first attempt. The
// second attempt has run out of prepared answers and therefore succeeds throughout.
it('goes on with a created world whose image was refused', async () => {
  const backend = service(Response.json({ worldId: 'n', levels: [] }), Response.json({}), refusal(422));
  const onCreated = vi.fn();
  const request = {
    ...backend,
    ...imagePorts,
    saves: createWorldSaves(),
    onCreated,
    payload: {
      name: 'N',
      description: '',
      accent: '#A050FF',
      musicTheme: 'ice',
      language: 'en',
      isCampaign: false,
    },
    defaultLevels: createDefaultEditorWorldLevels(5, () => 7),
    requestId: '1',
    mapFile: new Blob(['png']),
  };
  await expect(createEditorWorld(request)).rejects.toThrow('refused');
  // onCreated has received the world although the attempt failed afterwards. Handing it back as
  // createdWorld makes the retry continue with world n; otherwise a second POST would create
  // another world.
  const world = await createEditorWorld({ ...request, createdWorld: onCreated.mock.calls[0][0] });
  // The service answered the creation with no levels, so the last id comes from the default
  // levels: 7 from the function passed in, 5 from the fifth level.
  expect(world?.levels?.at(-1)?.id).toBe('l7-5');
  expect(backend.calls).toEqual(['POST /w', 'PUT /w/n', 'PUT /w/n/map', 'PUT /w/n', 'PUT /w/n/map']);
});

it('fails a refused image removal, unless the image is gone already', async () => {
  // Answers are taken in turn: the first removal gets the 404 and resolves, the second gets the
  // 403 and throws.
  const ports = { ...service(refusal(404), refusal(403)), ...imagePorts };
  await removeWorldImage(ports, '/map');
  await expect(removeWorldImage(ports, '/map')).rejects.toThrow('refused');
});

it('stores orders one after the other, also after a failure', async () => {
  const backend = service(refusal(500));
  const reload = vi.fn();
  const { contentInTurn } = createWorldSaves();
  const { queue } = createWorldOrderSave({
    // The fixed key 'order' puts the order saves into one queue, whichever worlds they touch. With
    // keys per world, two of them could overlap.
    save: (changed) => contentInTurn('order', () => saveWorldOrder(changed, backend)),
    reload,
    isScreenActive: () => true,
    logError: nothing,
  });
  // From abc to cab, three places change, but the 500 for c ends that save before a and b are
  // sent. From cab to cba, c stays at 0, so just b at 1 and a at 2 are sent.
  await Promise.all([queue([...'cab'], [...'abc']), queue([...'cba'], [...'cab'])]);
  expect(backend.calls).toEqual(['PUT /w/c {"order":0}', 'PUT /w/b {"order":1}', 'PUT /w/a {"order":2}']);
  // The failed save reloads the list, as its generation is still current and the screen is active;
  // the successful one does not.
  expect(reload).toHaveBeenCalledOnce();
});

it('stores the next order after one that was never answered', async () => {
  const fetchWorlds = vi.fn<FetchWorlds>(async () => Response.json({}));
  // Applies to the first request alone; later ones fall back to the successful answer above.
  fetchWorlds.mockImplementationOnce(createSilentBackend().request);
  const { contentInTurn } = createWorldSaves();
  const { queue } = createWorldOrderSave({
    save: (changed) =>
      contentInTurn('order', () => saveWorldOrder(changed, { fetchWorlds, worldsApi: '/w' })),
    reload: nothing,
    isScreenActive: () => true,
    logError: nothing,
  });
  // Neither save is awaited here: the first can't end before the timers run, so awaiting it would
  // keep the test from reaching the line that runs them.
  void queue([...'ba'], [...'ab']);
  void queue([...'ab'], [...'ba']);
  await vi.runAllTimersAsync();
  // The first save gives up at b and doesn't send a. The second then stores a at 0 and b at 1,
  // which gives b, a, b.
  expect(fetchWorlds.mock.calls.map(([url]) => url)).toEqual(['/w/b', '/w/a', '/w/b']);
});

it('keeps a world that a campaign holds', async () => {
  const [showWorldError, removeWorld] = [vi.fn(), vi.fn()];
  const { perform } = createDeletion(
    { ...service(refusal(409, 'WORLD_IN_CAMPAIGN')), removeWorld },
    { showWorldError },
  );
  // The elements are awaited from left to right, so 'held' takes the prepared 409 and 'free' gets
  // the default success.
  expect([await perform('held'), await perform('free')]).toEqual([false, true]);
  expect(showWorldError.mock.calls).toEqual([[1, 'campaigns.worldLocked']]);
  expect(removeWorld.mock.calls).toEqual([['free']]);
});

it('ends a deletion that is never answered, and takes a world that is gone by then for deleted', async () => {
  const [showWorldError, removeWorld, closeDialog] = [vi.fn(), vi.fn(), vi.fn()];
  const fetchWorlds = vi.fn<FetchWorlds>(async () => refusal(404));
  fetchWorlds.mockImplementationOnce(createSilentBackend().request);
  const { perform } = createDeletion({ fetchWorlds, removeWorld, closeDialog }, { showWorldError });
  // Left pending on purpose: the request has to be under way before the timers are run to end it.
  const lost = perform('w');
  await vi.runAllTimersAsync();
  expect([await lost, showWorldError.mock.calls]).toEqual([false, [[1, 'editor.deleteWorldError']]]);
  // The second attempt meets the 404 and counts as a success: the world leaves the list and the
  // dialog closes. [[]] stands for one call without arguments.
  expect([await perform('w'), removeWorld.mock.calls, closeDialog.mock.calls]).toEqual([true, [['w']], [[]]]);
});

it.each([
  ['the level screen', true, 1],
  ['another world', false, 0],
])(
  'a world whose dialog has made way is gone all the same, and %s closes: %s',
  async (_, isOpen, closings) => {
    const [removeWorld, closeDialog, closeLevelEditor] = [vi.fn(), vi.fn(), vi.fn()];
    // isCurrent answers false, as when the dialog has been given to something else while the
    // deletion ran. The world must still leave the list, but the dialog now on show must stay
    // open.
    const { perform } = createDeletion(
      { isOpen: () => isOpen, removeWorld, closeDialog, closeLevelEditor },
      { isCurrent: () => false },
    );
    expect(await perform('w')).toBe(true);
    expect([removeWorld, closeDialog, closeLevelEditor].map(({ mock }) => mock.calls.length)).toEqual([
      1,
      0,
      closings,
    ]);
  },
);

/**
 * Sets up the controller with a fresh button, confirmations that agree at once and a translation
 * that returns its key. `levelsSave` decides how saving the levels ends; the answers are for the
 * requests after that.
 */
function publication(world: EditorWorld, levelsSave: boolean, ...answers: Response[]) {
  document.body.innerHTML = '<button id="btn-cw-publish"></button>';
  const backend = service(...answers);
  const alertUser = vi.fn();
  const screen = {
    isAdminWriteMode: vi.fn(() => false),
    setReadOnly: vi.fn(),
    closeEditor: vi.fn(),
    commitSavedMetadata: vi.fn(),
  };
  // Tests change this object while an operation is waiting, to imitate what the designer or
  // another save does meanwhile.
  const context = {
    modalWorld: world as EditorWorld | null,
    modalWorldId: 'w' as string | null,
    currentWorld: world,
    campaignMode: false,
    dirty: true,
    savingLevels: false,
    generation: 1,
  };
  const saves = createWorldSaves();
  const controller = createEditorWorldPublicationController({
    ...backend,
    saves,
    isSavingLevels: () => context.savingLevels,
    document,
    alertUser,
    translate: String,
    reportError: nothing,
    // A new copy at each call: the controller sees later changes when it asks again, while a copy
    // it already holds stays as it was.
    getContext: () => ({ ...context, setDirty: nothing }),
    confirmPublish: async () => true,
    confirmWithdraw: async () => true,
    saveWorld: async () => true,
    async saveLevels() {
      // Puts a new world object in place even when the save fails. A test must therefore read
      // context.currentWorld afterwards, as the object it passed in is no longer the current one.
      Object.assign(context, { dirty: !levelsSave, currentWorld: { ...world } });
      return levelsSave;
    },
    isAdminPending: () => true,
    isModerationActive: () => false,
    closeModal: nothing,
    renderLevels: nothing,
    renderGrid: nothing,
    renderConfig: nothing,
    ...screen,
    reloadWorlds: nothing,
  });
  return {
    ...controller,
    saves,
    screen,
    calls: backend.calls,
    context,
    alertUser,
    button: document.querySelector('button'),
  };
}

it.each([true, false])('publishes a changed world only once it is saved (saved: %s)', async (saved) => {
  const { publish, calls, context, button } = publication(smallWorld(), saved);
  await publish();
  expect(calls).toEqual(saved ? ['PUT /w/w {"isPublic":true}'] : []);
  // The button has to be usable again in both cases, or a failed save would leave the designer
  // unable to retry.
  expect([context.currentWorld.isPublic === true, button?.disabled]).toEqual([saved, false]);
});

// Each outcome is the state in which the save under way leaves the editor. Still dirty but with a
// world of revision 2, it has stored something and newer changes remain, so they are saved and the
// world is published. Still dirty with the same world, it has stored nothing, and publishing
// stops. The last row has no levels save under way, so the same empty outcome leads to a save.
it.each([
  ['publishes a world once the save under way has stored its levels', { dirty: false }, true],
  [
    'saves what was changed during the save under way',
    { currentWorld: { ...smallWorld(), contentRevision: 2 } },
    true,
  ],
  ['does not repeat a save under way that failed, or that the designer has called off', {}, false],
  ['saves the levels after settings that were as they are stored', {}, true, false],
])('%s', async (_, outcome, isPublished, savingLevels = true) => {
  const { publish, saves, calls, context, button } = publication(smallWorld(), true);
  context.savingLevels = savingLevels;
  let endSave = nothing;
  // With no earlier save of 'w', contentInTurn starts this one at once, so endSave is already set
  // when publish joins the queue behind it.
  void saves.contentInTurn('w', () => new Promise<void>((resolve) => (endSave = resolve)));
  const published = publish();
  // The label shows that publish has begun; the empty log after it proves that it is waiting for
  // its turn.
  await vi.waitUntil(() => button?.textContent === 'worlds.publishing');
  expect(calls).toEqual([]);
  // The state must change before the turn ends, since publish looks at it as soon as it may go on.
  Object.assign(context, outcome);
  endSave();
  await published;
  expect([calls, button?.disabled]).toEqual([isPublished ? ['PUT /w/w {"isPublic":true}'] : [], false]);
});

it('locks a published world even when its dialog was closed on the way', async () => {
  const { publish, context, screen } = publication(smallWorld(), true);
  // Imitates a dialog closed during publication: its world is gone and the generation has moved
  // from 1 to 2. The editor must be locked all the same.
  screen.commitSavedMetadata.mockImplementation(() => {
    Object.assign(context, { modalWorld: null, modalWorldId: null, generation: 2 });
  });
  await publish();
  expect(screen.setReadOnly).toHaveBeenCalledWith(true);
});

it('finds a world published whose publication got no answer, and sends nothing that would be refused', async () => {
  const lost = Response.json({}, { status: 504 });
  const { publish, calls, context, screen } = publication(
    smallWorld(),
    true,
    lost,
    Response.json({ isPublic: true }),
  );
  await publish();
  expect(screen.setReadOnly).not.toHaveBeenCalled();
  // Saving the levels would set this back to false. That it is still true at the end proves that
  // the second attempt did not save them, which a published world would have refused.
  context.dirty = true;
  await publish();
  expect(calls).toEqual(['PUT /w/w {"isPublic":true}', 'undefined /w/w', 'PUT /w/w {"isPublic":true}']);
  expect([context.dirty, screen.setReadOnly.mock.calls]).toEqual([true, [[true]]]);
});

it('leaves a world public when its withdrawal is refused', async () => {
  const world = { ...smallWorld(), isPublic: true };
  const { withdraw, button, alertUser } = publication(world, true, refusal(409, 'WORLD_IN_CAMPAIGN'));
  await withdraw(button);
  // The label is back at the one for a public world, so the withdrawal can be tried again.
  expect([world.isPublic, button?.textContent]).toEqual([true, 'worlds.hide']);
  expect(alertUser).toHaveBeenCalledWith('campaigns.worldLocked');
});

it.each([false, true])("edits a retired world on, unless it is somebody else's (%s)", async (isForeign) => {
  const { withdraw, button, screen } = publication({ ...smallWorld(), isPublic: true }, true);
  // The controller holds this same mock, so setting its answer after creation still takes effect.
  screen.isAdminWriteMode.mockReturnValue(isForeign);
  await withdraw(button);
  expect(screen.setReadOnly.mock.calls).toEqual(isForeign ? [] : [[false]]);
  expect(screen.closeEditor).toHaveBeenCalledTimes(Number(isForeign));
});

it('approves only the state that was looked at', async () => {
  const world = { ...smallWorld(), isPublic: true, approved: false, contentRevision: 4, mapTs: 7 };
  const { moderate, calls, context, alertUser } = publication(world, true, refusal(409, 'WORLD_CHANGED'));
  // The context starts out dirty, and a world with unsaved changes is not approved, as the next
  // test shows; without this line no request would be sent.
  context.dirty = false;
  await moderate(true);
  // The request names the revision and both image stamps that were on show, with 0 for the
  // background that this test gives no stamp. The service can thus refuse if any of them has moved
  // on.
  expect(calls).toEqual(['PUT /w/w {"approved":true,"contentRevision":4,"bgTs":0,"mapTs":7}']);
  expect([world.approved, alertUser.mock.calls]).toEqual([false, [['worlds.changedDialogTitle']]]);
});

it('rejects a world with unsaved changes, but never approves it', async () => {
  const { moderate, calls } = publication({ ...smallWorld(), isPublic: true }, true);
  await moderate(true);
  await moderate(false);
  // The single request belongs to the rejection; the approval before it sent nothing because the
  // context is dirty.
  expect(calls).toEqual(['PUT /w/w {"isPublic":false,"approved":false}']);
});

it('declines a waiting confirmation when another is asked', async () => {
  document.body.innerHTML = '<div id="editor-publish-world-dialog"></div>';
  const dialog = createEditorPublishDialogController({
    document,
    translate: String,
    ensureDialogs: nothing,
    // The callback is not run, so the class expected below has to be set without waiting for a
    // frame.
    requestFrame: () => 1,
    cancelFrame: nothing,
  });
  // The first promise can't be awaited before the second call, because it is that call which
  // settles it with false. close(true) then answers the withdrawal.
  const answers = [dialog.confirmPublish(), dialog.confirmWithdraw()];
  expect(document.querySelector('div')?.className).toBe('is-withdraw open');
  dialog.close(true);
  expect(await Promise.all(answers)).toEqual([false, true]);
});
