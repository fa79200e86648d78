import type { AchievementService } from '../../achievements/achievement-service';
import type { ClassicScreenDeps } from '../../menu/title/start-carousel-types';
import type { ClassicCampaign, ClassicStart } from '../../rules/classic/campaign-file';
import type { ClassicIntroHistory } from '../intro-history';
import type { ClassicLevelStore } from '../level-store';
import type { ClassicGame } from './game-configuration';
import type { StageSwitches } from './stage-switches';
import type { ClassicView } from './stage-view';

type Optional = 'achievements' | 'isAdmin' | 'recordPlayTime' | 'fetchAuthenticated';
type Page = Pick<ClassicScreenDeps, 'window' | 'document'>;

export interface ClassicStageDeps
  extends Omit<ClassicScreenDeps, Optional>,
    Partial<Pick<ClassicScreenDeps, Exclude<Optional, 'achievements'>>> {
  achievements?: Pick<AchievementService, 'scope' | 'recordClassicGameFinished' | 'unlockAchievement'>;
}

export interface StageLore {
  open(stage: HTMLElement, returnFocus: HTMLElement): void;
  close(options: { restoreFocus: boolean }): void;
  isOpen(): boolean;
}

export interface StageEditor {
  open(parent: HTMLElement): unknown;
  /** True once it is closed. */
  close(options?: { force?: boolean; restoreFocus?: boolean }): Promise<boolean>;
  isOpen(): boolean;
}

export type TestBarTexts = Record<'test' | 'world' | 'level' | 'restart', string>;

/** What opens over the cabinet. A panel that isn't given has no control. */
export interface ClassicPanelMakers {
  createClassicLore?(
    deps: Page & { translate(key: string): string; onOpen(): void; onClose(): void },
  ): StageLore;
  createClassicLoreMusic?(deps: Page): { start(options: { enabled: boolean }): void; stop(): void };
  createClassicEditor?(
    deps: Page & {
      isAdmin(): boolean;
      levelStore: ClassicLevelStore;
      onOpen(): void;
      onClose(options: { restoreFocus: boolean }): void;
      onPlay(levels: ClassicCampaign, start: ClassicStart): void;
    },
  ): StageEditor;
  classicEditorCopy?(window: Page['window']): TestBarTexts;
}

/** What all visits share. */
export interface Stage {
  deps: ClassicStageDeps;
  isAdmin(): boolean;
  switches: StageSwitches;
  levelStore: ClassicLevelStore;
  introHistory: ClassicIntroHistory;
  portalAchievements(): { unlockAchievement?(id: string): unknown } | null | undefined;
  lore?: StageLore;
  editor?: StageEditor;
  editorTexts?: TestBarTexts;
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
