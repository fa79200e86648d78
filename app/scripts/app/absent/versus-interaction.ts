/*
 * Gives the game one object to call for everything that concerns a rival, with inert answers where
 * a rival would be needed and working attacks where the player's own board is enough.
 * createVersusInteractionAssembly makes the inert part first, hands its invasion state to the
 * attack composition, then merges tuning values, inert part and attacks into one flat object. The
 * inert members answer with neutral values such as false, null, 0 or an empty list, so a caller
 * need not ask first whether a rival exists. The invasion state is the object that the inert part
 * and the attacks share.
 */
import { drawMatchBreak } from '../../game/effects/match-break-drawing';
import * as tuning from '../../rules/attack-tuning';
import { blockSpriteUrl } from '../../rules/block-sprite-url';
import {
  createVersusAttackComposition,
  type VersusAttackComposition,
  type VersusInvasionState,
} from '../assemblies/versus/attack-composition';
import type { VersusInteractionAssembly, VersusInteractionAssemblyPorts } from '../ports/versus-interaction';

/**
 * These three helpers keep no state, so one instance of each can fill any number of members with a
 * matching return type.
 */
const nothing = (): void => {};
/**
 * False reads as not handled, not sent or not blocked, depending on the member that it fills.
 */
const no = (): boolean => false;
const none = (): null => null;

/** An exchange that nobody began. */
const createIdleExchange = () => ({
  state: none,
  finish: nothing,
  clear: nothing,
  // Answers busy, so an exchange is never reported as applied. That agrees with startSender and
  // completeSender, which refuse with false.
  apply: () => ({ busy: true }),
  startSender: no,
  completeSender: no,
  restoreFailed: no,
});

/**
 * Picks the assembly's keys that begin with VERSUS_ in capitals; a member such as
 * _versusInvasionState begins with an underscore and falls outside. The type is used twice, to
 * demand these keys of TUNING and to leave them out of the absent rival, so a constant added to
 * the assembly does not compile until TUNING has it.
 */
type TuningPorts = Extract<keyof VersusInteractionAssembly, `VERSUS_${string}`>;

/**
 * Listed name by name instead of spreading the whole module, so nothing else that the module
 * exports gets into the assembly. The values are read once, when this module loads.
 */
const TUNING: Pick<VersusInteractionAssembly, TuningPorts> = {
  VERSUS_ATTACK_RESULT_TIMEOUT_MS: tuning.VERSUS_ATTACK_RESULT_TIMEOUT_MS,
  VERSUS_CARD_EXCHANGE_MAX_CARDS: tuning.VERSUS_CARD_EXCHANGE_MAX_CARDS,
  VERSUS_CARD_EXCHANGE_STAGGER_MS: tuning.VERSUS_CARD_EXCHANGE_STAGGER_MS,
  VERSUS_FALL_SPEED_ATTACK_BONUS: tuning.VERSUS_FALL_SPEED_ATTACK_BONUS,
  VERSUS_INVENTORY_EXCHANGE_ITEM_MS: tuning.VERSUS_INVENTORY_EXCHANGE_ITEM_MS,
  VERSUS_INVENTORY_EXCHANGE_MAX_ITEMS: tuning.VERSUS_INVENTORY_EXCHANGE_MAX_ITEMS,
  VERSUS_INVENTORY_EXCHANGE_MAX_PAYLOAD_CHARS: tuning.VERSUS_INVENTORY_EXCHANGE_MAX_PAYLOAD_CHARS,
  VERSUS_MESS_DURATION_MS: tuning.VERSUS_MESS_DURATION_MS,
  VERSUS_MESS_SWAP_PROGRESS: tuning.VERSUS_MESS_SWAP_PROGRESS,
  VERSUS_MISSION_COMBO_STEAL_AMOUNT: tuning.VERSUS_MISSION_COMBO_STEAL_AMOUNT,
  VERSUS_MISSION_SCORE_STEAL_AMOUNT: tuning.VERSUS_MISSION_SCORE_STEAL_AMOUNT,
  VERSUS_TIME_SPEED_ATTACK_BONUS: tuning.VERSUS_TIME_SPEED_ATTACK_BONUS,
};

/** No rival is there to be seen, to be aimed at, to be written to or to come over. */
export function createAbsentRival(): Omit<
  VersusInteractionAssembly,
  keyof VersusAttackComposition | TuningPorts
> {
  // Made anew on each call, so two assemblies never share an invasion. The same object is later
  // handed to the attack composition: change its fields, but do not put another object in its
  // place, or the two sides would look at different states.
  const invasion: VersusInvasionState = { outbound: null, inbound: null };
  return {
    _activateVersusOpponentSwitch: no,
    // Each call makes a new array, so a caller that adds to its result does not change what the
    // next one gets.
    _captureVersusAttackEffects: () => [],
    _captureVersusBoard: none,
    _captureVersusBotSummary: none,
    _captureVersusIntel: none,
    _captureVersusRank: none,
    /** The hints' previews draw with it, too. */
    _drawVersusOpponentMatch: drawMatchBreak,
    _queueVersusOpponentIntelRender: nothing,
    _receiveVersusRankUpdate: no,
    _releaseVersusOpponentRenderState: nothing,
    _renderVersusOpponent: nothing,
    _renderVersusOpponentAvatars: nothing,
    _renderVersusOpponentIntel: nothing,
    _renderVersusOpponentStats: nothing,
    _setVersusOpponentBoard: no,
    _setVersusOpponentIntel: no,
    _setVersusOpponentItemsView: no,
    _showVersusOpponentAttackNotice: no,
    _storeVersusLiveRank: no,
    _syncVersusOpponentPlacementBadges: nothing,
    _versusBoardSnapshot: { reset: nothing },
    _versusLiveRankByPlayer: new Map(),
    _versusLiveRankSession: { clear: nothing },
    _versusOpponentAimCellBlocked: no,
    // Minus one cannot be mistaken for a row of the board, as 0 could.
    _versusOpponentAimLandingRow: () => -1,
    // With 0 columns, a loop over the rival's columns ends before its first step.
    _versusOpponentDisplayedCols: () => 0,
    _versusOpponentItemsViewActive: no,
    _versusOpponentReveal: { items: () => [], label: () => '', hasAccess: no },
    _versusOpponentUiSession: {
      sample: none,
      levelContext: none,
      itemsViewSource: () => '',
      handleGamepadItems: no,
    },
    _versusSpriteUrl: blockSpriteUrl,

    _clearVersusQuickMessagesUI: nothing,
    _closeVersusQuickMessageWheel: nothing,
    _handleGamepadVersusOpponentItems: no,
    _handleGamepadVersusQuickMessages: no,
    _handleVersusOpponentItemsKeyDown: no,
    _handleVersusOpponentItemsKeyUp: no,
    _handleVersusOpponentKeyboardShortcut: no,
    _handleVersusQuickMessageKeyDown: no,
    _handleVersusQuickMessageKeyUp: no,
    _showVersusQuickMessageBubble: nothing,
    _versusPlayerDisplayName: () => '',
    _versusQuickMessageAnchor: none,
    _versusQuickMessageInput: {
      source: () => '',
      refresh: nothing,
      close: nothing,
      handleKeyDown: no,
      handleKeyUp: no,
      handleGamepad: no,
    },

    _beginVersusInvasionCross: no,
    _clearVersusInvasionState: nothing,
    _deliverVersusInvasionAwards: nothing,
    _finishVersusIncomingInvasionPiece: no,
    _registerVersusInvasionAward: no,
    _resolveSettledVersusInvaderSkullDeath: no,
    _sendVersusInvasionCard: no,
    _sendVersusInvasionControl: no,
    _updateVersusIncomingInvasion: nothing,
    _updateVersusInvasionSession: nothing,
    // Empty, so no invasion adds anything that would hold gravity back.
    _versusInvasionGravityBlockers: () => [],
    _versusInvasionState: invasion,

    _clearVersusXPAttackState: nothing,
    _receiveVersusAttack: no,
    _receiveVersusAttackResult: no,
    _settleVersusMirroredAttackPending: nothing,
    _versusAttackPresentationView: { layoutNotices: nothing },
    _versusCardExchangeSession: createIdleExchange(),
    // Zero leaves no room for taking over a mission.
    _versusDuelMissionCapacity: () => 0,
    _versusInventoryExchangeSession: createIdleExchange(),
    _versusInventoryTransferEffects: {
      breakItem: nothing,
      showArrival: nothing,
      showCardShowcase: nothing,
      release: nothing,
    },
    _versusMissionTransferView: { clear: nothing, animateDuel: nothing, animateParasite: nothing },
    _versusPendingAttacks: {
      clearBoardExchange: nothing,
      clearParasites: nothing,
      clearSteals: nothing,
      settleMirrored: nothing,
    },
    _pendingVersusBoardExchangeAttacks: new Map(),
    _pendingVersusCardExchangeAttacks: new Map(),
    _pendingVersusCardStealAttacks: new Map(),
    _pendingVersusInventoryExchangeAttacks: new Map(),
    _pendingVersusItemStealAttacks: new Map(),
    _pendingVersusMissionStealAttacks: new Map(),
    _pendingVersusParasiteSwarmAttacks: new Map(),
    _pendingVersusXPStealAttacks: new Map(),
  };
}

/**
 * Stands in for matches between players until they are built. What survival and the boss borrow from them is
 * real: the attacks on the player's own board.
 */
export function createVersusInteractionAssembly(
  api: VersusInteractionAssemblyPorts,
): VersusInteractionAssembly {
  // Has to come before the attacks, which take their invasion state from it.
  const rival = createAbsentRival();
  // The ports that would reach a rival refuse or do nothing here: steals, exchanges and damage
  // return false, and the parasites take 0 mission progress. What the composition does through api
  // is not touched by this.
  const attacks = createVersusAttackComposition(api, {
    invasion: rival._versusInvasionState,
    clearPresentations: nothing,
    stealItem: no,
    stealCard: no,
    stealMissionProgress: no,
    flailDamage: no,
    exchangeObjects: no,
    exchangeBoard: no,
    parasites: { stealMissionProgress: () => 0, animateMissionDrain: nothing, sendResult: no },
  });
  // A later spread wins over an earlier one, but the types keep the three sets of keys apart,
  // since createAbsentRival leaves out both the attack and the tuning keys. Spreading copies
  // references, so _versusInvasionState is still the very object that the attacks were given.
  return { ...TUNING, ...rival, ...attacks };
}
