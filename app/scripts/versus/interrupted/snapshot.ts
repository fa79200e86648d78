import type { Object3D } from 'three';
import type { GameBoard, SceneObject } from '../../game/board/types';
import type { SavedHazards } from '../../game/outcome/solo-save/hazards';
import type { SavedBoardEffects, SavedParasite } from '../../game/outcome/solo-save/types';
import type { GameplayLaunchRequest } from '../../game/stage/gameplay-launcher';
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import type { InterruptedGameRuntime } from './records';
import type { TimingFields, TransientFields } from './run-state';
import type { VisualFields, VisualStateFields } from './visuals';

export interface BoardFields extends GameBoard {
  bombBlastObjs: readonly SceneObject[];
  dyingBlocks: readonly InterruptedGameRuntime['dyingBlocks'][number][];
}

/** Those of a run's plain fields that say how it is launched again. */
export interface LaunchFields {
  level: number;
  practiceMode: boolean;
  survivalMode: boolean;
  infernoMode: boolean;
  editorPlayMode: boolean;
  editorPlayContext: unknown;
  campaignWorldMode: string;
  practiceReturnContext: unknown;
  socialGameplaySessionActive: boolean;
}

export type InterruptedState = Record<string, unknown> &
  LaunchFields &
  TimingFields &
  VisualStateFields &
  TransientFields;

/**
 * A solo game that waits for the end of a match. It holds the live containers themselves, not copies: the game
 * gets empty ones instead, so the match never writes into these.
 */
export interface InterruptedGameSnapshot extends BoardFields, VisualFields {
  version: 1;
  /** Of the room that opened over the game; may be empty. */
  challengeId: string;
  capturedAt: number;
  /** Taken out of the live game. */
  detached: boolean;
  worldRef: GameplayLaunchRequest['worldRef'];
  onlineWorld: OnlineWorldRun | null;
  /** What showed over a run that wasn't being played: it goes back there, and not to its pause menu. */
  wayBack: (() => void) | null;
  boardEffects: SavedBoardEffects;
  hazards: SavedHazards;
  parasites: SavedParasite[];
  state: InterruptedState;
  /** What was taken off the scene with it. */
  sceneRoots?: Object3D[];
}

export type InterruptingChallenge = { id?: string; state?: string } | null | undefined;
