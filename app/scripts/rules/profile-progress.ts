/** What is known of the level that a progress event is about. */
export interface ProgressInfo {
  type: 'campaign';
  /** "campaign:w" and the world's number. */
  worldKey: string;
  /** "campaign:g" and the global level. */
  levelKey: string;
  worldId: string;
  worldNumber: number;
  globalLevel: number;
  levelNumber: number;
  worldName: string;
  levelName: string;
  mode: string | null;
}

export type ProgressEventName = 'started' | 'finished';

export interface ProgressEvent extends ProgressInfo {
  event: ProgressEventName;
  completed: boolean;
}

/** Times are milliseconds since the epoch. The backend may add fields. */
export interface WorldProgressEntry extends Partial<Pick<ProgressInfo, (typeof WORLD_FIELDS)[number]>> {
  type?: string;
  unlockedAt?: number;
  lastSeenAt?: number;
}

export interface LevelProgressEntry extends Partial<Pick<ProgressInfo, (typeof LEVEL_FIELDS)[number]>> {
  type?: string;
  unlockedAt?: number;
  lastPlayedAt?: number;
  completedAt?: number;
  timesPlayed?: number;
  timesCompleted?: number;
}

export interface ProfileProgress {
  worlds: Record<string, WorldProgressEntry>;
  levels: Record<string, LevelProgressEntry>;
}

/** A signed-in player's profile, as far as the campaign reads and writes it. */
export interface ProfileRecord {
  progress?: Partial<ProfileProgress> | null;
  ownedCards?: readonly string[];
  [field: string]: unknown;
}

export interface CampaignProgressSummary {
  maxCompletedGlobalLevel: number;
  /** The highest level reached, at least 1. */
  maxUnlockedGlobalLevel: number;
}

const WORLD_FIELDS = ['worldId', 'worldNumber', 'worldName', 'mode'] as const;
const LEVEL_FIELDS = [...WORLD_FIELDS, 'globalLevel', 'levelNumber', 'levelName'] as const;

/** The info's own fields of an entry, without those that say nothing. */
function known(event: ProgressInfo, fields: readonly (keyof ProgressInfo)[]): Partial<ProgressInfo> {
  const filled = fields.filter(
    (field) => event[field] !== undefined && event[field] !== null && event[field] !== '',
  );
  return Object.fromEntries(filled.map((field) => [field, event[field]]));
}

/** The progress with one more event in it, as the backend will count it. */
export function withProgressEvent(
  progress: Partial<ProfileProgress> | null | undefined,
  event: ProgressEvent,
  at: number,
): ProfileProgress {
  const { type, worldKey, levelKey } = event;
  const world = progress?.worlds?.[worldKey];
  const level = progress?.levels?.[levelKey];
  const isStart = event.event === 'started';
  const isCompletion = !isStart && event.completed;
  return {
    ...progress,
    worlds: {
      ...progress?.worlds,
      [worldKey]: {
        ...world,
        ...known(event, WORLD_FIELDS),
        type,
        unlockedAt: world?.unlockedAt || at,
        lastSeenAt: at,
      },
    },
    levels: {
      ...progress?.levels,
      [levelKey]: {
        ...level,
        ...known(event, LEVEL_FIELDS),
        type,
        unlockedAt: level?.unlockedAt || at,
        lastPlayedAt: at,
        timesPlayed: (level?.timesPlayed ?? 0) + (isStart ? 1 : 0),
        timesCompleted: (level?.timesCompleted ?? 0) + (isCompletion ? 1 : 0),
        ...(isCompletion && { completedAt: at }),
      },
    },
  };
}

/** A write of a signed-in player that the backend hasn't had yet. */
export interface QueuedWrite {
  userSub: string;
  queueType: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  body: unknown;
}

/** What the backend has confirmed, with the player's events that still wait in the write queue laid over it. */
export function withQueuedProgress(
  confirmed: Partial<ProfileProgress>,
  queue: readonly QueuedWrite[],
  playerId: string,
): Partial<ProfileProgress> {
  return queue
    .filter(({ userSub, queueType }) => userSub === playerId && queueType === 'userProgress')
    .reduce<Partial<ProfileProgress>>(
      (progress, { body, createdAt }) => withProgressEvent(progress, body as ProgressEvent, createdAt),
      confirmed,
    );
}

/** The levels that count for the campaign: practice never does. */
export function campaignLevelEntries(
  progress: Partial<ProfileProgress> | null | undefined,
): LevelProgressEntry[] {
  return Object.values(progress?.levels ?? {}).filter(
    (entry) => entry?.type === 'campaign' && !String(entry.mode ?? '').startsWith('practice'),
  );
}

export function summarizeProfileProgress(
  progress: Partial<ProfileProgress> | null | undefined,
): CampaignProgressSummary {
  const summary = { maxCompletedGlobalLevel: 0, maxUnlockedGlobalLevel: 1 };
  for (const entry of campaignLevelEntries(progress)) {
    const level = Number(entry.globalLevel) || 0;
    if (entry.unlockedAt) summary.maxUnlockedGlobalLevel = Math.max(summary.maxUnlockedGlobalLevel, level);
    if (Number(entry.timesCompleted) > 0) {
      summary.maxCompletedGlobalLevel = Math.max(summary.maxCompletedGlobalLevel, level);
    }
  }
  return summary;
}
