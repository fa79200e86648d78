/*
 * Reads and writes campaigns, whose record is in one table and whose worlds, with their positions,
 * are in another. Texts are stored as JSON strings, which writeCampaign makes and textsOf parses.
 * The writing functions expect the caller's transaction and, for an existing campaign, a lock
 * taken with holdCampaign. setCover follows writeCampaign, since it works on the row returned
 * there.
 */
import type { Insertable, Selectable } from 'kysely';
import type { Database, Db } from '../database/database';
import type { CampaignTable } from '../database/tables/worlds';
import { deleteImages, storeImage } from './images';
import { searchTextOf, type Texts } from './texts';
import { nextStamp } from './world-rows';

export type CampaignRow = Selectable<CampaignTable>;
export type CampaignTexts = Record<'name' | 'description' | 'endingText', Texts>;

/** Far below what either database allows in one statement. */
const IDS_A_QUERY = 1000;

/**
 * Returns the query unexecuted, so that holdCampaign can add a lock to it.
 */
export const selectCampaign = (db: Db, campaignId: string) =>
  db.selectFrom('campaign').selectAll().where('campaignId', '=', campaignId);

export const holdCampaign = (database: Database, tx: Db, campaignId: string) =>
  database.forUpdate(selectCampaign(tx, campaignId)).executeTakeFirst();

export const newestCampaigns = (db: Db) =>
  db.selectFrom('campaign').selectAll().orderBy('createdAt', 'desc').orderBy('campaignId', 'desc');

/** The worlds of these campaigns, in the order in which they are played. */
export const selectRoutes = (db: Db, campaignIds: string[]) =>
  db
    .selectFrom('campaign_world')
    .innerJoin('world', 'world.worldId', 'campaign_world.worldId')
    .where('campaignId', 'in', campaignIds)
    .orderBy('position');

/** The campaigns as clients read them, without their worlds' records. */
export async function toCampaigns(db: Db, rows: CampaignRow[]) {
  // Each campaign gets its entry beforehand, so one without matching worlds still has an empty
  // list and a levelCount of 0.
  const routes = new Map(
    rows.map(({ campaignId }) => [campaignId, { worldIds: [] as string[], levelCount: 0 }]),
  );
  const ids = [...routes.keys()];
  // 2500 campaigns take three queries, of 1000, 1000 and 500 ids. An id falls into one batch only,
  // so no route is split, and without campaigns nothing is queried.
  for (let from = 0; from < ids.length; from += IDS_A_QUERY) {
    const stops = selectRoutes(db, ids.slice(from, from + IDS_A_QUERY)).select([
      'campaignId',
      'world.worldId',
      'levelCount',
    ]);
    for (const { campaignId, worldId, levelCount } of await stops.execute()) {
      // Rows are sorted by position alone, so campaigns alternate; adding each row to its own
      // entry keeps every route in playing order.
      const route = routes.get(campaignId)!;
      route.worldIds.push(worldId);
      route.levelCount += levelCount;
    }
  }
  // The parsed texts must come after the row to replace its JSON strings. An empty coverKey
  // becomes undefined, which JSON leaves out.
  return rows.map(({ searchText: _, ...row }) => ({
    ...row,
    ...textsOf(row),
    ...routes.get(row.campaignId),
    coverKey: row.coverKey || undefined,
  }));
}

export const textsOf = (row: Pick<CampaignRow, keyof CampaignTexts>): CampaignTexts => ({
  name: JSON.parse(row.name),
  description: JSON.parse(row.description),
  endingText: JSON.parse(row.endingText),
});

export interface CampaignContent
  extends CampaignTexts,
    Pick<CampaignRow, 'campaignId' | 'userId' | 'coverMode' | 'creatorName' | 'creatorCountry'> {
  worldIds: string[];
}

/** Creates or replaces a campaign; its cover stays. */
export async function writeCampaign(tx: Db, { worldIds, ...campaign }: CampaignContent, stamp: number) {
  const { campaignId, name, description, endingText, creatorName } = campaign;
  // Serves the insert and the update alike. createdAt is added only for the insert, so a replaced
  // campaign keeps its own, and coverKey is not touched.
  const columns = {
    ...campaign,
    name: JSON.stringify(name),
    description: JSON.stringify(description),
    endingText: JSON.stringify(endingText),
    searchText: searchTextOf(name, creatorName),
    updatedAt: stamp,
  } satisfies Partial<Insertable<CampaignTable>>;
  // The old route goes first, because positions start again at 0 and a shorter route must not keep
  // the old tail.
  await tx.deleteFrom('campaign_world').where('campaignId', '=', campaignId).execute();
  await tx
    .insertInto('campaign_world')
    .values(worldIds.map((worldId, position) => ({ campaignId, position, worldId })))
    .execute();
  return tx
    .insertInto('campaign')
    .values({ ...columns, createdAt: stamp })
    .onConflict((conflict) => conflict.column('campaignId').doUpdateSet(columns))
    .returningAll()
    .executeTakeFirstOrThrow();
}

/** Replaces the cover of a held campaign, or removes it. */
export async function setCover(
  tx: Db,
  campaign: CampaignRow,
  bytes: Buffer | undefined,
  now: number,
): Promise<void> {
  const { campaignId, userId: owner } = campaign;
  // writeCampaign may have stamped this row a moment ago, so the next stamp is worked out from the
  // row and not from the clock alone.
  const stamp = nextStamp(campaign, now);
  const coverKey = bytes
    ? await storeImage(tx, { kind: 'cover', contentId: campaignId, owner, stamp, bytes })
    : '';
  // The row passed in still has the previous key, so this removes the replaced picture and not the
  // one just stored.
  await deleteImages(tx, campaign.coverKey);
  await tx
    .updateTable('campaign')
    .set({ coverKey, updatedAt: stamp })
    .where('campaignId', '=', campaignId)
    .execute();
}
