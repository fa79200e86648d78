/**
 * The frame around the board. The game cuts it into a left part, a right part and a middle that it stretches to the
 * board's width, so everything that has a shape of its own stands within 230 pixels of a side.
 */
import { fade, tones } from '../colour';
import { roundRect } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { type Box, course, type Look } from './course';
import { cornered, trimLine, type World } from './panels';

export const FRAME = { width: 958, height: 1576 };

/** Where the board shows through. */
const OPENING: Box = { x: 132, y: 53, w: 694, h: 1396 };

/** Patterns that may grow wider; blocks and planks would look wrong. */
const STRETCHES = ['facets', 'tubes', 'bamboo', 'checks', 'stripes'];

const SIDE = 230;
const PILLAR = { x: 34, w: 96 };
const TOP = 12;
const BOTTOM = 1548;

/**
 * pillar: what grows or hangs on the left pillar; x runs over its 96 pixels, y from its top (0) to its
 * foot (1480); the right one gets it mirrored. behind: the same, but behind the pillar, so that it looks
 * out by up to 30 pixels. capital: the blocks above and below the pillars
 */
export type FramedWorld = World & {
  pillar?: (sheet: Sheet, seed: number) => string;
  behind?: (sheet: Sheet, seed: number) => string;
  capital?: Look;
  /** Where the board shows through, if not where it does in other worlds. */
  opening?: Box;
};

export function frame(sheet: Sheet, world: FramedWorld) {
  const { x, y, w, h } = world.opening ?? OPENING;
  const beams = world.beams ?? world.walls;
  const right = FRAME.width;
  const bottom = { y: y + h + 4, h: BOTTOM - y - h - 4 };
  const top = { y: TOP, h: y - TOP - 2 };
  const opening = roundRect(x - 4, y - 4, w + 8, h + 8, 12);
  const outer = roundRect(PILLAR.x, TOP, right - 2 * PILLAR.x, BOTTOM - TOP, 22);

  const lying = [top, bottom].map((beam, row) =>
    // The middle is stretched: one long piece takes it best.
    [
      course(
        sheet,
        { ...beams, joint: STRETCHES.includes(beams.joint ?? '') ? beams.joint : 'solid' },
        { x: SIDE - 40, w: right - 2 * SIDE + 80, ...beam },
        { seed: 11 + row, standing: false },
      ),
      course(
        sheet,
        beams,
        { x: PILLAR.x, w: SIDE - PILLAR.x - 30, ...beam },
        { seed: 13 + row, standing: false, unit: 96 },
      ),
      course(
        sheet,
        beams,
        { x: right - SIDE + 30, w: SIDE - PILLAR.x - 30, ...beam },
        { seed: 17 + row, standing: false, unit: 96 },
      ),
    ].join(''),
  );
  const standing = [PILLAR.x, right - PILLAR.x - PILLAR.w].map((px, i) =>
    course(
      sheet,
      world.walls,
      { x: px, y: y - 10, w: PILLAR.w, h: h + 16 },
      { seed: 21 + i, standing: true },
    ),
  );
  const capitals = world.capital
    ? [
        [PILLAR.x - 12, y - 12, 84],
        [PILLAR.x - 12, y + h - 74, 84],
      ].flatMap(([cx, cy, ch]) =>
        [cx, right - cx - PILLAR.w - 18].map((px, i) => {
          const box = { x: px, y: cy, w: PILLAR.w + 18, h: ch };
          const d = roundRect(box.x, box.y, box.w, box.h, 12);
          return (
            path(d, world.edge, { stroke: world.edge, width: 8 }) +
            group(course(sheet, world.capital!, box, { seed: 31 + i, standing: false }), {
              clip: sheet.clip(d),
            })
          );
        }),
      )
    : [];
  const onBothSides = (draw?: (sheet: Sheet, seed: number) => string) =>
    draw
      ? group(draw(sheet, 1), { x: PILLAR.x, y }) +
        group(draw(sheet, 2), { x: right - PILLAR.x, y, scale: [-1, 1] })
      : '';
  return [
    onBothSides(world.behind),
    path(`${outer}${opening}`, world.edge, { rule: 'evenodd', stroke: world.edge, width: 10 }),
    group([...standing, ...lying], { clip: sheet.clip(`${outer}${opening}`, 'evenodd') }),
    path(outer, 'none', { stroke: fade(tones(beams.colour).pale, 0.3), width: 2.5 }),
    ...capitals,
    trimLine(sheet, world, opening, 7),
    world.ledge?.(sheet, { x: PILLAR.x + 20, y: TOP + 8, w: right - 2 * PILLAR.x - 40, h: top.h }, 5) ?? '',
    onBothSides(world.pillar),
    cornered(
      sheet,
      world,
      { x: PILLAR.x - 2, y: TOP + 10, w: right - 2 * PILLAR.x + 4, h: BOTTOM - TOP - 8 },
      1.15,
    ),
  ].join('');
}
