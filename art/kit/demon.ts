/**
 * The boss of the Inferno, built from parts that move: a pose goes in, a lit picture comes out.
 *
 *   drawDemon({ ...STANDING, jaw: 0.6 })     the whole SVG, 1024 × 1024
 *
 * A pose says where the hands, the head and the chest are; elbows, fingers and wings follow. Eight stolen lights
 * burn behind his ribs. The Gem of Power isn't drawn: the game spins it over his raised hand.
 */
import { shade } from './colour';
import { DEMON_SIZE, HIDE, LINE } from './demon/colours';
import { castingCircle, fireball, pyre, sparks } from './demon/fire';
import { head } from './demon/head';
import { freeHand, gemHand, parts } from './demon/limbs';
import { elbow, mid, tube } from './demon/lines';
import { chest, wing } from './demon/torso';
import { blur, glow, innerShadow, outline } from './light';
import type { Point } from './place';
import { circle, smooth, star, wobble } from './shapes';
import { createSheet, group, path } from './svg';

export interface DemonPose {
  /** Where he is in a breath, 0 to 1; flames and smoke run with it. */
  phase: number;
  /** How far the body has moved. */
  chest: Point;
  /** Degrees; + falls towards the right. */
  lean: number;
  /** How full the chest is, -1 to 1. */
  breath: number;
  /** How far the head has moved on the neck. */
  head: Point;
  /** Degrees. */
  nod: number;
  /** 0 shut, 1 roaring. */
  jaw: number;
  /** 0 out, 1 burning, 1.5 blazing. */
  eyes: number;
  /** How bright the lights behind the ribs burn. */
  furnace: number;
  /** The middle of the gem that he holds. */
  gem: Point;
  /** The free hand's wrist. */
  hand: Point;
  /** How the free hand is turned; 180 points down, 270 across the body, 360 up. */
  palm: number;
  /** How his free elbow stands: -1 outwards over a low hand, 1 under a raised one. */
  bend: number;
  /** Size of the free hand: it comes closer. */
  reach: number;
  /** 0 open, 1 a fist. */
  grip: number;
  /** 0 folded, 1 wide. */
  wings: number;
  /** What he hurls. */
  fire?: { at: Point; size: number; trail?: Point; fading?: number };
  /** The sign that he casts, 0 to 1. */
  circle?: number;
  /** The flash of a blow, 0 to 1. */
  hit?: number;
}

export const STANDING: DemonPose = {
  phase: 0,
  chest: [0, 0],
  lean: 0,
  breath: 0,
  head: [0, 0],
  nod: 0,
  jaw: 0.12,
  eyes: 1,
  furnace: 1,
  gem: [225, 236],
  hand: [896, 776],
  palm: 170,
  bend: -1,
  reach: 1,
  grip: 0.22,
  wings: 0.75,
};

export function drawDemon(pose: DemonPose) {
  const sheet = createSheet(DEMON_SIZE, DEMON_SIZE);
  const kit = parts(sheet);
  const { limb, plate } = kit;
  const {
    gem,
    hand,
    chest: [dx, dy],
    lean,
    breath,
    phase,
  } = pose;
  const middle = [586 + dx, 548 + dy - breath * 5];
  const turn = (lean * Math.PI) / 180;
  /** A point of the body, given as it is on an upright one. */
  const on = (x: number, y: number) => [
    middle[0] + x * Math.cos(turn) - y * Math.sin(turn),
    middle[1] + x * Math.sin(turn) + y * Math.cos(turn),
  ];

  const near = on(-188 - breath * 4, -86 - breath * 6);
  const far = on(188 + breath * 4, -86 - breath * 6);
  const neck = on(pose.head[0], -122 + pose.head[1] - breath * 4);
  const wrist = [gem[0] + 4, gem[1] + 178];
  const nearElbow = elbow(near, wrist, 190, 214, -1);
  const farElbow = elbow(far, hand, 186, 190, pose.bend);
  const beat = Math.sin(phase * Math.PI * 2);
  const line = outline(sheet, 4.5, LINE);
  // At rest he is blurred and behind the board: a bright rim and a glow keep his outline.
  const aura = glow(sheet, '#ff7a22', 16, { margin: 0.08 });
  const rim = outline(sheet, 6, '#ffd890');
  const warm = innerShadow(sheet, { distance: 12, soft: 5, colour: '#ffa04a', opacity: 0.8 });

  const arm = (shoulder: Point, joint: Point, end: Point) => {
    const [ux, uy] = [joint[0] - shoulder[0], joint[1] - shoulder[1]].map(
      (v) => v / Math.hypot(joint[0] - shoulder[0], joint[1] - shoulder[1]),
    );
    const biceps = [-1, 1].map((side) => {
      const off = ([x, y]: Point) => [x - uy * side * 24, y + ux * side * 24];
      return limb(off(mid(shoulder, joint, 0.24)), off(mid(shoulder, joint, 0.9)), [12, 32, 38, 30, 12], {
        bevel: 20,
        colour: shade(HIDE, side * uy > 0 ? 0.03 : -0.03),
      });
    });
    return (
      limb(mid(joint, end, -0.06), end, [34, 54, 56, 46, 35, 28], { bevel: 26 }) +
      kit.ember(
        [
          [0.12, 0.22, 0.3, 0.4, 0.5].map((t, i) => {
            const [x, y] = mid(joint, end, t);
            return [x + [-8, 7, -6, 9, -2][i], y];
          }),
        ],
        5,
        pose.furnace,
      ) +
      limb(shoulder, joint, [52, 60, 56, 48, 40, 34], { bevel: 30 }) +
      biceps.join('') +
      plate(wobble(joint[0], joint[1], 35, 4, { points: 7 }), { bevel: 16 }) +
      plate(tube([mid(joint, end, 0.56), mid(joint, end, 0.74), mid(joint, end, 0.95)], [45, 43, 35]), {
        bevel: 10,
      })
    );
  };
  const pauldron = ([x, y]: Point, side: number) => {
    const spike = (a: number, l: number) => {
      const r = (a * Math.PI) / 180;
      const [c, s] = [Math.cos(r) * side, Math.sin(r)];
      return kit.bone(
        tube(
          [
            [x + c * 42, y + s * 42],
            [x + c * (42 + l * 0.5), y + s * (42 + l * 0.5)],
            [x + c * (42 + l), y + s * (42 + l) - 12],
          ],
          [17, 11, 1],
        ),
        { bevel: 8 },
      );
    };
    return (
      spike(-100, 66) +
      spike(-62, 78) +
      spike(-24, 60) +
      plate(
        smooth([
          [x - side * 62, y - 34],
          [x, y - 76],
          [x + side * 66, y - 40],
          [x + side * 78, y + 24],
          [x + side * 34, y + 34],
          [x - side * 30, y + 8],
        ]),
        { bevel: 20 },
      )
    );
  };

  const back = group(
    [
      wing(sheet, kit, -1, on(-110, -70), pose.wings, beat),
      wing(sheet, kit, 1, on(110, -70), pose.wings, beat),
    ],
    { filter: line },
  );
  const veil = sheet.linear(
    [
      [0, '#ffffff'],
      [0.87, '#ffffff'],
      [0.985, '#000000'],
      [1, '#000000'],
    ],
    { angle: 90 },
  );
  const fadeOut = sheet.mask(path(`M0 0H${DEMON_SIZE}V${DEMON_SIZE}H0Z`, veil));
  const torso = group(chest(sheet, kit, pose), { x: middle[0], y: middle[1], turn: lean });
  const face = group(head(sheet, kit, pose), { x: neck[0], y: neck[1], turn: pose.nod + lean * 0.6 });
  const holding =
    arm(near, nearElbow, wrist) + pauldron(near, -1) + group(gemHand(kit), { x: gem[0], y: gem[1] });
  const free =
    arm(far, farElbow, hand) +
    pauldron(far, 1) +
    group(freeHand(kit, pose.grip), { x: hand[0], y: hand[1], turn: pose.palm, scale: pose.reach });

  const lit = (markup: string) => group(group(markup, { filter: warm }), { filter: line });
  const rimmed = (markup: string) => group(lit(markup), { filter: rim });
  const { fire, hit } = pose;
  sheet.add(
    group(
      [
        group(group(back, { filter: rim }), { filter: aura }),
        pyre(sheet, pose, middle[0], false),
        pose.circle ? castingCircle(sheet, [hand[0], hand[1] - 210], pose.circle, phase) : '',
        rimmed(torso),
        rimmed(face),
        rimmed(holding),
        pyre(sheet, pose, middle[0] - 10, true),
        rimmed(free),
        sparks(phase, 18, 5, [middle[0], 960], 560),
      ],
      { mask: fadeOut },
    ),
    // The gem shines on the hand that holds it.
    path(
      circle(gem[0], gem[1], 170),
      sheet.radial([
        [0, '#ff2d55', 0.6],
        [0.5, '#ff2d55', 0.26],
        [1, '#ff2d55', 0],
      ]),
    ),
    fire ? fireball(sheet, fire) : '',
    // The game brightens him behind the board's dark plane: what is orange here would be olive there.
    hit
      ? path(
          star(middle[0] - 20, middle[1] - 10, 11, 330 * hit, 100 * hit, 14),
          sheet.radial([
            [0, '#ff6a1c'],
            [0.5, '#ff5210', 0.95],
            [1, '#ff3000', 0],
          ]),
          { filter: blur(sheet, 4) },
        ) +
          path(
            circle(middle[0] - 20, middle[1] - 10, 170 * hit),
            sheet.radial([
              [0, '#ff7c2c'],
              [0.35, '#ff6a1c'],
              [0.7, '#ff5210', 0.9],
              [1, '#ff3000', 0],
            ]),
          )
      : '',
  );
  return sheet.toString();
}
