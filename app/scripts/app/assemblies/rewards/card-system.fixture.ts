/*
 * Wires the card system, the card session and the card effects around one shared record, so that
 * card tables can be played without the rest of the game. The three are built in that order, and
 * the members of each are copied into the record before the next is built. A port that nobody gave
 * appears on first access as a function that answers undefined. On top of this bench, a check
 * applies copies of each active card, ends them in four ways and reports the counters and forecast
 * entries that remain.
 */
import {
  createBoardDimensionsState,
  createBoardLevelState,
  createGameBoardState,
} from '../../../game/board/game-board';
import type {
  CardEffectsParts,
  CardEffectsPorts,
  ExperienceCardOffer,
  LegendaryRuntime,
} from '../../../game/cards/card-effects-types';
import { CARD_COUNTERS } from '../../../game/cards/card-runtime-state';
import type { CardSessionPorts } from '../../../game/cards/card-session-types';
import type { CardDefinition } from '../../../game/cards/types';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import { createLevelCompletionRuntimeState } from '../../../game/outcome/level-completion-state';
import { LAVA_HEAT_INTERVAL_MS } from '../../../rules/board-tuning';
import { prepareVersusWallCardOffer, versusWallRowsForOffer } from '../../../versus/attacks/wall-offer';
import type { VersusCardAttackParts } from '../../../versus/card-attack-types';
import { CARD_ATTACK_PARTS } from '../../wiring/card-attack-parts';
import { createCardEffectsComposition } from './card-effects-composition';
import { createCardSessionComposition } from './card-session-composition';
import { type CardSystemParts, type CardSystemPorts, createCardSystemAssembly } from './card-system-assembly';

type Port = (...values: unknown[]) => unknown;

/** Stands for any port that a test doesn't care about: it can be called, and asked for its own members. */
function loosePort(): Port {
  // Members are created on demand and kept, so the same name gives the same object on each read,
  // and a value written by the code under test is read back later.
  const members = new Map<PropertyKey, unknown>();
  return new Proxy(() => undefined, {
    get(_, name) {
      // A port with a `then` function would be taken for a promise, and awaiting it would never
      // finish. Symbols get undefined too, so that JavaScript's own protocols, such as iteration,
      // find nothing to call.
      if (typeof name === 'symbol' || name === 'then') return undefined;
      if (!members.has(name)) members.set(name, loosePort());
      return members.get(name);
    },
    set(_, name, value) {
      members.set(name, value);
      // The trap has to answer true, or the assignment would throw in strict mode.
      return true;
    },
  });
}

const NO_CARDS = (): CardDefinition[] => [];

/** The card system, wired as in the game, around the given tables and ports. */
export function createCardSystemBench({
  parts = {},
  attacks = {},
  ports = {},
}: {
  parts?: Partial<CardSystemParts & CardEffectsParts>;
  attacks?: Partial<VersusCardAttackParts>;
  ports?: Record<string, unknown>;
} = {}) {
  const own: Record<string, unknown> = {
    _runMode: createRunModeState(),
    _isDeathmatchMode: () => false,
    _runProgress: {
      activeLevelConfig: { globalLevel: 1, timeMs: 60000 },
      level: 1,
      score: 0,
      adminUsed: false,
    },
    _levelCompletionState: createLevelCompletionRuntimeState(),
    _boardDimensions: createBoardDimensionsState(),
    _boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: LAVA_HEAT_INTERVAL_MS }),
    _gameBoard: createGameBoardState(),
    _inventoryState: { visible: [], queued: [], selectedIdx: 0 },
    _versusRules: { missionsMode: 'duel', duelObjective: 'mixed' },
    _xpState: {
      dialogOpen: false,
      forcedLegendaryCardId: '',
      levelStartContinuation: null,
      resetDialog() {},
    },
    _classicUnlock: { ownedCards: (ids: readonly string[]) => ids },
    _profileStateSession: { state: null, loadedSub: null },
    ...ports,
  };
  // A missing port is stored in `own` when first read, so later readers share it. The test is
  // `in`, so a port given explicitly as undefined stays undefined.
  const api = new Proxy(own, {
    get(target, name: string) {
      if (!(name in target)) target[name] = loosePort();
      return target[name];
    },
  });

  const system = createCardSystemAssembly(api as unknown as CardSystemPorts, {
    createVersusCardDefs: NO_CARDS,
    createSpecialCardDefs: NO_CARDS,
    createUtilityCardDefs: NO_CARDS,
    createGameplayCardDefs: NO_CARDS,
    createRuntimeDeathmatchCardDefs: NO_CARDS,
    createOracleLookaheadSession: () => ({ add: () => true, remove: () => true, sync() {} }),
    VERSUS_INVASION_VARIANTS: [],
    prepareVersusWallCardOffer,
    versusWallRowsForOffer,
    ...parts,
  });
  // The two lookahead ports make the queue's length the number of forecasts in force. The given
  // ports are spread once more, because a member of the system with the same name would otherwise
  // replace them.
  Object.assign(own, system, {
    _pushLookaheadChoice: () => system._cardState.lookaheadQueue.push(0),
    _popLookaheadChoice: () => system._cardState.lookaheadQueue.pop(),
    ...ports,
  });
  const session = createCardSessionComposition(api as unknown as CardSessionPorts, {
    ...CARD_ATTACK_PARTS,
    ...attacks,
  });
  // Has to come before the effects are built, so that they find the session's members instead of
  // loose ports.
  Object.assign(own, session);
  const effects = createCardEffectsComposition(api as unknown as CardEffectsPorts, {
    createLegendaryRuntime: () => loosePort() as unknown as LegendaryRuntime,
    createExperienceCardOffer: () => loosePort() as unknown as ExperienceCardOffer,
    queuedAuthWrites: () => [],
    ...parts,
  });
  Object.assign(own, effects);
  // `api` is the plain record without the proxy: a port that nobody has read yet is undefined
  // here.
  return { ...system, ...session, ...effects, api: own };
}

type CardSystemBench = ReturnType<typeof createCardSystemBench>;

const MOST_COPIES = 5;
/**
 * Expiry ticks this many times. A card that lasts longer is still active afterwards, and the check
 * then passes over it.
 */
const MOST_LEVELS = 20;

/** Every way in which active cards leave a running game. */
const ENDINGS: Record<string, (bench: CardSystemBench, id: string) => void> = {
  expiry(bench) {
    for (let level = 0; level < MOST_LEVELS; level++) bench._tickCardDurations();
  },
  consumption(bench, id) {
    // Repeats until a call reports that nothing was consumed, since several copies may be active.
    while (bench._consumeActiveCard(id));
  },
  exchange(bench) {
    bench._replaceVersusActiveCards([]);
  },
  withdrawal(bench) {
    bench._clearAdminGrantedCardEffects();
  },
};

/**
 * Gives a game as many copies of each card as it takes, lets them end in every way, and answers which cards
 * leave something behind: "luck_1 after expiry: luckCount 1".
 */
export function tracesOfEndedCards(options: Parameters<typeof createCardSystemBench>[0]): string[] {
  const isActive = ({ inventory, instant, collectible }: CardDefinition) =>
    !inventory && !instant && !collectible;
  const ids = createCardSystemBench(options)
    .CARD_DEFS.filter(isActive)
    .map(({ id }) => id);

  return ids.flatMap((id) =>
    Object.entries(ENDINGS).flatMap(([ending, end]) => {
      // A new game for each pair of card and ending keeps the traces apart: 10 cards make 40
      // games, besides the one that lists the ids.
      const bench = createCardSystemBench(options);
      const state = bench._cardState;
      bench._applyPracticeUpgradeCards(Array(MOST_COPIES).fill(id), { admin: true });
      end(bench, id);
      // While a card is still active, its counters may rightly differ from zero, so such a case
      // gives no result. An empty answer therefore doesn't prove that each ending removed the
      // card.
      if (state.activeCards.length > 0) return [];
      const forecast = state.lookaheadQueue.length;
      // A counter at rest is 0. For the forecast, five pushes and three pops would leave a queue
      // of two and give "forecast 2".
      return [
        ...CARD_COUNTERS.filter((counter) => state[counter] !== 0).map(
          (counter) => `${id} after ${ending}: ${counter} ${state[counter]}`,
        ),
        ...(forecast > 0 ? [`${id} after ${ending}: forecast ${forecast}`] : []),
      ];
    }),
  );
}
