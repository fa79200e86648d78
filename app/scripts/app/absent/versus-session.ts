import { createVersusInterruptedFieldRegistry } from '../../game/outcome/solo-save/interrupted-game-fields';
import type { VersusSessionAssembly, VersusSessionAssemblyPorts } from '../ports/versus-session';

const nothing = (): void => {};

/**
 * Stands in for online matches until they are built: there is no lobby, and no game is interrupted. The list of a
 * game's fields is real, since every saved game is made of them.
 */
export const createVersusSessionAssembly = (api: VersusSessionAssemblyPorts): VersusSessionAssembly => ({
  _interruptedGameFields: createVersusInterruptedFieldRegistry(api),
  _challengePauseSession: {
    sync: nothing,
    clearPausedGame: nothing,
    isRoomActive: () => false,
    release: nothing,
  },
  _syncChallengePause: nothing,
  _versusBotTransport: null,
  _versusInterruptedGameSession: { snapshot: null, starting: false, release: nothing },
  _versusInvitationAudioUnlock: { release: nothing },
  _versusWorldLaunch: { releasePrepared: nothing },
});
