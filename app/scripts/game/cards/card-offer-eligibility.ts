import type { CampaignData } from '../../campaign/campaign-data-types';
import type { CardsMode } from '../engine/types';
import { isUnlimitedTimeMs } from '../launch/unlimited-time';
import { INFERNO_DEFENSE_CARD_IDS } from '../rewards/triple-link-reward';
import { isConsumableActiveCard } from './card-catalog';
import { cardFamilyId, cardRequiredSpecial } from './card-families';
import {
  cardSupportsMode,
  inventoryCardModeSupports,
  isLastingPayout,
  isNativeVersusCard,
} from './card-mode-policy';
import type { CardRunModes } from './card-run-modes';
import type { CardDefinition, CardMode } from './types';

/** Cards that the boss encounter offers whatever modes they name. */
export const INFERNO_EXTRA_CARD_IDS: ReadonlySet<string> = new Set(INFERNO_DEFENSE_CARD_IDS);

/** What the answer depends on, all of it asked at every call. */
export interface CardOfferEligibilityPorts {
  modes: CardRunModes['offers'];
  versusCardsMode(): CardsMode;
  versusMissionsMode(): CardMode;
  versusDuelObjective(): 'points' | 'combos' | 'mixed';
  boardHasSpecial(special: string): boolean;
  boardCols(): number;
  /** The widest board that a card may make. */
  expandZoneMaxCols(): number;
  isPotionAvailable(): boolean;
  /** Whether the player owns the creature that knows this world's secrets. */
  ownsSecretGuide(ahead?: LevelAhead): boolean;
  /** Overtime is on its way: no more time is handed out. */
  timeCardsBlocked(): boolean;
  levelTimeMs(ahead?: LevelAhead): number | null | undefined;
  level(): number;
  hasCard(id: string): boolean;
  permanentFamilyBlocksCard(card: CardDefinition): boolean;
  /** An item of the inventory, worn or stored, that does what the card would do. */
  hasLastingInventoryProtection(card: CardDefinition): boolean;
  /** Whether the active level lets this special fall. */
  specialAllowed(special: string): boolean;
  /** Whether this special can turn up anywhere in the world that is played. */
  activeWorldHasSpecial(special: string, options: CardOfferOptions): boolean;
}

/** A level that cards are chosen for before it begins. */
export interface LevelAhead {
  /** Counted through all worlds of the data. */
  globalLevel: number;
  data: CampaignData | null | undefined;
}

export interface CardOfferOptions {
  /** One hand for all players of a match: what a single player owns doesn't count, nor what lies on his board. */
  sharedVersusOffer?: boolean;
  /** Takes the place of the level and the board in play. */
  ahead?: LevelAhead;
}

export interface CardOfferEligibility {
  /** Whether the card would do anything for the player now. */
  useful(card: CardDefinition | null | undefined, options?: CardOfferOptions): boolean;
}

export function createCardOfferEligibility(ports: CardOfferEligibilityPorts): CardOfferEligibility {
  const { modes } = ports;
  const isInfernoDefense = (card: CardDefinition) => modes.isInferno() && INFERNO_EXTRA_CARD_IDS.has(card.id);
  const isCampaignRace = () => modes.isVersus() && ports.versusMissionsMode() === 'campaign';
  /** A match that has no campaign levels. */
  const isArena = () => modes.isVersus() && ports.versusMissionsMode() !== 'campaign';

  const belongsHere = (card: CardDefinition): boolean =>
    isInfernoDefense(card) ||
    (modes.isSurvival()
      ? inventoryCardModeSupports(card, 'survival')
      : cardSupportsMode(card, modes.activeCardMode()));

  const isExcludedByMatch = (card: CardDefinition): boolean =>
    (modes.isVersus() && cardFamilyId(card).startsWith('chest_')) ||
    (isArena() && Boolean(card.versusCampaignOnly || card.requiresCampaignRulesInVersus)) ||
    (isCampaignRace() && Boolean(card.excludesVersusCampaign)) ||
    (!isCampaignRace() && Boolean(card.requiresVersusCampaign)) ||
    (modes.isVersus() && ports.versusCardsMode() === 'versus' && !isNativeVersusCard(card));

  /** The player's own board leaves the card nothing to do. */
  function isPointlessOnBoard(card: CardDefinition): boolean {
    switch (cardFamilyId(card)) {
      case 'black_hole_reduce':
        return !ports.boardHasSpecial('black_hole');
      case 'vs_expandzone':
        return ports.boardCols() >= ports.expandZoneMaxCols();
    }
    return false;
  }

  /** The clock or the run leaves the card nothing to do. */
  function isPointless(card: CardDefinition, ahead: LevelAhead | undefined): boolean {
    switch (cardFamilyId(card)) {
      case 'potion_grant':
      case 'auto_potion':
        if (ports.isPotionAvailable() === false) return true;
        break;
      case 'time':
        if (!ahead && ports.timeCardsBlocked()) return true;
        break;
      case 'jackpot_brake':
      case 'jackpot_time':
        if (modes.isInferno()) return true;
        break;
    }
    if (card.requiresPreviousLevel && ports.level() <= 1) return true;
    return Boolean(card.requiresFiniteTime) && isUnlimitedTimeMs(ports.levelTimeMs(ahead));
  }

  function lacksDuelMission(card: CardDefinition): boolean {
    const mission = card.requiresDuelMission;
    if (!mission || isInfernoDefense(card)) return false;
    if (!modes.isVersus()) return !(modes.isSurvival() && card.supportsSurvival === true);
    if (ports.versusMissionsMode() !== 'duel') return true;
    return ports.versusDuelObjective() === (mission === 'score' ? 'combos' : 'points');
  }

  const isCoveredByPlayer = (card: CardDefinition): boolean =>
    (card.duration === 0 && !isConsumableActiveCard(card) && ports.hasCard(card.id)) ||
    ports.permanentFamilyBlocksCard(card) ||
    (isArena() && ports.hasLastingInventoryProtection(card));

  function lacksSpecial(card: CardDefinition, options: CardOfferOptions): boolean {
    const special = cardRequiredSpecial(card);
    if (!special) return false;
    // The two modes without a world of levels say themselves what may fall.
    if (modes.isDeathmatch() || modes.isSurvival()) {
      if (ports.specialAllowed(special)) return false;
      if (special !== 'black_hole') return true;
    }
    return !ports.activeWorldHasSpecial(special, options);
  }

  return Object.freeze({
    useful(card: CardDefinition | null | undefined, options: CardOfferOptions = {}) {
      const { sharedVersusOffer, ahead } = options;
      if (!card || !belongsHere(card) || isExcludedByMatch(card) || isPointless(card, ahead)) return false;
      if (card.requiresSecretGuide && (sharedVersusOffer || !ports.ownsSecretGuide(ahead))) return false;
      if (lacksDuelMission(card)) return false;
      if (!sharedVersusOffer && !ahead && isPointlessOnBoard(card)) return false;
      if (!sharedVersusOffer && isCoveredByPlayer(card)) return false;
      if ((modes.isDeathmatch() || modes.isSurvival()) && isLastingPayout(card)) return false;
      return !lacksSpecial(card, options);
    },
  });
}
