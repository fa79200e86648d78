/** The backdrop of a pack: its own sky and land under the painter's light, and its sign as a monument in each strip. */
import { lab, mix, shade } from '../colour';
import { type Backdrop, glow, rays, things, vapour } from '../painter/scene';
import { circle } from '../shapes';
import { type Draw, group, path } from '../svg';
import type { Pack } from '../worlds/pack';
import { specks } from './plants';
import { skyline } from './skylines';
import { ground, lamp } from './structures';

/** The lines of land from the nearest back. */
const LINES = [
  { y: 930, height: 170, depth: 0.1 },
  { y: 830, height: 270, depth: 0.24 },
  { y: 730, height: 360, depth: 0.42 },
];

/** A white sky would outshine the board and leave the light nothing to brighten. */
const subdued = (colour: string) => shade(colour, -0.55 * Math.max(0, lab(colour)[0] - 0.66), 1.25);

const stand = (markup: string, places: number[][]) =>
  places.map(([x, y, scale]) => group(markup, { x, y, scale }));

export const packBackdrop =
  (pack: Pack, emblem: Draw, charm: Draw): Backdrop =>
  (sheet) => {
    const { sky, land, light = '#fff0c0', dust = '#ffffff', grow: [far, near] = [] } = pack;
    const horizon = sky[sky.length - 1];
    const night = lab(sky[0])[0] < 0.4;
    const seed = Number.parseInt(pack.ground.slice(1), 16) % 89;
    const dusk = shade(pack.field, -0.06);
    const lines = land.map(([terrain, colour], i) =>
      skyline(sheet, terrain, { ...LINES[i === 0 ? 2 : land.length - 1 - i], colour, light, seed: seed + i }),
    );
    const floor = shade(pack.ground, -0.1, 1.2);
    const shadows = path(circle(455, 968, 170, 22) + circle(1420, 968, 130, 18), dusk, { opacity: 0.5 });
    return {
      sky: [shade(sky[0], -0.08), ...sky.slice(1), mix(horizon, land[0][1], 0.6)].map(subdued),
      light: {
        x: 400,
        y: 250,
        colour: night ? mix(light, pack.accent, 0.4) : light,
        reach: night ? 230 : 320,
      },
      dusk,
      layers: [
        vapour(
          {
            lit: mix(horizon, light, 0.6),
            shade: mix(sky[0], sky[1], 0.5),
            stretch: 2.6,
            size: 100,
            opacity: night ? 0.5 : 0.85,
            seed,
          },
          [620, 140, 460, 100],
          [1420, 250, 480, 140],
          [180, 400, 380, 60],
        ),
        ...lines.slice(0, -1),
        things({ depth: 0.14, grain: 0.08, rim: 0.3 }, pack.scenery?.(sheet) ?? ''),
        ...lines.slice(-1),
        things(
          { depth: 0.2, mist: [820, 1100], grain: 0.2, rim: 0.5 },
          stand(far?.(sheet) ?? '', [
            [290, 930, 2.3],
            [610, 910, 1.5],
            [1300, 920, 1.8],
            [1540, 930, 2.2],
          ]),
        ),
        rays(night ? 0.25 : 0.4),
        things(
          { depth: 0.04, rough: 4, grain: 0.16, fibre: 0.5, rim: 0.4 },
          ground(935, 10, sheet.linear([floor, mix(shade(floor, -0.14), dusk, 0.3)], { angle: 90 })),
          shadows,
        ),
        glow(
          [
            lamp(sheet, 440, 800, 260, 260, pack.accent, 0.25),
            lamp(sheet, 1405, 850, 200, 200, pack.accent, 0.25),
          ],
          0,
        ),
        things(
          { depth: 0.05, bevel: 18, grain: 0.15, rim: 0.6 },
          stand(emblem(sheet), [
            [440, 820, 1.6],
            [1405, 870, 1.05],
          ]),
        ),
        things(
          { depth: 0, grain: 0.15, rim: 0.5 },
          stand(near?.(sheet) ?? '', [
            [640, 1080, 1.7],
            [1560, 1080, 2],
          ]),
          stand(charm(sheet), [
            [310, 1020, 1],
            [1340, 1030, 0.8],
          ]),
        ),
        glow(specks(70, dust, 4.5), 0.6),
      ],
    };
  };
