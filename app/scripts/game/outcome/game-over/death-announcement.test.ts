/*
 * Pins down the wording of a death's announcement, the cause read from the reason a match ended,
 * and the life of the banner over a stage. The stage tests run on a fake clock: page() builds a
 * document with an empty stage, and its show starts a skull announcement whose timeout and
 * deadline both follow that clock. Results are promises, so a test moves the clock first and then
 * awaits them.
 */
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { createStagePage } from '../../stage/stage-page.fixture';
import {
  cancelDeathAnnouncement,
  type DeathAnnouncementOptions,
  deathAnnouncementRemainingMs,
  showDeathAnnouncement,
} from './death-announcement';
import { deathAnnouncementCopy } from './death-announcement-copy';
import { multiplayerDeathCause } from './death-causes';
import { showVictoryConfetti, stopVictoryConfetti } from './death-confetti';

// "fr-FR" is cut to "fr" and, like the empty tag, falls back to English. The "{name}" inside the
// rival's own name survives, as only the first placeholder is replaced, once.
test.each([
  ['skull', 'es-ES', {}, ['MUERTE POR CALAVERA', '', false]],
  ['timeout', '', { coopName: 'Ana' }, ['TIME UP', 'Ana', false]],
  ['overflow', 'zh-CN', {}, ['方块溢出', '', false]],
  ['skull', 'fr-FR', { opponentName: '$&{name}' }, ['$&{name} has died', 'BY SKULL', true]],
  ['abandon', 'en', { opponentName: 'Bo', celebrate: false }, ['Bo has died', 'BY ABANDONMENT', false]],
])('%s in %s reads %o', (cause, language, names, copy) => {
  // Compares by position, in the order in which the copy's object literals list their fields:
  // title, detail, celebrate.
  expect(Object.values(deathAnnouncementCopy(cause, language, names)!)).toEqual(copy);
});

// A reason outside the known set, such as "forfeit", counts as a lost connection, and so does one
// that isn't a string.
test.each([
  ['score', 'score'],
  ['forfeit', 'disconnect'],
  ['', 'disconnect'],
  [undefined, 'disconnect'],
])('a match that ends by %s ends by %s', (reason, cause) =>
  expect(multiplayerDeathCause(reason)).toBe(cause),
);

describe('a death over the stage', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  function page() {
    const { document, body, find } = createStagePage('<div id="stage"></div>');
    const show = (options: Partial<DeathAnnouncementOptions> = {}) =>
      showDeathAnnouncement(document, {
        cause: 'skull',
        language: 'en',
        startTimeout: (run, ms) => setTimeout(run, ms) as unknown as number,
        cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
        ...options,
      });
    return { document, body, find, show, confetti: () => find('.death-announcement-confetti') };
  }

  it('runs for three seconds, whoever else announces it, and whatever its sound does', async () => {
    const { document, find, show } = page();
    const result = show({
      playSound() {
        throw new Error('no sound');
      },
    });
    await vi.advanceTimersByTimeAsync(2999);
    expect(find('.death-announcement-title').textContent).toBe('DEATH BY SKULL');
    // 3000 ms less the 2999 that have passed; the next single step ends the banner.
    expect(deathAnnouncementRemainingMs(document)).toBe(1);
    expect(show({ cause: 'timeout' })).toBe(result);
    await vi.advanceTimersByTimeAsync(1);
    expect(await result).toBe(true);
    expect([find('.death-announcement'), deathAnnouncementRemainingMs(document)]).toEqual([null, 0]);
  });

  it('ends for nothing when it is cancelled, loses its stage, or has nothing to say', async () => {
    const { document, find, show } = page();
    const cancelled = show({ opponentName: 'Bo', persistConfetti: true });
    cancelDeathAnnouncement(document);
    expect([await cancelled, find('.death-announcement-confetti')]).toEqual([false, null]);

    expect(await show({ cause: 'deathmatch' })).toBe(false);

    // The timer still runs out here, but the banner left the page with its stage, so the confetti
    // goes in spite of persistConfetti.
    const orphaned = show({ opponentName: 'Bo', persistConfetti: true });
    (find('#stage').remove as () => void)();
    await vi.advanceTimersByTimeAsync(3000);
    expect([await orphaned, find('.death-announcement-confetti')]).toEqual([false, null]);
    expect(await show()).toBe(false);
    // Cancelling clears the timeout, and a call that answers false at once never starts one.
    expect(vi.getTimerCount()).toBe(0);
  });

  it('leaves its confetti to the next screen when asked to', async () => {
    const { document, show, confetti } = page();
    show({ opponentName: 'Bo' });
    expect(confetti().children.length).toBe(144);
    await vi.advanceTimersByTimeAsync(3000);
    expect(confetti()).toBeNull();

    show({ opponentName: 'Bo', persistConfetti: true });
    const layer = confetti();
    await vi.advanceTimersByTimeAsync(3000);
    // Showing confetti returns the layer that still falls, so the same element proves that the
    // finished banner left it there.
    expect(showVictoryConfetti(document)).toBe(layer);
    stopVictoryConfetti(document);
    expect(showVictoryConfetti(document)).not.toBe(layer);
  });
});
