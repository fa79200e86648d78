/*
 * Puts the direct account's player into the identity, the direct access state and the remembered
 * identity together, or withdraws the player from all three; it keeps no state of its own.
 */
import type { AuthIdentityState } from './auth-identity-state';
import type { DirectAccount } from './desktop-bridge';
import type { DirectAccessState } from './direct-access-state';
import type { RememberedIdentity } from './remembered-identity';

export interface DirectAccountSessionDeps {
  identity: AuthIdentityState;
  directAccess: DirectAccessState;
  remembered: RememberedIdentity;
  loadCachedUserState(): unknown;
}

/** Joins the direct distribution's own account to the identity. */
export interface DirectAccountSession {
  /** False for an account without a player: then nothing changes. */
  accept(account: DirectAccount | null | undefined): boolean;
  reject(): void;
}

export function createDirectAccountSession({
  identity,
  directAccess,
  remembered,
  loadCachedUserState,
}: DirectAccountSessionDeps): DirectAccountSession {
  return {
    accept(account) {
      if (!account?.authenticated || !account.user?.sub) return false;
      const googleUser = { ...account.user };
      // The token becomes null so that one from an earlier Google sign-in doesn't stay beside this
      // player.
      Object.assign(identity, { googleUser, googleToken: null });
      directAccess.setAuthenticated(true);
      identity.bumpRevision();
      remembered.write(googleUser);
      // Runs last, when the identity already holds the new player and the raised revision.
      loadCachedUserState();
      return true;
    },
    reject() {
      identity.googleUser = null;
      directAccess.unauthorized();
      remembered.forgetUser();
    },
  };
}
