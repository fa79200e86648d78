/*
 * Assembles one survival run from the game's effects, attack state and attack queues. The factory
 * first builds a table of attacks, then hands it to the run controller with two checks on what may
 * be used, and returns the controller beside its progress and hazard sessions and a new bomb
 * drought session. An attack in that table takes one of three paths: it calls an effect at once,
 * waits in a queue of the shared attack session, or writes to the shared attack state.
 */
import { MIN_BOARD_COLS } from '../../rules/board-tuning';
import {
  type BombDroughtSession,
  createBombDroughtSession,
  SURVIVAL_BOMB_DROUGHT_BONUS,
  SURVIVAL_BOMB_DROUGHT_START,
  SURVIVAL_BOMB_DROUGHT_STRONG,
  SURVIVAL_BOMB_DROUGHT_STRONG_BONUS,
} from '../blocks/bomb/drought';
import type { SurvivalEffects } from './survival-effects';
import type { SurvivalHazardAttacks } from './survival-hazard-dispatch';
import type { SurvivalHazardSession } from './survival-hazard-session';
import { SURVIVAL_HIDDEN_NEXT_TURNS } from './survival-hazard-table';
import type { SurvivalProgressSession } from './survival-progress';
import {
  createSurvivalRunController,
  type SurvivalRunController,
  type SurvivalRunDeps,
} from './survival-run';

/**
 * Taken from the queue method's own first parameter, so the queues below follow a change in the
 * shape of an attack.
 */
type QueuedAttack<Queue extends 'queueWall' | 'queueShrinkZone' | 'queueMess'> = Parameters<
  SurvivalHazardAttacks[Queue]
>[0];

/**
 * The three members left out of the run's dependencies are the ones that the factory builds
 * itself.
 */
export interface SurvivalRuntimeDeps
  extends Omit<SurvivalRunDeps, 'attacks' | 'canShrinkBoard' | 'canUseHazard'>,
    Pick<
      SurvivalHazardAttacks,
      | 'newId'
      | 'wallRows'
      | 'startWall'
      | 'startShrinkZone'
      | 'startMess'
      | 'applyParasiteSwarm'
      | 'playHideNextSound'
    > {
  boardDimensions: { readonly cols: number };
  /**
   * The factory keeps this object and reads its fields at each call, so its owner must change the
   * fields and not swap the object.
   */
  attackState: {
    hideNextActive: boolean;
    hideNextTurnsRemaining: number;
    readonly messLevelGeneration: number;
    readonly shrinkZoneLevelGeneration: number;
  };
  /**
   * The queues are looked up at each push, so an array here may be replaced while the run goes on,
   * but the session object may not.
   */
  attackSession: {
    wallQueue: QueuedAttack<'queueWall'>[];
    shrinkZoneQueue: QueuedAttack<'queueShrinkZone'>[];
    messQueue: QueuedAttack<'queueMess'>[];
  };
  effects: SurvivalEffects;
}

/** A survival run: its levels, its hazards, and how long it has been without a bomb. */
export interface SurvivalRuntime {
  run: SurvivalRunController;
  progress: SurvivalProgressSession;
  hazards: SurvivalHazardSession;
  bombDrought: BombDroughtSession;
}

export function createSurvivalRuntime(deps: SurvivalRuntimeDeps): SurvivalRuntime {
  const { attackState, attackSession, effects } = deps;

  const attacks: SurvivalHazardAttacks = {
    // The arrow looks the method up when the attack starts and keeps effects as its "this"; the
    // members passed on bare from deps lose theirs.
    startPieceRain: () => effects.pieceRain(),
    fallSpeed: () => effects.fallSpeed(),
    reverse: () => effects.reverse(),
    flipBoard: () => effects.flipBoard(),
    hallucinations: () => effects.hallucinations(),
    stealXP: () => effects.stealXP(),
    newId: deps.newId,
    wallRows: deps.wallRows,
    // push returns the new length, which void drops.
    queueWall: (attack) => void attackSession.wallQueue.push(attack),
    startWall: deps.startWall,
    queueShrinkZone: (attack) => void attackSession.shrinkZoneQueue.push(attack),
    // A function and not a number, so the caller gets the generation of that moment and not the
    // one at the start of the run.
    shrinkZoneGeneration: () => attackState.shrinkZoneLevelGeneration,
    startShrinkZone: deps.startShrinkZone,
    applyParasiteSwarm: deps.applyParasiteSwarm,
    // Flag and counter are set together. A second call while the next piece is still hidden puts
    // the counter back to the full number of turns and adds nothing to it.
    activateHideNext() {
      attackState.hideNextActive = true;
      attackState.hideNextTurnsRemaining = SURVIVAL_HIDDEN_NEXT_TURNS;
    },
    refreshNext: deps.refreshNext,
    playHideNextSound: deps.playHideNextSound,
    queueMess: (attack) => void attackSession.messQueue.push(attack),
    messGeneration: () => attackState.messLevelGeneration,
    startMess: deps.startMess,
  };

  // The members after the spread win over any of the same name that deps happens to carry at run
  // time.
  const run = createSurvivalRunController({
    ...deps,
    attacks,
    canUseHazard: (cardId) => effects.canUse(cardId),
    // Strictly more, so a board that is already at the minimum width is refused. The width is read
    // anew at each question.
    canShrinkBoard: () => deps.boardDimensions.cols > MIN_BOARD_COLS,
  });

  return {
    run,
    progress: run.progress,
    hazards: run.hazards,
    bombDrought: createBombDroughtSession({
      start: SURVIVAL_BOMB_DROUGHT_START,
      strong: SURVIVAL_BOMB_DROUGHT_STRONG,
      bonus: SURVIVAL_BOMB_DROUGHT_BONUS,
      strongBonus: SURVIVAL_BOMB_DROUGHT_STRONG_BONUS,
    }),
  };
}
