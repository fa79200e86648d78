/*
 * Builds the joined session shell on a bench made of a small page, an in-memory store and ports
 * that either do nothing or write a name to a log. The tests then read the shell's members, the
 * text on the page or that log. Microtasks are collected instead of run, so a test decides when a
 * remembered player is restored. The bench is created anew in each test, which keeps stored values
 * and log entries from leaking between them.
 */
import { expect, test } from 'vitest';
import { createStagePage } from '../../../game/stage/stage-page.fixture';
import type { UserSessionRuntimeShellPorts } from '../../ports/user-session';
import contract from '../../ports/user-session.ts?raw';
import { createUserSessionRuntimeShell } from './user-session-runtime-shell';

const nothing = () => {};

const MENU = `<div id="start-screen"><div id="user-chip"><span id="user-chip-name"></span>
  <span id="user-chip-initials"></span><img id="user-chip-avatar"></div><div id="start-footer"></div></div>`;

interface BenchOptions {
  desktop?: object;
  stored?: Record<string, string>;
  markup?: string;
}

/** A menu without a style sheet, and a game in which nothing else has been composed. */
function createBench({ desktop, stored = {}, markup = MENU }: BenchOptions = {}) {
  const { document, find } = createStagePage(markup);
  const log: string[] = [];
  // The entries land in the order of the calls, and the last two tests compare the whole log. An
  // extra call, or one out of order, fails them as surely as a missing one.
  const note = (name: string) => () => void log.push(name);
  Object.assign(document, { documentElement: { classList: { toggle: nothing } }, activeElement: null });
  const store = {
    // An absent key has to give null, as Web Storage does, and not undefined.
    getItem: (key: string) => stored[key] ?? null,
    setItem(key: string, value: string) {
      stored[key] = value;
    },
    removeItem(key: string) {
      delete stored[key];
    },
  };
  const microtasks: (() => void)[] = [];
  const page = Object.assign(new EventTarget(), {
    QuorravelDesktop: desktop,
    location: { search: '', origin: 'https://quorravel.example' },
    localStorage: store,
    document,
    // The timers hand back an id and never fire, so nothing that is delayed can run in the middle
    // of a test.
    setTimeout: () => 1,
    clearTimeout: nothing,
    setInterval: () => 1,
    clearInterval: nothing,
  });
  const ports: Record<string, unknown> = {
    window: page,
    document,
    navigator: { onLine: true },
    performance: { now: () => 0 },
    crypto: { randomUUID: () => 'a' },
    fetch: async () => Response.json({}),
    persistentStore: store,
    windowStore: store,
    PageBroadcastChannel: class {},
    enqueueMicrotask: (run: () => void) => microtasks.push(run),
    computedStyle: () => ({ display: 'flex' }),
    t: (key: string) => key,
    applyI18n: nothing,
    EDITOR_API: 'https://api',
    USER_STATE_CACHE_PREFIX: 'state:',
    IS_QUORRAVEL_DIRECT: false,
    _botRunnerMode: false,
    _directAccess: { reset: nothing },
    _languagePreferences: { language: 'en' },
    _classicUnlock: { isUnlocked: () => false },
    _isOnlineFeatureAvailable: () => true,
    _menuNotificationBadges: {
      sync: nothing,
      refreshModeration: async () => {},
      setModerationCount: note('count'),
    },
    _editorAccess: { state: null, clear: note('access'), sync: nothing },
    _editorTermsSession: { reset: note('terms') },
    _eloRankingsStore: { clear: note('rankings') },
    _settingsSlot: { current: { updateSessionPanel: note('settings') } },
    _runMode: {},
    _webglRecovery: {},
    _worldRunContent: { campaignData: null },
    _syncEditorAccessUi: nothing,
    _refreshRankingCursor: nothing,
    _communitySlot: { detailState: null, refreshReader: nothing },
  };
  for (const name of ['requestFrame', 'startTimeout', 'startInterval']) ports[name] = () => 1;
  for (const name of ['cancelFrame', 'cancelTimeout', 'cancelInterval']) ports[name] = nothing;
  const shell = createUserSessionRuntimeShell(ports as UserSessionRuntimeShellPorts);
  // Emptying the queue before running it means that no task runs twice. A task that is queued
  // during the run waits for the next call.
  return { shell, page, find, log, runMicrotasks: () => microtasks.splice(0).forEach((run) => void run()) };
}

test('gives everything that its contract names, and nothing else', () => {
  // An interface leaves nothing behind at run time, so its names are read from the source text.
  // The pattern takes only lines of the form "name:" indented by exactly two spaces. A member
  // written as a method or as optional would not be found.
  const [, body = ''] = contract.split('export interface UserSessionRuntimeShell {');
  const names = [...body.slice(0, body.indexOf('\n}')).matchAll(/^ {2}(\w+):/gm)].map(([, name]) => name);
  expect(Object.keys(createBench().shell).sort()).toEqual(names.sort());
});

test.each([
  [undefined, false],
  [{ isQuorravelDesktop: 1 }, false],
  [{ isQuorravelDesktop: true }, true],
])('with the bridge %o it is the desktop app: %s', (desktop, isDesktop) => {
  expect(createBench({ desktop }).shell.IS_DESKTOP_APP).toBe(isDesktop);
});

test('a remembered player comes back once the game is built, and shows by name', async () => {
  const stored = { qv_user: JSON.stringify({ sub: 'a', name: 'Ana Paz' }) };
  const { shell, find, runMicrotasks } = createBench({ stored });
  // Building the shell only queues the restore, so there is no player yet. The identity is filled
  // after the queue has run and pending promises have had a turn.
  expect(shell._identity.googleUser).toBeNull();
  runMicrotasks();
  await Promise.resolve();
  expect(shell._identity.googleUser?.sub).toBe('a');
  shell.updateUserChip();
  expect(find('#user-chip-name').textContent).toBe('Ana');
});

test('a guest is asked for nothing by the menu, and keeps no one else’s rights', () => {
  const { shell, find, log } = createBench();
  shell.updateUserChip();
  expect(find('#user-chip-name').textContent).toBe('auth.signIn');
  // The settings panel is updated first, then the badge count, the editor access and the terms.
  // The rankings store would log too, so its absence here is checked as well.
  expect(log).toEqual(['settings', 'count', 'access', 'terms']);
});

test('settings that are open over a paused game, without a menu, show who has signed out', () => {
  const { shell, log } = createBench({ markup: '<div id="start-screen"></div>' });
  shell.updateUserChip();
  // Without the chip's elements the update goes no further than the settings panel.
  expect(log).toEqual(['settings']);
});
