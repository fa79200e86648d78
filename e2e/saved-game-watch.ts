/*
 * Plays a game by itself, one decision a frame, and hands what it sees to `window.keepMoment`,
 * marking whether the moment belongs to a save. Two paths lead there: the frame loop, and a
 * wrapper around the store's `setItem`. Both take their picture from `window.seeGame`, which
 * includes the played time that the loop adds up. `keepMoment` isn't defined here, so it must be
 * in place before the first save or falling piece.
 */
import type { SeenMoment } from './saved-games.test';

declare global {
  interface Window {
    seeGame(): SeenMoment;
    /** Tells the test of a moment, so that it outlives the page. */
    keepMoment(moment: SeenMoment & { isSaved: boolean }): Promise<void>;
  }
}

/** Runs in the page before the game: plays it, and keeps the moments at which it was saved. */
function watchSavedGames(): void {
  /** For how long a piece has been falling: the time that a player can lose. */
  let playedMs = 0;
  // Moves on in every frame, even with no piece in play, so a pause isn't added to `playedMs` when
  // play resumes.
  let seenAt = 0;

  window.seeGame = () => {
    const { game } = window.QuorravelTest;
    const { grid, current } = game._gameBoard;
    const { type, lucky, details } = game._nextPieceChoices;
    return {
      playedMs,
      level: game._runProgress.level,
      score: game._runProgress.score,
      clockMs: game._gameplayTiming.timeLeftMs,
      board: grid.map((row) => row.map((cell) => cell?.type ?? '.').join(' ')),
      piece: current && { type: current.type, col: current.col, height: current.vy },
      queue: [{ type, lucky, ...details }, game._adminBotForecast.snapshot()],
      missions: game._missionState.currentMissions.map(({ kind, count, completed }) => ({
        kind,
        count,
        completed,
      })),
      cards: game._cardState.activeCards.map(({ id }) => id),
      // DEBUG
      why: (() => { const g = game as any, h = g._hudAwards, x = g._xpState, b = g._boardLevelState; const el=(id:string)=>document.getElementById(id)?.classList.contains('active');
        return JSON.stringify({ f: h.activeFlights, px: h.pendingXPFlightAwards, hs: h.pendingHookStealPoints, x: [x.dialogOpen, x.rewardQueued, x.rewardDeferred, x.pendingValue], jack: !!(g._jackpotRuntimeState.round||g._jackpotRuntimeState.sequence), combo: !!b.resolvingCombo, ice: b.iceAsyncResolution, gear: b.pendingGearMatchResolutions.size, gb: !!b.gearLandingMatchBypassCell, eq: !!g._earthquakeSession.state, dying: g.dyingBlocks.length, grav: g._boardGravitySession.remaining(), lc: [g._levelCompletionState.pendingAdvance, g._levelCompletionState.pendingCascade, g._levelCompletionState.waitingForSpace, g._levelCompletionState.waitingForXPReward, g._levelCompletionState.transitionStarted], intro: g._levelIntroTimeBonus?.active, rest: grid.flatMap((row, r) => row.map((c, k) => c && (!c.obj || Math.abs(c.obj.position.y - g.cellPos(r, k).y) > 0.02) ? r + ',' + k + ':' + c.type : null)).filter(Boolean), o: ['level-intro-overlay','controls-intro-overlay','special-intro-overlay','creator-level-hint-overlay'].filter(el) }); })(),
    };
  };

  // The original is kept for the wrapper, which passes on `this` because the prototype serves both
  // localStorage and sessionStorage.
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = function (key, text) {
    // Stored first, so a write that throws is not reported as a save.
    setItem.call(this, key, text);
    // The pattern ends after lower-case letters: `qv_solo_save_v1_campaign` counts, while
    // `qv_solo_save_v1_campaign_unreadable` doesn't, because of its extra underscore.
    if (/^qv_solo_save_v1_[a-z]+$/.test(key)) void window.keepMoment({ ...window.seeGame(), isSaved: true });
  };

  /** Plays: moves each piece over its like, and lets it drop. */
  function play(now: number): void {
    // Asked for before anything else, so that an error further down doesn't end the loop.
    requestAnimationFrame(play);
    const game = window.QuorravelTest?.game;
    const piece = game?._runMode.running && !game._runMode.paused && game._gameBoard.current;
    if (piece) {
      // One frame adds 100 ms at most: after a stall of 700 ms, only 100 are counted.
      playedMs += Math.min(100, now - seenAt);
      void window.keepMoment({ ...window.seeGame(), isSaved: false });
      const { grid } = game._gameBoard;
      // For each column, the type of the first filled cell counting from row 0, or undefined where
      // the column is empty.
      const tops = grid[0].map((_, col) => grid.find((row) => row[col])?.[col]?.type);
      // With tops 3, empty, 5, a piece of type 5 goes to column 2 and one of type 4 to the empty
      // column 1. With neither a match nor an empty column the target is -1, which sends the piece
      // left.
      const target = tops.includes(piece.type) ? tops.indexOf(piece.type) : tops.indexOf(undefined);
      if (target < piece.col) game.moveLeft();
      else if (target > piece.col) game.moveRight();
      else game.startFastDrop();
    }
    seenAt = now;
  }
  requestAnimationFrame(play);
}
watchSavedGames();
