/*
 * Makes a uniquely named folder in the system's temporary directory, with a remove that succeeds
 * even when it is already gone.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export interface TemporaryFolder {
  folder: string;
  remove(): Promise<void>;
}

export async function makeTemporaryFolder(): Promise<TemporaryFolder> {
  const folder = await mkdtemp(join(tmpdir(), 'quorravel-'));
  return { folder, remove: () => rm(folder, { recursive: true, force: true }) };
}
