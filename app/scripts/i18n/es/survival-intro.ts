/**
 * Introduces survival mode in Spanish: levels rise with progress, bringing more block types,
 * faster falls and new events.
 */
export const survivalIntro = {
  'survivalIntro.title': 'MODO SUPERVIVENCIA',
  'survivalIntro.body':
    'Aguanta y ve a por la puntuación más alta. A medida que avances subirás de nivel: aparecerán más tipos de bloques, las piezas caerán más rápido y nuevos eventos pondrán a prueba tu estrategia. ¡Buena suerte!',
} as const;
