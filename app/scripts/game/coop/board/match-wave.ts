import { isHiddenRewardContainerCell } from '../../blocks/hidden-reward/containers';
import { chainsOf, joinChain, noteFall } from '../../board/matching/joined-chains';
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

/** The partner's chain of that name while it resolves here, else a new one. */
export function partnersChain(
  { identities, boardLevelState, newCascadeState }: CoopRemoteCascadeDeps,
  resolutionId: string,
): CascadeState {
  const running = boardLevelState.resolvingCombo;
  const isNamed = ({ _coopRemoteOrigin, _coopResolutionId }: CascadeState) =>
    _coopRemoteOrigin && _coopResolutionId === resolutionId;
  const known = running && chainsOf(running).find(isNamed);
  return known ?? identities.tagCascadeState(newCascadeState(0), resolutionId, { remote: true });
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
  function remove([cellId, , , type]: WaveEntry, chain: CascadeState): boolean {
    const found = identities.findBoardCell(cellId);
    if (!found || found.cell.type !== type || found.cell.kind === 'black_hole') return false;
    const { row, col, cell } = found;
    noteFall(chain, deps.grid(), row, col);
    deps.clearLavaHeatBeforeRemoval(cell);
    deps.killBlockEffect(cell.obj);
    const revealed = isHiddenRewardContainerCell(cell) && deps.revealHiddenReward(row, col, cell);
    if (!revealed) deps.grid()[row][col] = null;
    return true;
  }

  function noteOwners(chain: CascadeState, owners: unknown): void {
    for (const owner of Array.isArray(owners) ? owners : []) {
      if (owner === 0 || owner === 1) chain.coopOwnerIndexes.add(owner);
    }
  }

  function score(chain: CascadeState, wave: CoopPacket): void {
    chain.comboCount = Math.max(chain.comboCount, countField(wave.comboCount));
    deps.addCascadeWaveScore(chain, pointsField(wave.waveScore));
    chain.secretMatchBonus += pointsField(wave.secretMatchBonus);
  }

  return {
    apply(payload) {
      const { cells } = payload;
      if (!Array.isArray(cells) || cells.length === 0 || cells.length > MAX_WAVE_CELLS) return false;
      if (!deps.rememberEvent(textField(payload.eventId))) return false;
      identities.ensureBoardCellIds();
      const chain = partnersChain(deps, textField(payload.resolutionId) || textField(payload.eventId));
      let removed = 0;
      for (const entry of cells) {
        if (isWaveEntry(entry) && remove(entry, chain)) removed++;
      }
      identities.applyMissionProgress(payload.missionProgress);
      if (removed === 0) return true;
      deps.applyGravity();
      noteOwners(chain, payload.coopOwnerIndexes);
      // Where cells were missing, this board has seen the wave itself, and scored it.
      if (removed === cells.length) score(chain, payload);
      boardLevelState.resolvingCombo = joinChain(boardLevelState.resolvingCombo, chain);
      deps.playMatchSound();
      return true;
    },
  };
}
