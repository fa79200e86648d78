/** The game's id at Google. Nobody can sign in with Google while it is empty. */
export const GOOGLE_CLIENT_ID: string = import.meta.env.QUORRAVEL_GOOGLE_CLIENT_ID || '';

/** The script of Google's own sign-in. */
export const GOOGLE_GSI_SCRIPT_URL: string =
  import.meta.env.QUORRAVEL_GOOGLE_GSI_SCRIPT_URL || 'https://accounts.google.com/gsi/client';

/** Under this name the page holds what it knows of Google's sign-in: there is one for all games on it. */
export const GOOGLE_GSI_STATE_KEY = '__quorravelGoogleIdentityState';
