import type { CreateQuorravelRuntime } from '../../../app/page-runtime';
import type { BotHostDeps } from '../../../app/runtime-platform';
import { mountGameplayView } from '../../../game/stage/gameplay-stage-view';
import { type BotRunner, createCanonicalMemoryBotRunner } from './memory-runner';

/** `emit` gets the bot's packets. Null where no bot can be made. */
export type CreateBotRunner = (botId: string, emit: (packet: unknown) => void) => BotRunner | null;

/** Hosts bot opponents, each a complete game of its own. */
export interface BotRuntimeHost {
  /** This instance is a bot itself, and hosts none. */
  readonly runnerMode: boolean;
  createRunner: CreateBotRunner;
}

const RUNNER_PARAMETER = 'versusBotRunner';

export function createBotRuntimeHost({
  window,
  parent,
  location,
  document,
  hostWindow,
  createRuntime,
}: BotHostDeps<CreateQuorravelRuntime>): BotRuntimeHost {
  const runnerMode = new URLSearchParams(location.search).get(RUNNER_PARAMETER) === '1' && parent !== window;
  if (runnerMode) {
    for (const element of [document.documentElement, document.body])
      element.classList.add('versus-bot-runner');
    mountGameplayView(document);
  }
  // Now, before the player's own game has changed the page.
  const markup = runnerMode ? '' : document.documentElement.outerHTML;

  return {
    runnerMode,
    createRunner(botId, emit) {
      if (!markup) return null;
      const address = new URL(`?${RUNNER_PARAMETER}=1`, location.href);
      return createCanonicalMemoryBotRunner({ botId, emit, hostWindow, markup, address, createRuntime });
    },
  };
}
