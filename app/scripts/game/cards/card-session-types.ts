/*
 * Describes the two sides of the cards' session: the ports it may draw on and the members it gives
 * back to the game. The ports are picked by name, so wiring code that reaches for a port not
 * listed fails to compile until the name is added. The members take their types from the modules
 * behind them, so a changed signature there shows up at the users of this interface.
 */
import type { CardSystemAssembly } from '../../app/assemblies/rewards/card-system-assembly';
import type { GamePorts } from '../../app/ports/game-ports';
import type {
  SimpleVersusCardAttacks,
  VersusCardAttackSender,
  VersusHallucinationSession,
  VersusWorldShiftSession,
} from '../../versus/card-attack-types';
import type { CardActivationRules } from './card-activation-rules';
import type { CardDurationRules } from './card-durations';
import type { VersusCardExchangeModel } from './card-exchange-model';
import type { cardFamilyId } from './card-families';
import type { CardOfferEligibility } from './card-offer-eligibility';
import type { VersusCardOwnershipSession } from './card-ownership-session';

/** What the cards of the running game are wired to. */
export type CardSessionPorts = Pick<
  GamePorts,
  | '_activatePendingCards'
  | '_activeWorldLevelInfo'
  | '_applyLevelStartCardEffects'
  | '_boardDimensions'
  | '_boardLevelState'
  | '_campaignLevelVariant'
  | '_campaignOvertimeEnabled'
  | '_campaignSession'
  | '_editorBoardCells'
  | '_editorDocument'
  | '_editorPanelNavigation'
  | '_finishVersusInventoryExchange'
  | '_gameBoard'
  | '_gameplayCamera'
  | '_gameplayTiming'
  | '_inventoryState'
  | '_isDeathmatchMode'
  | '_isPotionAvailable'
  | '_levelCompletionState'
  | '_levelOvertime'
  | '_nextPieceChoices'
  | '_ownedSecretGuide'
  | '_pauseUpgradesView'
  | '_pendingVersusBoardExchangeAttacks'
  | '_pendingVersusCardExchangeAttacks'
  | '_pendingVersusCardStealAttacks'
  | '_pendingVersusInventoryExchangeAttacks'
  | '_pendingVersusItemStealAttacks'
  | '_pendingVersusMissionStealAttacks'
  | '_pendingVersusParasiteSwarmAttacks'
  | '_pendingVersusXPStealAttacks'
  | '_resetLevelOvertime'
  | '_restoreFailedVersusBoardExchange'
  | '_restoreFailedVersusCardExchange'
  | '_restoreFailedVersusInventoryExchange'
  | '_playGate'
  | '_runMode'
  | '_runProgress'
  | '_setBlockVisualRotation'
  | '_setGearIndicatorOnCell'
  | '_setNextChoice'
  | '_startVersusBoardExchangeSender'
  | '_startVersusCardExchangeSender'
  | '_startVersusInventoryExchangeSender'
  | '_syncOracleLookaheadQueue'
  | '_updateItemsPanel'
  | '_versusBoardExchangeSession'
  | '_versusCardExchangeSession'
  | '_versusDuelMissionCapacity'
  | '_versusExpandZoneMaxCols'
  | '_versusInventoryExchangeSession'
  | '_versusInventoryWithoutUsedExchangeCard'
  | '_versusRules'
  | '_versusWallAttackCanStart'
  | 'applyLevelConfig'
  | 'campaignTotalLevels'
  | 'cancelTimeout'
  | 'createBlockGroup'
  | 'createGhostGroup'
  | 'crypto'
  | 'document'
  | 'editorRandomTypePool'
  | 'getActiveWorldData'
  | 'getLevelConfig'
  | 'playActiveLevelMusicTheme'
  | 'randomNextType'
  | 'rectToBodyRect'
  | 'refreshNextDisplay'
  | 'removeSceneObject'
  | 'requestFrame'
  | 'resetMissionProgress'
  | 'resetTimeWarningState'
  | 'scene'
  | 'spawnBlock'
  | 'startTimeout'
  | 'updateUI'
  | 'window'
> &
  Pick<CardSystemAssembly, 'CARD_DEFS' | '_cardActivationRules' | '_cardState' | '_versusWallRowsForOffer'>;

/** The rules for cards in the running game, and what cards do between players. */
export interface CardSessionComposition {
  _activeCardFamilyStackCount: CardActivationRules['familyStackCount'];
  /**
   * Adds to the cards already held and applies the effects of the newcomers. False means that the
   * list was refused and the held cards are unchanged.
   */
  _appendVersusActiveCards: VersusCardOwnershipSession['append'];
  _canApplyCardDef: CardActivationRules['canApply'];
  _cardDurationRules: CardDurationRules;
  /**
   * The function itself serves as the member, which is why its module is needed here for the type
   * only.
   */
  _cardFamilyId: typeof cardFamilyId;
  /**
   * True when a card with that id was spent, false when none is left. The pause menu is drawn
   * after the card has gone from the list.
   */
  _consumeActiveCard: CardActivationRules['consume'];
  /**
   * Judges by the board and the active level, or by a level further on when the options name one.
   */
  _isCardUsefulForActiveWorld: CardOfferEligibility['useful'];
  _isTurnModeInstantCard: CardDurationRules['isTurnModeInstant'];
  _isTurnModeInstantCardFamily: CardDurationRules['isTurnModeInstantFamily'];
  _normalizeVersusActiveCards: VersusCardExchangeModel['normalize'];
  /**
   * Takes back the effects of the held cards, then applies those of the new ones. The array in the
   * card state stays the same object, so references to it remain valid.
   */
  _replaceVersusActiveCards: VersusCardOwnershipSession['replace'];
  /**
   * Built from a few match facts alone, whereas the sender below also gets the game's ports.
   */
  _simpleVersusCardAttacks: SimpleVersusCardAttacks;
  _versusCardAttackSender: VersusCardAttackSender;
  /**
   * Its `snapshot` function is what the attack sender receives as `activeCardSnapshot`.
   */
  _versusCardExchangeModel: VersusCardExchangeModel;
  _versusHallucinations: VersusHallucinationSession;
  _versusWorldShift: VersusWorldShiftSession;
}
