/** Loaded once a player is signed in: the lobby, the host of bots, and what a match needs of the community. */
import {
  communityContentImage,
  communityContentName,
  createCommunityContentSummary,
} from '../../../../community/match-content';
import {
  type CommunityMatchContentLoader,
  createCommunityMatchContentLoader,
} from '../../../../community/match-content-loader';
import { type BotHostTransport, createBotHostTransport } from '../../../../versus/bots/host/host-transport';
import { createVersusInvitationAudioUnlock } from '../../../../versus/challenges/invitation-audio-unlock';
import type { VersusLobby } from '../../../../versus/lobby/lobby-types';
import { createVersusLobby } from '../../../../versus/lobby/versus-lobby';
import type {
  BotHostBridge,
  GameLobbyBridge,
} from '../../../../versus/match/lobby-runtime/lobby-runtime-types';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';

export interface OnlineLobby {
  lobby: VersusLobby;
  botTransport: BotHostTransport;
  invitationAudioUnlock: { release(): void };
}

/**
 * Takes only `api` and no lobby bridge, so it can be built independently of `createOnlineLobby`.
 */
export const createMatchContentLoader = (api: VersusSessionAssemblyPorts): CommunityMatchContentLoader =>
  createCommunityMatchContentLoader({
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    fetch: (url, options) => api._editorFetch(url, options),
    apiUrl: api.EDITOR_API,
    // The loader has a bare name, while the helper expects content, hence the small wrapper
    // object. The language is read at each call, so a later change of language takes effect.
    localizedText: (name) => communityContentName({ name }, api._languagePreferences.language),
  });

/**
 * `hostBridge` may be undefined. Spreading undefined adds no properties, so the transport then
 * gets just the environment and the runner factory.
 */
export function createOnlineLobby(
  api: VersusSessionAssemblyPorts,
  bridge: GameLobbyBridge,
  hostBridge: BotHostBridge | undefined,
): OnlineLobby {
  const { document } = api;
  const { language } = bridge;
  // The three content functions stand after the spread and so replace members of the same name in
  // `bridge`. They call `language()` when text is needed instead of keeping the language of the
  // moment the lobby was built.
  const lobby = createVersusLobby({
    ...bridge,
    contentSummary: (content) => createCommunityContentSummary(document, content, language()),
    contentName: (content) => communityContentName(content, language()),
    contentImage: (content) => communityContentImage(content),
  });
  return {
    lobby,
    botTransport: createBotHostTransport({
      ...hostBridge,
      environment: api,
      createRunner: api._botRuntimeHost.createRunner,
    }),
    invitationAudioUnlock: createVersusInvitationAudioUnlock({
      notice: document.getElementById('versus-challenge-notice'),
      // Passed as a function, so the audio context is looked up when the unlock asks for it.
      getAudioCtx: () => api.getAudioCtx(),
    }),
  };
}
