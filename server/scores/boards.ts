import { randomUUID } from 'node:crypto';
import type { Selectable } from 'kysely';
import type { Database, Db } from '../database/database';
import type { ScoreTable } from '../database/tables/scores';

export const FIXED_BOARDS = ['campaign', 'survival', 'coop', 'classic'];
export const CAMPAIGN_BOARD_PREFIX = 'community-campaign:';
/** The rows that a board shows. Those below stay: a thousand forged scores must not delete the true ones. */
export const BOARD_SIZE = 1000;

export interface NewScore {
  worldId: string;
  /** Empty for a guest. */
  userSub: string;
  score: number;
  name: string;
  world: number | string;
  level: number;
  cause: string | null;
  causeLabel?: string;
  durationSeconds: number;
  coopPlayers?: { userSub: string }[];
  createdAt: number;
}

export interface ScoreRow extends NewScore {
  scoreId: string;
}

export function toScoreRow(row: Selectable<ScoreTable>): ScoreRow {
  const { scoreId, worldId, userSub, score, durationSeconds, createdAt } = row;
  return Object.assign(JSON.parse(row.details), {
    scoreId,
    worldId,
    userSub,
    score,
    durationSeconds,
    createdAt,
  });
}

export const bestRows = (db: Db, worldId: string, limit = BOARD_SIZE) =>
  db
    .selectFrom('score')
    .where('worldId', '=', worldId)
    .orderBy('score', 'desc')
    .orderBy('tieBreak', 'desc')
    .orderBy('createdAt')
    .orderBy('scoreId')
    .limit(limit);

export const readBoard = async (db: Db, worldId: string, limit: number): Promise<ScoreRow[]> =>
  (await bestRows(db, worldId, limit).selectAll().execute()).map(toScoreRow);

/** Equal scores are counted apart: the client also asks after its own row was filed, which is one of them. */
export async function rankOf(db: Db, worldId: string, score: number) {
  const { higher, equal, total, lowest } = await db
    .selectFrom(bestRows(db, worldId).select('score').as('best'))
    .select(({ fn }) => [
      fn.countAll<number>().filterWhere('score', '>', score).as('higher'),
      fn.countAll<number>().filterWhere('score', '=', score).as('equal'),
      fn.countAll<number>().as('total'),
      fn.min<number>('score').as('lowest'),
    ])
    .executeTakeFirstOrThrow();
  return { rank: higher + 1, equal, qualifies: total < BOARD_SIZE || score > lowest };
}

export async function fileScore(tx: Db, record: NewScore, fingerprint = '', scoreId: string = randomUUID()) {
  const { worldId, userSub, score, durationSeconds, createdAt, ...details } = record;
  const row = {
    scoreId,
    worldId,
    userSub,
    score,
    durationSeconds,
    createdAt,
    tieBreak: worldId === 'survival' ? durationSeconds : 0,
    details: JSON.stringify(details),
    fingerprint,
  };
  await tx.insertInto('score').values(row).execute();
  return toScoreRow(row);
}

/** Whether the player leads one of the four fixed boards, alone or as a co-op partner. */
export async function holdsFirstPlace(db: Db, sub: string): Promise<boolean> {
  for (const board of FIXED_BOARDS) {
    const [first] = await readBoard(db, board, 1);
    if (first && [first, ...(first.coopPlayers ?? [])].some(({ userSub }) => userSub === sub)) return true;
  }
  return false;
}

/** Deletes the scores, votes and plays of a world or of a campaign's board. */
export async function forgetContent(tx: Db, contentId: string): Promise<void> {
  await tx.deleteFrom('score').where('worldId', '=', contentId).execute();
  await tx.deleteFrom('content_play').where('contentId', '=', contentId).execute();
}

const selectPublicWorld = (db: Db, worldId: string) =>
  db
    .selectFrom('world')
    .select('updatedAt')
    .where('worldId', '=', worldId)
    .where('isPublic', '=', 1)
    .where('approved', '=', 1);

const selectCampaign = (db: Db, campaignId: string) =>
  db.selectFrom('campaign').select('updatedAt').where('campaignId', '=', campaignId);

export const isPublicWorld = async (db: Db, worldId: string): Promise<boolean> =>
  (await selectPublicWorld(db, worldId).executeTakeFirst()) !== undefined;

export const isPublicCampaign = async (db: Db, campaignId: string): Promise<boolean> =>
  (await selectCampaign(db, campaignId).executeTakeFirst()) !== undefined;

/** Whether there is something to play behind this id. */
export async function isOpenBoard(db: Db, worldId: string): Promise<boolean> {
  if (FIXED_BOARDS.includes(worldId)) return true;
  return worldId.startsWith(CAMPAIGN_BOARD_PREFIX)
    ? isPublicCampaign(db, worldId.slice(CAMPAIGN_BOARD_PREFIX.length))
    : isPublicWorld(db, worldId);
}

/** The same, and it stays so until the transaction ends: nothing is filed behind the back of a withdrawal. */
export async function holdOpenBoard(database: Database, tx: Db, worldId: string): Promise<boolean> {
  if (FIXED_BOARDS.includes(worldId)) return true;
  const content = worldId.startsWith(CAMPAIGN_BOARD_PREFIX)
    ? database.forUpdate(selectCampaign(tx, worldId.slice(CAMPAIGN_BOARD_PREFIX.length)))
    : database.forUpdate(selectPublicWorld(tx, worldId));
  return (await content.executeTakeFirst()) !== undefined;
}
