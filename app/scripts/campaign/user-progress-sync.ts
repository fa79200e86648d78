import type { ActiveLevelConfig } from '../game/launch/types';
import { isRecord } from '../rules/is-record';
import {
  campaignLevelEntries,
  type ProfileProgress,
  type ProfileRecord,
  type ProgressEvent,
  type ProgressEventName,
  type ProgressInfo,
  type QueuedWrite,
  withProgressEvent,
  withQueuedProgress,
} from '../rules/profile-progress';

export interface AuthenticatedWriteOptions {
  method: 'POST';
  body: object;
  queueType: 'userProgress';
  interactive: false;
}

/** Sends a signed-in player's write; answers 202 with {queued: true} when it can only be sent later. */
export type AuthenticatedJsonWrite = (url: string, options: AuthenticatedWriteOptions) => Promise<Response>;

export interface UserProgressSyncDeps {
  /** Absent for a guest. */
  playerId(): string | undefined;
  profileState(): ProfileRecord | null | undefined;
  /** Whose profile is held. */
  profileOwner(): string | null | undefined;
  loadCachedProfile(): ProfileRecord | null | undefined;
  setProfile(profile: ProfileRecord, owner: string): void;
  cacheProfile(profile: ProfileRecord): void;
  /** The boss encounter doesn't pass. */
  isLegalProgressSession(): boolean;
  progressInfo(): ProgressInfo | null;
  activeLevelConfig(): ActiveLevelConfig;
  markCampaignLevelReached(globalLevel: number): void;
  write: AuthenticatedJsonWrite;
  /** The writes that wait for the network, oldest first. */
  writeQueue(): readonly QueuedWrite[];
  editorApi: string;
  /** Milliseconds since the epoch. */
  now(): number;
}

/** Keeps a signed-in player's campaign progress: at once in the profile at hand, then with the backend. */
export interface UserProgressSync {
  /** Settles when the backend has answered or can't. Never rejects. */
  record(event: ProgressEventName, options?: { completed?: boolean }): Promise<void>;
  /**
   * Takes over the progress that the backend has confirmed. Also for writes that were sent from the queue, once
   * they have left it.
   */
  mergeConfirmed(progress: unknown, playerId: string): void;
}

export function createUserProgressSync(deps: UserProgressSyncDeps): UserProgressSync {
  /** What is held may still be the profile of whoever played before. */
  function ownProfile(playerId: string): ProfileRecord {
    const held = deps.profileOwner() === playerId ? deps.profileState() : null;
    return held ?? deps.loadCachedProfile() ?? {};
  }

  function store(profile: ProfileRecord, progress: Partial<ProfileProgress>, playerId: string): void {
    const updated = { ...profile, progress };
    deps.setProfile(updated, playerId);
    deps.cacheProfile(updated);
  }

  function mergeConfirmed(confirmed: unknown, playerId: string): void {
    if (!isRecord(confirmed) || deps.playerId() !== playerId) return;
    const progress: Partial<ProfileProgress> = confirmed;
    store(ownProfile(playerId), withQueuedProgress(progress, deps.writeQueue(), playerId), playerId);

    if (!deps.isLegalProgressSession()) return;
    const { globalLevel } = deps.activeLevelConfig();
    const reached = campaignLevelEntries(progress).some(
      (entry) => Number(entry.globalLevel) === globalLevel && entry.unlockedAt,
    );
    if (reached) deps.markCampaignLevelReached(Math.max(1, globalLevel));
  }

  return {
    mergeConfirmed,

    async record(event, { completed = false } = {}) {
      const playerId = deps.playerId();
      const info = playerId && deps.isLegalProgressSession() ? deps.progressInfo() : null;
      if (!playerId || !info) return;
      const body: ProgressEvent = { ...info, event, completed: event === 'finished' && completed };
      const profile = ownProfile(playerId);
      store(profile, withProgressEvent(profile.progress, body, deps.now()), playerId);
      try {
        const response = await deps.write(`${deps.editorApi}/user/progress`, {
          method: 'POST',
          body,
          queueType: 'userProgress',
          interactive: false,
        });
        if (response.ok) mergeConfirmed((await response.json())?.progress, playerId);
      } catch {
        // The profile at hand has the event; the next one brings the backend's own count.
      }
    },
  };
}
