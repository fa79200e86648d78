import { describe, expect, it } from 'vitest';
import { createJackpotSounds } from './jackpot-sounds';
import { createAudioContextDouble } from './recording-context.fixture';

const SPINNING = [{ spinning: true }, { spinning: true }, { spinning: true }];

function setUp() {
  const audio = createAudioContextDouble();
  const sounds = createJackpotSounds({ openAudioContext: () => audio.context, getFxGain: () => audio.bus });
  /** Sources that nothing has stopped. */
  const running = () => audio.started().filter((source) => source.stopsAt === null);
  // The clock is passed on with the rest, so a test can move the time by hand.
  return { ...audio, sounds, running };
}

describe('reel loops', () => {
  it('run for the reels that spin, one set at a time', () => {
    const { sounds, running } = setUp();
    sounds.startReels([SPINNING[0]!, { spinning: false }, SPINNING[2]!]);
    expect(sounds.snapshotReels().map(Boolean)).toEqual([true, false, true]);
    // Each loop has two sources, its noise and its motor, so two spinning reels make four.
    expect(running()).toHaveLength(4);
    sounds.startReels(SPINNING);
    // Six and not ten: a new start ends the earlier loops first.
    expect(running()).toHaveLength(6);
    sounds.stopReel(1);
    // There is no reel at this position, and the call must change nothing.
    sounds.stopReel(5);
    expect(running()).toHaveLength(4);
    sounds.stopAllReels();
    expect(running()).toEqual([]);
    expect(sounds.snapshotReels()).toEqual([]);
  });

  it('fade out when they are stopped, once', () => {
    const { sounds, clock } = setUp();
    sounds.startReels(SPINNING);
    const reel = sounds.snapshotReels()[0]!;
    clock.now = 1;
    sounds.stopReel(0);
    // The second stop must add nothing to the path below, even though it asks for an immediate
    // end.
    sounds.stopReel(0, true);
    expect(reel.gain.gain).toMatchObject({ path: ['cancel @1', 'set 0.05 @1', 'exp 0.001 @1.11'] });
  });

  it('survive a versus match that interrupts their round', () => {
    const { sounds, running } = setUp();
    sounds.startReels(SPINNING);
    const kept = sounds.detachReels();
    sounds.startReels(SPINNING);
    // Detached loops keep sounding, so six old and six new sources run side by side until the
    // restore ends the new ones.
    expect(running()).toHaveLength(12);
    sounds.restoreReels(kept);
    expect(running()).toHaveLength(6);
    // Restoring nothing still ends the loops that are running.
    sounds.restoreReels(null);
    expect(running()).toEqual([]);
  });

  it('leave nothing sounding when one of them cannot be built', () => {
    const { sounds, context, running } = setUp();
    const createGain = context.createGain;
    let made = 0;
    // Refuses the third gain node, so the start fails with loops already running.
    context.createGain = () => {
      made += 1;
      if (made > 2) throw new Error('Refused');
      return createGain();
    };
    sounds.startReels(SPINNING);
    expect(running()).toEqual([]);
    expect(sounds.snapshotReels()).toEqual([]);
  });
});

it('tells once of all the time that has run out in a paused round', () => {
  const { sounds, started, clock } = setUp();
  const spend = () => {
    const before = started().length;
    sounds.playTimerSegmentSpent();
    return started().length - before;
  };
  expect([spend(), spend()]).toEqual([2, 2]);
  Object.assign(clock, { now: 1, state: 'suspended' });
  // While suspended, the first call still starts its two tones and the later ones add none.
  expect([spend(), spend(), spend()]).toEqual([2, 0, 0]);
});
