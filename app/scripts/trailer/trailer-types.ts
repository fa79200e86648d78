import type { CampaignMapWorld } from '../campaign/campaign-map-worlds';
import type { TimerHandle } from '../runtime/runtime-environment-types';

/** The game's showing of itself, for a video or for a page that embeds it. */
export interface TrailerCapture {
  readonly active: boolean;
  /** A presentation needs no administrator, shows only the scenes, and repeats them. */
  start(forcePresentation?: boolean): Promise<void>;
  /** Back to the main menu. */
  stop(): void;
  /** Leaves the game where it stands. */
  cancel(): void;
  /** Stages the local board of the tour's match. */
  prepareVersusBoard(): void;
  /** A timer that ends with its scene. */
  timeout(callback: () => void, delay: number): TimerHandle;
}

/** One scene: a level of a campaign world. */
export interface TrailerScene {
  world: CampaignMapWorld;
  worldKey: string | undefined;
  globalLevel: number;
}

/** The time of one capture. Whoever has waited asks `isCurrent` before going on. */
export interface TourContext extends Pick<TrailerCapture, 'timeout'> {
  /** Ends at once when the capture is cancelled. */
  wait(ms: number): Promise<void>;
  isCurrent(): boolean;
}

/** What follows the scenes: a match, the community, the editor, the cards and the hall of fame. */
export interface TrailerTour {
  /** Begins the loads that would otherwise be seen. */
  prepare(): void;
  play(context: TourContext): Promise<void>;
  /** False unless the tour runs. */
  openLobby(): boolean;
  cancel(): void;
}
