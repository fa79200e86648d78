/*
 * Takes the updater through whole runs: first with the real feed, a local server and real folders,
 * then with a handmade feed that shows progress and restart. The first group shows which changes
 * to a release end in an error, and that the old game then stays in place.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { strToU8, zipSync } from 'fflate';
import { expect, it, vi } from 'vitest';
import { folderWith, serve } from '../desktop.fixture';
import { openUpdateFeed, type Release, type UpdateFeed } from './update-feed';
import { createUpdater, type UpdateState } from './updater';

const { publicKey, privateKey } = generateKeyPairSync('ed25519');
const updateKey = String(publicKey.export({ type: 'spki', format: 'pem' }));
const GAME = { 'index.html': strToU8('new') };

/** Runs an updater to its last phase. */
async function update(feed: UpdateFeed) {
  const states: UpdateState[] = [];
  const restart = vi.fn();
  const updater = createUpdater({
    selfUpdates: true,
    development: false,
    installedVersion: '1.9.0',
    loadFeed: async () => feed,
    onStatus: (state) => states.push(state),
    restart,
  });
  // Two calls at once, to show that only the first one checks.
  await Promise.all([updater.startDirectUpdater(), updater.startDirectUpdater()]);
  // The calls above answer while a download may still be running, so this waits for a phase that
  // ends the run.
  await vi.waitFor(() => expect(updater.getStatus().phase).toMatch(/current|installing|error/), 30_000);
  // Plays the part of quitting: it swaps the folders after a finished download and does nothing
  // otherwise.
  updater.installDownloaded();
  return { states, restart };
}

// The changes override the feed's JSON after signing. Extra files enter the archive before it is
// hashed, so the path that leads out passes signature and checksum and fails only in unpacking.
it.each<[string, string, Partial<Release>, object?]>([
  ['a newer release', 'installing', {}],
  ['an older one', 'current', { version: '1.2.0' }],
  ['a download that was changed', 'error', { url: 'changed.zip' }],
  ['a signature for another version', 'error', { version: '2.0.0' }],
  ['no signature', 'error', { signature: undefined }],
  ['a redirect to plain http', 'error', { url: 'moved' }],
  ['a path that leads out', 'error', {}, { '../escaped': strToU8('') }],
])('%s ends as %s', async (_, phase, changes, moreFiles) => {
  const archive = zipSync({ ...GAME, ...moreFiles });
  const sha512 = createHash('sha512').update(archive).digest('base64');
  // Signed for 1.10.0, so the row that claims 2.0.0 fails although its checksum is right.
  const signature = sign(null, Buffer.from(`1.10.0\n${sha512}`), privateKey).toString('base64');
  // The handler can use `origin` because it first runs on a request, after serve has answered.
  const origin = await serve(({ url }, response) => {
    if (url === '/game.zip') response.end(archive);
    else if (url === '/changed.zip') response.end(zipSync({ 'index.html': strToU8('changed') }));
    // It would reach this very server.
    else if (url === '/moved')
      response.writeHead(302, { location: `${origin.replace('127.0.0.1', '0.0.0.0')}/game.zip` }).end();
    else response.end(JSON.stringify({ version: '1.10.0', url: 'game.zip', sha512, signature, ...changes }));
  });
  const appFolder = join(folderWith({ 'app/index.html': 'old' }), 'app');
  const { states } = await update(
    openUpdateFeed({ updateFeed: `${origin}/latest.json`, updateKey, appFolder }),
  );
  expect(states.at(-1)?.phase).toBe(phase);
  expect(readFileSync(join(appFolder, 'index.html'), 'utf8')).toBe(phase === 'installing' ? 'new' : 'old');
});

it('checks once, never shows less progress, and restarts', async () => {
  const { states, restart } = await update({
    latest: async () => ({ version: '2', url: '', sha512: '' }),
    async download(_, onProgress) {
      for (const percent of [30, 20, 50]) onProgress(percent);
      return () => {};
    },
  });
  // Checking and downloading give the two zeros, the reported 20 stays at 30, and installing gives
  // 100.
  expect(states.map(({ percent }) => percent)).toEqual([0, 0, 30, 30, 50, 100]);
  await vi.waitFor(() => expect(restart).toHaveBeenCalledOnce(), 30_000);
});
