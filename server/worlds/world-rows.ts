/*
 * Translates between rows of the `world` table and the objects that the rest of the server works
 * with. Texts, levels and boards lie in their columns as JSON: `newWorldRow` and `designColumns`
 * write it, `headOf` and the functions built on it parse it. Reading grows in steps from head to
 * levels to boards, so that a list need not load designs. `updateWorld` reckons the revision and
 * the time from the row it is given, so that row must be current; `withWorld` provides one that is
 * held until the transaction ends.
 */
import type { Insertable, Selectable, Updateable } from 'kysely';
import { avatarOf, readAccount, showablePicture, shownName } from '../accounts/accounts';
import type { Database, Db } from '../database/database';
import type { WorldTable } from '../database/tables/worlds';
import { notFound } from '../http/refusal';
import type { Design } from './design';
import { searchTextOf, type Texts } from './texts';

export type WorldRow = Selectable<WorldTable>;
export type WorldChanges = Updateable<WorldTable>;
export type Creator = Pick<WorldRow, 'creatorName' | 'creatorPicture' | 'creatorCountry'>;

/** All that lists show: everything but the design. */
export const WORLD_HEAD = [
  'worldId',
  'userId',
  'official',
  'order',
  'isPublic',
  'approved',
  'approvedAt',
  'contentRevision',
  'name',
  'description',
  'accent',
  'musicTheme',
  'assetPack',
  'bgKey',
  'bgTs',
  'mapKey',
  'mapTs',
  'creatorName',
  'creatorPicture',
  'creatorCountry',
  'levelCount',
  'updatedAt',
  'extra',
] as const;

export type WorldHead = Pick<WorldRow, (typeof WORLD_HEAD)[number]>;

/**
 * `extra` is spread first, so that the columns win over a key of the same name in it. Only
 * official worlds get a numeric `id`: the worldId '3' becomes 3. An empty picture key turns into a
 * false flag, and its key and time are left out.
 */
function headOf({ official, approvedAt: _, extra, bgKey, bgTs, mapKey, mapTs, ...row }: WorldHead) {
  return {
    ...JSON.parse(extra),
    ...(official && { id: Number(row.worldId) }),
    worldId: row.worldId,
    userId: row.userId,
    name: JSON.parse(row.name),
    description: JSON.parse(row.description),
    accent: row.accent,
    musicTheme: row.musicTheme,
    assetPack: row.assetPack || undefined,
    isPublic: row.isPublic === 1,
    approved: row.approved === 1,
    order: row.order,
    updatedAt: row.updatedAt,
    contentRevision: row.contentRevision,
    levelCount: row.levelCount,
    creatorName: row.creatorName,
    creatorPicture: showablePicture(row.creatorPicture),
    creatorCountry: row.creatorCountry,
    bgCustom: bgKey !== '',
    ...(bgKey && { bgKey, bgTs, bgExt: 'jpg' }),
    mapCustom: mapKey !== '',
    ...(mapKey && { mapKey, mapTs }),
  };
}

export const toWorldSummary = (row: WorldHead) => ({ ...headOf(row), isSummary: true });

/** For the designer's list, which counts the levels and reads nothing of them. */
export const toListedWorld = (row: WorldHead) => ({
  ...headOf(row),
  levels: Array.from({ length: row.levelCount }, () => ({})),
});

export const toWorldWithoutBoards = (row: WorldHead & Pick<WorldRow, 'levels'>) => ({
  ...headOf(row),
  levels: JSON.parse(row.levels),
});

export const toWorld = (row: WorldRow) => ({ ...toWorldWithoutBoards(row), cells: JSON.parse(row.cells) });

/** The worlds of the catalogue. Only a public community world is ever approved. */
export const approvedWorlds = (db: Db) => db.selectFrom('world').where('approved', '=', 1);

const selectWorld = (db: Db, worldId: string) =>
  db.selectFrom('world').selectAll().where('worldId', '=', worldId);
const worldNotFound = () => notFound('WORLD_NOT_FOUND');

/**
 * Holds no lock. A change that depends on what it read belongs in `withWorld`.
 */
export const readWorld = (db: Db, worldId: string): Promise<WorldRow> =>
  selectWorld(db, worldId).executeTakeFirstOrThrow(worldNotFound);

/** Runs `work` in a transaction that holds the world's row. */
export function withWorld<T>(
  database: Database,
  worldId: string,
  work: (world: WorldRow, tx: Db) => Promise<T>,
) {
  // The row is locked before `work` sees it, so two edits can't both start from the same state.
  // `work` must write through `tx`: if it throws, those writes are undone.
  return database.transaction(async (tx) =>
    work(await database.forUpdate(selectWorld(tx, worldId)).executeTakeFirstOrThrow(worldNotFound), tx),
  );
}

/** What a save in the editor replaces. */
const CONTENT = [
  'name',
  'description',
  'accent',
  'musicTheme',
  'assetPack',
  'levels',
  'cells',
] as const satisfies (keyof WorldChanges)[];

/** The time of a row's next change: always later than its last, so that it can name a picture. */
export const nextStamp = ({ updatedAt }: { updatedAt: number }, now: number): number =>
  Math.max(now, updatedAt + 1);

export async function updateWorld(
  tx: Db,
  world: WorldRow,
  changes: WorldChanges,
  now: number,
  revisionStep = 1,
): Promise<WorldRow> {
  // Search text is made of both names, so the one that isn't changing comes from the row.
  const { name = world.name, creatorName = world.creatorName } = changes;
  // A column that isn't among the changes counts as unchanged. At revision 4, publishing alone
  // leaves 4, while a new accent gives 5. JSON columns are compared as strings, so another order
  // of keys is a change too.
  const isChanged = CONTENT.some((column) => (changes[column] ?? world[column]) !== world[column]);
  // `changes` comes last and may override the values worked out above it. `importOfficialCampaign`
  // needs this: its row brings equal `createdAt` and `updatedAt`, by which the next import knows
  // that the world is still untouched.
  return tx
    .updateTable('world')
    .set({
      searchText: searchTextOf(JSON.parse(name), creatorName),
      contentRevision: world.contentRevision + (isChanged ? revisionStep : 0),
      updatedAt: nextStamp(world, now),
      ...changes,
    })
    .where('worldId', '=', world.worldId)
    .returningAll()
    .executeTakeFirstOrThrow();
}

/**
 * The count is stored beside the levels, so that lists needn't parse them. Write the three columns
 * together, or the count goes stale.
 */
export const designColumns = ({ levels, cells }: Design) => ({
  levels: JSON.stringify(levels),
  cells: JSON.stringify(cells),
  levelCount: levels.length,
});

/**
 * Columns that `newWorldRow` fills itself; callers hand over texts and design unserialised
 * instead.
 */
type WorkedOut = 'name' | 'description' | 'searchText' | 'updatedAt' | keyof ReturnType<typeof designColumns>;

export interface NewWorld extends Omit<Insertable<WorldTable>, WorkedOut>, Design {
  name: Texts;
  description: Texts;
}

/**
 * `world` is spread first, so that the serialised columns replace its objects.
 */
export const newWorldRow = (world: NewWorld): Insertable<WorldTable> => ({
  ...world,
  ...designColumns(world),
  name: JSON.stringify(world.name),
  description: JSON.stringify(world.description),
  searchText: searchTextOf(world.name, world.creatorName ?? ''),
  updatedAt: world.createdAt,
});

export const insertWorld = (tx: Db, world: NewWorld): Promise<WorldRow> =>
  tx.insertInto('world').values(newWorldRow(world)).returningAll().executeTakeFirstOrThrow();

/** Nothing if there is a world with that id. */
export const insertWorldOnce = (tx: Db, world: NewWorld): Promise<WorldRow | undefined> =>
  tx
    .insertInto('world')
    .values(newWorldRow(world))
    .onConflict((conflict) => conflict.column('worldId').doNothing())
    .returningAll()
    .executeTakeFirst();

/**
 * `changeVisibility` stores this in the world's row when it is handed in.
 */
export async function readCreator(db: Db, sub: string): Promise<Creator> {
  const account = await readAccount(db, sub);
  return {
    creatorName: shownName(account),
    creatorPicture: avatarOf(account),
    creatorCountry: account.countryCode,
  };
}
