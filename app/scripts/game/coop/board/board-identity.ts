/*
 * Gives cells, cascades and mission counts a form in which two games can refer to them. Cell names
 * are written onto the cells themselves and stay with them as they move, so a later lookup
 * searches the grid by name and not by place. Cascades are tagged in place in the same way, and a
 * tag once set is kept. Outside co-op neither cells nor cascades are touched.
 */
import type { PlacedCell } from '../../blocks/coop-cell-changes';
import type { BoardCell, CascadeState, Grid } from '../../board/types';
import type { Mission } from '../../outcome/types';
import { countField, partnerIndexOf } from '../wire/packets';

export interface CoopBoardIdentityDeps {
  isCoopMode(): boolean;
  activeLevelConfig(): { globalLevel?: number } | null | undefined;
  level(): number;
  grid(): Grid;
  randomUUID(): string;
  playerIndex(): number;
  missions(): readonly Pick<Mission, 'completed' | 'count'>[];
  updateMissionUI(): void;
}

/** Lets two copies of a board speak of the same cell, wherever it has fallen meanwhile. */
export interface CoopBoardIdentitySession {
  /** Names every cell that has no name yet, after its place: like boards get like names. */
  ensureBoardCellIds(): void;
  findBoardCell(cellId: string): PlacedCell | null;
  /** A `remote` cascade mirrors the partner's, and its waves are never sent. */
  tagCascadeState(cascade: CascadeState, pieceId?: string, options?: { remote?: boolean }): CascadeState;
  missionProgressSnapshot(): number[];
  /** Raises the own counts to the partner's. True when one rose. */
  applyMissionProgress(progress: unknown): boolean;
}

const kindName = ({ type, kind }: BoardCell) => (Number.isInteger(type) ? type : (kind ?? 'cell'));

export function createCoopBoardIdentitySession(deps: CoopBoardIdentityDeps): CoopBoardIdentitySession {
  return {
    ensureBoardCellIds() {
      if (!deps.isCoopMode()) return;
      // Zero counts as missing here, so a global level of 0 falls through to the plain level.
      const levelKey = deps.activeLevelConfig()?.globalLevel || deps.level() || 0;
      for (const [row, slots] of deps.grid().entries()) {
        for (const [col, cell] of slots.entries()) {
          // On level 7, a cell of type 0 in row 13, column 2 becomes "seed:7:13:2:0". An existing
          // name is kept, so the name tells where the cell lay when it was named, not where it
          // lies now.
          if (cell) cell._coopCellId ||= `seed:${levelKey}:${row}:${col}:${kindName(cell)}`;
        }
      }
    },
    findBoardCell(cellId) {
      if (!cellId) return null;
      for (const [row, slots] of deps.grid().entries()) {
        // Without a match the index is -1, slots[-1] is undefined, and the search goes on to the
        // next row.
        const col = slots.findIndex((slot) => slot?._coopCellId === cellId);
        const cell = slots[col];
        if (cell) return { row, col, cell };
      }
      return null;
    },
    tagCascadeState(cascade, pieceId, { remote = false } = {}) {
      if (!deps.isCoopMode() || !cascade) return cascade;
      // Tagging twice is harmless: the first id stays. The piece's id is preferred because both
      // games know it, whereas a random one has to be told.
      cascade._coopResolutionId ||= pieceId || deps.randomUUID();
      cascade._coopWaveIndex ??= 0;
      cascade.coopOwnerIndexes ??= new Set();
      // Player 0 is a valid owner, so the test names both numbers instead of asking for a truthy
      // value.
      if (cascade._coopTriggerOwnerIndex !== 0 && cascade._coopTriggerOwnerIndex !== 1) {
        cascade._coopTriggerOwnerIndex = remote ? partnerIndexOf(deps.playerIndex()) : deps.playerIndex();
      }
      if (remote) cascade._coopRemoteOrigin = true;
      return cascade;
    },
    missionProgressSnapshot: () => deps.missions().map(({ completed }) => countField(completed)),
    applyMissionProgress(progress) {
      if (!Array.isArray(progress)) return false;
      let rose = false;
      for (const [index, mission] of deps.missions().entries()) {
        // Missions are matched by position, so both games must list them in the same order. A told
        // 9 against a count of 3 gives 3; a told 1 where 2 are completed changes nothing. A
        // mission without a count has no upper limit.
        const reached = Math.min(countField(progress[index]), mission.count || Infinity);
        if (reached <= mission.completed) continue;
        mission.completed = reached;
        rose = true;
      }
      if (rose) deps.updateMissionUI();
      return rose;
    },
  };
}
