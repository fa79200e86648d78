/*
 * Checks the overtime rules by feeding sessions milliseconds and reading their state afterwards.
 * Eligibility is asked of the plain function, while the speed, card and restore tests work on a
 * bare session whose start callback does nothing. The last test goes through the controller and
 * logs its callbacks, so their order counts as well.
 */
import { expect, it, test, vi } from 'vitest';
import { createLevelOvertimeSession, isCampaignOvertimeEligible, type OvertimeContext } from './overtime';
import { createCampaignOvertimeController } from './overtime-controller';

// Rows four to six differ in what a versus match needs: campaign missions or cooperative play is
// enough, a duel with neither is not.
test.each<[boolean, OvertimeContext]>([
  [true, {}],
  [true, { practice: true }],
  [true, { editorPlay: true, editorCampaign: true }],
  [true, { versus: true, missionsMode: 'campaign' }],
  [true, { versus: true, missionsMode: 'duel', coop: true }],
  [false, { versus: true, missionsMode: 'duel' }],
  [false, { editorPlay: true }],
  [false, { survival: true }],
  [false, { community: true }],
  [false, { demo: true }],
])('overtime %s in %o', (eligible, context) => {
  expect(isCampaignOvertimeEligible(context)).toBe(eligible);
});

it('speeds up piece by piece after the official time', () => {
  const session = createLevelOvertimeSession({ onStart() {} });
  session.reset({ timeMs: 60_000, enabled: true });
  // A piece that enters before overtime leaves the floor at 0.
  session.nextTurn();
  session.tick(59_999, 35);
  expect([session.overtime, session.speedFloor]).toEqual([false, 0]);
  // The limit is inclusive: 59,999 + 1 reaches 60,000 and starts overtime. The floor becomes
  // max(50, 35 + 20) = 55.
  session.tick(1, 35);
  expect([session.overtime, session.speedFloor]).toEqual([true, 55]);
  // Each piece adds 1, so 55 reaches the cap of 100 after 45 pieces and the last five change
  // nothing.
  for (let turn = 0; turn < 50; turn++) session.nextTurn();
  expect(session.speedFloor).toBe(100);
});

// Time won blocks the cards from exactly 300,000 on, time left only above that. A level without a
// clock is never active, so even 400,000 is ignored.
it.each([
  { timeMs: 300_000, extra: [299_000, 200_000], blocked: false },
  { timeMs: 300_000, extra: [300_000, 200_000], blocked: true },
  { timeMs: 300_000, extra: [30_000, 300_001], blocked: true },
  { timeMs: 315_000, extra: [0, 0], blocked: true },
  { timeMs: 0, extra: [400_000, 400_000], blocked: false },
])('offers no more time to who has plenty: $timeMs and $extra', ({ timeMs, extra, blocked }) => {
  const session = createLevelOvertimeSession({ onStart() {} });
  session.reset({ timeMs, enabled: true });
  session.addExtraTime(extra[0]!, extra[1]);
  expect(session.timeCardsBlocked).toBe(blocked);
});

it('takes back what a saved game holds, whatever it is', () => {
  const session = createLevelOvertimeSession({ onStart() {} });
  session.restore({ elapsedMs: '12', officialMs: Number.NaN, extraTimeMs: -3, speedFloor: 400, active: 1 });
  expect(session.snapshot()).toEqual({
    elapsedMs: 12,
    officialMs: 0,
    extraTimeMs: 0,
    speedFloor: 100,
    active: true,
    overtime: false,
    timeCardsBlocked: false,
  });
  session.restore(null);
  expect(session.snapshot().active).toBe(false);
});

it('is announced with a shout, and the music follows', () => {
  const log: string[] = [];
  const overtime = createCampaignOvertimeController({
    context: () => ({}),
    officialTimeMs: () => 1000,
    showNotice: vi.fn((text) => void log.push(text)),
    playSound: () => log.push('sound'),
    preloadSound: () => log.push('preload'),
    setMusicOvertime: (active) => log.push(`music ${active}`),
  });
  overtime.reset();
  overtime.tick(1000, 1);
  expect(log).toEqual(['music false', 'preload', 'Hurry Up!', 'sound', 'music true']);
  const saved = overtime.snapshot();
  // The snapshot is a copy, so this reset can't alter it. Restoring sets the music directly,
  // without the start callback, hence no second shout.
  overtime.reset();
  log.length = 0;
  overtime.restore(saved);
  expect(log).toEqual(['music true']);
});
