import type { JokerTargeting } from '../joker/targeting';
import type { JokerTransformSession } from '../joker/transform';
import type { MysteryReveal } from './reveal';

/** What still has to happen before the next piece may come; a value that is there holds it back. */
export interface BoardWork {
  current: unknown;
  resolvingCombo: unknown;
  pushedPendingBoardMatch: unknown;
  pushedCascade: unknown;
  bombEarthquake: unknown;
  earthquakeResolutionPending: unknown;
}

export interface MysteryJokerDeps extends Pick<JokerTargeting, 'chooseTargetType'> {
  readState(): BoardWork;
  startTransform: JokerTransformSession['start'];
}

/** Hands a joker that came out of a mystery block over to the joker's own rules. */
export interface MysteryJokerTransition {
  /** True when the joker began to change. */
  start(reveal: MysteryReveal): boolean;
}

export function createMysteryJokerTransition(deps: MysteryJokerDeps): MysteryJokerTransition {
  return {
    start({ row, col, obj, context }) {
      const { pushedPendingBoardMatch, pushedCascade, ...otherWork } = deps.readState();
      const fromPushedResolution = Boolean(pushedPendingBoardMatch || pushedCascade);
      return deps.startTransform(row, col, deps.chooseTargetType(row, col), obj, {
        ...context,
        fromMysteryReveal: true,
        fromBoardResolution: true,
        fromPushedResolution,
        processFullBoardAfterTransform: true,
        spawnAfter: !fromPushedResolution && !Object.values(otherWork).some(Boolean),
      });
    },
  };
}
