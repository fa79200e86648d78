import type { BossAnimation } from './boss-view-types';

const FRAME_COUNTS: Readonly<Record<BossAnimation, number>> = {
  idle: 8,
  attack: 9,
  summon: 8,
  damage: 9,
  ko: 7,
};

export const BOSS_FRAME_SECONDS = 0.125;
const BOSS_ART = 'assets/levels/campaign/inferno/demon';
export const BOSS_GEM_ART = `${BOSS_ART}/gem.png`;

export const isBossAnimation = (name: unknown): name is BossAnimation =>
  typeof name === 'string' && Object.hasOwn(FRAME_COUNTS, name);

export const bossFrameCount = (animation: BossAnimation): number => FRAME_COUNTS[animation];

export const bossFrameArt = (animation: BossAnimation, frame: number): string =>
  `${BOSS_ART}/${animation}_${String(frame).padStart(2, '0')}.png`;

/** The address of every frame, so that none is missing when it is played first. */
export const allBossFrames = (): string[] =>
  Object.entries(FRAME_COUNTS).flatMap(([name, count]) =>
    Array.from({ length: count }, (_, frame) => bossFrameArt(name as BossAnimation, frame)),
  );

export interface BossFrame {
  animation: BossAnimation;
  frame: number;
}

/** Where an animation stands some frames later: a fallen boss stays down, everything else ends in breathing. */
export function advanceBossFrame({ animation, frame }: BossFrame, steps: number): BossFrame {
  const count = FRAME_COUNTS[animation];
  const next = frame + steps;
  if (animation === 'ko') return { animation, frame: Math.min(next, count - 1) };
  if (animation !== 'idle' && next >= count) {
    return { animation: 'idle', frame: (next - count) % FRAME_COUNTS.idle };
  }
  return { animation, frame: next % count };
}
