/*
 * Turns treasure blocks into score, clock time and notices, with the screen, clock and scoring
 * reached through `deps`. Points are added before their flight starts, and the landing only
 * reveals them; an hourglass leaves the clock alone until its flight arrives and starts the
 * counting animation. Paying and announcing are separate paths: the award methods queue no notice,
 * and `showTreasurePickup` adds no score or time. The jackpot flush joins announcing with the time
 * flight. The session keeps no record of what it has paid, so a repeated call pays again.
 */
import { hourglassTimeRewardSeconds, TREASURE_CHEST_SCORE_REWARDS } from '../../rules/block-catalog';
import type { BlockDef } from '../../rules/block-data';
import {
  BLOCK_DEFS,
  CHEST_BRONZE_TYPE,
  CHEST_SILVER_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_SILVER_TYPE,
} from '../../rules/block-table';
import type { BlockType, ScenePoint } from '../board/types';
import type { FloatingNotice } from '../effects/floating-notice-element';
import { signedPointsText } from '../effects/points-text';

export const GOLDBAG_SCORE_REWARD = 1000;

type Metal = 'gold' | 'silver' | 'bronze';

/**
 * Types missing here, such as the gold bag and the jewel chest, count as gold through the fallback
 * in `showTreasurePickup`.
 */
const METALS: ReadonlyMap<BlockType, Metal> = new Map([
  [CHEST_BRONZE_TYPE, 'bronze'],
  [HOURGLASS_BRONZE_TYPE, 'bronze'],
  [CHEST_SILVER_TYPE, 'silver'],
  [HOURGLASS_SILVER_TYPE, 'silver'],
]);

/** Shorter than the block's own name, which would not fit on one line. */
const SPANISH_HOURGLASSES: Record<Metal, string> = {
  bronze: 'RELOJ DE BRONCE',
  silver: 'RELOJ DE PLATA',
  gold: 'RELOJ DE ORO',
};

const PICKUP_NOTICE = { x: 0, y: 4.2, lifetimeMs: 1500 };
/**
 * Where jackpot time sets off, as a `JackpotRewardNotice` carries no cell to start from.
 */
const JACKPOT_TIME_FLIGHT = { x: 0, y: 0.35 };
const TIME_NOTICE_Y = 2.2;
const TIME_NOTICE_DELAY_MS = 80;

/** What the jackpot round has collected. */
export type JackpotRewardNotice<Item> =
  { kind: 'item'; value: Item } | { kind: 'treasure'; value: BlockType };

export interface TreasureRewardDeps<Item> {
  addScore(points: number): void;
  isDemoMode(): boolean;
  isDeathmatchMode(): boolean;
  sendDeathmatchDamage(points: number): void;
  updateUI(options: { preserveScore: boolean }): void;
  updateRankDisplay(): void;
  cellPos(row: number, col: number): ScenePoint;
  /** Flies the points to the score display. */
  showScoreGain(points: number, x: number, y: number, onArrive: () => void): unknown;
  revealScoreAtArrival(points: number): void;
  /** Settles points whose flights are still on their way. */
  flushScoreArrivalPoints(): void;
  /** Flies the seconds to the clock. */
  showTimeGain(seconds: number, x: number, y: number, onArrive: () => void): unknown;
  pulseTimeArrival(): void;
  /** Counts the seconds onto the clock, one by one; not on a level without a time limit. */
  startTimeBonusAnimation(seconds: number): void;
  steamAchievement(id: string): void;
  isUnlimitedTime(): boolean;
  timeLeftMs(): number;
  setTimeLeftMs(timeLeftMs: number): void;
  updateTimerUI(): void;
  updateTimeWarning(): void;
  showFloatingText(text: string, x: number, y: number, kind: string, delayMs: number): void;
  queueNotice(notice: FloatingNotice): void;
  drainNotices(): void;
  showItemPickup(item: Item): void;
  language(): string;
  translate(key: string): string;
  locale(): string;
  blockAssetUrl(def: BlockDef): string;
  /** For every treasure paid, by its block id. */
  onAward?(id: string): void;
}

/** Pays out the treasures of the board: score at once, time when it reaches the clock. */
export interface TreasureRewardSession<Item> {
  /** These answer whether something was paid; the flight sets off from the cell. */
  awardScore(points: number, row: number, col: number): boolean;
  awardGoldBag(row: number, col: number): boolean;
  awardTreasureChest(type: BlockType, row: number, col: number): boolean;
  awardHourglass(type: BlockType, row: number, col: number): boolean;
  creditHourglassTimeAtArrival(seconds: number): void;
  /** Gives time at once. */
  addTimeSeconds(seconds: number, options?: { silent?: boolean }): void;
  /** Tells the player's find. Its picture flies from the `source` on the board. */
  showTreasurePickup(type: BlockType, source?: ScenePoint | null): void;
  flushJackpotRewardNotices(notices: readonly JackpotRewardNotice<Item>[]): void;
}

/**
 * A type without an entry is worth 0, which `awardScore` refuses, so chests need no check of their
 * own.
 */
const chestPoints = (type: BlockType): number => TREASURE_CHEST_SCORE_REWARDS.get(type) ?? 0;

export function createTreasureRewardSession<Item>(
  deps: TreasureRewardDeps<Item>,
): TreasureRewardSession<Item> {
  function awardScore(points: number, row: number, col: number): boolean {
    // Rejects NaN, infinities, zero and negative amounts before any effect, so a false result
    // means that nothing was added or shown.
    if (!Number.isFinite(points) || points <= 0) return false;
    deps.addScore(points);
    if (deps.isDeathmatchMode()) deps.sendDeathmatchDamage(points);
    deps.updateUI({ preserveScore: true });
    deps.updateRankDisplay();
    const { x, y } = deps.cellPos(row, col);
    // `points` is captured per flight, so several flights can be under way and each reveals its
    // own amount.
    deps.showScoreGain(points, x, y, () => deps.revealScoreAtArrival(points));
    deps.flushScoreArrivalPoints();
    return true;
  }

  function awardTreasure(type: BlockType, points: number, row: number, col: number): boolean {
    const paid = awardScore(points, row, col);
    // The id is looked up only after payment; a direct `awardScore` call doesn't reach `onAward`.
    if (paid) deps.onAward?.(BLOCK_DEFS[type].id);
    return paid;
  }

  // Runs when the flight lands. It leaves `setTimeLeftMs` alone, since the animation is what puts
  // the seconds on the clock; doing both would count them twice.
  function creditHourglassTimeAtArrival(seconds: number): void {
    deps.pulseTimeArrival();
    deps.startTimeBonusAnimation(seconds);
  }

  const flyTime = (seconds: number, { x, y }: ScenePoint) =>
    deps.showTimeGain(seconds, x, y, () => creditHourglassTimeAtArrival(seconds));

  function showTreasurePickup(type: BlockType, source: ScenePoint | null = null): void {
    const seconds = hourglassTimeRewardSeconds(type);
    // Zero seconds fall through to points: a silver hourglass gives 90, the gold bag 1000, a chest
    // its table value, and other types 0, which ends the call without a notice.
    const amount = seconds || (type === GOLDBAG_TYPE ? GOLDBAG_SCORE_REWARD : chestPoints(type));
    if (!amount) return;
    const def = BLOCK_DEFS[type];
    const metal = METALS.get(type) ?? 'gold';
    const locale = deps.locale();
    // A function, so that the translation is asked for only when the Spanish hourglass name isn't
    // used.
    const label = () => deps.translate(`block.${def.id}.label`).toLocaleUpperCase(locale);
    deps.queueNotice({
      ...PICKUP_NOTICE,
      text: seconds && deps.language() === 'es' ? SPANISH_HOURGLASSES[metal] : label(),
      kind: `item notice-${metal}`,
      reward: signedPointsText(amount, locale) + (seconds ? 's' : ''),
      pickup: { src: deps.blockAssetUrl(def), source, playSound: true },
    });
    deps.drainNotices();
  }

  return {
    awardScore,
    awardGoldBag: (row, col) => awardTreasure(GOLDBAG_TYPE, GOLDBAG_SCORE_REWARD, row, col),
    awardTreasureChest: (type, row, col) => awardTreasure(type, chestPoints(type), row, col),
    awardHourglass(type, row, col) {
      const seconds = hourglassTimeRewardSeconds(type);
      if (!seconds) return false;
      flyTime(seconds, deps.cellPos(row, col));
      // Demo mode holds back the achievement only; the time still flies and `onAward` is still
      // told.
      if (!deps.isDemoMode()) deps.steamAchievement('HOURGLASS');
      deps.onAward?.(BLOCK_DEFS[type].id);
      return true;
    },
    creditHourglassTimeAtArrival,
    addTimeSeconds(seconds, { silent = false } = {}) {
      // NaN survives `Math.max` but fails the next test just as 0 does, so neither reaches the
      // clock.
      const amount = Math.max(0, seconds);
      if (!amount || deps.isUnlimitedTime()) return;
      // The clock is in milliseconds: 30 seconds on top of 5000 give 35000.
      deps.setTimeLeftMs(deps.timeLeftMs() + amount * 1000);
      deps.updateTimerUI();
      deps.updateTimeWarning();
      if (!silent) deps.showFloatingText(`+${amount}s`, 0, TIME_NOTICE_Y, 'item', TIME_NOTICE_DELAY_MS);
    },
    showTreasurePickup,
    flushJackpotRewardNotices(notices) {
      for (const notice of notices) {
        if (notice.kind === 'item') {
          deps.showItemPickup(notice.value);
          continue;
        }
        showTreasurePickup(notice.value);
        const seconds = hourglassTimeRewardSeconds(notice.value);
        // Chests and gold bags give 0 seconds and end with their notice: no score is added and
        // `onAward` isn't called here.
        if (seconds) flyTime(seconds, JACKPOT_TIME_FLIGHT);
      }
    },
  };
}
