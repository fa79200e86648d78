// Builds the community's sample worlds from their level sources: node tools/launch.mjs build-samples
// The sources have the form of the campaign's, and its README describes it.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { campaignJson } from './build-campaign.ts';
import { campaignFaults } from './campaign-check.ts';
import { readWorld } from './campaign-format.ts';
import { inSavedForm } from './campaign-saved-form.ts';
import { project } from './project.ts';

const SOURCES = join(project, 'server', 'worlds', 'samples');
export const SAMPLES_FILE = join(SOURCES, 'levels.json');

/** The text of the built file. Throws the faults of the sources. */
export function buildSamples(): string {
  const sources = readdirSync(SOURCES)
    .filter((name) => name.endsWith('.txt'))
    .map((name) => readWorld(readFileSync(join(SOURCES, name), 'utf8')))
    .sort((a, b) => a.world.id - b.world.id);
  const samples = {
    worlds: sources.map(({ world }) => world),
    cells: Object.assign({}, ...sources.map(({ cells }) => cells)),
  };
  // Only official worlds have secrets.
  const faults = campaignFaults(samples).filter((fault) => !fault.endsWith('needs two secrets'));
  if (faults.length) throw new Error(faults.join('\n'));
  return campaignJson(inSavedForm(samples, { official: false }));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) writeFileSync(SAMPLES_FILE, buildSamples());
