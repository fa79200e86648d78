import { isRecord } from '../rules/is-record';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { withinTime } from '../runtime/time-limit';
import { boardOf } from './board-order';
import type { RankingCursorController } from './hall-of-fame/hall-of-fame-types';
import { MOST_ROWS } from './highscore-store';
import { isNetworkFailure } from './network-failure';
import { PERSONAL_SCORE_MODES } from './personal-bests';
import type { SendRecord } from './record-sender';
import type {
  HighscorePayload,
  HighscorePrompt,
  HighscoreStore,
  HighscoreSubmission,
  SubmittedRecordSession,
} from './record-types';

export interface HighscoreSubmissionDeps
  extends Pick<RuntimeEnvironment, 'fetch' | 'startTimeout' | 'cancelTimeout'>,
    Pick<HighscoreStore, 'readHighscoresCache' | 'queuePendingHighscore' | 'invalidateHighscoresCache'> {
  navigator: Pick<Navigator, 'onLine'>;
  hsApi: string;
  prompt: HighscorePrompt;
  isVersusMode(): boolean;
  isAdminModeActive(): boolean;
  /** An administrator's powers have touched the run. */
  isRunRecordInvalid?(): boolean;
  isOnlineFeatureAvailable(): boolean;
  setNetworkAvailable(isAvailable: boolean): void;
  /** Empty for a guest. */
  getUserSub(): string;
  sendRecord: SendRecord;
  rememberSubmittedHighscore: SubmittedRecordSession['remember'];
  refreshRankingCursor: RankingCursorController['refresh'];
  /** Closes the prompt and goes on to the next screen. */
  closePrompt(reason: 'skipped' | 'submitted'): void;
}

/** Nobody scores more without cheating. */
export const MAX_SUBMITTABLE_SCORE = 999_999_999;

/** The game is over, and the player has nothing to press until the server has answered. */
const CHECK_LIMIT_MS = 5000;

/** Decides whether a game has earned a place on its board, and sends the record that the player signs. */
export function createHighscoreSubmission(deps: HighscoreSubmissionDeps): HighscoreSubmission {
  const { prompt, navigator } = deps;
  /** For the score whose place is being looked up. */
  let checkAgain: (() => void) | null = null;

  const isInvalidRun = () => deps.isAdminModeActive() || (deps.isRunRecordInvalid?.() ?? false);

  function noteFailure(error: unknown): void {
    if (isNetworkFailure(error, navigator)) deps.setNetworkAvailable(false);
  }

  const preview = (score: number, gameData: HighscorePayload): boolean =>
    prompt.show(score, { ...gameData, adminPreview: true });

  /** The place among the records as they were last seen; null for none. Equal ones that are older stay ahead. */
  function offlineRank(worldId: string, score: number): number | null {
    const rows = (deps.readHighscoresCache(worldId) ?? []).filter(({ pendingSync }) => !pendingSync);
    if (rows.length >= MOST_ROWS && score <= (Number(rows.at(-1)?.score) || 0)) return null;
    return 1 + rows.filter((row) => (Number(row.score) || 0) >= score).length;
  }

  /** Asks for a name if the score has a place. */
  async function check(
    gameScore: number,
    gameData: HighscorePayload,
    isWanted: () => boolean,
    signal?: AbortSignal | null,
  ): Promise<boolean> {
    if (!isWanted() || deps.isVersusMode()) return false;
    const score = Math.trunc(Number(gameScore)) || 0;
    if (isInvalidRun()) return Number.isFinite(score) && preview(score, gameData);
    if (score > MAX_SUBMITTABLE_SCORE) console.warn('Ignoring suspicious highscore value', score);
    if (score <= 0 || score > MAX_SUBMITTABLE_SCORE) return false;

    const worldId = boardOf(gameData);
    if (deps.isOnlineFeatureAvailable()) {
      try {
        const address = `${deps.hsApi}/highscores/check?score=${score}&worldId=${encodeURIComponent(worldId)}`;
        const answer: unknown = await withinTime(deps, CHECK_LIMIT_MS, async (limit) => {
          const given = signal ? AbortSignal.any([signal, limit]) : limit;
          return (await deps.fetch(address, { credentials: 'omit', signal: given })).json();
        });
        if (!isWanted()) return false;
        if (isInvalidRun()) return preview(score, gameData);
        if (!isRecord(answer) || !answer.qualifies) return false;
        // A new record comes after the equal ones that are on the board.
        return prompt.show(score, gameData, Number(answer.rank) + (Number(answer.equal) || 0));
      } catch (error) {
        if (!isWanted()) return false;
        if (isInvalidRun()) return preview(score, gameData);
        noteFailure(error);
      }
    }
    const rank = offlineRank(worldId, score);
    return rank !== null && isWanted() && prompt.show(score, gameData, rank);
  }

  const submission: HighscoreSubmission = {
    async check(score, gameData, { signal, isCurrent = () => true } = {}) {
      const again = () => void submission.check(score, gameData);
      checkAgain = again;
      const isWanted = () => checkAgain === again && !signal?.aborted && isCurrent();
      try {
        return await check(score, gameData, isWanted, signal);
      } finally {
        if (checkAgain === again) checkAgain = null;
      }
    },

    putAside() {
      const again = checkAgain;
      checkAgain = null;
      return prompt.putAside() ?? again;
    },

    async submit(name) {
      const { gameData } = prompt;
      const score = Number(gameData?.score ?? Number.NaN);
      if (
        !gameData ||
        gameData.adminPreview ||
        deps.isVersusMode() ||
        isInvalidRun() ||
        !(score <= MAX_SUBMITTABLE_SCORE)
      ) {
        deps.closePrompt('skipped');
        return;
      }
      const session = prompt.sessionId;
      // The player may have skipped the prompt, and even reached the next one.
      const close = (reason: 'skipped' | 'submitted') => {
        if (prompt.sessionId === session) deps.closePrompt(reason);
      };
      prompt.setSubmitting(true);
      const record = { ...gameData, name };
      const owner = deps.getUserSub();
      const queue = () => {
        if (!isInvalidRun()) deps.queuePendingHighscore(record, { owner });
      };

      if (!deps.isOnlineFeatureAvailable()) {
        queue();
        close('submitted');
        return;
      }
      try {
        const response = await deps.sendRecord(record, owner, () => !isInvalidRun());
        const answer: unknown = response?.ok ? await response.json() : null;
        // Only a refusal with a 200 is meant for good.
        if (!response?.ok) queue();
        else if (isRecord(answer) && answer.ok === true) {
          const worldId = boardOf(record);
          deps.rememberSubmittedHighscore(isRecord(answer.record) ? answer.record : null, record);
          deps.invalidateHighscoresCache(worldId);
          if (PERSONAL_SCORE_MODES.some((mode) => mode === worldId)) {
            void deps.refreshRankingCursor({ force: true });
          }
        }
      } catch (error) {
        queue();
        noteFailure(error);
      }
      close('submitted');
    },
  };
  return submission;
}
