/*
 * Wires the card attacks to the running game: the two attack objects for use against a rival, and
 * the sessions for hallucinations and level shifts. The factories come in through `parts`; this
 * code only decides which facts and actions each one receives. Most of these are functions that
 * look at the game when called, so one set of objects serves while modes, rules and levels change.
 */
import { Vector3 } from 'three';
import { configuredStandardTypes, NORMAL_BLOCK_COUNT } from '../../rules/block-table';
import { MIN_BOARD_COLS } from '../../rules/board-tuning';
import { VERSUS_BOARD_ACTIVITY_PLAYING } from '../../rules/versus/board-activity';
import { extendPorts } from '../../runtime/extend-ports';
import { activeChallenge, matchStream } from '../../runtime/lobby-window';
import type {
  VersusAttackMatchFacts,
  VersusCardAttackParts,
  VersusHallucinationDeps,
} from '../../versus/card-attack-types';
import { showPieceTurn } from '../blocks/gear/piece-turn';
import type { VersusCardExchangeModel } from './card-exchange-model';
import { cardFamilyId } from './card-families';
import type { CardSessionComposition, CardSessionPorts } from './card-session-types';
import type { CardOfferDetails } from './types';

const HALLUCINATION_SECONDS = [15, 30, 45];
const SURVIVAL_HALLUCINATION_SECONDS = [8];

/**
 * `run` and `board` are taken once and their fields read at each call. The game therefore has to
 * change these two objects in place; a replacement put on `api` later would not be seen here.
 */
function hallucinationDeps(api: CardSessionPorts): VersusHallucinationDeps {
  const { _runMode: run, _gameBoard: board, document } = api;
  return {
    // A pause does not matter here, whereas `running` below turns false with it. A level that
    // waits to advance rules hallucinations out even while the run is still marked as running.
    allowed: () =>
      (run.versus || run.inferno || run.survival) && run.running && !api._levelCompletionState.pendingAdvance,
    running: () => run.running && !run.paused,
    // Survival is asked first, so its single duration of 8 seconds applies whatever other mode
    // flags are set.
    allowedDurations: () => (run.survival ? SURVIVAL_HALLUCINATION_SECONDS : HALLUCINATION_SECONDS),
    stage: () => document.getElementById('stage'),
    canvas: () => document.getElementById('game-canvas'),
    frame: () => document.getElementById('game-frame'),
    morphClassTarget: () => document.body,
    camera: () => api._gameplayCamera.camera,
    rectToBodyRect: (rect) => api.rectToBodyRect(rect),
    Vector3,
    // Without an active level, or with one that sets no `maxTypes`, the normal number of block
    // types applies.
    types: () => configuredStandardTypes(api._runProgress.activeLevelConfig?.maxTypes ?? NORMAL_BLOCK_COUNT),
    random: Math.random,
    nextType: () => api._nextPieceChoices.type,
    setNext: (type) => api._nextPieceChoices.setNextType(type, false),
    refreshNext: () => api.refreshNextDisplay(),
    current: () => board.current,
    createBlock: (type) => api.createBlockGroup(type),
    addObject: (object) => api.scene.add(object),
    removeObject: (object) => api.removeSceneObject(object),
    // The old ghost must leave the scene before `ghostObj` is overwritten, because afterwards the
    // board no longer refers to it. The new one gets no position here and so starts invisible.
    replaceGhost(type) {
      if (board.ghostObj) api.scene.remove(board.ghostObj);
      const ghost = api.createGhostGroup(type);
      ghost.visible = false;
      api.scene.add(ghost);
      board.ghostObj = ghost;
    },
    showTurn: () => showPieceTurn(api, board),
  };
}

/** What the player's cards do to a rival, and what a rival's cards do to the sight and the level of the player. */
export function createCardSessionAttacks(
  api: CardSessionPorts,
  parts: VersusCardAttackParts,
  activeCardSnapshot: VersusCardExchangeModel['snapshot'],
): Pick<
  CardSessionComposition,
  '_simpleVersusCardAttacks' | '_versusCardAttackSender' | '_versusHallucinations' | '_versusWorldShift'
> {
  // Looked up at each use, so rules that are replaced between matches take effect without building
  // the attacks again.
  const rules = () => api._versusRules;
  const match: VersusAttackMatchFacts = {
    isVersus: () => api._runMode.versus,
    stream: () => matchStream(api.window),
    playingActivity: VERSUS_BOARD_ACTIVITY_PLAYING,
  };

  const senderFacts = {
    ...match,
    isDeathmatch: () => api._isDeathmatchMode(),
    isDuel: () => rules().missionsMode === 'duel',
    duelObjective: () => rules().duelObjective,
    // Both signs are required: the class on the body and a challenge id that begins with
    // `trailer:`. With no challenge, or one without an id, the result is false.
    allowParasiteShowcase: () =>
      api.document.body.classList.contains('trailer-capture-mode') &&
      Boolean(activeChallenge(api.window)?.id?.startsWith('trailer:')),
    activeCards: () => api._cardState.activeCards,
    activeCardSnapshot,
    cardFamilyId,
    wallRowsForOffer: (offer?: CardOfferDetails) => api._versusWallRowsForOffer(offer),
  };
  const shiftFacts = {
    runMode: api._runMode,
    // A getter, because a plain property would keep the rules object found at construction. The
    // run mode, progress, completion and timing beside it are held by reference and must be
    // changed in place.
    get rules() {
      return rules();
    },
    progress: api._runProgress,
    completion: api._levelCompletionState,
    timing: api._gameplayTiming,
    random: Math.random,
    levelCount: () => api.campaignTotalLevels(),
    boardCanStart: () => api._versusWallAttackCanStart(),
    setRunning: (running: boolean) => api._playGate.setRunning(running),
    activatePendingCards: () => api._activatePendingCards(),
    applyLevelStartCardEffects: () => api._applyLevelStartCardEffects(),
    reportError: (error: unknown) => console.error('Versus level shift failed', error),
  };

  return {
    _versusCardAttackSender: parts.createVersusCardAttackSender(extendPorts(api, senderFacts)),
    _simpleVersusCardAttacks: parts.createSimpleVersusCardAttacks({
      ...match,
      isCampaign: () => rules().missionsMode === 'campaign',
      currentLevel: () => api._runProgress.level,
      minBoardCols: MIN_BOARD_COLS,
    }),
    _versusWorldShift: parts.createVersusWorldShiftRuntime(extendPorts(api, shiftFacts)),
    _versusHallucinations: parts.createVersusHallucinationSession(hallucinationDeps(api)),
  };
}
