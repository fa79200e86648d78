/**
 * English texts for signing in and out. The button and the dialog title read the same but have
 * separate keys, so either can change alone.
 */
export const auth = {
  'auth.loginComplete': 'Login complete. You can return to the game.',
  'auth.signIn': 'Sign in',
  'auth.signOut': 'Sign out',
  'auth.googleDesktop': 'Continue with Google',
  'auth.modalTitle': 'Sign in',
  'auth.modalSubtitle': 'Sign in with your Google account to save levels and access online features.',
  'auth.directError': 'Sign-in could not be completed. Check your connection and try again.',
  'auth.cancel': 'Cancel',
} as const;
