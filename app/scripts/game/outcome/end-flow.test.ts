/*
 * Plays the ways a match can be lost on a bench and reads off what was reported and whether play
 * goes on. Each test builds its own lost match, triggers the end through the resolution object,
 * and compares the shared list of losses, in which the order of entries matters.
 */
import { Object3D } from 'three';
import { expect, test } from 'vitest';
import { createMatchBench } from '../../app/assemblies/board/match.fixture';

/** A match whose result view takes every loss over. */
function createLostMatch(own: Record<string, unknown> = {}) {
  const losses: string[] = [];
  // The push returns the new length, so this answers true each time: the loss has been taken over.
  const match = { eliminate: (action: string, cause: string) => losses.push(`${action} ${cause}`) > 0 };
  const bench = createMatchBench('a . .', {
    window: { QuorravelVersusLobby: { challenges: { match } } },
    _editorMode: { playtest: false },
    _discardSoloSave: () => losses.push('save forgotten'),
    ...own,
  });
  bench.runMode.versus = true;
  return { ...bench, losses };
}

test.each([
  { potion: false, losses: ['save forgotten', 'eliminate timeout'] },
  { potion: true, losses: [] },
])('the end of the clock is a loss unless a potion takes it over: $potion', ({ potion, losses }) => {
  const game = createLostMatch({ _tryAutoPotionRescue: () => potion });
  game.resolution.triggerTimeOver();
  expect(game.losses).toEqual(losses);
  expect(game.runMode.running).toBe(potion);
});

test('a deadly skull stops play at once and ends the game when it has pulsed', () => {
  const { resolution, losses, events, runMode } = createLostMatch();
  resolution.triggerSkullGameOver(new Object3D());
  expect([runMode.running, events]).toEqual([false, ['defeat']]);
  resolution.updateSkullDeathAnim(0.5);
  expect(losses).toEqual([]);
  // The pulse has now run 0.5 + 0.2 = 0.7 seconds. The loss is reported only in this second step,
  // and no further defeat event comes with it.
  resolution.updateSkullDeathAnim(0.2);
  expect(losses).toEqual(['save forgotten', 'eliminate skull']);
  expect(events).toEqual(['defeat']);
});

test('no skull kills in a level that is already won', () => {
  const { resolution, ports, runMode } = createLostMatch();
  // The won state is written straight into the bench's record, before the skull strikes.
  Object.assign(ports._levelCompletionState, { pendingCascade: true });
  resolution.triggerSkullGameOver(new Object3D());
  expect(runMode.running).toBe(true);
});
