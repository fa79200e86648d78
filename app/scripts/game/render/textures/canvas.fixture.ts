import type { CanvasMaker, TileImage } from './tile-canvas';

/** One drawn picture: what, where, and the state that changes how it looks. */
export interface DrawnImage {
  source: unknown;
  rect: number[];
  composite: string;
  shadowColor: string;
  shadowBlur: number;
}

/** For tests: a canvas that draws nothing and remembers which pictures were drawn on it. */
export interface CanvasDouble extends HTMLCanvasElement {
  drawn: DrawnImage[];
}

function createContext(canvas: CanvasDouble): unknown {
  const state: Record<string, unknown> = { globalCompositeOperation: 'source-over' };
  const gradient = { addColorStop() {} };
  return new Proxy(state, {
    get(_, key: string) {
      if (key === 'canvas') return canvas;
      if (key.endsWith('Gradient')) return () => gradient;
      if (key !== 'drawImage') return state[key] ?? (() => {});
      return (source: unknown, ...rect: number[]) =>
        canvas.drawn.push({
          source,
          rect: rect.map((value) => Math.round(value * 1000) / 1000),
          composite: state.globalCompositeOperation as string,
          shadowColor: (state.shadowColor as string) ?? '',
          shadowBlur: (state.shadowBlur as number) ?? 0,
        });
    },
  });
}

/** Makes canvas doubles, each with a data address of its own. */
export function createCanvasMakerDouble(): CanvasMaker & { canvases: CanvasDouble[] } {
  const canvases: CanvasDouble[] = [];
  const createElement = () => {
    const address = `data:${canvases.length}`;
    const canvas = { width: 0, height: 0, drawn: [], toDataURL: () => address } as unknown as CanvasDouble;
    const context = createContext(canvas);
    canvas.getContext = (() => context) as unknown as CanvasDouble['getContext'];
    canvases.push(canvas);
    return canvas;
  };
  return { canvases, createElement: createElement as unknown as CanvasMaker['createElement'] };
}

/** Loads pictures that know their address; those in `missing` fail. */
export const createImageLoaderDouble =
  (missing: ReadonlySet<string> = new Set()) =>
  async (address: string): Promise<TileImage | null> =>
    missing.has(address) ? null : ({ address, width: 256, height: 256 } as unknown as TileImage);
