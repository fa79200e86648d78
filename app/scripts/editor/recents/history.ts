import type { BlockType } from '../../game/board/types';
import { editorCellType } from '../../rules/authored-cell-rules';
import { blockIndexToId } from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { brickDetailsOf } from '../board/cell-values';
import type { EditorBoard, EditorCell } from '../document/types';
import type { BlockDetails } from '../drag/types';

/** A block as the designer chose it: a brick in another colour is another choice. */
export interface RecentChoice {
  blockIdx: BlockType;
  details: BlockDetails | null;
}

export interface EditorRecentHistoryDeps {
  hasPaletteTile(type: BlockType): boolean;
  /** Of the layout that is edited. */
  getBoardCells(): EditorBoard;
  getSelectedChoice(): RecentChoice | null;
  /** How many are offered. */
  limit?: number;
  /** How many are remembered. */
  historyLimit?: number;
}

export interface EditorRecentBlockHistory {
  /** Only what the palette shows is remembered and offered. */
  isAvailable(type: BlockType): boolean;
  remember(blockIdx: BlockType, details?: BlockDetails | null): void;
  /** What stands on the board comes first, and in each half what was used last. */
  choices(): RecentChoice[];
  reset(): void;
}

/** A brick that says nothing of its colour has the usual one. */
const keyOf = ({ blockIdx, details }: RecentChoice): string =>
  `${blockIdx}:${normalizeBrickColor(details?.brickColor)}`;

const choiceForCell = (value: EditorCell): RecentChoice => ({
  blockIdx: editorCellType(value),
  details: brickDetailsOf(value),
});

/** Of equal choices the first keeps its place. */
const distinct = (choices: RecentChoice[]): RecentChoice[] => [
  ...new Map(choices.map((choice) => [keyOf(choice), choice])).values(),
];

export function createEditorRecentBlockHistory(deps: EditorRecentHistoryDeps): EditorRecentBlockHistory {
  const { limit = 6, historyLimit = 24 } = deps;
  let remembered: RecentChoice[] = [];

  const isAvailable = (type: BlockType) =>
    Number.isInteger(type) && Boolean(blockIndexToId(type)) && deps.hasPaletteTile(type);

  return {
    isAvailable,

    remember(blockIdx, details = null) {
      if (!isAvailable(blockIdx)) return;
      const choice = { blockIdx, details: details && { ...details } };
      remembered = distinct([choice, ...remembered]).slice(0, historyLimit);
    },

    choices() {
      const standing = Object.values(deps.getBoardCells()).map(choiceForCell);
      const standingKeys = new Set(standing.map(keyOf));
      const stands = (choice: RecentChoice) => standingKeys.has(keyOf(choice));
      const selected = deps.getSelectedChoice();
      const all = distinct([...remembered, ...standing, ...(selected ? [selected] : [])]).filter((choice) =>
        isAvailable(choice.blockIdx),
      );
      return [...all.filter(stands), ...all.filter((choice) => !stands(choice))].slice(0, limit);
    },

    reset() {
      remembered = [];
    },
  };
}
