/*
 * Describes the worlds or the campaign that a room is to be played with, and tells later whether
 * they are still the same. describeContent makes the description; isContentUnchanged builds a
 * fresh one from the same selection and compares the two through stateOf. Worlds that can't be had
 * end in contentChanged, which the comparison turns into a plain no. readCampaignCourse stands
 * apart and lists the official worlds.
 */
import type {
  Challenge,
  ChallengeContent,
  ChallengeContentWorld,
  ContentSelection,
} from '../../app/scripts/rules/wire/challenge';
import { CAMPAIGN_COVER_BACKGROUND } from '../../app/scripts/rules/worlds/campaign-cover';
import type { Db } from '../database/database';
import { Refusal } from '../http/refusal';
import { OFFICIAL_OWNER } from '../worlds/official-campaign';
import { type CourseWorld, conflict } from './rules/record';

export const contentChanged = () => conflict('CHALLENGE_CHANGED', 'This content is no longer available.');

/**
 * All or nothing: one id that is missing, private, unapproved or official refuses the whole list,
 * and so does an empty list, as from a campaign without worlds. The rows come back in no fixed
 * order, so the result is built along the ids, which keeps a campaign's order.
 */
async function readPublicWorlds(db: Db, ids: string[]): Promise<ChallengeContentWorld[]> {
  if (ids.length === 0) throw contentChanged();
  const rows = await db
    .selectFrom('world')
    .select(['worldId', 'userId', 'name', 'assetPack', 'mapKey', 'mapTs', 'contentRevision', 'levelCount'])
    .where('worldId', 'in', ids)
    .where('official', '=', 0)
    .where('isPublic', '=', 1)
    .where('approved', '=', 1)
    .execute();
  return ids.map((id) => {
    const row = rows.find(({ worldId }) => worldId === id);
    if (!row) throw contentChanged();
    const { contentRevision, name, ...world } = row;
    return { ...world, name: JSON.parse(name), mapCustom: world.mapKey !== '', revision: contentRevision };
  });
}

const sizeOf = (worlds: ChallengeContentWorld[]) => ({
  worldCount: worlds.length,
  levelCount: worlds.reduce((sum, { levelCount }) => sum + levelCount, 0),
  worlds,
});

/** Clients load the content themselves, and play it only if it is still as described here. */
export async function describeContent(db: Db, { type, id }: ContentSelection): Promise<ChallengeContent> {
  if (type === 'world') {
    const worlds = await readPublicWorlds(db, [id]);
    return { type, id, name: worlds[0].name, imageKey: worlds[0].mapKey ?? '', ...sizeOf(worlds) };
  }
  const campaign = await db
    .selectFrom('campaign')
    .select(['name', 'coverKey'])
    .where('campaignId', '=', id)
    .executeTakeFirst();
  if (!campaign) throw contentChanged();
  const parts = await db
    .selectFrom('campaign_world')
    .select('worldId')
    .where('campaignId', '=', id)
    .orderBy('position')
    .execute();
  const worlds = await readPublicWorlds(
    db,
    parts.map(({ worldId }) => worldId),
  );
  const imageKey = campaign.coverKey || CAMPAIGN_COVER_BACKGROUND;
  return { type, id, name: JSON.parse(campaign.name), imageKey, ...sizeOf(worlds) };
}

/**
 * Names and pictures are left out, so renaming a world doesn't close a room. Order counts: worlds
 * 1, 2 and worlds 2, 1 give different strings.
 */
const stateOf = ({ worlds }: ChallengeContent) =>
  JSON.stringify(
    worlds.map(({ worldId, userId, revision, levelCount }) => [worldId, userId, revision, levelCount]),
  );

/** Its players would wait in vain for a world that was taken back or changed since the room was opened. */
export async function isContentUnchanged(db: Db, { content }: Pick<Challenge, 'content'>): Promise<boolean> {
  if (!content) return true;
  const present = await describeContent(db, content).catch((error: unknown) => {
    // Only a refusal means that the content is gone; a database failure is passed on and must not
    // cancel a room.
    if (error instanceof Refusal) return null;
    throw error;
  });
  return present !== null && stateOf(present) === stateOf(content);
}

export async function readCampaignCourse(db: Db): Promise<CourseWorld[]> {
  const rows = await db
    .selectFrom('world')
    .select(['worldId', 'levelCount'])
    .where('userId', '=', OFFICIAL_OWNER)
    .execute();
  // Compared as numbers, 2 comes before 10; as text it would be the other way round.
  return rows
    .map(({ worldId, levelCount }) => ({ id: Number(worldId), levelCount }))
    .sort((first, second) => first.id - second.id);
}
