import { type RandomSource, seededRandom } from '../../rules/seeded-random';
import type { OfferedCard } from '../cards/types';
import type { ActiveLevelConfig } from '../launch/types';

const MAX_SEED = 2147483646;
const FNV_OFFSET = 2166136261;
const FNV_PRIME = 16777619;
/** Everyone draws as many cards, so that a player with a larger hand sees the same first ones. */
const SHARED_OFFER_SIZE = 4;

export type CardOfferSource = 'xp' | 'upgrade';

/** What a game start says about the shared luck of its match. */
export interface PieceSequenceOptions {
  versusRules?: { sequenceMode?: string } | null;
  versusSeed?: unknown;
  versusChallengeId?: string | null;
  versusRound?: unknown;
  /** The start goes on with a match instead of beginning one. */
  versusContinuation?: boolean;
}

export interface VersusRandomDeps {
  activeLevelConfig(): Pick<ActiveLevelConfig, 'worldKey' | 'globalLevel' | 'level'>;
  isVersusMode(): boolean;
  isCoopMode?(): boolean;
  rollXPCards(count: number, options?: Record<string, unknown>): OfferedCard[];
  /** Cards that this player is offered at once. */
  experienceChoiceCount(): number;
  /** Drops every piece drawn ahead for another level. */
  resetForecast(): void;
  /** For everything that players don't share. */
  random: RandomSource;
}

export interface CardOfferOptions {
  /** Stays with the present offer. */
  reuse?: boolean;
  reroll?: boolean;
}

/**
 * The shared luck of a match: every player derives the same draws from the match's seed, without a word
 * between them. In any other game the draws are ordinary ones.
 */
export interface VersusRandomSession {
  pieceSeed(): number;
  pieceRound(): number;
  /** The level's sequence of pieces, null unless it is shared. */
  pieceRandom(): RandomSource | null;
  piecesSynchronized(): boolean;
  configure(options?: PieceSequenceOptions): void;
  resetForLevel(): void;
  release(): void;
  /** Seeded in every mode. */
  gameplayRandomGenerator(domain: string, index?: number, options?: { levelScoped?: boolean }): RandomSource;
  /** For an event that has a number of its own, such as a slot of the board. */
  gameplayRandomForEvent(domain: string, index?: number, options?: { levelScoped?: boolean }): RandomSource;
  /** For events that are counted as they come. */
  nextGameplayRandomGenerator(domain: string): RandomSource;
  nextGameplayRandom(domain: string): number;
  newSynchronizedCardOffer(source?: CardOfferSource): CardOffer | null;
  rollSynchronizedCardOffer(source?: CardOfferSource, options?: CardOfferOptions): OfferedCard[];
}

export interface CardOffer {
  source: CardOfferSource;
  index: number;
  reroll: number;
}

export function seedFromText(text: string): number {
  let hash = FNV_OFFSET;
  for (const character of text) hash = Math.imul(hash ^ character.charCodeAt(0), FNV_PRIME);
  return ((hash >>> 0) % MAX_SEED) + 1;
}

const keyedRandom = (...parts: unknown[]): RandomSource => seededRandom(seedFromText(parts.join(':')));

function matchSeed({ versusSeed, versusChallengeId }: PieceSequenceOptions): number {
  const seed = Number(versusSeed);
  if (Number.isInteger(seed) && seed >= 1 && seed <= MAX_SEED) return seed;
  return seedFromText(versusChallengeId || 'local-versus');
}

export function createVersusSynchronizedRandomSession(deps: VersusRandomDeps): VersusRandomSession {
  let seed = 1;
  let round = 1;
  let synchronized = true;
  let pieceRandom: RandomSource | null = null;
  let offer: CardOffer | null = null;
  const offersDrawn: Record<CardOfferSource, number> = { xp: 0, upgrade: 0 };
  /** Draws made in this level, for each domain. */
  const levelDraws = new Map<string, number>();

  const isShared = (): boolean => deps.isVersusMode() && synchronized;

  /** Two copies of a co-op board must hide and hold the same things. Pieces and cards are each player's own. */
  const isBoardShared = (): boolean => isShared() || Boolean(deps.isCoopMode?.());

  function resetOffers(): void {
    offer = null;
    offersDrawn.xp = 0;
    offersDrawn.upgrade = 0;
  }

  function gameplayRandomGenerator(
    domain: string,
    index = 0,
    { levelScoped = true }: { levelScoped?: boolean } = {},
  ): RandomSource {
    if (!levelScoped) return keyedRandom(seed, 'gameplay-random-v1', domain, 'match', index);
    const { worldKey, globalLevel, level } = deps.activeLevelConfig();
    return keyedRandom(seed, 'gameplay-random-v1', domain, round, worldKey, globalLevel, level, index);
  }

  function nextGameplayRandomGenerator(domain: string): RandomSource {
    if (!isBoardShared()) return deps.random;
    const index = levelDraws.get(domain) ?? 0;
    levelDraws.set(domain, index + 1);
    return gameplayRandomGenerator(domain, index);
  }

  function newSynchronizedCardOffer(source: CardOfferSource = 'xp'): CardOffer | null {
    offer = isShared() ? { source, index: offersDrawn[source]++, reroll: 0 } : null;
    return offer;
  }

  return {
    pieceSeed: () => seed,
    pieceRound: () => round,
    pieceRandom: () => pieceRandom,
    piecesSynchronized: () => synchronized,
    configure(options = {}) {
      synchronized = options.versusRules?.sequenceMode !== 'independent';
      seed = matchSeed(options);
      round = Math.max(1, Math.floor(Number(options.versusRound) || 1));
      pieceRandom = null;
      if (!options.versusContinuation) resetOffers();
    },
    resetForLevel() {
      levelDraws.clear();
      if (!deps.isVersusMode()) return;
      const { worldKey, globalLevel, level } = deps.activeLevelConfig();
      pieceRandom = synchronized ? keyedRandom(seed, round, worldKey, globalLevel, level) : null;
      deps.resetForecast();
    },
    release() {
      seed = 1;
      round = 1;
      synchronized = true;
      pieceRandom = null;
      resetOffers();
      levelDraws.clear();
    },
    gameplayRandomGenerator,
    gameplayRandomForEvent: (domain, index, options) =>
      isBoardShared() ? gameplayRandomGenerator(domain, index, options) : deps.random,
    nextGameplayRandomGenerator,
    nextGameplayRandom: (domain) => nextGameplayRandomGenerator(domain)(),
    newSynchronizedCardOffer,
    rollSynchronizedCardOffer(source = 'xp', { reuse = false, reroll = false } = {}) {
      const handSize = deps.experienceChoiceCount();
      const drawn = reuse ? offer : newSynchronizedCardOffer(source);
      if (!drawn) return deps.rollXPCards(handSize);
      if (reroll) drawn.reroll++;
      const domain = `card-offer:${drawn.source}:${drawn.index}:reroll:${drawn.reroll}`;
      const cards = deps.rollXPCards(Math.max(SHARED_OFFER_SIZE, handSize), {
        random: gameplayRandomGenerator(domain, 0, { levelScoped: false }),
        sharedVersusOffer: true,
        includeCollectibles: false,
      });
      return cards.slice(0, handSize);
    },
  };
}
