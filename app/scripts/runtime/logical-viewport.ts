/** A rectangle as the page measures it. */
export type EdgeRect = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom' | 'width' | 'height'>;

export interface BodyPoint {
  x: number;
  y: number;
}

/** The page body as one fixed surface, scaled into the window with bars where the aspect differs. */
export interface LogicalViewport {
  /**
   * Nothing here listens for a resize: the body keeps its place until the next call.
   */
  applyScale(): void;
  /** Offset and scale that the body carries now; {0, 0, 1} when it carries none. */
  getBodyTransformInfo(): { x: number; y: number; scale: number };
  /** A window point in body units, by the body's stored transform. */
  clientToBodyPoint(clientX: number, clientY: number): BodyPoint;
  /** A window point in body units, by the body's measured box on the screen. */
  clientToRenderedBodyPoint(clientX: number, clientY: number): BodyPoint;
  /**
   * Goes by the stored transform, like `clientToBodyPoint`.
   */
  rectToBodyRect(rect: EdgeRect): EdgeRect;
  /**
   * Goes by the measured box, like `clientToRenderedBodyPoint`.
   */
  rectToRenderedBodyRect(rect: EdgeRect): EdgeRect;
}

export interface LogicalViewportDeps {
  document: Document;
  window: Pick<Window, 'visualViewport' | 'innerWidth' | 'innerHeight'>;
  width: number;
  height: number;
  isMobile: boolean;
}

const OVERFLOW_PROPERTIES = ['left', 'right', 'top', 'bottom'].map((side) => `--qv-screen-overflow-${side}`);
/**
 * Matches the form that `applyScale` writes, with room for the spaces a browser may add when it
 * gives the style back. The two have to change together, or every point is converted as if the
 * body weren't scaled.
 */
const BODY_TRANSFORM = /translate\(\s*([^\s,]+?)px\s*,\s*([^\s,]+?)px\s*\)\s*scale\(\s*([^\s)]+)\s*\)/;

/** Where a surface of the given size stands in a window: the scale that fits it and the bars around it. */
export function fitSurface(viewportWidth: number, viewportHeight: number, width: number, height: number) {
  // The smaller ratio lets both sides fit. For 1920 × 1080 in a window of 1920 × 1200 that is 1,
  // not 1.11, and the 120 left over in height make bars of 60.
  const scale = Math.min(viewportWidth / width, viewportHeight / height);
  return {
    scale,
    x: Math.max(0, Math.round((viewportWidth - width * scale) / 2)),
    y: Math.max(0, Math.round((viewportHeight - height * scale) / 2)),
  };
}

export function createLogicalViewport({
  document,
  window,
  width,
  height,
  isMobile,
}: LogicalViewportDeps): LogicalViewport {
  // Empty values remove the inline styles, so the stylesheets rule the body again, and the two
  // units go back to real hundredths of the window.
  function releaseBody() {
    const root = document.documentElement.style;
    Object.assign(document.body.style, {
      position: '',
      top: '',
      left: '',
      width: '',
      height: '',
      transform: '',
      transformOrigin: '',
      margin: '',
      overflow: '',
    });
    for (const property of OVERFLOW_PROPERTIES) root.removeProperty(property);
    root.setProperty('--qv-vw', '1vw');
    root.setProperty('--qv-vh', '1vh');
  }

  function applyScale() {
    if (isMobile) {
      releaseBody();
      return;
    }
    const page = document.documentElement;
    // A measure that is missing or 0 passes to the next one. The last resort is the surface's own
    // width, which gives a scale of 1 if the height falls back as well.
    const viewportWidth = Math.round(
      window.visualViewport?.width || page.clientWidth || window.innerWidth || width,
    );
    const viewportHeight = Math.round(
      window.visualViewport?.height || page.clientHeight || window.innerHeight || height,
    );
    const { scale, x, y } = fitSurface(viewportWidth, viewportHeight, width, height);
    // Leaves before any style is touched, so an unusable size keeps the previous placement.
    if (!(Number.isFinite(scale) && scale > 0)) return;
    // A hundredth of the surface, 19.2px for a width of 1920. A real vw would measure the window,
    // and the body's scale would then shrink it a second time.
    page.style.setProperty('--qv-vw', `${width / 100}px`);
    page.style.setProperty('--qv-vh', `${height / 100}px`);
    for (const property of OVERFLOW_PROPERTIES) page.style.setProperty(property, '0px');
    Object.assign(document.body.style, {
      position: 'fixed',
      top: '0',
      left: '0',
      width: `${width}px`,
      height: `${height}px`,
      transform: `translate(${x}px,${y}px) scale(${scale})`,
      transformOrigin: '0 0',
      margin: '0',
      overflow: 'hidden',
    });
  }

  // Reads the style anew at each call instead of keeping a copy, so the answer follows whatever
  // the body carries at that moment.
  function getBodyTransformInfo() {
    const match = BODY_TRANSFORM.exec(document.body.style.transform);
    if (!match) return { x: 0, y: 0, scale: 1 };
    // A number that can't be parsed counts as no offset or no scaling. A scale of 0 becomes 1 too,
    // as the callers divide by it.
    return {
      x: Number.parseFloat(match[1]!) || 0,
      y: Number.parseFloat(match[2]!) || 0,
      scale: Number.parseFloat(match[3]!) || 1,
    };
  }

  function clientToBodyPoint(clientX: number, clientY: number): BodyPoint {
    const { x, y, scale } = getBodyTransformInfo();
    // Undoes the transform backwards: with its origin at the corner, a body point is scaled first
    // and moved second, so the offset goes before the division.
    return { x: (clientX - x) / scale, y: (clientY - y) / scale };
  }

  function clientToRenderedBodyPoint(clientX: number, clientY: number): BodyPoint {
    const box = document.body.getBoundingClientRect();
    // The box is measured after transforms and `offsetWidth` before them, so their ratio is the
    // scale really in effect: 960 / 1920 is 0.5. Each axis has its own.
    const factorX = box.width / (document.body.offsetWidth || width);
    const factorY = box.height / (document.body.offsetHeight || height);
    // A body without a measurable size would make this divide by 0, so the stored transform
    // answers instead.
    if (!(factorX > 0 && factorY > 0)) return clientToBodyPoint(clientX, clientY);
    return { x: (clientX - box.left) / factorX, y: (clientY - box.top) / factorY };
  }

  return {
    applyScale,
    getBodyTransformInfo,
    clientToBodyPoint,
    clientToRenderedBodyPoint,
    // Edges lose the offset before they are scaled; width and height are distances, so they are
    // only scaled.
    rectToBodyRect(rect) {
      const { x, y, scale } = getBodyTransformInfo();
      return {
        left: (rect.left - x) / scale,
        top: (rect.top - y) / scale,
        right: (rect.right - x) / scale,
        bottom: (rect.bottom - y) / scale,
        width: rect.width / scale,
        height: rect.height / scale,
      };
    },
    // Converts two opposite corners and takes the size from their difference, so edges and size
    // agree even where the axes scale differently. The body is measured once for each corner.
    rectToRenderedBodyRect(rect) {
      const start = clientToRenderedBodyPoint(rect.left, rect.top);
      const end = clientToRenderedBodyPoint(rect.right, rect.bottom);
      return {
        left: start.x,
        top: start.y,
        right: end.x,
        bottom: end.y,
        width: end.x - start.x,
        height: end.y - start.y,
      };
    },
  };
}
