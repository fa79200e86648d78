/*
 * Lists the accounts that can sign in locally and issues a token for the one chosen. A listed
 * account is looked up by its sub. A typed name is first turned into an address, and the account
 * stored under that address is used if there is one. Both ways end in issueToken, whose result
 * page.js carries back to the game.
 */
import { z } from 'zod';
import { foldForSearch } from '../../../app/scripts/rules/search-text';
import { avatarOf, ensureAccount, shownName } from '../../accounts/accounts';
import { identifier, text } from '../../http/fields';
import { badRequest, notFound, parse } from '../../http/refusal';
import { type LocalAccount, type LocalIdentity, localSub } from '../../outside/local-identity';
import type { Services } from '../../services';

export const LOCAL_DOMAIN = '@quorravel.local';
const LISTED_ACCOUNTS = 100;

export interface ListedAccount {
  sub: string;
  name: string;
  avatar: string;
  isAdmin: boolean;
}

const choiceSchema = z.union([z.object({ sub: identifier(128) }), z.object({ name: text(160) })]);

/**
 * The list and both lookups start from this query, so an account without an address is neither
 * shown nor found by its sub.
 */
const withAddress = ({ db }: Services) =>
  db
    .selectFrom('account')
    .select(['sub', 'email', 'name', 'publicName', 'picture', 'avatarJpeg'])
    .where('email', '!=', '');

/** The administrator first, then the newest. */
export async function listLocalAccounts(services: Services): Promise<ListedAccount[]> {
  const { administratorEmail } = services.settings;
  const accounts = await withAddress(services)
    .orderBy((row) => row('email', '=', administratorEmail), 'desc')
    .orderBy('createdAt', 'desc')
    .orderBy('searchText')
    .limit(LISTED_ACCOUNTS)
    .execute();
  return accounts.map((account) => ({
    sub: account.sub,
    name: shownName(account),
    avatar: avatarOf(account),
    isAdmin: account.email === administratorEmail,
  }));
}

/** "Ana María" is ana.maria@quorravel.local; a whole address may be typed as well. */
function accountNamed(typed: string): LocalAccount {
  const isAddress = /^[^\s@]+@[^\s@]+$/.test(typed);
  // Spreading splits by code point, so the cut at 24 cannot leave half a surrogate pair. A run of
  // white space shrinks to one space, which becomes one dot in the mailbox.
  const name = [...(isAddress ? typed.split('@')[0] : typed.replace(/\s+/g, ' '))].slice(0, 24).join('');
  const mailbox = foldForSearch(name).replaceAll(' ', '.');
  // This holds for a typed address as well: its part before the @ must leave something after
  // folding, although the address itself is used as the email.
  if (!mailbox) throw badRequest('A name needs a letter or a digit.');
  const email = isAddress ? typed.toLowerCase() : mailbox + LOCAL_DOMAIN;
  return { sub: localSub(email), email, name };
}

/** The token for a listed account or a typed name. */
export async function signInLocally(
  services: Services,
  identity: LocalIdentity,
  body: unknown,
): Promise<string> {
  const choice = parse(choiceSchema, body);
  if ('sub' in choice) {
    const listed = await withAddress(services).where('sub', '=', choice.sub).executeTakeFirst();
    if (!listed) throw notFound('PLAYER_NOT_FOUND');
    // A picture that is data would make the token too long.
    return identity.issueToken({ ...listed, picture: '' });
  }
  const typed = accountNamed(choice.name);
  const known = await withAddress(services).where('email', '=', typed.email).executeTakeFirst();
  // The stored account outranks the typed one, so its own sub and name go into the token.
  const account = { ...(known ?? typed), picture: '' };
  await ensureAccount(services.database, { ...account, provider: 'google' }, services.clock());
  return identity.issueToken(account);
}
