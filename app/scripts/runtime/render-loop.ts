/** A phase of the gameplay frame that failed while it was being made up for. */
export interface GameplayFaultRecovery {
  name: 'fall' | 'gravity' | 'resolution' | 'idle repair';
  error: unknown;
}

/** The work of a frame. `now` is the frame's time in ms, `delta` the seconds since the last frame. */
export interface AppRenderLoopHooks {
  now: () => number;
  /** True while only a dialog is alive: the frame then polls input and draws nothing. */
  modalOnly?: () => boolean;
  /** Answers the gameplay time of this frame. */
  advanceBotSimulation: (now: number) => number;
  gameplayActive: () => boolean;
  /** The board turns, and has the frame to itself. */
  boardFlipActive?: () => boolean;
  recoverBoardFlip?: () => void;
  tickGameplay: (now: number, delta: number, gameplayTime: number) => void;
  /** Runs the essential phases that a failed gameplay frame had not begun; answers what failed again. */
  recoverGameplayFault?: () => readonly GameplayFaultRecovery[];
  isVersus: () => boolean;
  isCoop: () => boolean;
  isBot: () => boolean;
  tickSocialStream: (now: number) => void;
  renderOpponent: (now: number) => void;
  versusViewIntact: () => boolean;
  relayout: () => void;
  updateMenu: (now: number) => void;
  updateInput: (now: number) => void;
  updateCardFlips: (now: number) => void;
  updateHiddenRewards: (now: number) => void;
  updateSecretClue: (now: number) => void;
  updateSecretGoggles: (now: number) => void;
  updateInvasion: (wallTime: number) => void;
  wallTime: () => number;
  updateCoopPeer: (delta: number) => void;
  accumulateRankingDuration: (now: number) => void;
  accumulateGameplayTime: (now: number) => void;
  updateActiveEffects?: () => void;
  broadcastCoopPiece: () => void;
  canRender: () => boolean;
  renderGame: () => void;
  reportError: (label: string, error: unknown) => void;
}

export interface AppRenderLoop {
  /** When a failure was last reported, in ms; minus infinity before the first. */
  readonly lastErrorAt: number;
  /** Runs one frame. Never throws. */
  tick(now: number): void;
}

const MAX_DELTA_S = 0.1;
const REPORT_WINDOW_MS = 1000;
const VERSUS_LAYOUT_CHECK_MS = 1000;

/**
 * Runs the work of a frame in its fixed order. Each step stands on its own: one that fails is reported, at
 * most once a second, and the others still run.
 */
export function createAppRenderLoop(hooks: AppRenderLoopHooks): AppRenderLoop {
  const reportedAt = new Map<string, number>();
  let lastErrorAt = Number.NEGATIVE_INFINITY;
  let previousTick = hooks.now();
  let delta = 0;
  let gameplay = false;
  let boardFlip = false;
  let versusLayoutCheckedAt = Number.NEGATIVE_INFINITY;

  function report(label: string, error: unknown, now: number) {
    if (now - (reportedAt.get(label) ?? Number.NEGATIVE_INFINITY) <= REPORT_WINDOW_MS) return;
    reportedAt.set(label, now);
    lastErrorAt = now;
    try {
      hooks.reportError(label, error);
    } catch {
      // A reporter that fails must not take the frame with it.
    }
  }

  function guard(label: string, now: number, step: (now: number) => void) {
    try {
      step(now);
    } catch (error) {
      report(label, error, now);
    }
  }

  function read<Value>(label: string, now: number, fallback: Value, ask: (now: number) => Value): Value {
    try {
      return ask(now);
    } catch (error) {
      report(label, error, now);
      return fallback;
    }
  }

  // Steps with a name of their own, so that a frame makes no function.
  const askModalOnly = () => Boolean(hooks.modalOnly?.());
  const askBoardFlip = () => Boolean(hooks.boardFlipActive?.());
  const readBoardFlip = (now: number) => read('Board flip state recovered', now, boardFlip, askBoardFlip);

  function abortBoardFlip() {
    hooks.recoverBoardFlip?.();
    boardFlip = false;
  }

  // The board turns: nothing but the turn itself and, in versus, what the rivals see of it.
  function tickBoardFlip(now: number, gameplayTime: number) {
    try {
      hooks.tickGameplay(now, delta, gameplayTime);
    } catch (error) {
      report('Board flip recovered', error, now);
      guard('Board flip abort failed', now, abortBoardFlip);
    }
    guard('Versus board turn stream recovered', now, streamBoardFlip);
  }

  function streamBoardFlip(now: number) {
    if (!hooks.isVersus()) return;
    hooks.tickSocialStream(now);
    if (!hooks.isBot()) hooks.renderOpponent(now);
  }

  function checkVersusLayout(now: number) {
    if (!gameplay || !hooks.isVersus() || hooks.isBot()) return;
    if (now - versusLayoutCheckedAt <= VERSUS_LAYOUT_CHECK_MS) return;
    versusLayoutCheckedAt = now;
    if (!hooks.versusViewIntact()) hooks.relayout();
  }

  function updateSocial(now: number) {
    const versus = hooks.isVersus();
    if (!versus && !hooks.isCoop()) return;
    hooks.tickSocialStream(now);
    if (versus) {
      if (!hooks.isBot()) hooks.renderOpponent(now);
      hooks.updateInvasion(hooks.wallTime());
    } else {
      hooks.updateCoopPeer(delta);
    }
  }

  function broadcastCoop() {
    if (hooks.isCoop()) hooks.broadcastCoopPiece();
  }

  function tickOrdinary(now: number, gameplayTime: number) {
    guard('Versus layout recovered', now, checkVersusLayout);
    guard('Menu update recovered', now, hooks.updateMenu);
    // A bot's game sees the player's controllers, and none of them is meant for it.
    if (!hooks.isBot()) guard('Input update recovered', now, hooks.updateInput);
    guard('Card flip update recovered', now, hooks.updateCardFlips);
    guard('Hidden reward update recovered', now, hooks.updateHiddenRewards);
    guard('Secret clue update recovered', now, hooks.updateSecretClue);
    guard('Secret goggles update recovered', now, hooks.updateSecretGoggles);
    guard('Social update recovered', now, updateSocial);
    guard('Ranking clock recovered', now, hooks.accumulateRankingDuration);
    guard('Gameplay statistics recovered', now, hooks.accumulateGameplayTime);
    if (gameplay) {
      hooks.tickGameplay(now, delta, gameplayTime);
      hooks.updateActiveEffects?.();
    }
    guard('Cooperative piece broadcast recovered', now, broadcastCoop);
  }

  function recoverGameplay(now: number) {
    if (gameplay && readBoardFlip(now)) {
      abortBoardFlip();
      return;
    }
    for (const { name, error } of hooks.recoverGameplayFault?.() ?? []) {
      report(`Gameplay ${name} recovery failed`, error, now);
    }
  }

  /** Answers whether the frame shows a game. */
  function work(now: number): boolean {
    if (read('Modal state recovered', now, false, askModalOnly)) {
      guard('Modal input recovered', now, hooks.updateInput);
      return false;
    }
    const gameplayTime = read('Bot clock recovered', now, now, hooks.advanceBotSimulation);
    gameplay = read('Gameplay state recovered', now, gameplay, hooks.gameplayActive);
    boardFlip = readBoardFlip(now);
    try {
      if (gameplay && boardFlip) tickBoardFlip(now, gameplayTime);
      else tickOrdinary(now, gameplayTime);
    } catch (error) {
      report('Render loop recovered', error, now);
      guard('Gameplay recovery failed', now, recoverGameplay);
    }
    return gameplay;
  }

  function render() {
    if (!hooks.isBot() && hooks.canRender()) hooks.renderGame();
  }

  return Object.freeze({
    get lastErrorAt() {
      return lastErrorAt;
    },
    tick(now: number) {
      delta = Math.min((now - previousTick) / 1000, MAX_DELTA_S);
      previousTick = now;
      if (work(now)) guard('Renderer recovered', now, render);
    },
  });
}
