import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { PlayerRecord, SteamPlayer } from './identity-types';

export interface DirectAccount {
  authenticated: boolean;
  user: PlayerRecord | null;
}

/** What the identity uses of the object that the desktop shell puts on the page's window. */
export interface DesktopIdentityBridge {
  isQuorravelDesktop?: boolean;
  /** Opens the sign-in page in the system's browser; false when that failed. */
  startGoogleAuth?(language: string): Promise<boolean>;
  /** The credential that came while no page listened; empty when there is none. */
  consumePendingGoogleAuthCredential?(): Promise<string>;
  /** Both return what ends the subscription. */
  onGoogleAuthCredential?(listener: (credential: string) => void): () => void;
  onGoogleAuthCancelled?(listener: () => void): () => void;
  /** The direct distribution's own account. */
  directAuth?: {
    exchangeGoogleCredential?(credential: string): Promise<DirectAccount>;
    restore?(): Promise<DirectAccount>;
    /** Both answer with an empty text when there is no token. */
    getAccessToken?(): Promise<string>;
    refreshAccessToken?(): Promise<string>;
    signOut?(): Promise<boolean>;
  };
  steam?: {
    isAvailable?(): Promise<boolean>;
    getPlayer?(): Promise<SteamPlayer | null>;
    /** The Web API ticket in hexadecimal. */
    getSteamAuthTicket?(): Promise<string | null>;
  };
}

/** Absent on the web and in bot runtimes. */
export const findDesktopBridge = (window: RuntimeWindow): DesktopIdentityBridge | undefined =>
  window.QuorravelDesktop;
