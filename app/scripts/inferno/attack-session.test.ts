/*
 * Runs the attack session against a view that records calls, with time passed in by hand and
 * random draws taken from a list. Each test brings the session to a chosen moment and compares its
 * phase, attack, focus or log with what is due then. The sums given to tick mostly spell out the
 * phase lengths in order, so a changed duration in the session shifts the moments expected here.
 */
import { expect, it } from 'vitest';
import { createInfernoAttackSession, type InfernoAttackSession } from './attack-session';
import type { InfernoAttackKind } from './attack-table';

function boss(kinds: InfernoAttackKind[] = ['mess', 'obstacle_rain'], draws: number[] = []) {
  const log: string[] = [];
  const board = { kinds, focus: 0, onApply: (_: InfernoAttackSession) => {} };
  const session = createInfernoAttackSession({
    // With the list used up every draw is 0, which makes the calm wait exactly 20 seconds and
    // picks the first candidate.
    random: () => draws.shift() ?? 0,
    view: {
      play: (name) => void log.push(name),
      tick() {},
      setFocus(value) {
        board.focus = value;
      },
      showAttackCard: (card) => void log.push(`card ${card?.title}`),
      clearAttackCard() {},
    },
    available: (kind) => board.kinds.includes(kind),
    presentation: (kind) => ({ title: kind, asset: '', attribution: '' }),
    apply(kind) {
      log.push(`apply ${kind}`);
      // Lets a test react from inside the strike, while the session is still in the middle of its
      // tick.
      board.onApply(session);
    },
  });
  session.start();
  // Drops the idle that start plays, so the log holds only what the test causes.
  log.length = 0;
  return { session, log, board };
}

it('comes close, strikes and goes', () => {
  const { session, log, board } = boss();
  expect([session.phase, session.remaining]).toEqual(['waiting', 20]);
  // 20 seconds of waiting and 0.3 of the 0.6 second approach, hence a focus of 0.5.
  session.tick(20.3);
  expect([session.phase, session.kind, board.focus]).toEqual(['approach', 'mess', expect.closeTo(0.5)]);
  session.tick(0.3 + 2 + 1);
  expect(log).toEqual(['summon', 'idle', 'card mess', 'apply mess']);
  session.tick(2.3);
  expect([session.phase, board.focus]).toEqual(['retreat', expect.closeTo(0.5)]);
  session.tick(0.3);
  expect([session.phase, session.remaining, board.focus]).toEqual(['waiting', expect.closeTo(20), 0]);
});

it('enraged, it adds a summoned attack to the physical one', () => {
  const { session, log } = boss();
  session.setEnraged(true);
  expect(session.remaining).toBe(10);
  expect(session.triggerCombo()).toBe(true);
  // Approach, short windup, physical animation, linked hold, summon animation. The second attack
  // has no windup of its own.
  session.tick(0.6 + 1 + 1.125 + 1 + 1);
  expect(log).toEqual(['attack', 'idle', 'apply obstacle_rain', 'summon', 'idle', 'card mess', 'apply mess']);
});

it.each([
  [0.2, ['obstacle_rain'], []],
  [0.5, ['mess'], []],
  [0.9, ['obstacle_rain'], ['mess']],
])('enraged, a draw of %s plans %j and %j', (draw, [first], then) => {
  // The first two draws go to the waits set by start and setEnraged, the third chooses the plan.
  const { session } = boss(undefined, [0, 0, draw]);
  session.setEnraged(true);
  session.triggerAttack();
  expect(session.capture()).toMatchObject({ current: first, sequence: then });
});

it('looks again after a second when nothing can hit', () => {
  const { session, board } = boss([]);
  expect(session.triggerAttack()).toBe(false);
  expect([session.phase, session.remaining]).toEqual(['waiting', 1]);
  board.kinds = ['reverse'];
  session.tick(1);
  expect(session.kind).toBe('reverse');
});

it('goes from one provoked attack to the next without a wait', () => {
  const { session } = boss();
  session.triggerAttack();
  session.tick(1);
  expect([session.triggerAttack(), session.triggerAttack()]).toEqual([true, true]);
  // A visit lasts 6.2 seconds and 1 has passed, so this ends 0.1 second into the next approach.
  session.tick(0.6 + 2 + 1 + 2 + 0.6 - 1 + 0.1);
  expect(session.phase).toBe('approach');
  // Two requests made one queued attack: after the second visit the boss waits again.
  session.tick(6.2);
  expect(session.phase).toBe('waiting');
});

// Recovery is 1.125 seconds of animation and 1 of holding, plus the way back: nothing from focus
// 0, 0.3 seconds from 0.5 and 0.6 from 1.
it.each([
  ['waiting', 5, 2.125, 'waiting', 15],
  ['the approach', 20.3, 2.125 + 0.3, 'approach', 0],
  ['the windup', 21, 2.125 + 0.6, 'waiting', 20],
])('hurt during %s, it withdraws and goes on', (_, before, recovery, phase, remaining) => {
  const { session, log } = boss();
  session.tick(before);
  session.interruptForDamage();
  expect([log.at(-1), session.phase, session.kind]).toEqual(['damage', 'damage', null]);
  session.tick(recovery - 0.001);
  expect(session.phase).not.toBe(phase);
  session.tick(0.001);
  expect([session.phase, session.remaining]).toEqual([phase, expect.closeTo(remaining)]);
});

it.each([
  ['hurts', (session: InfernoAttackSession) => session.interruptForDamage(), 'damage'],
  ['ends', (session: InfernoAttackSession) => session.stop(), 'stopped'],
])('an attack that is turned against the boss %s it in the same moment', (_, react, phase) => {
  const { session, board } = boss();
  board.onApply = react;
  session.tick(20 + 0.6 + 2 + 1 + 0.5);
  expect(session.phase).toBe(phase);
});

it('goes on from a record without striking twice', () => {
  const { session } = boss();
  session.tick(20 + 0.6 + 2 + 1 + 0.5);
  const saved = session.capture();
  const other = boss();
  other.session.restore(saved);
  // No apply appears here, because the strike came before the record was taken.
  expect(other.log).toEqual(['idle', 'card mess']);
  expect([other.session.capture(), other.board.focus]).toEqual([saved, 1]);
  // The hold can't go on without a known attack, so the session starts over.
  other.session.restore({ ...saved, current: 'unheard of' as never });
  expect(other.session.phase).toBe('waiting');
});
