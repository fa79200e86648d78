/**
 * Builds from one list of kinds the table that attacks are drawn from, with obstacle_rain as its
 * one physical attack, and looks up the entry of a kind, giving undefined for an unknown one.
 */
export interface InfernoAttack {
  readonly kind: InfernoAttackKind;
  /** A summoned attack shows its card; the physical one needs none. */
  readonly animation: 'summon' | 'attack';
}

export type InfernoAttackKind = (typeof KINDS)[number];

const KINDS = [
  'wallup',
  'mess',
  'shrink_zone',
  'steal_xp',
  'reverse',
  'time_speed',
  'fall_speed',
  'hide_next',
  'hallucinations',
  'parasite_swarm',
  'obstacle_rain',
] as const;

export const ATTACKS: readonly InfernoAttack[] = KINDS.map((kind) => ({
  kind,
  animation: kind === 'obstacle_rain' ? 'attack' : 'summon',
}));

export const attackOfKind = (kind: unknown): InfernoAttack | undefined =>
  ATTACKS.find((attack) => attack.kind === kind);
