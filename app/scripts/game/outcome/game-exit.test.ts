/*
 * Runs the exit against recorded steps instead of a real game. A proxy answers for every
 * dependency, so a test names only what it wants to differ and then reads the list of calls. The
 * last test takes the real state resets and checks the records they write to.
 */
import { describe, expect, test, vi } from 'vitest';
import { createGameSessionExit, type GameSessionExitDeps } from './game-exit';
import { createGameSessionExitState, type GameSessionExitStateDeps } from './game-exit-state';
import { createLevelCompletionRuntimeState } from './level-completion-state';

/** Every step writes its name down; `own` stands before them. */
function createExit(own: Partial<GameSessionExitDeps> = {}, screenClasses: string[] | null = []) {
  const steps: string[] = [];
  const classes = new Set(screenClasses);
  const startScreen = {
    style: { display: 'none' },
    classList: {
      contains: (name: string) => classes.has(name),
      remove: (...names: string[]) => names.forEach((name) => void classes.delete(name)),
    },
  };
  const console = { error: vi.fn() };
  const answers: Partial<GameSessionExitDeps> = {
    document: { getElementById: () => (screenClasses ? (startScreen as unknown as HTMLElement) : null) },
    console,
    multiplayerActive: () => false,
    jackpotActive: () => false,
    bootPreloadActive: () => false,
    appAudioActive: () => true,
    ...own,
  };
  // What isn't among the answers becomes a function that records its own name, optional
  // dependencies included. A new step in the exit thus shows up in the list without any change
  // here, and alters the count below.
  const deps = new Proxy(answers, {
    get: (target, name: string) =>
      name in target ? target[name as keyof GameSessionExitDeps] : () => void steps.push(name),
  }) as GameSessionExitDeps;
  return { exit: createGameSessionExit(deps), steps, startScreen, classes, console };
}

describe('leaving a game', () => {
  test('clears it away in its order and shows the menu', () => {
    const { exit, steps, startScreen } = createExit();
    // 47 of the steps come from ending the game, one from the splash prompt, one is the inventory,
    // three wake the menu and eight release the stage.
    exit.showMenu();
    // All but those that a match, a jackpot or an open screen asks for.
    expect(steps).toHaveLength(60);
    expect(steps.slice(0, 3)).toEqual([
      'cancelUnfinishedGame',
      'cancelGameplayTransition',
      'releaseInterruptedGame',
    ]);
    const order = ['stopGameplayState', 'clearCurrent', 'resetGrid', 'closePauseMenu', 'closeInventory'];
    const late = ['resumeStartCubes', 'releaseGameplayHud', 'releaseRenderer', 'releaseGameplayStage'];
    const places = [...order, ...late].map((name) => steps.indexOf(name));
    // A missing step would have place -1. The rising order rules that out for all but the first,
    // and the next check covers that one.
    expect(places).toEqual([...places].sort((a, b) => a - b));
    expect(places[0]).toBeGreaterThan(0);
    expect(startScreen.style.display).toBe('flex');
  });

  test('goes on whatever fails', () => {
    const reference = createExit();
    reference.exit.showMenu();
    // Each recorded step fails once, in a fresh exit. The failing one doesn't record itself, so
    // the list must be the reference without it, and exactly one error is logged.
    for (const name of reference.steps) {
      const fault = new Error(name);
      const { exit, steps, console } = createExit({
        [name]: () => {
          throw fault;
        },
      });
      exit.showMenu();
      expect(steps).toEqual(reference.steps.filter((step) => step !== name));
      expect(console.error).toHaveBeenCalledExactlyOnceWith(
        expect.stringMatching(/^Gameplay exit cleanup failed: ./),
        fault,
      );
    }
  });

  // The lists hold only the conditional steps, in order: a match or a jackpot is left before the
  // menu music starts, and unheard music is started first and then paused.
  test.each([
    ['silently', {}, { playMusic: false }, []],
    ['while nobody looks', { appAudioActive: () => false }, {}, ['playMainMusic', 'pauseMusic']],
    ['a match', { multiplayerActive: () => true }, {}, ['leaveOnlineMatch', 'playMainMusic']],
    ['a jackpot', { jackpotActive: () => true }, {}, ['cancelJackpot', 'playMainMusic']],
  ])('%s', (_, own, options, expected) => {
    const { exit, steps } = createExit(own);
    exit.showMenu(options);
    const conditional = ['leaveOnlineMatch', 'cancelJackpot', 'playMainMusic', 'pauseMusic'];
    expect(steps.filter((step) => conditional.includes(step))).toEqual(expected);
  });

  test('from settings over a paused game never leads back to it', () => {
    const { exit, steps, classes } = createExit({}, ['settings-open', 'online-open', 'splash']);
    exit.showMenu();
    // The two must be neighbours, the forced return first; otherwise closing the settings could
    // still lead to the paused game.
    expect(steps.indexOf('forceSettingsMenuReturn')).toBe(steps.indexOf('closeSettings') - 1);
    expect(steps).toContain('alignCommunityBack');
    // The closing steps are only recorded here and remove no class, so it is the exit itself that
    // takes off the settings and splash classes. The community screen stays open.
    expect([...classes]).toEqual(['online-open']);
  });

  test('for good is silent and leaves the menu alone', () => {
    const { exit, steps, startScreen } = createExit({}, ['settings-open']);
    exit.dispose();
    // The hidden start screen keeps its style, since disposing never looks the element up.
    expect(startScreen.style.display).toBe('none');
    for (const step of ['playMainMusic', 'closeSettings', 'resumeStartCubes'])
      expect(steps).not.toContain(step);
    for (const step of ['closeInventory', 'releaseRenderer']) expect(steps).toContain(step);
  });
});

test('no mode and no way back outlives its game', () => {
  const runMode = { running: true, paused: true, practice: true, survival: true, versus: true };
  const completion = Object.assign(createLevelCompletionRuntimeState(), {
    pendingAdvance: {},
    waitingForSpace: true,
    waitingForXPReward: true,
  });
  const campaignSession = { practiceReturnContext: {} as unknown };
  const editorMode = { playtest: true, playContext: {} as unknown };
  const step = vi.fn();
  const state = createGameSessionExitState({
    runMode,
    completion,
    campaignSession,
    editorMode,
    survivalRun: { release: step },
    bombDrought: { reset: step },
    horizontalMotion: { reset: step },
    resetGameplayInput: step,
    setDemoPromptVisible: step,
    settingsSlot: { current: null },
    potion: { reset: step },
  } satisfies GameSessionExitStateDeps);
  // The resets are called in the order in which they are declared and need no arguments.
  for (const reset of Object.values(state)) reset();
  expect(Object.values(runMode)).toEqual([false, false, false, false, false]);
  expect(completion).toMatchObject({
    pendingAdvance: null,
    waitingForSpace: false,
    waitingForXPReward: false,
  });
  expect([campaignSession.practiceReturnContext, editorMode]).toEqual([
    null,
    { playtest: false, playContext: null },
  ]);
  // Six releases share this one mock: survival run, bomb drought, horizontal motion, gameplay
  // input, demo prompt and potion. The empty settings slot adds none.
  expect(step).toHaveBeenCalledTimes(6);
});
