/*
 * Builds complete co-op players for tests by wiring the session factories around a drawn board,
 * with plain objects in place of clock, network and score. The sessions of one player share
 * `base`, so they read the same state, grid and time. What a player sends is kept in `outbox`, and
 * `receive` hands a packet to the packet controller; between two players nothing moves until
 * `deliver` is called. Tests steer a player through `world` and read the effects from `log`,
 * `faced`, the grid and the score.
 */
import { Group } from 'three';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { slotY } from '../../rules/slot-center';
import { createObstacleCells } from '../blocks/obstacle-cells';
import { drawnBoard } from '../board/board-drawing.fixture';
import { compactBoardGravity } from '../board/gravity/gravity';
import { createCascadeScoreController } from '../board/matching/cascade-score';
import { UNSEEN_SCORE } from '../board/matching/cascade-score.fixture';
import { createBoardCollision } from '../board/piece-collision';
import type { BoardCell, CascadeState, GameBoard, SceneObject } from '../board/types';
import type { FallingPiece } from '../piece/types';
import { createCoopBoardIdentitySession } from './board/board-identity';
import { createCoopMatchWaveSession } from './board/match-wave';
import { createCoopPeerCells } from './board/peer-cells';
import { createCoopPeerLanding } from './board/peer-landing';
import { createCoopAirContactSession } from './pieces/air-contact';
import { createCoopLocalPieceLifecycle } from './pieces/local-piece';
import { createCoopPeerPieceSession } from './pieces/peer-piece';
import { createCoopPieceBroadcastSession } from './pieces/piece-broadcast';
import { createCoopReplacementCoordinator } from './pieces/replacement';
import { createCoopRuntimeState } from './runtime-state';
import { createCoopPacketController } from './wire/packet-controller';
import { createCoopPacketSender } from './wire/packet-sender';
import { type CoopPacket, partnerIndexOf } from './wire/packets';

/**
 * Indexed by player, so each side finds its partner's id through `partnerIndexOf`.
 */
const IDS = ['ana', 'bo'];
const nothing = (): void => {};

/**
 * Fields given by the test come last and win over the defaults. Every call makes a new Group, so
 * two pieces share a scene object only if a test passes the same one.
 */
export const fallingPiece = (fields: Partial<FallingPiece> = {}): FallingPiece => ({
  ...{ type: 0, row: 0, col: 0, vy: 3, obj: new Group(), lockTimer: 0, spawnAge: 0 },
  ...{ fastDrop: false, forceDrop: false, iceControlLocked: false, lucky: false },
  ...fields,
});

/** One player's co-op sessions around a drawn board. What they send waits in `outbox`, as JSON left it. */
export function coopPlayer(playerIndex: number, drawing = '. . . .') {
  const state = createCoopRuntimeState();
  Object.assign(state, { playerIndex, peerId: IDS[partnerIndexOf(playerIndex)] });
  const gameBoard: GameBoard = { grid: drawnBoard(drawing), current: null, ghostObj: null };
  const boardLevelState: { resolvingCombo: CascadeState | null } = { resolvingCombo: null };
  // Switches that a test may flip at any time: the sessions read them through functions at the
  // moment of use, not when they are created.
  const world = {
    now: 0,
    online: true,
    paused: false,
    missionsDone: false,
    levelOver: false,
    blocksHang: false,
    wavePoints: 0,
    ids: 0,
    score: 0,
  };
  const cascades = createCascadeScoreController({
    ...UNSEEN_SCORE,
    // Returning the points unchanged reports the full gain as applied, while the running total can
    // be checked in `world.score`.
    applyScoreGain(points) {
      world.score += points;
      return points;
    },
  });
  // Counts of 3 and 5 with 2 completed each, so neither mission starts out finished.
  const missions = [3, 5].map((count) => ({ count, completed: 2 }));
  const scene = new Group();
  const outbox: CoopPacket[] = [];
  const log: string[] = [];
  /** Cells whose face has been brought up to date with what they hide. */
  const faced: BoardCell[] = [];

  // Mostly functions instead of values, so that a piece or peer id replaced later is seen by
  // sessions that already exist.
  const base = {
    state,
    gameBoard,
    boardLevelState,
    isCoop: () => true,
    playerIndex: () => playerIndex,
    ownId: () => IDS[playerIndex],
    peerId: () => state.peerId,
    peerIndex: () => partnerIndexOf(playerIndex),
    grid: () => gameBoard.grid,
    // Reads the width from the first row, so the grid must keep at least one.
    cols: () => gameBoard.grid[0].length,
    current: () => gameBoard.current,
    now: () => world.now,
    networkNow: () => world.now,
    // A counter for each player gives repeatable ids that cannot collide between the two:
    // `ana-random-1`, `ana-random-2`, `bo-random-1`.
    randomUUID: () => `${IDS[playerIndex]}-random-${++world.ids}`,
    rememberEvent: state.rememberEvent,
    createBlockGroup: () => new Group(),
    addToScene: (obj: SceneObject) => void scene.add(obj),
    removeSceneObject: (obj: SceneObject) => void obj.removeFromParent(),
    killBlockEffect: (obj: SceneObject) => void obj.removeFromParent(),
    newCascadeState: cascades.newState,
    setOwnershipHalo: nothing,
    playMatchSound: nothing,
    playAirImpactSound: nothing,
  };
  const sender = createCoopPacketSender({
    ...base,
    active: base.isCoop,
    helperClosePending: () => state.applyingHelperClose,
    stream: () => ({
      // `push` returns the new length, so a stored packet reports true. Offline nothing is stored
      // and the result is false. The JSON round trip drops undefined fields and cuts references to
      // the sender's objects.
      sendAttackTo: (_to, packet) => world.online && outbox.push(JSON.parse(JSON.stringify(packet))) > 0,
    }),
  });
  const peerPiece = createCoopPeerPieceSession({
    ...base,
    setVisualRotation: nothing,
    applyPosTilt: nothing,
    updatePortalGlow: nothing,
    brakeView: { update: nothing },
  });
  // Takes `peerPiece.overlaps` as a value, so the peer session has to be created before this one.
  const collision = createBoardCollision({
    ...base,
    coopPeerOverlaps: peerPiece.overlaps,
    invasionPiece: () => undefined,
    wallRise: () => null,
  });
  const identities = createCoopBoardIdentitySession({
    ...base,
    isCoopMode: base.isCoop,
    activeLevelConfig: () => ({ globalLevel: 7 }),
    level: () => 1,
    missions: () => missions,
    updateMissionUI: nothing,
  });
  const { broadcast } = createCoopPieceBroadcastSession({
    ...base,
    rotation: () => 0,
    motionBlocked: () => false,
    fallSpeed: () => 2,
    currentY: collision.currentY,
    predictionFloor: () => slotY(13),
    reconcileMs: 1400,
    send: sender.send,
  });
  const replacement = createCoopReplacementCoordinator({
    ...base,
    missionsComplete: () => world.missionsDone,
    completeFinishedMissions: (reason) => log.push(reason),
    readWaits: () => ({
      ...{ held: world.paused, pendingAdvance: null, pendingCascade: false },
      ...{ potionUsePending: false, xpRewardQueued: false },
    }),
    hasPendingBoardResolution: () => false,
    boardGravitySettledReady: () => true,
    resume: nothing,
    resolveTurnEndBoardEffects: () => world.blocksHang,
    // `spawn` is hoisted, but it uses `localPiece`, a constant declared further down: calling this
    // before that line has run would throw. The arrow also keeps any arguments from being taken
    // for piece fields.
    spawnBlock: () => spawn(),
  });
  const localPiece = createCoopLocalPieceLifecycle({
    ...base,
    peerPiece,
    awardAirMatch: (type) => log.push(`award ${type}`),
    queueReplacement: replacement.queue,
    dropCarriedColumn: () => void log.push('column falls'),
  });
  const contact = createCoopAirContactSession({
    ...base,
    ...collision,
    peer: () => peerPiece.piece,
    localPieceId: () => state.localPieceId,
    peerOverlaps: peerPiece.overlaps,
    resolveAirMatch: localPiece.resolveAirMatch,
    send: sender.send,
    missionProgressSnapshot: identities.missionProgressSnapshot,
    clearPeerPiece: peerPiece.clear,
    triggerBlockedTilt: (dir) => log.push(`tilt ${dir}`),
    lastDirection: () => 0,
    randomId: base.randomUUID,
  });
  const createPeerCell = createCoopPeerCells({
    ...base,
    ...createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell }),
    // Stores a copy, so the record shows the cell as it was at this moment, before later steps
    // such as setting its rotation or owner change it.
    syncBrickRewardOverlay: (cell) => void faced.push({ ...cell }),
    setVisualRotation: nothing,
  });
  const controller = createCoopPacketController({
    ...base,
    peerPiece,
    localPiece,
    identities,
    agreement: { hear: () => false },
    isLevelOver: () => world.levelOver,
    modal: () => null,
    levelAdvance: { receivePacket: () => false },
    // The length after a push is above zero, so this notes the helper's key and reports it as
    // opened.
    openHelper: (helper) => log.push(`open ${helper?.key}`) > 0,
    closeHelper: nothing,
    matchWaves: createCoopMatchWaveSession({
      ...base,
      identities,
      clearLavaHeatBeforeRemoval: nothing,
      revealHiddenReward: () => false,
      applyGravity: nothing,
      finalizeCascadeScore: cascades.finalize,
    }),
    landPeerPiece: createCoopPeerLanding({
      ...base,
      createPeerCell,
      identities,
      peerPiece,
      // The landing gets working gravity, whereas the match wave session above has an empty
      // function for it.
      applyGravity: () =>
        void compactBoardGravity({ grid: gameBoard.grid, rows: BOARD_ROWS, cols: gameBoard.grid[0].length }),
      // No matching is done: the test decides the outcome. With `wavePoints` at 0 the landing
      // counts as unmatched and gravity runs; with 30 it counts as a match and its chain becomes
      // the resolving combo.
      processMatchWave: () => world.wavePoints,
      cascadeWaveHadMatches: (_cascade, gained) => gained > 0,
    }),
    gameOver(cause, label) {
      state.gameOverActive = true;
      log.push(`${cause}: ${label}`);
    },
    language: () => 'en',
    t: (key) => key,
  });

  // The piece becomes current before anything else, since the sessions find it only through
  // `current()`. The broadcast comes last; `coopPair` counts on it to make the piece known to the
  // partner.
  function spawn(fields?: Partial<FallingPiece>): FallingPiece {
    const piece = fallingPiece(fields);
    gameBoard.current = piece;
    localPiece.begin(piece.obj, playerIndex);
    broadcast(true);
    return piece;
  }
  // Pays the open cascade first and then clears it, so that a later landing does not join a chain
  // that is already paid.
  function endCascade(): void {
    cascades.finalize(boardLevelState.resolvingCombo);
    boardLevelState.resolvingCombo = null;
  }
  // The partner is the default sender. A test can name another one to see how the controller
  // treats it.
  const receive = (packet: CoopPacket, from = state.peerId) => controller.receive(packet, { from });

  return {
    ...{ state, gameBoard, boardLevelState, world, missions, scene, outbox, log, faced },
    ...{
      sender,
      peerPiece,
      identities,
      replacement,
      contact,
      broadcast,
      spawn,
      receive,
      cascades,
      endCascade,
    },
  };
}

/** Two players whose pieces are in the air, each known to the other. The wire doubles every packet. */
export function coopPair(own: Partial<FallingPiece>, other: Partial<FallingPiece>, drawing?: string) {
  // Each side draws its own board from the same text, so the grids start alike but are separate
  // objects.
  const [ana, bo] = [coopPlayer(0, drawing), coopPlayer(1, drawing)];
  function deliver(): void {
    // `splice(0)` empties the outbox before the packets are handled. Answers that bo gives to
    // ana's packets still travel in this call, but ana's answers to bo wait for the next
    // `deliver`. Every packet arrives twice, so handling has to bear repeats.
    for (const packet of ana.outbox.splice(0)) for (const copy of [packet, packet]) bo.receive(copy);
    for (const packet of bo.outbox.splice(0)) for (const copy of [packet, packet]) ana.receive(copy);
  }
  // Both pieces are in the air before the first delivery, so neither side hears of the other's
  // piece while it has none itself.
  const [anaPiece, boPiece] = [ana.spawn(own), bo.spawn(other)];
  deliver();
  return { ana, bo, anaPiece, boPiece, deliver };
}
