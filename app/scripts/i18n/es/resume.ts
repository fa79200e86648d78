/**
 * Words the choice between a saved game and a new one in Spanish. Campaign and survival each have
 * a title in capitals and a plain name, and a save that can't be read has its own message,
 * offering just a new start.
 */
export const resume = {
  'resume.campaignTitle': 'JUGAR CAMPAÑA',
  'resume.survivalTitle': 'JUGAR SUPERVIVENCIA',
  'resume.campaignName': 'Campaña',
  'resume.survivalName': 'Supervivencia',
  'resume.savedGame': 'Partida guardada',
  'resume.question': 'Tienes una partida a medias. ¿Quieres seguir donde la dejaste o empezar una nueva?',
  'resume.unreadable':
    'Ya no se puede leer tu partida guardada. La hemos apartado y puedes empezar una nueva.',
  'resume.new': 'Nueva',
  'resume.continue': 'Continuar',
  'resume.preview': 'Vista previa de la partida guardada',
  'resume.points': 'puntos',
  'resume.close': 'Volver',
} as const;
