/*
 * Ties the session of a level attempt to the sync of user progress, each of which needs the other.
 * The attempts pass what was achieved to the sync, and the sync asks the attempts which level is
 * meant and whether it counts. Callers get one frozen object with methods of both.
 */
import {
  createLevelAttemptSession,
  type LevelAttemptSession,
  type LevelAttemptSessionDeps,
} from './level-attempt-session';
import {
  createUserProgressSync,
  type UserProgressSync,
  type UserProgressSyncDeps,
} from './user-progress-sync';

export type CampaignProgressRuntimeDeps = Omit<LevelAttemptSessionDeps, 'recordProgress'> &
  Omit<UserProgressSyncDeps, 'isLegalProgressSession' | 'progressInfo'>;

export interface CampaignProgressRuntime
  extends Pick<
    LevelAttemptSession,
    'campaignGlobalLevelForEditor' | 'currentLevelKey' | 'currentUserProgressInfo' | 'reportLevelFinished'
  > {
  /** Whether the game may change the player's campaign progress. The boss encounter never does. */
  isLegalCampaignProgressSession(): boolean;
  recordUserProgress: UserProgressSync['record'];
  mergeConfirmedProgress: UserProgressSync['mergeConfirmed'];
}

export function createCampaignProgressRuntime(deps: CampaignProgressRuntimeDeps): CampaignProgressRuntime {
  const attempts = createLevelAttemptSession({
    ...deps,
    // The sync is created further down, so this must stay a function that looks it up when called.
    // Recording while the attempts are still being created would throw.
    recordProgress: (event, options) => sync.record(event, options),
  });
  // The flags are read at every call. Both the sync and the callers get this stricter check, not
  // the attempts' own, which is asked only outside inferno.
  const isLegalCampaignProgressSession = () =>
    !deps.flags().inferno && attempts.isLegalCampaignProgressSession();
  const sync = createUserProgressSync({
    ...deps,
    isLegalProgressSession: isLegalCampaignProgressSession,
    progressInfo: attempts.currentUserProgressInfo,
  });

  return Object.freeze({
    campaignGlobalLevelForEditor: attempts.campaignGlobalLevelForEditor,
    currentLevelKey: attempts.currentLevelKey,
    currentUserProgressInfo: attempts.currentUserProgressInfo,
    reportLevelFinished: attempts.reportLevelFinished,
    isLegalCampaignProgressSession,
    recordUserProgress: sync.record,
    mergeConfirmedProgress: sync.mergeConfirmed,
  });
}
