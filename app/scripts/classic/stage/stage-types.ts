import type { AchievementService } from '../../achievements/achievement-service';
import type { ClassicScreenDeps } from '../../menu/title/start-carousel-types';
import type { ClassicCampaign, ClassicStart } from '../../rules/classic/campaign-file';
import type { ClassicEditor } from '../editor/classic-editor';
import type { ClassicEditorCopy } from '../editor/editor-copy';
import type { ClassicIntroHistory } from '../intro-history';
import type { ClassicLevelStore } from '../level-store';
import type { ClassicLore } from '../lore/classic-lore';
import type { ClassicGame } from './game-configuration';
import type { StageSwitches } from './stage-switches';
import type { ClassicView } from './stage-view';

type Optional =
  | 'achievements'
  | 'isAdmin'
  | 'recordPlayTime'
  | 'fetchAuthenticated'
  | 'noteDevice'
  | 'handleFullscreenShortcut';
export type ClassicPage = Pick<ClassicScreenDeps, 'window' | 'document'>;

export interface ClassicStageDeps
  extends Omit<ClassicScreenDeps, Optional>,
    Partial<Pick<ClassicScreenDeps, Exclude<Optional, 'achievements'>>> {
  achievements?: Pick<AchievementService, 'scope' | 'recordClassicGameFinished' | 'unlockAchievement'>;
}

/** What all visits share. */
export interface Stage {
  deps: ClassicStageDeps;
  isAdmin(): boolean;
  switches: StageSwitches;
  levelStore: ClassicLevelStore;
  introHistory: ClassicIntroHistory;
  portalAchievements(): { unlockAchievement?(id: string): unknown } | null | undefined;
  lore: ClassicLore;
  editor: ClassicEditor;
  editorTexts: ClassicEditorCopy;
}

export interface TestPlay {
  levels: ClassicCampaign;
  start: ClassicStart;
}

export interface VisitState {
  /** Its frame is replaced at every restart. */
  readonly view: ClassicView;
  /** Ends every listener, observer and timer of the visit. */
  readonly signal: AbortSignal;
  /** Whose achievements these are: who was playing when the visit began. */
  readonly achievementOwner: string | undefined;
  /** The current run's. */
  token: string;
  game: ClassicGame | null;
  runSequence: number;
  /** The sequence numbers that were handled in this run. */
  readonly records: Set<number>;
  readonly finishedGames: Set<number>;
  customPlay: TestPlay | null;
  suspended: boolean;
  /** Stays set when the visit is over. */
  closing: boolean;
  resetting: boolean;
}
