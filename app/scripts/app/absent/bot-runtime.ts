import type { BotHostDeps } from '../runtime-platform';

/** Hosts bot opponents, each a complete game of its own. */
export interface BotRuntimeHost {
  /** This instance is a bot itself. */
  readonly runnerMode: boolean;
  createRunner: null;
}

/** Stands in for the host of bot opponents until there are matches: it only tells a bot's game from a player's. */
export const createBotRuntimeHost = ({ window, parent, location }: BotHostDeps<unknown>): BotRuntimeHost => ({
  runnerMode:
    new URLSearchParams(location.search).get('versusBotRunner') === '1' &&
    (parent as unknown) !== (window as unknown),
  createRunner: null,
});

/** Nobody but the player looks for a good landing. */
export const createDemoBoardEvaluation = (_: object) => ({
  matchPlan: (_row: number, _col: number, _type: number, _rotation?: number): unknown => null,
  neighborScore: (_row: number, _col: number, _type: number, _rotation?: number) => 0,
});

/** The tour that administrators film. */
export const createTrailerShowcase = (_: object) => ({
  prepare: async () => {},
  play: async () => {},
  cancel() {},
  openLobby: () => false,
});
