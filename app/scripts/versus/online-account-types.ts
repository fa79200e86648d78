import type { AuthenticatedBackendClient } from '../auth/authenticated-backend-client';
import type { VersusLobby } from './lobby/lobby-types';

export type OnlineAccountState =
  'signed-out' | 'checking' | 'authenticated' | 'rejected' | 'unavailable' | 'steam-unavailable';

/** A bot's lobby has only some of these. */
export type OnlineAccountLobby = Partial<
  Pick<
    VersusLobby,
    'syncSession' | 'preparing' | 'completePreparation' | 'setPreparationFailureReason' | 'close'
  >
>;

export interface VersusOnlineAuthSessionDeps {
  getUser(): { sub: string } | null;
  /** Differs after each new credential. */
  getRevision(): number;
  isOnlineAvailable(): boolean;
  updateModeButton(): void;
  /** The lobby, once there is one. */
  getLobby(): OnlineAccountLobby | null | undefined;
  fetch: AuthenticatedBackendClient['request'];
  endpoint: string;
}

/** Whether the backend lets the player play against others. */
export interface VersusOnlineAuthSession {
  readonly state: OnlineAccountState;
  /** Accepted, and the backend is within reach. */
  authenticated(): boolean;
  /** The key names the account that was accepted. */
  setState(state: OnlineAccountState, key?: string): void;
  /** The backend has refused the player. */
  invalidate(): void;
  /** Asks the backend, unless it has accepted this player already. Never rejects. */
  validate(options?: { force?: boolean }): Promise<boolean>;
}
