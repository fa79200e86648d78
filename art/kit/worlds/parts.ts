/** The pictures of a world that are panels: the game's columns, the banner of a won level, the end of a lost game. */
import { fade, mix, shade, tones } from '../colour';
import { lettering } from '../lettering';
import { metal } from '../materials';
import { gemstone, leaf, rays, sparkle } from '../motifs';
import type { Point } from '../place';
import { circle, crack, polygon, ring, roundRect } from '../shapes';
import { createSheet, group, path, type Sheet } from '../svg';
import { blockLetters } from '../title';
import { type Lettering, letterFace } from './logo';
import { nameplate, panel, type World } from './panels';
import type { TextPlaces } from './text-places';

/** The left column, drawn at twice its size. */
export const HUD_PANELS = {
  score: [500, 400],
  level: [500, 432],
  next: [500, 392],
  time: [500, 420],
  exp: [500, 380],
};

/**
 * A rim whose field has its middle where the text is: where that lies low, the upper beam grows and leaves room for
 * the world's sign, but never so far that it touches the heading.
 * @returns above and below
 */
function beamsFor(shift: number): Point {
  const [top, bottom, least, most] = [36, 34, 22, 54];
  // The lower beam gives way first, down to 22 at the least, so that the upper one has to grow
  // less.
  const low = Math.max(least, bottom - 2 * shift);
  // The two beams keep a difference of 2 + 4 * shift, which moves the field's middle by 2 * shift,
  // since the sheet has twice the size that shift is measured in. With shift 3, low is 28 and high
  // is 36 + 12 - 6 = 42, so 14 apart.
  const high = top + 4 * shift - (bottom - low);
  // When the text lies high, the upper beam stops at 22 and the lower one takes the rest: shift -8
  // gives [22, 52], still 30 apart. The cap of 54 gives up the exact middle instead: shift 10 asks
  // for 64 above and gets [54, 22].
  return high < least ? [least, bottom - 4 * shift - (top - least)] : [Math.min(most, high), low];
}

/**
 * Draws one panel of the column as SVG text. The shift of its text goes through beamsFor, so
 * moving the text in TextPlaces also changes the thickness of the beams.
 */
export function hudPanel(world: World, name: keyof typeof HUD_PANELS, { hud }: TextPlaces) {
  const [width, height] = HUD_PANELS[name];
  const sheet = createSheet(width, height);
  // The seed comes from the place in HUD_PANELS: 1, 6, 11, 16, 21. Odd and even take turns, so
  // neighbouring panels get opposite pairs of corners. Reordering the entries or adding one in
  // between gives the panels after it another look.
  const seed = Object.keys(HUD_PANELS).indexOf(name) * 5 + 1;
  const [above, below] = beamsFor(hud[name]);
  sheet.add(
    panel(
      sheet,
      world,
      { x: 12, y: 26, w: width - 24, h: height - 42 },
      { rim: [above, 26, below, 26], seed, corners: seed % 2 ? [0, 3] : [1, 2], emblem: 100 },
    ),
  );
  return sheet.toString();
}

/**
 * The places in TextPlaces are in half units of this sheet, hence the doubling throughout. The
 * frame is derived from the text, so the beams follow when the title or the list moves.
 */
export function missionPanel(world: World, { title, list: [top, bottom] }: TextPlaces) {
  const sheet = createSheet(800, 1280);
  // The plate is 88 high and starts 44 above the title, which puts the title on its middle line.
  const plate = { y: title * 2 - 44, h: 88 };
  // The frame runs from y 40 to 1262. The upper beam therefore ends 16 above the plate, and the
  // lower one starts 8 below the end of the list: a list that ends at 560 leaves 1262 - 1120 - 8 =
  // 134 for it.
  const beam = { top: plate.y - 56, bottom: 1262 - bottom * 2 - 8 };
  sheet.add(
    panel(
      sheet,
      world,
      { x: 22, y: 40, w: 756, h: 1222 },
      {
        rim: [beam.top, 44, beam.bottom, 44],
        r: (world.round ?? 22) * 1.5,
        corner: 1.05,
        emblem: 112,
        trim: 9,
        seed: 3,
      },
    ),
    nameplate(sheet, world, { x: 104, w: 592, ...plate }),
    path(`M84 ${top * 2 - 6}H716`, 'none', { stroke: fade(world.accent, 0.4), width: 2 }),
    footPiece(sheet, world, { x: 400, y: 1262 - beam.bottom / 2 }, beam.bottom),
  );
  return sheet.toString();
}

/** The world's sign between two flourishes, on the broad lower beam of a tall panel. */
function footPiece(sheet: Sheet, world: World, { x, y }: { x: number; y: number }, height: number) {
  // A beam lower than 90 has no room for the ornament; the empty string adds nothing to the sheet.
  if (height < 90) return '';
  const t = tones(world.trim);
  const taper = 'M104 -7L262 0L104 7Z';
  // The studs shrink outwards along the taper, from 15 to 12 to 9 in half their height. They are
  // drawn for the right side and mirrored below.
  const studs = [118, 152, 184].map((at, i) =>
    path(
      polygon([
        [at, -15 + i * 3],
        [at + 13 - i * 2, 0],
        [at, 15 - i * 3],
        [at - 13 + i * 2, 0],
      ]),
      sheet.linear([t.pale, world.trim, t.dark]),
      { stroke: world.edge, width: 4 },
    ),
  );
  // The taper is drawn twice: the plain copy covers the inner half of the dark stroke, so the thin
  // tip keeps its colour.
  const flourish = [-1, 1].map((side) =>
    group(
      path(taper, world.trim, { stroke: world.edge, width: 6 }) + path(taper, world.trim) + studs.join(''),
      { x, y, scale: [side, 1] },
    ),
  );
  // The sign comes last and grows with the beam until it reaches 0.94: a height of 134 gives a
  // scale of about 0.75.
  return [
    ...flourish,
    group(world.emblem(sheet), { x, y: y - 4, scale: Math.min(0.94, (height * 1.12) / 200) }),
  ].join('');
}

/** The nine places for things, as the game lays them. */
const SLOTS = Array.from({ length: 9 }, (_, i) => ({
  x: 88 + (i % 3) * 214,
  y: 152 + Math.floor(i / 3) * 195,
  w: 196,
  h: 177,
}));

/**
 * Draws the frame, the plate for the heading and nine sunken fields. The two numbers in slots
 * shift the whole grid without touching the frame.
 */
export function inventoryPanel(world: World, { slots: [right, down] }: TextPlaces) {
  const sheet = createSheet(800, 800);
  sheet.add(
    panel(
      sheet,
      world,
      { x: 22, y: 26, w: 756, h: 756 },
      { rim: [44, 44, 44, 44], r: (world.round ?? 22) * 1.5, corner: 0.95, emblem: 0, trim: 9, seed: 9 },
    ),
    nameplate(sheet, world, { x: 170, y: 44, w: 460, h: 82 }),
    ...SLOTS.map((slot) => {
      // Each field is 3 larger than its slot on all sides, so that its border stays visible around
      // what lies in the slot. The shift is doubled because the sheet has twice the game's size.
      // Columns start at 88, 302 and 516, which leaves 12 between two enlarged fields.
      const d = roundRect(slot.x - 3 + right * 2, slot.y - 3 + down * 2, slot.w + 6, slot.h + 6, 30);
      return (
        path(d, shade(world.field, -0.05)) +
        path(d, 'none', { stroke: fade(tones(world.trim).base, 0.6), width: 4 })
      );
    }),
  );
  return sheet.toString();
}

/**
 * A festive banner; its middle, from 12.5 to 87.5 % across and 19 to 82 % down, is free for the count.
 */
export function wonBanner(world: World) {
  const sheet = createSheet(1200, 900);
  const box = { x: 88, y: 116, w: 1024, h: 690 };
  const gold = '#f2b21c';
  const t = tones(gold);
  // A gold border that stands out 14 beyond the panel on all sides; the panel drawn over it leaves
  // just this edge to be seen.
  const outer = roundRect(box.x - 14, box.y - 14, box.w + 28, box.h + 28, 62);
  // A copy, so that the caller's world keeps its own trim and field; the medal below still takes
  // its colours from the original.
  const joyful = { ...world, trim: gold, field: shade(world.field, 0.07, 1.5) };
  /** A ribbon's end behind the panel. */
  const tail = (side: number) =>
    group(
      path('M0 0H136L106 52L136 104H0Z', sheet.linear(['#a3123f', '#e2315c'], { angle: 0 }), {
        stroke: '#4d0820',
        width: 6,
      }),
      { x: 600 + side * 452, y: 744, scale: [side, 1] },
    );
  // The ribbon is 110 high throughout and bends upwards: its upper edge lies at 742 at the ends
  // and at 724 in the middle.
  const band = 'M176 742Q600 706 1024 742V852Q600 816 176 852Z';
  const stones = ['#22cfe1', '#f5a623', '#72d12a', '#a12bd4'];
  // The order is the depth. The tails come first, so the frame hides their inner ends; the laurels
  // come before the medal, which covers their feet. The stones on the ribbon sink by 0.045 for
  // each unit from the middle, to follow its bend: y is about 787 at 170 and 792 at 300.
  sheet.add(
    tail(-1),
    tail(1),
    path(outer, t.dark, { stroke: world.edge, width: 12 }),
    path(outer, sheet.linear([t.pale, t.light, gold, t.dark, t.light])),
    panel(sheet, joyful, box, { rim: [52, 58, 52, 58], r: 52, corner: 1.7, emblem: 0, trim: 12, seed: 4 }),
    path(band, sheet.linear(['#f2557a', '#d42a55', '#8f1238'], { angle: 90 }), {
      stroke: '#4d0820',
      width: 7,
    }),
    path('M190 758Q600 722 1010 758M190 834Q600 798 1010 834', 'none', { stroke: '#ffd36b', width: 4 }),
    ...[-300, -170, 170, 300].map((dx, i) =>
      gemstone(sheet, 600 + dx, 779 + Math.abs(dx) * 0.045, 22, stones[i]),
    ),
    ...[-1, 1].map((side) => laurel(sheet, 600, 104, side, gold)),
    metal(sheet, ring(600, 104, 90, 74), { colour: gold, bevel: 8 }),
    path(
      circle(600, 104, 75),
      sheet.radial([
        [0, mix(world.accent, '#ffffff', 0.55)],
        [0.5, mix(world.field, world.accent, 0.55)],
        [1, world.field],
      ]),
      { stroke: world.edge, width: 4 },
    ),
    group(world.emblem(sheet), { x: 600, y: 102, scale: 0.72 }),
    group(world.emblem(sheet), { x: 600, y: 784, scale: 0.5 }),
    sparkle(230, 130, 34),
    sparkle(962, 96, 26),
  );
  return sheet.toString();
}

/** One half of a wreath around a medal: leaves on both sides of a branch that rises from its foot. */
function laurel(sheet: Sheet, x: number, y: number, side: number, colour: string) {
  // The radius is fixed. A caller with a larger medal has to scale the result, as triumphPanel
  // does with 1.6, which brings the branch to about 163.
  const radius = 102;
  const t = tones(colour);
  // Angles count clockwise from the top, in degrees: 0 is above the middle, 90 to the right and
  // 180 below.
  const at = (angle: number): [x: number, y: number] => {
    const a = (angle * Math.PI) / 180;
    return [Math.sin(a) * radius, -Math.cos(a) * radius];
  };
  const foot = at(176);
  const tip = at(66);
  // The points turn into text as "x,y", which is valid in a path. The sweep flag 0 leads the arc
  // from the foot at the bottom up the right side; with 1 it would bulge the wrong way.
  const branch = `M${foot}A${radius} ${radius} 0 0 0 ${tip}`;
  // Eight pairs of leaves climb from 174 to 76 degrees and shrink from 43 to about 32 towards the
  // tip. The leaf that is turned by 44 is lighter than its partner at 8, which keeps the two
  // apart.
  const leaves = Array.from({ length: 8 }, (_, i) => {
    const angle = 174 - i * 14;
    return [44, 8]
      .map((spread) =>
        leaf(
          sheet,
          ...at(angle),
          43 - i * 1.6,
          angle - 90 + spread,
          shade(colour, spread > 20 ? 0.04 : -0.05),
        ),
      )
      .join('');
  });
  // The half is built for the right; side -1 mirrors it to the left around x.
  return group([path(branch, 'none', { stroke: t.dark, width: 5 }), ...leaves], { x, y, scale: [side, 1] });
}

/** Takes the joy out of colours. */
const mourning = (sheet: Sheet) =>
  sheet.filter(
    '<feColorMatrix values="0.42 0.2 0.06 0 -0.015  0.1 0.38 0.08 0 -0.02  0.11 0.2 0.4 0 0.005  0 0 0 1 0"/>',
    { margin: 0.02 },
  );

/** A line that runs out to both sides, with a small stone on its middle. */
function rule(sheet: Sheet, y: number, half: number, colour: string, edge: string) {
  // The middle is fixed at x 600, so this fits sheets that are 1200 wide. The line is a long, flat
  // diamond: the dark one, 6 to each side, forms the edge of the light one with 2.6.
  const t = tones(colour);
  const line = (width: number, fill: string) =>
    path(`M${600 - half} ${y}L600 ${y - width}L${600 + half} ${y}L600 ${y + width}Z`, fill);
  const stone = path(
    polygon([
      [578, y],
      [600, y - 15],
      [622, y],
      [600, y + 15],
    ]),
    sheet.linear([t.pale, colour, t.dark]),
    { stroke: edge, width: 5 },
  );
  return line(6, edge) + line(2.6, t.light) + stone;
}

/**
 * The panel over a lost game. Its lettering fills the upper fifth; cause, count and the word to go on stand in the
 * field below, and the world mourns on the broad beam under it.
 */
export function lostPanel(world: World & { logo: Lettering }) {
  const sheet = createSheet(1200, 1000);
  // Only field and trim are darkened here. The world's sign brings its own colours, and these are
  // dulled by the filter around the whole frame.
  const sombre = {
    ...world,
    field: mix(shade(world.field, -0.05), '#1a0610', 0.55),
    trim: mix(world.trim, '#6a4a50', 0.5),
  };
  const word = lettering('GAME OVER', {
    font: 'cinzel-900',
    size: 168,
    x: 600,
    y: 172,
    align: 'middle',
    arch: 12,
    stretch: 1.06,
  });
  // Lettering without a side colour gets a darker shade of its face, before both are drawn towards
  // dark red.
  const side = mix(world.logo.side ?? shade(world.logo.colour, -0.35), '#3a0a16', 0.5);
  const dull = { ...world.logo, colour: mix(world.logo.colour, '#a01c30', 0.58) };
  // Three cracks run down across the word, with the seeds 3, 4 and 5, so they look the same in
  // each drawing. They start and end beyond the letters and are cut off by the clip below.
  const splits = [
    [330, 60, 352, 168],
    [742, 52, 716, 170],
    [930, 70, 950, 164],
  ].map(([ax, ay, bx, by], i) =>
    path(crack(ax, ay, bx, by, i + 3, { steps: 5, rough: 0.2 }), 'none', {
      stroke: world.edge,
      width: 4,
      opacity: 0.75,
    }),
  );
  const box = { x: 62, y: 108, w: 1076, h: 860 };
  const beam = 138;
  // The filter holds just the frame and its foot piece; the red glow, the line and the letters lie
  // outside it and keep their full colour. The cracks must follow the letters, or the faces would
  // cover them.
  sheet.add(
    group(
      panel(sheet, sombre, box, {
        rim: [72, 60, beam, 60],
        r: 48,
        corner: 1.6,
        emblem: 0,
        trim: 10,
        seed: 6,
      }) + footPiece(sheet, sombre, { x: 600, y: box.y + box.h - beam / 2 }, beam),
      { filter: mourning(sheet) },
    ),
    path(
      circle(600, 500, 440, 190),
      sheet.radial([
        [0, '#e0304a', 0.5],
        [0.5, '#a81c34', 0.22],
        [1, '#a81c34', 0],
      ]),
    ),
    rule(sheet, 672, 330, mix(world.trim, '#d04a5a', 0.5), world.edge),
    blockLetters(sheet, word.d, {
      face: letterFace(sheet, dull, word.d),
      side,
      edge: world.edge,
      depth: 13,
      rim: 22,
    }),
    group(splits, { clip: sheet.clip(word.d) }),
  );
  return sheet.toString();
}

/** The panel over the beaten boss: gold, laurels, and his gem as its crown. The count stands under the gem. */
export function triumphPanel(gem: (sheet: Sheet) => string) {
  const sheet = createSheet(1200, 1000);
  const gold = '#f2b21c';
  const t = tones(gold);
  const edge = '#3a1604';
  const box = { x: 70, y: 150, w: 1060, h: 800 };
  // The opening lies 62 inside the frame on all sides, which makes the gold 62 wide.
  const inner = { x: box.x + 62, y: box.y + 62, w: box.w - 124, h: box.h - 124 };
  const outline = roundRect(box.x, box.y, box.w, box.h, 74);
  const opening = roundRect(inner.x, inner.y, inner.w, inner.h, 40);
  const ground = sheet.radial(
    [
      [0, '#a42a5c'],
      [0.42, '#5c1650'],
      [1, '#1c0a2e'],
    ],
    { cx: 0.5, cy: 0.12, r: 0.95 },
  );
  // The bits of i choose the corner: odd ones lie right, those from 2 on lie below. With a radius
  // of 62 and a middle 40 inside the frame, the studs stand out by 22.
  const studs = [0, 1, 2, 3].map((i) => {
    const [x, y] = [i % 2 ? box.x + box.w - 40 : box.x + 40, i < 2 ? box.y + 40 : box.y + box.h - 40];
    return metal(sheet, circle(x, y, 62), { colour: gold, bevel: 16 }) + gemstone(sheet, x, y, 28, '#e0163f');
  });
  // The frame is one path of two outlines, and the even-odd rule leaves the inner one open. The
  // rays are clipped to that opening so they don't run over the gold. The dark disc of 146 lies
  // under the ring, whose inner radius is 126, so no gap shows between them. The gem's point (256,
  // 256) lands on the medal's middle: 256 * 0.62 is taken off both coordinates.
  sheet.add(
    path(outline, 'none', { stroke: '#05030c', width: 30, opacity: 0.35 }),
    path(outline, edge, { stroke: edge, width: 16 }),
    metal(sheet, `${outline}${opening}`, { colour: gold, bevel: 20, rule: 'evenodd' }),
    path(opening, ground, { stroke: edge, width: 10 }),
    group(rays(sheet, 600, 164, 900, '#ffd98a', { count: 22, opacity: 0.42 }), { clip: sheet.clip(opening) }),
    path(opening, 'none', { stroke: t.pale, width: 4 }),
    rule(sheet, 684, 330, gold, edge),
    ...studs,
    ...[-1, 1].map((side) => group(laurel(sheet, 0, 0, side, gold), { x: 600, y: 164, scale: 1.6 })),
    path(
      circle(600, 510, 470, 190),
      sheet.radial([
        [0, '#1c0a2e', 0.72],
        [0.6, '#1c0a2e', 0.5],
        [1, '#1c0a2e', 0],
      ]),
    ),
    path(circle(600, 164, 146), '#4a0a30'),
    metal(sheet, ring(600, 164, 156, 126), { colour: gold, bevel: 12 }),
    group(gem(sheet), { x: 600 - 256 * 0.62, y: 164 - 256 * 0.62, scale: 0.62 }),
    sparkle(498, 74, 46),
    sparkle(1064, 214, 34),
    sparkle(146, 884, 30),
  );
  return sheet.toString();
}
