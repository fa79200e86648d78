/*
 * Lets designers create, change and delete campaigns, which are ordered lists of public worlds
 * with translated texts and a cover. Creating and changing share save, which first does the slow
 * work, such as review, translation and drawing, and only then opens a transaction to lock and
 * write the rows. Time passes in between, so ownership and the worlds' availability are checked
 * again under the locks. Failures are thrown as refusals with a status and a code.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import {
  CAMPAIGN_ENDING_MAX_LENGTH,
  MAX_CAMPAIGN_WORLDS,
  MIN_CAMPAIGN_WORLDS,
  WORLD_DESCRIPTION_MAX_LENGTH,
  WORLD_NAME_MAX_LENGTH,
} from '../../app/scripts/rules/worlds/world-limits';
import { type Caller, requireOwner } from '../accounts/callers';
import type { Db } from '../database/database';
import { MIB } from '../http/api';
import { contentId, few, text } from '../http/fields';
import { notFound, parse, Refusal } from '../http/refusal';
import { CAMPAIGN_BOARD_PREFIX, forgetContent } from '../scores/boards';
import type { Services } from '../services';
import {
  type CampaignRow,
  type CampaignTexts,
  holdCampaign,
  selectCampaign,
  setCover,
  textsOf,
  writeCampaign,
} from './campaign-rows';
import { idOfNewContent, requestIdSchema } from './content-ids';
import { drawCover } from './covers';
import { cleanImage, deleteImages, reviewImage } from './images';
import { admitDesigner, roomForDesigners } from './rights';
import { cutTexts, isAmong, languageSchema, type Texts } from './texts';
import { approvedWorlds, nextStamp, readCreator } from './world-rows';

/** With its cover. */
const MAX_CAMPAIGN_BYTES = 4 * MIB;
/** Far more than a campaign can have, so that those learn their number who have chosen too many. */
const MAX_SENT_WORLDS = 1000;
const COVER_PREFIX = 'data:image/jpeg;base64,';

/**
 * For fields that must hold something, unlike endingText, which may be empty.
 */
const filled = (limit: number) => text(limit).refine(Boolean, 'must not be empty');
const pathSchema = z.object({ id: contentId });
const campaignSchema = z.object({
  name: filled(WORLD_NAME_MAX_LENGTH),
  description: filled(WORLD_DESCRIPTION_MAX_LENGTH),
  endingText: text(CAMPAIGN_ENDING_MAX_LENGTH),
  language: languageSchema,
  worldIds: few(MAX_SENT_WORLDS, z.array(contentId).min(MIN_CAMPAIGN_WORLDS)).refine(
    (ids) => new Set(ids).size === ids.length,
    'repeat a world',
  ),
  coverMode: z.enum(['auto', 'custom', 'generic']).default('auto'),
  cover: z.unknown().optional(),
  requestId: requestIdSchema,
});
type SentCampaign = z.output<typeof campaignSchema>;

/** Its designer may change a campaign, and the administrator. */
function own(caller: Caller, campaign: CampaignRow | undefined): CampaignRow {
  // Also met when a campaign is deleted between the first read and the lock.
  if (!campaign) throw notFound('EDITOR_CHANGED');
  if (!caller.isAdmin) requireOwner(caller, campaign.userId);
  return campaign;
}

export function registerCampaignRoutes(api: FastifyInstance, services: Services): void {
  const { database, db, outside, clock, log } = services;
  const room = roomForDesigners(services, MAX_CAMPAIGN_BYTES);

  /** Inside a transaction, none of them can be withdrawn until it ends. */
  async function holdWorlds(tx: Db, worldIds: string[]) {
    // Locking in the order of the ids keeps two transactions with common worlds from waiting for
    // each other in a circle.
    const query = approvedWorlds(tx)
      .select(['worldId', 'mapKey', 'assetPack'])
      .where('worldId', 'in', worldIds)
      .orderBy('worldId');
    const worlds = await database.forUpdate(query).execute();
    // The schema has refused repeated ids, so a shorter result means that a world is missing or
    // not approved.
    if (worlds.length < worldIds.length) {
      throw new Refusal(409, 'CAMPAIGN_WORLDS_UNAVAILABLE', 'Some of these worlds are not public.');
    }
    // Restores the order in which the worlds were sent: for the ids b, a the query yields a, b,
    // and this returns b, a.
    return worlds.sort((first, second) => worldIds.indexOf(first.worldId) - worldIds.indexOf(second.worldId));
  }

  async function reviewTexts(sent: SentCampaign, stored?: CampaignTexts): Promise<CampaignTexts> {
    // The three texts are judged together before any of them is translated.
    const verdict = await outside.reviewText([sent.name, sent.description, sent.endingText]);
    if (verdict === 'reject')
      throw new Refusal(422, 'TEXT_MODERATION_REJECTED', 'These texts are not allowed.');
    if (verdict === 'unavailable')
      throw new Refusal(503, 'MODERATION_UNAVAILABLE', 'Texts cannot be reviewed right now.');

    async function translate(field: keyof CampaignTexts, limit: number): Promise<Texts> {
      const before = stored?.[field];
      // If the sent text is found among the stored ones, that set is kept whole and no translation
      // is asked for.
      if (isAmong(sent[field], before)) return before;
      // An empty text becomes an empty set without a call, so a missing result can only come from
      // the translator.
      const texts = sent[field] ? await outside.translate(sent[field], sent.language) : {};
      if (!texts) throw new Refusal(503, 'TRANSLATION_UNAVAILABLE', 'Texts cannot be translated right now.');
      return cutTexts(texts, limit);
    }
    return {
      name: await translate('name', WORLD_NAME_MAX_LENGTH),
      description: await translate('description', WORLD_DESCRIPTION_MAX_LENGTH),
      endingText: await translate('endingText', CAMPAIGN_ENDING_MAX_LENGTH),
    };
  }

  async function reviewCover(caller: Caller, address: unknown): Promise<Buffer> {
    // Anything but a string with the JPEG prefix yields false and ends in the same refusal as a
    // picture that cleanImage does not accept.
    const isJpeg = typeof address === 'string' && address.startsWith(COVER_PREFIX);
    const cover =
      isJpeg && (await cleanImage('cover', Buffer.from(address.slice(COVER_PREFIX.length), 'base64')));
    if (!cover)
      throw new Refusal(
        400,
        'INVALID_CAMPAIGN_COVER',
        'The cover must be a 16:9 JPEG of at most 1920 x 1080.',
      );
    await reviewImage(services, caller, cover, 'MODERATION_UNAVAILABLE');
    return cover;
  }

  function coverUnavailable(error: unknown): never {
    log.error(error, 'A cover was not drawn');
    throw new Refusal(503, 'CAMPAIGN_COVER_UNAVAILABLE', 'The cover could not be made.');
  }

  // A PUT passes the campaign as edited; a POST leaves it out.
  async function save(caller: Caller, body: unknown, edited?: CampaignRow) {
    const sent = parse(campaignSchema, body);
    const { worldIds, coverMode } = sent;
    // The id of new content comes from the caller and the requestId. If a campaign already has
    // that id, the request is treated as a change of it.
    const campaignId = edited?.campaignId ?? idOfNewContent(caller.sub, sent.requestId);
    const stored = edited ?? (await selectCampaign(db, campaignId).executeTakeFirst());
    if (worldIds.length > MAX_CAMPAIGN_WORLDS) {
      throw new Refusal(
        400,
        'CAMPAIGN_TOO_MANY_WORLDS',
        `A campaign can contain at most ${MAX_CAMPAIGN_WORLDS} worlds.`,
      );
    }
    // Outside a transaction this does not hold the worlds until the write. It refuses unavailable
    // ones before the slow work and supplies the rows for the cover; the call in the transaction
    // does the holding.
    const worlds = await holdWorlds(db, worldIds);
    const texts = await reviewTexts(sent, stored && textsOf(stored));
    let cover: Buffer | undefined;
    if (coverMode === 'auto') cover = await drawCover(db, worlds).catch(coverUnavailable);
    if (coverMode === 'custom' && sent.cover) cover = await reviewCover(caller, sent.cover);
    // A custom cover that was not sent again stays as it is. In generic mode the cover is
    // undefined too, but there setCover runs and removes the stored one.
    const keepsCover = coverMode === 'custom' && !cover;

    const userId = stored?.userId ?? caller.sub;
    // When the administrator changes somebody else's campaign, the stored creator stays; otherwise
    // the owner's present name and country are read.
    const { creatorName, creatorCountry } =
      stored && userId !== caller.sub ? stored : await readCreator(db, userId);
    await database.transaction(async (tx) => {
      // The earlier read may be out of date, so the row is read again under a lock and its owner
      // checked again. Only a new campaign skips this.
      const held = stored && own(caller, await holdCampaign(database, tx, campaignId));
      await holdWorlds(tx, worldIds);
      const content = { ...texts, campaignId, userId, creatorName, creatorCountry, worldIds, coverMode };
      const campaign = await writeCampaign(tx, content, held ? nextStamp(held, clock()) : clock());
      // Takes the row that writeCampaign returned, because its coverKey still names the picture to
      // be deleted.
      if (!keepsCover) await setCover(tx, campaign, cover, clock());
    });
    return { ok: true, campaignId };
  }

  api.post('/editor/campaigns', room, async (request) =>
    save(await admitDesigner(services, request), request.body),
  );

  api.put('/editor/campaigns/:id', room, async (request) => {
    const caller = await admitDesigner(services, request);
    const { id } = parse(pathSchema, request.params);
    // Refuses a stranger before any text is reviewed or translated.
    return save(caller, request.body, own(caller, await selectCampaign(db, id).executeTakeFirst()));
  });

  api.delete('/editor/campaigns/:id', async (request) => {
    const caller = await admitDesigner(services, request);
    const { id } = parse(pathSchema, request.params);
    // One transaction covers the board, the cover, the route and the record, so a failure midway
    // leaves the campaign whole.
    await database.transaction(async (tx) => {
      const { coverKey } = own(caller, await holdCampaign(database, tx, id));
      await forgetContent(tx, CAMPAIGN_BOARD_PREFIX + id);
      await deleteImages(tx, coverKey);
      await tx.deleteFrom('campaign_world').where('campaignId', '=', id).execute();
      await tx.deleteFrom('campaign').where('campaignId', '=', id).execute();
    });
    return { ok: true };
  });
}
