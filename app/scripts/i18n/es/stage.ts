/**
 * Describes a stage in one sentence, such as "Mundo 2: Océano, nivel 3".
 */
export const stage = {
  'stage.aria': 'Mundo {world}: {name}, nivel {level}',
} as const;
