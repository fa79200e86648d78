import type { CampaignWorldSpan } from '../campaign-progress';
import type {
  CampaignStartOverride,
  CampaignWorldMode,
  PracticeSelectionKind,
} from '../campaign-session-state';

/*
 * What the pieces of one visit to the map know of each other.
 * Their shared record is CampaignSessionState, in ../campaign-session-state.
 */

export interface CampaignMapOpenOptions {
  mode?: CampaignWorldMode;
  /** 1 unless it is a number. */
  selectedWorldId?: string | number;
  /** The level under the pawn; on the practice map, the level to select. */
  selectedGlobalLevel?: number | null;
  selectionKind?: PracticeSelectionKind;
  /** The pawn hops to this level once the map is shown. */
  transitionToGlobalLevel?: number | null;
  /** Takes the place of the ordinary launch. */
  onStart?: CampaignStartOverride | null;
  /** The map departs by itself. */
  autoContinue?: boolean;
  /** A key departs before the pawn has landed. */
  allowTransitionSkip?: boolean;
  /** Takes the place of the main menu when the player goes back. */
  onBack?: (() => unknown) | null;
  allowBackToMain?: boolean;
  /** The name of a community campaign. */
  title?: unknown;
  centerOnOpen?: boolean;
  /** The pawn's level while a trailer is recorded. */
  captureGlobalLevel?: number;
}

export interface CampaignMapRenderOptions {
  /** The level to show as the current one, whatever the session says. */
  visualCurrentGlobalLevel?: number;
  /** Keeps the route at this offset instead of centring the selection. */
  preserveRouteX?: number;
  centerOnSelected?: boolean;
}

export type RenderCampaignMap = (options?: CampaignMapRenderOptions) => void;

/** The world of a level, the boss encounter included. */
export type WorldForLevel = (globalLevel: number) => CampaignWorldSpan;

export interface PracticeStartOptions {
  /** Asks for upgrade cards first. */
  chooseUpgrades?: boolean;
}

export interface LevelPracticeStartOptions extends PracticeStartOptions {
  /** Practice goes on to the world's last level. */
  wholeWorld?: boolean;
}

export type MapInputMode = 'keyboard' | 'pointer';

export interface RouteSlide {
  duration: number;
  easing: string;
  fill?: FillMode;
  /** When the slide counts as finished though nobody said so; by default 80 ms after its end. */
  fallbackMs?: number;
}

/** Every movement of the route that takes time. One `stop` ends them all. */
export interface CampaignRouteMotion {
  stop(): void;
  /** A timer that `stop` clears. */
  schedule(callback: () => void, delayMs: number): number;
  /** Stops the route where it is seen and answers that offset. */
  freeze(route: HTMLElement | null | undefined): number;
  /** Follows the target from wherever the route is; a further call only moves the target. */
  chase(route: HTMLElement | null | undefined, targetX: number): Promise<void>;
  /** Settles with whether the slide finished and the route is still on the page. */
  animate(
    route: HTMLElement | null | undefined,
    fromX: number,
    targetX: number,
    slide: RouteSlide,
  ): Promise<boolean>;
}

export interface RouteFocusOptions {
  animate?: boolean;
  /** The route may drift on by itself afterwards. */
  resumeIdle?: boolean;
  preservePosition?: boolean;
}

export interface CampaignRouteFocus {
  freezeCampaignRouteTransform(route: HTMLElement | null | undefined): number;
  /** Brings the selection to the middle of the map; settles when the route is in place. */
  focusCampaignRouteOnSelected(options?: RouteFocusOptions): Promise<void>;
  /** One layout pass on the next frame, however often it is asked for. */
  scheduleCampaignRouteLayout(): void;
}

export interface CampaignPracticePopoverView {
  setInputMode(mode: MapInputMode): void;
  /** Opens the popover of the current selection. */
  showKeyboard(): void;
  showWorld(card: HTMLElement): boolean;
  syncWorldPosition(): void;
  syncAction(): void;
  clear(): void;
}

export interface SelectionStepOptions {
  /** The caller shows the popover itself. */
  deferPopover?: boolean;
}

export interface PressedSelectionOptions {
  /** Shakes what can't be reached. */
  lockedNudge?: boolean;
}

export interface CampaignPracticeNavigation {
  /** True when the selection moved. */
  selectCampaignPracticeLevel(step: number, options?: SelectionStepOptions): boolean;
  selectCampaignPracticeWorld(step: number, options?: SelectionStepOptions): boolean;
  selectCampaignPracticeDot(dot: HTMLElement | null, options?: PressedSelectionOptions): boolean;
  selectCampaignPracticeWorldCard(card: HTMLElement | null, options?: PressedSelectionOptions): boolean;
  setCampaignPracticePopoverAction(index: number): void;
  activateCampaignPracticePopoverAction(): void;
  /** True when the key was taken. */
  startCampaignPracticeLevelByNumberKey(key: string): boolean;
  /** -1, 0 or 1. */
  campaignPracticeWorldSwitchDelta(event: KeyboardEvent): number;
  campaignLevelDotFromPointerEvent(event: MouseEvent): HTMLElement | null;
  nudgeCampaignPracticeDenied(direction?: number): void;
  showCampaignPracticeKeyboardPopover(): void;
  cancelPawnJump(): void;
}

export interface CampaignMapNavigation {
  handleCampaignWorldScreenKeydown(event: KeyboardEvent): void;
  handleCampaignWorldScreenClick(event: MouseEvent): void;
}

/** Takes the pawn to the next level. `selecting` in the session is true until it has landed. */
export interface CampaignWorldAdvance {
  (fromGlobalLevel: number | null | undefined, toGlobalLevel: number | null | undefined): void;
  /** Ends hops and fades, not the route's motion. */
  cancel(): void;
}

export interface MountedCampaignMapView {
  section: HTMLElement;
  /** Just built, so not translated yet. */
  fresh: boolean;
}

/** What the rest of the game asks of the map. What concerns an open one does nothing without it. */
export interface CampaignMapCommands {
  /** Settles when the map that is entered from a level can be seen; nothing for one that opens at once. */
  openCampaignWorldsScreen(options?: CampaignMapOpenOptions): Promise<void> | undefined;
  closeCampaignWorldsScreen(): void;
  /** Takes the map off the screen because something else needs it. */
  resetCampaignWorldsScreenState(): void;
  /** Whatever ended the practice, the way back is the same. */
  returnFromPractice(reason?: string): void;
  startSelectedCampaignWorld(): Promise<void> | undefined;
  renderCampaignWorldMap: RenderCampaignMap;
  updateCampaignWorldHint(world: unknown): void;
  updateCampaignWorldTitle(): void;
  /** Gives the aim guide the colours of a world; on the whole page unless told otherwise. */
  _applyMouseGuidePalette(accent: unknown, target?: HTMLElement | null): void;
  isCampaignWorldStartKey(event: KeyboardEvent): boolean;

  focusCampaignRouteOnSelected(options?: RouteFocusOptions): Promise<void> | undefined;
  scheduleCampaignRouteLayout(): void;
  clearCampaignPracticeKeyboardPopover(): void;
  setCampaignPracticePopoverAction(index: number): void;
  activateCampaignPracticePopoverAction(): void;
  startCampaignPracticeLevelByNumberKey(key: string): boolean | undefined;
  selectCampaignPracticeWorld(step: number, options?: SelectionStepOptions): boolean | undefined;
  selectCampaignPracticeLevel(step: number, options?: SelectionStepOptions): boolean | undefined;
  campaignPracticeWorldSwitchDelta(event: KeyboardEvent): number | undefined;
}
