/** What a player sees of a game. */
export interface SeenMoment {
  /** For how long the game has been played on this page. */
  playedMs: number;
  level: number;
  score: number;
  clockMs: number;
  board: string[];
  piece: { type: number; col: number; height: number } | null;
  queue: unknown[];
  missions: object[];
  cards: string[];
}

/** What was seen at the last save, and at the last frame of play. */
export type KeptMoments = Record<'save' | 'last', SeenMoment | null>;

declare global {
  interface Window {
    seeGame(): SeenMoment;
    keptMoments(): KeptMoments;
  }
}

/** Runs in the page before the game: plays it, and keeps the moments at which it was saved. */
function watchSavedGames(): void {
  /** For how long a piece has been falling on a board at rest: the time that a player can lose. */
  let playedMs = 0;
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
    };
  };

  const { setItem } = Storage.prototype;
  const isSave = (key: string) => /^qv_solo_save_v1_[a-z]+$/.test(key);

  // A page that dies loses its last messages to the store. So what was seen at a save goes in the same one.
  Storage.prototype.setItem = function (key, text) {
    setItem.call(
      this,
      key,
      isSave(key) ? JSON.stringify({ ...JSON.parse(text), seen: window.seeGame() }) : text,
    );
  };
  window.keptMoments = () => {
    const save = Object.keys(localStorage).find(isSave);
    return {
      save: save ? JSON.parse(localStorage.getItem(save)!).seen : null,
      last: JSON.parse(localStorage.getItem('seen_last') ?? 'null'),
    };
  };

  /** Plays: moves each piece over its like, and lets it drop. */
  function play(now: number): void {
    requestAnimationFrame(play);
    const game = window.QuorravelTest?.game;
    const piece = game?._runMode.running && !game._runMode.paused && game._gameBoard.current;
    if (piece) {
      // Points on their way belong to the link before: only with them is it a whole move.
      const isAtRest = game._hudAwards.activeFlights === 0 && game.dyingBlocks.length === 0;
      if (isAtRest) playedMs += Math.min(100, now - seenAt);
      localStorage.setItem('seen_last', JSON.stringify(window.seeGame()));
      const { grid } = game._gameBoard;
      const tops = grid[0].map((_, col) => grid.find((row) => row[col])?.[col]?.type);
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
