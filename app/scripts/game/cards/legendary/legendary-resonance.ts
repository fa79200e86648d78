/*
 * Counts the earthquakes of one world and turns the count into the chance that its creatures are
 * offered. recordEarthquake checks the session, the profile and the missing creatures, then raises
 * the count and sends out a notice; the chance methods read that count. The count, its world and
 * the rolled level key form the whole state, which snapshot and restore carry through a saved
 * game.
 */
import { LEGENDARY_HUNTER_CARD_IDS } from '../../../rules/legendary-collection-ids';
import { clamp } from '../../../rules/numbers';
import type { LegendaryResonance, LegendaryRuntimeDeps } from '../card-effects-types';
import type { CardDefinition } from '../types';

/** How likely a hand is to hold a creature. */
export const DEFAULT_CHANCE = 0.005;
export const MINOTAUR_CHANCE = 0.01;
export const CHANCE_PER_EARTHQUAKE = 0.01;
export const MAX_CHANCE = 0.2;
/**
 * For the base of 0.005 the last step is cut short: 19 earthquakes give 0.195, and the twentieth
 * would give 0.205 but stops at MAX_CHANCE. The Minotaur reaches 0.2 at 19.
 */
export const MAX_EARTHQUAKES = 20;

/** The resonance in a saved or suspended game. */
export interface LegendaryResonanceSnapshot {
  legendaryResonanceWorldKey: string;
  legendaryResonanceEarthquakes: number;
  legendaryResonanceRolledLevelKey: string;
}

export interface LegendaryResonanceDeps
  extends Pick<LegendaryRuntimeDeps, 'activeWorldLevelInfo' | 'definitions' | 'locale'> {
  activeLevelConfig(): { globalLevel?: number; worldKey?: string } | null | undefined;
  level(): number;
  hasCollectibleInCurrentSession(id: string): boolean;
  isLegalCampaignSession(): boolean;
  isEditorPreviewSession(): boolean;
  user(): { sub?: string } | null | undefined;
  profileState(): unknown;
  /** Whose profile that is. */
  loadedUserSub(): string | null | undefined;
  showNotice(creature: CardDefinition | null): unknown;
}

/** Earthquakes draw a world's creatures near: each raises the chance that one is offered. */
export interface LegendaryResonanceSession extends LegendaryResonance {
  snapshot(): LegendaryResonanceSnapshot;
  /** Empty outside the worlds. */
  activeWorldKey(): string;
  levelKey(): string;
  reset(): void;
  /** The creatures of a world, the active one by default, that the player can still find there. */
  missingCollectibles(worldKey?: string): readonly CardDefinition[];
  /** A chance as the earthquakes have raised it. */
  chance(base?: number): number;
  offerChance(card: Pick<CardDefinition, 'id'>, useResonance?: boolean): number;
  /** Gives a creature that is tried after another one failed its whole chance `target`. */
  conditionalChance(target: number, prior?: number): number;
  /** Percent in the player's language, without the sign. */
  formatChance(chance?: number): string;
  /** The creature that a notice speaks of. */
  noticeDef(cards?: readonly CardDefinition[]): CardDefinition | null;
  /** True when the earthquake counted. */
  recordEarthquake(steps?: number): boolean;
}

/**
 * NaN becomes 0, so missing or unreadable values count as nothing; 2.9 gives 2 and -2.9 gives -2.
 */
const wholePart = (value: unknown): number => Math.trunc(Number(value)) || 0;

export function createLegendaryResonanceSession(deps: LegendaryResonanceDeps): LegendaryResonanceSession {
  // The world in which the earthquakes were counted, which may differ from the active one until
  // the next earthquake counts.
  let worldKey = '';
  let earthquakes = 0;
  let rolledLevelKey = '';

  function reset(): void {
    worldKey = '';
    earthquakes = 0;
    rolledLevelKey = '';
  }

  function activeWorldKey(): string {
    const config = deps.activeLevelConfig();
    // A globalLevel of 0 falls back to the running level. The world found for that level goes
    // before the key in the config.
    const world = deps.activeWorldLevelInfo(config?.globalLevel || deps.level())?.world;
    return world?.key || config?.worldKey || '';
  }

  const missingCollectibles = (key = activeWorldKey()): readonly CardDefinition[] =>
    key
      ? deps
          .definitions()
          .filter(
            (card) =>
              card.collectible &&
              !card.victoryOnly &&
              card.worldKey === key &&
              !deps.hasCollectibleInCurrentSession(card.id),
          )
      : [];

  const chance = (base = DEFAULT_CHANCE): number =>
    Math.min(MAX_CHANCE, base + earthquakes * CHANCE_PER_EARTHQUAKE);

  /** Cards that aren't hunted come last. */
  function huntingOrder({ id }: CardDefinition): number {
    // indexOf gives -1 for a card that isn't hunted, which would sort it first; the list's length
    // puts it behind the others.
    const index = LEGENDARY_HUNTER_CARD_IDS.indexOf(id);
    return index < 0 ? LEGENDARY_HUNTER_CARD_IDS.length : index;
  }

  // Sorts a copy, so the caller's list keeps its order. An empty list gives null.
  const noticeDef = (cards = missingCollectibles()): CardDefinition | null =>
    [...cards].sort((a, b) => huntingOrder(a) - huntingOrder(b))[0] ?? null;

  function ownProfileIsLoaded(): boolean {
    // After a change of player the loaded profile may still be the previous one's, and its
    // collection would give wrong missing creatures.
    const sub = deps.user()?.sub;
    return Boolean(sub && deps.profileState() && deps.loadedUserSub() === sub);
  }

  return Object.freeze({
    activeWorldKey,
    // Such as `forest:3`; a level that isn't a number becomes 0.
    levelKey: () =>
      `${activeWorldKey()}:${Number(deps.activeLevelConfig()?.globalLevel || deps.level()) || 0}`,
    reset,
    missingCollectibles,
    chance,
    offerChance({ id }: Pick<CardDefinition, 'id'>, useResonance = false) {
      const base = id === 'legendary_minotaur' ? MINOTAUR_CHANCE : DEFAULT_CHANCE;
      return useResonance ? chance(base) : base;
    },
    conditionalChance(target: number, prior = 0) {
      const left = 1 - clamp(prior, 0, 1);
      // With a target of 0.2 after a prior of 0.2, 0.8 is left and the result is 0.25, since 0.8 ×
      // 0.25 = 0.2. A target larger than what is left is cut to 1.
      return left > 0 ? Math.min(1, Math.max(0, target) / left) : 0;
    },
    formatChance: (value = chance()) =>
      (value * 100).toLocaleString(deps.locale(), { minimumFractionDigits: 0, maximumFractionDigits: 2 }),
    noticeDef,

    recordEarthquake(steps = 1) {
      if (!deps.isLegalCampaignSession() && !deps.isEditorPreviewSession()) return false;
      if (!ownProfileIsLoaded()) return false;
      const activeKey = activeWorldKey();
      const missing = missingCollectibles(activeKey);
      // Leaves before any state changes, so an earthquake with nothing left to find neither counts
      // nor clears the count. This also covers an empty world key.
      if (missing.length === 0) return false;
      // Must come before the new key is stored, or the old world's count would carry over. The
      // rolled level key is cleared with it.
      if (worldKey && worldKey !== activeKey) reset();
      worldKey = activeKey;
      // An earthquake that counts adds at least one, even for steps of 0, -4 or NaN.
      earthquakes = Math.min(MAX_EARTHQUAKES, earthquakes + Math.max(1, wholePart(steps)));
      deps.showNotice(noticeDef(missing));
      return true;
    },

    snapshot: () => ({
      legendaryResonanceWorldKey: worldKey,
      legendaryResonanceEarthquakes: earthquakes,
      legendaryResonanceRolledLevelKey: rolledLevelKey,
    }),
    // Replaces the whole state: null or a missing field clears its part instead of keeping the
    // present value. The count is clamped because chance relies on it being a number from 0 to 20.
    restore(value: unknown) {
      const saved = (value ?? {}) as Partial<LegendaryResonanceSnapshot>;
      worldKey = saved.legendaryResonanceWorldKey ?? '';
      earthquakes = clamp(wholePart(saved.legendaryResonanceEarthquakes), 0, MAX_EARTHQUAKES);
      rolledLevelKey = saved.legendaryResonanceRolledLevelKey ?? '';
    },
    worldKey: () => worldKey,
    earthquakes: () => earthquakes,
    rolledLevelKey: () => rolledLevelKey,
    // Stored as given and not compared with levelKey; the caller has to do that.
    setRolledLevelKey(key: string) {
      rolledLevelKey = key;
    },
  });
}
