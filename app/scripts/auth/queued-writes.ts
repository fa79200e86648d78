import { isRecord } from '../rules/is-record';
import { type ProfileRecord, type QueuedWrite, withQueuedProgress } from '../rules/profile-progress';

export const AUTH_WRITE_QUEUE_KEY = 'qv_auth_write_queue_v1';

/** A write that waits until it can be sent. The stored form: keep the fields and their order. */
export interface QueuedAuthWrite extends QueuedWrite {
  id: string;
  /** Failed resends so far. */
  tries: number;
  url: string;
  method: string;
  body: object;
}

/** The waiting writes of everyone who plays on this machine, oldest first. */
export function readAuthWriteQueue(storage: Pick<Storage, 'getItem'>): QueuedAuthWrite[] {
  try {
    const queue: unknown = JSON.parse(storage.getItem(AUTH_WRITE_QUEUE_KEY) || '[]');
    return Array.isArray(queue) ? (queue.filter(isRecord) as unknown[] as QueuedAuthWrite[]) : [];
  } catch {
    return [];
  }
}

const WON = ['userProgress', 'userCollectible', 'contentPlayed', 'contentVote'];

/** Whether the write tells of something that the player has played for: it waits for its owner, signed out or not. */
export const outlivesSignOut = ({ queueType }: Pick<QueuedWrite, 'queueType'>): boolean =>
  WON.includes(queueType);

type OwnedWrite = Pick<QueuedWrite, 'userSub' | 'queueType' | 'body'>;

const waiting = (queue: readonly OwnedWrite[], sub: string, type: string): OwnedWrite[] =>
  queue.filter(({ userSub, queueType }) => userSub === sub && queueType === type);

/** The cards that the backend has confirmed, with those whose writes still wait. */
export function withQueuedCards(
  confirmed: readonly string[],
  queue: readonly OwnedWrite[],
  sub: string,
): readonly string[] {
  const cards = waiting(queue, sub, 'userCollectible').flatMap(
    ({ body }) => (body as { cardId?: string } | null)?.cardId ?? [],
  );
  return cards.length ? [...new Set([...confirmed, ...cards])] : confirmed;
}

/** The settings that a player has changed and the backend doesn't know yet; null for none. */
export function waitingSettings(queue: readonly OwnedWrite[], sub: string): Record<string, unknown> | null {
  const body: unknown = waiting(queue, sub, 'userSettings').at(-1)?.body;
  if (!isRecord(body) || !isRecord(body.settings)) return null;
  const { settings, changed } = body;
  // An older write sends all of them.
  if (!Array.isArray(changed)) return settings;
  return Object.fromEntries(Object.entries(settings).filter(([name]) => changed.includes(name)));
}

/**
 * A profile from the backend with what the player did while it couldn't be told. Without that, the first
 * start with a network would take back what was played without one.
 */
export function withQueuedWrites<Profile extends ProfileRecord>(
  received: Profile,
  queue: readonly QueuedWrite[],
  sub: string,
): Profile {
  const profile: ProfileRecord = { ...received };
  const settings = waitingSettings(queue, sub);
  if (settings) profile.settings = { ...(received.settings as object), ...settings };
  if (waiting(queue, sub, 'userProgress').length) {
    profile.progress = withQueuedProgress(received.progress ?? {}, queue, sub);
  }
  if (waiting(queue, sub, 'userCollectible').length) {
    profile.ownedCards = withQueuedCards(received.ownedCards ?? [], queue, sub);
  }
  return profile as Profile;
}
