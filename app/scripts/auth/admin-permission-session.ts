import type { CredentialRules } from './credential-rules';
import type { PlayerRecord, SteamPlayer } from './identity-types';

export interface AdminPermissionSessionDeps
  extends Pick<CredentialRules, 'normalizeEmail' | 'isSteamSessionActive' | 'isAdminCredentialValid'> {
  googleUser(): PlayerRecord | null;
  steamUser(): SteamPlayer | null;
  /** The administrator's account; in lower case. Empty when there is none. */
  adminEmail: string;
  adminSteamId: string;
}

/** Who may use the administrators' tools, and whether they are switched on. */
export interface AdminPermissionSession {
  /** The mode is off. Signing out leaves it as it is. */
  disabled: boolean;
  toggle(): void;
  /** Whoever plays. */
  isModeActive(): boolean;
  isRealAdmin(): boolean;
  /** A real administrator with the mode on. */
  isAdmin(): boolean;
  /** Decides only what is shown: the backend checks for itself. */
  isLocalModerator(): boolean;
}

export function createAdminPermissionSession(deps: AdminPermissionSessionDeps): AdminPermissionSession {
  let disabled = true;

  // Without a configured account nobody is it, least of all a player without an address.
  const hasAdminEmail = () =>
    deps.adminEmail !== '' && deps.normalizeEmail(deps.googleUser()?.email) === deps.adminEmail;
  const hasAdminSteamId = () =>
    deps.adminSteamId !== '' &&
    deps.isSteamSessionActive() &&
    String(deps.steamUser()?.steamId) === deps.adminSteamId;
  const isLocalModerator = () => hasAdminSteamId() || hasAdminEmail();

  const isModeActive = () => !disabled;
  const isRealAdmin = () => Boolean(deps.googleUser()) && deps.isAdminCredentialValid() && isLocalModerator();

  return {
    get disabled() {
      return disabled;
    },
    set disabled(value) {
      disabled = Boolean(value);
    },
    toggle() {
      disabled = !disabled;
    },
    isModeActive,
    isRealAdmin,
    isAdmin: () => isModeActive() && isRealAdmin(),
    isLocalModerator,
  };
}
