import type { CardAttackKind } from '../../versus/attacks/attack-packets';
import type { BlockType } from '../board/types';
import type { PieceDetails } from '../piece/types';

export type CardRarity = 'comun' | 'rara' | 'epica' | 'legendaria';
export type CardMode = 'campaign' | 'duel' | 'deathmatch';
export type LocalizedText = string | { es: string; en: string; 'zh-CN': string };

/** Tells an effect in which situation it runs. */
export interface CardEffectContext {
  /** Right when the card is taken. */
  immediate?: boolean;
  /** As part of a level's start. */
  intro?: boolean;
  deathmatchTurn?: boolean;
  survivalTurn?: boolean;
  practice?: boolean;
  editorPlay?: boolean;
  admin?: boolean;
}

/**
 * What an effect is given. A card that acts when it is taken or used gets its definition, and over it what was
 * drawn for the offer or stored with the item; a card of a prepared start also gets its context. An active
 * card that takes effect during play gets nothing.
 */
export type CardEffectInput = CardEffectContext & Partial<OfferedCard>;

/** A card of the catalogue. Absent flags count as false. */
export interface CardDefinition {
  /** Its beginning names the card's family, which decides when it pays and how many may be active. */
  id: string;
  label: LocalizedText;
  desc: LocalizedText;
  deathmatchDesc?: LocalizedText;
  duelDesc?: LocalizedText;
  campaignDesc?: LocalizedText;
  survivalDesc?: LocalizedText;
  infernoDesc?: LocalizedText;
  rarity?: CardRarity;
  /** Weight in the random offer; absent counts as 1. */
  probability?: number;
  /** Levels; 0 lasts the whole game. */
  duration?: number;
  versusDurationSeconds?: number;
  durationSeconds?: number;
  asset?: string;
  modes?: readonly CardMode[];
  /** False means that an instant or inventory card did nothing and isn't used up. */
  effect?: (input?: CardEffectInput) => unknown;
  /** Undoes `effect` exactly. Runs once for each entry that took effect, never for one that still waits. */
  removeEffect?: () => void;
  /** In place of `effect`: when the card takes effect, and at every level start while it lasts. */
  levelStartEffect?: (context: CardEffectContext) => unknown;
  /** Acts once when it is taken, and never becomes an active card. */
  instant?: boolean;
  /** Goes to the inventory: as plain items, as a card item (`consumable`), or acts at once. */
  inventory?: boolean;
  inventoryItem?: import('../../inventory/types').PlainItemKind;
  inventoryCopies?: number;
  consumable?: boolean;
  /** An active card that is spent when its situation arises; every copy is a charge of its own. */
  consumableActive?: boolean;
  /** Saved to the player's profile for good. */
  collectible?: boolean;
  /** Won by a victory only, never offered. */
  victoryOnly?: boolean;
  /** What it unlocks is a part of the game. */
  unlockReward?: boolean;
  worldKey?: string;
  achievementId?: string;
  secretHint?: LocalizedText;
  attackKind?: CardAttackKind;
  attackTitle?: string;
  skipAttackFlight?: boolean;
  /** Draws what varies from offer to offer; merged into the offered copy. */
  prepareOffer?: (random: () => number) => CardOfferDetails;
  /** What the card item keeps of the offered copy. */
  inventoryPayload?: (offer: OfferedCard) => CardOfferDetails | undefined;
  /** Pays once: no view lists it as a running effect. */
  oneShotReward?: boolean;
  versusCampaignOnly?: boolean;
  requiresCampaignRulesInVersus?: boolean;
  excludesVersusCampaign?: boolean;
  requiresVersusCampaign?: boolean;
  requiresDuelMission?: 'score' | 'combo';
  requiresFiniteTime?: boolean;
  requiresPreviousLevel?: boolean;
  requiresSecretGuide?: boolean;
  supportsSurvival?: boolean;
  excludesSurvival?: boolean;
  nativeVersus?: boolean;
}

/** What is drawn anew whenever a card is offered. So far only the rising wall has something to draw. */
export type CardOfferDetails = {
  /** Rows, 1 to 3. */
  versusWallHeight?: number;
  /** One for each row, the top one first. */
  versusWallMaterials?: string[];
  /** Block ids by row and column. */
  versusWallRows?: string[][];
};

/** A definition merged with what its offer preparation drew. */
export interface OfferedCard extends CardDefinition, CardOfferDetails {}

export interface ActiveCard {
  id: string;
  /** 0 is permanent. */
  levelsRemaining: number;
  secondsRemaining?: number;
  /** Chosen between levels: takes effect at the next level start. */
  pendingActivation?: boolean;
  adminGranted?: true;
  editorPreview?: true;
  editorPreviewCaptured?: true;
}

/** The run's cards and the counters that their effects raise and lower. */
export interface CardStateFields {
  activeCards: ActiveCard[];
  pendingCardRoll: CardDefinition[];
  speedReduction: number;
  bombRadiusBonus: number;
  bombExpandBonus: number;
  scoreX2Count: number;
  xpPlusCount: number;
  skullShieldCount: number;
  hookShieldCount: number;
  luckCount: number;
  bullPushCount: number;
  centinelCount: number;
  woodenCrateResist: number;
  lavaResist: number;
  cursedStatueDelay: number;
  cursedStatueShield: number;
  steampunkGearBlock: number;
  versusStealGuardCount: number;
  /** The Oracle's forecast, nearest piece first; the two lists below run parallel to it. */
  lookaheadQueue: BlockType[];
  lookaheadLuckyQueue: boolean[];
  lookaheadDetailsQueue: PieceDetails[];
}
