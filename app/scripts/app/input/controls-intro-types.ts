import type { RuntimeWindow } from '../runtime-environment-types';

/** Whose controls the guide shows. */
export type ControlsIntroMode = 'campaign' | 'versus' | 'coop';

export interface ControlsIntroDeps {
  document: Document;
  window: RuntimeWindow;
  translate(key: string): string;
  translateMountedDom(root: ParentNode, translate: (key: string) => string): void;
  getCoopMode(): boolean;
  sendCoopHelperClose(key: string): unknown;
  shouldPersistGameplayHelperSeen(): boolean;
  markSeenHelper(key: string, version: number): unknown;
  gameplayTipsEnabledForSession(): boolean;
  hasSeenHelper(key: string, version: number): boolean;
  markGameplayHelperPresented(key: string, version: number): unknown;
  onCoopHelperOpened(key: string, descriptor: { type: 'controls'; version: number }): unknown;
  drainCoopHelperOpens(): unknown;
  setControlInputMode(mode: 'gamepad' | 'keyboard'): unknown;
  isBackActionKey(event: KeyboardEvent): boolean;
  resetGamepadMenuRepeat(): void;
  gamepad: {
    buttonEdge(pad: Gamepad, index: number): boolean;
    buttonPressed(pad: Gamepad, index: number): boolean;
    axisDir(value: number): number;
    playMoveSound(): unknown;
    /** The repeat of a held direction, one for every menu and dialog. */
    getRepeat(): { key: string; at: number };
    setRepeat(repeat: { key: string; at: number }): void;
  };
  CONTROLS_INTRO_HELPER_KEY: string;
  CONTROLS_TOUCH_INTRO_HELPER_KEY: string;
  CONTROLS_INTRO_HELPER_VERSION: number;
  VERSUS_CONTROLS_INTRO_HELPER_KEY: string;
  VERSUS_CONTROLS_INTRO_HELPER_VERSION: number;
  COOP_CONTROLS_INTRO_HELPER_KEY: string;
  COOP_CONTROLS_INTRO_HELPER_VERSION: number;
}

/** The guide to the controls, over everything else. */
export interface ControlsIntroController {
  /** Settles with true when the guide has closed, with false at once when it isn't due. */
  show(options?: { force?: boolean; mode?: ControlsIntroMode }): Promise<boolean>;
  /** `hideNext`: never again. `synchronized`: the others know already. */
  close(options?: { hideNext?: boolean; synchronized?: boolean }): void;
  setSelected(index: number): void;
  moveSelection(delta: number): void;
  activateSelected(): void;
  /** Shows this step of every key label that changes. */
  setCycleFrame(frame: number): void;
  /** Of the mode that is shown, unless another is given. */
  helperKey(mode?: ControlsIntroMode): string;
  helperVersion(mode?: ControlsIntroMode): number;
  active(): boolean;
  mode(): ControlsIntroMode;
  selectedIndex(): number;
  /** True when the guide has taken the controller's frame. */
  handleGamepad(pad: Gamepad, now: number): boolean;
}
