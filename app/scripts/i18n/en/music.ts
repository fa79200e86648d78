/**
 * English names of the music choices. Random and Silence stand among the themes, and the key can
 * differ from the name: ice reads "Frozen".
 */
export const music = {
  'music.random': 'Random',
  'music.silence': 'Silence',
  'music.forest': 'Forest',
  'music.desert': 'Desert',
  'music.ocean': 'Ocean',
  'music.ice': 'Frozen',
  'music.volcano': 'Volcano',
  'music.ruins': 'Ruins',
  'music.machine': 'Machine',
  'music.cosmic': 'Cosmic',
  'music.hero': 'Heroic Anime',
} as const;
