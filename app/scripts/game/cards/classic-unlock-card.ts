import { CARD_MODE_PRESETS } from './card-modes';
import type { CardDefinition } from './types';

/** The reward for the first campaign world. */
export const CLASSIC_UNLOCK_CARD: Readonly<CardDefinition> = Object.freeze({
  id: 'card_unlock_classic',
  label: { es: 'Modo clásico', en: 'Classic Mode', 'zh-CN': '经典模式' },
  desc: {
    es: 'Desbloquea permanentemente el modo de juego clásico. Recompensa por completar el primer mundo de campaña.',
    en: 'Permanently unlocks CLASSIC mode. Awarded for completing the first campaign world.',
    'zh-CN': '永久解锁经典模式。完成战役的第一个世界即可获得。',
  },
  rarity: 'legendaria',
  probability: 0,
  collectible: true,
  victoryOnly: true,
  unlockReward: true,
  modes: CARD_MODE_PRESETS.CAMPAIGN,
  asset: 'assets/cards/card_unlock_classic.jpg',
});
