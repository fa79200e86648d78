/*
 * Puts the running game into the state of one trailer scene. Setup loads the level and lays the
 * midgame band, sets score, time and XP, then adds the scene's showcase and primes its mechanics.
 * Only then does it spawn a piece and give the bot a plan for it. The order matters: priming needs
 * the laid blocks, and a plan holds the piece that is current when it is made. The versus board
 * takes a shorter way and loads no level.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import type { BlockType } from '../../game/board/types';
import { configuredStandardTypes } from '../../rules/block-table';
import { BOARD_ROWS, LAVA_HEAT_INTERVAL_MS } from '../../rules/board-tuning';
import { allowsSceneMusic, notifyPresentation } from '../capture/presentation';
import type { TrailerScene } from '../trailer-types';
import type { TrailerBoardSetup } from './board-setup';
import { SCENE } from './scene-table';
import type { GearShowcase, Opening } from './showcases';

export type TrailerScenePorts = Pick<
  GamePorts,
  | '_boardLevelState'
  | '_botMovement'
  | '_gameBoard'
  | '_gameplayTiming'
  | '_hudAwards'
  | '_inventoryState'
  | '_levelCompletionState'
  | '_missionState'
  | '_resetCards'
  | '_rotateCurrentBlockClockwise'
  | '_runMode'
  | '_runProgress'
  | '_setNextChoice'
  | '_trailerCapture'
  | '_updateItemsPanel'
  | '_updateXPUI'
  | '_xpState'
  | 'applyLevelConfig'
  | 'cellPos'
  | 'clearCurrent'
  | 'clearScoreCounter'
  | 'playActiveLevelMusicTheme'
  | 'randomNextType'
  | 'refreshNextDisplay'
  | 'resetMissionProgress'
  | 'resetTimeWarningState'
  | 'spawnBlock'
  | 'updateMissionUI'
  | 'updateUI'
  | 'window'
>;

/** Makes the running game look as if somebody had played it for a while, and tells the bot what to do first. */
export interface TrailerSceneSetup {
  setup(scene: TrailerScene, sceneIndex: number): void;
  prepareVersusBoard(): void;
}

const SCENE_FALL_MS = 190;
const FAST_DROP_ROW = Math.ceil(BOARD_ROWS * 0.3);
const STAGED_PIECE_ROW = Math.floor(BOARD_ROWS * 0.6);
/** The burn comes early, so that what falls after it is still seen. */
const LAVA_LEAD_MS = 1400;
/**
 * The upgrade scene starts this many XP below the threshold.
 */
const XP_SHORT_OF_UPGRADE = 75;
const GEAR_LOOK_MS = 50;
/** Seconds that the bot holds a piece before it drops it. */
const DROP_DELAY = { any: 0.12, upgrade: 0.15, jackpot: 1.45, gearFirst: 1, gearSecond: 1.4, versus: 0.2 };

export function createTrailerSceneSetup(
  api: TrailerScenePorts,
  boardSetup: () => TrailerBoardSetup,
): TrailerSceneSetup {
  const { _runMode: runMode, _runProgress: progress, _gameplayTiming: timing, _xpState: xp } = api;
  // Read afresh at each call, because the current piece changes with every spawn and can be
  // missing.
  const piece = () => api._gameBoard.current;

  // Pending XP is cleared too, so that none left from earlier play adds to the staged value.
  function setXp(value: number): void {
    xp.value = value;
    xp.pendingValue = 0;
    api._updateXPUI();
  }

  function setNext(type: BlockType | undefined): void {
    api._setNextChoice(type ?? api.randomNextType());
    api.refreshNextDisplay();
  }

  function halveMissions(): void {
    for (const mission of api._missionState.currentMissions)
      mission.completed = Math.floor(mission.count / 2);
    api.updateMissionUI();
  }

  // The last placed column is set before the spawn, to spawnCol where the opening has one: an ice
  // runway at column 3 has spawnCol 2. Without an opening the column stays as it was.
  function spawn(opening: Opening | null): void {
    if (opening) api._boardLevelState.lastPlacedCol = opening.spawnCol ?? opening.col;
    api.spawnBlock();
  }

  // Binds the plan to the piece of this moment, so it must be called after the spawn.
  const plan = (col: number, initialFastDropRow: number, initialDropDelay?: number) =>
    api._botMovement.setPlan({ current: piece(), col, initialFastDropRow, initialDropDelay });

  function loadLevel(globalLevel: number, sceneIndex: number): void {
    progress.level = globalLevel;
    api.applyLevelConfig({ resetBoard: true });
    api.resetMissionProgress();
    timing.dropMs = SCENE_FALL_MS;
    // Comes after applyLevelConfig, which resets the board and would take the band away again.
    boardSetup().prepareMidgameBoard(sceneIndex);
    // Needs the missions as resetMissionProgress leaves them. A count of 5 gives 2 completed, so
    // none with a count above 0 is finished at the start.
    halveMissions();
    api.clearCurrent();
    api._boardLevelState.resolvingCombo = null;
    api._levelCompletionState.reset();
    runMode.paused = false;
  }

  // Values grow with the scene's index: scene 2 starts with a score of 83300 and 157 XP. Both
  // armed flags are cleared here, so setup must arm them afterwards.
  function setMidRunValues(sceneIndex: number): void {
    progress.score = 48_650 + 17_325 * sceneIndex;
    // A level of 180000 ms starts with 99000 left. One of 60000 would get 33000 and is raised to
    // 45000; a missing or zero time counts as 180000.
    timing.timeLeftMs = Math.max(45_000, Math.round(0.55 * (progress.activeLevelConfig.timeMs || 180_000)));
    api.resetTimeWarningState();
    setXp(75 + 41 * sceneIndex);
    api._resetCards();
    api._inventoryState.clear();
    api._updateItemsPanel();
    runMode.trailerPerfectJackpotArmed = false;
    runMode.trailerUpgradeShowcaseArmed = false;
  }

  function _primeTrailerSceneMechanics(): void {
    boardSetup().primeSceneMechanics();
    // Only blocks that priming has heated bring the lava's clock forward, to LAVA_LEAD_MS before
    // the end of its interval. A heat of 0 doesn't count.
    if (api._gameBoard.grid.flat().some((cell) => cell?._lavaHeat)) {
      api._boardLevelState.lavaHeatElapsedMs = LAVA_HEAT_INTERVAL_MS - LAVA_LEAD_MS;
    }
  }

  /** The film begins with a piece that is nearly there. */
  function stageOpeningPiece(): void {
    const current = piece();
    if (!current) return;
    // Row and height are set together, since the picture's position and vy are both derived from
    // the row.
    current.row = STAGED_PIECE_ROW;
    current.vy = current.obj.position.y = api.cellPos(current.row, current.col).y;
    current.spawnAge = 1;
  }

  // Plans two pieces in turn. The second doesn't exist yet, so it is looked for every GEAR_LOOK_MS
  // until the current piece is another object than the first.
  function playGearOpening(gear: GearShowcase): void {
    const { level } = progress;
    const first = piece();
    plan(gear.openingCol, FAST_DROP_ROW, DROP_DELAY.gearFirst);
    setNext(gear.targetType);

    const lookLater = () => api._trailerCapture.timeout(planSecond, GEAR_LOOK_MS);
    function planSecond(): void {
      // Ends the polling when the capture is over or another level has been loaded, so no later
      // scene gets this plan.
      if (!api._trailerCapture.active || progress.level !== level) return;
      const second = piece();
      // Between landing and spawn there may be no piece at all; that too means looking again.
      if (!second || second === first) return void lookLater();
      plan(gear.col, 0, DROP_DELAY.gearSecond);
      // The first landing has turned the block on the gear; this one must face the same way.
      if (second.type === gear.targetType) api._rotateCurrentBlockClockwise();
    }
    lookLater();
  }

  return {
    setup(scene, sceneIndex) {
      loadLevel(scene.globalLevel, sceneIndex);
      setMidRunValues(sceneIndex);

      const board = boardSetup();
      const jackpot = sceneIndex === SCENE.jackpot ? board.preparePerfectJackpotBoard() : null;
      const upgrade = sceneIndex === SCENE.upgrade ? board.prepareUpgradeShowcaseBoard() : null;
      const gear = sceneIndex === SCENE.gear ? board.prepareGearShowcaseBoard() : null;
      // The mechanic board is prepared only if neither showcase gave an opening. In the gear scene
      // this yields null, and gear takes over further down.
      const opening = jackpot ?? upgrade ?? board.prepareMechanicBoard(sceneIndex);
      if (upgrade) {
        runMode.trailerUpgradeShowcaseArmed = true;
        // Overrides the XP from setMidRunValues, so it has to come after it.
        setXp(xp.threshold - XP_SHORT_OF_UPGRADE);
      }
      // Chosen before the spawn. The gear scene begins with its opening type, not the target type,
      // and a scene without either gets a random piece.
      setNext(opening?.targetType ?? gear?.openingType);
      api.clearScoreCounter();
      api._hudAwards.syncScore(progress.score);
      api.updateUI();

      _primeTrailerSceneMechanics();
      if (allowsSceneMusic(api.window)) api.playActiveLevelMusicTheme();
      notifyPresentation(api.window, scene, sceneIndex);
      runMode.running = true;

      api._botMovement.reset({ initialDropDelay: DROP_DELAY.any, initialFastDropRow: FAST_DROP_ROW });
      spawn(opening);
      if (upgrade) stageOpeningPiece();
      // Without a piece there is nothing to plan, and the jackpot stays unarmed.
      if (!piece()) return;
      runMode.trailerPerfectJackpotArmed = jackpot !== null;
      if (jackpot) plan(jackpot.col, 0, DROP_DELAY.jackpot);
      else if (upgrade) plan(upgrade.col, 0, DROP_DELAY.upgrade);
      else if (opening) plan(opening.col, 0, opening.initialDropDelay);
      else if (gear) playGearOpening(gear);
    },

    prepareVersusBoard() {
      boardSetup().prepareMidgameBoard(1);
      // Laid over the midgame band, whose blocks it clears or replaces where the shaft needs it.
      const opening = boardSetup().prepareVersusShowcaseBoard();
      halveMissions();
      timing.timeLeftMs = 95_000;
      setXp(780);
      // If the board is too small for the shaft, the first standard type comes next and the bot
      // gets no plan.
      setNext(opening?.targetType ?? configuredStandardTypes()[0]);
      spawn(opening);
      if (opening && piece()) plan(opening.col, FAST_DROP_ROW, DROP_DELAY.versus);
    },
  };
}
