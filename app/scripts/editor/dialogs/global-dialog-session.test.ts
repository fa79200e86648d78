// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest';
import { QV_EDITOR_TERMS } from '../../legal/editor-terms';
import { createEditorGlobalDialogSession } from './global-dialog-session';

const nothing = () => {};

function setUp() {
  // Payloads the session applied itself, kept apart from those the moderation dialog applied
  // through its own port.
  const applied: unknown[] = [];
  const shown: unknown[] = [];
  // An object, so that a test can move the number on while showTerms() is waiting.
  const worlds = { generation: 0 };
  const page = { document, requestFrame: () => 0, cancelFrame: nothing, isBackActionKey: () => false };
  const session = createEditorGlobalDialogSession({
    applyAccess: (payload) => applied.push(payload),
    worldsGeneration: () => worlds.generation,
    untilMaySpeak: async () => {},
    termsDeps: {
      ...page,
      definition: () => QV_EDITOR_TERMS,
      language: () => QV_EDITOR_TERMS.languages.en ?? null,
      currentLanguage: () => 'en',
      // Requests fail throughout, so the terms have to show without the network.
      fetchEditor: () => Promise.reject(new Error('offline')),
      editorApi: '',
      applyStatus: nothing,
      hasAccepted: () => false,
      saveProfileState: nothing,
      openWorlds: nothing,
    },
    moderationDeps: {
      ...page,
      applyAccess: (payload) => shown.push(payload),
      translate: (key) => key,
      language: () => 'en',
      closeCreateWorld: nothing,
      closeWorlds: nothing,
    },
  });
  // Runs after a failed test too, so no dialog is left over for the next one.
  onTestFinished(session.dispose);
  return { session, applied, shown, worlds };
}

test('terms that load after the worlds screen has changed stay away', async () => {
  const { session, worlds } = setUp();
  // Not awaited: the call has already noted generation 0 when the next line raises it to 1.
  const late = session.showTerms();
  worlds.generation += 1;
  await late;
  expect(document.getElementById('editor-terms-dialog')).toBeNull();
  // This call starts from generation 1 and nothing moves meanwhile, so the dialog shows.
  await session.showTerms(true);
  expect(session.termsActive()).toBe(true);
});

test('of two quick notices both count, and the second shows', async () => {
  const { session, applied, shown } = setUp();
  const [first, second] = [{ strikeCount: 1 }, { strikeCount: 2 }];
  await Promise.all([session.showModeration(first), session.showModeration(second)]);
  // Both payloads were applied on arrival, but only the second got past the wait and reached a
  // dialog.
  expect([applied, shown, session.moderationActive()]).toEqual([[first, second], [second], true]);
  session.dispose();
  expect([session.moderationRetained(), document.body.childElementCount]).toEqual([false, 0]);
});
