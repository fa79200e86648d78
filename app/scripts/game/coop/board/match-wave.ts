import { isHiddenRewardContainerCell } from '../../blocks/hidden-reward/containers';
import type { BoardCell, BoardLevelState, CascadeState, Grid, SceneObject } from '../../board/types';
import { type CoopPacket, countField, numberField, textField } from '../wire/packets';
import type { CoopBoardIdentitySession } from './board-identity';

/** What it takes to play the partner's cascade on this board. */
export interface CoopRemoteCascadeDeps {
  rememberEvent(eventId: string): boolean;
  identities: CoopBoardIdentitySession;
  grid(): Grid;
  boardLevelState: Pick<BoardLevelState, 'resolvingCombo'>;
  newCascadeState(gained: number): CascadeState;
  addCascadeWaveScore(cascade: CascadeState, gained: number): void;
  playMatchSound(): void;
}

export interface CoopMatchWaveDeps extends CoopRemoteCascadeDeps {
  clearLavaHeatBeforeRemoval(cell: BoardCell): void;
  killBlockEffect(obj: SceneObject): void;
  /** False when nothing was hidden. */
  revealHiddenReward(row: number, col: number, cell: BoardCell): boolean;
  applyGravity(): void;
}

export interface CoopMatchWaveSession {
  /** Removes what this board still holds of the partner's wave. False when the packet is refused. */
  apply(payload: CoopPacket): boolean;
}

const MAX_WAVE_CELLS = 128;
const MAX_CELL_ID_LENGTH = 180;

type WaveEntry = [cellId: string, row: number, col: number, type: number];

const isWaveEntry = (entry: unknown): entry is WaveEntry =>
  Array.isArray(entry) &&
  entry.length === 4 &&
  typeof entry[0] === 'string' &&
  entry[0].length <= MAX_CELL_ID_LENGTH &&
  entry.slice(1).every(Number.isInteger);

const pointsField = (value: unknown): number => Math.max(0, numberField(value, 0));

export function createCoopMatchWaveSession(deps: CoopMatchWaveDeps): CoopMatchWaveSession {
  const { identities, boardLevelState } = deps;

  /** By identity alone: the cell may lie elsewhere on this board. */
  function remove([cellId, , , type]: WaveEntry): boolean {
    const found = identities.findBoardCell(cellId);
    if (!found || found.cell.type !== type || found.cell.kind === 'black_hole') return false;
    const { row, col, cell } = found;
    deps.clearLavaHeatBeforeRemoval(cell);
    deps.killBlockEffect(cell.obj);
    const revealed = isHiddenRewardContainerCell(cell) && deps.revealHiddenReward(row, col, cell);
    if (!revealed) deps.grid()[row][col] = null;
    return true;
  }

  function joinCascade({ resolutionId, eventId, coopOwnerIndexes }: CoopPacket): CascadeState {
    const cascade = identities.tagCascadeState(
      boardLevelState.resolvingCombo ?? deps.newCascadeState(0),
      textField(resolutionId) || textField(eventId),
      { remote: true },
    );
    for (const owner of Array.isArray(coopOwnerIndexes) ? coopOwnerIndexes : []) {
      if (owner === 0 || owner === 1) cascade.coopOwnerIndexes.add(owner);
    }
    return cascade;
  }

  function score(cascade: CascadeState, wave: CoopPacket): void {
    cascade.comboCount = Math.max(cascade.comboCount, countField(wave.comboCount));
    deps.addCascadeWaveScore(cascade, pointsField(wave.waveScore));
    cascade.secretMatchBonus += pointsField(wave.secretMatchBonus);
  }

  return {
    apply(payload) {
      const { cells } = payload;
      if (!Array.isArray(cells) || cells.length === 0 || cells.length > MAX_WAVE_CELLS) return false;
      if (!deps.rememberEvent(textField(payload.eventId))) return false;
      identities.ensureBoardCellIds();
      let removed = 0;
      for (const entry of cells) {
        if (isWaveEntry(entry) && remove(entry)) removed++;
      }
      identities.applyMissionProgress(payload.missionProgress);
      if (removed === 0) return true;
      deps.applyGravity();
      const cascade = joinCascade(payload);
      // Where cells were missing, this board has seen the wave itself, and scored it.
      if (removed === cells.length) score(cascade, payload);
      boardLevelState.resolvingCombo = cascade;
      deps.playMatchSound();
      return true;
    },
  };
}
