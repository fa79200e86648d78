import { mountGameplayView } from '../../game/stage/gameplay-stage-view';
import type { BotHostDeps } from '../runtime-platform';

/** Hosts bot opponents, each a complete game of its own. */
export interface BotRuntimeHost {
  /** This instance is a bot itself. */
  readonly runnerMode: boolean;
  createRunner: null;
}

/**
 * Stands in for the host of bot opponents until there are matches: it only tells a bot's game from a player's, and
 * gives it the stage that no menu ever mounts for it.
 */
export function createBotRuntimeHost({
  window,
  parent,
  location,
  document,
}: BotHostDeps<unknown>): BotRuntimeHost {
  const isAsked = new URLSearchParams(location.search).get('versusBotRunner') === '1';
  const runnerMode = isAsked && (parent as unknown) !== (window as unknown);
  if (runnerMode) {
    for (const element of [document.documentElement, document.body])
      element.classList.add('versus-bot-runner');
    mountGameplayView(document);
  }
  return { runnerMode, createRunner: null };
}

/** The tour that administrators film. */
export const createTrailerShowcase = (_: object) => ({
  prepare: async () => {},
  play: async () => {},
  cancel() {},
  openLobby: () => false,
});
