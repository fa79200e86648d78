import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { MAX_REVISION_STEP } from '../../app/scripts/rules/worlds/world-limits';
import type { Caller } from '../accounts/callers';
import type { Db } from '../database/database';
import { MIB } from '../http/api';
import { contentId } from '../http/fields';
import { forbidden, parse, Refusal } from '../http/refusal';
import type { Services } from '../services';
import { newestCampaigns, toCampaigns } from './campaign-rows';
import { idOfNewContent, requestIdSchema } from './content-ids';
import { renewCoversWith } from './covers';
import { deleteImages } from './images';
import { changeVisibility, retireWorld } from './publication';
import { admitDesigner, editRight, requireRight, roomForDesigners } from './rights';
import { changesContent, contentChanges, contentOfNewWorld, worldEditSchema } from './world-edits';
import { moveWorld, nextOrder } from './world-order';
import {
  insertWorldOnce,
  readCreator,
  readWorld,
  toListedWorld,
  toWorld,
  updateWorld,
  WORLD_HEAD,
  type WorldRow,
  withWorld,
} from './world-rows';

/** As much as the editor imports. */
const MAX_WORLD_BYTES = 2 * MIB;

const pathSchema = z.object({ id: contentId });
const createSchema = worldEditSchema.extend({
  isCampaign: z.boolean().optional(),
  requestId: requestIdSchema,
});
const updateSchema = worldEditSchema.extend({
  adminModeration: z.boolean().default(false),
  /** That of the world as it was loaded. A save without one overwrites whatever is stored. */
  contentRevision: z.int().min(0).optional(),
  /** By how much a change raises it. Whoever gets no answer knows the save by it again. */
  revisionStep: z.int().min(1).max(MAX_REVISION_STEP).default(1),
  /** The pictures that an approval is about; 0 for none. */
  bgTs: z.int().min(0).optional(),
  mapTs: z.int().min(0).optional(),
  order: z.int().min(0).max(1_000_000).optional(),
  isPublic: z.boolean().optional(),
  approved: z.boolean().optional(),
});

const worldChanged = ({ contentRevision }: WorldRow) =>
  new Refusal(409, 'WORLD_CHANGED', 'This world was changed in the meantime.', { contentRevision });

/** A save holds the whole world: one that began with an older state would take back what was saved since. */
function requireLatest(world: WorldRow, loaded = world.contentRevision): void {
  if (loaded < world.contentRevision) throw worldChanged(world);
}

/** A new picture is no new content: it would count as lost work in a window that is open elsewhere. */
function requireSeenPictures(
  world: WorldRow,
  { bgTs = world.bgTs, mapTs = world.mapTs }: z.output<typeof updateSchema>,
): void {
  if (bgTs !== world.bgTs || mapTs !== world.mapTs) throw worldChanged(world);
}

async function listWorlds(db: Db, { sub, isAdmin }: Caller) {
  const worlds = db
    .selectFrom('world')
    .select(WORLD_HEAD)
    .orderBy('order')
    .orderBy('createdAt')
    .orderBy('worldId');
  const list = async (query: typeof worlds) => (await query.execute()).map(toListedWorld);
  const campaigns = async (whose: '=' | '!=') =>
    toCampaigns(db, await newestCampaigns(db).where('userId', whose, sub).execute());
  return {
    ok: true,
    isAdmin,
    worlds: await list(worlds.where('userId', '=', sub)),
    campaigns: await campaigns('='),
    ...(isAdmin && {
      campaignWorlds: await list(worlds.where('official', '=', 1)),
      moderationWorlds: await list(worlds.where('isPublic', '=', 1).where('userId', '!=', sub)),
      moderationCampaigns: await campaigns('!='),
    }),
  };
}

export function registerEditorRoutes(api: FastifyInstance, services: Services): void {
  const { database, db, clock } = services;
  const room = roomForDesigners(services, MAX_WORLD_BYTES);

  api.get('/editor/worlds', async (request) => listWorlds(db, await admitDesigner(services, request)));

  api.get('/editor/worlds/:id', async (request) => {
    const caller = await admitDesigner(services, request);
    const world = await readWorld(db, parse(pathSchema, request.params).id);
    requireRight('read', caller, world);
    return toWorld(world);
  });

  api.post('/editor/worlds', room, async (request) => {
    const caller = await admitDesigner(services, request);
    const { sub } = caller;
    const sent = parse(createSchema, request.body);
    // The map, the cards and the legends know exactly eight official worlds.
    if (sent.isCampaign) throw forbidden();
    const worldId = idOfNewContent(sub, sent.requestId);
    const created = await insertWorldOnce(db, {
      ...contentOfNewWorld(sent),
      ...(await readCreator(db, sub)),
      worldId,
      userId: sub,
      order: await nextOrder(db, sub),
      createdAt: clock(),
    });
    if (created) return toWorld(created);
    // The fields may have been changed between the two tries. The levels may be edited elsewhere by now.
    const { levels: _levels, cells: _cells, ...settings } = sent;
    const made = await withWorld(database, worldId, async (world, tx) => {
      requireRight('edit', caller, world);
      return updateWorld(tx, world, contentChanges(world, settings), clock());
    });
    return toWorld(made);
  });

  api.put('/editor/worlds/:id', room, async (request) => {
    const caller = await admitDesigner(services, request);
    const sent = parse(updateSchema, request.body);
    const [before, after] = await withWorld(
      database,
      parse(pathSchema, request.params).id,
      async (world, tx) => {
        const isEdit = changesContent(sent);
        requireRight('read', caller, world);
        if (isEdit) {
          requireRight(editRight(sent.adminModeration), caller, world);
        }
        // Its designer may have taken it back during the review, and handed in something else.
        if (isEdit || sent.approved) requireLatest(world, sent.contentRevision);
        if (sent.approved) requireSeenPictures(world, sent);
        if (sent.order !== undefined) requireRight('reorder', caller, world);
        const changes = {
          ...(isEdit && contentChanges(world, sent)),
          ...(await changeVisibility(tx, caller, world, sent, clock())),
        };
        return [world, await updateWorld(tx, world, changes, clock(), sent.revisionStep)];
      },
    );
    if (after.assetPack !== before.assetPack) await renewCoversWith(services, after.worldId);
    if (sent.order === undefined) return { ok: true, world: toWorld(after) };
    await moveWorld(database, after, sent.order);
    return { ok: true, world: toWorld(await readWorld(db, after.worldId)) };
  });

  api.delete('/editor/worlds/:id', async (request) => {
    const caller = await admitDesigner(services, request);
    await withWorld(database, parse(pathSchema, request.params).id, async (world, tx) => {
      requireRight('delete', caller, world);
      await retireWorld(tx, world.worldId);
      await deleteImages(tx, world.bgKey, world.mapKey);
      await tx.deleteFrom('world').where('worldId', '=', world.worldId).execute();
    });
    return { ok: true };
  });
}
