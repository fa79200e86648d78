import type { AuthoredBoard } from '../../app/scripts/campaign/campaign-data-types';
import { STANDARD_APPEARANCE_ORDER_IDS } from '../../app/scripts/rules/block-table';
import { BOARD_ROWS } from '../../app/scripts/rules/board-tuning';
import { COMMUNITY_ASSET_PACKS } from '../../app/scripts/rules/worlds/asset-packs';
import { MUSIC_THEME_OPTIONS } from '../../app/scripts/rules/worlds/music-themes';
import type { Db } from '../database/database';
import { setCover, writeCampaign } from '../worlds/campaign-rows';
import type { Design } from '../worlds/design';
import { setWorldImage } from '../worlds/image-routes';
import { SAMPLE_WORLDS } from '../worlds/samples/samples';
import { insertWorld, type NewWorld, readWorld } from '../worlds/world-rows';
import { type Dice, SEED_EPOCH } from './dice';
import { drawLandscape, drawMap } from './pictures';
import type { Cast, SeededPlayer } from './players';

/** With the samples. */
const APPROVED_WORLDS = 30;
const LEVELS = 5;
const ACCENTS = ['#A050FF', '#FF6B81', '#22CFE1', '#F4BD17', '#2ED573', '#FF8C42'];
const WORDS = [
  {
    language: 'en',
    places: ['Harbour', 'Garden', 'Tower', 'Mine'],
    kinds: ['Misty #', 'Golden #', 'Lost #'],
    about: 'Five levels, each a little faster.',
  },
  {
    language: 'es',
    places: ['Jardín', 'Volcán', 'Cañón', 'Río'],
    kinds: ['# dorado', '# perdido', '# mágico'],
    about: 'Cinco niveles, cada vez más rápidos.',
  },
  {
    language: 'zh-CN',
    places: ['港湾', '花园', '高塔', '矿洞'],
    kinds: ['迷雾#', '黄金#', '失落#'],
    about: '五个关卡，一关比一关快。',
  },
];

function generateBoard(dice: Dice, cols: number, maxTypes: number): AuthoredBoard {
  const board: AuthoredBoard = {};
  const symbols = STANDARD_APPEARANCE_ORDER_IDS.slice(0, maxTypes);
  for (let col = 0; col < cols; col++) {
    const top = BOARD_ROWS - dice.between(0, 3);
    for (let row = BOARD_ROWS - 1; row >= top; row--) {
      const neighbours = [board[`${row + 1},${col}`], board[`${row},${col - 1}`]];
      board[`${row},${col}`] = dice.pick(symbols.filter((symbol) => !neighbours.includes(symbol)));
    }
  }
  return board;
}

function generateDesign(dice: Dice): Design {
  const levels = Array.from({ length: LEVELS }, (_, index) => ({
    id: `level-${index + 1}`,
    cols: dice.between(7, 10),
    maxTypes: 4 + index,
    fallMs: 500 - 30 * index,
    timeMs: 300_000,
    allowedSpecials: { bomb: true, skull: false },
    specialSpawnPercents: { bomb: 4 },
    missions: [
      { kind: 'any', count: 8 + 3 * index },
      { kind: 'double', count: 1 + index },
    ],
  }));
  const boards = levels.map(({ id, cols, maxTypes }) => [id, generateBoard(dice, cols, maxTypes)]);
  return { levels, cells: Object.fromEntries(boards) };
}

const madeBy = ({ sub, name, country }: SeededPlayer) => ({
  userId: sub,
  creatorName: name,
  creatorCountry: country,
});

/** An approved world. The first 36 numbers give different names. */
export function generateWorld(dice: Dice, number: number, creator: SeededPlayer): NewWorld {
  const { language, places, kinds, about } = WORDS[number % WORDS.length];
  const turn = Math.floor(number / WORDS.length);
  const createdAt = dice.time();
  return {
    ...madeBy(creator),
    ...generateDesign(dice),
    worldId: dice.uuid(),
    name: { [language]: kinds[turn % kinds.length].replace('#', places[turn % places.length]) },
    description: { [language]: about },
    accent: dice.pick(ACCENTS),
    musicTheme: dice.pick(MUSIC_THEME_OPTIONS).id,
    assetPack: dice.pick(COMMUNITY_ASSET_PACKS),
    order: number,
    isPublic: 1,
    approved: 1,
    approvedAt: createdAt,
    createdAt,
  };
}

async function seedCampaigns(tx: Db, dice: Dice, [first, second]: SeededPlayer[], worldIds: string[]) {
  const texts = (name: string) => ({
    name: { en: name },
    description: { en: 'Some favorite worlds, one after the other.' },
    endingText: { en: `That was ${name}. Thank you for playing!` },
  });
  const short = await writeCampaign(
    tx,
    {
      ...madeBy(first),
      ...texts('A Short Walk'),
      campaignId: dice.uuid(),
      worldIds: worldIds.slice(0, 2),
      coverMode: 'custom',
    },
    dice.time(),
  );
  await setCover(tx, short, await drawLandscape(140), SEED_EPOCH);
  await writeCampaign(
    tx,
    {
      ...madeBy(second),
      ...texts('The Long Road'),
      campaignId: dice.uuid(),
      worldIds: worldIds.slice(2, 8),
      coverMode: 'generic',
    },
    dice.time(),
  );
}

/** Adds to the samples, which bring the Origami world and the campaign with an automatic cover. */
export async function seedWorlds(tx: Db, dice: Dice, { regulars }: Cast): Promise<void> {
  let made = 0;
  async function add(creator: SeededPlayer, state: Partial<NewWorld> = {}): Promise<string> {
    return (await insertWorld(tx, { ...generateWorld(dice, made++, creator), ...state })).worldId;
  }
  const worldIds: string[] = [];
  while (made < APPROVED_WORLDS - SAMPLE_WORLDS.length)
    worldIds.push(await add(regulars[made % regulars.length]));

  const pending = { approved: 0, approvedAt: 0 };
  await add(regulars[0], { ...pending, isPublic: 0 });
  await add(regulars[0], pending);
  await add(regulars[1], pending);
  await seedCampaigns(tx, dice, regulars, worldIds);

  const origami = await readWorld(tx, SAMPLE_WORLDS[0].worldId);
  const withMap = await setWorldImage(tx, origami, 'map', await drawMap(350), SEED_EPOCH);
  await setWorldImage(tx, withMap, 'background', await drawLandscape(330), SEED_EPOCH);
}
