import type { HudFlightView } from '../stage/hud/gameplay-hud-flight-view';
import { lostPointsText } from './points-text';

export interface ScoreLossFlightDeps {
  showFlight: HudFlightView['show'];
  locale(): string;
  eventFontSize(points: number): number;
}

/** Sends lost points from a place on the board to the score. The caller lowers the score itself. */
export type ShowScoreLoss = (
  points: number,
  worldX: number,
  worldY: number,
  onArrive?: (() => void) | null,
) => HTMLElement | null;

export function createScoreLossFlight(deps: ScoreLossFlightDeps): ShowScoreLoss {
  return (points, worldX, worldY, onArrive) => {
    const amount = Math.max(0, Math.round(Number(points) || 0));
    return deps.showFlight(-amount, worldX, worldY, {
      targetId: 'score-display',
      className: 'score-flight-loss',
      text: lostPointsText(amount, deps.locale()),
      eventFontSize: deps.eventFontSize(amount),
      // It stays red, whatever the score looks like.
      copyTargetPaint: false,
      onArrive: onArrive ?? undefined,
    });
  };
}
