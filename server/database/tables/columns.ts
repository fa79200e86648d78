import type { ColumnDefinitionBuilder, SchemaModule } from 'kysely';
import type { DatabaseKind } from '../database';

export type MigrationStep = (schema: SchemaModule, kind: DatabaseKind) => Promise<void>;

/** 0 or 1. */
export type Flag = number;
/** JSON kept as text: `jsonb` would refuse some of what clients send, and reorder the rest. */
export type JsonText = string;

export const key = (column: ColumnDefinitionBuilder) => column.primaryKey().notNull();
export const required = (column: ColumnDefinitionBuilder) => column.notNull();
export const initially = (value: string | number) => (column: ColumnDefinitionBuilder) =>
  column.notNull().defaultTo(value);
