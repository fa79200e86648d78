import type { BotLevel } from '../engine/types';
import type { BotForecastSession } from '../piece/spawn/next-piece-forecast';
import type { FallingPiece } from '../piece/types';

/** Switches the bot on and off, and sets how well it plays. */
export interface BotModeController {
  readonly levels: readonly BotLevel[];
  announcement(): string;
  /** False for a level that doesn't exist. */
  setLevel(level: string): boolean;
  /** Answers whether the bot is on now. */
  setMode(enabled: boolean, options?: { announce?: boolean }): boolean;
  /** Off, then level by level, then off again. */
  cycle(): boolean;
  reset(): void;
  /** Takes seconds. */
  update(delta: number): void;
}

/** A sideways step into `col`, due as soon as the piece has reached `row` − 1. */
export interface BotStep {
  row: number;
  col: number;
}

/** Has one plan for each falling piece, and carries it out as a player would. */
export interface BotMovementSession {
  reset(options?: { initialDropDelay?: number; initialFastDropRow?: number }): void;
  /** Has the piece planned again. */
  invalidatePiece(): void;
  setPlan(plan?: {
    current?: FallingPiece | null;
    col?: number | null;
    initialFastDropRow?: number;
    initialDropDelay?: number;
    path?: readonly BotStep[];
  }): void;
  /** True when a plan was dropped. */
  invalidateAfterBoardChange(): boolean;
  /** Takes seconds. */
  update(delta: number): void;
  snapshot(): object;
}

/** What ends the demo: any input, or its time. */
export interface DemoExitInput {
  readonly active: boolean;
  readonly autoExitArmed: boolean;
  setActive(active: boolean): void;
  /** True when the demo will end by itself after so many ms. */
  armAutoExit(delayMs: number): boolean;
  cancelAutoExit(): void;
  release(): void;
}

/** The bot as the browser's console sees it. */
export interface BotDebugApi {
  setLevel(level: string): boolean;
  level(): BotLevel;
  readonly levels: readonly BotLevel[];
}

/** Everyone who plays without a player: the bot, and the demo of the main menu. */
export interface AutomatedPlayComposition {
  _adminBotModeController: BotModeController;
  _setAdminBotMode: BotModeController['setMode'];
  _setAdminBotLevel: BotModeController['setLevel'];
  _cycleAdminBotMode: BotModeController['cycle'];
  _resetAdminBotState: BotModeController['reset'];
  _updateAdminBot: BotModeController['update'];
  /** Cards, reels and items; takes the bot's clock in ms. */
  _updateAdminBotDecisions(now: number): void;
  _botMovement: BotMovementSession;
  /** Call it when the board has changed by anything but the falling piece. */
  _invalidateAdminBotPlanAfterBoardChange: BotMovementSession['invalidateAfterBoardChange'];
  _botDebugApi: BotDebugApi;
  _adminBotForecast: BotForecastSession;
  _adminBotEnsureForecastChoices: BotForecastSession['ensure'];
  _adminBotConsumeForecastChoice: BotForecastSession['consume'];

  _startGameplayDemo(): Promise<void>;
  _stopGameplayDemo(options?: { showMenu?: boolean; playMusic?: boolean }): void;
  _restartGameplayDemoLevel(globalLevel: number | null): unknown;
  /** Null when the campaign has no level to show. */
  _demoRandomCampaignLevel(): number | null;
  _updateDemoBot(delta: number): void;
  _setDemoMode(active: boolean): void;
  _setDemoPromptVisible(visible: boolean): void;
  _demoExitInput: DemoExitInput;
}
