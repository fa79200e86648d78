/** Where the game's services live. Set at build time; the defaults serve a machine that runs them itself. */
export const API_ORIGIN: string = import.meta.env.QUORRAVEL_API_ORIGIN || 'http://localhost:8766';

/** The address under which players open the game in a browser. */
export const WEB_ORIGIN: string = import.meta.env.QUORRAVEL_WEB_ORIGIN || 'http://localhost:8767';

/** Answers with the country of whoever asks, as {country}. Nobody is asked while it is empty. */
export const COUNTRY_LOOKUP_URL: string = import.meta.env.QUORRAVEL_COUNTRY_LOOKUP_URL || '';

/** Lets the boards of a match find a direct way, as "stun:host:port". Without it they meet only within one network. */
export const STUN_URL: string = import.meta.env.QUORRAVEL_STUN_URL || '';
