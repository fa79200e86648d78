// The official campaign is kept as eight worlds, so that the administrator edits it like any other.
import type { CampaignData, WorldEntry } from '../../app/scripts/campaign/campaign-data-types';
import { normalizeMusicTheme } from '../../app/scripts/rules/worlds/music-themes';
import { WORLD_DEFS, type WorldDefinition } from '../../app/scripts/rules/worlds/world-defs';
import type { Db } from '../database/database';
import type { Cells, Design } from './design';
import { insertWorld, type NewWorld, newWorldRow, toWorldWithoutBoards, updateWorld } from './world-rows';

/** Nobody can sign in by this id. */
export const OFFICIAL_OWNER = 'campaign';
const ONLY_ROW = 1;

/** One world's levels and boards, out of data that holds its boards by "<world id>:<level id>". */
export function designIn({ cells = {} }: CampaignData, { id, levels = [] }: WorldEntry): Design {
  const prefix = `${id}:`;
  const boards = Object.entries(cells).filter(([key]) => key.startsWith(prefix));
  return {
    levels,
    cells: Object.fromEntries(boards.map(([key, board]) => [key.slice(prefix.length), board])),
  };
}

function officialWorld(data: CampaignData, entry: WorldEntry, def: WorldDefinition, now: number): NewWorld {
  const { name = def.name, accent = def.accent, musicTheme = def.key, levels: _, ...extra } = entry;
  return {
    worldId: String(def.id),
    userId: OFFICIAL_OWNER,
    official: 1,
    order: def.id - 1,
    name: typeof name === 'string' ? { en: name } : name,
    description: {},
    accent,
    musicTheme: normalizeMusicTheme(musicTheme),
    assetPack: '',
    extra: JSON.stringify({ ...extra, key: def.key }),
    ...designIn(data, entry),
    createdAt: now,
  };
}

/** Stores the shipped campaign. A newer game renews the worlds, except those that the administrator has changed. */
export async function importOfficialCampaign(tx: Db, data: CampaignData, now: number): Promise<void> {
  const { worlds, cells: _, ...extra } = data;
  const stored = await tx.selectFrom('world').selectAll().where('official', '=', 1).execute();
  for (const def of WORLD_DEFS) {
    const entry = worlds.find(({ id }) => Number(id) === def.id);
    if (!entry) continue;
    const shipped = officialWorld(data, entry, def, now);
    const world = stored.find(({ worldId }) => worldId === shipped.worldId);
    if (!world) await insertWorld(tx, shipped);
    else if (world.updatedAt === world.createdAt) await updateWorld(tx, world, newWorldRow(shipped), now);
  }
  const row = { id: ONLY_ROW, revision: 1, data: JSON.stringify(extra) };
  await tx
    .insertInto('official_extra')
    .values(row)
    .onConflict((conflict) => conflict.column('id').doUpdateSet(row))
    .execute();
}

/** In the form of `data/campaign.json`; nothing while none is stored. */
export async function readOfficialCampaign(db: Db): Promise<CampaignData | undefined> {
  const rows = await db
    .selectFrom('world')
    .selectAll()
    .where('userId', '=', OFFICIAL_OWNER)
    .orderBy('worldId')
    .execute();
  if (rows.length === 0) return undefined;
  const extra = await db.selectFrom('official_extra').select('data').executeTakeFirst();
  const boards = rows.flatMap(({ worldId, cells }) =>
    Object.entries<Cells[string]>(JSON.parse(cells)).map(([levelId, board]) => [
      `${worldId}:${levelId}`,
      board,
    ]),
  );
  return {
    ...JSON.parse(extra?.data ?? '{}'),
    worlds: rows.map(toWorldWithoutBoards),
    cells: Object.fromEntries(boards),
  };
}
