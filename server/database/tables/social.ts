/*
 * Holds what passes between players: who is present, who is related to whom, and the tickets for
 * opening sockets. Presence and tickets carry an `expiresAt`, but the database removes nothing by
 * itself, so readers must compare it with the time.
 */
import { key, type MigrationStep, required } from './columns';

/**
 * One row for each session of a player, so he stays present while another of his sessions lasts.
 */
export interface PresenceTable {
  sub: string;
  sessionId: string;
  activity: 'playing' | 'available';
  expiresAt: number;
}

/** One row for a pair; `lowSub` sorts before `highSub`. */
export interface RelationshipTable {
  id: string;
  lowSub: string;
  highSub: string;
  /**
   * One of the two subs. The sorted pair doesn't tell who asked, and 'outgoing' is meant from his
   * side.
   */
  requester: string;
  status: 'outgoing' | 'accepted';
  createdAt: number;
}

/** Opens one socket, at any process. */
export interface SocketTicketTable {
  ticketHash: string;
  sub: string;
  expiresAt: number;
}

export interface SocialTables {
  socket_ticket: SocketTicketTable;
  presence: PresenceTable;
  relationship: RelationshipTable;
}

export const createSocialTables: MigrationStep = async (schema) => {
  await schema
    .createTable('socket_ticket')
    .addColumn('ticketHash', 'text', key)
    .addColumn('sub', 'text', required)
    .addColumn('expiresAt', 'bigint', required)
    .execute();

  await schema
    .createTable('presence')
    .addColumn('sub', 'text', required)
    .addColumn('sessionId', 'text', required)
    .addColumn('activity', 'text', required)
    .addColumn('expiresAt', 'bigint', required)
    .addPrimaryKeyConstraint('presence_key', ['sub', 'sessionId'])
    .execute();
  await schema.createIndex('presence_by_expiry').on('presence').columns(['expiresAt']).execute();

  await schema
    .createTable('relationship')
    .addColumn('id', 'text', key)
    .addColumn('lowSub', 'text', required)
    .addColumn('highSub', 'text', required)
    .addColumn('requester', 'text', required)
    .addColumn('status', 'text', required)
    .addColumn('createdAt', 'bigint', required)
    .execute();
  // Refuses a second row for a pair, but only if writers sort it: for `b` and `a`, `lowSub` must
  // be `a`. Stored the other way round, the same pair would pass as new.
  await schema
    .createIndex('relationship_pair')
    .unique()
    .on('relationship')
    .columns(['lowSub', 'highSub'])
    .execute();
  // A player may stand on either side of a pair, and the index above serves only `lowSub`.
  await schema.createIndex('relationship_by_high').on('relationship').columns(['highSub']).execute();
};
