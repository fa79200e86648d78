/*
 * Builds a test bench in which a piece falls on a drawn board under the real movement, ice and
 * fall code, with sound, effects and most game services stubbed. The drawn bench owns the board,
 * the mode and card state and the clock; the movement code, the ice session and the fall updater
 * all work on those same objects. A test steers through `held`, `modes` or `cards`, advances time
 * with `fallFor` or `fallToRest`, then reads the piece, the grid or `calls`. Options are spread in
 * after the defaults, so a test can replace single stubs.
 */
import { Object3D } from 'three';
import { slotX, slotY } from '../../rules/slot-center';
import { sweptContact } from '../board/contacts/falling-reward-contact';
import { createFallingIceContactSession } from '../board/contacts/ice';
import { type DrawnBenchOptions, drawnBench } from '../board/drawn.fixture';
import type { SceneObject } from '../board/types';
import { SOLO_PIECE_RULES } from '../coop/solo-board.fixture';
import type { CoopPieceRules } from './coop-piece-rules';
import type { FallingPieceServices } from './fall/falling-piece-services';
import { createFallingPieceUpdater } from './fall/falling-piece-updater';
import {
  createPieceMovementComposition,
  type PieceMovementPorts,
} from './steering/piece-movement-composition';
import type { FallingPiece, MoveDirection, NextPieceChoice } from './types';

const FRAME_SECONDS = 1 / 60;
const nothing = (): void => {};
const no = (): boolean => false;

export interface PieceBenchOptions extends DrawnBenchOptions {
  /** Milliseconds per cell. */
  dropMs?: number;
  /** The choices that follow the next one. */
  generated?: NextPieceChoice[];
  /**
   * Values are `unknown` so that a test can pass a stub with just the members it needs.
   */
  ports?: Partial<Record<keyof PieceMovementPorts, unknown>>;
  coopRules?: Partial<CoopPieceRules>;
  fall?: Partial<FallingPieceServices>;
}

/** The falling piece on a drawn board, moved by the real rules, for tests. */
export function pieceBench(drawing: string, options: PieceBenchOptions = {}) {
  const { dropMs = 250, generated = [], ports, coopRules, fall, services, ...drawn } = options;
  // The movement code gets this same object as `_heldGameplayInput`, so a test holds a direction
  // by writing to it.
  const held = { direction: 0 as MoveDirection };
  // Collects what was added and never drops it: a removed object stays here and is also noted in
  // `rules.removed`.
  const scene = new Set<SceneObject>();
  const calls: string[] = [];
  // Makes a stub that logs its name and arguments as one string: `note('steer')` called with 1 and
  // 2 adds "steer 1 2" to `calls`.
  const note =
    (call: string) =>
    (...values: unknown[]) =>
      void calls.push([call, ...values].join(' '));

  const rules = drawnBench(drawing, {
    ...drawn,
    services: {
      // `movement` is created further down, so it may be reached only from inside these functions;
      // reading it while the drawn bench is being built would throw.
      _collectBoardItemAt: (row, col) => movement._collectBoardItemAt(row, col),
      finishTurnWithLavaHeatOrSpawn: () => movement.finishTurnWithLavaHeatOrSpawn(),
      ...services,
    },
  });
  const { gameBoard, boardLevelState, runMode, cardState } = rules;
  const next = {
    type: 0,
    lucky: false,
    details: {},
    // Whatever is left besides type and luck becomes the new `details` object, which replaces the
    // former one, so no detail of an earlier choice lingers.
    setNextChoice({ type, lucky, ...details }: NextPieceChoice) {
      Object.assign(next, { type, lucky, details });
    },
    setNextType(type: number, lucky: boolean, details: object) {
      Object.assign(next, { type, lucky, details });
    },
    pushLookaheadChoice({ type, lucky, ...details }: NextPieceChoice) {
      // Three parallel queues: the same index in each belongs to the same choice, so they must
      // grow and shrink together.
      cards.lookaheadQueue.push(type);
      cards.lookaheadLuckyQueue.push(lucky);
      cards.lookaheadDetailsQueue.push(details);
    },
  };
  // Extends the bench's own card state in place instead of copying it, so the rules and the
  // movement code see the same values. The modes below are handled likewise.
  const cards = Object.assign(cardState, {
    speedReduction: 0,
    lookaheadQueue: [] as number[],
    lookaheadLuckyQueue: [] as boolean[],
    lookaheadDetailsQueue: [] as object[],
  });
  const modes = Object.assign(runMode, {
    versus: false,
    survival: false,
    inferno: false,
    demo: false,
    coop: false,
    paused: false,
    adminBot: false,
    trailerCapture: false,
  });

  // The column count in here is taken once, from the grid at creation, whereas the ice session and
  // the updater measure the grid on each call.
  const api = {
    _gameBoard: gameBoard,
    _boardLevelState: boardLevelState,
    _boardDimensions: { cols: gameBoard.grid[0].length },
    _runMode: modes,
    _cardState: cards,
    _nextPieceChoices: next,
    _gameplayTiming: { dropMs },
    _heldGameplayInput: held,
    _gamepadGameplay: { moveDir: 0, brakeHeld: false, resetHorizontal: nothing },
    _missionState: { currentMissions: [] },
    _levelOvertime: { speedFloor: 0, nextTurn: note('turn') },
    _survivalProgress: { economy: { beginTurn: note('survival turn') } },
    _coopSessionState: { playerIndex: 0, localPieceId: '', peerId: '' },
    _coopPeerPieceSession: { piece: null },
    _earthquakeSession: { state: null },
    _bombEarthquakeQueue: { state: () => null },
    _versusAttackState: { wallRise: null, reverseControlsActive: false, fallSpeedAttackBonus: 0 },
    _versusInvasionState: { outbound: null, inbound: null },
    _portalTravelerSession: { checkAtColumn: no, tryStartCurrentApproach: no },
    _skullShieldRetention: { isProtected: no },
    CARD_DEFS: [],
    performance: { now: () => rules.timeMs },
    scene: { add: (obj: SceneObject) => void scene.add(obj) },

    _boardFlipActive: no,
    _campaignOvertimeEnabled: no,
    // Hands out the test's choices in order and takes them out of the array that the test passed
    // in; once it is empty, plain unlucky pieces of type 0 follow.
    _adminBotConsumeForecastChoice: () => generated.shift() ?? { type: 0, lucky: false },
    _adminBotEnsureForecastChoices: nothing,
    // The standard draw gives 5 and the mystery draw 6, so a result shows which of them was used.
    randomConfiguredStandardType: () => 5,
    randomMysteryRevealType: () => 6,
    missionsComplete: no,
    _completeFinishedMissionsBeforeResume: note('complete'),
    triggerGameOver: note('game over'),
    // A new object on each call, so that tests can tell blocks apart by identity.
    createBlockGroup: () => new Object3D(),
    createGhostGroup: () => new Object3D(),
    _blockVisuals: {
      // Leaves a flag on the object in place of a visible halo, for tests to look up.
      attachLuckyHalo(obj: SceneObject) {
        obj.userData.luckyGlow = true;
      },
    },
    syncBrickRewardOverlay: nothing,
    refreshNextDisplay: note('refresh next'),
    removeSceneObject: (obj: SceneObject) => void rules.removed.add(obj),

    _startHeldMove: note('hold'),
    _stopHeldMove: nothing,
    _stopClickMove: nothing,
    _syncHeldFastDrop: nothing,
    _syncMouseFastDropForCurrent: nothing,
    _latestPhysicalKeyboardGameplayHold: no,
    _beginVersusInvasionCross: no,
    _sendVersusInvasionControl: note('steer'),

    applyGravity: rules.gravity.apply,
    applyPosTilt: nothing,
    boardGravitySettledReady: rules.gravitySession.settledReady,
    _newCascadeState: rules.cascades.newState,
    _markBoardGravityLanding: rules.contacts.landing.markGravityLanding,
    _releasePendingDeathmatchTripleRewards: nothing,
    _releasePendingSecretRewards: no,
    _secretRewardsNeedResolution: no,
    _deactivateUnsupportedCursedStatues: nothing,
    _updateGearIndicators: nothing,
    _triggerWoodenCrateCollapse: no,
    _applyPendingSurvivalHazard: no,
    _resolveSettledVersusInvaderSkullDeath: no,
    triggerSkullGameOver: note('skull death'),
    _coolLavaHeat: nothing,
    playPushDragSound: nothing,

    _secretRewardSweptContact: sweptContact,
    _secretGogglesAvailableForActiveLevel: () => true,
    _awardGoldBag: note('gold bag'),
    _awardPotion: note('potion'),
    _showTreasurePickup: nothing,
    ...ports,
  } as unknown as PieceMovementPorts;

  // Solo rules apply except where a test overrides one by name.
  const movement = createPieceMovementComposition(api, { ...SOLO_PIECE_RULES, ...coopRules });
  const ice = createFallingIceContactSession({
    current: () => gameBoard.current,
    grid: () => gameBoard.grid,
    cols: () => gameBoard.grid[0].length,
    cellPos: (row, col) => ({ x: slotX(col, gameBoard.grid[0].length), y: slotY(row) }),
    iceBootActive: () => boardLevelState.iceBootActive,
    lastDirection: () => movement._horizontalMotionState.currentLastDir,
    // Writes into the movement code's own state, so that sliding and steering share one last
    // direction.
    setLastDirection(dir) {
      movement._horizontalMotionState.currentLastDir = dir;
    },
    random: () => 0,
    clearBufferedMove: movement._clearBufferedMove,
    spawnIceFrostContact: nothing,
    beginIceFrostTrail: nothing,
    playIceSlideSound: nothing,
  });
  // Later entries win: the movement functions come first, then the stubs below, then whatever the
  // test gives in `fall`.
  const { updateFall } = createFallingPieceUpdater({
    ...movement,
    // Read on each call, since the current piece changes when one lands and the next spawns.
    current: () => gameBoard.current,
    ghostObj: () => gameBoard.ghostObj,
    grid: () => gameBoard.grid,
    cols: () => gameBoard.grid[0].length,
    // Looks at the state each time, so a test can start an earthquake midway by setting it on
    // `api`.
    earthquakeActive: () => Boolean(api._earthquakeSession.state),
    invasionPiece: () => null,
    wallRising: no,
    // Lower than any height on the board, so that no wall ever holds the piece up.
    _versusWallCurrentSupportY: () => -Infinity,
    applyPosTilt: nothing,
    tryStartIceSlide: ice.trySlide,
    _emitIceFrostTrail: nothing,
    _finishIceFrostTrail: nothing,
    _startPortalApproach: no,
    _updatePortalAnim: nothing,
    updatePortalGlow: nothing,
    _maybeShowSpecialIntroForCurrent: no,
    _updateBombBlastOverlay: nothing,
    land: rules.land,
    hasSlot: rules.hasSlot,
    playLandSound: nothing,
    addCurrentAnvilFallStrength: nothing,
    resolveCurrentAnvilImpact: no,
    shouldAnimateAnvilResistanceImpact: no,
    placeCurrentAnvilOnBoard: () => null,
    createAnvilResistanceImpactFx: () => null,
    updateAnvilResistanceImpactFx: () => true,
    anvilCellResistance: () => 1,
    triggerAnvilSkullGameOver: no,
    activateAnvilBelow: no,
    isResolvingCombo: no,
    ...fall,
  });

  return {
    ...movement,
    rules,
    api,
    modes,
    cards,
    next,
    held,
    scene,
    calls,
    updateFall,
    /** The piece that falls; fails the test when none does. */
    get piece(): FallingPiece {
      // Evaluated at each access: `bench.piece` follows the current piece, but a variable taken
      // from it keeps the old one after a landing.
      if (!gameBoard.current) throw new Error('No piece falls');
      return gameBoard.current;
    },
    /** Lets the piece fall for so long, frame by frame. */
    fallFor(seconds: number, frame = FRAME_SECONDS): void {
      // The last frame is cut to the time left: 0.04 seconds run as two frames of 1/60 and one of
      // about 0.0067. The small tolerance keeps a rounding remainder from adding another frame.
      for (let left = seconds; left > 1e-9; left -= frame) {
        const delta = Math.min(frame, left);
        // The clock moves before the update, so that code asking for the time during a frame gets
        // the time at its end.
        rules.timeMs += delta * 1000;
        updateFall(delta);
      }
    },
    /** Lets the piece fall until it comes to rest, and answers in which row that is. */
    fallToRest(): number {
      // Holds on to the piece that falls now, so the answer is about it even if another takes its
      // place. It needs `this`, so call it on the bench.
      const { piece } = this;
      // A lock timer other than zero counts as rest. The limit of 2000 frames, about 33 seconds,
      // ends the loop for a piece that never settles; the row it has reached is returned then.
      for (let frame = 0; frame < 2000 && piece.lockTimer === 0; frame++) this.fallFor(FRAME_SECONDS);
      return piece.row;
    },
  };
}
