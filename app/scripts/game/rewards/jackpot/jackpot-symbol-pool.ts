import type { BlockDef } from '../../../rules/block-data';
import type { RandomSource } from '../../../rules/seeded-random';
import type { BlockType } from '../../board/types';
import type { JackpotSymbol } from './jackpot-types';

export type WeightedTypes = readonly (readonly [type: BlockType, weight: number])[];

/** Blocks that the table lacks have a negative type and stay off the strip. */
export interface JackpotSpecialTypes {
  skull: BlockType;
  potion: BlockType;
  earthquake: BlockType;
  goldbag: BlockType;
  boardClear: BlockType;
  cardUpgrade: BlockType;
}

export interface JackpotSymbolPoolOptions {
  targetType: BlockType;
  random?: RandomSource;
  standardTypes: readonly BlockType[];
  blockDefs: readonly BlockDef[];
  assetUrl(def: BlockDef): string;
  /** How many standard symbols the strip carries, the target included. */
  standardSymbolCount: number;
  chestWeights: WeightedTypes;
  hourglassWeights: WeightedTypes;
  /** Without a clock, an hourglass is worth nothing. */
  unlimitedTime: boolean;
  survivalMode: boolean;
  potionAvailable?: boolean;
  specialTypes: JackpotSpecialTypes;
}

const DEFAULT_STANDARD_POINTS = 10;
const LARGEST_DRAW = 1 - 2 ** -52;

export function jackpotSymbol(
  type: BlockType,
  blockDefs: readonly BlockDef[],
  assetUrl: (def: BlockDef) => string,
): JackpotSymbol | null {
  const def = blockDefs[type];
  if (!def) return null;
  const kind = def.special ?? def.hazard ?? 'standard';
  const points = def.points ?? (kind === 'standard' ? DEFAULT_STANDARD_POINTS : 0);
  return { key: def.id, type, kind, asset: assetUrl(def), points };
}

/** −1 when there is nothing to pick from. */
export function jackpotWeightedVariantType(
  weightedTypes: WeightedTypes,
  randomValue: number = Math.random(),
): BlockType {
  const entries = weightedTypes.filter(([type, weight]) => type >= 0 && weight > 0);
  const total = entries.reduce((sum, [, weight]) => sum + weight, 0);
  const roll = Math.min(LARGEST_DRAW, Math.max(0, Number(randomValue) || 0)) * total;
  let sum = 0;
  for (const [type, weight] of entries) {
    sum += weight;
    if (sum > roll) return type;
  }
  return entries.at(-1)?.[0] ?? -1;
}

/** In place, from the last entry down: the order of the draws is part of every shared game. */
export function shuffleJackpotSymbols<Entry>(entries: Entry[], random: RandomSource): Entry[] {
  for (let index = entries.length - 1; index > 0; index -= 1) {
    const other = Math.floor(random() * (index + 1));
    [entries[index], entries[other]] = [entries[other], entries[index]];
  }
  return entries;
}

/**
 * The strip of a round. Players of one match draw it from the same source and must get the same strip, so the
 * number and the order of the draws never change.
 */
export function jackpotSymbolPool(options: JackpotSymbolPoolOptions): JackpotSymbol[] {
  const { random = Math.random, targetType, standardSymbolCount, specialTypes } = options;
  const { potionAvailable = !options.survivalMode } = options;
  const symbols = (types: readonly BlockType[]): JackpotSymbol[] =>
    types.flatMap((type) => jackpotSymbol(type, options.blockDefs, options.assetUrl) ?? []);

  const standard = symbols(options.standardTypes);
  const target = standard.filter(({ type }) => type === targetType).slice(0, 1);
  const others = shuffleJackpotSymbols(
    standard.filter(({ type }) => type !== targetType),
    random,
  );
  const chest = jackpotWeightedVariantType(options.chestWeights, random());
  const hourglass = options.unlimitedTime
    ? -1
    : jackpotWeightedVariantType(options.hourglassWeights, random());

  const { skull, potion, earthquake, goldbag, boardClear, cardUpgrade } = specialTypes;
  const strip = shuffleJackpotSymbols(
    [
      ...target,
      ...others.slice(0, standardSymbolCount - target.length),
      ...symbols([chest, hourglass, earthquake, boardClear, cardUpgrade]),
    ],
    random,
  );
  // Who goes for the potion or the gold risks the skull between them.
  const riskyRun = symbols([potionAvailable ? potion : -1, skull, goldbag]);
  strip.splice(Math.floor(random() * (strip.length + 1)), 0, ...riskyRun);
  return strip;
}
