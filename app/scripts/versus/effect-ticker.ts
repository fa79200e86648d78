/**
 * Decides which countdowns run in the present state of the game, and passes on what an attack's
 * tick asks to have shown or let go. The state is read anew at each tick of seconds, and nothing
 * is kept between ticks but the two bonuses. Ticks of turns skip that check, so their caller
 * decides when a turn counts.
 */
export interface VersusEffectTickerState {
  running: boolean;
  paused: boolean;
  versus: boolean;
  inferno: boolean;
  survival: boolean;
  xpDialogOpen: boolean;
  pendingAdvance: unknown;
  pendingCascade: unknown;
}

/** What must be shown or let go when an attack ends. */
export interface AttackFeedback {
  resetHorizontalInput?: boolean;
  refreshNextDisplay?: boolean;
}

export interface AttackBonuses {
  fallBonus: number;
  timeBonus: number;
}

export interface VersusEffectTickerDeps extends AttackBonuses {
  readState(): VersusEffectTickerState;
  tickCardSeconds(deltaSeconds: number): unknown;
  tickPieceRain(deltaSeconds: number): unknown;
  tickAttackSeconds(deltaSeconds: number, bonuses: AttackBonuses): AttackFeedback;
  tickAttackTurns(): AttackFeedback & { changed: boolean };
  resetHorizontalInput(): void;
  refreshNextDisplay(): void;
}

/** Counts down what lasts for a while: cards by the second, rivals' attacks by the second and by the turn. */
export interface VersusEffectTicker {
  /** True when an attack changed. */
  tickTurns(): boolean;
  tickSeconds(deltaSeconds: number): void;
}

export function createVersusEffectTicker(deps: VersusEffectTickerDeps): VersusEffectTicker {
  // Copied once, so a bonus that changes in `deps` later has no effect on this ticker.
  const bonuses: AttackBonuses = { fallBonus: deps.fallBonus, timeBonus: deps.timeBonus };

  function show(feedback: AttackFeedback): void {
    if (feedback.resetHorizontalInput) deps.resetHorizontalInput();
    if (feedback.refreshNextDisplay) deps.refreshNextDisplay();
  }

  return {
    tickTurns() {
      const result = deps.tickAttackTurns();
      show(result);
      return result.changed;
    },
    tickSeconds(deltaSeconds) {
      const state = deps.readState();
      // Of the two pending fields only the truthiness matters; their contents are never looked at.
      const inTransition = state.xpDialogOpen || state.pendingAdvance || state.pendingCascade;
      if (!state.running || state.paused || inTransition) return;
      deps.tickCardSeconds(deltaSeconds);
      // Cards have ticked by now, whatever the mode. Attacks go on only in versus, inferno or
      // survival, and piece rain only when it isn't inferno.
      if (!state.versus && !state.inferno && !state.survival) return;
      if (!state.inferno) deps.tickPieceRain(deltaSeconds);
      show(deps.tickAttackSeconds(deltaSeconds, bonuses));
    },
  };
}
