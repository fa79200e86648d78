import type { Services } from '../services';
import { renewCoversWith } from '../worlds/covers';
import { installFirstContent } from '../worlds/first-content';
import { SAMPLE_WORLDS } from '../worlds/samples/samples';
import { createDice, SEED_EPOCH } from './dice';
import { seedErrorReports, seedHistory } from './history';
import { seedPlayers } from './players';
import { seedWorlds } from './worlds';

const SEED = 20_260_815;

/** Fills a database that has no players with invented ones and their doings, the same each time. For development. */
export async function seed(services: Services): Promise<void> {
  const { database, settings, clock } = services;
  const atEpoch = { ...services, clock: () => SEED_EPOCH };
  const dice = createDice(SEED);
  await installFirstContent(atEpoch);
  await database.transaction(async (tx) => {
    const cast = await seedPlayers(tx, dice, settings.administratorEmail, clock());
    await seedWorlds(tx, dice, cast);
    await seedHistory(tx, dice, cast);
    await seedErrorReports(tx, dice, cast);
  });
  await renewCoversWith(atEpoch, SAMPLE_WORLDS[0].worldId);
}
