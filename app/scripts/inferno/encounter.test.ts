/*
 * Plays the boss fight on a bench and checks phase, health and the order of the logged outside
 * calls together. pass lets planned scenes come due, read lets the open story end, and news hands
 * out what was logged since its last call, so a bare news() only discards earlier entries. The
 * order of these steps matters: a story opens only after its delay, and the phase moves on only
 * once it has been read.
 */
import { describe, expect, it } from 'vitest';
import { PORTAL_TYPE, SKULL_TYPE } from '../rules/block-table';
import { fightBench } from './encounter.fixture';

/**
 * Both scenes have to be played through. 9950 damage leaves 50 of 10000, which first plans the
 * half-health story for 700 ms later. Reading it leads to the knock-out, as 50 is below 100, and
 * reading the second story after 1050 ms turns ko_dialog into ko.
 */
function knockedOut() {
  const bench = fightBench();
  bench.encounter.damage(9950);
  bench.pass(700);
  bench.read();
  bench.pass(1050);
  bench.read();
  bench.news();
  return bench;
}

describe('damage', () => {
  it('stops the boss at half health, and its anger follows the scene', () => {
    const { encounter, news, pass, read } = fightBench();
    // This leaves 4999. The limit is strict, so 5000 damage would leave exactly half and start no
    // scene.
    encounter.damage(5001);
    expect([encounter.phase, encounter.attackPhase, news()]).toEqual([
      'half',
      'stopped',
      ['clear', 'boss idle'],
    ]);
    pass(700);
    expect(news()).toEqual(['story half']);
    read();
    expect([encounter.phase, encounter.attackPhase]).toEqual(['enraged', 'approach']);
    encounter.damage(100);
    expect(encounter.attackPhase).toBe('damage');
  });

  it('shows the half-health scene even before a knock-out', () => {
    const { encounter, news, pass, read } = fightBench();
    encounter.damage(9950);
    expect(encounter.phase).toBe('half');
    pass(700);
    news();
    read();
    expect([encounter.phase, news()]).toEqual(['ko_dialog', ['clear', 'boss ko', 'portals 30']]);
    // Health is locked during a knock-out: the answer is the unchanged 50, not 10.
    expect(encounter.damage(40)).toBe(50);
    pass(1050);
    read();
    expect(encounter.phase).toBe('ko');
  });

  it('comes from finished missions, which are replaced', () => {
    const { encounter, run, news } = fightBench();
    const [first] = run.missions;
    encounter.creditMissionDamage(first!._uid, 1234);
    // Settling pays the credited 1234 as damage, 10000 - 1234 = 8766, and puts a new mission in
    // the place of the finished one, so there are still five.
    first!.completed = first!.count;
    encounter.syncMissions();
    expect([encounter.health, run.missions.length, run.missions.includes(first!)]).toEqual([8766, 5, false]);
    expect(news()).toEqual(['boss damage', 'missions']);
  });

  it('comes from a mirror, which catches one attack', () => {
    const { encounter, run, log } = fightBench();
    run.mirrors = 1;
    encounter.onMatch(3, SKULL_TYPE, false);
    // Long enough for the provoked attack to land. The mirror swallows it and the boss loses 250
    // instead.
    encounter.tick(3.7);
    expect([encounter.health, log.includes('attack mess')]).toEqual([9750, false]);
  });
});

describe('links', () => {
  it.each([
    ['skulls', 3, SKULL_TYPE, false, 'approach'],
    ['too few skulls', 2, SKULL_TYPE, false, 'waiting'],
    ['skulls in the air', 3, SKULL_TYPE, true, 'waiting'],
    ['portals', 4, PORTAL_TYPE, false, 'waiting'],
  ])('of %s', (_, size, type, airborne, phase) => {
    const { encounter } = fightBench();
    encounter.onMatch(size, type, airborne);
    expect(encounter.attackPhase).toBe(phase);
  });

  it('of skulls heal, and amuse the boss in any case', () => {
    const { encounter, news } = fightBench();
    encounter.damage(30);
    news();
    // From 9970, 50.4 rounds to 50 but only 30 fit below the maximum. The second heal gains
    // nothing and still brings a laugh, while 0 is dropped before the laugh.
    for (const skullHeal of [50.4, 50, 0]) encounter.applyLinkScore({ skullHeal });
    expect([encounter.health, news()]).toEqual([10000, ['heal 30', 'laugh', 'laugh']]);
  });
});

describe('knock-out', () => {
  it('ends after fifty seconds', () => {
    const { encounter, news } = knockedOut();
    // 49 seconds hold nine full steps of five seconds: 50 + 9 * 100 = 950. The next second
    // completes the tenth and passes the waking health of 1000.
    for (let second = 1; second < 50; second++) encounter.tick(1);
    expect([encounter.phase, encounter.health]).toEqual(['ko', 950]);
    news();
    encounter.tick(1);
    expect([encounter.phase, encounter.health, encounter.attackPhase]).toEqual(['enraged', 1050, 'waiting']);
    expect(news()).toEqual(['boss idle', 'portals 0', 'boss idle']);
  });

  it('ends the fight when four portals link', () => {
    const { encounter, news, pass, read } = knockedOut();
    encounter.onMatch(3, PORTAL_TYPE, false);
    encounter.onMatch(4, PORTAL_TYPE, false);
    expect([encounter.phase, news()]).toEqual(['finale', ['tease 3', 'freeze', 'clear']]);
    pass(850);
    expect(news()).toEqual(['burst', 'cry', 'story finale']);
    // Neither a heal nor a tick counts in the finale, which is why health is still 50 at the end.
    encounter.applyLinkScore({ skullHeal: 500 });
    encounter.tick(10);
    read();
    pass(900);
    expect([encounter.health, news()]).toEqual([50, ['victory']]);
  });

  it('leaves nothing to happen once the player has gone', () => {
    const { encounter, news, pass } = knockedOut();
    encounter.onMatch(4, PORTAL_TYPE, false);
    encounter.stop();
    news();
    // The burst was planned before stop(), so nothing may be logged however long the wait.
    pass(5000);
    expect([encounter.active, encounter.phase, news()]).toEqual([false, 'finale', []]);
  });

  it('closes the pages of an ending for the next game, also of one without a boss', () => {
    const { encounter, news } = knockedOut();
    encounter.stop();
    expect(news()).toContain('pages closed');
    encounter.stop();
    expect(news()).toEqual(['pages closed']);
  });
});

describe('after an interruption', () => {
  it('a fight goes on', () => {
    const { encounter } = fightBench();
    encounter.tick(5);
    encounter.damage(10);
    const other = fightBench();
    other.encounter.restore(encounter.capture());
    expect(other.encounter.capture()).toEqual(encounter.capture());
  });

  it('the half-health scene isn’t repeated, but its outcome counts', () => {
    const { encounter } = fightBench();
    encounter.damage(6000);
    const other = fightBench();
    other.encounter.restore(encounter.capture());
    expect([other.encounter.phase, other.encounter.attackPhase]).toEqual(['enraged', 'waiting']);
    // The first fight is still in its half scene, where damage lowers health to 50 without
    // changing the phase. Restoring skips the scene and finds the knock-out due.
    encounter.damage(3950);
    other.encounter.restore(encounter.capture());
    expect(other.encounter.phase).toBe('ko_dialog');
  });

  it('the finale plays again and pays once', () => {
    const { encounter, news, pass, read } = knockedOut();
    encounter.onMatch(4, PORTAL_TYPE, false);
    for (const ms of [850, 0]) pass(ms);
    read();
    pass(900);
    expect(news().at(-1)).toBe('victory');
    const saved = encounter.capture();
    encounter.stop();
    // A new start forgets the victory, so the word "resumed" below can only come from the saved
    // state.
    encounter.start();
    encounter.restore(saved);
    pass(0);
    read();
    pass(900);
    expect(news().at(-1)).toBe('victory resumed');
  });
});
