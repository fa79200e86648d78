/*
 * Checks the assembled navigation from outside, against a proxy that answers to any port name and
 * records the calls made on it. createNavigation builds a fresh assembly around a few plain
 * objects and then empties the record, so a test sees just the calls that its own actions caused.
 * The tests compare that record, the run mode flags and the start screen's style with what a
 * return to the menu, or a departure from it, has to leave behind.
 */
import { expect, test, vi } from 'vitest';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import type {
  NavigationRuntimeAssembly,
  NavigationRuntimeAssemblyPorts,
} from '../../ports/navigation-runtime';
import contract from '../../ports/navigation-runtime.ts?raw';
import { createNavigationRuntimeAssembly } from './navigation-runtime-assembly';

/** These come after the navigation. */
const LATER = [
  'StartCarousel',
  '_challengePauseSession',
  '_gameplayModeViews',
  '_gameplayStats',
  '_identity',
  '_menuItemAvailability',
  '_pauseSessionController',
  '_pauseViewController',
  '_profileStateSession',
  '_publicNameController',
  '_userChipController',
  '_versusInterruptedGameSession',
  '_versusWorldLaunch',
];

/** Answers to any name, and writes down what is called. */
function recorder(name: string, calls: string[], answers: Record<string, unknown>): unknown {
  // The target is a function because a proxy can be called only when its target is callable.
  // Reading a member gives another recorder with a longer name, so api._inferno.stop() is written
  // down as _inferno.stop.
  return new Proxy(() => {}, {
    get: (_, member) => recorder(`${name}.${String(member)}`, calls, answers),
    // Assignments are accepted and dropped. A falsy answer here would make strict mode code throw
    // a TypeError, for instance closePauseMenu when it sets versusPauseOpen.
    set: () => true,
    apply(_, __, values: unknown[]) {
      // Arguments are written as JSON, so playing 'main' is recorded as ZUZeziz.play "main". A
      // function has no JSON form and joins as an empty string, which trim removes at the end.
      calls.push([name, ...values.map((value) => JSON.stringify(value))].join(' ').trim());
      return answers[name];
    },
  });
}

function createNavigation() {
  const calls: string[] = [];
  // Keyed by the full recorded name and looked up at the call, so a test may change an answer
  // after the build. A name without an entry returns undefined.
  const answers: Record<string, unknown> = {
    _bootPreloadIsActive: false,
    _hasBlockingOverlayOpen: false,
    isAppAudioActive: true,
  };
  const classes = new Set<string>();
  const screen = {
    hidden: false,
    style: { display: 'none' },
    contains: () => false,
    classList: {
      contains: (name: string) => classes.has(name),
      remove: (...names: string[]) => names.forEach((name) => void classes.delete(name)),
    },
  };
  // Ids outside this table are answered with null, as a real document does for a missing element,
  // so the gameplay loader and the error log dialog count as absent.
  const page: Record<string, unknown> = {
    'start-screen': screen,
    'start-menu': { classList: { contains() {} } },
  };
  const runMode = createRunModeState();
  const own: Record<string, unknown> = {
    document: Object.assign(new EventTarget(), { getElementById: (id: string) => page[id] ?? null }),
    window: Object.assign(new EventTarget(), { clearTimeout }),
    globalWindow: {},
    startTimeout: vi.fn(() => 7),
    _runMode: runMode,
    _editorMode: {},
    _campaignSession: {},
    _levelCompletionState: {},
  };
  let isBuilt = false;
  const api = new Proxy({} as NavigationRuntimeAssemblyPorts, {
    get(_, name: string) {
      // While the assembly is being built, touching a later part fails at once and names it; an
      // arrow that merely mentions the part passes.
      if (!isBuilt && LATER.includes(name)) throw new Error(`${name} isn't built yet`);
      // Entries of own win and come back as they are, so a test can check what was changed on
      // them; a null or undefined entry would fall through to a recorder.
      return own[name] ?? recorder(name, calls, answers);
    },
  });
  const navigation: NavigationRuntimeAssembly = createNavigationRuntimeAssembly(api);
  isBuilt = true;
  // Emptied in place, since the recorders already hold this very array; a new array would leave
  // the tests with a list that nothing writes to.
  calls.length = 0;
  return { navigation, calls, answers, own, runMode, screen, classes };
}

test('it has every member of its contract, before anything later exists', () => {
  const { navigation } = createNavigation();
  // The contract is read as source text. Its body runs to the first closing brace at the start of
  // a line, and a name is taken when it is indented by exactly two spaces and directly followed by
  // a colon. A member written as a method, or marked optional with a question mark, would be
  // missed here.
  const [, body = ''] = contract.split('export interface NavigationRuntimeAssembly {');
  const names = [...body.slice(0, body.indexOf('\n}')).matchAll(/^ {2}(\w+):/gm)].map(([, name]) => name!);
  expect(Object.keys(navigation).sort()).toEqual(names.sort());
});

test('the way back from a game: the fight ends, the game is released, the menu shows', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { navigation, calls, own, runMode, screen } = createNavigation();
  Object.assign(runMode, { running: true, inferno: true, practice: true, coop: true });
  navigation.showStartScreen();
  // Checked in order: what belongs to the inferno is ended first, and _gameplayStats.abandon,
  // which comes from the game exit, follows after the menu's own cancellations.
  expect(calls.slice(0, 8)).toEqual([
    '_infernoVictoryView.release',
    '_infernoVictoryFlow.reset',
    '_inferno.stop',
    '_infernoIntro.cancel',
    '_postGameRankingTransition.cancel',
    '_highscorePrompt.release',
    'resumeStartCubes',
    '_gameplayStats.abandon',
  ]);
  // For these calls just their presence counts, not their place.
  expect(calls).toEqual(
    expect.arrayContaining([
      '_closePracticeUpgradeDialog null',
      '_setSocialGameplaySession false',
      '_clearVersusInvasionState {"notify":true}',
      'ZUZeziz.setOvertime false',
      'ZUZeziz.play "main"',
    ]),
  );
  expect(calls.at(-1)).toBe('_gameplayIntroSlot.clear');
  expect([runMode.running, runMode.inferno, runMode.practice, runMode.coop]).toEqual(Array(4).fill(false));
  expect(screen.style.display).toBe('flex');
  expect(own.startTimeout).toHaveBeenLastCalledWith(expect.any(Function), 5000);
  expect(error).not.toHaveBeenCalled();
  error.mockRestore();
});

test('it comes back in silence, and without the attract cycle while the game loads', () => {
  const { navigation, calls, answers, own } = createNavigation();
  navigation.showStartScreen({ playMusic: false });
  expect(calls.join()).not.toContain('ZUZeziz.play');
  // The answer is read anew, so the same navigation now behaves as if the game were still loading.
  // The timer mock is cleared next, because the first return may already have started a timer.
  answers._bootPreloadIsActive = true;
  vi.mocked(own.startTimeout as () => void).mockClear();
  navigation.showStartScreen();
  // The record isn't emptied between the two returns, so this covers both.
  expect(calls.join()).not.toContain('ZUZeziz.play');
  expect(own.startTimeout).not.toHaveBeenCalled();
});

test('a game takes the menu off the page, with all that it holds', () => {
  const { navigation, calls, screen } = createNavigation();
  screen.style.display = 'flex';
  navigation.hideStartScreen();
  expect(screen.style.display).toBe('none');
  // Compared as a whole, so an extra call or another order fails as well.
  expect(calls).toEqual([
    '_worldsScreenLauncher.invalidate',
    'resetCampaignWorldsScreenState',
    'releaseStartCubes',
    'StartCarousel.release',
    '_menuItemAvailability.clear',
    '_releaseMainMenuActions',
    '_userChipController.release',
  ]);
});

test('a text becomes safe markup', () => {
  const { navigation } = createNavigation();
  expect(navigation.escHtml(`<b title="x">Tom & Ana's</b>`)).toBe(
    "&lt;b title=&quot;x&quot;&gt;Tom &amp; Ana's&lt;/b&gt;",
  );
});
