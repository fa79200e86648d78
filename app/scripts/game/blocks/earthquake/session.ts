/*
 * Carries an earthquake from its trigger to a board that has come to rest. The trigger sets the
 * falling piece into the grid, hits the bricks, shortens the fall interval and starts the shake;
 * the frame updates then swing the cells until time is up and everything falls. From there a
 * pending flag makes the board's resolution wait, and each later check handles portals, gravity,
 * skull deaths and match waves in that order until a wave finds nothing. The waves share one
 * cascade state, which is held by the game and not by the session.
 */
import { BOARD_ROWS } from '../../../rules/board-tuning';
import type { RandomSource } from '../../../rules/seeded-random';
import type { MatchWaveOptions } from '../../board/matching/match-wave';
import type { BoardCell, CascadeState, GravityBlocker, SceneObject } from '../../board/types';
import { type BrickDamageDeps, brickHealthAfter, crackBrick } from '../brick-damage';
import { type PieceSettlingDeps, type SettledPiece, settlePieceIntoGrid } from './settling';
import { type EarthquakeState, restCells, shakeCells, shakeEnvelope, startShake } from './shake';

export type { EarthquakeState } from './shake';

/**
 * Each quake leaves 80% of the current interval, so 1000 ms become 800, down to the limit of
 * `fastestFallMs`.
 */
const FALL_INTERVAL_FACTOR = 0.8;

export interface EarthquakeDeps extends PieceSettlingDeps, BrickDamageDeps {
  clearLavaHeatBeforeRemoval(cell: BoardCell): void;
  killBlock(obj: SceneObject): void;
  revealBrickHiddenReward(row: number, col: number, cell: BoardCell): boolean;

  /** Empties the queue of earthquakes that wait for bombs. */
  resetBombQueue(): void;
  releaseVersusParasites(reason: string): void;
  playSound(): void;
  recordLegendaryEarthquake(steps: number): void;
  /** Milliseconds in which the piece falls one cell. */
  dropMs(): number;
  setDropMs(ms: number): void;
  fastestFallMs(): number;
  random: RandomSource;
  applyBoardTransform(state: EarthquakeState, envelope: number): void;
  clearBoardTransform(): void;

  applyGravityEarthquake(): unknown;
  resolvingCombo(): CascadeState | null;
  setResolvingCombo(value: CascadeState | null): void;
  newCascadeState(gained: number): CascadeState;
  mysteryRevealCount(): number;
  jokerTransformCount(): number;
  resolveBoardPortalEntries(): boolean;
  boardGravitySettledReady(): boolean;
  /** True when a death began. */
  resolveBoardSkullDeaths(): boolean;
  processMatchWave(options: MatchWaveOptions): number;
  currentGravityBlockers(): readonly GravityBlocker[];
  cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
  addCascadeWaveScore(cascade: CascadeState, gained: number): void;
  playMatchSound(): void;
}

export interface EarthquakeSession {
  /** Null while nothing shakes. */
  state: EarthquakeState | null;
  /** From the end of the shake until the whole board finds no more matches. */
  resolutionPending: boolean;
  reset(): void;
  settleCurrentIntoGrid(): SettledPiece | null;
  /** Takes one hit off every brick. */
  applyBrickDamage(): void;
  /**
   * Does nothing while a shake is running. The option is only passed on to the record and does not
   * alter the quake.
   */
  trigger(options?: { legendaryResonanceSteps?: number }): void;
  /** Once per frame, after the board is drawn; `delta` in seconds. */
  update(delta: number): void;
  /** True while the rest of the board's resolution has to wait. */
  resolveConsequencesIfSettled(): boolean;
}

export function createEarthquakeSession(deps: EarthquakeDeps): EarthquakeSession {
  let state: EarthquakeState | null = null;
  let resolutionPending = false;

  // Reuses the cascade in progress, so that successive waves add to the same one; a new state is
  // stored only when there is none.
  function openCascade(): CascadeState {
    const running = deps.resolvingCombo();
    if (running) return running;
    const cascade = deps.newCascadeState(0);
    deps.setResolvingCombo(cascade);
    return cascade;
  }

  // A brick that survives the hit is only cracked. One that breaks leaves its slot to the hidden
  // reward, and the slot is emptied only if nothing was revealed.
  function hitBrick(row: number, col: number, brick: BoardCell): void {
    const health = brickHealthAfter(brick, 1);
    if (health > 0) {
      crackBrick(brick, health, deps);
      return;
    }
    deps.clearLavaHeatBeforeRemoval(brick);
    deps.killBlock(brick.obj);
    if (!deps.revealBrickHiddenReward(row, col, brick)) deps.grid()[row][col] = null;
  }

  function applyBrickDamage(): void {
    const grid = deps.grid();
    for (let row = 0; row < grid.length; row++) {
      for (let col = 0; col < deps.cols(); col++) {
        const cell = grid[row][col];
        if (cell?.kind === 'brick') hitBrick(row, col, cell);
      }
    }
  }

  // Cells are put back on their slots before gravity runs. Afterwards the grid holds their new
  // rows, and `restCells` would move the objects straight there.
  function letEverythingFall(): void {
    state = null;
    deps.clearBoardTransform();
    restCells(deps.grid(), deps.cols());
    deps.applyGravityEarthquake();
    resolutionPending = true;
    openCascade();
  }

  /** Answers whether the board found a match. */
  function runWave(): boolean {
    const cascadeState = openCascade();
    const gained = deps.processMatchWave({ cascadeState, gravityBlockers: deps.currentGravityBlockers() });
    if (!deps.cascadeWaveHadMatches(cascadeState, gained)) return false;
    deps.addCascadeWaveScore(cascadeState, gained);
    deps.playMatchSound();
    return true;
  }

  return {
    get state() {
      return state;
    },
    set state(value) {
      state = value;
    },
    get resolutionPending() {
      return resolutionPending;
    },
    // Coerces to a boolean, so the getter gives true or false whatever is assigned.
    set resolutionPending(value) {
      resolutionPending = Boolean(value);
    },
    reset() {
      state = null;
      resolutionPending = false;
    },
    settleCurrentIntoGrid: () => settlePieceIntoGrid(deps),
    applyBrickDamage,
    trigger({ legendaryResonanceSteps = 1 } = {}) {
      if (state) return;
      deps.resetBombQueue();
      deps.releaseVersusParasites('earthquake');
      deps.playSound();
      deps.recordLegendaryEarthquake(legendaryResonanceSteps);
      // The piece is set in before the bricks are hit, so a falling container takes its hit too:
      // it lands with resistance 2 and is cracked at once.
      settlePieceIntoGrid(deps);
      applyBrickDamage();
      deps.setDropMs(Math.max(deps.fastestFallMs(), Math.round(deps.dropMs() * FALL_INTERVAL_FACTOR)));
      state = startShake(BOARD_ROWS, deps.cols(), deps.random);
    },
    update(delta) {
      if (!state) return;
      // Capped at the duration, so that a long frame ends the shake exactly at strength 0.
      state.elapsed = Math.min(state.duration, state.elapsed + delta);
      const envelope = shakeEnvelope(state);
      deps.applyBoardTransform(state, envelope);
      shakeCells(deps.grid(), deps.cols(), state, envelope);
      if (state.elapsed >= state.duration) letEverythingFall();
    },
    // Returning true keeps `resolutionPending` set, so the caller has to ask again. A wave with
    // matches also returns true, because the cells it removes can bring others together.
    resolveConsequencesIfSettled() {
      if (!resolutionPending) return false;
      // New blocks may still come from a piece in flight, a mystery being revealed or a joker
      // changing, so nothing is judged before these are done.
      if (state || deps.current() || deps.mysteryRevealCount() > 0 || deps.jokerTransformCount() > 0) {
        return true;
      }
      if (deps.resolveBoardPortalEntries() || !deps.boardGravitySettledReady()) return true;
      // Deaths come first: when one begins, the `||` skips the wave and nothing is matched.
      if (deps.resolveBoardSkullDeaths() || runWave()) return true;
      resolutionPending = false;
      return false;
    },
  };
}
