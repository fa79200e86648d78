/*
 * Builds the mutable records behind a board: the grid with its pieces, the dimensions, and the
 * level state. The level state keeps most values in closure variables behind accessors, so a write
 * passes through a setter that repairs bad input before a reader sees it. Its reset writes those
 * variables directly and returns the record to its starting values. Holders of the gear match set
 * keep a live reference across a reset, while holders of the reward array do not.
 */
import type { BoardDimensions, BoardLevelState, GameBoard, LevelSecretState, SecretReward } from './types';

export function createGameBoardState(): GameBoard {
  return { grid: [], current: null, ghostObj: null };
}

export function createBoardDimensionsState(initialCols = 8): BoardDimensions {
  const dimensions: BoardDimensions = {
    cols: initialCols,
    // Reads cols through the closed-over object, so it follows later writes. An odd count gives a
    // fraction: 7 columns give 3.5.
    get halfWidth() {
      return dimensions.cols / 2;
    },
  };
  return dimensions;
}

/**
 * NaN, null and undefined become 0 and negatives are raised to 0. Fractions and Infinity pass
 * through.
 */
const positiveNumber = (value: unknown): number => Math.max(0, Number(value) || 0);

/**
 * Builds a new object and array per call, so that states never share a list of pending rewards.
 */
const freshSecretState = (): LevelSecretState => ({ unlocked: false, pendingRewards: [] });

/** Writes are normalised: snapshots of interrupted games come back through them. */
export function createBoardLevelState({
  lavaHeatIntervalMs,
}: {
  lavaHeatIntervalMs: number;
}): BoardLevelState {
  let portalSeq = 0;
  let lavaHeatElapsedMs = 0;
  let secretState = freshSecretState();
  // Exposed by a getter without a setter: outside code may push to the array but can't replace it.
  let pendingDeathmatchTripleRewards: SecretReward[] = [];
  let iceAsyncResolution = false;
  let iceBootActive = false;
  let hookShieldActive = false;
  let lastPlacedCol = -1;
  const pendingGearMatchResolutions: BoardLevelState['pendingGearMatchResolutions'] = new Set();

  const state: BoardLevelState = {
    gearLandingMatchBypassCell: null,
    resolvingCombo: null,
    pendingGearMatchResolutions,
    get portalSeq() {
      return portalSeq;
    },
    set portalSeq(value) {
      portalSeq = positiveNumber(value);
    },
    get lavaHeatElapsedMs() {
      return lavaHeatElapsedMs;
    },
    set lavaHeatElapsedMs(value) {
      // Keeps the time below one interval: with 5000, a write of 6000 stores 1000. The final
      // fallback turns the NaN from an infinite time or a zero interval into 0.
      lavaHeatElapsedMs = positiveNumber(value) % lavaHeatIntervalMs || 0;
    },
    get secretState() {
      return secretState;
    },
    set secretState(value) {
      // Stores the given object itself, so later changes to it show up here.
      secretState = value || freshSecretState();
    },
    get pendingDeathmatchTripleRewards() {
      return pendingDeathmatchTripleRewards;
    },
    get iceAsyncResolution() {
      return iceAsyncResolution;
    },
    set iceAsyncResolution(value) {
      iceAsyncResolution = Boolean(value);
    },
    get iceBootActive() {
      return iceBootActive;
    },
    set iceBootActive(value) {
      iceBootActive = Boolean(value);
    },
    get hookShieldActive() {
      return hookShieldActive;
    },
    set hookShieldActive(value) {
      hookShieldActive = Boolean(value);
    },
    get lastPlacedCol() {
      return lastPlacedCol;
    },
    set lastPlacedCol(value) {
      // -1 stands for no column. Other integers are kept without a check against the board's
      // width.
      lastPlacedCol = Number.isInteger(value) ? value : -1;
    },
    nextPortalSeq() {
      // Hands out the current number, then advances: after portalSeq is set to 7, the calls give 7
      // and 8.
      return portalSeq++;
    },
    reset() {
      portalSeq = 0;
      state.gearLandingMatchBypassCell = null;
      lavaHeatElapsedMs = 0;
      secretState = freshSecretState();
      pendingDeathmatchTripleRewards = [];
      iceAsyncResolution = false;
      iceBootActive = false;
      hookShieldActive = false;
      lastPlacedCol = -1;
      state.resolvingCombo = null;
      // Emptied in place because others hold this very set; a new one would leave them with stale
      // matches.
      pendingGearMatchResolutions.clear();
    },
  };
  return state;
}
