// The worlds with which the community screen opens. Their levels are written in the .txt files beside this one.
import { readFileSync } from 'node:fs';
import type { WorldEntry } from '../../../app/scripts/campaign/campaign-data-types';
import type { CampaignContent } from '../campaign-rows';
import type { Cells } from '../design';
import { designIn } from '../official-campaign';
import type { Texts } from '../texts';
import type { NewWorld } from '../world-rows';

/**
 * Spread into each sample world and into the sample campaign, so that they share one owner and one
 * creator.
 */
const BY_QUORRAVEL = { userId: 'quorravel', creatorName: 'Quorravel', creatorCountry: '' };

/** In the order of the sources' numbers. */
const LOOKS = [
  {
    worldId: 'origami-realm',
    assetPack: 'origami',
    accent: '#FF6B81',
    musicTheme: 'forest',
    description: {
      en: 'Boats, fans and cranes, all folded from blocks. Find the crease, and the whole figure comes undone.',
      es: 'Barcos, abanicos y grullas, plegados con bloques. Encuentra el pliegue y la figura entera se deshace.',
      'zh-CN': '小船、折扇和纸鹤，都由方块折成。找到那道折痕，整个图案就会散开。',
    },
  },
  {
    worldId: 'candy-works',
    assetPack: 'candy',
    accent: '#FF8AD8',
    musicTheme: 'ice',
    description: {
      en: 'The night shift at the sweet factory: unwrap the boxes, mind the sugar, and bring the cake down.',
      es: 'Turno de noche en la fábrica de dulces: abre las cajas, vigila el azúcar y derriba la tarta.',
      'zh-CN': '糖果工厂的夜班：拆开礼盒，当心砂糖，再把大蛋糕推倒。',
    },
  },
  {
    worldId: 'smugglers-cove',
    assetPack: 'pirate',
    accent: '#F4BD17',
    musicTheme: 'ocean',
    description: {
      en: 'Powder, bones and buried gold. Every chest here has a guard, and every guard a weakness.',
      es: 'Pólvora, huesos y oro enterrado. Cada cofre tiene un guardián, y cada guardián un punto débil.',
      'zh-CN': '火药、白骨和埋藏的黄金。每个宝箱都有守卫，每个守卫都有弱点。',
    },
  },
  {
    worldId: 'neon-nights',
    assetPack: 'neon',
    accent: '#22CFE1',
    musicTheme: 'cosmic',
    description: {
      en: 'A city of steel and light that never slows down. For those who think while the block is falling.',
      es: 'Una ciudad de acero y luz que nunca frena. Para quien piensa mientras cae el bloque.',
      'zh-CN': '一座永不减速的钢铁与光之城。献给能在方块下落时思考的人。',
    },
  },
];

/**
 * Read synchronously while the module loads, so a missing or malformed file makes the import
 * itself fail. The path counts from this module, not from the working directory. The type is only
 * asserted: nothing checks the parsed JSON against it.
 */
const built: { worlds: (WorldEntry & { name: Texts })[]; cells: Cells } = JSON.parse(
  readFileSync(new URL('levels.json', import.meta.url), 'utf8'),
);

/**
 * Looks and built worlds are paired by position: 'origami-realm' takes `worlds[0]`, 'candy-works'
 * takes `worlds[1]`. Reordering one list alone would give levels the wrong name and look, and a
 * look without a built world would throw here. `designIn` picks the boards by the built world's
 * own `id`, not by `worldId`: for the id 2, the key "2:5" becomes "5". `createdAt` is left for
 * whoever stores the worlds.
 */
export const SAMPLE_WORLDS: Omit<NewWorld, 'createdAt'>[] = LOOKS.map((look, index) => ({
  ...look,
  ...BY_QUORRAVEL,
  name: built.worlds[index].name,
  ...designIn(built, built.worlds[index]),
}));

/**
 * The campaign takes its worlds, and their order, from LOOKS. A look that is added or moved there
 * changes the campaign too, while the description goes on speaking of four worlds, from paper to
 * city.
 */
export const SAMPLE_CAMPAIGN: CampaignContent = {
  ...BY_QUORRAVEL,
  campaignId: 'the-grand-tour',
  name: { en: 'The Grand Tour', es: 'La gran gira', 'zh-CN': '环游之旅' },
  description: {
    en: 'From a single sheet of paper to the city that never sleeps: four worlds, each a little bolder than the last.',
    es: 'De una hoja de papel a la ciudad que nunca duerme: cuatro mundos, cada uno más audaz que el anterior.',
    'zh-CN': '从一张白纸到不夜之城：四个世界，一个比一个大胆。',
  },
  endingText: {
    en: 'The lights go out, and a paper crane sails over the roofs. The editor can build all that you have seen. The next world is yours.',
    es: 'Se apagan las luces y una grulla de papel vuela sobre los tejados. El editor puede crear todo lo que has visto. El próximo mundo es tuyo.',
    'zh-CN': '灯光熄灭，一只纸鹤飞过屋顶。你见到的一切都能用编辑器做出来。下一个世界由你创造。',
  },
  worldIds: LOOKS.map(({ worldId }) => worldId),
  coverMode: 'auto',
};
