import type { CardEffectPorts } from '../card-runtime-state';
import type { CardDefinition } from '../types';

type Variant = Pick<CardDefinition, 'id'> & Partial<CardDefinition>;

/** The cards of one effect: what they share, and what each of them has of its own. */
export const cardVariants = (
  shared: Omit<CardDefinition, 'id'>,
  variants: readonly Variant[],
): CardDefinition[] => variants.map((variant) => ({ ...shared, ...variant }));

/** Waits in the inventory until the player uses it. */
export const STORED = { inventory: true, consumable: true } as const;

type CounterPort = Exclude<keyof CardEffectPorts, '_lookaheadQueue'>;

export interface CounterEffectOptions {
  /** The most that the counter reaches. */
  limit?(): number;
  /** After every card that took effect. */
  started?(): void;
  /** After the last card that was in effect. */
  ended?(): void;
  /** Whenever a card takes effect or is over. */
  changed?(): void;
}

/** The effect that most cards have: one more in effect, and one less when it is over. */
export function counterEffect(
  ports: CardEffectPorts,
  counter: CounterPort,
  { limit = () => Number.POSITIVE_INFINITY, started, ended, changed }: CounterEffectOptions = {},
): Required<Pick<CardDefinition, 'effect' | 'removeEffect'>> {
  return {
    effect() {
      ports[counter] = Math.min(limit(), Math.max(0, ports[counter]) + 1);
      started?.();
      changed?.();
    },
    removeEffect() {
      ports[counter] = Math.max(0, ports[counter] - 1);
      if (ports[counter] === 0) ended?.();
      changed?.();
    },
  };
}
