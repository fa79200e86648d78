/** What the way from a prepared board to its first piece depends on. */
export interface LevelActivationOptions {
  /** Settles when the loading cover has gone. */
  versusStartGate?: PromiseLike<unknown> | null;
  /** Settles when the map's departure cover has revealed the board. */
  mapRevealGate?: PromiseLike<unknown> | null;
  skipIntro?: boolean;
  demo?: boolean;
  editorPlay?: boolean;
  versus?: boolean;
  coop?: boolean;
  versusChallengeId?: string | null;
  restoredSnapshot?: unknown;
  creatorHint?: string | null;
}

export interface LevelActivationInput {
  options: LevelActivationOptions;
  /** This start continues a versus match. */
  versusContinuation: boolean;
  isDemoCurrent(): boolean;
  canPlayVersus(challengeId: string): boolean;
  /** Opens the card choices still owed and goes on after them; false when none are. */
  resolveBonusXp(goOn: () => void): boolean;
  activatePendingCards(): void;
  applyLevelStartCardEffects(): void;
  updateUi(): void;
  /** Settles when the player has closed the controls intro, or at once when it isn't shown. */
  showControlsIntro(): PromiseLike<unknown>;
  showLevelIntro(goOn: () => void, creatorHint: string | null | undefined): void;
  /** Shows the hints that are due before the first piece. */
  startAfterLevelIntro(goOn: () => void): void;
  activateLevel(): void;
}

/**
 * Leads the latest start, and only that, through everything that it has to wait for. Each step asks first
 * whether its start is still the current one.
 */
export interface LevelActivationController {
  /** Answers the start's token. Drops an earlier start. */
  begin(input: LevelActivationInput): number;
  cancel(): void;
  /** The latest start has not come to its first piece yet. */
  readonly pending: boolean;
}

interface Run {
  token: number;
  /** Null once the run is over, so that a gate that still refers to it holds nothing else. */
  input: LevelActivationInput | null;
}

export function createLevelActivationController(): LevelActivationController {
  let generation = 0;
  let active: Run | null = null;

  /** The run's input while it is current. */
  function current(run: Run): LevelActivationInput | null {
    const { input } = run;
    if (!input || run !== active || run.token !== generation || !input.isDemoCurrent()) return null;
    const challengeId = input.options.versusChallengeId;
    return challengeId && !input.canPlayVersus(challengeId) ? null : input;
  }

  function release(run: Run) {
    run.input = null;
    if (active === run) active = null;
  }

  function prepareLevel(run: Run) {
    const input = current(run);
    if (!input) return;
    const goOn = () => enterLevel(run);
    if (!input.versusContinuation || !input.resolveBonusXp(goOn)) goOn();
  }

  function enterLevel(run: Run) {
    const input = current(run);
    if (!input) return;
    if (input.versusContinuation) {
      input.activatePendingCards();
      input.applyLevelStartCardEffects();
      input.updateUi();
    }
    beginIntro(run);
  }

  function beginIntro(run: Run) {
    const input = current(run);
    if (!input) return;
    if (input.options.skipIntro) showHints(run);
    else input.showLevelIntro(() => showHints(run), input.options.creatorHint);
  }

  function showHints(run: Run) {
    const input = current(run);
    if (!input) return;
    if (input.options.restoredSnapshot) activate(run);
    else input.startAfterLevelIntro(() => activate(run));
  }

  function activate(run: Run) {
    const input = current(run);
    if (!input) return;
    release(run);
    input.activateLevel();
  }

  function cancel() {
    if (active) release(active);
    generation++;
  }

  return {
    begin(input) {
      cancel();
      const run: Run = { token: generation, input };
      active = run;
      const { options } = input;
      const startsAtOnce =
        options.skipIntro || options.demo || options.editorPlay || options.versus || options.coop;
      const gate =
        options.versusStartGate ?? options.mapRevealGate ?? (startsAtOnce ? null : input.showControlsIntro());
      const goOn = () => prepareLevel(run);
      if (gate) gate.then(goOn, goOn);
      else goOn();
      return run.token;
    },
    cancel,
    get pending() {
      return active !== null;
    },
  };
}
