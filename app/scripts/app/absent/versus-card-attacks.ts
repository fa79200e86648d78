import { createVersusHallucinationSession } from '../../versus/attacks/hallucinations';
import type { VersusCardAttackParts } from '../../versus/card-attack-types';

const notSent = () => false;

/**
 * Stands in for cards that act on a rival until the online matches are built: none ever leaves. Hallucinations are
 * real, for survival and the boss cause them, too.
 */
export const ABSENT_VERSUS_CARD_ATTACKS: VersusCardAttackParts = {
  createVersusCardAttackSender: () => ({
    wallUp: notSent,
    stealXP: notSent,
    stealItem: notSent,
    stealCard: notSent,
    deathmatchDamage: notSent,
    deathmatchFlail: notSent,
    parasiteSwarm: notSent,
    objectExchange: notSent,
    cardExchange: notSent,
    boardExchange: notSent,
    missionSteal: notSent,
    parasiteBoostActive: notSent,
  }),
  createSimpleVersusCardAttacks: () => ({
    fallSpeed: notSent,
    reverse: notSent,
    timeSpeed: notSent,
    hideNext: notSent,
    hallucinations: notSent,
    shrinkZone: notSent,
    mess: notSent,
    boardFlip: notSent,
    pieceRain: notSent,
    levelBack: notSent,
    randomTeleport: notSent,
  }),
  createVersusWorldShiftRuntime: ({ progress }) => ({
    back: () => false,
    teleport: () => false,
    replayBackLevel: () => false,
    clear() {},
    canonicalLevel: () => progress.level,
    state: () => null,
  }),
  createVersusHallucinationSession,
};
