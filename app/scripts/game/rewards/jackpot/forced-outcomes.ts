/*
 * Turns a digit into the symbol keys on which the reels are to stop. Digit 0 draws distinct keys
 * from the shuffled symbols, while the others find one key and repeat it for each reel.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import { shuffleJackpotSymbols } from './jackpot-symbol-pool';
import { JACKPOT_REEL_COUNT, type JackpotSymbol } from './jackpot-types';

/** Which symbol each digit brings, three times. */
const KEYS_BY_DIGIT: Readonly<Record<number, string>> = {
  3: 'skull',
  4: 'potion',
  5: 'hourglass_silver',
  6: 'goldbag',
  7: 'earthquake',
};

function tripleKey(
  digit: number,
  symbols: readonly JackpotSymbol[],
  targetKey: string,
  random: RandomSource,
): string | undefined {
  if (digit === 1) return targetKey;
  if (digit !== 2) return KEYS_BY_DIGIT[digit];
  // Digit 2 means a standard symbol other than the target. With no such symbol the lookup gives
  // undefined, which ends as null.
  const others = symbols.filter(({ kind, key }) => kind === 'standard' && key !== targetKey);
  return others[Math.floor(random() * others.length)]?.key;
}

/** One symbol for each reel: all different for 0, a triple for 1 to 7. Null when the strip can't show them. */
export function forcedOutcomeKeys(
  digit: number,
  symbols: readonly JackpotSymbol[],
  targetKey: string,
  random: RandomSource,
): string[] | null {
  if (digit === 0) {
    // The set drops repeated keys but keeps the shuffled order, so the first ones are a random
    // choice.
    const keys = new Set(shuffleJackpotSymbols([...symbols], random).map(({ key }) => key));
    return keys.size < JACKPOT_REEL_COUNT ? null : [...keys].slice(0, JACKPOT_REEL_COUNT);
  }
  const key = tripleKey(digit, symbols, targetKey, random);
  // Also catches digits without an entry, such as 8.
  if (key === undefined || !symbols.some((symbol) => symbol.key === key)) return null;
  return Array<string>(JACKPOT_REEL_COUNT).fill(key);
}
