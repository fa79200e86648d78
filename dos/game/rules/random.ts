/** Streams 0 and 1 deal the players' pieces, so that both get the same luck; this one decides all else. */
export const CHANCE = 2;

const states = new Int32Array([1, 1, 1]);

export function seedRandom(stream: number, seed: number): void {
  states[stream] = (seed ^ 0x2545f491) | 1;
}

/** From 0 to one less than `below`. */
export function random(stream: number, below: number): number {
  let state = states[stream];
  state ^= state << 13;
  state ^= state >>> 17;
  state ^= state << 5;
  states[stream] = state;
  return (state >>> 1) % below;
}
