/*
 * Makes the bot's choices of cards, reel stops and items, each after a delay that depends on its
 * skill. An update deals with one matter at most: an intro that has been up long enough, then an
 * open card dialog, then an active jackpot, and items when none of these claims it. Cards and
 * reels each have a plan that is kept between updates, so that chance is drawn once per offer and
 * not once per frame. Items share one time for the next decision and a memory of those that had no
 * effect.
 */
import type { InventoryItem } from '../../inventory/types';
import type { CardDefinition } from '../cards/types';
import type { SpecialIntroSession } from '../launch/hints/special-intro-session';
import type { JackpotReel, JackpotRound } from '../rewards/jackpot/jackpot-types';
import type { BotSkill } from './bot-skills';
import type { BotSituation } from './situation';
import type { BotValuation } from './valuation';

export interface BotDecisionDeps
  extends Pick<BotSituation, 'readOpponent' | 'boardRisk'>,
    Pick<BotValuation, 'inventoryValue'> {
  skill(): BotSkill;
  random(): number;
  /** Its value against the rival as it is now. */
  upgradeValue(card: CardDefinition): number;

  /** The cards lie on the table and wait for a choice. */
  xpDialogReady(): boolean;
  xpDialogOpen(): boolean;
  cardRoll(): readonly CardDefinition[];
  /** Rises with every dialog. */
  xpDialogCycle(): number;
  xpRerollsRemaining(): number;
  rerollExperienceCards(): void;
  selectXPCard(index: number, card: CardDefinition): void;

  jackpotState(): JackpotRound | null;
  stopJackpotReel(): void;

  canUseInventory(): boolean;
  items(): readonly InventoryItem[];
  useItem(index: number): void;

  botActive(): boolean;
  demoActive(): boolean;
  runnerMode(): boolean;
  canUseTestingShortcuts(): boolean;
  disableBot(): void;
  specialIntro(): Pick<SpecialIntroSession, 'active' | 'closing' | 'canCloseAt'>;
  closeSpecialIntro(): void;
}

/** Everything a player decides besides the falling piece, at a player's pace. Takes the bot's clock in ms. */
export interface BotDecisionSession {
  reset(): void;
  /** Thinks about cards and reels again. */
  clearOffers(): void;
  update(now: number): void;
}

/**
 * Belongs to one dialog and one roll; when either differs, the plan is replaced and the waiting
 * starts over.
 */
interface CardPlan {
  cycle: number;
  roll: readonly CardDefinition[];
  readyAt: number;
}

interface ReelPlan {
  round: JackpotRound;
  reelIndex: number;
  /** The symbol that it waits for. */
  key: string;
  readyAt: number;
  /** It stops the reel when the symbol is this close, in symbols. */
  window: number;
}

const INTRO_READING_MS = 650;
const CARD_MS = { least: 850, spread: 700, reroll: 1400 } as const;
const REEL_MS = { least: 320, spread: 420, lastMoment: 300 } as const;
const REEL_WINDOW_S = { least: 0.045, spread: 0.05 } as const;
/** A missed symbol is further from the right one than this. */
const NEAR_SYMBOLS = 2;
const ITEM = { worthUsing: 50, urgent: 80, urgentMs: 850, pauseMs: 1500, spreadMs: 1000 } as const;
/** What lies this far below the best is nearly as good. */
const SLIGHT_LOSS = 12;

interface Valued<Thing> {
  thing: Thing;
  index: number;
  value: number;
}

/**
 * Keeps each thing's place in the source list, since selecting a card or using an item needs that
 * index and not the rank. The list itself isn't reordered, and equal values keep their order.
 */
function rank<Thing>(things: readonly Thing[], judge: (thing: Thing) => number): Valued<Thing>[] {
  return things
    .map((thing, index) => ({ thing, index, value: judge(thing) }))
    .sort((a, b) => b.value - a.value);
}

/**
 * The remainder in JavaScript takes the sign of the value, so a negative one is lifted into range:
 * −1 with length 5 gives 4.
 */
const modulo = (value: number, length: number): number => ((value % length) + length) % length;

function isPlayable(round: JackpotRound | null): round is JackpotRound {
  if (!round?.active || !round.inputReady) return false;
  return !round.paused && !round.resolved && !round.resultScheduled && !round.autoPerfect;
}

/** Symbols to go until this one is at the centre. */
function distanceTo(key: string, { symbols, phase }: JackpotReel): number {
  // A key that isn't on the reel counts as already centred, so the bot stops instead of waiting
  // for ever. With 8 symbols, index 1 and phase 6.5, there are 2.5 symbols to go.
  const index = symbols.findIndex((symbol) => symbol.key === key);
  return index < 0 ? 0 : modulo(index - phase, symbols.length);
}

export function createAdminBotDecisionSession(deps: BotDecisionDeps): BotDecisionSession {
  let xpPlan: CardPlan | null = null;
  let jackpotPlan: ReelPlan | null = null;
  let decisionAt = 0;
  /** What the game wouldn't let it use. It tries the others first, or the best one would lock them all up. */
  const refused = new Set<InventoryItem>();

  const delay = (ms: number): number => ms * deps.skill().decisionDelayScale;

  /** The best, or now and then one that is nearly as good. */
  function pick<Thing>(ranked: readonly Valued<Thing>[], lowest: number): Valued<Thing> {
    // The list must not be empty; both callers make sure of that.
    const [best, ...others] = ranked as [Valued<Thing>, ...Valued<Thing>[]];
    const alternatives = others.filter(({ value }) => value >= lowest);
    if (alternatives.length === 0 || deps.random() >= deps.skill().upgradeAlternativeChance) return best;
    return alternatives[Math.floor(deps.random() * alternatives.length)] ?? best;
  }

  function chooseUpgrade(now: number): void {
    if (!deps.xpDialogReady()) {
      xpPlan = null;
      return;
    }
    const roll = deps.cardRoll();
    if (roll.length === 0) return;
    const cycle = deps.xpDialogCycle();
    // The roll is compared by identity, so cardRoll must return the same array until the cards
    // change. A fresh array on each call would push readyAt back for ever.
    if (xpPlan?.cycle !== cycle || xpPlan.roll !== roll) {
      // With a draw of 0.5 it waits 850 + 350 = 1200 ms, which a decision scale of 1.7 stretches
      // to 2040 ms.
      xpPlan = { cycle, roll, readyAt: now + delay(CARD_MS.least + CARD_MS.spread * deps.random()) };
    }
    if (now < xpPlan.readyAt) return;

    const cards = rank(roll, deps.upgradeValue);
    const best = cards[0]!.value;
    if (best < deps.skill().rerollThreshold && deps.xpRerollsRemaining() > 0) {
      // Set before the reroll, so the wait holds even if the same array stays in place. A new
      // array gets a plan and a delay of its own.
      xpPlan.readyAt = now + delay(CARD_MS.reroll);
      deps.rerollExperienceCards();
      return;
    }
    const { index, thing } = pick(cards, best - SLIGHT_LOSS);
    deps.selectXPCard(index, thing);
  }

  function planReel(round: JackpotRound, reel: JackpotReel, now: number): ReelPlan {
    const { symbols, speed } = reel;
    // Once a reel has stopped, its symbol is what the others try to match; until then it is the
    // round's target.
    const wanted = round.stoppedSymbols[0]?.key ?? round.targetKey;
    const wantedAt = symbols.findIndex(({ key }) => key === wanted);
    const misses = symbols.filter(({ key, kind }, index) => {
      const distance = Math.abs(index - wantedAt);
      // The reel is a ring, so the shorter way round counts. Of 10 symbols, indexes 1 and 9 are 8
      // apart in the list but 2 on the reel, too near for a miss.
      const around = Math.min(distance, symbols.length - distance);
      return kind === 'standard' && key !== wanted && around > NEAR_SYMBOLS;
    });
    const isMissed = deps.random() < deps.skill().jackpotMissChance && misses.length > 0;
    const key = isMissed ? misses[Math.floor(deps.random() * misses.length)]!.key : wanted;
    const readyAt = now + delay(REEL_MS.least + REEL_MS.spread * deps.random());
    // Speed times seconds gives symbols, so a faster reel gets a wider window. At 12 symbols a
    // second and a draw of 0.5 it is 12 × 0.07 = 0.84.
    const window = speed * (REEL_WINDOW_S.least + REEL_WINDOW_S.spread * deps.random());
    return { round, reelIndex: round.nextReel, key, readyAt, window };
  }

  function playJackpot(now: number): void {
    const round = deps.jackpotState();
    if (!isPlayable(round)) {
      jackpotPlan = null;
      return;
    }
    const reel = round.reels[round.nextReel];
    if (!reel?.spinning) return;
    // One plan for each reel: whether it misses, and on which symbol, stays settled while that
    // reel spins.
    if (jackpotPlan?.round !== round || jackpotPlan.reelIndex !== round.nextReel) {
      jackpotPlan = planReel(round, reel, now);
    }
    if (now < jackpotPlan.readyAt) return;
    // Close to the deadline it stops on whatever is there, but not before the reaction time has
    // passed.
    const isLastMoment = round.reelDeadline - now < REEL_MS.lastMoment;
    if (isLastMoment || distanceTo(jackpotPlan.key, reel) <= jackpotPlan.window) deps.stopJackpotReel();
  }

  function useInventory(now: number): void {
    if (now < decisionAt || !deps.canUseInventory()) return;
    const items = deps.items();
    if (items.length === 0) return;
    const rival = deps.readOpponent();
    const own = deps.boardRisk();
    const useful = rank(items, (item) => deps.inventoryValue(item, rival, own)).filter(
      ({ value }) => value >= ITEM.worthUsing,
    );
    if (useful.length === 0) return;
    // When every useful item has been refused, all get another try. Without this the filtered list
    // would be empty and the first entry missing.
    if (useful.every(({ thing }) => refused.has(thing))) refused.clear();
    const ranked = useful.filter(({ thing }) => !refused.has(thing));
    const best = ranked[0]!.value;
    const pause = best >= ITEM.urgent ? ITEM.urgentMs : ITEM.pauseMs + ITEM.spreadMs * deps.random();
    // Set before the item is used, so a refused one costs the same pause. When nothing was worth
    // using, the time stays as it was and the next update looks again.
    decisionAt = now + delay(pause);
    const { index, thing } = pick(ranked, best - SLIGHT_LOSS);
    // Counted beforehand, because the list may be the live one that using an item shortens.
    const count = items.length;
    deps.useItem(index);
    // The same item at the same index of an equally long list means that nothing was used. A
    // successful use forgets the earlier refusals, since the situation has changed.
    if (deps.items().length === count && deps.items()[index] === thing) refused.add(thing);
    else refused.clear();
  }

  // The pause between items and the refusals stand; reset clears those too.
  function clearOffers(): void {
    xpPlan = null;
    jackpotPlan = null;
  }

  return Object.freeze<BotDecisionSession>({
    clearOffers,
    reset() {
      clearOffers();
      decisionAt = 0;
      refused.clear();
    },
    update(now) {
      if (!deps.botActive() && !deps.demoActive()) return;
      // The permission check concerns the bot alone; a demo without it passes.
      if (deps.botActive() && !deps.runnerMode() && !deps.canUseTestingShortcuts()) {
        deps.disableBot();
        return;
      }
      const intro = deps.specialIntro();
      if (intro.active && !intro.closing && now > intro.canCloseAt + INTRO_READING_MS) {
        deps.closeSpecialIntro();
      } else if (deps.xpDialogOpen()) chooseUpgrade(now);
      else if (deps.jackpotState()?.active) playJackpot(now);
      else useInventory(now);
    },
  });
}
