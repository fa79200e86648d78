/*
 * Describes worlds, the campaigns that string them together, their images and the official extra
 * data, and creates the tables for them. A campaign refers to its worlds through `campaign_world`,
 * one row for each place in its order. There are no foreign keys, so whoever deletes a world or a
 * campaign must clear those rows as well. The only column whose type depends on the database is
 * the one for image bytes.
 */
import type { ColumnType, Generated } from 'kysely';
import { type Flag, initially, type JsonText, key, type MigrationStep, required } from './columns';

/** libsql answers an ArrayBuffer, pg a Buffer: read it with `new Uint8Array(bytes)`. */
type Bytes = ColumnType<ArrayBuffer | Uint8Array, Uint8Array, Uint8Array>;

export interface WorldTable {
  worldId: string;
  userId: string;
  /**
   * Flags are integers in both databases; `bindable` turns a boolean into 0 or 1 when it is bound.
   */
  official: Generated<Flag>;
  /**
   * A reserved word in SQL. Kysely quotes it, but raw `sql` must do so itself, as with `sql.ref`.
   */
  order: Generated<number>;
  isPublic: Generated<Flag>;
  approved: Generated<Flag>;
  approvedAt: Generated<number>;
  /**
   * Starts at 1, unlike the times and flags around it, which start at 0.
   */
  contentRevision: Generated<number>;
  name: JsonText;
  description: JsonText;
  accent: string;
  musicTheme: string;
  assetPack: string;
  bgKey: Generated<string>;
  bgTs: Generated<number>;
  mapKey: Generated<string>;
  mapTs: Generated<number>;
  /**
   * Kept in the row beside `userId`, so a list needs no join with the accounts. A change in the
   * account doesn't reach these columns by itself.
   */
  creatorName: Generated<string>;
  creatorPicture: Generated<string>;
  creatorCountry: Generated<string>;
  searchText: Generated<string>;
  levelCount: number;
  createdAt: number;
  updatedAt: number;
  extra: Generated<JsonText>;
  /**
   * Has no default, as with `cells`: an insert must bring both. They are whole documents, so a
   * list does well not to select them.
   */
  levels: JsonText;
  cells: JsonText;
}

export interface CampaignTable {
  campaignId: string;
  userId: string;
  name: JsonText;
  description: JsonText;
  endingText: JsonText;
  coverMode: 'auto' | 'custom' | 'generic';
  /**
   * Empty by default; the table doesn't check that it agrees with `coverMode`.
   */
  coverKey: Generated<string>;
  creatorName: Generated<string>;
  creatorCountry: Generated<string>;
  searchText: Generated<string>;
  createdAt: number;
  updatedAt: number;
}

/**
 * The place of one world in one campaign. The same world may stand in several campaigns.
 */
export interface CampaignWorldTable {
  campaignId: string;
  position: number;
  worldId: string;
}

export interface ImageTable {
  key: string;
  type: string;
  sha256: string;
  owner: string;
  createdAt: number;
  /**
   * Written as a `Uint8Array`, which `bindable` wraps in a `Buffer` over the same memory, without
   * a copy.
   */
  bytes: Bytes;
}

/** One row: the fields of the official campaign's data beside its worlds and cells. */
export interface OfficialExtraTable {
  id: number;
  /**
   * Nothing in the database raises this number; the writer of `data` must do it.
   */
  revision: number;
  data: JsonText;
}

export interface WorldTables {
  world: WorldTable;
  campaign: CampaignTable;
  campaign_world: CampaignWorldTable;
  image: ImageTable;
  official_extra: OfficialExtraTable;
}

/**
 * `kind` matters for one column only, the bytes of an image. Everything else is declared alike for
 * both databases.
 */
export const createWorldTables: MigrationStep = async (schema, kind) => {
  await schema
    .createTable('world')
    .addColumn('worldId', 'text', key)
    .addColumn('userId', 'text', required)
    .addColumn('official', 'integer', initially(0))
    .addColumn('order', 'bigint', initially(0))
    .addColumn('isPublic', 'integer', initially(0))
    .addColumn('approved', 'integer', initially(0))
    .addColumn('approvedAt', 'bigint', initially(0))
    .addColumn('contentRevision', 'bigint', initially(1))
    .addColumn('name', 'text', required)
    .addColumn('description', 'text', required)
    .addColumn('accent', 'text', required)
    .addColumn('musicTheme', 'text', required)
    .addColumn('assetPack', 'text', required)
    .addColumn('bgKey', 'text', initially(''))
    .addColumn('bgTs', 'bigint', initially(0))
    .addColumn('mapKey', 'text', initially(''))
    .addColumn('mapTs', 'bigint', initially(0))
    .addColumn('creatorName', 'text', initially(''))
    .addColumn('creatorPicture', 'text', initially(''))
    .addColumn('creatorCountry', 'text', initially(''))
    .addColumn('searchText', 'text', initially(''))
    .addColumn('levelCount', 'bigint', required)
    .addColumn('createdAt', 'bigint', required)
    .addColumn('updatedAt', 'bigint', required)
    .addColumn('extra', 'text', initially('{}'))
    .addColumn('levels', 'text', required)
    .addColumn('cells', 'text', required)
    .execute();
  await schema.createIndex('world_by_owner').on('world').columns(['userId']).execute();
  // With `approved` fixed, the rows come in order of `approvedAt`, and `worldId` separates those
  // approved at the same time, so a page can start exactly where the last one ended.
  await schema
    .createIndex('world_by_approval')
    .on('world')
    // With the search text in it, a search reads no row that it doesn't answer.
    .columns(['approved', 'approvedAt', 'worldId', 'searchText'])
    .execute();

  await schema
    .createTable('campaign')
    .addColumn('campaignId', 'text', key)
    .addColumn('userId', 'text', required)
    .addColumn('name', 'text', required)
    .addColumn('description', 'text', required)
    .addColumn('endingText', 'text', required)
    .addColumn('coverMode', 'text', required)
    .addColumn('coverKey', 'text', initially(''))
    .addColumn('creatorName', 'text', initially(''))
    .addColumn('creatorCountry', 'text', initially(''))
    .addColumn('searchText', 'text', initially(''))
    .addColumn('createdAt', 'bigint', required)
    .addColumn('updatedAt', 'bigint', required)
    .execute();
  await schema.createIndex('campaign_by_owner').on('campaign').columns(['userId']).execute();
  // `campaignId` gives campaigns of the same moment a fixed order.
  await schema.createIndex('campaign_by_time').on('campaign').columns(['createdAt', 'campaignId']).execute();

  // The key allows one world at each position. Swapping positions 1 and 2 by two plain updates
  // fails at the first, since 2 is still taken; the rows must be deleted and inserted anew, or
  // moved by way of a free position.
  await schema
    .createTable('campaign_world')
    .addColumn('campaignId', 'text', required)
    .addColumn('position', 'bigint', required)
    .addColumn('worldId', 'text', required)
    .addPrimaryKeyConstraint('campaign_world_key', ['campaignId', 'position'])
    .execute();
  // Keeps a world from standing twice in one campaign. `worldId` comes first so that the index
  // also finds the campaigns that use a world, which the primary key can't.
  await schema
    .createIndex('campaign_world_once')
    .unique()
    .on('campaign_world')
    .columns(['worldId', 'campaignId'])
    .execute();

  // PostgreSQL has no `blob` type and calls its own `bytea`.
  await schema
    .createTable('image')
    .addColumn('key', 'text', key)
    .addColumn('type', 'text', required)
    .addColumn('sha256', 'text', required)
    .addColumn('owner', 'text', required)
    .addColumn('createdAt', 'bigint', required)
    .addColumn('bytes', kind === 'postgres' ? 'bytea' : 'blob', required)
    .execute();

  await schema
    .createTable('official_extra')
    .addColumn('id', 'bigint', key)
    .addColumn('revision', 'bigint', required)
    .addColumn('data', 'text', required)
    .execute();
};

/** Tells at a glance whether the catalogue has changed. */
export const indexWorldChanges: MigrationStep = (schema) =>
  schema.createIndex('world_by_change').on('world').columns(['approved', 'updatedAt']).execute();
