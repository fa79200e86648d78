import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { isRecord, readJsonRecord, writeJsonFile } from '../helpers';
import type { StringEncryption } from '../shell/string-encryption';

const CALL_MS = 10_000;
const RENEW_AHEAD_MS = 60_000;

type User = Record<string, unknown>;

/** What the page may know. The refresh token never leaves this process. */
export interface PublicAccount {
  authenticated: boolean;
  user: User | null;
}

export interface DirectAccountDeps {
  /** Whether this is the direct distribution. */
  enabled: boolean;
  apiOrigin: string;
  profileFolder: string;
  /** Null where the system has none: the account then lasts as long as the process. */
  loadEncryption(): Promise<StringEncryption | null>;
}

/** The backend's own account, which the direct distribution has in place of Steam's. */
export interface DirectAccount {
  exchangeDirectGoogleCredential(credential: unknown): Promise<PublicAccount>;
  /** The stored account, also while the backend can't be reached. */
  restore(): Promise<PublicAccount>;
  /** Both answer an empty text when there is no token to be had. */
  getDirectAccessToken(): Promise<string>;
  refreshAccessToken(): Promise<string>;
  signOutDirectSession(): Promise<true>;
}

const SIGNED_OUT = { accessToken: '', accessExpiresAt: 0, refreshToken: '', user: null as User | null };

export function createDirectAccount(deps: DirectAccountDeps): DirectAccount {
  const { enabled } = deps;
  const file = join(deps.profileFolder, 'direct-session.json');
  /** Replaced as a whole, so that a call that took long can tell whether it still speaks for the account. */
  let session = SIGNED_OUT;
  let signOuts = 0;
  let refreshing: Promise<void> | null = null;
  let encryption: Promise<StringEncryption | null> | undefined;
  const systemEncryption = () => (encryption ??= deps.loadEncryption());

  const publicDirectSession = (): PublicAccount => ({
    authenticated: Boolean(session.refreshToken && session.user),
    user: structuredClone(session.user),
  });

  async function directApiJson(
    path: string,
    { authorization, body }: { authorization?: string; body?: object },
  ) {
    const response = await fetch(deps.apiOrigin + path, {
      method: 'POST',
      headers: {
        accept: 'application/json',
        ...(authorization && { authorization }),
        ...(body && { 'content-type': 'application/json' }),
      },
      body: body && JSON.stringify(body),
      redirect: 'error',
      signal: AbortSignal.timeout(CALL_MS),
    });
    const parsed: unknown = await response.json().catch(() => null);
    const answer = isRecord(parsed) ? parsed : {};
    if (response.ok) return answer;
    const { status } = response;
    throw Object.assign(new Error(String(answer.code || answer.error || `HTTP_${status}`)), { status });
  }

  async function loadPersistedDirectSession(): Promise<void> {
    const cipher = enabled && (await systemEncryption());
    if (!cipher || session.refreshToken) return;
    try {
      const stored = readJsonRecord(file);
      const refreshToken = cipher.decrypt(Buffer.from(String(stored.refreshToken), 'base64'));
      session = { ...SIGNED_OUT, refreshToken, user: isRecord(stored.user) ? stored.user : null };
    } catch {
      // No file, or one that isn't ours to read: no account.
    }
  }

  async function acceptDirectSessionPayload({
    accessToken,
    refreshToken,
    expiresIn,
    user,
  }: Record<string, unknown>) {
    if (!accessToken || !refreshToken || !isRecord(user) || !user.sub)
      throw new Error('INVALID_DIRECT_SESSION');
    session = {
      accessToken: String(accessToken),
      accessExpiresAt: Date.now() + Math.max(0, Number(expiresIn) || 0) * 1000,
      refreshToken: String(refreshToken),
      user,
    };
    const cipher = await systemEncryption();
    if (!cipher || !session.refreshToken) return;
    const sealed = cipher.encrypt(session.refreshToken).toString('base64');
    writeJsonFile(file, { version: 1, refreshToken: sealed, user: session.user });
  }

  function clearDirectSession(): void {
    session = SIGNED_OUT;
    try {
      rmSync(file, { force: true });
    } catch {
      // Its token is revoked, or about to be.
    }
  }

  async function revoke(refreshToken: unknown): Promise<void> {
    if (refreshToken) await directApiJson('/auth/revoke', { body: { refreshToken } }).catch(() => {});
  }

  async function performDirectSessionRefresh(): Promise<void> {
    await loadPersistedDirectSession();
    const asked = session;
    if (!asked.refreshToken) return;
    try {
      const answer = await directApiJson('/auth/refresh', { body: { refreshToken: asked.refreshToken } });
      // The player has signed out meanwhile, or in as somebody else.
      if (session !== asked) return void revoke(answer.refreshToken);
      await acceptDirectSessionPayload(answer);
    } catch (error) {
      if (session === asked && isRecord(error) && error.status === 401) clearDirectSession();
      throw error;
    }
  }

  /** Answers whether it went well. Callers that come meanwhile share the outcome. */
  function refreshDirectSession(): Promise<boolean> {
    refreshing ??= performDirectSessionRefresh().finally(() => {
      refreshing = null;
    });
    return refreshing.then(
      () => true,
      () => false,
    );
  }

  return {
    async exchangeDirectGoogleCredential(credential) {
      if (!enabled) throw new Error('DIRECT_AUTH_DISABLED');
      const signOutsBefore = signOuts;
      const answer = await directApiJson('/auth/session', { authorization: `Bearer ${credential}` });
      if (signOuts === signOutsBefore) await acceptDirectSessionPayload(answer);
      else await revoke(answer.refreshToken);
      return publicDirectSession();
    },

    async restore() {
      await refreshDirectSession();
      return publicDirectSession();
    },

    async getDirectAccessToken() {
      if (session.accessExpiresAt - Date.now() > RENEW_AHEAD_MS) return session.accessToken;
      const renewed = await refreshDirectSession();
      return renewed || session.accessExpiresAt > Date.now() ? session.accessToken : '';
    },

    refreshAccessToken: async () => ((await refreshDirectSession()) ? session.accessToken : ''),

    async signOutDirectSession() {
      signOuts++;
      await loadPersistedDirectSession();
      const { refreshToken } = session;
      clearDirectSession();
      await revoke(refreshToken);
      return true;
    },
  };
}
