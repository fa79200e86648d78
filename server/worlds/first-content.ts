/*
 * Puts the official campaign and the samples into the database, then has the missing covers drawn.
 * Both installs run in one transaction and each leaves a stored setting as its mark, so a repeated
 * call installs nothing again unless the shipped file has changed.
 */
import { createHash } from 'node:crypto';
import type { Db } from '../database/database';
import { readStoredSetting, writeStoredSetting } from '../database/stored-settings';
import type { Services } from '../services';
import { writeCampaign } from './campaign-rows';
import { drawMissingCovers } from './covers';
import { importOfficialCampaign } from './official-campaign';
import { SAMPLE_CAMPAIGN, SAMPLE_WORLDS } from './samples/samples';
import { readShippedFile } from './shipped-files';
import { insertWorld } from './world-rows';

async function installOfficialCampaign(tx: Db, shipped: string, now: number): Promise<void> {
  const version = createHash('sha256').update(shipped).digest('hex');
  // A missing or empty file imports nothing and leaves the mark as it is.
  if (!shipped || version === (await readStoredSetting(tx, 'shippedCampaign'))) return;
  await importOfficialCampaign(tx, { worlds: [], ...JSON.parse(shipped) }, now);
  await writeStoredSetting(tx, 'shippedCampaign', version);
}

/** Once only: a sample that the administrator has removed stays away. */
async function installSamples(tx: Db, now: number): Promise<void> {
  if (await readStoredSetting(tx, 'samplesInstalled')) return;
  // With four samples, approvedAt runs from now down to now - 3, which puts the first sample on
  // top.
  for (const [order, world] of SAMPLE_WORLDS.entries()) {
    // The catalogue shows the newest first.
    await insertWorld(tx, {
      ...world,
      order,
      isPublic: 1,
      approved: 1,
      approvedAt: now - order,
      createdAt: now,
    });
  }
  await writeCampaign(tx, SAMPLE_CAMPAIGN, now);
  await writeStoredSetting(tx, 'samplesInstalled', 'yes');
}

/** What a new service holds: the official campaign, and four worlds and a campaign for the community screen. */
export async function installFirstContent(services: Services): Promise<void> {
  const { database, clock } = services;
  const shipped = (await readShippedFile('data/campaign.json'))?.toString().trim() ?? '';
  await database.transaction(async (tx) => {
    // Taken before the marks are read: of two services that start together, the second waits and
    // then finds the work done.
    await database.lock(tx, 'first-content');
    await installOfficialCampaign(tx, shipped, clock());
    await installSamples(tx, clock());
  });
  await drawMissingCovers(services);
}
