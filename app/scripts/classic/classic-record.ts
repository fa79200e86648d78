/** What the DOS game reports of a game, and the tests that every hand it passes through applies. */
import { CLASSIC_MAX_LEVELS, CLASSIC_MAX_SCORE, CLASSIC_WORLDS } from '../rules/classic/dos-formats';

/** By the code that the DOS program writes. */
export const CLASSIC_CAUSES = ['unknown', 'timeout', 'skull', 'overflow'] as const;
export type ClassicCause = (typeof CLASSIC_CAUSES)[number];

/** The end of player 1's game. */
export interface ClassicFinish {
  sequence: number;
  score: number;
  /** The portal. */
  world: number;
  level: number;
  cause?: ClassicCause;
  durationSeconds?: number;
}

/** A score that went into the DOS game's table. */
export interface ClassicRecord extends ClassicFinish {
  player: number;
  initials: string;
}

const isWhole = (value: unknown, least: number, most = Number.POSITIVE_INFINITY) =>
  typeof value === 'number' && Number.isInteger(value) && value >= least && value <= most;

export function isClassicRecord(record: unknown): record is ClassicRecord {
  const { sequence, player, score, world, level, initials, cause, durationSeconds }: Record<string, unknown> =
    Object(record);
  return (
    isWhole(sequence, 1, 0xffff) &&
    isWhole(player, 1, 2) &&
    isWhole(score, 1, CLASSIC_MAX_SCORE) &&
    isWhole(world, 1, CLASSIC_WORLDS) &&
    isWhole(level, 1, CLASSIC_MAX_LEVELS) &&
    typeof initials === 'string' &&
    /^[ -~]{0,12}$/.test(initials) &&
    (cause === undefined || CLASSIC_CAUSES.some((known) => known === cause)) &&
    (durationSeconds === undefined || isWhole(durationSeconds, 1))
  );
}

/** Unlike a record, it may have no points. */
export function isClassicFinish(result: unknown): result is ClassicFinish {
  const fields: Record<string, unknown> = Object(result);
  return isClassicRecord({
    ...fields,
    player: 1,
    initials: '',
    score: fields.score === 0 ? 1 : fields.score,
  });
}

/** Unlocks the achievement of a portal from 1 to 4, and no other: the number comes from the DOS side. */
export function awardClassicPortal<Answer>(
  target: { unlockAchievement?(id: string): Answer } | null | undefined,
  portal: unknown,
): Answer | false | undefined {
  return isWhole(portal, 1, CLASSIC_WORLDS) ? target?.unlockAchievement?.(`CLASSIC_PORTAL_${portal}`) : false;
}
