import { MISTERY_TYPE } from '../../rules/block-table';
import type { FallingPiece } from '../piece/types';
import type { GravityOptions } from './gravity/runtime';
import { joinChain, ownChainOf } from './matching/joined-chains';
import type { MatchWaveOptions } from './matching/match-wave';
import type { CascadeState, GravityBlocker, Grid, GridPosition } from './types';

/** How a joker's transform came about, and what follows it. */
export interface JokerTransformContext {
  /** It began while the player's piece was still falling. */
  deferMatchUntilCurrentLands?: boolean;
  fromPushedResolution?: boolean;
  /** Started by the board, not by the player's landing. */
  fromBoardResolution?: boolean;
  processFullBoardAfterTransform?: boolean;
  spawnAfter?: boolean;
}

export interface MysteryRevealContext {
  gravityBlockers?: readonly GravityBlocker[];
}

export interface TransformResolutionDeps {
  grid(): Grid;
  current(): FallingPiece | null;
  running(): boolean;
  mysteryReveals(): readonly unknown[];
  jokerTransforms(): readonly unknown[];
  pushedBoardCascade(): CascadeState | null;
  /** Also clears the pushed board's pending match and its settle delay. */
  setPushedBoardCascade(cascade: CascadeState): void;
  resolvingCombo(): CascadeState | null;
  setResolvingCombo(cascade: CascadeState): void;
  /** Lets the cascade resolve while a piece falls. */
  setBoardIceAsyncResolution(value: boolean): void;
  newCascadeState(gained?: number): CascadeState;
  processMatchWave(options: MatchWaveOptions): number;
  cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
  addCascadeWaveScore(cascade: CascadeState, gained: number): void;
  applyGravity(options: GravityOptions): boolean;
  playMatchSound(): void;
  playLandSound(): void;
  finishTurnWithLavaHeatOrSpawn(): void;
}

/**
 * Matches the board again after jokers and mystery blocks have changed it. What they match joins the cascade
 * that still resolves, if there is one: its points must not be lost.
 */
export interface TransformResolutionSession {
  completeJokerTransform(transform: GridPosition & { context?: JokerTransformContext }): void;
  finishMysteryRevealContext(
    context?: MysteryRevealContext,
    anchors?: readonly GridPosition[],
    options?: { forceGravity?: boolean },
  ): void;
  /** The next completion matches the whole board instead of its own cells. */
  pendingFullBoardMatch: boolean;
  reset(): void;
}

export function createTransformResolutionSession(deps: TransformResolutionDeps): TransformResolutionSession {
  let pendingFullBoardMatch = false;

  /** One wave, over the whole board without anchors. Answers whether it found anything. */
  function runWave(
    cascadeState: CascadeState,
    anchors: readonly GridPosition[] | null,
    gravityBlockers?: readonly GravityBlocker[],
  ): boolean {
    const gained = deps.processMatchWave({ anchors, cascadeState, gravityBlockers });
    if (!anchors) pendingFullBoardMatch = false;
    if (!deps.cascadeWaveHadMatches(cascadeState, gained)) return false;
    deps.playMatchSound();
    deps.addCascadeWaveScore(cascadeState, gained);
    return true;
  }

  function startCascade(cascade: CascadeState): void {
    deps.setResolvingCombo(cascade);
    // No landing has to end first: a cascade that begins beside a falling piece doesn't wait for it.
    if (deps.current()) deps.setBoardIceAsyncResolution(true);
  }

  function revealedCells(anchors: readonly GridPosition[]): GridPosition[] {
    return anchors.filter(({ row, col }) => {
      const cell = deps.grid()[row]?.[col];
      return cell && cell.type !== MISTERY_TYPE;
    });
  }

  return {
    completeJokerTransform({ row, col, context = {} }) {
      const waitsForPiece = context.deferMatchUntilCurrentLands && deps.current();
      if (waitsForPiece || deps.mysteryReveals().length > 0) {
        pendingFullBoardMatch = true;
        return;
      }
      const existing = context.fromPushedResolution ? deps.pushedBoardCascade() : deps.resolvingCombo();
      const cascade = ownChainOf(existing) ?? deps.newCascadeState();
      const wholeBoard = context.processFullBoardAfterTransform || pendingFullBoardMatch;
      if (runWave(cascade, wholeBoard ? null : [{ row, col }])) {
        const joined = joinChain(existing, cascade);
        if (existing) return;
        if (context.fromPushedResolution) deps.setPushedBoardCascade(joined);
        else startCascade(joined);
        return;
      }
      deps.playLandSound();
      const endsTurn = !context.fromBoardResolution || context.spawnAfter;
      // A cascade that still resolves brings the next piece itself: beside one from here it would stand still.
      if (endsTurn && !deps.current() && !deps.resolvingCombo()) deps.finishTurnWithLavaHeatOrSpawn();
    },
    finishMysteryRevealContext(context = {}, anchors = [], { forceGravity = false } = {}) {
      const blockers = context.gravityBlockers;
      const revealed = revealedCells(anchors);
      if (deps.jokerTransforms().length > 0) {
        pendingFullBoardMatch = true;
        if (forceGravity) deps.applyGravity({ blockers });
        return;
      }
      const existing = deps.resolvingCombo();
      const cascade = ownChainOf(existing) ?? deps.newCascadeState();
      const wholeBoard = pendingFullBoardMatch || revealed.length === 0;
      if (runWave(cascade, wholeBoard ? null : revealed, blockers)) {
        const joined = joinChain(existing, cascade);
        if (!existing) startCascade(joined);
        return;
      }
      const turnIsOver = !deps.current() && deps.running();
      if (forceGravity) {
        const fell = deps.applyGravity({ blockers });
        // What has fallen beside the player's piece is matched when that lands.
        if (fell && deps.current()) pendingFullBoardMatch = true;
        // An empty cascade ends the turn once the board has settled.
        if (turnIsOver && !deps.resolvingCombo()) deps.setResolvingCombo(deps.newCascadeState());
        return;
      }
      deps.playLandSound();
      if (turnIsOver && !deps.resolvingCombo()) deps.finishTurnWithLavaHeatOrSpawn();
    },
    get pendingFullBoardMatch() {
      return pendingFullBoardMatch;
    },
    set pendingFullBoardMatch(value) {
      pendingFullBoardMatch = Boolean(value);
    },
    reset() {
      pendingFullBoardMatch = false;
    },
  };
}
