/*
 * Builds the palette of block tiles and links it to dragging, tooltips and language. A click makes
 * a tile's block the last dragged one, and a press starts a pointer drag. `mount` can be called
 * again and again: on a container that is already filled it keeps the tiles and renews only their
 * texts. The click, press, scroll and resize listeners of one build share an abort signal, so
 * `dispose` removes them together.
 */
import type { BlockType } from '../../game/board/types';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import { BLOCK_DEFS } from '../../rules/block-table';
import { node } from '../../runtime/node';
import type { EditorBoardHoverController } from '../drag/hover-controller';
import type { EditorPointerBlockDrag } from '../drag/pointer-drag';
import type { BlockDetails } from '../drag/types';
import { type BlockLabels, blockName } from './block-name';
import { PALETTE_GROUPS, type PaletteGroup } from './groups';
import { isTileGreyed, paletteTiles, TILE_CLASS, tileType } from './tiles';

const CIRCLE_TYPE = 0;
const AT_ONCE = { immediate: true };

type Hide = (options: { immediate: boolean }) => void;

export interface EditorPaletteViewDeps
  extends BlockLabels,
    Pick<BlockPreviewMarkup, 'blockPreviewMarkupForType'>,
    Pick<EditorBoardHoverController, 'setLastDragged'> {
  readonly document: Document;
  readonly window: Pick<Window, 'addEventListener'>;
  readonly AbortSource: typeof AbortController;
  translate(key: string): string;
  isReadOnly(): boolean;
  now(): number;
  /** Until then a click is only the echo of a drag. */
  suppressClickUntil(): number;
  hasLastDragged(): boolean;
  placementDetails(type: BlockType): BlockDetails | null;
  beginPointerDrag: EditorPointerBlockDrag['begin'];
  bindBlockTooltip(tile: HTMLElement, type: BlockType): void;
  hideBlockTooltip: Hide;
  hideSpeedTooltip: Hide;
  hideVarietyTooltip: Hide;
  hideTimeTooltip: Hide;
  positionBlockTooltip(): void;
  positionSpeedTooltip(): void;
  positionVarietyTooltip(): void;
  positionTimeTooltip(): void;
  ensureRandomPreviews(): void;
  syncSecretPalette(): void;
}

export interface EditorPaletteView {
  /** Builds the tiles; once they stand, it only brings their language up to date. */
  mount(): void;
  dispose(): void;
}

export function createEditorPaletteView(deps: EditorPaletteViewDeps): EditorPaletteView {
  const { document } = deps;
  // The container is remembered so that `mount` can tell when the page has put another element in
  // its place.
  let built: { container: HTMLElement; listeners: AbortController } | null = null;

  // If clicks are suppressed until 1200, a pointer click at 1000 is dropped and one at 1200
  // counts. A click with `detail` 0 skips this test, since it cannot be the end of a drag.
  function select(tile: HTMLElement, { detail }: MouseEvent): void {
    // A key's or a controller's press has no count.
    const isEcho = detail > 0 && deps.now() < deps.suppressClickUntil();
    if (deps.isReadOnly() || isTileGreyed(tile) || isEcho) return;
    deps.setLastDragged(tileType(tile));
  }

  function pickUp(tile: HTMLElement, press: PointerEvent): void {
    if (isTileGreyed(tile)) return;
    const blockIdx = tileType(tile);
    // There is no source cell because the block comes from the palette and not from a place on the
    // board.
    deps.beginPointerDrag(press, {
      blockIdx,
      details: deps.placementDetails(blockIdx),
      sourceCell: null,
      sourceElement: tile,
      hiddenRewardSource: false,
    });
  }

  function buildTile(type: BlockType, classes: string, signal: AbortSignal): HTMLElement {
    const preview = node(document, 'span', 'palette-tile-preview');
    preview.innerHTML = deps.blockPreviewMarkupForType(type);
    // The tile carries the block's name as its own label, so the picture would be noise to a
    // screen reader.
    preview.setAttribute('aria-hidden', 'true');
    const tile = node(
      document,
      'div',
      `${TILE_CLASS} ${classes}`,
      preview,
      node(document, 'span', 'palette-tile-name'),
    );
    tile.setAttribute('role', 'button');
    tile.dataset.type = String(type);
    // A native drag would cancel the pointer events on which the editor's own drag depends.
    tile.draggable = false;
    tile.addEventListener('click', (event) => select(tile, event), { signal });
    tile.addEventListener('pointerdown', (press) => pickUp(tile, press), { signal });
    deps.bindBlockTooltip(tile, type);
    return tile;
  }

  // For an ordinary tile `hazard` replaces the group's kind as its class. Secret tiles keep the
  // kind and gain `secret-only`.
  function buildGroup({ id, kind, types, secretTypes = [] }: PaletteGroup, signal: AbortSignal): HTMLElement {
    const tiles = node(
      document,
      'div',
      'palette-grid',
      ...types.map((type) => buildTile(type, BLOCK_DEFS[type]?.hazard ? 'hazard' : kind, signal)),
      ...secretTypes.map((type) => buildTile(type, `${kind} secret-only`, signal)),
    );
    const group = node(
      document,
      'section',
      'palette-group',
      node(document, 'h3', 'palette-group-title ed-heading'),
      tiles,
    );
    group.id = id;
    return group;
  }

  // The cards do not move with what they explain. Scrolling therefore hides them, the palette's
  // own scroll only the block card, while a resize merely places them again.
  function keepTooltipsInPlace(container: HTMLElement, signal: AbortSignal): void {
    function hideAll(): void {
      deps.hideBlockTooltip(AT_ONCE);
      deps.hideSpeedTooltip(AT_ONCE);
      deps.hideVarietyTooltip(AT_ONCE);
      deps.hideTimeTooltip(AT_ONCE);
    }
    function positionAll(): void {
      deps.positionBlockTooltip();
      deps.positionSpeedTooltip();
      deps.positionVarietyTooltip();
      deps.positionTimeTooltip();
    }
    container.addEventListener('scroll', () => deps.hideBlockTooltip(AT_ONCE), { signal });
    document.getElementById('cfg-scroll')?.addEventListener('scroll', hideAll, { signal });
    deps.window.addEventListener('resize', positionAll, { signal });
  }

  // Tiles and titles are built without text and get it here, so this has to follow each build and
  // not only a change of language.
  function applyLanguage(container: HTMLElement): void {
    for (const { id, titleKey } of PALETTE_GROUPS) {
      container.querySelector(`#${id} .palette-group-title`)?.replaceChildren(deps.translate(titleKey));
    }
    for (const tile of paletteTiles(container)) {
      const name = blockName(deps, tileType(tile));
      tile.setAttribute('aria-label', name);
      tile.querySelector('.palette-tile-name')?.replaceChildren(name);
    }
  }

  // Harmless before the first build. Clearing `built` makes the next `mount` build from scratch.
  function dispose(): void {
    built?.listeners.abort();
    built?.container.replaceChildren();
    built = null;
  }

  function build(container: HTMLElement): void {
    // Without this, a build into a new container would leave the former window and scroll
    // listeners running beside the new ones.
    dispose();
    built = { container, listeners: new deps.AbortSource() };
    const { signal } = built.listeners;
    keepTooltipsInPlace(container, signal);
    container.replaceChildren(...PALETTE_GROUPS.map((group) => buildGroup(group, signal)));
  }

  function mount(): void {
    const container = document.getElementById('editor-palette');
    if (!container) return;
    // True on the first mount, when the container is another element, and when something else has
    // emptied it.
    const fresh = built?.container !== container || paletteTiles(container).length === 0;
    if (fresh) build(container);
    // An open one keeps the language in which it was filled.
    else deps.hideBlockTooltip(AT_ONCE);
    applyLanguage(container);
    deps.ensureRandomPreviews();
    // Only a new palette with nothing chosen yet gets the default, and `remember: false` keeps
    // that default from counting as a choice of the user.
    if (fresh && !deps.hasLastDragged()) deps.setLastDragged(CIRCLE_TYPE, { remember: false });
    deps.syncSecretPalette();
  }

  return { mount, dispose };
}
