/*
 * Translates the game's ports into what the quick message runtime asks for. The page, the clock
 * and the timers are taken once, while the state of the match and the controls are read through
 * closures at the moment of use. Texts to choose from come from the player's stored messages, and
 * a chosen one leaves by its index through the published lobby.
 */
import { activeChallenge, publishedLobby } from '../../../runtime/lobby-window';
import { openPartnerPlace } from '../../../versus/rival/people/partner-place';
import {
  createVersusQuickMessageRuntime,
  type VersusQuickMessageRuntime,
} from '../../../versus/rival/people/quick-message-runtime';
import type { VersusInteractionAssemblyPorts } from '../../ports/versus-interaction';

/** Joins the wheel of quick messages to the controls, and to the lobby that sends them. A bot's lobby has none. */
export function wireQuickMessages(api: VersusInteractionAssemblyPorts): VersusQuickMessageRuntime {
  // These five must be on `api` before the call. The rest, such as the partner's piece, may be
  // added later.
  const { window, document, performance, startTimeout, cancelTimeout } = api;
  return createVersusQuickMessageRuntime({
    window,
    document,
    performance,
    startTimeout,
    cancelTimeout,
    // Made anew at each call, so mode, language and challenge are those of that moment.
    // `heldInput` stays a function, and so is current even if the snapshot is kept for a while.
    liveState: () => ({
      mode: api._runMode,
      language: api._languagePreferences.language,
      userId: api._identity.googleUser?.sub,
      challenge: activeChallenge(window),
      messages: publishedLobby(window)?.quickMessages?.(),
      heldInput: () => api._heldGameplayInput,
    }),
    // Whatever isn't co-op reads the 'versus' list.
    readMessages: () => api._readMultiplayerQuickMessages(api._runMode.coop ? 'coop' : 'versus'),
    // Without a lobby, or with one that has no sender, the call does nothing.
    sendMessage: (index) => publishedLobby(window)?.sendQuickMessage?.(index),
    playConfirm: () => api.playMenuConfirmSound(),
    openPartnerPlace: () =>
      openPartnerPlace({
        document,
        requestFrame: api.requestFrame,
        cancelFrame: api.cancelFrame,
        // Gives undefined while the partner has no piece.
        partnerPiece: () => api._coopPeerPieceSession.piece?.obj.position,
        stagePointFromWorld: api.stagePointFromWorld,
      }),

    hasBlockingOverlay: () => api._hasBlockingOverlayOpen(),
    stopHeldMove: () => api._stopHeldMove(),
    stopFastDropHold: () => api._stopFastDropHold(),
    horizontalDirection: (sign) => api._versusHorizontalInputDirection(sign),
    setPortalSlideDirection: (direction) => api._setPortalSlideDirFromInput(direction),
    startHeldMove: (direction) => api._startHeldMove(direction),
    startFastDrop: () => api.startFastDrop(),
    consumeKey: (event) => api._consumeGameplayKey(event),
    markKeyboard: () => api._markKeyboardGameplayInput(),
    markGamepad: () => api._markGamepadGameplayInput(),
    gamepadButtonPressed: (pad, index) => api._gamepadButtonPressed(pad, index),
    getGamepadDeadZone: () => api.GAMEPAD_DEAD_ZONE,
  });
}
