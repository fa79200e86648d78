import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

export const POINTS_PER_SECOND = 50;
export const POINTS_PER_ROW = 25;
/** From the banner's appearance to the first second. */
const BONUS_START_DELAY_MS = 700;
const BONUS_TIME_STEP_MS = 35;
const BONUS_ROW_STEP_MS = 180;

const MS_PER_SECOND = 1000;

/** Null while there is nothing to count. */
export type BonusPhase = 'scheduled' | 'time' | 'rows' | 'done' | null;

/** A begun second counts as a whole one. */
export const bonusSeconds = (timeLeftMs: number): number =>
  Math.max(0, Math.ceil((timeLeftMs || 0) / MS_PER_SECOND));

/** The rows above everything that lies on the board, from the top. */
export function emptyTopRows(grid: readonly (readonly unknown[])[]): number[] {
  const occupied = grid.findIndex((row) => row.some(Boolean));
  return [...grid.slice(0, occupied < 0 ? grid.length : occupied).keys()];
}

export interface BonusTallyView {
  startTime(isVersus: boolean): void;
  setTimeCount(points: number): void;
  startRows(): void;
  setRowsCount(points: number): void;
  appendRowBar(row: number): void;
  drawAllRowBars(rows: readonly number[]): void;
}

export interface BonusTallyPorts
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'startInterval' | 'cancelInterval'> {
  view: BonusTallyView;
  getTimeLeft(): number;
  setTimeLeft(ms: number): void;
  updateTimerUI(): void;
  applyScoreGain(points: number): unknown;
  playTimeTick(): void;
  playRowTick(): void;
  /** The players wait for each other at the end of the level. */
  isVersus(): boolean;
  onDone(): void;
}

/** Turns the seconds left and the rows left free into points, one by one. */
export interface BonusTally {
  readonly phase: BonusPhase;
  reset(emptyRows: readonly number[]): void;
  scheduleStart(seconds: number): void;
  startTime(seconds: number): void;
  /** Counts the rest at once. What follows the tally is up to the caller. */
  skip(): void;
  cancel(): void;
  /** Drops a start that is only scheduled. */
  cancelStart(): void;
  markDone(): void;
}

export function createLevelCompleteBonusSession(ports: BonusTallyPorts): Readonly<BonusTally> {
  const { view } = ports;
  let phase: BonusPhase = null;
  let startTimer: TimerHandle | null = null;
  let stepTimer: TimerHandle | null = null;
  let totalTicks = 0;
  let ticksDone = 0;
  let emptyRows: readonly number[] = [];

  function cancelStart(): void {
    ports.cancelTimeout(startTimer);
    startTimer = null;
  }

  function stopSteps(): void {
    ports.cancelInterval(stepTimer);
    stepTimer = null;
  }

  function enter(next: BonusPhase, ticks: number): void {
    cancelStart();
    stopSteps();
    phase = next;
    totalTicks = ticks;
    ticksDone = 0;
  }

  function cancel(): void {
    enter(null, 0);
    emptyRows = [];
  }

  function setTimeLeft(ms: number): void {
    ports.setTimeLeft(Math.max(0, ms));
    ports.updateTimerUI();
  }

  function countSecond(): void {
    ticksDone++;
    view.setTimeCount(ticksDone * POINTS_PER_SECOND);
    ports.applyScoreGain(POINTS_PER_SECOND);
    ports.playTimeTick();
    setTimeLeft(ports.getTimeLeft() - MS_PER_SECOND);
    if (ticksDone < totalTicks) return;
    setTimeLeft(0);
    startRows();
  }

  function countRow(): void {
    view.appendRowBar(emptyRows[ticksDone]!);
    ticksDone++;
    view.setRowsCount(ticksDone * POINTS_PER_ROW);
    ports.applyScoreGain(POINTS_PER_ROW);
    ports.playRowTick();
    if (ticksDone < totalTicks) return;
    stopSteps();
    ports.onDone();
  }

  function startTime(seconds: number): void {
    enter('time', seconds);
    view.startTime(ports.isVersus());
    if (seconds > 0) stepTimer = ports.startInterval(countSecond, BONUS_TIME_STEP_MS);
    else startRows();
  }

  function startRows(): void {
    enter('rows', emptyRows.length);
    view.startRows();
    if (emptyRows.length > 0) stepTimer = ports.startInterval(countRow, BONUS_ROW_STEP_MS);
    else ports.onDone();
  }

  /** What is left of the phase under way, in one sum. */
  function gainRest(pointsPerTick: number): void {
    if (ticksDone < totalTicks) ports.applyScoreGain((totalTicks - ticksDone) * pointsPerTick);
  }

  return Object.freeze<BonusTally>({
    get phase() {
      return phase;
    },
    startTime,
    cancel,
    cancelStart,
    reset(rows) {
      cancel();
      emptyRows = [...rows];
    },
    scheduleStart(seconds) {
      enter('scheduled', seconds);
      startTimer = ports.startTimeout(() => startTime(seconds), BONUS_START_DELAY_MS);
    },
    skip() {
      if (phase === 'scheduled') view.startTime(ports.isVersus());
      if (phase === 'scheduled' || phase === 'time') {
        gainRest(POINTS_PER_SECOND);
        view.setTimeCount(totalTicks * POINTS_PER_SECOND);
        setTimeLeft(0);
        enter('rows', emptyRows.length);
        view.startRows();
      }
      if (phase === 'rows') {
        gainRest(POINTS_PER_ROW);
        view.setRowsCount(totalTicks * POINTS_PER_ROW);
        view.drawAllRowBars(emptyRows);
      }
      enter('done', 0);
    },
    markDone() {
      phase = 'done';
    },
  });
}
