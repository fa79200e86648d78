import { signedPointsText } from '../../effects/points-text';
import {
  createHudFlightView,
  type HudFlightView,
  type HudFlightViewDeps,
} from '../../stage/hud/gameplay-hud-flight-view';
import { createShownScore, type ShownScore, type ShownScoreDeps } from './hud-awards-score';
import {
  createScoreThefts,
  type HookScoreAnim,
  type ScoreThefts,
  type ScoreTheftsDeps,
} from './hud-awards-thefts';

export interface HudAwardsDeps
  extends Omit<ShownScoreDeps, 'document' | 'countdownRuns'>,
    Omit<HudFlightViewDeps, 'getGeneration'>,
    Pick<ScoreTheftsDeps, 'setScore' | 'showScoreLoss' | 'playHookStealSound' | 'updateRankDisplay'> {
  /** What the active cards make of an amount of experience. */
  boostXP(points: number): number;
  addXP(points: number, options: { alreadyBoosted: true }): void;
  /** Goes on with a level completion that waited for experience. */
  continueAfterXP(): void;
  /** Plays the animation of a class from its start. */
  restartPulse(element: Element, className: string): void;
}

type Flight = HTMLElement | null;

/** Awards travel: a number flies from the board into the HUD, and the value changes when it lands. */
export interface HudAwardsSession {
  showScoreGain(
    points: number,
    worldX: number,
    worldY: number,
    color?: string,
    onArrive?: () => void,
  ): Flight;
  showGoldBagScoreGain(points: number, worldX: number, worldY: number, onArrive?: () => void): Flight;
  showHourglassTimeGain(seconds: number, worldX: number, worldY: number, onArrive?: () => void): Flight;
  showXPGain(points: number, worldX: number, worldY: number, onArrive?: () => void): Flight;
  /** The points of a flight have landed. */
  revealScoreAtFlightArrival(points: number): void;
  /** Shows landed points that waited for the real score to cover them. */
  flushScoreArrivalPoints(): void;
  /** Shows the real score without waiting for any flight. */
  triggerScoreCounter(): void;
  clearScoreCounter(): void;
  /** Takes a score as shown, without a count. */
  syncScore(value: number): void;
  /** Follows a hook that drains points: a number above it counts them. */
  stageHookSteal: ScoreThefts['stage'];
  showHookSteal: ScoreThefts['stealForHook'];
  /** Answers what there was to take. */
  showParasiteSteal: ScoreThefts['stealForParasite'];
  tickHookScoreAnim(at: number): void;
  clearHookStealState(): void;
  reset(): void;
  /** From here on no flight in the air credits anything. */
  cancelFlights(): void;
  releaseFlights(): void;
  pulseHudValue(elementId: string, className: string): void;
  showFlight: HudFlightView['show'];
  scoreEventFontSize: HudFlightView['scoreEventFontSize'];
  timeEventFontSize: HudFlightView['timeEventFontSize'];
  readonly displayedScore: number;
  hookScoreAnim: HookScoreAnim | null;
  readonly pendingXPFlightAwards: number;
  pendingHookStealPoints: number;
  /** The digits are counting. */
  readonly counterActive: boolean;
  /** Numbers in flight, without those held above a hook. */
  readonly activeFlights: number;
}

export function createHudAwardsSession(deps: HudAwardsDeps): HudAwardsSession {
  const { document } = deps;
  let generation = 0;
  let xpFlights = 0;

  const flights = createHudFlightView({ ...deps, getGeneration: () => generation });
  const shown: ShownScore = createShownScore({ ...deps, countdownRuns: () => thefts.countdown !== null });
  const thefts = createScoreThefts({ ...deps, flights, shown, generation: () => generation });

  const gain = (points: number): string => signedPointsText(points, deps.locale());

  function pulseHudValue(elementId: string, className: string): void {
    const element = document.getElementById(elementId);
    if (!element) return;
    element.classList.remove(className);
    void element.offsetWidth;
    element.classList.add(className);
  }

  function flyToScore(points: number, x: number, y: number, className: string, onArrive?: () => void) {
    return flights.show(points, x, y, {
      targetId: 'score-display',
      className,
      text: gain(points),
      eventFontSize: flights.scoreEventFontSize(points),
      onArrive,
    });
  }

  function showXPGain(points: number, x: number, y: number, onArrive?: () => void): Flight {
    // Fixed here: what flies is what is credited, even when the card runs out on the way.
    const amount = deps.boostXP(points);
    xpFlights++;
    return flights.show(amount, x, y, {
      targetId: 'xp-label',
      className: 'xp-flight-award',
      text: gain(amount),
      eventFontSize: flights.scoreEventFontSize(amount),
      riseWorldY: 0,
      copyTargetPaint: false,
      onArrive() {
        xpFlights = Math.max(0, xpFlights - 1);
        deps.addXP(amount, { alreadyBoosted: true });
        pulseHudValue('xp-label', 'xp-arrived');
        const fill = document.getElementById('xp-fill');
        if (fill) deps.restartPulse(fill, 'xp-bar-arrived');
        onArrive?.();
        if (xpFlights === 0) deps.continueAfterXP();
      },
    });
  }

  function cancelFlights(): void {
    generation++;
    xpFlights = 0;
    thefts.cancelHeld();
  }

  return {
    showScoreGain: (points, x, y, _color, onArrive) => flyToScore(points, x, y, '', onArrive),
    showGoldBagScoreGain: (points, x, y, onArrive) => flyToScore(points, x, y, 'score-fly-goldbag', onArrive),
    showHourglassTimeGain: (seconds, x, y, onArrive) =>
      flights.show(seconds, x, y, {
        targetId: 'time-display',
        className: 'time-flight-award',
        text: `+${seconds}s`,
        eventFontSize: flights.timeEventFontSize(seconds),
        onArrive,
      }),
    showXPGain,
    revealScoreAtFlightArrival: shown.reveal,
    flushScoreArrivalPoints: shown.flushArrived,
    triggerScoreCounter: shown.showRealScore,
    clearScoreCounter: shown.stopCount,
    syncScore: shown.sync,
    stageHookSteal: thefts.stage,
    showHookSteal: thefts.stealForHook,
    showParasiteSteal: thefts.stealForParasite,
    tickHookScoreAnim: thefts.tick,
    clearHookStealState: thefts.clear,
    cancelFlights,
    releaseFlights: flights.release,
    pulseHudValue,
    showFlight: flights.show,
    scoreEventFontSize: flights.scoreEventFontSize,
    timeEventFontSize: flights.timeEventFontSize,
    reset() {
      shown.stopCount();
      cancelFlights();
      flights.release();
      thefts.clear();
      shown.reset();
    },

    get displayedScore() {
      return shown.displayed;
    },
    get hookScoreAnim() {
      return thefts.countdown;
    },
    set hookScoreAnim(countdown) {
      thefts.countdown = countdown;
    },
    get pendingXPFlightAwards() {
      return xpFlights;
    },
    get pendingHookStealPoints() {
      return thefts.reserved;
    },
    set pendingHookStealPoints(points) {
      thefts.reserved = Math.max(0, Number(points) || 0);
    },
    get counterActive() {
      return shown.counting;
    },
    get activeFlights() {
      return flights.activeCount();
    },
  };
}
