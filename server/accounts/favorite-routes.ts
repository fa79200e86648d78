/*
 * Keeps a player's favourite worlds and campaigns, each list as a JSON array in the account row.
 * Every route goes through `change`, which reads, alters and writes the list while the row is
 * held, so two requests at once can't lose each other's entry. The answer carries the whole new
 * list.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Db } from '../database/database';
import { contentId } from '../http/fields';
import { notFound, parse, Refusal } from '../http/refusal';
import { isPublicCampaign, isPublicWorld } from '../scores/boards';
import type { Services } from '../services';
import { updateAccount, withAccount } from './accounts';

const MAX_FAVORITES = 9;
/**
 * Each entry gets its own PUT and DELETE route from the loop below. `list` is both the column's
 * name and the key in the answer.
 */
const LISTS = [
  { path: '/user/favorites/:id', list: 'favoriteWorldIds', isPublic: isPublicWorld },
  { path: '/user/favorite-campaigns/:id', list: 'favoriteCampaignIds', isPublic: isPublicCampaign },
] as const;

type ListName = (typeof LISTS)[number]['list'];

const pathSchema = z.object({ id: contentId });
const orderSchema = z.object({ worldIds: z.array(contentId).max(100) });

export function registerFavoriteRoutes(api: FastifyInstance, { database, callers }: Services): void {
  const change = (
    sub: string,
    list: ListName,
    next: (ids: string[], tx: Db) => string[] | Promise<string[]>,
  ) =>
    withAccount(database, sub, async (account, tx) => {
      // If `next` throws, the update below is never reached and the stored list stays as it was.
      const ids = await next(JSON.parse(account[list]), tx);
      await updateAccount(tx, sub, { [list]: JSON.stringify(ids) });
      return { ok: true, [list]: ids };
    });

  /** Content that has gone is shown nowhere: nobody could take it out of a full list. */
  async function dropGone(tx: Db, ids: string[], isPublic: (db: Db, id: string) => Promise<boolean>) {
    const kept: string[] = [];
    for (const id of ids) if (await isPublic(tx, id)) kept.push(id);
    return kept;
  }

  for (const { path, list, isPublic } of LISTS) {
    api.put(path, async (request) => {
      const { sub } = await callers.player(request);
      const { id } = parse(pathSchema, request.params);
      return change(sub, list, async (ids, tx) => {
        // Adding a favourite again succeeds and leaves its place unchanged.
        if (ids.includes(id)) return ids;
        // Cleared only when full: if one of nine has gone, eight stay and the new one fits.
        // Shorter lists skip these lookups.
        const kept = ids.length < MAX_FAVORITES ? ids : await dropGone(tx, ids, isPublic);
        if (kept.length >= MAX_FAVORITES) throw new Refusal(409, 'FAVORITE_LIMIT', 'Favorite limit reached.');
        // Comes after the limit, so a full list answers 409 even for an id that doesn't exist.
        if (!(await isPublic(tx, id))) throw notFound();
        return [id, ...kept];
      });
    });

    api.delete(path, async (request) => {
      const { sub } = await callers.player(request);
      const { id } = parse(pathSchema, request.params);
      // An id that isn't in the list changes nothing, and the answer is still ok.
      return change(sub, list, (ids) => ids.filter((other) => other !== id));
    });
  }

  api.put('/user/favorites/order', async (request) => {
    const { sub } = await callers.player(request);
    const { worldIds } = parse(orderSchema, request.body);
    // The sent order replaces the stored list. The set keeps the first of any duplicates, so b, a,
    // b becomes b, a, before the cut to nine.
    return change(sub, 'favoriteWorldIds', () => [...new Set(worldIds)].slice(0, MAX_FAVORITES));
  });
}
