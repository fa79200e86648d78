import type { RuntimeWindow } from '../runtime/runtime-environment-types';

export type LobbyMode = 'coop' | 'versus';

/** What the menu uses of the online lobby. */
export interface MenuLobby {
  open(options: { mode: LobbyMode }): unknown;
  /** Shows the lobby while the account is being checked; false when nobody is signed in. */
  openPreparing(options: { mode: LobbyMode }): boolean;
  /** Opens the prepared lobby, or says that the account wasn't accepted. */
  completePreparation(isReady: boolean): unknown;
  close(): unknown;
}

/** The lobby publishes itself on the page. */
export const findMenuLobby = (window: RuntimeWindow): MenuLobby | undefined =>
  (window.QuorravelVersusLobby as MenuLobby | null | undefined) ?? undefined;
