/*
 * Runs the router against a fake set of dependencies and compares, as text, what each key press or
 * release sets off. Every case builds its own router from a state object that holds the answers to
 * the router's questions. Pressing or releasing a key returns the recorded calls joined by commas,
 * with "consumed" at the end if the key was kept from the page. An empty string means that nothing
 * was recorded and the key was left alone.
 */
import { expect, test } from 'vitest';
import { createGameKeyboardRouter, type GameKeyboardRouterDeps } from './game-keyboard-router';
import type { GameplayKeyActions } from './gameplay-key-actions';

type State = Partial<Record<keyof GameKeyboardRouterDeps, unknown>>;

/** A running game; `state` holds what its questions answer. */
function setup(state: State = {}, { startScreen = false } = {}) {
  const calls: string[] = [];
  const keys =
    (...names: string[]) =>
    ({ key }: KeyboardEvent) =>
      names.includes(key);
  // The given state is spread last, so it can override the running game. The index 4 lets the menu
  // cases show both directions: ArrowDown gives "pauseSelect 5" and ArrowUp "pauseSelect 3".
  const answers: State = {
    isRunning: true,
    pauseSelectedIndex: 4,
    canPauseKeyNavigate: true,
    ...state,
  };
  const operations: State = {
    document: {
      // Any element but the start screen claims to have every class. The co-op case needs this,
      // since the router looks for "show" on the level banner before it takes the key.
      getElementById: (id: string) =>
        id === 'start-screen'
          ? { style: { display: startScreen ? '' : 'none' } }
          : { classList: { contains: () => true } },
    },
    isBackKey: keys('Backspace'),
    isBackActionKey: keys('Backspace', 'Escape'),
    isGameplayPauseKey: keys('Escape'),
    isAdminSilentPauseKey: ({ key, ctrlKey }: KeyboardEvent) => key === 'p' && ctrlKey,
    isAdminBotGameplayKey: keys('a', ' '),
    crossDialogKeyboard: { handle: () => Boolean(answers.crossDialogKeyboard) },
    gameplayKeyActions: Object.assign(() => void calls.push('board'), {
      handleKeyUp() {},
      resetDebugScoreHold() {},
    }) satisfies GameplayKeyActions,
  };
  // These calls stay out of the record: consuming has its own flag, and the other two would only
  // add noise to the expected texts.
  const silent = new Set(['consume', 'unlockAudio', 'setPauseMenuInputMode']);
  let consumed = false;
  // Stands in for every dependency not listed in the operations, so a new one needs no stub. A
  // name found in the answers returns its value and is never recorded.
  const deps = new Proxy({} as GameKeyboardRouterDeps, {
    get(_, name: keyof GameKeyboardRouterDeps) {
      if (name in operations) return operations[name];
      return (...values: unknown[]) => {
        if (name === 'consume') consumed = true;
        if (name in answers) return answers[name];
        // An unanswered question returns undefined, which the router reads as no. The lookahead
        // keeps handleLevelCompleteAdvanceInput out of the questions, because it is an action and
        // has to be recorded.
        const isQuestion = /^(is|has|bonus|handle(?!Level))/.test(name);
        if (!isQuestion && !silent.has(name)) {
          // Only numbers are kept from the arguments, so a direction shows up as in
          // "pauseCardKeyNavigate -1" while the event is dropped.
          calls.push([name, ...values.filter((value) => typeof value === 'number')].join(' '));
        }
        return undefined;
      };
    },
  });
  const router = createGameKeyboardRouter(deps);
  const send = (handle: (event: KeyboardEvent) => void, key: string, details: object): string => {
    consumed = false;
    handle({ key, code: '', target: null, ...details } as KeyboardEvent);
    // Emptying the list lets one setup serve several keys. "consumed" comes last whenever the
    // router consumed the key, so these texts don't check that order.
    return [...calls.splice(0), ...(consumed ? ['consumed'] : [])].join(', ');
  };
  return {
    press: (key: string, details: object = {}) => send(router.handleKeyDown, key, details),
    release: (key: string, details: object = {}) => send(router.handleKeyUp, key, details),
  };
}

const PAUSED = { isRunning: false, isPaused: true };
const SIDE_MENU = { isVersusPauseOpen: true };
const MENUS = { isRunning: false };

test.each<{ state: State; keys: Record<string, string> }>([
  {
    state: {},
    keys: { a: 'board', Escape: 'showPauseMenu, consumed', Backspace: 'showPauseMenu, consumed' },
  },
  { state: { isSpecialIntroActive: true }, keys: { a: '' } },
  { state: { handleFullscreenShortcut: true }, keys: { a: '' } },
  { state: { crossDialogKeyboard: true }, keys: { a: '' } },
  { state: { handleOpponentShortcut: true }, keys: { a: '' } },
  { state: { isDemo: true }, keys: { a: '', Escape: '' } },
  {
    state: SIDE_MENU,
    keys: {
      a: 'board',
      ' ': 'board',
      ArrowDown: 'pauseSelect 5, consumed',
      ArrowUp: 'pauseSelect 3, consumed',
      ArrowLeft: 'pauseCardKeyNavigate -1, consumed',
      Enter: 'activatePauseItem, consumed',
      P: 'hidePauseMenu, consumed',
    },
  },
  {
    state: PAUSED,
    keys: {
      a: 'consumed',
      ' ': 'activatePauseItem, consumed',
      Escape: 'hidePauseMenu, consumed',
      ArrowRight: 'pauseCardKeyNavigate 1, consumed',
    },
  },
  {
    state: { ...PAUSED, isGamepadDisconnectDialogOpen: true },
    keys: { Enter: 'hideGamepadDisconnectDialog, consumed' },
  },
  { state: { bonusPhase: 'time' }, keys: { a: 'handleLevelCompleteAdvanceInput, consumed' } },
  { state: { bonusPhase: 'done' }, keys: { a: 'board' } },
  {
    state: { ...MENUS, isLevelCompleteWaitingForSpace: true },
    keys: { x: 'handleLevelCompleteAdvanceInput, consumed' },
  },
  {
    state: { isCoop: true, hasPendingCoopLevelAdvanceKey: true },
    keys: { a: 'handleLevelCompleteAdvanceInput, consumed' },
  },
  { state: MENUS, keys: { a: '', Backspace: '', Escape: '' } },
  { state: { ...MENUS, isEditorPlayMode: true }, keys: { a: 'board' } },
  {
    state: { isAdminBotMode: true },
    keys: { a: 'consumed', ' ': 'consumed', b: 'board', Escape: 'showPauseMenu, consumed' },
  },
])('in $state the keys go to their owners', ({ state, keys }) => {
  // The state stays fixed while a row's keys are pressed: showPauseMenu is only recorded and
  // pauses nothing, so Backspace after Escape still meets a running game.
  const { press } = setup(state);
  for (const key in keys) expect(`${key}: ${press(key)}`).toBe(`${key}: ${keys[key]}`);
});

test('Ctrl and Meta combinations pass through both pause menus', () => {
  for (const state of [PAUSED, SIDE_MENU]) {
    const { press } = setup(state);
    // Ctrl with a doesn't reach the board either, although the side menu lets a plain a through to
    // it.
    expect([press('a', { ctrlKey: true }), press('ArrowDown', { metaKey: true })]).toEqual(['', '']);
  }
});

test('the silent pause goes before the pause menu and never reaches the page', () => {
  const ctrl = { ctrlKey: true };
  expect(setup().press('p', ctrl)).toBe('pauseForAdmin, consumed');
  expect(setup(PAUSED).press('p', ctrl)).toBe('resumeAfterAdmin, consumed');
  expect(setup().press('p', { ...ctrl, repeat: true })).toBe('consumed');
});

test('the demo leaves keys to an invitation, and ends at a back key there', () => {
  // A target whose closest finds something passes for part of an invitation. With the default null
  // target, Escape in the demo gives an empty text.
  const target = { closest: () => ({}) };
  const { press } = setup({ isDemo: true });
  expect(press('Escape', { target })).toBe('stopDemo, consumed');
});

test('a key still held when the level ends skips nothing', () => {
  expect(setup({ bonusPhase: 'time' }).press('s', { repeat: true })).toBe('consumed');
});

test('the first key on the start screen ends a game that was left running', () => {
  expect(setup({}, { startScreen: true }).press('a')).toBe('stopSessionAtStartScreen');
  // With no game or demo running there is nothing to stop, and the key is left to the page without
  // being consumed.
  expect(setup(MENUS, { startScreen: true }).press('a')).toBe('');
});

test('a release ends what its key held, also behind the pause menu', () => {
  const move = 'stopHeldMove, restorePhysicalKeyboardGameplayHolds';
  expect(setup().release('a')).toBe(`${move}, consumed`);
  // The hold must end even while paused, or the move would outlast its key. The key isn't
  // consumed, because no game is running.
  expect(setup(PAUSED).release('ArrowRight')).toBe(move);
  // A controller's release doesn't restore the keyboard's holds.
  expect(setup().release('ArrowLeft', { _qvGamepadSynthetic: true })).toBe('stopHeldMove, consumed');
  expect(setup().release('s')).toBe('stopFastDropHold, consumed');
  // The code counts as well as the key, so the release is recognised on a layout where that key
  // types q.
  expect(setup().release('q', { code: 'KeyA' })).toBe(`${move}, consumed`);
  // The bot check returns before the holds are touched, so stopHeldMove is missing here.
  expect(setup({ isAdminBotMode: true }).release('a')).toBe('consumed');
  expect(setup().release('x')).toBe('');
});
