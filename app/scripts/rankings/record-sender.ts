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
 * Sends a record in its owner's name: empty for a guest, undefined for whoever is signed in. Null when it has to wait
 * for the owner's next sign-in: the server files what comes without a credential as a guest's for good.
 */
export type SendRecord = (
  payload: HighscorePayload,
  owner: string | undefined,
  isWanted?: () => boolean,
) => Promise<Response | null>;

const UNAUTHORIZED = 401;

export function createRecordSender(deps: RecordSenderDeps): SendRecord {
  const address = `${deps.hsApi}/highscores`;

  return async (payload, owner, isWanted = () => true) => {
    const record = { method: 'POST', body: JSON.stringify(payload) };
    const headers = { 'content-type': 'application/json' };
    const sendAsGuest = () => deps.fetch(address, { ...record, headers });
    if (owner === '') return sendAsGuest();

    // First of all: when the game starts, the remembered player comes a moment after his queue is read.
    const { Authorization = '' } = await deps
      .buildCurrentAuthHeader({ interactive: false })
      .catch(() => ({ Authorization: '' }));
    const sender = deps.getUserSub();
    if (!sender && owner === undefined) return sendAsGuest();
    if (!Authorization || (owner ?? sender) !== sender) return null;
    const response = await deps.backendRequest(address, {
      ...record,
      // Also given here, in case the credential runs out at this very moment.
      headers: { ...headers, Authorization },
      authInteractive: false,
      sendWhile: () => deps.getUserSub() === sender && isWanted(),
    });
    return response.status === UNAUTHORIZED ? null : response;
  };
}
