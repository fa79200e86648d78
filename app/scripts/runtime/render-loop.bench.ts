/*
 * Measures the versus path of a frame, with the opponent and the game both drawn, on one loop that
 * lives through all runs.
 */
import { bench } from 'vitest';
import { createAppRenderLoop } from './render-loop';

// What the loop itself costs, with steps that do nothing. Eight games may share a thread.
const nothing = () => {};
const yes = () => true;
const no = () => false;
const loop = createAppRenderLoop({
  now: () => 0,
  wallTime: () => 0,
  advanceBotSimulation: (now) => now,
  gameplayActive: yes,
  isVersus: yes,
  isCoop: no,
  isBot: no,
  versusViewIntact: yes,
  canRender: yes,
  tickGameplay: nothing,
  tickSocialStream: nothing,
  renderOpponent: nothing,
  relayout: nothing,
  updateMenu: nothing,
  updateInput: nothing,
  updateCardFlips: nothing,
  updateHiddenRewards: nothing,
  updateSecretClue: nothing,
  updateSecretGoggles: nothing,
  updateInvasion: nothing,
  updateCoopPeer: nothing,
  accumulateRankingDuration: nothing,
  accumulateGameplayTime: nothing,
  broadcastCoopPiece: nothing,
  renderGame: nothing,
  reportError: (label, error) => {
    throw new Error(label, { cause: error });
  },
});
/**
 * Carries on from run to run because the loop remembers its last tick; starting again at 0 would
 * give it a negative delta. Each run adds 16,000 ms in steps of 16, which makes the thousand
 * frames.
 */
let now = 0;

bench('a thousand frames of a versus game', () => {
  for (const end = now + 16_000; now < end; now += 16) loop.tick(now);
});
