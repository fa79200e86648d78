/*
 * Puts the flags and contexts of a finished game back to their resting values, in four separate
 * resets that the caller can place where its own order needs them. They write into the records
 * handed over instead of replacing them, so whoever holds the same record sees the change. None of
 * them depends on another having run.
 */
import type { RuntimeDomainSlot } from '../../runtime/runtime-domain-slot';
import type { PotionLevelCompletion } from '../blocks/potion-level-completion';
import type { RunMode } from '../engine/types';
import type { HorizontalInputState } from '../piece/types';
import type { LevelCompletionState } from './types';

export interface GameSessionExitStateDeps {
  runMode: Pick<RunMode, 'running' | 'paused' | 'practice' | 'survival' | 'versus'>;
  survivalRun: { release(): void };
  bombDrought: { reset(): void };
  horizontalMotion: Pick<HorizontalInputState, 'reset'>;
  resetGameplayInput(options: { syncGamepadButtons: boolean }): void;
  campaignSession: { practiceReturnContext: unknown };
  setDemoPromptVisible(visible: boolean): void;
  editorMode: { playtest: boolean; playContext: unknown };
  settingsSlot: Pick<RuntimeDomainSlot<{ screen: { forceMenuReturn(): void } }>, 'current'>;
  completion: LevelCompletionState;
  potion: Pick<PotionLevelCompletion<never>, 'reset'>;
}

/** Which modes end with a game, and which ways back are forgotten. */
export interface GameSessionExitState {
  stopGameplay(): void;
  resetInput(): void;
  resetSoloModes(): void;
  resetReturnState(): void;
}

export function createGameSessionExitState(deps: GameSessionExitStateDeps): GameSessionExitState {
  // Both records are taken once, here, so the owner must keep these same objects for as long as
  // the resets are used.
  const { runMode, completion } = deps;
  return {
    // The kind of game stays readable after this; practice, survival and versus fall only in
    // resetSoloModes.
    stopGameplay() {
      runMode.running = false;
      runMode.paused = false;
    },
    resetInput() {
      // A button that is still held doesn't act in the menu.
      deps.resetGameplayInput({ syncGamepadButtons: true });
      deps.horizontalMotion.reset();
    },
    resetSoloModes() {
      runMode.practice = false;
      runMode.survival = false;
      deps.survivalRun.release();
      deps.bombDrought.reset();
      runMode.versus = false;
    },
    resetReturnState() {
      deps.campaignSession.practiceReturnContext = null;
      deps.setDemoPromptVisible(false);
      deps.editorMode.playtest = false;
      deps.editorMode.playContext = null;
      // The slot may be empty, and then there is no settings screen whose way back has to change.
      deps.settingsSlot.current?.screen.forceMenuReturn();
      // Left in place, these would have the next game wait for an advance, a key or a reward that
      // belongs to this one.
      completion.pendingAdvance = null;
      completion.waitingForSpace = false;
      completion.waitingForXPReward = false;
      deps.potion.reset();
    },
  };
}
