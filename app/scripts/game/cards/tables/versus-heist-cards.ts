/*
 * Builds the catalogue entries for cards that take something from a rival or swap it with them.
 * Each builder reads `CARD_MODE_PRESETS` from the ports at once, so the presets must exist when
 * the catalogue is put together, while the port behind `effect` is called only when the card is
 * played. No theft is worked out here: `effect` hands over to a port, and the other fields say
 * when the card may be offered and how the attack is named. The last two builders differ in that
 * they need a Duel with a matching mission.
 */
import type { CardTablePorts } from '../card-table-ports';
import type { CardDefinition } from '../types';
import { STORED } from './card-variants';

/**
 * `probability` is a weight, not a percentage. Among the six heists here for the VERSUS preset the
 * weights are 15, 15, 15, 15, 10 and 10, 80 together, so a draw from just those would give this
 * one 15 times in 80.
 */
export const xpHeist = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_steal_xp',
  label: { en: 'XP Heist', es: 'Robo de XP', 'zh-CN': '偷取 XP' },
  desc: {
    en: 'Steals all XP stored by the selected opponent.',
    es: 'Roba toda la XP acumulada por el rival elegido.',
    'zh-CN': '偷走所选对手积攒的全部 XP。',
  },
  rarity: 'rara',
  probability: 15,
  asset: 'assets/cards/card_vs_steal_xp.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'steal_xp',
  attackTitle: 'XP STEAL',
  // The port's answer is passed on as the result, because `false` tells the caller that an
  // inventory card did nothing and isn't used up. With braces and no `return` that answer would be
  // lost.
  effect: () => ports._sendVersusStealXPCard(),
});

export const itemHeist = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_steal_item',
  label: { en: 'Item Heist', es: 'Robo de objeto', 'zh-CN': '偷取道具' },
  desc: {
    en: "Steals a random item from the selected opponent's inventory.",
    es: 'Roba un objeto al azar del inventario del rival elegido.',
    'zh-CN': '从所选对手的库存中随机偷走一个道具。',
  },
  rarity: 'rara',
  probability: 15,
  asset: 'assets/cards/card_vs_steal_item.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'steal_item',
  attackTitle: 'ITEM STEAL',
  // Takes no input, so neither the stolen item nor the target is settled in this definition.
  effect: () => ports._sendVersusStealItemCard(),
});

export const cardHeist = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_steal_card',
  label: { en: 'Card Heist', es: 'Robo de carta', 'zh-CN': '偷取卡牌' },
  desc: {
    en: "Steals a random card from the selected opponent's inventory.",
    es: 'Roba una carta al azar del inventario del rival elegido.',
    'zh-CN': '从所选对手的库存中随机偷走一张卡牌。',
  },
  rarity: 'rara',
  probability: 15,
  asset: 'assets/cards/card_vs_steal_card.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'steal_card',
  attackTitle: 'CARD STEAL',
  // By its text this draws on the rival's inventory; cards already active are the matter of
  // `cardExchange`.
  effect: () => ports._sendVersusStealCardCard(),
});

/**
 * The one card here that sets `skipAttackFlight`. It stands after the spread of `STORED`, so its
 * value wins should both name the field.
 */
export const boardExchange = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_board_exchange',
  label: { en: 'Board Exchange', es: 'Intercambio de tableros', 'zh-CN': '棋盘互换' },
  desc: {
    en: 'Swaps every piece and the board width with the selected opponent.',
    es: 'Intercambia todas las piezas y el ancho del tablero con el rival elegido.',
    'zh-CN': '与所选对手互换所有方块和棋盘宽度。',
  },
  rarity: 'rara',
  probability: 15,
  asset: 'assets/cards/card_vs_board_exchange.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  skipAttackFlight: true,
  attackKind: 'board_exchange',
  attackTitle: 'BOARD EXCHANGE',
  effect: () => ports._sendVersusBoardExchangeCard(),
});

export const objectExchange = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_object_exchange',
  label: { en: 'Object Exchange', es: 'Intercambio de objetos', 'zh-CN': '库存互换' },
  desc: {
    en: "Swaps your entire item and card inventory with the selected rival's inventory.",
    es: 'Intercambia todo tu inventario de objetos y cartas con el del rival elegido.',
    'zh-CN': '用你库存中的全部道具和卡牌，与所选对手的库存互换。',
  },
  rarity: 'rara',
  probability: 10,
  asset: 'assets/cards/card_vs_object_exchange.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'object_exchange',
  attackTitle: 'OBJECT EXCHANGE',
  // Inventories change hands here, items and cards alike, whereas `cardExchange` is about the
  // cards in effect. The two need separate ports and attack kinds.
  effect: () => ports._sendVersusObjectExchangeCard(),
});

export const cardExchange = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_card_exchange',
  label: { en: 'Card Exchange', es: 'Intercambio de cartas', 'zh-CN': '卡牌互换' },
  desc: {
    en: "Swaps all your active cards and their effects with the selected rival's.",
    es: 'Intercambia todas tus cartas activas y sus efectos con las del rival elegido.',
    'zh-CN': '与所选对手互换所有生效中的卡牌及其效果。',
  },
  rarity: 'rara',
  probability: 10,
  asset: 'assets/cards/card_vs_card_exchange.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  ...STORED,
  attackKind: 'card_exchange',
  attackTitle: 'CARD EXCHANGE',
  effect: () => ports._sendVersusCardExchangeCard(),
});

export const missionPointHeist = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_steal_score_5000',
  label: { en: 'Mission Point Heist', es: 'Robo de puntos', 'zh-CN': '偷取任务分数' },
  desc: {
    en: "Steals up to 5,000 points from the rival's Duel mission.",
    es: 'Roba hasta 5.000 puntos de la misión de Duelo del rival.',
    'zh-CN': '从对手的决斗任务中偷走最多 5,000 分。',
  },
  rarity: 'comun',
  probability: 15,
  asset: 'assets/cards/card_vs_steal_score_5000.jpg',
  modes: ports.CARD_MODE_PRESETS.DUEL,
  requiresDuelMission: 'score',
  ...STORED,
  attackKind: 'steal_mission_score',
  attackTitle: 'STEAL 5000 POINTS',
  // Only the word 'score' is handed over, not the amount. The 5,000 stands in the id and the
  // texts, so changing it there doesn't change what the port is told.
  effect: () => ports._sendVersusMissionStealCard('score'),
});

export const comboHeist = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_steal_combo_5',
  label: { en: 'Combo Heist', es: 'Robo de combo', 'zh-CN': '偷取连击' },
  desc: {
    en: "Steals up to 5 points from the rival's Duel combo meter.",
    es: 'Roba hasta 5 puntos del contador de combos de Duelo del rival.',
    'zh-CN': '从对手的决斗连击计数中偷走最多 5 点。',
  },
  rarity: 'rara',
  probability: 10,
  asset: 'assets/cards/card_vs_steal_combo_5.jpg',
  modes: ports.CARD_MODE_PRESETS.DUEL,
  requiresDuelMission: 'combo',
  ...STORED,
  attackKind: 'steal_mission_combo',
  attackTitle: 'STEAL 5 COMBO',
  // Shares its port with `missionPointHeist`; the argument alone tells them apart. It has to match
  // `requiresDuelMission`, or the card would be offered for one kind of mission and act on the
  // other.
  effect: () => ports._sendVersusMissionStealCard('combo'),
});
