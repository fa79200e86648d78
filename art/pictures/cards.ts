/**
 * The cards: one bold motif over the light of its kind, the lower third calm for the texts. The same picture is an icon
 * of 48 pixels, cut to a square around the motif.
 */
import { CARD, FOCUS, foot, ground, standing } from '../kit/card-ground';
import { shade } from '../kit/colour';
import { creatures } from '../kit/creatures';
import { emblems, figures, rimmed } from '../kit/emblems';
import { items, skullHead } from '../kit/items';
import { dropShadow, glow } from '../kit/light';
import { jewel, metal } from '../kit/materials';
import { sparkle } from '../kit/motifs';
import { type PieceColour, type PieceKind, piece } from '../kit/pieces';
import { arcArrow, arrow, points, put, turned } from '../kit/place';
import { circle, smooth, softPolygon, star } from '../kit/shapes';
import { createSheet, type Draw, group, path, type Sheet } from '../kit/svg';
import { symbol } from '../kit/symbols';
import { BOOSTED, PLAIN, parasite } from './parasites';

/** zoom: of the whole motif */
export type Card = { colour: string; kind?: string; draw: Draw; zoom?: number };

/**
 * Red stands for what is barred or closes in: it colours the bar of no and the arrows of
 * walls(false). GREEN is its counterpart for walls(true).
 */
const RED = '#ff2f4f';
const GREEN = '#3fd06a';

/** A thing in the middle, or where `at` says. */
const big =
  (draw: Draw, at = {}): Draw =>
  (sheet) =>
    put(sheet, draw, { ...FOCUS, size: 330, ...at });
/**
 * Several drawings as one. Each part gets the same sheet and the markup is joined in the order
 * given, and since SVG paints in document order, a later part lies over an earlier one. The order
 * of the arguments is therefore the order of the layers: put the backdrop first and the small sign
 * that must stay visible last.
 */
const all =
  (...parts: Draw[]): Draw =>
  (sheet) =>
    parts.map((part) => part(sheet)).join('');

/**
 * Gives back a Draw instead of markup, so a stone can be placed by big, sit on a card as its sign
 * or be held by a claw or parachute. Without a colour, undefined goes on to symbol, as with the
 * octagon of card_speed.
 */
const gem = (id: string, colour?: string) => (s: Sheet) => rimmed(s, symbol(s, id, colour), 7);
/**
 * The shrinking runs from the origin, so x is moved by 43 to bring the middle of a 256 wide box
 * back to where it was: 128 * 0.66 + 43 = 127.48. There is no such move for y, so the piece
 * shrinks towards its upper edge.
 */
const pieceIn = (kind: PieceKind, colour: PieceColour) => (s: Sheet) =>
  group(piece(s, kind, colour, { rim: 8 }), { x: 43, scale: 0.66 });
/**
 * A small clock low on the right, the shared sign of the cards that deal with time on top of
 * another motif. Pass it to all as the last part, or the larger motif covers it.
 */
const clockAt = all(big((s) => emblems.clock(s), { x: 356, y: 350, size: 168 }));
/**
 * x and y name the middle of the arrow. The outline wants its start, so half the length is taken
 * off y: with y 254 and length 136 it begins at 186. turn is in degrees, 0 is up and 90 points to
 * the right. The coordinates are those of the card, so the result goes straight into all and not
 * through big, which would place and size it a second time.
 */
const arrowTo = (x: number, y: number, length: number, turn: number, colour: string) => (sheet: Sheet) =>
  rimmed(
    sheet,
    jewel(sheet, softPolygon(arrow(x, y - length / 2, length, { turn, thick: 0.42, wide: 0.94 }), 7), {
      colour,
      bevel: 14,
    }),
    6,
  );
/** Two things that change places. */
const exchange = (left: Draw, right: Draw, size = 200) =>
  all(
    (s) =>
      rimmed(
        s,
        jewel(s, arcArrow(256, 254, 152, -104, 6, 34, 36), { colour: '#ffb81c', bevel: 16 }) +
          jewel(s, arcArrow(256, 254, 152, 76, 186, 34, 36), { colour: '#35d2ff', bevel: 16 }),
        7,
      ),
    big(left, { x: 172, y: 176, size, turn: -6 }),
    big(right, { x: 340, y: 332, size, turn: 6 }),
  );
/**
 * Two sizes meet here: the parameter is that of the sign on the shield, while the shield itself
 * stays at 348 whatever the sign. A sign that looks lost on the shield gets a larger number, as
 * the skull does with 168 in place of 146.
 */
const guard = (sign: Draw, colour: string, size = 146) =>
  big((s) => emblems.shield(s, { colour, sign, size }), { size: 348 });
/**
 * The cards that take something from another player share this claw at one size and place, so they
 * differ in what it holds and in their light. holds is a Draw, which the claw places itself; give
 * it bare, without big around it.
 */
const steal = (holds: Draw) => big((s) => emblems.claw(s, { holds }), { size: 356, y: 262 });
/**
 * A clover of four hearts around the point 128 118, with a stem that bends away to the lower
 * right. It is drawn in its own small box, not in card coordinates, and needs big to bring it to
 * its place and size.
 */
const luckyLeaf = (sheet: Sheet) => {
  // The turns lie on the diagonals, so the leaves form an X and the stem leaves the middle through
  // the gap between the two lower ones.
  const leaves = [45, 135, 225, 315].map((turn) => {
    // Each leaf is a stone of its own, upright to the light: its outline is turned, not its shading.
    const [right, up] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
    // Takes a point of an upright leaf, measured from the middle of the clover with negative y
    // pointing outwards, turns it and moves it to 128 118. For the turn of 45 the notch at 0 -92
    // becomes 128 + 65.05 and 118 - 65.05, written as "193.1 52.9", up on the right. One decimal
    // keeps the markup short. Every point of the leaf has to pass through here, or it stays behind
    // when the others turn.
    const at = (x: number, y: number) =>
      `${(128 + x * right - y * up).toFixed(1)} ${(118 + x * up + y * right).toFixed(1)}`;
    // The outline starts at the foot, climbs the left lobe to the notch at 0 -92 and comes back
    // down the right one. The second line mirrors the first with the signs of x changed and the
    // points in reverse, so a change to one side must be repeated on the other. The foot lies at y
    // 2, just past the middle, so that the four leaves overlap there and leave no hole.
    const heart = [
      `M${at(0, 2)}C${at(-10, -18)} ${at(-58, -42)} ${at(-62, -82)}C${at(-64, -116)} ${at(-20, -126)} ${at(0, -92)}`,
      `C${at(20, -126)} ${at(64, -116)} ${at(62, -82)}C${at(58, -42)} ${at(10, -18)} ${at(0, 2)}Z`,
    ].join('');
    // The vein follows the stone in the markup, so it lies on top of it. It uses the same turned
    // points and stops at -62, well short of the notch.
    return (
      jewel(sheet, heart, { colour: '#3fc22e', bevel: 18 }) +
      path(`M${at(0, -14)}L${at(0, -62)}`, 'none', { stroke: '#1f7a1c', width: 5, opacity: 0.5 })
    );
  });
  // From back to front: the stem, a dark disc that fills the gaps between the leaves near the
  // middle, the leaves, and a small bright disc over the spot where their feet meet. All of it
  // goes to rimmed as one string, so that the rim follows the whole clover and not each leaf.
  return rimmed(
    sheet,
    path('M130 124C140 176 152 210 190 248', 'none', { stroke: '#237a1c', width: 17 }) +
      path(circle(128, 118, 34), '#237a1c') +
      leaves.join('') +
      path(circle(128, 118, 12), '#c9ff6a'),
    6,
  );
};
/**
 * Here x and y are the middle of the brick in card coordinates, and no defaults of big come into
 * play. The rim belongs to what put places, so it is sized together with the brick.
 */
const wallTile = (x: number, y: number, size: number, side: string) => (s: Sheet) =>
  put(s, (q) => rimmed(q, items.brick(q, { side }), 6), { x, y, size });
/**
 * One picture for two opposite cards: the walls stand still, and the arrows and colours tell
 * whether the zone between them grows or shrinks.
 */
const walls = (outwards: boolean) => {
  // The first colour is for the arrows, the second for the side of the bricks.
  const [colour, side] = outwards ? [GREEN, '#103f7d'] : [RED, '#680e1d'];
  // This is the turn of the right arrow; the left one gets the opposite sign. Outwards the right
  // arrow has 90 and points right, while the left has -90 and points left. Inwards both signs
  // change and the tips face each other.
  const turn = outwards ? 90 : -90;
  // Two bricks stand in each column, and their distance of 338 - 170 = 168 equals their size, so
  // they meet without a gap; change the two together. The columns at 82 and 430 mirror each other
  // around 256, as the arrows at 196 and 316 do.
  return all(
    ...[170, 338].flatMap((y) => [wallTile(82, y, 168, side), wallTile(430, y, 168, side)]),
    arrowTo(196, 254, 136, -turn, colour),
    arrowTo(316, 254, 136, turn, colour),
  );
};
/**
 * Two stars on one centre, the smaller and paler one on top, which reads as a hot core. The points
 * are card coordinates already, so it stands in all without big. In card_bomb_expand it comes
 * first, because the arrows and the bomb have to lie over it.
 */
const burst = (sheet: Sheet) =>
  rimmed(
    sheet,
    path(star(256, 254, 14, 204, 128, 6), sheet.radial(['#fff3a0', '#ff9a1f', '#f2301b'])) +
      path(star(256, 254, 12, 156, 98), sheet.radial(['#ffffff', '#ffe45a'])),
    7,
  );
/**
 * The bar that crosses something out. It is 60 wide and 360 high, upright around 256 254, and its
 * corners are turned by 45 degrees before the outline becomes a stone. Turning the finished stone
 * instead would turn its shading as well. It is drawn in card coordinates and belongs after the
 * thing it crosses out.
 */
const no = (sheet: Sheet) =>
  rimmed(
    sheet,
    jewel(sheet, softPolygon(turned(points('226 74, 286 74, 286 434, 226 434'), 45, 256, 254), 16), {
      colour: RED,
      bevel: 16,
    }),
    6,
  );

/**
 * The key is more than a label: it becomes the name of the JPEG and the seed of the ground, so
 * renaming a card also changes its backdrop. A card without a zoom gets the 1.14 of face; motifs
 * that reach far out set a smaller one to stay within the picture. Building this table draws
 * nothing, as each draw is a function that runs when its picture is made. That is why
 * card_vs_level_back may use backArc, which is declared further down: by then it has its value.
 */
const cards: Record<string, Card> = {
  // Strength
  card_score_x2: {
    colour: '#c23ae8',
    kind: 'rays',
    draw: all(big(gem('octagon', '#ff3d9a'), { size: 350 }), (s) =>
      figures(s, '×2', { size: 190, x: 256, y: 322, rim: 12 }),
    ),
  },
  card_xp_plus: {
    colour: '#1f7cf0',
    kind: 'rays',
    draw: all(big(gem('star5', '#ffd12e'), { size: 356, y: 246 }), (s) =>
      figures(s, '×2', { size: 128, x: 256, y: 316, colour: '#eef6ff', rim: 11 }),
    ),
  },
  card_luck: { colour: '#d8a01c', kind: 'leaves', draw: big(luckyLeaf, { size: 350 }) },
  card_bull: {
    colour: '#f08a1c',
    kind: 'storm',
    zoom: 1.04,
    draw: all(
      arrowTo(92, 366, 112, -90, '#2fb4ff'),
      arrowTo(420, 366, 112, 90, '#2fb4ff'),
      big((s) => emblems.bull(s, { colour: '#7b3fd0', eyes: '#ffe45a' }), { size: 340, y: 246 }),
    ),
  },
  card_skull_shield: { colour: '#2a9fd8', kind: 'rays', draw: guard((s) => skullHead(s), '#1d4fc4', 168) },
  card_oracle: { colour: '#5a2fd0', kind: 'stars', draw: big((s) => emblems.crystalBall(s), { size: 344 }) },
  card_bomb_power: {
    colour: '#d8401c',
    kind: 'flames',
    draw: all(
      big(emblems.fire, { size: 400, y: 226 }),
      big((s) => items.bomb(s, { power: true }), { size: 270, y: 296 }),
    ),
  },
  card_bomb_expand: {
    colour: '#7a2be0',
    kind: 'rays',
    zoom: 1,
    draw: all(
      burst,
      ...[45, 135, 225, 315].map(
        (turn) => (s: Sheet) =>
          arrowTo(
            256 + 168 * Math.sin((turn * Math.PI) / 180),
            254 - 168 * Math.cos((turn * Math.PI) / 180),
            104,
            turn,
            '#35d2ff',
          )(s),
      ),
      big((s) => items.bomb(s), { size: 206 }),
    ),
  },

  // Usefulness
  chest_bronze: { colour: '#b5642c', kind: 'rays', draw: big((s) => items.chest(s, '#b87333')) },
  chest_silver: { colour: '#5f86b8', kind: 'crystals', draw: big((s) => items.chest(s, '#c0c6ce')) },
  chest_gold: { colour: '#d8920c', kind: 'rays', draw: big((s) => items.chest(s, '#ffc800')) },
  chest_jewels: {
    colour: '#a12be0',
    kind: 'crystals',
    draw: big((s) => items.chest(s, '#a855f7', { open: true }), { size: 350 }),
  },
  time_30: {
    colour: '#1c9fb8',
    kind: 'clouds',
    draw: big((s) => emblems.clock(s, { text: '+30' }), { size: 344, y: 246 }),
  },
  time_60: {
    colour: '#7a3ff0',
    kind: 'stars',
    draw: big((s) => emblems.clock(s, { text: '+60' }), { size: 344, y: 246 }),
  },
  card_centinel: { colour: '#2b3fae', kind: 'stars', draw: big(emblems.owl, { size: 344 }) },
  auto_potion: {
    colour: '#e0529a',
    kind: 'clouds',
    zoom: 1,
    draw: all(
      big((s) => emblems.wings(s), { size: 560, y: 236 }),
      big((s) => items.potion(s, { colour: '#d83a8f' }), { size: 290, y: 262 }),
      (s) =>
        rimmed(
          s,
          metal(s, `${circle(256, 92, 74, 21)}${circle(256, 92, 54, 10)}`, {
            colour: '#ffd23a',
            bevel: 6,
            rule: 'evenodd',
          }),
          5,
        ),
    ),
  },
  card_speed: {
    colour: '#35a4ea',
    kind: 'clouds',
    draw: big((s) => emblems.parachute(s, { holds: gem('octagon') }), { size: 350 }),
  },
  card_jackpot_brake: {
    colour: '#2f9a4a',
    kind: 'leaves',
    zoom: 1.06,
    draw: big((s) => emblems.snail(s, { shell: emblems.machine }), { size: 372, y: 250 }),
  },
  card_jackpot_time: {
    colour: '#c92a6a',
    kind: 'rays',
    draw: all(big(emblems.machine, { size: 330, x: 240, y: 246 }), clockAt),
  },
  card_reroll: {
    colour: '#1a9a86',
    kind: 'rays',
    zoom: 1,
    draw: all(
      big((s) => emblems.swap(s, { colours: ['#ffb81c', '#ffb81c'], r: 100, thick: 28 }), { size: 396 }),
      big((s) => emblems.die(s), { size: 204 }),
    ),
  },
  card_extra_choice: {
    colour: '#3b55e0',
    kind: 'stars',
    zoom: 1,
    draw: big((s) => emblems.hand(s, { colours: ['#e0243f', '#2f9bff', '#18ad4c', '#ffb81c'] }), {
      size: 400,
      y: 268,
    }),
  },

  // Protection
  card_ice: { colour: '#2f8fe0', kind: 'snow', draw: big(items.boot) },
  card_lava_delay: {
    colour: '#e0521c',
    kind: 'flames',
    draw: all(
      big((s) => rimmed(s, items.lavaBlock(s), 7), { size: 286, x: 238, y: 240 }),
      clockAt,
    ),
  },
  card_cursed_statue_delay: {
    colour: '#b03a2a',
    kind: 'columns',
    draw: all(
      big((s) => rimmed(s, items.statue(s, { awake: true }), 7), { size: 290, x: 238, y: 240 }),
      clockAt,
    ),
  },
  card_woodencrate: {
    colour: '#2f8f7a',
    kind: 'blocks',
    draw: all(
      big(gem('octagon'), { size: 128, x: 184, y: 130 }),
      big(gem('heart'), { size: 128, x: 328, y: 130 }),
      big(
        (s) =>
          rimmed(
            s,
            items.crate(s) +
              points('0 0 0, 256 0 90, 256 256 180, 0 256 270')
                .map(([x, y, turn]) =>
                  metal(
                    s,
                    softPolygon(
                      turned(
                        [
                          [x, y],
                          [x + 84, y],
                          [x + 66, y + 22],
                          [x + 22, y + 22],
                          [x + 22, y + 66],
                          [x, y + 84],
                        ],
                        turn,
                        x,
                        y,
                      ),
                      3,
                    ),
                    { colour: '#b9c8dc', bevel: 6 },
                  ),
                )
                .join(''),
            6,
          ),
        { size: 250, y: 318 },
      ),
    ),
  },
  card_cursed_statue: {
    colour: '#3f4fc0',
    kind: 'stars',
    draw: all(
      big((s) => rimmed(s, items.statue(s), 7), { size: 300, y: 262 }),
      big(gem('moon', '#ffe9a0'), { size: 150, x: 374, y: 132 }),
    ),
  },
  card_steampunk_gear: {
    colour: '#2f7f9a',
    kind: 'gears',
    draw: all(
      big((s) => items.gear(s), { size: 320, x: 244 }),
      big(emblems.wrench, { size: 330, turn: 42, x: 290, y: 272 }),
    ),
  },
  card_hook: { colour: '#12947e', kind: 'sea', draw: guard((s) => items.hook(s), '#2fbf8f', 160) },

  // Special
  card_board_clear: { colour: '#1fa8c9', kind: 'rays', draw: big(items.boardClear, { size: 320 }) },
  card_potion: {
    colour: '#7a2be0',
    kind: 'crystals',
    draw: big((s) => items.potion(s, { colour: '#c23ae8' }), { size: 346 }),
  },
  card_earthquake: { colour: '#6b4a9a', kind: 'storm', draw: big(items.earthquake, { size: 330, turn: -5 }) },
  card_blackhole: {
    colour: '#3a1f9a',
    kind: 'stars',
    zoom: 1,
    draw: all(
      big(emblems.hole, { size: 250 }),
      ...[45, 135, 225, 315].map((turn) =>
        arrowTo(
          256 + 168 * Math.sin((turn * Math.PI) / 180),
          254 - 168 * Math.cos((turn * Math.PI) / 180),
          92,
          turn + 180,
          '#ffc21f',
        ),
      ),
    ),
  },
  card_secret_goggles: {
    colour: '#2f9a5a',
    kind: 'leaves',
    zoom: 1,
    draw: big(items.goggles, { size: 390 }),
  },
  card_secret_hint: {
    colour: '#7d2fd8',
    kind: 'stars',
    draw: all(
      big((s) => rimmed(s, items.mystery(s), 6), { size: 252, x: 222, y: 226, turn: -7 }),
      big((s) => emblems.key(s), { size: 262, x: 318, y: 306 }),
    ),
  },
  card_unlock_classic: {
    colour: '#d82a8a',
    kind: 'blocks',
    draw: all(
      big(emblems.joystick, { size: 326, y: 266 }),
      big(emblems.pixelHeart, { size: 104, x: 108, y: 130 }),
      big(emblems.pixelHeart, { size: 84, x: 410, y: 112 }),
    ),
  },

  // Deathmatch
  card_dm_health: {
    colour: '#c01a4a',
    kind: 'rays',
    zoom: 1,
    draw: all(
      big((s) => emblems.wings(s, { colour: '#ffe9a8', accent: '#f2a21c' }), { size: 580, y: 230 }),
      big(gem('heart', '#ff2d4e'), { size: 300 }),
      (s) =>
        rimmed(
          s,
          jewel(
            s,
            softPolygon(
              points(
                '236 190, 276 190, 276 232, 318 232, 318 272, 276 272, 276 314, 236 314, 236 272, 194 272, 194 232, 236 232',
              ),
              6,
            ),
            { colour: '#f4f6ff', bevel: 12 },
          ),
          4,
        ),
    ),
  },
  card_dm_spiked_flail: { colour: '#4a5f8f', kind: 'storm', draw: big(emblems.flail, { size: 356 }) },

  // Against others
  card_vs_piece_rain: {
    colour: '#2f62d0',
    kind: 'storm',
    zoom: 1.1,
    draw: all(
      ...(
        [
          ['heart', 116, 292, 108],
          ['clover', 208, 366, 108],
          ['star5', 300, 284, 112],
          ['octagon', 394, 356, 104],
        ] satisfies [string, number, number, number][]
      ).map(([id, x, y, size]) => big(gem(String(id)), { x: Number(x), y: Number(y), size: Number(size) })),
      (s) =>
        rimmed(
          s,
          jewel(
            s,
            smooth(
              points(
                '90 190, 80 144, 126 112, 164 118, 196 70, 262 60, 312 100, 356 92, 404 118, 432 160, 416 204, 350 216, 170 216',
              ),
            ),
            { colour: '#8fa4d8', bevel: 34, shine: 0.5 },
          ),
          7,
        ),
    ),
  },
  card_vs_wallup: {
    colour: '#c0482a',
    kind: 'rays',
    zoom: 1,
    draw: all(
      ...[120, 256, 392].map((x) => wallTile(x, 366, 138, '#702313')),
      ...[120, 256, 392].map((x, i) => arrowTo(x, i === 1 ? 196 : 232, i === 1 ? 196 : 138, 0, '#ffc21f')),
    ),
  },
  card_vs_invasion: {
    colour: '#a11f5a',
    kind: 'rings',
    draw: all(
      big((s) => items.portal(s), { size: 356 }),
      big(pieceIn('knight', 'red'), { size: 292, y: 266 }),
    ),
  },
  card_vs_fallspeed: {
    colour: '#3a2fb0',
    kind: 'storm',
    draw: all(
      big(emblems.fire, { size: 390, y: 226 }),
      big(gem('rhombus', '#2fb4ff'), { size: 190, y: 322 }),
    ),
  },
  card_vs_reverse: {
    colour: '#6a35c9',
    kind: 'rings',
    draw: all(arrowTo(256, 178, 300, 90, '#2f9bff'), arrowTo(256, 330, 300, -90, '#ff3d55')),
  },
  card_vs_timespeed: {
    colour: '#d0301c',
    kind: 'flames',
    draw: all(
      big(emblems.fire, { size: 420, y: 218 }),
      big((s) => emblems.clock(s), { size: 256, y: 290 }),
    ),
  },
  card_vs_hidenext: {
    colour: '#5a6488',
    kind: 'rays',
    zoom: 1.06,
    draw: all(
      big((s) => emblems.eye(s, { colour: '#8f5af0' }), { size: 372 }),
      no,
    ),
  },
  card_vs_shrinkzone: { colour: '#e0a01c', kind: 'rays', zoom: 1, draw: walls(false) },
  card_vs_expandzone: { colour: '#1f8f6a', kind: 'rays', zoom: 1, draw: walls(true) },
  card_vs_mess: {
    colour: '#c22f9a',
    kind: 'rings',
    draw: all(
      ...(
        [
          ['square', 150, 160, 116, -24],
          ['clover', 372, 150, 118, 20],
          ['drop', 136, 330, 112, 34],
          ['crown', 380, 342, 122, -18],
          ['star8', 256, 108, 108, 10],
          ['heart', 258, 392, 108, -14],
          ['octagon', 256, 252, 156, 12],
        ] satisfies [string, number, number, number, number][]
      ).map(([id, x, y, size, turn]) =>
        big(gem(String(id)), { x: Number(x), y: Number(y), size: Number(size), turn: Number(turn) }),
      ),
    ),
  },
  card_vs_board_flip: {
    colour: '#2f7fd0',
    kind: 'storm',
    zoom: 1,
    draw: all(
      big((s) => emblems.swap(s, { colours: ['#ffb81c', '#ffb81c'], r: 104, thick: 24 }), { size: 400 }),
      big(
        (s) => emblems.board(s, { ids: ['heart', 'star8', 'clover', 'crown', 'drop', 'octagon', 'star5'] }),
        { size: 232, turn: 168 },
      ),
    ),
  },
  card_vs_level_back: {
    colour: '#2f9a8a',
    kind: 'rays',
    zoom: 1.14,
    draw: all(
      (s) => group(rimmed(s, jewel(s, backArc, { colour: '#ff9a1f', bevel: 22 }), 7), { x: -4, y: 24 }),
      big((s) => emblems.flag(s), { size: 184, x: 272, y: 288 }),
    ),
  },
  card_vs_random_teleport: {
    colour: '#2f3fb8',
    kind: 'stars',
    draw: all(
      big((s) => items.portal(s, { colour: '#2f8fff' }), { size: 362 }),
      big((s) => emblems.die(s, { colour: '#ff8a1f' }), { size: 176, turn: 14 }),
    ),
  },
  card_vs_hallucinations: { colour: '#2fb07a', kind: 'rings', draw: big(emblems.mushroom, { size: 346 }) },
  card_vs_steal_xp: { colour: '#2a5fd0', kind: 'stars', draw: steal(gem('star5', '#ffd12e')) },
  card_vs_steal_item: {
    colour: '#3f9a3a',
    kind: 'blocks',
    draw: steal((s) => items.potion(s, { colour: '#d83ad0' })),
  },
  card_vs_steal_card: {
    colour: '#8a35d0',
    kind: 'blocks',
    draw: steal((s) => emblems.card(s, { colour: '#f0463c', sign: gem('crown') })),
  },
  card_vs_steal_score_5000: { colour: '#1a7f9a', kind: 'rays', draw: steal(items.goldbag) },
  card_vs_steal_combo_5: {
    colour: '#c0322a',
    kind: 'rays',
    draw: steal((s) => figures(s, '×5', { size: 168, rim: 9 })),
  },
  card_vs_board_exchange: {
    colour: '#7a3fd8',
    kind: 'rings',
    zoom: 1.08,
    draw: exchange(
      (s) => emblems.board(s),
      (s) => emblems.board(s, { colour: '#e8323f', ids: ['moon', 'square', 'doughnut'] }),
    ),
  },
  card_vs_object_exchange: {
    colour: '#2a8fb0',
    kind: 'rings',
    zoom: 1.08,
    draw: exchange(emblems.backpack, (s) => items.chest(s, '#ffc800')),
  },
  card_vs_card_exchange: {
    colour: '#c0367a',
    kind: 'rings',
    zoom: 1.08,
    draw: exchange(
      (s) => emblems.card(s, { colour: '#2f7ff0', sign: gem('star8', '#8fe0ff') }),
      (s) => emblems.card(s, { colour: '#f0463c', sign: gem('heart', '#ffd23a') }),
    ),
  },
  card_vs_parasite_swarm: {
    colour: '#4f9a2a',
    kind: 'rings',
    draw: all(
      big((s) => parasite(s, PLAIN), { size: 200, x: 136, y: 184, turn: -14 }),
      big((s) => parasite(s, PLAIN), { size: 200, x: 378, y: 176, turn: 14 }),
      big((s) => parasite(s, { ...PLAIN, drinking: true }), { size: 276, y: 300 }),
    ),
  },
  card_vs_parasite_boost: {
    colour: '#e0701c',
    kind: 'flames',
    draw: big((s) => parasite(s, { ...BOOSTED, drinking: true }), { size: 364 }),
  },
  card_vs_parasite_guard: {
    colour: '#2a8fd8',
    kind: 'rays',
    draw: guard((s) => parasite(s, PLAIN), '#2fb84a', 174),
  },
  card_vs_stealguard: {
    colour: '#5a46c9',
    kind: 'columns',
    draw: big((s) => emblems.padlock(s), { size: 340 }),
  },
  card_vs_reveal_cards: {
    colour: '#d0433a',
    kind: 'rays',
    zoom: 1.06,
    draw: big(
      (s) =>
        emblems.magnifier(s, { shows: (q) => emblems.card(q, { colour: '#8a3ff0', sign: gem('crown') }) }),
      { size: 376, x: 272, y: 268 },
    ),
  },
  card_vs_reveal_objects: {
    colour: '#2f9a5f',
    kind: 'rays',
    zoom: 1.06,
    draw: big((s) => emblems.magnifier(s, { shows: emblems.backpack }), { size: 376, x: 272, y: 268 }),
  },
  card_vs_magic_mirror: {
    colour: '#8a2fc9',
    kind: 'stars',
    zoom: 1.04,
    draw: all(
      big(emblems.mirror, { size: 352, turn: -10, x: 236 }),
      big((s) => emblems.bolt(s), { size: 196, x: 384, y: 176, turn: 24 }),
    ),
  },
};

/** A broad arrow that runs back around its middle. */
const backArc = 'M380 330A146 146 0 1 0 170 144L138 112L118 232L238 214L206 180A96 96 0 1 1 338 302Z';

/** Their worlds' light. */
const WORLDS: Record<string, [string, string]> = {
  minotaur: ['#2f8f4a', 'leaves'],
  ent: ['#c9a01f', 'leaves'],
  anubis: ['#e0902a', 'sands'],
  yeti: ['#2f86d8', 'snow'],
  kraken: ['#1278c0', 'sea'],
  phoenix: ['#7a1f5a', 'flames'],
  medusa: ['#a87a2f', 'columns'],
  golem: ['#c26a24', 'gears'],
  leviathan: ['#6a2fc9', 'stars'],
  ziraroz: ['#c01f1a', 'flames'],
};

/**
 * Turns a name into a number from 0 to 9972 that is the same on every run, so a picture made again
 * gets the same ground. "ent" goes from 7 to 318, then 9968, then 309124 % 9973 = 9934. The
 * remainder is taken at each letter, which keeps the sum small however long the name is. An empty
 * name gives 7.
 */
const nameSeed = (name: string) =>
  [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7);

/**
 * Builds one finished card. The motif is drawn first, but its markup joins the sheet further down,
 * between the ground and the foot; what decides the layers is the order inside sheet.add, not the
 * order of the calls.
 */
function face(name: string, { colour, kind, draw, zoom = 1.14 }: Card) {
  // Each picture gets a sheet of its own. The gradients and filters made on the way belong to it,
  // so everything below must use this one and no other.
  const sheet = createSheet(CARD.width, CARD.height);
  // Scaling runs from the origin and would push the motif down and to the right. Moving it by
  // FOCUS * (1 - zoom) cancels this: the focus stays where it is and the rest grows around it, so
  // a point 100 above it ends up 114 above it at 1.14. The extra 6 lowers every motif a little,
  // also at zoom 1. The draw function gets the zoom as oversample because it cannot see the
  // scaling that is applied to its result afterwards.
  const motif = group(draw({ ...sheet, oversample: zoom }), {
    x: FOCUS.x * (1 - zoom),
    y: FOCUS.y * (1 - zoom) + 6,
    scale: zoom,
  });
  // From back to front: the ground, two sparkles, what the motif stands on, the motif with its
  // shadow, and the foot, which comes last so that it also covers a motif that hangs low. The
  // sparkles keep their corners at any zoom, but the standing place must follow the motif: at zoom
  // 1 it is 150 wide at y 432, at 1.14 it is 171 wide at y 455.8. The drop shadow goes around the
  // scaled group, so its distance and softness do not grow with the zoom.
  sheet.add(
    ground(sheet, { colour, kind, seed: nameSeed(name) }),
    sparkle(96, 92, 17, '#ffffff', 0.9) + sparkle(424, 404, 13, '#ffffff', 0.8),
    standing(sheet, { width: 150 * zoom, y: 262 + 170 * zoom }),
    group(motif, { filter: dropShadow(sheet, { distance: 12, soft: 9, opacity: 0.55, margin: 0.1 }) }),
    foot(sheet, colour),
  );
  return sheet.toString();
}

/**
 * Both pictures of a creature come through here, so its size and place are the same on the open
 * card and on the dark one. The name is looked up when the picture is drawn, and it must be a key
 * of creatures.
 */
const creature = (name: string) => (sheet: Sheet) =>
  put(sheet, creatures[name], { x: 256, y: 258, size: 404 });

/** Someone stands there in the dark: nothing but the rim of light around him. */
function mystery(name: string) {
  // Every creature needs an entry in WORLDS. The type accepts any string, so a missing one shows
  // up as an error when the picture is drawn and not when the code is compiled.
  const [colour, kind] = WORLDS[name];
  const sheet = createSheet(CARD.width, CARD.height);
  // Ground and foot share this one colour, so that the lower edge blends into the backdrop. The
  // glow further down starts from the world's own colour instead, which lets it stand out against
  // the night.
  const night = shade(colour, -0.16, 0.5);
  // Two layers are made from the creature. For the rim its outline is blurred, moved by 5 to the
  // right and down and cut out of the sharp outline; what remains is a thin edge on the upper
  // left, filled with pale violet. For the body each colour becomes a weak, equal mix of red,
  // green and blue, so hues vanish and a trace of light and dark remains: white turns into 0.23
  // 0.192 0.35, black into 0.02 0.012 0.05. The rim is merged last and lies on top. The steps find
  // each other by their result names.
  const silhouette = sheet.filter(
    `<feGaussianBlur in="SourceAlpha" stdDeviation="5" result="soft"/><feOffset in="soft" dx="5" dy="5" result="off"/><feComposite in="SourceAlpha" in2="off" operator="out" result="edge"/><feFlood flood-color="#d8c9ff" flood-opacity="0.85"/><feComposite in2="edge" operator="in" result="rim"/><feColorMatrix in="SourceGraphic" values="0.07 0.07 0.07 0 0.02  0.06 0.06 0.06 0 0.012  0.1 0.1 0.1 0 0.05  0 0 0 1 0" result="dark"/><feMerge><feMergeNode in="dark"/><feMergeNode in="rim"/></feMerge>`,
    { margin: 0.05 },
  );
  // The filters are nested because the glow has to surround the finished silhouette; an element
  // takes them from the inside out. The seed comes from the same bare name as on the open card.
  // There are no sparkles and no standing place here, which would give the dark figure away.
  sheet.add(
    ground(sheet, { colour: night, kind, seed: nameSeed(name), dim: 0.4 }),
    group(group(creature(name)(sheet), { filter: silhouette }), {
      filter: glow(sheet, shade(colour, 0.1), 13, { strength: 0.5, margin: 0.1 }),
    }),
    foot(sheet, night),
  );
  return sheet.toString();
}

/**
 * Size and quality are plain values, but svg stays a function: listing all pictures costs nothing,
 * and one is drawn when somebody calls it.
 */
const picture = (svg: Draw) => ({ ...CARD, quality: 88, svg });

/**
 * The output path is the key. A plain card keeps its own key, so time_30 becomes
 * cards/time_30.jpg, while a creature gets the prefix and two pictures: ent gives
 * cards/card_ent.jpg and cards/card_ent_mystery.jpg. Creatures come last, and with equal paths the
 * later entry wins, so no key in the table above should be card_ followed by a creature's name.
 * Their zoom is 1 because creature has already given them their full size.
 */
export const pictures = Object.fromEntries([
  ...Object.entries(cards).map(([name, card]) => [`cards/${name}.jpg`, picture(() => face(name, card))]),
  ...Object.keys(creatures).flatMap((name) => [
    [
      `cards/card_${name}.jpg`,
      picture(() =>
        face(name, { colour: WORLDS[name][0], kind: WORLDS[name][1], draw: creature(name), zoom: 1 }),
      ),
    ],
    [`cards/card_${name}_mystery.jpg`, picture(() => mystery(name))],
  ]),
]);
