import { type GoogleTokenPayload, parseJwt } from './google-token';
import type { PlayerRecord, SteamPlayer } from './identity-types';

const GOOGLE_ISSUERS = ['accounts.google.com', 'https://accounts.google.com'];

export interface CredentialRulesDeps {
  googleUser(): PlayerRecord | null;
  googleToken(): string | null;
  steamUser(): SteamPlayer | null;
  isDirectDistribution(): boolean;
  isDirectAuthenticated(): boolean;
  isDesktopApp(): boolean;
  googleClientId: string;
}

/**
 * Whether what is held right now may be used. No rule looks at a token's age: the backend refuses an old one,
 * and a remembered player of the web stays signed in until the sign-out.
 */
export interface CredentialRules {
  normalizeEmail(value: unknown): string;
  googleTokenPayload(): GoogleTokenPayload | null;
  isSteamSessionActive(): boolean;
  /** The held Google token belongs to the held player. */
  googleCredentialMatchesRememberedIdentity(): boolean;
  /** Somebody is signed in, on any road. */
  isGoogleSessionValid(): boolean;
  /** The stricter test for administrators: a remembered player alone isn't enough. */
  isAdminCredentialValid(): boolean;
}

const trimmed = (value: unknown): string => String(value ?? '').trim();
const normalizeEmail = (value: unknown): string => trimmed(value).toLowerCase();

export function createCredentialRules(deps: CredentialRulesDeps): CredentialRules {
  const isSteamSessionActive = () => Boolean(deps.steamUser());

  function googleTokenPayload(): GoogleTokenPayload | null {
    const token = deps.googleToken();
    if (!token) return null;
    try {
      return parseJwt(token);
    } catch {
      return null;
    }
  }

  function googleCredentialMatchesRememberedIdentity(): boolean {
    const user = deps.googleUser();
    const payload = user && googleTokenPayload();
    if (!payload) return false;
    const audience = trimmed(payload.aud);
    if (audience && audience !== deps.googleClientId) return false;
    const issuer = trimmed(payload.iss);
    if (issuer && !GOOGLE_ISSUERS.includes(issuer)) return false;
    const email = normalizeEmail(user.email);
    if (!email || email !== normalizeEmail(payload.email)) return false;
    const [held, sent] = [trimmed(user.sub), trimmed(payload.sub)];
    return !held || !sent || held === sent;
  }

  function isGoogleSessionValid(): boolean {
    if (isSteamSessionActive()) return true;
    const hasPlayer = Boolean(deps.googleUser()?.sub);
    if (deps.isDirectDistribution()) return hasPlayer && deps.isDirectAuthenticated();
    return deps.isDesktopApp() ? googleCredentialMatchesRememberedIdentity() : hasPlayer;
  }

  return {
    normalizeEmail,
    googleTokenPayload,
    isSteamSessionActive,
    googleCredentialMatchesRememberedIdentity,
    isGoogleSessionValid,
    isAdminCredentialValid: () =>
      isSteamSessionActive() || deps.isDirectDistribution()
        ? isGoogleSessionValid()
        : googleCredentialMatchesRememberedIdentity(),
  };
}
