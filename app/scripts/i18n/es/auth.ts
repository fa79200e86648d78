/**
 * Spanish texts for signing in and out, under the same keys as the English ones. A key added or
 * renamed there needs the same change here.
 */
export const auth = {
  'auth.loginComplete': 'Sesión iniciada. Ya puedes volver al juego.',
  'auth.signIn': 'Iniciar sesión',
  'auth.signOut': 'Cerrar sesión',
  'auth.googleDesktop': 'Continuar con Google',
  'auth.modalTitle': 'Iniciar sesión',
  'auth.modalSubtitle': 'Inicia sesión con tu cuenta de Google para guardar tus niveles y jugar en línea.',
  'auth.directError': 'No se ha podido iniciar sesión. Comprueba tu conexión e inténtalo de nuevo.',
  'auth.cancel': 'Cancelar',
} as const;
