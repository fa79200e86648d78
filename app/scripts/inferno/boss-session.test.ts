/*
 * Checks the boss's health, its clock and the settling of missions through a session whose
 * callbacks record each blow and each health shown. Time passes only through tick, so expiry and
 * speed changes fall on exact seconds. The rotation is tested by itself, over many seeds for its
 * limits and with a fixed draw for its fallback.
 */
import { describe, expect, it } from 'vitest';
import type { Mission } from '../game/outcome/types';
import { seededRandom } from '../rules/seeded-random';
import { createInfernoBossSession } from './boss-session';
import { createInfernoMissionRotation } from './mission-rotation';

function fight() {
  const damage: number[][] = [];
  const shown: number[] = [];
  let uid = 0;
  const session = createInfernoBossSession({
    random: () => 0,
    nextUid: () => uid++,
    eligibleBlockTypes: () => [],
    // start reports too, so the list opens with 10000.
    onChange: ({ health }) => void shown.push(health),
    onDamage: (...blow) => void damage.push(blow),
  });
  session.start();
  return { session, damage, shown };
}

/**
 * Started at second 0 unless overridden, so it expires once the clock reads 120.
 */
const mission = (uid: number, completed: number, over: Partial<Mission> = {}): Mission => ({
  kind: 'simple',
  count: 2,
  completed,
  _uid: uid,
  _infernoStartedAt: 0,
  ...over,
});

describe('health', () => {
  it('never reaches zero', () => {
    const { session, damage } = fight();
    expect(session.changeHealth(-20000)).toBe(1);
    // The blow reports the 9999 points really lost, not the 20000 asked for.
    expect(damage).toEqual([[9999, 1, 10000]]);
  });

  it('can still grow while locked', () => {
    const { session, damage, shown } = fight();
    session.changeHealth(-200);
    session.setDamageLocked(true);
    expect(session.changeHealth(-500)).toBe(9800);
    // 9800 and 500 make 10300, which is cut to the maximum.
    expect(session.changeHealth(500)).toBe(10000);
    expect([damage.length, shown]).toEqual([1, [10000, 9800, 10000]]);
  });
});

describe('missions', () => {
  it('strike together, the expired ones with half their points', () => {
    const { session, damage } = fight();
    session.creditMission(1, 300);
    session.creditMission(2, 1235);
    session.creditMission(3, 700);
    // Mission 2 is now just expired, while mission 4, stamped at second 1, has run for 119 and
    // goes on.
    session.tick(120);
    const missions = [
      mission(1, 2),
      mission(2, 1),
      mission(3, 2, { _infernoPendingDamage: true }),
      mission(4, 0, { _infernoStartedAt: 1 }),
    ];
    expect(session.settleMissions(missions)).toEqual([0, 1]);
    // Half of 1235 is 617.5, rounded to 618. Both missions land in a single blow, and the pending
    // one adds nothing.
    expect(damage.map(([amount]) => amount)).toEqual([300 + 618]);
    // Points for a settled mission are ignored, so it can't strike a second time.
    session.creditMission(1, 999);
    expect(session.settleMissions(missions)).toEqual([]);
  });

  it('keep their points through an interruption', () => {
    const { session } = fight();
    session.creditMission(7, 400);
    session.tick(61);
    const saved = session.capture();
    const other = fight();
    // The saved health of 0 is raised to 1, the speed is worked out from the clock instead of the
    // saved 90, and the negative points are dropped.
    other.session.restore({
      ...saved,
      health: 0,
      speedPercent: 90,
      missionDamage: [
        [7, 400],
        [8, -5],
      ],
    });
    expect(other.session).toMatchObject({ health: 1, speedPercent: 36, elapsedSeconds: 61 });
    expect(other.session.capture().missionDamage).toEqual([[7, 400]]);
  });
});

it('tells the new speed only on the frame that begins a minute', () => {
  const { session } = fight();
  // The third step brings the clock to exactly 60. Passing tick unbound works because it doesn't
  // use this.
  expect([59.5, 0.25, 0.25, 0.25].map(session.tick)).toEqual([undefined, undefined, 174, undefined]);
});

describe('rotation', () => {
  const isEasy = ({ kind, linkSize }: Mission) =>
    kind === 'any' ||
    kind === 'simple' ||
    (kind === 'block' && (linkSize === 'any' || linkSize === 'simple'));

  it('never asks for too much at once, nor twice for the same', () => {
    for (let seed = 1; seed <= 200; seed++) {
      let uid = 0;
      const rotation = createInfernoMissionRotation({
        random: seededRandom(seed * 7919),
        nextUid: () => uid++,
        // Symbol 3 is listed twice, yet the five missions must still differ.
        eligibleBlockTypes: () => [3, 3, 5, 16],
      });
      const missions = rotation.initial();
      expect(missions.filter((entry) => !isEasy(entry)).length).toBeLessThanOrEqual(2);
      const keys = missions.map(({ kind, blockIdx, linkSize, comboSize }) =>
        [kind, blockIdx, linkSize, comboSize].join(),
      );
      expect(new Set(keys).size).toBe(5);
      // Missions without a symbol count as 3 here and pass.
      expect(missions.every(({ blockIdx = 3 }) => blockIdx === 3 || blockIdx === 5)).toBe(true);
    }
  });

  it('names no symbol when none lies on the board often enough', () => {
    const rotation = createInfernoMissionRotation({
      random: () => 0.72,
      nextUid: () => 0,
      eligibleBlockTypes: () => [],
    });
    expect(rotation.next([]).kind).toBe('double');
    expect(rotation.next([mission(0, 0, { kind: 'double' }), mission(1, 0, { kind: 'triple' })]).kind).toBe(
      'simple',
    );
  });
});
