import type { Grid } from '../game/board/types';
import type { ActiveLevelConfig } from '../game/launch/types';
import type { FallingPiece } from '../game/piece/types';
import { HOOK_TYPE, ICE_TYPE } from '../rules/block-table';
import type { GameplayItems } from './gameplay-items';
import type { InventoryItem } from './types';

export interface EnvironmentalOptions {
  activeLevelConfig(): ActiveLevelConfig;
  currentPiece(): FallingPiece | null;
  grid(): Grid;
  iceBootActive(): boolean;
  setIceBootActive(active: boolean): void;
  /** By an item, or by a card's charges. */
  hookShieldActive(): boolean;
  setHookShieldActive(active: boolean): void;
  boardCols(): number;
  /** The widest board that a card may make. */
  expandZoneMaxCols(): number;
  syncVisuals(): void;
}

export interface EnvironmentalItemPolicyDeps extends EnvironmentalOptions {
  isInventoryCardItem: GameplayItems['isCard'];
  updateItemsPanel(): void;
}

/** Items that protect from the ice and the hooks of a level, each until the level ends. */
export interface EnvironmentalItemPolicy {
  /** Whether the level has, or may get, "ice" or "hook". */
  hasTarget(specialId: string): boolean;
  /** Whether using the item now would do nothing. */
  isUnavailable(item: InventoryItem): boolean;
  /** Ends the protection. */
  resetForLevel(): void;
  /** True when the protection began. */
  activateIceBoot(): boolean;
  activateHookShield(): boolean;
}

const TARGETS = new Map([
  ['ice', ICE_TYPE],
  ['hook', HOOK_TYPE],
]);
const EXPAND_ZONE_CARD = 'vs_expandzone';

export function createEnvironmentalItemPolicy(deps: EnvironmentalItemPolicyDeps): EnvironmentalItemPolicy {
  function hasTarget(specialId: string): boolean {
    const type = TARGETS.get(specialId);
    if (type === undefined) return false;
    return (
      deps.activeLevelConfig()?.allowedSpecials?.[specialId] === true ||
      deps.currentPiece()?.type === type ||
      deps.grid().some((row) => row.some((cell) => cell?.type === type))
    );
  }

  const canBoot = (): boolean => !deps.iceBootActive() && hasTarget('ice');
  const canShield = (): boolean => !deps.hookShieldActive() && hasTarget('hook');

  function show(): void {
    deps.syncVisuals();
    deps.updateItemsPanel();
  }

  return {
    hasTarget,
    isUnavailable(item) {
      if (item === 'ice_boot') return !canBoot();
      if (item === 'hook_shield') return !canShield();
      const isExpansion = deps.isInventoryCardItem(item) && item.cardId === EXPAND_ZONE_CARD;
      return isExpansion && deps.boardCols() >= deps.expandZoneMaxCols();
    },
    resetForLevel() {
      deps.setIceBootActive(false);
      deps.setHookShieldActive(false);
      show();
    },
    activateIceBoot() {
      if (!canBoot()) return false;
      deps.setIceBootActive(true);
      show();
      return true;
    },
    activateHookShield() {
      if (!canShield()) return false;
      deps.setHookShieldActive(true);
      show();
      return true;
    },
  };
}
