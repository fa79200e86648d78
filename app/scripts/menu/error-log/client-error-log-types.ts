import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export interface ClientErrorLogDeps
  extends Pick<RuntimeEnvironment, 'document' | 'window' | 'requestFrame' | 'startTimeout'> {
  /** The backend's origin. */
  editorApi: string;
  fetchErrors: AuthenticatedBackendClient['request'];
  /** Fails when the text could not be copied. */
  copyText(text: string): Promise<void>;
  stopAttractor(): void;
  resetAttractor(): void;
  isAdminActive(): boolean;
  isRealAdmin(): boolean;
  isMainMenuActive(): boolean;
  language(): string;
}

/** Shows the administrators, on the main menu, what has gone wrong in players' games. */
export interface ClientErrorLogController {
  mount(): void;
  /** For the time that the menu is away. */
  release(): void;
  sync(): void;
  /** For good. */
  dispose(): void;
}

/** What the backend tells of an error. Anything may be missing. */
export interface ClientErrorReport {
  /** Without one, the report can't be deleted. */
  id?: string;
  message?: string;
  /** When the game saw the error, and when the backend got to know it. */
  occurredAt?: string | number;
  receivedAt?: string | number;
  userId?: string;
  world?: string | number;
  level?: string | number;
  playSeconds?: number;
  score?: number;
  stack?: string;
}
