/*
 * Tests the rules of the pause menu: when it opens, what it stops and gives back, where its
 * entries lead, how fast it steps, how it names the level and what the success badge says. The
 * menu tests run the real session controller and navigation on a small page of plain objects.
 * Dependencies that a test does not supply are recorded by name as they are called, so many
 * expectations are ordered lists of call names. Taking the list also empties it, which separates
 * the calls of one step from those of the next.
 */
import { describe, expect, test, vi } from 'vitest';
import { createRunModeState } from '../../engine/run-mode-state';
import { pauseLevelTitleParts } from './level-title';
import { createPauseNavigation } from './navigation';
import { createPauseSessionController, type PauseSessionDeps } from './session-controller';
import { createPauseSuccessBadge } from './success-badge';

/**
 * Serves as overlay, menu entry and badge alike. The set of classes is exposed so that tests can
 * read what classList has done.
 */
function createElement(action = '') {
  const classes = new Set<string>();
  return {
    hidden: false,
    inert: false,
    textContent: '',
    dataset: { pauseAction: action },
    classes,
    setAttribute() {},
    contains: () => false,
    classList: {
      add: (...names: string[]) => names.forEach((name) => void classes.add(name)),
      remove: (...names: string[]) => names.forEach((name) => void classes.delete(name)),
      contains: (name: string) => classes.has(name),
      toggle: (name: string, on: boolean) => void (on ? classes.add(name) : classes.delete(name)),
    },
  };
}

/** The menu's rules with a page that has nothing but the overlay and its entries. */
function createMenu(own: Partial<Record<keyof PauseSessionDeps, unknown>> = {}) {
  const clock = { ms: 0 };
  const calls: string[] = [];
  const overlay = createElement();
  // The order fixes the numbers used with select: 0 goes on, 1 leaves for the main menu, 2 opens
  // the settings. map also passes the index, which createElement ignores.
  const entries = ['continuar', 'menu-principal', 'ajustes'].map(createElement);
  const page: Record<string, unknown> = {
    'pause-overlay': overlay,
    'pause-menu': { querySelectorAll: () => entries },
  };
  // An id that is not on the page gives null, as in a browser, so the code under test has to cope
  // with missing elements.
  const document = { getElementById: (id: string) => page[id] ?? null, activeElement: null };
  const navigation = createPauseNavigation({
    document: document as unknown as Document,
    now: () => clock.ms,
    scrollCards: (direction) => calls.push(`scroll ${direction}`),
  });
  // The run starts out running, so a test can tell a menu that stopped play from one that left it
  // alone.
  const runMode = createRunModeState();
  runMode.running = true;
  const jackpot: { round: { active: boolean; paused: boolean } | null } = { round: null };
  const view = {
    ensure: () => overlay,
    // Online play hides the third entry, which leaves two to go round.
    configure({ online }: { online: boolean }) {
      entries[2].hidden = online;
      return true;
    },
    // Clears the jackpot mark along with the rest, while deactivate takes away just the active
    // class.
    resetVisibility: () => overlay.classes.clear(),
    deactivate: () => overlay.classes.delete('active'),
    setGamepadDisconnected() {},
  };
  const badge = { label: 'SUCCESS', update: async () => {}, cancel() {}, release() {} };
  // Whatever a test passes in own comes last and wins over these defaults.
  const known = {
    document,
    runMode,
    navigation,
    jackpot,
    view,
    badge,
    completion: {},
    editorMode: {},
    titleParts() {},
    ...own,
  };
  // A name missing from known yields a function that records its name and arguments, such as
  // showStartScreen {"playMusic":false}, and returns undefined. A test that needs an answer must
  // supply the function itself, and that one is then not recorded.
  const deps = new Proxy(known, {
    get: (target, name: string) =>
      name in target
        ? target[name as keyof typeof target]
        : (...details: unknown[]) =>
            void calls.push([name, ...details.map((d) => JSON.stringify(d))].join(' ')),
  });
  const menu = createPauseSessionController(deps as unknown as PauseSessionDeps);
  // splice(0) returns the calls so far and empties the same array, which the recorders go on
  // filling.
  return { menu, navigation, runMode, jackpot, overlay, entries, clock, take: () => calls.splice(0) };
}

describe('the pause menu over a solo game', () => {
  test('stops play and the music, and gives both back through the one way into play', () => {
    const { menu, runMode, overlay, take } = createMenu();
    menu.show();
    expect([runMode.running, runMode.paused, overlay.classes.has('active')]).toEqual([false, true, true]);
    expect(take()).toContain('pauseMusic');
    menu.hide();
    expect([runMode.running, runMode.paused, overlay.classes.has('active')]).toEqual([false, false, false]);
    // An exact list: it fixes the order, and it shows that hide touches nothing else that is
    // recorded.
    expect(take()).toEqual(['clearFocusPause', 'resumeMusic', 'resumeGameplay']);
  });

  test('holds a jackpot that can be held, and stays closed before one that is decided', () => {
    const held = createMenu({ pauseJackpot: () => true });
    held.jackpot.round = { active: true, paused: false };
    held.menu.show();
    expect(held.overlay.classes.has('jackpot-pause')).toBe(true);
    // Set by hand, because the supplied pauseJackpot merely answers true. With the round marked as
    // paused, hide calls resumeJackpot in place of resumeGameplay.
    held.jackpot.round.paused = true;
    held.take();
    held.menu.hide();
    expect(held.take()).toEqual(['clearFocusPause', 'resumeMusic', 'resumeJackpot']);

    // An answer of false means that the round cannot be held, so play goes on and the overlay
    // stays closed.
    const decided = createMenu({ pauseJackpot: () => false });
    decided.jackpot.round = { active: true, paused: false };
    decided.menu.show();
    expect([decided.runMode.running, decided.overlay.classes.has('active')]).toEqual([true, false]);
  });

  // The round still exists but is no longer active, so it does not keep the menu from opening;
  // leaving through entry 1 then has to cancel it.
  test('takes a jackpot that is still closing away with the game', () => {
    const { menu, navigation, jackpot, take } = createMenu();
    jackpot.round = { active: false, paused: false };
    menu.show();
    navigation.select(1);
    menu.activate();
    expect(take()).toContain('cancelJackpot');
  });

  // force gets past a level that waits for the space key, but not past the demo.
  test('stays closed over a won level unless it is forced, and in the demo', () => {
    const won = createMenu({ completion: { waitingForSpace: true } });
    won.menu.show();
    expect(won.overlay.classes.has('active')).toBe(false);
    won.menu.show({ force: true });
    expect(won.overlay.classes.has('active')).toBe(true);

    const demo = createMenu();
    demo.runMode.demo = true;
    demo.menu.show({ force: true });
    expect(demo.overlay.classes.has('active')).toBe(false);
  });

  // Each row gives a name, the supplied dependencies, the run mode fields and the calls that end
  // the way out. Saving comes first in all three, before anything that could reset the run.
  test.each([
    ['the menu', {}, {}, ['showStartScreen {"playMusic":false}', 'playMenuMusic']],
    ['the editor', { editorMode: { playtest: true } }, {}, ['returnToEditor']],
    ['the map', {}, { practice: true }, ['returnFromPractice "pause_quit"']],
  ])('saves the game before it leaves for %s', (_, own, mode, way) => {
    const { menu, navigation, runMode, take } = createMenu(own);
    Object.assign(runMode, mode);
    menu.show();
    navigation.select(1);
    // Drops the calls made by opening the menu, so the exact list below holds those of activate
    // alone.
    take();
    menu.activate();
    expect(take()).toEqual(['saveSoloRun', 'resetCampaignMap', ...way]);
  });

  // The second show and the second hide repeat a state that already holds, so neither may play its
  // sound again.
  test('tells of a lost controller once, and of its return only if it was lost', () => {
    const { menu, take } = createMenu();
    menu.show({ gamepadDisconnected: true });
    menu.show({ gamepadDisconnected: true });
    expect(take().filter((call) => call === 'playDisconnectSound')).toHaveLength(1);
    menu.hideGamepadDisconnect({ sound: true });
    menu.hideGamepadDisconnect({ sound: true });
    expect(take()).toEqual(['playReconnectSound']);
  });
});

describe('the pause menu beside a match', () => {
  // Play keeps running because the other side cannot be paused; versusPauseOpen tells that the
  // menu is open instead of paused. With two visible entries, 2 wraps to 0 and -1 wraps to 1.
  test('leaves play alone and has two entries', () => {
    const { menu, navigation, runMode, overlay, take } = createMenu();
    runMode.versus = true;
    menu.show();
    expect([runMode.running, runMode.paused, menu.versusPauseOpen]).toEqual([true, false, true]);
    expect(take()).not.toContain('pauseMusic');
    navigation.select(2);
    expect(navigation.selectedIndex).toBe(0);
    navigation.select(-1);
    expect(navigation.selectedIndex).toBe(1);
    menu.hide();
    expect([runMode.running, menu.versusPauseOpen, overlay.classes.size]).toEqual([true, false, 0]);
    expect(take()).not.toContain('resumeGameplay');
  });

  // If eliminate answers true, the match itself takes the loss and the menu does nothing more. If
  // not, the menu leaves with the cause abandon, shows the start screen and then opens the lobby
  // in coop mode, in that order.
  test.each([
    { loses: true, way: [] },
    { loses: false, way: ['leave abandon', 'showStartScreen', 'open coop'] },
  ])('gives the match up; it takes the loss: $loses', ({ loses, way }) => {
    const taken: string[] = [];
    const match = {
      eliminate: (action: string) => action === 'abandon' && loses,
      leave: ({ cause }: { cause: string }) => taken.push(`leave ${cause}`),
    };
    const open = ({ mode = '' } = {}) => taken.push(`open ${mode}`);
    const { menu, navigation, runMode } = createMenu({
      lobby: () => ({ challenges: { match }, open }),
      // Goes on at once, so the whole way out has run by the time activate returns.
      leaveMatch: (goOn: () => void) => goOn(),
      showStartScreen: () => taken.push('showStartScreen'),
    });
    runMode.coop = true;
    menu.show();
    navigation.select(1);
    menu.activate();
    expect(taken).toEqual(way);
  });
});

// The key scrolls at its first press and not on its repeat. The button steps at 1000, is refused
// at 1100 and 1279, steps at 1280 when exactly 280 ms have passed, and is refused at 1300. The
// step to -1 at 1300 is allowed, since a change of direction does not wait.
test('a held key turns one card, a held button one every 280 ms', () => {
  const { navigation, clock, take } = createMenu();
  navigation.cardKeyNavigate({ repeat: false }, 1);
  navigation.cardKeyNavigate({ repeat: true }, 1);
  expect(take()).toEqual(['scroll 1']);
  const button = { repeat: false, _qvGamepadSynthetic: true };
  for (const ms of [1000, 1100, 1279, 1280, 1300]) {
    clock.ms = ms;
    navigation.cardKeyNavigate(button, 1);
  }
  navigation.cardKeyNavigate(button, -1);
  expect(take()).toEqual(['scroll 1', 'scroll 1', 'scroll -1']);
});

// translate is String, which returns the key itself, so the expected texts show which key was
// asked for. The rows follow the order of precedence: inferno beats a world name, survival uses
// its own level 9, a level title beats a number, and the configured level 2 beats the run's 5.
test.each([
  [{ config: { inferno: true as const, worldName: 'x', level: 1 } }, 'Inferno', 'Inferno'],
  [{ survival: true }, 'survival.name', 'hud.level 9'],
  [{ config: { worldName: 'Forest', levelTitle: 'Glade', level: 2 } }, 'Forest', 'Glade'],
  [{ config: { worldName: '', level: 2 } }, '', 'editor.levelName 2'],
  [{}, '', 'editor.levelName 5'],
])('names the level: %j', (own, world, level) => {
  const source = { config: null, survival: false, survivalLevel: 9, level: 5, translate: String, ...own };
  expect(pauseLevelTitleParts(source)).toEqual({ world, level });
});

describe('the success badge', () => {
  function createBadge(answer: () => unknown, levelKey = 'campaign:g3') {
    const element = createElement();
    const state = { open: true };
    // answer runs inside json, so an answer that throws becomes a rejected promise, just as a body
    // that cannot be parsed would.
    const fetch = vi.fn(async () => ({ json: async () => answer() }));
    const badge = createPauseSuccessBadge({
      document: { getElementById: () => element as unknown as HTMLElement },
      fetch: fetch as never,
      statsApi: () => '/stats',
      levelKey: () => levelKey,
      locale: () => 'en-US',
      AbortSource: AbortController,
      isOpen: () => state.open,
    });
    return { badge, element, state, fetch };
  }

  // 6 of 8 is 75 and mid, 7 of 9 is 77.8 and rounds to 78 and high. Nine wins in four games are
  // capped at 100, and no games at all give dashes instead of a division by zero.
  test.each([
    [8, 6, 'SUCCESS 75%', 'success-mid'],
    [9, 7, 'SUCCESS 78%', 'success-high'],
    [4, 9, 'SUCCESS 100%', 'success-high'],
    [5, 1, 'SUCCESS 20%', 'success-low'],
    [0, 0, 'SUCCESS --', 'success-empty'],
  ])('%i played, %i won', async (timesPlayed, timesCompleted, text, tone) => {
    const { badge, element, fetch } = createBadge(() => ({ timesPlayed, timesCompleted }));
    await badge.update();
    expect([element.textContent, ...element.classes]).toEqual([text, tone]);
    // The colon of the level key arrives as %3A, so the key is encoded before it goes into the
    // query.
    expect(fetch).toHaveBeenCalledWith('/stats?levelKey=campaign%3Ag3', expect.anything());
  });

  test('says nothing of a level without statistics, or when the answer is no answer', async () => {
    const unread = createBadge(() => {
      throw new SyntaxError('Not JSON');
    });
    await unread.badge.update();
    expect(unread.element.textContent).toBe('SUCCESS --');
    const survival = createBadge(() => ({}), '');
    await survival.badge.update();
    // The count of 0 shows that no request was made, not merely that its answer was unusable.
    expect([survival.element.textContent, survival.fetch.mock.calls.length]).toEqual(['SUCCESS --', 0]);
  });

  // The badge is cancelled while the request is under way. The waiting text stays, which shows
  // that the late result was dropped and that cancel does not write a text of its own.
  test('drops an answer that comes after the menu has closed', async () => {
    const { badge, element } = createBadge(() => ({ timesPlayed: 1, timesCompleted: 1 }));
    const update = badge.update();
    badge.cancel();
    await update;
    expect(element.textContent).toBe('SUCCESS ...');
  });
});
