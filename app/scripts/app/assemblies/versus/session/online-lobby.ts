/** Loaded once a player is signed in: the lobby, and what a match needs of the community. */
import {
  communityContentImage,
  communityContentName,
  createCommunityContentSummary,
} from '../../../../community/match-content';
import {
  type CommunityMatchContentLoader,
  createCommunityMatchContentLoader,
} from '../../../../community/match-content-loader';
import { createVersusInvitationAudioUnlock } from '../../../../versus/challenges/invitation-audio-unlock';
import type { VersusLobby } from '../../../../versus/lobby/lobby-types';
import { createVersusLobby } from '../../../../versus/lobby/versus-lobby';
import type { GameLobbyBridge } from '../../../../versus/match/lobby-runtime/lobby-runtime-types';
import type { VersusSessionAssemblyPorts } from '../../../ports/versus-session';

export interface OnlineLobby {
  lobby: VersusLobby;
  content: CommunityMatchContentLoader;
  invitationAudioUnlock: { release(): void };
}

export function createOnlineLobby(api: VersusSessionAssemblyPorts, bridge: GameLobbyBridge): OnlineLobby {
  const { document } = api;
  const { language } = bridge;
  const lobby = createVersusLobby({
    ...bridge,
    contentSummary: (content) => createCommunityContentSummary(document, content, language()),
    contentName: (content) => communityContentName(content, language()),
    contentImage: (content) => communityContentImage(content),
  });
  return {
    lobby,
    content: createCommunityMatchContentLoader({
      fetch: (url, options) => api._editorFetch(url, options),
      apiUrl: api.EDITOR_API,
      localizedText: (name) => communityContentName({ name }, language()),
    }),
    invitationAudioUnlock: createVersusInvitationAudioUnlock({
      notice: document.getElementById('versus-challenge-notice'),
      getAudioCtx: () => api.getAudioCtx(),
    }),
  };
}
