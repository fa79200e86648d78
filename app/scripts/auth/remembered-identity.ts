import type { PlayerRecord } from './identity-types';

const USER_KEY = 'qv_user';
const TOKEN_KEY = 'qv_token';

export interface RememberedIdentityDeps {
  persistentStore: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;
  /** Where earlier releases kept the token. */
  windowStore: Pick<Storage, 'getItem' | 'removeItem'>;
}

/** The player whom this machine remembers from one start to the next. */
export interface RememberedIdentity {
  /** As stored; a store that can't be read remembers nobody. */
  read(): { user: string | null; token: string | null };
  /** False when the store refuses: then the player is signed in until the page closes. */
  write(user: PlayerRecord, token?: string | null): boolean;
  forgetUser(): void;
  forgetToken(): void;
}

function attempt(action: () => void): boolean {
  try {
    action();
    return true;
  } catch {
    return false;
  }
}

export function createRememberedIdentity({
  persistentStore,
  windowStore,
}: RememberedIdentityDeps): RememberedIdentity {
  return {
    read() {
      try {
        const user = persistentStore.getItem(USER_KEY);
        return { user, token: persistentStore.getItem(TOKEN_KEY) || windowStore.getItem(TOKEN_KEY) };
      } catch {
        return { user: null, token: null };
      }
    },
    write: (user, token) =>
      attempt(() => {
        persistentStore.setItem(USER_KEY, JSON.stringify(user));
        if (token) persistentStore.setItem(TOKEN_KEY, token);
        windowStore.removeItem(TOKEN_KEY);
      }),
    forgetUser: () => void attempt(() => persistentStore.removeItem(USER_KEY)),
    forgetToken() {
      attempt(() => persistentStore.removeItem(TOKEN_KEY));
      attempt(() => windowStore.removeItem(TOKEN_KEY));
    },
  };
}
