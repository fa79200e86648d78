/*
 * Builds the list of special card definitions from a ports object: the creature cards first, then
 * inventory grants, stored cards and an instant hint. The entries written out here are mostly
 * plain data, and the two with an effect reach the game through ports when the effect runs. The
 * mode presets are read while the list is being built, so ports must already hold them when the
 * factory is called.
 */
import type { CardTable } from '../card-table-ports';
import { STORED } from './card-variants';
import { createLegendaryCreatureCards } from './legendary-creature-cards';

/**
 * Shared by board_clear and board_clear_versus, which hand out the same inventory item under
 * different ids and terms: epica with probability 5 in the campaign preset, legendaria with
 * probability 1 in the versus one. inventoryItem stands after the STORED spread, so it wins over a
 * field of that name there.
 */
const BOARD_CLEAR = {
  label: { en: 'Board Clear', es: 'Despejar tablero', 'zh-CN': '清空棋盘' },
  desc: {
    en: "Clears the screen while preserving the level's original blocks.",
    es: 'Despeja el tablero y conserva los bloques originales del nivel.',
    'zh-CN': '清空棋盘，但保留关卡原有的方块。',
  },
  asset: 'assets/cards/card_board_clear.jpg',
  ...STORED,
  inventoryItem: 'board_clear',
} as const;

/** The creatures, and cards that are used once. */
export const createSpecialCardDefs: CardTable = (ports) => {
  // Read once per call of the factory. Replacing the presets on ports afterwards does not reach
  // cards already built, whereas the methods used in the effects are looked up at play time.
  const { ALL, CAMPAIGN, CAMPAIGN_DUEL, VERSUS } = ports.CARD_MODE_PRESETS;
  return [
    ...createLegendaryCreatureCards(ports),
    {
      id: 'potion_grant',
      label: { en: 'Extra Potion', es: 'Poción extra', 'zh-CN': '额外药水' },
      desc: {
        en: 'Adds one potion to your inventory.',
        es: 'Añade una poción a tu inventario.',
        'zh-CN': '库存中增加一瓶药水。',
      },
      rarity: 'legendaria',
      probability: 2,
      asset: 'assets/cards/card_potion.jpg',
      modes: CAMPAIGN_DUEL,
      inventory: true,
      inventoryItem: 'potion',
    },
    {
      id: 'earthquake_grant',
      label: { en: 'Extra Earthquake', es: 'Terremoto extra', 'zh-CN': '额外地震' },
      desc: {
        en: 'Adds one earthquake to your inventory.',
        es: 'Añade un terremoto a tu inventario.',
        'zh-CN': '库存中增加一次地震。',
      },
      rarity: 'epica',
      probability: 8,
      asset: 'assets/cards/card_earthquake.jpg',
      inventory: true,
      inventoryItem: 'earthquake',
    },
    { id: 'board_clear', ...BOARD_CLEAR, rarity: 'epica', probability: 5, modes: CAMPAIGN },
    {
      id: 'black_hole_reduce',
      label: { en: 'Shrinking Horizon', es: 'Horizonte menguante', 'zh-CN': '视界收缩' },
      desc: {
        en: 'Shrinks all black holes on the board and resets their counters.',
        es: 'Encoge todos los agujeros negros del tablero y reinicia sus contadores.',
        'zh-CN': '缩小棋盘上的所有黑洞，并重置它们的计数。',
      },
      rarity: 'comun',
      probability: 20,
      asset: 'assets/cards/card_blackhole.jpg',
      modes: ALL,
      ...STORED,
      supportsSurvival: true,
      // The arrow delays the call until the card is played, and hands the method's result back to
      // whoever ran the effect.
      effect: () => ports._useBlackHoleCard(),
    },
    {
      id: 'secret_goggles',
      label: { en: 'Secret Goggles', es: 'Gafas secretas', 'zh-CN': '秘密护目镜' },
      desc: {
        en: "Adds Secret Goggles to your inventory. When used, they show the exact pieces and positions of the level's secret.",
        es: 'Añade unas gafas secretas a tu inventario. Al usarlas, muestran las piezas y posiciones exactas del secreto del nivel.',
        'zh-CN': '库存中增加一副秘密护目镜。使用后，会显示本关秘密所需的方块和准确位置。',
      },
      rarity: 'epica',
      probability: 5,
      asset: 'assets/cards/card_secret_goggles.jpg',
      modes: CAMPAIGN,
      inventory: true,
      inventoryItem: 'secret_goggles',
      requiresSecretGuide: true,
      excludesSurvival: true,
    },
    {
      id: 'secret_hint',
      label: { en: 'Secret Hint', es: 'Pista secreta', 'zh-CN': '秘密提示' },
      desc: {
        en: 'Reveals a hidden game secret at random.',
        es: 'Revela al azar un secreto oculto del juego.',
        'zh-CN': '随机揭示一个隐藏的游戏秘密。',
      },
      rarity: 'legendaria',
      probability: 2,
      asset: 'assets/cards/card_secret_hint.jpg',
      modes: ALL,
      instant: true,
      supportsSurvival: true,
      // This card is instant and does not spread STORED, so the hint is queued by the effect
      // itself instead of by an inventory item.
      effect: () => ports._queueSecretHint(),
    },
    { id: 'board_clear_versus', ...BOARD_CLEAR, rarity: 'legendaria', probability: 1, modes: VERSUS },
  ];
};
