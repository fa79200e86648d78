import type { RunMode } from '../engine/types';
import type { CardMode } from './types';

export interface CardRunModeDeps {
  runMode: Pick<RunMode, 'versus' | 'inferno'> & Partial<Pick<RunMode, 'survival'>>;
  /** A match against rivals under deathmatch rules. */
  isDeathmatchMode(): boolean;
}

/**
 * "Which mode is this?" has three answers, because the boss encounter is a campaign game that runs against
 * the clock. All of them stand here, each under the names that its readers use.
 */
export interface CardRunModes {
  /** How long a card lasts: the boss encounter counts time and turns, as a deathmatch does. */
  lasting: { isSurvival(): boolean; isVersus(): boolean; isDeathmatch(): boolean };
  /** Which cards belong: the boss encounter takes the campaign's. */
  offers: {
    isSurvival(): boolean;
    isInferno(): boolean;
    isVersus(): boolean;
    isDeathmatch(): boolean;
    activeCardMode(): CardMode;
  };
  /** What a card's face says: a rival's match, survival and the boss encounter each have texts of their own. */
  faces: {
    survivalMode(): boolean;
    isInferno(): boolean;
    isVersusMode(): boolean;
    isDeathmatchMode(): boolean;
  };
}

export function createCardRunModes({ runMode, isDeathmatchMode }: CardRunModeDeps): CardRunModes {
  const isSurvival = () => Boolean(runMode.survival);
  const isInferno = () => Boolean(runMode.inferno);
  const isMatch = () => Boolean(runMode.versus);
  const isDeathmatch = () => Boolean(isDeathmatchMode());

  return {
    lasting: {
      isSurvival,
      isVersus: () => isMatch() || isInferno(),
      isDeathmatch: () => isDeathmatch() || isInferno(),
    },
    offers: {
      isSurvival,
      isInferno,
      isVersus: isMatch,
      isDeathmatch,
      activeCardMode() {
        if (!isMatch()) return 'campaign';
        return isDeathmatch() ? 'deathmatch' : 'duel';
      },
    },
    faces: {
      survivalMode: isSurvival,
      isInferno,
      isVersusMode: isMatch,
      isDeathmatchMode: isDeathmatch,
    },
  };
}
