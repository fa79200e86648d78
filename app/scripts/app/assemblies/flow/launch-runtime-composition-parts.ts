import type { DemoBoardEvaluation } from '../../../game/bot/demo-board-evaluation';
import type { GameplayStart } from '../../../game/launch/start-coordinator';
import type { LaunchRuntimePorts } from '../engine/gameplay-engine-assembly-parts';
import type { LevelIntroComposition } from './level-intro-composition';

/** What everyone who plays without a player needs of the launch. */
export type AutomatedPlayPorts = LaunchRuntimePorts &
  Pick<LevelIntroComposition, 'showLevelIntro' | '_cancelLevelIntro'> & {
    startGame: GameplayStart['start'];
    /** What the piece would link with in this place. */
    _demoMatchPlan: DemoBoardEvaluation['matchPlan'];
    /** How good this place is for the piece. */
    _demoNeighborScore: DemoBoardEvaluation['neighborScore'];
  };

/** What the launch takes from other rooms. */
export interface LaunchRuntimeParts {
  /** Ends the announcement of a death or a victory. */
  cancelDeathAnnouncement(document: Document): void;
}
