import type { BlockType } from '../board/types';
import type { PieceDetails } from '../piece/types';

export type CardRarity = 'comun' | 'rara' | 'epica' | 'legendaria';
export type CardMode = 'campaign' | 'duel' | 'deathmatch';
export type LocalizedText = string | { es: string; en: string; 'zh-CN': string };

/** What a level start tells a card's level-start effect. */
export interface CardEffectContext {
  immediate?: boolean;
  intro?: boolean;
  deathmatchTurn?: boolean;
  survivalTurn?: boolean;
  practice?: boolean;
  editorPlay?: boolean;
  admin?: boolean;
}

/** A card of the catalogue. Absent flags count as false. */
export interface CardDefinition {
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
  /** False means that an instant or inventory card was not applied. */
  effect?: (context?: never) => unknown;
  removeEffect?: () => void;
  levelStartEffect?: (context: CardEffectContext) => void;
  instant?: boolean;
  inventory?: boolean;
  inventoryItem?: import('../../inventory/types').PlainItemKind;
  inventoryCopies?: number;
  consumable?: boolean;
  consumableActive?: boolean;
  collectible?: boolean;
  victoryOnly?: boolean;
  worldKey?: string;
  achievementId?: string;
  secretHint?: LocalizedText;
  attackKind?: string;
  attackTitle?: string;
  skipAttackFlight?: boolean;
  prepareOffer?: (random: () => number) => Record<string, unknown>;
  inventoryPayload?: (offer: OfferedCard) => Record<string, unknown> | undefined;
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

/** A definition merged with what its offer preparation drew. */
export type OfferedCard = CardDefinition & Record<string, unknown>;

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
