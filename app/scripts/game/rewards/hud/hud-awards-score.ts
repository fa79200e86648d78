/*
 * Keeps the number drawn in the score panel, which may differ from the real score, and moves it
 * toward a target frame by frame. Landed points collect in a private counter; a flush moves as
 * many into the target as the real score covers, and a count then walks the digits there. One
 * frame handle serves starting, stopping and the `counting` flag, so at most one count runs at a
 * time. While a theft counts down, landed points stay in the counter until the next flush after
 * it.
 */
import { setScoreElementText } from '../../stage/hud/gameplay-hud-controller';

const MS_PER_POINT = 10;
const MAX_COUNT_MS = 1000;

/** The score panel swells for a gain and shrinks for a loss. */
export type ScorePulse = 'score-arrived' | 'score-lost';
const PULSES: readonly ScorePulse[] = ['score-arrived', 'score-lost'];

export interface ShownScoreDeps {
  document: Pick<Document, 'getElementById'>;
  requestFrame(callback: (timeMs: number) => void): number;
  cancelFrame(handle: number): void;
  now(): number;
  /** The real score. */
  score(): number;
  locale(): string;
  playCountUpTick(progress: number): void;
  playCountDownTick(progress: number): void;
  /** A theft counts the digits down and holds every gain back. */
  countdownRuns(): boolean;
}

/** The score on show. It runs behind the real one: points appear when their flight has landed. */
export interface ShownScore {
  displayed: number;
  /** Where the count heads. It never passes the real score. */
  target: number;
  /** Points that have landed and are not in `target` yet. */
  readonly arrivedPoints: number;
  readonly counting: boolean;
  element(): HTMLElement | null;
  write(): void;
  countTo(target: unknown): void;
  stopCount(): void;
  /** Shows the real score at once. */
  showRealScore(): void;
  reveal(points: unknown): void;
  flushArrived(): void;
  sync(value: number): void;
  pulse(className: ScorePulse): void;
  reset(): void;
}

/** An amount as the awards count it. */
export const wholePoints = (points: unknown): number => Math.max(0, Math.round(Number(points) || 0));

export function createShownScore(deps: ShownScoreDeps): ShownScore {
  let frame: number | null = null;
  let arrivedPoints = 0;

  const element = (): HTMLElement | null => deps.document.getElementById('score-display');

  function show(value: number): void {
    shown.displayed = value;
    setScoreElementText(element(), value, deps.locale());
  }

  function stopCount(): void {
    if (frame === null) return;
    deps.cancelFrame(frame);
    frame = null;
  }

  // A new count replaces the running one and starts from the digits on show, so a change of target
  // in mid-count makes no jump.
  function countTo(target: unknown): void {
    stopCount();
    if (!element()) return;
    const from = shown.displayed;
    // With a real score of 50, a target of 80 ends at 50. A target that is not a number counts as
    // 0.
    const to = Math.min(deps.score(), Number(target) || 0);
    // Equal ends would give a duration of 0 and a division by it below.
    if (from === to) {
      show(to);
      return;
    }
    const distance = Math.abs(to - from);
    const direction = Math.sign(to - from);
    const playTick = direction > 0 ? deps.playCountUpTick : deps.playCountDownTick;
    const duration = Math.min(MAX_COUNT_MS, distance * MS_PER_POINT);
    const start = deps.now();

    const step = (time: number): void => {
      // Held between 0 and 1: a frame stamped before `start` would move the digits the wrong way,
      // a late one past the target.
      const progress = Math.min(1, Math.max(0, (time - start) / duration));
      const moved = Math.trunc(distance * progress);
      const next = from + direction * moved;
      if (next !== shown.displayed) {
        show(next);
        playTick(moved / Math.max(1, distance));
      }
      if (progress < 1) {
        frame = deps.requestFrame(step);
        return;
      }
      frame = null;
      show(to);
    };
    frame = deps.requestFrame(step);
  }

  function pulse(className: ScorePulse): void {
    const score = element();
    if (!score) return;
    score.classList.remove(...PULSES);
    // Reading the layout between removing and adding lets the same animation play again.
    void score.offsetWidth;
    score.classList.add(className);
  }

  function flushArrived(): void {
    if (deps.countdownRuns()) return;
    // With 80 points landed, a target of 0 and a real score of 50, 50 are applied and 30 wait for
    // a later flush.
    const applied = Math.min(Math.max(0, deps.score() - shown.target), arrivedPoints);
    if (applied <= 0) return;
    arrivedPoints -= applied;
    shown.target += applied;
    countTo(shown.target);
  }

  const shown: ShownScore = {
    displayed: 0,
    target: 0,
    get arrivedPoints() {
      return arrivedPoints;
    },
    get counting() {
      return frame !== null;
    },
    element,
    write: () => show(shown.displayed),
    countTo,
    stopCount,
    pulse,
    flushArrived,
    showRealScore() {
      const score = deps.score();
      shown.target = score;
      // Points left here would be added on top of this score by the next flush that finds room.
      arrivedPoints = 0;
      if (score < shown.displayed) pulse('score-lost');
      countTo(score);
    },
    reveal(points) {
      arrivedPoints += wholePoints(points);
      if (!deps.countdownRuns()) pulse('score-arrived');
      flushArrived();
    },
    // Sets the numbers only: it writes no text and stops no running count.
    sync(value) {
      shown.displayed = value;
      shown.target = value;
      arrivedPoints = 0;
    },
    reset() {
      shown.sync(0);
      element()?.classList.remove(...PULSES);
      shown.write();
    },
  };
  return shown;
}
