/** Chess pieces, turned from one polished stone each, with golden collars; 256 × 384, feet at the bottom. */
import { mix, shade, tones } from './colour';
import { outline } from './light';
import { gleam, jewel, METALS, metal } from './materials';
import { points, sym } from './place';
import { circle, polygon, roundRect, smooth, softPolygon } from './shapes';
import { group, path, type Sheet } from './svg';

export const PIECE_COLOURS = {
  purple: '#8f3df0',
  blue: '#1f6df2',
  red: '#e3203c',
  crystal: '#a8e4f7',
  green: '#18ad4c',
  obsidian: '#3c3f57',
  orange: '#f77b16',
  pink: '#f254a8',
  yellow: '#f7c81c',
};

/**
 * Reaches down to y 292, past the top of the foot at 284, because the knight has no stem to join
 * the two.
 */
const HORSE =
  'M76 292C74 252 112 228 120 196C104 212 82 222 62 216C40 208 36 186 48 170C62 148 68 122 84 98C92 86 98 80 100 66L104 30C118 38 126 48 130 60C182 68 214 116 208 186C204 228 186 258 184 292Z';
const MANE =
  'M128 58C190 62 226 122 216 196C211 232 198 262 196 292H168C172 250 190 222 190 176C190 120 166 86 124 78Z';

/** What stands on the foot: from where the stem rises, and the head. */
const HEADS = {
  pawn: {
    neck: 190,
    // The second argument of `stone`, called `y` in these signatures, is the bevel that `piece`
    // hands on to `jewel`.
    draw: (_s: Sheet, stone: (d: string, y: number) => string) => stone(circle(128, 126, 62), 26),
  },
  knight: {
    neck: 0,
    // Later parts cover earlier ones: the mane lies over the neck, and the eye is built up from
    // white through the dark pupil to a small glint.
    draw: (
      s: Sheet,
      stone: (d: string, y: number) => string,
      { gold, dark }: { gold: string; dark: string },
    ) =>
      stone(HORSE, 22) +
      metal(s, MANE, { colour: gold, bevel: 10 }) +
      path(circle(112, 118, 11, 12), '#ffffff') +
      path(circle(110, 119, 7, 9), '#160c2b') +
      path(circle(107, 115, 3), '#ffffff') +
      path(circle(60, 184, 6, 5), dark) +
      path('M54 204C66 204 76 200 84 192', 'none', { stroke: dark, width: 6 }),
  },
  bishop: {
    neck: 172,
    // The golden ball spans y 17 to 51 and so covers the tip of the head at 42.
    draw: (
      s: Sheet,
      stone: (d: string, y: number) => string,
      { gold, dark }: { gold: string; dark: string },
    ) =>
      stone(
        'M128 42C158 68 186 100 186 134C186 158 164 174 128 174C92 174 70 158 70 134C70 100 98 68 128 42Z',
        24,
      ) +
      path('M134 66L104 122', 'none', { stroke: dark, width: 13, cap: 'round' }) +
      metal(s, circle(128, 34, 17), { colour: gold, bevel: 8 }),
  },
  rook: {
    neck: 172,
    // The head ends at y 174, just below its `neck` of 172, so the collar that `piece` lays from
    // 160 to 184 hides the joint with the stem.
    draw: (_s: Sheet, stone: (d: string, y: number) => string) =>
      stone(
        softPolygon(
          points(
            '60 56, 92 56, 92 82, 112 82, 112 56, 144 56, 144 82, 164 82, 164 56, 196 56, 190 128, 168 174, 88 174, 66 128',
          ),
          6,
        ),
        16,
      ),
  },
  queen: {
    neck: 172,
    // Only the right half is written down; `sym` adds the left one and does not double the points
    // on the axis, x 128. In the list of balls the third number of each place is a radius, which
    // `points` passes through like any other.
    draw: (s: Sheet, stone: (d: string, y: number) => string, { gold }: { gold: string }) =>
      stone(
        softPolygon(sym(points('128 52, 146 110, 178 60, 182 116, 216 84, 190 142, 164 176, 128 178')), 7),
        16,
      ) +
      points('128 46 15, 180 54 13, 76 54 13, 218 80 12, 38 80 12')
        .map(([x, y, r]) => metal(s, circle(x, y, r), { colour: gold, bevel: 7 }))
        .join(''),
  },
  king: {
    neck: 172,
    // The cross reaches down to y 78, a little below the top of the crown at 76, so that no gap
    // shows between them.
    draw: (s: Sheet, stone: (d: string, y: number) => string, { gold }: { gold: string }) =>
      stone(smooth(sym(points('128 76, 158 70, 196 84, 198 120, 170 172, 128 176')), 0.9), 20) +
      metal(
        s,
        polygon(
          points(
            '116 6, 140 6, 140 24, 160 24, 160 46, 140 46, 140 78, 116 78, 116 46, 96 46, 96 24, 116 24',
          ),
        ),
        { colour: gold, bevel: 7 },
      ),
  },
};

/**
 * Both types follow the keys of their tables, so a new entry there is at once a valid argument of
 * `piece`.
 */
export type PieceKind = keyof typeof HEADS;
export type PieceColour = keyof typeof PIECE_COLOURS;

export function piece(
  sheet: Sheet,
  kind: PieceKind,
  name: PieceColour = 'purple',
  { rim = 6 }: { rim?: number } = {},
) {
  const colour = PIECE_COLOURS[name];
  // Yellow and orange stones get a collar colour of their own, since the usual gold would hardly
  // stand out from them.
  const gold = name === 'yellow' ? '#d9722e' : name === 'orange' ? '#ffd84a' : METALS.gold;
  const stone = (d: string, bevel: number) => jewel(sheet, d, { colour, bevel, shine: 0.85 });
  const { neck, draw } = HEADS[kind];
  const t = tones(colour);
  const collar = (x: number, y: number, w: number, h: number) =>
    metal(sheet, roundRect(x, y, w, h, h / 2), { colour: gold, bevel: 7, angle: 0 });
  // A `neck` of 0 means no stem, and below no collar either. Otherwise the stem starts 8 above
  // `neck`, under the collar, and widens downwards: for the pawn's 190 it runs from y 182, 52
  // wide, to 302, 104 wide.
  const stem = neck
    ? jewel(
        sheet,
        `M${76} 302C104 268 108 ${neck + 50} 102 ${neck - 8}H154C148 ${neck + 50} 152 268 180 302Z`,
        { colour, bevel: 18, shine: 0.6 },
      )
    : '';
  // The parts are stacked from back to front. The head covers the top of the stem, the upper
  // collar their seam, and the foot, from y 284, the stem's lower end; the lower collar and the
  // base follow. The outline filter sits on the whole group, so it follows the silhouette of the
  // piece and not each part.
  return group(
    [
      stem,
      draw(sheet, stone, { gold, dark: mix(t.deep, '#0a0420', 0.35) }),
      neck ? collar(78, neck - 12, 100, 24) : '',
      stone(
        'M58 300C58 286 74 284 128 284C182 284 198 286 198 300C198 318 216 322 220 344H36C40 322 58 318 58 300Z',
        14,
      ),
      collar(50, 300, 156, 20),
      jewel(sheet, roundRect(26, 332, 204, 44, 20), { colour: shade(colour, -0.02), bevel: 14, shine: 0.8 }),
      gleam(sheet, roundRect(26, 332, 204, 44, 20), { inset: 7, width: 5, strength: 0.4 }),
    ],
    { filter: outline(sheet, rim, '#1c1238') },
  );
}
