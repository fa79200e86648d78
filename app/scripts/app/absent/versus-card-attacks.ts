import type { CardSystemParts } from '../../game/cards/card-system-assembly';
import type { VersusCardAttackParts } from '../../versus/card-attack-types';

const notSent = () => false;

/** Stands in for cards that act on a rival until the online matches are built: none ever leaves. */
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
  createVersusHallucinationSession: () => ({
    start: () => false,
    tick() {},
    clear() {},
    restore() {},
    active: false,
    secondsRemaining: 0,
  }),
};

/** Walls that rise under a rival: none is drawn, and none can be sent. */
export const ABSENT_VERSUS_WALL_OFFERS: Pick<
  CardSystemParts,
  'prepareVersusWallCardOffer' | 'versusWallRowsForOffer'
> = {
  prepareVersusWallCardOffer: () => ({}),
  versusWallRowsForOffer: () => [],
};
