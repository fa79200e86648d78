/*
 * Checks which views each mode mounts or releases, and which marks it leaves on the page body.
 * Every dependency writes a short word into a log, so the tests compare order as well as presence.
 * The body is a small fake whose classes and style properties are kept in a set and a map.
 */
import { expect, test } from 'vitest';
import { createGameplayModeViewSession, type GameplayModeViewDeps } from './gameplay-mode-views';

function setup(replaced: Partial<GameplayModeViewDeps> = {}) {
  const log: string[] = [];
  const note = (name: string) => () => void log.push(name);
  let mounted = false;
  const classes = new Set<string>();
  // Starts with one layout property in place, so that clearing has something to remove.
  const properties = new Map([['--versus-player-x', '100px']]);
  const document = {
    body: {
      classList: {
        toggle: (name: string, on: boolean) => (on ? classes.add(name) : classes.delete(name)),
        remove: (name: string) => classes.delete(name),
      },
      style: { removeProperty: (name: string) => properties.delete(name) },
    },
  } as unknown as Document;
  const views = createGameplayModeViewSession({
    document,
    mountMouseAim: note('aim'),
    releaseMouseAim: note('no aim'),
    // Fresh on the first call only, as if the view then stayed in the page.
    mountOpponent() {
      const fresh = !mounted;
      mounted = true;
      return { fresh };
    },
    releaseOpponent: note('no rival'),
    renderOpponentPanel: note('panel'),
    bindOpponentPointer: note('pointer'),
    releaseOpponentPointer: note('no pointer'),
    releaseOpponentRenderState: note('no render state'),
    mountQuickWheel: note('wheel'),
    releaseQuickWheel: note('no wheel'),
    applyI18n: note('translated'),
    ...replaced,
  });
  return { views, log, classes, properties };
}

/**
 * The order in which a release works through the rival's views. It also runs when no rival was
 * ever mounted.
 */
const ALL_RELEASED = ['no pointer', 'no rival', 'no render state', 'no wheel'];

test('the rival view is translated and filled once, and its pointer bound each time', () => {
  const { views, log } = setup();
  views.activateViews({ demo: false, versus: true, coop: false });
  views.ensureVersus();
  // The second call finds the view already there, so only pointer and wheel are repeated.
  expect(log).toEqual(['aim', 'translated', 'panel', 'pointer', 'wheel', 'pointer', 'wheel']);
});

test('the demo has neither aim guide nor rival', () => {
  const { views, log } = setup();
  views.activateViews({ demo: true, versus: false, coop: false });
  expect(log).toEqual(['no aim', ...ALL_RELEASED]);
});

test('co-op has the messages without the rival', () => {
  const { views, log } = setup();
  views.activateViews({ demo: false, versus: false, coop: true });
  // The wheel comes last: releasing the rival takes it away, so co-op has to mount it afterwards.
  expect(log).toEqual(['aim', ...ALL_RELEASED, 'wheel']);
});

test('a view that fails to go does not keep the others', () => {
  const { views, log } = setup({
    releaseOpponentPointer() {
      throw new Error('first');
    },
    releaseQuickWheel() {
      throw new Error('second');
    },
  });
  expect(views.releaseVersus).toThrow('first');
  // The replaced releases log nothing, so these two words show that the loop went on after the
  // first error. The second error is dropped.
  expect(log).toEqual(['no rival', 'no render state']);
});

test('the body carries the marks of the mode, and nothing after the game', () => {
  const { views, classes, properties } = setup();
  const modes = { versus: true, coop: false, deathmatch: true, survival: false, inferno: false };
  views.setBodyModes(modes);
  expect([...classes]).toEqual(['versus-mode', 'deathmatch-mode']);
  views.setBodyModes({ ...modes, deathmatch: false });
  expect([...classes]).toEqual(['versus-mode']);
  views.clearBodyModes();
  expect(classes.size + properties.size).toBe(0);
});
