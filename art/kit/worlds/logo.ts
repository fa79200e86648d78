/**
 * The word Quorravel in a world's material. It stands over the board's upper edge: only the upper 40 percent of its
 * canvas are used, and all worlds have it at the same place, so that one fades into the next.
 */
import { fade, tones } from '../colour';
import { type SurfaceOptions, surface } from '../light';
import { metal, RECIPES } from '../materials';
import { createSheet, path, type Sheet } from '../svg';
import { type Layout, title } from '../title';

export const LOGO = { width: 1400, height: 480 };

const FLAT: Layout = {
  size: 200,
  x: 702,
  baseline: 162,
  arch: 8,
  stretch: 1,
  sizes: [0.96, 0.9, 0.86],
  ring: [65, 40, 60],
  depth: 12,
  rim: 20,
  tail: 0.25,
};

export interface Lettering {
  material: keyof typeof RECIPES | 'metal' | 'jewel';
  colour: string;
  side?: string;
  gem: string;
  /** Ornaments over the letters, which stand between x 60 and 1340 and y 12 and 160. */
  front?: (sheet: Sheet) => string;
  behind?: (sheet: Sheet) => string;
  surface?: SurfaceOptions;
}

/** The front of letters in a world's material. */
export function letterFace(sheet: Sheet, { material, colour, surface: own }: Lettering, d: string) {
  if (material === 'metal') return metal(sheet, d, { colour, bevel: 8, height: 0.75, angle: 90, ...own });
  const t = tones(colour);
  const fill = sheet.linear(
    [
      [0, t.glow],
      [0.3, t.light],
      [0.6, colour],
      [1, t.dark],
    ],
    { angle: 90 },
  );
  const recipe = material === 'jewel' ? { shine: 0.7, gloss: 30 } : RECIPES[material];
  return (
    path(d, fill, {
      filter: surface(sheet, {
        ...recipe,
        bevel: 7,
        height: 0.8,
        mottle: 0,
        shine: 0.3,
        margin: 0.02,
        ...own,
      }),
    }) + path(d, 'none', { stroke: fade(t.pale, 0.6), width: 1.5 })
  );
}

export function logo(look: Lettering, edge: string) {
  const sheet = createSheet(LOGO.width, LOGO.height);
  const { colour, side = tones(colour).deep, gem, front, behind } = look;
  sheet.add(
    title(
      sheet,
      {
        face: (d) => letterFace(sheet, look, d),
        side,
        edge,
        gem,
        behind: behind?.(sheet),
        front: front?.(sheet),
      },
      FLAT,
    ),
  );
  return sheet.toString();
}
