import type { Camera, Vector3 } from 'three';
import type { GamePorts } from '../app/ports/game-ports';
import type { BlockType, SceneObject } from '../game/board/types';
import type { ExchangedCard } from '../game/cards/card-exchange-model';
import type { ActiveCard, CardOfferDetails } from '../game/cards/types';
import type { WorldShift } from '../game/outcome/missions/mission-completion-coordinator';
import type { FallingPiece } from '../game/piece/types';
import type { AttackStream } from './attacks/sending/attack-target';

/** Attacks that a card sends and that something waits for an answer to. True when the attack left. */
export interface VersusCardAttackSender {
  wallUp(offer?: CardOfferDetails): boolean;
  stealXP(): boolean;
  stealItem(): boolean;
  stealCard(): boolean;
  /** To the selected rival when no other is named. */
  deathmatchDamage(points: number, targetId?: string): boolean;
  deathmatchFlail(percent: number): boolean;
  parasiteSwarm(): boolean;
  objectExchange(): boolean;
  cardExchange(): boolean;
  boardExchange(): boolean;
  missionSteal(kind: 'score' | 'combo'): boolean;
  parasiteBoostActive(): boolean;
}

/** Attacks that are sent and forgotten. */
export interface SimpleVersusCardAttacks {
  fallSpeed(seconds?: number): boolean;
  reverse(seconds?: number): boolean;
  timeSpeed(seconds?: number): boolean;
  hideNext(seconds?: number): boolean;
  hallucinations(seconds?: number): boolean;
  shrinkZone(): boolean;
  mess(): boolean;
  boardFlip(): boolean;
  pieceRain(): boolean;
  levelBack(): boolean;
  randomTeleport(): boolean;
}

/** The player sees other symbols than there were. */
export interface VersusHallucinationSession {
  /** False when the run or the length doesn't allow it. */
  start(seconds?: number, restoring?: boolean): boolean;
  tick(deltaSeconds: number): void;
  clear(): void;
  restore(seconds: number): void;
  readonly active: boolean;
  readonly secondsRemaining: number;
}

/** A rival sends the player to another campaign level. */
export interface VersusWorldShiftSession {
  back(): boolean;
  teleport(): boolean;
  replayBackLevel(): boolean;
  clear(): void;
  /** The level that the player would be on without the shift. */
  canonicalLevel(): number;
  state(): WorldShift | null;
}

/** What an attack needs to know of the match under way. */
export interface VersusAttackMatchFacts {
  isVersus(): boolean;
  /** The stream of the match, when there is one. */
  stream(): AttackStream | null | undefined;
  /** The board activity of a rival who plays. */
  playingActivity: number;
}

type PendingAttackPorts = Pick<
  GamePorts,
  | '_pendingVersusBoardExchangeAttacks'
  | '_pendingVersusCardExchangeAttacks'
  | '_pendingVersusCardStealAttacks'
  | '_pendingVersusInventoryExchangeAttacks'
  | '_pendingVersusItemStealAttacks'
  | '_pendingVersusMissionStealAttacks'
  | '_pendingVersusParasiteSwarmAttacks'
  | '_pendingVersusXPStealAttacks'
>;

type ExchangePorts = Pick<
  GamePorts,
  | '_finishVersusInventoryExchange'
  | '_restoreFailedVersusBoardExchange'
  | '_restoreFailedVersusCardExchange'
  | '_restoreFailedVersusInventoryExchange'
  | '_startVersusBoardExchangeSender'
  | '_startVersusCardExchangeSender'
  | '_startVersusInventoryExchangeSender'
  | '_versusBoardExchangeSession'
  | '_versusCardExchangeSession'
  | '_versusInventoryExchangeSession'
  | '_versusInventoryWithoutUsedExchangeCard'
>;

export interface VersusCardAttackSenderDeps
  extends VersusAttackMatchFacts,
    PendingAttackPorts,
    ExchangePorts,
    Pick<GamePorts, '_versusDuelMissionCapacity' | 'crypto' | 'startTimeout' | 'cancelTimeout'> {
  isDeathmatch(): boolean;
  isDuel(): boolean;
  duelObjective(): 'points' | 'combos' | 'mixed';
  /** The trailer shows parasites in matches that have none. */
  allowParasiteShowcase(): boolean;
  activeCards(): readonly ActiveCard[];
  activeCardSnapshot(): ExchangedCard[] | null;
  cardFamilyId(card: string): string;
  wallRowsForOffer(offer?: CardOfferDetails): string[][];
}

export interface SimpleVersusCardAttacksDeps extends VersusAttackMatchFacts {
  /** A match whose players race through the campaign. */
  isCampaign?(): boolean;
  currentLevel?(): number;
  minBoardCols: number;
}

export interface VersusWorldShiftDeps
  extends Pick<
    GamePorts,
    | '_resetLevelOvertime'
    | '_setNextChoice'
    | 'applyLevelConfig'
    | 'document'
    | 'playActiveLevelMusicTheme'
    | 'randomNextType'
    | 'refreshNextDisplay'
    | 'requestFrame'
    | 'resetMissionProgress'
    | 'resetTimeWarningState'
    | 'spawnBlock'
    | 'updateUI'
    | 'window'
  > {
  runMode: GamePorts['_runMode'];
  rules: GamePorts['_versusRules'];
  progress: GamePorts['_runProgress'];
  completion: GamePorts['_levelCompletionState'];
  timing: GamePorts['_gameplayTiming'];
  random(): number;
  levelCount(): number;
  /** Whether the board stands still enough to be changed as a whole. */
  boardCanStart(): boolean;
  /** True is only asked for: something may still hold play. */
  setRunning(running: boolean): void;
  activatePendingCards(): void;
  applyLevelStartCardEffects(): void;
  reportError(error: unknown): void;
}

export interface VersusHallucinationDeps extends Pick<GamePorts, 'rectToBodyRect'> {
  allowed(): boolean;
  running(): boolean;
  /** In seconds. */
  allowedDurations(): readonly number[];
  stage(): HTMLElement | null;
  canvas(): HTMLElement | null;
  frame(): HTMLElement | null;
  morphClassTarget(): HTMLElement;
  camera(): Camera | null;
  Vector3: typeof Vector3;
  /** The symbols that may be seen. */
  types(): readonly BlockType[];
  random(): number;
  nextType(): BlockType;
  setNext(type: BlockType): void;
  refreshNext(): void;
  current(): FallingPiece | null;
  createBlock(type: BlockType): SceneObject;
  addObject(object: SceneObject): void;
  removeObject(object: SceneObject): void;
  replaceGhost(type: BlockType): void;
  /** Turns the new faces of the piece and its preview as the piece is turned. */
  showTurn(): void;
}

/** What rivals' cards do to each other, as far as the cards' own game has to build it. */
export interface VersusCardAttackParts {
  createVersusCardAttackSender(deps: VersusCardAttackSenderDeps): VersusCardAttackSender;
  createSimpleVersusCardAttacks(deps: SimpleVersusCardAttacksDeps): SimpleVersusCardAttacks;
  createVersusWorldShiftRuntime(deps: VersusWorldShiftDeps): VersusWorldShiftSession;
  createVersusHallucinationSession(deps: VersusHallucinationDeps): VersusHallucinationSession;
}
