/** The achievements as medals: a setting for each kind of play, in colour once they are earned and grey before. */
import { shade, tones } from '../kit/colour';
import { creatures } from '../kit/creatures';
import { EDGE, emblems, figures, rimmed } from '../kit/emblems';
import { items, skullHead } from '../kit/items';
import { innerShadow, outline } from '../kit/light';
import { METALS, metal } from '../kit/materials';
import { rays, rivet } from '../kit/motifs';
import { type PieceColour, type PieceKind, piece } from '../kit/pieces';
import { put } from '../kit/place';
import { circle, corners, roundRect, softPolygon, starCorners } from '../kit/shapes';
import { createSheet, type Draw, group, path, type Sheet } from '../kit/svg';
import { symbol } from '../kit/symbols';

const SIZE = 256;
/**
 * The middle of the sheet, written out as half of SIZE; the settings and the places in the medals
 * below are reckoned from it.
 */
const C = 128;

/**
 * The setting has to be a key of SETTINGS. It is typed as a plain string, so the compiler accepts
 * a misspelt one, and picture then throws when it takes the missing entry apart.
 */
export type Medal = [setting: string, colour: string, draw: Draw, options?: { badge?: Draw; size?: number }];

/** Outlines of a size; the field lies 22 pixels within. */
const SETTINGS: Record<string, { metal: string; d: (r: number) => string }> = {
  round: { metal: METALS.gold, d: (r) => circle(C, C, r) },
  campaign: { metal: METALS.gold, d: (r) => softPolygon(corners(C, C, 8, r * 1.06, -67.5), 12) },
  legend: { metal: '#f0c04a', d: (r) => softPolygon(starCorners(C, C, 12, r * 1.05, r * 0.93), 7) },
  versus: {
    metal: '#e0435a',
    // The shield is drawn for a radius of 120 and scaled about the middle for others, so that rim
    // and field keep the same shape.
    d: (r) => {
      const k = r / 120;
      // Scales a point's distance from the middle. For the field, r = 98 gives k = 0.817, and the
      // upper tip at 128 4 moves to 128.0 26.7.
      const at = (x: number, y: number) => `${(C + (x - C) * k).toFixed(1)} ${(C + (y - C) * k).toFixed(1)}`;
      // Four curves run clockwise: upper tip, right shoulder, lower tip, left shoulder. The left
      // half mirrors the right one, x becoming 256 - x (238 and 18, 250 and 6), so a point moved
      // on one side needs its partner moved too.
      return `M${at(128, 4)}C${at(160, 22)} ${at(204, 28)} ${at(238, 26)}C${at(250, 130)} ${at(214, 206)} ${at(128, 252)}C${at(42, 206)} ${at(6, 130)} ${at(18, 26)}C${at(52, 28)} ${at(96, 22)} ${at(128, 4)}Z`;
    },
  },
  coop: { metal: '#4aa3f2', d: (r) => softPolygon(corners(C, C, 6, r * 1.06, -90), 20) },
  survival: { metal: '#9aa7ba', d: (r) => softPolygon(corners(C, C + r * 0.02, 4, r * 1.2, -90), 46) },
  community: { metal: '#3fc28a', d: (r) => circle(C, C, r) },
  classic: { metal: '#c26bff', d: (r) => roundRect(C - r * 0.94, C - r * 0.94, r * 1.88, r * 1.88, 20) },
};

/**
 * Returns a draw instead of markup, because the table of medals is built before there is a sheet
 * to draw on. The two helpers below do the same.
 */
const gem = (id: string, colour?: string) => (s: Sheet) => rimmed(s, symbol(s, id, colour), 7);
/**
 * Scaled by 0.66, a width of 256 becomes about 169; the shift of 43 is close to half of the 87
 * that are left, which keeps the piece in the middle.
 */
const pieceIn = (kind: PieceKind, colour: PieceColour) => (s: Sheet) =>
  group(piece(s, kind, colour, { rim: 8 }), { x: 43, scale: 0.66 });
/**
 * The size has to fall as the text grows, or the figures run out of the field: the medals use 132
 * for 1M, 88 for 100K and 68 for 10000.
 */
const number =
  (text: string, colour: string, size = 118) =>
  (s: Sheet) =>
    figures(s, text, { size, colour, rim: 9 });
/**
 * Takes a list of any length, in spite of its name; several medals pass two. Places and sizes are
 * those of a 256 drawing, which picture then shrinks as a whole. Later entries lie over earlier
 * ones, so a number stands after the sign that it overlaps.
 */
const three =
  (...list: [Draw, number, number, number][]) =>
  (s: Sheet) =>
    list.map(([draw, x, y, size]) => put(s, draw, { x, y, size })).join('');

/** Signs of the eight worlds and the light of each. */
const WORLDS: [string, Draw][] = [
  ['#2f9a4a', emblems.oak],
  ['#d8862a', emblems.pyramid],
  ['#2a86d8', (s) => emblems.snowflake(s)],
  ['#0f9aa8', emblems.shell],
  ['#b8322a', emblems.volcano],
  ['#5f8a3a', emblems.temple],
  ['#7a4a9a', emblems.cogs],
  ['#2f2fa8', (s) => emblems.planet(s)],
];

/**
 * The name serves twice: as it stands in the medal's id, and in lower case as the key into
 * creatures. A new legend therefore needs a creature of the same name. The colour is that of the
 * field.
 */
const LEGENDS = {
  MINOTAUR: '#2f8f4a',
  ENT: '#c99a1f',
  ANUBIS: '#d8762a',
  YETI: '#2f86d8',
  KRAKEN: '#1278c0',
  PHOENIX: '#6a1f7a',
  MEDUSA: '#b0682f',
  GOLEM: '#c26a24',
  LEVIATHAN: '#7a2fc9',
  ZIRAROZ: '#c01f1a',
};

/**
 * Numbers the medals by their place in WORLDS, from 1: worlds('WORLD_', 'campaign') starts with
 * WORLD_1, the oak on green. Reordering WORLDS would thus move the pictures of three families of
 * medals to other ids. Without a badge the option is undefined, and picture leaves it out.
 */
const worlds = (id: string, setting: string, badge?: Draw) =>
  Object.fromEntries(
    WORLDS.map(([colour, draw], i) => [`${id}${i + 1}`, [setting, colour, draw, { badge }] as Medal]),
  );

/**
 * The key becomes the start of two file names. Spread groups share this one object, so an id that
 * occurs twice would keep just its later medal.
 */
const MEDALS: Record<string, Medal> = {
  TRIPLE_MATCH: [
    'round',
    '#7a35d8',
    three([gem('heart'), 82, 98, 108], [gem('heart'), 174, 98, 108], [gem('heart'), C, 172, 108]),
  ],
  BOMB_BLAST: ['round', '#e0701c', (s) => items.bomb(s)],
  HOURGLASS: ['round', '#2f7fd0', (s) => items.hourglass(s, '#ffc800')],
  USE_POTION: ['round', '#2f9a6a', (s) => items.potion(s, { colour: '#d83ad0' })],
  USE_EARTHQUAKE: ['round', '#5a4a9a', items.earthquake, { size: 138 }],
  SKULL_POTION: [
    'round',
    '#4f9a2a',
    three(
      [(s: Sheet) => items.potion(s, { colour: '#7fd02a' }), C, C, 256],
      [(s: Sheet) => rimmed(s, skullHead(s), 7), C, 166, 118],
    ),
  ],
  SECRET_MATCH: ['round', '#3a2fa8', (s) => emblems.key(s)],
  SCORE_100K: ['round', '#a8562a', number('100K', '#e0935a', 88), { size: 176 }],
  SCORE_500K: ['round', '#4a6a9a', number('500K', '#dfe8f4', 88), { size: 176 }],
  SCORE_1M: ['round', '#c0203f', number('1M', '#ffc21f', 132), { size: 176 }],
  GAMES_1000: [
    'round',
    '#1f8f9a',
    three([gem('pacman'), C, 92, 150], [number('1000', '#dfe8f4', 76), C, 186, 256]),
    { size: 176 },
  ],
  GAMES_10000: [
    'round',
    '#8a2fc0',
    three([gem('crown'), C, 92, 160], [number('10000', '#ffc21f', 68), C, 186, 256]),
    { size: 176 },
  ],

  FIRST_LEVEL: ['campaign', '#2f86e0', (s) => emblems.flag(s)],
  ...worlds('WORLD_', 'campaign'),
  ...Object.fromEntries(
    Object.entries(LEGENDS).map(([name, colour]) => [
      `LEGENDARY_${name}`,
      ['legend', colour, creatures[name.toLowerCase()], { size: 172 }] as Medal,
    ]),
  ),
  LEGENDARY_HUNTER: ['legend', '#c0203f', (s) => emblems.trophy(s, { gem: '#22cfe1' })],

  VERSUS_ELO_500: ['versus', '#3f6fb8', pieceIn('pawn', 'crystal')],
  VERSUS_ELO_1000: ['versus', '#2f9a6a', pieceIn('bishop', 'orange')],
  VERSUS_ELO_2000: ['versus', '#7a2fc0', pieceIn('queen', 'pink')],
  VERSUS_ELO_3000: ['versus', '#a81f3f', pieceIn('king', 'yellow')],
  ...worlds('VERSUS_WORLD_', 'versus', emblems.swords),

  COOP_FIRST_GAME: ['coop', '#8a3fd8', emblems.together],
  ...worlds('COOP_WORLD_', 'coop', emblems.together),

  SURVIVAL_LEVEL_15: [
    'survival',
    '#a8562a',
    three(
      [(s: Sheet) => rimmed(s, skullHead(s), 7), C, 96, 190],
      [number('15', '#e0935a', 112), C, 198, 256],
    ),
  ],
  SURVIVAL_LEVEL_30: [
    'survival',
    '#3a5f9a',
    three(
      [(s: Sheet) => rimmed(s, skullHead(s, { eyes: '#35d2ff' }), 7), C, 96, 190],
      [number('30', '#dfe8f4', 112), C, 198, 256],
    ),
  ],
  SURVIVAL_LEVEL_50: [
    'survival',
    '#8f1430',
    three(
      [(s: Sheet) => rimmed(s, skullHead(s, { eyes: '#ff3b1f' }), 7), C, 96, 190],
      [number('50', '#ffc21f', 112), C, 198, 256],
    ),
  ],

  ONLINE_WORLD: ['community', '#5a35c9', emblems.globe],
  WORLD_CREATOR: ['community', '#d0622a', emblems.levelEditor],
  WORLD_ARCHITECT: ['community', '#2f6fd0', emblems.campaignEditor],

  CLASSIC_PORTAL_1: [
    'classic',
    '#2f3fb8',
    (s) =>
      rimmed(
        s,
        metal(s, circle(C, C, 108), { colour: '#f2b21c', bevel: 12 }) +
          path(circle(C, C, 82), '#b0640c', { filter: innerShadow(s, { distance: 4, soft: 3 }) }) +
          metal(s, roundRect(112, 68, 32, 120, 8), { colour: '#ffe45a', bevel: 8 }),
        6,
      ),
  ],
  CLASSIC_PORTAL_2: [
    'classic',
    '#1f8f8a',
    (s) =>
      emblems.board(s, { colour: '#e8323f', ids: ['heart', 'ghost', 'clover', 'pacman', 'drop', 'octagon'] }),
  ],
  CLASSIC_PORTAL_3: ['classic', '#3a1f7a', emblems.pixelHeart],
  CLASSIC_PORTAL_4: ['classic', '#a81f5f', (s) => emblems.trophy(s)],
  RETRO_NOSTALGIC: ['classic', '#c9861f', emblems.joystick],
};

/**
 * The empty object stands in for missing options, so a medal of three parts works and gets the
 * size of 156.
 */
function picture([setting, colour, draw, { badge, size = 156 } = {}]: Medal, earned: boolean) {
  const sheet = createSheet(SIZE, SIZE);
  // The setting's metal is renamed, because the function metal is needed below.
  const { metal: rim, d } = SETTINGS[setting];
  const t = tones(colour);
  // Kept as one path, since the fill and the clip of the rays must have the same edge.
  const field = d(98);
  // Rivets suit the two settings with a circular rim. Their radius of 109 is near the middle of
  // the band from 98 to 119, and the start at -67.5 degrees puts a pair on either side of the top
  // instead of one on it.
  const studs =
    setting === 'round' || setting === 'community'
      ? corners(C, C, 8, 109, -67.5)
          .map(([x, y]) => rivet(sheet, x, y, 4.5, shade(rim, 0.08)))
          .join('')
      : '';
  // Built from back to front: rim, studs, field, rays, figure, badge. The rays reach 130 from
  // their centre and would run over the rim without the clip. On the shield, which narrows below,
  // the figure sits 6 higher. A badge makes the figure smaller, 156 becoming 143.5, to give it
  // room in the lower right corner.
  const medal =
    metal(sheet, d(119), { colour: rim, bevel: 9, height: 0.9, angle: 66 }) +
    studs +
    path(field, sheet.radial([t.glow, t.light, colour, t.deep], { cy: 0.44, r: 0.66 }), {
      filter: innerShadow(sheet, { distance: 5, soft: 5, opacity: 0.7 }),
    }) +
    group(rays(sheet, C, 120, 130, t.glow, { count: 12, opacity: 0.45 }), { clip: sheet.clip(field) }) +
    put(sheet, draw, { x: C, y: setting === 'versus' ? 122 : C, size: badge ? size * 0.92 : size }) +
    (badge ? put(sheet, badge, { x: 204, y: 204, size: 88 }) : '');
  // Grey, and darker, but with all its light: whoever looks closely sees what there is to earn.
  const grey =
    '<feColorMatrix values="0.17 0.42 0.09 0 0.03  0.17 0.42 0.1 0 0.035  0.18 0.44 0.11 0 0.06  0 0 0 1 0"/>';
  // The outline goes round the finished medal as one shape, so it doesn't run between its parts.
  const rimmedMedal = group(medal, { filter: outline(sheet, 4, EDGE) });
  // The grey goes on an outer group, so it also reaches the outline. With its added constants it
  // turns white into 0.71, 0.725 and 0.79, a slightly blue grey, and lifts black to 0.03, 0.035
  // and 0.06. The matrix's last row leaves the transparency as it is.
  sheet.add(earned ? rimmedMedal : group(rimmedMedal, { filter: sheet.filter(grey, { margin: 0.02 }) }));
  return sheet.toString();
}

/**
 * Both files of a medal come from the same entry and differ by the flag alone. Drawing waits until
 * svg is called.
 */
export const pictures = Object.fromEntries(
  Object.entries(MEDALS).flatMap(([id, medal]) => [
    [`achievements/${id}_unlocked.png`, { width: SIZE, height: SIZE, svg: () => picture(medal, true) }],
    [`achievements/${id}_locked.png`, { width: SIZE, height: SIZE, svg: () => picture(medal, false) }],
  ]),
);
