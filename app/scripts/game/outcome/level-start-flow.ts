import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { ActiveLevelConfig } from '../launch/types';
import type { LevelActivation } from './level-advance-flow';
import { createLevelStartRecovery } from './level-start-recovery';
import type { Mission } from './types';

export interface LevelStartOptions {
  /** The caller begins the intro itself, by what `continueAt` answers. */
  deferIntro?: boolean;
  revealGate?: PromiseLike<unknown> | null;
  /** False once another game, or the menu, has taken the place of this start. */
  isCurrent?(): boolean;
}

export interface LevelStartFlowDeps<Choice = unknown>
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  /** The world whose legendary resonance grows, or nothing. */
  getWorldKey(): string | null | undefined;
  hideStartScreen(): void;
  isCoop(): boolean;
  resetCoop(): void;
  setLevel(level: number): void;
  /** Puts the level's own configuration in force and its board in place. */
  applyConfig(): void;
  prepareBoardArrival(): void;
  finishBoardArrival(): void;
  /** Wakes the cursed statues that something rests on. */
  wakeCoveredStatues(): void;
  resetLegendary(): void;
  resetMissions(): void;
  resetTime(): void;
  setTimerFrozen(frozen: boolean): void;
  resetTimeWarning(): void;
  nextChoice(): Choice;
  refreshNext(): void;
  updateUI(): void;
  activateCards(): void;
  applyStartCardEffects(): void;
  playMusic(): void;
  showIntro(goOn: () => void): void;
  startAfterIntro(goOn: () => void): void;
  /** True is only asked for: something may still hold play. */
  setRunning(running: boolean): void;
  spawn(): void;
  getLevel(): number;
  getConfig(): ActiveLevelConfig;
  /** A piece falls. */
  hasCurrent(): boolean;
  getMissions(): readonly Mission[];
  hasMissions(): boolean;
  canRecover(): boolean;
  isAbandoned(): boolean;
  cancelIntro(): void;
  isVersus(): boolean;
  /** Offers the card choices still owed and goes on after them; false when none are. */
  resolveBonusXP(goOn: () => void): boolean;
  logger?: Pick<Console, 'warn' | 'error'>;
}

/** Starts the next level within the same run: the score and the cards carry over. */
export interface LevelStartFlow {
  /** With `deferIntro` it answers what begins the intro. */
  continueAt(nextLevel: number, options?: LevelStartOptions): LevelActivation | undefined;
  /** A level stands in place, and its first piece still has to come. */
  readonly pending: boolean;
}

/** One start of a level. Only the latest one may go on. */
interface Ticket {
  readonly level: number;
  readonly config: ActiveLevelConfig;
  readonly previousMissions: readonly Mission[];
  /** Nothing of the start holds play any more. */
  begins: boolean;
}

export function createLevelStartFlow(deps: LevelStartFlowDeps): LevelStartFlow {
  const logger = deps.logger ?? console;
  let pending: Ticket | null = null;

  const isCurrent = (ticket: Ticket): boolean =>
    ticket === pending && deps.getLevel() === ticket.level && deps.getConfig() === ticket.config;

  const recovery = createLevelStartRecovery({
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    logger,
    isWaiting: () => pending !== null,
    isObsolete: () => !isCurrent(pending!) || deps.isAbandoned() || deps.hasCurrent(),
    drop,
    canRecover: deps.canRecover,
    recover: () => recover(pending!),
  });

  function drop(): void {
    pending = null;
    recovery.cancel();
  }

  function finishStart(ticket: Ticket): void {
    if (!isCurrent(ticket)) return;
    if (!deps.hasCurrent()) {
      deps.finishBoardArrival();
      deps.wakeCoveredStatues();
      ticket.begins = true;
      deps.setRunning(true);
      deps.spawn();
    }
    drop();
  }

  function recover(ticket: Ticket): void {
    logger.warn('Recovering a campaign level that did not activate', ticket.level);
    deps.cancelIntro();
    if (!deps.hasMissions() || deps.getMissions() === ticket.previousMissions) deps.resetMissions();
    deps.setTimerFrozen(false);
    deps.updateUI();
    finishStart(ticket);
  }

  function begin(ticket: Ticket): void {
    if (!isCurrent(ticket)) return;
    deps.activateCards();
    deps.applyStartCardEffects();
    deps.updateUI();
    deps.playMusic();
    deps.showIntro(() => {
      if (isCurrent(ticket)) deps.startAfterIntro(() => finishStart(ticket));
    });
  }

  function activate(ticket: Ticket): void {
    if (!isCurrent(ticket)) return;
    const goOn = () => begin(ticket);
    if (!deps.isVersus() || !deps.resolveBonusXP(goOn)) goOn();
  }

  /** Puts the new level in place, and answers the ticket with which it may begin. */
  function enterLevel(level: number): Ticket {
    const previousMissions = deps.getMissions();
    deps.hideStartScreen();
    if (deps.isCoop()) deps.resetCoop();
    deps.setLevel(level);
    deps.applyConfig();
    deps.setRunning(false);
    const ticket: Ticket = { level, config: deps.getConfig(), previousMissions, begins: false };
    pending = ticket;
    recovery.schedule();
    return ticket;
  }

  return {
    continueAt(nextLevel, { deferIntro = false } = {}) {
      drop();
      const previousWorld = deps.getWorldKey();
      const ticket = enterLevel(nextLevel);
      if (!deps.isVersus() && !deps.isCoop()) deps.prepareBoardArrival();
      if (previousWorld && previousWorld !== deps.getWorldKey()) deps.resetLegendary();
      deps.resetMissions();
      deps.resetTime();
      deps.setTimerFrozen(false);
      deps.resetTimeWarning();
      deps.nextChoice();
      deps.refreshNext();
      deps.updateUI();
      if (deferIntro) return () => activate(ticket);
      activate(ticket);
      return undefined;
    },
    // A new game leaves the start of an old one behind.
    get pending() {
      return pending !== null && !pending.begins && isCurrent(pending);
    },
  };
}
