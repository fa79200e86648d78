/*
 * Runs the UI sounds against the audio double and a scripted `fetch`, checking that recordings are
 * cached, that failures are retried and that errors stay inside. Each test gets its own sounds,
 * since the cache lives in them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createAudioContextDouble } from './recording-context.fixture';
import { createUiSounds } from './ui-sounds';

/**
 * `answers` are the statuses of successive fetches; once they run out, each gets 200.
 */
function setUp(...answers: number[]) {
  const audio = createAudioContextDouble();
  const state = { open: true };
  const fetch = vi.fn(async (_address: unknown) => new Response('', { status: answers.shift() ?? 200 }));
  const sounds = createUiSounds({
    fetch: fetch as typeof globalThis.fetch,
    // Asked anew at each call, so flipping `state.open` closes or opens the audio midway.
    getAudioCtx: () => (state.open ? audio.context : null),
    getFxGain: () => (state.open ? audio.bus : null),
    playConfirmChime: () => {
      throw new Error('No chime');
    },
  });
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  return { ...audio, sounds, fetch, state, warn };
}

afterEach(() => vi.restoreAllMocks());

it('loads the hurry-up call ahead, quietly, and asks again after a failure', async () => {
  const { sounds, fetch, started, warn } = setUp(404, 404, 200);
  sounds.preloadCampaignHurryUpSound();
  await vi.waitFor(() => expect(fetch).toHaveBeenCalledTimes(1));
  // Lets the failed load settle and leave the cache; otherwise the next play could share its
  // rejection.
  await new Promise((resolve) => setTimeout(resolve));
  expect(warn).not.toHaveBeenCalled();
  await sounds.playCampaignHurryUpSound();
  expect(warn).toHaveBeenCalledWith('Hurry Up audio unavailable', new Error('Hurry Up audio: 404'));
  await Promise.all([sounds.playCampaignHurryUpSound(), sounds.playCampaignHurryUpSound()]);
  // The preload and the first play took the two 404s; the simultaneous plays share the third
  // fetch, yet each starts a source.
  expect(fetch).toHaveBeenCalledTimes(3);
  expect(started()).toHaveLength(2);
});

it('keeps the reveal once it was decoded', async () => {
  const { sounds, fetch, started, state, warn } = setUp();
  state.open = false;
  await sounds.playCampaignInfernoRevealSound();
  expect(warn).toHaveBeenCalledTimes(1);
  state.open = true;
  await sounds.playCampaignInfernoRevealSound();
  await sounds.playCampaignInfernoRevealSound();
  // The file arrived the first time but had no context to decode it, so that load was dropped; the
  // second is kept for the third play.
  expect(fetch).toHaveBeenCalledTimes(2);
  expect(started()).toHaveLength(2);
});

it('confirms a choice even when the chime fails', () => {
  expect(() => setUp().sounds.playMenuConfirmSound()).not.toThrow();
});
