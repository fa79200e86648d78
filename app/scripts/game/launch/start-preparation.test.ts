/*
 * Checks which steps each kind of start adds to a plain start's preparation or leaves out of it. A
 * proxy plays the dependencies and records the name of each step that is called, and `PLAIN` holds
 * the list for empty options. The session is resolved by the real function, so the branches follow
 * the same rules as in the game.
 */
import { expect, test } from 'vitest';
import { resolveGameplaySession } from './session-options';
import type { GameplayStartOptions } from './start-options';
import { createGameplayStartPreparation, type GameplayStartPreparationDeps } from './start-preparation';

function stepsOf(options: GameplayStartOptions, answers: Record<string, unknown> = {}): string[] {
  const steps: string[] = [];
  const deps = new Proxy({} as GameplayStartPreparationDeps, {
    get(_, name: string) {
      // Handed over before anything is recorded, so `resolveSession` appears in no list.
      if (name === 'resolveSession') return resolveGameplaySession;
      return () => {
        steps.push(name);
        // A step without an answer returns undefined, which counts as no: no bot, no deathmatch,
        // and a HUD that was there already.
        return answers[name];
      };
    },
  });
  createGameplayStartPreparation(deps).prepare(null, 1, options);
  return steps;
}

const PLAIN = stepsOf({});
const without = (steps: string[], others: string[]) => steps.filter((step) => !others.includes(step));

test.each<[string, GameplayStartOptions, Record<string, unknown>, string[], string[]]>([
  ['a match', { versus: true }, {}, ['botRunnerMode', 'warmVersusGpuTextures'], ['clearQuickMessages']],
  ["a bot's match", { versus: true }, { botRunnerMode: true }, ['botRunnerMode'], ['clearQuickMessages']],
  [
    'the next round of a match',
    { versus: true, versusContinuation: true },
    {},
    ['botRunnerMode', 'warmVersusGpuTextures'],
    ['resetVersusBoardSnapshot', 'resetHighscoreDuration', 'clearQuickMessages'],
  ],
  ['a next round of nothing', { versusContinuation: true }, {}, [], []],
  ['a deathmatch', {}, { isDeathmatch: true }, ['setDeathmatchMusicIntensity'], []],
  ['a game of two', { coop: true }, {}, [], ['clearQuickMessages']],
  ['the demo', { demo: true }, {}, ['trailerActive'], ['clearDemoAudioPending']],
  ['a playtest', { editorPlay: true }, {}, [], ['clearEditorPlayContext']],
  ['a restored game', { restoredSnapshot: {} }, {}, [], ['resetHighscoreDuration']],
  ['a HUD just mounted', {}, { mountHud: true }, ['applyI18n'], []],
])('%s differs from a plain start in these steps alone', (_, options, answers, more, fewer) => {
  const steps = stepsOf(options, answers);
  // Names are compared in both directions, so a changed order or a repeated call goes unnoticed
  // here.
  expect([without(steps, PLAIN), without(PLAIN, steps)]).toEqual([more, fewer]);
});
