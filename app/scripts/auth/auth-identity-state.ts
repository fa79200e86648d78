import type { PlayerRecord, SteamPlayer } from './identity-types';

/** The one live identity of a runtime instance. Sign-in, restore and sign-out write its fields; all others read. */
export interface AuthIdentityState {
  /** The player on every road; despite its name also a Steam player or one of the direct distribution. */
  googleUser: PlayerRecord | null;
  /** Null for players who don't sign in with Google's own token. */
  googleToken: string | null;
  steamUser: SteamPlayer | null;
  /** Whose game it is if somebody has signed in since without a sign-out; empty while nobody has. */
  formerSub: string;
  /** Differs after each new credential. A sign-out leaves it. */
  revision: number;
  bumpRevision(): void;
  release(): void;
}

export function createAuthIdentityState(): AuthIdentityState {
  const nobody = { googleUser: null, googleToken: null, steamUser: null, formerSub: '', revision: 0 };
  const identity: AuthIdentityState = {
    ...nobody,
    bumpRevision() {
      identity.revision += 1;
    },
    release() {
      Object.assign(identity, nobody);
    },
  };
  return identity;
}
