/**
 * Names the music choices in Spanish: the themes, a random pick and silence.
 */
export const music = {
  'music.random': 'Aleatoria',
  'music.silence': 'Silencio',
  'music.forest': 'Bosque',
  'music.desert': 'Desierto',
  'music.ocean': 'Océano',
  'music.ice': 'Helada',
  'music.volcano': 'Volcán',
  'music.ruins': 'Ruinas',
  'music.machine': 'Máquina',
  'music.cosmic': 'Cósmica',
  'music.hero': 'Anime heroico',
} as const;
