/*
 * Checks the rules of a deathmatch through its combat controller, with a real run state and a real
 * progression behind it. The bench replaces sound, speed, notices and the end of the game with
 * recorders, and its mode object lets a test pause or stop the match midway. Time moves only
 * through updateSpeed, so the tests choose the length of every frame themselves.
 */
import { describe, expect, it, test, vi } from 'vitest';
import {
  DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
  DEATHMATCH_SPECIAL_UNLOCK_ORDER,
  SPECIAL_SPAWN_WEIGHTS,
} from '../../rules/special-spawn-odds';
import type { ActiveLevelConfig } from '../launch/types';
import { createSurvivalSpecialRules } from '../survival/survival-special-rules';
import { createDeathmatchCombatController } from './deathmatch-combat';
import { createDeathmatchProgression } from './deathmatch-progression';
import { createDeathmatchRunState } from './deathmatch-run-state';

/**
 * The remainder after skulls and bombs is divided by the survival rules' own distribute, so the
 * expected percentages cover both modules together.
 */
const progression = createDeathmatchProgression({
  unlockOrder: DEATHMATCH_SPECIAL_UNLOCK_ORDER,
  spawnWeights: DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
  progressionIntervalSeconds: 60,
  initialSpecialTypes: 6,
  initialStandardTypes: 8,
  maxSpeedMinutes: 10,
  distributeSpecialPercents: createSurvivalSpecialRules({
    spawnWeights: SPECIAL_SPAWN_WEIGHTS,
    weightForId: () => 0,
  }).distribute,
  clampSpawnChance: Number,
});

const configurationAfter = (elapsedSeconds: number, blockTypes = 16) =>
  progression.configuration({
    elapsedSeconds,
    blockTypes,
    specialChance: 20,
    initialSpeedPercent: 30,
    maxSpeedPercent: 90,
  });

/**
 * The health given here is only what the player starts with; the maximum stays 20000, so healing
 * and shares of the maximum can be tested on a wounded player.
 */
function combatBench({ health = 20000 } = {}) {
  const state = createDeathmatchRunState();
  state.reset(health);
  const mode = { active: true, paused: false, running: true };
  const notices: string[] = [];
  const config = {} as ActiveLevelConfig;
  const deps = {
    setDropMs: vi.fn(),
    setMusicIntensity: vi.fn(),
    playLowHealthPulse: vi.fn(),
    refreshNext: vi.fn(),
    refreshMission: vi.fn(),
    gameOver: vi.fn(),
  };
  const combat = createDeathmatchCombatController({
    ...deps,
    state,
    isActive: () => mode.active,
    isPaused: () => mode.paused,
    isRunning: () => mode.running,
    maxHealth: () => 20000,
    // Keeps the text and the name of whoever caused it, joined by a space; a notice without
    // attribution is the bare text.
    showNotice: (text, _x, _y, _kind, _delay, _life, details) =>
      void notices.push([text, details?.attribution ?? ''].join(' ').trim()),
    // Any key other than the heal key yields the minus template, which is why the end of the game
    // is expected with an unfilled −{points}.
    translate: (key) => (key === 'deathmatch.heal' ? '+{points}' : '−{points}'),
    locale: () => 'en-US',
    playerName: (id) => `name of ${id}`,
    progressionForElapsed: (seconds) => configurationAfter(seconds),
    activeLevelConfig: () => config,
    minFallCellsPerSecond: 2,
    maxFallCellsPerSecond: 16,
  });
  return { combat, state, mode, notices, config, ...deps };
}

describe('a life in a deathmatch', () => {
  it('ends once, whatever else arrives', () => {
    const { combat, notices, gameOver } = combatBench();
    // The answer and the notice carry the 20000 that were really lost, not the 25000 asked for.
    // After that even a full heal is refused, and the game ends a single time.
    expect(combat.damage(25000, 'ana')).toEqual({ amount: 20000, health: 0 });
    expect([combat.damage(5), combat.heal(10), combat.heal(0, true)]).toEqual([false, false, false]);
    expect(notices).toEqual(['−20,000 name of ana']);
    expect(gameOver.mock.calls).toEqual([['deathmatch', '−{points}']]);
  });

  // Points are floored first, so 0.9 becomes 0 and is refused; 2 ** 60 is whole but beyond the
  // safe integers.
  it.each([0, 0.9, -3, Number.NaN, Number.POSITIVE_INFINITY, 2 ** 60])('takes no damage of %d', (points) => {
    expect(combatBench().combat.damage(points)).toBe(false);
  });

  // The cost is a share of the maximum, not of what is left: 10 % is 2000, which a player with
  // 1500 pays with all 1500. The last row expects a flail of 20 to cost nothing.
  it.each([
    [20000, 10, 2000],
    [1500, 10, 1500],
    [20000, 75, 15000],
    [20000, 20, 0],
  ])('with %i left a flail of %i %% costs %i', (health, percent, cost) => {
    const { combat, state } = combatBench({ health });
    combat.flailDamage(percent);
    expect(state.health).toBe(health - cost);
  });

  // 10 % would be 2000, but only 500 are missing. A whole heal disregards the percentage and fills
  // up from 1, a negative percentage counts as 0, and a full life has nothing to gain.
  it.each([
    [19500, 10, false, 500],
    [1, 0, true, 19999],
    [10, -5, false, 0],
    [20000, 50, false, 0],
  ])('with %i left heals by %i %% (whole: %s) for %i', (health, percent, full, amount) => {
    const { combat, state } = combatBench({ health });
    expect(combat.heal(percent, full) !== false).toBe(amount > 0);
    expect(state.health).toBe(health + amount);
  });

  // 3999 is just below the critical fifth of 20000. The counts add up over the calls: none by 0.8
  // s, one by 1.2 s, still one at 4.0 s and the second by 4.4 s. A pause adds none, and healing 5
  // % lifts life to 4999, out of danger.
  it('is heard every 3.2 seconds while it hangs by a thread', () => {
    const { combat, mode, playLowHealthPulse } = combatBench({ health: 3999 });
    const frames = (seconds: number) => {
      for (let frame = 0; frame < seconds * 10; frame++) combat.updateSpeed(0.1);
      return playLowHealthPulse.mock.calls.length;
    };
    expect([frames(0.8), frames(0.4), frames(2.8), frames(0.4)]).toEqual([0, 1, 1, 2]);
    mode.paused = true;
    expect(frames(10)).toBe(2);
    mode.paused = false;
    combat.heal(5);
    expect(frames(10)).toBe(2);
  });
});

// 100 % stands for 16 cells per second, so 30 % is 4.8 cells and 1000 / 4.8 rounds to 208 ms. Up
// to 12.5 % the floor of 2 cells holds at 500 ms, and above 100 % the ceiling holds at 63 ms.
test('the scale of speed is linear in cells per second', () => {
  const { speedPercentToFallMs } = combatBench().combat;
  expect([0, 10, 12.5, 30, 60, 90, 100, 300].map(speedPercentToFallMs)).toEqual([
    500, 500, 500, 208, 104, 69, 63, 63,
  ]);
});

describe('the minutes of a deathmatch', () => {
  // Of the 20 %, skull and bomb keep 8 and 4 throughout, and the remaining 8 are split among ever
  // more pieces: four at the start, fourteen after ten minutes.
  it('open the special pieces one by one', () => {
    expect(configurationAfter(0).specialSpawnPercents).toEqual({
      ...{ skull: 8, bomb: 4, ice: 3.2, sand: 1.6, mistery: 1.6, joker: 1.6 },
    });
    const { allowedSpecials, specialSpawnPercents } = configurationAfter(600);
    expect(specialSpawnPercents).toEqual({
      ...{ skull: 8, bomb: 4, portal: 1, ice: 0.9, brick: 0.8, woodencrate: 0.8 },
      ...{ sand: 0.5, metal: 0.5, anvil: 0.5, mistery: 0.5, joker: 0.5 },
      ...{ brick_damaged: 0.4, steel: 0.4, lava: 0.4, cursed_statue: 0.4, steampunk_gear: 0.4 },
    });
    expect([allowedSpecials.board_flip, allowedSpecials.black_hole]).toEqual([false, false]);
  });

  // Types grow by one a minute from 8 up to the limit of the level: 15 minutes would give 23, but
  // 21 is the most. Speed gains 6 points a minute and stops at 90 after ten.
  it.each([
    [59, 16, 8, 30],
    [60, 16, 9, 36],
    [600, 21, 18, 90],
    [900, 21, 21, 90],
    [900, 8, 8, 90],
  ])('after %i s with up to %i symbols there are %i, at %i %%', (seconds, most, maxTypes, speedPercent) => {
    expect(configurationAfter(seconds, most)).toMatchObject({ maxTypes, speedPercent });
  });

  // Time counts here although the mode is not running. At 60.1 s the first step gives 36 %, or 174
  // ms; another second changes nothing. The leap to 241.1 s lands on step 4 with 54 %, 116 ms and
  // 12 types, and steps 2 and 3 are never applied.
  it('take effect once each, and only the newest after a leap', () => {
    const { combat, mode, config, setDropMs, setMusicIntensity } = combatBench();
    mode.running = false;
    combat.updateSpeed(59.9);
    expect(setDropMs).not.toHaveBeenCalled();
    combat.updateSpeed(0.2);
    combat.updateSpeed(1);
    combat.updateSpeed(180);
    expect(setDropMs.mock.calls).toEqual([[174], [116]]);
    expect(setMusicIntensity).toHaveBeenLastCalledWith(0.54);
    expect(config.maxTypes).toBe(12);
  });
});
