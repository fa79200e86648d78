import type { LogicalViewport } from '../../runtime/logical-viewport';
import type { StagePoint } from '../render/stage-projection';
import type { FloatingNotice, NoticePickup } from './floating-notice-element';

export interface FloatingNoticeLayoutDeps extends Pick<LogicalViewport, 'rectToBodyRect'> {
  /** Null while no board is shown. */
  getStage(): HTMLElement | null | undefined;
  stagePointFromWorld(x: number, y: number): StagePoint;
}

/** Room to the stage's edges, in pixels. */
const SIDE_ROOM = 24;
const TOP_ROOM = 40;
/** A notice grows beyond its box while it appears: how much of the box must fit on each side. */
const FOOTPRINT = 0.54;
const PICKUP_FOOTPRINT = 0.55;
/** A notice with a picture stands lower, so that the picture has its place. */
const PICKUP_DROP = 80;

const DEFAULT_SLOT_WIDTH = 72;
const MIN_START_SCALE = 0.2;
const MAX_START_SCALE = 0.85;

interface PickupOrigin extends StagePoint {
  /** Of the cell or slot from which the picture comes. */
  width: number;
}

/** When there is no room for both, the lower bound holds. */
const keepWithin = (value: number, room: number, size: number): number =>
  Math.max(room, Math.min(value, size - room));

/** Places notices over the stage, in its logical pixels. */
export function createFloatingNoticeLayout(
  deps: FloatingNoticeLayoutDeps,
): (notice: Pick<FloatingNotice, 'x' | 'y' | 'element' | 'pickup'>) => void {
  function originOf({ source, sourceRect }: NoticePickup, stage: HTMLElement): PickupOrigin {
    if (sourceRect) {
      const stageRect = deps.rectToBodyRect(stage.getBoundingClientRect());
      return {
        x: sourceRect.left + sourceRect.width / 2 - stageRect.left,
        y: sourceRect.top + sourceRect.height / 2 - stageRect.top,
        width: sourceRect.width || DEFAULT_SLOT_WIDTH,
      };
    }
    if (source) {
      const point = deps.stagePointFromWorld(source.x, source.y);
      return { ...point, width: Math.abs(deps.stagePointFromWorld(source.x + 1, source.y).x - point.x) };
    }
    return { x: stage.clientWidth / 2, y: stage.clientHeight * 0.62, width: DEFAULT_SLOT_WIDTH };
  }

  return ({ x, y, element, pickup }) => {
    const stage = deps.getStage();
    if (!element || !stage) return;
    const footprint = pickup ? PICKUP_FOOTPRINT : FOOTPRINT;
    const point = deps.stagePointFromWorld(x, y);
    const left = keepWithin(point.x, element.offsetWidth * footprint + SIDE_ROOM, stage.clientWidth);
    const top = keepWithin(
      point.y + (pickup ? PICKUP_DROP : 0),
      element.offsetHeight * footprint + TOP_ROOM,
      stage.clientHeight,
    );
    const { style } = element;
    style.left = `${left}px`;
    style.top = `${top}px`;
    if (!pickup) return;

    if (pickup.stationary) {
      style.setProperty('--pickup-from-x', '0px');
      style.setProperty('--pickup-from-y', '0px');
      style.setProperty('--pickup-start-scale', '.2');
      return;
    }
    const origin = originOf(pickup, stage);
    const iconHeight = element.querySelector<HTMLElement>('.floating-pickup-icon')?.offsetHeight || 1;
    const scale = Math.min(MAX_START_SCALE, Math.max(MIN_START_SCALE, origin.width / iconHeight));
    // The picture stands at the top of its notice; the offset is that of the notice's centre.
    const iconOffset = ((element.offsetHeight - iconHeight) / 2) * scale;
    style.setProperty('--pickup-from-x', `${origin.x - left}px`);
    style.setProperty('--pickup-from-y', `${origin.y + iconOffset - top}px`);
    style.setProperty('--pickup-start-scale', `${scale}`);
  };
}
