import type { Selectable, Updateable } from 'kysely';
import { foldForSearch } from '../../app/scripts/rules/search-text';
import type { Database, Db } from '../database/database';
import type { AccountTable } from '../database/tables/accounts';
import type { Identity } from '../outside/identity';

export type Account = Selectable<AccountTable>;

/** The name that other players see. */
export const shownName = ({ publicName, name }: Pick<Account, 'publicName' | 'name'>): string =>
  publicName || name;

/** Where Google and Steam keep their players' pictures. */
const PICTURE_HOST =
  /^(lh\d+\.googleusercontent\.com|([\w-]+\.){1,2}steamstatic\.com|steamcdn-a\.akamaihd\.net)$/;
const JPEG_DATA = /^data:image\/jpeg;base64,[\w+/]+=*$/;

/** An address as it is, if the picture may be shown to others. Any other host would learn who looks at it. */
export function showablePicture(address: string): string {
  const [, host = ''] = /^https:\/\/([^/\s"'<>\\]+)\/[^\s"'<>\\]+$/.exec(address) ?? [];
  return PICTURE_HOST.test(host) || JPEG_DATA.test(address) ? address : '';
}

export const avatarOf = ({ avatarJpeg, picture }: Pick<Account, 'avatarJpeg' | 'picture'>): string =>
  avatarJpeg ? `data:image/jpeg;base64,${avatarJpeg}` : showablePicture(picture);

const selectAccount = (db: Db, sub: string) => db.selectFrom('account').selectAll().where('sub', '=', sub);

export const readAccount = (db: Db, sub: string): Promise<Account> =>
  selectAccount(db, sub).executeTakeFirstOrThrow();

/** Runs `work` in a transaction that holds the player's row. */
export function withAccount<T>(
  database: Database,
  sub: string,
  work: (account: Account, tx: Db) => Promise<T>,
) {
  return database.transaction(async (tx) =>
    work(await database.forUpdate(selectAccount(tx, sub)).executeTakeFirstOrThrow(), tx),
  );
}

export async function updateAccount(db: Db, sub: string, changes: Updateable<AccountTable>): Promise<void> {
  await db.updateTable('account').set(changes).where('sub', '=', sub).execute();
}

/** Creates the account at its first request, and follows a change of its e-mail address. */
export async function ensureAccount(database: Database, identity: Identity, now: number): Promise<void> {
  const { sub, provider, email, name } = identity;
  const known = await database.db
    .selectFrom('account')
    .select('email')
    .where('sub', '=', sub)
    .executeTakeFirst();
  if (known?.email === email) return;
  await database.transaction(async (tx) => {
    if (email) {
      // An address belongs to whoever proved it last.
      await database.lock(tx, `email:${email}`);
      await tx.updateTable('account').set({ email: '' }).where('email', '=', email).execute();
    }
    const picture = showablePicture(identity.picture);
    await tx
      .insertInto('account')
      .values({ sub, provider, email, name, searchText: foldForSearch(name), picture, createdAt: now })
      .onConflict((conflict) => conflict.column('sub').doUpdateSet({ email }))
      .execute();
  });
}

/** Notes an operation; false when it was counted before. */
export async function claimOperation(
  tx: Db,
  sub: string,
  operationId: string,
  now: number,
): Promise<boolean> {
  const claimed = await tx
    .insertInto('operation')
    .values({ sub, operationId, at: now })
    .onConflict((conflict) => conflict.doNothing())
    .returning('at')
    .executeTakeFirst();
  return claimed !== undefined;
}
