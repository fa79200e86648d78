/*
 * Hands the bot's target chooser a view of the game and tells from which row the chosen piece may
 * drop fast. The view is put together anew for each choice, so nothing is carried over from one
 * piece to the next. The caller passes the choice back to get its fast-drop row, and the bot level
 * is read again at that point.
 */
import type { GameBoard } from '../board/types';
import type { RunMode } from '../engine/types';
import type { MissionState } from '../outcome/types';
import type { BotForecastSession } from '../piece/spawn/next-piece-forecast';
import { botSkill } from './bot-skills';
import type { BotSituation } from './situation';
import {
  adminBotFastDropStartRow,
  type BotChoice,
  type BotView,
  chooseAdminBotTarget,
  type NoLandingChoice,
} from './target-choice';
import { takesItsTime } from './wary-judgement';

export interface PlanningRuntimeDeps {
  board: Pick<GameBoard, 'grid' | 'current'>;
  missions: Pick<MissionState, 'currentMissions'>;
  runMode: Pick<RunMode, 'adminBotLevel'>;
  situation: Pick<BotSituation, 'opponentPressure'>;
  forecast: Pick<BotForecastSession, 'upcoming'>;
  evaluation: BotView['evaluation'];
  /** How far the piece falls between two sideways steps. */
  rowsPerStep(): number;
}

/** Plans the falling piece on the board, the missions and the rival as they are at the call. */
export interface AdminBotPlanningRuntime {
  chooseTarget(): BotChoice | NoLandingChoice | null;
  fastDropStartRow(choice: BotChoice | NoLandingChoice | null): number;
}

export const createAdminBotPlanningRuntime = (deps: PlanningRuntimeDeps): AdminBotPlanningRuntime => ({
  chooseTarget: () =>
    chooseAdminBotTarget({
      current: deps.board.current,
      grid: deps.board.grid,
      missions: deps.missions.currentMissions,
      level: deps.runMode.adminBotLevel,
      upcomingChoices: deps.forecast.upcoming,
      opponentPressure: deps.situation.opponentPressure(),
      rowsPerStep: deps.rowsPerStep(),
      evaluation: deps.evaluation,
    }),
  fastDropStartRow(choice) {
    const skill = botSkill(deps.runMode.adminBotLevel);
    // The board and missions are only judged for a wary skill; for the others the check ends at
    // the first operand.
    const isSlow = skill.wary && takesItsTime(deps.board.grid, deps.missions.currentMissions);
    // Infinity lies beyond the last row of the board, so a piece that takes its time has no row at
    // which a fast drop starts.
    return isSlow ? Infinity : adminBotFastDropStartRow(choice, skill);
  },
});
