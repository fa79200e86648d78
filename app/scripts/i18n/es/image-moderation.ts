/**
 * Words the outcome of image checks in Spanish. `date` is put in as given, so it must arrive
 * already formatted, and the three months until a warning expires are fixed in the sentence rather
 * than filled in.
 */
export const imageModeration = {
  'imageModeration.rejectedTitle': 'Imagen no aceptada',
  'imageModeration.blockedTitle': 'Editor bloqueado temporalmente',
  'imageModeration.unavailable':
    'La revisión de imágenes no está disponible en este momento. Inténtalo de nuevo dentro de un rato.',
  'imageModeration.strikes': '{count} de {max} avisos activos',
  'imageModeration.blocked':
    'El acceso al editor de niveles está bloqueado hasta el {date}. Los avisos de seguridad caducan solos a los tres meses.',
  'imageModeration.ok': 'Entendido',
} as const;
