// node --import tsx dos/levels/write-levels.ts: puts the first campaign in place of the shipped one.
import { writeFileSync } from 'node:fs';
import { encodeClassicLevels } from '../../app/scripts/rules/classic/campaign-file.ts';
import { SHIPPED_LEVELS } from '../bundle.ts';
import { firstCampaign } from './first-campaign.ts';

writeFileSync(SHIPPED_LEVELS, encodeClassicLevels(firstCampaign()));
