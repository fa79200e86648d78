/*
 * Keeps the views of one visit in named places that read null while they are empty. A caller fills
 * a place through `ensure`, which runs the factory only when nothing is there, and empties it
 * through `clear`, which runs the view's own release step first. `releaseAfterGuides` clears a
 * fixed list that leaves out the action tooltip, so that one needs a `clear` of its own.
 */
import type { EditorBoardOperations } from '../board/operations';
import type { EditorPointerBlockDrag } from '../drag/pointer-drag';
import type { EditorGridInteractionView } from '../grid/interaction-view';
import type { EditorGridPresenter } from '../grid/presenter';
import type { EditorTreeView } from '../levels/tree-view';
import type { EditorMissionAvailability } from '../missions/availability';
import type { MissionChipView } from '../missions/chip-view';
import type { EditorBlockTooltip } from '../palette/block-tooltip';
import type { EditorPaletteView } from '../palette/palette-view';
import type { EditorLevelActionTooltipView } from '../panel/action-tooltip';
import { createNamedPlaces, type NamedPlaces } from './named-places';

interface InteractionViews {
  pointerDrag: EditorPointerBlockDrag;
  levelActionTooltip: EditorLevelActionTooltipView;
  treeView: EditorTreeView;
  gridInteractionView: EditorGridInteractionView;
  gridPresenter: EditorGridPresenter;
  boardOperations: EditorBoardOperations;
  blockTooltip: EditorBlockTooltip;
  paletteView: EditorPaletteView;
  missionAvailability: EditorMissionAvailability;
  missionChipView: MissionChipView;
}

type ViewName = keyof InteractionViews;

/** Holds the views that the designer works with, for one visit of the level screen. */
export interface EditorLevelInteractionViews extends NamedPlaces<InteractionViews> {
  /** Releases one view and forgets it. */
  clear(name: ViewName): void;
  /** Clears all but the action tooltip, which goes before the guides do. */
  releaseAfterGuides(): void;
}

/**
 * The views are cleared in this order. The list also supplies the accepted names, so a view
 * missing here is refused by `ensure` and `clear`.
 */
const RELEASED_AFTER_GUIDES = [
  'paletteView',
  'blockTooltip',
  'pointerDrag',
  'missionAvailability',
  'gridInteractionView',
  'gridPresenter',
  'treeView',
  'missionChipView',
  'boardOperations',
] as const;

export function createEditorLevelInteractionViews(): EditorLevelInteractionViews {
  const { places, empty } = createNamedPlaces<InteractionViews>(
    ['levelActionTooltip', ...RELEASED_AFTER_GUIDES],
    'editor view',
  );
  // A view without an entry, such as `gridPresenter`, is only forgotten. An unknown name finds
  // nothing here either, and `empty` then throws.
  const releases = new Map<ViewName, () => void>([
    ['pointerDrag', () => places.pointerDrag?.release()],
    ['levelActionTooltip', () => places.levelActionTooltip?.release()],
    ['treeView', () => places.treeView?.release()],
    ['gridInteractionView', () => places.gridInteractionView?.release()],
    ['blockTooltip', () => places.blockTooltip?.release()],
    ['paletteView', () => places.paletteView?.dispose()],
  ]);

  function clear(name: ViewName): void {
    releases.get(name)?.();
    empty(name);
  }

  // Added to `places` itself, because a spread would read its getters once and copy their nulls.
  return Object.freeze(
    Object.assign(places, {
      clear,
      releaseAfterGuides() {
        for (const name of RELEASED_AFTER_GUIDES) clear(name);
      },
    }),
  );
}
