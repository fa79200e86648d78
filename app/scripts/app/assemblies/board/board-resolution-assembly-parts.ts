import type { MatchResolutionAssembly, MatchResolutionAssemblyPorts } from '../../ports/match-resolution';

/** What the match resolution answers itself, before anything that brings the board to rest is built. */
export type MatchOperations = Pick<
  MatchResolutionAssembly,
  | '_applyTreasureChestScore'
  | '_markBoardGravityMotion'
  | 'applyScoreGain'
  | 'boardGravitySettledReady'
  | 'gridPiecesSettled'
  | 'processMatchWave'
  | 'scoreGainAmount'
>;

export type BoardResolutionPorts = MatchResolutionAssemblyPorts & MatchOperations;

/** Brings the board back to rest after a landing, and ends the game when the board says so. */
export type BoardResolutionAssembly = Omit<MatchResolutionAssembly, keyof MatchOperations>;

export type EndFlowPorts = BoardResolutionPorts &
  Pick<MatchResolutionAssembly, '_clearEarthquakeResolutionState'>;

/** Everything that a finished game leads to: deaths, result cards, records, ratings. */
export type EndFlowRuntimeComposition = Pick<
  MatchResolutionAssembly,
  | 'HS_API'
  | '_accumulateHighscoreRunDuration'
  | '_beginInfernoVictory'
  | '_communityPlayTime'
  | '_communityRating'
  | '_continueCoopRankingFlow'
  | '_currentHighscoreDurationSeconds'
  | '_fetchCommunityRatingEligibility'
  | '_fetchHighscoresTop'
  | '_formatRankingDuration'
  | '_formatSurvivalRankingDuration'
  | '_gameOver'
  | '_goOnToRecord'
  | '_hasPlayedCommunityWorld'
  | '_highscorePrompt'
  | '_infernoVictoryFlow'
  | '_isHighscoresCacheFresh'
  | '_isLastSubmittedHighscore'
  | '_loadPublicProfileMap'
  | '_postGameRankingTransition'
  | '_prepareAutomaticCommunityRating'
  | '_putRecordAside'
  | '_rankingDuration'
  | '_rankingDurationSeconds'
  | '_readHighscoresCache'
  | '_readHighscoresCacheMeta'
  | '_resetHighscoreRunDuration'
  | '_resultOverlays'
  | '_savePendingRating'
  | '_skullDeathSequence'
  | '_syncPendingHighscores'
  | '_wayBackToResult'
  | 'checkAndShowHighscore'
  | 'closeHsModal'
  | 'closeWorldScoresModal'
  | 'hideGameoverImg'
  | 'hideOverlay'
  | 'openRatingModal'
  | 'playSkullDeathSound'
  | 'refreshHighscoresInBackground'
  | 'showOverlay'
  | 'submitClassicRecord'
  | 'triggerGameOver'
  | 'triggerSkullGameOver'
  | 'triggerTimeOver'
  | 'updateSkullDeathAnim'
>;
