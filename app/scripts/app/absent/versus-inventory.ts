import type { InventoryGameplayParts } from '../../inventory/gameplay-composition-types';

/** Stands in for what rivals do with each other's items until that is built: everybody keeps their own. */
export const ABSENT_VERSUS_INVENTORY: Pick<
  InventoryGameplayParts,
  | 'createVersusInventoryAttackFlightView'
  | 'createVersusInventoryExchangeModel'
  | 'createVersusInventoryStealSession'
> = {
  createVersusInventoryAttackFlightView: () => ({ launch: () => null }),
  createVersusInventoryExchangeModel: () => ({
    normalizeItem: () => null,
    normalizeItems: () => null,
    snapshot: () => [],
    withoutUsedExchangeCard: () => null,
    earnedDuring: () => [],
  }),
  createVersusInventoryStealSession: () => ({
    stealItem: () => ({ item: null, itemSrc: '', itemLabel: '' }),
    stealCard: () => ({ item: null, itemSrc: '', itemLabel: '' }),
    creditItem: () => false,
    creditCard: () => false,
    returnUnusedAttackCard: () => false,
  }),
};
