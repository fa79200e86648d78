import { seededRandom } from '../../app/scripts/rules/seeded-random';

/** Seeds all chance of this page. To be asked before a game is built: many of its parts keep the function. */
export function takeOverChance(): (seed: number) => void {
  let random = seededRandom(1);
  Math.random = () => random();
  return (seed) => {
    random = seededRandom(seed);
  };
}
