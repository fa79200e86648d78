/*
 * Checks how running attacks become the list of effects that is shown: which are named, in what
 * order, and with what time left. Each case changes a quiet starting state and compares the whole
 * list.
 */
import { expect, test } from 'vitest';
import { createVersusAttackRuntimeState } from '../../attacks/attack-state';
import { type AttackEffectSources, captureVersusAttackEffects } from './attack-effects';

/**
 * Gives new state for each call. Its one parasite is already releasing, so it mustn't appear in
 * the list.
 */
const calm = (): AttackEffectSources => ({
  state: createVersusAttackRuntimeState(),
  hallucinations: { active: false, secondsRemaining: 0 },
  parasites: [{ phase: 'releasing' }],
  pieceRain: { pending: 0, falling: 0 },
  invasion: { inbound: null, outbound: null },
  invasionVariants: [{ id: 'vs_invasion_1' }, { id: 'vs_invasion_2' }],
});

test('each attack is listed once, with its longest time, and without a time that is over', () => {
  expect(captureVersusAttackEffects(calm())).toEqual([]);
  const sources = {
    ...calm(),
    pieceRain: { pending: 1, falling: 0 },
    invasion: { inbound: {}, outbound: {} },
  };
  // The longest of 4, 30 and 12 is told. The wall has 900 - 900 = 0 ms left and loses its time,
  // while the mess keeps 500 ms, or 0.5 seconds.
  Object.assign(sources.state, {
    fallSpeedAttackBonus: 0.5,
    timedFallSpeed: [4, 30, 12],
    hideNextActive: true,
    hideNextTurnsRemaining: 3,
    wallRise: { durationMs: 900, elapsedMs: 900 },
    mess: { durationMs: 900, elapsedMs: 400 },
  });
  // The strict comparison also fails on a seconds key that is present but undefined.
  expect(captureVersusAttackEffects(sources)).toStrictEqual([
    { id: 'vs_fallspeed', remaining: 0, seconds: 30 },
    { id: 'vs_hidenext', remaining: 3 },
    { id: 'vs_wallup', remaining: 0 },
    { id: 'vs_mess', remaining: 0, seconds: 0.5 },
    { id: 'vs_piece_rain', remaining: 0 },
    { id: 'vs_invasion_1', remaining: 0 },
  ]);
});

test('the hazards of survival tell how long they last, as attacks do', () => {
  const sources = calm();
  sources.state.applySurvivalTimed('fall_speed', 8, 0.15);
  sources.state.applySurvivalTimed('reverse', 6);
  // Two seconds pass, so 8 becomes 6 and 6 becomes 4.
  sources.state.tickSeconds(2, { fallBonus: 0.5, timeBonus: 0.2 });
  expect(captureVersusAttackEffects(sources)).toEqual([
    { id: 'vs_fallspeed', remaining: 0, seconds: 6 },
    { id: 'vs_reverse', remaining: 0, seconds: 4 },
  ]);
});
