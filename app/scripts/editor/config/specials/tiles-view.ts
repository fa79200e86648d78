/*
 * Draws the special tiles in an active and an inactive zone and moves them between the two. A
 * drop, a double click and the pointer drag all end in moveTile, which refuses held tiles, sets
 * the new percentage, clamps the total and then has the panel read and marked dirty. The zones are
 * filled while still detached and then replace the content of the list in one go. The controls are
 * refreshed last, as they look the tiles up in the document.
 */
import type { BlockType } from '../../../game/board/types';
import { BLOCK_DEFS, type BlockDef, SPECIAL_TYPE_BY_ID } from '../../../rules/block-table';
import { SPECIAL_SPAWN_WEIGHTS } from '../../../rules/special-spawn-odds';
import { enclosing } from '../../events';
import type { ConfigSpecials } from '../model';
import type { SpecialTilePointerDrag, TileZones } from './tile-pointer-drag';
import {
  ACTIVE_ZONE_ID,
  INACTIVE_ZONE_ID,
  isActiveTile,
  PERCENT_BUTTON,
  percentButtons,
  SPECIAL_ZONE,
  specialIdOf,
  specialTiles,
} from './tiles';

/** In order of preference. */
const DRAG_TYPES = ['application/x-quorravel-special', 'cfg-special-id', 'text/plain'];

/**
 * The value is empty here and filled in when the tile gets its percentage. The sign in the data
 * attribute gives a button its direction.
 */
const PERCENT_ROW = `
  <div class="cfg-special-prob">
    <button class="cfg-special-prob-btn" type="button" data-prob-delta="-1">−</button>
    <span class="cfg-special-prob-value"></span>
    <button class="cfg-special-prob-btn" type="button" data-prob-delta="1">+</button>
  </div>`;

/** What the tiles show, and where. Both maps hold every special. */
export interface ShownSpecials {
  list: HTMLElement;
  allowed: ConfigSpecials['allowedSpecials'];
  percents: ConfigSpecials['specialSpawnPercents'];
}

export interface SpecialTilesPorts {
  document: Document;
  translate(key: string): string;
  labelForType(type: BlockType, definition: BlockDef | undefined, id: string): string;
  /** Markup; empty for a special that can't be drawn. */
  previewForType(type: BlockType, definition: BlockDef | undefined, label: string): string;
  isReadOnly(): boolean;
  isRequired(specialId: string): boolean;
  setTilePercent(tile: HTMLElement, percent: number): void;
  setNewActiveDefault(tile: HTMLElement): void;
  clampPercents(): void;
  refreshControls(): void;
  bindPercentButton(button: HTMLButtonElement, tile: HTMLElement, activeZone: HTMLElement): unknown;
  readPanel(): void;
  markDirty(): void;
  hideTooltip(options: { immediate: boolean }): void;
  bindBlockTooltip(tile: HTMLElement, type: BlockType, id: string): void;
  setDragActive(active: boolean): void;
  pointerDrag: Pick<SpecialTilePointerDrag, 'bind'>;
}

/**
 * The text goes in as textContent, so a label isn't read as markup.
 */
function element(document: Document, className: string, fields: { id?: string; textContent?: string } = {}) {
  return Object.assign(document.createElement('div'), { className }, fields);
}

/**
 * The edges count as inside. Both the box and the point are in client coordinates, so scrolling
 * needs no correction.
 */
function contains(zone: HTMLElement, x: number, y: number): boolean {
  const { left, right, top, bottom } = zone.getBoundingClientRect();
  return x >= left && x <= right && y >= top && y <= bottom;
}

function zoneAt(document: Document, zones: HTMLElement[], x: number, y: number): HTMLElement | null {
  // If the boxes share an edge, the zone that comes first in the list wins.
  const around = zones.find((zone) => contains(zone, x, y));
  if (around) return around;
  // For a point outside both boxes, which may still hit something that sticks out of its zone. The
  // zone around the topmost such hit is taken. A document without elementsFromPoint offers one hit
  // at most.
  const stack = document.elementsFromPoint?.(x, y) ?? [document.elementFromPoint(x, y)];
  return stack.flatMap((hit) => zones.filter((zone) => zone === enclosing(hit, SPECIAL_ZONE)))[0] ?? null;
}

export function renderEditorSpecialTiles(options: SpecialTilesPorts & ShownSpecials): void {
  const { document, list } = options;
  // createZone and moveTile are function declarations, so they can be used above the place where
  // they are written.
  const activeZone = createZone(ACTIVE_ZONE_ID);
  const inactiveZone = createZone(INACTIVE_ZONE_ID);
  const zones: TileZones = {
    activeZone,
    inactiveZone,
    findZone: (x, y) => zoneAt(document, [activeZone, inactiveZone], x, y),
    moveTile,
  };

  // A required special is held while it is active. From the inactive zone it can still be moved
  // in.
  const isHeld = (tile: HTMLElement): boolean =>
    options.isReadOnly() || (isActiveTile(tile) && options.isRequired(specialIdOf(tile)));

  function moveTile(tile: HTMLElement | undefined, destination: HTMLElement | null): boolean {
    // An unknown tile, no zone, the zone it already stands in or a held tile: nothing changes and
    // the level isn't marked dirty.
    if (!tile || !destination || tile.parentElement === destination || isHeld(tile)) return false;
    // Moved first, since the total behind the default counts the tiles that stand in the active
    // zone. As the last one there it is also the first to give when the total is too high.
    destination.append(tile);
    if (destination === activeZone) options.setNewActiveDefault(tile);
    else options.setTilePercent(tile, 0);
    // Needed in both directions: besides cutting an overflow it refreshes the total, the locks and
    // the buttons.
    options.clampPercents();
    options.readPanel();
    options.markDirty();
    return true;
  }

  function createZone(id: string): HTMLElement {
    const zone = element(document, 'cfg-specials-zone', { id });
    zone.addEventListener('dragover', (event) => {
      if (options.isReadOnly()) return;
      // The browser allows a drop only where dragover is cancelled.
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = 'move';
      zone.classList.add('dragover');
    });
    // Also fires when the pointer passes onto a child of the zone; the next dragover puts the
    // class back.
    zone.addEventListener('dragleave', () => zone.classList.remove('dragover'));
    zone.addEventListener('drop', (event) => {
      if (options.isReadOnly()) return;
      event.preventDefault();
      zone.classList.remove('dragover');
      // Takes the first type that has any text. Text from elsewhere that is no id here finds no
      // tile, and moveTile then does nothing.
      const draggedId = DRAG_TYPES.map((type) => event.dataTransfer?.getData(type)).find(Boolean);
      const dragged = specialTiles(list).find((tile) => specialIdOf(tile) === draggedId);
      moveTile(dragged, zone);
    });
    return zone;
  }

  function bindMoves(tile: HTMLElement): void {
    tile.addEventListener('dragstart', (event) => {
      // Cancelling dragstart keeps the drag from beginning at all.
      if (isHeld(tile)) return event.preventDefault();
      options.hideTooltip({ immediate: true });
      options.setDragActive(true);
      if (!event.dataTransfer) return;
      // The same id under each type, so the drop can use whichever one it can read.
      for (const type of DRAG_TYPES) event.dataTransfer.setData(type, specialIdOf(tile));
      event.dataTransfer.effectAllowed = 'move';
    });
    // Fires on the dragged tile after a drop and after a cancelled drag alike, so the cleanup
    // belongs here and not in the drop.
    tile.addEventListener('dragend', () => {
      options.setDragActive(false);
      for (const zone of [activeZone, inactiveZone]) zone.classList.remove('dragover');
    });
    tile.addEventListener('dblclick', (event) => {
      // Two quick presses on − or + are two steps, not a wish to move the tile.
      if (options.isReadOnly() || enclosing(event.target, PERCENT_BUTTON)) return;
      event.preventDefault();
      options.hideTooltip({ immediate: true });
      moveTile(tile, isActiveTile(tile) ? inactiveZone : activeZone);
    });
    options.pointerDrag.bind(tile, zones);
  }

  function addTile(id: string, type: BlockType): void {
    // The annotation admits that a type may have no entry. The label and the preview then get
    // undefined and have to manage without it.
    const definition: BlockDef | undefined = BLOCK_DEFS[type];
    const label = options.labelForType(type, definition, id);
    const preview = options.previewForType(type, definition, label);
    // A special without a preview gets no tile in either zone, and so no share of the total.
    if (!preview) return;

    const tile = element(document, 'cfg-special-tile');
    tile.dataset.specialId = id;
    tile.innerHTML = `<div class="cfg-special-preview">${preview}</div>${PERCENT_ROW}`;
    tile.append(element(document, 'cfg-special-name', { textContent: label }));
    // Comes after the markup, because it fills the value element made there.
    options.setTilePercent(tile, options.percents[id]);
    bindMoves(tile);
    // The active zone goes along because a step is refused for a tile that stands elsewhere.
    for (const button of percentButtons(tile)) options.bindPercentButton(button, tile, activeZone);
    options.bindBlockTooltip(tile, type, id);
    (options.allowed[id] ? activeZone : inactiveZone).append(tile);
  }

  function labelled(zone: HTMLElement, key: string): HTMLElement {
    const group = element(document, 'cfg-specials-tutorial-group', { id: `${zone.id}-group` });
    group.append(element(document, 'cfg-specials-zone-label', { textContent: options.translate(key) }), zone);
    return group;
  }

  // The order of the weights becomes the order of the tiles within each zone.
  for (const { id } of SPECIAL_SPAWN_WEIGHTS) {
    const type = SPECIAL_TYPE_BY_ID[id];
    // Compared with undefined, so a type of 0 would still get its tile.
    if (type !== undefined) addTile(id, type);
  }
  // Drops the earlier zones together with their tiles, so a new rendering leaves no duplicates.
  list.replaceChildren(
    labelled(activeZone, 'editor.cfgActive'),
    labelled(inactiveZone, 'editor.cfgInactive'),
  );
  options.refreshControls();
}
