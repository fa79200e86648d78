/*
 * Checks the cues against a recording audio context, so nothing has to be heard: the tests read
 * which sources were started, with which pitch path and at which time. setUp gives each test its
 * own doubles and two independent clocks, clock.now in seconds for audio and state.nowMs in
 * milliseconds for the performance timer. Changing state or clock between calls plays out a
 * silenced game, a paused one or passing time.
 */
import { describe, expect, it, vi } from 'vitest';
import { playInfernoLetterTick, playLevelIntroCue } from './contextual-cues';
import { createGameEffects } from './game-effects';
import { createGameSounds, type GameSounds } from './game-sounds';
import { createAudioContextDouble } from './recording-context.fixture';

function setUp({ answers = [200] } = {}) {
  const audio = createAudioContextDouble();
  const state = { open: true, nowMs: 1000 };
  const openAudioContext = vi.fn(() => (state.open ? audio.context : null));
  const getFxGain = () => (state.open ? audio.bus : null);
  // Each request takes the next status; once the list is empty the answer is 200.
  const fetch = vi.fn(async () => new Response('', { status: answers.shift() ?? 200 }));
  const deps = {
    openAudioContext,
    getFxGain,
    messDurationMs: 900,
    messSwapProgress: 0.5,
    performance: { now: () => state.nowMs },
    fetch,
  };
  return { ...audio, ...deps, state, sounds: createGameSounds(deps), effects: createGameEffects(deps) };
}

describe('cues', () => {
  it('schedule their layers from the audio clock and let go of them at the end', () => {
    const { sounds, started, nodes, clock } = setUp();
    clock.now = 2;
    sounds.playLandSound();
    const [thud] = started();
    expect(thud).toMatchObject({ type: 'sine', startedAt: 2, stopsAt: 2.2 });
    expect(thud!.frequency.path).toEqual(['set 420 @2', 'exp 200 @2.09']);
    // The end is set off by hand here; after it no node may still be connected.
    thud!.onended?.();
    expect(nodes.filter((node) => node.connected)).toEqual([]);
  });

  it('are silent, and harmless, while the game may not sound', () => {
    const { sounds, effects, started, state } = setUp();
    state.open = false;
    // A cascade of 1 is silent anyway, so 2 makes the closed game the reason for the silence.
    for (const cue of Object.values({ ...sounds, ...effects })) (cue as (value?: number) => void)(2);
    expect(started()).toEqual([]);
  });

  it.each<[string, (sounds: GameSounds) => void, number[]]>([
    ['the gear', (sounds) => sounds.playSteampunkGearRotateSound(), [0, 0.05, 0.076]],
    ['the brake', (sounds) => sounds.playCoopBrakeSound(), [0, 0.05, 0.076]],
    ['the black hole', (sounds) => sounds.playBlackHoleWarningSound(1), [0, 0.1, 0.19]],
  ])('of %s are thinned by the audio clock', (_name, play, times) => {
    const { sounds, started, clock } = setUp();
    // The second call falls inside the gap and adds nothing, the third outside it. For the gear
    // that is 76 ms after the first but 26 after the second, so a dropped call must not restart
    // the gap.
    const counts = times.map((time) => {
      clock.now = time;
      play(sounds);
      return started().length;
    });
    expect(counts[0]).toBeGreaterThan(0);
    expect(counts).toEqual([counts[0], counts[0], 2 * counts[0]!]);
  });

  it('that would pile up on a stopped clock are dropped', () => {
    const { sounds, started, clock, openAudioContext, getFxGain } = setUp();
    clock.state = 'suspended';
    sounds.playCoopBrakeSound();
    playInfernoLetterTick(openAudioContext, getFxGain, 'A');
    expect(started()).toEqual([]);
    // The intro cue, unlike the tick, is still scheduled on a stopped clock.
    playLevelIntroCue(openAudioContext, getFxGain, 'go');
    expect(started().map((tone) => tone.frequency.path[0])).toEqual(['set 720 @0', 'set 960 @0.08']);
  });
});

describe('what a paused game is asked for again and again', () => {
  it.each([
    'playMenuRuleSelectionSound',
    'playGamepadDisconnectSound',
    'playGamepadReconnectSound',
    'playVersusInvitationSound',
    'playTimeBonusCountSound',
    'playPotionEarnedSound',
  ] as const)('sounds once when it goes on: %s', (name) => {
    const { sounds, started, clock } = setUp();
    const count = () => {
      const before = started().length;
      sounds[name]();
      return started().length - before;
    };
    const layers = count();
    expect(layers).toBeGreaterThan(0);
    Object.assign(clock, { now: 1, state: 'suspended' });
    // The first call on a stopped clock is let through and waits; repeats at the same clock time
    // are dropped. Once it runs, two calls at that same time both sound, and a pause at another
    // time gets its one sound again.
    expect([count(), count(), count()]).toEqual([layers, 0, 0]);
    clock.state = 'running';
    expect([count(), count()]).toEqual([layers, layers]);
    Object.assign(clock, { now: 2, state: 'suspended' });
    expect([count(), count()]).toEqual([layers, 0]);
  });
});

describe('score ticks', () => {
  it('share one gap, and a silent one leaves it open', () => {
    const { sounds, started, state } = setUp();
    state.open = false;
    // If this unheard tick took the gap, the one 10 ms later would be lost.
    sounds.playScoreCountUpTick();
    state.open = true;
    state.nowMs += 10;
    sounds.playScoreCountUpTick(2);
    state.nowMs += 50;
    // 50 ms after the upward tick, so it is dropped: both directions share the gap. The next comes
    // 110 ms after the last one heard.
    sounds.playScoreCountDownTick();
    state.nowMs += 60;
    sounds.playScoreCountDownTick(0.5);
    expect(started().map((tick) => tick.frequency.path[0])).toEqual(['set 608 @0', 'set 381 @0']);
  });

  it('of a paused game are heard once, however long it goes on counting', () => {
    const { sounds, started, state, clock } = setUp();
    clock.state = 'suspended';
    // Nine ticks at 120 ms would each pass the gap, as the test above shows for 110, so the
    // stopped clock is what holds them back.
    for (; state.nowMs < 2000; state.nowMs += 120) sounds.playScoreCountUpTick();
    expect(started()).toHaveLength(1);
    Object.assign(clock, { now: 1, state: 'running' });
    sounds.playScoreCountUpTick();
    expect(started()).toHaveLength(2);
  });
});

describe('the combo phrase', () => {
  it.each([
    [0, 0],
    [1, 0],
    [Number.NaN, 0],
    [2.9, 1],
    [3, 3],
    [12, 12],
  ])('of a cascade of %s has %s notes and a chord', (combo, notes) => {
    const { sounds, started, openAudioContext } = setUp();
    sounds.playComboSequenceSound(combo);
    // No notes means no sources; otherwise there are two for each note and three for the chord, so
    // 3 notes make 9.
    expect(started()).toHaveLength(notes && 2 * notes + 3);
    expect(openAudioContext).toHaveBeenCalledTimes(notes ? 1 : 0);
  });

  it('starts its scale again after six notes', () => {
    const { sounds, started } = setUp();
    sounds.playComboSequenceSound(7);
    const pitches = started().map((note) => note.frequency.path[0]?.split(' ')[1]);
    // With two sources a note, index 12 is the first source of the seventh note.
    expect(pitches[12]).toBe(pitches[0]);
    expect(started().at(-1)!.frequency.value).toBeCloseTo(523.25 * 1.5);
  });
});

describe('variants', () => {
  it.each<[string, (all: ReturnType<typeof setUp>) => void, string]>([
    ['a lost theft', ({ sounds }) => sounds.playVersusXPStealSound(), 'exp 92 @0.936'],
    ['a gained theft', ({ sounds }) => sounds.playVersusXPStealSound('gained'), 'exp 920 @0.6984'],
    ['a mirror', ({ sounds }) => sounds.playVersusMagicMirrorSound(), 'exp 606.97 @0.33'],
    ['a reflection', ({ sounds }) => sounds.playVersusMagicMirrorSound('reflected'), 'exp 721.6 @0.33'],
    ['a link of three', ({ sounds }) => sounds.playLinkMultSound(2), '392'],
    ['a link of four', ({ sounds }) => sounds.playLinkMultSound(3), '440'],
    ['20 seconds left', ({ sounds }) => sounds.playTimeWarningSound(25), 'set 740 @0'],
    ['1 second left', ({ sounds }) => sounds.playTimeWarningSound(0), 'set 1000 @0'],
    ['a short slide', ({ effects }) => effects.playIceSlideSound(0.1), 'exp 68 @0.14'],
    ['a slide of no length', ({ effects }) => effects.playIceSlideSound(0), 'exp 68 @0.22'],
  ])('%s has its own pitch', (_name, play, expected) => {
    const all = setUp();
    play(all);
    // A fixed pitch is found in value and not in the path, so both are searched.
    const pitches = all.started().flatMap(({ frequency }) => [...frequency.path, String(frequency.value)]);
    expect(pitches).toContain(expected);
  });

  it('only the exact jackpot has a fifth note', () => {
    const counts = (['special', 'exact'] as const).map((tier) => {
      const { effects, started } = setUp();
      effects.playJackpotResultSound(tier);
      return started().length;
    });
    expect(counts).toEqual([9, 11]);
  });
});

describe('the boss’s voice', () => {
  it('loads once for plays that overlap, and each is heard', async () => {
    const { sounds, fetch, started } = setUp();
    // Both calls are made before the file has arrived, so the second has to join the first
    // request; the later one finds the sound loaded.
    await Promise.all([sounds.playInfernoHurt(), sounds.playInfernoHurt()]);
    await sounds.playInfernoHurt();
    expect(fetch).toHaveBeenCalledTimes(1);
    expect(started()).toHaveLength(3);
  });

  it('asks again for a file that was missing, and for nothing while silent', async () => {
    // The 404 must not be remembered, or the second call would stay silent. The last call, in a
    // closed game, leaves the count at two requests.
    const { sounds, fetch, started, state } = setUp({ answers: [404, 200] });
    await sounds.playInfernoNo();
    expect(started()).toHaveLength(0);
    await sounds.playInfernoNo();
    expect(started()).toHaveLength(1);
    state.open = false;
    await sounds.playInfernoHealLaugh();
    expect(fetch).toHaveBeenCalledTimes(2);
  });
});
