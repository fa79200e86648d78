/** The blocks of the board, drawn at 256 × 256: plates, symbols, things and obstacles. */
import { items } from '../kit/items';
import { createSheet, type Draw } from '../kit/svg';
import { SYMBOLS, symbol } from '../kit/symbols';

/** The colours that the game paints on a brick's sides: whole, damaged. The face is a lighter tone of them. */
const BRICKS = {
  terracotta: ['#702313', '#4c170c'],
  green: ['#07531a', '#043a11'],
  dark_green: ['#06391f', '#032614'],
  blue: ['#103f7d', '#0a2b58'],
  navy: ['#071a4c', '#041133'],
  brown: ['#47230d', '#301708'],
  light_gray: ['#68727d', '#49515a'],
  neutral_gray: ['#444b53', '#30353b'],
  dark_gray: ['#1c222b', '#11161d'],
  black: ['#11151c', '#090b0f'],
  red: ['#680e1d', '#470913'],
  pink: ['#7e1150', '#560b37'],
  turquoise: ['#075d58', '#03413d'],
  purple: ['#481477', '#310d52'],
  random: ['#272933', '#171922'],
};

/**
 * The key becomes the file name under special/. A drawing that needs no options is named directly
 * and receives the sheet as its first argument; the others are wrapped to pass theirs.
 */
const special: Record<string, Draw> = {
  skull: (s) => items.skull(s),
  skull_awakened: (s) => items.skull(s, { eyes: '#ff3b1f' }),
  skull_forcefield: (s) => items.skull(s, { shield: true }),
  bomb: (s) => items.bomb(s),
  bomb_power2: (s) => items.bomb(s, { power: true }),
  ice: items.ice,
  ice_boot: items.boot,
  potion: (s) => items.potion(s),
  earthquake: items.earthquake,
  goldbag: items.goldbag,
  chest_bronze: (s) => items.chest(s, '#b87333'),
  chest_silver: (s) => items.chest(s, '#c0c6ce'),
  chest_gold: (s) => items.chest(s, '#ffc800'),
  chest_jewels: (s) => items.chest(s, '#a855f7', { open: true }),
  hourglass_bronze: (s) => items.hourglass(s, '#b87333'),
  hourglass_silver: (s) => items.hourglass(s, '#c0c6ce'),
  hourglass_gold: (s) => items.hourglass(s, '#ffc800'),
  sand: items.sand,
  metal: items.metalBlock,
  anvil: items.anvil,
  mistery: items.mystery,
  portal: (s) => items.portal(s),
  joker: items.joker,
  hook: items.hook,
  board_clear: items.boardClear,
  secret_goggles: items.goggles,
  board_flip: items.boardFlip,
  card_upgrade_front: (s) => items.upgradeCard(s),
  card_upgrade_back: (s) => items.upgradeCard(s, { back: true }),
  cursed_statue: (s) => items.statue(s),
  cursed_statue_awakened: (s) => items.statue(s, { awake: true }),
  steampunk_gear: (s) => items.gear(s),
  steampunk_gear_active: (s) => items.gear(s, { lit: true }),
  steel: items.steel,
  lava: items.lavaBlock,
  woodencrate: items.crate,
  bubble_whale: items.whale,
  brick: (s) => items.brick(s, { side: '#5d371d' }),
  brick_damaged: (s) => items.brick(s, { side: '#422719', damaged: true }),
};
// Adds a whole and a damaged brick for each colour, 30 entries in all. This has to run before the
// list below is made, because Object.entries copies what the table holds at that moment.
for (const [name, [whole, damaged]] of Object.entries(BRICKS)) {
  // Set for the random brick alone, whole and damaged. The constant belongs to one turn of the
  // loop, so each stored function keeps its own value.
  const mark = name === 'random';
  special[`brick_${name}`] = (s) => items.brick(s, { side: whole, mark });
  special[`brick_${name}_damaged`] = (s) => items.brick(s, { side: damaged, damaged: true, mark });
}

/** The lying oval's file has always been called so. */
const fileOf = (id: string) => (id === 'oval_h' ? 'ovel_h' : id);

/**
 * Pairs of file name and draw. The odd spelling touches the name alone: oval_h is written to
 * standard/ovel_h, while symbol still gets oval_h.
 */
const all: [string, Draw][] = [
  ['block-base', (s) => items.plate(s)],
  ['block-base-covered', (s) => items.plate(s, { covered: true })],
  ...Object.keys(SYMBOLS).map((id) => [`standard/${fileOf(id)}`, (s) => symbol(s, id)] as [string, Draw]),
  ...Object.entries(special).map(([id, draw]) => [`special/${id}`, draw] as [string, Draw]),
];

/**
 * The quality hangs on the letters "brick" anywhere in the name, so special/brick_red_damaged gets
 * 80 and special/bomb gets 100. A new block with that word in its name would fall under the same
 * rule.
 */
export const pictures = Object.fromEntries(
  all.map(([name, draw]) => [
    `blocks/${name}.png`,
    {
      width: 256,
      height: 256,
      oversample: 2,
      first: true,
      // All of them load before the title. A brick has one hue, and needs few tones of it.
      palette: true,
      quality: name.includes('brick') ? 80 : 100,
      // The draw must get the very sheet that its markup is added to, since its definitions are
      // kept there. The oversampling repeats the 2 of the entry above; change both together.
      svg: () => {
        const sheet = createSheet(256, 256, { oversample: 2 });
        sheet.add(draw(sheet));
        return sheet.toString();
      },
    },
  ]),
);
