/*
 * Turns what lies over the board's cells into plain data tied to row and column, and ties it to
 * live cells again later. One session handles black holes, skull shields and looks derived from
 * cells; the other handles parasites. Both find cells through the current grid, so the grid must
 * be rebuilt before either restore runs. Each restore clears its holes or parasites first, so an
 * empty save leaves none behind, and an entry whose cell is gone is dropped.
 */
import type { BlackHoleField } from '../../blocks/black-hole/field';
import type { BlackHoleState } from '../../blocks/black-hole/plan';
import type { LavaHeatVisuals } from '../../blocks/lava/heat-visuals';
import type { BoardCell, Grid } from '../../board/types';
import type { RunStateOwners } from '../run-state-owners';
import { cloneSoloData } from './data';
import type { PlainRecord, SavedBoardEffects, SavedParasite } from './types';

export interface SavedEffectsDeps {
  grid(): Grid;
  blackHoles: Pick<BlackHoleField, 'clear' | 'syncCores' | 'states'>;
  skullRetention: RunStateOwners['skullRetention'];
  lavaVisuals: Pick<LavaHeatVisuals, 'set'>;
  refreshStatue(cell: BoardCell): void;
}

/**
 * Visits row by row and skips empty places, so callers get a cell without checking for null.
 */
function eachCell(grid: Grid, visit: (cell: BoardCell, row: number, col: number) => void): void {
  grid.forEach((cells, row) => {
    cells.forEach((cell, col) => {
      if (cell) visit(cell, row, col);
    });
  });
}

/**
 * Both edges count as inside: with left 2 and right 4, columns 2, 3 and 4 belong to the hole.
 */
const contains = ({ bounds }: BlackHoleState, row: number, col: number): boolean =>
  row >= bounds.top && row <= bounds.bottom && col >= bounds.left && col <= bounds.right;

/** What lies over the cells of the board: black holes, kept skull shields, and looks that follow from the cells. */
export interface SavedBoardEffectsSession {
  capture(): SavedBoardEffects;
  /** Call it when the grid stands again. */
  restore(saved: SavedBoardEffects | null | undefined): void;
}

export function createSavedBoardEffects(deps: SavedEffectsDeps): SavedBoardEffectsSession {
  // Works in three steps that depend on each other: give segments their owner, let the field build
  // its states from them, then lay the saved values over those states.
  function restoreHoles(saved: readonly BlackHoleState[]): void {
    const grid = deps.grid();
    deps.blackHoles.clear();
    // A hole stands only if a black_hole cell is at its saved core. The optional steps also cover
    // a row or column that this grid doesn't have.
    const standing = saved.filter(({ row, col }) => grid[row]?.[col]?.kind === 'black_hole');
    eachCell(grid, (cell, row, col) => {
      if (!cell._blackHoleSegment) return;
      const hole = standing.find((candidate) => contains(candidate, row, col));
      // The owner is a reference to the core cell, and cloneSoloData leaves it out, so it is found
      // again from the saved bounds. Where bounds overlap, the first hole in the save wins.
      if (hole) cell._blackHoleOwner = grid[hole.row][hole.col];
    });
    // The field lets go of segments without an owner.
    deps.blackHoles.syncCores();
    // Written onto the states the field already holds, matched by core position. Before syncCores
    // there would be nothing to match after the clear.
    for (const [, state] of deps.blackHoles.states()) {
      const hole = standing.find(({ row, col }) => row === state.row && col === state.col);
      if (hole) Object.assign(state, hole);
    }
  }

  return {
    capture() {
      // Brings the field in line with the board before its states are read.
      deps.blackHoles.syncCores();
      return {
        skullShields: deps.skullRetention.snapshot(),
        holes: deps.blackHoles.states().map(([, state]) => cloneSoloData(state) as BlackHoleState),
      };
    },
    restore(saved) {
      restoreHoles(saved?.holes ?? []);
      deps.skullRetention.restore(saved?.skullShields);
      eachCell(deps.grid(), (cell) => {
        if (cell.kind === 'cursed_statue') deps.refreshStatue(cell);
        // The heat number is plain data and stays with the cell, but its overlays and smoke are
        // among the skipped keys, so they are made again from it. No heat needs no visual.
        const heat = cell._lavaHeatVisual ?? 0;
        if (heat > 0) deps.lavaVisuals.set(cell, heat);
      });
    },
  };
}

export type ParasitePhase = 'falling' | 'attached' | 'draining' | 'releasing' | 'falling_away';

/** A parasite on a block; its own fields are copied as they are. */
export interface ParasiteEntry extends PlainRecord {
  host: BoardCell | null;
  phase: ParasitePhase;
}

export interface SavedParasitesDeps {
  grid(): Grid;
  parasites: { readonly entries: readonly ParasiteEntry[]; clear(): void; add(entry: ParasiteEntry): void };
  parasiteView: {
    textures(boosted?: boolean): { wait: unknown; drain: unknown };
    createSprite(texture: unknown, opacity?: number): unknown;
    createShadowSprite(): unknown;
    position(entry: ParasiteEntry): boolean;
  };
}

/**
 * The fields a save takes from an entry. Host and sprites are absent because restore finds or
 * makes them anew.
 */
const PARASITE_FIELDS = [
  'sourceAttackId',
  'attackerId',
  'phase',
  'boosted',
  'drainElapsedMs',
  'drainPoints',
  'baseScale',
  'offsetX',
  'offsetY',
] as const;

export interface SavedParasitesSession {
  /** Only those that sit on a cell of the board, or fall to one. */
  capture(): SavedParasite[];
  restore(saved: readonly SavedParasite[] | null | undefined): void;
}

export function createSavedParasites(deps: SavedParasitesDeps): SavedParasitesSession {
  const { parasites, parasiteView: view } = deps;
  return {
    capture() {
      if (parasites.entries.length === 0) return [];
      // Keyed by the cell object itself, since a parasite knows its host but not where that host
      // sits. A host no longer on the grid finds no place, and its parasite is left out.
      const places = new Map<BoardCell, { row: number; col: number }>();
      eachCell(deps.grid(), (cell, row, col) => places.set(cell, { row, col }));
      return parasites.entries.flatMap((entry) => {
        const place = entry.host && places.get(entry.host);
        if (!place || entry.phase === 'releasing') return [];
        const data = Object.fromEntries(PARASITE_FIELDS.map((field) => [field, entry[field]]));
        // When the game comes back, it has landed.
        if (entry.phase === 'falling') data.phase = 'attached';
        return [{ ...place, data: cloneSoloData(data) as PlainRecord }];
      });
    },
    restore(saved) {
      parasites.clear();
      for (const { row, col, data } of saved ?? []) {
        const host = deps.grid()[row]?.[col];
        if (!host) continue;
        const { wait, drain } = view.textures(Boolean(data.boosted));
        // The saved data is spread first, so the host, the phase and the new sprites win over
        // anything of the same name in it.
        const entry: ParasiteEntry = {
          ...data,
          host,
          phase: (data.phase as ParasitePhase) || 'attached',
          waitSprite: view.createSprite(wait),
          drainSprite: view.createSprite(drain, 0),
          shadowSprite: view.createShadowSprite(),
        };
        parasites.add(entry);
        view.position(entry);
      }
    },
  };
}
