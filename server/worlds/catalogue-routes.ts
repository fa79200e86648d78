import type { FastifyInstance } from 'fastify';
import { type RawBuilder, sql } from 'kysely';
import { z } from 'zod';
import type { LevelEntry } from '../../app/scripts/campaign/campaign-data-types';
import { searchTerms } from '../../app/scripts/rules/search-text';
import { untouchedSpecials } from '../../app/scripts/rules/special-spawn-odds';
import { UNTOUCHED_LEVEL } from '../../app/scripts/rules/worlds/world-limits';
import { avatarOf } from '../accounts/accounts';
import { decodeCursor, pageOf } from '../http/cursor';
import { contentId, identifier, text } from '../http/fields';
import { JSON_TYPE, keepAnswer } from '../http/kept-answer';
import { notFound, parse } from '../http/refusal';
import type { Services } from '../services';
import {
  type CampaignRow,
  newestCampaigns,
  selectCampaign,
  selectRoutes,
  toCampaigns,
} from './campaign-rows';
import { approvedWorlds, toWorld, toWorldSummary, WORLD_HEAD, type WorldRow } from './world-rows';

const PAGE_SIZE = 25;
const MAX_PROFILES = 100;

const idList = (most: number) =>
  z
    .string()
    .transform((ids) => ids.split(',').filter(Boolean))
    .pipe(z.array(identifier(300)).min(1).max(most))
    .optional();

const listQuery = z.object({
  limit: z.coerce.number().int().min(1).optional(),
  q: text(128),
  cursor: z.string().optional(),
  ids: idList(PAGE_SIZE),
});
const worldsQuery = listQuery.extend({ worldId: contentId.optional(), profileIds: idList(MAX_PROFILES) });
const campaignsQuery = listQuery.extend({ campaignId: contentId.optional() });

type ListQuery = z.output<typeof listQuery>;

const sizeOf = ({ limit = PAGE_SIZE, ids }: ListQuery) => ids?.length ?? Math.min(limit, PAGE_SIZE);

/** The rows that a list asks for. Terms hold only letters and digits, and so nothing that `like` would read. */
function wanted({ q, cursor, ids }: ListQuery, timeColumn: string, idColumn: string): RawBuilder<boolean> {
  const [time, id] = [sql.ref(timeColumn), sql.ref(idColumn)];
  if (ids) return sql`${id} in (${sql.join(ids)})`;
  const after = cursor ? decodeCursor(cursor) : undefined;
  const conditions = [
    sql`1 = 1`,
    ...(after ? [sql`(${time}, ${id}) < (${after.time}, ${after.id})`] : []),
    ...searchTerms(q).map((term) => sql`"searchText" like ${`%${term}%`}`),
  ];
  return sql`${sql.join(conditions, sql` and `)}`;
}

const unavailable = () => notFound('CONTENT_UNAVAILABLE');

/** Without its own settings, a level would be played by those of its place, not by those its designer saw. */
function toPlayedWorld(row: WorldRow) {
  const world = toWorld(row);
  const levels: LevelEntry[] = world.levels;
  return {
    ...world,
    levels: levels.map((level) => ({ ...UNTOUCHED_LEVEL, ...level, ...untouchedSpecials(level) })),
  };
}

/** What everybody may see of the community's worlds and campaigns, newest first. */
export function registerCatalogueRoutes(api: FastifyInstance, { db }: Services): void {
  const newestWorlds = approvedWorlds(db).orderBy('approvedAt', 'desc').orderBy('worldId', 'desc');

  async function readProfiles(subs: string[]) {
    const accounts = await db
      .selectFrom('account')
      .select(['sub', 'provider', 'avatarJpeg', 'picture'])
      .where('sub', 'in', subs)
      .execute();
    return Object.fromEntries(
      accounts.map((account) => [account.sub, { avatar: avatarOf(account), provider: account.provider }]),
    );
  }

  const answerAllWorlds = keepAnswer(
    () =>
      approvedWorlds(db)
        .select(({ fn }) => [fn.countAll().as('count'), fn.sum('updatedAt').as('updatedAt')])
        .executeTakeFirstOrThrow(),
    async () => ({
      ok: true,
      worlds: (await newestWorlds.select(WORLD_HEAD).execute()).map(toWorldSummary),
    }),
  );

  async function listWorlds(query: ListQuery) {
    const size = sizeOf(query);
    const found = await newestWorlds
      .select(WORLD_HEAD)
      .where(wanted(query, 'approvedAt', 'worldId'))
      .limit(size + 1)
      .execute();
    const { rows, nextCursor } = pageOf(found, size, (row) => ({ time: row.approvedAt, id: row.worldId }));
    return { ok: true, worlds: rows.map(toWorldSummary), nextCursor };
  }

  async function listCampaigns(query: ListQuery) {
    const size = sizeOf(query);
    const found = await newestCampaigns(db)
      .where(wanted(query, 'createdAt', 'campaignId'))
      .limit(size + 1)
      .execute();
    const { rows, nextCursor } = pageOf(found, size, (row) => ({ time: row.createdAt, id: row.campaignId }));
    const campaigns = (await toCampaigns(db, rows)).map((campaign) => ({ ...campaign, isSummary: true }));
    return { ok: true, campaigns, nextCursor };
  }

  async function withWorlds(row: CampaignRow) {
    const [campaign] = await toCampaigns(db, [row]);
    const worlds = await selectRoutes(db, [row.campaignId]).selectAll('world').execute();
    return { ...campaign, worlds: worlds.map(toPlayedWorld) };
  }

  api.get('/worlds/public', async (request, reply) => {
    const { worldId, profileIds, ...query } = parse(worldsQuery, request.query);
    if (profileIds) return { ok: true, profiles: await readProfiles(profileIds) };
    if (worldId) {
      const world = await approvedWorlds(db)
        .selectAll()
        .where('worldId', '=', worldId)
        .executeTakeFirstOrThrow(unavailable);
      return { ok: true, world: toPlayedWorld(world) };
    }
    if (Object.values(query).some(Boolean)) return listWorlds(query);
    return reply.type(JSON_TYPE).send(await answerAllWorlds());
  });

  api.get('/campaigns/public', async (request) => {
    const { campaignId, ...query } = parse(campaignsQuery, request.query);
    if (!campaignId) return listCampaigns(query);
    return {
      ok: true,
      campaign: await withWorlds(await selectCampaign(db, campaignId).executeTakeFirstOrThrow(unavailable)),
    };
  });
}
