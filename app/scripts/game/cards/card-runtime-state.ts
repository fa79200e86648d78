import type { CardStateFields } from './types';

/** The counters that card effects raise and lower, with the name under which a saved game keeps each. */
const COUNTER_KEYS = {
  speedReduction: 'cardSpeedReduction',
  bombRadiusBonus: 'cardBombRadiusBonus',
  bombExpandBonus: 'cardBombExpandBonus',
  scoreX2Count: 'cardScoreX2Count',
  xpPlusCount: 'cardXpPlusCount',
  skullShieldCount: 'cardSkullShieldCount',
  hookShieldCount: 'cardHookShieldCount',
  luckCount: 'cardLuckCount',
  bullPushCount: 'cardBullPushCount',
  centinelCount: 'cardCentinelCount',
  woodenCrateResist: 'cardWoodenCrateResist',
  lavaResist: 'cardLavaResist',
  cursedStatueDelay: 'cardCursedStatueDelay',
  cursedStatueShield: 'cardCursedStatueShield',
  steampunkGearBlock: 'cardSteampunkGearBlock',
  versusStealGuardCount: 'cardVersusStealGuardCount',
} as const satisfies Partial<Record<keyof CardStateFields, string>>;

type CounterKeys = typeof COUNTER_KEYS;
export type CardCounter = keyof CounterKeys;

export const CARD_COUNTERS = Object.keys(COUNTER_KEYS) as readonly CardCounter[];
export const CARD_COUNTER_SAVE_KEYS: readonly string[] = Object.values(COUNTER_KEYS);

/** The run's lists. Games that are suspended and resumed take them along as they are. */
const LISTS = [
  'activeCards',
  'pendingCardRoll',
  'lookaheadQueue',
  'lookaheadLuckyQueue',
  'lookaheadDetailsQueue',
] as const;

type CardListName = (typeof LISTS)[number];

/** The cards' part of a saved or suspended game. */
export type CardStateSnapshot = Pick<CardStateFields, CardListName> &
  Record<CounterKeys[CardCounter], number>;

export interface CardRuntimeState extends CardStateFields {
  /** Every counter to 0; the lists stay. */
  resetEffects(): void;
  /** Empties the active cards and the hand, in place. */
  clearOffers(): void;
  /** Empties the Oracle's forecast, in place. */
  clearLookahead(): void;
  /** Goes on with new, empty lists and leaves the old ones to whoever holds a snapshot. */
  detach(): void;
  /** Holds the lists themselves, not copies. */
  snapshot(): CardStateSnapshot;
  restore(snapshot: CardStateSnapshot): void;
}

/** The counters as the effects of cards reach them: `_cardLuckCount` stands for `luckCount`. */
export type CardEffectPorts = {
  [Counter in CardCounter as `_${CounterKeys[Counter]}`]: number;
} & { readonly _lookaheadQueue: CardStateFields['lookaheadQueue'] };

const newLists = (): Pick<CardStateFields, CardListName> => ({
  activeCards: [],
  pendingCardRoll: [],
  lookaheadQueue: [],
  lookaheadLuckyQueue: [],
  lookaheadDetailsQueue: [],
});

const zeroCounters = (): Record<CardCounter, number> =>
  Object.fromEntries(CARD_COUNTERS.map((counter) => [counter, 0])) as Record<CardCounter, number>;

export function createCardRuntimeState(): CardRuntimeState {
  const state: CardRuntimeState = {
    ...newLists(),
    ...zeroCounters(),
    resetEffects() {
      Object.assign(state, zeroCounters());
    },
    clearOffers() {
      state.activeCards.length = 0;
      state.pendingCardRoll.length = 0;
    },
    clearLookahead() {
      state.lookaheadQueue.length = 0;
      state.lookaheadLuckyQueue.length = 0;
      state.lookaheadDetailsQueue.length = 0;
    },
    detach() {
      Object.assign(state, newLists());
    },
    snapshot() {
      const lists = Object.fromEntries(LISTS.map((list) => [list, state[list]]));
      const counters = CARD_COUNTERS.map((counter) => [COUNTER_KEYS[counter], state[counter]]);
      return { ...lists, ...Object.fromEntries(counters) } as CardStateSnapshot;
    },
    restore(snapshot) {
      // Games saved before a field existed lack its key.
      const lists = newLists();
      for (const list of LISTS) Object.assign(lists, { [list]: snapshot[list] ?? lists[list] });
      Object.assign(state, lists);
      for (const counter of CARD_COUNTERS) state[counter] = Number(snapshot[COUNTER_KEYS[counter]]) || 0;
      state.hookShieldCount = Math.max(0, state.hookShieldCount);
      state.cursedStatueDelay = Math.max(0, state.cursedStatueDelay);
    },
  };
  return state;
}

/** Gives `ports` the counters of `state`, live, so that the effects of cards always change the running game. */
export function bindCardRuntimeState<Ports extends object>(
  ports: Ports,
  state: CardRuntimeState,
): Ports & CardEffectPorts {
  for (const counter of CARD_COUNTERS) {
    Object.defineProperty(ports, `_${COUNTER_KEYS[counter]}`, {
      enumerable: true,
      configurable: true,
      get: () => state[counter],
      set(value: number) {
        state[counter] = value;
      },
    });
  }
  Object.defineProperty(ports, '_lookaheadQueue', {
    enumerable: true,
    configurable: true,
    get: () => state.lookaheadQueue,
  });
  return ports as Ports & CardEffectPorts;
}
