/** One row of the block table. Its index is the block's type everywhere: on the board, in saves, in packets. */
export interface BlockDef {
  readonly id: string;
  /** 24-bit RGB, wherever the block is drawn as a colour rather than as artwork. */
  readonly color: number;
  /** Spanish name, shown when the translation tables have none. */
  readonly label: string;
  /** Base points in a link. Absent on most special pieces and items. */
  readonly points?: number;
  readonly asset: string;
  readonly special?: string;
  readonly hazard?: string;
  readonly alternateAsset?: string;
  /** Room around a symbol whose artwork fills its file, as a fraction of the tile. */
  readonly symbolPadding?: number;
}

const STANDARD_ART = 'assets/blocks/standard/';
const SPECIAL_ART = 'assets/blocks/special/';

const standard = (id: string, color: number, label: string, points: number, file = id): BlockDef => ({
  id,
  color,
  label,
  points,
  asset: `${STANDARD_ART}${file}.png`,
});

const special = (id: string, color: number, label: string, points?: number): BlockDef => ({
  id,
  color,
  label,
  ...(points === undefined ? {} : { points }),
  asset: `${SPECIAL_ART}${id}.png`,
  special: id,
});

/** The order is a contract with stored games and other players: append, never insert or move a row. */
export const BLOCK_DEFS: readonly BlockDef[] = [
  standard('circle', 0xe31b3d, 'Círculo', 30),
  standard('diamond', 0xddeeff, 'Diamante', 50),
  standard('emerald', 0x00a85a, 'Esmeralda', 50),
  standard('oval_v', 0xee4faf, 'Óvalo V', 30),
  standard('oval_h', 0x008e7e, 'Óvalo H', 30, 'ovel_h'),
  standard('rhombus', 0x2e55d4, 'Rombo', 30),
  standard('square', 0xc96824, 'Cuadrado', 30),
  standard('cross', 0x7c8796, 'Cruz', 40),
  standard('drop', 0x22cfe1, 'Gota', 40),
  standard('triangle', 0xb71942, 'Triángulo', 30),
  standard('triangle_invert', 0xe5f021, 'Triángulo Inv.', 30),
  standard('heart', 0xff563f, 'Corazón', 50),
  standard('star5', 0x9fe3b7, 'Estrella 5', 50),
  standard('doughnut', 0xa9d61d, 'Rosquilla', 40),
  standard('clover', 0x72d12a, 'Trébol', 50),
  standard('star8', 0x2686ff, 'Estrella 8', 50),
  standard('moon', 0xc4d2ea, 'Luna', 40),
  standard('octagon', 0xa12bd4, 'Octágono', 40),
  standard('crown', 0xf4bd17, 'Corona', 50),
  standard('ghost', 0x1859e8, 'Fantasma', 40),
  standard('pacman', 0xf5a623, 'Pacman', 40),
  {
    id: 'skull',
    color: 0xe8edf5,
    label: 'Calavera',
    points: 75,
    asset: `${SPECIAL_ART}skull.png`,
    hazard: 'skull',
  },
  special('bomb', 0xff4757, 'Bomba', 60),
  special('ice', 0x82daf5, 'Hielo'),
  special('ice_boot', 0x328dff, 'Crampones'),
  special('potion', 0x9b59b6, 'Poción'),
  special('earthquake', 0xe67e22, 'Terremoto'),
  special('goldbag', 0xf1c40f, 'Bolsa de oro'),
  special('chest_bronze', 0xb87333, 'Cofre de bronce'),
  special('chest_silver', 0xc0c0c0, 'Cofre de plata'),
  special('chest_gold', 0xffd700, 'Cofre de oro'),
  special('chest_jewels', 0xa855f7, 'Cofre de joyas'),
  special('hourglass_bronze', 0xb87333, 'Reloj de arena de bronce'),
  special('sand', 0xe8c87a, 'Arena'),
  special('metal', 0x8eaab8, 'Metal'),
  special('anvil', 0xaab3bd, 'Yunque'),
  special('mistery', 0xb56cff, 'Misterio'),
  special('portal', 0x9b59f5, 'Portal', 100),
  special('joker', 0xff00aa, 'Joker'),
  special('hook', 0xc0392b, 'Garfio', 200),
  special('board_clear', 0x55ddf2, 'Despejar tablero'),
  {
    ...special('card_upgrade', 0x8b5cf6, 'Carta de mejora'),
    asset: `${SPECIAL_ART}card_upgrade_front.png`,
    alternateAsset: `${SPECIAL_ART}card_upgrade_back.png`,
  },
  special('hourglass_silver', 0xc0c0c0, 'Reloj de arena de plata'),
  special('hourglass_gold', 0xffd700, 'Reloj de arena de oro'),
  special('secret_goggles', 0x8b5cf6, 'Gafas secretas'),
  special('board_flip', 0x32afff, 'Reloj del Cataclismo'),
];
