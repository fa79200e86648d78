export const APP_NAME = 'Quorravel';
/** The scheme of deep links. */
export const APP_SCHEME = 'quorravel';
/** Chromium takes no scheme of ours, so the game stands under a name that can never be on the network. */
export const APP_ORIGIN = 'https://app.quorravel.invalid';
export const APP_URL = `${APP_ORIGIN}/`;

export type Environment = Readonly<Record<string, string | undefined>>;

/** Where the game's services live. The page must be built with the same two origins. */
export function readServiceSettings(environment: Environment) {
  const origin = (address: string) => new URL(address).origin;
  return {
    apiOrigin: origin(environment.QUORRAVEL_API_ORIGIN || 'http://localhost:8766'),
    webOrigin: origin(environment.QUORRAVEL_WEB_ORIGIN || 'http://localhost:8767'),
    updateFeed: environment.QUORRAVEL_UPDATE_FEED || '',
    /** The publisher's public Ed25519 key, as PEM. */
    updateKey: environment.QUORRAVEL_UPDATE_KEY || '',
  };
}
