// The automatic cover of a campaign: the maps of its worlds on the default background.
import sharp from 'sharp';
import { communityWorldAssetDir } from '../../app/scripts/rules/worlds/asset-packs';
import {
  CAMPAIGN_COVER_BACKGROUND,
  CAMPAIGN_COVER_HAZE,
  CAMPAIGN_COVER_LAYOUTS,
  selectCampaignCoverMaps,
} from '../../app/scripts/rules/worlds/campaign-cover';
import type { Db } from '../database/database';
import type { Services } from '../services';
import { type CampaignRow, holdCampaign, selectRoutes, setCover } from './campaign-rows';
import { readImage } from './images';
import { readShippedFile } from './shipped-files';
import type { WorldRow } from './world-rows';

const WIDTH = 1280;
const HEIGHT = 720;
const QUALITY = 82;

type CoverServices = Pick<Services, 'database' | 'db' | 'clock' | 'log'>;
type CoverWorld = Pick<WorldRow, 'mapKey' | 'assetPack'>;

export async function composeCover(background: Uint8Array, maps: Uint8Array[]): Promise<Buffer> {
  const backToFront = CAMPAIGN_COVER_LAYOUTS[maps.length]
    .map(([x, y, size], index) => ({ x, y, side: Math.round(size * HEIGHT), map: maps[index] }))
    .sort((first, second) => first.y - second.y);
  const layers = await Promise.all(
    backToFront.map(async ({ x, y, side, map }) => ({
      input: await sharp(map).resize(side, side).toBuffer(),
      left: Math.round(x * WIDTH - side / 2),
      top: Math.round(y * HEIGHT - side / 2),
    })),
  );
  const { blur, brightness } = CAMPAIGN_COVER_HAZE;
  // A pass of its own: sharp would dim the maps too.
  const ground = await sharp(background)
    .resize(WIDTH, HEIGHT)
    .blur(blur * HEIGHT)
    .linear(brightness, 0)
    .png({ compressionLevel: 0 })
    .toBuffer();
  return sharp(ground).composite(layers).jpeg({ quality: QUALITY }).toBuffer();
}

/** Nothing while some of the art is missing: without a cover, clients show the plain background. */
export async function drawCover(db: Db, worlds: CoverWorld[]): Promise<Buffer | undefined> {
  const paths = selectCampaignCoverMaps(
    worlds,
    (world) => world.mapKey || `${communityWorldAssetDir(world)}/map.png`,
  );
  const background = await readShippedFile(CAMPAIGN_COVER_BACKGROUND);
  const maps: Uint8Array[] = [];
  for (const path of paths) {
    const map = await (worlds.some(({ mapKey }) => mapKey === path)
      ? readImage(db, path)
      : readShippedFile(path));
    if (!map) return undefined;
    maps.push(map);
  }
  return background && composeCover(background, maps);
}

async function renewCover({ database, db, clock }: CoverServices, seen: CampaignRow): Promise<void> {
  const worlds = await selectRoutes(db, [seen.campaignId]).select(['mapKey', 'assetPack']).execute();
  const cover = await drawCover(db, worlds);
  if (!cover && !seen.coverKey) return;
  await database.transaction(async (tx) => {
    const campaign = await holdCampaign(database, tx, seen.campaignId);
    // Whoever saved it meanwhile has given it its cover.
    if (campaign?.updatedAt === seen.updatedAt) await setCover(tx, campaign, cover, clock());
  });
}

async function renewCovers(services: CoverServices, campaigns: CampaignRow[]): Promise<void> {
  for (const campaign of campaigns) {
    await renewCover(services, campaign).catch((error) =>
      services.log.error(error, `The cover of ${campaign.campaignId} was not drawn`),
    );
  }
}

const withAutoCover = (db: Db) => db.selectFrom('campaign').selectAll().where('coverMode', '=', 'auto');

/** After a world has got another map. */
export async function renewCoversWith(services: CoverServices, worldId: string): Promise<void> {
  const holders = services.db
    .selectFrom('campaign_world')
    .select('campaignId')
    .where('worldId', '=', worldId);
  await renewCovers(services, await withAutoCover(services.db).where('campaignId', 'in', holders).execute());
}

/** Makes up for the covers whose art was missing. */
export async function drawMissingCovers(services: CoverServices): Promise<void> {
  await renewCovers(services, await withAutoCover(services.db).where('coverKey', '=', '').execute());
}
