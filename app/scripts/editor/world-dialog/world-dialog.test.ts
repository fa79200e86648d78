// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { smallWorld } from '../document/document.fixture';
import { prepareEditorTextSave } from '../document/text-edits';
import type { EditorWorld } from '../document/types';
import { retainWorldModalWhile } from './view';
import { element, wireWorldDialog } from './world-dialog.fixture';

type Dialog = ReturnType<typeof wireWorldDialog>;

/**
 * Its content doesn't matter, since the test itself answers for the decoder.
 */
const file = new File(['x'], 'x.png');
const image = (dataUrl: string) => ({ file, dataUrl });
const pictureOf = (id: string) => element(id).querySelector('img')?.getAttribute('src');
const lines = (dialog: Dialog) => dialog.service.requests.map(({ line }) => line);
/**
 * Goes by the class and not by `hidden`. The markup must exist, so ask only after a first opening
 * and before the delayed removal.
 */
const isShown = () => element('create-world-modal').classList.contains('active');
const refusal = (code: string) => Response.json({ code }, { status: 422 });

/**
 * The state is set before the opening, so that the dialog is already built up under it. `fields`
 * replace those of the small world one by one.
 */
function editing(fields: EditorWorld = {}, state: Partial<Dialog['interactionState']> = {}): Dialog {
  const dialog = wireWorldDialog({ ...smallWorld(), ...fields });
  Object.assign(dialog.interactionState, state);
  dialog.screen.openEdit(dialog.world);
  return dialog;
}

/**
 * The handler must have asked for its decoding before it first yields; otherwise `pop` finds
 * nothing and the wait never ends. `pop` takes the newest request, so an older one that a test
 * left open stays open.
 */
async function choose(dialog: Dialog, handler: 'handleBackgroundFile' | 'handleMapFile', dataUrl: string) {
  const taken = dialog.screen[handler](file);
  dialog.decoding.pop()?.(image(dataUrl));
  await taken;
}

// The fake clock has to be there before a dialog is wired. Replacing the body also disconnects the
// markup of the test before: the view remembered for this document is then no longer connected,
// and the next opening mounts a fresh one.
beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="start-screen"></div>';
});
afterEach(() => vi.useRealTimers());

describe('the modes of the world dialog', () => {
  /** The visible footer; a disabled button stands in brackets. */
  const footer = () =>
    [...document.querySelectorAll<HTMLButtonElement>('.create-world-actions button')]
      .filter((button) => button.style.display !== 'none')
      .map(({ id, disabled }) => (disabled ? `(${id.slice(7)})` : id.slice(7)))
      .join(' ');
  const admin = { adminWriteMode: true };
  const moderating = { ...admin, moderationEditing: true };
  const approved = { isPublic: true, approved: true };

  // The columns are the name, the world's fields, the interaction state, the expected footer,
  // whether the dialog is locked and whether its requests count as moderation. Publishing locks a
  // world and editing in moderation unlocks it again, but read-only wins over both.
  it.each([
    ['private', {}, {}, 'delete publish create', false, false],
    ['published', { isPublic: true }, {}, '(delete) publish (create)', true, false],
    ['in review', { isPublic: true }, admin, 'delete reject approve', true, false],
    ['edited in review', { isPublic: true }, moderating, 'delete reject approve', false, true],
    ['moderated', approved, moderating, 'delete publish create', false, true],
    [
      'moderated, read-only',
      approved,
      { ...moderating, readOnly: true },
      '(delete) publish (create)',
      true,
      false,
    ],
  ])('%s', (_name, fields, state, buttons, locked, moderated) => {
    const { policy, seen } = editing(fields, state);
    // The ids lose the seven characters of `btn-cw-`, so `btn-cw-delete` reads `delete`, or
    // `(delete)` while it is disabled.
    expect(footer()).toBe(buttons);
    expect(document.querySelector('.cw-music-option')?.hasAttribute('disabled')).toBe(locked);
    // A locked dialog has no name field to type into, so the focus starts on the button that
    // closes it.
    expect(document.activeElement?.id).toBe(locked ? 'btn-cw-close' : 'cw-name');
    expect(policy.assetMutationUrl('w', 'map').endsWith('?adminModeration=1')).toBe(moderated);
    // Called past the button, so the policy itself has to refuse. The expectation follows from the
    // footer: `(delete)` doesn't start with `delete`, hence nothing may be deleted.
    policy.deleteWorld();
    expect(seen.deleted).toEqual(buttons.startsWith('delete') ? ['w'] : []);
  });

  it('forgets the lock and the campaign box of the opening before', () => {
    const { screen } = editing({ isPublic: true });
    // Neither opening is preceded by a close. The first has to shed the lock of the published
    // world, the second the campaign box of the first.
    screen.openCreate(true);
    screen.openCreate(false);
    expect([footer(), element('cw-is-campaign').checked, element('cw-name').disabled]).toEqual([
      'cancel create',
      false,
      false,
    ]);
  });

  it('goes back one layer at a time, in the end to what had the focus, as a save does', async () => {
    const { screen, save, world } = editing();
    // Closed and opened anew, so that the opener has the focus at the moment of opening and is
    // what the dialog must return to.
    screen.close();
    const opener = document.body.appendChild(document.createElement('button'));
    opener.focus();
    screen.openEdit(world);
    const back = () =>
      element('cw-name').dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    // The palette is a layer of its own: the first Escape closes just that and leaves the dialog,
    // the second closes the dialog.
    element('cw-color-swatch').click();
    back();
    expect(isShown()).toBe(true);
    expect(document.activeElement).not.toBe(opener);
    back();
    expect([isShown(), document.activeElement]).toEqual([false, opener]);

    // The opener has the focus again by now, so a save that closes the dialog is held to the same
    // return as Escape.
    screen.openEdit(world);
    expect(await save.edit()).toBe(true);
    expect([isShown(), document.activeElement]).toEqual([false, opener]);
  });

  it('stays until its world is published, unless the game itself closes it', async () => {
    const { screen, decisions, world } = editing();
    let finish = () => {};
    // Each click on publish puts a new resolver into `finish`; a promise that is left pending here
    // is a publication that hasn't ended.
    decisions.publish = () => new Promise<void>((done) => (finish = done));
    const close = () => element('btn-cw-close').click();
    element('btn-cw-publish').click();
    // The action runs only after the click handler, so the queue must be let through once before
    // the dialog counts as publishing.
    await vi.advanceTimersByTimeAsync(0);
    close();
    expect(isShown()).toBe(true);
    // What is typed now would be in no request.
    const accepts = (id: string) => !element(id).closest('[inert]');
    // An element inside an inert part takes no input. While the world is being published only the
    // close button is outside such a part, though pressing it has no effect yet.
    const usable = () => ['cw-name', 'btn-cw-create', 'btn-cw-close'].filter(accepts);
    expect(usable()).toEqual(['btn-cw-close']);
    // The screen's own close isn't held back by the publication, and the opening after it starts
    // with all three controls usable although the old promise is still pending.
    screen.close();
    screen.openEdit(world);
    expect(usable()).toHaveLength(3);
    close();
    expect(isShown()).toBe(false);

    // The service never answers.
    screen.openEdit(world);
    element('btn-cw-publish').click();
    close();
    // The dialog is held for thirty seconds at most: after 29,000 ms the close button still does
    // nothing, after another 1,000 ms it works, with the publication still unanswered.
    await vi.advanceTimersByTimeAsync(29_000);
    close();
    expect(isShown()).toBe(true);
    await vi.advanceTimersByTimeAsync(1000);
    close();
    expect(isShown()).toBe(false);

    screen.openEdit(world);
    // Once the publication has ended, the focus returns to the button that started it, but goes to
    // the name field if the name is blank by then. The dialog stays open between the two rounds.
    for (const [name, focused] of [
      ['Garden', 'btn-cw-publish'],
      [' ', 'cw-name'],
    ]) {
      element('btn-cw-publish').click();
      element('cw-name').value = name!;
      (document.activeElement as HTMLElement).blur();
      await vi.advanceTimersByTimeAsync(0);
      finish();
      await vi.advanceTimersByTimeAsync(0);
      expect([usable().length, document.activeElement?.id]).toEqual([3, focused]);
    }
    close();
    expect(isShown()).toBe(false);
  });

  it('keeps its markup until half a second after a retained action, even a failed one', async () => {
    const { screen } = editing();
    // Fails after two seconds of the fake clock, and so outlasts the closing below, which comes at
    // once.
    const slow = () => new Promise((_, reject) => setTimeout(reject, 2000, new Error('late')));
    // The expectation is attached before the clock moves, so the rejection is already handled when
    // it comes.
    const failure = expect(retainWorldModalWhile(slow, document)).rejects.toThrow('late');
    // One action is pending, so the release merely hides the markup and leaves its request behind.
    // When the action settles, the release runs again and starts its delay of 500 ms: 2000 + 500 =
    // 2500, hence still there at 2499 and gone one millisecond later.
    screen.close();
    await vi.advanceTimersByTimeAsync(2499);
    // Even without the editor's styles.
    expect(element('create-world-modal').hidden).toBe(true);
    await vi.advanceTimersByTimeAsync(1);
    expect(element('create-world-modal')).toBeNull();
    await failure;
  });
});

describe('the pictures', () => {
  it('are chosen and removed by keyboard, too, unless the world is published', async () => {
    const dialog = editing();
    const [map, removeButton] = [element('cw-map-preview'), element('btn-remove-map')];
    const press = (target: HTMLElement, key: string, repeat = false) =>
      target.dispatchEvent(new KeyboardEvent('keydown', { key, repeat, bubbles: true }));
    expect(map.tabIndex).toBe(0);
    // Enter and the space bar ask for a file, a held key doesn't ask again: three presses make two
    // requests.
    press(map, 'Enter');
    press(map, 'Enter', true);
    press(map, ' ');
    await choose(dialog, 'handleMapFile', 'map');
    removeButton.focus();
    // Enter on the removal button must not count as a press on the map as well, so the list of
    // requested files still has two entries.
    press(removeButton, 'Enter');
    expect(dialog.seen.filesAsked).toEqual(['map', 'map']);
    // Once the picture has gone, the focus is expected on the map's preview, so that the keyboard
    // user keeps a place in the dialog.
    removeButton.click();
    expect(document.activeElement).toBe(map);
    dialog.screen.openEdit({ ...dialog.world, isPublic: true });
    expect(map.tabIndex).toBe(-1);
  });

  it('takes only the newest file, which a change of pack leaves alone', async () => {
    const dialog = editing();
    // The second load overtakes the first, whose `isCurrent` is false from then on. The answers
    // come in reverse order, so a dialog that simply took the latest answer would end up with
    // `first`.
    const loads = [dialog.screen.handleBackgroundFile(file), dialog.screen.handleBackgroundFile(file)];
    dialog.decoding[1]?.(image('second'));
    dialog.decoding[0]?.(image('first'));
    await Promise.all(loads);
    // A new pack redraws only what has no picture of its own: the map changes to the pack's art,
    // the chosen background stays until it is removed.
    document.querySelector<HTMLElement>('[data-asset-pack="steampunk"]')?.click();
    expect(pictureOf('cw-bg-content')).toBe('second');
    expect(pictureOf('cw-map-content')).toContain('steampunk');
    element('btn-remove-bg').click();
    expect(pictureOf('cw-bg-content')).toContain('steampunk');
  });

  it('lets a file of the same name be chosen again', () => {
    const dialog = editing();
    const input = element('cw-map-file');
    // Own properties shadow the input's accessors, as a script can't give a file input a path.
    // `value` is writable so that the handler can empty it.
    Object.defineProperties(input, {
      files: { value: [file] },
      value: { value: 'C:\\fakepath\\x.png', writable: true },
    });
    input.dispatchEvent(new Event('change'));
    // Browsers report no change when the same file is picked while the input still holds it, so
    // the value must be empty after each choice.
    expect([dialog.decoding.length, input.value]).toEqual([1, '']);
  });

  it('shows a refusal for a while, and keeps the map chosen before', async () => {
    const dialog = editing();
    await choose(dialog, 'handleMapFile', 'good');
    const refused = dialog.screen.handleMapFile(file);
    // Refused by the decoder, so there is no new data. The message is the bare key because
    // `translate` returns what it is given.
    dialog.decoding.pop()?.({ error: 'square' });
    await refused;
    expect(element('cw-map-placeholder').textContent).toBe('createWorld.mapErrSquare');
    // The clock is moved past the time the message stands. The placeholder then gives way to the
    // map chosen before, whose data the refusal must have left in the session.
    vi.advanceTimersByTime(3200);
    expect([element('cw-map-placeholder').style.display, dialog.session.mapDataUrl]).toEqual([
      'none',
      'good',
    ]);
  });

  it('writes nothing over a background that was taken while a refusal stood', async () => {
    const dialog = editing();
    const refused = dialog.screen.handleBackgroundFile(file);
    dialog.decoding.pop()?.({ error: 'type' });
    await refused;
    expect(element('cw-bg-placeholder').style.display).toBe('');
    await choose(dialog, 'handleBackgroundFile', 'good');
    // The refusal's time runs out after the new background has been taken. Its end must not bring
    // the placeholder back over the picture.
    vi.advanceTimersByTime(3200);
    expect(element('cw-bg-placeholder').style.display).toBe('none');
  });

  // The columns are the place of the drop, whether a save is running and how many files are taken.
  // Two files are dropped each time, but at most one goes to the decoder.
  it.each([
    ['cw-bg-preview', false, 1],
    ['cw-bg-preview', true, 0],
    ['cw-name', false, 0],
  ])('keeps files dropped on %s (busy: %s) from the page', (id, busy, taken) => {
    const dialog = editing();
    const beneath = vi.fn();
    // The dialog sits inside this element, so a drop that bubbled on would be heard here and could
    // reach the page beneath.
    element('start-screen').addEventListener('drop', beneath);
    element('btn-cw-create').disabled = busy;
    // Only a cancelable event can have its default prevented; left to itself, a browser would open
    // the dropped file in place of the page.
    const drop = new Event('drop', { bubbles: true, cancelable: true });
    element(id).dispatchEvent(
      Object.assign(drop, { dataTransfer: { types: ['Files'], files: [file, file] } }),
    );
    expect([drop.defaultPrevented, beneath.mock.calls.length, dialog.decoding.length]).toEqual([
      true,
      0,
      taken,
    ]);
  });
});

describe('saving', () => {
  it('sends untouched texts as they are stored, however long, and a changed one as typed', async () => {
    const stored = {
      name: { en: 'The garden of the long name', es: 'Jardín' },
      description: 'x'.repeat(200),
    };
    const { save, service } = editing(stored);
    // Stays open, so that both saves belong to one opening: the first with untouched fields, the
    // second with a changed name.
    await save.edit({ closeAfter: false });
    element('cw-name').value = ' Park ';
    await save.edit();
    // The untouched name goes out with both of its languages. The typed one is trimmed from ` Park
    // ` to `Park` and replaces them by a single text, while the description is still sent in full.
    expect(service.requests.map(({ body }) => body)).toMatchObject([stored, { ...stored, name: 'Park' }]);
  });

  /** A world in two languages; `speak` changes that of the page. */
  function editingInEnglish(fields: EditorWorld) {
    // Both functions given to the dialog read this variable at each call, so one assignment
    // changes the texts and the language reported to the service.
    let language = 'en';
    const texts: Record<string, Record<string, string>> = {
      'settings.language': { en: 'Language', es: 'Idioma' },
      'createWorld.mapAiHelpTitle': { en: 'Your map', es: 'Tu mapa' },
    };
    const dialog = wireWorldDialog(
      { ...smallWorld(), ...fields },
      (key) => texts[key]?.[language] ?? key,
      () => language,
    );
    // The variable changes first, so whatever reacts to the page's `lang` already finds the new
    // language.
    const speak = (next: string) => {
      language = next;
      document.documentElement.lang = next;
    };
    dialog.screen.openEdit(dialog.world);
    return { ...dialog, speak };
  }

  it('keeps both languages of an untouched text when the language changes, and what has been typed', async () => {
    const name = { en: 'Garden', es: 'Jardín' };
    const dialog = editingInEnglish({ name, description: { en: 'Green', es: 'Verde' } });
    // Typed before the language changes: this field must keep its text, while the untouched name
    // beside it switches to its stored Spanish.
    element('cw-description').value = 'Muy verde';
    document.querySelector<HTMLElement>('[data-cw-help="map"]')?.click();
    dialog.speak('es');
    await vi.waitFor(() => expect(element('cw-name').value).toBe('Jardín'));
    expect(element('cw-ai-help-title').textContent).toBe('Tu mapa');
    await dialog.save.edit();
    // The name is sent as the pair that was stored and not as the Spanish text shown. The typed
    // description is one text, sent with the language that holds at the time of saving.
    expect(dialog.service.requests[0]?.body).toMatchObject({
      name,
      description: 'Muy verde',
      language: 'es',
    });
  });

  it('lets what was typed follow the language once it is saved', async () => {
    const dialog = editingInEnglish({ name: { en: 'Garden', es: 'Jardín' } });
    const name = { en: 'Park', es: 'Parque' };
    dialog.service.answer = () => Response.json({ world: { name } });
    dialog.decisions.publish = () => dialog.save.edit({ closeAfter: false });
    // The trailing space makes the field differ from the trimmed text that is stored. It must
    // count as saved all the same, or the field would keep `Park ` when the language changes.
    element('cw-name').value = 'Park ';
    element('btn-cw-publish').click();
    await vi.waitFor(() => expect(element('btn-cw-create').disabled).toBe(false));
    await vi.advanceTimersByTimeAsync(0);
    dialog.speak('es');
    await vi.waitFor(() => expect(element('cw-name').value).toBe('Parque'));
  });

  it('gives a failed save its focus back as soon as the notice about it is closed', async () => {
    const dialog = editing();
    // The fixture only records notices, so the answer puts an open one into the page itself. The
    // focus must wait for it to go.
    dialog.service.answer = () => {
      document.body.insertAdjacentHTML('beforeend', '<div id="editor-notice-dialog" class="open"></div>');
      return new Response(null, { status: 500 });
    };
    // A button that is busy has no focus.
    element('cw-name').blur();
    element('btn-cw-create').click();
    await vi.advanceTimersByTimeAsync(100);
    expect(document.activeElement).toBe(document.body);
    // Nothing but the removal of the notice tells the dialog that it may take the focus back.
    element('editor-notice-dialog').remove();
    await vi.advanceTimersByTimeAsync(100);
    expect(document.activeElement?.id).toBe('btn-cw-create');
  });

  it('leaves a question about the world its dialog until it is answered', async () => {
    const dialog = editing();
    // The reply itself is the default success. What keeps the dialog open is the question that
    // stands by the time the save ends, and the focus must stay on its button.
    dialog.service.answer = () => {
      const question = '<div id="editor-delete-level-dialog" class="open"><button id="no"></button></div>';
      document.body.insertAdjacentHTML('beforeend', question);
      element('no').focus();
      return undefined;
    };
    element('btn-cw-create').click();
    await vi.advanceTimersByTimeAsync(100);
    expect([isShown(), element('btn-cw-create').disabled, document.activeElement?.id]).toEqual([
      true,
      false,
      'no',
    ]);
    // Removing the question doesn't close the dialog by itself: it takes another save, during
    // which no question comes up.
    element('editor-delete-level-dialog').remove();
    dialog.service.answer = () => undefined;
    element('btn-cw-create').click();
    await vi.advanceTimersByTimeAsync(0);
    expect(isShown()).toBe(false);
  });

  it('lets a world be published again as soon as its save has ended, even a failed one', async () => {
    const dialog = editing();
    const publish = vi.fn();
    dialog.decisions.publish = publish;
    let refuse = (_: Response) => {};
    dialog.service.answer = () => new Promise((answer) => (refuse = answer));
    element('btn-cw-create').click();
    await vi.advanceTimersByTimeAsync(0);
    // Pressed while the save is still unanswered, so it is ignored and not kept for later: even
    // after the failure below nothing is published until the button is pressed again.
    element('btn-cw-publish').click();
    refuse(new Response(null, { status: 500 }));
    await vi.advanceTimersByTimeAsync(0);
    expect(publish).not.toHaveBeenCalled();
    element('btn-cw-publish').click();
    await vi.advanceTimersByTimeAsync(0);
    expect(publish).toHaveBeenCalledOnce();
  });

  it('sends nothing without a name, and one request for two presses', async () => {
    const dialog = editing();
    element('cw-name').value = '  ';
    expect(await dialog.save.edit()).toBe(false);
    element('cw-name').value = 'Park';
    // The second call finds the first still running and returns false at once, without a request.
    // The blank name before it sent nothing either, which leaves one line in all.
    expect(await Promise.all([dialog.save.edit(), dialog.save.edit()])).toEqual([true, false]);
    expect(lines(dialog)).toEqual(['PUT /worlds/w']);
  });

  // The last columns are the requests of the first and the second save. A created world gets the
  // id `new` from the default reply, so its second save has to be an edit of `/worlds/new` and not
  // another creation.
  it.each([
    ['edited', 'PUT /worlds/w', 'PUT /worlds/w'],
    ['new', 'POST /worlds', 'PUT /worlds/new'],
  ])('stays open for what is typed into the %s world during a save', async (kind, first, second) => {
    const dialog = wireWorldDialog();
    if (kind === 'new') dialog.screen.openCreate(false);
    else dialog.screen.openEdit(dialog.world);
    element('cw-name').value = 'Park';
    const saved = dialog.save.create();
    // Typed after the save was started and before it has ended. Closing now would lose the text,
    // so the dialog stays open and the second save carries it.
    element('cw-description').value = 'Green';
    await saved;
    expect([isShown(), element('btn-cw-create').disabled]).toEqual([true, false]);
    await dialog.save.create();
    expect(isShown()).toBe(false);
    expect(lines(dialog)).toEqual([first, second]);
    expect(dialog.service.requests[1].body).toMatchObject({ name: 'Park', description: 'Green' });
  });

  it('waits for an image, and leaves nothing that undo could take back', async () => {
    const dialog = editing({ mapCustom: true, mapTs: 1 });
    // Gives the history one step, so that the undo below has something of the level screen to take
    // back.
    dialog.place('13,1', 'circle');
    element('cw-name').value = 'Park';
    element('btn-remove-map').click();
    // Not awaited, as its decoding is answered only after the save has begun; the save has to wait
    // for it.
    void dialog.screen.handleBackgroundFile(file);
    const saved = dialog.save.edit();
    dialog.decoding.pop()?.(image('new'));
    expect(await saved).toBe(true);
    // The settings go first, then the background, then the map, whether an image is stored or
    // removed.
    expect(lines(dialog)).toEqual(['PUT /worlds/w', 'PUT /worlds/w/background', 'DELETE /worlds/w/map']);
    // Takes back the placed object and nothing of the save: the name, the background's `bgTs` of 7
    // from the default reply and the removed map stay, and the world equals its saved state again.
    dialog.history.undo();
    expect(dialog.editorDocument.currentWorld).toMatchObject({ name: 'Park', bgTs: 7, mapCustom: false });
    expect([dialog.editorDocument.dirty, isShown()]).toEqual([false, false]);
  });

  it('stores what stood in a dialog that was closed while it waited for an image', async () => {
    const dialog = editing();
    element('cw-name').value = 'Park';
    await choose(dialog, 'handleMapFile', 'data:map');
    // This decoding is never answered. Closing finishes every load, which ends the save's wait,
    // and the background that never became ready is left out of the requests.
    void dialog.screen.handleBackgroundFile(file);
    const saved = dialog.save.edit();
    dialog.screen.close();
    await saved;
    expect(lines(dialog)).toEqual(['PUT /worlds/w', 'PUT /worlds/w/map']);
    // The name and the map were complete before the closing, so both must reach the service and
    // the open world.
    expect(dialog.editorDocument.currentWorld).toMatchObject({ name: 'Park', mapCustom: true });
  });

  it('knows of a background that was stored before the map was refused', async () => {
    const dialog = editing();
    await choose(dialog, 'handleBackgroundFile', 'bg');
    await choose(dialog, 'handleMapFile', 'map');
    dialog.service.answer = (line) => (line.endsWith('map') ? refusal('EDITOR_STRIKES_BLOCKED') : undefined);
    expect(await dialog.save.edit()).toBe(false);
    expect(dialog.seen).toMatchObject({
      errors: ['Failed to save world changes'],
      moderation: [{ blockedOnly: true }],
    });
    // The save as a whole failed, but its background is in the service. The saved record has to
    // know that, or the removal below would have nothing to delete.
    expect(dialog.editorDocument.savedWorld?.bgCustom).toBe(true);
    element('btn-remove-bg').click();
    element('btn-remove-map').click();
    await dialog.save.edit();
    // The first save made three requests: settings, background and map. After them come the
    // settings again and one removal, since the refused map was never stored.
    expect(lines(dialog).slice(3)).toEqual(['PUT /worlds/w', 'DELETE /worlds/w/background']);
  });

  // The columns are the end of the failing path, the status, the expected moderation dialogs and
  // the expected notices. A rejected image is told by the moderation dialog in place of the
  // notice, never by both.
  it.each([
    ['', 500, [], ['editor.saveFailed']],
    ['/map', 500, [], ['editor.saveFailed']],
    ['/map', 422, [{ blockedOnly: false }], []],
  ])('tells once that the request to …%s ended with %i', async (path, status, moderation, notices) => {
    const dialog = wireWorldDialog();
    const code = status === 422 ? 'IMAGE_MODERATION_REJECTED' : 'SERVER_ERROR';
    dialog.service.answer = (line) =>
      line.endsWith(path || line) ? Response.json({ code }, { status }) : undefined;
    // Runs the same failure for a new world and for an existing one, in one dialog after the
    // other.
    for (const open of [() => dialog.screen.openCreate(false), () => dialog.screen.openEdit(dialog.world)]) {
      open();
      element('cw-name').value = 'Park';
      await choose(dialog, 'handleMapFile', 'map');
      // Emptied in place, because the fixture's callbacks push into these same arrays. The
      // comparison below includes their length, so a failure told twice would show.
      dialog.seen.notices.length = 0;
      dialog.seen.moderation.length = 0;
      await dialog.save.create();
      expect(dialog.seen).toMatchObject({ moderation, notices });
      expect([isShown(), element('btn-cw-create').disabled]).toEqual([true, false]);
    }
  });

  it('takes no save of its own for one of another window after an image was refused', async () => {
    const dialog = editing({ contentRevision: 4 });
    await choose(dialog, 'handleMapFile', 'map');
    dialog.service.answer = (line) =>
      line.endsWith('map')
        ? refusal('IMAGE_MODERATION_REJECTED')
        : Response.json({ world: { name: { en: 'Park' }, contentRevision: 5 } });
    element('cw-name').value = 'Park';
    expect(await dialog.save.edit()).toBe(false);
    // The settings were stored under revision 5 before the image was refused. Both records must
    // take that number although the save returns false; with 4 the next save would be taken for
    // one that clashes with another window's.
    expect(dialog.editorDocument).toMatchObject({
      currentWorld: { name: { en: 'Park' }, contentRevision: 5 },
      savedWorld: { name: { en: 'Park' }, contentRevision: 5 },
    });
  });

  it('takes no save of the levels that ended meanwhile for one of another window', async () => {
    const dialog = editing({ contentRevision: 4 });
    dialog.service.answer = () => {
      // A request is noted before it is answered, so the count is 1 during the first answer and 2
      // during the second.
      if (dialog.service.requests.length > 1) return Response.json({ world: { contentRevision: 6 } });
      // The open world itself has moved on to revision 5, the number the service reports. The
      // conflict is thus this window's own doing, and the save repeats its request with 5 without
      // asking. Had it asked, the fixture's refusal would have ended it.
      Object.assign(dialog.editorDocument.currentWorld ?? {}, { contentRevision: 5 });
      return Response.json({ code: 'WORLD_CHANGED', contentRevision: 5 }, { status: 409 });
    };
    element('cw-name').value = 'Park';
    expect(await dialog.save.edit()).toBe(true);
    expect(dialog.service.requests[1].body).toMatchObject({ name: 'Park', contentRevision: 5 });
  });

  it('takes nothing back that was saved while its images were uploaded', async () => {
    const dialog = editing({ contentRevision: 4 });
    await choose(dialog, 'handleMapFile', 'map');
    // The settings come back with revision 5. While the map is uploaded the dialog closes and the
    // open world receives a later change with revision 6, which the end of this save must not
    // overwrite with what it knew before.
    dialog.service.answer = (line) => {
      if (!line.endsWith('map')) return Response.json({ world: { contentRevision: 5 } });
      dialog.screen.close();
      Object.assign(dialog.editorDocument.currentWorld ?? {}, { accent: '#00A6FF', contentRevision: 6 });
    };
    element('cw-name').value = 'Park';
    await dialog.save.edit();
    expect(dialog.editorDocument.currentWorld).toMatchObject({ accent: '#00A6FF', contentRevision: 6 });
  });

  it('waits for the levels that are being saved, and stores the settings on top of them', async () => {
    const dialog = editing({ contentRevision: 4 });
    let endSave = () => {};
    // Takes the turn of world `w` and keeps it until `endSave` is called, as a running save of the
    // levels would.
    void dialog.saves.contentInTurn('w', () => new Promise<void>((resolve) => (endSave = resolve)));
    const saving = dialog.save.edit();
    await vi.advanceTimersByTimeAsync(1000);
    expect(lines(dialog)).toEqual([]);
    // Raised before the turn is given up. The request must carry 5, so the revision has to be read
    // after the wait and not when the save was called.
    Object.assign(dialog.editorDocument.currentWorld ?? {}, { contentRevision: 5 });
    endSave();
    expect(await saving).toBe(true);
    expect(dialog.service.requests[0].body).toMatchObject({ contentRevision: 5 });
  });

  // The second column is the end of the request during which the change is made: `/w` matches only
  // the settings, `/map` only the upload.
  it.each([
    ['settings', '/w'],
    ['images', '/map'],
  ])('leaves unsaved what was changed in the level screen while its %s were sent', async (_, sent) => {
    const dialog = editing({ assetPack: 'base' });
    const { editorDocument, history } = dialog;
    await choose(dialog, 'handleMapFile', 'map');
    dialog.service.answer = (line) => {
      if (!line.endsWith(sent)) return;
      dialog.screen.close();
      // Set on the record directly and then reported to the history. It is newer than what was
      // sent, so the save may store `base` but must leave the world dirty with `bamboo`.
      editorDocument.currentWorld!.assetPack = 'bamboo';
      history.markDirty();
    };
    await dialog.save.edit();
    expect(editorDocument).toMatchObject({
      currentWorld: { assetPack: 'bamboo', mapCustom: true },
      savedWorld: { assetPack: 'base', mapCustom: true },
      dirty: true,
    });
    // Undo returns to the saved pack, which also ends the dirty state. The stored map stays, as it
    // must be part of every step that undo can reach.
    history.undo();
    expect(editorDocument).toMatchObject({
      currentWorld: { assetPack: 'base', mapCustom: true },
      dirty: false,
    });
  });

  it("keeps another window's save when it may not be overwritten", async () => {
    const dialog = editing({ contentRevision: 4 });
    // The open world still has revision 4, so this clash does come from elsewhere. The fixture
    // declines to overwrite, hence one request, no change to the caller's record and a dialog that
    // stays open.
    dialog.service.answer = () =>
      Response.json({ code: 'WORLD_CHANGED', contentRevision: 5 }, { status: 409 });
    element('cw-name').value = 'Park';
    expect(await dialog.save.edit()).toBe(false);
    expect([isShown(), dialog.world.name, dialog.service.requests.map(({ body }) => body)]).toMatchObject([
      true,
      { en: 'Garden' },
      [{ name: 'Park', contentRevision: 4 }],
    ]);
    // The refusal must not block the dialog for good: a further save that the service accepts
    // brings the record to revision 6 and leaves it clean.
    dialog.service.answer = () => Response.json({ world: { contentRevision: 6 } });
    await dialog.save.edit();
    expect(dialog.editorDocument).toMatchObject({ currentWorld: { contentRevision: 6 }, dirty: false });
  });

  it('goes on with a created world whose image was refused, but not in a later opening', async () => {
    const dialog = wireWorldDialog();
    dialog.service.answer = (line) =>
      line.endsWith('map') ? refusal('IMAGE_MODERATION_REJECTED') : undefined;
    dialog.screen.openCreate(false);
    element('cw-name').value = 'Park';
    await choose(dialog, 'handleMapFile', 'map');
    await dialog.save.create();
    // The first call has created the world and lost only its map, so this one edits it. Creating
    // again would leave two worlds.
    await dialog.save.create();
    expect(isShown()).toBe(true);
    // A new opening forgets the world created before, so the next save is a creation again.
    dialog.screen.openCreate(false);
    element('cw-name').value = 'Another';
    await dialog.save.create();
    expect(lines(dialog).filter((line) => !line.endsWith('map'))).toEqual([
      'POST /worlds',
      'PUT /worlds/new',
      'POST /worlds',
    ]);
    expect(isShown()).toBe(false);
  });

  it('asks for the same world again when nothing was answered, and for another in a later opening', async () => {
    const dialog = wireWorldDialog();
    // A lost connection doesn't tell whether the service has created the world, so the list of
    // worlds is reloaded and the dialog stays open.
    dialog.service.answer = () => Promise.reject(new TypeError('Failed to fetch'));
    const create = async () => {
      element('cw-name').value = 'Park';
      await dialog.save.create();
    };
    dialog.screen.openCreate(false);
    await create();
    // The world may exist.
    expect([isShown(), dialog.service.reloads]).toEqual([true, 1]);
    dialog.service.answer = () => undefined;
    await create();
    dialog.screen.openCreate(false);
    await create();
    // The repeated request must carry the id of the lost one, by which both can be recognised as
    // the same creation. The later opening means another world and needs an id of its own.
    const [lost, again, other] = dialog.service.requests.map(({ body }) => body.requestId);
    expect([typeof lost, again === lost, other === lost]).toEqual(['string', true, false]);
  });

  it('replaces an imported name for good', async () => {
    const edit = { sourceLanguage: 'en', values: { en: 'Woods' } } as const;
    // The world brings a pending text edit of its own for the name, next to the name itself.
    const dialog = editing({ name: 'Woods', _textEdits: { name: edit } });
    element('cw-name').value = 'Park';
    expect(await dialog.save.edit()).toBe(true);
    // What a later save would send holds the typed name and no edit, so the imported `Woods` can't
    // come back over it.
    expect(prepareEditorTextSave(dialog.editorDocument.currentWorld!)).toMatchObject({
      world: { name: 'Park' },
      textEdits: [],
    });
  });

  it.each([
    [200, []],
    [500, ['editor.saveFailed']],
  ])('goes on from what was being saved when it is opened again (answer: %i)', async (status, notices) => {
    const dialog = editing({ contentRevision: 4 });
    // Each request waits for its own resolver, so the first save can be kept open while the dialog
    // is closed, opened again and saved once more.
    const answers: ((response: Response) => void)[] = [];
    dialog.service.answer = () => new Promise((resolve) => answers.push(resolve));
    element('cw-name').value = 'Park';
    element('cw-accent').value = '#00A6FF';
    document.querySelector<HTMLElement>('[data-asset-pack="steampunk"]')?.click();
    const first = dialog.save.edit();
    await vi.waitFor(() => expect(answers).toHaveLength(1));
    dialog.screen.close();
    dialog.screen.openEdit(dialog.world);
    // The world's record doesn't have the name yet. The session lays the settings still on their
    // way over it, so the new opening starts from them.
    expect(element('cw-name').value).toBe('Park');
    element('cw-description').value = 'Green';
    const second = dialog.save.edit();
    answers[0](Response.json({ world: { name: { en: 'Park' }, contentRevision: 5 } }, { status }));
    await first;
    expect(dialog.seen.notices).toEqual(notices);
    // The second request appears only after the first has been answered: saves of one world go one
    // after the other.
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    answers[1](Response.json({}));
    expect(await second).toBe(true);
    // The second save repeats the name, colour and pack of the first, so they are stored even if
    // that one failed. Its revision is 5 after a success and still 4 after a failure.
    expect(dialog.service.requests[1].body).toMatchObject({
      name: 'Park',
      description: 'Green',
      accent: '#00A6FF',
      assetPack: 'steampunk',
      contentRevision: status === 200 ? 5 : 4,
    });
  });

  it('says that a save has failed whose dialog was closed, and opens it once more with what was typed', async () => {
    const dialog = editing({ description: 'Green' });
    // Closed before the failure arrives, so no dialog is left to show it and the notice has to.
    dialog.service.answer = () => {
      dialog.screen.close();
      return Promise.reject(new TypeError('Failed to fetch'));
    };
    element('cw-name').value = 'Park';
    expect(await dialog.save.edit()).toBe(false);
    expect(dialog.seen.notices).toEqual(['editor.saveFailed']);
    // The level screen has a choice of its own.
    dialog.world.assetPack = 'candy';
    // The failed settings are marked as ended, and closing their dialog then drops them: the first
    // opening shows `Park`, the second the stored `Garden`. The pack wasn't changed in the dialog,
    // so it was never kept among them, and both openings show the later `candy`.
    const shown = [0, 1].map(() => {
      dialog.screen.openEdit(dialog.world);
      const { value } = element('cw-name');
      const { assetPack } = dialog.session;
      dialog.screen.close();
      return [value, assetPack];
    });
    expect(shown).toEqual([
      ['Park', 'candy'],
      ['Garden', 'candy'],
    ]);
  });

  it("gives the world's card its new name and colour, even after the dialog was closed", async () => {
    const dialog = editing();
    const card = document.createElement('div');
    card.className = 'world-card';
    card.dataset.worldId = 'w';
    document.body.append(card);
    // `void` makes the answer undefined, so the save succeeds by the default reply after its
    // dialog has gone.
    dialog.service.answer = () => void dialog.screen.close();
    element('cw-name').value = 'Park';
    element('cw-accent').value = '#00A6FF';
    await dialog.save.edit();
    // The colour is written as decimal parts: `00` is 0, `A6` is 10 × 16 + 6 = 166 and `FF` is
    // 255.
    expect([card.getAttribute('aria-label'), card.style.getPropertyValue('--wc')]).toEqual([
      'Park',
      '0,166,255',
    ]);
  });

  it('stores the image that was chosen last after one that is still being reviewed, even if that fails', async () => {
    const dialog = editing();
    const reviews: ((answer: Response) => void)[] = [];
    dialog.service.answer = (line) =>
      line.endsWith('/background') ? new Promise((resolve) => reviews.push(resolve)) : undefined;
    await choose(dialog, 'handleBackgroundFile', 'data:first');
    const first = dialog.save.edit();
    await vi.waitFor(() => expect(reviews).toHaveLength(1));
    dialog.screen.close();
    dialog.screen.openEdit(dialog.world);
    await choose(dialog, 'handleBackgroundFile', 'data:last');
    const last = dialog.save.edit();
    await vi.advanceTimersByTimeAsync(100);
    // The second upload waits for the first. Sent side by side, the older image might be stored
    // last and replace the newer one.
    expect(reviews).toHaveLength(1);
    // A failure must give up the turn as well, or the image chosen last would never be sent.
    reviews[0]?.(refusal('OTHER'));
    expect(await first).toBe(false);
    await vi.waitFor(() => expect(reviews).toHaveLength(2));
    reviews[1]?.(Response.json({ bgTs: 9 }));
    expect([await last, dialog.world.bgTs]).toEqual([true, 9]);
  });

  it('stores an image after the one that was sent with the creation of its world', async () => {
    const dialog = wireWorldDialog();
    let endReview = (_: Response) => {};
    dialog.service.answer = (line) =>
      line.endsWith('/background') ? new Promise((resolve) => (endReview = resolve)) : undefined;
    dialog.screen.openCreate(false);
    element('cw-name').value = 'Park';
    await choose(dialog, 'handleBackgroundFile', 'data:first');
    const created = dialog.save.create();
    await vi.advanceTimersByTimeAsync(100);
    dialog.screen.close();
    // The world exists since the first reply, although its creation still waits for the
    // background. It is opened here through a record of its own, so only the id connects the two
    // saves.
    dialog.screen.openEdit({ worldId: 'new', name: 'Park' });
    await choose(dialog, 'handleMapFile', 'data:last');
    const edited = dialog.save.edit();
    await vi.advanceTimersByTimeAsync(100);
    // The settings don't wait for the pending background, but the map does: it follows only after
    // the review has ended.
    expect(lines(dialog)).toEqual(['POST /worlds', 'PUT /worlds/new/background', 'PUT /worlds/new']);
    endReview(Response.json({}));
    await created;
    expect([await edited, lines(dialog).at(-1)]).toEqual([true, 'PUT /worlds/new/map']);
  });

  it('stores an image after the removal of an earlier one that was never answered', async () => {
    const dialog = editing({ bgCustom: true });
    // Fails once the time given with the request is over. Without such a time it would stay
    // pending for good, and the later image with it.
    dialog.service.answer = (line, withinMs) =>
      line.startsWith('DELETE')
        ? new Promise((_, reject) => withinMs && setTimeout(reject, withinMs, new Error('No answer')))
        : undefined;
    element('btn-remove-bg').click();
    void dialog.save.edit();
    await vi.advanceTimersByTimeAsync(100);
    dialog.screen.close();
    dialog.screen.openEdit(dialog.world);
    await choose(dialog, 'handleBackgroundFile', 'data:new');
    void dialog.save.edit();
    // Long enough for the removal to run out of time and for the waiting upload to go out after
    // it.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(lines(dialog).at(-1)).toBe('PUT /worlds/w/background');
  });

  it('tells the open world what a closed dialog has stored, and writes nothing into a later opening', async () => {
    const dialog = editing({ contentRevision: 4 });
    dialog.service.answer = () => {
      // The dialog belongs to another opening by the time the reply arrives. The save returns
      // false, yet its result still has to reach the open world.
      dialog.screen.openCreate(false);
      return Response.json({ world: { name: { en: 'Park' }, contentRevision: 5 } });
    };
    element('cw-name').value = 'Park';
    document.querySelector<HTMLElement>('[data-asset-pack="steampunk"]')?.click();
    expect(await dialog.save.edit()).toBe(false);
    // Both records take what was stored, so the world isn't dirty although the dialog that saved
    // it has gone.
    expect(dialog.editorDocument).toMatchObject({
      currentWorld: { name: { en: 'Park' }, assetPack: 'steampunk', contentRevision: 5 },
      savedWorld: { assetPack: 'steampunk', contentRevision: 5 },
      dirty: false,
    });
    // The later opening stays as it was: an empty name, the label for creating, and no closing by
    // the save that ended beneath it.
    expect([element('cw-name').value, element('btn-cw-create').textContent, isShown()]).toEqual([
      '',
      'createWorld.create',
      true,
    ]);
  });
});
