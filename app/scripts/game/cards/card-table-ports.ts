import type { GamePorts } from '../../app/ports/game-ports';
import type { TextureSlot } from '../render/textures/block-texture-caches';
import type { CardStackLimits } from './card-families';
import type { CARD_MODE_PRESETS } from './card-modes';
import type { CardEffectPorts } from './card-runtime-state';
import type { CardDefinition, CardEffectInput, CardOfferDetails, CardRarity } from './types';

/** One card of the family that opens a portal to a rival's board. */
export interface InvasionCardVariant {
  readonly id: string;
  readonly rarity: CardRarity;
  readonly probability: number;
  readonly maxPieces: number;
}

/** Attacks on the selected rival. True when the attack left; false leaves the card unused. */
export interface CardAttackSenders {
  _sendVersusWallCard(offer?: CardEffectInput): boolean;
  _sendVersusStealXPCard(): boolean;
  _sendVersusStealItemCard(): boolean;
  _sendVersusStealCardCard(): boolean;
  _sendVersusParasiteSwarmCard(): boolean;
  _sendVersusObjectExchangeCard(): boolean;
  _sendVersusCardExchangeCard(): boolean;
  _sendVersusBoardExchangeCard(): boolean;
  _sendVersusMissionStealCard(kind: 'score' | 'combo'): boolean;
  /** 30 seconds when none are given, here and in the three that follow. */
  _sendVersusFallSpeedCard(seconds?: number): boolean;
  _sendVersusReverseCard(seconds?: number): boolean;
  _sendVersusTimeSpeedCard(seconds?: number): boolean;
  _sendVersusHideNextCard(seconds?: number): boolean;
  /** 15 seconds when none are given. */
  _sendVersusHallucinationsCard(seconds?: number): boolean;
  _sendVersusShrinkZoneCard(): boolean;
  _sendVersusMessCard(): boolean;
  _sendVersusBoardFlipCard(): boolean;
  _sendVersusLevelBackCard(): boolean;
  _sendVersusRandomTeleportCard(): boolean;
  _sendVersusPieceRainCard(): boolean;
}

/** What cards do to the running game. */
export type CardActionPorts = Pick<
  GamePorts,
  | '_activateSkullShield'
  | '_addTimeSeconds'
  | '_applyBombTexture'
  | '_applySkullTexture'
  | '_applyTreasureChestScore'
  | '_applyVersusExpandZoneCard'
  | '_awardEarthquake'
  | '_awardPotion'
  | '_expireSkullShield'
  | '_queueLevelIntroTimeBonus'
  | '_queueSecretHint'
  | '_queueVersusOpponentIntelRender'
  | '_releaseAllVersusParasites'
  | '_sendVersusInvasionCard'
  | '_syncEnvironmentalProtectionVisuals'
  | '_updateItemsPanel'
  | '_useBlackHoleCard'
  | '_useBoardClearCard'
  | '_useSecretGoggles'
  | 'refreshBrickRewardOverlays'
  | 'refreshNextDisplay'
>;

/**
 * What the tables of cards are made from. The counters (`_cardLuckCount` and its like) read and write the
 * running game's card state at every access. While a table is built it may read the constants and pass on
 * the senders; everything else only when a card acts.
 */
export interface CardTablePorts extends CardEffectPorts, CardAttackSenders, CardActionPorts {
  CARD_MODE_PRESETS: typeof CARD_MODE_PRESETS;
  CARD_STACK_LIMITS: CardStackLimits;
  LUCK_MAX_STACKS: number;
  VERSUS_INVASION_VARIANTS: readonly InvasionCardVariant[];
  _normalizeCardDefinition(definition: CardDefinition): CardDefinition;
  /** The deathmatch cards, made afresh. */
  _deathmatchCardDefs(): CardDefinition[];
  /** One more piece of the forecast shown. False when the forecast is full. */
  _oracleLookaheadAdd(): boolean;
  _oracleLookaheadRemove(): boolean;
  _bombNormalTexture: TextureSlot;
  _bombPowerTexture: TextureSlot;
  _skullNormalTexture: TextureSlot;
  _skullShieldTexture: TextureSlot;
  _prepareVersusWallCardOffer(random: () => number): CardOfferDetails;
}

/** A table of cards: its definitions in catalogue order. */
export type CardTable = (ports: CardTablePorts) => CardDefinition[];
