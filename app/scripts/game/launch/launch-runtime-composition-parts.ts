import type { GameplayEngineAssembly } from '../../app/ports/gameplay-engine';
import type { AutomatedPlayComposition } from '../bot/automated-play-types';
import type { LaunchRuntimePorts } from '../engine/gameplay-engine-assembly-parts';
import type { GameplayStart } from './start-coordinator';

/** What stands between a prepared board and its first piece. */
export interface LevelIntroComposition
  extends Pick<
    GameplayEngineAssembly,
    | '_closeControlsIntro'
    | '_continueCreatorLevelHint'
    | '_controlsIntro'
    | '_controlsIntroHelperKey'
    | '_creatorHint'
    | '_hideCreatorLevelHint'
    | '_infernoIntro'
    | '_infernoVictoryView'
    | '_levelIntroSequence'
    | '_levelIntroTimeBonus'
    | '_queueLevelIntroTimeBonus'
    | '_showCreatorLevelHint'
    | '_startLevelIntroTimeBonusAnimation'
  > {
  /** Goes on exactly once when the intro is over, and never when it was cancelled. */
  showLevelIntro(goOn: () => void, creatorHint?: string | null): void;
  _cancelLevelIntro(): void;
  /** Settles when the guide has closed, or at once when it isn't shown. */
  _showControlsIntro(options?: { force?: boolean; mode?: 'campaign' | 'versus' | 'coop' }): Promise<boolean>;
}

/** What everyone who plays without a player needs of the launch. */
export type AutomatedPlayPorts = LaunchRuntimePorts &
  Pick<LevelIntroComposition, 'showLevelIntro' | '_cancelLevelIntro'> & {
    startGame: GameplayStart['start'];
    /** What the piece would link with in this place. */
    _demoMatchPlan(row: number, col: number, type: number, rotation?: number): unknown;
    /** How good this place is for the piece. */
    _demoNeighborScore(row: number, col: number, type: number, rotation?: number): unknown;
  };

export type LevelIntroPorts = LaunchRuntimePorts & Pick<AutomatedPlayComposition, '_trailerCapture'>;

/** What the launch is built from and can't import yet. */
export interface LaunchRuntimeParts {
  createLevelIntroComposition(api: LevelIntroPorts): LevelIntroComposition;
  /** Ends the announcement of a death or a victory. */
  cancelDeathAnnouncement(document: Document): void;
}
