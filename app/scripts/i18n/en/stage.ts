/**
 * The English spoken description of a stage; it needs {world}, {name} and {level}.
 */
export const stage = {
  'stage.aria': 'World {world}: {name}, level {level}',
} as const;
