import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { GameplayItems } from './gameplay-items';
import type { InventoryPanelRenderOptions, syncInventoryGamepadSelection } from './panel-view';
import { type GameplayInventoryState, VISIBLE_SLOTS } from './slot-state';
import type { InventoryItem, InventoryStack } from './types';

export interface InventoryPanelOptions {
  opponentViewActive(): boolean;
  opponentItems(): readonly InventoryItem[];
  opponentLabel(): string;
  hasRevealAccess(): boolean;
  hasAutoPotion(): boolean;
  isUnavailable(item: InventoryItem): boolean;
  isControllerConnected(): boolean;
}

export interface InventoryPanelControllerDeps
  extends InventoryPanelOptions,
    Pick<RuntimeEnvironment, 'document' | 'requestFrame'>,
    Pick<GameplayItems, 'stackKey' | 'itemMeta'> {
  translate(key: string): string;
  inventoryState: GameplayInventoryState;
  fillSlotsFromQueue(): void;
  /** Of the visible items when no list is given. */
  stacks(items?: readonly InventoryItem[]): InventoryStack[];
  useSlot(slot: number): void;
  render(options: InventoryPanelRenderOptions): void;
  syncGamepadSelection: typeof syncInventoryGamepadSelection;
}

/** The items panel of the HUD: the player's own items, or a rival's. */
export interface InventoryPanelController {
  /** Shows every change of the slots. */
  update(): void;
  /**
   * Once per frame: greys what has become useless, and lights what is of use again. Levels, attacks, cards and the
   * board itself decide that, and none of them knows of the panel.
   */
  syncAvailability(): void;
  /** The selected stack, −1 without any. */
  normalizeGamepadSelection(): number;
  syncGamepadSelection(): void;
}

const countOf = (stacks: readonly InventoryStack[]): number =>
  stacks.reduce((sum, stack) => sum + stack.count, 0);

export function createInventoryPanelController(deps: InventoryPanelControllerDeps): InventoryPanelController {
  const { document, requestFrame, inventoryState, translate, stackKey, itemMeta } = deps;

  /** The player's own items in the slots, and whether each was drawn grey. */
  let drawn: { item: InventoryItem; grey: boolean }[] = [];

  const normalizeGamepadSelection = (): number => inventoryState.normalizeSelection(deps.stacks());

  function syncGamepadSelection(): void {
    const selected = deps.opponentViewActive() ? -1 : normalizeGamepadSelection();
    deps.syncGamepadSelection(document, selected, deps.isControllerConnected());
  }

  function update(): void {
    deps.fillSlotsFromQueue();
    const opponentView = deps.opponentViewActive();
    const stacks = opponentView ? deps.stacks(deps.opponentItems()) : deps.stacks();
    deps.render({
      document,
      requestFrame,
      stacks,
      opponentView,
      queuedCount: opponentView ? countOf(stacks.slice(VISIBLE_SLOTS)) : inventoryState.queued.length,
      opponentLabel: opponentView ? deps.opponentLabel() : '',
      revealAccess: !opponentView && deps.hasRevealAccess(),
      autoPotion: !opponentView && deps.hasAutoPotion(),
      translate,
      stackKey,
      itemMeta,
      isUnavailable: deps.isUnavailable,
      useSlot: deps.useSlot,
    });
    drawn = opponentView ? [] : stacks.map(({ item }) => ({ item, grey: deps.isUnavailable(item) }));
    syncGamepadSelection();
  }

  return Object.freeze({
    update,
    syncAvailability() {
      for (const { item, grey } of drawn) {
        if (deps.isUnavailable(item) === grey) continue;
        update();
        return;
      }
    },
    normalizeGamepadSelection,
    syncGamepadSelection,
  });
}
