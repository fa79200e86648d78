/** The backdrop of a pack: its own sky and land under the painter's light, and its sign as a monument. */
import { Resvg } from '@resvg/resvg-js';
import { lab, mix, shade } from '../colour';
import { unfiltered } from '../painter/ink';
import { type Backdrop, figures, glow, rays, vapour } from '../painter/scene';
import { createSheet, type Draw, group } from '../svg';
import type { Pack } from '../worlds/pack';
import { floorOf, SITE } from './floors';
import { specks } from './plants';
import { skyline } from './skylines';
import { lamp } from './structures';

/** The lines of land from the nearest back. */
const LINES = [
  { y: 860, height: 170, depth: 0.2 },
  { y: 780, height: 270, depth: 0.34 },
  { y: 690, height: 360, depth: 0.52 },
];

/** A white sky would outshine the board and leave the light nothing to brighten. */
const subdued = (colour: string) => shade(colour, -0.45 * Math.max(0, lab(colour)[0] - 0.66), 1.4);

/**
 * Markup must have its foot at the origin, so that scaling leaves the foot on the given point.
 * Empty markup gives no groups at all, which lets a pack go without plants.
 */
const stand = (markup: string, places: number[][]) =>
  markup ? places.map(([x, y, scale]) => group(markup, { x, y, scale })) : [];

/** Signs and charms are drawn around their middle: this moves one onto its lowest point. */
function onItsFoot(draw: Draw): Draw {
  // The sign is drawn on a throwaway sheet just to be measured, with its middle at 200, 200. It is
  // drawn again on the real sheet later, so `draw` must give the same shape both times.
  const alone = createSheet(400, 400);
  alone.add(group(draw(alone), { x: 200, y: 200 }));
  const flat = unfiltered(alone.toString());
  // If there is nothing to measure, the defaults put the lowest point at the middle. Without
  // system fonts the result does not depend on the machine.
  const { y = 200, height = 0 } = new Resvg(flat, { font: { loadSystemFonts: false } }).getBBox() ?? {};
  // This takes the measured lowest point back to 0 and adds 6, so the sign sinks slightly into its
  // ground. With y 120 and height 170 the lowest point is 290, or 90 below the middle; the shift
  // of -84 leaves it at 6.
  return (sheet) => group(draw(sheet), { y: 206 - y - height });
}

export const packBackdrop =
  (pack: Pack, rock: string): Backdrop =>
  (sheet) => {
    const { sky, land, light = '#fff0c0', dust = '#ffffff' } = pack;
    // A single plant serves as both tall and low. With none, both are empty and `stand` skips
    // them.
    const [tall = '', low = tall] = (pack.wild ?? pack.grow ?? []).map((draw) => draw(sheet));
    const horizon = sky[sky.length - 1];
    // The lightness of the first sky colour decides between night and day, and with it embers,
    // haze, rays and the reach of the light.
    const night = lab(sky[0])[0] < 0.4;
    const embers = night ? 0.55 : 0;
    // The ground colour gives a seed from 0 to 88, so a pack looks the same each time: #0f3a1e is
    // 997918, which leaves 50. It must be `#` and hex digits, as a NaN would spread to the light's
    // position too.
    const seed = Number.parseInt(pack.ground.slice(1), 16) % 89;
    const dusk = shade(pack.field, -0.06);
    // `land` goes from far to near. The first line always takes the farthest place and the last of
    // several the nearest: three lines use 2, 1, 0, and two use 2 and 0.
    const lines = land.map(([terrain, colour], i) =>
      skyline(sheet, terrain, { ...LINES[i === 0 ? 2 : land.length - 1 - i], colour, light, seed: seed + i }),
    );
    const terrains = land.map(([terrain]) => terrain);
    const floor = floorOf(sheet, terrains, { colour: pack.ground, rock, light, dusk, seed });
    // The scenery goes in before the last line of land, which can then hide its foot. A lone line
    // therefore comes after the scenery. The floor's three parts wrap around the figures, so their
    // order must stay.
    return {
      sky: [shade(sky[0], -0.12), ...sky.slice(1), mix(horizon, land[0][1], 0.6)].map(subdued),
      light: {
        x: 360 + (seed % 5) * 30,
        y: 190 + (seed % 7) * 20,
        colour: night ? mix(light, pack.accent, 0.4) : light,
        reach: night ? 250 : 290,
      },
      dusk,
      layers: [
        vapour(
          {
            lit: mix(horizon, light, 0.6),
            shade: mix(sky[0], sky[1], 0.7),
            stretch: 2.6,
            size: 100,
            opacity: night ? 0.5 : 0.8,
            seed,
          },
          [620, 90, 460, 90],
          [1420, 230, 480, 140],
        ),
        ...lines.slice(0, -1),
        figures({ depth: 0.2, embers: 0.6 }, pack.scenery?.(sheet) ?? ''),
        ...lines.slice(-1),
        figures(
          { depth: 0.46, mist: [790, 900], size: 0.5, gloom: 0.3 },
          stand(tall, [
            [130, 862, 1.3],
            [700, 858, 0.9],
            [1130, 856, 0.7],
            [1270, 862, 1.1],
            [1760, 862, 1.4],
          ]),
          stand(low, [
            [260, 860, 0.8],
            [810, 856, 0.55],
            [1620, 860, 0.8],
          ]),
        ),
        glow(lamp(sheet, SITE.x, 640, 300, 300, pack.accent, night ? 0.34 : 0.08), 0),
        ...floor.under,
        rays(night ? 0.25 : 0.36),
        figures(
          { depth: 0.08, foot: SITE.floor + 6, embers },
          stand(onItsFoot(pack.sign)(sheet), [[SITE.x, SITE.top, 1.55]]),
          stand(tall, [[1420, SITE.floor + 10, 2.5]]),
        ),
        ...floor.over,
        figures(
          { depth: 0, gloom: 0.5, embers: embers / 2 },
          stand(low, [
            [170, 1100, 2.3],
            [660, 1090, 1.2],
            [1620, 1100, 2.1],
          ]),
          stand(onItsFoot(pack.charm)(sheet), [[1380, 1040, 1.2]]),
        ),
        ...floor.front,
        glow(specks(70, dust, 4.5), 0.6),
      ],
    };
  };
