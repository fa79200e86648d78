import { createHash, verify } from 'node:crypto';
import { existsSync, renameSync, rmSync } from 'node:fs';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { dirname, resolve, sep } from 'node:path';
import { unzipSync } from 'fflate';
import { z } from 'zod';

const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]'];
const MOST_REDIRECTS = 5;

/** The feed is one JSON file that describes the newest release. */
const Release = z.object({
  version: z.string().regex(/^\d+(\.\d+)*$/),
  /** Of a ZIP of the whole app folder; may be relative to the feed. */
  url: z.string(),
  /** Of that ZIP, in base64. */
  sha512: z.string(),
  /** Ed25519 in base64, over the version, a line break and `sha512`: an old release can't pass as a new one. */
  signature: z.string().optional(),
});
export type Release = z.infer<typeof Release>;

export interface UpdateFeed {
  latest(): Promise<Release>;
  /** Downloads, checks and unpacks a release beside the app folder. Answers what puts it in that one's place. */
  download(release: Release, onProgress: (percent: number) => void): Promise<() => void>;
}

/** Follows redirects by hand: every stop on the way must be secure. */
async function fetchSecurely(url: URL, redirectsLeft = MOST_REDIRECTS): Promise<Response> {
  if (url.protocol !== 'https:' && !(url.protocol === 'http:' && LOOPBACK_HOSTS.includes(url.hostname))) {
    throw new Error('Updates come over https only');
  }
  const answer = await fetch(url, { redirect: 'manual' });
  if (answer.ok) return answer;
  await answer.body?.cancel();
  const next = answer.headers.get('location');
  if (next && redirectsLeft > 0) return fetchSecurely(new URL(next, url), redirectsLeft - 1);
  throw new Error(`HTTP_${answer.status}`);
}

async function readWithProgress(answer: Response, onProgress: (percent: number) => void): Promise<Buffer> {
  const total = Number(answer.headers.get('content-length'));
  let received = 0;
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, next) {
      received += chunk.length;
      if (total) onProgress(Math.floor((100 * received) / total));
      next.enqueue(chunk);
    },
  });
  return Buffer.from(await new Response(answer.body?.pipeThrough(counter)).arrayBuffer());
}

function checkSignature({ version, sha512, signature }: Release, publisherKey: string): void {
  if (!signature && !publisherKey) return;
  const signed = Buffer.from(`${version}\n${sha512}`);
  if (!signature || !publisherKey || !verify(null, signed, publisherKey, Buffer.from(signature, 'base64'))) {
    throw new Error("The update doesn't carry the publisher's signature");
  }
}

async function unpack(archive: Buffer, folder: string): Promise<void> {
  await rm(folder, { recursive: true, force: true });
  for (const [name, content] of Object.entries(unzipSync(archive))) {
    if (name.endsWith('/')) continue;
    const file = resolve(folder, name);
    if (!file.startsWith(folder + sep)) throw new Error('The update holds a path outside the app folder');
    await mkdir(dirname(file), { recursive: true });
    await writeFile(file, content);
  }
  if (!existsSync(resolve(folder, 'index.html'))) throw new Error('The update holds no game');
}

function replaceFolder(folder: string, replacement: string): void {
  const previous = `${folder}.previous`;
  rmSync(previous, { recursive: true, force: true });
  renameSync(folder, previous);
  try {
    renameSync(replacement, folder);
  } catch (error) {
    renameSync(previous, folder);
    throw error;
  }
}

/** Throws when no feed is set. */
export function openUpdateFeed(settings: {
  updateFeed: string;
  updateKey: string;
  appFolder: string;
}): UpdateFeed {
  if (!settings.updateFeed) throw new Error('No update feed is set');
  const feed = new URL(settings.updateFeed);
  const appFolder = resolve(settings.appFolder);
  return {
    latest: async () => Release.parse(await (await fetchSecurely(feed)).json()),

    async download(release, onProgress) {
      checkSignature(release, settings.updateKey);
      const archive = await readWithProgress(await fetchSecurely(new URL(release.url, feed)), onProgress);
      if (createHash('sha512').update(archive).digest('base64') !== release.sha512) {
        throw new Error("The update doesn't match its checksum");
      }
      const staged = `${appFolder}.next`;
      await unpack(archive, staged);
      return () => replaceFolder(appFolder, staged);
    },
  };
}
