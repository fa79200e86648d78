/*
 * Keeps a list of subs in a stored setting and declines, on a timer for each of them, the
 * invitations that reach them. The seed writes the list, and a service that starts later reads it
 * once.
 */
import type { Db } from '../database/database';
import { readStoredSetting, writeStoredSetting } from '../database/stored-settings';
import type { Challenges } from '../matches/challenges';
import type { Services } from '../services';

const SETTING = 'demoFriends';
const LOOK_MS = 500;
const DECLINE_AFTER_MS = 5000;

export const appointDemoFriends = (tx: Db, subs: string[]) =>
  writeStoredSetting(tx, SETTING, JSON.stringify(subs));

/** In a seeded database two friends answer every invitation with a no, so that one window is enough to try it. */
export async function playDemoFriends({ db, clock, every }: Services, challenges: Challenges): Promise<void> {
  // Without the setting the list is empty and no timer starts.
  const subs: string[] = JSON.parse((await readStoredSetting(db, SETTING)) ?? '[]');
  for (const sub of subs) {
    every(LOOK_MS, async () => {
      for (const { id, state, createdAt, participants } of (await challenges.inbox(sub)).incoming) {
        // An invitation already answered is no longer pending, so it is not declined again.
        const isInvited =
          state === 'waiting' && participants.some((guest) => guest.id === sub && guest.status === 'pending');
        if (isInvited && clock() >= createdAt + DECLINE_AFTER_MS)
          await challenges.act(sub, id, { action: 'decline' });
      }
    });
  }
}
