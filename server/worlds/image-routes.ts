/*
 * Takes and removes the background and the map of a world. An upload passes through admission,
 * cleaning and review before a transaction stores it; a removal goes from admission straight to
 * the transaction. The review runs outside the transaction, so the right to edit is checked twice,
 * once on a plain read and once on the held world.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import type { Db } from '../database/database';
import { contentId } from '../http/fields';
import { parse, Refusal } from '../http/refusal';
import type { Services } from '../services';
import { renewCoversWith } from './covers';
import { cleanImage, deleteImages, MAX_IMAGE_BYTES, reviewImage, storeImage } from './images';
import { admitDesigner, editRight, requireRight, roomForDesigners } from './rights';
import { nextStamp, readWorld, updateWorld, type WorldRow, withWorld } from './world-rows';

/**
 * `key` and `stamp` are column names of the world row and also the names used in the answer to an
 * upload.
 */
const PICTURES = {
  background: { key: 'bgKey', stamp: 'bgTs', wanted: 'a JPEG of at most 1920 x 1080 pixels' },
  map: { key: 'mapKey', stamp: 'mapTs', wanted: 'a PNG of 600 x 600 pixels' },
} as const;

type Picture = keyof typeof PICTURES;

const pathSchema = z.object({ id: contentId });
const querySchema = z.object({ adminModeration: z.string().optional() });

/** Replaces a picture of a held world, or removes it. */
export async function setWorldImage(
  tx: Db,
  world: WorldRow,
  kind: Picture,
  bytes: Buffer | undefined,
  now: number,
) {
  const columns = PICTURES[kind];
  const stamp = bytes ? nextStamp(world, now) : 0;
  const key = bytes
    ? await storeImage(tx, { kind, contentId: world.worldId, owner: world.userId, stamp, bytes })
    : '';
  // The new picture is already stored at this point, so its key must differ from the old one, or
  // this would delete it too. The fresh stamp in the key sees to that.
  await deleteImages(tx, world[columns.key]);
  return updateWorld(tx, world, { [columns.key]: key, [columns.stamp]: stamp }, now);
}

/** Register it as a plugin: only these routes take bodies that aren't JSON. */
export function registerImageRoutes(api: FastifyInstance, services: Services): void {
  const { database, db, clock } = services;
  // The declared type proves nothing; the bytes are looked at.
  api.addContentTypeParser('*', { parseAs: 'buffer' }, (_request, body, done) => done(null, body));

  async function admit(request: FastifyRequest, kind: Picture) {
    const caller = await admitDesigner(services, request);
    const { id } = parse(pathSchema, request.params);
    const right = editRight(parse(querySchema, request.query).adminModeration === '1');
    // This first check spares a refused caller the cleaning and the review, and with them a
    // possible strike.
    requireRight(right, caller, await readWorld(db, id));

    async function set(bytes?: Buffer): Promise<WorldRow> {
      const changed = await withWorld(database, id, (world, tx) => {
        // It may have been published during the review.
        requireRight(right, caller, world);
        return setWorldImage(tx, world, kind, bytes, clock());
      });
      // Runs after the transaction, and for a removed map as well, since `set` without bytes comes
      // through here too.
      if (kind === 'map') await renewCoversWith(services, id);
      return changed;
    }
    return { caller, set };
  }

  for (const kind of ['background', 'map'] as const) {
    const { key, stamp, wanted } = PICTURES[kind];

    api.put(`/editor/worlds/:id/${kind}`, roomForDesigners(services, MAX_IMAGE_BYTES), async (request) => {
      const { caller, set } = await admit(request, kind);
      // What is reviewed is exactly what is stored: the rewritten picture, not the bytes that were
      // sent.
      const image = await cleanImage(kind, request.body);
      if (!image) throw new Refusal(400, 'INVALID_IMAGE', `The ${kind} must be ${wanted}.`);
      const review = await reviewImage(services, caller, image, 'IMAGE_MODERATION_UNAVAILABLE');
      const world = await set(image);
      return {
        ok: true,
        ...review,
        [key]: world[key],
        [stamp]: world[stamp],
        ...(kind === 'background' && { bgExt: 'jpg' }),
      };
    });

    api.delete(`/editor/worlds/:id/${kind}`, async (request) => {
      await (await admit(request, kind)).set();
      return { ok: true };
    });
  }
}
