import type { Texture } from 'three';
import { isValidMysteryTarget, MISTERY_TYPE } from '../../../rules/block-table';
import {
  hiddenRewardContainerIdForCell,
  isHiddenRewardContainerCell,
} from '../../blocks/hidden-reward/containers';
import type { BlockType, Grid } from '../../board/types';
import { hiddenRewardHoleKey } from '../../render/textures/block-artwork';
import type { BlockCellTextureView, FacedCell } from '../../render/textures/block-cell-texture-view';
import type { BlockTextureCaches } from '../../render/textures/block-texture-caches';

/** A cell of the board, or a falling piece that hides something. */
export type HidingCell = FacedCell & { mysteryTargetType?: BlockType };

export interface HiddenRewardOverlayDeps {
  /** Active cards that see through containers. */
  centinelCount(): number;
  gearObjectTextures(): BlockTextureCaches['hiddenRewardGearObjectTextures'];
  /** The gear's face with its opening. */
  gearShellTexture(): Texture | null;
  holeTextures(): BlockTextureCaches['hiddenRewardHoleTextures'];
  /** Makes the picture of this reward in this container, if there is none yet. */
  ensureHole(containerId: string, rewardType: BlockType): unknown;
  setCellTexture: BlockCellTextureView['set'];
  grid(): Grid;
  current(): HidingCell | null;
}

/** Lets the player see into containers and mystery blocks while a card allows it. */
export interface HiddenRewardOverlayView {
  /** The broken-open face of the cell, null for its own. */
  textureForCell(cell: HidingCell): Texture | null;
  remove(cell: HidingCell): void;
  /** Gives the cell the face that it should have now. */
  sync(cell: HidingCell | null | undefined): void;
  /** Does so for the whole board and the falling piece. */
  refresh(): void;
}

const GEAR_CONTAINER = 'steampunk_gear';

/** What lies inside: a reward, or what the mystery block becomes, which may be an obstacle. */
function contentOf({ type, mysteryTargetType, hiddenRewardType }: HidingCell): BlockType | null {
  if (type !== MISTERY_TYPE) return (hiddenRewardType ?? -1) < 0 ? null : hiddenRewardType!;
  return isValidMysteryTarget(mysteryTargetType) ? (mysteryTargetType as BlockType) : null;
}

const canHide = (cell: HidingCell): boolean =>
  cell.type === MISTERY_TYPE || isHiddenRewardContainerCell(cell);

export function createHiddenRewardOverlayView(
  deps: HiddenRewardOverlayDeps,
): Readonly<HiddenRewardOverlayView> {
  function textureForCell(cell: HidingCell): Texture | null {
    if (!(deps.centinelCount() > 0) || !canHide(cell)) return null;
    const reward = contentOf(cell);
    if (reward === null) return null;
    const container = hiddenRewardContainerIdForCell(cell);
    if (container === GEAR_CONTAINER) {
      return deps.gearObjectTextures()[reward] ? deps.gearShellTexture() : null;
    }
    deps.ensureHole(container, reward);
    return deps.holeTextures()[hiddenRewardHoleKey(container, reward)] ?? null;
  }

  const remove = (cell: HidingCell): void => deps.setCellTexture(cell, null);

  function sync(cell: HidingCell | null | undefined): void {
    if (!cell?.obj || !canHide(cell)) return;
    remove(cell);
    deps.setCellTexture(cell, textureForCell(cell));
  }

  return Object.freeze<HiddenRewardOverlayView>({
    textureForCell,
    remove,
    sync,
    refresh() {
      for (const cells of deps.grid()) cells.forEach(sync);
      sync(deps.current());
    },
  });
}
