/** Where the game's services live. Set at build time; the defaults serve a machine that runs them itself. */
export const API_ORIGIN: string = import.meta.env.QUORRAVEL_API_ORIGIN || 'http://localhost:8766';

/** The address under which players open the game in a browser. */
export const WEB_ORIGIN: string = import.meta.env.QUORRAVEL_WEB_ORIGIN || 'https://quorravel.example';

/** Answers with the country of whoever asks, as {country}. Nobody is asked while it is empty. */
export const COUNTRY_LOOKUP_URL: string = import.meta.env.QUORRAVEL_COUNTRY_LOOKUP_URL || '';
