/*
 * Defines three tables that belong to no player, for settings, reports of client errors and the
 * classic data, and creates them in the first migration.
 */
import { type JsonText, key, type MigrationStep, required } from './columns';

/** The switches of the stand-ins, the local signing key and the social revision. */
export interface SettingTable {
  name: string;
  value: string;
}

export interface ClientErrorTable {
  id: string;
  receivedAt: number;
  report: JsonText;
}

/** One row. */
export interface ClassicTable {
  /**
   * The database doesn't limit the table to one row; writers must keep to one id.
   */
  id: number;
  revision: number;
  data: JsonText;
}

export interface ServiceTables {
  setting: SettingTable;
  client_error: ClientErrorTable;
  classic: ClassicTable;
}

export const createServiceTables: MigrationStep = async (schema) => {
  await schema
    .createTable('setting')
    .addColumn('name', 'text', key)
    .addColumn('value', 'text', required)
    .execute();

  await schema
    .createTable('client_error')
    .addColumn('id', 'text', key)
    .addColumn('receivedAt', 'bigint', required)
    .addColumn('report', 'text', required)
    .execute();
  // `id` settles the order of reports received at the same moment, so reading on from the last one
  // seen skips none.
  await schema.createIndex('client_error_by_time').on('client_error').columns(['receivedAt', 'id']).execute();

  await schema
    .createTable('classic')
    .addColumn('id', 'bigint', key)
    .addColumn('revision', 'bigint', required)
    .addColumn('data', 'text', required)
    .execute();
};
