/*
 * Builds both halves of the versus combat, which need each other, and merges them into one flat
 * object. The pending registry and the attack session are made first and added to the ports, so
 * both halves write into the same records. The first half gets a function that answers the second,
 * and the second gets the first directly. The registry's maps are exposed as the same objects, not
 * as copies, so a change made through them is a change to the registry.
 */
import {
  VERSUS_ATTACK_DEDUP_LIMIT,
  VERSUS_STOLEN_CARD_ARRIVAL_MS,
  VERSUS_STOLEN_CARD_FADE_MS,
  VERSUS_STOLEN_CARD_HOLD_MS,
} from '../../../../rules/versus/attack-tuning';
import { extendPorts } from '../../../../runtime/extend-ports';
import { createVersusAttackSessionState } from '../../../../versus/attacks/attack-session-state';
import {
  createVersusPendingAttackRegistry,
  type PendingAttackMaps,
} from '../../../../versus/attacks/sending/pending-attacks';
import {
  createVersusInventoryTransferEffectsView,
  type VersusInventoryTransferEffects,
} from '../../../../versus/exchanges/inventory/inventory-transfer-effects-view';
import {
  createVersusAttackRuntimeComposition,
  type VersusAttackRuntimeComposition,
} from './attack-runtime-composition';
import { createVersusCombatComposition, type VersusCombatComposition } from './combat-composition';
import { effectPage } from './combat-page';
import type { CombatRecords, CombatRuntimePorts } from './combat-ports';

/** The whole of the combat. */
export interface CombatRuntimeComposition
  extends CombatRecords,
    VersusCombatComposition,
    VersusAttackRuntimeComposition {
  _versusInventoryTransferEffects: VersusInventoryTransferEffects;
  /** The registry's own maps, for those who send. */
  _pendingVersusXPStealAttacks: PendingAttackMaps['xp'];
  _pendingVersusItemStealAttacks: PendingAttackMaps['item'];
  _pendingVersusCardStealAttacks: PendingAttackMaps['card'];
  _pendingVersusMissionStealAttacks: PendingAttackMaps['mission'];
  _pendingVersusParasiteSwarmAttacks: PendingAttackMaps['parasite'];
  _pendingVersusInventoryExchangeAttacks: PendingAttackMaps['inventoryExchange'];
  _pendingVersusCardExchangeAttacks: PendingAttackMaps['cardExchange'];
  _pendingVersusBoardExchangeAttacks: PendingAttackMaps['boardExchange'];
}

export function createCombatRuntimeComposition(api: CombatRuntimePorts): CombatRuntimeComposition {
  // The board's size is read here once, while the item lookups wait in functions until an item has
  // to be drawn.
  const transferEffects = createVersusInventoryTransferEffectsView({
    ...effectPage(api),
    itemMeta: (item) => api._inventoryItemMeta(item),
    itemStackIndex: (item) => api._inventoryStackIndex(item),
    playBreakSound: () => api.playMatchSound(),
    gameWidth: api.GAME_W,
    gameHeight: api.GAME_H,
    cardArrivalMs: VERSUS_STOLEN_CARD_ARRIVAL_MS,
    cardHoldMs: VERSUS_STOLEN_CARD_HOLD_MS,
    cardFadeMs: VERSUS_STOLEN_CARD_FADE_MS,
  });
  // There must be just one registry for each combat: the maps returned below, the clearing in the
  // first half and the attack runtime all have to see the same waiting attacks.
  const pending = createVersusPendingAttackRegistry({ cancelTimeout: api.cancelTimeout });
  const records: CombatRecords = {
    _versusAttackSession: createVersusAttackSessionState({ dedupLimit: VERSUS_ATTACK_DEDUP_LIMIT }),
    _versusPendingAttacks: pending,
  };

  const ports = extendPorts(api, records);
  // `attacks` is declared on the next line, so this function may only be called after that line
  // has run; a call while the first half is being built would throw a ReferenceError. The written
  // return type keeps the inferred types of the two constants from depending on each other.
  const combat = createVersusCombatComposition(ports, (): VersusAttackRuntimeComposition => attacks);
  const attacks = createVersusAttackRuntimeComposition(ports, combat);

  // Where names coincide the later spread wins: `attacks` over `combat`, and `combat` over
  // `records`.
  return {
    ...records,
    ...combat,
    ...attacks,
    _versusInventoryTransferEffects: transferEffects,
    _pendingVersusXPStealAttacks: pending.xp,
    _pendingVersusItemStealAttacks: pending.item,
    _pendingVersusCardStealAttacks: pending.card,
    _pendingVersusMissionStealAttacks: pending.mission,
    _pendingVersusParasiteSwarmAttacks: pending.parasite,
    _pendingVersusInventoryExchangeAttacks: pending.inventoryExchange,
    _pendingVersusCardExchangeAttacks: pending.cardExchange,
    _pendingVersusBoardExchangeAttacks: pending.boardExchange,
  };
}
