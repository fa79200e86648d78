import { isHiddenRewardContainerCell } from '../../blocks/hidden-reward/containers';
import { joinChain, noteFall } from '../../board/matching/joined-chains';
import type { BoardCell, BoardLevelState, CascadeState, Grid, SceneObject } from '../../board/types';
import type { CoopRuntimeState } from '../runtime-state';
import { type CoopPacket, countField, numberField, textField } from '../wire/packets';
import type { CoopBoardIdentitySession } from './board-identity';

/** What it takes to play the partner's cascade on this board. */
export interface CoopRemoteCascadeDeps {
  state: Pick<CoopRuntimeState, 'partnersChains'>;
  rememberEvent(eventId: string): boolean;
  identities: CoopBoardIdentitySession;
  grid(): Grid;
  boardLevelState: Pick<BoardLevelState, 'resolvingCombo'>;
  newCascadeState(gained: number): CascadeState;
  playMatchSound(): void;
}

const MAX_REMEMBERED_CHAINS = 8;

/** The partner's chain of that name, even where it has ended here already, else a new one. */
export function partnersChain(
  { identities, state, newCascadeState }: CoopRemoteCascadeDeps,
  resolutionId: string,
): CascadeState {
  const { partnersChains } = state;
  const chain =
    partnersChains.get(resolutionId) ??
    identities.tagCascadeState(newCascadeState(0), resolutionId, { remote: true });
  chain._coopTold ??= { comboCount: 0, score: 0, secretMatchBonus: 0 };
  partnersChains.delete(resolutionId);
  partnersChains.set(resolutionId, chain);
  for (const oldest of partnersChains.keys()) {
    if (partnersChains.size <= MAX_REMEMBERED_CHAINS) break;
    partnersChains.delete(oldest);
  }
  return chain;
}

export interface CoopMatchWaveDeps extends CoopRemoteCascadeDeps {
  clearLavaHeatBeforeRemoval(cell: BoardCell): void;
  killBlockEffect(obj: SceneObject): void;
  /** False when nothing was hidden. */
  revealHiddenReward(row: number, col: number, cell: BoardCell): boolean;
  applyGravity(): void;
  finalizeCascadeScore(cascade: CascadeState): unknown;
}

export interface CoopMatchWaveSession {
  /**
   * Counts the partner's wave, and removes what this board still holds of it, unless its level is over. False when
   * the packet is refused.
   */
  apply(payload: CoopPacket, isLevelOver?: boolean): boolean;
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

  /** The partner's game alone counts his links: here they may have crossed with others, or come apart. */
  function count(chain: CascadeState, wave: CoopPacket): void {
    const told = chain._coopTold!;
    told.comboCount = Math.max(told.comboCount, countField(wave.comboCount));
    told.score += pointsField(wave.waveScore);
    told.secretMatchBonus += pointsField(wave.secretMatchBonus);
    noteOwners(chain, wave.coopOwnerIndexes);
  }

  const isResolving = (chain: CascadeState): boolean =>
    boardLevelState.resolvingCombo === chain || chain.chains !== undefined;

  const removeAll = (cells: readonly unknown[], chain: CascadeState): number =>
    cells.filter((entry) => isWaveEntry(entry) && remove(entry, chain)).length;

  return {
    apply(payload, isLevelOver = false) {
      const { cells } = payload;
      if (!Array.isArray(cells) || cells.length === 0 || cells.length > MAX_WAVE_CELLS) return false;
      if (!deps.rememberEvent(textField(payload.eventId))) return false;
      identities.ensureBoardCellIds();
      identities.applyMissionProgress(payload.missionProgress);
      const left = isLevelOver ? [] : cells;
      if (payload.replaced === true) {
        // No link: what takes their place comes with the next packet, and lets the board fall.
        removeAll(left, deps.newCascadeState(0));
        return true;
      }
      const chain = partnersChain(deps, textField(payload.resolutionId) || textField(payload.eventId));
      count(chain, payload);
      if (removeAll(left, chain) === 0) {
        // This board has seen the wave itself, and its end may have been reached already.
        if (!isResolving(chain)) deps.finalizeCascadeScore(chain);
        return true;
      }
      deps.applyGravity();
      boardLevelState.resolvingCombo = joinChain(boardLevelState.resolvingCombo, chain);
      deps.playMatchSound();
      return true;
    },
  };
}
