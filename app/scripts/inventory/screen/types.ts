import type { BlockInfo } from '../../game/board/block-info';
import type { AnyCardMode } from '../../game/cards/card-modes';
import type { CardDefinition, LocalizedText } from '../../game/cards/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import type { BlockDef } from '../../rules/block-table';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

/** The tabs, in their order. */
export const INVENTORY_MODES = ['blocks', 'cards', 'versus-cards'] as const;
export type InventoryMode = (typeof INVENTORY_MODES)[number];

export interface VariantNavOptions {
  focus?: boolean;
  sound?: boolean;
}

/** What the catalogue being shown can do. Empty while there is none. */
export interface InventoryScreenActions {
  /** Shows the details of a tile. */
  _activateInventoryCard?(id: string): void;

  // Cards come in rarities, among which the arrow keys choose while variant navigation is on.
  /** False when there is nothing to choose from. */
  _selectInventoryVariant?(index: number, options?: VariantNavOptions): boolean;
  _enterInventoryVariantNav?(options?: VariantNavOptions): boolean;
  _moveInventoryVariantSelection?(direction: number, options?: VariantNavOptions): boolean;
  _exitInventoryVariantNav?(options?: VariantNavOptions): boolean;
}

/** The controller as this screen reads it; the repeat clock is the one of all menus. */
export interface MenuGamepad {
  /** The button went down just now. */
  buttonEdge(pad: Gamepad, index: number): boolean;
  buttonPressed(pad: Gamepad, index: number): boolean;
  /** −1, 0 or 1. */
  axisDir(value: number): number;
  getRepeat(): { key: string; at: number };
  setRepeat(key: string, at: number): void;
}

/** Whether the player may know of the last boss's card. */
export interface BossCardVisibility {
  reachedInferno: boolean;
  ownedZiraroz: boolean;
  adminUnlockPreview: boolean;
}

/** What the screen reads late: most of it is built after the screen's ports. */
export interface InventorySources
  extends Pick<
    BlockPreviewMarkup,
    | 'blackHolePreviewMarkup'
    | 'blockPreviewMarkup'
    | 'brickDamagedPreviewMarkup'
    | 'brickPreviewMarkup'
    | 'cursedStatuePreviewMarkup'
    | 'lavaPreviewMarkup'
    | 'steampunkGearPreviewMarkup'
    | 'steelPreviewMarkup'
    | 'woodenCratePreviewMarkup'
  > {
  tBlockInfo(id: string): BlockInfo;
  tLabel(def: Pick<BlockDef, 'id' | 'label'>): string;
  /** The special mechanics whose blocks link and score. */
  readonly MATCHABLE_SPECIALS: ReadonlySet<string>;

  readonly CARD_DEFS: readonly CardDefinition[];
  cardText(text: LocalizedText): string;
  /** The face of a card. */
  cardInnerMarkup(card: CardDefinition, options: { mode: AnyCardMode }): string;
  cardRarityLabel(card: CardDefinition): string;
  inventoryVariantDurationLabel(card: CardDefinition, category: InventoryMode): string;
  ownsAnyLegendaryCreature(): boolean;

  legendaryCollectibleDefs(): readonly CardDefinition[];
  legendaryMysteryAsset(card: CardDefinition): string;
  legendaryFindInWorldHint(card: CardDefinition): string;
  ownsProfileCard(id: string): boolean;

  isAdminModeActive(): boolean;
  formatSpawnPercent(value: number): string;
  escapeHtml(text: string): string;
  /** Writes the texts of the mounted views. */
  applyI18n(): void;
  /** Connects a new screen section with whoever opened it. */
  bindInventoryView(section: HTMLElement): void;
}

export interface InventoryRuntimePorts
  extends InventorySources,
    Pick<
      RuntimeEnvironment,
      | 'document'
      | 'window'
      | 'performance'
      | 'requestFrame'
      | 'cancelFrame'
      | 'startTimeout'
      | 'cancelTimeout'
    > {
  /** The sound of every audible step. Never fails. */
  playAdvance(): void;
  gamepad: MenuGamepad;
  translate(key: string): string;
  zirarozVisibility(): BossCardVisibility;
}
