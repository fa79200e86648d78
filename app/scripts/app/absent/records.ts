import type {
  GameplayRecordRuntime,
  HighscorePrompt,
  HighscoreStore,
  HighscoreSubmission,
  PostGameRankingTransition,
  RankingDuration,
  WorldScoresModal,
} from '../../rankings/record-types';
import { createCommunityPlayTime } from './community-ratings';

/** Stands in for records and rankings until they are built: every board is empty, and no game enters one. */

const noClock: RankingDuration = {
  elapsedSeconds: 0,
  reset() {},
  restore() {},
  accumulate() {},
  currentSeconds: () => 1,
  rankingSeconds: () => 0,
  formatMinutes: () => '',
  formatSurvival: () => '',
};

const emptyBoards: HighscoreStore = {
  queuePendingHighscore: (payload) => ({ ...payload }),
  syncPendingHighscores: async () => 0,
  readHighscoresCache: () => null,
  readHighscoresCacheMeta: () => null,
  isHighscoresCacheFresh: () => false,
  invalidateHighscoresCache() {},
  writeHighscoresCache() {},
  fetchHighscoresTop: async () => [],
  loadPublicProfileMap: async () => new Map(),
  refreshHighscoresInBackground: async () => null,
};

/** The flows after a game ask it whether they may go on, so it has to tell one game from the next. */
function createTransition(): PostGameRankingTransition {
  let generation = 0;
  return {
    signal: null,
    begin: () => ++generation,
    cancel() {
      generation++;
    },
    isCurrent: (token) => token === generation,
    setAfterClose() {},
    closePrompt: () => false,
  };
}

export const createGameplayRecordRuntime = (deps: object): GameplayRecordRuntime => ({
  transition: createTransition(),
  submittedRecord: { remember() {}, matches: () => false },
  duration: noClock,
  cadence: noClock,
  store: emptyBoards,
  communityTime: createCommunityPlayTime(deps),
});

export const createHighscorePromptController = (_: object): HighscorePrompt => ({
  gameData: null,
  sessionId: 0,
  show: () => false,
  close() {},
  release() {},
});

export const createHighscoreSubmission = (_: object): HighscoreSubmission => ({
  check: async () => false,
  async submit() {},
});

export const createWorldScoresModal = (_: object): WorldScoresModal => ({ open() {}, close() {} });
