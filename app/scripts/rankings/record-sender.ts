import type { AuthenticatedBackendClient } from '../auth/authenticated-backend-client';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { HighscorePayload } from './record-types';

export interface RecordSenderDeps extends Pick<RuntimeEnvironment, 'fetch'> {
  /** Where the boards are. */
  hsApi: string;
  /** Empty for a guest. */
  getUserSub(): string;
  buildCurrentAuthHeader: AuthenticatedBackendClient['authHeader'];
  backendRequest: AuthenticatedBackendClient['request'];
}

/**
 * Sends a record in its owner's name, or as a guest's when nobody owns it. Null when it has to wait for the owner's
 * next sign-in: the server files what comes without a credential as a guest's for good.
 */
export type SendRecord = (
  payload: HighscorePayload,
  owner: string,
  isWanted?: () => boolean,
) => Promise<Response | null>;

const UNAUTHORIZED = 401;

export function createRecordSender(deps: RecordSenderDeps): SendRecord {
  const address = `${deps.hsApi}/highscores`;

  async function authorizationOf(owner: string): Promise<{ Authorization?: string }> {
    if (deps.getUserSub() !== owner) return {};
    return deps.buildCurrentAuthHeader({ interactive: false }).catch(() => ({}));
  }

  return async (payload, owner, isWanted = () => true) => {
    const record = { method: 'POST', body: JSON.stringify(payload) };
    const headers = { 'content-type': 'application/json' };
    if (!owner) return deps.fetch(address, { ...record, headers });

    const authorization = await authorizationOf(owner);
    const isOwners = () => deps.getUserSub() === owner;
    if (!authorization.Authorization || !isOwners()) return null;
    const response = await deps.backendRequest(address, {
      ...record,
      // Also given here, in case the credential runs out at this very moment.
      headers: { ...headers, ...authorization },
      authInteractive: false,
      sendWhile: () => isOwners() && isWanted(),
    });
    return response.status === UNAUTHORIZED ? null : response;
  };
}
