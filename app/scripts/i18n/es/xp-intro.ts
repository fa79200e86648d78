/**
 * Explains XP in Spanish and names the matches that earn it. As with the missions, `simple`,
 * `double` and `triple` stand for two, three and four blocks, not one, two and three.
 */
export const xpIntro = {
  'xpIntro.kicker': 'AYUDA',
  'xpIntro.title': 'Gana XP y consigue mejoras',
  'xpIntro.body':
    'La XP es la experiencia que ganas al enlazar bloques iguales. Llena la barra para elegir una carta de mejora.',
  'xpIntro.advice': 'Los enlaces de 3 o de 4+ bloques dan más XP. ¡Y las calaveras valen aún más!',
  'xpIntro.simple': 'Pareja',
  'xpIntro.double': 'Trío',
  'xpIntro.triple': 'Cuarteto',
  'xpIntro.skulls': 'Cuarteto de calaveras',
} as const;
