/*
 * Runs the engine on a fake audio context and fake timers, so that minutes of music pass at once
 * and the start of each oscillator can be compared. Every test gets a fresh context and an engine
 * already initialised with it. The expected numbers follow from the engine's timing: a track
 * begins 0.32 seconds after `play`, and at 88 beats a minute the 16 bars of `main` last 43.636
 * seconds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createFakeAudioContext, type FakeAudioContext } from './audio-context.fixture';
import { createMusicEngine, type MusicEngine } from './music-engine';

let context: AudioContext & FakeAudioContext;
let music: MusicEngine;

const makeEngine = () =>
  createMusicEngine({
    // The casts change only the type; the handle that `setTimeout` gave goes back to
    // `clearTimeout` untouched.
    startTimeout: (run, ms) => setTimeout(run, ms) as unknown as number,
    cancelTimeout: (timer) => clearTimeout(timer as unknown as number),
  });

beforeEach(() => {
  // Has to come before the fake context is made, which is handed `setTimeout` itself and would
  // otherwise hold the real one.
  vi.useFakeTimers();
  context = createFakeAudioContext(setTimeout);
  music = makeEngine();
  music.init(context);
});

afterEach(() => {
  vi.useRealTimers();
});

/**
 * The async variant also lets promise callbacks run between timers, which suspending and resuming
 * depend on.
 */
const after = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/** Pitch and start of every oscillator that starts in a stretch of time, from the stretch's beginning. */
function notesBetween(from: number, to: number): string[] {
  // Both edges are moved 0.0004 seconds earlier, so a note that rounding puts just before a loop's
  // seam counts once, in the later stretch.
  return context.oscillators
    .filter(({ startedAt }) => startedAt > from - 0.0004 && startedAt < to - 0.0004)
    .map(({ frequency, startedAt }) => `${(startedAt - from).toFixed(2)} ${frequency.value.toFixed(1)}`)
    .sort();
}

/** `init` makes a graph of two gains; the next gain is the master of the first track. */
const master = () => context.gains[2]!.gain;

test.each([
  ['main', 16],
  ['deathmatch', 64],
] as const)('%s loops without a note lost or doubled', async (track, bars) => {
  const length = (bars * 4 * 60) / 88;
  music.setAdaptiveIntensity(0);
  music.play(track);
  // Two whole passes plus a margin, so that every note of the second pass has been scheduled.
  await after(2 * length + 10);
  const first = notesBetween(0.32, 0.32 + length);
  const second = notesBetween(0.32 + length, 0.32 + 2 * length);
  expect(first.length).toBeGreaterThan(500);
  expect(second).toEqual(first);
});

test.each([
  [['play'], 'main'],
  [['play', 'stop'], null],
] as const)('after %j, a page that may sound at last plays %s', (calls, track) => {
  const engine = makeEngine();
  for (const call of calls) engine[call]('main');
  expect(engine.getCurrentTrack()).toBeNull();
  engine.init(context);
  expect(engine.getCurrentTrack()).toBe(track);
});

test('only the next bars are ever scheduled', async () => {
  music.play('inferno');
  await after(60);
  // The bound is the lookahead of 1.2 seconds plus one chunk of two bars, 8 beats or 5.45 seconds.
  const latest = Math.max(...context.oscillators.map(({ startedAt }) => startedAt));
  expect(latest - context.currentTime).toBeLessThan(1.2 + (8 * 60) / 88);
});

test('a timer that comes too late skips the music that it missed', async () => {
  music.play('main');
  await after(3);
  const scheduled = context.oscillators.length;
  // Moves the clock without firing timers. The next chunk was due at about 4.57, so its timer runs
  // at about 104.57, in the third pass.
  vi.setSystemTime(Date.now() + 100_000);
  await after(4);
  const resumed = context.oscillators.slice(scheduled).map(({ startedAt }) => startedAt);
  expect(Math.min(...resumed)).toBeGreaterThan(102);
  expect(music.getPlaybackInfo()!.position).toBeCloseTo((context.currentTime - 0.32) % 43.636, 1);
});

test('hurry changes the tempo and keeps the place in the loop', async () => {
  music.play('main');
  await after(0.32 + 43.636 / 4);
  music.setHurry(true);
  expect(music.getPlaybackInfo()!.duration).toBeCloseTo(28.708, 2);
  // A quarter of the loop stays a quarter: about 10.9 of 43.6 seconds becomes 7.2 of 28.7.
  expect(music.getPlaybackInfo()!.position / 28.708).toBeCloseTo(0.25, 2);
  await after(1);
  music.setHurry(false);
  expect(music.getPlaybackInfo()!.duration).toBeCloseTo(43.636, 2);
});

test('the position stays true while the next pass is already being composed', async () => {
  music.play('main');
  expect(music.getPlaybackInfo()!.position).toBe(0);
  // The last chunk ends at 43.96, so from 42.76 on the engine already holds the next pass, which
  // hasn't begun; the position must still read 43.
  await after(0.32 + 43);
  expect(music.getPlaybackInfo()!.position).toBeCloseTo(43, 1);
});

test('a deathmatch grows faster and fuller with its intensity', async () => {
  music.play('deathmatch');
  await after(5);
  const calm = context.oscillators.length;
  music.setAdaptiveIntensity(1);
  expect(music.getPlaybackInfo()!.duration).toBeCloseTo(174.545 / 1.18, 1);
  await after(5);
  expect(context.oscillators.length - calm).toBeGreaterThan(2 * calm);
});

test('a pause keeps the place, and the same track goes on from there', async () => {
  music.play('forest');
  await after(10);
  music.pause();
  await after(60);
  expect(context.state).toBe('suspended');
  const { position } = music.getPlaybackInfo()!;
  music.play('forest');
  await after(1);
  expect(music.getPlaybackInfo()!.position).toBeCloseTo(position + 1, 1);
});

test.each([
  ['pause and resume', ['pause', 'resume'], 'running', /^(target|ramp) 0\.42$/],
  ['resume and pause', ['pause', 'wait', 'resume', 'pause'], 'suspended', /^set 0$/],
] as const)('the last of a quick %s wins', async (_name, steps, state, level) => {
  music.play('main');
  await after(5);
  for (const step of steps) {
    // With the wait the suspension is complete before `resume`; without it, `resume` meets one
    // that is still under way.
    if (step === 'wait') await after(1);
    else music[step]();
  }
  await after(1);
  expect(context.state).toBe(state);
  expect(master().request).toMatch(level);
});

test('a pause right after a victory drops the fanfare for good', async () => {
  music.victory();
  // The fanfare is composed only 0.35 seconds after the call, so this pause still catches its
  // timer.
  await after(0.2);
  music.pause();
  await after(1);
  music.resume();
  await after(2);
  expect(context.oscillators).toHaveLength(0);
});

test('a fanfare reports its length, and then its end, until something else plays', async () => {
  music.defeat();
  await after(1);
  expect(music.getPlaybackInfo()).toMatchObject({ duration: 4.4, loop: false });
  // Well past the end at about 4.97, where the position stays at the full length.
  await after(9);
  expect(music.getPlaybackInfo()).toMatchObject({ position: 4.4 });
  music.stop();
  expect(music.getPlaybackInfo()).toBeNull();
});

test.each([
  ['machine', 'steampunk'],
  ['cosmic', 'space'],
  ['inferno', 'inferno'],
  ['ending', 'main'],
  ['constructor', 'main'],
  [null, 'main'],
])('the world %s plays %s', (world, track) => {
  // `constructor` stands for names that every object inherits; they must not pass for worlds.
  music.playForWorld(world);
  expect(music.getCurrentTrack()).toBe(track);
});

test('stopping ends every note and the states of the game', async () => {
  music.play('main');
  music.setHurry(true);
  await after(3);
  music.stop();
  // Just past the 260 milliseconds after which `stop` clears away the faded notes.
  await after(0.3);
  expect(music.hasActiveSources()).toBe(false);
  music.play('main');
  expect(music.getPlaybackInfo()!.duration).toBeCloseTo(43.636, 2);
});
