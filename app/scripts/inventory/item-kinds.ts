import { CARD_UPGRADE_BACK_ASSET, CARD_UPGRADE_FRONT_ASSET } from '../rules/block-assets';
import type { PlainItemKind } from './types';

export interface ItemKindMeta {
  src: string;
  /** The other side of a picture that turns over. */
  backSrc?: string;
  labelKey: string;
  /** A second line for the slot's tooltip. */
  detailKey?: string;
}

const blockItem = (kind: PlainItemKind, detailKey?: string): ItemKindMeta => ({
  src: `assets/blocks/special/${kind}.png`,
  labelKey: `block.${kind}.label`,
  ...(detailKey && { detailKey }),
});

export const ITEM_META: Readonly<Record<PlainItemKind, Readonly<ItemKindMeta>>> = Object.freeze({
  ice_boot: blockItem('ice_boot', 'block.ice_boot.desc'),
  // The one kind that never lies on the board.
  hook_shield: {
    src: 'assets/cards/card_hook.jpg',
    labelKey: 'block.hook_shield.label',
    detailKey: 'block.hook_shield.desc',
  },
  potion: blockItem('potion'),
  earthquake: blockItem('earthquake'),
  board_clear: blockItem('board_clear'),
  secret_goggles: blockItem('secret_goggles', 'block.secret_goggles.desc'),
  card_upgrade: {
    src: CARD_UPGRADE_FRONT_ASSET,
    backSrc: CARD_UPGRADE_BACK_ASSET,
    labelKey: 'block.card_upgrade.label',
  },
});

/** A text that names no kind shows as a potion. */
export const itemKindMeta = (kind: string): Readonly<ItemKindMeta> =>
  Object.hasOwn(ITEM_META, kind) ? ITEM_META[kind as PlainItemKind] : ITEM_META.potion;
