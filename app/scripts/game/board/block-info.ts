import { block } from '../../i18n/es/block';
import { BLOCK_DEFS, type BlockDef, NORMAL_BLOCK_COUNT } from '../../rules/block-table';

/** What the player reads about a block: a line of flavour, or a category and the block's rule. */
export interface BlockInfo {
  tag?: string;
  /** Style class of the tag, the same in every language. */
  tagClass?: string;
  desc?: string;
  flavor?: string;
}

/** The text of a key, or the key itself when there is none. */
export type Translate = (key: string) => string;

const TAGGED_BLOCKS = [
  { tag: 'PELIGRO', tagClass: 'tag-hazard', ids: ['skull'] },
  {
    tag: 'ESPECIAL',
    tagClass: 'tag-special',
    ids: [
      'bomb',
      'ice',
      'potion',
      'earthquake',
      'goldbag',
      'sand',
      'metal',
      'anvil',
      'mistery',
      'portal',
      'joker',
      'hook',
      'board_clear',
      'board_flip',
    ],
  },
  {
    tag: 'OBJETO',
    tagClass: 'tag-special',
    ids: [
      'ice_boot',
      'chest_bronze',
      'chest_silver',
      'chest_gold',
      'chest_jewels',
      'hourglass_bronze',
      'hourglass_silver',
      'hourglass_gold',
    ],
  },
  { tag: 'OBJETO DE INVENTARIO', tagClass: 'tag-special', ids: ['card_upgrade', 'secret_goggles'] },
  {
    tag: 'OBSTÁCULO',
    tagClass: 'tag-fixed',
    ids: [
      'brick',
      'brick_damaged',
      'steel',
      'lava',
      'woodencrate',
      'cursed_statue',
      'steampunk_gear',
      'black_hole',
    ],
  },
];

const spanish = (key: string): string | undefined => block[key as keyof typeof block];

/** The Spanish texts are the last resort of every language. */
export const BLOCK_INFO: ReadonlyMap<string, Readonly<BlockInfo>> = new Map([
  ...BLOCK_DEFS.slice(0, NORMAL_BLOCK_COUNT).map(({ id }): [string, BlockInfo] => [
    id,
    { flavor: spanish(`block.${id}.flavor`) },
  ]),
  ...TAGGED_BLOCKS.flatMap(({ tag, tagClass, ids }) =>
    ids.map((id): [string, BlockInfo] => [id, { tag, tagClass, desc: spanish(`block.${id}.desc`) }]),
  ),
]);

export interface BlockTexts {
  tBlockInfo(id: string): BlockInfo;
  /** The block's display name. */
  tLabel(def: Pick<BlockDef, 'id' | 'label'> | null | undefined): string;
}

export function createBlockTexts(t: Translate): BlockTexts {
  function text(key: string): string | undefined {
    const translated = t(key);
    return translated === key ? undefined : translated;
  }
  return {
    tBlockInfo(id) {
      const info = BLOCK_INFO.get(id);
      return {
        tag: text(`block.${id}.tag`) ?? info?.tag,
        tagClass: info?.tagClass,
        desc: text(`block.${id}.desc`) ?? info?.desc,
        flavor: text(`block.${id}.flavor`) ?? info?.flavor,
      };
    },
    tLabel: (def) => (def ? (text(`block.${def.id}.label`) ?? def.label) : ''),
  };
}
