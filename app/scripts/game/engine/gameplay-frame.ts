import type { GameplayFaultRecovery } from '../../runtime/render-loop';

/** What the frame asks about the game, each time anew. */
export interface GameplayFrameReads {
  paused(): boolean;
  running(): boolean;
  versus(): boolean;
  coop(): boolean;
  shrinkZone(): boolean;
  wallRise(): boolean;
  versusMess(): boolean;
  inferno?(): boolean;
  /** A co-op dialog holds both players. */
  coopModalBlocked?(): boolean;
  boardExchange?(): boolean;
  boardFlipActive?(): boolean;
  /** A turned board has not come to rest yet: the bot waits for it. */
  boardFlipSettling?(): boolean;
}

/** `now` and `gameplayNow` are milliseconds, `delta` the seconds since the last frame. */
export interface GameplayFrameSteps {
  syncEnvironmentalProtectionVisuals(now: number): void;
  syncItemAvailability(): void;
  updateMouseAimGuide(now: number): void;
  updateVersusBoardExchange(delta: number): void;
  /** True while a turn of the board takes the whole frame. */
  updateBoardFlip?(delta: number): boolean;
  updateAdminBotDecisions(gameplayNow: number): void;
  startNextVersusWallAttack(): void;
  startNextVersusShrinkZoneAttack(): void;
  startNextVersusMessAttack(): void;
  updateDeathmatchSpeed(delta: number): void;
  updateInfernoSpeed(delta: number): void;
  reconcileLevelCompletion(): void;
  repairCoopReplacementPieceIfNeeded(now: number): void;
  updateVersusHallucinations?(delta: number): void;
  updateDemoBot(delta: number): void;
  updateAdminBot(delta: number): void;
  updateTimer(delta: number): void;
  updateVersusIncomingInvasion(delta: number): void;
  updateLavaHeatTimer(delta: number): void;
  updateCursedStatueTimer(delta: number): void;
  updateBlackHoleField?(delta: number): void;
  updateVersusTimedAttacks?(delta: number): void;
  updateHookStealTimers(delta: number): void;
  updateFall(delta: number): void;
  revealMysteriesNearCurrent(): void;
  refreshPushGravity(): void;
  updateVersusShrinkZone(delta: number): void;
  updateVersusWallRise(delta: number): void;
  updateGravityLerp(delta: number): void;
  updateAnvilSequences(delta: number): void;
  updateDyingBlocks(gameplayNow: number): void;
  startPendingBombEarthquakeIfReady(gameplayNow: number): void;
  updateEarthquake(delta: number): void;
  resolveBoard(): void;
  repairIdleGameplayIfNeeded(): void;
  updateBoardClear(delta: number): void;
  updateVersusParasites(gameplayNow: number, delta: number): void;
  updateClosingPortals(delta: number): void;
  updateSkullAwakenedFx(delta: number): void;
  updateCursedStatueAwakenedFx(delta: number): void;
  updateSkullDeathAnim(delta: number): void;
  updateJokerTransforms(delta: number): void;
  updateGearRotationAnims(delta: number): void;
  updateGearIndicatorAnims(delta: number, seconds: number): void;
  updateOrientationMismatchShakes(delta: number): void;
  updateMysteryReveals(delta: number): void;
  updateLuckyHalo(gameplayNow: number): void;
  updateBlackHoleVisuals?(delta: number): void;
  syncLavaHeatVisuals(delta: number): void;
  updateLavaSizzleFx(delta: number): void;
  updateIceFrostTrailFx(delta: number): void;
  updateMaterialConversionFx(delta: number): void;
  updateCentinelBrickGlow(now: number): void;
  tickHookScoreAnim(now: number): void;
  updateVersusMess(delta: number): void;
  flushDeferredXPRewardIfReady(): void;
}

export interface GameplayFrameDeps {
  read: GameplayFrameReads;
  step: GameplayFrameSteps;
}

/** Advances a running game, one tick of the frame clock at a time. */
export interface GameplayFrameSession {
  readonly active: boolean;
  /** Lets a failure through. What the frame then still owes is made up for by `recoverAfterError`. */
  tick(now: number, delta: number, gameplayNow: number): void;
  /** Runs the essential phases that the failed frame had not begun; answers what failed in turn. */
  recoverAfterError(): GameplayFaultRecovery[];
  release(): void;
}

export function createGameplayFrameSession({ read, step }: GameplayFrameDeps): GameplayFrameSession {
  let deps: GameplayFrameDeps | null = { read, step };

  /**
   * The frame under way. A phase is marked before it runs: one that failed half-way may already have
   * changed the board and must not run again.
   */
  const begun = { fall: false, gravity: false, resolution: false, repair: false };
  let underWay = false;
  let frameDelta = 0;

  function beginFrame(delta: number) {
    begun.fall = begun.gravity = begun.resolution = begun.repair = false;
    frameDelta = delta;
    underWay = true;
  }

  return Object.freeze({
    get active() {
      return deps !== null;
    },

    tick(now: number, delta: number, gameplayNow: number) {
      if (!deps) return;
      const { step } = deps;
      beginFrame(delta);
      try {
        runFrame(deps, begun, now, delta, gameplayNow);
        underWay = false;
      } finally {
        // After everything that moves a hook: its shield goes with it, even if some step fails in every frame.
        step.syncEnvironmentalProtectionVisuals(now);
      }
      step.syncItemAvailability();
    },

    recoverAfterError() {
      const failures: GameplayFaultRecovery[] = [];
      const interrupted = underWay;
      underWay = false;
      if (!deps || !interrupted) return failures;
      const parts = deps;
      const { read, step } = parts;
      if (read.paused() || !read.running() || read.coopModalBlocked?.()) return failures;
      if (read.boardExchange?.() || read.boardFlipActive?.()) return failures;

      const makeUp = (name: GameplayFaultRecovery['name'], phase: () => void) => {
        try {
          phase();
        } catch (error) {
          failures.push({ name, error });
        }
      };
      if (!begun.fall) makeUp('fall', () => step.updateFall(frameDelta));
      if (read.running() && !begun.gravity) makeUp('gravity', () => moveBoard(parts, frameDelta));
      if (read.running() && !begun.resolution) makeUp('resolution', () => step.resolveBoard());
      if (read.running() && !begun.repair) makeUp('idle repair', () => step.repairIdleGameplayIfNeeded());
      return failures;
    },

    release() {
      deps = null;
      underWay = false;
    },
  });
}

/** The board moves under the shrink zone or the rising wall, or its cells move to their slots. */
function moveBoard({ read, step }: GameplayFrameDeps, delta: number) {
  if (read.shrinkZone()) step.updateVersusShrinkZone(delta);
  else if (read.wallRise()) step.updateVersusWallRise(delta);
  else step.updateGravityLerp(delta);
}

type Phases = Record<'fall' | 'gravity' | 'resolution' | 'repair', boolean>;

function runFrame(deps: GameplayFrameDeps, begun: Phases, now: number, delta: number, gameplayNow: number) {
  const { read, step } = deps;

  if (read.paused() || read.coopModalBlocked?.()) {
    step.updateMouseAimGuide(now);
    return;
  }
  if (read.boardExchange?.()) {
    step.updateVersusBoardExchange(delta);
    step.updateMouseAimGuide(now);
    return;
  }
  if (read.running() && step.updateBoardFlip?.(delta)) return;

  const botWaits = Boolean(read.boardFlipSettling?.());
  if (!botWaits) step.updateAdminBotDecisions(gameplayNow);
  if (read.versus() || read.inferno?.()) {
    step.startNextVersusWallAttack();
    step.startNextVersusShrinkZoneAttack();
    step.startNextVersusMessAttack();
  }
  step.updateDeathmatchSpeed(delta);
  if (read.running() && read.inferno?.()) step.updateInfernoSpeed(delta);
  step.reconcileLevelCompletion();
  if (read.coop()) step.repairCoopReplacementPieceIfNeeded(now);

  if (read.running()) runTurn(deps, begun, delta, botWaits);

  step.updateMouseAimGuide(now);
  begun.gravity = true;
  moveBoard(deps, delta);
  step.updateAnvilSequences(delta);
  step.updateDyingBlocks(gameplayNow);
  step.startPendingBombEarthquakeIfReady(gameplayNow);
  // After gravity, so that the blocks are seen to shake.
  step.updateEarthquake(delta);
  begun.resolution = true;
  step.resolveBoard();
  begun.repair = true;
  step.repairIdleGameplayIfNeeded();

  step.updateBoardClear(delta);
  step.updateVersusParasites(gameplayNow, delta);
  step.updateClosingPortals(delta);
  step.updateSkullAwakenedFx(delta);
  step.updateCursedStatueAwakenedFx(delta);
  step.updateSkullDeathAnim(delta);
  step.updateJokerTransforms(delta);
  step.updateGearRotationAnims(delta);
  step.updateGearIndicatorAnims(delta, now / 1000);
  step.updateOrientationMismatchShakes(delta);
  step.updateMysteryReveals(delta);
  step.updateLuckyHalo(gameplayNow);
  step.updateBlackHoleVisuals?.(delta);
  step.syncLavaHeatVisuals(delta);
  step.updateLavaSizzleFx(delta);
  step.updateIceFrostTrailFx(delta);
  step.updateMaterialConversionFx(delta);
  step.updateCentinelBrickGlow(now);
  step.tickHookScoreAnim(now);
  if (read.versusMess()) step.updateVersusMess(delta);
  step.flushDeferredXPRewardIfReady();
}

/** The clocks and the piece. Any step can end the turn, open a reward or start a rescue: ask before each. */
function runTurn({ read, step }: GameplayFrameDeps, begun: Phases, delta: number, botWaits: boolean) {
  step.updateVersusHallucinations?.(delta);
  step.updateDemoBot(delta);
  if (!botWaits && read.running()) step.updateAdminBot(delta);
  if (read.running()) step.updateTimer(delta);
  if (read.running() && read.versus()) step.updateVersusIncomingInvasion(delta);
  if (read.running()) step.updateLavaHeatTimer(delta);
  if (read.running()) step.updateCursedStatueTimer(delta);
  if (read.running()) step.updateBlackHoleField?.(delta);
  if (read.running()) step.updateVersusTimedAttacks?.(delta);
  if (read.running()) step.updateHookStealTimers(delta);
  if (read.running()) {
    begun.fall = true;
    step.updateFall(delta);
  }
  if (read.running()) step.revealMysteriesNearCurrent();
  if (read.running()) step.refreshPushGravity();
}
