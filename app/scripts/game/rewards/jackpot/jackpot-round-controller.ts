import type { BlockDef } from '../../../rules/block-data';
import type { RandomSource } from '../../../rules/seeded-random';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { BlockType, CascadeState } from '../../board/types';
import { jackpotSymbol } from './jackpot-symbol-pool';
import type {
  JackpotNotice,
  JackpotOutcome,
  JackpotReel,
  JackpotRound,
  JackpotSequence,
  JackpotSharedConfig,
  JackpotSymbol,
  JackpotTier,
} from './jackpot-types';
import type { JackpotRoundViewOptions } from './jackpot-view';

const AUTO_PREVIEW_MS = 180;
const AUTO_HOLD_MS = 600;
/** How often a closed machine looks whether the pause menu is gone. */
const PAUSED_EXIT_RETRY_MS = 140;

const BUTTON_A = 0;
const BUTTON_START = 9;

export interface JackpotRoundControllerPorts
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'cancelFrame'> {
  gamePaused(): boolean;
  /** A HINT dialog lies over the machine. */
  hintOpen(): boolean;
  gamepadButtonEdge(pad: Gamepad, button: number): boolean;
  markGamepadInput(): void;
  showPauseMenu(): void;
  stopNextReel(): unknown;

  state(): JackpotRound | null;
  setState(round: JackpotRound | null): void;
  sequence(): JackpotSequence | null;
  setSequence(sequence: JackpotSequence | null): void;
  exitTimer(): TimerHandle | null;
  setExitTimer(timer: TimerHandle | null): void;
  clearReelTimer(round: JackpotRound): void;
  clearStateTimers(round: JackpotRound | null): void;
  /** Takes the machine off the page, with everything of it that moves or sounds. */
  suspendSession(): void;

  stopAllReelSounds(): void;
  playIntroSound(): void;
  playResultSound(tier: JackpotTier): void;

  addCascadeWaveScore(cascade: CascadeState, points: number): void;
  resolveOutcome(round: JackpotRound, heldLinkScore: number): JackpotOutcome;

  /** Makes the overlay unless it is there, ready to be pressed and in the player's language. */
  mountView(): void;
  prepareView(options: JackpotRoundViewOptions): JackpotReel[] | null;
  showView(): void;
  closeView(): void;
  releaseView(): void;
  playFailShake(): void;
  renderReel(reel: JackpotReel): void;
  updateInstruction(): void;
  renderActiveCards(): void;

  symbolPool(targetType: BlockType, random: RandomSource): JackpotSymbol[];
  tripleLinkScore(symbol: JackpotSymbol | undefined): number;
  reelSpeed(): number;
  introPreviewMs: number;
  exitAnimationMs: number;
  nextRandomGenerator(domain: string): RandomSource;
  random: RandomSource;
  blockDefs: readonly BlockDef[];
  blockAssetUrl(def: BlockDef): string;
  labelForBlock(def: BlockDef): string;

  now(): number;
  activateMotion(round: JackpotRound): void;
  /** True when the help has opened; what it is given then follows its end. */
  showHelp(afterClose: () => void): boolean;
  flushRewardNotices(notices: readonly JackpotNotice[]): void;
  completeMissionsBeforeResume(source: string): unknown;
  reportContinuationError(error: unknown): void;

  /** Games without a jackpot. */
  isDeathmatchMode(): boolean;
  isDemoMode(): boolean;
  isTrailerCaptureMode(): boolean;
  trailerPerfectArmed(): boolean;
  setTrailerPerfectArmed(armed: boolean): void;
  stopGameplay(): void;
  resetInputState(options: { syncGamepadButtons: boolean }): void;
}

/** Plays the rounds that a cascade has won, one after the other, and then hands back to it. */
export interface JackpotRoundController {
  /** True when a sequence has started and the continuation will follow it; false when the caller goes on. */
  maybeStartSequence(cascade: CascadeState, continuation: () => void): boolean;
  /** Shows the next round, or ends the sequence after the last one. */
  prepareRound(): void;
  resolveRound(): void;
  finishSequence(): void;
  /** Answers whether the jackpot has taken the controller for this frame. */
  handleGamepad(pad: Gamepad): boolean;
  /** Keeps a notice until the machine has closed. False without a sequence. */
  queueRewardNotice(kind: JackpotNotice['kind'], value: unknown): boolean;
  /** Takes the machine off the page for another game. Its records stay as they are, to be kept and put back. */
  suspend(): void;
  /** Goes on with the records that were put back: an open round is played anew. False when there are none. */
  resumeSuspended(): boolean;
}

type QueuedRound = JackpotSequence['queue'][number];

export function createJackpotRoundController(ports: JackpotRoundControllerPorts): JackpotRoundController {
  const { startTimeout, cancelTimeout } = ports;

  /** Without a round, large links are worth what any link is worth. */
  function creditHeldScores(cascade: CascadeState, targets: readonly QueuedRound[]): void {
    for (const target of targets) {
      if (typeof target !== 'number') ports.addCascadeWaveScore(cascade, target.heldLinkScore);
    }
  }

  function maybeStartSequence(cascade: CascadeState, continuation: () => void): boolean {
    const queue = cascade.jackpotTargets.splice(0);
    if (queue.length === 0) return false;
    const inTrailer = ports.isTrailerCaptureMode();
    const armed = inTrailer && ports.trailerPerfectArmed();
    const trailerAutoPerfect = armed && ports.isDemoMode();
    if (ports.isDeathmatchMode() || (inTrailer && !armed) || (ports.isDemoMode() && !trailerAutoPerfect)) {
      creditHeldScores(cascade, queue);
      return false;
    }
    if (trailerAutoPerfect) ports.setTrailerPerfectArmed(false);
    ports.stopGameplay();
    ports.resetInputState({ syncGamepadButtons: true });
    ports.setSequence({ queue, cascadeState: cascade, continuation, trailerAutoPerfect, rewardNotices: [] });
    prepareRound();
    return true;
  }

  function stripFor(targetType: BlockType, config: JackpotSharedConfig | null): JackpotSymbol[] {
    if (!config) return ports.symbolPool(targetType, ports.nextRandomGenerator('jackpot-symbol-pool'));
    return config.symbolTypes.flatMap(
      (type) => jackpotSymbol(type, ports.blockDefs, ports.blockAssetUrl) ?? [],
    );
  }

  function heldScoreOf(queued: QueuedRound, target: JackpotSymbol | undefined): number {
    const score = typeof queued === 'number' ? ports.tripleLinkScore(target) : queued.heldLinkScore;
    return Math.max(0, Number(score) || 0);
  }

  /** Null when the round can't be shown. */
  function createRound(sequence: JackpotSequence, queued: QueuedRound): JackpotRound | null {
    const roundIndex = sequence.roundIndex ?? 0;
    const config = (sequence.shared && sequence.configs?.[roundIndex]) || null;
    if (sequence.shared) sequence.roundIndex = roundIndex + 1;

    ports.mountView();
    const targetType = typeof queued === 'number' ? queued : queued.targetType;
    const def = ports.blockDefs[targetType];
    const symbols = stripFor(targetType, config);
    if (!def || symbols.length === 0) return null;
    const targetIndex = symbols.findIndex(({ type }) => type === targetType);
    const phases = config?.phases[Symbol.iterator]();
    const reels = ports.prepareView({
      targetSrc: ports.blockAssetUrl(def),
      targetAlt: ports.labelForBlock(def),
      symbols,
      targetSymbolIndex: Math.max(0, targetIndex),
      reelSpeed: config?.speed ?? ports.reelSpeed(),
      random: phases ? () => phases.next().value ?? 0 : ports.random,
    });
    if (!reels) return null;

    const autoPerfect = sequence.trailerAutoPerfect;
    return {
      active: true,
      inputReady: false,
      targetType,
      targetKey: def.id,
      reels,
      nextReel: 0,
      stoppedSymbols: [],
      lastFrame: 0,
      resultScheduled: false,
      resolved: false,
      heldLinkScore: heldScoreOf(queued, symbols[targetIndex]),
      heldLinkScoreApplied: false,
      started: false,
      paused: false,
      startTimer: 0,
      resolveTimer: 0,
      holdTimer: 0,
      raf: 0,
      reelTimerEnabled: false,
      reelTimerId: 0,
      reelDeadline: 0,
      reelTimeLimitMs: 0,
      reelTimeSegmentCount: 0,
      reelTimerConsumedSegments: 0,
      autoStopInputGuardUntil: 0,
      introPreview: true,
      previewEndsAt: ports.now() + (autoPerfect ? AUTO_PREVIEW_MS : ports.introPreviewMs),
      autoPerfect,
      autoStopTimers: [],
      forcedKeys: null,
      spectator: Boolean(sequence.spectator),
      sharedConfig: config,
      sharedRound: sequence.shared ? roundIndex + 1 : 0,
      pendingCoopStart: false,
      coopOutcome: null,
      coopResult: null,
      preparingOutcome: false,
    };
  }

  function prepareRound(): void {
    const sequence = ports.sequence();
    const queued = sequence?.queue.shift();
    const round = sequence && queued !== undefined ? createRound(sequence, queued) : null;
    if (!round) {
      // A round that can't be shown still owes the link's points.
      if (sequence && queued !== undefined) {
        creditHeldScores(sequence.cascadeState, [queued, ...sequence.queue.splice(0)]);
      }
      finishSequence();
      return;
    }
    ports.setState(round);
    ports.updateInstruction();
    for (const reel of round.reels) ports.renderReel(reel);
    ports.showView();
    ports.renderActiveCards();
    ports.playIntroSound();
    round.startTimer = startTimeout(() => endPreview(round), round.previewEndsAt - ports.now());
  }

  function endPreview(round: JackpotRound): void {
    const isCurrent = () => ports.state() === round && round.active;
    round.startTimer = 0;
    if (!isCurrent()) return;
    round.introPreview = false;
    ports.updateInstruction();
    const start = () => {
      if (isCurrent() && !round.started) ports.activateMotion(round);
    };
    // Under the pause menu nobody would see the help: it keeps for the next jackpot.
    if (round.paused || !ports.showHelp(start)) start();
  }

  function resolveRound(): void {
    const round = ports.state();
    if (!round?.active || round.resolved) return;
    round.resolved = true;
    round.inputReady = false;
    round.reelTimerEnabled = false;
    ports.clearReelTimer(round);
    ports.stopAllReelSounds();
    ports.updateInstruction();
    const cascade = ports.sequence()?.cascadeState;
    if (cascade && !round.heldLinkScoreApplied) {
      round.heldLinkScoreApplied = true;
      ports.addCascadeWaveScore(cascade, round.heldLinkScore);
    }
    const { tier, holdMs } = ports.resolveOutcome(round, round.heldLinkScore);
    if (tier === 'none') ports.playFailShake();
    ports.playResultSound(tier);
    round.holdTimer = startTimeout(() => closeRound(round), round.autoPerfect ? AUTO_HOLD_MS : holdMs);
  }

  function closeRound(round: JackpotRound): void {
    round.holdTimer = 0;
    if (ports.state() !== round) return;
    ports.cancelFrame(round.raf);
    round.raf = 0;
    round.active = false;
    prepareRound();
  }

  function setExit(sequence: JackpotSequence | null, round: JackpotRound | null, delay: number): void {
    cancelTimeout(ports.exitTimer());
    ports.setExitTimer(
      startTimeout(() => {
        ports.setExitTimer(null);
        if (ports.sequence() !== sequence || ports.state() !== round) return;
        // The pause menu may have opened over the closing machine: play goes on after it.
        if (ports.gamePaused()) setExit(sequence, round, PAUSED_EXIT_RETRY_MS);
        else handBack(sequence);
      }, delay),
    );
  }

  function handBack(sequence: JackpotSequence | null): void {
    ports.setState(null);
    ports.setSequence(null);
    ports.releaseView();
    if (!sequence) return;
    ports.flushRewardNotices(sequence.rewardNotices);
    try {
      sequence.continuation?.();
    } catch (error) {
      // The link may have won the level, which must not be lost with its points.
      ports.reportContinuationError(error);
    }
    if (!sequence.shared) ports.completeMissionsBeforeResume('jackpot');
  }

  function finishSequence(): void {
    ports.clearStateTimers(ports.state());
    ports.closeView();
    setExit(ports.sequence(), ports.state(), ports.exitAnimationMs);
  }

  return {
    maybeStartSequence,
    prepareRound,
    resolveRound,
    finishSequence,
    handleGamepad(pad) {
      const round = ports.state();
      if (!round?.active || round.paused || ports.gamePaused() || ports.hintOpen()) return false;
      if (ports.gamepadButtonEdge(pad, BUTTON_START)) {
        ports.markGamepadInput();
        ports.showPauseMenu();
      } else if (ports.gamepadButtonEdge(pad, BUTTON_A)) {
        ports.markGamepadInput();
        ports.stopNextReel();
      }
      return true;
    },
    queueRewardNotice(kind, value) {
      const sequence = ports.sequence();
      if (!sequence) return false;
      sequence.rewardNotices.push({ kind, value } as JackpotNotice);
      return true;
    },
    suspend: ports.suspendSession,
    resumeSuspended() {
      const round = ports.state();
      const sequence = ports.sequence();
      if (!round && !sequence) return false;
      ports.setState(null);
      if (round && sequence && !round.resolved) {
        const { targetType, heldLinkScore } = round;
        sequence.queue.unshift({ targetType, heldLinkScore });
      }
      prepareRound();
      return true;
    },
  };
}
