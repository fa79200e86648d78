/*
 * Declares what the wave code needs from the rest of the game, so that matching can run against
 * substitutes in tests. A wave reads its state once, asks the finders for matches, then calls
 * counters, effects and removals while it edits the grid in place. Gravity, the mission display,
 * co-op messages and the earthquake come after all matches are resolved. Boolean answers often
 * steer the caller, so their meaning is part of the contract.
 */
import type {
  BlockType,
  BoardCell,
  CascadeState,
  GravityBlocker,
  Grid,
  GridPosition,
  GridSlot,
  MatchGroup,
  SceneObject,
  ScenePoint,
  SecretMatch,
} from '../types';

/** The state of the game at the start of a wave. */
export interface MatchWaveState {
  /**
   * Edited in place during the wave, so this must be the live board and not a copy.
   */
  grid: Grid;
  coopMode: boolean;
  demoMode: boolean;
  infernoMode: boolean;
  /** The objects that preview the blast of a falling bomb. */
  bombBlastObjs: readonly SceneObject[];
  /**
   * Any value above 0 raises the earthquake after a large bomb link from one resonance step to
   * two.
   */
  bombRadiusBonus: number;
  /**
   * A missing or negative value is reported to the co-op partner as 0.
   */
  currentMissions: readonly { completed?: number }[];
}

export interface MissionMatchDetails {
  secretMatch?: boolean;
  /**
   * Set in co-op mode only, from the chain's trigger owner, and undefined if there is no chain.
   */
  playerIndex?: number;
  coopOwnerIndexes?: number[];
  /**
   * Is 0 for skulls in the boss mode, which still count by size and type.
   */
  scorePoints: number;
  cascadeState: CascadeState | null;
}

export type RemovalNote = (row: number, col: number, cell: BoardCell) => void;

/**
 * Carries everything the blast needs as separate functions, so the resolver has no need of the
 * full services object.
 */
export interface BombBlastOptions {
  blastCells: readonly (readonly [number, number])[];
  grid: Grid;
  radiusBonus: number;
  removeSceneObject(obj: SceneObject): void;
  createDamagedBrick(look: Pick<BoardCell, 'brickColor'>): SceneObject;
  addToScene(obj: SceneObject): void;
  syncBrickRewardOverlay(cell: BoardCell): void;
  isHiddenRewardContainerCell(cell: GridSlot): boolean;
  rememberRemoval: RemovalNote;
  clearLavaHeat(cell: BoardCell): void;
  killBlock(obj: SceneObject): void;
  revealBrickHiddenReward(row: number, col: number, cell: BoardCell): boolean;
}

export interface FloatingTextDetails {
  priority?: boolean;
  reward?: string;
  pickup?: { src: string; stationary: boolean; playSound: boolean };
}

export interface MatchWaveServices {
  /**
   * Called once as the wave opens; a mode or bonus that changes later does not reach a wave
   * already running if the answer is a fresh object.
   */
  readState(): MatchWaveState;

  /**
   * Receives an empty list when the wave covers the whole board.
   */
  findSecretMatchesForAnchors(anchors?: readonly GridPosition[] | null): SecretMatch[];
  findMatchGroupsForAnchors(anchors: readonly GridPosition[]): MatchGroup[];
  findMatchGroups(anchor?: GridPosition | null): MatchGroup[];
  groupCenter(group: readonly GridPosition[]): ScenePoint;
  isBombType(type: unknown): boolean;
  cellPos(row: number, col: number): ScenePoint;
  /**
   * Used for the numbers on show and in flight; the wave's score is kept in unconverted points.
   */
  scoreGainAmount(points: number): number;
  applyGravity(options: { blockers?: readonly GravityBlocker[] }): boolean;

  _isDeathmatchMode(): boolean;
  isPotionAvailable(): boolean;
  earthquakeActive(): boolean;
  levelCompleteWaitingForSpace(): boolean;
  missionsComplete(): boolean;
  freezeTimer(): void;

  /**
   * Runs on every wave, even one without matches, after the links are noted and before any block
   * is removed.
   */
  _checkLevelSecretPattern(): void;
  /**
   * True asks for the mission display to be updated at the end of the wave.
   */
  registerMissionMatch(size: number, type: BlockType, details: MissionMatchDetails): boolean;
  updateMissionUI(): void;
  /** Counts a link in the campaign statistics. */
  recordLink(size: number, secret: boolean): void;
  _steamAchievement(id: string): void;
  _registerSurvivalMatchPoints(size: number): void;
  _registerVersusDuelCombo(comboCount: number): void;
  /**
   * True means that the rival takes the points; the link then brings the player no score, jackpot
   * or mission credit.
   */
  _registerVersusInvasionAward(cascade: CascadeState, cell: BoardCell, points: number): boolean;
  /** Queues a reward for a large link and answers its type. */
  _queueDeathmatchTripleReward(type: BlockType, size: number): BlockType | null | undefined;
  /**
   * Raises the count and answers the new value, so calling it just to read the count would alter
   * it.
   */
  incrementSkullTripleLinkCount(): number;
  skullTriplePotionTarget(): number;
  advanceSkullTriplePotionTarget(): void;
  _awardPotion(options: { source: ScenePoint }): void;
  deferXPRewardUntilBoardSettled(): void;

  killBlock(obj: SceneObject): void;
  removeSceneObject(obj: SceneObject): void;
  addToScene(obj: SceneObject): void;
  _clearLavaHeatBeforeCellRemoval(cell: BoardCell): void;
  _destroyVersusParasitesForHostObject(obj: SceneObject): void;
  /**
   * True tells the caller to leave the slot filled.
   */
  revealBrickHiddenReward(row: number, col: number, cell: BoardCell): boolean;
  createFixedBrickDamagedGroup(look: Pick<BoardCell, 'brickColor'>): SceneObject;
  syncBrickRewardOverlay(cell: BoardCell): void;
  isHiddenRewardContainerCell(cell: GridSlot): boolean;
  /**
   * Called after all removals and before gravity moves the blocks.
   */
  refreshSkullShieldRetention(): void;
  bombBlastCellsForGroup(group: readonly GridPosition[]): readonly (readonly [number, number])[];
  resolveBombBlastCells(options: BombBlastOptions): void;
  triggerEarthquake(options: { legendaryResonanceSteps: number }): void;

  _coopEnsureBoardCellIds(): void;
  /**
   * Called with 0 when a wave without a cascade has something to report to the partner.
   */
  _newCascadeState(gained?: number): CascadeState;
  _tagCoopCascadeState(cascade: CascadeState, pieceId?: string): CascadeState;
  _coopSend(kind: string, payload: Record<string, unknown>): void;

  showFloatingText(
    text: string,
    x: number,
    y: number,
    kind?: string,
    delayMs?: number,
    lifetimeMs?: number,
    details?: FloatingTextDetails,
  ): void;
  /**
   * The callback belongs at the end of the flight, as it reveals the points that were in the air.
   */
  showScoreGain(points: number, x: number, y: number, color: string, onArrive: () => void): void;
  _revealScoreAtFlightArrival(points: number): void;
  _showSecretMatchTrace(match: SecretMatch): void;
  _showSecretMatchNotice(match: SecretMatch, points: number, onDone?: () => void): void;
  _showBombTripleFx(row: number, col: number): void;
  playSecretFoundSound(): void;
  playLinkMultSound(multiplier: number): void;
  playBombExplosionSound(): void;
  t(key: string): string;
  blockAssetUrl(type: BlockType): string;
}
