/** Answers numbers from 0 up to 1, like `Math.random`. */
export type RandomSource = () => number;

const MODULUS = 2147483647;
const FACTOR = 16807;

/** The same seed gives the same numbers on every machine: shared games and replays rely on it. */
export function seededRandom(seed: number): RandomSource {
  let state = Math.trunc(Number(seed) || 0) % MODULUS;
  if (state <= 0) state += MODULUS - 1;
  return () => {
    state = (state * FACTOR) % MODULUS;
    return (state - 1) / (MODULUS - 1);
  };
}
