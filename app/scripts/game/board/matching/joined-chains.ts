import { isHeld } from '../gravity/gravity';
import type { BoardCell, CascadeState, Grid } from '../types';

/** Everything that resolves together with this cascade, itself included. */
export const chainsOf = (cascade: CascadeState): readonly CascadeState[] => cascade.chains ?? [cascade];

/** What the player has set off himself, neither the co-op partner nor a rival's invader. */
export const ownChainOf = (running: CascadeState | null): CascadeState | undefined =>
  running
    ? chainsOf(running).find((chain) => !chain._coopRemoteOrigin && !chain.versusInvasionPieceId)
    : undefined;

/** Lets a chain resolve together with what does already. Answers the cascade to go on with. */
export function joinChain(running: CascadeState | null, chain: CascadeState): CascadeState {
  if (!running || running === chain) return chain;
  running.chains ??= [running];
  if (!running.chains.includes(chain)) running.chains.push(chain);
  chain.chains = running.chains;
  return running;
}

/** Notes what falls because the chain takes this cell off the board. */
export function noteFall(chain: CascadeState, grid: Grid, row: number, col: number): void {
  chain.movedCells ??= new Set();
  for (let above = row - 1; above >= 0; above--) {
    const cell = grid[above][col];
    if (!cell) continue;
    if (isHeld(cell)) return;
    chain.movedCells.add(cell);
  }
}

/** Of two with the same claim the host's goes first, on both pages of a co-op game, and an invader's last. */
const rank = ({ versusInvasionPieceId, _coopTriggerOwnerIndex: owner }: CascadeState): number =>
  versusInvasionPieceId ? 2 : (owner ?? 0);

/** The chain that a link goes on: the one that has let most of its cells fall. */
export function chainOfLink(cascade: CascadeState, cells: readonly BoardCell[]): CascadeState {
  const { chains } = cascade;
  if (!chains) return cascade;
  const claim = ({ movedCells }: CascadeState) => cells.filter((cell) => movedCells?.has(cell)).length;
  return [...chains].sort((a, b) => claim(b) - claim(a) || rank(a) - rank(b))[0];
}
