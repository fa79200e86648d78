/*
 * Draws routes into the SVG guide, with one layer for the player and one for the rival. A route
 * becomes a rounded path that the strokes of its layer share, the target is marked at its last
 * point, and arrows are spread along it by the time passed in. The elements are looked up by id
 * and kept until the guide leaves the document or release is called. The caller picks the layers
 * with useLocalRoute or useOpponentRoute before it renders.
 */
import type { StagePoint } from '../../game/render/stage-projection';
import { clamp } from '../../rules/numbers';
import {
  MOUSE_AIM_GUIDE_ID,
  type MouseAimLayerIds,
  OPPONENT_AIM_LAYER,
  PLAYER_AIM_LAYER,
} from './mouse-aim-markup';

export interface MouseAimGuideViewDeps {
  document: Pick<Document, 'getElementById'>;
  roundedPath(points: readonly StagePoint[], radius: number): string;
  stagePointFromWorld(x: number, y: number): StagePoint;
  halfWidth(): number;
  setVisible(visible: boolean): void;
}

export interface MouseAimGuideView {
  /** Draws a way in stage pixels; `now` in ms moves its arrows. True when it is on screen. */
  renderRoute(
    points: readonly StagePoint[],
    colWidth: number,
    now: number,
    options?: { opponent?: boolean },
  ): boolean;
  /** Whether there is anything to draw on. */
  hasLocalRoute(): boolean;
  useOpponentRoute(hasPlayerRoute: boolean): void;
  useLocalRoute(): void;
  /** Forgets the elements. */
  release(): void;
}

interface Layer {
  group: SVGGElement;
  edge: SVGPathElement;
  band: SVGPathElement;
  sheen: SVGPathElement;
  arrows: SVGPolygonElement[];
  ring: SVGCircleElement;
  dot: SVGCircleElement;
}

/**
 * A layer is null when one of its elements was not found; the other layer can still be drawn.
 */
interface Guide {
  element: Element;
  player: Layer | null;
  opponent: Layer | null;
}

/** The part of the way that an arrow runs along in a millisecond. */
const FLOW_PER_MS = 0.00024;
/** How far ahead an arrow looks for its direction. */
const ARROW_LOOKAHEAD = 2;

function setAttributes(element: Element, attributes: Record<string, string | number>): void {
  for (const name in attributes) element.setAttribute(name, String(attributes[name]));
}

/**
 * Spreads the arrows evenly along the band and moves them with the time. At now = 1000 the flow is
 * 0.24, so five arrows stand at 0.24, 0.44, 0.64, 0.84 and 0.04 of the length. One full run takes
 * about 4167 ms.
 */
function placeArrows({ band, arrows }: Layer, now: number): void {
  const length = band.getTotalLength();
  if (!(length > 0)) return;
  const flow = (now * FLOW_PER_MS) % 1;
  arrows.forEach((arrow, index) => {
    const along = ((flow + index / arrows.length) % 1) * length;
    // On a path of at least two pixels this keeps an arrow one pixel from either end. The
    // look-ahead point is then still a different one, even where it is cut off at the path's end,
    // and the angle stays defined.
    const distance = Math.min(length - 1, Math.max(1, along));
    const at = band.getPointAtLength(distance);
    const ahead = band.getPointAtLength(distance + ARROW_LOOKAHEAD);
    const angle = (Math.atan2(ahead.y - at.y, ahead.x - at.x) * 180) / Math.PI;
    const transform = `translate(${at.x.toFixed(2)} ${at.y.toFixed(2)}) rotate(${angle.toFixed(2)})`;
    setAttributes(arrow, { transform, opacity: 1 });
  });
}

/**
 * Derives the stroke widths and the target's size from the column width. A width of 50 gives a
 * band of 34, an edge of 36, a sheen of 2, a ring radius of 8 and a dot of 2.5.
 */
function drawLayer(layer: Layer, path: string, target: StagePoint, width: number): void {
  const bandWidth = Math.max(24, 0.68 * width);
  const radius = clamp(0.16 * width, 7, 13);
  layer.group.removeAttribute('hidden');
  setAttributes(layer.edge, { d: path, 'stroke-width': (bandWidth + 2).toFixed(2) });
  setAttributes(layer.band, { d: path, 'stroke-width': bandWidth.toFixed(2) });
  setAttributes(layer.sheen, { d: path, 'stroke-width': Math.max(2, 0.055 * bandWidth).toFixed(2) });
  setAttributes(layer.ring, { cx: target.x, cy: target.y, r: radius });
  setAttributes(layer.dot, { cx: target.x, cy: target.y, r: Math.max(2.5, 0.28 * radius) });
}

export function createMouseAimGuideView(deps: MouseAimGuideViewDeps): MouseAimGuideView {
  let guide: Guide | null = null;

  function findLayer({ layer, parts }: MouseAimLayerIds): Layer | null {
    const find = <Found extends Element>(id: string) => deps.document.getElementById(id) as Found | null;
    const found = {
      group: find<SVGGElement>(layer),
      edge: find<SVGPathElement>(`${parts}-edge`),
      band: find<SVGPathElement>(`${parts}-band`),
      sheen: find<SVGPathElement>(`${parts}-sheen`),
      arrows: [...(find<SVGGElement>(`${parts}-arrows`)?.children ?? [])] as SVGPolygonElement[],
      ring: find<SVGCircleElement>(`${parts}-target-ring`),
      dot: find<SVGCircleElement>(`${parts}-target-dot`),
    };
    // An empty array is truthy, so the arrows need a check of their own.
    return Object.values(found).every(Boolean) && found.arrows.length > 0 ? (found as Layer) : null;
  }

  function mountedGuide(): Guide | null {
    // Once the guide has been taken out of the document, the kept elements are stale and are
    // looked up again.
    if (guide?.element.isConnected) return guide;
    const element = deps.document.getElementById(MOUSE_AIM_GUIDE_ID);
    guide = element && {
      element,
      player: findLayer(PLAYER_AIM_LAYER),
      opponent: findLayer(OPPONENT_AIM_LAYER),
    };
    return guide;
  }

  function localColWidth(): number {
    const left = -deps.halfWidth();
    return deps.stagePointFromWorld(left + 1, 0).x - deps.stagePointFromWorld(left, 0).x;
  }

  /** The rival's board is smaller: its way is drawn in this board's size and shrunk as a whole. */
  function shrinkLayer(
    { group }: Layer,
    points: readonly StagePoint[],
    scale: number,
  ): readonly StagePoint[] {
    // Needs at least one point, which renderRoute has checked. The first point is the pivot and
    // stays where it is.
    const { x: px, y: py } = points[0];
    const pivot = `${px.toFixed(2)} ${py.toFixed(2)}`;
    const back = `${(-px).toFixed(2)} ${(-py).toFixed(2)}`;
    // SVG applies the list from right to left: pivot to the origin, scale, and back.
    group.setAttribute('transform', `translate(${pivot}) scale(${scale.toFixed(6)}) translate(${back})`);
    // Undoes the scale in advance, so that the route ends up on its true points while the strokes
    // shrink. With pivot 100 and scale 0.5, x = 110 becomes 120 and is drawn at 110.
    return points.map(({ x, y }) => ({ x: px + (x - px) / scale, y: py + (y - py) / scale }));
  }

  return {
    renderRoute(points, colWidth, now, { opponent = false } = {}) {
      const layer = mountedGuide()?.[opponent ? 'opponent' : 'player'];
      if (!layer || points.length < 2) return false;
      // The rival's route is styled for the local column width. A rival's column of 25 beside a
      // local one of 50 gives a scale of 0.5. The minimum of 1 keeps the division valid.
      const width = opponent ? Math.max(1, localColWidth()) : colWidth;
      const drawn = opponent ? shrinkLayer(layer, points, colWidth / width) : points;
      const path = deps.roundedPath(drawn, Math.min(30, 0.34 * width));
      if (!path) return false;
      drawLayer(layer, path, drawn[drawn.length - 1], width);
      deps.setVisible(true);
      // The arrows are measured along the band, so its new path has to be set first.
      placeArrows(layer, now);
      return true;
    },
    hasLocalRoute: () => Boolean(mountedGuide()?.player),
    useOpponentRoute(hasPlayerRoute) {
      // With a player's route nothing needs doing here, because drawing that layer unhides it.
      if (!hasPlayerRoute) mountedGuide()?.player?.group.setAttribute('hidden', '');
    },
    useLocalRoute() {
      const layers = mountedGuide();
      layers?.player?.group.toggleAttribute('hidden', false);
      // Asked for on every frame: it leaves alone what is hidden already.
      layers?.opponent?.group.toggleAttribute('hidden', true);
    },
    release() {
      // Only the references go; the elements stay in the document.
      guide = null;
    },
  };
}
