/*
 * Bursts a block into coloured splinters that fly outwards from a point or from the middle of a
 * cell. `show` plays the sound, works out origin, size and colours, and has `fragment` build each
 * splinter with random values in its style. The splinters share one layer on the body, which is
 * made on first need; each removes itself when its animation ends, and `clear` takes away the
 * layer with whatever is still in it.
 */
import type { BlockType } from '../../game/board/types';
import { BLOCK_DEFS, LAVA_BLOCK_TYPE, STEEL_BLOCK_TYPE } from '../../rules/block-table';
import type { BodyPoint, LogicalViewport } from '../../runtime/logical-viewport';
import { editorCellSize, type StyleReader } from './geometry';
import type { ClientPoint, MaybeCell } from './types';

const FRAGMENT_COUNT = 14;
const STONE_GREY = '#9EA8B4';
const STONE_COLORS = [STONE_GREY, '#C7D0DA', '#6E7886'];
/** Every fragment ends this much higher than its direction alone would take it. */
const LIFT_PX = 12;

export interface EditorBreakViewDeps extends Pick<LogicalViewport, 'clientToBodyPoint' | 'rectToBodyRect'> {
  readonly document: Document;
  getComputedStyle: StyleReader;
  playMatchSound(): void;
  random(): number;
}

/** The splinters of a block that is thrown off the board. */
export interface EditorBreakCellView {
  /** At the point, else in the middle of the cell. */
  show(cell: MaybeCell, type: BlockType, point?: ClientPoint | null): void;
  clear(): void;
  getLayer(): HTMLElement;
}

function accentColor(type: BlockType): string {
  if (type === STEEL_BLOCK_TYPE) return '#7EAFC8';
  if (type === LAVA_BLOCK_TYPE) return '#FF5A24';
  const color = BLOCK_DEFS[type]?.color;
  // Padding keeps the leading zeros that a number loses: 0x00FF5A gives "FF5A" and then "#00FF5A".
  // A colour of 0 counts as none and turns grey.
  return color ? `#${color.toString(16).toUpperCase().padStart(6, '0')}` : STONE_GREY;
}

export function createEditorBreakCellView(deps: EditorBreakViewDeps): EditorBreakCellView {
  const { document } = deps;
  let layer: HTMLElement | null = null;

  const between = (from: number, to: number): number => from + deps.random() * (to - from);

  function getLayer(): HTMLElement {
    // A layer that something else took out of the page is replaced rather than filled unseen.
    if (layer?.isConnected) return layer;
    layer = document.createElement('div');
    layer.className = 'editor-break-layer';
    return document.body.appendChild(layer);
  }

  function fragment(index: number, origin: BodyPoint, size: number, color: string): HTMLElement {
    // The directions are spread evenly over the circle, only the distance is random: index 7 of 14
    // gives half a turn, straight to the left before the lift.
    const angle = (2 * Math.PI * index) / FRAGMENT_COUNT;
    const distance = between(22, 56);
    // The start is scattered with the cell, up to 9.6px either way for a size of 40, while
    // splinter size and flight are in fixed pixels.
    const style = {
      left: `${origin.x + between(-0.24, 0.24) * size}px`,
      top: `${origin.y + between(-0.24, 0.24) * size}px`,
      width: `${between(6, 15)}px`,
      height: `${between(6, 15)}px`,
      '--color': color,
      '--dx': `${Math.cos(angle) * distance}px`,
      '--dy': `${Math.sin(angle) * distance - LIFT_PX}px`,
      '--turn': `${between(-140, 140)}deg`,
    };
    const element = document.createElement('span');
    element.className = 'editor-break-fragment';
    // `setProperty` is needed for the names with two dashes, which a plain assignment to the style
    // would not set.
    for (const [name, value] of Object.entries(style)) element.style.setProperty(name, value);
    element.addEventListener('animationend', () => element.remove(), { once: true });
    return element;
  }

  function show(cell: MaybeCell, type: BlockType, point?: ClientPoint | null): void {
    if (!cell && !point) return;
    deps.playMatchSound();
    const box = cell && deps.rectToBodyRect(cell.getBoundingClientRect());
    const middle = box ? { x: box.left + box.width / 2, y: box.top + box.height / 2 } : { x: 0, y: 0 };
    const hasPoint = point && Number.isFinite(point.clientX) && Number.isFinite(point.clientY);
    const origin = hasPoint ? deps.clientToBodyPoint(point.clientX, point.clientY) : middle;
    // A width of 0, as for a cell without layout, also falls back to the editor's cell size.
    const size = box?.width || editorCellSize(document, (element) => deps.getComputedStyle(element));
    const colors = [...STONE_COLORS, accentColor(type)];
    for (let index = 0; index < FRAGMENT_COUNT; index++) {
      // The four colours take turns, so the block's own accent falls on indexes 3, 7 and 11 and
      // the stone tones on the rest.
      getLayer().append(fragment(index, origin, size, colors[index % colors.length]));
    }
  }

  return {
    show,
    clear() {
      layer?.remove();
      layer = null;
    },
    getLayer,
  };
}
