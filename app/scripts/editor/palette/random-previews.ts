/*
 * Cycles the pictures inside the editor's random placeholders. `start` draws at once and then on
 * an interval, and each tick looks the previews up anew, draws a type that the placeholder's kind
 * allows and writes its markup. The type on show is kept on the element as `data-current-type`,
 * where the next draw and those of neighbouring cells read it. Once the level screen has closed,
 * the next tick cancels the timer.
 */
import type { RandomEditorItemType } from '../../game/board/random-editor-item';
import type { BlockType } from '../../game/board/types';
import type { LevelSpawnChoice } from '../../game/piece/spawn/level-spawn-choice';
import type { BlockPreviewMarkup } from '../../game/render/block-preview-markup';
import {
  editorRandomPlaceholderTypeForKind,
  editorRandomTypePool,
} from '../../game/render/editor-placeholders';
import { editorCellType } from '../../rules/authored-cell-rules';
import {
  isRandomEditorBlockType,
  isStandardType,
  NORMAL_BLOCK_COUNT,
  RANDOM_ITEM_BLOCK_TYPE,
  RANDOM_STANDARD_BLOCK_TYPE,
} from '../../rules/block-table';
import { isStartScreenShown } from '../../runtime/start-screen';
import type { EditorBoard, EditorId, EditorLevel, EditorLevelSettings } from '../document/types';
import { cellPlace, editorGrid, GRID_CELL_SELECTOR, gridCellAt, positionKey } from '../grid/cells';

const CHANGE_EVERY_MS = 250;
const NEIGHBOURS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

export interface EditorRandomPreviewsDeps
  extends Pick<LevelSpawnChoice, 'randomConfiguredStandardType' | 'randomTypeFromPool'>,
    Pick<BlockPreviewMarkup, 'hiddenRewardHolePreviewMarkup' | 'blockPreviewMarkupForType'> {
  readonly document: Document;
  getCurrentLevel(): EditorLevel | null | undefined;
  getLevelKey(): EditorId | null;
  getBoardCells(): EditorBoard;
  levelVariant(level: EditorLevel): EditorLevelSettings | null | undefined;
  randomEditorItemType: RandomEditorItemType;
  startInterval(callback: () => void, ms: number): number;
  cancelInterval(timer: number): void;
}

/** Lets every random placeholder on the level screen show, in turn, what it may become. */
export interface EditorRandomPreviews {
  start(): void;
  stop(): void;
  update(): void;
  active(): boolean;
}

/**
 * Gives NaN before the first draw, which equals no block type and so excludes none.
 */
const shownType = (preview: HTMLElement): BlockType => Number(preview.dataset.currentType);

export function createEditorRandomPreviews(deps: EditorRandomPreviewsDeps): EditorRandomPreviews {
  const { document } = deps;
  let timer: number | null = null;

  // Goes by the class alone, so it stays true while a test of the level merely hides the screen.
  const isLevelScreenShown = (): boolean =>
    document.getElementById('start-screen')?.classList.contains('level-open') ?? false;

  function standardTypeCount(): number {
    const level = deps.getCurrentLevel();
    // With no level or no `maxTypes` the text does not parse, and the full count applies.
    // Otherwise the number is held in range: 4 stays 4, and 0 becomes 1.
    const count = Number.parseInt(String(level && deps.levelVariant(level)?.maxTypes), 10);
    return Number.isNaN(count) ? NORMAL_BLOCK_COUNT : Math.min(NORMAL_BLOCK_COUNT, Math.max(1, count));
  }

  /** The symbols that the four neighbours show: the game never draws one that would link at once. */
  function neighbourSymbols(preview: HTMLElement, cells: EditorBoard | null): BlockType[] {
    const cell = preview.closest<HTMLElement>(GRID_CELL_SELECTOR);
    // A preview outside the grid has no neighbours to avoid.
    if (!cell || !cells) return [];
    const { r, c } = cellPlace(cell);
    return NEIGHBOURS.map(([dr, dc]) => {
      const neighbour = gridCellAt(editorGrid(document), r + dr, c + dc);
      // A neighbour that is itself a random standard block counts by the symbol it shows now, any
      // other by its stored cell. The filter then keeps standard symbols only.
      const random = neighbour?.querySelector<HTMLElement>('.editor-random-standard-preview');
      return random ? shownType(random) : editorCellType(cells[positionKey(r + dr, c + dc)]);
    }).filter(isStandardType);
  }

  function show(preview: HTMLElement, type: BlockType): void {
    const content = preview.querySelector('.editor-random-preview-content');
    const container = preview.dataset.hiddenRewardContainer;
    // Set before the content check, so the type is on record even if the preview has no element to
    // draw in.
    preview.dataset.currentType = String(type);
    if (!content) return;
    content.innerHTML = container
      ? deps.hiddenRewardHolePreviewMarkup(container, type, '')
      : deps.blockPreviewMarkupForType(type);
  }

  function stop(): void {
    if (timer !== null) deps.cancelInterval(timer);
    timer = null;
  }

  function update(): void {
    if (!isLevelScreenShown()) {
      stop();
      return;
    }
    // During a test of the level the screen waits behind the game, which needs the time itself.
    if (!isStartScreenShown(document)) return;
    const typeCount = standardTypeCount();
    // Without a level key no board is read, and a draw then avoids only the symbol already shown.
    const cells = deps.getLevelKey() === null ? null : deps.getBoardCells();

    function draw(preview: HTMLElement, placeholder: BlockType): BlockType {
      // Leaving out the current type is what makes the picture change from tick to tick.
      const excludeTypes = [shownType(preview)];
      if (placeholder === RANDOM_ITEM_BLOCK_TYPE) return deps.randomEditorItemType({ excludeTypes });
      if (placeholder !== RANDOM_STANDARD_BLOCK_TYPE) {
        return deps.randomTypeFromPool(editorRandomTypePool(placeholder), { excludeTypes });
      }
      excludeTypes.push(...neighbourSymbols(preview, cells));
      return deps.randomConfiguredStandardType({ excludeTypes, typeCount });
    }

    // Previews are drawn one after another, each shown before the next is drawn. A later cell
    // therefore avoids the new symbol of an earlier neighbour, not its old one.
    for (const preview of document.querySelectorAll<HTMLElement>('.editor-random-preview')) {
      const placeholder = editorRandomPlaceholderTypeForKind(preview.dataset.randomKind ?? '');
      if (isRandomEditorBlockType(placeholder)) show(preview, draw(preview, placeholder));
    }
  }

  return {
    start() {
      if (!isLevelScreenShown()) return;
      // Draws straight away, so the first picture does not wait 250 ms. A repeated start draws
      // again but keeps the timer it has.
      update();
      timer ??= deps.startInterval(update, CHANGE_EVERY_MS);
    },
    stop,
    update,
    active: () => timer !== null,
  };
}
